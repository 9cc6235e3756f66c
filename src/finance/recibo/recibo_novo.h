/*
 * Declares the receipt window, with its controls public and the receipt behind them private. The
 * controls are made by member initialisers, so they exist before the constructor's body lays them
 * out and fills them.
 */
#pragma once

#include "core/janelas/alteracoes.h"
#include "finance/recibo/recibo.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "reports/modelos.h"

namespace torvic {

/// Shows a receipt for the user to complete. Printing or previewing it stores what it changes and accepts the
/// window; leaving changes nothing.
class TReciboNovo : public TForm {
public:
    explicit TReciboNovo(TRecibo recibo);

    // Created without a parent; each belongs to the window once a layout there has taken it.
    TEditNumero* const RcPrincipal = new TEditNumero({.SomenteLeitura = true});
    TEditNumero* const EdMulta = new TEditNumero({.Casas = 4, .Largura = 8});
    TEditNumero* const RcMulta = new TEditNumero;
    TEditNumero* const EdJuros = new TEditNumero({.Casas = 4, .Largura = 8, .Dica = "Por dia de atraso"});
    TEditNumero* const RcJuros = new TEditNumero;
    TEditNumero* const RcTaxas = new TEditNumero;
    TEditNumero* const RcOutros = new TEditNumero;
    TEditNumero* const RcProtesto = new TEditNumero;
    TEditNumero* const RcTotal = new TEditNumero({.SomenteLeitura = true});

    TEdit* const RcNumero = new TEdit;
    TEdit* const RcNotaFiscal = new TEdit;
    TEdit* const RcValor = new TEdit({.SomenteLeitura = true});
    TMemo* const RcCorpo = new TMemo;
    TEdit* const RcCheque = new TEdit({.Tamanho = 30});
    TEdit* const RcData = new TEdit;
    TMemo* const RcRodape = new TMemo({.Linhas = 2});
    TCheck* const CkBaixaAutomatica = new TCheck("Dar Baixa Automaticamente");
    TCheck* const CkDadosCliente = new TCheck("Colocar no Recibo dados Completos do Cliente");

protected:
    // With fixed surcharges `RcTaxas` is read-only, so typing starts at the receipt's number
    // instead.
    void Mostrou() override { Foco(recibo_.AcrescimosFixos() ? RcNumero : RcTaxas); }
    void Fechando() override;

private:
    void MontaControles();
    QWidget* QuadroDeValores();
    void Preenche();

    TMoeda Total() const;
    void SaidaEdicao();
    void RecalcularClick();
    void ConfirmaTaxas();
    void SegueODia();
    void BtReciboPreviewClick(TModoRelatorio modo);
    TDbFrp DadosDoModelo(TData pagamento) const;

    // Its `Hoje` moves on when the window is still open on a later day.
    TRecibo recibo_;
    /// The rates that the amounts last followed.
    TEncargos taxas_ = TEncargos::DaFirma();
    // Whether the client's data were included when `RecalcularClick` last wrote `RcCorpo`, which
    // can differ from the box's present state.
    bool corpoTemDadosDoCliente_ = false;
    // Taken once the fields are filled and again once the receipt is issued.
    TRetrato retrato_;
};

}  // namespace torvic
