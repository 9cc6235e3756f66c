#include "platform/widgets/controles/lista_em_dia.h"

#include <QFocusEvent>

#include "platform/widgets/controles/combo.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

class TLeituraDaLista : public QObject {
public:
    TLeituraDaLista(TCombo* combo, TAcao le) : QObject(combo), le_(std::move(le)) {
        combo->installEventFilter(this);
        AoTeclar(combo, [this](const TTecla&) {
            Rele();
            return false;
        });
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        if (evento->type() == QEvent::FocusOut)
            antiga_ |= static_cast<const QFocusEvent*>(evento)->reason() == Qt::ActiveWindowFocusReason;
        return evento->type() == QEvent::MouseButtonPress && !Protege([this] { Rele(); });
    }

private:
    void Rele() {
        if (std::exchange(antiga_, false)) le_();
    }

    const TAcao le_;
    bool antiga_ = false;
};

}  // namespace

void LeAoUsar(TCombo* combo, TAcao le) {
    AoEntrar(combo, le);
    if (!combo->isEditable()) new TLeituraDaLista(combo, std::move(le));
}

}  // namespace torvic
