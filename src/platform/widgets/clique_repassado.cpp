#include "platform/widgets/clique_repassado.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPointer>
#include <QWidget>
#include <QWindow>

namespace torvic {
namespace {

void Clica(const QPointer<QWindow>& janela, const QMouseEvent& clique) {
    const QPointF lugar = clique.globalPosition(), nela = janela->mapFromGlobal(lugar);
    if (!QRectF({}, janela->size()).contains(nela)) return;
    for (const auto tipo : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        const auto apertados = tipo == QEvent::MouseButtonPress ? clique.buttons() : Qt::NoButton;
        QMouseEvent evento(tipo, nela, nela, lugar, clique.button(), apertados, clique.modifiers());
        evento.setTimestamp(clique.timestamp());  // the second press of a double click counts from here
        if (janela) QCoreApplication::sendEvent(janela, &evento);
    }
}

}  // namespace

void RepassaClique(const QWidget* controle, const QMouseEvent& clique) {
    // A message came of what was chosen. But a list that opened just after one has the keyboard itself.
    const QWindow* comTeclado = QGuiApplication::focusWindow();
    if (!controle->isActiveWindow() && (!comTeclado || comTeclado->type() != Qt::Popup)) return;
    // On the control itself it was meant to close the list.
    if (controle->rect().contains(controle->mapFromGlobal(clique.globalPosition().toPoint()))) return;
    Clica(controle->window()->windowHandle(), clique);
}

void RepassaClique(const QMouseEvent& clique) {
    if (const QWidget* emUso = QApplication::activeWindow()) Clica(emUso->windowHandle(), clique);
}

}  // namespace torvic
