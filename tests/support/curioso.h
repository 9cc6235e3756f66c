#pragma once

#include <QPointer>
#include <QSet>
#include <QTimer>

#include "support/robo.h"

namespace torvic {

struct TTentativa {
    QString Descricao;
    /// Skipped unless this control can be brought within reach.
    QPointer<QWidget> Alvo;
    std::function<void()> Faz;
};

QWidgetList FormsNaTela();

/// Turns to the control's page. False when it is hidden or disabled all the same.
bool AoAlcance(const QPointer<QWidget>& controle);

/// A click on each button that does not merely leave.
std::vector<TTentativa> Botoes(QWidget& area);

/// A user who tries everything: every button, key, field and cell of a window, "Sim" to every question, and every
/// button of whatever opens from there.
class TCurioso {
public:
    /// `depois` is called after each try, with its description.
    explicit TCurioso(std::function<void(const QString&)> depois);
    virtual ~TCurioso() = default;

    /// `abre` shows the window, modal or not, and is called again after each try that may have closed or changed it.
    void Explora(const std::function<void()>& abre);

protected:
    /// What is tried on the window itself: the same, in the same order, each time that it opens.
    virtual std::vector<TTentativa> Tentativas(QWidget& janela);
    /// What is done to a panel or window that opened from it, the first time.
    virtual void Insiste(QWidget& area);
    /// Called after each try, while all that it opened is still on screen.
    virtual void Tentou() {}
    /// Answers any modal window.
    virtual void Atende(QWidget& modal);
    /// Deals with the pop-ups, panels and windows that the last try left open.
    void Arremata(const QPointer<QWidget>& janela, const QWidgetList& anteriores);

private:
    /// False when the window must be opened anew for the tries that are left.
    bool Continua(QWidget& janela);
    void Visita(QWidget& area);

    const std::function<void(const QString&)> depois_;
    TRobo robo_;
    /// A pop-up menu waits as a modal window does, but the robot does not see it.
    QTimer fechaMenus_;
    /// Takes the next modal window, when that is the one to explore.
    std::function<void(QWidget&)> aoAbrir_;
    std::size_t feitas_ = 0;
    QSet<QString> vistas_;
};

}  // namespace torvic
