/*
 * Drives the log viewer, the SQL console and the label setup through their controls, as a user
 * would, and checks what the windows show, what is printed and what ends up in the database. A
 * TRobo is told which message or window to expect before the step that raises it, so those calls
 * come ahead of the action. Printed output is read through Impresso, which takes the document from
 * the open preview and closes it. Steps within a test build on one another: filters, history and
 * log entries from earlier steps are part of later expectations.
 */
#include <gmock/gmock.h>

#include "db/acesso/tabelas.h"
#include "maintenance/console/form_sql.h"
#include "maintenance/console/mascara.h"
#include "maintenance/etiquetas/configuracao_etiqueta.h"
#include "maintenance/log/cadastro_log.h"
#include "reports/visor/visores.h"
#include "support/banco.h"
#include "support/consultas.h"
#include "support/impressao/impresso.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using Utilitarios = TTesteComUsuario;

/// The pages of the open preview, which is closed.
TDocumento Impresso() {
    // The document is copied before the preview closes, so the result does not depend on the
    // window. Closing it also lets the next print be looked up without an older preview in the
    // way.
    auto* visor = FormAberto<TVisorRelatorio>();
    if (!visor) throw TErro("no preview is open");
    const TDocumento documento = visor->Documento();
    visor->close();
    return documento;
}

TEST_F(Utilitarios, TheLogIsReadAcrossMonthsAndLayoutsWithoutCreatingAnything) {
    // Two monthly tables with different layouts: January 2027 has its columns in another order and
    // lacks sistema and empresa. There is none for December 2026, so a range from November to
    // January must step over a gap.
    Sql("create table lg112026 (recno int auto_increment primary key,sistema varchar(20),data datetime,"
        "usuario varchar(40),operacao varchar(30),detalhe blob,empresa varchar(15))");
    Sql("create table lg012027 (recno int auto_increment primary key,operacao varchar(30),data datetime,"
        "detalhe blob,usuario varchar(40))");
    // The rows at 07:59 and 08:00 sit on either side of the filter's start, which is inclusive.
    // The `?` is bound to the bytes because detalhe is a blob.
    Sql(
        {"insert into lg112026 (data,usuario,operacao,detalhe) values ('2026-11-15 07:59','Ana','Backup','cedo'),"
         "('2026-11-15 08:00','Ana','Inclusão a Pagar',?),('2026-11-30 10:00','ERRO','ERRO','quebrou')",
         TValor("Título novo").Bytes()});
    Sql("insert into lg012027 (data,usuario,operacao,detalhe) values ('2027-01-10 17:45:10','Rui','Backup','antigo'),"
        "('2027-01-10 18:01','Rui','Backup','tarde')");
    // Taken before the window opens and compared at the end, so a table created while reading, for
    // instance for the absent December, would fail the test.
    const QStringList tabelas = ListaTabelas(TcDb->Rede);

    TRobo robo;
    robo.Ok("Defina no Filtro");
    TCadastroLog form;
    Ativa(form);
    TGrade* grade = ControleDe<TGrade>(form);
    TMemo* detalhe = ControleDe<TMemo>(form);
    // Opens the panel only when it is closed, so calls can follow one another. Filters from
    // earlier calls stay in force, and the returned title carries the count of events.
    const auto filtra = [&](const QString& campo, const QString& texto) {
        if (!form.PainelAberto()) Clica(form, "Filtrar");
        DefineTextoDoControle(ControleDe(form, campo), texto);
        Clica(form, "Executar");
        return form.windowTitle();
    };
    EXPECT_EQ(filtra("Data início", "15/11/2026 08:00"), "0 Evento(s)") << "it ends before it begins";
    // Leaves 08:00 and 30 November from the first table and 17:45:10 from the second; 07:59 and
    // 18:01 fall outside. The newest comes first, so row 0 is from January.
    EXPECT_EQ(filtra("Data fim", "10/01/2027 18:00"), "3 Evento(s)");
    EXPECT_EQ(grade->Celula(0, "data").Texto, "10/01/27 17:45:10");
    EXPECT_EQ(detalhe->Texto(), "antigo");
    Tecla(form, Qt::Key_Down);
    EXPECT_EQ(detalhe->Texto(), "quebrou");
    EXPECT_EQ(grade->Celula(1, "data").Fundo, Cores::Vinho);
    Clica(form, "Filtrar");
    SalvaPng(form, "log");
    Tecla(form, Qt::Key_Escape);

    // By user the order is Ana, ERRO, Rui, and the detail then shows Ana's text, the first row.
    grade->AoClicarTitulo(grade->Dataset()->Campo("usuario"));
    EXPECT_EQ(detalhe->Texto(), "Título novo");
    EXPECT_EQ(filtra("Texto", "tít'ulo"), "1 Evento(s)") << "no apostrophe reaches the log";
    EXPECT_EQ(filtra("Texto", "título"), "1 Evento(s)");
    EXPECT_EQ(filtra("Operação", "Inclusão"), "1 Evento(s)");
    Clica(form, "Imprimir");
    const QString folha = TextoDoDocumento(Impresso());
    // The filters add up, and the heading lists them in its own order: Operação was typed last but
    // is printed first.
    EXPECT_TRUE(folha.contains("(Operação=Inclusão)(Texto=título)(Data>=15/11/2026 08:00)")) << folha.toStdString();
    EXPECT_TRUE(folha.contains("15/11/26 08:00:00 | Ana | Inclusão a Pagar | Título novo")) << folha.toStdString();
    // The November rows leave empresa null and the January table has no such column; the filter
    // must give no events rather than an error, and the detail must empty.
    EXPECT_EQ(filtra("Empresa", "MATRIZ"), "0 Evento(s)");
    EXPECT_EQ(detalhe->Texto(), "");
    EXPECT_EQ(ListaTabelas(TcDb->Rede), tabelas);
}

TEST_F(Utilitarios, TheConsoleRunsAndLogsEveryAttempt) {
    TFormSql form;
    const auto executa = [&](const QString& comando) {
        Ativa(form);
        Preenche(form.ControleAtivo(), comando + '\n');
        Tecla(form, Qt::CTRL | Qt::Key_Return);
    };
    TRobo robo;
    robo.Ok("(ExecutaSqlLocalX) ");
    executa("updte x");
    // The command failed, yet the log already has its lines: an attempt is logged whatever its
    // outcome.
    EXPECT_EQ(LinhasDoLog("Comando Sql").size(), 2);
    // The question mark is inside a quoted string and must arrive as text, not be taken for a
    // bound value.
    executa("update configgeral set servidor='e agora?'");
    executa("use information_schema");
    executa("select 1");
    // The unqualified table name still resolves after the `use` above, so that command has not
    // moved the program's local connection to another database.
    EXPECT_EQ(TcDb->Local.Valor("select servidor from configgeral").Texto(), "e agora?");
    // The server's message quotes the piece of the command near the error, so it has to be masked
    // too.
    robo.Ok("near '***'");
    executa("update configgeral sett senha='s3nha'");
    SalvaPng(form, "sql");

    const QStringList historico = ControleDe<QTextEdit>(form)->toPlainText().split('\n');
    ASSERT_EQ(historico.size(), 5);
    EXPECT_TRUE(historico[0].startsWith("(Local)") && historico[0].endsWith(" [ erro ]"));
    EXPECT_EQ(historico[3], "(Local)select 1 [ok]");
    EXPECT_FALSE((historico + LinhasDoLog()).join("").contains("s3nha"));
}

TEST(Console, HidesPasswordsHoweverTheyAreWritten) {
    // Each case hides 9876 from a simple search: after a doubled and an escaped quote, in double
    // quotes, without quotes, with no column named, and in a string that never closes. In the
    // first, a masker that ended the string at the doubled quote would leave the number visible.
    for (const char* comando :
         {R"(update vendedor set EmailSenha='a''b\'9876' where recno=1)", "update empresa set ifood_pass=\"9876\"",
          "update configgeral set `senha` = 9876", "create user x identified by '9876'",
          "insert into configgeral values (1,'9876')", "update malacli set senha='9876"}) {
        EXPECT_TRUE(PodeTerSegredo(comando)) << comando;
        EXPECT_FALSE(SemValores(comando).contains("9876")) << comando;
    }
    EXPECT_FALSE(PodeTerSegredo("insert into setor (descricao) values ('VENDAS')"));
}

TEST_F(Utilitarios, TheTestSheetHasTheStoredMeasures) {
    TRobo robo;
    // These steps are registered here and run once ConfigurarEtiqueta, below, has opened the
    // window; the query after it reads what they saved.
    robo.Janela<TConfiguracaoEtiqueta>([&](TConfiguracaoEtiqueta& form) {
        robo.Ok("informe de 1 a 6");
        Preenche(ControleDe(form, "etqcoluna"), "7");
        Clica(form, "Teste de Impressão");
        // Each line break moves on to the next field, so one text fills nine, starting with
        // columns 2, height 96 and length 192. The last two, 150 and 200, are the paper's height
        // and width, which the preview gives as 200 by 150.
        Preenche(ControleDe(form, "etqcoluna"), "2\n96\n192\n48\n0\n0\n96\n150\n200\n");
        SalvaPng(form, "etiqueta");
        // Printing twice shows that the second sheet neither adds to the first nor loses the
        // measures.
        for (int vez = 0; vez < 2; ++vez) {
            Clica(form, "Teste de Impressão");
            const TDocumento folha = Impresso();
            SalvaPng(folha, "etiquetas");
            EXPECT_EQ(folha.Papel, QSizeF(200, 150));
            EXPECT_EQ(TextoDoDocumento(folha).count("2 - Nome Cliente"), 4);
            // This count includes the four of the second column, so the sheet has two columns of
            // four labels.
            EXPECT_EQ(TextoDoDocumento(folha).count("Nome Cliente"), 8);
        }
        Preenche(ControleDe(form, "etqtopo"), "12");
        Clica(form, "Gravar");
    });
    TConfiguracaoEtiqueta::ConfigurarEtiqueta();
    EXPECT_EQ(Valor("select concat_ws(' ',etqcoluna,etqaltura,etqcomprimento,etqtopo) from configgrla0"),
              "2 96 192 12");
}

}  // namespace
}  // namespace torvic
