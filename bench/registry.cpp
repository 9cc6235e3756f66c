// The client registry, the client desk, the prospects and the phone book over 100,000 clients, as many prospects and
// 300,000 titles, up to the repainted window.

#include <benchmark/benchmark.h>

#include <QElapsedTimer>

#include "core/estado/variaveis.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/clientes/vida_cliente.h"
#include "registry/prospectos/cliente_potencial.h"
#include "registry/telefones/agenda.h"
#include "reports/visor/visores.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

void PreparaClientes() {
    static bool prontos = false;
    if (std::exchange(prontos, true)) return;
    PreparaBancoEstruturado();
    EntraComoAna();
    TcDb->Rede.Executa(
        "insert into cliente "
        "(id_cliente,ativo,empresa,fantasia,nome,cpf,celular,fonecomercial,endereco,cidade,historico) "
        "select seq+1,'S','MATRIZ',concat(elt(seq%5+1,'MARIA','JOSE','PADARIA','MERCADO','ANA'),' ',"
        "upper(left(md5(seq),12))),concat(upper(left(sha1(seq),24)),' COMERCIO LTDA'),"
        "concat(insert(insert(lpad(seq*9973,9,'0'),7,0,'.'),4,0,'.'),'-00'),concat('719',crc32(seq)%90000000+10000000),"
        "concat('(71) ',insert(crc32(-1*cast(seq as signed))%90000000+10000000,5,0,'-')),sha1(seq),'SALVADOR',"
        "repeat('x',200) from seq_1_to_100000");
    TcDb->Rede.Executa("update cliente set whatsapp=celular");
    TcDb->Rede.Executa(
        "insert into recpag (empresa,tipo,cliente,datavencimento,valorprevisto) select 'MATRIZ',if(seq=1,'2','4'),"
        "fantasia,'2024-01-10',100 from cliente,seq_1_to_3");
    const TSql colunas =
        "id_cliente,empresa,fantasia,nome,cpf,celular,whatsapp,fonecomercial,endereco,cidade,historico";
    TcDb->Rede.Executa({"insert into clipot (?) select ? from cliente", colunas, colunas});
    TcDb->Rede.Consulta("analyze table cliente,clipot,recpag");
}

template <class TJanela>
void AbreCadastro(benchmark::State& estado) {
    PreparaClientes();
    for (auto _ : estado) {
        TJanela::EditarCliente();
        const std::unique_ptr<TForm> form(FormAberto<TJanela>());
        form->repaint();
    }
}

void OpenRegistry(benchmark::State& estado) {
    AbreCadastro<TCadastroCliente>(estado);
}

void OpenProspects(benchmark::State& estado) {
    AbreCadastro<TClientePotencial>(estado);
}

void OpenPhoneBook(benchmark::State& estado) {
    PreparaClientes();
    for (auto _ : estado) {
        TAgenda agenda;
        agenda.show();
        agenda.repaint();
    }
}

void MailingLabels(benchmark::State& estado) {
    PreparaClientes();
    TcDb->Rede.Executa("update cliente set nome=concat('MALA ',nome) where id_cliente%10=0 and nome not like 'MALA%'");
    TcDb->Local.Executa(
        {"update ? set etqcoluna=3,etqaltura=76,etqcomprimento=250", Identificador(Variaveis.NomeConfigGrl())});
    TCadastroCliente cadastro;
    Preenche(ControleDe(cadastro, "Busca"), "MALA");
    for (auto _ : estado) {
        Clica(cadastro, "Etiquetas");
        const std::unique_ptr<TPreImprime> visor(FormAberto<TPreImprime>());
        estado.counters["pages"] = double(visor->Documento().Paginas.size());
    }
}

/// Types the whole text; the counter is its slowest key.
template <class TJanela>
void TecladoEm(benchmark::State& estado, const QString& texto) {
    PreparaClientes();
    TJanela janela;
    Preenche(ControleDe(janela, "Busca"), "A");
    std::vector<qint64> tempos(texto.size());
    for (auto _ : estado) {
        ControleDe<TEdit>(janela, "Busca")->Limpa();
        for (int i = 0; i < texto.size(); ++i) {
            QElapsedTimer relogio;
            relogio.start();
            Digita(janela, texto.mid(i, 1));
            janela.repaint();
            tempos[i] += relogio.elapsed();
        }
    }
    estado.counters["slowest_key_ms"] = double(std::ranges::max(tempos)) / double(estado.iterations());
}

void RegistrySearch(benchmark::State& estado, const QString& texto) {
    TecladoEm<TCadastroCliente>(estado, texto);
}

void DeskSearch(benchmark::State& estado, const QString& texto) {
    TecladoEm<TVidaCliente>(estado, texto);
}

void ProspectSearch(benchmark::State& estado, const QString& texto) {
    TecladoEm<TClientePotencial>(estado, texto);
}

void PhoneBookSearch(benchmark::State& estado, const QString& texto) {
    TecladoEm<TAgenda>(estado, texto);
}

BENCHMARK(OpenRegistry)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK_CAPTURE(RegistrySearch, Name, "MERCADO C4CA")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(DeskSearch, Name, "MERCADO C4CA")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(DeskSearch, NoMatch, "XAVIER")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(DeskSearch, Cpf, "49865000000")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(DeskSearch, Phone, "71987654321")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(OpenProspects)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK(OpenPhoneBook)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK_CAPTURE(ProspectSearch, Name, "MERCADO C4CA")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(ProspectSearch, Phone, "71987654321")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(PhoneBookSearch, Name, "MERCADO C4CA")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(PhoneBookSearch, Phone, "71987654321")->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(MailingLabels)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

}  // namespace
}  // namespace torvic
