#pragma once

#include "platform/widgets/guarda.h"

namespace torvic {

class TCombo;

/// Has `le` read a list on entering its field, and a closed one also before the next key or click there once another
/// window was in use: a name that was registered in that one would choose another that begins alike, as BRUNA would
/// BRUNO.
void LeAoUsar(TCombo* combo, TAcao le);

}  // namespace torvic
