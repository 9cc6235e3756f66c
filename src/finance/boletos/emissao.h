#pragma once

#include "finance/boletos/boletos.h"
#include "finance/contas/mesa.h"

namespace torvic {

/// As `NumeraBoletos`, and tells the user which of the titles have a former slip that is still out.
std::vector<TBoleto> NumeraEAvisa(const std::vector<TTitulo>& titulos);

/// Numbers the marked titles, or with no mark all of `lista`, and shows the slip form on them. A refusal is told to
/// the user and uses no number.
void BoletoEmitir(const TSelecao& lista);
/// The same for those titles, whatever is marked.
void BoletoEmitir(const std::vector<TTitulo>& titulos);

/// The Boleto button of the accounts form.
class TComandoBoleto : public TOperacaoDeContas {
public:
    explicit TComandoBoleto(TMesaDeContas& mesa);

private:
    void BtBoletoClick();

    TMesaDeContas& mesa_;
};

}  // namespace torvic
