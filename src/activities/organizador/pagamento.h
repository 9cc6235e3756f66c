#pragma once

#include "activities/organizador/ficha.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The page of the open activity's titles.
class TPagamentosDaAtividade : public QWidget {
public:
    explicit TPagamentosDaAtividade(TFichaDaAtividade& ficha);
    void Debitos();

private:
    void BtBoletoClick();
    void BtPagamentoClick();

    TFichaDaAtividade& ficha_;
    TDataset titulos_;
    TGrade* const DbgRecPag;
    const bool verTitulos_;
};

}  // namespace torvic
