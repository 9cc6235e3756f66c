#include "finance/contas/mesa.h"

namespace torvic {
namespace {

template <typename... T>
std::vector<std::unique_ptr<TOperacaoDeContas>> Cria([[maybe_unused]] TMesaDeContas& mesa) {
    std::vector<std::unique_ptr<TOperacaoDeContas>> operacoes;
    (operacoes.push_back(std::make_unique<T>(mesa)), ...);
    return operacoes;
}

}  // namespace

std::vector<std::unique_ptr<TOperacaoDeContas>> CriaOperacoes(TMesaDeContas& mesa) {
    return Cria<>(mesa);
}

}  // namespace torvic
