/*
 * Tests from which day each end proposes to exchange, and when it is told that days are missing
 * between two packages. A test fixes the clock, enters an installation, writes rows, sends a
 * package and lets the other end receive it or not. It then checks EnviadoAte and RecebidoAte, the
 * rows that arrived, or the messages. A message or window is announced to robo before the call
 * that brings it up. Marks of past exchanges stay in each installation's database, so the order of
 * days and of Entra calls decides the result.
 */
#include "maintenance/troca/marcos.h"
#include "common/sessao/listas.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "maintenance/troca/antena.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// It sends nothing itself, so the head office does not know that it did not fetch the package of the 5th.
TEST_F(Troca, ABranchHearsOfPurchasesThatItDidNotGet) {
    // Each package covers its own day alone, so skipping one leaves a hole that the next cannot
    // fill.
    for (const int dia : {4, 5, 6}) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("MATRIZ");
        Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
        MatrizEnviarFilial({"MATRIZ", {2024, 3, dia}, {2024, 3, dia}},
                           {"Movimento de Estoque", "Movimento Financeiro"});
        // The package of the 5th is sent, but the branch does not receive it.
        if (dia == 5) continue;
        // The last package that came in ended on the 4th and this one begins on the 6th, which are
        // the two dates in the message.
        if (dia == 6) robo.Ok("Faltam as compras que a Matriz lançou entre 04/03/2024 e 06/03/2024");
        RecebeNoNorte();
    }
}

/// Some evenings nobody at the head office ticks them.
TEST_F(Troca, ABranchHearsOfPurchasesThatDidNotComeWithTheTitles) {
    Sql("insert into recpag (empresa,tipo,datahoraatualizado) values ('NORTE','2','2024-03-04')");
    for (const int dia : {4, 5, 6, 7, 8, 9}) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("MATRIZ");
        Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
        QStringList itens{"Movimento Financeiro"};
        // The packages of the 5th and 6th carry titles alone. They do come in, but must not count
        // as having brought purchases.
        if (dia != 5 && dia != 6) itens << "Movimento de Estoque";
        // Periods begin the day before, so the package of the 7th covers the 6th and 7th and still
        // lacks the purchase of the 5th. That of the 8th begins on the 4th and closes the hole.
        MatrizEnviarFilial({"MATRIZ", {2024, 3, dia == 8 ? 4 : dia - 1}, {2024, 3, dia}}, itens);
        if (dia == 7) robo.Ok("Faltam as compras que a Matriz lançou entre 04/03/2024 e 06/03/2024");
        RecebeNoNorte();
    }
    // The package of the 8th brings again days that had already come. The exact list shows that no
    // purchase is there twice.
    EXPECT_THAT(Linhas("select numero from venda"), UnorderedElementsAre("4", "5", "6", "7", "8", "9"));
}

/// It was opened in a copy of the head office's folder, and its titles stay there.
TEST_F(Troca, ABranchThatGetsOnlyPurchasesIsNotToldThatTheyLack) {
    FixaRelogio({2024, 3, 4}, {8, 0, 0});
    Entra("NORTE");
    // Entered before AnotaAbertura, so that the folder already holds a title of the head office
    // when its opening is noted.
    Sql("insert into recpag (empresa,tipo) values ('MATRIZ','2')");
    AnotaAbertura("NORTE");
    // Nothing is sent on the 7th. The package of the 8th begins on the 7th while the last one
    // ended on the 6th, hence the dates in the message. No message about titles is announced on
    // any day, although no package has them.
    for (const int dia : {4, 5, 6, 8}) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("MATRIZ");
        Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
        MatrizEnviarFilial({"MATRIZ", {2024, 3, dia - 1}, {2024, 3, dia}}, {"Movimento de Estoque"});
        if (dia == 8) robo.Ok("Faltam as compras que a Matriz lançou entre 06/03/2024 e 07/03/2024");
        RecebeNoNorte();
    }
}

/// Titles on all days and purchases on Fridays, by a branch that answers, and purchases alone by one that sends
/// nothing.
TEST_F(Troca, PurchasesReachBackToTheLastPackageThatHadSome) {
    // Tolerated and not announced, because the head office receives in the first pass and not in
    // the second.
    robo.Tolera(SucessoNaMatriz);
    Sql("insert into empresa (descricao) values ('NORTE')");
    for (const bool comTitulos : {true, false}) {
        SCOPED_TRACE(comTitulos ? "with titles" : "purchases alone");
        // Both ends forget the first pass. With its rows left in renome, the second would go on
        // from the exchanges of the first.
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            for (const TSql& tabela : {TSql("renome"), TSql("venda"), TSql("recpag")}) Sql({"delete from ?", tabela});
        }
        FixaRelogio({2024, 3, 4}, {8, 0, 0});
        LancaNosDois();
        Sql("insert into venda (empresa,numero,tipo,data) values ('NORTE','0','2',curdate())");
        Entra("NORTE");
        AnotaAbertura("NORTE");
        // In March 2024 the 8th and the 15th are Fridays, the two days on which the first pass
        // ticks the purchases.
        for (const int dia : {4, 5, 8, 11, 12, 15}) {
            FixaRelogio({2024, 3, dia}, {17, 0, 0});
            if (comTitulos) {
                Entra("NORTE");
                FilialEnviarMatriz({"NORTE", {2024, 3, dia}, {2024, 3, dia}});
                Entra("MATRIZ");
                MatrizReceberFilial({"MATRIZ", {2024, 3, dia}, {2024, 3, dia}}, {"NORTE"});
            }
            Entra("MATRIZ");
            // The period is left as the window proposes it, since the proposal is what is being
            // tested. Only the ticks are set.
            robo.Janela<TAntena>([&](TAntena& form) {
                Clica(form, "Enviar Arquivos para Filial");
                Clica(form, "(Enter) Siga");
                for (auto* lista : form.findChildren<TListaMarcavel*>()) {
                    // Clears the window's own ticks first, so that the package holds just the two
                    // kinds chosen below.
                    lista->MarcaTodos(false);
                    lista->Marca("Movimento Financeiro", comTitulos);
                    lista->Marca("Movimento de Estoque", !comTitulos || dia == 8 || dia == 15);
                }
                Clica(form, "(Enter) Siga");
            });
            TAntena::MostraAntena(TModoAntena::Matriz);
            // Entered after the day's package.
            Sql({"insert into venda (empresa,numero,tipo,data) values ('NORTE',?,'2',curdate())", dia});
            RecebeNoNorte();
        }
        // With titles, the package of the 15th has to begin on the 8th, the last one that had
        // purchases. Begun on the 12th, the day of the last package, it would leave out 8 and 11.
        // The sale of the 15th is entered after the final package and so is absent.
        EXPECT_THAT(Linhas("select numero from venda order by data,numero"),
                    ElementsAre("0", "4", "5", "8", "11", "12"));
    }
}

/// The clerks leave the period at the day that the window proposes, and go on working after the package was sent.
TEST_F(Troca, WhatWasWrittenAfterADaysPackageGoesWithTheNextDays) {
    // Expects NORTE to be entered and leaves it so, with the clock one hour past the package. What
    // the test writes next therefore falls on a day that has already been sent.
    const auto trocam = [&](int dia) {
        const auto nesseDia = [&](const char* empresa) { return TEscopo{empresa, {2024, 3, dia}, {2024, 3, dia}}; };
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        FilialEnviarMatriz(nesseDia("NORTE"));
        Entra("MATRIZ");
        MatrizReceberFilial(nesseDia("MATRIZ"), {"NORTE"});
        Entra("NORTE");
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
    };
    Entra("NORTE");
    // seq_1_to_3 is a sequence table of MariaDB, which gives one title for each number from 1 to
    // 3.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) "
        "select seq,seq,'NORTE','2',seq,'ACME','2024-03-13',100 from seq_1_to_3");
    // The server's clock was wrong that day.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datapagamento,"
        "datahoraatualizado,situacao) values (4,4,'NORTE','4','4','ACME','2024-01-02','2024-03-13',"
        "'2034-03-13 10:00:00','P2034-03-13 10:00:00')");
    robo.Ok(SucessoNaMatriz);
    trocam(13);
    // Takes back the payment of title 4, whose recorded time of change lies ten years ahead. The
    // change has to travel all the same.
    Sql({"update recpag set tipo='2',datapagamento=null,? where id_titulo=4", MomentoDaAlteracao});
    Sql({"update recpag set tipo='4',datapagamento='2024-03-13',valorreal=100,? where id_titulo=1",
         MomentoDaAlteracao});
    {
        // The block ends the transaction object before the next title is moved.
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {2});
        transacao.Confirma();
    }
    // Title 3 leaves recpag for another table, so the head office has to drop it from recpag as it
    // does the deleted title 2.
    MoveRegistros({.Origem = "recpag",
                   .Destino = "hstcobra",
                   .Condicao = "id_titulo=3",
                   .Trocas = {{"datapagamento", "curdate()"}, {"situacao", "concat('A',now())"}}});
    robo.Ok(SucessoNaMatriz);
    trocam(14);
    Entra("MATRIZ");
    // The second package was asked for the 14th alone, yet the four changes of the 13th at 18:00
    // arrive: title 1 is paid, 2 and 3 are gone, and 4 is open again, its null date shown as empty
    // text.
    EXPECT_THAT(Linhas("select id_titulo,datapagamento from recpag"), UnorderedElementsAre("1|13/03/2024", "4|"));
}

/// After a holiday of the branch, and once more after it went back to a backup.
TEST_F(Troca, ThePeriodReachesBackToTheLastExchange) {
    // Checks the proposed start and accepts the window with Enter. The head office's window takes
    // one Enter more, and its receipt ends with a message.
    const auto abre = [&](TModoAntena modo, const char* inicio) {
        const bool matriz = modo == TModoAntena::Matriz;
        robo.Janela<TAntena>([=](TAntena& form) {
            Clica(form, matriz ? "Receber dados das Filiais" : "1 - Enviar Movimento para Matriz");
            EXPECT_EQ(ControleDe<TEditData>(form, "Início")->Texto(), inicio);
            Digita(form, matriz ? "\n\n\n" : "\n\n");
        });
        if (matriz) robo.Ok(SucessoNaMatriz);
        TAntena::MostraAntena(modo);
    };
    // The document date lies before every period used here, so a title that arrives was not chosen
    // by that date but by its time of change.
    const auto lanca = [](int titulo) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) "
             "values (?,?,'NORTE','2',?,'ACME','2023-12-01',now())",
             titulo, titulo, titulo});
    };
    const auto titulos = [] { return Linhas("select documento from recpag order by 1"); };
    const auto enviaMatriz = [&] {
        Entra("MATRIZ");
        MatrizEnviarFilial({"MATRIZ", {2024, 1, 10}, {2024, 3, 14}}, {"Movimento Financeiro"});
        RecebeNoNorte();
    };
    Sql("insert into empresa (descricao) values ('NORTE')");
    MontaEmpresasVisiveis();
    FixaRelogio({2024, 1, 10}, {17, 0, 0});
    // The loop ends in NORTE, which is where the first title is entered.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        CriaTabelaLog();
    }
    lanca(1);
    // With no earlier exchange, the proposal is the day itself.
    abre(TModoAntena::Filial, "10/01/2024");
    Entra("MATRIZ");
    abre(TModoAntena::Matriz, "10/01/2024");
    enviaMatriz();

    FixaRelogio({2024, 1, 11}, {9, 0, 0});
    lanca(2);
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    // The rows of renome as they stood after the January exchange. Deleting the later ones further
    // down puts the branch's memory back to this point, while its titles stay.
    const QStringList lembrados = Linhas("select recno from renome");
    // Two months later the start is still the day of the last exchange. Title 2 was written on 11
    // January, and a start at today's date would miss it.
    abre(TModoAntena::Filial, "10/01/2024");
    Entra("MATRIZ");
    abre(TModoAntena::Matriz, "10/01/2024");
    EXPECT_THAT(titulos(), ElementsAre("1", "2"));

    Entra("NORTE");
    Sql({"delete from renome where recno not in (?)", lembrados});
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    lanca(3);
    EnviaDaFilial();
    // The branch has forgotten its package of 13 March, so the new one does not follow on from
    // what the head office last took. Answering no refuses it, which is why the receipt reports a
    // failure and title 3 is absent.
    robo.Nao("não continua o último que veio dela");
    RecebeNaMatriz({"NORTE"}, "falha nas filiais [ NORTE ]");
    EXPECT_THAT(titulos(), ElementsAre("1", "2"));
    enviaMatriz();
    EXPECT_EQ(EnviadoAte(HojeDoTeste), (TData{2024, 3, 14})) << "the branch no longer has what it sent on the 13th";
    Sobe();
    // Title 3, kept out with the refused package, has to come in with the next one.
    EXPECT_THAT(titulos(), ElementsAre("1", "2", "3"));
}

/// The head office would lose the cash of the days that the branch no longer has.
TEST_F(Troca, ABranchRestoredToBeforeItsFirstPackageBeginsWhereThatEnded) {
    robo.Tolera("Só entrou o movimento dos dias");
    Entra("NORTE");
    // The cash and the title are dated the 2nd, inside the package of the 1st to the 13th.
    Sql("insert into caixa (empresa,dataemissao) values ('NORTE','2024-03-02')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    FilialEnviarMatriz({"NORTE", {2024, 3, 1}, {2024, 3, 13}});
    RecebeNaMatriz({"NORTE"});
    Entra("NORTE");
    // The branch now remembers no exchange at all, as in a backup made before its first package.
    Sql("delete from renome");
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    Entra("MATRIZ");
    Desce({"Movimento Financeiro"});
    // The head office already has the 1st to the 13th, so the next package begins on the 14th and
    // does not touch those days.
    EXPECT_EQ(EnviadoAte(HojeDoTeste), (TData{2024, 3, 14}));
}

/// The branch sent the first days of the month, and the head office sends it clients only. Then it takes fewer days
/// than the branch sent.
TEST_F(Troca, NoDayIsLeftOutThatWasNotSentOrNotAskedFor) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','NORTE')");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    FilialEnviarMatriz({"NORTE", {2024, 3, 1}, {2024, 3, 10}});
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(RecebidoAte(HojeDoTeste, "NORTE"), (TData{2024, 3, 10}));
    // With clients alone, this package brings the branch no titles.
    EnviaDaMatriz({"Cliente"});
    Entra("NORTE");
    // Sent before the branch receives, so the package is still waiting to be fetched when the
    // proposal is checked. The start therefore stays at the 10th, where the fetched one ended.
    EnviaDaFilial();
    RecebeNoNorte();
    EXPECT_EQ(EnviadoAte(HojeDoTeste), (TData{2024, 3, 10})) << "the last package is still on the server";
    Entra("MATRIZ");
    robo.Ok(SucessoNaMatriz);
    // Asks up to the 12th, short of the end of the package. The mark has to stay at the 10th, or
    // the remaining days would not be asked for again.
    MatrizReceberFilial({"MATRIZ", {2024, 3, 10}, {2024, 3, 12}}, {"NORTE"});
    EXPECT_EQ(RecebidoAte(HojeDoTeste, "NORTE"), (TData{2024, 3, 10}));
    EXPECT_TRUE(robo.Terminou());
}

/// The head office fetches only the third package, and asks for the day that its window proposes.
TEST_F(Troca, TheFirstPackageThatComesInHasAllDaysSinceTheBranchOpened) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','NORTE')");
    for (const int dia : {4, 5, 6}) {
        FixaRelogio({2024, 3, dia}, {12, 0, 0});
        Desce({"Cliente"});
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        // The start stays at the 4th on all three days because no package has been fetched. The
        // periods are 4 to 4, 4 to 5 and 4 to 6, so the last one makes up for the two before it.
        EXPECT_EQ(EnviadoAte(DataServidor()), (TData{2024, 3, 4}));
        FilialEnviarMatriz({"NORTE", EnviadoAte(DataServidor()), DataServidor()});
    }
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 7}, {9, 0, 0});
    robo.Ok(SucessoNaMatriz);
    // Asks for the 7th alone, a day that the package does not even contain, and still has to get
    // the 4th, 5th and 6th.
    MatrizReceberFilial({"MATRIZ", {2024, 3, 7}, {2024, 3, 7}}, {"NORTE"});
    EXPECT_THAT(Linhas("select dataemissao from caixa"),
                UnorderedElementsAre("04/03/2024", "05/03/2024", "06/03/2024"));
    // The mark is the last day of the package, not the day that was asked for.
    EXPECT_EQ(RecebidoAte({2024, 3, 7}, "NORTE"), (TData{2024, 3, 6}));
}

/// Nobody exchanged while it worked for days: in a copy of the head office's folder, where somebody had worked for the
/// branch long before, in one that an older program made a branch, or where that program exchanged until the 4th.
TEST_F(Troca, TheFirstPackageOfABranchBeginsWithItsFirstDay) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL'),('LESTE')");
    for (const char* filial : {"SUL", "LESTE"}) {
        Entra(filial);
        Sql({"insert into caixa (empresa,dataemissao) values (?,'2023-05-02')", QString(filial)});
    }
    // The loop above ends in LESTE, so this entry goes into its log. Dated the evening of the 4th,
    // it is the trace of the exchange made by the older program.
    GravaLog("Filial Receber", "x");
    Sql({"update ? set data='2024-03-04 18:00'", Identificador(NomeTabelaLog())});
    Entra("SUL");
    // A title of the head office in SUL's tables makes its folder look like a copy. The opening is
    // noted on the morning of the 4th, before any cash is entered.
    Sql("insert into recpag (empresa,tipo,datahoraatualizado) values ('MATRIZ','2','2023-05-02')");
    FixaRelogio({2024, 3, 4}, {8, 0, 0});
    AnotaAbertura("SUL");
    for (const char* filial : {"NORTE", "SUL", "LESTE"}) {
        Entra(filial);
        for (const int dia : {4, 5, 6}) {
            FixaRelogio({2024, 3, dia}, {17, 0, 0});
            Sql({"insert into caixa (empresa,dataemissao) values (?,curdate())", QString(filial)});
        }
        // The clock stands at the 6th, but each of the three has to propose the 4th, its first day
        // of work or, for LESTE, the day of its last exchange.
        robo.Janela<TAntena>([](TAntena& form) {
            Clica(form, "1 - Enviar Movimento para Matriz");
            EXPECT_EQ(ControleDe<TEditData>(form, "Início")->Texto(), "04/03/2024");
            Digita(form, "\n\n");
        });
        TAntena::MostraAntena(TModoAntena::Filial);
        RecebeNaMatriz({filial});
        // The cash of the 4th, 5th and 6th. In SUL and LESTE the row of 2023 lies before the
        // period and stays behind.
        EXPECT_EQ(Valor({"select count(*) from caixa where empresa=?", QString(filial)}), "3") << filial;
    }
}

/// The third branch was opened in a copy of a folder that had exchanged with the first one until the evening before.
TEST_F(Troca, ABranchOpenedInACopyGoesByItsOwnExchange) {
    // Kept while the head office is entered, because the copy below reads from its database when
    // the connection is already SUL's.
    const QString matriz = TcDb->Rede.Parametros.Banco;
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    LancaNosDois();
    // A full round: the branch sends, the head office receives and answers, and the branch takes
    // the answer.
    const auto trocam = [this](const QString& filial, int dia) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra(filial);
        EnviaDaFilial();
        RecebeNaMatriz({filial});
        EnviaDaMatriz({"Movimento Financeiro"});
        Entra(filial);
        robo.Ok(SucessoNaFilial);
        FilialReceberMatriz(Marco(filial));
    };
    trocam("NORTE", 4);
    trocam("NORTE", 5);
    Entra("SUL");
    // SUL takes over renome with the marks of NORTE's exchanges, up to the 5th. They must not pass
    // for its own.
    for (const TSql& tabela : {TSql("renome"), TSql("recpag")})
        Sql({"insert into ? select * from ?", tabela, TSql{"?.?", Identificador(matriz), tabela}});
    FixaRelogio({2024, 3, 6}, {8, 0, 0});
    AnotaAbertura("SUL");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
        "(9,'SUL','2','9',curdate(),now())");
    // An earlier start is accepted too. A later one would leave out title 9, entered on the 6th.
    EXPECT_LE(EnviadoAte({2024, 3, 8}), (TData{2024, 3, 6}));
    trocam("SUL", 8);
    // After a round of its own, SUL goes by the 8th.
    EXPECT_EQ(EnviadoAte({2024, 3, 12}), (TData{2024, 3, 8}));
}

/// The head office never sends anything, and fetches no package for days. One of them did not reach the server.
TEST_F(Troca, WhoeverGetsNoAnswerSendsAgainWhatMayNotHaveBeenFetched) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    for (int dia = 4; dia <= 8; ++dia) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        Entra("NORTE");
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        if (dia == 6) {
            // With another password the server refuses the login, so the package of the 6th is not
            // delivered. The right account is restored after sending.
            Configuracoes.FtpTroca.Senha = "outra";
            robo.Ok("recusou o login").Ok("Não foi possível enviar");
        }
        // An empty date means that nothing was exchanged before, and today takes its place, as on
        // the 4th.
        const TData hoje = DataServidor(), ultima = EnviadoAte(hoje);
        FilialEnviarMatriz({"NORTE", ultima.Vazia() ? hoje : ultima, hoje});
        Configuracoes.FtpTroca = ftp.Conta();
        // The head office receives on the 4th and the 8th only, so the package of the 8th has to
        // carry the days between as well.
        if (dia > 4 && dia < 8) continue;
        Entra("MATRIZ");
        const TData recebido = RecebidoAte(hoje);
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", recebido.Vazia() ? hoje : recebido, hoje}, {"NORTE"});
    }
    EXPECT_EQ(Valor("select count(distinct dataemissao) from caixa"), "5");
    Entra("NORTE");
    // The branch cannot know that its packages were fetched, since the head office sent no answer.
    // It goes back to its first day however long the pause.
    EXPECT_EQ(EnviadoAte({2024, 12, 1}), (TData{2024, 3, 4})) << "after a long pause";
}

/// The clerk chose the period of the first package, which was still on the server when the next one took its place.
/// Later one followed a pause of two months.
TEST_F(Troca, AllDaysOfAPackageThatWasNotFetchedAreSentAgain) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    Entra("NORTE");
    Sql("insert into caixa (empresa,dataemissao) values ('NORTE','2024-01-15'),('NORTE','2024-05-06')");
    const auto envia = [](TData inicio, TData dia) {
        FixaRelogio(dia, {17, 0, 0});
        FilialEnviarMatriz({"NORTE", inicio, dia});
    };
    envia({2024, 1, 1}, {2024, 3, 4});
    // The first package, from 1 January to 4 March, was not fetched and is replaced by this one,
    // which therefore has to begin on 1 January again.
    envia(EnviadoAte({2024, 3, 5}), {2024, 3, 5});
    Entra("MATRIZ");
    robo.Ok(SucessoNaMatriz);
    MatrizReceberFilial({"MATRIZ", {2024, 3, 5}, {2024, 3, 5}}, {"NORTE"});
    // The head office asked for 5 March alone, yet the cash of 15 January is there. That of 6 May
    // lies after the package's end.
    EXPECT_THAT(Linhas("select dataemissao from caixa"), ElementsAre("15/01/2024"));

    Entra("NORTE");
    envia({2024, 3, 5}, {2024, 5, 6});
    // The package from 5 March to 6 May is still waiting, so the proposal is its first day and not
    // its last.
    EXPECT_EQ(EnviadoAte({2024, 5, 7}), (TData{2024, 3, 5}));
}

/// NORTE fetches each package and answers. SUL sent one, and has fetched none yet.
TEST_F(Troca, ABranchThatDoesNotAnswerGetsWhatWasSentToItMeanwhile) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    LancaNosDois();
    // Each package is sent from NORTE's installation, and the company in the scope tells whose it
    // is.
    const auto trocam = [&](int dia, const QStringList& filiais) {
        FixaRelogio({2024, 3, dia}, {17, 0, 0});
        for (const QString& filial : filiais) {
            Entra("NORTE");
            FilialEnviarMatriz({filial, {2024, 3, dia}, {2024, 3, dia}});
        }
        Entra("MATRIZ");
        RecebeNaMatriz(filiais);
        Desce({"Movimento Financeiro"});
        Entra("MATRIZ");
    };
    trocam(4, {"NORTE", "SUL"});
    for (const int dia : {5, 6, 7}) trocam(dia, {"NORTE"});
    // The start follows the branch that is furthest behind. NORTE has answered daily, but SUL has
    // taken nothing since the first package, so none of those days may be dropped.
    EXPECT_EQ(EnviadoAte({2024, 3, 8}), (TData{2024, 3, 1})) << "where the first package began";
}

/// What an end proposes to send after a package that nobody fetched.
TEST_F(Troca, ALongerOrOlderPeriodCostsNoDayOfAPackageThatWasNotFetched) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE')");
    LancaNosDois();
    // The end of the period is given apart from the day of sending, so that an old period can be
    // sent later.
    const auto envia = [&](TData inicio, TData fim, TData dia) {
        Entra("NORTE");
        FixaRelogio(dia, {17, 0, 0});
        FilialEnviarMatriz({"NORTE", inicio, fim});
    };
    const auto responde = [&] { Desce({"Movimento Financeiro"}); };
    FixaRelogio({2024, 3, 3}, {9, 0, 0});
    responde();
    envia({2024, 1, 1}, {2024, 3, 4}, {2024, 3, 4});
    EXPECT_EQ(EnviadoAte({2024, 3, 5}), (TData{2024, 1, 1})) << "the first one, whose period the clerk chose";

    RecebeNaMatriz({"NORTE"});
    responde();
    // Once fetched and answered, the package no longer holds the start back, which moves from 1
    // January to its last day.
    EXPECT_EQ(EnviadoAte({2024, 3, 5}), (TData{2024, 3, 4}));
    envia({2024, 3, 4}, {2024, 3, 8}, {2024, 3, 8});
    envia({2024, 1, 1}, {2024, 1, 31}, {2024, 3, 9});
    RecebeNaMatriz({"NORTE"});
    responde();
    // The package of 4 to 8 March was replaced on the server before anybody fetched it. The answer
    // to the one for January must not count as a receipt for those days.
    EXPECT_EQ(EnviadoAte({2024, 3, 10}), (TData{2024, 3, 4})) << "January took the place of this week's";
}

/// The head office fetches the packages on the morning after, and asks for the days since SUL's last one. Any notice
/// that isn't announced fails the test.
TEST_F(Troca, ABranchsPackageIsReportedOnlyWhenDaysLack) {
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    const auto envia = [&](const QString& filial, TData inicio, TData dia) {
        FixaRelogio(dia, {17, 0, 0});
        Entra(filial);
        Sql({"insert into recpag (empresa,tipo,datadocumento) values (?,'2',curdate())", filial});
        FilialEnviarMatriz({filial, inicio, dia});
    };
    const auto recebe = [&](const QStringList& filiais, TData dia) {
        FixaRelogio(dia, {9, 0, 0});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        // Asked without a branch, so SUL's package of the 4th keeps the start back while NORTE
        // goes on.
        const TData desde = RecebidoAte(dia);
        MatrizReceberFilial({"MATRIZ", desde.Vazia() ? dia : desde, dia}, filiais);
        EXPECT_TRUE(robo.Terminou());
    };
    envia("SUL", {2024, 3, 4}, {2024, 3, 4});
    envia("NORTE", {2024, 3, 4}, {2024, 3, 4});
    recebe({"NORTE", "SUL"}, {2024, 3, 5});
    // Each package begins on the day the last one ended, 4 to 5 and then 5 to 6. No day lacks, and
    // no notice is announced.
    for (const int dia : {5, 6}) {
        envia("NORTE", {2024, 3, dia - 1}, {2024, 3, dia});
        recebe({"NORTE"}, {2024, 3, dia + 1});
    }
    // NORTE's last package ended on the 6th, so the 7th is missing.
    envia("NORTE", {2024, 3, 8}, {2024, 3, 8});
    robo.Ok("foi enviado com Início=08/03/2024");
    recebe({"NORTE"}, {2024, 3, 9});
    // This one joins on to the package of the 8th, but the 7th has still not come, and the notice
    // appears again.
    envia("NORTE", {2024, 3, 8}, {2024, 3, 9});
    robo.Ok("foi enviado com Início=08/03/2024 Fim=09/03/2024");
    recebe({"NORTE"}, {2024, 3, 11});
}

/// A shop at the beach is closed from autumn to spring, while SUL exchanges. When it opens again, its packages are
/// fetched the next morning. The head office was paid one of its titles in June.
TEST_F(Troca, ABranchThatWasClosedForLongMissesNothing) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
        "(1,'NORTE','2','N','2024-03-01','2024-03-01'),(2,'SUL','2','S','2024-03-01','2034-03-01'),(3,'NORTE','2','C','"
        "2024-03-01','2034-03-01')");
    // Does what a clerk does who accepts the proposal: today if there is none, and no later than
    // today.
    const auto propoe = [](TData ultima) { return ultima.Vazia() ? DataServidor() : std::min(ultima, DataServidor()); };
    // The branches send in the evening and the rest happens the next morning. Both lists go by the
    // same index, so respostas needs one entry for each branch. It ends in the head office, where
    // the payment below is written.
    const auto trocam = [&](const QStringList& filiais, TData dia, const QStringList& respostas) {
        FixaRelogio(dia, {17, 0, 0});
        for (const QString& filial : filiais) {
            Entra(filial);
            Sql({"insert into caixa (empresa,dataemissao) values (?,curdate())", filial});
            FilialEnviarMatriz({filial, propoe(EnviadoAte(dia)), dia});
        }
        FixaRelogio(dia + 1, {9, 0, 0});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", propoe(RecebidoAte(dia + 1)), dia + 1}, filiais);
        MatrizEnviarFilial({"MATRIZ", propoe(EnviadoAte(dia + 1)), dia + 1}, {"Movimento Financeiro"});
        for (qsizetype i = 0; i < filiais.size(); ++i) {
            Entra(filiais[i]);
            robo.Ok(respostas[i]);
            FilialReceberMatriz({filiais[i], dia + 1, dia + 1});
        }
        Entra("MATRIZ");
    };
    const QString sucesso = SucessoNaFilial;
    trocam({"NORTE", "SUL"}, {2024, 3, 4}, {sucesso, sucesso});
    Sql("update recpag set tipo='4',datapagamento='2024-06-10',valorreal=10,datahoraatualizado='2024-06-10' where "
        "documento='N'");
    // SUL's rounds move the head office's own dates on to November, while NORTE has received
    // nothing since 5 March.
    for (const TData dia : {TData{2024, 11, 29}, TData{2024, 11, 30}}) trocam({"SUL"}, dia, {sucesso});
    for (const int dia : {2, 3}) {
        // NORTE last received on the morning of 5 March, which is where the message begins. It
        // comes on both days, since the second package does not fill the hole either.
        trocam({"NORTE", "SUL"}, {2024, 12, dia}, {"Faltam os que a Matriz alterou entre 05/03/2024 e", sucesso});
    }
    EXPECT_THAT(Linhas("select dataemissao from caixa where empresa='NORTE'"),
                ElementsAre("04/03/2024", "02/12/2024", "03/12/2024"));
    EXPECT_EQ(RecebidoAte({2024, 12, 4}, "NORTE"), (TData{2024, 12, 3}));

    // Sending once more from the day named in the message brings the payment of June.
    MatrizEnviarFilial({"MATRIZ", {2024, 3, 5}, {2024, 12, 4}}, {"Movimento Financeiro"});
    RecebeNoNorte();
    EXPECT_EQ(Valor("select datapagamento from recpag where documento='N'"), "10/06/2024");
}

/// The branch's computer was three weeks ahead when it sent a package, and was set right in the evening.
TEST_F(Troca, AClockThatWasAheadLeavesNoDayOut) {
    robo.Tolera("Só entrou o movimento dos dias");
    Sql("insert into empresa (descricao) values ('NORTE')");
    const auto trocam = [&](TData dia) {
        FixaRelogio(dia, {17, 0, 0});
        CriaTabelaLog();
        Entra("NORTE");
        CriaTabelaLog();
        Sql("insert into recpag (empresa,tipo,documento,datadocumento,datahoraatualizado) values "
            "('NORTE','2','A',curdate(),now())");
        FilialEnviarMatriz({"NORTE", {2024, 3, 1}, dia});
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial({"MATRIZ", {2024, 3, 1}, dia}, {"NORTE"});
        Desce({"Movimento Financeiro"});
    };
    // The start that the branch proposes for sending, then the head office's for receiving from
    // everybody and from NORTE alone.
    const auto propostos = [&] {
        Entra("NORTE");
        const TData enviado = EnviadoAte(DataServidor());
        Entra("MATRIZ");
        return std::vector{enviado, RecebidoAte(DataServidor()), RecebidoAte(DataServidor(), "NORTE")};
    };
    trocam({2024, 4, 4});
    FixaRelogio({2024, 3, 18}, {17, 0, 0});
    // The marks of 4 April now lie in the future and cannot serve as a start. All three proposals
    // go back one month from today, 18 March to 18 February.
    EXPECT_THAT(propostos(), testing::Each(TData{2024, 2, 18}));
    Entra("NORTE");
    // A title of the head office entered at the branch, which is what the message announced below
    // is about.
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado) values "
        "(9,'MATRIZ','2','TROCADO',curdate(),now())");
    robo.Ok("lançou títulos para outras empresas");
    trocam({2024, 3, 18});
    FixaRelogio({2024, 4, 10}, {17, 0, 0});
    // The calendar has now passed 4 April, but the mark of that day must not come back into force.
    // The exchange of 18 March is the one that counts, or the days after it would be left out.
    EXPECT_THAT(propostos(), testing::Each(TData{2024, 3, 18}));
}

}  // namespace
}  // namespace torvic
