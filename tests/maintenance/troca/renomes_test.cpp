#include "db/schema/renomes.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "db/schema/formas.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// A client's name is his who has it today at either end, since the lists tell. An account's is not: the branch has not
/// heard of the new BB.
TEST_F(Troca, TitlesArriveUnderThePresentNamesOfWhatWasRenamedHere) {
    const auto renomeia = [](const TSql& cadastro, const char* chave, const char* coluna, const char* antigo,
                             const char* novo) {
        Sql({"update ? set ?=? where ?=?", cadastro, Identificador(chave), QString(novo), Identificador(chave),
             QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas(coluna, "recpag hstconta"), {antigo, novo});
    };
    const auto incluiBB = [] {
        Sql("insert into conta (clienteconta) values ('BB')");
        AnotaNomeNovo(TcDb->Rede, EmTabelas("clienteconta", "recpag"), "BB");
    };
    Sql("delete from conta");
    Sql("insert into conta (clienteconta) values ('ITAU'),('BB')");
    Sql("insert into cliente (fantasia,empresa) values ('JOAO','MATRIZ'),('ANA','MATRIZ')");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta,cliente) values "
        "(1,'NORTE','2','A','2024-03-02','ITAU','JOAO'),(2,'NORTE','2','B','2024-03-02','BB','ANA'),"
        "(3,'NORTE','2','C','2024-03-02','SO DAQUI','AVULSO')");
    Sobe();
    renomeia("conta", "clienteconta", "clienteconta", "ITAU", "ITAU PJ");
    renomeia("conta", "clienteconta", "clienteconta", "Itau PJ", "ITAU 1");
    renomeia("conta", "clienteconta", "clienteconta", "BB", "BB 1");
    incluiBB();
    renomeia("cliente", "fantasia", "cliente", "JOAO", "JOAO SILVA");
    renomeia("cliente", "fantasia", "cliente", "ANA", "ANA SILVA");
    Entra("NORTE");
    Sql("insert into cliente (fantasia,empresa) values ('ANA','NORTE')");
    FixaRelogio(HojeDoTeste, {23, 0, 0});
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select clienteconta,cliente from recpag order by id_titulo"),
                    ElementsAre("ITAU 1|JOAO SILVA", "BB 1|ANA", "SO DAQUI|AVULSO"));
    }

    // What was renamed there arrives as it is called here, too.
    Entra("NORTE");
    Sql("insert into conta (clienteconta) values ('ITAU'),('BB')");
    Entra("MATRIZ");
    FixaRelogio(HojeDoTeste, {23, 30, 0});
    Sql({"update recpag set historico='y',?", MomentoDaAlteracao});
    Desce({"Movimento Financeiro"});
    const auto contas = [] { return Linhas("select clienteconta,historico from recpag order by id_titulo"); };
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB|y", "SO DAQUI|y"));

    Entra("MATRIZ");
    Sql({"update recpag set clienteconta='BB',? where id_titulo=3", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNoNorte("a conta [BB] daqui é a que a outra instalação hoje chama de [BB 1]");
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB|y", "SO DAQUI|y"));
    renomeia("conta", "clienteconta", "clienteconta", "BB", "BB 1");
    incluiBB();
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB 1|y", "BB|y"));
}

/// Each installation begins with an account called "CAIXA", which many people rename to that of their bank.
TEST_F(Troca, AnAccountThatWasRenamedBeforeTheFirstExchangeIsNoneOfTheOtherEnds) {
    const auto renomeia = [](const char* novo) {
        Sql({"update conta set clienteconta=?", QString(novo)});
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {"CAIXA", novo});
    };
    const auto lanca = [](int id, const char* empresa, const char* conta) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta) values "
             "(?,?,'2',?,'2024-03-02',?)",
             id, QString(empresa), id, QString(conta)});
    };
    const auto contas = [] { return Linhas("select clienteconta from recpag order by id_titulo"); };
    FixaRelogio(HojeDoTeste, {8, 0, 0});
    Sql("delete from conta");
    for (const char* onde : {"MATRIZ", "NORTE", "SUL"}) {
        Entra(onde);
        Sql("insert into conta (clienteconta) values ('CAIXA')");
    }
    renomeia("SICOOB");
    lanca(2, "SUL", "SICOOB");
    Entra("MATRIZ");
    renomeia("ITAU");
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    Entra("NORTE");
    lanca(1, "NORTE", "CAIXA");
    EnviaDaFilial();
    Entra("SUL");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE", "SUL"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA", "SICOOB"));
    lanca(3, "NORTE", "ITAU");
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA", "ITAU"));
}

/// A branch that was opened in a copy of the head office's folder calls its till otherwise before the first exchange.
/// Its bank account is still the head office's, whatever that one calls it since, and so is what the copy had as paid.
TEST_F(Troca, ABranchOpenedInACopyHasATillOfItsOwn) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update conta set clienteconta=? where clienteconta=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {antigo, novo});
    };
    // The cash of the days before the program was there is posted later.
    const auto lanca = [](int id, const char* conta) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,situacao,clienteconta) "
             "values (?,'NORTE','2',?,'2024-03-02','2024-03-04',?,?)",
             id, id, PagoAgora, QString(conta)});
    };
    const auto contas = [] {
        return Linhas("select clienteconta from recpag where empresa='NORTE' order by id_titulo");
    };
    FixaRelogio({2024, 3, 8}, {8, 0, 0});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('CAIXA'),('ITAU')");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,situacao,clienteconta) "
            "values (8,'MATRIZ','2','8','2024-03-01',null,null,''),"
            "(1,'NORTE','2','0','2024-03-01','2024-03-02','P2024-03-02 18:00:00','CAIXA')");
    }
    AnotaAbertura("NORTE");
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    renomeia("CAIXA", "CAIXA NORTE");
    lanca(2, "CAIXA NORTE");
    lanca(3, "ITAU");
    Entra("MATRIZ");
    renomeia("ITAU", "ITAU PJ");
    for (const int hora : {18, 19}) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("NORTE");
        Sql({"update recpag set historico=?,?", hora, MomentoDaAlteracao});
        // The first one need not have the days from the opening on.
        FilialEnviarMatriz({"NORTE", {2024, 3, 12}, HojeDoTeste});
        robo.Tolera("Só entrou o movimento");
        RecebeNaMatriz({"NORTE"});
        if (hora == 18) lanca(4, "CAIXA");
        EXPECT_THAT(contas(), ElementsAre("CAIXA", "CAIXA NORTE", "ITAU PJ", "CAIXA")) << hora;
        Desce({"Movimento Financeiro"});
        EXPECT_THAT(contas(), ElementsAre("CAIXA NORTE", "CAIXA NORTE", "ITAU", "CAIXA")) << hora;
    }
    FixaRelogio(HojeDoTeste, {20, 0, 0});
    renomeia("ITAU", "ITAU 1");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Sobe();
    EXPECT_THAT(contas(), ElementsAre("CAIXA", "CAIXA NORTE", "ITAU PJ", "CAIXA"));
}

/// What the copy had is the same at both ends, under the name of each.
TEST_F(Troca, TheTillOfABranchOpenedInACopyTakesNothingOfTheHeadOffices) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('CAIXA')");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,clienteconta) select "
            "seq,'MATRIZ','2',seq,'2024-03-01',if(seq%2,curdate(),null),'CAIXA' from seq_1_to_10");
    }
    AnotaAbertura("NORTE");
    Sql("update conta set clienteconta='CAIXA NORTE'");
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {"CAIXA", "CAIXA NORTE"});
    const auto contas = [] { return Linhas("select distinct clienteconta from recpag"); };
    Sobe();
    EXPECT_THAT(contas(), ElementsAre("CAIXA"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA NORTE"));
}

/// The head office has one for each company, and tells them apart by new names.
TEST_F(Troca, ABranchsTitlesStayInItsOwnAccountWhenItsNamesakeIsRenamed) {
    Sql("delete from conta");
    Sql("insert into conta (clienteconta,empresa) values ('ITAU','MATRIZ'),('ITAU','NORTE')");
    const auto renomeia = [](const QString& empresa) {
        const QString novo = "ITAU " + empresa;
        Sql({"update conta set clienteconta=? where empresa=?", novo, empresa});
        const auto dela = [=](const TSql& coluna) { return TSql{"?=?", coluna, empresa}; };
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"),
                      {.Antigo = "ITAU", .Novo = novo, .Empresas = dela});
    };
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta,datahoraatualizado) "
             "values (?,'NORTE','2',?,'2024-03-02','ITAU',now())",
             id, id});
        // The head office has a share in it.
        Sql(
            {"insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,documento,datadocumento,clienteconta,"
             "datahoraatualizado) values (?,?,'R','MATRIZ','4','RT','2024-03-02','ITAU',now())",
             id + 10, id});
    };
    const auto contas = [] { return Linhas("select clienteconta from recpag order by id_titulo"); };
    Entra("NORTE");
    Sql("insert into conta (clienteconta) values ('ITAU')");
    int id = 0;
    for (const auto& [renomeada, dela] : {std::pair("MATRIZ", "ITAU"), {"NORTE", "ITAU NORTE"}}) {
        Entra("MATRIZ");
        renomeia(renomeada);
        Entra("NORTE");
        lanca(++id);
        Sobe();
        EXPECT_THAT(contas(), Each(QString(dela)));
        FixaRelogio(HojeDoTeste, {22 + id, 0, 0});
        Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
        Desce({"Movimento Financeiro"});
        EXPECT_THAT(contas(), Each(QString("ITAU")));
    }
}

/// The head office had accounts of one name for each company. A branch that was opened in a copy gives its own others,
/// the till before the first exchange.
TEST_F(Troca, EachCompanysMoneyStaysInItsOwnAccountWhenABranchRenamesOne) {
    const auto renomeia = [](const QString& conta) {
        const QString nova = conta + " NORTE";
        Sql({"update conta set clienteconta=? where clienteconta=? and empresa='NORTE'", nova, conta});
        const auto dela = [](const TSql& coluna) { return TSql{"?='NORTE'", coluna}; };
        PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"),
                      {.Antigo = conta, .Novo = nova, .Empresas = dela});
    };
    const auto contas = [] { return Linhas("select empresa,clienteconta from recpag order by id_titulo"); };
    const auto paga = [](int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set datapagamento=?,situacao=concat('P',now()),?", HojeDoTeste, MomentoDaAlteracao});
    };
    FixaRelogio(HojeDoTeste, {8, 0, 0});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta,empresa) values "
            "('ITAU','MATRIZ'),('ITAU','NORTE'),('CAIXA','MATRIZ'),('CAIXA','NORTE')");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta) values "
            "(1,'MATRIZ','2','1','2024-03-01','ITAU'),(2,'NORTE','2','2','2024-03-01','ITAU'),"
            "(3,'MATRIZ','2','3','2024-03-01','CAIXA'),(4,'NORTE','2','4','2024-03-01','CAIXA')");
    }
    AnotaAbertura("NORTE");
    FixaRelogio(HojeDoTeste, {8, 30, 0});
    renomeia("CAIXA");
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    Sobe();
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {10, 0, 0});
    renomeia("ITAU");
    Entra("MATRIZ");
    paga(11);
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|ITAU", "NORTE|ITAU NORTE", "MATRIZ|CAIXA", "NORTE|CAIXA NORTE"));
    paga(12);
    Sobe();
    EXPECT_THAT(contas(), ElementsAre("MATRIZ|ITAU", "NORTE|ITAU", "MATRIZ|CAIXA", "NORTE|CAIXA"));
}

/// Each end goes by the name that it has for the branch, and for the head office.
TEST_F(Troca, ACompanyIsTheSameUnderTheNameThatEachEndGaveIt) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update empresa set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("empresa", "recpag cliente venda"), {antigo, novo});
    };
    const auto edita = [](int hora, const char* historico) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set historico=?,?", QString(historico), MomentoDaAlteracao});
    };
    const auto titulos = [] { return Linhas("select empresa,historico from recpag where documento='A'"); };
    Sql("insert into empresa (descricao) values ('MATRIZ'),('NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (2,'MATRIZ','2','B','2024-03-02')");
    // As the company that each installation begins with.
    renomeia("Empresa", "MATRIZ");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','ACME')");
    EnviaDaMatriz({"Cliente"});
    Entra("NORTE");
    renomeia("Empresa", "NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','ACME')");
    EnviaDaFilial();
    Entra("MATRIZ");
    renomeia("NORTE", "NORTE 1");
    renomeia("MATRIZ", "SEDE");
    RecebeNaMatriz({"NORTE 1"});
    EXPECT_THAT(titulos() + Linhas("select empresa from cliente"), ElementsAre("NORTE 1|", "NORTE 1"));

    edita(12, "x");
    MatrizEnviarFilial(Marco("SEDE"), {"Movimento Financeiro", "Cliente"});
    RecebeNoNorte();
    EXPECT_THAT(titulos() + Linhas("select empresa from cliente"), ElementsAre("NORTE|x", "NORTE"));
    EXPECT_EQ(Valor("select count(*) from recpag"), "1") << "the head office's own titles stay there";

    renomeia("NORTE", "N2");
    edita(13, "z");
    FilialEnviarMatriz(Marco("N2"));
    RecebeNaMatriz({"NORTE 1"});
    EXPECT_THAT(titulos(), ElementsAre("NORTE 1|z"));

    // Each still knows until when it has the other's data.
    renomeia("NORTE 1", "NORTE 3");
    EXPECT_EQ(RecebidoAte(HojeDoTeste), HojeDoTeste);
    EXPECT_EQ(RecebidoAte(HojeDoTeste, "NORTE 3"), HojeDoTeste);
    MatrizEnviarFilial(Marco("SEDE"), {"Movimento Financeiro"});
    Entra("NORTE");
    EXPECT_EQ(DadosDaFilialAte("N2", MudancasDoPacote(ftp.Caminho("Sede.zip")).value()).Data, HojeDoTeste);
}

/// The exchange names its packages by the first letters of that name.
TEST_F(Troca, AHeadOfficeWithALongNewNameStillReachesItsBranches) {
    const auto chama = [](const QString& matriz) {
        Configuracoes.EmpresaMatriz = matriz;
        Configuracoes.MatrizFtp = CodigoNaTroca(matriz);
    };
    const auto passaASeChamar = [&](const char* antigo, const char* novo) {
        Entra("MATRIZ");
        Sql({"update empresa set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("empresa", "recpag cliente"), {antigo, novo});
        chama(novo);
        Configuracoes.FilialFtp = Configuracoes.MatrizFtp;
    };
    Sql("insert into empresa (descricao) values ('NORTE'),('PADARIA SUL')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    EnviaDaMatriz({"Movimento Financeiro"});
    int hora = 8;
    for (const auto& [antigo, novo] : {std::pair("MATRIZ", "PADARIA CENTRAL"), {"PADARIA CENTRAL", "SEDE"}}) {
        FixaRelogio(HojeDoTeste, {++hora, 0, 0});
        passaASeChamar(antigo, novo);
        Sql({"update recpag set historico=?,?", QString(novo), MomentoDaAlteracao});
        MatrizEnviarFilial(Marco(Configuracoes.FilialFtp.trimmed()), {"Movimento Financeiro"});
        robo.Ok("é o desta instalação").Ok("falha nas filiais");
        MatrizReceberFilial(Marco("MATRIZ"), {novo});
        chama("MATRIZ");
        RecebeNoNorte();
        EXPECT_EQ(Valor("select historico from recpag"), novo);
    }
    // This one calls it as it was called in between.
    chama("PADARIA CENTRAL");
    Sql("update recpag set historico='',datahoraatualizado=null");
    RecebeNoNorte();
    EXPECT_EQ(Valor("select historico from recpag"), "SEDE");
}

/// Each installation has its own accounts, and its titles and clients their forms.
TEST_F(Troca, AListOfFormsOfPaymentLeavesABranchThoseOfItsTitlesAndItsAccounts) {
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
                    UnorderedElementsAre("BOLETO|0|SICOOB", "VISA|4|CAIXA", "PIX NORTE|1|SICOOB", "ELO|3|SICOOB",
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

TEST_F(Troca, AFormOfPaymentIsOneUnderTheNameThatTheHeadOfficeGaveIt) {
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,datahoraatualizado) "
             "values (?,'NORTE','2',?,'2024-03-02','CARTAO',now())",
             id, id});
    };
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update formapag set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("formapagamento", "recpag cliente"), {antigo, novo});
    };
    const TSql formas = "select descricao,administracao from formapag";
    const TSql emUso = "select formapagamento from recpag union all select formapagamento from cliente";
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao) values ('CARTAO',3)");
        Sql("insert into cliente (fantasia,empresa,formapagamento) values ('ANA','NORTE','CARTAO')");
        lanca(1);
    }
    Entra("NORTE");
    // Whoever is saving a client has just found the old name registered.
    Sql("create trigger salvando before update on cliente for each row if new.formapagamento<>old.formapagamento and "
        "is_used_lock(concat(database(),'.agenda')) is null then signal sqlstate '45000'; end if");
    Entra("MATRIZ");
    renomeia("CARTAO", "VISA");
    Sql("update formapag set administracao=4");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas(formas), ElementsAre("VISA|4"));
    EXPECT_THAT(Linhas(emUso), ElementsAre("VISA", "VISA"));

    // The branch registers another one under the former name, and the head office takes the fee off the first.
    Sql("insert into formapag (descricao,administracao) values ('CARTAO',1)");
    Sql("insert into renome (campo,antigo,novo,momento) values ('formapagamento','CARTAO','CARTAO',now()+interval 1 "
        "minute)");
    lanca(2);
    Entra("MATRIZ");
    Sql("update formapag set administracao=0");
    Sql("insert into renome (campo,antigo,novo,momento) values ('apagado','VISA','taxa',now())");
    renomeia("VISA", "VISA LOJA");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas(formas), UnorderedElementsAre("VISA LOJA|0", "CARTAO|1"));
    EXPECT_THAT(Linhas(emUso), ElementsAre("VISA LOJA", "CARTAO", "VISA LOJA"));
}

/// Both on one day: the firm has another card operator. The branch gave the new one's fee to what clients pay by the
/// former one, and then the head office did.
TEST_F(Troca, ATitleKeepsItsFormOfPaymentWhereItsFormerNameIsThatOfANewOne) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao) values ('CARTAO',3)");
    }
    // Of two titles that differ in their forms alone, either may stay.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,formapagamento,"
        "datahoraatualizado) select seq,seq,'NORTE','2',seq,'2024-03-02','CARTAO',now() from seq_1_to_9");
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"CARTAO", "VISA"});
    Sql("update formapag set descricao='VISA'");
    Sql("insert into formapag (descricao,administracao) values ('CARTAO',1)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "CARTAO");
    // Nobody there knows of it yet.
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,datahoraatualizado) values "
        "(10,'NORTE','2','10','2024-03-02','CARTAO',now())");
    Sobe();
    EXPECT_THAT(Linhas("select distinct formapagamento from recpag"), ElementsAre("VISA"));
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select descricao,administracao from formapag"), UnorderedElementsAre("VISA|3", "CARTAO|1"));
    EXPECT_THAT(Linhas("select distinct formapagamento from recpag"), ElementsAre("VISA"));
    Sobe();
    EXPECT_THAT(Linhas("select distinct formapagamento from recpag"), ElementsAre("VISA"));
}

/// Each card has its fee, whatever either end calls it by now.
TEST_F(Troca, ATitleKeepsItsFormOfPaymentWhicheverEndGivesItsNameToAnotherOne) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update formapag set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAForma(), {antigo, novo});
    };
    const auto lanca = [](int id, const char* forma) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,formapagamento,"
             "datahoraatualizado) values (?,?,'NORTE','2',?,'2024-03-02',?,now())",
             id, id, id, QString(forma)});
    };
    const auto taxas = [] {
        return Linhas(
            "select administracao from recpag left join formapag on descricao=formapagamento order by id_titulo");
    };
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao) values ('CARTAO',3),('VISA',1)");
    }
    lanca(1, "CARTAO");
    lanca(2, "VISA");
    Desce({"Movimento Financeiro"});

    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    for (const auto& [antigo, novo] : {std::pair("CARTAO", "TROCA"), {"VISA", "CARTAO"}, {"TROCA", "VISA"}})
        renomeia(antigo, novo);
    Entra("NORTE");
    lanca(3, "CARTAO");
    Sobe();
    EXPECT_THAT(taxas(), ElementsAre("3", "1", "3"));
    for (const QStringList& itens :
         {QStringList{"Movimento Financeiro"}, {"Forma de Pagamento", "Movimento Financeiro"}}) {
        Desce(itens);
        EXPECT_THAT(taxas(), ElementsAre("3", "1", "3"));
    }
    EXPECT_EQ(Valor("select formapagamento from recpag where id_titulo=1"), "VISA");

    FixaRelogio(HojeDoTeste + 2, {9, 0, 0});
    renomeia("VISA", "VISA ANTIGO");
    Sql("insert into formapag (descricao,administracao) values ('VISA',5)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "VISA");
    lanca(4, "VISA");
    EnviaDaFilial();
    robo.Ok("veio como [VISA 2]");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select formapagamento from recpag order by id_titulo"),
                ElementsAre("VISA", "CARTAO", "VISA", "VISA 2"));
    // The clerk registers it, as he is told to, and corrects its name.
    Sql("insert into formapag (descricao,administracao) values ('VISA2',5)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "VISA2");
    renomeia("VISA2", "VISA 2");
    Sobe();
    EXPECT_EQ(Valor("select formapagamento from recpag where id_titulo=4"), "VISA 2");
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    EXPECT_THAT(taxas(), ElementsAre("3", "1", "3", "5"));
}

/// The head office tells two companies' cards apart, of which the branch has not heard.
TEST_F(Troca, ATitleHasTheCardOfItsCompanyWhereTheHeadOfficeRenamesIt) {
    Sql("insert into formapag (descricao,empresa,administracao) values ('VISA','MATRIZ',2),('VISA','NORTE',3)");
    Desce({"Forma de Pagamento"});
    Entra("MATRIZ");
    Sql("update formapag set descricao='VISA NORTE' where empresa='NORTE'");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(),
                  {.Antigo = "VISA", .Novo = "VISA NORTE", .Empresas = [](const TSql& coluna) {
                       return TSql{"?='NORTE'", coluna};
                   }});
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento) values "
        "(1,'NORTE','2','1','2024-03-02','VISA')");
    Sobe();
    EXPECT_THAT(Linhas("select formapagamento from recpag"), ElementsAre("VISA NORTE"));
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select formapagamento from recpag"), ElementsAre("VISA NORTE"));
}

/// Both ends gave a card the name "MASTER": each another one.
TEST_F(Troca, ACardDoesNotTakeTheNameOfAnotherOneOfTheBranch) {
    const auto renomeia = [](const char* antigo, const char* novo) {
        Sql({"update formapag set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, ReferenciasAForma(), {antigo, novo});
    };
    Sql("insert into formapag (descricao,administracao) values ('ELO',3),('VISA',1)");
    Desce({"Forma de Pagamento"});
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento) values "
        "(1,'NORTE','2','1','2024-03-02','ELO'),(2,'NORTE','2','2','2024-03-02','VISA')");
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    renomeia("VISA", "MASTER");
    Entra("MATRIZ");
    renomeia("ELO", "MASTER");
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select administracao from recpag join formapag on descricao=formapagamento order by id_titulo"),
                ElementsAre("3", "1"));
}

/// The branch never used the head office's "VISA", deleted it, and calls its other card so.
TEST_F(Troca, ACardDoesNotTakeOverTheDeletedOneThatHadItsNewName) {
    Sql("insert into formapag (descricao,administracao) values ('VISA',3),('CARTAO VISA',1)");
    Desce({"Forma de Pagamento"});
    Sql("delete from formapag where descricao='VISA'");
    Sql("update formapag set descricao='VISA'");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"CARTAO VISA", "VISA"});
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento) values "
        "(1,'NORTE','2','1','2024-03-02','VISA')");
    Sobe();
    EXPECT_THAT(Linhas("select formapagamento from recpag"), ElementsAre("CARTAO VISA"));
    EnviaDaMatriz({"Forma de Pagamento", "Movimento Financeiro"});
    robo.Ok("veio como [VISA 2]");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select administracao from recpag join formapag on descricao=formapagamento"), ElementsAre("1"));
}

/// A branch that begins with a copy of the folder has exchanged nothing when the head office renames its card.
TEST_F(Troca, ACopyOfTheFolderKnowsACardThatWasRegisteredJustBefore) {
    Sql("insert into formapag (descricao,administracao) values ('CARTAO',3)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "CARTAO");
    const QString matriz = TcDb->Rede.Parametros.Banco;
    Entra("NORTE");
    for (const char* tabela : {"formapag", "renome"})
        Sql({"insert into ? select * from ?", Identificador(tabela), Identificador(matriz + '.' + tabela)});
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento) values "
        "(1,'NORTE','2','1','2024-03-02','CARTAO')");
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"CARTAO", "VISA"});
    Sql("update formapag set descricao='VISA'");
    Sql("insert into formapag (descricao,administracao) values ('CARTAO',1)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "CARTAO");
    Sobe();
    EXPECT_THAT(Linhas("select formapagamento from recpag"), ElementsAre("VISA"));
}

/// Receiving such a list would rename forms for ever.
TEST_F(Troca, AListOfFormsComesInThoughOneOfTheBranchIsTwoAtTheHeadOffice) {
    const auto cadastra = [](const std::vector<std::pair<int, QString>>& identidades) {
        Sql("insert into formapag (descricao,administracao) values ('A',1),('B',2),('C',3)");
        for (const auto& [identidade, nome] : identidades)
            Sql({"insert into renome (campo,antigo,novo) values (?,?,?)", IdentidadeDaForma, identidade, nome});
    };
    cadastra({{1, "B"}, {2, "C"}, {3, "A"}, {4, "A"}});
    Entra("NORTE");
    cadastra({{1, "A"}, {2, "A"}, {3, "B"}, {4, "C"}});
    Desce({"Forma de Pagamento"});
    EXPECT_THAT(Linhas("select descricao,administracao from formapag"), UnorderedElementsAre("A|1", "B|2", "C|3"));
}

/// The head office went back to the backup from before a new card got the old one's name.
TEST_F(Troca, ACardThatABackupOfTheHeadOfficeLacksIsNotTheOneThatHadItsNameThen) {
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,datahoraatualizado) "
             "values (?,'NORTE','2',?,'2024-03-02','VISA',now())",
             id, id});
    };
    Sql("insert into formapag (descricao,administracao) values ('VISA',6)");
    lanca(1);
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    Sobe();
    const QStringList tabelas{"formapag", "recpag", "renome"};
    for (const QString& tabela : tabelas)
        Sql({"create table ? select * from ?", Identificador("bk" + tabela), Identificador(tabela)});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"VISA", "VISA STONE"});
    Sql("update formapag set descricao='VISA STONE'");
    Sql("insert into formapag (descricao,administracao) values ('VISA',1)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "VISA");
    lanca(2);
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    lanca(3);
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
    EXPECT_THAT(Linhas("select formapagamento from recpag order by id_titulo"),
                ElementsAre("VISA", "VISA 2", "VISA 2"));
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select administracao from recpag join formapag on descricao=formapagamento order by id_titulo"),
                ElementsAre("6", "1", "1"));
}

/// Neither end has heard yet how the other one tells its forms of payment.
TEST_F(Troca, ATitleKeepsItsFormOfPaymentOnTheFirstEveningAfterTheUpgrade) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao,administracao) values ('CARTAO',3)");
    }
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento) values "
        "(1,'NORTE','2','1','2024-03-02','CARTAO')");
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql({"delete from renome where campo=?", IdentidadeDaForma});
    }
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"CARTAO", "VISA"});
    Sql("update formapag set descricao='VISA'");
    Sql("insert into formapag (descricao,administracao) values ('CARTAO',1)");
    AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "CARTAO");
    Entra("NORTE");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Sobe();
    EXPECT_THAT(Linhas("select formapagamento,historico from recpag"), ElementsAre("VISA|x"));
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select formapagamento from recpag"), ElementsAre("VISA"));
    EXPECT_THAT(Linhas("select descricao,administracao from formapag"), UnorderedElementsAre("VISA|3", "CARTAO|1"));
}

/// The head office's list had brought it there once more, under the head office's name.
TEST_F(Troca, ACardThatABranchRenamedBeforeTheUpgradeHasTheHeadOfficesFee) {
    Sql("insert into formapag (descricao,administracao) values ('VISA',3)");
    Entra("NORTE");
    Sql("insert into formapag (descricao,administracao) values ('VISA LOJA',3),('VISA',3)");
    AnotaRenome("formapagamento", "VISA", "VISA LOJA");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento) values "
        "(1,'NORTE','2','1','2024-03-02','VISA LOJA'),(2,'NORTE','2','2','2024-03-02','VISA')");
    Sobe();
    EXPECT_THAT(Linhas("select formapagamento from recpag"), ElementsAre("VISA", "VISA"));
    Desce({"Forma de Pagamento", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select formapagamento from recpag order by id_titulo"), ElementsAre("VISA LOJA", "VISA"));
}

/// The head office begins the year with new centres. The branch goes on with its own, is paid for a title and files
/// another one. The income statement of last year would change.
TEST_F(Troca, ATitleKeepsItsCentreWhereItsFormerNameIsThatOfANewOne) {
    const std::vector<TReferencia> titulos = EmTabelas("custoprincipal", "recpag");
    Sql("insert into ccustop (descricao) values ('VENDAS')");
    // Of two titles that differ in their centres alone, either may stay.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,custoprincipal,datahoraatualizado) select "
        "seq,seq,'NORTE','2','2024-03-02',if(seq=9,'OUTRO','VENDAS'),now() from seq_1_to_9");
    Desce({"Movimento Financeiro"});
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    PropagaRenome(TcDb->Rede, titulos, {"VENDAS", "VENDAS 2023"});
    Sql("update ccustop set descricao='VENDAS 2023' where descricao='VENDAS'");
    Sql("insert into ccustop (descricao) values ('VENDAS')");
    AnotaNomeNovo(TcDb->Rede, titulos, "VENDAS");
    Entra("NORTE");
    Sql({"update recpag set tipo='4',datapagamento=curdate(),valorreal=9,? where id_titulo=1", MomentoDaAlteracao});
    {
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set custoprincipal='VENDAS',? where id_titulo=9", MomentoDoBoleto()});
        LembraAnotacoes(transacao, 9, {"custoprincipal"});
        transacao.Confirma();
    }
    Sobe();
    EXPECT_THAT(Linhas("select custoprincipal,count(*),sum(tipo='4') from recpag group by 1"),
                UnorderedElementsAre("VENDAS 2023|8|1", "VENDAS|1|0"));
}

TEST_F(Troca, ATitleKeepsItsCentreWhereTwoChangeTheirNames) {
    Sql("insert into ccustop (descricao) values ('LOJA'),('OFICINA')");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,custoprincipal,datahoraatualizado) select "
        "seq,seq,'NORTE','2','2024-03-02',if(seq=9,'OFICINA','LOJA'),now() from seq_1_to_9");
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    for (const auto& [antigo, novo] : {std::pair("LOJA", "TROCA"), {"OFICINA", "LOJA"}, {"TROCA", "OFICINA"}}) {
        Sql({"update ccustop set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("custoprincipal", "recpag"), {antigo, novo});
    }
    const TSql centros = "select custoprincipal,count(*) from recpag group by 1";
    Sobe();
    EXPECT_THAT(Linhas(centros), UnorderedElementsAre("OFICINA|8", "LOJA|1"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas(centros), UnorderedElementsAre("LOJA|8", "OFICINA|1"));
}

/// The list of forms does not go each day.
TEST_F(Troca, AClientHasHisFormOfPaymentUnderTheNameOfEachEnd) {
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into formapag (descricao) values ('CARTAO')");
        Sql("insert into cliente (fantasia,empresa,formapagamento) values ('ANA','NORTE','CARTAO')");
    }
    const TSql formas = "select formapagamento from cliente union all select descricao from formapag";
    Sql("update formapag set descricao='VISA'");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"CARTAO", "VISA"});
    Sobe();
    EXPECT_THAT(Linhas(formas), ElementsAre("VISA", "VISA"));
    for (const auto& [itens, nome] :
         {std::pair(QStringList{"Cliente"}, "CARTAO"), {QStringList{"Cliente", "Forma de Pagamento"}, "VISA"}}) {
        EnviaDaMatriz(itens);
        RecebeNoNorte();
        EXPECT_THAT(Linhas(formas), ElementsAre(nome, nome));
    }
}

/// The new name that a package brings is no later write of the titles than the correction that it brings too.
TEST_F(Troca, ANewNameDoesNotRevertWhatWasCorrectedWithIt) {
    const auto cadastra = [](const char* nome, int hora, const char* vencimento) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"insert into cliente (fantasia,cpf,empresa) values (?,'111.444.777-35','NORTE')", QString(nome)});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,datadocumento,datavencimento,datahoraatualizado) "
             "values (1,'NORTE','2',?,'2024-03-02',?,now())",
             QString(nome), QString(vencimento)});
    };
    cadastra("NOVA", 10, "2024-05-31");
    Entra("NORTE");
    cadastra("VELHA", 9, "2024-04-30");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    Desce({"Cliente", "Movimento Financeiro"});
    EXPECT_THAT(Linhas("select cliente,datavencimento from recpag"), ElementsAre("NOVA|31/05/2024"));
}

/// Nobody wrote the titles when an account or a client got another name, and the other end did write the first.
TEST_F(Troca, ANewNameDoesNotRevertWhatTheOtherEndCorrected) {
    const auto lanca = [](int valor, int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,clienteconta,datadocumento,valorprevisto,"
             "datahoraatualizado) values (1,'NORTE','2','JOAO','ITAU','2024-01-02',?,now()),"
             "(2,'NORTE','2','JOAO','ITAU','2024-01-02',50,'2024-01-02')",
             valor});
    };
    lanca(100, 9);
    Sql("update conta set clienteconta='ITAU PJ' where clienteconta='ITAU'");
    Sql("insert into cliente (fantasia,empresa) values ('JOAO SILVA','NORTE')");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag hstconta"), {"ITAU", "ITAU PJ"});
    PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag hstconta"), {"JOAO", "JOAO SILVA"});
    Entra("NORTE");
    lanca(90, 10);
    Sobe();
    const auto titulos = [] { return Linhas("select cliente,valorprevisto from recpag order by id_titulo"); };
    EXPECT_THAT(titulos(), ElementsAre("JOAO SILVA|90", "JOAO SILVA|50"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(titulos(), ElementsAre(Tem("|90"), "JOAO SILVA|50"));
}

}  // namespace
}  // namespace torvic
