#pragma once

#include <QHash>
#include <QStringList>

#include "boleto/titulo.h"

namespace torvic {

/// A client as slips name them.
struct TPagador {
    /// With the billing address, where there is one.
    boleto::TSacado Sacado;
    /// Name, document and address in three lines.
    QString Descricao;
};

/// Clients, read many at a time.
class TPagadores {
public:
    explicit TPagadores(QStringList fantasias);
    /// Throws TErro for a name that is no client's.
    const TPagador& De(const QString& fantasia) const;

private:
    QHash<QString, TPagador> porNome_;
};

}  // namespace torvic
