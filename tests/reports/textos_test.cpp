/*
 * These tests drive the text viewer, the entry form, the display window and the line and receipt
 * printing, then read the result back from the table, the txt folder or the recorded print jobs.
 * Answers for windows and messages are queued on robo_ before the step that raises them, because
 * the window opens inside the call under test. Printed output lands in one of two places:
 * impressoras_.Impressos holds laid-out documents, and impressoras_.Fila holds raw text jobs.
 */
#include "reports/textos.h"

#include "apoio.h"
#include "db/acesso/comandos.h"
#include "platform/dataset/dataset.h"
#include "platform/widgets/controles/memo.h"
#include "reports/impressao_texto.h"

namespace torvic {
namespace {

class Textos : public TTesteDeRelatorio {
protected:
    // Both rows start with null texto and bytes, so the tests also cover writing to a column that
    // has never held text.
    Textos() {
        TcDb->Rede.Executa("create table nota (recno int primary key, texto text, bytes blob) charset latin1");
        TcDb->Rede.Executa("insert into nota (recno) values (1), (2)");
    }

    // The column name passes through Identificador because it fills a placeholder as a name, while
    // recno fills one as a value.
    static QString Gravado(int recno, const QString& coluna = "texto") {
        return ValorSql({"select ? from nota where recno=?", Identificador(coluna), recno}).Texto();
    }

    void Imprime(const TPedidoMemo& pedido) {
        robo_.Janela<TShowMemoForm>([](TShowMemoForm& form) {
            SalvaPng(form, "mostra_memo");
            Clica(form, "Imprimir");
        });
        MostraMemo(pedido);
    }
};

TEST_F(Textos, TheViewerAnnouncesOnlyASaveThatHappened) {
    // fecha says whether Alt+S is expected to close the window. The line break typed as \n is read
    // back from the table as \r\n.
    const auto salva = [](bool fecha) {
        return [=](TVisualizar& form) {
            Preenche(form.MemoView, "d'água\n2");
            SalvaPng(form, "visualizar_texto");
            Tecla(form, Qt::ALT | Qt::Key_S);
            EXPECT_EQ(form.isVisible(), !fecha);
        };
    };
    // No row has recno=9, so the save changes nothing: the message says so and the window stays
    // open.
    robo_.Janela<TVisualizar>(salva(false)).Ok("nada foi gravado");
    VisualizarTexto({.Titulo = "Nota", .Tabela = "nota", .Campo = "texto", .Condicao = "recno=9"});
    robo_.Janela<TVisualizar>(salva(true)).Ok("ANA, alterações gravadas !!!");
    VisualizarTexto({.Titulo = "Nota", .Tabela = "nota", .Campo = "bytes", .Condicao = "recno=2"});
    EXPECT_EQ(Gravado(1, "bytes") + '|' + Gravado(2, "bytes"), "|d'água\r\n2");

    TDataset notas;
    notas.Abre(TcDb->Rede, TSql("select * from nota"));
    // With a dataset the window stays visible after Alt+S even though the text reaches row 1, so
    // false here does not stand for a failed save. No message is queued either.
    robo_.Janela<TVisualizar>(salva(false));
    VisualizarTexto({.Dataset = &notas, .Campo = "texto"});
    EXPECT_EQ(Gravado(1), "d'água\r\n2");

    robo_.Janela<TVisualizar>([](TVisualizar& form) { EXPECT_TRUE(form.MemoView->isReadOnly()); });
    EXPECT_EQ(VisualizarTexto({.Texto = " só leitura "}), "só leitura");
}

TEST_F(Textos, AnEntryGoesBeforeWhatAnotherWorkstationWroteMeanwhile) {
    for (const QString coluna : {"texto", "bytes"}) {
        // enquanto runs after the typing and before Alt+S, which imitates another workstation
        // changing the row while the form is open. "do 0" is a statement that changes nothing.
        const auto anota = [&](const QString& texto, const TSql& enquanto) {
            robo_.Janela<TFrmComplementarMemo>([=](TFrmComplementarMemo& form) {
                Digita(form, texto);
                SalvaPng(form, "complementar_memo");
                TcDb->Rede.Executa(enquanto);
                Tecla(form, Qt::ALT | Qt::Key_S);
            });
            return TFrmComplementarMemo::Ativar("nota", coluna, 1);
        };
        const TSql nome = Identificador(coluna);
        EXPECT_FALSE(anota("  ", "do 0"));
        EXPECT_TRUE(anota("ligou", "do 0"));
        EXPECT_TRUE(anota("não\npagou", {"update nota set ?=concat('BIA;', ?)", nome, nome}));
        // The stored text was "[...] ligou" when the form opened and "BIA;[...] ligou" when it was
        // saved. The new entry stands before BIA;, so it was joined to the value current at the
        // save, not to the one first read.
        EXPECT_EQ(Gravado(1, coluna),
                  "[ 15/03/2024 10:20:30 - ANA ] não\r\npagou\r\nBIA;[ 15/03/2024 10:20:30 - ANA ] ligou\r\n");
    }
}

TEST_F(Textos, TheDisplayPrintsTheTextShownAsItsPrinterAsks) {
    GravaLinhas(PreparaCaminho("txt/extrato.txt"), {"Extrato", "Ação"});
    Imprime({.Arquivo = "extrato.txt", .Titulo = "Extrato", .TipoImpressora = "epson tm"});
    // The angle brackets are plain text in the template, so "<d'água>" in the output proves that
    // this template did the printing.
    GravaArquivo(PreparaCaminho("fastreport/memo.fr3"), "modelo 1\ntitulo 5\n  texto 0 0 90 5 \"<[Frx01.forma]>\"");
    Imprime({.Memo = "d'água", .Titulo = "Extrato", .Modelo = "memo.fr3"});
    // Clicking Imprimir here adds no job, because the caller does the printing. The counts below
    // rely on that.
    Imprime({.Memo = "x", .Titulo = "Extrato", .ChamadorImprime = true});
    Imprime({.Arquivo = "extrato.txt", .Centrado = true, .Titulo = "Extrato do Cliente"});
    // Of the four calls, the first and second give the two documents, the third prints nothing,
    // and the centred one goes to the raw queue.
    ASSERT_EQ(impressoras_.Impressos.size(), 2);
    EXPECT_EQ(Lido(impressoras_.Impressos[0].Documento), "Extrato\nAção\n");
    EXPECT_EQ(Lido(impressoras_.Impressos[1].Documento), "<d'água>\n");
    // The raw job carries Latin-1 bytes, E7 for ç and E3 for ã, and ends its lines with \n\r.
    EXPECT_THAT(impressoras_.Fila->Trabalhos, ElementsAre("Extrato\n\rA\xE7\xE3o\n\r"));
    EXPECT_THROW(MostraMemo({.Arquivo = "falta.txt"}), TErro);
}

TEST_F(Textos, LineOutputEndsInTheTxtFolderWhenAskedOrWithoutAPrinter) {
    // The output stays open between calls: Abrir starts it, later calls add lines, and Fechar ends
    // it and, with Mostrar, displays it.
    ImprimeDos({.EmArquivo = true, .Linha = "um", .Abrir = true});
    ImprimeDos({.EmArquivo = true, .Linha = "dois"});
    robo_.Janela<TShowMemoForm>([](TShowMemoForm& form) {
        EXPECT_EQ(form.Memo->Texto(), "um\ndois");
        EXPECT_FALSE(BotaoDe(form, "Imprimir")->isEnabled());
    });
    ImprimeDos({.EmArquivo = true, .Fechar = true, .Mostrar = true});

    impressoras_.Fila->Recusa = true;
    ImprimeDos({.Linha = "três", .Abrir = true});
    // Queued after the opening call because the refusal is reported only when the output is
    // closed.
    robo_.Ok("não aceitou a impressão");
    ImprimeDos({.Fechar = true});

    // With a printer name that is not installed, the lines go to printdos.txt and a message names
    // the file.
    Impressoras.PrintDos.PrinterName = "Sumida";
    robo_.Ok("printdos.txt");
    ImprimeTexto("Genérica", 7, {"quatro"});
    EXPECT_THAT(LeLinhas(CaminhoPrograma("txt/printdos.txt")), ElementsAre("quatro"));
}

TEST_F(Textos, ReceiptsTakeMarkedSizesAndBreakPagesByKind) {
    ImprimeTexto("Bematech - MP4200TH", 7, {"TOTAL#$14", "123456789012345678901234567890#$10", "fim"});
    const TDocumento cupom = impressoras_.Impressos.at(0).Documento;
    // The #$ marks set the size and are not printed. The 30-character line wraps into 20 and 10,
    // so four lines come out.
    EXPECT_EQ(Lido(cupom), "TOTAL\n12345678901234567890\n1234567890\nfim\n");
    EXPECT_EQ(std::get<TOpTexto>(cupom.Paginas[0].Operacoes.front()).Fonte.Pontos, 14);
    // "fim" is the fourth line, so it starts three line heights down: 3 * 5.625 = 16.875. The
    // marked sizes 14 and 10 do not alter that step.
    EXPECT_EQ(std::get<TOpTexto>(cupom.Paginas[0].Operacoes.back()).Caixa.top(), 3 * 45 / 8.0);

    // The same 120 lines break differently by printer type. With equally filled pages, two pages
    // mean 60 to 119 lines each and three pages mean 40 to 59.
    for (const auto& [tipo, paginas] : {std::pair("EPSON TM-T20", 1), {"Elgin", 2}, {"Laser ou Deskjet", 3}}) {
        ImprimeTexto(tipo, 7, QStringList(120, "linha"));
        EXPECT_EQ(impressoras_.Impressos.back().Documento.TotalPaginas(), paginas) << tipo;
    }
    // For this type the text comes from txt/relg.txt, so the call throws while that file is
    // absent, and the lines passed in are ignored once it exists.
    EXPECT_THROW(ImprimeTexto("Procomp", 7, {}), TErro);
    GravaLinhas(PreparaCaminho("txt/relg.txt"), {"do arquivo"});
    ImprimeTexto("Procomp", 7, {"ignorada"});
    EXPECT_THAT(Lido(impressoras_.Impressos.back().Documento, 2), HasSubstr("do arquivo"));
}

}  // namespace
}  // namespace torvic
