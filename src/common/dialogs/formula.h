#pragma once

#include <QString>

#include <utility>
#include <vector>

/// Arithmetic formulas: + - * / ^ !, brackets of any kind, implicit multiplication and the usual named functions.
namespace torvic {

enum class TErroFormula {
    Nenhum,
    Caractere,
    Sintaxe,
    FaltaFechar,
    Numero,
    Funcao,
    Fatorial,
    Estouro,
    Dominio,
    DivisaoPorZero,
};

struct TValorFormula {
    /// 0 after an error.
    double Value = 0;
    TErroFormula ErrorCode = TErroFormula::Nenhum;

    /// The value under a number mask; with none, 15 significant digits and a decimal comma.
    QString ValueText(const QString& mascara = {}) const;
};

/// Never throws. Case and blanks do not count, and the decimal mark is ".".
TValorFormula Evaluate(const QString& formula);

/// Replaces each "[name]", in any case, by its value. The list ends at the first empty name.
QString ReplaceVars(const QString& formula, const std::vector<std::pair<QString, QString>>& variaveis);

/// A user's release formula for a five-digit number, whose digits take the places of the letters A to E.
TValorFormula FormulaDeLiberacao(const QString& formula, const QString& numero);

}  // namespace torvic
