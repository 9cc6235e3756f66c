/*
 * Builds the buttons of the accounts form from one table and keeps what a button does apart from
 * how it looks. The constructor makes a disabled button for each row of Fichas and puts it in the
 * bar, the operations row or the footer. Liga later hands over the action and enables the button,
 * and a click looks the action up by command. AplicaVisao decides which buttons show for a view,
 * and ImagemFiltro tells whether a filter is on. All of these find their button in the map that
 * the constructor fills.
 */
#include "finance/contas/botoes_contas.h"

#include "common/chaves/direitos.h"
#include "core/janelas/ajuda.h"
#include "platform/widgets/ajuste.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

// The constructor compares each row of the table with the one before it, so the rows of one place
// must stay together, or the bar gets a separator in the middle of a group.
enum class TLugar { Edicao, Lista, Direita, Operacoes, Rodape };

// Comando is the key to both maps, so it must not repeat in the table: a second row would take
// over the entry of the first, whose button Liga could then no longer reach.
struct TFichaDoBotao {
    TComando Comando;
    TLugar Lugar;
    const char* Nome;
    const char* Rotulo;
    const char* Icone;
    const char* Dica;
    // False unless a row says otherwise, so a button added without thought for the history stays
    // hidden there.
    bool NaConsulta = false;
};

using enum TComando;
using enum TLugar;

// clang-format off
constexpr TFichaDoBotao Fichas[] = {
    {Incluir, Edicao, "BtIncluir", "Incluir", "incluir", "Novo lançamento (Ins)"},
    {Alterar, Edicao, "BtAlterar", "Alterar", "alterar", "Alterar o lançamento"},
    {Excluir, Edicao, "BtExcluir", "&Excluir", "excluir", "Excluir o lançamento (Alt + E)"},
    {Gravar, Edicao, "BtGravar", "&Salvar", "gravar", "Salvar o lançamento (Alt + S)"},
    {Cancelar, Edicao, "BtCancelar", "Cance&lar", "cancelar", "Desfazer a alteração (Alt + L)"},
    {Filtro, Lista, "BtFiltro", "&Filtro", "filtro", "Filtrar Lançamento", true},
    {Refresh, Lista, "BtRefresh", "Atuali&zar", "refresh", "Recarregar a lista (Alt + Z)", true},
    {Agrupar, Lista, "BtAgrupar", "Agrupar", "agrupar", "Agrupar os itens Selecionados no Topo"},
    {Imprimir, Lista, "BtImprimir", "Im&primir", "preview", "Listagens (Alt + P)", true},
    {Historico, Lista, "BtHistorico", "Histórico", "historico", "Consultar os lançamentos arquivados"},
    {Ativo, Lista, "BtAtivo", "Ativo", "tabela", "Voltar ao arquivo ativo"},
    {Saida, Direita, "BtSaida", "Saída", "saida", "Fechar (Esc)", true},

    {Boleto, Operacoes, "BtBoleto", "&Boleto", "boleto", "Boletos dos marcados, ou de toda a lista (Alt + B)"},
    {Recibo, Operacoes, "BtRecibo", "Rec&ibo", "recibo", "Recibo dos marcados com duplo clique ou Ctrl + Espaço (Alt + I)"},
    {BaixaMultipla, Operacoes, "BtBaixaMultipla", "Bai&xa", "baixa", "Baixa múltipla e retorno do banco (Alt + X)"},
    {Clonar, Operacoes, "BtClonar", "Clo&nar", "clonar", "Clonar registro"},
    {Rateio, Operacoes, "BtRateio", "Rateio", "rateio", "Rateio"},
    {Distribuir, Operacoes, "BtDistribuir", "Distrib&uir", "distribuir", "Distribuir valores (Alt + U)"},
    {Custodia, Operacoes, "BtCustodia", "Custódia", "custodia", "Custódia de Cheque / Antecipação de Cartão"},
    {Comissao, Operacoes, "BtComissao", "Co&missão", "comissao", "Lançar comissão (Alt + M)"},
    {NfeServico, Operacoes, "BtNfeServico", "NFS-e", "relatorio", "Nota fiscal eletrônica de serviço"},
    {Perdido, Operacoes, "BtPerdido", "Perdido", "perdido", "Transfere para fundos perdidos"},
    {AtivarPerdido, Operacoes, "BtAtivarPerdido", "Ativar", "feliz", "Ativar Fundos Perdidos"},
    {NaoPagar, Operacoes, "BtNaoPagar", "Não pagar", "stop", "Transfere para contas que não serão pagas"},
    {AtivarNaoPagar, Operacoes, "BtAtivarNaoPagar", "Ativar Pagar", "pagar", "Devolve para contas a pagar"},

    {Realizado, Rodape, "BtRealizado", "&Realizado", "baixa", "Baixar hoje pelo valor previsto (Alt + R)"},
    {Conciliado, Rodape, "BtConciliado", "&Conciliado", "conciliar", "Baixar e conciliar (Alt + C)"},
    {Calculadora, Rodape, "BtCalculadora", "Cálculo", "calculadora", "Calculadora", true},
    {Vinculado, Rodape, "BtVinculado", "&Vinculado", "vinculo", "Documentos vinculados (Alt + V)", true},
    {Ostrela, Rodape, "BtOstrela", "Ostrela", "ostrela", "Acesso a Ocorrências do Ostrela - Alt + K", true},
    {EnviarDocumento, Rodape, "NewUpload", "Enviar", "upload", "Guardar um PDF deste lançamento"},
    {VerDocumento, Rodape, "NewLupa", "Ver doc", "busca", "Ver o PDF deste lançamento", true},
};
// clang-format on

QWidget* Fileira(QHBoxLayout* linha) {
    // The widget takes ownership of the layout, but has no parent itself until somebody places it.
    auto* fileira = new QWidget;
    fileira->setLayout(linha);
    linha->setContentsMargins({});
    linha->setSpacing(2);
    linha->setAlignment(Qt::AlignLeft);
    return fileira;
}

}  // namespace

TBotoesContas::TBotoesContas(TBarraBotoes* barra) : DoRodape(Fileira(new QHBoxLayout)) {
    QWidget* operacoes = Fileira(new TLeiauteFila);
    barra->Abaixo(operacoes);
    std::optional<TLugar> anterior;
    for (const TFichaDoBotao& ficha : Fichas) {
        // The action is looked up at the click, since none is bound yet and Liga may replace it.
        // The row can be held by reference because Fichas lives as long as the program.
        QToolButton* botao = BotaoDeBarra(
            ficha.Rotulo, ficha.Icone, [this, &ficha] { acoes_[ficha.Comando](); }, ficha.Dica);
        botao->setObjectName(ficha.Nome);
        // Until Liga enables it there is nothing in acoes_ to run for this command.
        botao->setEnabled(false);
        SocorroTorvic(botao);
        botoes_[ficha.Comando] = botao;

        if (ficha.Lugar == TLugar::Operacoes) {
            botao->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
            operacoes->layout()->addWidget(botao);
        } else if (ficha.Lugar == Rodape) {
            DoRodape->layout()->addWidget(botao);
        } else {
            // Nothing comes before the first row, so it counts as a change of place too: Incluir
            // calls Separa, Alterar does not, Filtro does again, and Saida calls ADireita instead.
            if (anterior != ficha.Lugar) ficha.Lugar == Direita ? barra->ADireita() : barra->Separa();
            barra->Adiciona(botao);
        }
        anterior = ficha.Lugar;
    }
}

void TBotoesContas::Liga(TComando comando, TAcao acao) {
    // Tested before the move on the next line, which may leave the parameter empty. Passing an
    // empty action greys the button again.
    Botao(comando)->setEnabled(bool(acao));
    acoes_[comando] = std::move(acao);
}

void TBotoesContas::AplicaVisao(const TVisao& visao, bool consulta) {
    PermiteBotao(Botao(Realizado), Concedido(visao.Direitos.Alterar));
    PermiteBotao(Botao(Conciliado), Concedido(visao.Direitos.Conciliar));
    for (const TFichaDoBotao& ficha : Fichas) {
        // Outside the history it is enough that the view offers the command. In the history the
        // row must also carry NaConsulta: Imprimir can stay, Gravar goes.
        Botao(ficha.Comando)->setVisible(visao.Oferece(ficha.Comando) && (!consulta || ficha.NaConsulta));
    }
    // Must follow the loop, which hides this button in the history because its row lacks
    // NaConsulta. It shows there and nowhere else, whatever the view offers.
    Botao(Ativo)->setVisible(consulta);
}

void TBotoesContas::ImagemFiltro(bool ativo, const QString& descricao) {
    Botao(Filtro)->setIcon(Icone(ativo ? "filtroativo" : "filtro"));
    // The tip is rich text, so a description with a < in it would be taken for markup if it were
    // not escaped.
    Botao(Filtro)->setToolTip(ativo ? "<b>Filtro ativo</b><br>" + descricao.toHtmlEscaped() : "Filtrar Lançamento");
}

}  // namespace torvic
