/*
 * Declares a page whose grid shows an in-memory copy of the attachment rows.
 */
#pragma once

#include "activities/organizador/ficha.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// The page of the open activity's files.
class TAnexosDaAtividade : public QWidget {
public:
    explicit TAnexosDaAtividade(TFichaDaAtividade& ficha);
    void Carrega();

private:
    void BtAtendAnexoEnviarClick();
    void BtAtendAnexoTrazerClick();
    void BtAtendAnexoExcluirClick();

    // Held by reference, so it must outlive the page.
    TFichaDaAtividade& ficha_;
    // Declared before the grid, which is built on it: members are initialised in this order.
    TDataset anexos_;
    TGrade* const DbgAtendAnexo;
};

}  // namespace torvic
