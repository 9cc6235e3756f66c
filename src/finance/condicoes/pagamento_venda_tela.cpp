// The controls of the payment-terms form and their wiring.

#include <QTabBar>

#include "common/dialogs/calculadora.h"
#include "common/dialogs/f3.h"
#include "core/estado/variaveis.h"
#include "core/janelas/ajuda.h"
#include "finance/condicoes/pagamento_venda.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"
#include "platform/widgets/painel.h"

namespace torvic {

// Runs before the constructor fills the edits and wires their exits, so nothing here may count on
// their values. What depends on the side of the document comes from os_, which is ready by then.
void TPagamentoVenda::MontaTela() {
    TBarraBotoes* barra = Barra();
    Atalho(Qt::Key_Insert, barra->Adiciona(
                               "Ins", "incluir", [this] { IncluirClick(); }, "Incluir uma parcela (Insert)"));
    barra->Adiciona(
        "&Excluir", "excluir", [this] { DbgPagar->PagarTmp.Exclui(); }, "Excluir a parcela (Alt + E)");
    barra->Adiciona(
        "&Salvar", "gravar", [this] { GravarPagarClick(); }, "Salvar a parcela (Alt + S)");
    barra->Adiciona(
        "&Realizar", "baixa",
        [this] {
            // Not the discount of the instalment before this one.
            EdPagamentoDesconto->Limpa();
            PnPagamentoDesconto->Mostra(EdPagamentoDesconto);
        },
        "Realizar Pagamento Com desconto");
    barra->ADireita();
    barra->Adiciona("Calculadora", "calculadora", [] { AbreCalculadora(); });
    barra->Adiciona(
        "Ajuda", "help", [] { Ajuda ? Ajuda({}) : void(); }, "Ajuda (F1)");

    TEdit* pagador = EditFixo(os_.Pedido.ClienteFornecedor);
    TEdit* melhorDia = EditFixo(padroes_.MelhorDia);
    // They can be clicked, to copy their text, but Tab passes over them.
    for (TEdit* fixo : {pagador, melhorDia}) fixo->setFocusPolicy(Qt::ClickFocus);
    DefineLargura(melhorDia, 8);
    for (TEditNumero* total : {ValorTotal, Total}) DefineFonte(total, true);
    MontaPaginas();
    // This container is what the snapshot of F7 covers: the pages, the centre, the item and the
    // account. An edit placed outside it can change without ConfirmaTermos noticing. The discount
    // can stay outside, because a change in it empties the grid by itself.
    termos_ = Coluna({{TSForma, 0},
                      Linha({{"Centro de Resultado", CbPrincipal},
                             {"Plano de Contas", CbSecundario},
                             {"Conta Corrente", CbConta},
                             SigaPagamento})});
    Monta({
        Linha({{os_.Recebe ? "Cliente" : "Fornecedor", pagador},
               {"Melhor Dia", melhorDia},
               {"Data de Emissão", DataEmissao},
               {"Desconto em " + Variaveis.MoedaSimbolo, DbDesconto},
               {"Desconto em %", DescontoPercentual},
               {"Valor Total " + Variaveis.MoedaSimbolo, ValorTotal}}),
        {termos_, 0},
        {DbgPagar, 1},
        {Linha({{"Histórico", Historico, 1}, {"Total das Parcelas", Total}}), 0},
    });
    // Hidden for a document to pay, along with its part in the layout above.
    melhorDia->setVisible(os_.Recebe);
    QPushButton* enviar =
        Rodape()->Adiciona(QString("F8 - Distribua os Valores acima para Contas ") +
                               (os_.Pedido.Recebimento ? "a Receber / Recebidas" : "Pagar / Receber..."),
                           "siga", [this] { EnviarParaContasClick(); });
    Rodape()->AdicionaSaida();
    Status();
    MontaPainelDeDesconto();
    NomeiaTopicos({{melhorDia, "EdMelhorDia"},
                   {DataEmissao, "DataEmissao"},
                   {DbDesconto, "DbDesconto"},
                   {DescontoPercentual, "DescontoPercentual"},
                   {ValorTotal, "ValorTotal"},
                   {CbPrincipal, "CbPrincipal"},
                   {CbSecundario, "CbSecundario"},
                   {CbConta, "CbConta"},
                   {DbgPagar, "DbgPagar"},
                   {Historico, "Historico"},
                   {Total, "Total"},
                   {enviar, "EnviarParaContas"},
                   {EdPagamentoDesconto, "EdPagamentoDesconto"}});
    DefineTamanho(1260, 680);
}

// The position of a page serves as index into paginas_, as tab index and as TCondicao value. The
// pages must therefore be created in the order of that enumeration, and one that is not offered is
// hidden rather than left out, which would shift those after it.
void TPagamentoVenda::MontaPaginas() {
    const std::vector<TCondicao>& oferecidas = os_.Pedido.Paginas;
    for (const auto& [titulo, pagina] : CriaPaginasDePagamento({os_, padroes_, formas_, CbPrincipal})) {
        paginas_.push_back(pagina);
        const int indice = AdicionaAba(TSForma, titulo, pagina);
        // An empty list offers all of them. With just APrazo in the list, the other tabs exist but
        // stay hidden, and the keys refuse them too.
        TSForma->setTabVisible(indice, oferecidas.empty() || std::ranges::count(oferecidas, TCondicao(indice)) > 0);
    }
    // Starts on the lowest condition offered, so that the form never opens on a hidden tab. It is
    // set before the signal is connected and so triggers nothing.
    TSForma->setCurrentIndex(oferecidas.empty() ? 0 : static_cast<int>(std::ranges::min(oferecidas)));
    TSForma->setFocusPolicy(Qt::NoFocus);
    TSForma->tabBar()->setFocusPolicy(Qt::NoFocus);
    // A change before the form is visible is passed over, since Mostrou calls TSFormaChange once
    // the form appears.
    Conecta(TSForma, &QTabWidget::currentChanged, [this] {
        if (isVisible()) TSFormaChange();
    });
}

void TPagamentoVenda::MontaPainelDeDesconto() {
    auto* historico = new TMemo({.Linhas = 5, .SomenteLeitura = true});
    historico->DefineTexto(padroes_.Historico);
    // The client's history can be scrolled with the mouse, while Tab keeps to the percentage and
    // the buttons.
    historico->setFocusPolicy(Qt::ClickFocus);
    PnPagamentoDesconto = new TPainelFlutuante(this, "Pagamento com Desconto");
    PnPagamentoDesconto->Monta(
        {{"Histórico do Cliente", historico}, Linha({{"Informe o % de Desconto", EdPagamentoDesconto}, Mola()})});
    PnPagamentoDesconto->Rodape()->Adiciona("Siga", "siga", [this] { PagamentoDescontoSigaClick(); });
    PnPagamentoDesconto->Rodape()->AdicionaSaida();
    PnPagamentoDesconto->Exclusivo = true;
    // The panel is built once and merely hidden, ready for the next instalment. The focus returns
    // to the grid, where the row to be paid was chosen.
    PnPagamentoDesconto->AoFechar = [this] {
        PnPagamentoDesconto->Esconde();
        Foco(DbgPagar);
    };
}

void TPagamentoVenda::LigaListas() {
    constexpr int Linhas = 12;
    const TSql centros = CentrosDe(os_);
    ComboF3AoEntrar(
        CbPrincipal,
        {.Tabela = "ccustop", .Coluna = "descricao", .Condicao = centros, .Proximo = CbSecundario, .Linhas = Linhas});
    // Built each time the edit is entered, unlike the other two lists, because its condition
    // depends on the centre chosen by then.
    ComboF3AoEntrar(CbSecundario, [this, centros] {
        return TComboF3{.Tabela = "ccustos",
                        .Coluna = "descricao",
                        .Condicao = TSql(centros).E(PlanosDoCentro(CbPrincipal->Texto())),
                        .Proximo = CbConta->isEnabled() ? static_cast<QWidget*>(CbConta) : SigaPagamento,
                        .Linhas = Linhas};
    });
    ComboF3AoEntrar(CbConta, {.Tabela = "conta",
                              .Coluna = "clienteconta",
                              .Condicao = ContasDeVenda,
                              .Proximo = SigaPagamento,
                              .Linhas = Linhas});
}

void TPagamentoVenda::LigaGrade() {
    TDataset& linhas = DbgPagar->PagarTmp;
    linhas.DepoisDeIncluir += [this] { Status()->DefineEstado("Inclusão"); };
    linhas.DepoisDeEditar += [this] { Status()->DefineEstado("Alteração"); };
    linhas.DepoisDeCancelar += [this] { Status()->DefineEstado({}); };
    // The total is summed again from all the rows, which also covers deletions and an emptied
    // grid. With no row left the status is cleared instead of reading as saved.
    DbgPagar->AoMudarLinhas += [this] {
        Status()->DefineEstado(DbgPagar->PagarTmp.Vazio() ? "" : "Gravado");
        Total->DefineValor(TotalPrevisto(DbgPagar->Parcelas()));
    };
    // With the exit of Historico below, this closes a loop: a finished row leads to its history,
    // and leaving that saves the row and returns to the grid's first column.
    DbgPagar->AoConcluirLinha = [this] { Foco(Historico); };
    AoTeclar(DbgPagar, [this](const TTecla& tecla) {
        // Tab on this column leaves the grid for the date. The column is reset first, so that the
        // next entry starts at the beginning of the row, and true keeps the grid from handling the
        // key as well.
        if (tecla != Qt::Key_Tab || !DbgPagar->NaColuna("numerodocumento")) return false;
        DbgPagar->SelecionaColuna(0);
        Foco(DataEmissao);
        return true;
    });
    AoSair(Historico, [this] {
        // The memo edits a field of the current row, so the row is saved here, once its history
        // has been typed.
        DbgPagar->PagarTmp.Grava();
        DbgPagar->SelecionaColuna(0);
        Foco(DbgPagar);
    });
}

}  // namespace torvic
