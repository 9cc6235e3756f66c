/*
 * Sends one update statement both through the bare client library and through ExecutaSql, so that
 * the difference is the cost of the program's own layer. It also times the start of the database
 * server in a fresh folder, with and without a server already installed there.
 */
#include <benchmark/benchmark.h>
#include <mysql.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include "db/acesso/comandos.h"
#include "db/encerramento.h"
#include "db/inicio.h"
#include "instalacao.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

constexpr char Comando[] = "update conta set saldo=saldo+1 where recno=1";

// Puts back a single row with recno 1, the one that Comando updates, so both measurements start
// from the same table.
void PreparaConta() {
    EsvaziaBancos();
    GravaSql("create or replace table conta (recno int primary key, saldo double) select 1 recno, 0 saldo");
}

void BareStatement(benchmark::State& estado) {
    PreparaConta();
    // The bare connection goes to the same database over the same socket as the program's own.
    const TParametrosConexao& onde = TcDb->Rede.Parametros;
    const std::unique_ptr<MYSQL, decltype(&mysql_close)> mysql(mysql_init(nullptr), mysql_close);
    mysql_real_connect(mysql.get(), "localhost", "root", "", qUtf8Printable(onde.Banco), 0,
                       QFile::encodeName(onde.Socket).constData(), 0);
    for (auto _ : estado) {
        if (mysql_query(mysql.get(), Comando) != 0) estado.SkipWithError(mysql_error(mysql.get()));
    }
}

void StatementThroughExecutaSql(benchmark::State& estado) {
    PreparaConta();
    for (auto _ : estado)
        if (!ExecutaSql(Comando)) estado.SkipWithError("the statement failed");
}

/// From a stopped server to connected. The first start also installs the server.
void ServerStart(benchmark::State& estado, bool primeira) {
    const QString original = PastaPrograma();
    for (auto _ : estado) {
        estado.PauseTiming();
        const QTemporaryDir pasta;
        DefinePastaPrograma(pasta.path());
        // A whole untimed start and stop installs the server, so the timed start finds it in
        // place.
        if (!primeira) {
            RotinaMySql();
            LiberaBanco();
        }
        estado.ResumeTiming();
        RotinaMySql();
        estado.PauseTiming();
        LiberaBanco();
        // The program folder and the working directory must leave the temporary folder before
        // pasta goes out of scope and deletes it.
        DefinePastaPrograma(original);
        QDir::setCurrent(original);
        estado.ResumeTiming();
    }
}

BENCHMARK_CAPTURE(ServerStart, First, true)->Iterations(3)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerStart, Later, false)->Iterations(3)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BareStatement)->UseRealTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(StatementThroughExecutaSql)->UseRealTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace torvic
