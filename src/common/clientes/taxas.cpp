#include "common/clientes/taxas.h"

#include "core/estado/configuracoes.h"

namespace torvic {
namespace {

TMoeda Taxa(TMoeda doCliente, double daFirma) {
    return std::max(doCliente == 0 ? TMoeda::DeReal(daFirma) : doCliente, TMoeda());
}

}  // namespace

TTaxasDoCliente TTaxasDoCliente::De(const TLinha& cliente) {
    return {cliente["multa"].Moeda(), cliente["juros"].Moeda(), cliente["diasjuros"].Inteiro()};
}

TMoeda TTaxasDoCliente::Corrigido(TMoeda valor, int atraso) const {
    if (atraso <= 0 || atraso < DiasJuros) return valor;
    return valor +
           valor.Percentual(Taxa(Multa, Configuracoes.MultaAtraso) + Taxa(Juros, Configuracoes.JurosMora) * atraso);
}

}  // namespace torvic
