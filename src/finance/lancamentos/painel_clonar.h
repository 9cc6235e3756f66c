#pragma once

#include "finance/contas/painel_de_contas.h"
#include "finance/lancamentos/clones.h"
#include "platform/widgets/controles.h"

namespace torvic {

/// Repeats the current title over the coming months or periods.
class TPainelClonar : public TPainelDeContas {
public:
    explicit TPainelClonar(TMesaDeContas& mesa);

private:
    void ClonarClick();
    void SigaClonarClick();
    TSerieDeClones Serie() const;

    /// Which title is cloned. The list behind the panel may not show it.
    QLabel* const qual_ = LegendaElastica(true);
    TEdit* const EdQtde = new TEdit({.Largura = 8, .Tamanho = 3});
    TEditNumero* const EdJuros = new TEditNumero({.Casas = 4, .Largura = 10});
    TEdit* const EdCloneHistorico = new TEdit;
    TRadio* const periodo_ =
        new TRadio("Vencimento", {.Itens = {"Incrementar o Mês", "Quantidade de Dias"}, .Colunas = 2});
    TEdit* const EdDias = new TEdit({.Largura = 8, .Tamanho = 3});
    TCheck* const incrementarEmissao_ = new TCheck("Incrementar Data de Emissão");
    TCheck* const incrementarDocumento_ = new TCheck("Incrementar Número Chq / Banco / Agência / Cartão");
};

}  // namespace torvic
