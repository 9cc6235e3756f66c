#pragma once

#include <QPointer>
#include <QTableWidget>

#include "common/dialogs/formula.h"
#include "platform/widgets/controles/edit.h"

namespace torvic {

/// An edit whose text is an arithmetic formula (see `Evaluate`).
class TEditExp : public TEdit {
public:
    using TEdit::TEdit;

    /// Works the text out into `WorkText`, `Value` and `ErrorCode`. Never throws.
    void EvaluateText();
    /// Works the text out, and answers its value under `Mask`.
    QString ValueText();

    QString Mask;
    /// With `UseVar`, a name in brackets stands for its value: column 1 has the names and column 2 the values. Row 0
    /// is a header.
    QPointer<QTableWidget> VarGrid;
    bool UseVar = false;

    QString WorkText;
    /// 0 after an error.
    double Value = 0;
    TErroFormula ErrorCode = TErroFormula::Nenhum;

private:
    void ReplaceVars();
};

}  // namespace torvic
