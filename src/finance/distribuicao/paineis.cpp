/*
 * Two panels that turn titles into typed parts: one splits the marked titles into others, the
 * other shares the current title among result centres. Each gives the base panel its texts, its
 * test of the right to undo and its undo function, and the base calls `Inicia` when there is no
 * undo to offer. `Inicia` checks the titles and opens the rows; the run button then leads to
 * `Executa`. The split keeps its sources in `origens_`, filled once at opening and read by the
 * proposal, the confirmation and the write, so all three work on the same titles.
 */
#include "finance/distribuicao/paineis.h"

#include "common/chaves/direitos.h"
#include "core/conversao/valores.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "finance/boletos/nosso_numero.h"
#include "finance/contas/dados/recusas.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/contas/retroativo.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/titulos/marcacao.h"

namespace torvic {
namespace {

// Refusing comes first, so that nobody is asked about an undo that cannot be done.
void ConfirmaEDesfazDistribuicao(const TTitulo& origem) {
    ExigeDesfazivel(origem);
    QStringList avisos{AvisoDeBoletos(PartesDaDistribuicao(origem))};
    avisos.removeAll("");
    if (const TMoeda pago = PagoSoNaDistribuicao(origem); pago > 0)
        avisos << "Com a distribuição se desfaz o pagamento de " + EmMoeda(pago) +
                      " lançado nela, que volta a ser devido.";
    // The general question was already put by the base panel, so this one appears only when a slip
    // or a payment gives something to warn about.
    if (avisos.isEmpty() || Confirma(", confirma que desfaz a distribuição ?\n\n" + avisos.join("\n\n")))
        DesfazDistribuicao(origem);
}

/// Which parts are owed at more than was typed.
QString AvisoDaTaxa(std::span<const TTitulo> origens, const std::vector<TTitulo>& partes) {
    // The loop pairs both lists by index, which needs `SemTaxaDeCartao` to return the parts in the
    // order and number it received.
    const std::vector<TTitulo> devidas = SemTaxaDeCartao(origens, partes);
    QStringList linhas;
    for (std::size_t i = 0; i < partes.size(); ++i) {
        if (devidas[i].ValorPrevisto == partes[i].ValorPrevisto) continue;
        linhas << partes[i].Cliente + " com [" + partes[i].FormaPagamento + "]: de " +
                      EmMoeda(partes[i].ValorPrevisto) + " a " + EmMoeda(devidas[i].ValorPrevisto);
    }
    if (linhas.isEmpty()) return {};
    return "Do valor a distribuir foi abatida a taxa do cartão. Sem ele, o cliente deve também a taxa:\n" +
           linhas.join('\n');
}

}  // namespace

TPainelDistribuicao::TPainelDistribuicao(TMesaDeContas& mesa)
    : TPainelDePartes(mesa, {.Titulo = " Distribuir Valores Financeiros",
                             .Nome = "PnDistribuir",
                             .Abandono = " deseja abandonar a distribuição de valores ?",
                             .ComPagamento = true,
                             .Comando = TComando::Distribuir,
                             .Dica = "Distribuir valores (Alt + U)",
                             .Desfazivel = EhOrigemDeDistribuicao,
                             .TemDireitoDeDesfazer = [] { return TemDireito("cprdesfazerdistribuir"); },
                             .DicaDeDesfazer = "Desfazer distribuir valores (Alt + U)",
                             .PerguntaDeDesfazer = ", Deseja desfazer distribuição ?",
                             .Desfaz = ConfirmaEDesfazDistribuicao}) {}

void TPainelDistribuicao::Inicia() {
    mesa_.GravaEFicaNoTitulo();
    ConfereMarcas(mesa_);
    origens_ = TitulosMarcados();
    // An empty list is refused here because the next step reads the current title.
    if (origens_.empty() || mesa_.RecPag().Vazio()) {
        Recusa("selecione os eventos a serem distribuidos com duplo click !!!" + QString(MarcarPeloTeclado),
               &mesa_.Grade());
    }
    // The current title is checked along with the marked ones, even when it has no mark itself.
    std::vector<TTitulo> envolvidos = origens_;
    envolvidos.insert(envolvidos.begin(), mesa_.TituloAtual());
    ComRecusas(mesa_, [&] { ExigeDistribuiveis(envolvidos); });
    // Moves the current title to the front and keeps the order of the rest: A, B, C with C current
    // become C, A, B. If it is not marked the order stays, and the first marked title serves as
    // the model.
    const auto atual = std::ranges::find(origens_, mesa_.RecPag().Recno(), &TTitulo::Recno);
    if (atual != origens_.end()) std::rotate(origens_.begin(), atual, atual + 1);
    Abre(origens_.front(), ValorADistribuir(origens_));
}

TTitulo TPainelDistribuicao::Proposta() const {
    TTitulo proposta = ProximaParte(origens_, Partes());
    // A row must have one.
    if (proposta.FormaPagamento.isEmpty()) proposta.FormaPagamento = Modelo().FormaPagamento;
    return proposta;
}

bool TPainelDistribuicao::ConfirmaExecucao() {
    // With sources paid on the 5th and the 9th, a part dated the 9th passes unasked, while one
    // dated the 10th must fall on a released date.
    for (const TTitulo& parte : Partes()) {
        // What was paid before keeps its day.
        if (std::ranges::count(origens_, parte.DataPagamento, &TTitulo::DataPagamento) == 0)
            ExigeDataLiberada(mesa_.TipoAtual(), parte.DataPagamento, DataServidor(), DescricaoDoTitulo(parte));
    }
    QStringList avisos{AvisoDaTaxa(origens_, Partes()), AvisoDeBoletos(origens_)};
    avisos.removeAll("");
    return avisos.isEmpty() || Confirma(", confirma a distribuição ?\n\n" + avisos.join("\n\n"));
}

QString TPainelDistribuicao::Executa() {
    // `Modelo()` is the first source, as given to `Abre`, and lends the new titles their family
    // and invoice number.
    return "Todos os Valores Foram Distribuidos. Número " + DistribuiValores(origens_, Modelo(), Partes());
}

TPainelRateio::TPainelRateio(TMesaDeContas& mesa)
    : TPainelDePartes(mesa, {.Titulo = " Ratiar por Centro de Resultado",
                             .Nome = "PnRateio",
                             .Abandono = " deseja abandonar o rateio ?",
                             .ComPagamento = false,
                             .Comando = TComando::Rateio,
                             .Dica = "Rateio",
                             .Desfazivel = EhPaiDeRateio,
                             .TemDireitoDeDesfazer = [] { return TemDireito("cprdesfazerrateio"); },
                             .DicaDeDesfazer = "Desfazer Rateio",
                             .PerguntaDeDesfazer = ", Deseja desfazer rateio ?",
                             .Desfaz = DesfazRateio}) {}

void TPainelRateio::Inicia() {
    mesa_.GravaEFicaNoTitulo();
    const TTitulo pai = mesa_.TituloAtual();
    ComRecusas(mesa_, [&] { ExigeRateavel(pai); });
    // The total is computed as for a split, over a span of just this one title.
    Abre(pai, ValorADistribuir({&pai, 1}));
}

QString TPainelRateio::Executa() {
    return "Todos os valores foram ratiados. Número " + RateiaTitulo(Modelo(), Partes());
}

}  // namespace torvic
