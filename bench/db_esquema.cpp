#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include "common/chaves/sincronia.h"
#include "db/conexoes.h"
#include "db/schema/maquina.h"
#include "db/schema/passagens.h"
#include "platform/sql/servidor_privado.h"

namespace torvic {
namespace {

/// A server as an installation has it: on disk, and durable.
class TInstalacao {
public:
    TInstalacao() {
        servidor_.Instala();
        servidor_.Configura();
        servidor_.Inicia();
        LigaSincroniaDeChaves();
    }
    ~TInstalacao() { servidor_.Para(); }

    void Esvazia() {
        TcDb->Desconecta();
        TConexao raiz(servidor_.Parametros());
        raiz.Executa("create or replace database dados");
        raiz.Executa("create or replace database dadostmp");
        TcDb->Rede.Parametros = TcDb->Local.Parametros = servidor_.Parametros("dados");
        TcDb->RedeTmp.Parametros = TcDb->Tmp.Parametros = servidor_.Parametros("dadostmp");
        IniciaEsquema();
    }

private:
    QTemporaryDir pasta_;
    TServidorPrivado servidor_{pasta_.path()};
};

void EsvaziaBancos() {
    static TInstalacao instalacao;
    instalacao.Esvazia();
}

void PassagemCompleta() {
    for (const TGrupoTabelas grupo : {TGrupoTabelas::Rede, TGrupoTabelas::Maq, TGrupoTabelas::Tmp}) {
        if (!EstruturaTabelas(grupo, [](const QString&, int, int) {}).isEmpty()) throw TErro("the pass failed");
    }
}

/// A million titles of 20,000 clients, one in twenty of them open.
void PreparaTitulos() {
    static bool prontos = false;
    if (std::exchange(prontos, true)) return;
    EsvaziaBancos();
    PassagemCompleta();
    TcDb->Rede.Executa(
        "insert into recpag (id_recpag, empresa, tipo, cliente, documento, numerodocumento, documentoauxiliar, "
        "clienteconta, datavencimento, valorprevisto, valororiginal) "
        "select seq, 'Empresa', if(seq % 20, '5', '2'), concat('CLIENTE ', seq % 20011), concat('D', seq), seq, "
        "concat('A', seq div 2), 'CAIXA', '2015-01-01' + interval seq div 300 day, 100, 100 from seq_1_to_1000000");
    TcDb->Rede.Consulta("analyze table recpag");
}

void PassagemEmBancoVazio(benchmark::State& estado) {
    EsvaziaBancos();
    for (auto _ : estado) PassagemCompleta();
}

void PassagemSemMudanca(benchmark::State& estado) {
    EsvaziaBancos();
    PassagemCompleta();
    for (auto _ : estado) PassagemCompleta();
}

void PassagemComUmMilhaoDeTitulos(benchmark::State& estado) {
    PreparaTitulos();
    for (auto _ : estado) PassagemCompleta();
}

void BuscaDeTitulos(benchmark::State& estado, const TSql& condicao) {
    PreparaTitulos();
    for (auto _ : estado) benchmark::DoNotOptimize(TcDb->Rede.Consulta({"select * from recpag where ?", condicao}));
}

BENCHMARK(PassagemEmBancoVazio)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PassagemSemMudanca)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PassagemComUmMilhaoDeTitulos)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuscaDeTitulos, Retorno, "numerodocumento='777777' and clienteconta='CAIXA'")->Iterations(100);
BENCHMARK_CAPTURE(BuscaDeTitulos, Cliente, "cliente='CLIENTE 77' order by datavencimento")->Iterations(100);
BENCHMARK_CAPTURE(BuscaDeTitulos, Vinculados, "documentoauxiliar='A7777'")->Iterations(100);
BENCHMARK_CAPTURE(BuscaDeTitulos, Abertos, "tipo='2' order by datavencimento")->Iterations(3);

}  // namespace
}  // namespace torvic
