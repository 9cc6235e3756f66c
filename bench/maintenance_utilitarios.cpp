#include <benchmark/benchmark.h>

#include <QElapsedTimer>
#include <QProcess>
#include <QRegularExpression>

#include "common/tabelas/leiaute_txt.h"
#include "core/ftp/ftp.h"
#include "instalacao.h"
#include "maintenance/importacao/importacao.h"
#include "maintenance/log/consulta_log.h"
#include "memoria.h"
#include "platform/dataset/dataset.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

/// There and back. It runs first, while the peak of memory is still its own.
void TransferOf200Mb(benchmark::State& estado) {
    const QTemporaryDir remota, local;
    QProcess servidor;
    servidor.setProcessChannelMode(QProcess::MergedChannels);
    servidor.start("/usr/bin/python3", {"-m", "pyftpdlib", "--interface=127.0.0.1", "--port=0", "--write",
                                        "--directory", remota.path(), "--username=a", "--password=b"});
    const auto paraServidor = qScopeGuard([&] { servidor.kill(), servidor.waitForFinished(); });
    TContaFtp conta{.Pasta = "/", .Usuario = "a", .Senha = "b"};
    for (QString saida; conta.Endereco.isEmpty() && servidor.waitForReadyRead();) {
        conta.Endereco = QRegularExpression(R"(server on ([\d.:]+),)").match(saida += servidor.readAll()).captured(1);
    }
    QFile arquivo(local.filePath("pacote.zip"));
    const auto idaEVolta = [&](qint64 tamanho) {
        if (!arquivo.resize(tamanho) || !EnviaFtpGeral(conta, arquivo.fileName()) ||
            !RecebeFtpGeral(conta, arquivo.fileName())) {
            throw TErro("the transfer failed");
        }
    };
    AplicaEstilo();
    GravaArquivo(arquivo.fileName(), {});
    idaEVolta(1);
    const double antes = PicoDeMemoriaEmMb();
    for (auto _ : estado) idaEVolta(200 << 20);
    estado.counters["added_MB"] = PicoDeMemoriaEmMb() - antes;
}

void ImportOf100000Clients(benchmark::State& estado) {
    EsvaziaBancos();
    PassagemCompleta();
    GravaLeiauteTxt("cliente", {.Campos = {{"fantasia", 1, 40},
                                           {"nome", 41, 50},
                                           {"endereco", 91, 40},
                                           {"cgc", 131, 18},
                                           {"nascimento", 149, 10},
                                           {"multa", 159, 5}}});
    QStringList linhas;
    for (int i = 0; i < 100000; ++i) {
        const QString nome = "CLIENTE " + QString::number(i * 7919 % 100003);
        linhas << QString("%1%2%3%4")
                      .arg(nome, -40)
                      .arg(nome + " LTDA", -50)
                      .arg("RUA DAS FLORES", -40)
                      .arg("12.345.678/0001-9515/03/1980 2,00");
    }
    GravaLinhas(PreparaCaminho("txt/cliente.txt"), linhas);
    for (auto _ : estado) ImportaTxt(Importacoes()[1]);
}

/// Every row of a year, against the same rows read by one hand-written statement.
void FilterOfMillionLogRows(benchmark::State& estado) {
    EsvaziaBancos();
    std::vector<TSql> meses;
    for (int mes = 1; mes <= 12; ++mes) {
        const TSql tabela = Identificador(QString::asprintf("lg%02d2025", mes));
        TcDb->Rede.Executa(
            {"create table ? (recno int primary key,sistema varchar(20),data datetime,usuario varchar(40),"
             "operacao varchar(30),detalhe blob,empresa varchar(15)) select seq recno,'Cobranca' sistema,"
             "? + interval seq * 28 second data,'Ana' usuario,'Baixa Pagamento' operacao,repeat(md5(seq),4) detalhe,"
             "'MATRIZ' empresa from seq_1_to_83334",
             tabela, TData{2025, mes, 1}});
        meses.push_back({"select empresa,sistema,data,operacao,usuario,recno from ? where data>='2025-01-01'", tabela});
    }
    QElapsedTimer relogio;
    relogio.start();
    benchmark::DoNotOptimize(TcDb->Rede.Consulta(TSql::Junta(meses, " union all ") + " order by data desc"));
    const double sqlPuro = static_cast<double>(relogio.restart());
    TDataset lista;
    for (auto _ : estado) lista.AbreEmMemoria(EventosDoLog({.Inicio = {{2025, 1, 1}, {}}, .Fim = {{2026, 1, 1}, {}}}));
    if (lista.Total() < 1000000) throw TErro("rows are missing");
    estado.counters["over_ms"] = static_cast<double>(relogio.elapsed()) - 1.3 * sqlPuro;
}

BENCHMARK(TransferOf200Mb)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK(ImportOf100000Clients)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK(FilterOfMillionLogRows)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}  // namespace
}  // namespace torvic
