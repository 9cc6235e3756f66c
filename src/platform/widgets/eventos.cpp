/*
 * Keeps the handlers that controls have for focus, keys and mouse, and runs them. Focus and key
 * handlers are stored in a `TTratadores` child of the control, and the `Dispara` functions run
 * them in the order they were added; one that throws stops those after it. Mouse handlers need no
 * such call: they run from a button's signal or from a `TOuvinteDoMouse` filter. `Foco` moves the
 * focus, turning tab pages on the way.
 */
#include "platform/widgets/eventos.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QTabWidget>

#include <optional>
#include <vector>

#include "base/erro.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {

// Keypad Enter comes out as `Qt::Key_Return` without the keypad modifier, so that one comparison
// with that key covers both.
TTecla TeclaDe(const QKeyEvent& evento, QWidget* controle) {
    return {.Codigo = evento.key() == Qt::Key_Enter ? Qt::Key_Return : evento.key(),
            .Modificadores = evento.modifiers() & ~Qt::KeypadModifier,
            .Texto = evento.text(),
            .Controle = controle};
}

bool EhEnter(const QKeyEvent& evento) {
    return evento.key() == Qt::Key_Return || evento.key() == Qt::Key_Enter;
}

namespace {

/// The handlers of one control, kept as its child so that they go with it.
class TTratadores : public QObject {
public:
    using QObject::QObject;

    static TTratadores* Procura(const QWidget* controle) {
        for (QObject* filho : controle->children()) {
            // The class has no Q_OBJECT, so `qobject_cast` can't be used to find it.
            if (auto* tratadores = dynamic_cast<TTratadores*>(filho)) return tratadores;
        }
        return nullptr;
    }

    static TTratadores& De(QWidget* controle) {
        auto* tratadores = Procura(controle);
        return tratadores ? *tratadores : *new TTratadores(controle);
    }

    std::vector<TAcao> Entrada;
    std::vector<TAcao> Saida;
    std::vector<std::function<bool(const TTecla&)>> Tecla;
    bool DuploClique = false;
};

/// Only what was also pressed here counts: when a message closes under the pointer, its second click falls on whatever
/// lies below.
class TOuvinteDoMouse : public QObject {
public:
    TOuvinteDoMouse(QWidget* controle, QEvent::Type tipo, TAcao acao)
        : QObject(controle), tipo_(tipo), acao_(std::move(acao)), lista_(qobject_cast<QAbstractItemView*>(controle)) {
        // A scroll area gets its mouse events through the viewport, so a filter on the control
        // itself would miss them.
        auto* rolavel = qobject_cast<QAbstractScrollArea*>(controle);
        (rolavel ? rolavel->viewport() : controle)->installEventFilter(this);
    }

    bool eventFilter(QObject* alvo, QEvent* evento) override {
        const QEvent::Type tipo = evento->type();
        if (repassando_ || (tipo != QEvent::MouseButtonPress && tipo != tipo_)) return false;
        const auto& mouse = *static_cast<QMouseEvent*>(evento);
        if (mouse.button() != Qt::LeftButton || !static_cast<QWidget*>(alvo)->isEnabled()) return false;
        if (tipo == QEvent::MouseButtonPress) {
            // The second press of a double click arrives as `MouseButtonDblClick` and isn't
            // recorded here. A click handler therefore runs once for a double click: the first
            // release uses up `apertado_`, and the second finds it empty.
            apertado_ = mouse.timestamp();
            celula_ = CelulaEm(mouse);
        } else if (const auto apertado = std::exchange(apertado_, {}); apertado && Completa(mouse, *apertado)) {
            // Before what was pressed next while the program was busy: the arrow or another row would have it there.
            repassando_ = true;
            // The control handles the event first, while `repassando_` makes this filter stand
            // aside. Returning true below keeps the control from getting it twice.
            QCoreApplication::sendEvent(alvo, evento);
            repassando_ = false;
            // Runs a copy, because `acao_` dies with the control; after this call no member may be
            // touched.
            Protege(TAcao(acao_));  // which may delete the control
            return true;
        }
        return false;
    }

private:
    QModelIndex CelulaEm(const QMouseEvent& mouse) const {
        return lista_ ? lista_->indexAt(mouse.pos()) : QModelIndex();
    }

    /// A double click in a list means the cell under both presses, which the first one has selected.
    bool Completa(const QMouseEvent& mouse, quint64 apertado) const {
        if (tipo_ != QEvent::MouseButtonDblClick) return true;
        // With an interval of 400 ms, presses at 1000 and 1350 make a double click; presses at
        // 1000 and 1450 don't.
        if (mouse.timestamp() - apertado > quint64(QApplication::doubleClickInterval())) return false;
        if (!lista_) return true;
        if (const auto* propria = dynamic_cast<const detalhe::TComCelulaApertada*>(lista_))
            return propria->NaCelulaApertada();
        return celula_.isValid() && celula_ == CelulaEm(mouse) && celula_ == lista_->currentIndex();
    }

    const QEvent::Type tipo_;
    const TAcao acao_;
    bool repassando_ = false;
    QAbstractItemView* const lista_;
    std::optional<quint64> apertado_;
    // Persistent, so that it follows its row when others are inserted above, and turns invalid
    // when the row is removed.
    QPersistentModelIndex celula_;
};

void Dispara(QWidget* controle, std::vector<TAcao> TTratadores::*lista) {
    const auto* tratadores = TTratadores::Procura(controle);
    if (!tratadores) return;
    // Goes through a copy, since a handler may add others to the same list or delete the control.
    for (const TAcao& acao : std::vector(tratadores->*lista)) acao();
}

void AbrePaginasAte(QWidget* controle) {
    for (QWidget* pai = controle->parentWidget(); pai; pai = pai->parentWidget()) {
        auto* abas = qobject_cast<QTabWidget*>(pai);
        for (int i = 0; abas && i < abas->count(); ++i) {
            // Nested tab widgets are turned from the inside out. A hidden tab is passed over, so a
            // control on it stays out of sight and `Foco` gives up.
            if (abas->isTabVisible(i) && abas->widget(i)->isAncestorOf(controle)) abas->setCurrentIndex(i);
        }
    }
}

}  // namespace

void AoEntrar(QWidget* controle, TAcao acao) {
    TTratadores::De(controle).Entrada.push_back(std::move(acao));
}

void AoSair(QWidget* controle, TAcao acao) {
    TTratadores::De(controle).Saida.push_back(std::move(acao));
}

void AoTeclar(QWidget* controle, std::function<bool(const TTecla&)> acao) {
    TTratadores::De(controle).Tecla.push_back(std::move(acao));
}

void AoTeclar(QWidget* controle, QKeyCombination tecla, TAcao acao) {
    AoTeclar(controle, [tecla, acao = std::move(acao)](const TTecla& recebida) {
        if (recebida != tecla) return false;
        acao();
        return true;
    });
}

void AoF3(QWidget* controle, TAcao acao, const QString& icone) {
    AoTeclar(controle, Qt::Key_F3, acao);
    auto* edit = qobject_cast<QLineEdit*>(controle);
    if (!edit) return;
    QAction* botao = edit->addAction(Icone(icone), QLineEdit::TrailingPosition);
    botao->setToolTip("F3");
    Conecta(botao, &QAction::triggered, [edit, acao] {
        Foco(edit);
        // The focus may not arrive, as when the control being left refuses its text, and then the
        // lookup doesn't run. `focusWidget` answers for the window even while it isn't the active
        // one.
        if (edit->window()->focusWidget() == edit) acao();
    });
}

void AoClicar(QWidget* controle, TAcao acao) {
    if (auto* botao = qobject_cast<QAbstractButton*>(controle)) {
        Conecta(botao, &QAbstractButton::clicked, std::move(acao));
    } else {
        new TOuvinteDoMouse(controle, QEvent::MouseButtonRelease, std::move(acao));
    }
}

void AoDuploClique(QWidget* controle, TAcao acao) {
    // Noted for `TemDuploClique`, which looks at this flag and not for the filter.
    TTratadores::De(controle).DuploClique = true;
    new TOuvinteDoMouse(controle, QEvent::MouseButtonDblClick, std::move(acao));
}

bool detalhe::TemDuploClique(const QWidget* controle) {
    const auto* tratadores = TTratadores::Procura(controle);
    return tratadores && tratadores->DuploClique;
}

void SelecionaTexto(QWidget* controle) {
    const auto* combo = qobject_cast<QComboBox*>(controle);
    // A combo box that isn't editable has no line edit, so nothing is selected.
    if (auto* edit = combo ? combo->lineEdit() : qobject_cast<QLineEdit*>(controle)) edit->selectAll();
}

void Foco(QWidget* controle) {
    if (!controle || !controle->isEnabled()) return;
    AbrePaginasAte(controle);
    // Tested after the pages are turned, since a control on a page that isn't the current one
    // would count as hidden.
    if (!controle->isVisibleTo(controle->window())) return;
    controle->setFocus(Qt::TabFocusReason);
    // Under a message that is still closing, the focus arrives only when the window is active again, and not as by Tab.
    if (!controle->hasFocus()) SelecionaTexto(controle);
    if (auto* janela = dynamic_cast<detalhe::TSeguidorDoFoco*>(controle->window())) janela->AcompanhaFoco();
}

void FocoEAborta(QWidget* controle) {
    Foco(controle);
    Aborta();
}

void detalhe::DisparaEntrada(QWidget* controle) {
    Dispara(controle, &TTratadores::Entrada);
}

void detalhe::DisparaSaida(QWidget* controle) {
    Dispara(controle, &TTratadores::Saida);
}

bool detalhe::DisparaTecla(const TTecla& tecla) {
    const auto* tratadores = tecla.Controle ? TTratadores::Procura(tecla.Controle) : nullptr;
    if (!tratadores) return false;
    // Stops at the first handler that returns true, so the later ones don't see that key. The copy
    // lets a handler add others meanwhile.
    return std::ranges::any_of(std::vector(tratadores->Tecla), [&](const auto& acao) { return acao(tecla); });
}

}  // namespace torvic
