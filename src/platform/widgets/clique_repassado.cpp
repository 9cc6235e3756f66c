#include "platform/widgets/clique_repassado.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QWidget>
#include <QWindow>

namespace torvic {

void RepassaClique(const QWidget* controle, const QMouseEvent& clique) {
    if (!controle->isActiveWindow()) return;  // a message came of what was chosen
    const QPointF lugar = clique.globalPosition();
    QWindow* janela = controle->window()->windowHandle();
    const QPointF nela = janela->mapFromGlobal(lugar);
    if (!QRectF({}, janela->size()).contains(nela)) return;
    // On the control itself it was meant to close the list.
    if (controle->rect().contains(controle->mapFromGlobal(lugar.toPoint()))) return;
    for (const auto tipo : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        const auto apertados = tipo == QEvent::MouseButtonPress ? clique.buttons() : Qt::NoButton;
        const auto repassa = [=, botao = clique.button(), teclas = clique.modifiers(), hora = clique.timestamp()] {
            // Made only now: one that waited would take the place of the mouse events that came before it.
            QMouseEvent evento(tipo, nela, nela, lugar, botao, apertados, teclas);
            evento.setTimestamp(hora);  // the second press of a double click counts from here
            QCoreApplication::sendEvent(janela, &evento);
        };
        QMetaObject::invokeMethod(janela, repassa, Qt::QueuedConnection);
    }
}

}  // namespace torvic
