#pragma once

#include <QStringList>

#include <optional>

#include "platform/system/rede/conta_ftp.h"

/// Transfers that the user waits for. Each is true only when the transfer ended well; the reason of a failure has been
/// shown. The remote file has the local file's name and lies in the account's folder. "Parar" abandons the event.
namespace torvic {

/// These two first ask for every part of the account that is missing.
bool EnviaFtpGeral(const TContaFtp& conta, const QString& arquivoLocal);
bool RecebeFtpGeral(const TContaFtp& conta, const QString& arquivoLocal);

/// True also when the file was already gone.
bool RemoveFtpGeral(const TContaFtp& conta, const QString& nome);

/// The names in the account's folder, sorted; none when it could not be listed.
std::optional<QStringList> ListaFtpGeral(const TContaFtp& conta);

}  // namespace torvic
