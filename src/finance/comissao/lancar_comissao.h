/*
 * Turns one title and a percentage typed for a seller into a commission amount. The title comes in
 * through the constructor and stays fixed, while the percentage is read from its control whenever
 * the amount is asked for. Once the form is shown, the focus goes to the document date.
 */
#pragma once

#include "core/janelas/alteracoes.h"
#include "finance/comissao/comissao.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Posts commissions on one title, a seller at a time.
class TFrmCprLancarComissao : public TForm {
public:
    explicit TFrmCprLancarComissao(TTitulo origem);

    TEditData* const DtDocumento = new TEditData;
    TEditData* const DtVencimento = new TEditData;
    TEditData* const DtPagamento = new TEditData;
    TCombo* const CbVendedor = new TCombo;
    TEditNumero* const Percentual = new TEditNumero;
    TEditNumero* const DbValorPrevisto = new TEditNumero({.Largura = 14, .SomenteLeitura = true});
    TCombo* const DblPrincipal = new TCombo;
    TCombo* const DblSecundario = new TCombo;
    TCombo* const DblForma = new TCombo;
    TCombo* const DBLancamento = new TCombo({.Itens = Lancamento::Todos});
    TCombo* const DBlConta = new TCombo;
    TEdit* const EdCheque = new TEdit({.Tamanho = 30});
    TMemo* const MeHistorico = new TMemo;
    // The two lists pair by position: the first choice stands for "SIM", the second for "NÃO".
    TRadio* const RgConciliado =
        new TRadio("Conciliação", {.Itens = {"Conciliado", "Não Conciliado"}, .Valores = {"SIM", "NÃO"}});

protected:
    void Mostrou() override { Foco(DtDocumento); }

private:
    void Fechando() override;
    void MontaControles();
    void PreencheListas();

    TMoeda ValorBase() const { return origem_.ValorPrevisto.Arredondada(); }
    // The base is rounded before the percentage is applied: a title of 1000.00 at 5 percent gives
    // 50.00.
    TMoeda ValorDaComissao() const { return ValorBase().Percentual(Percentual->Valor()); }
    void DentroComissao();
    void CbVendedorExit();
    void SigaComissaoClick();

    const TTitulo origem_;
    TData hoje_;
    TRetrato retrato_;
};

}  // namespace torvic
