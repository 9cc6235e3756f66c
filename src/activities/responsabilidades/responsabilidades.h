#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// "Minhas responsabilidades": the routine activities assigned to the user, with their procedures.
class TFrmTcAtividade : public TForm {
public:
    TFrmTcAtividade();

private:
    QWidget* MontaGrade();
    QString Totais() const;
    void DbgAtividadeDblClick();
    void BtMemoRegraAmpliarClick();

    TDataset vendedorAtividade_;
    TGrade* const DbgAtividade = new TGrade;
};

/// The window of the user's own statistics, for which this edition has no figures.
class TOstrelaOrganizerGestaoResumoPessoal : public TForm {
public:
    TOstrelaOrganizerGestaoResumoPessoal();
};

}  // namespace torvic
