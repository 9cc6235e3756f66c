/*
 * Keeps `Variaveis.DataHoraHoje` and `Variaveis.DataHoje` in step with the server's clock.
 * `DataServidor` and `DataHoraServidor` return the stored values after asking, whatever came of
 * the question, while `LeRelogio` asks the connection directly, without `SePuder`.
 */
#include "db/relogio.h"

#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/se_puder.h"

namespace torvic {
namespace {

TValor ConsultaServidor(TConexao& conexao, const TSql& pergunta) {
    TValor resposta;
    if (GaranteConexao(conexao, "P")) SePuder([&] { resposta = LeSql(pergunta, conexao).Valor(); });
    return resposta;
}

const TSql& PerguntaDaHora() {
    static const TSql pergunta = "select localtimestamp";
    return pergunta;
}

void AcertaRelogio(TDataHora agora) {
    // Such a date is no usable answer, and the stored time stays.
    if (agora.Data <= TData(1900, 1, 1)) return;
    Variaveis.DataHoraHoje = agora;
    const TData anterior = std::exchange(Variaveis.DataHoje, agora.Data);
    // The first reading has no earlier day to compare with, so it does not count as a change.
    if (!anterior.Vazia() && anterior != agora.Data) MudouODia();
}

}  // namespace

TData DataServidor(TConexao& conexao) {
    DataHoraServidor(conexao);
    return Variaveis.DataHoje;
}

TDataHora DataHoraServidor(TConexao& conexao) {
    AcertaRelogio(ConsultaServidor(conexao, PerguntaDaHora()).DataHora());
    return Variaveis.DataHoraHoje;
}

void LeRelogio(TConexao& conexao) {
    AcertaRelogio(conexao.Valor(PerguntaDaHora()).DataHora());
}

QString VersaoServidor(TConexao& conexao) {
    return ConsultaServidor(conexao, "select version()").Texto();
}

}  // namespace torvic
