#pragma once

#include "support/robo.h"

namespace torvic {

/// Closes a window that a test may have left in the middle of an edit.
inline void FechaSemGravar(QWidget& janela) {
    TRobo robo;
    robo.Tolera("gravar as alterações antes de sair").Tolera("descarta o que");
    janela.close();
}

}  // namespace torvic
