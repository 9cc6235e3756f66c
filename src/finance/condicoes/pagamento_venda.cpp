/*
 * Drives the payment-terms form from its opening to the posting. F7 applies a pending discount,
 * checks the terms, has the current page generate rows and hands them to the grid; F8 saves the
 * row being edited, asks about outdated terms and excess, and passes the rows to LancaCondicoes.
 * The document in os_ holds the total and the discount that both use, and the edits merely show
 * them. Rows belong to the total and page that they were made for, so a new discount or another
 * page empties the grid. PagamentoMostrar returns lancou_, which stays false unless a posting went
 * through.
 */
#include "finance/condicoes/pagamento_venda.h"

#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "finance/condicoes/lancamento.h"
#include "finance/titulos/datas.h"
#include "finance/titulos/nomes.h"
#include "platform/texto.h"
#include "platform/widgets/painel.h"

namespace torvic {
namespace {

TData Emissao(TEditData* edit) {
    ValidaData(edit->Texto(), "a data de Emissão", edit);
    return edit->Data();
}

}  // namespace

// An account that is no longer found is passed as blank and not fixed, so the user can choose
// another in the form instead of being held to it.
bool LancaPagamentoDeAtividade(const TPagamentoDeAtividade& atividade) {
    // The settings may name one that was closed since.
    const bool temConta = Existe("conta", "clienteconta", atividade.Conta, ContasDeVenda);
    return TPagamentoVenda::PagamentoMostrar({.Tabela = atividade.Tabela,
                                              .Numero = atividade.Numero,
                                              .ClienteFornecedor = atividade.Cliente,
                                              .EmpresaPadrao = atividade.Empresa,
                                              .Vendedor = atividade.Vendedor,
                                              .Maquina = Variaveis.CodigoMaquina,
                                              .Emissao = DataServidor(),
                                              .Recebimento = true,
                                              .ContaCorrente = temConta ? atividade.Conta : QString(),
                                              .Paginas = {TCondicao::APrazo},
                                              .ContaFixa = temConta,
                                              .SemEntrada = true});
}

bool TPagamentoVenda::PagamentoMostrar(const TPedidoDePagamento& pedido) {
    if (!TemDireito("movimentopaglancar", true)) return false;
    // Built before the question about the branch, because the document inside it tells which
    // company the titles belong to. Nothing is shown until Executa.
    TPagamentoVenda janela(pedido);
    // The branch may have been closed since.
    const QString empresa = janela.os_.EmpresaDosTitulos();
    if (Existe("empresa", {"descricao=? and ativo='N'", empresa}) &&
        !Confirma(", a empresa [" + empresa + "], que cobra ou paga [" + pedido.Numero +
                  "], está inativa, e os títulos dela não aparecem em Contas nem na Cobrança. Lança assim mesmo ?"))
        return false;
    janela.Executa();
    return janela.lancou_;
}

// Members are initialised in the order of their declaration: os_ needs hoje_, and the payer's
// defaults and the forms of payment need os_. Moving one of them in the class would read another
// before it exists.
TPagamentoVenda::TPagamentoVenda(const TPedidoDePagamento& pedido)
    : TForm({}, "PagamentoVenda"), hoje_(DataServidor()), os_(pedido, hoje_) {
    setWindowTitle((os_.Recebe ? "Lançar Recebimentos [" : "Lançar Pagamento [") + pedido.Numero + "] [" +
                   pedido.EmpresaPadrao + "]");
    MontaTela();
    LigaListas();
    LigaGrade();
    DataEmissao->DefineData(pedido.Emissao);
    CbPrincipal->DefineTexto(pedido.CentroResultado);
    CbSecundario->DefineTexto(pedido.PlanoContas);
    CbConta->DefineTexto(os_.Pedido.ContaCorrente);
    CbConta->setDisabled(os_.Pedido.ContaFixa);
    MostraValores();

    AoSair(DataEmissao, [this] { Emissao(DataEmissao); });
    for (TEditNumero* desconto : {DbDesconto, DescontoPercentual}) {
        AoSair(desconto, [this] {
            // The focus jumps only if the total changed and a discount remains. Leaving the edit
            // untouched, or clearing the discount, keeps the usual order.
            if (ConcluiDesconto() && os_.DescontoTotal > 0) Foco(VizinhoNoFoco(Pagina(), nullptr, true));
        });
    }
}

/// To save is to bill the client: an Enter too many must not do so for whoever only showed the terms.
void TPagamentoVenda::Fechando() {
    // A row that was begun but not filled in is dropped first, so that it alone does not raise the
    // question. After a posting the grid is already empty and the form closes without asking.
    if (!TemAlteracoes(DbgPagar->PagarTmp)) DbgPagar->PagarTmp.Cancela();
    if (!DbgPagar->PagarTmp.Vazio() &&
        !Confirma(", abandona as parcelas sem lançar ?\n\nPara lançá-las, responda Não e tecle F8."))
        Aborta();
}

bool TPagamentoVenda::Teclou(const TTecla& tecla) {
    if (tecla.Modificadores || tecla.Codigo < Qt::Key_F2 || tecla.Codigo > Qt::Key_F8) return false;
    const bool naGrade = tecla.Controle == DbgPagar;
    if (tecla == Qt::Key_F8) {
        EnviarParaContasClick();
    } else if (tecla == Qt::Key_F7) {
        // The distribution leaves the focus in the grid. That is kept for whoever pressed the key
        // there; from elsewhere it goes back to the date.
        SigaPagamentoClick();
        if (!naGrade) Foco(DataEmissao);
    } else if (tecla != Qt::Key_F6 && !(naGrade && tecla == Qt::Key_F5)) {
        // F2 gives page 0, F3 page 1, F4 page 2 and F5 page 3. F6, and F5 inside the grid, come
        // past this branch and are consumed with no effect.
        const int pagina = tecla.Codigo - Qt::Key_F2;
        // Decided before the list is emptied, but the list is emptied even if the page stays the
        // same. When the user keeps the typed rows, EsvaziaLista aborts and the page does not
        // change either.
        const bool muda = pagina != TSForma->currentIndex() && TSForma->isTabVisible(pagina);
        // The focus goes first, or Qt would hand it to the new page, whose first edit drops a list.
        EsvaziaLista();
        Foco(DataEmissao);
        if (muda) TSForma->setCurrentIndex(pagina);
    }
    return true;
}

// Reads the edits at each call, so a row added by hand gets the terms as they are at that moment.
// Dates and values are left for the page or the user.
TParcelaAPagar TPagamentoVenda::Modelo() const {
    return {.Cliente = os_.Pedido.ClienteFornecedor,
            .FormaPagamento = Pagina()->Forma(),
            .ClienteConta = CbConta->Texto(),
            .CustoPrincipal = CbPrincipal->Texto(),
            .CustoSecundario = CbSecundario->Texto()};
}

void TPagamentoVenda::MostraValores() {
    ValorTotal->DefineValor(os_.Total);
    DbDesconto->DefineValor(os_.DescontoTotal);
    DescontoPercentual->DefineValor(os_.PercentualDoDesconto());
    for (TPaginaDePagamento* pagina : paginas_) {
        if (pagina->CopiaDoTotal) pagina->CopiaDoTotal->DefineValor(os_.Total);
    }
}

bool TPagamentoVenda::ConcluiDesconto() {
    // Runs on every way out, a refusal included, so the edits always return to what the document
    // holds.
    const auto mostra = qScopeGuard([this] { MostraValores(); });
    TMoeda desconto = DbDesconto->Valor();
    // The amount goes before the percentage, which is looked at when the amount is still that of
    // the document. With 200.00 gross, typing 5 % gives a discount of 10.00; if both edits were
    // changed, the amount counts.
    if (IguaisEmCentavos(desconto, os_.DescontoTotal)) {
        if (DescontoPercentual->Valor() == os_.PercentualDoDesconto()) return false;
        desconto = os_.TotalBruto().Percentual(DescontoPercentual->Valor(), 2);
    }
    if (!os_.ConcedeDesconto(desconto)) return false;
    // They would charge the earlier total.
    DbgPagar->Esvazia();
    return true;
}

// Empties the grid without asking, since the keys that change the page have asked already. It also
// runs when the form is first shown, to let the starting page prepare itself.
void TPagamentoVenda::TSFormaChange() {
    DbgPagar->Esvazia();
    Foco(DataEmissao);
    Pagina()->Entrou();
}

/// F7 is beside F8, and what it proposes again comes to the total too: the client would be billed by that.
void TPagamentoVenda::EsvaziaLista() {
    if (DbgPagar->TemDigitadas() &&
        !Confirma(", há parcelas digitadas na lista, e elas serão apagadas. Continua ?\n\nPara lançá-las, responda Não "
                  "e tecle F8."))
        FocoEAborta(DbgPagar);
    // Reached with no typed rows or with consent. A refusal above aborts the caller too, so F7
    // generates nothing.
    DbgPagar->Esvazia();
}

void TPagamentoVenda::SigaPagamentoClick() {
    RenovaDatas(*this, hoje_);
    // The key may be pressed with the cursor still in a discount edit, whose exit has not run.
    // Without this the rows would be made from the earlier total.
    ConcluiDesconto();
    EsvaziaLista();
    Exige(!CbPrincipal->Vazio(), ", centro de resultado não pode ficar em branco.", CbPrincipal);
    if (CbSecundario->Vazio() && !Confirma(", plano de contas está em branco isto está correto ?"))
        FocoEAborta(CbSecundario);
    // Searches for the item outside those of the chosen centre, as the centre may have been
    // changed after the item was picked. A blank one passes, having been confirmed just above.
    Exige(CbSecundario->Vazio() || !Existe("ccustos", TSql{"descricao=? and not (?)", CbSecundario->Texto(),
                                                           PlanosDoCentro(CbPrincipal->Texto())}),
          ", o Plano de Contas [" + CbSecundario->Texto() + "] não é do Centro de Resultado [" + CbPrincipal->Texto() +
              "]. Escolha de novo !!!",
          CbSecundario);
    if (CbConta->Vazio() && !Confirma(", conta corrente está em Branco isto está correto ?")) FocoEAborta(CbConta);

    const TBaseDoPlano base{.Numero = os_.Pedido.Numero,
                            .Total = os_.Total,
                            .Hoje = hoje_,
                            .DocumentoUnico = os_.Pedido.DocumentoUnico,
                            .Modelo = Modelo()};
    RecusandoEm(this, [&] {
        const TParcelasAPagar parcelas = Pagina()->Gera(base);
        // Checked on the latest due date and before the grid receives anything, so a term that is
        // too long leaves the list empty.
        ExigePrazo(std::ranges::max(parcelas, {}, &TParcelaAPagar::DataVencimento).DataVencimento, base.Hoje, DbgPagar);
        DbgPagar->Recebe(parcelas, Pagina()->Juros());
    });
    Foco(DbgPagar);
    // Taken last, when the rows are in the grid, so that ConfirmaTermos compares with the terms
    // that really produced them.
    distribuidos_.Tira(termos_);
}

void TPagamentoVenda::IncluirClick() {
    DbgPagar->PagarTmp.Inclui();
    DbgPagar->SelecionaColuna("datavencimento");
    Foco(DbgPagar);
}

void TPagamentoVenda::GravarPagarClick() {
    DbgPagar->PagarTmp.Edita();
    DbgPagar->PagarTmp.Grava();
    // After the row is saved, so that one just added is also brought up to the terms.
    DbgPagar->SegueTermos();
}

void TPagamentoVenda::PagamentoDescontoSigaClick() {
    if (DbgPagar->PagarTmp.Vazio()) {
        Mensagem(
            {.Texto = ", Você precisa Distribuir os Pagamento com [ F7 ] antes de Realizar a Baixa com Desconto !!!",
             .Cor = Cores::Amarelo,
             .ControleFoco = SigaPagamento});
    }
    RecusandoEm(this, [this] { DbgPagar->Realiza(EdPagamentoDesconto->Valor()); });
    PnPagamentoDesconto->Fecha();
}

void TPagamentoVenda::ConfirmaExcesso() {
    // The plan may exceed the total through its interest, so the larger of the two is the measure.
    // With a total of 1000.00 and a plan of 1050.00, rows of 1050.00 pass and 1050.01 asks.
    const TMoeda soma = TotalPrevisto(DbgPagar->Parcelas()),
                 devido = std::max(os_.Total, TotalPrevisto(DbgPagar->Distribuidas));
    if (soma.Centavos() <= devido.Centavos()) return;
    if (!Confirma(", as parcelas somam " + Formatada(soma) + ", e o valor a distribuir é de " + Formatada(devido) +
                  ". Lança assim mesmo ?"))
        FocoEAborta(DbgPagar);
}

void TPagamentoVenda::ConfirmaTermos() {
    // With no plan the rows were all added by hand, and there is no snapshot to compare them with.
    if (DbgPagar->Distribuidas.empty() || !distribuidos_.Mudou()) return;
    if (!Confirma(", as condições acima da lista mudaram depois de distribuídas, e as parcelas são as de antes. Lança "
                  "assim mesmo ?\n\nPara refazê-las, responda Não e tecle F7."))
        FocoEAborta(SigaPagamento);
}

void TPagamentoVenda::EnviarParaContasClick() {
    // A discount typed and not yet left may change the total here and empty the grid. F8 then
    // stops at the blank row below instead of posting rows of the old total.
    ConcluiDesconto();
    // With no row, the blank one that this starts is refused.
    if (DbgPagar->PagarTmp.Vazio()) DbgPagar->PagarTmp.Inclui();
    DbgPagar->PagarTmp.Grava();
    DbgPagar->SegueTermos();
    ConfirmaTermos();
    ConfirmaExcesso();
    RecusandoEm(this, [this] {
        // The tab's index is used as the condition, which holds as long as the pages are added in
        // the order of TCondicao. The server's date is read again, as the form may have stayed
        // open past midnight.
        LancaCondicoes(os_,
                       {.Condicao = TCondicao(TSForma->currentIndex()),
                        .Emissao = Emissao(DataEmissao),
                        .Parcelas = DbgPagar->Parcelas(),
                        .NomesVistos = DbgPagar->NomesVistos},
                       DataServidor());
    });
    lancou_ = true;
    // Before the form closes, or Fechando would ask whether to abandon rows that were just posted.
    DbgPagar->Esvazia();
    accept();
}

}  // namespace torvic
