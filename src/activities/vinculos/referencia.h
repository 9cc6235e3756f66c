#pragma once

#include <QString>
#include <vector>

/// A reference ties an activity or a title to records of other modules. It is either a code with a `recno`,
/// "FIN=[1234]", or a document's number, "OS-000010/26", which an invoice may follow after "-F".
namespace torvic {

struct TDocumentoVinculado {
    QString Rotulo;
    /// As `AbrirDocumentoVinculado` knows it.
    QString Tipo;
    qint64 Recno = 0;
};

/// The reference without its invoice.
QString ReferenciaSemFatura(const QString& referencia);

/// The existing records that it names. A number is looked for in `empresa` first, if one is given.
std::vector<TDocumentoVinculado> DocumentosVinculados(const QString& referencia, const QString& empresa);

}  // namespace torvic
