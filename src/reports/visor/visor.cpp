/*
 * Runs a report viewer window that shows one finished document and lets the user print, save or
 * e-mail it. The constructor makes the page view, the two floating panels and the common part of
 * the bar. A derived constructor then adds its own buttons and must end with Conclui, which
 * connects the page view to Atualiza and shows the document. Buttons and keys act on Paginas, and
 * Atualiza copies its page and zoom back to the bar. On closing, control returns to the caller
 * described by saida_.
 */
#include "reports/visor/visor.h"

#include <QBoxLayout>
#include <QScrollBar>

#include "common/dialogs/calculadora.h"
#include "core/janelas/mensageiro.h"
#include "core/janelas/telas.h"
#include "core/navegacao.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "reports/impressoras.h"
#include "reports/visor/email.h"
#include "reports/visor/escolha_impressao.h"
#include "reports/visor/gravacao.h"

namespace torvic {

// The TForm base reads Titulo and Nome before the configuration is moved into configuracao_, so
// the body must use the member and not the parameter. The save panel keeps a reference to the
// document, so documento_ must not be replaced while the window lives.
TVisorRelatorio::TVisorRelatorio(TConfiguracao configuracao, TDocumento documento, TSaidaRelatorio saida)
    : TForm(configuracao.Titulo, configuracao.Nome),
      Paginas(new TVisorPaginas),
      LblPreviewPage(Legenda()),
      SpZoom(new TEdit({.Largura = 5, .Tamanho = 6, .SomenteLeitura = true})),
      configuracao_(std::move(configuracao)),
      documento_(std::make_shared<const TDocumento>(std::move(documento))),
      saida_(std::move(saida)) {
    Corpo()->setContentsMargins({});
    Corpo()->addWidget(Paginas);
    Paginas->ZoomMinimo = configuracao_.ZoomMinimo;
    PnGravar = new TPainelGravar(this, *documento_);
    MontaPainelImpressao();
    MontaBarra();
    DefineTamanho(1366, 730);
    setWindowState(Qt::WindowMaximized);
}

void TVisorRelatorio::MontaPainelImpressao() {
    escolherImpressora_ = new TPainelFlutuante(this, " Impressão");
    escolha_ = new TEscolhaImpressao(configuracao_.GrupoImpressora, configuracao_.ComCopias);
    escolherImpressora_->Monta({escolha_});
    escolherImpressora_->Rodape()->Adiciona(configuracao_.RotuloImprimir, "imprimir", [this] { SigaImpressaoClick(); });
    escolherImpressora_->Rodape()->Adiciona("Cancela ( Esc )", "saida", [this] { escolherImpressora_->Esconde(); });
}

// The panel is hidden only once Confirma has returned, so an exception from it leaves the choice
// on screen. Clearing the printer makes a name preset in Trabalho count for one print; the next
// opening starts without it.
void TVisorRelatorio::SigaImpressaoClick() {
    const TTrabalhoImpressao trabalho = escolha_->Confirma(configuracao_.TituloDaRecusa);
    escolherImpressora_->Esconde();
    Trabalho.Impressora.clear();
    ImprimePaginas(*documento_, trabalho);
}

void TVisorRelatorio::Imprime() {
    PnGravar->Esconde();
    escolha_->Inicia(documento_->TotalPaginas(), Trabalho);
    escolherImpressora_->Mostra(escolha_->NomeImpressora);
}

QString TVisorRelatorio::TextoDoZoom(int zoom) const {
    return QString("%1 %").arg(zoom);
}

void TVisorRelatorio::MontaBarra() {
    const auto botao = [this](const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
        AceitaCliquesSeguidos(Barra()->Adiciona(rotulo, icone, std::move(acao), dica));
    };
    Barra()->Adiciona(
        configuracao_.Imprimir, "imprimir", [this] { Imprime(); }, "Enviar para Impressora");
    Barra()->Separa();
    botao(
        "Primeira", "primeiro", [this] { Paginas->VaiPara(1); }, "Primeira Página");
    botao(
        configuracao_.Anterior, "paraesquerda", [this] { Paginas->VaiPara(Paginas->Pagina() - 1); }, "Página Anterior");
    // Set before the widths below are measured, since fontMetrics answers for the label's current
    // font.
    DefineFonte(LblPreviewPage, true);
    LblPreviewPage->setAlignment(Qt::AlignCenter);
    // Whatever it says, the exports begin at the same place, unless the bar needs the room.
    const auto largura = [this](const QString& texto) {
        return LblPreviewPage->fontMetrics().horizontalAdvance(texto) + Margem;
    };
    // The minimum follows the viewer's own text and the maximum a fixed one: with "%1 / %2" the
    // label may shrink to the width of "999 / 999" plus Margem and grow to that of "Página 999 de
    // 999".
    LblPreviewPage->setMinimumWidth(largura(configuracao_.TextoPagina.arg(999).arg(999)));
    LblPreviewPage->setMaximumWidth(largura("Página 999 de 999"));
    LblPreviewPage->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    Barra()->Adiciona(LblPreviewPage);
    botao(
        configuracao_.Proxima, "paradireita", [this] { Paginas->VaiPara(Paginas->Pagina() + 1); }, "Próxima Página");
    botao(
        "Última", "ultimo", [this] { Paginas->VaiPara(Paginas->TotalPaginas()); }, "Última Página");
    Barra()->Separa();
    botao(
        "Reduzir", "zoommenos", [this] { Amplia(-1); }, "Reduzir");
    SpZoom->setAlignment(Qt::AlignCenter);
    SpZoom->setFocusPolicy(Qt::NoFocus);
    Barra()->Adiciona(SpZoom);
    botao(
        "Ampliar", "zoommais", [this] { Amplia(1); }, "Ampliar");
    Barra()->Separa();
}

void TVisorRelatorio::BotaoPdf() {
    Barra()->Adiciona(
        "PDF", "pdf", [this] { GravaComDialogo(Documento(), FormatoPdf); }, "Salvar em formato PDF");
}

void TVisorRelatorio::BotaoEmail(bool numeroNoFim) {
    const auto envia = [=, this] { EnviaRelatorioPorEmail(*documento_, saida_, numeroNoFim); };
    Barra()->Adiciona("E-mail", "email", envia, "Enviar Email");
}

void TVisorRelatorio::BotoesDeRolagem(const QString& cima, const QString& baixo) {
    QScrollBar* barra = Paginas->verticalScrollBar();
    Barra()->Adiciona(
        cima, "paracima", [barra] { barra->setValue(0); }, "Topo da Página");
    Barra()->Adiciona(
        baixo, "parabaixo", [barra] { barra->setValue(barra->maximum()); }, "Fim da Página");
}

// AoMudar is set before Mostra and DefineZoom so that changes they report can reach the bar.
// Because the derived constructor makes this call, Atualiza already finds that class's
// TextoDoZoom; from the base constructor it would get the base one.
void TVisorRelatorio::Conclui(int zoom) {
    Barra()->ADireita();
    Barra()->Adiciona(
        "Máquina", "calculadora", [] { AbreCalculadora(); }, "Calculadora");
    Barra()->Adiciona(
        "Esc", "saida", [this] { close(); }, "Saída ( esc )");
    Paginas->AoMudar = [this] { Atualiza(); };
    Paginas->Mostra(documento_);
    Paginas->DefineZoom(zoom);
    Paginas->setFocus();
}

void TVisorRelatorio::Atualiza() {
    LblPreviewPage->setText(configuracao_.TextoPagina.arg(Paginas->Pagina()).arg(Paginas->TotalPaginas()));
    SpZoom->DefineTexto(TextoDoZoom(Paginas->Zoom()));
}

void TVisorRelatorio::Amplia(int passos) {
    Paginas->DefineZoom(Paginas->Zoom() + passos * configuracao_.PassoZoom);
}

// Answers true when the key was used. While a panel is open only Return is taken, and not from a
// push button, which keeps its own Return. A panel other than PnGravar is treated as the print
// panel, so a viewer that adds a third one must catch Return before calling this.
bool TVisorRelatorio::Teclou(const TTecla& tecla) {
    if (const TPainelFlutuante* painel = PainelAberto()) {
        if (tecla != Qt::Key_Return || qobject_cast<QPushButton*>(tecla.Controle)) return false;
        painel == PnGravar ? PnGravar->BtGravarClick() : SigaImpressaoClick();
        return true;
    }
    constexpr int Passo = 10;
    // QScrollBar::setValue keeps the value within the bar's range, so a step past either end stops
    // there.
    const auto rola = [](QScrollBar* barra, int quanto) { barra->setValue(barra->value() + quanto); };
    QScrollBar* vertical = Paginas->verticalScrollBar();
    switch (tecla.Codigo) {
        case Qt::Key_Plus: Amplia(1); break;
        case Qt::Key_Minus: Amplia(-1); break;
        case Qt::Key_PageDown: Paginas->VaiPara(Paginas->Pagina() + 1); break;
        case Qt::Key_PageUp: Paginas->VaiPara(Paginas->Pagina() - 1); break;
        case Qt::Key_Home: vertical->setValue(0); break;
        case Qt::Key_End: vertical->setValue(vertical->maximum()); break;
        case Qt::Key_Down: rola(vertical, Passo); break;
        case Qt::Key_Up: rola(vertical, -Passo); break;
        case Qt::Key_Right: rola(Paginas->horizontalScrollBar(), Passo); break;
        case Qt::Key_Left: rola(Paginas->horizontalScrollBar(), -Passo); break;
        default: return false;
    }
    return true;
}

// The action holds its own copy of saida_ and has qApp as its context, because this window may be
// gone when it runs.
void TVisorRelatorio::Fechando() {
    // Only once this window is out of the way.
    Depois(qApp, [saida = saida_] { VoltaAoChamador(saida); });
}

// The order decides what ends up in front: the previous form returns first, the form named by the
// caller is activated after it, and the focus goes last to the control. A step whose pointer is
// null is skipped.
void VoltaAoChamador(const TSaidaRelatorio& saida) {
    RestauraFormAnterior();
    if (saida.FormRetornoRelatorio) AtivaForm(saida.FormRetornoRelatorio, Qt::WindowMaximized);
    if (saida.ControleRetornoRelatorio) Foco(saida.ControleRetornoRelatorio);
}

}  // namespace torvic
