/*
 * Times the collection desk and the work around it: opening the window, its keys, the bordereau,
 * letters to debtors and the posting of an agreement. All of them use one portfolio that is built
 * once. Nothing restores it between benchmarks, so their order matters.
 */
#include <benchmark/benchmark.h>

#include <QApplication>
#include <QElapsedTimer>

#include "common/titulos/bordero.h"
#include "db/conexoes.h"
#include "finance/acordos/acordo.h"
#include "finance/cartas/carta.h"
#include "finance/cobranca/cobranca.h"
#include "limpeza.h"
#include "platform/report/leiaute/paginacao.h"
#include "support/banco.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

/// 1,000,000 titles of 20,000 clients. One in twenty is open and overdue, and every client owes something.
void PreparaCarteira() {
    static bool pronta = false;
    if (std::exchange(pronta, true)) return;
    PreparaBancoEstruturado();
    EntraComoAna();
    TConexao& rede = TcDb->Rede;
    // CLIENTE n gets id n+1, and the inserts into ocorreu and ocorreuhst below keep to the same
    // rule.
    rede.Executa(
        "insert into cliente (id_cliente,fantasia,nome,cpf,celular) select seq+1,concat('CLIENTE ',seq),"
        "concat('JOSÉ DA CONCEIÇÃO ',seq),lpad(seq,11,0),71990000000+seq from seq_1_to_20000");
    // Title 20 is open and goes to CLIENTE 2. The 50,000 open titles go round the 20,000 clients,
    // which leaves each with two or three. Due dates go back one day for every 700 titles: the
    // last title is due on 2024-03-14 and the first 1,428 days earlier.
    rede.Executa(
        "insert into recpag (id_recpag,tipo,empresa,cliente,documento,formapagamento,tipolancamento,datavencimento,"
        "valorprevisto,valorreal) select seq,if(seq%20,'4','2'),'MATRIZ',concat('CLIENTE ',1+seq div 20%20000),"
        "concat('DC-',lpad(seq,7,0)),'BOLETO','NORMAL','2024-03-14'-interval (1000000-seq) div 700 day,100+seq%900,"
        "if(seq%20,100,0) from seq_1_to_1000000");
    rede.Executa(
        "insert into ocorreu (empresa,cliente,id_cliente,id_ocorrencia,datahoracontato,datahoraretornar) "
        "select 'MATRIZ',concat('CLIENTE ',seq),seq+1,1,now(),now() from seq_1_to_5000");
    // The history holds ten contacts for each client.
    rede.Executa(
        "insert into ocorreuhst (empresa,cliente,id_cliente,id_ocorrencia,datahoracontato) "
        "select 'MATRIZ',concat('CLIENTE ',1+seq%20000),2+seq%20000,1,now() from seq_1_to_200000");
    rede.Executa("update cliente set endereco='RUA DAS FLORES'");
    rede.Executa(
        "insert into bordero (empresa,cliente,documento,ocorrencia) select empresa,cliente,documento,'Pendente' "
        "from recpag where recno%50=0");
}

/// Notes when anything is first painted.
class TPrimeiraPintura : public QObject {
public:
    // A filter on the application object sees the events of every widget, so it need not know
    // which window will appear.
    TPrimeiraPintura() { qApp->installEventFilter(this); }
    bool eventFilter(QObject*, QEvent* evento) override {
        // The negative start value means that nothing was painted yet, so later paints leave the
        // first time as it is.
        if (evento->type() == QEvent::Paint && Milissegundos < 0) Milissegundos = relogio_.nsecsElapsed() / 1e6;
        // False lets the event go on to its widget; true would stop the painting.
        return false;
    }
    double Milissegundos = -1;

private:
    // The clock starts as the object is built, so the object has to come before the window that it
    // measures.
    const QElapsedTimer relogio_ = [] {
        QElapsedTimer relogio;
        relogio.start();
        return relogio;
    }();
};

/// From the request to the listed clients; the counter tells when the window appeared.
void OpenDesk(benchmark::State& estado) {
    PreparaCarteira();
    double janela = 0;
    for (auto _ : estado) {
        const TPrimeiraPintura pintura;
        TCobranca mesa;
        mesa.EditarCobranca({});
        benchmark::DoNotOptimize(mesa.grab());
        // Keeps the slowest of the passes, not their average.
        janela = std::max(janela, pintura.Milissegundos);
        if (mesa.Clientes.Total() != 20000) estado.SkipWithError("the desk does not list every client");
    }
    estado.counters["window_ms"] = janela;
}
BENCHMARK(OpenDesk)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

/// What the Borderô table does before it lists its 20,000 rows, after 1,000 of their titles were paid.
void RefreshBordereau(benchmark::State& estado) {
    PreparaCarteira();
    // The first refresh handles the whole table untimed, and the wait keeps the cleaning it may
    // leave behind out of the measurement.
    AtualizaBordero();
    AguardaLimpeza();
    for (auto _ : estado) {
        estado.PauseTiming();
        // Blanks 1,000 rows again before each pass; otherwise the second refresh would find the
        // table as the first had left it.
        TcDb->Rede.Executa("update bordero set ocorrencia='' limit 1000");
        estado.ResumeTiming();
        AtualizaBordero();
        benchmark::DoNotOptimize(TcDb->Rede.Consulta("select * from bordero"));
    }
}
BENCHMARK(RefreshBordereau)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

/// 200 titles into 99 rows.
void PostAgreement(benchmark::State& estado) {
    PreparaCarteira();
    // Must come before the agreement is built, since TitulosNegociaveis reads the client's titles
    // from the table. It takes them from other clients, which is why this benchmark is registered
    // last.
    TcDb->Rede.Executa("update recpag set cliente='CLIENTE 1' where tipo='2' order by recno desc limit 200");
    TAcordo acordo{{"CLIENTE 1"}, "MATRIZ", TitulosNegociaveis("CLIENTE 1", "MATRIZ", HojeDoTeste)};
    // The plan divides this amount, so it has to be set before GeraPlano runs.
    acordo.Negociado = acordo.Corrigido();
    acordo.Plano = GeraPlano({.Negociado = acordo.Negociado, .Parcelas = 99, .PrimeiroVencimento = HojeDoTeste});
    acordo.Classificacao = {"BOLETO", "CAIXA"};
    for (auto _ : estado) LancaAcordo(acordo, HojeDoTeste);
}

void PrepareLetters(benchmark::State& estado) {
    PreparaCarteira();
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    for (auto _ : estado) {
        // Every client owes something, so there are more than the 1,000 debtors that first()
        // requires. One page each makes the 1,000 pages checked below.
        const TCartas cartas = MontaCartas(std::span(dividas).first(1000), LeTextosDeCarta()[0], HojeDoTeste);
        if (Prepara(CarregaModelo(cartas.Pedido)).TotalPaginas() != 1000) estado.SkipWithError("not a page a client");
    }
}
BENCHMARK(PrepareLetters)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

/// Two keys in the search box, each with its repaint.
void DeskKeys(benchmark::State& estado, Qt::Key primeira, Qt::Key segunda) {
    PreparaCarteira();
    TCobranca mesa;
    mesa.EditarCobranca({});
    for (auto _ : estado) {
        for (const Qt::Key tecla : {primeira, segunda}) {
            Tecla(mesa, tecla);
            mesa.repaint();
        }
    }
}
// Backspace removes the C, so each pass starts with the same empty search. The time is for both
// keys together.
BENCHMARK_CAPTURE(DeskKeys, Search, Qt::Key_C, Qt::Key_Backspace)->Unit(benchmark::kMillisecond)->UseRealTime();
// Here the position is not restored: each pass moves two clients further down.
BENCHMARK_CAPTURE(DeskKeys, NextClient, Qt::Key_Down, Qt::Key_Down)->Unit(benchmark::kMillisecond)->UseRealTime();

// Last, since it changes the book.
BENCHMARK(PostAgreement)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

}  // namespace
}  // namespace torvic
