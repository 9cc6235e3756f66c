/*
 * Rereads a combo's list just before it is used. Entering the field runs le; on a closed combo a
 * filter object, owned by the combo, also runs it before a mouse press and at the first key of a
 * word.
 */
#include "platform/widgets/controles/lista_em_dia.h"

#include <QApplication>
#include <QDeadlineTimer>

#include "platform/widgets/controles/combo.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

class TLeituraDaLista : public QObject {
public:
    TLeituraDaLista(TCombo* combo, TAcao le) : QObject(combo), le_(std::move(le)) {
        combo->installEventFilter(this);
        AoTeclar(combo, [this](const TTecla&) {
            // Asked before the interval is restarted, or no key would ever begin a word.
            const bool comeca = palavra_.hasExpired();
            palavra_.setRemainingTime(QApplication::keyboardInputInterval());
            if (comeca) le_();
            return false;
        });
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        // A press goes on to the combo only when Protege answers true.
        return evento->type() == QEvent::MouseButtonPress && !Protege(le_);
    }

private:
    const TAcao le_;
    /// Until it ends, a letter belongs to the same word.
    QDeadlineTimer palavra_;
};

}  // namespace

void LeAoUsar(TCombo* combo, TAcao le) {
    AoEntrar(combo, le);
    if (!combo->isEditable()) new TLeituraDaLista(combo, std::move(le));
}

}  // namespace torvic
