/*
 * Prints formatted text, given as HTML or RTF, through a one-box contract template and inspects
 * the drawing operations that come out. Contrato builds the document and Todas picks the
 * operations of one type, so fonts, colours, positions and pictures can be checked apart from the
 * plain text. The same expectations serve both formats, which keeps the two readers in step.
 */
#include "platform/report/texto_formatado.h"

#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "platform/formatado/documento.h"
#include "platform/formatado/figura.h"
#include "platform/imagem.h"
#include "platform/report/exportacao.h"
#include "platform/report/leiaute/modelo.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

// FIM stands just below the rich box, so its place in the output tells whether the box pushed it
// down as it grew. The strip must be divisible for a contract longer than a page.
TDocumento Contrato(const QString& clausulas) {
    TLayout layout = LeModelo(R"(modelo 1
titulo 12 divisivel
  rico 0 0 190 5 "[texto]"
  texto 0 7 90 5 "FIM"
)",
                              "contrato.fr3");
    layout.Dados["Frx01"] = LinhaUnica({{"texto", clausulas}});
    return Prepara(layout);
}

// Copies the operations in page order and, within a page, in drawing order; the tests rely on this
// when they index the result.
template <class T>
std::vector<T> Todas(const TDocumento& documento) {
    std::vector<T> achadas;
    for (const TPagina& pagina : documento.Paginas)
        for (const TOperacao& op : pagina.Operacoes)
            if (const T* achada = std::get_if<T>(&op)) achadas.push_back(*achada);
    return achadas;
}

// At 96 dots per inch this is one inch wide, or 25.4 mm.
QImage Vermelha() {
    QImage figura(96, 48, QImage::Format_RGB32);
    figura.fill(Qt::red);
    return figura;
}

TEST(TextoFormatado, PrintsHtmlAndRtfWithTheSameFormatting) {
    const QString html =
        "<p align=center style=\"font-family:'Times New Roman'; font-size:24px\">Título</p>"
        "<p>Pagar <b>hoje</b> <i><u><font color=red>à vista</font></u></i></p><p><img src=\"" +
        FiguraEmbutida(Vermelha()).name() + "\"></p>";
    // Mirrors the HTML in RTF units: fs36 is in half points, so 18 points, the same as 24px, and
    // 1440 twips make the one-inch width. The question mark after u224 is a fallback for old
    // readers and must not print, and the nonshppict copy must not yield a second picture.
    const QString rtf =
        R"({\rtf1\ansi\deff0{\fonttbl{\f0\fswiss Arial;}{\f1{\*\panose 02}Times New Roman;}}{\colortbl ;\red255\green0\blue0;})"
        R"({\*\generator x;}\pard\qc{\f1\fs36 T\'edtulo}\par\pard Pagar \b hoje\b0  {\i\ul\cf1\u224? vista}\par)"
        R"({\*\shppict{\pict\pngblip\picwgoal1440\pichgoal720 )" +
        Codificada(Vermelha(), "png").toHex() + R"(}}{\nonshppict{\pict\wmetafile8 00}}\par})";
    for (const QString& texto : {html, rtf}) {
        SCOPED_TRACE(texto.left(6).toStdString());
        EXPECT_EQ(TextoSemFormatacao(texto), "Título\nPagar hoje à vista\n");
        const TDocumento documento = Contrato(texto);
        ASSERT_EQ(TextoDoDocumento(documento), "Título\nPagar | hoje | à vista\nFIM\n");
        EXPECT_THAT(DefeitosDoDocumento(documento), testing::IsEmpty());
        const auto trechos = Todas<TOpTexto>(documento);
        // The box is 190 wide and starts at the margin of 10, so its centre lies at 10 + 95 = 105.
        EXPECT_NEAR(trechos[0].Caixa.center().x(), 105, 0.2);
        EXPECT_EQ(trechos[0].Fonte, (TFonte{.Pontos = 18, .Familia = TFamilia("Times New Roman")}));
        EXPECT_FALSE(trechos[1].Fonte.Negrito);
        EXPECT_TRUE(trechos[2].Fonte.Negrito);
        EXPECT_NEAR(trechos[2].Caixa.left() - trechos[1].Caixa.right(), 0.88, 0.1) << "one blank";
        const TFonte& ultima = trechos[3].Fonte;
        EXPECT_TRUE(ultima.Italico && ultima.Sublinhado && !ultima.Negrito && ultima.Cor == 0xffff0000);
        const auto figuras = Todas<TOpImagem>(documento);
        ASSERT_EQ(figuras.size(), 1);
        EXPECT_NEAR(figuras[0].Caixa.width(), 25, 1);
        EXPECT_LT(figuras[0].Caixa.bottom(), trechos[4].Caixa.top());
    }
    // A lone "<" does not make a text HTML.
    EXPECT_EQ(TextoSemFormatacao("1 < 2"), "1 < 2");
    // Escaped braces are text. What follows the brace that closes the document is dropped, even
    // when it opens a group that never ends.
    EXPECT_EQ(TextoSemFormatacao(R"({\rtf1 a \{b\}}}} sobra {\pict)"), "a {b}");
}

TEST(TextoFormatado, RunsOverPagesWithoutLosingAWordOrLeavingTheMargins) {
    QString html = "<h2 align=center>CONTRATO</h2><ol><li>primeira</li><li>segunda</li></ol>";
    QString palavras = "CONTRATO 1. primeira 2. segunda ";
    // Forty paragraphs of 90 numbered words, every other one justified, with a picture after each.
    // Numbering makes each word unique, so a loss or a swap shows.
    for (int paragrafo = 0; paragrafo < 40; ++paragrafo) {
        html += paragrafo % 2 ? "<p align=justify>" : "<p>";
        for (int i = 0; i < 90; ++i) {
            const QString palavra = QString("cláusula%1 ").arg(paragrafo * 90 + i);
            // One word in seven changes weight and size, and its blank lies inside the bold part,
            // so blanks are tested across changes of font.
            html += i % 7 == 3 ? "<b style='font-size:11pt'>" + palavra + "</b>" : palavra;
            palavras += palavra;
        }
        html += "</p><p><img src=\"" + FiguraEmbutida(Vermelha()).name() + "\"></p>";
    }
    const TDocumento documento = Contrato(html);
    SalvaPng(documento, "texto_formatado");
    EXPECT_GT(documento.TotalPaginas(), 4);
    // Bars mark the joints between differently formatted pieces and go away before comparing.
    EXPECT_EQ(TextoDoDocumento(documento).remove('|').simplified(), palavras + "FIM");
    const QRectF corpo(9.9, 9.8, 190.3, 277.6);
    for (const TOpTexto& op : Todas<TOpTexto>(documento))
        ASSERT_TRUE(corpo.contains(op.Caixa)) << op.Texto.toStdString();
    for (const TOpImagem& op : Todas<TOpImagem>(documento)) ASSERT_TRUE(corpo.contains(op.Caixa));

    const QTemporaryDir pasta;
    ExportaPdf(documento, pasta.filePath("a.pdf"));
    // cláusula3 is bold between two plain words; the text must still come out of the PDF with
    // single blanks.
    EXPECT_THAT(TextoDoPdf(pasta.filePath("a.pdf"), 1).toStdString(),
                testing::HasSubstr("cláusula2 cláusula3 cláusula4"));
}

TEST(TextoFormatado, LoadsNothingThatTheTextNames) {
    const QTemporaryDir pasta;
    // Both files exist and can be read, so an attempt to load them would show as a picture or as
    // bold text.
    Vermelha().save(pasta.filePath("a.png"));
    GravaArquivo(pasta.filePath("a.css"), "p { font-weight: bold }");
    const TDocumento documento =
        Contrato(QString("<html><head><link rel=stylesheet type='text/css' href='file://%1/a.css'></head>"
                         "<body><p>texto<img src='%1/a.png'><img src='file://%1/a.png'></p>")
                     .arg(pasta.path()));
    EXPECT_THAT(Todas<TOpImagem>(documento), testing::IsEmpty());
    EXPECT_FALSE(Todas<TOpTexto>(documento).at(0).Fonte.Negrito);
}

}  // namespace
}  // namespace torvic
