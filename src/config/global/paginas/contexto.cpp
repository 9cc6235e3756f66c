/*
 * Runs an action, through `Protege`, when the program shows a control, by means of an event filter
 * that the control owns.
 */
#include "config/global/paginas/contexto.h"

#include <QEvent>

namespace torvic {
namespace {

class TOuvinteDaExibicao : public QObject {
public:
    TOuvinteDaExibicao(QWidget* controle, TAcao acao) : QObject(controle), acao_(std::move(acao)) {
        controle->installEventFilter(this);
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        // A spontaneous show comes from the window system, as when a minimized window is restored,
        // and does not count as entering the page.
        if (evento->type() == QEvent::Show && !evento->spontaneous()) Protege(acao_);
        return false;
    }

private:
    TAcao acao_;
};

}  // namespace

void AoMostrar(QWidget* controle, TAcao acao) {
    new TOuvinteDaExibicao(controle, std::move(acao));
}

}  // namespace torvic
