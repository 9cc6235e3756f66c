#include <benchmark/benchmark.h>

#include <QElapsedTimer>

#include "db/acesso/tabelas.h"
#include "instalacao.h"
#include "maintenance/arquivamento/historico.h"
#include "maintenance/contagem/contagem_estoque.h"
#include "memoria.h"
#include "platform/sql/transacao.h"
#include "support/usuario.h"

namespace torvic {
namespace {

/// Of the million titles, 500,000 were received up to this day.
const TData Metade = TData{2015, 1, 1} + 1754;

void ArchiveHalfAMillion(benchmark::State& estado) {
    PreparaTitulos();
    EntraComoAna();
    {
        const TSql colunas = ListaCamposTabela("hstconta");
        const TSql condicao{"tipo='4' and datapagamento<=?", Metade};
        QElapsedTimer relogio;
        relogio.start();
        TTransacao transacao(TcDb->Rede);
        TcDb->Rede.Executa({"insert into hstconta (?) select ? from recpag where ?", colunas, colunas, condicao});
        TcDb->Rede.Executa({"delete from recpag where ?", condicao});
        transacao.Confirma();
        estado.counters["bare_s"] = static_cast<double>(relogio.elapsed()) / 1000;
    }
    PreparaTitulos(true);
    EntraComoAna();
    const double antes = EsquecePicoDeMemoria();
    for (auto _ : estado) {
        if (Arquiva({.Tipos = {"Contas Recebidas"}, .Inicio = {2015, 1, 1}, .Fim = Metade}).Registros < 500'000)
            estado.SkipWithError("too few titles were archived");
    }
    estado.counters["peak_MB"] = PicoDeMemoriaEmMb();
    estado.counters["added_MB"] = PicoDeMemoriaEmMb() - antes;
}

/// 200,000 documents of five lines, over 5,000 products. One in ten is a purchase; the sales have been counted before.
void Recount(benchmark::State& estado, TTipoContagem tipo) {
    static bool prontos = false;
    if (!std::exchange(prontos, true)) {
        EsvaziaBancos();
        PassagemCompleta();
        EntraComoAna();
        TcDb->Rede.Executa("insert into estoque (empresa,codigo,unidade) select 'MATRIZ',seq,'UND' from seq_0_to_4999");
        TcDb->Rede.Executa(
            "insert into venda (empresa,numero,tipo,data) select 'MATRIZ',"
            "concat(if(seq%10,'VN-','CP-'),lpad(seq,8,0)),if(seq%10,'1','2'),'2020-01-01'+interval seq div 200 day "
            "from seq_1_to_200000");
        TcDb->Rede.Executa(
            "insert into vendadet (empresa,numero,tipo,data,codigo,unidade,qtde,contagem) "
            "select empresa,numero,tipo,data,(recno*7+seq)%5000,'UND',seq,if(tipo='1','C','') "
            "from venda straight_join seq_1_to_5");
        TcDb->Rede.Consulta("analyze table estoque,venda,vendadet");
    }
    for (auto _ : estado) {
        if (!TFrmContagemEstoque::MostraContagem(tipo)) estado.SkipWithError("the recount failed");
    }
}

BENCHMARK(ArchiveHalfAMillion)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK_CAPTURE(Recount, Full, TTipoContagem::Completa)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK_CAPTURE(Recount, Short, TTipoContagem::Curta)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}  // namespace
}  // namespace torvic
