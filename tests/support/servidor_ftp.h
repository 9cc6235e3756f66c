#pragma once

#include <QProcess>
#include <QTemporaryDir>

#include "platform/system/rede/conta_ftp.h"

namespace torvic {

/// A real FTP server on loopback, with one account, for as long as this object lives.
class TServidorFtp {
public:
    TServidorFtp();
    ~TServidorFtp();

    /// The account, in the remote folder `pasta`, which is created.
    TContaFtp Conta(const QString& pasta = {}) const;
    /// Where the server keeps the file `remoto`. Its folder is created.
    QString Caminho(const QString& remoto) const;

private:
    QTemporaryDir raiz_;
    QProcess processo_;
    QString endereco_;
};

}  // namespace torvic
