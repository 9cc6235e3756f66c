/*
 * Sets up three report viewers on the common base, which differ in captions, zoom step, exports
 * and keys. Each constructor passes its settings to the base, adds its buttons in the order they
 * should appear and then calls Conclui, which closes the bar and shows the document.
 * TPreImprimeFast goes further: it shows the zoom as a factor, lets the user type it and gives the
 * up and down arrows to the zoom.
 */
#include "reports/visor/visores.h"

#include <QScreen>

#include "core/conversao/numeros.h"
#include "core/janelas/ajuda.h"
#include "platform/widgets/controles/edit.h"
#include "reports/visor/gravacao.h"

namespace torvic {

TPreImprimeNovo::TPreImprimeNovo(TDocumento documento, TSaidaRelatorio saida, bool comCopias)
    : TVisorRelatorio({.Titulo = "Visualizador de Relatório",
                       .Nome = "PreImprimeNovo",
                       .TextoPagina = "Pág. %1/%2",
                       .PassoZoom = 10,
                       .GrupoImpressora = "Impressora Padrão",
                       .ComCopias = comCopias},
                      std::move(documento), std::move(saida)) {
    // The returned action keeps a copy of the format, since the reference ends with this call, and
    // looks up PnGravar only when clicked.
    const auto grava = [this](const TFormatoArquivo& formato) -> TAcao {
        return [=, this] { PnGravar->Abre(formato, " Defina o Nome e Local da Gravação do Arquivo ", false); };
    };
    BotaoPdf();
    Barra()->Adiciona("Excel", "excel", grava(FormatoXls), "Salvar em formato Excle");
    Barra()->Adiciona("Txt", "txt", grava(FormatoTxt), "Salvar em formato TXT");
    Barra()->Adiciona("HTML", "html", grava(FormatoHtml), "Salvar em formato web html");
    BotaoEmail();
    Barra()->Separa();
    BotoesDeRolagem("Topo", "Fim");
    Barra()->Adiciona(
        "Várias", "varias", [this] { Paginas->DefineVarias(!Paginas->Varias()); }, "Vizualizar varias páginas");
    Conclui(ZoomInicial(screen()->size().width()));
}

// Only the widths 800 and 640 have values of their own: 1366 gives 105, 800 gives 80, 640 gives
// 100, and 720, like other widths below 800, gives 90.
int TPreImprimeNovo::ZoomInicial(int larguraDaTela) {
    if (larguraDaTela > 800) return 105;
    if (larguraDaTela == 800) return 80;
    return larguraDaTela == 640 ? 100 : 90;
}

TPreImprimeFast::TPreImprimeFast(TDocumento documento, TSaidaRelatorio saida)
    : TVisorRelatorio({.Titulo = "Pravex®",
                       .Nome = "PreImprimeFast",
                       .TextoPagina = "%1 / %2",
                       .PassoZoom = 100,
                       .ZoomMinimo = 25,
                       .ComCopias = true},
                      std::move(documento), std::move(saida)) {
    const auto pdf = [this] { PnGravar->Abre(FormatoPdf, "Defina o Nome e Local de Gravação do Arquivo ", true); };
    // The viewer closes only after a saved file. Giving up answers false and keeps it open, and an
    // exception leaves before close.
    const auto planilha = [this] {
        if (GravaComDialogo(Documento(), FormatoXls)) close();
    };
    Barra()->Adiciona("PDF", "pdf", pdf, "Grava em formato PDF");
    Barra()->Adiciona("Excel", "excel", planilha, "Salvar em Formato Excel");
    BotaoEmail(true);
    // The base made this field read-only and unable to take the focus, so both are undone here.
    // The focus is given at the end, because Conclui hands it to the pages.
    SpZoom->DefineSomenteLeitura(false);
    SpZoom->setFocusPolicy(Qt::StrongFocus);
    AoSair(SpZoom, [this] { AplicaZoomDigitado(); });
    Conclui(100);
    SpZoom->setFocus();
}

QString TPreImprimeFast::TextoDoZoom(int zoom) const {
    return RealParaTexto(zoom / 100.0);
}

// The typed factor becomes per cent: 1.5 gives 150, and text that is not a number counts as 1, so
// 100. The clamp works on the double, before rounding, so a huge number cannot overflow the int; a
// negative one becomes 0.
void TPreImprimeFast::AplicaZoomDigitado() {
    const double fator = RealDoTexto(SpZoom->Texto().trimmed()).value_or(1);
    Paginas->DefineZoom(qRound(std::clamp<double>(fator * 100, 0, TVisorPaginas::ZoomMaximo)));
}

// An open panel is served first by the base, so Return there saves or prints instead of applying
// the zoom. Keys not listed here, such as Page Down, keep their common meaning.
bool TPreImprimeFast::Teclou(const TTecla& tecla) {
    if (PainelAberto()) return TVisorRelatorio::Teclou(tecla);
    switch (tecla.Codigo) {
        case Qt::Key_Up: Amplia(1); return true;
        case Qt::Key_Down: Amplia(-1); return true;
        case Qt::Key_Return: AplicaZoomDigitado(); return true;
        default: return TVisorRelatorio::Teclou(tecla);
    }
}

TPreImprime::TPreImprime(TDocumento documento, TSaidaRelatorio saida)
    : TVisorRelatorio({.Titulo = "Pré Impressão",
                       .Nome = "PreImprime",
                       .TextoPagina = "Página %1 de %2",
                       .PassoZoom = 30,
                       .Imprimir = "Im&prima",
                       .Anterior = "Pg Up",
                       .Proxima = "Pg Dn",
                       .RotuloImprimir = "OK ( Enter )",
                       .TituloDaRecusa = "Erro"},
                      std::move(documento), std::move(saida)) {
    BotaoPdf();
    BotaoEmail();
    Barra()->Separa();
    BotoesDeRolagem("Home", "End");
    const auto ajuda = [] {
        if (Ajuda) Ajuda({});
    };
    Barra()->Adiciona("F1 Help", "help", ajuda, "Click Botão Direito do Mouse em Cima da Dúvida");
    Conclui(100);
    // Runs after Conclui because findChildren sees only buttons that already exist, and Conclui
    // adds the last two of the bar.
    for (auto* botao : findChildren<QAbstractButton*>()) SocorroTorvic(botao);
}

}  // namespace torvic
