#include <gmock/gmock.h>

#include "platform/report/leiaute/modelo.h"
#include "platform/report/metrica.h"
#include "platform/report/texto_rico.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

TDocumento Roda(const QString& modelo, std::shared_ptr<TDados> primeiro = {}, std::shared_ptr<TDados> segundo = {}) {
    TLayout layout = LeModelo(("modelo 1\n" + modelo).toUtf8(), "teste.fr3");
    layout.Dados = {{"Frx01", primeiro}, {"Frx02", segundo}};
    layout.Variaveis["Operador"] = "ANA";
    return Prepara(layout);
}

std::string Texto(const TDocumento& documento, int pagina = 0) {
    return TextoDoDocumento(documento, pagina).toStdString();
}

TEST(Expressao, WorksOutFieldsArithmeticAndMasks) {
    const auto linha = LinhaUnica({{"valor", 1234.5_rs},
                                   {"texto", "1234,5"},
                                   {"dia", TDataHora{{2024, 3, 5}, {9, 7, 1}}},
                                   {"hora", "08:30:00"},
                                   {"nada", TData()},
                                   {"estado", "[valor]"}});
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
        {"titulo 5\n  texto 0 0 9 5 \"[sumiu]\"", "Campo \"sumiu\" não encontrado"},
        {"detalhe Frx07", "\"Frx07\", que não foram abertos"},
        {"papel 50 22\ntitulo 30\n  texto 0 0 9 5 \"a\" tamanho=20", "não cabe no tamanho do papel"},
    };
    for (const auto& [modelo, mensagem] : casos)
        EXPECT_THAT([&] { Roda(modelo); }, ThrowsMessage<TErro>(HasSubstr(mensagem)));
    EXPECT_THAT([] { LeModelo("<?xml version=\"1.0\"?>", "outro.fr3"); },
                ThrowsMessage<TErro>(HasSubstr("outro.fr3 não é um modelo de relatório")));
}

TEST(Layout, GroupsTotalTheirOwnRowsAndRepeatTheirTitlesOverPages) {
    const auto titulos = DadosEmMemoria(
        {"cliente", "valor"}, {{"ANA", 1}, {"BIA", 10}, {"bia", 20}, {"BIA", 30}, {"BIA", 0}, {"CRIS", 0.5_rs}});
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
    EXPECT_EQ(Texto(documento, 2), "2/4\nDe BIA\n2. 10\n3. 20\n4. 30\nAté aqui 61\n");
    EXPECT_EQ(Texto(documento, 3), "3/4\nDe BIA\nBIA: 3, 60\nDe CRIS\n5. 0,5\nAté aqui 61,5\n");
    EXPECT_EQ(Texto(documento, 4), "4/4\nDe CRIS\nCRIS: 1, 0,5\nTotal 61,50\nAté aqui 61,5\n");
}

TEST(Layout, SubDetailsFollowTheirMasterAndForcedBreaksLeaveNoBlankPage) {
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
    EXPECT_EQ(Texto(documento, 2), "B\nC\n- x\n- z\n11\n");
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
    EXPECT_EQ(TextoDoDocumento(documento).simplified(), palavras.join(' ') + " FIM");
    for (const TPagina& pagina : documento.Paginas) {
        for (const TOperacao& op : pagina.Operacoes) {
            const auto* texto = std::get_if<TOpTexto>(&op);
            if (!texto) continue;
            EXPECT_TRUE(QRectF(10, 9.9, 120.01, 277.5).contains(texto->Caixa));
            for (const QStringView linha : texto->Linhas()) EXPECT_LE(TMetrica::De(texto->Fonte).Largura(linha), 120);
        }
    }
}

TEST(Layout, ANarrowBoxCutsWordsButNeverDigits) {
    const TDocumento documento = Roda(R"(
titulo 5
  texto 0 0 10 4 "[nome]"
  texto 20 0 10 4 "[valor|#,##0.00]" cresce
)",
                                      LinhaUnica({{"nome", "Comercial Bahiana"}, {"valor", 1234567.89_rs}}));
    EXPECT_EQ(Texto(documento), "Comer | 1.234.567,89\n");
}

TEST(TextoRico, KeepsOnlyTheWords) {
    EXPECT_EQ(
        TextoSemFormatacao(R"({\rtf1\ansi{\fonttbl{\f0 Arial;}}{\*\generator x;}\b Aten\'e7\u227?o\b0\par a \{b\}})"),
        "Atenção\na {b}");
    EXPECT_EQ(TextoSemFormatacao("<p>a <b>b</b></p><p>c</p>"), "a b\nc");
    EXPECT_EQ(TextoSemFormatacao("1 < 2"), "1 < 2");
}

}  // namespace
}  // namespace torvic
