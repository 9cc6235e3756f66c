#pragma once

#include <QString>

#include <functional>

#include "platform/system/rede.h"

/// Transfers that the user waits for. Each is true only when the transfer ended well; the reason of a failure has been
/// shown. The remote file has the local file's name and lies in the account's folder.
namespace torvic {

/// These two first ask for every part of the account that is missing.
bool EnviaFtpGeral(const TContaFtp& conta, const QString& arquivoLocal);
bool RecebeFtpGeral(const TContaFtp& conta, const QString& arquivoLocal);

bool RemoveFtpGeral(const TContaFtp& conta, const QString& nome);

/// Runs one transfer under the progress window. Failures pass to the caller.
void TransfereComProgresso(const TContaFtp& conta, const QString& titulo,
                           const std::function<void(TClienteFtp&)>& transfere);

}  // namespace torvic
