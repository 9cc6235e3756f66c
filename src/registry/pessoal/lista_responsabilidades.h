#pragma once

#include "platform/widgets/controles/marcas.h"

namespace torvic {

/// The catalogue of activities, with those of one staff member ticked. A tick goes to the row's field
/// `responsabilidades`, and is stored with the row.
class TListaDeResponsabilidades : public TListaMarcavel {
public:
    explicit TListaDeResponsabilidades(TDataset& ficha);

    /// Shows what is stored for the current row.
    void Carrega();

private:
    void PassaParaFicha();

    TDataset& ficha_;
    QString lidas_;
    /// The `icatividade.recno` of each item.
    QStringList ids_;
};

}  // namespace torvic
