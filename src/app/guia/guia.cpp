/*
 * Opens the guide at the section that fits where the user is. A text resource maps windows,
 * controls, tabs and titles to sections; SecaoDoGuia searches it from the focused control
 * outwards, then through the owning windows. MostraGuia finds the starting point, reuses an open
 * guide or creates one, and keeps it above a topmost message while that lasts.
 */
#include "app/guia/guia.h"

#include <QApplication>
#include <QWindow>

#include "app/guia/janela_guia.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

/// By window, by beginning of a title, and by "Window.control".
const QHash<QString, QString>& Secoes() {
    static const QHash<QString, QString> secoes = [] {
        QHash<QString, QString> lidas;
        // Each line reads "section: target, target". A comma at the end of a line continues the
        // list, so "x: A,\nB" maps both A and B to x. A target listed twice keeps its last
        // section.
        QString texto = LeArquivo(":/app/guia/secoes.txt");
        for (const QString& linha : texto.replace(",\n", ",").split('\n', Qt::SkipEmptyParts)) {
            if (linha.startsWith('#')) continue;
            const qsizetype fim = linha.indexOf(':');
            for (const QString& alvo : linha.mid(fim + 1).split(',')) lidas[alvo.trimmed()] = linha.left(fim);
        }
        return lidas;
    }();
    return secoes;
}

const QWidget* Dona(const QWidget* janela) {
    const QWindow* dona = janela->windowHandle() ? janela->windowHandle()->transientParent() : nullptr;
    const auto forms = FormsAbertos();
    const auto achada = std::ranges::find_if(forms, [&](const TForm* form) { return form->windowHandle() == dona; });
    // The test of `dona` is needed: a form without a native window has a null handle too and would
    // match a null owner.
    return dona && achada != forms.end() ? *achada : nullptr;
}

}  // namespace

QString SecaoDoGuia(const QWidget* janela, const QWidget* controle) {
    const auto secao = [&](const QString& parte) { return Secoes().value(janela->objectName() + '.' + parte); };
    // The most specific match wins: control, its parents, visible tabs, title, window name. Only
    // then does the search move to the owner and its focused control.
    for (; janela; janela = Dona(janela), controle = janela ? janela->focusWidget() : nullptr) {
        for (; controle && controle != janela; controle = controle->parentWidget()) {
            if (const QString achada = secao(controle->objectName()); !achada.isEmpty()) return achada;
        }
        for (const auto* abas : janela->findChildren<QTabWidget*>()) {
            if (!abas->isVisible() || !abas->currentWidget()) continue;
            for (const QString& aba : {abas->currentWidget()->objectName(), abas->tabText(abas->currentIndex())}) {
                if (const QString achada = secao(aba); !achada.isEmpty()) return achada;
            }
        }
        for (const auto& [alvo, achada] : Secoes().asKeyValueRange()) {
            // Only targets with a space count as titles. The hash has no fixed order, so no title
            // target should be the beginning of another.
            if (alvo.contains(' ') && janela->windowTitle().trimmed().startsWith(alvo)) return achada;
        }
        if (const QString achada = Secoes().value(janela->objectName()); !achada.isEmpty()) return achada;
    }
    return {};
}

void MostraGuia(const QString& controle) {
    const QWidget* janela = QApplication::activeWindow();
    const QWidget* alvo = !janela              ? nullptr
                          : controle.isEmpty() ? janela->focusWidget()
                                               : janela->findChild<QWidget*>(controle);
    const QString secao = SecaoDoGuia(janela, alvo);
    // A message lies above all ordinary windows, and would hide the page.
    const QWidget* modal = QApplication::activeModalWidget();
    const bool acima = modal && modal->windowFlags().testFlag(Qt::WindowStaysOnTopHint);
    TJanelaGuia* guia = FormAberto<TJanelaGuia>();
    if (!guia) guia = new TJanelaGuia;
    // Changing the flag hides the window in Qt, so it is done only on a difference and before
    // Mostra.
    if (guia->windowFlags().testFlag(Qt::WindowStaysOnTopHint) != acima)
        guia->setWindowFlag(Qt::WindowStaysOnTopHint, acima);
    guia->Mostra();
    guia->VaiPara(secao);
    if (!acima) return;
    // Left open, it would hide the next window, which gets the keyboard.
    QObject::connect(modal, &QObject::destroyed, guia, [guia] {
        // Updates the widget's record without hiding it; the native window is then told
        // separately. With guia as context, the connection ends if the guide is destroyed first.
        guia->overrideWindowFlags(guia->windowFlags() & ~Qt::WindowStaysOnTopHint);
        guia->windowHandle()->setFlag(Qt::WindowStaysOnTopHint, false);
    });
}

}  // namespace torvic
