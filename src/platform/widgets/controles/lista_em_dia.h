#pragma once

#include "platform/widgets/guarda.h"

namespace torvic {

class TCombo;

/// Has `le` read a list on entering its field, and a closed one also before each word or click there: a name that was
/// registered meanwhile, in another window or at another workstation, would choose another that begins alike, as BRUNA
/// would BRUNO.
void LeAoUsar(TCombo* combo, TAcao le);

}  // namespace torvic
