#pragma once

#include "activities/organizador/ficha.h"
#include "common/titulos/em_dia.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The page of the open activity's titles.
class TPagamentosDaAtividade : public QWidget {
public:
    explicit TPagamentosDaAtividade(TFichaDaAtividade& ficha);
    void Debitos();
    void Limpa() { titulos_.Fecha(); }

private:
    void BtBoletoClick();
    void BtPagamentoClick();

    TFichaDaAtividade& ficha_;
    TDataset titulos_;
    TGrade* const DbgRecPag;
    const bool verTitulos_;
    /// Hidden, the page is read when somebody turns to it.
    TTitulosEmDia emDia_{ficha_.Janela, [this] {
                             if (isVisible() && ficha_.Aberta()) Debitos();
                         }};
};

}  // namespace torvic
