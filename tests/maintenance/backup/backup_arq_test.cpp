/*
 * Drives TBackupArq, the window that makes and restores backups, and FazBackup and RestauraTabelas
 * beneath it, against a running server and a program folder on disk. A typical test prepares rows,
 * makes or forges zip archives, changes the data as later work would, restores, and looks at the
 * tables again. The answers to the windows that will open are queued in `robo` before the click
 * that brings them up. A restore carried out through the window ends the program, so those tests
 * run in a child process and report through stderr, whereas RestauraTabelas returns and is checked
 * in place.
 */
#include "maintenance/backup/backup_arq.h"
#include "maintenance/falha_legivel.h"

#include <QKeyEvent>
#include <QTreeWidget>
#include <QWindow>
#include <thread>

#include "apoio.h"
#include "common/numeracao/codigos.h"
#include "common/numeracao/numeracao.h"
#include "common/sessao/senha_mestra.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "db/schema/catalogo.h"
#include "db/schema/formas.h"
#include "db/schema/renomes.h"
#include "maintenance/arquivamento/plano.h"
#include "maintenance/backup/seletor_pasta.h"
#include "maintenance/integridade/indexacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/trava_arquivo.h"
#include "platform/system/segredo.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/marcas.h"
#include "platform/widgets/progresso/gauge.h"
#include "support/robo.h"
#include "support/servidor.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// The lists show descriptions and not table names; this is the one of `recpag`, whose archive is
// recpag.zip.
constexpr auto Titulos = "Fin - Contas a receber e a pagar";

class Backup : public TTesteComUsuario {
protected:
    // The folder is removed so that no test finds the archives of another. The rows A and B are
    // what many tests look for to know whether `recpag` came back.
    Backup() {
        QDir(CaminhoPrograma("backup")).removeRecursively();
        TcDb->Rede.Executa("insert into recpag (tipo, documento) values ('2', 'A'), ('2', 'B')");
    }

    static TListaMarcavel& Lista(QWidget& form) { return *ControleDe<TListaMarcavel>(form); }
    // The stamp on the server; Configuracoes.UltimoBackup is the one in memory. Tests that join
    // the two and expect an empty text check that neither was set.
    static QString Carimbo() { return Valores("select ultimobackup from configgrla0")[0]; }
    // Clears first, so that ticks left by an earlier step of the test do not count.
    static void SoMarca(QWidget& form, const QStringList& itens) {
        Lista(form).MarcaTodos(false);
        for (const QString& item : itens) Lista(form).Marca(item);
    }

    // Belongs to 15/03/2024, the day on the test's clock. A test that moves the clock has to name
    // its folder itself.
    const QString pastaDoDia = CaminhoPrograma("backup/20240315");
    TRobo robo;
};

// The result follows the catalogue's order and not that of `nomes`; extra2, given twice, comes out
// once, and names that the catalogue does not know, such as `outra`, drop out. With March 2024 as
// the current month the logs go from lg092021, 30 months back, to lg032024, so lg082021 and
// lg042024 are left out.
TEST_F(Backup, TheCatalogueKnowsLogsByCalendarMonthAndSettingsByWorkstation) {
    FixaRelogio({2024, 3, 1});
    const QStringList nomes = {"lg032024", "lg022024",    "lg092021",  "lg082021", "lg042024", "configgrlb1", "marcaa0",
                               "extra2",   "cfgrlbloba0", "configgrl", "outra",    "margem",   "extra2"};
    EXPECT_THAT(TabelasDe(ItensDoCatalogo(nomes)),
                ElementsAre("margem", "extra2", "configgrlb1", "lg092021", "lg022024", "lg032024", "cfgrlbloba0"));
    EXPECT_EQ(ItensDoCatalogo({"lg022024"})[0].Descricao, "Ger - Log de Atividades Mês/Ano 02/2024");
    // The same names on a workstation lose the logs and extra2.
    Variaveis.TipoEstacao = TTipoEstacao::Estacao;
    EXPECT_THAT(TabelasDe(ItensDoCatalogo(nomes)), ElementsAre("margem", "configgrlb1", "cfgrlbloba0"));
}

// Compares the schema's catalogue with that of the backup. The list of exceptions is exact: a new
// network table that is no draft fails here until it is put in the backup's catalogue or added
// below, and so does an exception that has since entered the catalogue.
TEST_F(Backup, EveryLastingTableOfTheFirmIsInTheCatalogue) {
    QStringList fora;
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        if (tabela.Local == TLocalTabela::Rede && !tabela.Rascunho && ItensDoCatalogo({tabela.NomeGravado()}).empty())
            fora << tabela.Nome;
    }
    // Queues, work lists, a published table and the registry of the computers in use.
    EXPECT_THAT(fora,
                UnorderedElementsAre("grsolmovtablet", "grsolrel", "grsolrelimg", "ptemailenviar", "rumbelalerta",
                                     "randomico", "remessapendente", "transfere", "usutmp", "ibptax", "maquinarede"));
}

TEST_F(Backup, AFullBackupAlsoUndoesRowsPutInTablesThatWereEmpty) {
    TBackupArq::BackupGenerico(TModoBackup::Programado);
    EXPECT_EQ(Carimbo(), "15/03/2024 10:20:30");
    EXPECT_EQ(Configuracoes.UltimoBackup, "15/03/2024 10:20:30");

    // The titles are moved to the history, as archiving would do. Unless the backup also has an
    // archive for the empty `hstconta`, the restore would leave A and B in both tables.
    TcDb->Rede.Executa("insert into hstconta (documento) select documento from recpag");
    TcDb->Rede.Executa("delete from recpag");
    GravaSql("insert into eqpt () values ()");  // declared on first use
    // What to restore is read from the folder itself, so a table that the backup skipped would
    // show as rows left over.
    std::vector<TTabelaARestaurar> tudo;
    for (const TItemBackup& item : ItensDoCatalogo(ArquivosZip(pastaDoDia).keys()))
        tudo.push_back({item.Tabela, {pastaDoDia + '/' + item.Tabela + ".zip"}});
    ASSERT_THAT(RestauraTabelas(tudo, [](auto&&...) {}), IsEmpty());
    EXPECT_THAT(Valores("select documento from recpag"), ElementsAre("A", "B"));
    EXPECT_THAT(Valores("select documento from hstconta"), IsEmpty());
    EXPECT_THAT(Valores("select recno from eqpt"), IsEmpty());
    // The archives carry .myi and .myd files, yet `recpag` has to be InnoDB again afterwards,
    // while `configgrla0` stays MyISAM.
    EXPECT_EQ(Motor("recpag") + Motor("configgrla0"), "InnoDBMyISAM");
    // `configgrla0` was itself replaced by its archive, and the stamp must have outlived that.
    EXPECT_EQ(Carimbo(), "15/03/2024 10:20:30");
}

TEST_F(Backup, ByHandItTakesWhatIsTickedToTheFolderChosen) {
    // Dropped so that the check below can tell whether opening the window declared it again.
    TcDb->Rede.Executa("drop table if exists eqpt");
    TBackupArq form(TModoBackup::Manual);
    Ativa(form);
    SalvaPng(form, "backup");
    EXPECT_THAT(Valores("show tables like 'eqpt'"), IsEmpty()) << "declaring tables would hold the window back";
    EXPECT_TRUE(Lista(form).TodosMarcados());
    EXPECT_FALSE(Lista(form).Itens().contains("Hst - Contas a receber e a pagar arquivadas"));
    EXPECT_TRUE(TextoDaJanela(form).contains(QString("Total = %1 (").arg(TabelasDoBackupCompleto().size())));
    // With nothing ticked the window refuses and stays open, which the next steps rely on.
    Clica(form, "Desmarcar Tudo");
    robo.Ok("não existe arquivos selecionados");
    Clica(form, "Siga");

    Lista(form).Marca(Titulos);
    const QTemporaryDir penDrive;
    // This folder does not exist on the drive, as when a disk was taken out. Siga then asks for
    // another destination and writes nothing, until one is chosen through Procurar.
    ControleDe<TSeletorPasta>(form)->Abre(penDrive.filePath("retirado"));
    robo.Ok("Escolher o Local de Destino");
    Clica(form, "Siga");
    robo.Arquivo(penDrive.path());
    Clica(form, "Procurar...");
    robo.Ok("concluído e gravado em:\n" + penDrive.path());
    Clica(form, "Siga");
    // One table was ticked, so one archive is expected and no other file may be left beside it.
    EXPECT_THAT(NomesEm(penDrive.path()), ElementsAre("recpag.zip"));
    EXPECT_FALSE(form.isVisible());
    EXPECT_EQ(Carimbo() + Configuracoes.UltimoBackup, "") << "the day's full backup would be left out";
}

/// It was put in the place of the backup of the day before.
TEST_F(Backup, ByAWindowLeftOpenOvernightItIsTheNewDays) {
    TBackupArq form(TModoBackup::Manual);
    Ativa(form);
    GravaArquivo(pastaDoDia + "/recpag.zip", "do dia 15");
    // The clock moves after the window was opened, so the folder must be worked out when Siga is
    // pressed. Had it been kept from the opening, the archives would go to the folder of the 15th,
    // over the text written above.
    FixaRelogio(HojeDoTeste + 1);
    robo.Ok("gravado em:\n" + CaminhoPrograma("backup/20240316"));
    Clica(form, "Siga");
    EXPECT_EQ(LeArquivo(pastaDoDia + "/recpag.zip"), "do dia 15");
    EXPECT_EQ(Carimbo(), "16/03/2024 10:20:30");
}

TEST_F(Backup, AWorkstationSaysThatTheFirmsDataAreNotInItsBackup) {
    Variaveis.TipoEstacao = TTipoEstacao::Estacao;
    TBackupArq form(TModoBackup::Manual);
    Ativa(form);
    // The notice comes although the backup is made: the tables kept on the workstation are saved,
    // and `recpag`, which is the server's, is not.
    robo.Ok("Os dados da empresa ficam no servidor");
    Clica(form, "Siga");
    EXPECT_FALSE(QFile::exists(pastaDoDia + "/recpag.zip"));

    // A second one replaces it, but not a part of the server's.
    const auto deNovo = [] {
        TBackupArq form(TModoBackup::Manual);
        Ativa(form);
        Clica(form, "Siga");
    };
    robo.Ok("Os dados da empresa ficam no servidor");
    deNovo();
    // The second run asked nothing about the folder, as it held just what a workstation writes. An
    // archive of `recpag` can come from the server alone, and with it there the question must
    // appear.
    GravaArquivo(pastaDoDia + "/recpag.zip", "do servidor");
    robo.Nao("esta pasta tem um backup de outro momento");
    deNovo();
}

TEST_F(Backup, AFewTablesDoNotReplaceThoseOfAnEarlierFullBackupUnasked) {
    TBackupArq form(TModoBackup::Manual);
    Ativa(form);
    SoMarca(form, {Titulos});
    // The new backup would replace recpag.zip and leave cliente.zip as it was, so the folder would
    // mix two moments. That is why the question comes before anything is written, and the answer
    // No leaves both as they were.
    for (const char* zip : {"/recpag.zip", "/cliente.zip"}) GravaArquivo(pastaDoDia + zip, "anterior");
    robo.Nao("backup de outro momento");
    Clica(form, "Siga");
    EXPECT_EQ(LeArquivo(pastaDoDia + "/recpag.zip"), "anterior");

    // Without cliente.zip the ticked table covers all that the folder holds, so nothing would be
    // mixed. The backup goes ahead and the window merely tells which tables are not in it,
    // beginning with the first of the list.
    QFile::remove(pastaDoDia + "/cliente.zip");
    robo.Ok("não é completo. Fora dele: " + Lista(form).Itens()[0]);
    Clica(form, "Siga");
    EXPECT_NE(LeArquivo(pastaDoDia + "/recpag.zip"), "anterior");
}

TEST_F(Backup, AFailureIsToldAndNotStamped) {
    TBackupArq form(TModoBackup::Manual);
    SoMarca(form, {Titulos, "Fin - Bancos"});
    // Without the day's folder there is nowhere to write, and the window must say so rather than
    // stamp the day.
    QDir().rmdir(pastaDoDia);
    robo.Ok("o backup não foi feito");
    Clica(form, "Siga");

    QDir().mkdir(pastaDoDia);
    // The table is dropped after it was ticked, so the failure comes in the middle of the work.
    // The archive of `recpag` stays, but one failed table is enough for neither stamp to be set;
    // with a stamp the day would count as saved.
    TcDb->Rede.Executa("drop table banco");
    robo.Ok("backup do Arquivo (banco)");
    Clica(form, "Siga");
    EXPECT_THAT(NomesEm(pastaDoDia), ElementsAre("recpag.zip"));
    EXPECT_EQ(Carimbo() + Configuracoes.UltimoBackup, "");
}

TEST_F(Backup, AFailureThatNobodyReadsDoesNotKeepTheNextDaysFromBeingMade) {
    // Cuts the interval to one second for the test; the rollback gives the static member its value
    // back for the tests that follow.
    const QScopedValueRollback semNinguem(TBackupArq::SegundosAteOProximo, 1);
    QStringList avisos;
    robo.Outras([&](QWidget& janela) { avisos << TextoDaJanela(janela); });
    const QString pasta = CaminhoPrograma("backup");
    // A link to a place that does not exist makes the folder impossible to open, as when its disk
    // is missing. Removing the link afterwards takes away the obstacle and not a folder, and the
    // second call, on the same day, has to make the backup that the first could not.
    QFile::link(CaminhoPrograma("disco retirado"), pasta);
    TBackupArq::BackupGenerico(TModoBackup::Programado);
    QFile::remove(pasta);
    EXPECT_TRUE(avisos.join('\n').contains("Não foi possível abrir a pasta " + pastaDoDia));
    EXPECT_EQ(Carimbo(), "");
    TBackupArq::BackupGenerico(TModoBackup::Programado);
    EXPECT_EQ(Carimbo(), "15/03/2024 10:20:30");
}

// Presses a key while the backup is at work, from the gauge's own signal, as the test has no other
// moment to act during Executa or the click. The value 0 is passed over because it may be the
// gauge being reset, and a hidden gauge means that no work is on show. The event goes to the
// window's handle and not to a control, so it takes the way of a real key. It is sent at each
// change of value, hence more than once.
void TeclaDuranteOTrabalho(TBackupArq& form, int tecla, const QString& texto = {}) {
    Conecta(ControleDe<TGauge>(form), &TGauge::valueChanged, [&form, tecla, texto](int feito) {
        QKeyEvent aperto(QEvent::KeyPress, tecla, {}, texto);
        if (feito > 0 && ControleDe<TGauge>(form)->isVisible())
            QCoreApplication::sendEvent(form.windowHandle(), &aperto);
    });
}

TEST_F(Backup, OneThatBeginsByItselfIsNotCancelledByWhoeverWasLeavingAWindowOrTheProgram) {
    for (const TModoBackup modo : {TModoBackup::Programado, TModoBackup::NaSaida}) {
        // The first mode stamps the day. Without clearing it the check for the second mode would
        // pass on the stamp of the first.
        GravaSql("update configgrla0 set ultimobackup=null");
        TBackupArq form(modo);
        // By hand the same key cancels the work. Here the stamp at the end shows that the backup
        // ran through in spite of it.
        TeclaDuranteOTrabalho(form, Qt::Key_Escape, "\x1b");
        form.Executa();
        EXPECT_EQ(Carimbo(), "15/03/2024 10:20:30");
    }
}

TEST_F(Backup, WhoeverTypesDuringTheScheduledOneIsToldThatItWasLost) {
    const QScopedValueRollback semNinguem(TBackupArq::SegundosAteOProximo, 1);
    QStringList avisos;
    robo.Outras([&](QWidget& janela) { avisos << TextoDaJanela(janela); });
    TBackupArq form(TModoBackup::Programado);
    // A key that carries text, which somebody may have meant for the window he was working in. The
    // key is lost, so the notice must say so; the backup itself is finished and stamped all the
    // same.
    TeclaDuranteOTrabalho(form, Qt::Key_5, "5");
    form.Executa();
    EXPECT_TRUE(avisos.join('\n').contains("o que você digitou ou clicou durante o backup programado"));
    EXPECT_EQ(Carimbo(), "15/03/2024 10:20:30");
}

TEST_F(Backup, CancelledItLeavesThePreviousOne) {
    TBackupArq form(TModoBackup::Manual);
    Ativa(form);
    // All tables are ticked when the window opens, so the work has many archives to make when
    // Escape arrives. Afterwards the folder may hold neither new archives nor half-written files,
    // and the old one must have its former contents: nothing may be replaced before the whole is
    // ready.
    GravaArquivo(pastaDoDia + "/recpag.zip", "anterior");
    TeclaDuranteOTrabalho(form, Qt::Key_Escape);
    robo.Ok("o backup foi cancelado");
    Clica(form, "Siga");
    EXPECT_THAT(NomesEm(pastaDoDia), ElementsAre("recpag.zip"));
    EXPECT_EQ(LeArquivo(pastaDoDia + "/recpag.zip"), "anterior");
    EXPECT_EQ(Carimbo(), "");
    // The window stays, so that whoever cancelled can start again.
    EXPECT_TRUE(form.isVisible());
}

TEST_F(Backup, TheRestoreListsAFoldersArchivesAsksTwiceAndStaysAfterABadOne) {
    QDir().mkpath(pastaDoDia);
    FazBackup({.Tabelas = {"recpag"}, .Destino = pastaDoDia});
    // BANCO.ZIP must be recognised in capitals, and fotos.zip, which is no table, must not be
    // listed. The 1536 bytes show as 1536 / 1024 = 1,50 Kb further down. Neither file is an
    // archive, and the last step relies on that.
    for (const char* nome : {"BANCO.ZIP", "fotos.zip"}) GravaArquivo(pastaDoDia + '/' + nome, QByteArray(1536, 'x'));
    TcDb->Rede.Executa("delete from recpag");

    TBackupArq form(TModoBackup::Restauracao);
    Ativa(form);
    // Nothing is listed until a folder is opened, which is done here with the keyboard alone.
    EXPECT_TRUE(TextoDaJanela(form).contains("Selecione os Arquivos Total = 0"));
    Foco(ControleDe(form, "Pastas"));
    Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::Key_Return);
    EXPECT_THAT(Lista(form).Itens(), ElementsAre("Fin - Bancos", Titulos));
    // Unlike in a backup, nothing is ticked beforehand: what is ticked here replaces data.
    EXPECT_FALSE(Lista(form).AlgumMarcado());
    EXPECT_EQ(ControleDe<QTreeWidget>(form)->topLevelItem(1)->text(2), "1,50 Kb");
    SalvaPng(form, "restauracao");

    Clica(form, "Marcar Tudo");
    {
        // The shared lock stands for a second copy of the program. It is let go at the end of the
        // block, or the next attempts would stop at the same notice.
        const TTravaDeArquivo outraCopia(PreparaCaminho("mysql/uso.lock"), TTravaDeArquivo::TModo::Partilhada);
        robo.Ok("aberto também em outra janela");
        Clica(form, "Siga");
    }
    {
        // Another user needs the supervisor's release. Escape denies it, and no further question
        // may follow.
        const QScopedValueRollback<QString> outro(Variaveis.UsuarioAtivo, "BETO");
        robo.Janela("SUPERVISOR", [](QWidget& liberacao) { Tecla(liberacao, Qt::Key_Escape); });
        Clica(form, "Siga");
    }
    // Three answers for two clicks: the first Siga ends at the first question, the second passes
    // that one and ends at the next.
    robo.Nao("Operação Perigosa").Sim("Operação Perigosa").Nao("passos abaixo");
    Clica(form, "Siga");
    Clica(form, "Siga");
    // Both questions are passed now, and the archive of `banco` is found to be bad.
    robo.Sim().Sim().Janela("banco.zip", [](QWidget& aviso) { SalvaPng(aviso, "restauracao_recusada"); });
    Clica(form, "Siga");
    EXPECT_TRUE(form.isVisible());
    // The archive of `recpag` was sound, but one bad archive keeps the others from being restored
    // too. The table was emptied above, so it must still be empty, and restaura.txt, which a
    // completed restore leaves, must not be there.
    EXPECT_THAT(Valores("select documento from recpag"), IsEmpty());
    EXPECT_FALSE(QFile::exists(CaminhoPrograma("restaura.txt")));
}

/// The backup went on to the folder on show before.
TEST_F(Backup, APlaceChosenByItsFirstLetterIsOpened) {
    TBackupArq form(TModoBackup::Manual);
    auto* pastas = ControleDe<TSeletorPasta>(form);
    // The focus goes to the combo inside the folder selector, so that the letter chooses in it. No
    // Enter follows: the choice by itself has to change Pasta(), which is where the backup will
    // go.
    Foco(ControleDe<TCombo>(*pastas));
    Digita(form, "c");
    EXPECT_EQ(pastas->Pasta(), QDir::rootPath());
}

TEST_F(Backup, TheRestoreSaysThatThereIsANewerBackupThanTheOneChosen) {
    // The last day has a few tables only.
    for (const auto& [dia, arquivos] : {std::pair{"20240115", QStringList{"banco", "recpag"}},
                                        {"20240314", {"banco", "cliente", "recpag"}},
                                        {"20240315", {"recpag"}},
                                        {"fotos", {"a", "b", "c"}}})
        for (const QString& nome : arquivos)
            GravaArquivo(PreparaCaminho(QString("backup/%1/%2.zip").arg(dia, nome)), "x");
    TBackupArq form(TModoBackup::Restauracao);
    // Returns the text of the question and leaves it with Escape, so the archives, which hold a
    // mere x, are not read.
    const auto restaura = [&](const char* dia) {
        ControleDe<TSeletorPasta>(form)->Abre(CaminhoPrograma(QString("backup/") + dia));
        Clica(form, "Marcar Tudo");
        QString pergunta;
        robo.Janela("Operação Perigosa", [&](QWidget& janela) {
            pergunta = TextoDaJanela(janela);
            Tecla(janela, Qt::Key_Escape);
        });
        Clica(form, "Siga");
        return pergunta;
    };
    // The folder chosen has `banco` and `recpag`. That of 14/03 has both and is named; that of
    // 15/03 is later still but has `recpag` alone, and `fotos` is no date. For the 14th itself,
    // with three tables, the folder of the 15th is therefore no newer backup either.
    EXPECT_TRUE(restaura("20240115").contains("é de 15/01/2024, e há um mais novo, de 14/03/2024"));
    EXPECT_FALSE(restaura("20240314").contains("mais novo"));
}

/// Whoever archived the wrong month and then restored the titles alone had those twice.
TEST_F(Backup, TheRestoreOffersTheTablesThatExchangeRowsWithTheTickedOnes) {
    // The archives hold a mere x, which does no harm because each attempt below ends with No at
    // the dangerous operation.
    for (const char* nome : {"banco", "hstconta", "ocorreu", "recpag", "vendedor", "vensenblob", "visiemp"})
        GravaArquivo(PreparaCaminho(QString("backup/20240315/%1.zip").arg(nome)), "x");
    TBackupArq form(TModoBackup::Restauracao);
    ControleDe<TSeletorPasta>(form)->Abre(pastaDoDia);
    const QString arquivados = "Hst - Contas a receber e a pagar arquivadas";
    SoMarca(form, {Titulos});
    // Declining the offer does not stop the restore: the next question still comes, and the ticks
    // stay as they were.
    robo.Nao(arquivados).Nao("Operação Perigosa");
    Clica(form, "Siga");
    EXPECT_THAT(Lista(form).Marcados(), ElementsAre(Titulos));
    // Accepting ticks the other table in the list itself, so the third attempt finds both ticked
    // and no longer asks about it.
    robo.Sim(arquivados).Nao("Operação Perigosa");
    Clica(form, "Siga");
    EXPECT_THAT(Lista(form).Marcados(), ElementsAre(Titulos, arquivados));
    robo.Nao("Operação Perigosa");
    Clica(form, "Siga");
    // Whoever was deleted by mistake would see every company.
    SoMarca(form, {"Ger - Funcionários e usuários"});
    robo.Sim("Ger - Empresas visíveis por usuário").Nao("Operação Perigosa");
    Clica(form, "Siga");
}

// Holds the restore to the plans by which rows are archived. A step with its origin, its
// destination and one pair of items has four tables, and starting from any one of them
// ComAsQueTrocamLinhas must give all four. If one were missing, ticking that table alone would
// restore half of an exchange, with rows doubled or lost.
TEST_F(Backup, WhateverIsArchivedIsRestoredWithItsHistory) {
    using enum TAssunto;
    for (const TAssunto assunto : {Contas, Movimento, Caixa, Producao, Agenda, Tratamentos, Danfe}) {
        const TPlano plano = MontaPlano(
            {.Assunto = assunto, .Tipos = TiposDoAssunto(assunto), .Inicio = {2024, 3, 1}, .Fim = {2024, 3, 31}});
        for (const TPassoDoPlano& passo : plano.Passos) {
            QStringList tabelas{passo.Origem, passo.Destino};
            for (const TItensDoPlano& itens : passo.Itens) tabelas << itens.Origem << itens.Destino;
            for (const QString& tabela : tabelas)
                EXPECT_THAT(ComAsQueTrocamLinhas({tabela}), testing::IsSupersetOf(tabelas));
        }
    }
}

/// Whoever saves the titles alone before the first archiving has no archive of the history, which was empty.
TEST_F(Backup, TheRestoreNamesTheTablesOfWhichTheBackupLacksTheOtherHalf) {
    // The x merely stands for a file: path() cuts it off again and leaves the folder `backup`.
    // Later tests get their folder in the same way.
    FazBackup({.Tabelas = {"recpag"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
    // The backup has A and B in `recpag` and no archive of `hstconta`. Restoring would put both
    // back beside the copies in the history, hence the question that names it.
    TcDb->Rede.Executa("insert into hstconta (documento) select documento from recpag");
    TBackupArq form(TModoBackup::Restauracao);
    Lista(form).MarcaTodos(true);
    ASSERT_THAT(Lista(form).Marcados(), ElementsAre(Titulos));
    robo.Nao("Hst - Contas a receber e a pagar arquivadas");
    Clica(form, "Siga");
    // With the history empty nothing can be doubled, and the window goes straight on to the usual
    // question.
    TcDb->Rede.Executa("delete from hstconta");
    robo.Nao("Operação Perigosa");
    Clica(form, "Siga");
}

/// On a new computer the firm's accounts would be missing, and their slips begin again at number 1.
TEST_F(Backup, TheRestoreOfAFolderThatWasCopiedInPartNamesWhatIsMissing) {
    // Stands for a full backup from which conta.zip was not copied. The log of the current month
    // is absent too, but it must not be held against the folder: once conta.zip is there the
    // second attempt asks nothing more about it.
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        if (tabela.Local == TLocalTabela::Rede && tabela.Nome != "conta" && tabela.NomeGravado() != NomeTabelaLog())
            GravaArquivo(PreparaCaminho("backup/" + tabela.NomeGravado() + ".zip"), "x");
    }
    const auto restaura = [] {
        TBackupArq form(TModoBackup::Restauracao);
        Clica(form, "Marcar Tudo");
        Clica(form, "Siga");
    };
    robo.Nao("Restaura mesmo assim ?\n\nFin - Contas correntes e caixas");
    restaura();
    GravaArquivo(CaminhoPrograma("backup/conta.zip"), "x");
    robo.Nao("Operação Perigosa");
    restaura();
}

TEST_F(Backup, ARestoreChangesNothingWhenTheProgramIsOpenedInAnotherWindowMeanwhile) {
    FazBackup({.Tabelas = {"recpag"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
    TcDb->Rede.Executa("delete from recpag");
    // Kept outside the callback so that the lock outlives it. Should the callback run again,
    // emplace lets the earlier lock go before it takes the next.
    std::optional<TTravaDeArquivo> outraCopia;
    const auto restaura = [&] {
        // The progress callback runs when the restore has already begun, so a check made at the
        // start alone would not see this copy. The restore must give up before it touches the
        // table, which was emptied above and has to be so still.
        RestauraTabelas({{"recpag", {CaminhoPrograma("backup/recpag.zip")}}}, [&](const QString&, double) {
            outraCopia.emplace(PreparaCaminho("mysql/uso.lock"), TTravaDeArquivo::TModo::Partilhada);
        });
    };
    EXPECT_THROW(restaura(), TErro);
    outraCopia.reset();
    EXPECT_THAT(Valores("select documento from recpag"), IsEmpty());
}

TEST_F(Backup, ARestoreEndsTheProgramWithTheStructureToBeChecked) {
    // The threadsafe style runs the test program anew for the child, up to this test, instead of
    // going on from a fork with its threads missing. The child inherits the environment, and with
    // it the socket of the server that is already running.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    qputenv("TORVIC_TEST_SOCKET", ServidorDeTeste().Socket.toLocal8Bit());
    const auto restaura = [&] {
        // The versions are set before the backup, so the archive of `configgrla0` brings 9.9.9-9
        // back. Were it left so, the next start would take the structure of the restored tables
        // for one already checked.
        TcDb->Rede.Executa("update configgrla0 set versaocobranca='9.9.9-9'");
        TcDb->Rede.Executa("update configversao set estruturacobranca='9'");
        GravaArquivo(PreparaCaminho("bri/vezuvad5.txt"), "9.9.9-9");
        FazBackup(
            {.Tabelas = {"recpag", "configgrla0", "banco"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
        TcDb->Rede.Executa("delete from recpag");
        TBackupArq form(TModoBackup::Restauracao);
        Clica(form, "Marcar Tudo");
        // An archive in the folder that is not ticked makes the restore a partial one, which the
        // last window has to say.
        Lista(form).Marca("Fin - Bancos", false);
        TcDb->Rede.Executa("insert into renome (campo) values ('feito')");
        // The child's memory is lost when it ends, so its state is written to stderr while the
        // last window is open. At that moment the restore is done and the program has not ended
        // yet.
        robo.Sim().Sim().Janela("não é completa. Fora dela: Fin - Bancos.\n\nEsta empresa troca títulos", [](QWidget&) {
            std::cerr << qPrintable(Valores("select documento from recpag").join("")) << " versao=["
                      << qPrintable(Valores("select versaocobranca from configgrla0")[0])
                      << qPrintable(Valores("select estruturacobranca from configversao")[0])
                      << "] marca=" << QFile::exists(CaminhoMarcaVersao())
                      << " restaura=" << QFile::exists(CaminhoPrograma("restaura.txt"))
                      << " log=" << LinhasDoLog("Restauração").filter("recpag").filter("Liberador:ANA").size();
        });
        Clica(form, "Siga");
    };
    // AB are the two rows that were deleted after the backup. The brackets are empty because both
    // versions were cleared, marca=0 means that the file with the version is gone, and restaura=1
    // that restaura.txt was written. One line of the log names `recpag` together with who released
    // the restore.
    EXPECT_EXIT(restaura(), testing::ExitedWithCode(0), R"(AB versao=\[\] marca=0 restaura=1 log=1)");
}

/// Somebody who left the firm would get in without anybody's knowledge. Nor would anybody think of the slips that went
/// out after the backup of an account that is not here any more, as on a new computer.
TEST_F(Backup, ARestoreNamesWhoHasTheAccessOfThatDayAgainAndWhoseSlipsItDoesNotKnow) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    qputenv("TORVIC_TEST_SOCKET", ServidorDeTeste().Socket.toLocal8Bit());
    const auto restaura = [&] {
        // Those named later are the ones for whom the restore would bring back another access.
        // CARLA left after the backup, DORA had other rights since, FLORA lost one that the backup
        // still gives, and GINA has since been limited to one company. BIA has today a right that
        // the backup denies her, and EVA had already left when it was made, so neither is named.
        TcDb->Rede.Executa(
            "insert into vendedor (apelido,id_vendedor,direitosenha,demissao) values ('BIA',11,'1',null),"
            "('CARLA',12,'1',null),('DORA',13,'1',null),('EVA',14,'1','2024-03-01'),('FLORA',15,'1',null),"
            "('GINA',16,'1',null)");
        TcDb->Rede.Executa("insert into vensenblob (id_vendedor,nome,status) values (11,'x','F'),(15,'x','T')");
        TcDb->Rede.Executa("insert into empresa (descricao) values ('NORTE'),('SUL')");
        // ITAU had a number in the backup and is deleted afterwards, so nothing here tells which
        // slips followed number 100. NOVA never had a number, and SEGUE is still registered with
        // its own; neither is mentioned.
        TcDb->Rede.Executa(
            "insert into conta (clienteconta,nossonumero) values ('ITAU','100'),('NOVA',null),('SEGUE','7')");
        FazBackup({.Tabelas = {"conta", "vendedor", "vensenblob", "visiemp"},
                   .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
        TcDb->Rede.Executa("delete from conta where clienteconta='ITAU'");
        TcDb->Rede.Executa("insert into visiemp (apelido,descricao) values ('GINA','SUL')");
        TcDb->Rede.Executa("update vensenblob set status=if(id_vendedor=11,'T','F') where nome='x'");
        TcDb->Rede.Executa("update vendedor set demissao='2024-03-14' where apelido='CARLA'");
        TcDb->Rede.Executa("update vendedor set direitosenha='2' where apelido='DORA'");
        TBackupArq form(TModoBackup::Restauracao);
        Clica(form, "Marcar Tudo");
        robo.Sim().Sim().Janela(
            "ao banco: ITAU.\n\nVoltam a valer a senha e os direitos que tinham no backup: CARLA, DORA, FLORA, GINA. "
            "Quem",
            [](QWidget&) { std::cerr << "told"; });
        Clica(form, "Siga");
    };
    EXPECT_EXIT(restaura(), testing::ExitedWithCode(0), "told");
}

/// The server may have swapped the tables all the same.
TEST_F(Backup, ARestoreWhoseSwapGetsNoAnswerEndsTheProgramAndSaysThatItsOutcomeIsUnknown) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    qputenv("TORVIC_TEST_SOCKET", ServidorDeTeste().Socket.toLocal8Bit());
    const auto restaura = [&] {
        FazBackup({.Tabelas = {"recpag"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
        TBackupArq form(TModoBackup::Restauracao);
        Clica(form, "Marcar Tudo");
        TConexao leitora(TcDb->Rede.Parametros);
        // A read lock held by another session makes the renaming wait, which gives the thread
        // below time to find it.
        leitora.Executa("lock tables recpag read");
        // Works on a connection of its own, since that of the program is held by the waiting
        // statement. The parameters are copied into the thread for that purpose.
        const std::jthread queda([parametros = TcDb->Rede.Parametros](const std::stop_token& fim) {
            TConexao conexao(parametros);
            const TSql troca =
                "select id from information_schema.processlist where db=database() and info like 'rename table%'";
            // Zero means that the renaming has not shown up yet. The stop request ends the search
            // should it never come, as the thread's destructor would otherwise wait for ever.
            qint64 sessao = 0;
            while ((sessao = conexao.Valor(troca).Inteiro()) == 0 && !fim.stop_requested()) std::this_thread::yield();
            // Killing the session breaks the connection in the middle of the statement. The
            // program gets neither success nor refusal, so it can claim neither.
            if (sessao) conexao.Executa({"kill ?", sessao});
        });
        robo.Sim().Sim().Janela("não se sabe se a restauração", [](QWidget&) { std::cerr << "told"; });
        Clica(form, "Siga");
    };
    EXPECT_EXIT(restaura(), testing::ExitedWithCode(0), "told");
}

TEST_F(Backup, ARestoreGivesTheDatabaseAnotherMarkBeforeTheSwapSoThatNoWorkstationsSaveWaitsForIt) {
    // The mark is the comment of the database's schema, which any session can read without
    // touching the tables being swapped.
    const auto marca = [](TConexao& conexao) {
        return conexao.Valor("select schema_comment from information_schema.schemata where schema_name=database()")
            .Texto();
    };
    FazBackup({.Tabelas = {"recpag"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
    const QString antes = marca(TcDb->Rede);
    QString naTroca;
    TConexao leitora(TcDb->Rede.Parametros);
    // Holds the swap back so that the mark can be read while it waits.
    leitora.Executa("lock tables recpag read");
    std::jthread solta([&](const std::stop_token& fim) {
        TConexao conexao(leitora.Parametros);
        while (!conexao.Existe("information_schema.processlist", "db=database() and info like 'rename table%'") &&
               !fim.stop_requested())
            std::this_thread::yield();
        // Read before the lock is released, as afterwards the swap could already be over. The lock
        // belongs to the session of `leitora`, so it has to be released through that one; the main
        // thread does not use it meanwhile.
        naTroca = marca(conexao);
        leitora.Executa("unlock tables");
    });
    RestauraTabelas({{"recpag", {CaminhoPrograma("backup/recpag.zip")}}}, [](const QString&, double) {});
    // Frees the thread if no renaming was seen. The join must come before the checks, because the
    // thread writes `naTroca`.
    solta.request_stop();
    solta.join();
    // Different from before and equal to the final one: the mark was changed before the swap and
    // not again after it.
    EXPECT_NE(naTroca, antes);
    EXPECT_EQ(naTroca, marca(TcDb->Rede));
}

/// The workstations that are open would go on writing to the records that had its numbers.
TEST_F(Backup, ARestoreThatCannotGiveTheDatabaseAnotherMarkChangesNothing) {
    FazBackup({.Tabelas = {"recpag"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
    TcDb->Rede.Executa("delete from recpag");
    // Where the server keeps it.
    const QString opcoes = Valores("select concat(@@datadir,database(),'/db.opt')")[0];
    // A folder in the place of the file keeps the server from writing the new mark there. The old
    // file is set aside and not deleted.
    ASSERT_TRUE(QFile::rename(opcoes, opcoes + ".antes") && QDir().mkdir(opcoes));
    EXPECT_THROW(RestauraTabelas({{"recpag", {CaminhoPrograma("backup/recpag.zip")}}}, [](const QString&, double) {}),
                 TErroSql);
    // Put back before anything else is checked, so that the database has its own options again for
    // what follows.
    EXPECT_TRUE(QDir().rmdir(opcoes) && QFile::rename(opcoes + ".antes", opcoes));
    // The rows deleted after the backup must not be back, which shows that the failure came before
    // the swap.
    EXPECT_THAT(Valores("select documento from recpag"), IsEmpty());
}

TEST_F(Backup, ARestoreKeepsTheMasterPasswordThatTheFirmHasChosenSince) {
    // An empty password is stored as an empty text and not encoded, which stands for having none.
    const auto define = [](const QString& senha) {
        GravaSql({"replace into senhamestra (recno,senha) values (1,?)", senha.isEmpty() ? "" : CodificaSenha(senha)});
    };
    // On a new computer, where nobody has chosen one yet, the firm's own comes with its backup.
    const std::tuple<const char*, const char*, const char*> casos[] = {
        {"ANTIGA", "NOVA", "NOVA"}, {"ANTIGA", "", ""}, {"ANTIGA", "QUIBERTA", "ANTIGA"}};
    for (const auto& [noBackup, hoje, fica] : casos) {
        define(noBackup);
        FazBackup({.Tabelas = {"senhamestra"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
        define(hoje);
        const QString zip = CaminhoPrograma("backup/senhamestra.zip");
        EXPECT_TRUE(RestauraTabelas({{"senhamestra", {zip}}}, [](const QString&, double) {}).empty());
        EXPECT_EQ(SenhaMestraLigada(), *fica != 0) << hoje;
        EXPECT_TRUE(*fica == 0 || ConfereSenhaMestra(fica)) << hoje;
    }
}

TEST_F(Backup, ARestoreLetsNobodyHaveTheIdOfAClientWhoCameAfterTheBackup) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    FazBackup({.Tabelas = {"cliente", "contador"}, .Destino = pasta});
    const TTabelaARestaurar clientes{"cliente", {pasta + "/cliente.zip"}};
    const TTabelaARestaurar contadores{"contador", {pasta + "/contador.zip"}};
    // Client 501 comes after the backup and is lost with the restore of `cliente` alone, yet the
    // next id must be 502. The second round does the same with client 502 and also sets `contador`
    // back, the very table that could have remembered it; 503 must follow.
    for (int ultimo = 500; const auto& tabelas : {std::vector{clientes}, std::vector{contadores, clientes}}) {
        GravaSql({"insert into cliente (fantasia,id_cliente) values ('NOVO',?)", ++ultimo});
        EXPECT_TRUE(RestauraTabelas(tabelas, [](const QString&, double) {}).empty());
        TTransacao transacao(TcDb->Rede);
        EXPECT_EQ(ProximoId(transacao, "cliente", "id_cliente"), ultimo + 1);
    }
}

/// The client has it on his slip or his agreement, and the bank names his payment by it.
TEST_F(Backup, ARestoreGivesNoNumberAgainThatADocumentHadAfterTheBackup) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    TcDb->Rede.Executa("insert into empresa (descricao) values ('NORTE')");
    FazBackup({.Tabelas = {"contador", "empresa"}, .Destino = pasta});
    // Draws six numbers: three series with one numbering for the firm, then the same three with
    // one for each company. The company is looked up by the beginning of its name because it is
    // called NORTE 2 after the change below and NORTE again once its archive is restored.
    const auto numeros = [] {
        QStringList todos;
        for (const bool multiEmpresa : {false, true}) {
            DefineInterruptor("numeracaomultiempresa", multiEmpresa);
            for (const auto& [serie, tabela] : {std::pair{"DC", "recpag"}, {"CO", "recpag"}, {"AT", "concluid"}})
                todos << ProximoNumero(
                    LeSql("select descricao from empresa where descricao like 'NORTE%'").Valor().Texto(), serie,
                    tabela);
        }
        return todos;
    };
    const QStringList emitidos = numeros();
    // The company has another name when the restore begins than in the archive, so counters kept
    // under its name have to be matched across the two.
    TcDb->Rede.Executa("update empresa set descricao='NORTE 2' where descricao='NORTE'");
    EXPECT_TRUE(RestauraTabelas({{"contador", {pasta + "/contador.zip"}}, {"empresa", {pasta + "/empresa.zip"}}},
                                [](const QString&, double) {})
                    .empty());
    const QStringList depois = numeros();
    // Both lists have the same order, so each number is compared with the one of its own series
    // and mode. Position 0 is DC for the whole firm and position 3 is DC for the company.
    for (int i = 0; i < emitidos.size(); ++i) EXPECT_GT(depois[i], emitidos[i]);
}

/// Its client has it, and would pay it besides the next one, or as another client's.
TEST_F(Backup, ARestoreRemembersTheSlipsIssuedSinceTheBackup) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    const auto anota = [](const TSql& linhas) {
        TcDb->Rede.Executa({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values ?", linhas});
    };
    TcDb->Rede.Executa("update recpag set id_titulo=1 where documento='A'");
    TcDb->Rede.Executa("insert into conta (recno) values (50)");
    anota("(1,'E',50,'7')");
    FazBackup({.Tabelas = {"recpag", "fatotitulo", "conta"}, .Destino = pasta});
    // A payment is forgotten: its return is read again.
    anota("(1,'E',50,'8'),(1,'G',50,'8'),(1,'P',50,'8'),(2,'E',50,'9')");
    std::vector<TTabelaARestaurar> tabelas;
    for (const char* nome : {"recpag", "fatotitulo", "conta"}) tabelas.push_back({nome, {pasta + '/' + nome + ".zip"}});
    // E7 comes from the archive and must not be there twice. E8 and G8 are added after it, and so
    // is E9, although none of the rows prepared here has title 2. P8 is the one left out.
    EXPECT_TRUE(RestauraTabelas(tabelas, [](const QString&, double) {}).empty());
    EXPECT_THAT(Valores("select concat(fato,numero) from fatotitulo order by recno"),
                ElementsAre("E7", "E8", "G8", "E9"));
}

/// Whoever restores the wrong day first has the slips of today once the right one is back.
TEST_F(Backup, TheSlipsSinceTheBackupOutliveARestoreOfAnEarlierDayFirst) {
    const QString anterior = QFileInfo(PreparaCaminho("backup/anterior/x")).path();
    const QString certa = QFileInfo(PreparaCaminho("backup/certa/x")).path();
    const auto anota = [](const TSql& linhas) {
        TcDb->Rede.Executa({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values ?", linhas});
    };
    const auto restaura = [](const QString& pasta) {
        EXPECT_TRUE(
            RestauraTabelas({{"fatotitulo", {pasta + "/fatotitulo.zip"}}}, [](const QString&, double) {}).empty());
        return Valores("select concat(fato,numero) from fatotitulo order by recno");
    };
    // The earlier backup has no facts at all, and the right one has E7 and P7.
    FazBackup({.Tabelas = {"fatotitulo"}, .Destino = anterior});
    anota("(1,'E',50,'7'),(1,'P',50,'7')");
    FazBackup({.Tabelas = {"fatotitulo"}, .Destino = certa});
    // E7 is carried over from today's table and P7 is not. For the second restore it has become a
    // row that the archive also holds, so it must be neither doubled nor lost.
    EXPECT_THAT(restaura(anterior), ElementsAre("E7"));
    anota("(1,'E',50,'8')");
    // E7 and P7 come from the archive, and E8, noted between the two restores, follows them.
    EXPECT_THAT(restaura(certa), ElementsAre("E7", "P7", "E8"));
}

/// Under the former name nobody would find the client's debts, nor the account's money.
TEST_F(Backup, TitlesThatAreRestoredWithoutTheRegistriesFollowWhatWasRenamedSince) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    TcDb->Rede.Executa("update recpag set cliente='ACME',clienteconta='ITAU',empresa='NORTE' where documento='A'");
    TcDb->Rede.Executa("update recpag set cliente='ZE' where documento='B'");
    // Identity 1 is called VISA in the backup. Afterwards it becomes VISA 1 and the name VISA goes
    // to identity 2, so the archive of `renome` contradicts today's table on who is VISA.
    AnotaRenome(IdentidadeDaForma, 1, "VISA");
    FazBackup({.Tabelas = {"recpag", "renome"}, .Destino = pasta});
    RenomeiaIdentidades("VISA", "VISA 1", false, TcDb->Rede);
    AnotaRenome(IdentidadeDaForma, 2, "VISA");
    TcDb->Rede.Executa("insert into cliente (fantasia) values ('ACME LTDA')");
    // This client is registered in `clipot` and not in `cliente`; the new name has to be
    // recognised there as well.
    GravaSql("insert into clipot (fantasia) values ('ZE DA FEIRA')");
    TcDb->Rede.Executa("insert into conta (clienteconta) values ('ITAU PJ')");
    TcDb->Rede.Executa("insert into empresa (descricao) values ('NORTE 2')");
    for (const auto& [campo, antigo, novo] : {std::tuple("cliente", "ACME", "ACME LTDA"),
                                              {"cliente", "ZE", "ZE DA FEIRA"},
                                              {"clienteconta", "ITAU", "ITAU PJ"},
                                              {"empresa", "NORTE", "NORTE 2"}})
        AnotaRenome(campo, antigo, novo);
    // Alone, with all that is listed as the firm's finance, and so again, as after the wrong day.
    const TTabelaARestaurar titulos{"recpag", {pasta + "/recpag.zip"}}, nomes{"renome", {pasta + "/renome.zip"}};
    // The second and third rounds also bring back the older `renome`, which knows none of the four
    // changes. They must be taken from today's table, or the titles would keep their former names.
    for (const auto& tabelas : {std::vector{titulos}, {titulos, nomes}, {titulos, nomes}}) {
        EXPECT_TRUE(RestauraTabelas(tabelas, [](const QString&, double) {}).empty());
        // concat_ws passes over nulls, so B shows just its client.
        EXPECT_THAT(Valores("select concat_ws('|',documento,cliente,clienteconta,empresa) from recpag"),
                    ElementsAre("A|ACME LTDA|ITAU PJ|NORTE 2", "B|ZE DA FEIRA"));
        EXPECT_THAT(
            Valores({"select concat(antigo,novo) from renome where campo=? and antigo in (1,2)", IdentidadeDaForma}),
            ElementsAre("1VISA 1", "2VISA"))
            << "other installations would take new cards for former ones";
    }
}

/// As when two clients of one name are told apart. Another company's keeps his.
TEST_F(Backup, TitlesThatAreRestoredAloneAreNotThoseOfWhoeverGotTheFormerNameSince) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    TcDb->Rede.Executa("delete from recpag");
    TcDb->Rede.Executa(
        "insert into recpag (id_titulo,documento,cliente,clienteconta,empresa) values "
        "(1,'A','JOSE','CAIXA','NORTE'),(2,'B','JOSE','CAIXA','NORTE'),(3,'C','JOSE','CAIXA','SUL')");
    FazBackup({.Tabelas = {"recpag"}, .Destino = pasta});
    // JOSE of NORTE is now JOSE LIMA, and somebody else in NORTE is called JOSE. The name alone
    // therefore no longer tells whose an old title is.
    TcDb->Rede.Executa(
        "insert into cliente (fantasia,empresa) values ('JOSE','SUL'),('JOSE LIMA','NORTE'),('JOSE','NORTE')");
    TcDb->Rede.Executa("insert into conta (clienteconta,empresa) values ('CAIXA','SUL'),('CAIXA N','NORTE')");
    AnotaRenome("cliente", "JOSE", "JOSE LIMA");
    AnotaRenome("clienteconta", "CAIXA", "CAIXA N");
    TcDb->Rede.Executa("update recpag set cliente='JOSE LIMA',clienteconta='CAIXA N' where empresa='NORTE'");
    // Title 1 is still here under the new name, but title 2 is not, so for B the new name has to
    // come from the noted change. D belongs to the new JOSE and could mislead whoever goes by the
    // name.
    TcDb->Rede.Executa("delete from recpag where documento='B'");
    TcDb->Rede.Executa(
        "insert into recpag (id_titulo,documento,cliente,clienteconta,empresa) values (4,'D','JOSE','CAIXA "
        "N','NORTE')");
    // A and B go to JOSE LIMA and to CAIXA N. C is of SUL, where neither client nor account was
    // renamed, and keeps both names. D came after the backup and is gone.
    EXPECT_TRUE(RestauraTabelas({{"recpag", {pasta + "/recpag.zip"}}}, [](const QString&, double) {}).empty());
    EXPECT_THAT(Valores("select concat_ws('|',documento,cliente,clienteconta) from recpag order by documento"),
                ElementsAre("A|JOSE LIMA|CAIXA N", "B|JOSE LIMA|CAIXA N", "C|JOSE|CAIXA"));
}

/// As when somebody deleted clients by mistake: those that were renamed would come back without what they owe and, with
/// their titles, without their activities. What comes back with them follows: a user whose companies are under his
/// former nickname would see all of them.
TEST_F(Backup, ClientsAndAccountsThatAreRestoredKeepTheNamesThatTheRestKnows) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    TcDb->Rede.Executa("insert into cliente (fantasia,empresa) values ('JOÃO','NORTE'),('SAIU','NORTE'),('ZE','SUL')");
    TcDb->Rede.Executa("insert into conta (clienteconta) values ('ITAU')");
    TcDb->Rede.Executa("insert into empresa (descricao) values ('NORTE 2'),('SUL')");
    TcDb->Rede.Executa("insert into contat (fantasia,contato) values ('JOÃO','MARIA')");
    TcDb->Rede.Executa("insert into vendedor (apelido) values ('BIA')");
    TcDb->Rede.Executa("insert into visiemp (apelido,descricao) values ('BIA','NORTE')");
    TcDb->Rede.Executa("update recpag set cliente='JOÃO'");
    const QStringList nomes{"cliente", "conta", "contat", "vendedor", "visiemp", "recpag"};
    FazBackup({.Tabelas = nomes, .Destino = pasta});
    // Everything below happens after the backup, whose archives all have the former names.
    TcDb->Rede.Executa("update cliente set fantasia='JOÃO E FILHO' where fantasia='JOÃO'");
    // The client deleted by mistake. He comes back from the archive, but under the company's name
    // of today, NORTE 2.
    TcDb->Rede.Executa("delete from cliente where fantasia='SAIU'");
    TcDb->Rede.Executa("update conta set clienteconta='ITAU PJ' where clienteconta='ITAU'");
    AnotaRenome("cliente", "JOÃO", "JOÃO E FILHO");
    AnotaRenome("clienteconta", "ITAU", "ITAU PJ");
    AnotaRenome("empresa", "NORTE", "NORTE 2");
    TcDb->Rede.Executa("update vendedor set apelido='BIA S' where apelido='BIA'");
    AnotaRenome("operador", "BIA", "BIA S");
    TcDb->Rede.Executa("update recpag set cliente='JOÃO E FILHO'");
    std::vector<TTabelaARestaurar> tabelas;
    for (const QString& nome : nomes) {
        tabelas.push_back({nome, {pasta + '/' + nome + ".zip"}});
        // The list grows and is restored twice: with the first five tables, where today's `recpag`
        // stays and already has the new names, and then with `recpag` as well, whose archive has
        // the old ones. The outcome must be the same.
        if (nome != "visiemp" && nome != "recpag") continue;
        SCOPED_TRACE(qPrintable("up to " + nome));
        EXPECT_TRUE(RestauraTabelas(tabelas, [](const QString&, double) {}).empty());
        EXPECT_THAT(Valores("select fantasia from contat where contato='MARIA'"), ElementsAre("JOÃO E FILHO"));
        EXPECT_THAT(Valores("select distinct cliente from recpag"), ElementsAre("JOÃO E FILHO"));
        // The join loses the row if the nickname in `visiemp` differs from that in `vendedor`, so
        // it checks that the two followed together.
        EXPECT_THAT(Valores("select concat_ws('|',apelido,descricao) from visiemp join vendedor using (apelido)"),
                    ElementsAre("BIA S|NORTE 2"));
        EXPECT_THAT(
            Valores("select concat_ws('|',fantasia,empresa) from cliente union all select clienteconta from conta"),
            testing::IsSupersetOf({"JOÃO E FILHO|NORTE 2", "SAIU|NORTE 2", "ZE|SUL", "ITAU PJ"}));
    }
}

/// As when all of the firm's finance is ticked, or its suppliers: an apportionment whose chart entry has another name
/// by now would no longer be made.
TEST_F(Backup, WhatARenamedChartEntryOrCentreDecidesOnFollowsItInARestoreOfAPart) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    TcDb->Rede.Executa("insert into ccustos (descricao) values ('LUZ')");
    TcDb->Rede.Executa("insert into ccustop (descricao) values ('OBRAS')");
    TcDb->Rede.Executa("insert into rateio (secundario,secundarioratiar,principalratiar) values ('LUZ','LUZ','OBRAS')");
    TcDb->Rede.Executa("insert into prisec (principal,secundario) values ('OBRAS','LUZ')");
    TcDb->Rede.Executa("insert into fornec (fantasia,ccustos,ccustop) values ('COELBA','LUZ','OBRAS')");
    const QStringList nomes{"recpag", "ccustos", "ccustop", "rateio", "prisec", "fornec"};
    FazBackup({.Tabelas = nomes, .Destino = pasta});
    // The archives say LUZ and OBRAS throughout, while the firm now says ENERGIA and FILIAL.
    // Restoring the two registries brings the former names back, and they too must be renamed,
    // along with the tables that refer to them.
    TcDb->Rede.Executa("update ccustos set descricao='ENERGIA' where descricao='LUZ'");
    TcDb->Rede.Executa("update ccustop set descricao='FILIAL' where descricao='OBRAS'");
    AnotaRenome("custosecundario", "LUZ", "ENERGIA");
    AnotaRenome("custoprincipal", "OBRAS", "FILIAL");
    std::vector<TTabelaARestaurar> tabelas;
    for (const QString& nome : nomes) tabelas.push_back({nome, {pasta + '/' + nome + ".zip"}});
    EXPECT_TRUE(RestauraTabelas(tabelas, [](const QString&, double) {}).empty());
    // One row from each table, in the order of the unions. The search in `prisec` accepts the
    // former name too, so a row that did not follow shows up with its old value instead of just
    // being absent.
    EXPECT_THAT(
        Valores("select concat_ws('|',secundario,secundarioratiar,principalratiar) from rateio union all select "
                "concat_ws('|',principal,secundario) from prisec where secundario in ('LUZ','ENERGIA') union "
                "all select concat_ws('|',ccustos,ccustop) from fornec where fantasia='COELBA'"),
        ElementsAre("ENERGIA|ENERGIA|FILIAL", "FILIAL|ENERGIA", "ENERGIA|FILIAL"));
}

/// After a power cut they may be why somebody restores.
TEST_F(Backup, ARestoreReplacesTablesThatCannotBeReadAnyMore) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    // A restore looks into several of these as they are today, to keep ids, numbers, slips and the
    // master password. Being unable to read them must not stop it.
    const QStringList nomes{"cliente", "configgrla0", "conta", "contador", "empresa", "fatotitulo", "senhamestra"};
    GravaSql("insert into fatotitulo (id_titulo) values (1)");
    GravaSql("replace into senhamestra (recno,senha) values (1,'x')");
    FazBackup({.Tabelas = nomes, .Destino = pasta});
    const QString dados = Valores("select concat(@@datadir,database(),'/')")[0];
    for (const QString& nome : nomes) {
        // MyISAM keeps the index in a file of its own, which can be damaged from outside. The
        // flush makes the server close the table, so that it opens the shortened file anew instead
        // of going on with what it had in memory.
        TcDb->Rede.Executa({"alter table ? engine=MyISAM", Identificador(nome)});
        TcDb->Rede.Executa({"flush tables ?", Identificador(nome)});
        ASSERT_TRUE(QFile::resize(dados + nome + ".MYI", 100));
        // One table at a time, so that the trace tells which one stopped the restore. Reading it
        // afterwards shows that the archive took the place of the damaged files.
        EXPECT_NO_THROW(RestauraTabelas({{nome, {pasta + '/' + nome + ".zip"}}}, [](const QString&, double) {}))
            << qPrintable(nome);
        EXPECT_NO_THROW(TcDb->Rede.Consulta({"select * from ?", Identificador(nome)}));
    }
}

/// Its window looks for them by the client's names.
TEST_F(Backup, AgreementsThatAreRestoredWithTheTitlesAloneFollowARenamedClientToo) {
    const QString pasta = QFileInfo(PreparaCaminho("backup/x")).path();
    const QStringList nomes{"recpag", "hstcobra", "bordero"};
    TcDb->Rede.Executa("update recpag set id_titulo=1,cliente='ACME',empresa='NORTE' where documento='A'");
    GravaSql("insert into hstcobra (documento,cliente,empresa) values ('C','ACME','NORTE')");
    // In `bordero` the field holds two names joined by a slash. Just the part before it was
    // renamed, so ACME/ACME COMERCIO has to become ACME LTDA/ACME COMERCIO; a comparison of the
    // whole field with ACME would miss it.
    GravaSql("insert into bordero (id_titulo,cliente,empresa) values (1,'ACME/ACME COMERCIO','NORTE')");
    FazBackup({.Tabelas = nomes, .Destino = pasta});
    TcDb->Rede.Executa("insert into cliente (fantasia,nome) values ('ACME LTDA','ACME COMERCIO')");
    TcDb->Rede.Executa("insert into empresa (descricao) values ('NORTE 2')");
    AnotaRenome("cliente", "ACME", "ACME LTDA");
    AnotaRenome("empresa", "NORTE", "NORTE 2");
    std::vector<TTabelaARestaurar> tabelas;
    for (const QString& nome : nomes) tabelas.push_back({nome, {pasta + '/' + nome + ".zip"}});
    EXPECT_TRUE(RestauraTabelas(tabelas, [](const QString&, double) {}).empty());
    EXPECT_THAT(Valores("select concat_ws('|',cliente,empresa) from hstcobra union all select "
                        "concat_ws('|',cliente,empresa) from bordero"),
                ElementsAre("ACME LTDA|NORTE 2", "ACME LTDA/ACME COMERCIO|NORTE 2"));
    EXPECT_THAT(LinhasDoLog("Executa Sql Rede"), IsEmpty());
}

/// The slips that went out since the backup are still at the bank, and may be paid.
TEST_F(Backup, ARestoreGivesNoOtherTitleTheNumberOfASlipThatIsOut) {
    // The state in the backup: three accounts at 99 and lot 7, two without numbers, and DEPOIS
    // without even a bank.
    TcDb->Rede.Executa(
        "insert into conta (clienteconta,nomebanco,nossonumero,numerolote) values ('SEGUE','B','99',7),"
        "('OUTRA','B','99',7),('VOLTOU','B','99',7),('NOVA','B',null,null),('SEM','B',null,null),('DEPOIS',null,null,"
        "null)");
    // The archive gets one collation and today's table another. A comparison of text between the
    // two that does not settle on a collation would be refused by the server.
    TcDb->Rede.Executa("alter table conta convert to character set latin1 collate latin1_general_ci");
    FazBackup({.Tabelas = {"conta"}, .Destino = QFileInfo(PreparaCaminho("backup/x")).path()});
    TcDb->Rede.Executa("alter table conta convert to character set latin1 collate latin1_swedish_ci");
    // Must come before the next statement, which picks the accounts by bank and would otherwise
    // pass over DEPOIS.
    TcDb->Rede.Executa("update conta set nomebanco='B' where clienteconta='DEPOIS'");
    TcDb->Rede.Executa("update conta set nossonumero='101',numerolote=8 where nomebanco='B'");
    TcDb->Rede.Executa("update conta set nomebanco='C' where clienteconta='OUTRA'");
    TcDb->Rede.Executa("update conta set nossonumero='5',numerolote=null where clienteconta='VOLTOU'");
    TcDb->Rede.Executa("update conta set nossonumero=null,numerolote=null where clienteconta='SEM'");
    EXPECT_TRUE(
        RestauraTabelas({{"conta", {CaminhoPrograma("backup/conta.zip")}}}, [](const QString&, double) {}).empty());
    // SEGUE, NOVA and DEPOIS take today's 101 and 8, being ahead of the backup. OUTRA has moved to
    // another bank, whose numbers say nothing about the one in the backup, and keeps 99 and 7.
    // VOLTOU is at 5 today, behind the backup, and keeps the higher 99 and 7. SEM has no numbers
    // on either side, so just its name is shown.
    EXPECT_THAT(Valores("select concat_ws(' ',clienteconta,nossonumero,numerolote) from conta where nomebanco='B' or "
                        "clienteconta='DEPOIS'"),
                ElementsAre("SEGUE 101 8", "OUTRA 99 7", "VOLTOU 99 7", "NOVA 101 8", "SEM", "DEPOIS 101 8"));
}

TEST_F(Backup, CaptureTakesATablesSecondArchiveLastAndTheProgramGoesOn) {
    const QString pasta = QFileInfo(PreparaCaminho("emp/x")).path();
    FazBackup({.Tabelas = {"recpag"}, .Destino = pasta});
    // The archive with A and B becomes the second one, and for now there is no first.
    QFile::rename(pasta + "/recpag.zip", pasta + "/recpag1.zip");
    TcDb->Rede.Executa("update recpag set documento='C'");

    TBackupArq form(TModoBackup::Captura);
    SoMarca(form, {Titulos});
    // The second archive alone is not enough: without recpag.zip the capture is refused and the
    // window stays open for another try.
    robo.Sim("Capturar Empresa").Ok("recpag.zip não encontrado");
    Clica(form, "Siga");
    // Made after the change, so recpag.zip has C in both rows. Finding A and B in the end shows
    // that recpag1.zip was applied after it.
    FazBackup({.Tabelas = {"recpag"}, .Destino = pasta});
    robo.Sim("Capturar Empresa");
    Clica(form, "Siga");
    EXPECT_THAT(Valores("select documento from recpag"), ElementsAre("A", "B"));
    // The window closes and the test goes on in the same process, whereas a restore would have
    // ended it here.
    EXPECT_FALSE(form.isVisible());
}

}  // namespace
}  // namespace torvic
