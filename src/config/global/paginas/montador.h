#pragma once

#include "config/global/catalogo/catalogo.h"
#include "config/global/paginas/contexto.h"

namespace torvic {

/// The controls of a page, in an area that scrolls. Each of its tabs is filled when it is first turned to.
QWidget* MontaPagina(const TPaginaAjuste& pagina, TContextoAjustes& contexto);

/// Fills the tabs that nobody has turned to yet.
void MontaTodasAsAbas(QWidget* area);

}  // namespace torvic
