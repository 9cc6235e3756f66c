/*
 * Points the four connections of `TcDb` at two test databases and holds their server clock at one
 * instant, kept in `relogio`, which a hook on each connection sends again whenever it connects.
 */
#include "support/banco.h"

#include "core/navegacao.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "support/servidor.h"

namespace torvic {
namespace {

TDataHora relogio;

std::array<TConexao*, 4> Conexoes() {
    return {&TcDb->Rede, &TcDb->Local, &TcDb->Tmp, &TcDb->RedeTmp};
}

void ParaRelogio(TConexao& conexao) {
    // This sets the time of one session, so a new connection starts without it.
    conexao.Executa({"set timestamp=unix_timestamp(?)", relogio});
    if (&conexao == &TcDb->Rede) LeRelogio(conexao);
}

}  // namespace

void ConectaBancoDeTeste() {
    TcDb->Desconecta();
    TcDb->Rede.Parametros = TcDb->Local.Parametros = BancoDeTeste();
    TcDb->RedeTmp.Parametros = TcDb->Tmp.Parametros = BancoDeTeste("tmp");
    TcDb->EsperaPeloServidor = {};
    Navegacao.GravaLog = [](const QString& operacao, const QString& detalhe) { GravaLog(operacao, detalhe); };
    FixaRelogio(HojeDoTeste);
}

void FixaRelogio(TData data, THora hora) {
    // An empty previous value marks the first call. The hooks are added just then, and they read
    // `relogio` when they run, so later calls need only replace it and resend it to open
    // connections.
    const bool primeiraVez = std::exchange(relogio, {data, hora}).Vazia();
    for (TConexao* conexao : Conexoes()) {
        if (primeiraVez) conexao->AoConectar += [conexao] { ParaRelogio(*conexao); };
        if (conexao == &TcDb->Rede || conexao->Conectada()) ParaRelogio(*conexao);
    }
}

QStringList LinhasDoLog(const QString& operacao) {
    if (!TabelaExiste(TcDb->Rede, NomeTabelaLog())) return {};
    TSelecao linhas{.Tabela = NomeTabelaLog(), .Colunas = "detalhe", .Ordem = "recno"};
    if (!operacao.isEmpty()) linhas.Condicao = {"operacao=?", operacao};
    return TcDb->Rede.Consulta(linhas.Sql()).Textos();
}

}  // namespace torvic
