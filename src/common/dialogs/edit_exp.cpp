/*
 * Evaluates the text of an edit as a formula, whose variables may come from a grid.
 */
#include "common/dialogs/edit_exp.h"

namespace torvic {

void TEditExp::EvaluateText() {
    WorkText = Texto().toUpper();
    if (UseVar && VarGrid) ReplaceVars();
    const TValorFormula resultado = Evaluate(WorkText);
    Value = resultado.Value;
    ErrorCode = resultado.ErrorCode;
}

QString TEditExp::ValueText() {
    // The text is evaluated anew at each call, so `Value` and `ErrorCode` match what the edit
    // holds now.
    EvaluateText();
    return TValorFormula{Value, ErrorCode}.ValueText(Mask);
}

void TEditExp::ReplaceVars() {
    if (VarGrid->columnCount() < 3) return;
    const auto celula = [&](int linha, int coluna) { return VarGrid->model()->index(linha, coluna).data().toString(); };
    std::vector<std::pair<QString, QString>> variaveis;
    // Column 1 gives the name and column 2 the value; row 0 is skipped.
    for (int linha = 1; linha < VarGrid->rowCount(); ++linha)
        variaveis.emplace_back(celula(linha, 1), celula(linha, 2));
    // The prefix is needed because the method hides the free function of the same name.
    WorkText = torvic::ReplaceVars(WorkText, variaveis);
}

}  // namespace torvic
