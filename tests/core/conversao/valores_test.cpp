/*
 * Pins the arithmetic of money: cutting and rounding to cents, adding a fee, and writing amounts
 * in words. Inputs such as 2.345 have no exact binary form, so the results have to follow the
 * decimal digits and not the stored double.
 */
#include "core/conversao/valores.h"

#include <gmock/gmock.h>

#include <cmath>

namespace torvic {
namespace {

TEST(Valores, AreCutAndRoundedOnTheirDecimalText) {
    // 0.29 * 100 falls just below 29 in binary, and plain truncation would give 0.28. Values that
    // are too large or not a number give 0.
    const struct {
        double Valor;
        TMoeda Cortado, Arredondado;
    } casos[] = {
        {0.29, 0.29_rs, 0.29_rs},
        {2.345, 2.34_rs, 2.35_rs},
        {-2.345, -2.34_rs, -2.35_rs},
        {2.99999, 2.99_rs, 3},
        {1.00499, 1, 1},
        {123456789.125, 123456789.12_rs, 123456789.13_rs},
        {0.0009, 0, 0},
        {1e16, 0, 0},
        {NAN, 0, 0},
    };
    for (const auto& caso : casos) {
        EXPECT_EQ(TruncaValor(caso.Valor), caso.Cortado) << caso.Valor;
        EXPECT_EQ(ArredondaValor(caso.Valor), caso.Arredondado) << caso.Valor;
    }
    EXPECT_EQ(ArredondaCasas(2.345, 2), 2.35_rs);
    // Unlike ArredondaValor, this rounds digit by digit: 2.3445 becomes 2.345 and then 2.35. A
    // negative half goes up, to -2.34, and five places give 0.
    EXPECT_EQ(ArredondaCasas(2.3445, 2), 2.35_rs);
    EXPECT_EQ(ArredondaCasas(-2.345, 2), -2.34_rs);
    EXPECT_EQ(ArredondaCasas(1.23455, 4), 1.2346_rs);
    EXPECT_EQ(ArredondaCasas(1.5, 5), 0);
}

TEST(Valores, AFeeIsGrossedUpUnlessItTakesEverything) {
    // 96 / (1 - 0.04) = 100, from which a fee of 4% leaves 96. A fee of 100% would divide by zero,
    // so the value comes back unchanged.
    EXPECT_EQ(ValorComTaxa(96, 4), 100);
    EXPECT_EQ(ValorComTaxa(96, 100), 96);
}

TEST(Valores, InWords) {
    // The sign is not spoken, and 1.999 is rounded before it is worded. "DE" precedes REAIS after
    // round millions or billions, not after 1001000.
    const std::pair<TMoeda, const char*> casos[] = {
        {0, "ZERO"},
        {0.01_rs, "UM CENTAVO"},
        {-1, "UM REAL"},
        {1.999_rs, "DOIS REAIS"},
        {100, "CEM REAIS"},
        {115.20_rs, "CENTO E QUINZE REAIS E VINTE CENTAVOS"},
        {1100, "UM MIL E CEM REAIS"},
        {1001000, "UM MILHAO, UM MIL REAIS"},
        {2000000.50_rs, "DOIS MILHOES DE REAIS E CINQUENTA CENTAVOS"},
        {1000000000, "UM BILHAO DE REAIS"},
        {1234567.89_rs,
         "UM MILHAO, DUZENTOS E TRINTA E QUATRO MIL, QUINHENTOS E SESSENTA E SETE REAIS E OITENTA E NOVE CENTAVOS"},
    };
    for (const auto& [valor, palavras] : casos) EXPECT_EQ(ValorPorExtenso(valor), palavras);
}

}  // namespace
}  // namespace torvic
