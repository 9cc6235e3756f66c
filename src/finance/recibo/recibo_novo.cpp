/*
 * Runs the window in which a receipt is completed, recalculated and then previewed or printed,
 * with the payment stored on the way. The constructor builds the controls and fills them from
 * `recibo_` before the snapshot that `Fechando` compares is taken. Edits pass through
 * `SaidaEdicao`, which carries changed rates into the amounts, and `RecalcularClick`, which
 * rewrites the total and the text. `BtReciboPreviewClick` asks its questions in a fixed order,
 * hands a `TQuitacao` to `EfetivaRecibo` and prints what `DadosDoModelo` collects from the
 * controls.
 */
#include "finance/recibo/recibo_novo.h"

#include <QGridLayout>

#include "common/chaves/direitos.h"
#include "common/clientes/taxas.h"
#include "common/dialogs/calculadora.h"
#include "common/titulos/conta_do_titulo.h"
#include "core/conversao/datas.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "finance/boletos/saidas.h"
#include "platform/texto.h"
#include "reports/empresa.h"

namespace torvic {
namespace {

// The two halves enclose the cheque's number both as labels in the window and as lines on the
// printed receipt, so a change of wording shows in both.
const QString AntesDoCheque = "Ocorrendo devolução do cheque ";
const QString DepoisDoCheque = "Faça a presente quitação Totalmente nula.";

/// No listing of an account would have what is paid into none, and after a change of bank the money would be stored in
/// the former one.
void ConfirmaContas(const TRecibo& recibo) {
    // The lists are gathered over all the titles before the first question, so the user is asked
    // at most twice, however many titles the receipt has.
    QStringList semConta, fechadas;
    for (const auto& [titulo, base] : recibo.Itens) {
        // A title already paid raises no question, since this receipt will not move its money.
        if (titulo.Pago()) continue;
        const QString& conta = titulo.ClienteConta;
        if (conta.trimmed().isEmpty()) semConta << "[" + titulo.Documento + "]";
        if (EmContaFechada(conta, titulo.Empresa)) fechadas << "[" + titulo.Documento + "] (" + conta + ")";
    }
    if (!semConta.isEmpty() &&
        !Confirma(", há título sem Conta Depósito: " + OsPrimeiros(semConta) +
                  ". O que for recebido assim não entra em nenhuma conta. Dar baixa mesmo assim ?\n\nPara que entre, "
                  "responda Não e preencha antes a conta, em Contas a Receber."))
        Aborta();
    if (!fechadas.isEmpty() && !Confirma(", há título em conta inativa: " + OsPrimeiros(fechadas) +
                                         ". O pagamento foi nela ?\n\nNão: troque antes a conta, em Contas a Receber."))
        Aborta();
}

}  // namespace

// The base is initialised before `recibo_`, so the window's title can still read the parameter
// that is moved from afterwards.
TReciboNovo::TReciboNovo(TRecibo recibo)
    : TForm(recibo.ParaCliente ? "Emitir Recibo Para Cliente" : "Emitir Recibo Para Fornecedor / Funcionário",
            "ReciboNovo"),
      recibo_(std::move(recibo)) {
    MontaControles();
    Preenche();
    // With fixed surcharges neither the rates nor the amounts beside them can be typed, and the
    // total stays as `Preenche` left it unless the day changes.
    for (TEditNumero* edit : {EdMulta, RcMulta, EdJuros, RcJuros, RcTaxas, RcOutros, RcProtesto}) {
        edit->DefineSomenteLeitura(recibo_.AcrescimosFixos());
        AoSair(edit, [this] { SaidaEdicao(); });
    }
    RcCheque->DefineSomenteLeitura(!recibo_.AceitaCheque());
    // Enter goes from one field that can be typed in to the next.
    for (QLineEdit* edit : findChildren<QLineEdit*>()) {
        // Has to run after the read-only states are set above, since it asks for them. A field
        // with `ClickFocus` is passed over by the keyboard but can still be clicked, to select its
        // text.
        if (edit->isReadOnly()) edit->setFocusPolicy(Qt::ClickFocus);
    }
    CkBaixaAutomatica->setEnabled(TemDireito("recibobaixafinanceiro"));
    for (TCheck* opcao : {CkBaixaAutomatica, CkDadosCliente}) opcao->setVisible(recibo_.ParaCliente);
    // Taken last, so that what `Preenche` put in the fields counts as the starting point and not
    // as something the user typed.
    retrato_.Tira(this);
}

// Compares the window with the last snapshot. `BtReciboPreviewClick` takes a new one before it
// accepts, so an issued receipt does not count as typing about to be lost.
void TReciboNovo::Fechando() {
    if (retrato_.Mudou()) ExigeDescarte();
}

void TReciboNovo::MontaControles() {
    Monta({
        Faixa(recibo_.Nome),
        {Linha(
             {{Grupo("Valores", {QuadroDeValores()}), 0},
              {Grupo("Recibo",
                     {Linha({{"Documento", RcNumero, 3}, {"Nota Fiscal", RcNotaFiscal, 2}, {"Valor Base", RcValor, 2}}),
                      RcCorpo,
                      Linha({Legenda(AntesDoCheque), RcCheque, Legenda(DepoisDoCheque)}),
                      {"Local e data", RcData},
                      {"Rodapé", RcRodape, 0}}),
               1}}),
         1},
        Linha({CkBaixaAutomatica, CkDadosCliente, Mola()}),
    });
    // `SaidaEdicao` rewrites the text only when the total has moved. The explicit recalculation is
    // what brings a newly ticked `CkDadosCliente` into the body.
    Rodape()->AdicionaAEsquerda(Botao("&Recalcular", "refresh", [this] {
        SaidaEdicao();
        RecalcularClick();
    }));
    Rodape()->AdicionaAEsquerda(Botao(
        "&Total", "calculadora", [] { AbreCalculadora(false); }, "Calculadora"));
    Rodape()->Adiciona("&Preview", "preview", [this] { BtReciboPreviewClick(TModoRelatorio::Visualizar); });
    Rodape()->Adiciona("&Imprimir", "imprimir", [this] { BtReciboPreviewClick(TModoRelatorio::Imprimir); });
    Rodape()->AdicionaSaida();
    DefineTamanho(1000, 500);
}

QWidget* TReciboNovo::QuadroDeValores() {
    // A row without a rate keeps `Taxa` null, and its label then spans the first two columns, so
    // that the currency and the amounts stay aligned in columns 2 and 3.
    const struct {
        const char* Rotulo;
        TEditNumero* Valor;
        TEditNumero* Taxa = nullptr;
    } linhas[] = {{"Principal", RcPrincipal},  {"% Multa", RcMulta, EdMulta}, {"% Juros", RcJuros, EdJuros},
                  {"Tx de Serviços", RcTaxas}, {"Outros", RcOutros},          {"Protesto / Custas", RcProtesto},
                  {"Total Geral", RcTotal}};
    auto* quadro = new QWidget;
    auto* grade = new QGridLayout(quadro);
    grade->setContentsMargins({});
    int linha = 0;
    for (const auto& [rotulo, valor, taxa] : linhas) {
        grade->addWidget(Legenda(rotulo), linha, 0, 1, taxa ? 1 : 2);
        if (taxa) grade->addWidget(taxa, linha, 1);
        grade->addWidget(Legenda(Variaveis.MoedaSimbolo), linha, 2);
        // The row number advances only with the last cell, as the earlier ones of the same pass
        // share it.
        grade->addWidget(valor, linha++, 3);
    }
    DefineFonte(RcTotal, true);
    return quadro;
}

// The order counts: `RcValor` copies the formatted text of `RcPrincipal`, and `RecalcularClick`
// adds up the amounts, so it comes after all of them are set.
void TReciboNovo::Preenche() {
    const TAcrescimos acrescimos = recibo_.Acrescimos(taxas_);
    RcPrincipal->DefineValor(recibo_.Principal());
    EdMulta->DefineValor(taxas_.Multa);
    EdJuros->DefineValor(taxas_.Juros);
    RcMulta->DefineValor(acrescimos.Multa);
    RcJuros->DefineValor(acrescimos.Juros);
    for (TEditNumero* edit : {RcTaxas, RcOutros, RcProtesto}) edit->DefineValor(0);

    RcNumero->DefineTexto(recibo_.Ultimo().Documento);
    RcNotaFiscal->DefineTexto(recibo_.Ultimo().Nf);
    RcCheque->DefineTexto(recibo_.Cheque);
    RcValor->DefineTexto(Variaveis.MoedaSimbolo + " " + RcPrincipal->Texto());
    const TDadosEmpresa emitente = TimbreDaEmpresa(recibo_.Empresa);
    RcData->DefineTexto(emitente.Cidade + ", " + DataPorExtenso(recibo_.Hoje));
    RcRodape->DefineTexto(emitente.Remetente);
    RecalcularClick();
}

// Adds what the six fields hold now, which may differ from `RcTotal` until `RecalcularClick`
// copies it there. With 100,00 of principal and a fine changed from 2,00 to 3,00, this gives
// 103,00 while `RcTotal` still shows 102,00; that difference tells the callers that the text is
// out of date.
TMoeda TReciboNovo::Total() const {
    TMoeda total;
    for (const TEditNumero* edit : {RcPrincipal, RcMulta, RcJuros, RcTaxas, RcOutros, RcProtesto})
        total += edit->Valor();
    return total;
}

// Only what really changed is followed, so that passing through a field undoes neither a typed amount nor the text.
void TReciboNovo::SaidaEdicao() {
    // `taxas_` still holds the previous rates here and is the reference for what changed, so it is
    // replaced only after the comparisons below.
    const TEncargos digitadas{.Multa = EdMulta->Valor(), .Juros = EdJuros->Valor()};
    const TAcrescimos acrescimos = recibo_.AcrescimosDigitados(digitadas);
    if (digitadas.Multa != taxas_.Multa) {
        // A new rate for the fine overwrites its amount. The interest is renewed with it only
        // while it shows exactly what the old rates give; any other amount was typed by hand and
        // stays.
        RcMulta->DefineValor(acrescimos.Multa);
        // The two are rounded together, so the interest has its last centavo by the fine.
        if (RcJuros->Valor() == recibo_.Acrescimos(taxas_).Juros)
            RcJuros->DefineValor(recibo_.Acrescimos({.Multa = digitadas.Multa, .Juros = taxas_.Juros}).Juros);
    }
    if (digitadas.Juros != taxas_.Juros && digitadas.Juros > 0) RcJuros->DefineValor(acrescimos.Juros);
    taxas_ = digitadas;
    for (TEditNumero* edit : {RcMulta, RcJuros, RcTaxas, RcOutros, RcProtesto}) edit->DefineValor(edit->Valor());
    if (Total() != RcTotal->Valor()) RecalcularClick();
}

// Builds the body anew, so whatever was typed in it is lost. The flag records whether this text
// includes the client's data, for `DadosDoModelo` to know if they are still to be added.
void TReciboNovo::RecalcularClick() {
    RcTotal->DefineValor(Total());
    corpoTemDadosDoCliente_ = CkDadosCliente->Marcado();
    QStringList linhas = corpoTemDadosDoCliente_ ? DadosDoCliente(recibo_, false) : QStringList();
    RcCorpo->DefineTexto((linhas << recibo_.Declaracao(Total())).join('\n'));
}

/// The interest of a month, or an amount, typed for a rate would store a multiple of what the client has paid.
void TReciboNovo::ConfirmaTaxas() {
    // The firm's own rates pass without a question. A refusal puts the focus in the field of the
    // rate at fault and abandons the event, before anything is stored.
    const TEncargos firma = TEncargos::DaFirma();
    if (taxas_.Multa != firma.Multa && !ConfirmaAcrescimo(taxas_.Multa)) FocoEAborta(EdMulta);
    if (taxas_.Juros != firma.Juros && !ConfirmaJurosAoDia(taxas_.Juros)) FocoEAborta(EdJuros);
}

// Left open overnight, it would settle the titles on the day before, with that day's interest.
void TReciboNovo::SegueODia() {
    const TData anterior = recibo_.Hoje, hoje = DataServidor();
    if (hoje == anterior) return;
    // The amounts of the old day have to be worked out before `Hoje` changes. A field that still
    // equals them follows the new day, while a typed one is kept: interest shown and calculated as
    // 1,00 may become 1,10, but 0,50 typed in its place stays.
    const TAcrescimos antes = recibo_.Acrescimos(taxas_);
    recibo_.Hoje = hoje;
    const TAcrescimos agora = recibo_.Acrescimos(taxas_);
    if (RcMulta->Valor() == antes.Multa) RcMulta->DefineValor(agora.Multa);
    if (RcJuros->Valor() == antes.Juros) RcJuros->DefineValor(agora.Juros);
    // Only the date inside the text is exchanged, so a city or wording typed around it survives.
    RcData->DefineTexto(RcData->Texto().replace(DataPorExtenso(anterior), DataPorExtenso(hoje)));
    // With the same total, the issue simply goes on under the new date. Otherwise the event ends
    // here, so that no receipt leaves with a total the user has not seen; on the next click the
    // day already matches and the check passes.
    if (Total() == RcTotal->Valor()) return;
    RecalcularClick();
    Recusa(", o recibo foi aberto em " + Texto(anterior) + ". Com os encargos até hoje, o total é de " +
           EmMoeda(Total()) + ": confira e emita de novo !!!");
}

// Stores the payment and issues the receipt. When printing on tables that can undo, the first
// `EfetivaRecibo` is a trial that only yields the payment date, and the second one stores after
// the paper is out. In a preview, or on tables that cannot undo, the first call already stores.
void TReciboNovo::BtReciboPreviewClick(TModoRelatorio modo) {
    SaidaEdicao();  // a shortcut leaves the focus in the amount being typed
    // Tested after `SaidaEdicao`, because a rate or amount still being typed may change the sum.
    Exige(Total() > 0, ", o Total Geral do recibo deve ser maior que zero !!!");
    ConfirmaTaxas();
    if (CkBaixaAutomatica->Marcado()) ConfirmaContas(recibo_);
    SegueODia();  // the question, too, may have been left standing overnight
    const TCursorEspera espera;
    // Whoever gives up naming the PDF's file has given no receipt: the debt stays, and so does what was typed here.
    // Tables that cannot undo would keep what the trial writes.
    const bool confere = modo == TModoRelatorio::Imprimir && SabeDesfazer("recpag", TcDb->Rede);
    // The fine and the interest go as they stand in the fields, not recalculated from the rates,
    // so amounts typed by hand are the ones handed over.
    TQuitacao quitacao{.Baixar = CkBaixaAutomatica->Marcado(),
                       .Taxas = taxas_,
                       .Acrescimos = {RcMulta->Valor(), RcJuros->Valor()},
                       .Cheque = RcCheque->Texto(),
                       .SoConfere = confere};
    // Read before: whoever gives up a wait after the payment would not hear of the slip at the bank.
    std::vector<TTitulo> abertos;
    // Holds the titles that were unpaid before the payment, and stays empty for a supplier or an
    // employee.
    for (const TItemDoRecibo& item : recibo_.Itens)
        if (recibo_.ParaCliente && !item.Titulo.Pago()) abertos.push_back(item.Titulo);
    // A cheque for a later day settles nothing yet.
    const bool comCheque = !RcCheque->Vazio() && RcCheque->Texto() != recibo_.Cheque;
    // Writing off takes precedence over the cheque, and without either the notice stays empty. It
    // is shown only at the end, once the payment is stored.
    QString aviso;
    if (quitacao.Baixar)
        aviso = AvisoDePagoAMao(abertos);
    else if (comCheque)
        aviso = AvisoDeOutroMeio(abertos);
    const TData pagamento = EfetivaRecibo(recibo_, quitacao);
    const QString cliente = recibo_.ParaCliente ? recibo_.Ultimo().Cliente : QString();
    const bool saiu = ImprimeFast({.Modelo = "recibofinanceirofast-17012017.fr3",
                                   .TituloPrincipal = TimbreDaEmpresa(recibo_.Empresa).Nome,
                                   .Nome = "Recibo " + recibo_.Nome,
                                   .Dados = DadosDoModelo(pagamento),
                                   .Saida = {.Modo = modo, .AssociadoPendente = cliente}});
    // Outside the trial the outcome of the printing is not looked at: the payment is already
    // stored, so the window closes either way.
    if (confere) {
        if (!saiu) return;
        quitacao.SoConfere = false;
        // The client has it by now, and would be asked for the money again.
        TConexao::Consuma();
        EfetivaRecibo(recibo_, quitacao);
    }
    retrato_.Tira(this);
    if (!aviso.isEmpty()) Informa(aviso);
    accept();
}

// Takes its texts from the controls, so what the user edited is what gets printed. The three sets
// are the receipt's fields, the line for the signature and the company's letterhead.
TDbFrp TReciboNovo::DadosDoModelo(TData pagamento) const {
    QStringList corpo{RcCorpo->Texto()};
    // Covers a box ticked after the last recalculation. The flag keeps the client's data from
    // being printed twice when the body already has them.
    if (CkDadosCliente->Marcado() && !corpoTemDadosDoCliente_) corpo << DadosDoCliente(recibo_, true);
    corpo << recibo_.Documento;
    // One line each for the opening, the cheque's number and the ending. Without a cheque an empty
    // text is sent instead, or the receipt would carry a condition about none.
    const QString ressalva = QStringList{AntesDoCheque, RcCheque->Texto(), DepoisDoCheque}.join('\n');
    // `RcValor` is sent with the total here, while the field of that name in the window shows the
    // principal.
    return {
        LinhaUnica({{"RcRodape", RcRodape->Texto()},
                    {"RcData", RcData->Texto()},
                    {"RcNumero", RcNumero->Texto()},
                    {"RcNotaFiscal", RcNotaFiscal->Texto()},
                    {"RcCorpo", corpo.join('\n')},
                    {"RcCheque", RcCheque->Vazio() ? QString() : ressalva},
                    {"QrMoeda", Variaveis.MoedaSimbolo},
                    {"RcPrincipal", RcPrincipal->Texto()},
                    {"RcTotal", RcTotal->Texto()},
                    {"RcJuros", RcJuros->Texto()},
                    {"RcMulta", RcMulta->Texto()},
                    {"RcTaxas", RcTaxas->Texto()},
                    {"RcOutros", RcOutros->Texto()},
                    {"RcProtesto", RcProtesto->Texto()},
                    {"RcValor", QString(Variaveis.MoedaSimbolo + " " + RcTotal->Texto())},
                    {"QrDataPagamento", QString("Pagamento:" + Texto(pagamento))}}),
        LinhaUnica({{"QrVisto", recibo_.ParaCliente ? "Visto" : recibo_.Nome}}),
        TimbreDaEmpresa(recibo_.Empresa).ParaModelo(),
    };
}

}  // namespace torvic
