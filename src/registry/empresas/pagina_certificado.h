#pragma once

#include <QLabel>

#include "platform/widgets/controles.h"

namespace torvic {

/// Shows a company's digital certificate and takes a new one.
class TPaginaCertificado : public QWidget {
public:
    TPaginaCertificado();

    /// The company's `recno`; 0 while there is none, or it is not stored yet.
    void DefineEmpresa(qint64 empresa);

private:
    void EscolherClick();
    void GuardarClick();
    void Exibe();

    qint64 empresa_ = -1;
    TEdit *caminho_, *senha_;
    TEdit *titular_, *serial_, *validade_, *origem_;
    QLabel* situacao_;
};

}  // namespace torvic
