/*
 * Runs the form that enters commissions on one title, for one seller after another. The
 * constructor builds the controls, fills the lists, attaches the exit handlers and calls
 * DentroComissao, which writes the proposed values and takes the snapshot that Fechando compares.
 * The seller is checked for a duplicate on leaving the combo, as an early warning, and again when
 * SigaComissaoClick saves. Saving collects the fields into a title, checks and asks what needs no
 * transaction, then locks the origin and hands over to LancaComissao. The form then starts over or
 * closes.
 */
#include "finance/comissao/lancar_comissao.h"

#include "common/tabelas/listas.h"
#include "common/titulos/transacao.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "finance/contas/retroativo.h"
#include "finance/contas/visao.h"
#include "finance/titulos/datas.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// No date for an empty edit; a wrong one is refused.
TData DataDigitada(TEditData* edit) {
    // Only a filled edit is validated, because an empty payment date has a meaning of its own: the
    // commission is still to be paid.
    if (!edit->Vazio()) ValidaData(edit->Texto(), "data", edit);
    return edit->Data();
}

/// A default of the settings holds even when the list lacks it.
void Propoe(TCombo* combo, const QString& padrao) {
    // The comparison ignores case, so a default "CAIXA" is not added beside a listed "Caixa". An
    // empty default adds no item, yet the line below still clears what the combo showed.
    if (!padrao.isEmpty() && !combo->Itens().contains(padrao, Qt::CaseInsensitive)) combo->addItem(padrao);
    combo->DefineTexto(padrao);
}

}  // namespace

TFrmCprLancarComissao::TFrmCprLancarComissao(TTitulo origem)
    : TForm("Lançar comissão", "FrmCprLancarComissao"), origem_(std::move(origem)) {
    // The order matters: the lists need the controls, and DentroComissao needs the lists, or
    // Propoe would find every default missing and add it.
    MontaControles();
    PreencheListas();
    // On leaving an edit only the refusal counts; the date returned is dropped and read again when
    // saving.
    for (TEditData* edit : {DtDocumento, DtVencimento, DtPagamento}) AoSair(edit, [edit] { DataDigitada(edit); });
    for (TCombo* combo : {DblPrincipal, DblSecundario, DBlConta}) {
        AoTeclar(combo, Qt::Key_Delete, [combo] { combo->Limpa(); });
    }
    AoSair(CbVendedor, [this] { CbVendedorExit(); });
    AoSair(Percentual, [this] { DbValorPrevisto->DefineValor(ValorDaComissao()); });
    DentroComissao();
}

void TFrmCprLancarComissao::MontaControles() {
    TEdit* documento = EditFixo(origem_.Documento);
    auto* base = new TEditNumero({.Largura = 14, .SomenteLeitura = true});
    base->DefineValor(ValorBase());
    // These fields only display, so Tab passes them by, while a click still allows their text to
    // be copied.
    for (TEdit* exibido : std::initializer_list<TEdit*>{documento, base, DbValorPrevisto}) {
        exibido->setFocusPolicy(Qt::ClickFocus);
    }
    Monta({
        Faixa("Lançar Comissão sobre o título de " + origem_.Cliente),
        Linha({{"Documento Associado", documento},
               {"Data Documento", DtDocumento},
               {"Data Vencimento", DtVencimento},
               {"Data Pagamento", DtPagamento}}),
        Linha({{"Nome do Vendedor", CbVendedor},
               {"Valor Base " + Variaveis.MoedaSimbolo, base},
               {"(%) - Comissão", Percentual},
               {"Valor Comissão " + Variaveis.MoedaSimbolo, DbValorPrevisto}}),
        Colunas(3, {{"Centro de Resultado", DblPrincipal},
                    {"Plano de Contas", DblSecundario},
                    {"Forma Pagamento", DblForma},
                    {"Tipo Lançamento", DBLancamento},
                    {"Conta de Saque", DBlConta},
                    {"Número do Cheque", EdCheque}}),
        {Linha({{"Histórico", MeHistorico, 1}, {RgConciliado, 0}}), 1},
    });
    Rodape()->Adiciona(
        "&Siga", "siga", [this] { SigaComissaoClick(); }, "Executar Alt + S");
    Rodape()->AdicionaSaida();
    DefineTamanho(720, 420);

    // Named after the columns, by which a refusal says where the fault is.
    const std::pair<QWidget*, const char*> campos[] = {
        {DtDocumento, "datadocumento"},     {DtVencimento, "datavencimento"},
        {DtPagamento, "datapagamento"},     {CbVendedor, "cliente"},
        {Percentual, "valorprevisto"},      {DblPrincipal, "custoprincipal"},
        {DblSecundario, "custosecundario"}, {DblForma, "formapagamento"},
        {DBLancamento, "tipolancamento"},   {DBlConta, "clienteconta"}};
    // Percentual bears the name of the value's column, since the value is recomputed when that
    // edit is left and the correction has to be typed there.
    for (const auto& [controle, campo] : campos) controle->setObjectName(campo);
}

void TFrmCprLancarComissao::PreencheListas() {
    // The same condition limits both the cost centres and the chart of accounts.
    const TSql despesa = "tipox='D' or tipox='A'";
    PreencheCombo(CbVendedor, {.Tabela = "vendedor", .Campo = "nome"});
    PreencheCombo(DblPrincipal, {.Tabela = "ccustop", .Campo = "descricao", .Condicao = despesa});
    PreencheCombo(DblSecundario, {.Tabela = "ccustos", .Campo = "descricao", .Condicao = despesa});
    PreencheCombo(DblForma, {.Tabela = "formapag", .Campo = "descricao"});
    PreencheCombo(DBlConta, {.Tabela = "conta", .Campo = "clienteconta", .Condicao = "tipo='C' and ativa<>'N'"});
}

// Puts the form in its starting state, both on opening and after each commission saved. It relies
// on origem_ alone, so the next seller starts from the same title.
void TFrmCprLancarComissao::DentroComissao() {
    // The date comes from the server, so a wrong clock on the workstation does not alter the
    // proposal. The checks on saving compare against this member.
    hoje_ = DataServidor();
    const TTitulo nova = NovaComissao(origem_, hoje_);
    DtDocumento->DefineData(nova.DataDocumento);
    DtVencimento->DefineData(nova.DataVencimento);
    DtPagamento->DefineData(nova.DataPagamento);
    Propoe(DblPrincipal, nova.CustoPrincipal);
    Propoe(DblSecundario, nova.CustoSecundario);
    Propoe(DblForma, nova.FormaPagamento);
    Propoe(DBlConta, nova.ClienteConta);
    DBLancamento->DefineTexto(nova.TipoLancamento);
    // The right is taken from the view of payable commissions, even though the proposed payment
    // date would make this one paid.
    DBLancamento->setEnabled(Concedido(VisaoDoTipo(TTipoTitulo::ComissaoPagar).Direitos.TipoLancamento));
    RgConciliado->DefineTexto("NÃO");
    // These have no default, so the former seller's entries must not remain for the next one.
    for (TControleDeDados* controle :
         std::initializer_list<TControleDeDados*>{CbVendedor, Percentual, DbValorPrevisto, EdCheque, MeHistorico}) {
        controle->Limpa();
    }
    // The focus moves without its events, otherwise the exit handlers would run on fields that
    // were just reset.
    SemEventosDeFoco([this] { Foco(DtDocumento); });
    // Taken last, so the proposed values count as unchanged and closing an untouched form asks
    // nothing.
    retrato_.Tira(this);
}

void TFrmCprLancarComissao::Fechando() {
    if (retrato_.Mudou()) ExigeDescarte();
}

void TFrmCprLancarComissao::CbVendedorExit() {
    // An empty seller is let through here, so the user can move about; ConfereComissao refuses it
    // on saving.
    if (CbVendedor->Vazio()) return;
    try {
        ExigeComissaoInedita({.Cliente = CbVendedor->Texto(),
                              .Documento = origem_.Documento,
                              .NovoVinculo = NovaComissao(origem_, DataServidor()).NovoVinculo});
    } catch (const TRecusa& recusa) {
        // Cleared before the message appears, so another exit from the combo finds it empty and
        // returns at once instead of refusing again.
        CbVendedor->Limpa();
        Recusa(recusa.what());
    }
}

// Each step may end the method by throwing, and the order runs from cheap to final: read the
// fields, check years and contents, ask about the payment, check that the date is open, and only
// then start the transaction. No question is asked while the origin is locked.
void TFrmCprLancarComissao::SigaComissaoClick() {
    RenovaDatas(*this, hoje_);
    TTitulo comissao{.Empresa = origem_.Empresa,
                     .Cliente = CbVendedor->Texto(),
                     .Documento = origem_.Documento,
                     .DataDocumento = DataDigitada(DtDocumento),
                     .DataVencimento = DataDigitada(DtVencimento),
                     .ValorPrevisto = ValorDaComissao(),
                     .DataPagamento = DataDigitada(DtPagamento),
                     .Conciliado = RgConciliado->Texto() == "SIM",
                     .CustoPrincipal = DblPrincipal->Texto(),
                     .CustoSecundario = DblSecundario->Texto(),
                     .FormaPagamento = DblForma->Texto(),
                     .ClienteConta = DBlConta->Texto(),
                     .NumeroDocumento = EdCheque->Texto(),
                     .TipoLancamento = DBLancamento->Texto(),
                     .Historico = ComCrLf(MeHistorico->Texto())};
    // The shortcut Alt+S can come while the cursor is still in Percentual, whose exit handler has
    // then not run; this shows the value that is about to be saved.
    DbValorPrevisto->DefineValor(comissao.ValorPrevisto);
    ExigeAno(comissao.DataVencimento, hoje_, "de vencimento", DtVencimento);
    ExigeAno(comissao.DataPagamento, hoje_, "do Pagamento", DtPagamento);
    // Refused after the next question, it would ask that again.
    RecusandoEm(this, [&] { ConfereComissao(comissao, ValorBase(), hoje_); });
    // Today was proposed for both, and whoever puts the due date off has seldom paid it already.
    if (comissao.DataPagamento == hoje_ && comissao.DataVencimento > hoje_ &&
        !Confirma(", esta comissão vence em " + Texto(comissao.DataVencimento) +
                  " e está com o pagamento de hoje. Ela já foi paga ?\n\nSe ainda não, responda Não e apague a Data "
                  "Pagamento: ela fica em Comiss Pagar."))
        FocoEAborta(DtPagamento);
    // The title's own type is still unset, as LancaComissao chooses it, so the payable type is
    // named here.
    ExigeDataLiberada(TTipoTitulo::ComissaoPagar, comissao.DataPagamento, hoje_, DescricaoDoTitulo(comissao));
    RecusandoEm(this, [&] {
        TTransacaoDeTitulos transacao;
        // Its value is what the seller gets a share of, and its company pays. One that another module wrote has no
        // identity until now.
        comissao.NovoVinculo = NovaComissao(TravaComoVistos({&origem_, 1}).front(), hoje_).NovoVinculo;
        // LancaComissao repeats ConfereComissao and opens a transaction of its own inside this
        // one, which began earlier so that the lock on the origin comes before the duplicate
        // check.
        LancaComissao(comissao, ValorBase(), hoje_);
        transacao.Confirma();
    });
    // Reached only after a successful save. Without a new snapshot, closing the form would ask
    // whether to discard data already stored.
    retrato_.Tira(this);
    // Yes empties the form for another seller on the same title; No closes it as accepted.
    if (Confirma(", Comissão efetivada. Deseja lançar comissão p/ outro vendedor neste mesmo documento ?")) {
        DentroComissao();
    } else {
        accept();
    }
}

}  // namespace torvic
