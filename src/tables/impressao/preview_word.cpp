#include "tables/impressao/preview_word.h"

#include "core/estado/variaveis.h"
#include "reports/impressoras.h"
#include "reports/relatorio.h"
#include "tables/impressao/folhas.h"

namespace torvic {

TPreviewGenWord::TPreviewGenWord(const QString& texto)
    : TVisorRelatorio({.Titulo = "Preview Gen Word - " + Variaveis.EmpresaNomeCompleto,
                       .Nome = "PreviewGenWord",
                       .TextoPagina = "Página %1 de %2",
                       .PassoZoom = 40,
                       .Imprimir = "print"},
                      PreparaComProgresso(FolhaDeTexto(texto)), {}) {
    BotaoPdf();
    BotaoEmail();
    Barra()->Separa();
    Barra()->Adiciona(
        "+", "zoommais", [this] { Paginas->DefineZoom(TVisorPaginas::ZoomMaximo); }, "Zoom máximo");
    Barra()->Adiciona(
        "Inteira", "inteira", [this] { Paginas->DefineVarias(false); }, "Ajustar à altura");
    Barra()->Adiciona("Lado a lado", "varias", [this] { Paginas->DefineVarias(true); });
    Conclui(100);
    if (Paginas->TotalPaginas() > 1) Depois(this, [this] { Paginas->DefineVarias(true); });
}

void TPreviewGenWord::Imprime() {
    ImprimePaginas(Documento());
}

}  // namespace torvic
