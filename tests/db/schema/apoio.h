#pragma once

#include <gmock/gmock.h>

#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "db/schema/passagens.h"
#include "support/consultas.h"
#include "support/esquema.h"

namespace torvic {

/// Runs the statements; a ";" at the end of a line separates them.
inline void Roda(const QString& comandos) {
    for (const QString& sql : comandos.split(";\n")) TcDb->Rede.Executa(TSql::DeTextoConfiavel(sql));
}

/// The rows of a query as "a|b c|d".
inline QString Linhas(const QString& sql, TConexao& conexao = TcDb->Rede) {
    return TextosDasLinhas(conexao.Consulta(TSql::DeTextoConfiavel(sql)), "-").join(' ');
}

inline const TAndamentoEstrutura EmSilencio = [](const QString&, int, int) {};

}  // namespace torvic
