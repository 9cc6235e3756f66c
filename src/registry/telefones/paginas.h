#pragma once

#include "platform/widgets/grade.h"
#include "registry/base/busca.h"

namespace torvic {

struct TPaginaDeTelefones {
    QString Titulo;
    TBusca Busca;
    /// With their widths in per cent.
    std::vector<TColunaGrade> Colunas;
};

/// The phone book's pages, as the logged-in user may see them. The last is that of the partners.
std::vector<TPaginaDeTelefones> PaginasDeTelefones();

}  // namespace torvic
