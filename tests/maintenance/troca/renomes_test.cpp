#include "common/tabelas/referencias.h"
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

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
    for (const auto& [minuto, antigo, novo] :
         {std::tuple(1, "LOJA", "TROCA"), {2, "OFICINA", "LOJA"}, {3, "TROCA", "OFICINA"}}) {
        FixaRelogio(HojeDoTeste + 1, {9, minuto, 0});
        Sql({"update ccustop set descricao=? where descricao=?", QString(novo), QString(antigo)});
        PropagaRenome(TcDb->Rede, EmTabelas("custoprincipal", "recpag"), {antigo, novo});
    }
    const TSql centros = "select custoprincipal,count(*) from recpag group by 1";
    Sobe();
    EXPECT_THAT(Linhas(centros), UnorderedElementsAre("OFICINA|8", "LOJA|1"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas(centros), UnorderedElementsAre("LOJA|8", "OFICINA|1"));
}

/// The new name that a package brings is no later write of the titles than the correction that it brings too.
TEST_F(Troca, ANewNameDoesNotRevertWhatWasCorrectedWithIt) {
    robo.Tolera("Ficou um só cliente");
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
    Sql({"update recpag set clienteconta='BB',?", MomentoDaAlteracao});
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
    EXPECT_TRUE(ditos[0].contains("[CAIXA NORTE] é aqui [CAIXA MATRIZ]") && ditos[0].endsWith("títulos: 30, 41."))
        << ditos[0].toStdString();
    EXPECT_TRUE(ditos[1].contains("[CAIXA MATRIZ] é aqui [CAIXA NORTE]") && ditos[1].endsWith("títulos: 40."))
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

}  // namespace
}  // namespace torvic
