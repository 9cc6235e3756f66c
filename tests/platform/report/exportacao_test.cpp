/*
 * Exports one prepared report to PDF, text, HTML, spreadsheet and pictures, and prints it, then
 * reads the results back to see what survived each format. The fixture builds the document once
 * per test in a temporary folder; a few tests replace its pages with a smaller layout. Export
 * takes the finished document, not the layout, so page numbers and totals are already settled by
 * then. The last tests cover failure: a broken export must raise an error and leave the earlier
 * file as it was.
 */
#include "platform/report/exportacao.h"

#include <gmock/gmock.h>
#include <zip.h>

#include <QTemporaryDir>

#include "platform/report/grafico.h"
#include "platform/report/impressao.h"
#include "platform/report/leiaute/modelo.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/processo.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class Exportacao : public testing::Test {
protected:
    Exportacao() {
        // Each detail row begins a page, so three rows give three pages with the header on each,
        // and the summary follows the last row with 1234.5 + 2 + 3 = 1239.5.
        TLayout layout = LeModelo(R"(modelo 1
papel 297 210
cabecalho 50
  imagem 0 0 20 10 "Logo"
  texto 30 0 100 5 "Relação <TOTAL GERAL> [Pagina]"
  barras 30 10 120 13 "'01234567899876543210'"
  qr 170 5 30 30 "'PIX 0002 abc'"
detalhe Frx01
  linha 5 pagina_antes
    texto 0 0 30 4 "[codigo]"
    texto 40 0 30 4 "[dia]"
    texto 80 0 30 4 "[valor|#,##0.00]" direita
sumario 5
  texto 60 0 50 4 "[Soma(valor)|#,##0.00]" direita
)",
                                  "teste.fr3");
        QImage logo(4, 2, QImage::Format_RGB32);
        logo.fill(Qt::red);
        layout.Variaveis["Logo"] = logo;
        // Values that are easily spoiled on the way out: leading zeros, a text that looks like a
        // formula, and empty dates.
        layout.Dados["Frx01"] = DadosEmMemoria({"codigo", "dia", "valor"},
                                               {{"007", TData(2024, 3, 15), 1234.5_rs}, {"=B", {}, 2}, {"C", {}, 3}});
        documento_ = Prepara(layout);
    }

    QString Caminho(const QString& nome) const { return pasta_.filePath(nome); }
    std::string Conteudo(const QString& nome) const { return LeArquivo(Caminho(nome)).toStdString(); }

    /// The XML of the exported sheet.
    std::string Planilha() const {
        // An xlsx is a zip archive, so the sheet is taken straight from its entry. The buffer
        // holds 64 KB and is cut to the bytes read; a file that does not open as a zip gives an
        // empty string, which fails the caller's expectation. The archive is closed without
        // changes.
        ExportaPlanilha(documento_, Caminho("a.xlsx"));
        zip_t* zip = zip_open(QFile::encodeName(Caminho("a.xlsx")), ZIP_RDONLY, nullptr);
        if (!zip) return {};
        std::string folha(1 << 16, '\0');
        zip_file_t* entrada = zip_fopen(zip, "xl/worksheets/sheet1.xml", 0);
        folha.resize(zip_fread(entrada, folha.data(), folha.size()));
        zip_fclose(entrada);
        zip_discard(zip);
        return folha;
    }

    QTemporaryDir pasta_;
    TDocumento documento_;
};

TEST_F(Exportacao, PdfHasRealTextThePaperAndScannableCodes) {
    const QString pdf = Caminho("a.pdf");
    ExportaPdf(documento_, pdf);
    EXPECT_EQ(PaginasDoPdf(pdf), 3);
    EXPECT_EQ(PapelDoPdf(pdf), QSize(297, 210));
    EXPECT_THAT(TextoDoPdf(pdf, 1).toStdString(),
                AllOf(HasSubstr("Relação <TOTAL GERAL> 1"), HasSubstr("007 15/03/2024 1.234,50")));
    EXPECT_THAT(CodigosDoPdf(pdf, 2), ElementsAre("01234567899876543210", "PIX 0002 abc"));

    // The range is cut at the last page, so 2 to 9 gives pages 2 and 3, and they keep their own
    // numbers.
    ExportaPdf(documento_, pdf, {.Paginas = {2, 9}});
    EXPECT_EQ(PaginasDoPdf(pdf), 2);
    EXPECT_THAT(TextoDoPdf(pdf, 1).toStdString(), HasSubstr("GERAL> 2"));
}

TEST_F(Exportacao, TextLosesOnlyAccentsAndEmptyLines) {
    ExportaTexto(documento_, Caminho("a.txt"));
    const QStringList linhas = LeLinhas(Caminho("a.txt"));
    // Three headers, three rows and the total; the blank space between them on the page leaves no
    // lines.
    ASSERT_EQ(linhas.size(), 7);
    EXPECT_EQ(linhas[0].trimmed(), "Relacao <TOTAL GERAL> 1");
    EXPECT_EQ(linhas[1].simplified(), "007 15/03/2024 1.234,50");
    EXPECT_EQ(linhas[1].size(), linhas[3].size()) << "amounts end in one column";
}

TEST_F(Exportacao, HtmlEscapesTextAndSavesEachPictureOnce) {
    // Both pages show the logo but share one picture file. The space in its name is written as %20
    // in the link, while the file keeps the space.
    ExportaHtml(documento_, Caminho("a b.htm"), {.Paginas = {1, 2}});
    EXPECT_THAT(Conteudo("a b.htm"), AllOf(HasSubstr("Relação &lt;TOTAL GERAL&gt; 2"), Not(HasSubstr("GERAL&gt; 3")),
                                           HasSubstr("src=\"a%20b-img1.jpg\"")));
    EXPECT_THAT(QDir(pasta_.path()).entryList(QDir::Files), ElementsAre("a b-img1.jpg", "a b.htm"));
}

TEST_F(Exportacao, SpreadsheetHasNumbersAsNumbersAndTheHeaderOnce) {
    const std::string folha = Planilha();
    // 45366 is the spreadsheet's day number for 15/03/2024. The code 007 and =B go in as text, so
    // the zeros stay and no formula arises. Row 1 is the header, and C5 is the total.
    for (const char* celula : {"r=\"A2\"[^>]*><is><t>007<", "r=\"B2\"[^>]*><v>45366<", "r=\"C2\"[^>]*><v>1234.5<",
                               "r=\"A3\"[^>]*><is><t>=B<", "r=\"C4\"[^>]*><v>3<", "r=\"C5\"[^>]*><v>1239.5<"})
        EXPECT_THAT(folha, testing::ContainsRegex(celula));
    EXPECT_THAT(folha, AllOf(HasSubstr("GERAL&gt; 1"), Not(HasSubstr("GERAL&gt; 2"))));
}

TEST_F(Exportacao, ABlankColumnDoesNotShiftTheSpreadsheetsTitles) {
    documento_ = Prepara(LeModelo(R"(modelo 1
cabecalho 5
  texto 0 0 30 4 "Nome"
  texto 40 0 30 4 "NF"
  texto 80 0 30 4 "Valor" direita
titulo 5
  texto 0 0 30 4 "LOJA"
  texto 80 0 30 4 "[12]" direita
)",
                                  "teste.fr3"));
    // Nothing is printed under NF, yet column B must stay, or Valor and its 12 would move to B.
    EXPECT_THAT(Planilha(), AllOf(testing::ContainsRegex("r=\"C1\"[^>]*><is><t>Valor<"),
                                  testing::ContainsRegex("r=\"C2\"[^>]*><v>12<")));
}

TEST_F(Exportacao, TheSpreadsheetsColumnsHoldTheirLongestFigure) {
    documento_ = Prepara(LeModelo(R"(modelo 1
titulo 5
  texto 0 0 12 4 "[1234567.89|#,##0.00]" direita
  texto 12 0 40 4 "[1|#,##0.00]" direita
  texto 52 0 12 4 "A company with a long name"
  texto 64 0 12 4 "B"
)",
                                  "teste.fr3"));
    const std::string folha = Planilha();
    std::vector<int> larguras;
    // The 8 is the length of the searched text, so the number starts right after it; stoi drops
    // the decimals.
    for (size_t i = 0; (i = folha.find(" width=\"", i)) != std::string::npos; ++i)
        larguras.push_back(std::stoi(folha.substr(i + 8)));
    // The first figure, 1.234.567,89, has 12 characters and needs more room than its 12 mm give.
    // The second column keeps the width it has on paper although 1,00 is short, and a long text
    // does not widen the third.
    EXPECT_THAT(larguras, ElementsAre(testing::Ge(13), testing::Ge(29), testing::Le(10), testing::_));
}

TEST_F(Exportacao, AChartIsAPictureInTheSpreadsheet) {
    TQuadro grafico = DesenhaGrafico(
        {.Tipo = TTipoGrafico::Linhas, .Titulo = "Vendas", .Rotulos = {"Jan", "Fev"}, .Series = {{"Total", {1, 2}}}},
        {200, 100});
    documento_.Paginas = {{.Operacoes = std::move(grafico.Operacoes)}};
    // The labels are drawn into the picture, so Jan must not turn up as a cell.
    EXPECT_THAT(Planilha(), AllOf(HasSubstr("<drawing "), Not(HasSubstr("Jan"))));
}

TEST_F(Exportacao, PicturesOfALongerEarlierReportGo) {
    const auto nome = [&](int pagina) { return Caminho(QString("p%1.jpg").arg(pagina)); };
    ExportaImagens(documento_, nome);
    documento_.Paginas.resize(1);
    ExportaImagens(documento_, nome);
    // The second export has one page and must remove p2 and p3, or they would pass for part of the
    // new report.
    EXPECT_THAT(QDir(pasta_.path()).entryList(QDir::Files), ElementsAre("p1.jpg"));
    // 297 by 210 mm at 150 dots per inch.
    EXPECT_EQ(QImage(nome(1)).size(), QSize(1754, 1240));
}

TEST_F(Exportacao, AFailureIsReportedAndLeavesTheEarlierFile) {
    for (const auto exporta : {ExportaPdf, ExportaHtml, ExportaHtmlDeImagens, ExportaTexto, ExportaPlanilha}) {
        GravaArquivo(Caminho("antigo"), "antes");
        // Progresso throws partway through the export, so the target must not be replaced before
        // the new file is complete. The file is written anew for each exporter.
        EXPECT_THROW(exporta(documento_, Caminho("antigo"), {.Progresso = [](int, int) { throw TErro("parou"); }}),
                     TErro);
        EXPECT_EQ(Conteudo("antigo"), "antes");
        // The folder in this path is a plain file, so nothing can be created there.
        EXPECT_THROW(exporta(documento_, Caminho("antigo/dentro"), {}), TErro);
    }
    EXPECT_THROW(ImprimeDocumento(documento_, {.Impressora = "não instalada"}), TErro);
}

TEST_F(Exportacao, APrintJobReachesTheSpoolerAndItsRefusalIsAFailure) {
    GravaArquivo(Caminho("lp"), "#!/bin/sh\necho \"$@\" >\"$0.args\"; cat >\"$0.pdf\"; [ \"$3\" = Laser ]\n");
    TornaExecutavel(Caminho("lp"));
    const QByteArray antes = qgetenv("PATH");
    const auto restaura = qScopeGuard([&] { qputenv("PATH", antes); });
    // The temporary folder goes first, so this lp is found before a real one; the guard puts PATH
    // back even if the test fails.
    qputenv("PATH", Caminho("").toUtf8() + ':' + antes);

    ImprimeDocumento(documento_, {.Impressora = "Laser", .Nome = "a; b", .Paginas = {2, 3}, .Copias = 4});
    // The semicolon in the job's name arrives as plain text. The page range is not among the
    // arguments because the document sent already holds just pages 2 and 3, as the next check
    // shows.
    EXPECT_EQ(Conteudo("lp.args"), "-s -d Laser -n 4 -o collate=true -o media=A4 -o landscape -t a; b\n");
    EXPECT_EQ(PaginasDoPdf(Caminho("lp.pdf")), 2);
    EXPECT_THROW(ImprimeDocumento(documento_, {.Impressora = "Parada"}), TErro);
}

}  // namespace
}  // namespace torvic
