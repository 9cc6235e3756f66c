#pragma once

#include <QStringList>

/// A client's files, which lie in the clients' FTP account, in a folder named by `id_cliente`. Each routine shows the
/// transfer window and throws when it fails, or when a name would leave the folder.
namespace torvic {

/// Whether that account is set.
bool TemDocumentosDeClientes();

QStringList ListaDocumentos(qint64 cliente);
/// It keeps the file's name, and replaces the document that has it.
void EnviaDocumento(qint64 cliente, const QString& arquivo);
/// Returns the path of the copy, which is for reading only.
QString RecebeDocumento(qint64 cliente, const QString& nome);
void RemoveDocumento(qint64 cliente, const QString& nome);

}  // namespace torvic
