#pragma once

#include <QPointer>
#include <QSet>

#include "support/robo.h"

namespace torvic {

/// A user who tries everything: every button, key, field and cell of a window, "Sim" to every question, and every
/// button of whatever opens from there.
class TCurioso {
public:
    /// `depois` is called after each try, with its description.
    explicit TCurioso(std::function<void(const QString&)> depois);

    /// `abre` shows the window, modal or not, and is called again after each try that may have closed or changed it.
    void Explora(const std::function<void()>& abre);

private:
    /// False when the window must be opened anew for the tries that are left.
    bool Continua(QWidget& janela);
    void Atende(QWidget& modal);
    void Insiste(QWidget& area);
    /// Deals with the pop-ups, panels and windows that the last try left open.
    void Arremata(const QPointer<QWidget>& janela, const QWidgetList& anteriores);

    const std::function<void(const QString&)> depois_;
    TRobo robo_;
    /// Takes the next modal window, when that is the one to explore.
    std::function<void(QWidget&)> aoAbrir_;
    std::size_t feitas_ = 0;
    QSet<QString> vistas_;
};

}  // namespace torvic
