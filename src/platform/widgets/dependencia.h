#pragma once

#include <QWidget>
#include <QWindow>

/// Which windows belong to which: a modal one blocks all but its own dependants.
namespace torvic {

/// Whether a modal `dona` leaves `janela` open to the user.
inline bool EhOuDepende(const QWindow* janela, const QWindow& dona) {
    return janela && (janela == &dona || dona.isAncestorOf(janela));
}

/// As messages do, and a calculator or a chat.
inline bool FicaAcima(Qt::WindowFlags janela) {
    return janela.testFlag(Qt::WindowStaysOnTopHint);
}

/// Qt never returns from a ring of owners, as of the guide that is called from a message of its own. What depended on
/// `janela` passes to its former owner.
void Subordina(QWindow& janela, QWindow& dona);

/// For each modal window that opens, and for the next one when it closes. What lies over it must obey as well, or it
/// gets what is typed there: a calculator or a chat left open, which stay on top, and what was opened over a window
/// that has closed, such as the guide.
void SubordinaOsDeCima(const QWidget& modal);

/// For the window that has the keyboard, once it has settled there. Not every desktop shows it: the accounts may lie
/// under the collection desk, whose Alt+R would settle a title in them, and a question under the calculator, so that an
/// N, typed for a client, would forget the rest of a debt. Some never raise a message, but they lower others.
void PoeAVista(QWidget& janela);

}  // namespace torvic
