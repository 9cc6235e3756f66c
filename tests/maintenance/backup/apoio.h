#pragma once

#include <gmock/gmock.h>

#include <QDir>
#include <QTemporaryDir>

#include "maintenance/backup/copia.h"
#include "maintenance/backup/restauracao.h"
#include "support/banco.h"

namespace torvic {

inline QStringList Valores(const TSql& sql) {
    return TcDb->Local.Consulta(sql).Textos();
}

inline QStringList BancosProvisorios() {
    return Valores({"show databases like ?", ComecaCom(TcDb->Local.Parametros.Banco + '_')});
}

/// Hidden ones too.
inline QStringList NomesEm(const QString& pasta) {
    return QDir(pasta).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot, QDir::Name);
}

inline QString Motor(const QString& tabela) {
    return Valores(
               {"select engine from information_schema.tables where table_schema=database() and table_name=?", tabela})
        .value(0);
}

}  // namespace torvic
