#pragma once

#include "finance/titulos/titulo.h"

/// The PDF that the firm keeps for a title on its FTP server, zipped, under the name held in `recpag.docftp`.
namespace torvic {

/// Refuses, with a message, while the settings lack a part of the account.
void ExigeFtpFinanceiro();

/// Sends the file as the title's document. False, after a message, when it did not arrive.
bool EnviaDocumentoDoTitulo(const TTitulo& titulo, const QString& pdf);

/// Fetches the document of that name and returns the path of its PDF; empty, after a message, when it did not come.
QString RecebeDocumentoDoTitulo(const QString& nome);

}  // namespace torvic
