#pragma once

#include "core/estado/configuracoes.h"
#include "db/relogio.h"
#include "maintenance/troca/marcos.h"
#include "maintenance/troca/procedimentos.h"

/// The four steps of the guide, at the installation that was entered last, with the period that the window proposes.
namespace torvic {

inline TEscopo PeriodoProposto(TData ultima) {
    const TData hoje = DataServidor();
    return {Configuracoes.FilialFtp, ultima.Vazia() ? hoje : std::min(ultima, hoje), hoje};
}

inline void FilialEnvia() {
    FilialEnviarMatriz(PeriodoProposto(EnviadoAte(DataServidor())));
}
inline void MatrizRecebe(const QStringList& filiais) {
    MatrizReceberFilial(PeriodoProposto(RecebidoAte(DataServidor())), filiais);
}
inline void MatrizEnvia(const QStringList& itens) {
    MatrizEnviarFilial(PeriodoProposto(EnviadoAte(DataServidor(), itens)), itens);
}
inline void FilialRecebe() {
    FilialReceberMatriz(PeriodoProposto(DataServidor()));
}

}  // namespace torvic
