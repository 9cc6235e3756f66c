#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

#include "base/data.h"

namespace torvic {

struct TCertificado {
    QString Titular;
    /// In hexadecimal.
    QString Serial;
    /// In this computer's time zone.
    TDataHora ValidoDe, ValidoAte;
};

/// The certificate that goes with the private key of a PKCS#12 file; nothing when the password does not open it.
/// Throws `TErro` for a file of another kind, or with no such certificate.
std::optional<TCertificado> AbreCertificado(const QByteArray& arquivo, const QString& senha);

}  // namespace torvic
