#pragma once

#include "support/banco.h"

namespace torvic {

/// Points `TcDb` at databases as a first start leaves them: every table of the passes, seeded, for workstation "a0".
/// The clock stands at `HojeDoTeste`, and `Variaveis`, `Configuracoes` and `Navegacao` are as new: nobody is
/// logged in, and of the other areas' windows only the choice of the company answers, with what was proposed.
///
/// The first call of a program runs the passes. Later ones only rebuild the tables that were written to, altered or
/// dropped, and drop added tables and triggers, so a test may do anything to its database.
void PreparaBancoEstruturado();

/// Each test starts with a structured, seeded database.
class TTesteComEsquema : public testing::Test {
protected:
    TTesteComEsquema() { PreparaBancoEstruturado(); }
};

}  // namespace torvic
