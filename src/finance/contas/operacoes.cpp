/*
 * Builds the panels and commands that work on the titles of one accounts form and hands them to
 * the caller, who owns them.
 */
#include "finance/boletos/emissao.h"
#include "finance/contas/mesa.h"
#include "finance/distribuicao/paineis.h"
#include "finance/distribuicao/painel_custodia.h"
#include "finance/impressos/painel_imprimir.h"
#include "finance/lancamentos/painel_clonar.h"
#include "finance/lancamentos/painel_diferenca.h"
#include "finance/vinculos/acoes_vinculadas.h"

namespace torvic {
namespace {

// Each `T` must derive from `TOperacaoDeContas` and be constructible from the form alone. They are
// created from left to right, in the order of the template arguments.
template <typename... T>
std::vector<std::unique_ptr<TOperacaoDeContas>> Cria(TMesaDeContas& mesa) {
    std::vector<std::unique_ptr<TOperacaoDeContas>> operacoes;
    (operacoes.push_back(std::make_unique<T>(mesa)), ...);
    return operacoes;
}

}  // namespace

std::vector<std::unique_ptr<TOperacaoDeContas>> CriaOperacoes(TMesaDeContas& mesa) {
    return Cria<TPainelDistribuicao, TPainelRateio, TPainelCustodia, TPainelDiferenca, TPainelClonar, TAcoesVinculadas,
                TComandoBoleto, TPainelImprimir>(mesa);
}

}  // namespace torvic
