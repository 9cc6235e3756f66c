/*
 * Checks how numbers and dates are written by mask in Brazilian style, and that a string compares
 * equal to the literal it was made from.
 */
#include "platform/texto.h"

#include <gtest/gtest.h>

namespace torvic {

TEST(Texto, NumbersFollowTheirMask) {
    // Rounding comes before sign and grouping: 999.995 becomes 1000.00 and gains a point, and
    // -0.001 becomes zero and loses its minus. 1.005 is stored slightly below its decimal value
    // but must still round up to 1,01.
    const std::tuple<const char*, double, const char*> casos[] = {
        {"#,##0.00", 1234.5, "1.234,50"},
        {"#,##0.00", 999.995, "1.000,00"},
        {"#,##0.00", -0.001, "0,00"},
        {"0.00", 1.005, "1,01"},
        {"000", 7, "007"},
        {"0.0## %", 2.5, "2,5 %"},
        {"#,###", 0, ""},
        {"0.00;(0.00);-", -3, "(3,00)"},
        {"0.00;(0.00);-", 0, "-"},
        {"", 0.1 + 0.2, "0,3"},
        {"R$ #,##0.00", -12, "-R$ 12,00"},
    };
    for (const auto& [mascara, valor, texto] : casos) EXPECT_EQ(FormataReal(mascara, valor), texto) << mascara;
}

TEST(Texto, DatesFollowTheirMask) {
    const TDataHora momento{{2024, 3, 5}, {9, 7, 1}};
    EXPECT_EQ(FormataData("dd/mm/yy hh:mm:ss", momento), "05/03/24 09:07:01");
    EXPECT_EQ(FormataData("dddd, d \"de\" mmmm \"de\" yyyy", momento), "terça-feira, 5 de março de 2024");
}

TEST(Texto, AStringEqualsItsOwnLiteral) {
    // Accented letters would make these comparisons fail if literal and string were decoded by
    // different rules.
    for (const char* literal : {"CARTÃO DE CRÉDITO", "SÃO JOSÉ DOS CAMPOS", "CARTAO", ""}) {
        const QString texto = literal;
        EXPECT_TRUE(texto == literal && literal == texto && texto == QByteArray(literal)) << literal;
        EXPECT_TRUE(texto + 'X' > literal && QString("CARTÃO DE DÉBITO") != literal) << literal;
        EXPECT_TRUE(QStringList{texto}.contains(literal)) << literal;
    }
}

}  // namespace torvic
