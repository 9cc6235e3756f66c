#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

#include "platform/system/arquivos/gravacao.h"

/// Whole files, by absolute path. Every write is whole or nothing: it goes to a temporary name that replaces the file
/// only when all of it is on disk. A failure throws `TErro` with a message for the user.
namespace torvic {

QByteArray LeArquivo(const QString& caminho);
void GravaArquivo(const QString& caminho, const QByteArray& conteudo, TAcessoArquivo acesso = TAcessoArquivo::Normal);
/// Replaces `destino`. Holds only a small piece in memory at a time.
void CopiaArquivo(const QString& origem, const QString& destino);
/// Waits until a file or a folder written by other means, and its name, are really on the disk.
void ForcaGravacao(const QString& caminho);

/// The lines of a text file, which `TextoDosBytes` reads, ended by CR LF or LF. A missing file has none.
QStringList LeLinhas(const QString& caminho);
/// Writes Windows-1252, each line ended by CR LF.
void GravaLinhas(const QString& caminho, const QStringList& linhas, TAcessoArquivo acesso = TAcessoArquivo::Normal);

/// A value of a UTF-8 INI file; `chave` is "section/key". Empty when the file or the key is missing.
QString LeIni(const QString& caminho, const QString& chave);

}  // namespace torvic
