/*
 * Times the two halves of billing for 10,000 open titles: numbering them and writing the
 * remittance, then reading the bank's return that settles them. The titles are built once. Reabre
 * undoes what a run has changed, and must come before Numera, because both benchmarks count on the
 * same open titles and the same first number.
 */
#include <benchmark/benchmark.h>

#include "core/estado/variaveis.h"
#include "instalacao.h"
#include "support/financeiro/cobranca.h"

namespace torvic {
namespace {

constexpr int Emitidos = 10'000;

/// 1,000,000 titles of 20,000 clients, all on one account. One in a hundred is open; the rest hold old numbers.
void PreparaCarteira() {
    Variaveis.ListaDireitos << "cpralterarreceber";
    static bool pronta = false;
    if (std::exchange(pronta, true)) return;
    EsvaziaBancos();
    PassagemCompleta();
    // The stored dates are constants, so the clock is fixed too; otherwise the titles would age
    // with the day of the run.
    FixaRelogio(HojeDoTeste);
    EntraComoAna();
    CriaContaDeCobranca();
    TcDb->Rede.Executa(
        "insert into cliente (id_cliente,fantasia,nome,cpf,endereco,cidade,uf,cep) select seq+1,concat('CLIENTE ',seq),"
        "concat('JOSÉ DA CONCEIÇÃO ',seq),'11144477735','Rua das Flores','São Paulo','SP','01310100' "
        "from seq_1_to_20000");
    // Title 100 is open, without number or paid value, and belongs to CLIENTE 2; title 101 is paid
    // and holds number 101. Each open title starts a new client, so the 10,000 open ones belong to
    // 10,000 different clients.
    TcDb->Rede.Executa(
        "insert into recpag (id_recpag,tipo,empresa,cliente,documento,formapagamento,clienteconta,tipolancamento,"
        "datadocumento,datavencimento,valorprevisto,valorreal,numerodocumento) select seq,if(seq%100,'4','2'),'MATRIZ',"
        "concat('CLIENTE ',1+seq div 100),concat('DC-',lpad(seq,7,0)),'BOLETO','COBRANCA','NORMAL','2024-03-01',"
        "'2024-04-15',150,if(seq%100,150,null),if(seq%100,seq,'') from seq_1_to_1000000");
    // As the upgrade does; the first command to write a title would otherwise pay for it.
    VinculaTitulos();
}

// Rows above 1,000,000 are postings of a settled return and go away; every hundredth title becomes
// open and unnumbered again.
void Reabre() {
    TcDb->Rede.Executa("delete from recpag where id_recpag>1000000");
    TcDb->Rede.Executa("delete from fatotitulo");
    TcDb->Rede.Executa(
        "update recpag set tipo='2',valorreal=null,datapagamento=null,numerodocumento='' where id_recpag%100=0");
    // The next slip then gets 1000001, clear of the old numbers, and SettleReturn builds its
    // payments on that.
    TcDb->Rede.Executa("update conta set nossonumero='1000000'");
    AguardaLimpeza();
}

void Numera() {
    GravaBoletos(NumeraBoletos(LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "tipo='2'", .Ordem = "recno"})));
}

void NumberAndRemit(benchmark::State& estado) {
    PreparaCarteira();
    Reabre();
    for (auto _ : estado) {
        Numera();
        // A header, a line for each title and a trailer.
        if (LeArquivo(GravaRemessa(BoletosGravados()).Arquivo).count('\n') != Emitidos + 2) {
            estado.SkipWithError("the remittance does not hold every title");
        }
    }
}
// Three repetitions rather than three iterations, since a repetition calls the whole function and
// so runs Reabre before the titles are numbered again.
BENCHMARK(NumberAndRemit)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1)->Repetitions(3);

/// Each payment has a fee and interest, so it posts two rows.
void SettleReturn(benchmark::State& estado) {
    PreparaCarteira();
    Reabre();
    Numera();
    std::vector<boleto::TPagamentoDeTeste> pagamentos;
    for (int i = 1; i <= Emitidos; ++i) {
        // The numbers 1000001 to 1010000, as Numera has just given them out.
        pagamentos.push_back({.NossoNumero = std::to_string(1'000'000 + i), .Juros = 2, .Tarifa = 1.5_rs});
    }
    const TPedidoDeRetorno pedido =
        PedidoCompleto(MontaRetorno(boleto::ContaDeTeste(boleto::cobBradesco), boleto::c400, pagamentos));
    for (auto _ : estado) benchmark::DoNotOptimize(LerRetornoBaixa(pedido));
    const auto titulos = [](const TSql& condicao) {
        return TcDb->Rede.Valor({"select count(*) from recpag where ?", condicao}).Inteiro();
    };
    // No title may remain open, and 10,000 payments with two postings each must have added 20,000
    // rows.
    if (titulos("tipo='2'") != 0 || titulos("id_recpag>1000000") != 2 * Emitidos) {
        estado.SkipWithError("the return did not settle every title with its two postings");
    }
}
BENCHMARK(SettleReturn)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1)->Repetitions(3);

}  // namespace
}  // namespace torvic
