#pragma once

#include <QWidget>

#include "platform/dataset/dataset.h"

namespace torvic {

/// What the visitor needs to know of a client or prospect, for reading only.
class TDadosDoVisitado : public QWidget {
public:
    TDadosDoVisitado();

    /// Each leaves the fields empty when nobody has that name. Of several clients, the one with that id is shown. A
    /// prospect's may be only its beginning.
    bool ExibeCliente(const QString& nome, qint64 id);
    void ExibePotencial(const QString& nome);

private:
    bool Exibe(const QString& tabela, const TSql& condicao);

    TDataset clienteDisplay_;
};

}  // namespace torvic
