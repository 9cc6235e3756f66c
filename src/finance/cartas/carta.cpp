/*
 * Keeps the texts of the collection letters, works out which notice a client is due, and builds
 * and records the letters themselves. MontaCartas gathers the sender, the payers' addresses and
 * the overdue titles into the data of one report, and lists who gets a letter and who is left out
 * for want of an address. RegistraCartas then writes the contacts, from whose occurrence names
 * ProximoAviso later finds the next text. The two share OcorrenciaDoAviso, so a change in its
 * wording would make notices already recorded go uncounted.
 */
#include "finance/cartas/carta.h"

#include "common/chaves/direitos.h"
#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/log.h"
#include "finance/boletos/pagador.h"
#include "finance/cobranca/contatos.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"
#include "reports/empresa.h"

namespace torvic {
namespace {

/// The fifth text is recorded as the fourth notice.
constexpr int Avisos = 4;

QString ColunaDoTexto(int indice) {
    return QString("textocarta%1").arg(indice + 1);
}

// Texts 0 to 3 give notices 1 to 4, and text 4 gives min(5, 4) = 4 as well.
QString OcorrenciaDoAviso(int indice) {
    return QString("EMITIDA CARTA %1. AVISO").arg(std::min(indice + 1, Avisos));
}

// Gives up to three lines: street, district, then postal code with city and state. Blank parts
// leave no separator or empty line behind, and a postal code without digits counts as blank.
QString EnderecoDe(const boleto::TSacado& cliente) {
    const auto junta = [](std::initializer_list<std::string> partes, const char* separador) {
        QStringList textos;
        for (const std::string& parte : partes) textos << ParaQt(parte);
        return JuntaPreenchidos(textos, separador);
    };
    const QString cep = TemDigitos(ParaQt(cliente.CEP)) ? ParaQt(cliente.CEP) : QString();
    return JuntaPreenchidos(
        {junta({cliente.Logradouro, cliente.Numero, cliente.Complemento}, ", "), ParaQt(cliente.Bairro),
         JuntaPreenchidos({cep, junta({cliente.Cidade, cliente.UF}, " - ")}, "   ")},
        "\n");
}

/// What the settings say of the firm's collection desk.
struct TCobradora {
    TCobradora() {
        const TLinha firma =
            LeSql(
                "select cobendereco,cobcidadeestado,cobcep,cobtelefone,cobemail,cobencargos,cobmensagemcarta from "
                "configquilar")
                .Primeira();
        const auto texto = [&](const char* coluna) { return firma[coluna].Texto().trimmed(); };
        const QString cep = texto("cobcep");
        Endereco =
            JuntaPreenchidos({texto("cobendereco"), texto("cobcidadeestado"), TemDigitos(cep) ? cep : ""}, " - ");
        Contato = JuntaPreenchidos({texto("cobtelefone"), texto("cobemail")});
        Mensagem = texto("cobmensagemcarta");
        // A negative rate counts as zero, so that the costs cannot lower the debt.
        Taxa = std::max(firma["cobencargos"].Moeda(), TMoeda());
    }

    /// The sender of a letter for that company, whose own address it has where the desk has none.
    QString Remetente(const TDadosEmpresa& empresa) const {
        return JuntaPreenchidos({PrimeiroPreenchido({Endereco, empresa.Remetente}), Contato}, "\n");
    }

    QString Endereco, Contato, Mensagem;
    /// Of the debt, for the costs.
    TMoeda Taxa;
};

}  // namespace

// Columns are read by position, so the select must keep them in the order of the texts. Carriage
// returns are taken out here and ComCrLf puts them back on storing, so that texts compare equal
// whatever their line ends.
TTextosDeCarta LeTextosDeCarta() {
    const TLinha linha =
        LeSql("select textocarta1,textocarta2,textocarta3,textocarta4,textocarta5 from configferrolimbado").Primeira();
    TTextosDeCarta textos;
    for (int i = 0; i < TextosDeCarta; ++i) textos[i] = linha[i].Texto().remove('\r');
    return textos;
}

void GravaTextoDeCarta(int indice, const QString& texto, QString& lido) {
    Exige(TemDireito("utilitarioconfigurar"), ", você não tem direito a alterar os textos das cartas !!!");
    const QString guardado = LeTextosDeCarta()[indice];
    // Suppose the edit began from "A", another workstation stored "B" and this one saves "C". The
    // exchange puts "B" in `lido` before the throw, so a second attempt finds no difference and
    // writes "C". If the other had stored "C" too, there is no conflict and the first attempt goes
    // through.
    if (std::exchange(lido, guardado) != guardado && guardado != texto) {
        throw Erro(QString("O texto %1 foi alterado em outra estação. Nada foi gravado: grave de novo para que fique o "
                           "seu, ou saia sem gravar e abra a carta outra vez para ver o outro.")
                       .arg(indice + 1));
    }
    if (GravaSql(
            {"update configferrolimbado set ?=?", Identificador(ColunaDoTexto(indice)), ParaBlob(ComCrLf(texto))}) == 0)
        throw Erro("A configuração financeira não tem registro: use Utilitários > Indexa.");
    // What was just written becomes the base of the next comparison; otherwise the next change
    // would look like one from another workstation.
    lido = texto;
    GravaLog("Alteração", ColunaDoTexto(indice) + ": " + texto);
}

QString TextoDaCarta(const TTextosDeCarta& textos, int indice) {
    return textos[indice].trimmed().isEmpty() ? textos[0] : textos[indice];
}

// Starts from the due date of the first title with notice 0, so an older notice loses the
// comparison. With a first title due on 10 March, notice 3 sent in February is ignored and the
// result is 0, while notice 1 sent on 20 March gives 1, the second text. The number of the last
// notice, from 1, is thus the index of the next text, from 0. After notice 4 it stays at 4, the
// last text. This relies on the titles being in order of due date.
int ProximoAviso(const TDevedor& devedor) {
    std::pair<TDataHora, int> ultimo;
    if (!devedor.Titulos.empty()) ultimo.first = {devedor.Titulos.front().Vencimento, {}};
    for (const TLinha& contato : ContatosDoCliente(devedor.Ficha))
        for (int i = 0; i < Avisos; ++i)
            if (Iguais(contato["ocorrencia"].Texto(), OcorrenciaDoAviso(i)))
                ultimo = std::max(ultimo, {contato["datahoracontato"].DataHora(), i + 1});
    return ultimo.second;
}

TCartas MontaCartas(std::span<const TDivida> dividas, const QString& texto, TData hoje) {
    const TCobradora cobradora;
    QStringList nomes;
    for (const TDivida& divida : dividas) nomes << divida.Devedor->Ficha.Fantasia;
    const TPagadores pagadores(nomes);
    std::map<QString, TDadosEmpresa> empresas;

    TCartas cartas;
    const auto linhas = DadosEmMemoria({"carta", "logo", "firma", "remetente", "nome", "endereco", "encargos", "apagar",
                                        "documento", "vencimento", "dias", "valor", "corrigido", "local"});
    for (const TDivida& divida : dividas) {
        // Credits can bring the balance to zero or below; such a client gets no letter and is not
        // listed as lacking an address.
        if (divida.Total.Corrigido <= 0) continue;
        const TPagador* pagador = pagadores.Procura(divida.Devedor->Ficha.Fantasia, divida.Credora());
        if (!pagador || pagador->Sacado.Logradouro.empty()) {
            cartas.SemEndereco << PrimeiroPreenchido({divida.Devedor->Ficha.Fantasia, "(sem cliente)"});
            continue;
        }
        // Added before the rows, because the size of the list is the letter's number: the first
        // letter is 1, and its rows share that number. The pointer leads into the caller's
        // `dividas`, which must outlive the result.
        cartas.Destinatarios.push_back(&divida);
        const QString sigla = divida.Credora();
        // The data of a company is loaded once, however many letters it sends.
        if (!empresas.contains(sigla)) empresas[sigla] = CarregaDadosEmpresa(sigla);
        const TDadosEmpresa& empresa = empresas[sigla];
        const QString remetente = cobradora.Remetente(empresa);
        const QString endereco = EnderecoDe(pagador->Sacado);
        // At a rate of 10, a corrected debt of 200.00 has costs of 20.00, and 220.00 is demanded.
        const TMoeda encargos = divida.Total.Corrigido.Percentual(cobradora.Taxa, 2);
        // One row for each title, with the letter's own data and totals repeated in all of them.
        // The report must not add up `encargos` or `apagar` over the rows.
        for (const TTituloVencido* titulo : divida.Titulos) {
            linhas->Adiciona({static_cast<int>(cartas.Destinatarios.size()), empresa.Logo, empresa.Nome, remetente,
                              ParaQt(pagador->Sacado.NomeSacado), endereco, encargos, divida.Total.Corrigido + encargos,
                              titulo->Documento, titulo->Vencimento, titulo->Dias, titulo->Valor, titulo->Corrigido,
                              JuntaPreenchidos({empresa.Cidade, DataPorExtenso(hoje)}, ", ")});
        }
    }
    // A template that a firm changed in the first versions reads the place and the sender here.
    const TDadosEmpresa comum = empresas.size() == 1 ? empresas.begin()->second : CarregaDadosEmpresa({});
    cartas.Pedido = {
        .Modelo = "cartacobranca.fr3",
        .TituloPrincipal = "Carta de cobrança",
        .Dados = {linhas, LinhaUnica({{"local", JuntaPreenchidos({comum.Cidade, DataPorExtenso(hoje)}, ", ")},
                                      {"remetente", cobradora.Remetente(comum)},
                                      {"moeda", Variaveis.MoedaSimbolo},
                                      {"taxa", cobradora.Taxa},
                                      {"texto", texto},
                                      {"mensagem", cobradora.Mensagem}})},
        .Saida = {.NomeArquivo = "carta", .DeVariosClientes = cartas.Destinatarios.size() > 1}};
    // The e-mail and the client go with the output only when there is a single letter, as a file
    // with several holds the debts of others.
    if (cartas.Destinatarios.size() == 1) {
        cartas.Pedido.Saida.EmailPendente = cartas.Destinatarios[0]->Devedor->Ficha.Email;
        cartas.Pedido.Saida.AssociadoPendente = cartas.Destinatarios[0]->Devedor->Ficha.Fantasia;
    }
    return cartas;
}

void RegistraCartas(const TCartas& cartas, int indice) {
    // Looked up before the list is made, so that an occurrence missing from the table stops the
    // recording before any contact is written.
    const qint64 ocorrencia = IdDaOcorrencia(OcorrenciaDoAviso(indice));
    Exige(ocorrencia > 0, ", a ocorrência [" + OcorrenciaDoAviso(indice) + "] não está na tabela de ocorrências !!!");
    std::vector<TContatado> clientes;
    for (const TDivida* divida : cartas.Destinatarios) clientes.push_back({&divida->Devedor->Ficha, divida->Credora()});
    RegistraConcluidos(clientes, ocorrencia);
}

}  // namespace torvic
