#pragma once

#include <functional>

#include "db/conexoes.h"

/// How the statement routines of this library react to failure.
namespace torvic {

enum class TPedidoSql { Leitura, Escrita };
/// Runs `envia`, which sends `sql`, again after each failure that could be mended. Any other is thrown.
void Insiste(const TSql& sql, TPedidoSql pedido, TConexao& conexao, const std::function<void()>& envia);
/// Logs the failure that `pedido` throws, and lets it pass.
void RegistrandoFalha(TConexao& conexao, const std::function<void()>& pedido);

/// The table that `erro` reports as missing from the connection's database, or else empty.
QString TabelaAusente(const TErroSql& erro, const TConexao& conexao);
/// Runs `envio`, again after each missing table that the program knows how to create. Any other failure passes.
void CriandoTabelas(TConexao& conexao, const std::function<void()>& envio);

/// Runs `abre`, which reads `sql` through `LeSql`, for `AbrirArquivo`: what hinders it is shown. True when it ran.
/// **Ends the program** over a table that is missing or beyond repair, and over a missing column.
bool AbreOuRelata(const TSql& sql, TConexao& conexao, const std::function<void()>& abre);

/// Logs a table that could not be repaired, tells the user and ends the program.
[[noreturn]] void RelataArquivoCorrompido(const QString& tabela, const QString& detalhe);

/// Rethrows the error being handled when a transaction is open, where nothing may be retried or shown.
void RelancaEmTransacao();

/// What `pergunta` answers; after a failure, what `aoFalhar` makes of it. Inside a transaction the failure passes.
template <typename TPergunta, typename TFalha>
auto Responde(const TPergunta& pergunta, const TFalha& aoFalhar) -> decltype(pergunta()) {
    try {
        return pergunta();
    } catch (const TErroSql& erro) {
        RelancaEmTransacao();
        return aoFalhar(erro);
    }
}

}  // namespace torvic
