#include "tables/impressao/preview_word.h"

#include "core/estado/variaveis.h"
#include "reports/impressoras.h"
#include "tables/impressao/folhas.h"

namespace torvic {

TPreviewGenWord::TPreviewGenWord(const QString& texto)
    : TVisorRelatorio({.Titulo = "Preview Gen Word - " + Variaveis.EmpresaNomeCompleto,
                       .Nome = "PreviewGenWord",
                       .TextoPagina = "Página %1 de %2",
                       .PassoZoom = 40},
                      PreparaComProgresso(FolhaDeTexto(texto)), {}) {
    Barra()->Adiciona(
        "print", "imprimir", [this] { ImprimePaginas(Documento()); }, "Imprimir todas as páginas");
    BotoesDePagina("Anterior", "Próxima");
    BotoesDeZoom();
    Barra()->Adiciona(
        "+", "zoommais", [this] { Paginas->DefineZoom(TVisorPaginas::ZoomMaximo); }, "Zoom máximo");
    Barra()->Adiciona(
        "Inteira", "zoom-fit-best", [this] { Paginas->DefineVarias(false); }, "Ajustar à altura");
    Barra()->Adiciona("Lado a lado", "view-pages-overview", [this] { Paginas->DefineVarias(true); });
    Barra()->ADireita();
    Conclui(100);
    if (Paginas->TotalPaginas() > 1) Depois(this, [this] { Paginas->DefineVarias(true); });
}

}  // namespace torvic
