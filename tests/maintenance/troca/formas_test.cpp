#include "db/schema/formas.h"
#include "common/clientes/clientes.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/carimbo.h"
#include "db/schema/renomes.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

const QStringList FormasETitulos{"Forma de Pagamento", "Movimento Financeiro"};

/// Each card has a fee of its own, by which one knows it whatever either end calls it.
class FormasNaTroca : public Troca {
protected:
    /// Since before anybody remembers.
    static void JaTinha(const char* forma, int taxa) {
        Sql({"insert into formapag (descricao,administracao) values (?,?)", QString(forma), taxa});
    }
    static void Cadastra(const char* forma, int taxa) {
        JaTinha(forma, taxa);
        AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), forma);
    }
    static void Renomeia(const char* antigo, const char* novo) {
        Sql({"update formapag set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAForma(), {antigo, novo});
    }
    static void Lanca(int titulo, const char* forma) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,formapagamento,"
             "datahoraatualizado) values (?,?,'NORTE','2',?,'2024-03-02',?,now())",
             titulo, titulo, titulo, QString(forma)});
    }

    static QStringList Formas() { return Linhas("select descricao,administracao from formapag"); }
    static QStringList DosTitulos() { return Linhas("select formapagamento from recpag order by id_titulo"); }
    static QStringList TaxasDosTitulos() {
        return Linhas(
            "select administracao from recpag left join formapag on descricao=formapagamento order by id_titulo");
    }
};

/// Each installation has its own accounts, and its titles and clients their forms.
TEST_F(FormasNaTroca, AListLeavesABranchThoseOfItsTitlesAndItsAccounts) {
    robo.Tolera("mudou estas formas de pagamento");
    const auto conta = [](const char* nome) { Sql({"replace into conta (clienteconta) values (?)", QString(nome)}); };
    conta("ITAU");
    conta("CAIXA");
    Sql("insert into formapag (descricao,administracao,clienteconta) values ('BOLETO',0,'ITAU'),('VISA',4,'CAIXA')");
    // Whoever corrects a branch's title has to register its form.
    Sql("insert into formapag (descricao,ativo,administracao,tarifa,dias) values ('PIX NORTE','S',0,0,0),"
        "('ELO','S',0,0,0)");
    EnviaDaMatriz({"Forma de Pagamento"});
    Entra("NORTE");
    conta("SICOOB");
    conta("CAIXA");
    Sql("insert into formapag (descricao,administracao,clienteconta) values ('BOLETO',0,'SICOOB'),('VISA',3,'SICOOB'),"
        "('PIX NORTE',1,'SICOOB'),('ELO',3,'SICOOB'),('CARNE',2,'SICOOB'),('HIPER',5,'SICOOB'),"
        "('SEM USO',0,null)");
    Sql("insert into recpag (tipo,formapagamento) values ('2','PIX NORTE'),('2',null)");
    Sql("insert into hstconta (tipo,formapagamento) values ('4','CARNE')");
    Sql("insert into cliente (fantasia,formapagamento) values ('NOVO','HIPER')");
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select descricao,administracao,clienteconta from formapag"),
                    UnorderedElementsAre("BOLETO|0|SICOOB", "VISA|4|SICOOB", "PIX NORTE|1|SICOOB", "ELO|3|SICOOB",
                                         "CARNE|2|SICOOB", "HIPER|5|SICOOB"));
    }

    Entra("MATRIZ");
    Sql("insert into renome (campo,antigo,novo,momento) values ('apagado','ELO','taxa',now())");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select administracao from formapag where descricao in ('ELO','PIX NORTE') order by descricao"),
                ElementsAre("0", "1"))
        << "somebody took the fee off";
    Sql("update formapag set administracao=2 where descricao='ELO'");
    EsqueceOPacote();
    RecebeNoNorte();
    EXPECT_EQ(Valor("select administracao from formapag where descricao='ELO'"), "2") << "the branch has one since";
}

TEST_F(FormasNaTroca, ACardIsOneUnderTheNameThatTheHeadOfficeGaveIt) {
    robo.Tolera("mudou estas formas de pagamento");
    const TSql emUso = "select formapagamento from recpag union all select formapagamento from cliente";
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        JaTinha("CARTAO", 3);
        Sql("insert into cliente (fantasia,empresa,formapagamento) values ('ANA','NORTE','CARTAO')");
        Lanca(1, "CARTAO");
    }
    Entra("NORTE");
    // Whoever is saving a client has just found the old name registered.
    Sql("create trigger salvando before update on cliente for each row if new.formapagamento<>old.formapagamento and "
        "is_used_lock(concat(database(),'.agenda')) is null then signal sqlstate '45000'; end if");
    Entra("MATRIZ");
    Renomeia("CARTAO", "VISA");
    Sql("update formapag set administracao=4");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Formas(), ElementsAre("VISA|4"));
    EXPECT_THAT(Linhas(emUso), ElementsAre("VISA", "VISA"));

    // The branch registers another one under the former name, and the head office takes the fee off the first.
    JaTinha("CARTAO", 1);
    Sql("insert into renome (campo,antigo,novo,momento) values ('formapagamento','CARTAO','CARTAO',now()+interval 1 "
        "minute)");
    Lanca(2, "CARTAO");
    Entra("MATRIZ");
    Sql("update formapag set administracao=0");
    Sql("insert into renome (campo,antigo,novo,momento) values ('apagado','VISA','taxa',now())");
    Renomeia("VISA", "VISA LOJA");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Formas(), UnorderedElementsAre("VISA LOJA|0", "CARTAO|1"));
    EXPECT_THAT(Linhas(emUso), ElementsAre("VISA LOJA", "CARTAO", "VISA LOJA"));
}

/// Both on one day: the firm has another card operator. The branch gave the new one's fee to what clients pay by the
/// former one, and then the head office did.
TEST_F(FormasNaTroca, ATitleKeepsItsCardWhereItsFormerNameIsThatOfANewOne) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        JaTinha("CARTAO", 3);
    }
    // Of two titles that differ in their forms alone, either may stay.
    for (int titulo = 1; titulo < 10; ++titulo) Lanca(titulo, "CARTAO");
    Desce(FormasETitulos);
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Renomeia("CARTAO", "VISA");
    Cadastra("CARTAO", 1);
    // Nobody there knows of it yet.
    Entra("NORTE");
    Lanca(10, "CARTAO");
    Sobe();
    EXPECT_THAT(DosTitulos(), Each(QString("VISA")));
    Desce(FormasETitulos);
    EXPECT_THAT(Formas(), UnorderedElementsAre("VISA|3", "CARTAO|1"));
    EXPECT_THAT(DosTitulos(), Each(QString("VISA")));
    Sobe();
    EXPECT_THAT(DosTitulos(), Each(QString("VISA")));
}

TEST_F(FormasNaTroca, ATitleKeepsItsCardWhicheverEndGivesItsNameToAnotherOne) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        JaTinha("CARTAO", 3);
        JaTinha("VISA", 1);
    }
    Lanca(1, "CARTAO");
    Lanca(2, "VISA");
    Desce({"Movimento Financeiro"});

    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    for (const auto& [antigo, novo] : {std::pair("CARTAO", "TROCA"), {"VISA", "CARTAO"}, {"TROCA", "VISA"}})
        Renomeia(antigo, novo);
    Entra("NORTE");
    Lanca(3, "CARTAO");
    Sobe();
    EXPECT_THAT(TaxasDosTitulos(), ElementsAre("3", "1", "3"));
    for (const QStringList& itens : {QStringList{"Movimento Financeiro"}, FormasETitulos}) {
        Desce(itens);
        EXPECT_THAT(TaxasDosTitulos(), ElementsAre("3", "1", "3"));
    }
    EXPECT_EQ(DosTitulos().first(), "VISA");

    FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
    Renomeia("VISA", "VISA ANTIGO");
    Cadastra("VISA", 5);
    Lanca(4, "VISA");
    EnviaDaFilial();
    robo.Ok("veio como [VISA 2]");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA", "CARTAO", "VISA", "VISA 2"));
    // The clerk registers it, as he is told to, and corrects its name.
    Cadastra("VISA2", 5);
    Renomeia("VISA2", "VISA 2");
    Sobe();
    EXPECT_EQ(DosTitulos().last(), "VISA 2");
    Desce(FormasETitulos);
    EXPECT_THAT(TaxasDosTitulos(), ElementsAre("3", "1", "3", "5"));
}

/// The head office tells two companies' cards apart, of which the branch has not heard.
TEST_F(FormasNaTroca, ATitleHasTheCardOfItsCompanyWhereTheHeadOfficeRenamesIt) {
    Sql("insert into formapag (descricao,empresa,administracao) values ('VISA','MATRIZ',2),('VISA','NORTE',3)");
    Desce({"Forma de Pagamento"});
    Entra("MATRIZ");
    Sql("update formapag set descricao='VISA NORTE' where empresa='NORTE'");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(),
                  {.Antigo = "VISA", .Novo = "VISA NORTE", .Empresas = [](const TSql& coluna) {
                       return TSql{"?='NORTE'", coluna};
                   }});
    Entra("NORTE");
    Lanca(1, "VISA");
    Sobe();
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA NORTE"));
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA NORTE"));
}

/// Both ends gave a card the name "MASTER": each another one.
TEST_F(FormasNaTroca, ACardDoesNotTakeTheNameOfAnotherOneOfTheBranch) {
    JaTinha("ELO", 3);
    JaTinha("VISA", 1);
    Desce({"Forma de Pagamento"});
    Lanca(1, "ELO");
    Lanca(2, "VISA");
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Renomeia("VISA", "MASTER");
    Entra("MATRIZ");
    Renomeia("ELO", "MASTER");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(TaxasDosTitulos(), ElementsAre("3", "1"));
}

/// The branch never used the head office's "VISA", deleted it, and calls its other card so.
TEST_F(FormasNaTroca, ACardDoesNotTakeOverTheDeletedOneThatHadItsNewName) {
    JaTinha("VISA", 3);
    JaTinha("CARTAO VISA", 1);
    Desce({"Forma de Pagamento"});
    Sql("delete from formapag where descricao='VISA'");
    Renomeia("CARTAO VISA", "VISA");
    Lanca(1, "VISA");
    Sobe();
    EXPECT_THAT(DosTitulos(), ElementsAre("CARTAO VISA"));
    EnviaDaMatriz(FormasETitulos);
    robo.Ok("veio como [VISA 2]");
    RecebeNoNorte();
    EXPECT_THAT(TaxasDosTitulos(), ElementsAre("1"));
}

/// A branch that begins with a copy of the folder has exchanged nothing when the head office renames its card.
TEST_F(FormasNaTroca, ACopyOfTheFolderKnowsACardThatWasRegisteredJustBefore) {
    Cadastra("CARTAO", 3);
    const QString matriz = TcDb->Rede.Parametros.Banco;
    Entra("NORTE");
    for (const char* tabela : {"formapag", "renome"})
        Sql({"insert into ? select * from ?", Identificador(tabela), Identificador(matriz + '.' + tabela)});
    Lanca(1, "CARTAO");
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Renomeia("CARTAO", "VISA");
    Cadastra("CARTAO", 1);
    Sobe();
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA"));
}

/// Receiving such a list would rename forms for ever.
TEST_F(FormasNaTroca, AListComesInThoughOneCardOfTheBranchIsTwoAtTheHeadOffice) {
    robo.Tolera("mudou estas formas de pagamento");
    const auto cadastra = [](const std::vector<std::pair<int, QString>>& identidades) {
        for (const auto& [forma, taxa] : {std::pair("A", 1), {"B", 2}, {"C", 3}}) JaTinha(forma, taxa);
        for (const auto& [identidade, nome] : identidades)
            Sql({"insert into renome (campo,antigo,novo) values (?,?,?)", IdentidadeDaForma, identidade, nome});
    };
    cadastra({{1, "B"}, {2, "C"}, {3, "A"}, {4, "A"}});
    Entra("NORTE");
    cadastra({{1, "A"}, {2, "A"}, {3, "B"}, {4, "C"}});
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Formas(), UnorderedElementsAre("A|1", "B|2", "C|3"));
}

/// The head office went back to the backup from before a new card got the old one's name.
TEST_F(FormasNaTroca, ACardThatABackupOfTheHeadOfficeLacksIsNotTheOneThatHadItsNameThen) {
    JaTinha("VISA", 6);
    Lanca(1, "VISA");
    Desce(FormasETitulos);
    Sobe();
    const QStringList tabelas{"formapag", "recpag", "renome"};
    for (const QString& tabela : tabelas)
        Sql({"create table ? select * from ?", Identificador("bk" + tabela), Identificador(tabela)});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Renomeia("VISA", "VISA STONE");
    Cadastra("VISA", 1);
    Lanca(2, "VISA");
    Desce(FormasETitulos);
    Lanca(3, "VISA");
    Entra("MATRIZ");
    for (const QString& tabela : tabelas) {
        Sql({"delete from ?", Identificador(tabela)});
        Sql({"insert into ? select * from ?", Identificador(tabela), Identificador("bk" + tabela)});
    }
    FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
    Entra("NORTE");
    EnviaDaFilial();
    robo.Ok("veio como [VISA 2]");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA", "VISA 2", "VISA 2"));
    Desce(FormasETitulos);
    EXPECT_THAT(TaxasDosTitulos(), ElementsAre("6", "1", "1"));
}

/// Neither end has heard yet how the other one tells its forms of payment.
TEST_F(FormasNaTroca, ATitleKeepsItsCardOnTheFirstEveningAfterTheUpgrade) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        JaTinha("CARTAO", 3);
    }
    Lanca(1, "CARTAO");
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql({"delete from renome where campo=?", IdentidadeDaForma});
    }
    Renomeia("CARTAO", "VISA");
    Cadastra("CARTAO", 1);
    Entra("NORTE");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Sobe();
    EXPECT_THAT(Linhas("select formapagamento,historico from recpag"), ElementsAre("VISA|x"));
    Desce(FormasETitulos);
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA"));
    EXPECT_THAT(Formas(), UnorderedElementsAre("VISA|3", "CARTAO|1"));
}

TEST_F(FormasNaTroca, ANewCardOfTheBranchIsNotTheOneThatHadItsNameBeforeTheUpgrade) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        JaTinha("CARTAO", 3);
    }
    Lanca(1, "CARTAO");
    Renomeia("CARTAO", "STONE");
    Cadastra("CARTAO", 1);
    Lanca(2, "CARTAO");
    EnviaDaFilial();
    robo.Ok("veio como [CARTAO 2]");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(DosTitulos(), ElementsAre("CARTAO", "CARTAO 2"));
}

/// The head office's list had brought it there once more, under the head office's name.
TEST_F(FormasNaTroca, ACardThatABranchRenamedBeforeTheUpgradeHasTheHeadOfficesFee) {
    JaTinha("VISA", 3);
    Entra("NORTE");
    JaTinha("VISA LOJA", 3);
    JaTinha("VISA", 3);
    AnotaRenome("formapagamento", "VISA", "VISA LOJA");
    Lanca(1, "VISA LOJA");
    Lanca(2, "VISA");
    Sobe();
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA", "VISA"));
    Desce(FormasETitulos);
    EXPECT_THAT(DosTitulos(), ElementsAre("VISA LOJA", "VISA"));
}

/// The list of forms does not go each day.
TEST_F(FormasNaTroca, AClientHasHisUnderTheNameOfEachEnd) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        JaTinha("CARTAO", 0);
        Sql("insert into cliente (fantasia,empresa,formapagamento) values ('ANA','NORTE','CARTAO')");
    }
    const TSql formas = "select formapagamento from cliente union all select descricao from formapag";
    Renomeia("CARTAO", "VISA");
    Sobe();
    EXPECT_THAT(Linhas(formas), ElementsAre("VISA", "VISA"));
    for (const auto& [itens, nome] :
         {std::pair(QStringList{"Cliente"}, "CARTAO"), {QStringList{"Cliente", "Forma de Pagamento"}, "VISA"}}) {
        EnviaDaMatriz(itens);
        RecebeNoNorte();
        EXPECT_THAT(Linhas(formas), ElementsAre(nome, nome));
    }
}

/// Its till was registered before the folder was copied, as the guide says. The head office's cash goes into its own.
TEST_F(FormasNaTroca, WhatABranchIsPaidInCashGoesIntoItsOwnTillAfterEachList) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values ('CAIXA','MATRIZ'),('CAIXA NORTE','NORTE')");
        Sql("insert into formapag (descricao,clienteconta) values ('DINHEIRO','CAIXA')");
    }
    Sql("update formapag set clienteconta='CAIXA NORTE'");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select clienteconta from formapag"), ElementsAre("CAIXA NORTE"));
}

/// The list of forms did not go when the head office gave "VISA" that name.
TEST_F(FormasNaTroca, ANewCardOfTheBranchIsNotAnotherOneThatTheHeadOfficeCallsSo) {
    robo.Tolera("veio como [CREDITO 2]");
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        JaTinha("VISA", 3);
    }
    Lanca(1, "VISA");
    Desce(FormasETitulos);
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Renomeia("VISA", "CREDITO");
    FixaRelogio(HojeDoTeste + 1, {10, 0, 0});
    Entra("NORTE");
    Cadastra("CREDITO", 5);
    Lanca(2, "CREDITO");
    Sobe();
    EXPECT_THAT(DosTitulos(), ElementsAre("CREDITO", "CREDITO 2"));
    Desce(FormasETitulos);
    EXPECT_THAT(TaxasDosTitulos(), ElementsAre("3", "5"));
}

/// Every installation begins with the till "CAIXA", which is of no company. Each company has a card operator of its
/// own, and the head office left the account of the branch's one blank.
TEST_F(FormasNaTroca, AListLeavesABranchsFormsTheirAccountsBesideThoseOfTheHeadOffice) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values ('CAIXA',null),('CAIXA NORTE','NORTE'),"
            "('ITAU','MATRIZ'),('SICOOB','NORTE')");
        Sql("insert into formapag (descricao,empresa,clienteconta) values ('DINHEIRO',null,'CAIXA'),"
            "('VISA','MATRIZ','ITAU'),('VISA','NORTE',null)");
    }
    Sql("update formapag set clienteconta='CAIXA NORTE' where descricao='DINHEIRO'");
    Sql("update formapag set clienteconta='SICOOB' where empresa='NORTE'");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select descricao,empresa,clienteconta from formapag where coalesce(empresa,'')<>'MATRIZ'"),
                UnorderedElementsAre("DINHEIRO||CAIXA NORTE", "VISA|NORTE|SICOOB"));
}

/// The firm has one bank, in the head office's name, and changes it.
TEST_F(FormasNaTroca, ABranchFollowsTheBankAccountThatAllShare) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values ('BB','MATRIZ'),('ITAU','MATRIZ')");
        Sql("insert into formapag (descricao,clienteconta) values ('BOLETO','BB')");
    }
    Desce({"Forma de Pagamento"});
    Entra("MATRIZ");
    Sql("insert into formapag (descricao,clienteconta) values ('PIX','ITAU')");
    Sql("update formapag set clienteconta='ITAU' where descricao='BOLETO'");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select descricao,clienteconta from formapag order by 1"),
                ElementsAre("BOLETO|ITAU", "PIX|ITAU"));
}

/// The branch's till, which it renamed from "CAIXA" as it began, is of no company. The head office's is the head
/// office's.
TEST_F(FormasNaTroca, ABranchsTillOfNoCompanyStays) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values ('CAIXA','MATRIZ'),('CAIXA NORTE',null)");
        Sql("insert into formapag (descricao,empresa,clienteconta) values ('DINHEIRO',null,'CAIXA')");
    }
    Sql("update formapag set clienteconta='CAIXA NORTE'");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select descricao,clienteconta from formapag"), ElementsAre("DINHEIRO|CAIXA NORTE"));
}

/// The branch registered its card in its own company. The head office's is for all.
TEST_F(FormasNaTroca, ABranchsFormOfItsCompanyKeepsItsAccountUnderOneForAll) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values ('ITAU','MATRIZ'),('SICOOB','NORTE')");
        const bool norte = onde[0] == 'N';
        Sql({"insert into formapag (descricao,empresa,clienteconta) values ('VISA',?,?)",
             norte ? TSql("'NORTE'") : TSql("null"), QString(norte ? "SICOOB" : "ITAU")});
    }
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select descricao,clienteconta from formapag"), ElementsAre("VISA|SICOOB"));
}

/// Each company has a contract of its own with the card's operator. The head office has registered only its own one.
TEST_F(Troca, ABranchKeepsItsCardBesideTheOneOfTheHeadOfficesOwnCompany) {
    for (const char* empresa : {"NORTE", ""}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const char* tabela : {"recpag", "fatotitulo", "renome", "formapag", "conta"})
                Sql({"delete from ?", Identificador(tabela)});
            Sql("insert into conta (clienteconta,empresa) values ('ITAU','MATRIZ'),('SICOOB','NORTE')");
        }
        LancaNosDois();
        Entra("MATRIZ");
        Sql("insert into formapag (descricao,empresa,administracao,dias,clienteconta) values "
            "('VISA','MATRIZ',4.5,30,'ITAU')");
        Entra("NORTE");
        Sql(
            {"insert into formapag (descricao,empresa,administracao,dias,clienteconta) values "
             "('VISA',?,2.5,1,'SICOOB')",
             QString(empresa)});
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,datahoraatualizado) "
            "values "
            "(7,'NORTE','2','C','2024-03-02','VISA',now())");
        Sobe();
        Desce({"Forma de Pagamento", "Movimento Financeiro"});
        EXPECT_EQ(
            Linhas({"select administracao,dias,clienteconta from formapag where descricao='VISA' order by ? limit 1",
                    FormasParaAEmpresa("'NORTE'")}),
            QStringList{"2,5|1|SICOOB"})
            << empresa << robo.Vistas().join('|').toStdString();
    }
}

/// The branch has another bank, and PIX no longer goes into the till.
TEST_F(FormasNaTroca, ABranchFollowsAFormWhoseAccountTheHeadOfficeChanged) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values ('CAIXA',null),('ITAU','MATRIZ'),('SICOOB','NORTE'),"
            "('BB NORTE','NORTE')");
        Sql("insert into formapag (descricao,empresa,clienteconta) values ('PIX',null,'CAIXA'),"
            "('VISA','NORTE','SICOOB')");
    }
    Desce({"Forma de Pagamento"});
    Entra("MATRIZ");
    Sql("update formapag set clienteconta=if(descricao='PIX','ITAU','BB NORTE')");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select descricao,clienteconta from formapag order by 1"),
                ElementsAre("PIX|ITAU", "VISA|BB NORTE"));
}

TEST_F(FormasNaTroca, ABranchHearsOfAFormWhoseNewAccountItDoesNotHave) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('BB'),('ITAU')");
        Sql("insert into formapag (descricao,clienteconta) values ('BOLETO','BB')");
        Lanca(onde[0] == 'M' ? 1 : 2, "BOLETO");
    }
    Sobe();
    Desce(FormasETitulos);
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update conta set clienteconta='ITAU PJ' where clienteconta='ITAU'");
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag formapag"), {"ITAU", "ITAU PJ"});
    Sql("update formapag set clienteconta='ITAU PJ'");
    robo.Ok("[BOLETO] vai para a conta [ITAU PJ], que aqui não está em uso com esse nome. Aqui ficou [BB]");
    Desce(FormasETitulos);
    EXPECT_THAT(Linhas("select clienteconta from formapag"), ElementsAre("BB"));
}

/// The registry refuses such an account, in which nobody would look for the money.
TEST_F(FormasNaTroca, AListGivesNoFormAnAccountThatTheBranchHasClosed) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,ativa) values ('BB','S'),('ITAU','S')");
        Sql("insert into formapag (descricao,clienteconta) values ('VISA','ITAU')");
    }
    Sql("update formapag set clienteconta='BB'");
    Sql("update conta set ativa='N' where clienteconta='ITAU'");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select clienteconta from formapag"), ElementsAre("BB"));
}

/// The head office corrected an account's name, or chose one that the branch registered only when the notice came.
/// Nobody has chosen another one at the branch. A month later the firm has another bank.
TEST_F(FormasNaTroca, ABranchGoesOnFollowingAFormWhoseAccountItLackedOnce) {
    for (const bool cadastra : {false, true}) {
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const char* tabela : {"renome", "formapag", "conta"}) Sql({"delete from ?", Identificador(tabela)});
            Sql("insert into conta (clienteconta) values ('ITAU'),('SICOOB')");
            Sql("insert into formapag (descricao,clienteconta) values ('PIX','ITAU')");
        }
        FixaRelogio(HojeDoTeste, {18, 0, 0});
        Desce({"Forma de Pagamento"});
        FixaRelogio(HojeDoTeste + 1, {18, 0, 0});
        Entra("MATRIZ");
        Sql("update conta set clienteconta='ITAU PJ' where clienteconta='ITAU'");
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag formapag"), {"ITAU", "ITAU PJ"});
        robo.Tolera("[PIX] vai para a conta [ITAU PJ]");
        Desce({"Forma de Pagamento"});
        if (cadastra) Sql("insert into conta (clienteconta) values ('ITAU PJ')");
        FixaRelogio(HojeDoTeste + 2, {18, 0, 0});
        Desce({"Forma de Pagamento"});
        EXPECT_EQ(Valor("select clienteconta from formapag"), cadastra ? "ITAU PJ" : "ITAU");
        FixaRelogio(HojeDoTeste + 30, {18, 0, 0});
        Entra("MATRIZ");
        Sql("update formapag set clienteconta='SICOOB'");
        Desce({"Forma de Pagamento"});
        EXPECT_EQ(Valor("select clienteconta from formapag"), "SICOOB") << cadastra;
    }
}

/// Every installation begins with a "VISA" that costs 3,5%. The branch typed what its own operator charges.
TEST_F(FormasNaTroca, ABranchHearsThatTheListTakesBackTheFeeThatItTyped) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao,tarifa,dias) values ('VISA',3.5,0,30),('ELO',3.5,0,30)");
    }
    Sql("update formapag set administracao=2,dias=1 where descricao='VISA'");
    robo.Ok("[VISA] % Adm Cartão: era 2, agora é 3,5\n[VISA] Dias p/ Receber: era 1, agora é 30");
    Desce({"Forma de Pagamento"});
    Desce({"Forma de Pagamento"});
}

/// The clerk left the sample "VISA" as it was, and added one for her company. As she then asks, the head office does so
/// too.
TEST_F(FormasNaTroca, ABranchHearsOfAFeeOnlyWhenAnotherOneGoesForIt) {
    const TSql doNorte =
        "insert into formapag (descricao,empresa,administracao,tarifa,dias,ativo) values "
        "('VISA','NORTE',2,0,30,'S')";
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao,tarifa,dias,ativo) values ('VISA',3.5,0,30,'S')");
    }
    Sql(doNorte);
    robo.Ok("[VISA] % Adm Cartão: era 2, agora é 3,5");
    Desce({"Forma de Pagamento"});
    Sql("update formapag set administracao=2");
    Entra("MATRIZ");
    Sql(doNorte);
    for (int vez = 0; vez < 2; ++vez) Desce({"Forma de Pagamento"});
}

/// The branch sells on credit, and its clerk put "S" in the forms by which clients owe, as the guide asks: without it
/// no limit keeps anybody from buying. Who deposits gets no slips. The head office filled in neither column.
TEST_F(FormasNaTroca, AListLeavesABranchTheLimitsOfItsClientsAndWhoGetsNoSlips) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao,tarifa,dias,ativo,usarboleto) values "
            "('BOLETO',0,0,0,'S',null),('DEPOSITO',0,0,0,'S',null)");
    }
    Sql("update formapag set debitarlimitecreditocliente='S',usarboleto=if(descricao='DEPOSITO','N','S')");
    Sql("insert into cliente (id_cliente,fantasia,empresa,limitecredito,atualizado) values "
        "(1,'ACME','NORTE',1000,'2024-03-01')");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,formapagamento,valorprevisto,"
        "datahoraatualizado) values (1,'NORTE','2','ACME','A','2024-03-02','DEPOSITO',900,now())");
    const auto disponivel = [] { return SaldoDevedorCliente("ACME", "NORTE", HojeDoTeste).CreditoDisponivel(); };
    const TSql semBoleto{"select ? from recpag", PagoSemBoleto("recpag")};
    EXPECT_EQ(disponivel(), TMoeda(100));
    EXPECT_EQ(Valor(semBoleto), "1");
    Desce({"Forma de Pagamento"});
    EXPECT_EQ(disponivel(), TMoeda(100)) << robo.Vistas().join('|').toStdString();
    EXPECT_EQ(Valor(semBoleto), "1") << robo.Vistas().join('|').toStdString();
}

/// The head office had typed them by mistake, and the branch has them by its list.
TEST_F(FormasNaTroca, WhatTheHeadOfficeClearsInAFormGoesAtTheBranch) {
    LancaNosDois();
    Entra("MATRIZ");
    Sql("insert into formapag (descricao,administracao,tarifa,dias,ativo,usarboleto,debitarlimitecreditocliente) "
        "values "
        "('BOLETO',0,0,0,'S','N','S'),('CREDIARIO',2,0,30,'S','N','S')");
    Noite(4, FormasETitulos);
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update formapag set usarboleto='',debitarlimitecreditocliente=''");
    Sql("insert into renome (campo,antigo,novo,momento) select 'apagado',descricao,coluna,now() from formapag join "
        "(select 'usarboleto' coluna union select 'debitarlimitecreditocliente') c");
    robo.Tolera("mudou estas formas de pagamento");
    Noite(5, FormasETitulos);
    EXPECT_THAT(Linhas("select descricao,usarboleto,debitarlimitecreditocliente from formapag order by 1"),
                ElementsAre("BOLETO||", "CREDIARIO||"));
}

/// A blank means that they get slips.
TEST_F(FormasNaTroca, ABranchHearsThatItsTitlesGetNoMoreSlips) {
    for (const auto& [onde, boleto] : {std::pair("MATRIZ", "N"), {"NORTE", ""}}) {
        Entra(onde);
        Sql(
            {"insert into formapag (descricao,administracao,tarifa,dias,ativo,usarboleto) values "
             "('FATURADO',0,0,0,'S',?)",
             QString(boleto)});
    }
    Lanca(1, "FATURADO");
    robo.Ok("[FATURADO] Usar emitir boleto");
    Desce({"Forma de Pagamento"});
}

/// The head office calls its till CAIXA MATRIZ by now. The branch registers that beside its own, with the same company.
TEST_F(FormasNaTroca, ABranchsCashStaysInItsTillWhenTheHeadOfficeRenamesItsOwn) {
    const TSql dinheiro = "select clienteconta from formapag where descricao='DINHEIRO'";
    FixaRelogio({2024, 3, 1}, {8, 0, 0});
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa,ativa) values ('CAIXA','','S')");
        Sql("insert into formapag (descricao,ativo,clienteconta) values ('DINHEIRO','S','CAIXA')");
    }
    for (const int dia : {1, 2}) Noite(dia, FormasETitulos);
    FixaRelogio({2024, 3, 3}, {9, 0, 0});
    Entra("MATRIZ");
    Sql("update conta set clienteconta='CAIXA MATRIZ',empresa='MATRIZ'");
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag formapag"), {"CAIXA", "CAIXA MATRIZ"});
    Entra("NORTE");
    Sql("insert into conta (clienteconta,empresa,ativa) values ('CAIXA MATRIZ','MATRIZ','S')");
    Noite(3, FormasETitulos);
    EXPECT_EQ(Valor(dinheiro), "CAIXA");
    EXPECT_FALSE(robo.Vistas().join(' ').contains("DINHEIRO")) << "somebody was told";
}

}  // namespace
}  // namespace torvic
