#pragma once

#include "platform/dataset/dataset.h"
#include "platform/widgets/form.h"

namespace torvic {

/// The measures of this workstation's label sheets, with a test print.
class TConfiguracaoEtiqueta : public TForm {
public:
    static void ConfigurarEtiqueta();

protected:
    void Fechando() override;

private:
    TConfiguracaoEtiqueta();

    void Grava();
    void ImprimirMalaDiretaClick();

    TDataset ConfigMaq;
};

}  // namespace torvic
