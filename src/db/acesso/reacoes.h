#pragma once

#include <functional>

#include "db/conexoes.h"

/// The reactions to failure that the statement routines of this library share.
namespace torvic {

/// `RetomaConexao`, with one more chance after the user gave up.
bool GaranteConexao(TConexao& conexao, const char* marca, const TSql& sintaxe = {});

/// Creates the table whose absence caused `erro`, when the program knows how and has not tried it before for this
/// statement. True when the statement is worth sending again.
bool CriaTabelaAusente(const TErroSql& erro, TConexao& conexao, QStringList& tentadas);

/// The table that `erro` reports as missing from the connection's database, or else empty.
QString TabelaAusente(const TErroSql& erro, const TConexao& conexao);

/// Runs `envio`, again after each missing table that could be created. Any other failure passes.
template <typename TEnvio>
auto CriandoTabelas(TConexao& conexao, const TEnvio& envio) {
    for (QStringList tentadas;;) {
        try {
            return envio();
        } catch (const TErroSql& erro) {
            if (!CriaTabelaAusente(erro, conexao, tentadas)) throw;
        }
    }
}

/// `AbrirArquivo` for any way of reading: `abre` runs the query `sql`, and throws when that fails.
enum class TSemSolucao { EncerraPrograma, Desiste };
bool AbreComReacoes(TConexao& conexao, const TSql& sql, TSemSolucao semSolucao, const std::function<void()>& abre);

/// Logs a table that could not be repaired. Unless the caller can do without it, tells the user and ends the program.
void RelataArquivoCorrompido(const QString& tabela, const QString& detalhe, TSemSolucao semSolucao);

/// For the routines that show a failure under their own name: the server's words, then what they mean.
QString TextoDaFalha(const QString& prefixo, const TErroSql& erro);

/// Rethrows the error being handled when a transaction is open, where nothing may be retried or shown.
void RelancaEmTransacao();

}  // namespace torvic
