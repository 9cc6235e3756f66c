#pragma once

#include <QDeadlineTimer>
#include <QTimer>

#include "platform/widgets/form.h"

namespace torvic {

/// The pop-up in the corner of the screen. It never takes the keyboard, and goes after four seconds.
class TRumbelDisplay : public TForm {
public:
    TRumbelDisplay();

    /// Announces that sender, whose chat a click opens. A pop-up on show changes its text and keeps its time.
    void AlertaShow(const QString& remetente);

protected:
    void mousePressEvent(QMouseEvent* clique) override;

private:
    void Abrir();

    QLabel* const LbDisplay = Letreiro({}, Cores::Texto, 13, true);
    QString remetente_;
    /// A click before it is for what the pop-up has just covered, and so is the text that follows.
    QDeadlineTimer leitura_;
    QTimer timerSaida_;
};

/// `AlertaShow` on the one pop-up.
void AlertaRumbel(const QString& remetente);

}  // namespace torvic
