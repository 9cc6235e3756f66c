/*
 * Hands the work to `Responde` with an empty reaction to `TErroSql`.
 */
#include "db/acesso/se_puder.h"

#include "db/acesso/reacoes.h"

namespace torvic {

void SePuder(const std::function<void()>& trabalho) {
    Responde(trabalho, [](const TErroSql&) {});
}

}  // namespace torvic
