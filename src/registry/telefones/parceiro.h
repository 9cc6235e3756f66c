#pragma once

#include "platform/dataset/dataset.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Edits one row of `amigos`, a partner of the firm.
class TParceiro : public TForm {
public:
    /// With 0, a new one.
    explicit TParceiro(qint64 recno);

    /// 0 for a new one that was not saved.
    qint64 Recno() const { return ficha_.Recno(); }
    QString Nome() const { return ficha_["nome"].Texto(); }

private:
    void Grava();
    void Fechando() override;

    TDataset ficha_;
};

}  // namespace torvic
