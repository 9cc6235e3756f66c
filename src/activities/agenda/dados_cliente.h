#pragma once

#include <QWidget>

#include "common/sessao/alcance_em_dia.h"
#include "platform/dataset/dataset.h"

namespace torvic {

/// What the visitor needs to know of a client or prospect, for reading only.
class TDadosDoVisitado : public QWidget {
public:
    TDadosDoVisitado();

    /// Each leaves the fields empty when nobody has that name. Of several clients, the one with that id is shown.
    bool ExibeCliente(const QString& nome, qint64 id);
    void ExibePotencial(const QString& nome);

private:
    bool Exibe(const QString& tabela, const TSql& condicao);
    void Le();

    TDataset clienteDisplay_;
    /// Whose data are on show.
    QString tabela_;
    TSql condicao_;
    TAlcanceEmDia alcance_{*this, [this] { Le(); }};
};

}  // namespace torvic
