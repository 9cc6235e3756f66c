#include "base/moeda.h"

#include <gtest/gtest.h>

namespace torvic {

TEST(Moeda, ReadsDecimalTextExactly) {
    const std::pair<const char*, TMoeda> casos[] = {
        {"0.29", 0.29_rs}, {"-1234.5", -1234.5_rs}, {"1.2e3", 1200}, {"5e-5", 0.0001_rs},
        {"0.00004", 0},    {".5", 0.5_rs},          {" 7 ", 7},      {"4.349999999999999", 4.35_rs},
    };
    for (const auto& [texto, valor] : casos) EXPECT_EQ(TMoeda::DeDecimal(texto), valor) << texto;
    for (const char* texto : {"", "-", ".", "1,5", "1.2.3", "1e", "nan", "1e30"}) {
        EXPECT_FALSE(TMoeda::DeDecimal(texto)) << texto;
    }
    EXPECT_EQ(TMoeda::DeReal(0.1 + 0.2), 0.3_rs);
}

TEST(Moeda, ReadsAndWritesBrazilianText) {
    EXPECT_EQ(TMoeda::DeBrasileiro("-1.234,56"), -1234.56_rs);
    EXPECT_EQ(TMoeda::DeBrasileiro(",5"), 0.5_rs);
    for (const char* texto : {"", ",", "3.5", "1,2,3", "12a", "1e3"})
        EXPECT_FALSE(TMoeda::DeBrasileiro(texto)) << texto;

    EXPECT_EQ((1234567.895_rs).Formatada(), "1.234.567,90");
    EXPECT_EQ((-0.004_rs).Formatada(), "0,00");
    EXPECT_EQ((-1200.5_rs).Brasileiro(), "-1200,5");
    EXPECT_EQ(TMoeda(100).Decimal(), "100");
}

TEST(Moeda, RoundsOnceInTheModeAsked) {
    EXPECT_EQ((2.345_rs).Centavos(), 235);
    EXPECT_EQ((-2.345_rs).Centavos(), -235);
    EXPECT_EQ((2.345_rs).Centavos(TArredondamento::Bancario), 234);
    EXPECT_EQ((2.355_rs).Centavos(TArredondamento::Bancario), 236);
    EXPECT_EQ((-2.349_rs).Truncada(), -2.34_rs);
    // 0.00496 would reach 0.01 if it were rounded at four decimals first.
    EXPECT_EQ((0.31_rs).Percentual(1.6_rs, 2), 0);
    EXPECT_EQ(TMoeda(100) / 3, 33.3333_rs);
}

TEST(Moeda, RefusesOverflowAndDivisionByZero) {
    const TMoeda enorme = 900'000'000'000'000;
    EXPECT_THROW(enorme + enorme, TErro);
    EXPECT_THROW(enorme * 2, TErro);
    EXPECT_THROW(enorme / 0, TErro);
    EXPECT_THROW(TMoeda::DeReal(1e300), TErro);
}

}  // namespace torvic
