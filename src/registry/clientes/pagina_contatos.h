#pragma once

#include "platform/widgets/grade.h"

namespace torvic {

/// The contact persons of a client or prospect, edited in a grid while the row itself is not.
class TPaginaContatos : public QWidget {
public:
    /// `tabela` ties them to `ficha` by `fantasia`.
    TPaginaContatos(TDataset& ficha, QString tabela);

    /// After the row, or its state, changed.
    void Acompanha();
    void ConcluiEdicao() { contatos_.ConcluiEdicao(); }

protected:
    void hideEvent(QHideEvent* evento) override;

private:
    bool DeClientes() const { return tabela_ == "contat"; }
    void Confere();
    void RemoverClick();

    TDataset& ficha_;
    const QString tabela_;
    TDataset contatos_;
    TGrade* const grade_;
    /// The `recno` of whoever the contact being typed belongs to.
    qint64 dono_ = 0;
};

/// The columns in which contacts are shown.
std::vector<TColunaGrade> ColunasDeContatos();

}  // namespace torvic
