#pragma once

#include "activities/agenda/periodo.h"

namespace torvic {

class TImpressaoDaAgenda : public TPainelFlutuante {
public:
    explicit TImpressaoDaAgenda(TForm* form);

    /// Offers the people of the agenda's own list, starting with the one chosen there, and the week on show.
    void BtImprimirClick(const TCombo& vendedores, TData segunda);

private:
    void SigaImprimirClick();

    TRadio* const CbTipoListagem;
    TCombo* const CbVendedorImpressao = new TCombo;
    const TEditsDePeriodo periodo_{TDias::Quaisquer};
};

}  // namespace torvic
