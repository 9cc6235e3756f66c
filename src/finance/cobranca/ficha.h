#pragma once

#include <QStringList>

namespace torvic {

/// The party of some titles. All but `Fantasia` is empty when no client has that name.
struct TFichaDevedor {
    QString Fantasia;
    /// Only of a client whose name an older one has too, as branches may: it tells them apart.
    QString Empresa;
    qint64 Id = 0;
    QString Nome;
    QString CpfCnpj;
    /// Those for billing come first.
    QStringList Telefones;
    QString Email;

    bool MesmaPessoa(const TFichaDevedor& outra) const {
        // The name may have been corrected meanwhile.
        return Id == outra.Id && (Id > 0 || (Fantasia == outra.Fantasia && Empresa == outra.Empresa));
    }
};

}  // namespace torvic
