#pragma once

#include "db/conexoes.h"

/// Short forms for setting a test's data up and reading it back.
namespace torvic {

inline void Sql(const TSql& sql) {
    TcDb->Rede.Executa(sql);
}

/// The first column of the first row.
inline QString Valor(const TSql& sql) {
    return TcDb->Rede.Valor(sql).Texto();
}

/// Each row as "a|b", with `nulo` for a null.
inline QStringList TextosDasLinhas(const TResultado& resultado, const QString& nulo = {}) {
    QStringList linhas;
    for (const TLinha& linha : resultado) {
        QStringList valores;
        for (int i = 0; i < std::ssize(resultado.Colunas()); ++i)
            valores << (linha[i].Nulo() ? nulo : linha[i].Texto());
        linhas << valores.join('|');
    }
    return linhas;
}

}  // namespace torvic
