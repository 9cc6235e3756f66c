/*
 * Pins down the formula evaluator and the edit control built on it. The tables pair a text with
 * the result or ErrorCode that Evaluate must give; other cases swap names for values before any
 * arithmetic is done. The edit control joins both steps, taking names and values from a grid once
 * UseVar is on.
 */
#include "common/dialogs/formula.h"

#include "common/dialogs/edit_exp.h"

#include <gtest/gtest.h>

namespace torvic {
namespace {

TEST(Formula, Values) {
    // Blanks vanish, so 2 3 is 23. Powers group from the left, (2^3)^2 = 64. A leading minus waits
    // for the power, giving -4, but after an operator it belongs to the operand: 2*(-2)^2 = 8.
    // SQRT 9! is (SQRT 9)! = 6.
    const std::pair<const char*, const char*> casos[] = {
        {"sin(0)", "0"},   {"[1+2]*{3)", "9"}, {"(1+2)(3+4)", "21"}, {"2 3", "23"},          {"-2^2", "-4"},
        {"2*-2^2", "8"},   {"2^3^2", "64"},    {"3!+0!", "7"},       {"2^-1", "0,5"},        {"(-2)^3", "-8"},
        {"LOG 100", "2"},  {"EXP(-100)", "0"}, {"SQRT 4^2", "4"},    {"SQRT 9!", "6"},       {"2EXP(0)", "2"},
        {"1.5E2/6", "25"}, {"SIN(PI/2)", "1"}, {"10-4-3", "3"},      {"SECH 0+SQR 3", "10"},
    };
    for (const auto& [formula, valor] : casos) {
        EXPECT_EQ(Evaluate(formula).ErrorCode, TErroFormula::Nenhum) << formula;
        EXPECT_EQ(Evaluate(formula).ValueText(), valor) << formula;
    }
    EXPECT_DOUBLE_EQ(Evaluate("0.5*1E300").Value, 5e299);
}

TEST(Formula, Errors) {
    // 1/0+ gives 9, not 2: the division fails before the missing operand is reported.
    const std::pair<QString, int> casos[] = {
        {"1,5", 1},        {"", 2},       {"2+", 2},      {"2)", 2},        {QString(50000, '('), 2},
        {"(2+3", 3},       {"2E", 4},     {"X+1", 5},     {"(-1)!", 6},     {"2.5!", 6},
        {"33!", 7},        {"LNG 0", 7},  {"EXP(85)", 7}, {"9E36*2", 7},    {"0^2", 8},
        {"(-8)^(1/3)", 8}, {"ASIN 2", 8}, {"1/0", 9},     {"TANH(100)", 9}, {"COT(0)", 9},
        {"1/0+", 9},
    };
    for (const auto& [formula, codigo] : casos) {
        EXPECT_EQ(static_cast<int>(Evaluate(formula).ErrorCode), codigo) << formula.left(20).toStdString();
        EXPECT_EQ(Evaluate(formula).Value, 0);
    }
}

TEST(Formula, Variables) {
    // An empty name ends the list, so [y] stays. Inserted text is not searched again, so [x]1
    // survives.
    EXPECT_EQ(ReplaceVars("[PRECO]*[preco]+[x]+[y]", {{"preco", "10"}, {"x", "[x]1"}, {"", ""}, {"y", "2"}}),
              "10*10+[x]1+[y]");
    // Letters stand for digits by position: 5*3+8 = 23.
    EXPECT_EQ(FormulaDeLiberacao("A*B+C", "53812").ValueText(), "23");
}

TEST(EditExp, TakesVariablesFromItsGridOnlyWhenAsked) {
    QTableWidget grade(2, 3);
    grade.setItem(1, 1, new QTableWidgetItem("preco"));
    grade.setItem(1, 2, new QTableWidgetItem("10.25"));
    TEditExp edit;
    edit.VarGrid = &grade;
    edit.DefineTexto("[preco]*2");
    EXPECT_EQ(edit.ValueText(), "0");
    EXPECT_EQ(edit.ErrorCode, TErroFormula::Funcao);
    edit.UseVar = true;
    edit.Mask = "0.00";
    EXPECT_EQ(edit.ValueText(), "20,50");
    EXPECT_EQ(edit.ErrorCode, TErroFormula::Nenhum);
}

}  // namespace
}  // namespace torvic
