/*
 * Has a window read its rows again when the user's reach changes, but not in the middle of an
 * edit.
 */
#include "common/sessao/alcance_em_dia.h"

#include "core/janelas/alteracoes.h"
#include "platform/dataset/dataset.h"

namespace torvic {

TAlcanceEmDia::TAlcanceEmDia(const QWidget& janela, TAcao le)
    : TEmDia(janela, std::move(le), [this, &janela] { return EsperaEdicao(janela); }),
      doAlcance_(AlcanceMudou.Inscreve([this] { Mudou(); })) {}

// Each call replaces the earlier subscription, so one dataset at most is watched, and none once no
// edit is open.
bool TAlcanceEmDia::EsperaEdicao(const QWidget& janela) {
    TDataset* dados = EdicaoAberta(janela);
    daEdicao_ = dados ? dados->AoMudarEstado.Inscreve([this] { Agenda(); }) : TInscricao();
    return dados != nullptr;
}

}  // namespace torvic
