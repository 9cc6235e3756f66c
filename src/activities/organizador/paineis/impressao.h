#pragma once

#include "activities/dados/filtro.h"
#include "activities/organizador/ficha.h"

class QListWidget;

namespace torvic {

/// The listings of the filtered activities, and the two documents of the open one.
class TImpressaoDeAtividades : public TPainelFlutuante {
public:
    TImpressaoDeAtividades(TFichaDaAtividade& ficha, const TListaDeAtividades& lista);

private:
    void SigaImprimirClick();
    void NotaDeServico();
    void OrdemExterna();

    TFichaDaAtividade& ficha_;
    const TListaDeAtividades& lista_;
    QListWidget* const CbTipoListagem;
};

}  // namespace torvic
