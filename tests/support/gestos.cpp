/*
 * Drives windows in tests as a user would, with keys, clicks and text, and reads back what they
 * show. Gestures activate the window first, since keys go to whatever has the focus; BateTecla
 * alone sends straight to the focused control. Controls and buttons are found by their captions. A
 * gesture may close the window, so a pointer that turns null guards what follows it.
 */
#include "support/gestos.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDir>
#include <QLabel>
#include <QTest>

#include "platform/widgets/form.h"
#include "platform/widgets/painel.h"

namespace torvic {
namespace {

/// An open pop-up takes the keys; else the focused control.
QWidget* AlvoDasTeclas(QWidget& janela) {
    QWidget* dona = QApplication::activePopupWidget();
    if (!dona) Ativa(*(dona = janela.window()));
    return dona->focusWidget() ? dona->focusWidget() : dona;
}

void Envia(QWidget& janela, QKeyCombination tecla, const QString& texto) {
    const QPointer<QWidget> viva = &janela;
    // The target is looked up anew for each event, because the press can move the focus, open a
    // pop-up or delete the window.
    QTest::sendKeyEvent(QTest::Press, AlvoDasTeclas(janela), tecla.key(), texto, tecla.keyboardModifiers());
    if (viva && tecla.key() == Qt::Key_Space) {  // buttons and check boxes act when it comes up
        QTest::sendKeyEvent(QTest::Release, AlvoDasTeclas(janela), tecla.key(), texto, tecla.keyboardModifiers());
    }
}

QString SemMarca(QString rotulo) {
    return rotulo.remove('&').simplified().toLower();
}

}  // namespace

void Ativa(QWidget& janela) {
    // The mark allows one showing only, so a window that has since closed is not brought back by
    // the next gesture.
    if (!janela.isVisible() && !janela.property("jaAtivada").toBool()) janela.show();
    janela.setProperty("jaAtivada", true);
    if (!janela.isVisible() || QApplication::activeWindow() == &janela) return;
    janela.activateWindow();
    QCoreApplication::processEvents(QEventLoop::X11ExcludeTimers);
    // Checked again because the events just processed may have hidden the window.
    if (janela.isVisible()) QApplication::setActiveWindow(&janela);
}

void Tecla(QWidget& janela, QKeyCombination tecla) {
    // Key_A sends "a", while Ctrl+A and keys outside printable ASCII, such as Return, send no
    // text. Capitals need Digita, which passes the letter as it is.
    const bool escreve = !(tecla.keyboardModifiers() & (Qt::ControlModifier | Qt::AltModifier));
    const char letra = tecla.key() >= Qt::Key_Space && tecla.key() <= Qt::Key_AsciiTilde ? char(tecla.key()) : 0;
    Envia(janela, tecla, escreve && letra ? QString(QChar(letra)).toLower() : QString());
}

void BateTecla(const QWidget& janela, QKeyCombination tecla, const QString& texto, QEvent::Type tipo) {
    QKeyEvent evento(tipo, tecla.key(), tecla.keyboardModifiers(), texto);
    // The same time on each event, so events sent this way do not differ by their timestamps. The
    // window must already have a focused control.
    evento.setTimestamp(1000);
    QCoreApplication::sendEvent(janela.focusWidget(), &evento);
}

void Digita(QWidget& janela, const QString& texto) {
    const QPointer<QWidget> viva = &janela;
    for (const QChar letra : texto) {
        // Tested before each letter, so the last one may close the window without failing the
        // test. A failure leaves this function but not its caller.
        ASSERT_TRUE(viva) << "The window closed in the middle of: " << texto.toStdString();
        switch (letra.unicode()) {
            case '\n': Envia(janela, Qt::Key_Return, "\r"); break;
            case '\t': Envia(janela, Qt::Key_Tab, "\t"); break;
            case '\b': Envia(janela, Qt::Key_Backspace, "\b"); break;
            default: Envia(janela, Qt::Key(letra.toUpper().unicode()), letra);
        }
    }
}

void DuploClique(QWidget* controle, QPoint ponto) {
    QWidget* janela = controle->window();
    Ativa(*janela);
    // The point (0,0) counts as none given and becomes the centre of the control.
    if (ponto.isNull()) ponto = controle->rect().center();
    QTest::mouseDClick(janela->windowHandle(), Qt::LeftButton, {}, controle->mapTo(janela, ponto));
    QCoreApplication::processEvents();
}

void Preenche(QWidget* controle, const QString& texto) {
    QWidget& janela = *controle->window();
    Ativa(janela);
    Foco(controle);
    // A composite control may pass the focus on to a child, which is accepted too.
    ASSERT_TRUE(janela.focusWidget() == controle || controle->isAncestorOf(janela.focusWidget()))
        << "The control did not take the focus for: " << texto.toStdString();
    Tecla(janela, Qt::CTRL | Qt::Key_A);
    // Typing replaces the selection, but empty text or a leading control character such as Tab
    // would not, so the old content is deleted first.
    if (texto.isEmpty() || texto[0] < ' ') Tecla(janela, Qt::Key_Delete);
    Digita(janela, texto);
}

QAbstractButton* BotaoDe(QWidget& janela, const QString& rotulo) {
    const auto* form = dynamic_cast<TForm*>(&janela);
    // The open panel is searched before the whole window, so that its button wins over one with
    // the same caption elsewhere.
    for (const QWidget* area : std::initializer_list<const QWidget*>{form ? form->PainelAberto() : nullptr, &janela}) {
        if (!area) continue;
        for (auto* botao : area->findChildren<QAbstractButton*>()) {
            if (!botao->isVisibleTo(&janela)) continue;
            if (SemMarca(botao->text()) == SemMarca(rotulo) || botao->toolTip() == rotulo) return botao;
        }
    }
    return nullptr;
}

void Clica(QWidget& janela, const QString& rotulo) {
    Ativa(*janela.window());
    QAbstractButton* botao = BotaoDe(janela, rotulo);
    ASSERT_TRUE(botao) << "No button \"" << rotulo.toStdString() << "\" on: " << TextoDaJanela(janela).toStdString();
    Clica(botao);
}

void Clica(QAbstractButton* botao) {
    Ativa(*botao->window());
    ASSERT_TRUE(botao->isVisible() && botao->isEnabled()) << "Cannot press " << botao->text().toStdString();
    // click() alone does not move the focus as a mouse does, so it is moved first. If the control
    // being left keeps it, the press is dropped without failing the test.
    if (botao->focusPolicy() & Qt::ClickFocus) {
        Foco(botao);
        if (botao->window()->focusWidget() != botao) return;  // the control that was left refused
    }
    botao->click();
}

QWidget* ControleDe(QWidget& janela, const QString& rotulo) {
    QWidget* oculto = nullptr;
    // A visible match is returned at once; the first hidden one is kept and serves only if none is
    // visible.
    for (QWidget* controle : janela.findChildren<QWidget*>()) {
        const QLabel* legenda = RotuloDe(controle);
        const bool rotulado = legenda && legenda != controle && SemMarca(legenda->text()) == SemMarca(rotulo);
        if (!rotulado && controle->objectName() != rotulo) continue;
        if (controle->isVisibleTo(&janela)) return controle;
        if (!oculto) oculto = controle;
    }
    if (!oculto) throw std::runtime_error("no control \"" + rotulo.toStdString() + "\"");
    return oculto;
}

QString TextoDaJanela(QWidget& janela) {
    QStringList linhas{janela.windowTitle()};
    for (const QWidget* filho : janela.findChildren<QWidget*>()) {
        if (!filho->isVisibleTo(&janela)) continue;
        if (const auto* legenda = qobject_cast<const QLabel*>(filho)) linhas << legenda->text();
        // Controls without this property yield an empty string, removed below.
        linhas << filho->property("plainText").toString();
    }
    linhas.removeAll(QString());
    return linhas.join('\n');
}

bool EsperaAte(const std::function<bool()>& condicao, int milissegundos) {
    return QTest::qWaitFor(condicao, milissegundos);
}

void SalvaPng(QWidget& janela, const QString& nome) {
    const QString pasta = qEnvironmentVariable("TORVIC_TELAS");
    // Without the variable no picture is taken and the window is not even activated.
    if (pasta.isEmpty()) return;
    Ativa(*janela.window());
    QCoreApplication::processEvents(QEventLoop::X11ExcludeTimers);
    QDir().mkpath(pasta);
    EXPECT_TRUE(janela.grab().save(pasta + "/" + nome + ".png"));
}

}  // namespace torvic
