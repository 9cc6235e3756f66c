#pragma once

#include "platform/dataset/dataset.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Shows a service order, maybe an archived one, with its items. Nothing in it can be changed.
class TEstoqueSaida : public TForm {
public:
    /// Refuses, with a message, when the company has no such order.
    TEstoqueSaida(const QString& documentoFiltro, const QString& empresa);

private:
    TDataset ordem_;
    TDataset itens_;
};

}  // namespace torvic
