/*
 * Runs whole exchanges between a head office and its branches, through real packages on a test FTP
 * server, and then compares the rows at the receiving end. Entra decides which installation the
 * next statements and calls work on, and a test begins at the head office, so the order of the
 * Entra calls is part of each scenario. The answers of robo are queued before the call that opens
 * the windows. The server's folder, the settings and the fixed clock are shared by both ends, and
 * a package stays as the last sender or ReescreveZip left it.
 */
#include "maintenance/troca/troca.h"
#include "common/clientes/referencias.h"
#include "common/numeracao/codigos.h"
#include "common/sessao/listas.h"
#include "common/titulos/familia.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "db/schema/declaracao.h"
#include "db/segredos.h"
#include "maintenance/troca/antena.h"
#include "maintenance/troca/cancelamento.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// One full round through the window, sending and then receiving, with the choices it offers by
// itself. Only the stock travels, so the branch's client FICA has to outlive the receipt, while
// its stock is replaced by the rows of the head office that are its own.
TEST_F(Troca, TheDefaultChoiceLeavesABranchOnlyItsOwnStock) {
    // The company is spelled Norte here and NORTE at the branch. Row 2 still has to arrive, so the
    // comparison of companies must ignore case.
    Sql("insert into estoque (empresa,codigo) values ('MATRIZ','1'),('Norte','2'),('SUL','3')");
    // A leftover in the folder of outgoing files. It has to be gone by the time the window shows,
    // or it could travel with the next package; the list of the package's entries below would show
    // it.
    GravaArquivo(PreparaCaminho("internet/enviar/resto.zip"), "x");
    robo.Janela<TAntena>([](TAntena& form) {
        EXPECT_THAT(NomesEm(CaminhoPrograma("internet/enviar")), IsEmpty());
        SalvaPng(form, "troca");
        Clica(form, "Receber dados das Filiais");
        // Escape leaves the first choice without closing the window, so another button of the same
        // window can be tried next.
        Tecla(form, Qt::Key_Escape);
        Clica(form, "Enviar Arquivos para Filial");
        SalvaPng(form, "troca_periodo");
        // The two Enters accept both dates as offered, which the log below shows as 15/03/2024,
        // and the later one accepts the tables as offered, which is [Estoque] alone.
        Digita(form, "\n\n");
        SalvaPng(form, "troca_escolha");
        Digita(form, "\n");
        EXPECT_FALSE(form.isVisible());
    });
    EXPECT_FALSE(TAntena::MostraAntena(TModoAntena::Matriz));
    EXPECT_THAT(ListaZip(ftp.Caminho("Matriz.zip")),
                UnorderedElementsAre("ftpestoque.frm", "ftpestoque.myd", "ftpestoque.myi"));
    EXPECT_THAT(LinhasDoLog("Matriz Enviar"),
                ElementsAre(Tem("Enviando Início=15/03/2024 Fim=15/03/2024 Arquivos FTP [Estoque]")));
    EXPECT_THAT(BancosProvisorios(), IsEmpty());

    // As a system that ignores case may write them.
    ReescreveZip(ftp.Caminho("Matriz.zip"), [](TArquivos& a) { a["FtpEstoque.MYD"] = a.take("ftpestoque.myd"); });
    // Now both the package and one of its entries have another case than the sender gave them. The
    // branch must still find MATRIZ.zip and put FtpEstoque.MYD together with the two entries in
    // small letters.
    QFile::rename(ftp.Caminho("Matriz.zip"), ftp.Caminho("MATRIZ.zip"));
    Entra("NORTE");
    // Row 9 belongs to SUL but lies in the branch's table, and it has to go together with row 8:
    // the stock that comes in replaces the whole table, not just the rows of one company.
    Sql("insert into estoque (empresa,codigo) values ('NORTE','8'),('SUL','9')");
    Sql("insert into cliente (fantasia) values ('FICA')");
    robo.Janela<TAntena>([](TAntena& form) {
            Clica(form, "2 - Receber dados da Matriz");
            Clica(form, "(Enter) Siga");
        })
        .Ok(SucessoNaFilial);
    EXPECT_FALSE(TAntena::MostraAntena(TModoAntena::Filial));
    EXPECT_THAT(Linhas("select codigo from estoque union all select fantasia from cliente"), ElementsAre("2", "FICA"));
    EXPECT_THAT(LinhasDoLog("Filial Receber"), ElementsAre(Tem("Arquivos=[Estoque]")));
    EXPECT_THAT(BancosDeTrabalho(), IsEmpty());
}

// The registries are matched by name, not by number: a row that both ends have keeps the branch's
// number, and one whose number is taken at the branch gets a new one. Titles and sales have rules
// of their own, which the expectations in the loop trace.
TEST_F(Troca, ABranchTakesTheHeadOfficesRegistriesButNobodyTakesAnothersId) {
    robo.Tolera("[SAIU] saiu com a lista da Matriz");
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa) values "
        "(1,'ACME','novo','NORTE'),(2,'BETA','','SUL'),(50,'GAMA','','SUL')");
    Sql("insert into vendedor (id_vendedor,apelido,empresa) values (7,'INTRUSO','NORTE'),(9,'GERENTE','NORTE')");
    Sql({"update vendedor set algoritimo=? where apelido='GERENTE'", Selado("A+B")});
    Sql("insert into estoque (empresa,codigo) values ('SUL','3')");
    Sql("insert into recpag (id_recpag,empresa,documento,cliente,historico,datavencimento,valorprevisto,anexado) "
        "values "
        "(1,'NORTE','A','D''OR',null,'2024-03-10',11,'Z'),(2,'NORTE','B','X','h','2024-03-10',12,''),"
        "(3,'NORTE','FORA','X',null,'2024-04-10',13,''),(4,'SUL','A','X',null,'2024-03-10',14,'')");
    Sql("insert into venda (empresa,numero,tipo,data) values ('NORTE','1','2','2024-03-05'),"
        "('NORTE','2','1','2024-03-05'),('NORTE','3','4','2024-02-05'),('SUL','1','2','2024-03-05')");
    // The sequence table seq_1_to_2 doubles each detail, so a sale has two equal rows. Both must
    // arrive, and a transfer that drops duplicates would be noticed.
    Sql("insert into vendadet (empresa,numero,codigo) select empresa,numero,numero from venda,seq_1_to_2");
    Entra("NORTE");
    Sql("insert into cliente (id_cliente,id_pessoa,fantasia,nome,empresa) values "
        "(2,null,'acme','velho','NORTE'),(3,3,'NOVO','','SUL')");
    Sql("insert into vendedor (id_vendedor,apelido,empresa) values (6,'SAIU','NORTE'),(7,'GERENTE','NORTE')");
    Sql({"update vendedor set algoritimo=? where apelido='GERENTE'", Selado("C*D")});
    Sql("insert into vensenblob (id_vendedor,status) values (6,'T'),(7,'T')");
    Sql("insert into estoque (empresa,codigo) values ('NORTE','8')");
    Sql("insert into fornec (fantasia) values ('FICA')");
    Sql("insert into recpag (id_recpag,empresa,documento,cliente,historico,datapagamento,valorprevisto) values "
        "(20,'NORTE','A','D''OR',null,'2024-03-02',1),(21,'NORTE','B','X','outro',null,2)");
    Sql("insert into venda (empresa,numero,tipo) values ('NORTE','1','2')");
    Sql("insert into vendadet (empresa,numero,codigo) values ('NORTE','1','velho')");
    // The two ends now disagree on the columns of cliente, one lacking and one extra at the
    // branch. The receipt must cope with both, as installations need not have the same structure.
    Sql("alter table cliente drop column cgc, add column sodaqui int");
    // Selects the recno of two rows that both ends have. It must be the same after the receipt, so
    // these rows have to be updated in place; deleting and inserting them again would give them
    // new ones.
    const TSql registros{
        "select recno from vendedor where apelido='GERENTE' union all select recno from cliente where fantasia='ACME'"};
    const QStringList antes = Linhas(registros);

    robo.Ok("não tem a tabela [precos]");
    Entra("MATRIZ");
    // The numbers are those of id_pessoa, not of id_cliente: NOVO has 3 at the branch, and
    // REMOVIDO is inserted below with 4 and the id_cliente 70. A name noted like this makes the
    // branch drop its client at the receipt.
    AnotaNomeSemCliente("NOVO", 3);
    AnotaNomeSemCliente("REMOVIDO", 4);
    EnviaDaMatriz(ItensDaMatriz());
    // The same package goes in twice, and the second time must change nothing. BETA, for one, has
    // to stay at 51 and not move on to 52.
    for (int vez = 0; vez < 2; ++vez) {
        Entra("NORTE");
        EsqueceOPacote();
        robo.Ok("Arquivo Estoque da empresa [NORTE] está vazio");
        RecebeNoNorte();
        // ACME matches acme and keeps the branch's number 2. BETA comes with 2 as well, which is
        // taken, and gets 51, one past the 50 of GAMA, which is free and stays.
        EXPECT_THAT(Linhas("select id_cliente,fantasia,nome from cliente"),
                    UnorderedElementsAre("2|ACME|novo", "51|BETA|", "50|GAMA|"));
        // INTRUSO comes with 7, which is GERENTE's at the branch, and gets 8. GERENTE keeps 7
        // although the head office has it as 9, and SAIU, unknown there, goes together with its
        // row in vensenblob.
        EXPECT_THAT(Linhas("select id_vendedor,apelido from vendedor"), UnorderedElementsAre("7|GERENTE", "8|INTRUSO"));
        EXPECT_THAT(Linhas("select id_vendedor from vensenblob"), ElementsAre("7"));
        EXPECT_EQ(Linhas(registros), antes) << "as their sector knows them, or a workstation that has them open";
        EXPECT_EQ(LeSql("select algoritimo from vendedor where apelido='GERENTE'").Valor(), "C*D")
            << "the head office's is sealed with a key of its own";
        // The head office has no stock of NORTE and no supplier at all. An empty table in the
        // package must not empty the one at the branch, so 8 and FICA stay.
        EXPECT_THAT(Linhas("select codigo from estoque union all select fantasia from fornec"),
                    ElementsAre("8", "FICA"));
        // Title A is the same at both ends, a null historico counting as equal, so row 20 keeps
        // its own value and payment. B differs in historico, h against outro, so it comes in as a
        // further row with the next number, 22. FORA, due in April, and the title of SUL do not
        // come.
        EXPECT_THAT(Linhas("select id_recpag,documento,valorprevisto,datapagamento,anexado from recpag order by 1"),
                    ElementsAre("20|A|1|02/03/2024|", "21|B|2||", "22|B|12||"));
        // Only sale 1 of NORTE comes, with its two details in place of the one marked velho. Sale
        // 2 has type 1, and sale 3 has another type and a date in February.
        EXPECT_THAT(Linhas("select numero,data from venda union all select numero,codigo from vendadet"),
                    ElementsAre("1|2024-03-05", "1|1", "1|1"));
    }

    Sql("insert into cliente (id_cliente,id_pessoa,fantasia,empresa) values (70,4,'REMOVIDO','SUL')");
    EsqueceOPacote();
    robo.Ok("Arquivo Estoque da empresa [NORTE] está vazio");
    RecebeNoNorte();
    EXPECT_EQ(Valor("select max(id_cliente) from cliente"), "51");
    TTransacao transacao(TcDb->Rede);
    // The highest number left is 51, but the next one is 71: REMOVIDO had 70 before it was
    // dropped, and a number once used is not given to somebody else.
    EXPECT_EQ(ProximoId(transacao, "cliente", "id_cliente"), 71);
}

// The package covers 10 to 15 March. Within it the head office's cash follows the branch: sai
// goes, because the branch does not have it, and novo comes. The entry fica is older than the
// period and is left alone at the head office.
TEST_F(Troca, DaysNotSentAndArchivedRowsStayAsTheyAre) {
    Sql("insert into caixa (empresa,documento,dataemissao) values ('NORTE','fica','2024-03-04'),"
        "('NORTE','sai','2024-03-10')");
    ASSERT_TRUE(TemNaRede("caixahst") && TemNaRede("movihst") && TemNaRede("danfehst"));
    // NORTE has day 11 in the archive, so the branch's entry of that day must not come back as a
    // live row. Day 12 is archived for SUL only and does not hold back novo. The sales and the
    // danfe below repeat this by number: 1 is archived for NORTE, 2 for SUL.
    Sql("insert into caixahst (empresa,dataemissao) values ('NORTE','2024-03-11'),('SUL','2024-03-12')");
    Sql("insert into movihst (empresa,numero) values ('NORTE','1'),('SUL','2')");
    Sql("insert into danfehst (empresa,numero) values ('NORTE','1'),('SUL','2')");
    Entra("NORTE");
    Sql("insert into caixa (empresa,documento,dataemissao) values ('NORTE','fica','2024-03-04'),"
        "('NORTE','arquivado','2024-03-11'),('NORTE','novo','2024-03-12')");
    Sql("insert into venda (empresa,numero,data) values ('NORTE','1','2024-03-12'),('NORTE','2','2024-03-12')");
    Sql("insert into vendadet (empresa,numero) select empresa,numero from venda");
    Sql("insert into danfe (empresa,numero,datahora) select empresa,numero,data from venda");
    FilialEnviarMatriz({"NORTE", {2024, 3, 10}, {2024, 3, 15}});

    robo.OkComTodos({"enviado com Início=10/03/2024 Fim=15/03/2024", "[Caixa]", "[Danfe]", "[Vendas]"});
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("fica", "novo"));
    EXPECT_THAT(Linhas("select numero from venda union all select numero from vendadet union all select numero from "
                       "danfe"),
                ElementsAre("2", "2", "2"));
    for (const TSql& tabela : {TSql("caixahst"), TSql("movihst"), TSql("danfehst")}) Sql({"delete from ?", tabela});
}

/// Its day is long sent, and the head office posted a row of its own on it.
TEST_F(Troca, CashPostedLateComesWithoutDoublingItsDay) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into caixa (empresa,documento,dataemissao,daqui) values ('NORTE','da matriz','2024-02-05','S')");
    // Enters a row whose day may lie weeks before the moment it was posted: dataemissao is given,
    // while datahoraemissao comes from the fixed clock. It leaves the branch entered, which trocam
    // relies on, as that sends without an Entra of its own.
    const auto posta = [this](const char* documento, int dia, TData emissao) {
        FixaRelogio({2024, 3, dia}, {12, 0, 0});
        Entra("NORTE");
        Sql({"insert into caixa (empresa,documento,dataemissao,datahoraemissao,daqui) values ('NORTE',?,?,now(),'S')",
             QString(documento), emissao});
    };
    const auto trocam = [&](int dia) {
        FilialEnviarMatriz({"NORTE", {2024, 3, dia}, {2024, 3, dia}});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", {2024, 3, dia}, {2024, 3, dia}}, {"NORTE"});
    };
    posta("1", 4, {2024, 2, 5});
    posta("2", 4, {2024, 3, 4});
    trocam(4);
    // The branch now has 1 and 3 on 5 February, and 1 was sent a week before. Only 3 is new to the
    // head office; 1 must not appear twice, and the head office's own row of that day must stay.
    posta("3", 11, {2024, 2, 5});
    trocam(11);
    EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("da matriz", "1", "2", "3"));
}

/// A new computer at the branch, or one that went back to a backup, has only the late row of a day. The other row was
/// billed anew there.
TEST_F(Troca, CashPostedLateCostsNothingOfADayThatTheBranchNoLongerHas) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into caixa (empresa,documento,dataemissao,datahoraemissao) values "
        "('NORTE','1','2024-02-05','2024-02-05 10:00'),('NORTE','2-F01','2024-02-05','2024-02-05 11:00')");
    Entra("NORTE");
    FixaRelogio({2024, 3, 4}, {12, 0, 0});
    // Entry 1 is unknown at this branch, yet the head office keeps it, since a late row does not
    // stand for its whole day. Entry 2 takes the place of 2-F01, the same document billed in
    // another form, and 3 is simply added.
    Sql("insert into caixa (empresa,documento,dataemissao,datahoraemissao) values "
        "('NORTE','2','2024-02-05',now()),('NORTE','3','2024-02-05',now())");
    FilialEnviarMatriz({"NORTE", {2024, 3, 4}, {2024, 3, 4}});
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("1", "2", "3"));
    }
}

/// The branch deletes the titles of an activity days after they were sent, and bills it again. Every installation has
/// activities of these numbers, and so had a computer that was replaced at the branch.
TEST_F(Troca, AnActivityThatIsBilledAnewHasItsCashOnce) {
    robo.Tolera("Só entrou o movimento dos dias");
    // The day serves both as the clock's date and as the title's number, so each billing has its
    // own title but always the same document. It writes to whichever installation is entered.
    const auto cobra = [](const char* empresa, int dia) {
        FixaRelogio({2024, 3, dia}, {12, 0, 0});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
             "(?,?,'2','AT-1/a0-F01',curdate(),now())",
             dia, QString(empresa)});
        Sql(
            {"insert into caixa (empresa,numerodocumento,documento,dataemissao,datahoraemissao,daqui) values "
             "(?,'PRODUTO','AT-1/a0-F01',curdate(),now(),'S')",
             QString(empresa)});
    };
    const auto trocam = [&](const char* filial, int dia) {
        Entra(filial);
        cobra(filial, dia);
        FilialEnviarMatriz({filial, {2024, 3, dia}, {2024, 3, dia}});
        RecebeNaMatriz({filial});
        return Linhas("select empresa,day(dataemissao),daqui from caixa");
    };
    // Billed at the head office itself, under the company NORTE and the same document. It has to
    // last through every exchange below as NORTE|1|S, where the S tells it from the rows that came
    // in a package, which get N.
    cobra("NORTE", 1);
    trocam("SUL", 2);
    trocam("NORTE", 4);
    GaranteTabela("caixahst");
    // The cash of day 4 is moved to the archive at the head office before the branch deletes its
    // title. The later package must reach it there too, or the activity would count twice, once
    // archived and once live.
    MoveRegistros({.Origem = "caixa", .Destino = "caixahst", .Condicao = "dataemissao='2024-03-04'"});
    Entra("NORTE");
    {
        // The titles go through ExcluiFamilia and not through a plain delete. The next package
        // then makes the head office drop the cash of day 4, whereas after the plain deletes
        // further down the cash of day 11 stays there.
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, LeSql("select id_titulo from recpag").Inteiros());
        transacao.Confirma();
    }
    Sql("delete from caixa");
    EXPECT_THAT(trocam("NORTE", 11), UnorderedElementsAre("NORTE|1|S", "SUL|2|N", "NORTE|11|N"));
    EXPECT_THAT(Linhas("select dataemissao from caixahst"), IsEmpty());
    Entra("NORTE");
    // A replaced computer: the rows are gone without having been deleted as titles. The head
    // office must not take that for a deletion, so 11 remains beside the new 14, although both
    // have the same document.
    for (const char* tabela : {"recpag", "caixa"}) Sql({"delete from ?", Identificador(QString(tabela))});
    EXPECT_THAT(trocam("NORTE", 14), UnorderedElementsAre("NORTE|1|S", "SUL|2|N", "NORTE|11|N", "NORTE|14|N"));
}

/// The branch archives a day of which the head office has only what was sent at noon.
TEST_F(Troca, WhatABranchArchivesStillReachesTheHeadOffice) {
    // Gives one number to a row in each of the six live tables. The placeholder takes a piece of
    // SQL, so ?det becomes vendadet or osdet.
    const auto vende = [](int numero) {
        Sql({"insert into caixa (empresa,documento,dataemissao) values ('NORTE',?,'2024-03-12')", numero});
        Sql({"insert into danfe (empresa,numero,datahora) values ('NORTE',?,'2024-03-12 10:00')", numero});
        for (const TSql& documento : {TSql("venda"), TSql("os")}) {
            Sql({"insert into ? (empresa,numero,data) values ('NORTE',?,'2024-03-12')", documento, numero});
            Sql({"insert into ?det (empresa,numero,data) values ('NORTE',?,'2024-03-12')", documento, numero});
        }
    };
    Entra("NORTE");
    vende(1);
    Sobe();
    Entra("NORTE");
    // Sobe ends at the head office, so the branch has to be entered again. Number 1 is already
    // sent, 2 is not; both are then archived, and 3 is entered live on the same day. The head
    // office must end with each of them once, though the second package finds them in different
    // tables.
    vende(2);
    for (const auto& [ativa, historico] : {std::pair("caixa", "caixahst"),
                                           {"danfe", "danfehst"},
                                           {"venda", "movihst"},
                                           {"vendadet", "dethst"},
                                           {"os", "oshst"},
                                           {"osdet", "osdethst"}}) {
        ASSERT_TRUE(TemNaRede(historico));
        MoveRegistros({.Origem = ativa, .Destino = historico, .Condicao = "true"});
    }
    vende(3);
    Sobe();
    for (const char* lidos : {"documento from caixa", "numero from danfe", "numero from venda", "numero from vendadet",
                              "numero from os", "numero from osdet"}) {
        EXPECT_THAT(Linhas(TSql::DeTextoConfiavel(QString("select ") + lidos)), UnorderedElementsAre("1", "2", "3"))
            << lidos;
    }
}

/// Whoever exchanges on the first of a month sends the last hours of the one before.
TEST_F(Troca, TheLogComesWholeAcrossTheTurnOfAMonth) {
    const TEscopo periodo{"NORTE", {2024, 2, 29}, {2024, 3, 1}};
    Entra("NORTE");
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','ACME')");
    // February's log is created at the branch only, as a copy of the current month's table. The
    // test reads lg022024 at the head office without creating it there, so the receipt has to
    // provide it.
    Sql({"create table lg022024 like ?", Identificador(NomeTabelaLog())});
    for (const auto& [tabela, data] : {std::pair("lg022024", "2024-02-29 18:00"), {"lg032024", "2024-03-01 08:00"}}) {
        Sql({"insert into ? (empresa,data,operacao,detalhe) values ('NORTE',?,'Teste','x')", Identificador(tabela),
             QString(data)});
    }
    FilialEnviarMatriz(periodo);
    Entra("MATRIZ");
    for (int vez = 0; vez < 2; ++vez) {
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(periodo, {"NORTE"});
        // Only March is filtered by operation, since the exchanges themselves write to the log of
        // the current month. The second round must not double the rows.
        EXPECT_THAT(Linhas("select data from lg022024 union all select data from lg032024 where operacao='Teste'"),
                    ElementsAre("29/02/2024 18:00:00", "01/03/2024 08:00:00"));
    }
}

/// The head office knows of the first sale only, and entered a purchase.
TEST_F(Troca, TheBalancesOfTheHeadOfficeLackNoSaleOfTheBranch) {
    Sql("insert into estoque (empresa,codigo,unidade,tipoproduto,saldo) values ('NORTE','P','UN','PRODUTO',0)");
    // The emission time comes from the fixed clock, so the FixaRelogio before a call decides
    // whether the sale lies before or after a package. Type 2 is the purchase and adds to the
    // stock, type 1 is a sale and takes from it.
    const auto lanca = [](const char* numero, const char* tipo, int qtde) {
        Sql({"insert into venda (empresa,numero,tipo,data,emissao) values ('NORTE',?,?,curdate(),now())",
             QString(numero), QString(tipo)});
        Sql(
            {"insert into vendadet (empresa,numero,tipo,data,codigo,unidade,qtde) values "
             "('NORTE',?,?,curdate(),'P','UN',?)",
             QString(numero), QString(tipo), qtde});
    };
    const auto saldo = [] { return Valor("select saldo from estoque where codigo='P'"); };
    // The branch was opened in a copy of the head office's folder, which had exchanged with others.
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        Sql("insert into renome (campo,antigo,momento) values ('feito','','2024-03-12')");
    }
    // The loop above ends at the head office, so the purchase is entered there, and the balance of
    // 100 is set there to match it.
    lanca("CP1", "2", 100);
    Sql("update estoque set saldo=100");
    const auto chegaALista = [&](int dia) {
        FixaRelogio({2024, 3, dia}, {8, 0, 0});
        Desce({"Estoque", "Fornecedor"});
    };
    chegaALista(13);
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    lanca("VN1", "1", 3);
    // The head office still says 100, as VN1 exists only at the branch. The balance that comes in
    // has to be lowered by it: 100 - 3 = 97.
    chegaALista(14);
    EXPECT_EQ(saldo(), "97") << "the head office has had no package of the branch yet";
    FixaRelogio({2024, 3, 14}, {10, 0, 0});
    EnviaDaFilial();
    // VN2 is entered after the branch's package was made, so the head office goes on without it
    // and arrives at 97. The branch then receives that 97 and has to take off 5, which gives 92,
    // although VN2 sits in its archive by then.
    FixaRelogio({2024, 3, 14}, {11, 0, 0});
    lanca("VN2", "1", 5);
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(saldo(), "97");
    EnviaDaMatriz({"Estoque", "Movimento de Estoque"});
    Entra("NORTE");
    ASSERT_TRUE(TemNaRede("movihst") && TemNaRede("dethst"));
    for (const auto& [ativa, historico] : {std::pair("venda", "movihst"), {"vendadet", "dethst"}})
        MoveRegistros({.Origem = ativa, .Destino = historico, .Condicao = "numero='VN2'"});
    RecebeNoNorte();
    EXPECT_EQ(saldo(), "92") << "the last sale was archived since";
    // The purchase that came from the head office and VN1; the archived VN2 is not among them.
    EXPECT_EQ(Valor("select count(*) from venda"), "2");
}

TEST_F(Troca, WhatBelongsToTheHeadOfficeStaysWhenABranchSendsItsOwn) {
    // The S in daqui marks an entry of the head office's own, which a package of the branch leaves
    // alone. The entry antigo has no mark and is unknown at the branch, so the branch's version of
    // the day replaces it.
    Sql("insert into caixa (empresa,documento,dataemissao,daqui) values ('NORTE','da "
        "matriz','2024-03-04','S'),('NORTE','antigo','2024-03-04',null)");
    const TSql copiado =
        "insert into caixa (empresa,documento,dataemissao,datahoraemissao,daqui) values "
        "('NORTE','copiado','2024-03-04','2024-03-04 09:00:00','S')";
    // The same row exists at both ends with the mark S. It must be recognised as one, and the
    // expectation has copiado once.
    Sql(copiado);
    // An activity that knows its client by name only.
    Sql("insert into atendcli (cliente,empresa) values ('JOSE','SUL')");
    Entra("NORTE");
    Sql("insert into caixa (empresa,documento,dataemissao,daqui) values ('NORTE','da filial','2024-03-04','S')");
    // It was opened in a copy of the head office's folder.
    Sql(copiado);
    const auto cadastra = [](const char* empresa, const char* cpf) {
        Sql({"insert into cliente (empresa,fantasia,nome,cpf) values (?,'JOSE','JOSE DA SILVA',?)", QString(empresa),
             QString(cpf)});
    };
    cadastra("NORTE", "111.444.777-35");
    EnviaDaFilial();
    Entra("SUL");
    cadastra("SUL", "529.982.247-25");
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        // In the first round only the package of SUL meets a namesake, since NORTE comes first. In
        // the second round both clients are there already, so each package gives a warning.
        if (vez > 0) robo.Ok("[JOSE] é o nome de um cliente de [Norte] e de outro de [SUL]");
        robo.Ok("[JOSE] é o nome de um cliente de [Sul] e de outro de [NORTE]");
        RecebeNaMatriz({"NORTE", "SUL"});
        EXPECT_THAT(Linhas("select documento from caixa"), UnorderedElementsAre("da matriz", "da filial", "copiado"));
        EXPECT_THAT(Linhas("select empresa,cpf from cliente"),
                    UnorderedElementsAre("NORTE|111.444.777-35", "SUL|529.982.247-25"));
        EXPECT_EQ(Valor("select c.empresa from atendcli join cliente c using (id_cliente)"), "NORTE")
            << "the only one when the other arrived";
    }
    // A branch that has both takes neither for the other.
    EnviaDaMatriz({"Cliente"});
    for (int vez = 0; vez < 2; ++vez) {
        Entra("NORTE");
        EsqueceOPacote();
        robo.Ok("[JOSE] é o nome de um cliente de [NORTE] e de outro de [SUL]");
        RecebeNoNorte();
    }
    Entra("MATRIZ");
    // The head office's client of NORTE now carries the number of the one of SUL. When the branch
    // sends its own number again, the difference has to be reported, and not taken for another
    // person without a word.
    Sql("update cliente set cpf='529.982.247-25' where empresa='NORTE'");
    robo.Ok("[JOSE] tinha aqui o CPF ou CNPJ 52998224725, e veio com 11144477735").Ok("[JOSE] é o nome de um cliente");
    Sobe();
}

TEST_F(Troca, NoInstallationReceivesItsOwnPackage) {
    Sql("insert into cliente (empresa,fantasia) values ('MATRIZ','ANTIGO')");
    EnviaDaMatriz({"Cliente"});
    // Added after the package was made. If the head office took its own package, this row would
    // show whether the older content had replaced the newer.
    Sql("insert into cliente (empresa,fantasia) values ('MATRIZ','NOVO')");
    robo.Ok("é o desta instalação");
    EXPECT_FALSE(RecebeNaMatriz({"MATRIZ"}, "falha nas filiais [ MATRIZ ]"));
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("ANTIGO", "NOVO"));
}

TEST_F(Troca, EachBranchReplacesOnlyItsOwnMovementOfThePeriod) {
    const auto lanca = [](const QString& empresa, const QString& marca) {
        // Two days, one inside the period that is received later, from 1 to 15 March, and one
        // before it. Each insere thus writes two rows, and at the head office only the first may
        // be replaced.
        const TSql dias = "(select '2024-03-15' dia union select '2024-02-29') dias";
        const auto insere = [&](const TSql& destino, const TSql& valores) {
            Sql({"insert into ? select ?,?,? from ?", destino, empresa, marca, valores, dias});
        };
        insere("caixa (empresa,documento,dataemissao)", "dia");
        insere("danfe (empresa,numero,datahora)", "concat(dia,' 23:00')");
        insere("apurado (empresa,observacao,data,operador)", "dia,'ANA'");
        insere("apuradodet (empresa,formapagamento,data,operador)", "dia,'ANA'");
        for (const TSql& documento : {TSql("venda"), TSql("os")}) {
            insere({"? (empresa,cliente,data,numero,tipo)", documento}, "dia,dia,'2'");
            // The detail's own date is wrong on purpose, in 2023, while its number is that of the
            // sale or order. Details have to follow the date of their document; by their own they
            // would fall outside the period.
            insere({"?det (empresa,codigo,data,numero,tipo,qtde,unidade)", documento}, "'2023-01-01',dia,'2',5,'UN'");
        }
        Sql({"insert into cliente (id_cliente,empresa,fantasia) values (1,?,?)", empresa, marca});
    };
    lanca("NORTE", "velho");
    Sql("update cliente set id_pessoa=1");
    // The balances of 99 are wrong on purpose. None may be left after the receipt, which shows
    // that they were worked out anew from the movement.
    Sql("insert into estoque (empresa,codigo,unidade,tipoproduto,saldo) values "
        "('NORTE','n','UN','PRODUTO',99),('NORTE','velho','UN','PRODUTO',99),('SUL','s','UN','SERVIÇO',0)");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL'),('DEPOSITO')");
    MontaEmpresasVisiveis();
    for (const QString filial : {"NORTE", "SUL"}) {
        Entra(filial);
        lanca(filial, filial.left(1).toLower());
        // Rows of a third company in the branch's tables. They must not leave it, which is checked
        // further down by looking for the mark in the bytes of each entry.
        lanca("ALHEIA", "SIGILO");
        // A client without a name. It does not reach the head office, where only n and s are
        // expected.
        Sql({"insert into cliente (empresa) values (?)", filial});
        GravaLog("Teste", filial);
        // Makes the head office drop its client velho, whose id_pessoa is 1. Its number 1 is not
        // used again: n and s, both numbered 1 at their branches, become 2 and 3.
        AnotaNomeSemCliente("velho", 1);
        EnviaDaFilial();
    }
    // At the head office somebody works for that company too.
    Entra("MATRIZ");
    // The line DAQUI is logged at the head office under the company NORTE. Receiving the log of
    // NORTE must add to it and not replace the lines of that company.
    Variaveis.EmpresaPadrao = "NORTE";
    GravaLog("Teste", "DAQUI");
    ReescreveZip(ftp.Caminho("Sul.zip"), [](TArquivos& arquivos) {
        // A table takes three entries, .frm, .myd and .myi, so adding one to what a branch sends
        // raises this count by three.
        EXPECT_EQ(arquivos.size(), 34);
        for (const QString& nome : arquivos.keys()) EXPECT_FALSE(arquivos[nome].contains("SIGILO")) << qPrintable(nome);
    });

    Entra("MATRIZ");
    for (int vez = 0; vez < 2; ++vez) {
        // Received twice through the window, with only the first date typed. DEPOSITO never sent
        // anything: it is reported, but the others still come in and the window returns true.
        robo.Janela<TAntena>([](TAntena& form) {
                Clica(form, "Receber dados das Filiais");
                Digita(form, "01032024\n\n\n");
            })
            .Ok("Não há arquivo de [ DEPOSITO ]")
            .Ok(SucessoNaMatriz);
        EXPECT_TRUE(TAntena::MostraAntena(TModoAntena::Matriz));
        for (const char* lidos :
             {"documento from caixa", "numero from danfe", "observacao from apurado", "formapagamento from apuradodet",
              "cliente from venda", "codigo from vendadet", "cliente from os", "codigo from osdet"}) {
            EXPECT_THAT(Linhas(TSql::DeTextoConfiavel(QString("select empresa,") + lidos)),
                        UnorderedElementsAre("NORTE|velho", "NORTE|n", "SUL|s"))
                << lidos;
        }
        EXPECT_THAT(Linhas("select fantasia,id_cliente from cliente"), UnorderedElementsAre("n|2", "s|3"));
        EXPECT_THAT(LinhasDoLog("Teste"), UnorderedElementsAre(Tem("DAQUI"), Tem("NORTE"), Tem("SUL")));
    }
    EXPECT_THAT(Linhas("select codigo from estoque where saldo=99"), IsEmpty());
    EXPECT_THAT(LinhasDoLog("Capturar Internet"),
                Contains(Tem("Captura da Empresa=Sul Início=01/03/2024 Fim=15/03/2024 Arquivo [Venda] ( Duração=")));
    EXPECT_THAT(Linhas("select 1 from empresaftp") + BancosDeTrabalho(), IsEmpty());
}

TEST_F(Troca, ABadPackageChangesNothingAndIsNamed) {
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','DA MATRIZ')");
    Sql("insert into vendedor (empresa,apelido) values ('SUL','SO DO SUL')");
    const auto guarda = [&](const QString& nome) { return LeArquivo(ftp.Caminho(nome)); };
    // Each package of the head office overwrites the last one on the server, so this one is read
    // into memory before the next is made.
    EnviaDaMatriz({"Vendedor"});
    const QByteArray soVendedor = guarda("Matriz.zip");
    EnviaDaMatriz({"Cliente", "Movimento Financeiro", "Estoque"});
    const QByteArray daMatriz = guarda("Matriz.zip");
    for (const char* filial : {"SUL", "NORTE"}) {
        Entra(filial);
        Sql({"insert into cliente (empresa,fantasia) values (?,'DA FILIAL')", filial});
        Sql({"insert into vendedor (empresa,apelido) values (?,'GERENTE')", filial});
        EnviaDaFilial();
    }
    const QByteArray doNorte = guarda("Norte.zip");

    using TEstrago = std::function<void(const QString& zip)>;
    // Both helpers capture by value, because the returned function runs long after its arguments
    // are gone. In troca the first package is the one the branch will find as Matriz.zip, the
    // second the one the head office will find under the branch's name.
    const auto nasEntradas = [](std::function<void(TArquivos&)> muda) -> TEstrago {
        return [muda](const QString& zip) { ReescreveZip(zip, muda); };
    };
    const auto troca = [](const QByteArray& naFilial, const QByteArray& naMatriz) -> TEstrago {
        return [=](const QString& zip) { GravaArquivo(zip, zip.endsWith("Matriz.zip") ? naFilial : naMatriz); };
    };
    const std::pair<const char*, TEstrago> casos[] = {
        {"missing", [](const QString& zip) { QFile::remove(zip); }},
        {"cut", [](const QString& zip) { QFile::resize(zip, QFileInfo(zip).size() / 2); }},
        {"a file short", nasEntradas([](TArquivos& a) { a.remove("ftprecpag.myi"); })},
        {"damaged", nasEntradas([](TArquivos& a) { a["ftpcliente.myd"].chop(9); })},
        {"no table", nasEntradas([](TArquivos& a) {
             a = {{"leia.txt", "x"}};
         })},
        {"another table under the name", nasEntradas([](TArquivos& a) {
             // All three files are there and fit each other, but they hold clients under the name
             // of the titles. Counting the entries or opening the table would not notice that; its
             // columns have to be checked.
             for (const QString parte : {".frm", ".myd", ".myi"}) a["ftprecpag" + parte] = a["ftpcliente" + parte];
         })},
        {"of the other direction", troca(doNorte, daMatriz)},
        {"of another company", troca(soVendedor, guarda("Sul.zip"))},
    };
    for (const auto& [nome, estraga] : casos) {
        SCOPED_TRACE(nome);
        // Both packages are put back before each case, since the damage of the previous one stays
        // on the server. Without this, everything after the first case would only test a file that
        // is not there.
        GravaArquivo(ftp.Caminho("Matriz.zip"), daMatriz);
        GravaArquivo(ftp.Caminho("Norte.zip"), doNorte);
        for (const char* zip : {"Matriz.zip", "Norte.zip"}) estraga(ftp.Caminho(zip));

        Entra("NORTE");
        // Taken after Entra, as it describes the installation that is entered, and again for the
        // head office below.
        QStringList antes = Retrato();
        RecebeNoNorte("Operação mal Sucedida, tente outra vez.\nArquivo [Matriz.zip]");
        EXPECT_EQ(Retrato(), antes);

        Entra("MATRIZ");
        antes = Retrato();
        robo.Ok("Arquivo da Filial [ NORTE ]");
        EXPECT_FALSE(RecebeNaMatriz({"NORTE"}, "falha nas filiais [ NORTE ]"));
        EXPECT_EQ(Retrato(), antes);
    }
}

TEST_F(Troca, ATableThatOnlyANewerProgramKnowsCostsNoneOfTheOthers) {
    // Copies the client's files under a name that the receiver has no table for, and queues the
    // warning about it. It must be called before the receipt, whose message of success is queued
    // after that warning.
    const auto comTabelaNova = [&](const QString& pacote) {
        ReescreveZip(ftp.Caminho(pacote), [](TArquivos& a) {
            for (const QString parte : {".frm", ".myd", ".myi"}) a["ftprota" + parte] = a["ftpcliente" + parte];
        });
        robo.Ok("não tem a tabela [rota]");
    };
    Sql("insert into cliente (empresa,fantasia) values ('NORTE','DA MATRIZ')");
    EnviaDaMatriz({"Cliente"});
    comTabelaNova("Matriz.zip");
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select fantasia from cliente"), ElementsAre("DA MATRIZ"));

    Sql("insert into cliente (empresa,fantasia) values ('NORTE','DA FILIAL')");
    EnviaDaFilial();
    comTabelaNova("Norte.zip");
    EXPECT_TRUE(RecebeNaMatriz({"NORTE"}));
    EXPECT_THAT(Linhas("select fantasia from cliente"), UnorderedElementsAre("DA MATRIZ", "DA FILIAL"));
}

TEST_F(Troca, AFailureCostsOnlyItsKindAndKeepsThePackage) {
    for (const char* filial : {"LESTE", "NORTE", "SUL"}) {
        Entra(filial);
        Sql({"insert into cliente (empresa,fantasia) values (?,'NOVO')", filial});
        Sql({"insert into venda (empresa,numero,cliente,data) values (?,'1','novo','2024-03-05')", filial});
        Sql({"insert into vendadet (empresa,numero,codigo) values (?,'1','novo')", filial});
        EnviaDaFilial();
    }
    // One damaged table spoils the whole package: not even the client of LESTE may come in,
    // although its own files are whole.
    ReescreveZip(ftp.Caminho("Leste.zip"), [](TArquivos& a) { a["ftpvendadet.myd"].chop(9); });
    Entra("MATRIZ");
    Sql("insert into venda (empresa,numero,cliente) values ('NORTE','1','velho')");
    Sql("insert into vendadet (empresa,numero,codigo) values ('NORTE','1','velho')");
    // Fires only where old details have to be deleted, and just NORTE has some. Its sales then
    // fail as a whole, so the old sale stays together with its old detail, while its client,
    // another kind, still comes in.
    Sql("create trigger falha before delete on vendadet for each row signal sqlstate '45000'");

    // The windows come in the order of the names, not in the order in which the branches are asked
    // for below.
    robo.Ok("[ ../X ] não encontrado").Ok("[ LESTE ] corrompido").Ok("[ NORTE ] não foi todo incorporado:\n[Vendas]");
    // True although three of the four failed, since SUL came in; with no branch received at all
    // the result is false, as in the tests above.
    EXPECT_TRUE(RecebeNaMatriz({"SUL", "NORTE", "LESTE", "../X"}, "falha nas filiais [ ../X, LESTE, NORTE ]"));
    EXPECT_THAT(Linhas("select empresa from cliente"), UnorderedElementsAre("NORTE", "SUL"));
    EXPECT_THAT(Linhas("select empresa,cliente,codigo from venda join vendadet using (empresa,numero)"),
                UnorderedElementsAre("NORTE|velho|velho", "SUL|novo|novo"));
    // The packages that failed are kept in the folder of received files, and that of SUL, which
    // came in whole, is not.
    EXPECT_THAT(Recebidos(), ElementsAre("Leste.zip", "Norte.zip"));
}

TEST_F(Troca, ACancelKeepsWhatCameInAndNamesTheRest) {
    for (const char* filial : {"LESTE", "NORTE", "SUL"}) {
        Entra(filial);
        Sql({"insert into cliente (empresa,fantasia) values (?,'NOVO')", filial});
        Sql({"insert into recpag (empresa,documento,datadocumento) values (?,'1','2024-03-02')", filial});
        EnviaDaFilial();
    }
    Entra("MATRIZ");
    // Only the client of NORTE is held up, for as much as a minute, so the cancel falls into the
    // second of the three packages: LESTE is done by then and SUL has not begun.
    Sql("create trigger demora before insert on cliente for each row set @x=if(new.empresa='NORTE',sleep(60),0)");
    const TCancelamento cancelamento;
    robo.Ok("[ NORTE ] não foi todo incorporado:\n[Clientes]: a operação foi cancelada");
    EXPECT_TRUE(RecebeNaMatriz({"LESTE", "NORTE", "SUL"}, "falha nas filiais [ NORTE, SUL ]"));
    // LESTE is in both tables, NORTE in just one of them, and SUL in neither.
    EXPECT_THAT(Linhas("select empresa from cliente union all select empresa from recpag"),
                UnorderedElementsAre("LESTE", "NORTE", "LESTE"));
}

TEST_F(Troca, NothingIsSentOnBadSettingsDatesOrTables) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    robo.Janela<TAntena>([&](TAntena& form) {
        Configuracoes.FtpTroca.Senha.clear();
        robo.Ok("Falta de Configuração");
        Clica(form, "Enviar Movimento para Matriz");
        // Each case changes one setting, so the one before has to be put right first, or its
        // message would come up again in place of the expected one. The window stays open through
        // all the refusals.
        Configuracoes.FtpTroca = ftp.Conta();
        Configuracoes.FilialFtp = "../a";
        robo.Ok("[../a] não serve como nome de arquivo");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FilialFtp = "FILIAL N";
        robo.Ok("[FILIAL N], não é uma das empresas cadastradas");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FilialFtp = "MATRIZ";
        Configuracoes.EmpresaFilial = "MATRIZ 2";
        robo.Ok("começam com as mesmas 8 letras");
        Clica(form, "Enviar Arquivos para Filial");
        Configuracoes.EmpresaFilial.clear();
        // The first button has the focus at a branch too.
        robo.Ok("use os botões de [Na matriz]");
        Clica(form, "Enviar Movimento para Matriz");
        Configuracoes.FilialFtp = "NORTE";
        for (const char* daMatriz : {"Enviar Arquivos para Filial", "Receber dados das Filiais"}) {
            robo.Ok("use os botões de [Na filial]");
            Clica(form, daMatriz);
        }
        Clica(form, "Enviar Movimento para Matriz");
        // The first is a date that does not exist, 31 February. The second exists but lies after
        // the end of the period, 15 March.
        for (const auto& [inicio, recusa] : {std::pair{"31022024", "a data de Início"}, {"16032024", "anterior"}}) {
            Preenche(ControleDe(form, "Início"), inicio);
            robo.Ok(recusa);
            Clica(form, "(Enter) Siga");
        }
        Preenche(ControleDe(form, "Início"), "01032024");
        // With valid settings and dates there is still nothing to send. The answer No closes the
        // window and leaves the server empty, which the last line of the test checks.
        robo.Nao(SemVendas);
        Clica(form, "(Enter) Siga");
        EXPECT_FALSE(form.isVisible());
    });
    TAntena::MostraAntena(TModoAntena::Matriz);

    robo.Ok("esta instalação é a Matriz");
    FilialReceberMatriz(Marco("MATRIZ"));
    Entra("NORTE");
    Sql("drop table grupo");
    // A view in place of the table, so it has a name that can be read but no files that could be
    // packed. The whole send must fail: the clients asked for beside it may not go up alone
    // either.
    Sql("create view grupo as select 1 recno");
    EXPECT_THROW(MatrizEnviarFilial(Marco("NORTE"), {"Cliente", "Grupo de Estoque"}), TErro);
    EXPECT_THAT(NomesEm(ftp.Caminho({})), IsEmpty());
}

}  // namespace
}  // namespace torvic
