/*
 * Lets the user move a period of rows between the live tables and the history, in the direction
 * given to the constructor. The tab on show decides what is moved: Pedidos() turns its ticks, the
 * company and the dates into one or more requests. SigaHistoricoClick() checks the right and the
 * dates, collects the requests, asks for confirmation and only then hands each one to Atende(),
 * which calls Arquiva() and shows the totals. Each request is a transaction of its own, so when
 * there are two the first stays done even if the second fails.
 */
#include "maintenance/arquivamento/arquivamento.h"

#include <QElapsedTimer>

#include "common/chaves/direitos.h"
#include "core/conversao/datas.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "maintenance/arquivamento/historico.h"
#include "maintenance/contagem/contagem_estoque.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"

namespace torvic {
namespace {

// The values are tab indexes: Pedidos() casts the current index to this type, so the order here
// must match the order of the tabs given to Abas() in the constructor.
enum class TPagina { Financeiro, Estoque, Caixa, Producao, Dental, Danfe };

// This entry sits in the accounts list but is a filter, not a type of title, so Pedidos() takes it
// out of the types and reports it in its own field.
const QString ApenasConciliado = "Apenas Conciliado";
const QString AgendaConcluida = "Agenda Concluída";

TListaMarcavel* Lista(const char* nome, const QStringList& itens, bool marcados = false) {
    auto* lista = new TListaMarcavel(itens, marcados);
    lista->setObjectName(nome);
    return lista;
}

/// Ticks or clears the whole list, and clears itself when an item is cleared.
TCheck* TodosOsTipos(const char* nome, TListaMarcavel* lista) {
    auto* todos = new TCheck("Todos os tipos");
    todos->setObjectName(nome);
    // Qt emits clicked for the user's click but not for setChecked(), so a change made by code
    // does not run through the whole list.
    Conecta(todos, &QCheckBox::clicked, [lista](bool marcado) { lista->MarcaTodos(marcado); });
    lista->AoAlterar += [lista, todos] {
        if (!lista->TodosMarcados()) todos->Marca(false);
    };
    return todos;
}

// With 12 documents and 30 lines the text ends in "12 (itens: 30)"; with no lines the bracket is
// left out.
QString Quantos(const TArquivados& movidos) {
    const auto numero = [](qint64 quantos) { return Formatada(quantos, 0); };
    return "Registros transferidos: " + numero(movidos.Registros) +
           (movidos.Itens > 0 ? " (itens: " + numero(movidos.Itens) + ")" : "");
}

}  // namespace

// Members are initialised in the order of their declaration, and CkEstoqueTodos is built from
// CkMovimento, so CkMovimento must stay declared before it in the class.
TArquivamento::TArquivamento(TSentido sentido)
    : TForm(sentido == TSentido::Enviar ? "Enviar para Histórico" : "Trazer do Histórico", "Arquivamento"),
      sentido_(sentido),
      CkContas(Lista("CkContas", TiposDoAssunto(TAssunto::Contas) << ApenasConciliado)),
      CkMovimento(Lista("CkMovimento", TiposDoAssunto(TAssunto::Movimento))),
      CkCaixa(Lista("CkCaixa", {"Movimento de Caixa"})),
      CkDental(Lista("CkDental", QStringList(AgendaConcluida) + TiposDoAssunto(TAssunto::Tratamentos))),
      CkDanfe(Lista("CkDanfe", {"Danfe NFce"})),
      CkEstoqueTodos(TodosOsTipos("CkEstoqueTodos", CkMovimento)),
      CbEmpresaHst(
          new TCombo({.Itens = QStringList(QString()) + Variaveis.EmpresaVisivel, .Dica = "Em branco: todas"})),
      HistoricoInicio(new TEditData),
      HistoricoFim(new TEditData) {
    HistoricoInicio->ComecaPeriodoAte(HistoricoFim, TDias::Passados);
    // That page has nothing to choose from.
    TListaMarcavel* producao = Lista("CkProducao", {"Ordem de Produção"}, true);
    producao->setEnabled(false);
    PageArquivar = Abas({{"Financeiro", Coluna({CkContas, TodosOsTipos("CkFinanceiroTodos", CkContas)})},
                         {"Estoque", Coluna({CkMovimento, CkEstoqueTodos})},
                         {"Caixa", CkCaixa},
                         {"Produção", producao},
                         {"Dental", CkDental},
                         {"Danfe", CkDanfe}});
    Monta({PageArquivar, Linha({{"Empresa", CbEmpresaHst}}),
           Grupo("Período Conclusão", {Linha({{"Início", HistoricoInicio, 0}, {"Fim", HistoricoFim, 0}, Mola()})})});
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { SigaHistoricoClick(); }, "Executar ( Alt + S )");
    Rodape()->AdicionaSaida();
    DefineTamanho(500, 560);
}

void TArquivamento::SigaHistoricoClick() {
    const bool envia = sentido_ == TSentido::Enviar;
    if (!TemDireito(envia ? "utilitarioarquivar" : "utilitarioativar", true)) return;
    ValidaData(HistoricoInicio->Texto(), "a data Início", HistoricoInicio);
    ValidaData(HistoricoFim->Texto(), "a data Fim", HistoricoFim);
    Exige(HistoricoInicio->Data() <= HistoricoFim->Data(),
          ", a data Fim é anterior à data Início, por favor Verifique.", HistoricoFim);
    // Built before the question, so that a page with nothing ticked is refused without asking the
    // user to confirm anything.
    const std::vector<TPedidoDeArquivo> pedidos = Pedidos();

    const QString efeito =
        envia ? "no Arquivamento, todos os dados na faixa definida por você serão transferidos do Ativo para o "
                "Histórico. Posso Continuar ?"
              : "no Ativamento, todos os dados na faixa definida por você serão transferidos do Histórico para o "
                "Ativo. Posso Continuar ?";
    const TResposta resposta =
        Mensagem({.Texto = ", Você está realizando uma operação que requer toda a sua atenção, pois " + efeito,
                  .Tipo = TTipoMensagem::ErroSimNao,
                  .Cor = Cores::Amarelo});
    if (resposta != TResposta::Sim) return;
    // An exception from one request leaves the loop: those before it stay moved and those after it
    // do not start.
    for (const TPedidoDeArquivo& pedido : pedidos) Atende(pedido);
    // back() needs at least one request, which holds because Pedidos() refuses an empty selection.
    // The window stays open only when the agenda was the last request, that is, ticked alone on
    // its page; with treatments ticked too, the last one is Tratamentos and the window closes.
    if (pedidos.back().Assunto != TAssunto::Agenda) accept();
}

std::vector<TPedidoDeArquivo> TArquivamento::Pedidos() const {
    const bool envia = sentido_ == TSentido::Enviar;
    // Fills in the same fields for each subject, even those that do not concern it.
    // ApenasConciliado is read from the accounts list whichever tab is on show, which does no harm
    // because the planner looks at it for Contas alone.
    const auto pedido = [this](TAssunto assunto, const QStringList& tipos = {}) {
        return TPedidoDeArquivo{.Sentido = sentido_,
                                .Assunto = assunto,
                                .Tipos = tipos,
                                .TodosOsTipos = assunto == TAssunto::Movimento && CkEstoqueTodos->Marcado(),
                                .ApenasConciliado = CkContas->Marcados().contains(ApenasConciliado),
                                .Empresa = CbEmpresaHst->Texto(),
                                .Inicio = HistoricoInicio->Data(),
                                .Fim = HistoricoFim->Data()};
    };
    const auto exigeTipo = [](bool marcado, const QString& qual, QWidget* lista) {
        Exige(marcado, "Defina primeiro o tipo " + qual + ", Operação Abortada !!!", lista);
    };

    switch (static_cast<TPagina>(PageArquivar->currentIndex())) {
        case TPagina::Financeiro: {
            QStringList tipos = CkContas->Marcados();
            // With only the filter ticked the list is empty after this, and the request is refused
            // as having no type.
            tipos.removeAll(ApenasConciliado);
            exigeTipo(!tipos.isEmpty(),
                      envia ? "de dados a Enviar para o Histórico (Pagas, Recebidas, Comissão)"
                            : "de dados a Trazer do Histórico (Pagas, Recebidas, Comissão)",
                      CkContas);
            return {pedido(TAssunto::Contas, tipos)};
        }
        case TPagina::Estoque:
            exigeTipo(CkMovimento->AlgumMarcado(), "de dados (Venda, Compra, Pedido)", CkMovimento);
            return {pedido(TAssunto::Movimento, CkMovimento->Marcados())};
        case TPagina::Caixa:
            exigeTipo(
                CkCaixa->AlgumMarcado(),
                envia ? "de dados a Enviar para o Histórico de Caixa" : "de dados para Trazer do Histórico de Caixa",
                CkCaixa);
            return {pedido(TAssunto::Caixa)};
        case TPagina::Producao: return {pedido(TAssunto::Producao)};
        case TPagina::Dental: {
            exigeTipo(CkDental->AlgumMarcado(), "de dados a Arquivar (Agenda, Tratamento, Laudo ou Odontograma)",
                      CkDental);
            std::vector<TPedidoDeArquivo> pedidos;
            QStringList tipos = CkDental->Marcados();
            // The agenda has tables and texts of its own, so it becomes a separate request ahead
            // of the treatments. Ticking it together with "Laudo" gives two requests: Agenda, then
            // Tratamentos with just "Laudo".
            if (tipos.removeOne(AgendaConcluida)) pedidos.push_back(pedido(TAssunto::Agenda));
            if (!tipos.isEmpty()) pedidos.push_back(pedido(TAssunto::Tratamentos, tipos));
            return pedidos;
        }
        case TPagina::Danfe: break;
    }
    // Refused here, before the user is asked to confirm, because TextosDe() has no texts for
    // bringing a Danfe back and would throw later.
    Exige(envia, ", a Danfe arquivada não volta do Histórico.");
    exigeTipo(CkDanfe->AlgumMarcado(), "Danfe", CkDanfe);
    return {pedido(TAssunto::Danfe)};
}

void TArquivamento::Atende(const TPedidoDeArquivo& pedido) {
    QElapsedTimer relogio;
    relogio.start();
    TArquivados movidos;
    try {
        // Only a cancel gets the message below; other exceptions pass through to the caller with
        // their own text.
        movidos = Arquiva(pedido);
    } catch (const TAborto&) {
        Recusa(", a operação foi cancelada e nenhum registro foi transferido.");
    }
    // Reached only once Arquiva() has committed. The clock is read after this call, so the
    // duration shown includes it.
    if (pedido.Assunto == TAssunto::Movimento) TFrmContagemEstoque::MostraContagem(TTipoContagem::Completa, true);
    Mensagem({.Texto = TextoDeSucesso(pedido) + "\n" + Quantos(movidos),
              .Titulo = "Sucesso (Duração=" + DuracaoRelogio(relogio.elapsed() / 1000) + ")",
              .Cor = Cores::Verde});
}

}  // namespace torvic
