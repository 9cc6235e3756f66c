#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

/// A clinic's dentists or physicians, with their week and their appointment slots.
class TTabelaDentista : public TCadastro {
public:
    TTabelaDentista();

    /// Opens the table for a user who may see it, or brings the open one forward.
    static void EditarDentista();

private:
    void MontaDados();
    void MontaSemana();
    void MontaHorarios();
    void GerarClick();
    void ListaHorarios();

    void Exibiu() override;

    TDataset horarios_;
    TEditData* dia_ = nullptr;
    QLabel* resumo_ = nullptr;
    QToolButton* gerar_ = nullptr;
};

}  // namespace torvic
