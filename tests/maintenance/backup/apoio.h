/*
 * Helpers that look at what a backup or restore leaves behind, in the local database and on disk,
 * and that alter an archive's contents.
 */
#pragma once

#include <gmock/gmock.h>

#include <QDir>
#include <QTemporaryDir>

#include "maintenance/backup/copia.h"
#include "maintenance/backup/restauracao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/zip.h"
#include "support/banco.h"

namespace torvic {

inline QStringList Valores(const TSql& sql) {
    return TcDb->Local.Consulta(sql).Textos();
}

// Matches names that start with the local database's name and an underscore, so that database
// itself is not listed.
inline QStringList BancosProvisorios() {
    return Valores({"show databases like ?", ComecaCom(TcDb->Local.Parametros.Banco + '_')});
}

/// Hidden ones too.
inline QStringList NomesEm(const QString& pasta) {
    return QDir(pasta).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot, QDir::Name);
}

// Gives an empty string when the current database has no such table.
inline QString Motor(const QString& tabela) {
    return Valores(
               {"select engine from information_schema.tables where table_schema=database() and table_name=?", tabela})
        .value(0);
}

using TArquivos = QMap<QString, QByteArray>;

/// Rewrites an archive from its files, after `muda` has had its way with them.
inline void ReescreveZip(const QString& zip, const std::function<void(TArquivos&)>& muda) {
    const QTemporaryDir solta;
    TArquivos arquivos;
    for (const QString& nome : ExtraiZip(zip, solta.path())) arquivos[nome] = LeArquivo(solta.filePath(nome));
    muda(arquivos);
    QList<TEntradaZip> entradas;
    for (const QString& nome : arquivos.keys()) {
        // Files on disk are named by position ("0", "1"), so an entry name containing folders
        // needs no directory here.
        entradas.append({solta.filePath(QString::number(entradas.size())), nome});
        GravaArquivo(entradas.last().Arquivo, arquivos[nome]);
    }
    // The old archive goes first, so entries that `muda` removed cannot remain in the new one.
    QFile::remove(zip);
    AdicionaAoZip(zip, entradas);
}

}  // namespace torvic
