#include <benchmark/benchmark.h>

#include <QElapsedTimer>
#include <thread>

#include "instalacao.h"
#include "maintenance/backup/catalogo_backup.h"
#include "maintenance/backup/copia.h"
#include "maintenance/backup/restauracao.h"
#include "memoria.h"

namespace torvic {
namespace {

QString Pasta() {
    static const QTemporaryDir pasta;
    return pasta.path();
}

/// With the columns filled that a real title has, since the work goes by the byte.
void PreparaTitulosCompletos() {
    static bool prontos = false;
    if (std::exchange(prontos, true)) return;
    PreparaTitulos();
    TcDb->Rede.Executa(
        "update recpag set historico=concat('MENSALIDADE REFERENTE AO CONTRATO ', md5(recno)), maquina='a0', "
        "custoprincipal='RECEITAS OPERACIONAIS', custosecundario='PRESTACAO DE SERVICOS', formapagamento='BOLETO', "
        "operador='ANA', id_cliente=recno % 20011, datadocumento=datavencimento, datacompetencia=datavencimento, "
        "datapagamento=datavencimento, valorreal=recno % 99991 / 100, datahoraatualizado=now()");
}

void CopiaTudo() {
    const QStringList tabelas = TabelasDoBackupCompleto();
    if (!FazBackup({.Tabelas = tabelas, .Destino = Pasta()}).empty()) throw TErro("the backup failed");
}

/// Every table, while another workstation keeps writing; its longest wait is reported.
void BackupOfMillionTitles(benchmark::State& estado) {
    PreparaTitulosCompletos();
    qint64 maiorEspera = 0;
    std::jthread estacao([&](std::stop_token parar) {
        TConexao conexao(TcDb->Rede.Parametros);
        for (QElapsedTimer espera; !parar.stop_requested();
             std::this_thread::sleep_for(std::chrono::milliseconds(20))) {
            espera.start();
            conexao.Executa("update recpag set valorreal=rand() where recno=1");
            maiorEspera = std::max(maiorEspera, espera.elapsed());
        }
    });
    for (auto _ : estado) CopiaTudo();
    estacao = {};
    estado.counters["wait_s"] = maiorEspera / 1000.0;
    estado.counters["peak_MB"] = PicoDeMemoriaEmMb();
}

void RestoreOfMillionTitles(benchmark::State& estado) {
    PreparaTitulosCompletos();
    if (ArquivosZip(Pasta()).isEmpty()) CopiaTudo();
    const QMap<QString, QString> zips = ArquivosZip(Pasta());
    std::vector<TTabelaARestaurar> tabelas;
    for (const QString& tabela : zips.keys()) tabelas.push_back({tabela, {zips[tabela]}});
    for (auto _ : estado) {
        if (!RestauraTabelas(tabelas, [](const QString&, double) {}).empty()) throw TErro("the restore failed");
    }
    estado.counters["peak_MB"] = PicoDeMemoriaEmMb();
}

BENCHMARK(BackupOfMillionTitles)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK(RestoreOfMillionTitles)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}  // namespace
}  // namespace torvic
