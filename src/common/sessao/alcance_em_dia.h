#pragma once

#include "common/sessao/alcance.h"
#include "core/janelas/em_dia.h"

namespace torvic {

/// Takes off an open window what the user may see no more, once nothing in it is being edited. `le` reads its rows
/// again. Windows that show titles have a `TTitulosEmDia`, which does this too.
class TAlcanceEmDia : public TEmDia {
public:
    TAlcanceEmDia(const QWidget& janela, TAcao le);

private:
    bool EsperaEdicao(const QWidget& janela);

    const TInscricao doAlcance_;
    TInscricao daEdicao_;
};

}  // namespace torvic
