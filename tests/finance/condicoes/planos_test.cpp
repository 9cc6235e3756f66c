/*
 * Checks how a total is split into plan rows, on dated terms or on a card, and the interest and
 * document numbers of such rows. The plan tables hold generators, closures over the terms that are
 * run only in the loop, with a document, a total and the fixed date Hoje. Their rows are compared
 * as text, and a refusal by the control it names.
 */
#include "finance/condicoes/planos.h"

#include <gmock/gmock.h>

#include "core/recusa.h"
#include "platform/texto.h"
#include "support/qstring_legivel.h"

namespace torvic {
namespace {

const TData Hoje{2024, 3, 15};
// VISA has only a fee of 3%; DEBITO has 2,5% and a term of 30 days, so 100 on it today becomes
// 97,5 due on 14/04/2024.
const TFormasDePagamento Formas{{ChaveDoNome("VISA"), {3}}, {ChaveDoNome("DEBITO"), {2.5_rs, 30}}};

using TGerador = std::function<TParcelasAPagar(const TBaseDoPlano&)>;

TGerador APrazo(TTermosAPrazo termos) {
    termos.Forma = "BOLETO";
    return [termos](const TBaseDoPlano& base) { return PagamentoPreDatado(base, termos); };
}

TGerador NoCartao(TTermosDoCartao termos) {
    termos.NumeroCartao = "4111";
    return [termos](const TBaseDoPlano& base) { return PagamentoCartaoPre(base, termos, Formas); };
}

TEntradaDoPlano Entrada(TMoeda valor, TData data = Hoje, const QString& forma = "CHEQUE") {
    return {valor, data, forma};
}

TEST(Planos, ShareTheTotalAmongTheirRows) {
    // Monthly dates count from the first one, so 31/01 gives 29/02 and then 31/03, not 29/03. A
    // zero in a list of days is skipped: {30, 0, 90, 91} makes three rows, four with the entry,
    // and 200 is cut to 66,66 twice with 66,68 for the last. On VISA, 140 less the entry of 40
    // leaves 100, the fee makes it 97, and the shares are 32,33, 32,33 and 32,34.
    const struct {
        TMoeda Total;
        TGerador Gera;
        /// Document, due date, value, value paid, form and history.
        QStringList Linhas;
        // Takes the suffix off the rows made from a list of days; the plan by frequency keeps F01
        // to F03 even when this is set, and the card's entry keeps its F01.
        bool DocumentoUnico = false;
    } casos[] = {
        {200,
         APrazo({.DataContagem = Hoje, .Parcelas = 3, .Frequencia = 30, .Dias = {5}}),
         {"N-F01|14/04/2024|66,67|0|BOLETO|Pag. Pré, Prestação 01/03 Ref.:N",
          "N-F02|14/05/2024|66,67|0|BOLETO|Pag. Pré, Prestação 02/03 Ref.:N",
          "N-F03|13/06/2024|66,66|0|BOLETO|Pag. Pré, Prestação 03/03 Ref.:N"},
         true},
        // Rounded up to 0,02, three would leave nothing for the last.
        {0.06_rs,
         APrazo({.DataContagem = Hoje, .Parcelas = 4, .IncrementarMes = true}),
         {"N-F01|15/04/2024|0,01|0|BOLETO|Pag. Pré, Prestação 01/04 Ref.:N",
          "N-F02|15/05/2024|0,01|0|BOLETO|Pag. Pré, Prestação 02/04 Ref.:N",
          "N-F03|15/06/2024|0,01|0|BOLETO|Pag. Pré, Prestação 03/04 Ref.:N",
          "N-F04|15/07/2024|0,03|0|BOLETO|Pag. Pré, Prestação 04/04 Ref.:N"}},
        {700,
         APrazo({.Entrada = Entrada(100), .DataContagem = {2024, 1, 31}, .Parcelas = 2, .IncrementarMes = true}),
         {"N-F01|15/03/2024|100|100|CHEQUE|Pag. entrada Ref.:N",
          "N-F02|29/02/2024|300|0|BOLETO|Pag. Pré, Prestação 02/03 Ref.:N",
          "N-F03|31/03/2024|300|0|BOLETO|Pag. Pré, Prestação 03/03 Ref.:N"}},
        {210,
         APrazo({.Entrada = Entrada(10, Hoje + 1), .DataContagem = Hoje, .Parcelas = 9, .Dias = {30, 0, 90, 91}}),
         {"N-F01|16/03/2024|10|0|CHEQUE|Pag. à vista entrada Ref.:N",
          "N-F02|14/04/2024|66,66|0|BOLETO|Pag. Pré, Prestação 02/04 Ref.:N",
          "N-F03|13/06/2024|66,66|0|BOLETO|Pag. Pré, Prestação 03/04 Ref.:N",
          "N-F04|14/06/2024|66,68|0|BOLETO|Pag. Pré, Prestação 04/04 Ref.:N"}},
        {100,
         APrazo({.Entrada = Entrada(10), .DataContagem = Hoje, .Dias = {30}}),
         {"N|15/03/2024|10|10|CHEQUE|Pag. à vista Entrada Ref.:N",
          "N|14/04/2024|90|0|BOLETO|Pag. Pré, Prestação 2/2 Ref.:N"},
         true},
        {100, APrazo({.Entrada = Entrada(100), .Dias = {30}}), {"N-F01|15/03/2024|100|100|CHEQUE|Pag. à vista Ref.:N"}},
        {100, APrazo({.Entrada = Entrada(0, Hoje + 5)}), {"N-F01|20/03/2024|100|0|BOLETO|Pag. pré datado Ref.:N"}},
        {100, NoCartao({.Entrada = Entrada(100, Hoje, "debito")}), {"N-F01|14/04/2024|97,5|0|debito|Pg Cartão Ref.:N"}},
        {140,
         NoCartao({.Entrada = Entrada(40), .Cartao = "VISA", .DataContagem = Hoje, .Dias = {0, 30, 60, 90}}),
         {"N-F01|15/03/2024|40|40|CHEQUE|Ent Ct Pré Ref.:N", "N|14/04/2024|32,33|0|VISA|Ct Pré Parcela 2/4 Ref.:N",
          "N|14/05/2024|32,33|0|VISA|Ct Pré Parcela 3/4 Ref.:N", "N|13/06/2024|32,34|0|VISA|Ct Pré Parcela 4/4 Ref.:N"},
         true},
    };
    for (const auto& caso : casos) {
        QStringList linhas;
        for (const TParcelaAPagar& p : caso.Gera({"N", caso.Total, Hoje, caso.DocumentoUnico})) {
            linhas << QStringList{p.Documento,        Texto(p.DataVencimento), Texto(p.ValorPrevisto),
                                  Texto(p.ValorReal), p.FormaPagamento,        p.Historico}
                          .join('|');
        }
        EXPECT_EQ(linhas, caso.Linhas);
    }
}

TEST(Planos, OfACardAddUpToWhatItsFeeLeavesOfTheTotal) {
    std::vector<int> dias(60);
    std::iota(dias.begin(), dias.end(), 1);
    const TFormasDePagamento formas{{ChaveDoNome("VISA"), {3.5_rs}}};
    const TParcelasAPagar parcelas =
        PagamentoCartaoPre({"N", 2000, Hoje}, {.Cartao = "VISA", .DataContagem = Hoje, .Dias = dias}, formas);
    // The fee of 3,5% on 2000 is 70, which leaves 1930. A sixtieth of that is 32,1666..., so equal
    // rows in whole cents cannot add up to it.
    EXPECT_EQ(TotalPrevisto(parcelas), 1930);
    for (const TParcelaAPagar& p : parcelas) EXPECT_EQ(p.ValorPrevisto, p.ValorPrevisto.Truncada());
}

TEST(Planos, AreRefusedAtTheControlAtFault) {
    // The total is 100: an entry of 10 leaves 90 without a term, and 100,01 exceeds it. An unknown
    // card is refused at one control as the plan's card and at another as the form of the entry.
    const std::pair<TGerador, const char*> casos[] = {
        {APrazo({.Entrada = Entrada(10)}), "P1"},
        {APrazo({.Entrada = Entrada(100.01_rs)}), "Entrada"},
        {APrazo({.Entrada = Entrada(10, {})}), "DataEntrada"},
        {APrazo({.Entrada = Entrada(10, Hoje, "")}), "CbFormaEntrada"},
        {APrazo({.Parcelas = 2, .Frequencia = 30}), "DataContagem"},
        {NoCartao({.Cartao = "VISA", .DataContagem = Hoje}), "CartaoP1"},
        {NoCartao({.Cartao = "OUTRO", .DataContagem = Hoje, .Dias = {30}}), "NomeCartaoPre"},
        {NoCartao({.Entrada = Entrada(100, Hoje, "OUTRO")}), "CartaoPreEntrada"},
        {NoCartao({.Entrada = Entrada(101)}), "ValorEntradaCartao"},
    };
    for (const auto& caso : casos) {
        EXPECT_THAT(
            [&] {
                caso.first({"N", 100, Hoje});
            },
            testing::Throws<TRecusa>(testing::Field(&TRecusa::Onde, caso.second)));
    }
}

TEST(Planos, InterestRunsOnlyUntilTheDueDateOfAnOpenRow) {
    const auto comJuros = [](TData vencimento, TData pagamento = {}) {
        return ValorComJuros({.DataVencimento = vencimento, .ValorPrevisto = 100, .DataPagamento = pagamento}, 3, Hoje);
    };
    EXPECT_EQ(comJuros({2024, 4, 14}), 103);
    // Over 60 days the interest is 5,81, less than twice the 3,00 of the first 30.
    EXPECT_EQ(comJuros({2024, 5, 14}), 105.81_rs);
    EXPECT_EQ(comJuros(Hoje - 30), 100);
    EXPECT_EQ(comJuros(Hoje + 30, Hoje), 100);
}

TEST(Planos, ARowAddedByHandGetsAFreeNumberOfTheDocument) {
    // Numbering goes on from the last document and steps over those in use: after F01, F02 is
    // taken, so F03 is given.
    EXPECT_EQ(ProximoDocumento("AT-1", "AT-1-F09", {}), "AT-1-F10");
    EXPECT_EQ(ProximoDocumento("AT-1", "AT-1-F01", {"AT-1-F01", "AT-1-F02"}), "AT-1-F03");
    EXPECT_EQ(ProximoDocumento("AT-1", "", {}), "AT-1-F01");
}

}  // namespace
}  // namespace torvic
