#pragma once

#include "activities/dados/atividade.h"
#include "base/moeda.h"

/// What an activity still lacks before it is concluded, returned to the client and archived.
namespace torvic {

/// Whether an agreement of the collection desk has replaced its titles.
bool FoiRenegociada(const QString& numero);
/// Whether its client was charged, also when an agreement has replaced those titles.
bool TemTitulos(const QString& numero);
/// Whether an activity of that value has yet to be billed.
inline bool FaltaPagamento(const QString& numero, TMoeda total) {
    return total > 0 && !TemTitulos(numero);
}

// These refuse with `TRecusa`, naming the column to fill.
void ExigeProntaParaConcluir(const QString& numero, const QString& solucao, TMoeda total);
void ExigeProntaParaRetornar(const QString& numero, const QString& solucao, TMoeda total, TDataHora fim);

/// Whether the responsible still has anything to do about that row of an activity table: to solve it, or to have it
/// paid.
bool TemPendencia(const TLinha& atividade);

/// The condition of the follow-ups of `andamat` that somebody has yet to end in that activity. Those of people who have
/// left, or who have no login, will never be.
TSql PartesAbertas(const TSql& numero);

}  // namespace torvic
