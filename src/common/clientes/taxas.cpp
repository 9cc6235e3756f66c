/*
 * Charges a late title a fine plus simple daily interest, and asks the user to confirm rates that
 * look too high.
 */
#include "common/clientes/taxas.h"

#include "core/estado/configuracoes.h"
#include "core/mensagem.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TMoeda Taxa(TMoeda doCliente, double daFirma) {
    // The floor of zero turns a negative, exempting rate into no charge.
    return std::max(doCliente == 0 ? TMoeda::DeReal(daFirma) : doCliente, TMoeda());
}

}  // namespace

TTaxasDoCliente TTaxasDoCliente::De(const TLinha& cliente) {
    return {cliente["multa"].Moeda(), cliente["juros"].Moeda(), cliente["diasjuros"].Inteiro()};
}

TMoeda TTaxasDoCliente::Corrigido(TMoeda valor, int atraso) const {
    // Once the days of grace are reached, the whole delay is charged: with 5 of them, 4 days late
    // cost nothing and 5 days pay five days' interest.
    if (atraso <= 0 || atraso < DiasJuros) return valor;
    // With a fine of 2 and interest of 0.1 a day, 10 days add 2 + 0.1 * 10 = 3%, so 100 becomes
    // 103.
    return valor +
           valor.Percentual(Taxa(Multa, Configuracoes.MultaAtraso) + Taxa(Juros, Configuracoes.JurosMora) * atraso);
}

bool EhUsual(TMoeda percentual) {
    return percentual <= 10;
}

TMoeda JurosAoMes(TMoeda aoDia) {
    return aoDia * 30;
}

bool ConfirmaAcrescimo(TMoeda percentual) {
    return EhUsual(percentual) ||
           ConfirmaEntreCampos(", confirma o acréscimo de " + Texto(percentual) + "% sobre o que está em atraso ?");
}

bool ConfirmaJurosAoDia(TMoeda percentual) {
    const TMoeda aoMes = JurosAoMes(percentual);
    return EhUsual(aoMes) || ConfirmaEntreCampos(", juros de " + Texto(percentual) + "% ao dia são " + Texto(aoMes) +
                                                 "% ao mês. Confirma essa taxa ?");
}

}  // namespace torvic
