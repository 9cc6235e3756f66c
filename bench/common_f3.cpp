// One key in the lookup window over 100,000 clients, from the key press to the repainted list.

#include <benchmark/benchmark.h>

#include "common/dialogs/f3_janela.h"
#include "support/banco.h"
#include "support/gestos.h"

namespace torvic {
namespace {

void LookupKey(benchmark::State& estado) {
    ConectaBancoDeTeste();
    // A plain create fails if the table exists, so each of the two runs needs a database without
    // cliente.
    TcDb->Rede.Executa(
        "create table cliente (recno int primary key, fantasia varchar(40), cidade varchar(30), endereco varchar(80))"
        " charset latin1");
    // The names are hexadecimal digits, so about one in sixteen starts with the first key typed,
    // a.
    TcDb->Rede.Executa("insert into cliente select seq, md5(seq), 'SALVADOR', sha1(seq) from seq_1_to_100000");
    if (estado.range(0)) TcDb->Rede.Executa("alter table cliente add index (fantasia)");

    TF3AjudaSql janela({.Titulo = "Clientes", .Tabela = "cliente", .Colunas = {{"fantasia", 70}, {"cidade", 30}}});
    // Three letters and three backspaces bring the search back to empty, so the 60 passes are ten
    // equal rounds.
    const QString teclas = "abc\b\b\b";
    for (int i = 0; auto _ : estado) {
        Digita(janela, teclas.mid(i++ % teclas.size(), 1));
        janela.repaint();
    }
}

BENCHMARK(LookupKey)->ArgName("indexed")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);

}  // namespace
}  // namespace torvic
