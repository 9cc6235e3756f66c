#pragma once

#include "common/titulos/carimbo.h"

namespace torvic {

/// When a title was last paid or reopened.
inline const TSql MomentoDoPagamento =
    "if(left(situacao,1) in ('R','X'),substring(situacao,2),coalesce(nullif(substring(situacao,2),''),if(" +
    TituloPago + ",coalesce(datahoraatualizado,datapagamento+interval 0 second),'')))";

}  // namespace torvic
