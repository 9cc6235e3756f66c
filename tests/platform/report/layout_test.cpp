/*
 * Runs small report templates, written inline, through parsing, name checking and pagination, and
 * compares the resulting text page by page. Most tests go through Roda, which supplies up to two
 * data sources and one variable, and then through Texto, which turns the document into lines with
 * " | " between pieces side by side. Sizes are in millimetres, and the expected pages follow from
 * adding up strip heights against the paper height. Where text alone proves too little, a test
 * walks the drawing operations of the pages.
 */
#include <gmock/gmock.h>

#include "platform/imagem.h"
#include "platform/report/leiaute/conferencia.h"
#include "platform/report/leiaute/modelo.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/report/metrica.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

TDocumento Roda(const QString& modelo, std::shared_ptr<TDados> primeiro = {}, std::shared_ptr<TDados> segundo = {}) {
    TLayout layout = LeModelo(("modelo 1\n" + modelo).toUtf8(), "teste.fr3");
    layout.Dados = {{"Frx01", primeiro}, {"Frx02", segundo}};
    layout.Variaveis["Operador"] = "ANA";
    ConfereNomes(layout);
    return Prepara(layout);
}

// Pages count from 1. The default of 0 is for tests that compare the text of the whole document.
std::string Texto(const TDocumento& documento, int pagina = 0) {
    return TextoDoDocumento(documento, pagina).toStdString();
}

TEST(Expressao, WorksOutFieldsArithmeticAndMasks) {
    // "texto" holds a number as text, "nada" an empty date, and "estado" a value that itself looks
    // like a formula and must print as it stands.
    const auto linha = LinhaUnica({{"valor", 1234.5_rs},
                                   {"texto", "1234,5"},
                                   {"dia", TDataHora{{2024, 3, 5}, {9, 7, 1}}},
                                   {"hora", "08:30:00"},
                                   {"nada", TData()},
                                   {"estado", "[valor]"}});
    // 1234.5 under the mask 0 gives 1235, and 0.1 + 0.2 - 0.3 gives a plain 0 with no binary
    // remainder. In a mask, mm is the month unless it follows hh. Comparing text ignores case, so
    // estado equals '[VALOR]' and Se yields 2. A date is compared with quoted text as a date: 5
    // March is after 28 February, although "05" sorts before "28".
    const std::pair<const char*, const char*> casos[] = {
        {"[valor] [VALOR|#,##0.00] [texto|#,##0.000] [Frx01.valor|0]", "1234,5 1.234,50 1.234,500 1235"},
        {"[0.1 + 0.2 - 0.3] [2 + 3 * -4] [(2 + 3) * 4] [10 - 2 - 3] [1 / 0]", "0 -10 20 5 0"},
        {"[dia|DD/MM/AA] [dia|dd/mm/yy hh:mm] [dia|mm/yyyy] [hora|hh:mm] <[nada|dd/mm/yyyy]>",
         "05/03/24 05/03/24 09:07 03/2024 08:30 <>"},
        {"[Se(valor >= 1234.5 e nao nada, 'sim', 'não')] [Se(valor < 9 ou estado <> '[VALOR]', 1, 2)]", "sim 2"},
        {"[Se(dia > '28/02/2024', 'depois', 'antes')]", "depois"},
        {"[[ ] [estado] [Operador + '!'] [Operador.Operador]", "[ ] [valor] ANA! ANA"},
    };
    for (const auto& [texto, esperado] : casos)
        EXPECT_EQ(Texto(Roda(QString("titulo 5\n  texto 0 0 190 5 \"%1\"").arg(texto), linha)),
                  esperado + std::string("\n"));
}

TEST(Modelo, NamesTheFileAndLineOfAFault) {
    const std::pair<const char*, const char*> casos[] = {
        {"titulo 5\n\n  texto 0 0 9 5 \"a\" negrto", "teste.fr3, linha 4: opção desconhecida \"negrto\""},
        {"titulo 5 grande\n  caixa 0 0 9 5", "linha 2: opção desconhecida \"grande\""},
        {"titulo 5\n  texto 0 0 9 5 \"[a +]\"", "linha 3: Expressão inválida"},
        {"titulo 5\n  texto 0 0 9 \"a\"", "linha 3: número inválido"},
        {"linha 5", "linha 2: \"linha\" não cabe aqui"},
        {"titulo 5\n  texto 0 0 9 5 \"[sumiu]\"", "linha 3: Campo \"sumiu\" não encontrado"},
        {"titulo 5 se=\"0\"\n  texto 0 0 9 5 \"[Se(1, 2, Frx01.sumiu)]\"", "linha 3: Campo \"sumiu\""},
        {"detalhe Frx01 ordem=\"dia, sumiu desc\"", "linha 2: Campo \"sumiu\""},
        {"cabecalho 276.99\ntitulo 900", "linha 3: A faixa não cabe"},
        {"cabecalho 276.99 se=\"1\"\ntitulo 900", "linha 3: A faixa não cabe"},
        {"papel 15 297", "linha 2: as margens"},
        {"titulo 5\n  caixa 0 0 1 1\n  texto 0 0 9 5 \"[dia + 30]\"", "linha 4: Não é possível fazer contas com datas"},
        {"detalhe Frx01\n  fecho 5\n    texto 0 0 9 5 \"[Soma(dia)]\"", "linha 4: Não é possível fazer contas"},
        {"titulo 5\n  texto 0 0 9 5 \"[Conta()]\"\ndetalhe Frx01", "linha 3: Soma e Conta não valem no título"},
        {"titulo 5\n  qr 0 0 9 9 \"longo\"", "linha 3: O texto é longo demais"},
        {"titulo 5\n  figura 0 0 9 9 \"AAAA\"", "linha 3: figura inválida"},
        {"titulo 200\nsumario 200 se=\"PaginasTotal = 1\"", "linha 3: O que depende de PaginasTotal"},
        {"detalhe Frx07", "\"Frx07\", que não foram abertos"},
        {"papel 50 22\ntitulo 30\n  texto 0 0 9 5 \"a\" tamanho=20", "não cabe no tamanho do papel"},
    };
    // The 4000 letters are there to exceed what the qr case can hold.
    const auto dados = LinhaUnica({{"dia", TData(2024, 3, 5)}, {"longo", QString(4000, 'x')}});
    for (const auto& [modelo, mensagem] : casos)
        EXPECT_THAT([&] { Roda(modelo, dados); }, ThrowsMessage<TErro>(HasSubstr(mensagem)));
    EXPECT_THAT([] { LeModelo("<?xml version=\"1.0\"?>", "outro.fr3"); },
                ThrowsMessage<TErro>(HasSubstr("outro.fr3 não é um modelo de relatório")));
}

TEST(Modelo, OrdersItsRowsAndKnowsItsPageCountInAnyFormula) {
    // The order ignores case and accents: "bia" 10 comes before "BIA" 9 by falling value, and
    // "Érica" sorts before "FABIO". The empty name comes first.
    const auto titulos =
        DadosEmMemoria({"cliente", "valor"}, {{"BIA", 9}, {"Érica", 1}, {"bia", 10}, {"FABIO", 2}, {"", 3}});
    // Paper of 20 less a footer of 5 leaves room for three rows of 5, so five rows take two pages.
    const TDocumento documento = Roda(R"(papel 100 20
margens 0 0 0 0
detalhe Frx01 ordem="cliente, valor desc"
  linha 5
    texto 0 0 90 5 "[cliente][valor]"
rodape 5
  texto 0 0 30 5 "[PaginasTotal|000] [PaginasTotal - 1]"
  texto 40 0 30 5 "fim" se="Pagina = PaginasTotal"
)",
                                      titulos);
    // The first page already shows the final count, 002, in masks and in arithmetic alike.
    EXPECT_EQ(Texto(documento, 1), "3\nbia10\nBIA9\n002 1\n");
    EXPECT_EQ(Texto(documento, 2), "Érica1\nFABIO2\n002 1 | fim\n");
}

TEST(Modelo, HoldsAPictureAndAFontFamilyAndRunsWithoutData) {
    QImage figura(600, 400, QImage::Format_RGB32);
    figura.fill(Qt::red);
    // This template bypasses Roda, so it carries its own header line and no name check runs.
    TLayout layout = LeModelo(R"(modelo 1
fonte 9 familia="Liberation Serif"
detalhe Vendas onde="valor > 0"
  linha 30
    texto 0 0 90 5 "[nome] [Frx03.cidade] [Pagina]"
    barras 0 20 90 5 "codigo"
    figura 0 5 30 20 ")" + Codificada(figura, "bmp").toBase64() +
                                  '"',
                              "teste.fr3");
    // No table is given for Vendas or Frx03. With the sample data a field prints its own name, and
    // one row passes the filter on valor.
    UsaDadosDeExemplo(layout);
    const TDocumento documento = Prepara(layout);
    EXPECT_EQ(Texto(documento), "nome cidade 1\n");
    const std::vector<TOperacao>& operacoes = documento.Paginas.at(0).Operacoes;
    EXPECT_EQ(TMetrica::De(std::get<TOpTexto>(operacoes.front()).Fonte).Fonte().family(), "Liberation Serif");
    // The figure is written last in the template, hence the last operation. Encoding it as bmp
    // loses no pixel, so the images can be compared for equality.
    EXPECT_EQ(std::get<TOpImagem>(operacoes.back()).Imagem, figura);
}

TEST(Layout, GroupsTotalTheirOwnRowsAndRepeatTheirTitlesOverPages) {
    // "bia" belongs to the group of "BIA", and the row with 0 is filtered out before anything is
    // counted, which gives 3 rows and 60.
    const auto titulos = DadosEmMemoria(
        {"cliente", "valor"}, {{"ANA", 1}, {"BIA", 10}, {"bia", 20}, {"BIA", 30}, {"BIA", 0}, {"CRIS", 0.5_rs}});
    // Header and footer take 10 of the 30, leaving four strips of 5. After ANA's three strips one
    // is free, but a group title there would have no row below it, so BIA starts on page 2.
    const TDocumento documento = Roda(R"(papel 100 30
margens 0 0 0 0
cabecalho 5
  texto 0 0 90 5 "[Pagina]/[PaginasTotal]"
detalhe Frx01 onde="valor > 0"
  grupo "cliente"
    abertura 5 repete
      texto 0 0 90 5 "De [cliente]"
    fecho 5
      texto 0 0 90 5 "[cliente]: [Conta()], [Soma(valor)]"
  linha 5
    texto 0 0 90 5 "[Linha]. [valor]"
sumario 5
  texto 0 0 90 5 "Total [Soma(valor)|#,##0.00]"
rodape 5
  texto 0 0 90 5 "Até aqui [Soma(valor)]"
)",
                                      titulos);
    ASSERT_EQ(documento.TotalPaginas(), 4);
    EXPECT_EQ(Texto(documento, 1), "1/4\nDe ANA\n1. 1\nANA: 1, 1\nAté aqui 1\n") << "a title is never left alone";
    // The footer sums the rows printed so far, not those of its page: 1 + 10 + 20 + 30 = 61.
    EXPECT_EQ(Texto(documento, 2), "2/4\nDe BIA\n2. 10\n3. 20\n4. 30\nAté aqui 61\n");
    // The closing strip of BIA did not fit on page 2, so the repeated title comes with it. Row
    // numbers run on across groups.
    EXPECT_EQ(Texto(documento, 3), "3/4\nDe BIA\nBIA: 3, 60\nDe CRIS\n5. 0,5\nAté aqui 61,5\n");
    EXPECT_EQ(Texto(documento, 4), "4/4\nDe CRIS\nCRIS: 1, 0,5\nTotal 61,50\nAté aqui 61,5\n");
}

TEST(Layout, SubDetailsFollowTheirMasterAndForcedBreaksLeaveNoBlankPage) {
    // Inside the inner detail a bare name means the field of Frx02, so "- [nome]" prints y and not
    // A. The filter is worked out again for each master row.
    const TDocumento documento = Roda(R"(
detalhe Frx01
  linha 5
    texto 0 0 90 5 "[nome]"
  detalhe Frx02 onde="Frx02.id = Frx01.id"
    linha 5
      texto 0 0 90 5 "- [nome]"
    fecho 5 pagina_depois
      texto 0 0 90 5 "[Soma(valor)]"
)",
                                      DadosEmMemoria({"id", "nome"}, {{1, "A"}, {2, "B"}, {3, "C"}}),
                                      DadosEmMemoria({"id", "nome", "valor"}, {{3, "x", 5}, {1, "y", 7}, {3, "z", 6}}));
    ASSERT_EQ(documento.TotalPaginas(), 2);
    EXPECT_EQ(Texto(documento, 1), "A\n- y\n7\n");
    // B has no rows of its own, so it prints no closing strip and forces no break; C follows on
    // the same page. The break asked for after C's total opens no third page.
    EXPECT_EQ(Texto(documento, 2), "B\nC\n- x\n- z\n11\n");
}

TEST(Layout, ARowIsNotPartedFromTheNoteBelowIt) {
    // Five strips fit. After A and B with their notes one is left, enough for C but not for its
    // note, so both move on, although the note strip may be split.
    const TDocumento documento =
        Roda(R"(papel 100 25
margens 0 0 0 0
detalhe Frx01
  linha 5
    texto 0 0 90 5 "[nome]"
  linha 5 se="nota" divisivel
    texto 0 0 90 5 "- [nota]"
)",
             DadosEmMemoria({"nome", "nota"}, {{"A", "a"}, {"B", "b"}, {"C", "c"}, {"D", ""}, {"E", ""}, {"F", ""}}));
    ASSERT_EQ(documento.TotalPaginas(), 2);
    EXPECT_EQ(Texto(documento, 1), "A\n- a\nB\n- b\n");
    // An empty text counts as false in a condition, so D, E and F print no second strip.
    EXPECT_EQ(Texto(documento, 2), "C\n- c\nD\nE\nF\n") << "without a note a row takes the last line";
}

TEST(Layout, AMemoLongerThanAPageIsSplitWithoutLosingAWordAndPushesWhatIsBelow) {
    QStringList palavras;
    for (int i = 0; i < 2500; ++i) palavras.append(QString("palavra%1").arg(i));
    const TDocumento documento = Roda(R"(
titulo 12
  texto 0 0 120 4 "[memo]" cresce moldura
  texto 0 6 90 4 "FIM"
)",
                                      LinhaUnica({{"memo", palavras.join(' ')}}));
    EXPECT_GT(documento.TotalPaginas(), 3);
    // Line and page breaks collapse into single blanks, so a lost, repeated or cut word would
    // show. FIM comes last because the growing box above pushes it down.
    EXPECT_EQ(TextoDoDocumento(documento).simplified(), palavras.join(' ') + " FIM");
    for (const TPagina& pagina : documento.Paginas) {
        for (const TOperacao& op : pagina.Operacoes) {
            const auto* texto = std::get_if<TOpTexto>(&op);
            if (!texto) continue;
            // The margins, with a little slack for rounding.
            EXPECT_TRUE(QRectF(10, 9.9, 120.01, 277.5).contains(texto->Caixa));
            // The lines are measured again with their own font, since a box of the right width
            // does not prove that its text fits.
            for (const QStringView linha : texto->Linhas()) EXPECT_LE(TMetrica::De(texto->Fonte).Largura(linha), 120);
        }
    }
}

TEST(Layout, ANarrowBoxCutsWordsButNeverDigits) {
    // A name may end in an ellipsis, but a cut amount would read as another amount. Digits
    // therefore run past the box, even in a text mixed with words.
    const TDocumento documento = Roda(R"(
titulo 5
  texto 0 0 10 4 "[nome]"
  texto 20 0 10 4 "[valor|#,##0.00]" cresce
  texto 40 0 15 4 "Total [valor|#,##0.00]"
)",
                                      LinhaUnica({{"nome", "Comercial Bahiana"}, {"valor", 1234567.89_rs}}));
    EXPECT_EQ(Texto(documento), "Com… | 1.234.567,89 | Total 1.234.567,89\n");
}

}  // namespace
}  // namespace torvic
