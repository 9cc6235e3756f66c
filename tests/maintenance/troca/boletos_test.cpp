#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;

/// Or the client would get a second slip for the same debt, or lose the discount that he was given.
TEST_F(Troca, ACorrectionAtOneEndAndASlipIssuedAtTheOtherBothStay) {
    const auto lanca = [](int titulo) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,valorprevisto) values "
             "(?,'NORTE','2',?,'2024-03-02',100)",
             titulo, titulo});
    };
    const auto numera = [](int titulo, TData dia, int numero, const char* lote) {
        Sql({"update recpag set numerodocumento=?,loteconta=?,? where id_titulo=?", numero, QString(lote),
             MomentoDoBoleto(), titulo});
        const TFatoDeTitulo boleto{.Titulo = titulo, .Conta = 1, .Numero = QString::number(numero), .Data = dia};
        TTransacaoDeTitulos transacao;
        AnotaFatos(transacao, {&boleto, 1});
        transacao.Confirma();
    };
    const auto emite = [&](int titulo, TData dia, const char* lote) {
        // Only the computer on which the exchange runs has it in its settings.
        const QScopedValueRollback<QString> emOutraEstacao(Configuracoes.MatrizFtp, QString());
        numera(titulo, dia, 100 + titulo, lote);
    };
    const auto corrige = [](const TSql& quais, const TSql& edicao) {
        Sql({"update recpag set valorprevisto=90,?,? where id_titulo in (?)", edicao, MomentoDaAlteracao, quais});
    };
    const auto trocam = [&](const QStringList& esperados) {
        const TSql titulos = "select numerodocumento,loteconta,valorprevisto from recpag order by id_titulo";
        for (int vez = 0; vez < 2; ++vez) {
            Sobe();
            EXPECT_EQ(Linhas(titulos), esperados);
            Desce({"Movimento Financeiro"});
            EXPECT_EQ(Linhas(titulos), esperados);
        }
    };
    Entra("NORTE");
    for (const int titulo : {1, 2}) lanca(titulo);
    Entra("MATRIZ");
    for (const int titulo : {3, 4, 5, 6, 7}) lanca(titulo);
    FixaRelogio(HojeDoTeste - 1, {18, 0, 0});
    emite(3, HojeDoTeste - 1, "");
    emite(4, HojeDoTeste - 1, "");
    trocam({"||100", "||100", "103||100", "104||100", "||100", "||100", "||100"});
    // After that day's exchange.
    Entra("NORTE");
    emite(6, HojeDoTeste - 1, "");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    corrige("1,3", "historico='x'");
    emite(7, HojeDoTeste, "");
    FixaRelogio(HojeDoTeste, {12, 0, 0});
    Entra("MATRIZ");
    emite(1, HojeDoTeste, "7");
    emite(2, HojeDoTeste, "7");
    Sql({"update recpag set loteconta='7',? where id_titulo=3", MomentoDoBoleto()});
    corrige("6,7", "historico='x'");
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    Entra("NORTE");
    corrige("2,5", "historico='x'");
    // As the guide says to do when a slip no longer holds.
    corrige("4", "numerodocumento=''");
    robo.OkComTodos(
        {"O título [1] de [] teve", "O título [2] de [] teve", "O título [6] de [] teve", "O título [7] de [] teve"});
    trocam({"101|7|90", "102|7|90", "103|7|90", "||90", "||90", "106||90", "107||90"});
    Entra("MATRIZ");
    corrige("7", "numerodocumento=''");
    trocam({"101|7|90", "102|7|90", "103|7|90", "||90", "||90", "106||90", "||90"});
    // Some firms exchange less than once a month.
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set valorprevisto=80,? where id_titulo=5", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste + 40, {9, 0, 0});
    Entra("NORTE");
    emite(5, HojeDoTeste + 40, "");
    robo.Ok("O título [5] de [] teve");
    trocam({"101|7|90", "102|7|90", "103|7|90", "||90", "105||80", "106||90", "||90"});
    // Each end issues one slip anew, and the other corrects the title before it hears of that.
    const auto emiteOutro = [&](int titulo, TData dia, int numero) {
        corrige({"?", titulo}, "numerodocumento=''");
        numera(titulo, dia, numero, "");
    };
    FixaRelogio(HojeDoTeste + 41, {9, 0, 0});
    Entra("NORTE");
    emiteOutro(1, HojeDoTeste + 41, 201);
    Entra("MATRIZ");
    emiteOutro(2, HojeDoTeste + 41, 202);
    FixaRelogio(HojeDoTeste + 41, {10, 0, 0});
    corrige("1", "historico='y'");
    Entra("NORTE");
    corrige("2", "historico='y'");
    trocam({"201||90", "202||90", "103|7|90", "||90", "105||80", "106||90", "||90"});
    // Each end issues one for the same title, or deletes one while the other corrects its title.
    FixaRelogio(HojeDoTeste + 42, {9, 0, 0});
    Entra("MATRIZ");
    emiteOutro(4, HojeDoTeste + 42, 304);
    corrige("1", "numerodocumento=''");
    Entra("NORTE");
    emiteOutro(4, HojeDoTeste + 42, 404);
    corrige("6", "numerodocumento=''");
    FixaRelogio(HojeDoTeste + 42, {10, 0, 0});
    corrige("1", "historico='z'");
    Entra("MATRIZ");
    corrige("6", "historico='z'");
    robo.Ok("O título [4] de [] teve um boleto emitido em cada instalação. Ficou o 404: peça ao banco a baixa do 304.");
    trocam({"||90", "202||90", "103|7|90", "404||90", "105||80", "||90", "||90"});
    // It was deleted by mistake.
    corrige("1", "numerodocumento='201'");
    trocam({"201||90", "202||90", "103|7|90", "404||90", "105||80", "||90", "||90"});
    // An older branch does not count them.
    FixaRelogio(HojeDoTeste + 43, {9, 0, 0});
    Entra("MATRIZ");
    emiteOutro(4, HojeDoTeste + 43, 504);
    FixaRelogio(HojeDoTeste + 43, {10, 0, 0});
    Entra("NORTE");
    corrige("3,4", "historico='z'");
    corrige("3", "numerodocumento='',loteconta=''");
    emiteOutro(1, HojeDoTeste + 43, 501);
    FixaRelogio(HojeDoTeste + 43, {11, 0, 0});
    Entra("MATRIZ");
    corrige("1", "historico='z'");
    Entra("NORTE");
    EnviaDaFilial();
    TiraAsIdentidades("Norte.zip");
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Linhas("select numerodocumento from recpag where id_titulo in (1,3,4) order by id_titulo"),
              QStringList({"501", "", "504"}));
}

/// The branch moved the title to another bank and issued its slip there, and then the head office corrected the title:
/// it is of the former bank again, which does not know the slip.
TEST_F(Troca, ASlipIsNamedWhoseTitleIsOfAnotherAccountByNow) {
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,clienteconta) values "
        "(1,'NORTE','2','A','2024-03-02','ITAU')");
    Sobe();
    Entra("NORTE");
    Sql({"update recpag set clienteconta='SICOOB',?", MomentoDaAlteracao});
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Entra("NORTE");
    EnviaDaFilial();
    robo.Ok("a conta corrigido aqui, e o boleto 101 já tinha saído sem isso");
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(Linhas("select clienteconta,numerodocumento from recpag"), QStringList("ITAU|101"));
}

/// Each end typed the number of a cheque, or that of a supplier's slip, or a note, while the other one put its title
/// off or was paid.
TEST_F(Troca, NobodyIsAskedToWriteOffAChequeOrANoteAsASlip) {
    const auto trocam = [&] {
        Sobe();
        Desce({"Movimento Financeiro"});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,formapagamento,numerodocumento) values "
        "(1,'NORTE','2','A','2024-03-02','CHEQUE',''),(2,'NORTE','1','B','2024-03-02','BOLETO',''),"
        "(3,'NORTE','2','C','2024-03-02','CHEQUE','83'),(4,'NORTE','2','D','2024-03-02','BOLETO',''),"
        "(5,'NORTE','2','E','2024-03-02','BOLETO','')");
    trocam();
    const auto edita = [](const TSql& edicao, const TSql& quais) {
        Sql({"update recpag set ?,? where id_titulo in (?)", edicao, MomentoDaAlteracao, quais});
    };
    edita("numerodocumento=concat('85',id_titulo)", "1,2,3");
    edita("numerodocumento='ligar dia 10'", "4,5");
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("MATRIZ");
    edita("datavencimento='2024-04-02'", "1,2,4");
    edita("numerodocumento='84'", "3");
    edita("tipo='4',datapagamento='2024-03-15',valorreal=1", "5");
    trocam();
    EXPECT_THAT(Linhas("select numerodocumento,datavencimento from recpag order by id_titulo"),
                ElementsAre("851|02/04/2024", "852|02/04/2024", "853|", "ligar dia 10|02/04/2024", "ligar dia 10|"));
}

/// The client is to pay by card now, but the bank has the slip.
TEST_F(Troca, OfTwoSlipsTheRemittedOneIsNamedWhateverTheTitleIsToBePaidBy) {
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    Desce({"Movimento Financeiro"});
    Sobe();
    Sql({"update recpag set numerodocumento='201',formapagamento='CARTÃO',?", MomentoDoBoleto()});
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) values (1,'E',1,'201'),(1,'G',1,'201')");
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    Sql({"update recpag set numerodocumento='301',?", MomentoDoBoleto()});
    // The packages cross.
    EnviaDaFilial();
    const char aviso[] = "Ficou o 301: peça ao banco a baixa do 201.";
    robo.Ok(aviso);
    RecebeNoNorte();
    robo.Ok(aviso);
    RecebeNaMatriz({"NORTE"});
}

/// The head office sent its slip on the evening before, and the branch had not fetched it when it issued its own.
TEST_F(Troca, OfTwoSlipsTheOneThatGivesWayIsNamedAlsoAfterItsPackage) {
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,numerodocumento) values "
        "(1,'NORTE','2','A','2024-03-02',''),(2,'NORTE','2','B','2024-03-02','200')");
    const auto emite = [](const char* numero) {
        Sql({"update recpag set numerodocumento=?,? where id_titulo=1", QString(numero), MomentoDoBoleto()});
    };
    Desce({"Movimento Financeiro"});
    Sobe();
    // They had exchanged on that same day, and then on the day before.
    for (const auto& [dia, daMatriz, daFilial] : {std::tuple(0, "201", "301"), {2, "202", "302"}}) {
        FixaRelogio(HojeDoTeste + dia, {18, 0, 0});
        Entra("MATRIZ");
        emite(daMatriz);
        EnviaDaMatriz({"Movimento Financeiro"});
        FixaRelogio(HojeDoTeste + dia + 1, {9, 0, 0});
        Entra("NORTE");
        emite(daFilial);
        EnviaDaFilial();
        robo.Ok(QString("O título [A] de [] teve um boleto emitido em cada instalação. Ficou o %1: peça ao banco a "
                        "baixa do %2.")
                    .arg(daFilial, daMatriz));
        RecebeNaMatriz({"NORTE"});
        Desce({"Movimento Financeiro"});
    }
    EXPECT_THAT(Linhas("select distinct numero from fatotitulo where id_titulo=1 and numero>'' order by 1"),
                ElementsAre("201", "202", "301", "302"));
}

/// The client has that one, and whoever deletes the other was told so by telephone. Without its number he would get a
/// third.
TEST_F(Troca, WhoDeletesASlipLeavesTheOneThatTheOtherEndIssuedMeanwhile) {
    const auto numera = [this](const char* onde, int titulo, const char* numero) {
        Entra(onde);
        Sql({"update recpag set numerodocumento=?,? where id_titulo=?", QString(numero), MomentoDoBoleto(), titulo});
    };
    const auto trocam = [&](const QStringList& esperados) {
        Sobe();
        Desce({"Movimento Financeiro"});
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_EQ(Linhas("select numerodocumento from recpag order by id_titulo"), esperados) << onde;
        }
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,datadocumento,numerodocumento) values "
        "(1,'NORTE','2','2024-03-02',''),(2,'NORTE','2','2024-03-02','')");
    trocam({"", ""});
    // Nobody fetches these packages.
    numera("MATRIZ", 1, "201");
    EnviaDaMatriz({"Movimento Financeiro"});
    numera("NORTE", 2, "202");
    EnviaDaFilial();
    FixaRelogio(HojeDoTeste + 1, {9, 0, 0});
    numera("NORTE", 1, "101");
    numera("MATRIZ", 2, "102");
    numera("MATRIZ", 1, "");
    numera("NORTE", 2, "");
    trocam({"101", "102"});
    numera("MATRIZ", 1, "");
    numera("NORTE", 2, "");
    trocam({"", ""});
}

/// Its client owes nothing any more, and the bank would charge him, or protest him.
TEST_F(Troca, ASlipIsNamedWhoseTitleTheOtherEndClosedMeanwhile) {
    const auto trocam = [&] {
        Sobe();
        Desce({"Movimento Financeiro"});
    };
    const auto emite = [](const char* titulos) {
        Sql({"update recpag set numerodocumento=100+id_titulo,? where find_in_set(id_titulo,?)", MomentoDoBoleto(),
             QString(titulos)});
    };
    const auto pagaEExclui = [](int pago, int excluido) {
        Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=90,? where id_titulo=?",
             MomentoDaAlteracao, pago});
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {excluido});
        transacao.Confirma();
    };
    FixaRelogio(HojeDoTeste - 1, {18, 0, 0});
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) select seq,'NORTE','2',seq,'2024-03-02' "
        "from seq_1_to_10");
    emite("5,6");
    trocam();
    // The branch does not fetch the second package of that day.
    Entra("MATRIZ");
    emite("7,8");
    EnviaDaMatriz({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    Entra("NORTE");
    emite("1,2");
    // What the bank has can be paid, whatever the client chose since.
    Sql("update recpag set formapagamento='CARTÃO' where id_titulo=1");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) values (1,'G',1,'101')");
    pagaEExclui(3, 4);
    pagaEExclui(7, 8);
    // Whoever is paid for a title sees the slip that it has.
    pagaEExclui(5, 6);
    const auto desiste = [](int titulo) {
        Sql({"update recpag set tipo='8',? where id_titulo=?", MomentoDaAlteracao, titulo});
    };
    emite("9");
    FixaRelogio(HojeDoTeste, {9, 30, 0});
    desiste(10);
    Entra("MATRIZ");
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    emite("3,4,10");
    pagaEExclui(1, 2);
    FixaRelogio(HojeDoTeste, {10, 0, 0});
    desiste(9);
    robo.OkComTodos({"[3] de [] foi recebido numa instalação enquanto a outra emitia o boleto 103",
                     "[4] de [] foi excluído numa instalação enquanto a outra emitia o boleto 104",
                     "[7] de [] foi recebido numa instalação enquanto a outra emitia o boleto 107",
                     "[8] de [] foi excluído numa instalação enquanto a outra emitia o boleto 108",
                     "[10] de [] foi dado por perdido numa instalação enquanto a outra emitia o boleto 110",
                     "[1] de [] foi recebido numa instalação enquanto a outra emitia o boleto 101",
                     "[2] de [] foi excluído numa instalação enquanto a outra emitia o boleto 102",
                     "[9] de [] foi dado por perdido numa instalação enquanto a outra emitia o boleto 109"});
    for (int vez = 0; vez < 2; ++vez) trocam();
}

TEST_F(Troca, ATitleThatOneEndRenegotiatedAndTheOtherWasPaidForHasOneSlipAtBoth) {
    robo.Tolera("");
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento) values "
        "(1,1,'NORTE','2','NF1','2024-03-02')");
    EnviaDaFilial();
    RecebeNaMatriz({"NORTE"});
    Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=90,?", MomentoDaAlteracao});
    Entra("NORTE");
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    MoveRegistros({.Origem = "recpag", .Destino = "hstcobra", .Trocas = {{"datapagamento", "'2024-03-15'"}}});
    // The packages cross.
    EnviaDaFilial();
    Entra("MATRIZ");
    EnviaDaMatriz({"Movimento Financeiro"});
    RecebeNaMatriz({"NORTE"});
    const QStringList aqui = Linhas("select documento,tipo,numerodocumento from recpag");
    RecebeNoNorte();
    EXPECT_EQ(Linhas("select documento,tipo,numerodocumento from recpag"), aqui);
}

/// The branch split the title before it heard of the slip, and thought better of it: or the client would get a second
/// one.
TEST_F(Troca, ATitleWhoseSplitIsUndoneHasTheSlipThatWentOutMeanwhile) {
    const auto trocam = [&] {
        Sobe();
        Desce({"Movimento Financeiro"});
    };
    FixaRelogio(HojeDoTeste - 1, {18, 0, 0});
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    trocam();
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    Sql(
        {"update recpag set tipo='4',tipolancamento='DISTRIBUIDO',datapagamento='2024-03-15',valorreal=100,"
         "documentoauxiliar='DT-1{M}',?",
         MomentoDaAlteracao});
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,documentoauxiliar,"
        "datahoraatualizado) values (2,2,'NORTE','2','DISTRIBUIDOR','2024-03-15','DT-1',now())");
    Entra("MATRIZ");
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    robo.Ok("[A] de [] foi distribuído numa instalação enquanto a outra emitia o boleto 101");
    trocam();
    FixaRelogio(HojeDoTeste, {15, 0, 0});
    Sql(
        {"update recpag set tipo='2',tipolancamento='NORMAL',datapagamento=null,valorreal=null,documentoauxiliar='',"
         "situacao=concat('A',now()),? "
         "where id_titulo=1",
         MomentoDaAlteracao});
    TTransacaoDeTitulos transacao;
    ExcluiFamilia(transacao, {2});
    transacao.Confirma();
    trocam();
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_EQ(Linhas("select tipo,numerodocumento from recpag"), QStringList("2|101")) << onde;
    }
}

/// The head office issued the slip, was paid and archived the title. The branch had posted the same payment.
TEST_F(Troca, AnArchivedTitleKeepsItsSlip) {
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (1,'NORTE','2','A','2024-03-02')");
    Desce({"Movimento Financeiro"});
    const auto paga = [](TValor valor) {
        Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=?,?", valor, MomentoDaAlteracao});
    };
    Entra("MATRIZ");
    Sql("update recpag set numerodocumento='101'");
    paga(90);
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "true"});
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    Entra("NORTE");
    paga(90);
    Sobe();
    EXPECT_EQ(Valor("select numerodocumento from hstconta"), "101");
}

/// From June on the branch issues slips, each month that of an instalment which both ends have had since March, and
/// once it deletes a number of that time. The head office sends it the titles once, and after that only its products.
TEST_F(Troca, ASlipTravelsHoweverLongAgoTheOtherEndSentItsTitles) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    Sql("insert into estoque (empresa,codigo) values ('NORTE','1')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado,valorprevisto,"
        "numerodocumento) select seq,'NORTE','2',seq,'2024-03-01','2024-03-01',100,if(seq=7,'99','') from seq_1_to_7");
    const auto hoje = [](TData ultima) {
        return TEscopo{Configuracoes.FilialFtp, ultima.Vazia() ? DataServidor() : std::min(ultima, DataServidor()),
                       DataServidor()};
    };
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    MatrizEnviarFilial({"MATRIZ", {2024, 3, 1}, {2024, 3, 4}}, {"Movimento Financeiro"});
    RecebeNoNorte();
    for (int mes = 4; mes < 10; ++mes) {
        FixaRelogio({2024, mes, 10}, {10, 0, 0});
        Entra("NORTE");
        const QString numero = mes < 6 ? "" : QString::number(100 + mes);
        if (!numero.isEmpty())
            Sql({"update recpag set numerodocumento=?,? where id_titulo=?", numero, MomentoDoBoleto(), mes - 3});
        if (mes == 8) Sql({"update recpag set numerodocumento='',? where id_titulo=7", MomentoDoBoleto()});
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        FixaRelogio({2024, mes, 10}, {18, 0, 0});
        FilialEnviarMatriz(hoje(EnviadoAte(DataServidor())));
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(hoje(RecebidoAte(DataServidor())), {"NORTE"});
        MatrizEnviarFilial(hoje(EnviadoAte(DataServidor(), {"Estoque"})), {"Estoque"});
        RecebeNoNorte();
        Entra("MATRIZ");
        EXPECT_EQ(Valor({"select numerodocumento from recpag where id_titulo=?", mes - 3}), numero);
    }
    EXPECT_EQ(Valor("select numerodocumento from recpag where id_titulo=7"), "");
}

/// Version 1.1.0-12 goes by these: it would drop the number of a slip that it is not told of. And the client may pay
/// the former one of two that a branch issued on one day, by the return that the head office reads.
TEST_F(Troca, APackageNamesTheSlipsOfWhichItsSenderHasHeard) {
    const auto nomeados = [&](const QString& pacote) {
        QStringList linhas;
        ReescreveZip(ftp.Caminho(pacote), [&](TArquivos& arquivos) {
            NaTabela(arquivos, "ftprecpag", [&](TBancoProvisorio& provisorio, const TSql& tabela) {
                linhas = TextosDasLinhas(
                    provisorio.Conexao().Consulta({"select id_titulo,boletos from ? order by id_titulo", tabela}));
            });
        });
        return linhas;
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,datadocumento,numerodocumento) values "
        "(1,'NORTE','2','2024-03-02','102'),(2,'NORTE','2','2024-03-02',null)");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) values (1,'E',1,'101'),(1,'E',1,'102')");
    EnviaDaFilial();
    EXPECT_THAT(nomeados("Norte.zip"), ElementsAre("1|102,101", "2|"));
    for (int vez = 0; vez < 2; ++vez) {
        EsqueceOPacote();
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(Linhas("select id_titulo,fato,numero from fatotitulo where id_titulo>0 order by recno"),
                    ElementsAre("1|T|102", "1|T|101"));
    }
    EnviaDaMatriz({"Movimento Financeiro"});
    EXPECT_THAT(nomeados("Matriz.zip"), ElementsAre("1|101,102", "2|"));
}

/// A branch remitted the slip, and the head office reads the returns. Whoever prints a second copy is asked first if
/// the bank charges otherwise, or not at all.
TEST_F(Troca, BothEndsKnowHowTheBankHasASlip) {
    const auto noBanco = [] {
        return Linhas(
            "select fato,data,valor,f.documento,c.recno from fatotitulo f join conta c on c.recno=id_conta "
            "where fato in ('G','K') order by f.recno");
    };
    for (const auto& [conta, onde] : {std::pair(7, "MATRIZ"), std::pair(3, "NORTE")}) {
        Entra(onde);
        Sql({"insert into conta (recno,clienteconta,empresa) values (?,'BANCO','SUL'),(?,'BANCO',''),(?,'OUTRA','')",
             conta - 1, conta, conta + 1});
    }
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,numerodocumento,clienteconta) values "
        "(1,'NORTE','2','A','2024-03-02','101','BANCO')");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero,data,valor,documento) values "
        "(1,'G',3,'101','2024-04-03',99.9,'237 11444777000161 x')");
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) RecebeNaMatriz({"NORTE"});
    const QString remetido = "G|03/04/2024|99,9|237 11444777000161 x|";
    EXPECT_THAT(noBanco(), ElementsAre(remetido + "7"));
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero,data) values (1,'K',7,'101','2024-05-10')");
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(noBanco(), ElementsAre(remetido + "3", "K|10/05/2024|||3"));

    // Older versions did not tell of remittances, and the bank wrote the slip off since, after its due date or before.
    // Then it was remitted again.
    const QString baixado = "K|10/05/2024|||7", deNovo = "G|10/07/2024|99,9|237 11444777000161 x|7";
    for (const char* vencimento : {"2024-04-03", "2024-06-10"}) {
        Sql("delete from fatotitulo where fato='K'");
        Sql({"update fatotitulo set data=? where fato='G'", QString(vencimento)});
        Entra("MATRIZ");
        Sql("delete from fatotitulo where fato='G'");
        Entra("NORTE");
        for (int vez = 0; vez < 2; ++vez) {
            Sobe();
            EXPECT_EQ(noBanco().last(), baixado) << vencimento;
            Entra("NORTE");
        }
    }
    Sql("update fatotitulo set data='2024-07-10' where fato='G'");
    Sobe();
    EXPECT_EQ(noBanco().last(), deNovo);
}

/// The head office sends its titles once a month, and the branch its own each evening. It issues a slip on the morning
/// on which it fetches them.
TEST_F(Troca, ASlipTravelsAlsoWhenTheTitleCameInBeforeItWent) {
    Sql("insert into empresa (descricao) values ('NORTE')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datahoraatualizado,valorprevisto) values "
        "(1,'NORTE','2','A','2024-03-01','2024-03-01',100)");
    const auto desde = [](TData ultima) {
        return TEscopo{Configuracoes.FilialFtp, ultima.Vazia() ? DataServidor() : ultima, DataServidor()};
    };
    const auto enviaDaMatriz = [&] {
        Entra("MATRIZ");
        MatrizEnviarFilial(desde(EnviadoAte(DataServidor())), {"Movimento Financeiro"});
    };
    const auto enviaDaFilial = [&] {
        Entra("NORTE");
        Sql("insert into caixa (empresa,dataemissao) values ('NORTE',curdate())");
        FilialEnviarMatriz(desde(EnviadoAte(DataServidor())));
        Entra("MATRIZ");
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(desde(RecebidoAte(DataServidor())), {"NORTE"});
    };
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    enviaDaMatriz();
    RecebeNoNorte();
    for (const TData dia : {TData{2024, 3, 4}, TData{2024, 4, 10}}) {
        FixaRelogio(dia, {18, 0, 0});
        enviaDaFilial();
    }
    FixaRelogio({2024, 4, 11}, {8, 0, 0});
    enviaDaMatriz();
    FixaRelogio({2024, 4, 11}, {10, 0, 0});
    Entra("NORTE");
    Sql({"update recpag set numerodocumento='105',?", MomentoDoBoleto()});
    RecebeNoNorte();
    FixaRelogio({2024, 4, 11}, {18, 0, 0});
    enviaDaFilial();
    EXPECT_EQ(Valor("select numerodocumento from recpag"), "105");
}

/// The branch's clock is an hour ahead, as in another time zone.
TEST_F(Troca, ACorrectionSoonAfterAnExchangeStaysThoughTheOtherEndRemitsASlip) {
    const auto trocam = [&](int hora) {
        FixaRelogio(HojeDoTeste, {hora + 1, 5, 0});
        Entra("NORTE");
        EnviaDaFilial();
        FixaRelogio(HojeDoTeste, {hora, 6, 0});
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        FixaRelogio(HojeDoTeste, {hora + 1, 7, 0});
        RecebeNoNorte();
    };
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    Sql(
        {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,datavencimento,valorprevisto,"
         "datahoraatualizado) values (1,1,'NORTE','2','A','2024-03-02','2024-04-02',100,now())"});
    trocam(10);
    FixaRelogio(HojeDoTeste, {10, 30, 0});
    Entra("MATRIZ");
    Sql({"update recpag set documento='B',?", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste, {11, 40, 0});
    Entra("NORTE");
    Sql({"update recpag set numerodocumento='101',?", MomentoDoBoleto()});
    Sql({"update recpag set loteconta='7',?", MomentoDoBoleto()});
    trocam(17);
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select documento,numerodocumento from recpag"), ElementsAre("B|101"));
    }
}

/// A title went out as two slips, and the head office was paid for it whole.
TEST_F(Troca, TheSlipsOfASplitThatGivesWayAreNamed) {
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto,"
        "datahoraatualizado) values (1,'NORTE','2','A','LUZ','2024-03-02','2024-03-20',100,'2024-03-02 10:00:00')");
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {16, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set tipo='4',datapagamento=curdate(),valorreal=100,?", MomentoDaAlteracao});
    Entra("NORTE");
    Sql(
        {"update recpag set tipo='0',datapagamento=curdate(),valorreal=100,tipolancamento='DISTRIBUIDO',"
         "documentoauxiliar='DT-00000001{M}',?",
         MomentoDaAlteracao});
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto,"
        "documentoauxiliar,numerodocumento,datahoraatualizado) select 10+seq,'NORTE','2',concat('DT-00000001/a',seq),"
        "'LUZ','2024-03-15','2024-03-20',50,'DT-00000001',200+seq,now() from seq_1_to_2");
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    robo.Ok("Na outra estava distribuído");
    Sobe();
    robo.Ok("o boleto 201 dele já tinha sido emitido").Ok("o boleto 202 dele já tinha sido emitido");
    Desce({"Movimento Financeiro"});
    EXPECT_EQ(Linhas("select documento,valorreal from recpag"), QStringList("A|100"));
}

/// The branch cleared its copy of the head office's titles out. Two of them are the branch's now, with their slips,
/// which somebody there deletes or replaces the next morning.
TEST_F(Troca, ATitleThatComesBackFromADeletionKeepsTheCountOfItsSlips) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,valorprevisto,numerodocumento,"
            "datahoraatualizado) values (1,'MATRIZ','2','A','2024-03-02',100,'301',now()),"
            "(2,'MATRIZ','2','B','2024-03-02',100,'302',now())");
        Sql("insert into fatotitulo (id_titulo,fato,numero,id_conta) values (1,'E','301',1),(2,'E','302',1)");
    }
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {1, 2});
        transacao.Confirma();
    }
    Sql("insert into recpag (id_titulo,empresa,documento,datadocumento) values (3,'NORTE','C','2024-03-02')");
    robo.Tolera("excluiu títulos de outras empresas");
    Noite(11);
    FixaRelogio({2024, 3, 12}, {9, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set empresa='NORTE',? where id_titulo<3", MomentoDaAlteracao});
    Noite(12);
    const TSql boletos("select numerodocumento from recpag where id_titulo<3 order by id_titulo");
    ASSERT_THAT(Linhas(boletos), ElementsAre("301", "302"));

    FixaRelogio({2024, 3, 13}, {9, 0, 0});
    Sql({"update recpag set numerodocumento=if(id_titulo=1,'','1005'),? where id_titulo<3", MomentoDoBoleto()});
    Noite(13);
    EXPECT_THAT(Linhas(boletos), ElementsAre("", "1005"));
}

}  // namespace
}  // namespace torvic
