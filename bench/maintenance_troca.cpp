#include <benchmark/benchmark.h>

#include "core/estado/variaveis.h"
#include "instalacao.h"
#include "maintenance/troca/pacote.h"
#include "maintenance/troca/pessoas.h"
#include "maintenance/troca/recepcao.h"
#include "memoria.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

const TEscopo Norte{"NORTE", {2024, 1, 1}, {2024, 12, 31}};

void Esvazia() {
    static bool pronto = false;
    if (!std::exchange(pronto, true)) {
        EsvaziaBancos();
        PassagemCompleta();
        TcDb->ArqCaptura.Parametros = TcDb->Rede.Parametros;
        TcDb->ArqCaptura.Parametros.Banco = "captura";
    }
    for (const char* tabela : {"cliente", "recpag"}) TcDb->Rede.Executa({"truncate ?", Identificador(tabela)});
}

/// That many clients and as many open titles.
void Povoa(qint64 linhas) {
    Esvazia();
    const TSql numeros = Identificador("seq_1_to_" + QString::number(linhas));
    TcDb->Rede.Executa(
        {"insert into cliente (id_cliente,empresa,fantasia,nome,cgc,endereco,cidade,email,celular) "
         "select seq,'NORTE',concat('CLIENTE ',seq),concat('CLIENTE ',seq,' LTDA'),lpad(seq,14,'1'),"
         "concat('RUA ',md5(seq)),'SALVADOR',concat('c',seq,'@example.com'),71900000000+seq from ?",
         numeros});
    TcDb->Rede.Executa(
        {"insert into recpag (id_recpag,empresa,tipo,cliente,documento,historico,formapagamento,datadocumento,"
         "datavencimento,valorprevisto) select seq,'NORTE','2',concat('CLIENTE ',seq),concat('D',seq),"
         "concat('MENSALIDADE ',md5(seq)),'BOLETO','2024-01-01'+interval seq%300 day,'2024-12-01',seq%999 from ?",
         numeros});
    // As the upgrade and the first package did.
    VinculaTitulos();
    IdentificaPessoas();
    AguardaLimpeza();
}

QString Pacote(qint64 linhas) {
    return CaminhoPrograma(QString::number(linhas) + ".zip");
}

void Pack(benchmark::State& estado) {
    Povoa(estado.range(0));
    for (auto _ : estado) Empacota(Pacote(estado.range(0)), Norte, EnviosDaFilial(Norte), {});
}

/// Into empty tables, or over the rows that the same package brought before.
void Merge(benchmark::State& estado) {
    const qint64 linhas = estado.range(0);
    if (!QFile::exists(Pacote(linhas))) {
        Povoa(linhas);
        Empacota(Pacote(linhas), Norte, EnviosDaFilial(Norte), {});
    }
    Esvazia();
    const auto recebe = [&] {
        const QString recebido = CaminhoPrograma("recebido.zip");
        CopiaArquivo(Pacote(linhas), recebido);
        TBancoDeCaptura captura;
        if (!IncorporaPacoteDaFilial(captura, recebido, Norte, Variaveis.DataHoje).Falhas.isEmpty())
            throw TErro("the merge failed");
    };
    const bool repetido = estado.range(1);
    if (repetido) recebe();
    for (auto _ : estado) recebe();
    if (TcDb->Rede.Valor("select count(*) from recpag").Inteiro() != linhas) throw TErro("wrong number of titles");
    estado.counters["peak_MB"] = PicoDeMemoriaEmMb();
}

BENCHMARK(Pack)->Arg(10'000)->Arg(100'000)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();
BENCHMARK(Merge)->ArgsProduct({{10'000, 100'000}, {0, 1}})->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}  // namespace
}  // namespace torvic
