#pragma once

#include "platform/widgets/controles/combo.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Asks which of the companies that the user may see is meant.
class TFrmEscolherEmpresa : public TForm {
public:
    TFrmEscolherEmpresa();

    /// Offers `proposta`, or else the company in use. With fewer than two companies nothing is asked. Empty when the
    /// user gave up.
    QString AtivarEmpresa(const QString& proposta = {});

private:
    TCombo* empresa_;
};

}  // namespace torvic
