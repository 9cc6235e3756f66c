#pragma once

#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"

/// How the session reads the settings tables.
namespace torvic {

/// All null when the table is empty.
inline TLinha PrimeiraLinha(const QString& tabela, TConexao& conexao = TcDb->Rede) {
    return LeSql({"select * from ? limit 1", Identificador(tabela)}, conexao).Primeira();
}

/// A column that an older table lacks reads as blank.
inline QString Le(const TLinha& linha, const QString& coluna, const QString& seEmBranco = {}) {
    const QString texto = linha.Tem(coluna) ? linha[coluna].Texto() : QString();
    return Apara(texto).isEmpty() ? seEmBranco : texto;
}

/// That column of the logged-in user.
inline TLinha DoUsuario(const QString& coluna) {
    return LeSql({"select ? from vendedor where apelido=?", Identificador(coluna), Variaveis.UsuarioAtivo}).Primeira();
}

}  // namespace torvic
