#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {

/// Chooses the text files to import, and shows them coming in.
class TImportarTxt : public TForm {
public:
    static void MostraCapturarTxt();

private:
    TImportarTxt();

    void ImportarTxtSiga();

    TListaMarcavel* BoxFilial = new TListaMarcavel;
    QLabel* PnImportar = Faixa();
    TGauge* Progresso = new TGauge;
    QAbstractButton* SaidaFilial = nullptr;
};

}  // namespace torvic
