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

void IncluiConta(const QString& conta, const QString& empresa = "") {
    Sql({"insert into conta (clienteconta,empresa,ativa) values (?,?,'S')", conta, empresa});
    AnotaNomeNovo(TcDb->Rede, EmTabelas("clienteconta", "recpag"), conta);
}

void RenomeiaConta(const QString& antigo, const QString& novo) {
    Sql({"update conta set clienteconta=? where clienteconta=?", novo, antigo});
    PropagaRenome(TcDb->Rede, EmTabelas("clienteconta", "recpag"), {antigo, novo});
}

/// Of the branch, which is paid for it today.
void LancaPago(int id, const QString& conta) {
    Sql(
        {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datapagamento,valorreal,"
         "clienteconta,situacao,datahoraatualizado) values (?,?,'NORTE','4',?,'ANA',curdate(),curdate(),100,?,?,now())",
         id, id, id, conta, PagoAgora});
}

/// A title and what goes with it to another account, as its editor does.
void Passa(int id, const QString& conta) {
    TTransacaoDeTitulos transacao;
    Sql({"update recpag set clienteconta=?,? where ? in (id_titulo,id_origem)", conta, MomentoDaAlteracao, id});
    LembraAnotacoes(transacao, id, {ColunaDaConta});
    transacao.Confirma();
}

/// A client's name is his who has it today at either end, since the lists tell. An account's is not: the branch has not
/// heard of the new BB.
TEST_F(Troca, TitlesArriveUnderThePresentNamesOfWhatWasRenamedHere) {
    const auto renomeia = [](const TSql& cadastro, const char* chave, const char* coluna, const char* antigo,
                             const char* novo) {
        Sql({"update ? set ?=? where ?=?", cadastro, Identificador(chave), QString(novo), Identificador(chave),
             QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas(coluna, "recpag hstconta"), {antigo, novo});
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
    IncluiConta("BB");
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
    IncluiConta("BB");
    RecebeNoNorte();
    EXPECT_THAT(contas(), ElementsAre("ITAU|y", "BB 1|y", "BB|y"));
}

/// Each installation begins with an account called "CAIXA", which many people rename to that of their bank.
TEST_F(Troca, AnAccountThatWasRenamedBeforeTheFirstExchangeIsNoneOfTheOtherEnds) {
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
    RenomeiaConta("CAIXA", "SICOOB");
    lanca(2, "SUL", "SICOOB");
    Entra("MATRIZ");
    RenomeiaConta("CAIXA", "ITAU");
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
    RenomeiaConta("CAIXA", "CAIXA NORTE");
    lanca(2, "CAIXA NORTE");
    lanca(3, "ITAU");
    Entra("MATRIZ");
    RenomeiaConta("ITAU", "ITAU PJ");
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
    RenomeiaConta("ITAU", "ITAU 1");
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
    RenomeiaConta("CAIXA", "CAIXA NORTE");
    const auto contas = [] { return Linhas("select distinct clienteconta from recpag"); };
    Sobe();
    EXPECT_THAT(contas(), ElementsAre("CAIXA"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(contas(), ElementsAre("CAIXA NORTE"));
}

/// The head office had moved a payment of the branch into its till before the folder was copied.
TEST_F(Troca, WhatWasMovedBeforeTheCopyStaysInTheTillOfEachEnd) {
    robo.Tolera("Só entrou o movimento");
    FixaRelogio({2024, 3, 2}, {8, 0, 0});
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        IncluiConta("CAIXA");
        IncluiConta("ITAU");
        Sql("insert into recpag (id_titulo,empresa,tipo,documento) values (8,'MATRIZ','2','8')");
        LancaPago(1, "ITAU");
        Passa(1, "CAIXA");
    }
    FixaRelogio({2024, 3, 8}, {8, 0, 0});
    AnotaAbertura("NORTE");
    FixaRelogio({2024, 3, 8}, {9, 0, 0});
    RenomeiaConta("CAIXA", "CAIXA NORTE");
    Entra("MATRIZ");
    Sql({"update recpag set documento='NF 1',? where id_titulo=1", MomentoDaAlteracao});
    Noite(8);
    EXPECT_THAT(Linhas("select documento,clienteconta from recpag where id_titulo=1"), ElementsAre("NF 1|CAIXA NORTE"));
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

/// One end gives the account "BB" another name, and has a new one of that name. At the other one somebody had once
/// typed over it, and put it back.
class ContaBB : public Troca {
protected:
    ContaBB() {
        FixaRelogio({2024, 3, 1}, {18, 0, 0});
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from conta");
            Sql("insert into conta (clienteconta) values ('BB')");
        }
        Lanca(1);
        Sobe();
        Desce({"Movimento Financeiro"});
    }

    static void DaONome(int dia) {
        Renomeia(dia, 0, "BB", "BB ANTIGO");
        IncluiConta("BB");
    }
    static void DigitaErrado(int dia) {
        Renomeia(dia, 0, "BB", "BBB");
        Renomeia(dia, 1, "BBB", "BB");
    }
    static void Lanca(int id) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta,datahoraatualizado) "
             "values (?,'NORTE','2',?,'2024-03-02','BB',now())",
             id, id});
    }

private:
    static void Renomeia(int dia, int minuto, const char* antigo, const char* novo) {
        FixaRelogio({2024, 3, dia}, {9, minuto, 0});
        RenomeiaConta(antigo, novo);
    }
};

TEST_F(ContaBB, MistypedAtTheHeadOfficeIsNotTheBranchsNewOne) {
    Entra("MATRIZ");
    DigitaErrado(2);
    Entra("NORTE");
    DaONome(4);
    Lanca(2);
    EnviaDaFilial();
    robo.Tolera("falha nas filiais");
    RecebeNaMatriz({"NORTE"}, "a conta [BB] daqui é a que a outra instalação hoje chama de [BB ANTIGO]");
    EXPECT_THAT(Linhas("select id_titulo from recpag"), ElementsAre("1"));
}

TEST_F(ContaBB, MistypedAtTheBranchIsNotTheHeadOfficesNewOne) {
    Entra("MATRIZ");
    DaONome(2);
    Entra("NORTE");
    DigitaErrado(4);
    Lanca(2);
    Sobe();
    EXPECT_THAT(Linhas("select distinct clienteconta from recpag"), ElementsAre("BB ANTIGO"));
}

/// The firm has a new account at its bank, which has the name by now.
TEST_F(ContaBB, AnInvoiceGoesToTheNewOneAtBothEnds) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        DaONome(3);
    }
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Passa(1, "BB");
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select clienteconta from recpag"), ElementsAre("BB"));
}

/// The head office has a till for each company. The branch's program came with one called CAIXA, which it gave its name
/// of there after the first evenings.
class CaixaNorte : public Troca {
protected:
    CaixaNorte() {
        FixaRelogio({2024, 3, 1}, {8, 0, 0});
        LancaNosDois();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from conta");
            IncluiConta("CAIXA", onde[0] == 'M' ? "MATRIZ" : "");
        }
        Entra("MATRIZ");
        IncluiConta("CAIXA NORTE", "NORTE");
        Entra("NORTE");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,"
            "datahoraatualizado) select seq,seq,'NORTE','2',seq,'ANA',curdate(),100,now() from seq_11_to_12");
        LancaPago(10, "CAIXA");
        for (const int dia : {1, 2}) Noite(dia);
        Entra("NORTE");
        FixaRelogio({2024, 3, 3}, {9, 0, 0});
        RenomeiaConta("CAIXA", "CAIXA NORTE");
        Noite(3);
        FixaRelogio({2024, 3, 4}, {9, 0, 0});
    }

    static void PagaNoCaixa(int titulo) {
        Sql(
            {"update recpag set tipo='4',datapagamento=curdate(),valorreal=100,clienteconta='CAIXA',situacao=?,? where "
             "id_titulo=?",
             PagoAgora, MomentoDaAlteracao, titulo});
    }
    static QStringList Contas() {
        return Linhas("select clienteconta from recpag where id_titulo>10 and tipo='4' order by id_titulo");
    }
};

/// A client of the branch pays in cash at the head office. Then the branch corrects the number of his invoice.
TEST_F(CaixaNorte, TheHeadOfficesTillKeepsItsMoney) {
    robo.Tolera("não está em nenhuma daqui, onde [CAIXA NORTE] tinha esse nome antes");
    Entra("MATRIZ");
    PagaNoCaixa(11);
    PagaNoCaixa(12);
    Sql("update recpag set clienteconta='BB' where id_titulo=12");
    Noite(4);
    EXPECT_THAT(Contas(), ElementsAre("CAIXA", "BB")) << "the branch counts money that is not in its till";
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Sql({"update recpag set documento='NF 9',? where id_titulo=11", MomentoDaAlteracao});
    Entra("MATRIZ");
    Sql({"update recpag set clienteconta='CAIXA',? where id_titulo=12", MomentoDaAlteracao});
    Noite(5);
    EXPECT_EQ(robo.Vistas().filter("tinha esse nome antes: 12.").size(), 1);
    Entra("MATRIZ");
    EXPECT_THAT(Contas(), ElementsAre("CAIXA", "CAIXA")) << "the head office's till lacks what is in it";
}

/// Each end corrects the number of an invoice that the branch had been paid for before.
TEST_F(CaixaNorte, WhatWasPaidBeforeStaysInTheTillOfEachEnd) {
    int dia = 4;
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        FixaRelogio({2024, 3, ++dia}, {9, 0, 0});
        Sql({"update recpag set documento=concat('NF ',id_titulo),? where id_titulo=10", MomentoDaAlteracao});
        Noite(dia);
        for (const auto& [ponta, conta] : {std::pair{"MATRIZ", "CAIXA"}, {"NORTE", "CAIXA NORTE"}}) {
            Entra(ponta);
            EXPECT_EQ(Valor("select clienteconta from recpag where id_titulo=10"), conta) << onde << " corrected it";
        }
    }
}

/// The head office has no account of the name that the branch's till has by now, but the branch has both.
TEST_F(CaixaNorte, ABranchHearsWhereItCountsTheHeadOfficesCash) {
    Entra("MATRIZ");
    Sql("delete from conta where clienteconta='CAIXA NORTE'");
    Sql("delete from renome where novo='CAIXA NORTE'");
    PagaNoCaixa(11);
    Entra("NORTE");
    IncluiConta("CAIXA", "MATRIZ");
    robo.Tolera("que tinha esse nome antes");
    for (const int dia : {4, 5}) Noite(dia);
    EXPECT_EQ(
        robo.Vistas().filter("na conta [CAIXA] está aqui em [CAIXA NORTE], que tinha esse nome antes: 11.").size(), 1);
}

/// The branch registers the shared account's new name beside the former one, into which it goes on paying.
TEST_F(Troca, AnEndHearsOfPaymentsIntoAnAccountThatItDoesNotHave) {
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('BB')");
    }
    for (const int dia : {1, 2}) Noite(dia);
    FixaRelogio({2024, 3, 3}, {9, 0, 0});
    Entra("MATRIZ");
    RenomeiaConta("BB", "BB PJ");
    Entra("NORTE");
    IncluiConta("BB PJ");
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    LancaPago(11, "BB");
    robo.Tolera("não está em nenhuma daqui, onde [BB PJ] tinha esse nome antes: 11.");
    for (const int dia : {4, 5}) Noite(dia);
    EXPECT_EQ(robo.Vistas().filter("não está em nenhuma daqui").size(), 1);
}

/// After the first evenings each end gives its till a name of its own, and neither registers the other one's.
TEST_F(Troca, EachEndHearsOnceThatTheOthersTillCountsAsItsOwn) {
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('CAIXA')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto,"
            "datahoraatualizado) values (30,30,'MATRIZ','2','30',curdate(),100,now())");
    }
    for (const int dia : {1, 2}) Noite(dia);
    FixaRelogio({2024, 3, 3}, {9, 0, 0});
    Entra("MATRIZ");
    RenomeiaConta("CAIXA", "CAIXA MATRIZ");
    Entra("NORTE");
    RenomeiaConta("CAIXA", "CAIXA NORTE");
    robo.Tolera("porque as duas tinham o mesmo nome antes");
    for (const int dia : {4, 5}) {
        FixaRelogio({2024, 3, dia}, {9, 0, 0});
        Entra("MATRIZ");
        LancaPago(10 * dia, "CAIXA MATRIZ");
        Entra("NORTE");
        LancaPago(10 * dia + 1, "CAIXA NORTE");
        if (dia == 4)
            Sql(
                {"update recpag set tipo='4',datapagamento=curdate(),valorreal=100,clienteconta='CAIXA NORTE',"
                 "situacao=?,? where id_titulo=30",
                 PagoAgora, MomentoDaAlteracao});
        Noite(dia);
    }
    // Each names the other's payment, and not its own.
    const QStringList ditos = robo.Vistas().filter("porque as duas tinham o mesmo nome antes");
    ASSERT_EQ(ditos.size(), 2);
    EXPECT_TRUE(ditos[0].contains("[CAIXA NORTE] é aqui [CAIXA MATRIZ]") && ditos[0].endsWith("até lá: 30, 41."))
        << ditos[0].toStdString();
    EXPECT_TRUE(ditos[1].contains("[CAIXA MATRIZ] é aqui [CAIXA NORTE]") && ditos[1].endsWith("até lá: 40."))
        << ditos[1].toStdString();
}

/// The head office registered the branch's till only after that one got its name. The branch registers the head
/// office's, and pays into it.
TEST_F(CaixaNorte, TitlesTravelWhereBothEndsHaveTheSameAccounts) {
    Entra("MATRIZ");
    Sql("delete from conta where clienteconta='CAIXA NORTE'");
    IncluiConta("CAIXA NORTE", "NORTE");
    Entra("NORTE");
    IncluiConta("CAIXA", "MATRIZ");
    PagaNoCaixa(12);
    Sobe();
    EXPECT_THAT(Contas(), ElementsAre("CAIXA"));
}

/// Both had a till called CAIXA, and the head office gave its own another name after the first evenings. The branch
/// registers that one beside its own, and goes on taking cash. Then the head office corrects the number of an invoice.
TEST_F(Troca, ABranchsTillKeepsItsMoneyBesideTheHeadOfficesRenamedOne) {
    robo.Tolera("não está em nenhuma daqui, onde [CAIXA MATRIZ] tinha esse nome antes: 11.");
    const auto conta = [] { return Valor("select clienteconta from recpag where id_titulo=11"); };
    FixaRelogio({2024, 3, 1}, {8, 0, 0});
    LancaNosDois();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        IncluiConta("CAIXA");
    }
    for (const int dia : {1, 2}) Noite(dia);
    FixaRelogio({2024, 3, 3}, {9, 0, 0});
    Entra("MATRIZ");
    RenomeiaConta("CAIXA", "CAIXA MATRIZ");
    Entra("NORTE");
    IncluiConta("CAIXA MATRIZ");
    Noite(3);
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    LancaPago(11, "CAIXA");
    Noite(4);
    Entra("MATRIZ");
    EXPECT_EQ(conta(), "CAIXA") << "the head office counts money that is not in its till";
    FixaRelogio({2024, 3, 5}, {9, 0, 0});
    Sql({"update recpag set documento='NF 11',? where id_titulo=11", MomentoDaAlteracao});
    Noite(5);
    EXPECT_EQ(conta(), "CAIXA") << "the branch's till lacks what is in it";
}

/// Two installations that have exchanged on two evenings, with the same two accounts.
class ContasDosDois : public Troca {
protected:
    ContasDosDois() {
        robo.Tolera("mesmo nome antes");
        robo.Tolera("tinha esse nome antes");
        FixaRelogio({2024, 3, 1}, {8, 0, 0});
        LancaNosDois();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            Sql("delete from conta");
            IncluiConta("CAIXA");
            IncluiConta("BB");
        }
        LancaPago(11, "CAIXA");
        Entra("MATRIZ");
        LancaPago(12, "CAIXA");
        for (const int dia : {1, 2}) Noite(dia);
        Amanhece(3);
    }

    static void Amanhece(int dia) { FixaRelogio({2024, 3, dia}, {9, 0, 0}); }
    /// Each end gives its till a name of its own, and registers the other one's.
    void CadaUmTemOSeu() {
        for (const auto& [onde, nova, outra] :
             {std::tuple("MATRIZ", "CAIXA MATRIZ", "CAIXA NORTE"), {"NORTE", "CAIXA NORTE", "CAIXA MATRIZ"}}) {
            Entra(onde);
            RenomeiaConta("CAIXA", nova);
            IncluiConta(outra);
        }
    }
    /// The number of the invoice.
    static void Corrige(int id) {
        Sql({"update recpag set documento=concat('NF ',documento),? where id_titulo=?", MomentoDaAlteracao, id});
    }
    QString Conta(const char* onde, int id) {
        Entra(onde);
        return Valor({"select clienteconta from recpag where id_titulo=?", id});
    }
};

/// One end gives the shared account a new name. The other one registers that name on the next day, instead of giving it
/// to its own, and corrects an invoice that was paid in between, and one of next month.
TEST_F(ContasDosDois, ATitleStaysInARenamedAccountThatTheOtherEndRegistersLater) {
    int dia = 3;
    for (const auto& [renomeia, inclui, conta, nova] :
         {std::tuple("NORTE", "MATRIZ", "BB", "BB PJ"), {"MATRIZ", "NORTE", "CAIXA", "CAIXA MATRIZ"}}) {
        Entra(renomeia);
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,"
             "clienteconta,datahoraatualizado) values (?,?,'NORTE','2','A','ANA',curdate()+interval 1 month,100,?,"
             "now())",
             20 + dia, 20 + dia, QString(conta)});
        RenomeiaConta(conta, nova);
        LancaPago(30 + dia, nova);
        Noite(dia);
        Amanhece(++dia);
        Entra(inclui);
        IncluiConta(nova);
        for (const int id : {19 + dia, 29 + dia}) Corrige(id);
        Noite(dia);
        for (const int id : {19 + dia, 29 + dia}) EXPECT_EQ(Conta(renomeia, id), nova) << id;
        Amanhece(++dia);
    }
}

/// Each end gives its till a name of its own, and registers the other one's. Then each corrects an invoice that was
/// paid at the other end before.
TEST_F(ContasDosDois, WhatWasPaidBeforeStaysWhereBothTillsGotOtherNames) {
    CadaUmTemOSeu();
    Noite(3);
    Amanhece(4);
    Entra("NORTE");
    Corrige(12);
    Entra("MATRIZ");
    Corrige(11);
    Noite(4);
    for (const int id : {11, 12}) {
        EXPECT_EQ(Conta("MATRIZ", id), "CAIXA MATRIZ") << id;
        EXPECT_EQ(Conta("NORTE", id), "CAIXA NORTE") << id;
    }
}

/// The clerk at the head office finds out whose till has the money of a payment, and of its interest.
TEST_F(ContasDosDois, APaymentFollowsWhoeverMovesItBetweenTillsThatWereOne) {
    LancaPago(13, "CAIXA");
    Sql("update recpag set id_origem=12,vinculo='T' where id_titulo=13");
    Corrige(12);
    Noite(3);
    Amanhece(4);
    CadaUmTemOSeu();
    Noite(4);
    int dia = 5;
    for (const char* conta : {"CAIXA NORTE", "CAIXA MATRIZ"}) {
        Amanhece(dia);
        Entra("MATRIZ");
        Passa(12, conta);
        Noite(dia++);
        for (const int id : {12, 13}) EXPECT_EQ(Conta("NORTE", id), conta) << id;
    }
}

/// The clerk moves the payment of which she was told into the account where the money is.
TEST_F(ContasDosDois, APaymentThatWasCorrectedIsNotNamedAgain) {
    Entra("MATRIZ");
    RenomeiaConta("BB", "BB PJ");
    Entra("NORTE");
    IncluiConta("BB PJ");
    FixaRelogio({2024, 3, 3}, {10, 0, 0});
    LancaPago(31, "BB");
    Noite(3);
    Amanhece(4);
    Entra("MATRIZ");
    Sql({"update recpag set clienteconta='CAIXA',? where id_titulo=31", MomentoDaAlteracao});
    Noite(4);
    EXPECT_EQ(robo.Vistas().filter("não está em nenhuma daqui").size(), 1);
}

/// The head office corrects the day of a payment, and takes another one back.
TEST_F(ContasDosDois, ACorrectedPaymentStaysInItsTill) {
    Entra("NORTE");
    LancaPago(13, "CAIXA");
    Noite(3);
    Amanhece(4);
    CadaUmTemOSeu();
    Noite(4);
    Amanhece(5);
    Entra("MATRIZ");
    Sql({"update recpag set datapagamento=datapagamento+interval 1 day,? where id_titulo=11", MomentoDaAlteracao});
    Sql({"update recpag set tipo='2',datapagamento=null,valorreal=null,? where id_titulo=13", MomentoDaAlteracao});
    Noite(5);
    for (const int id : {11, 13}) EXPECT_EQ(Conta("NORTE", id), "CAIXA NORTE") << id;
}

/// On the day on which one end gives the account of both another name, the other one has registered that in the
/// morning, and is paid into the former one. It also moves an earlier payment there.
TEST_F(ContasDosDois, APaymentIsToldWheneverItWasMade) {
    Entra("NORTE");
    IncluiConta("BB PJ");
    LancaPago(31, "BB");
    Passa(11, "BB");
    FixaRelogio({2024, 3, 3}, {11, 0, 0});
    Entra("MATRIZ");
    RenomeiaConta("BB", "BB PJ");
    Noite(3);
    EXPECT_EQ(robo.Vistas().filter("onde [BB PJ] tinha esse nome antes: 11, 31.").size(), 1);
}

/// One end moves a payment, and later on that day the other one corrects the number of its invoice.
TEST_F(ContasDosDois, BothEndsHaveAPaymentInOneTillAfterEachCorrectedIt) {
    CadaUmTemOSeu();
    LancaPago(31, "CAIXA NORTE");
    Noite(3);
    robo.Tolera("antes de uma saber da outra");
    int dia = 4;
    for (const auto& [passa, corrige] : {std::pair("MATRIZ", "NORTE"), {"NORTE", "MATRIZ"}}) {
        Amanhece(dia);
        Entra(passa);
        Passa(31, "CAIXA MATRIZ");
        FixaRelogio({2024, 3, dia}, {10, 0, 0});
        Entra(corrige);
        Corrige(31);
        Noite(dia++);
        for (const char* onde : {"MATRIZ", "NORTE"}) EXPECT_EQ(Conta(onde, 31), "CAIXA NORTE") << onde << dia;
    }
}

/// The branch has a new bank, mistypes its name and is paid there. It corrects the name on the next day, when the head
/// office registers the account.
TEST_F(ContasDosDois, WhatWasPaidIntoAMistypedAccountIsInTheCorrectedOne) {
    Entra("NORTE");
    IncluiConta("SICOB");
    for (const int id : {31, 32}) LancaPago(id, "SICOB");
    Noite(3);
    // As if months had passed: it is in no package any more.
    Sql("update recpag set datahoraatualizado='2023-12-04',datadocumento='2023-12-04',datapagamento='2023-12-04',"
        "situacao='P2023-12-04' where id_titulo=32");
    Amanhece(4);
    Entra("NORTE");
    RenomeiaConta("SICOB", "SICOOB");
    Entra("MATRIZ");
    IncluiConta("SICOOB");
    Noite(4);
    for (const int id : {31, 32}) EXPECT_EQ(Conta("MATRIZ", id), "SICOOB") << id;
}

/// The head office gave the till that came with the program its bank's name, and registered another one. The branch
/// registers the bank only when it hears of a payment there.
TEST_F(ContasDosDois, CashStaysInTheTillWhoseNameABankHadBefore) {
    Entra("MATRIZ");
    RenomeiaConta("CAIXA", "ITAU");
    FixaRelogio({2024, 3, 3}, {10, 0, 0});
    IncluiConta("CAIXA");
    Entra("NORTE");
    RenomeiaConta("CAIXA", "CAIXA NORTE");
    Noite(3);
    Amanhece(4);
    Entra("MATRIZ");
    LancaPago(31, "CAIXA");
    Noite(4);
    ASSERT_EQ(Conta("NORTE", 31), "CAIXA");
    Amanhece(5);
    Entra("NORTE");
    IncluiConta("ITAU");
    Noite(5);
    EXPECT_EQ(Conta("NORTE", 31), "CAIXA");
}

/// Each end has the branch's new bank account under a name of its own. The head office's clerk sees a payment under a
/// name that she does not have, and corrects its account.
TEST_F(ContasDosDois, ABranchHearsOfAPaymentThatLeftItsAccountForOneThatItDoesNotHave) {
    Entra("NORTE");
    IncluiConta("SICOOB");
    LancaPago(31, "SICOOB");
    Noite(3);
    Amanhece(4);
    Entra("MATRIZ");
    IncluiConta("SICOOB NORTE");
    Passa(31, "SICOOB NORTE");
    robo.Tolera("passou para a conta [SICOOB NORTE], que não está aqui: 31.");
    for (const int dia : {4, 5}) Noite(dia);
    EXPECT_EQ(robo.Vistas().filter("que não está aqui: 31.").size(), 1);
}

/// The branch still has a program that tells of no accounts.
TEST_F(ContasDosDois, WhatAnOlderInstallationMovesArrives) {
    Entra("MATRIZ");
    IncluiConta("CAIXA NORTE");
    Entra("NORTE");
    RenomeiaConta("CAIXA", "CAIXA NORTE");
    IncluiConta("CAIXA");
    LancaPago(31, "CAIXA NORTE");
    Noite(3);
    int dia = 4;
    for (const char* conta : {"CAIXA", "CAIXA NORTE"}) {
        Amanhece(dia);
        Entra("NORTE");
        Sql({"update recpag set clienteconta=?,? where id_titulo=31", QString(conta), MomentoDaAlteracao});
        FixaRelogio({2024, 3, dia++}, {18, 0, 0});
        EnviaDaFilial();
        ReescreveZip(ftp.Caminho("Norte.zip"), [](TArquivos& arquivos) {
            NaTabela(arquivos, "ftprecpag", [](TBancoProvisorio& provisorio, const TSql& tabela) {
                provisorio.Executa({"alter table ? drop contadesde", tabela});
            });
        });
        RecebeNaMatriz({"NORTE"});
        EXPECT_EQ(Conta("MATRIZ", 31), conta);
    }
}

/// The branch has a new bank, and with it another card operator: on one day it gives the former account and card other
/// names, and registers the new ones. Its titles are refused until the head office has the accounts, too.
TEST_F(ContasDosDois, AnEveningThatFailedKeepsTheNoticeOfANewCard) {
    const auto novoBanco = [] {
        RenomeiaConta("BB", "BB ANTIGO");
        IncluiConta("BB");
    };
    const auto incluiVisa = [] {
        Sql("insert into formapag (descricao) values ('VISA')");
        AnotaNomeNovo(TcDb->Rede, ReferenciasAForma(), "VISA");
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        incluiVisa();
        Sql({"update recpag set formapagamento='VISA',? where id_titulo=11", MomentoDaAlteracao});
    }
    Noite(3);
    Amanhece(4);
    Entra("NORTE");
    novoBanco();
    Sql("update formapag set descricao='VISA ANTIGO'");
    PropagaRenome(TcDb->Rede, ReferenciasAForma(), {"VISA", "VISA ANTIGO"});
    incluiVisa();
    LancaPago(41, "BB");
    Sql("update recpag set formapagamento='VISA' where id_titulo=41");
    FixaRelogio({2024, 3, 4}, {18, 0, 0});
    EnviaDaFilial();
    robo.Tolera("falha nas filiais");
    RecebeNaMatriz({"NORTE"}, "dê à daqui o nome [BB ANTIGO], inclua a outra como [BB] e receba de novo");
    novoBanco();
    robo.Tolera("veio como [VISA 2]");
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select clienteconta,formapagamento from recpag where id_titulo=41"), ElementsAre("BB|VISA 2"));
    EXPECT_EQ(robo.Vistas().filter("veio como [VISA 2]").size(), 1)
        << "nobody was told to register the card with its fee";
}

}  // namespace
}  // namespace torvic
