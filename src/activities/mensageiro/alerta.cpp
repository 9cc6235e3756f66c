/*
 * Shows the one pop-up that announces a message, and decides what a mouse press on it means.
 * AlertaShow() starts a deadline of half a second: until then a press closes the pop-up and is
 * passed on, afterwards a click opens the sender's chat.
 */
#include "activities/mensageiro/alerta.h"

#include <QApplication>
#include <QBoxLayout>
#include <QMouseEvent>
#include <QScreen>

#include "activities/mensageiro/dialogo.h"
#include "core/avisos/pecas.h"
#include "core/conversao/textos.h"
#include "platform/widgets/clique_repassado.h"

namespace torvic {

TRumbelDisplay::TRumbelDisplay() : TForm({}, "RumbelDisplay") {
    LbDisplay->setAlignment(Qt::AlignCenter);
    LbDisplay->setWordWrap(true);
    QLabel* pnClick = Faixa("Click para ver a menssagem");
    pnClick->setAlignment(Qt::AlignCenter);
    QWidget* painel = PainelDeAviso(Figura("conversa", 48), Cores::Solida, LbDisplay);
    Corpo()->setContentsMargins({});
    Corpo()->setSpacing(0);
    Corpo()->addWidget(painel, 1);
    Corpo()->addWidget(pnClick);
    for (QWidget* parte : std::initializer_list<QWidget*>{painel, pnClick}) AoClicar(parte, [this] { Abrir(); });
    setCursor(Qt::PointingHandCursor);

    resize(320, 150);
    SemMoldura(this);
    setWindowFlags(Qt::ToolTip | Qt::WindowDoesNotAcceptFocus);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAttribute(Qt::WA_DeleteOnClose);
    // The size must be set by now, since height() enters the sum. On a screen 1080 high that
    // starts at 0, bottom() is 1079, so the top edge lies at 1079 + 1 - 40 - 150 = 890.
    const QRect tela = screen()->geometry();
    move(tela.left() + 15, tela.bottom() + 1 - 40 - height());

    Conecta(&timerSaida_, &QTimer::timeout, [this] { close(); });
    timerSaida_.start(std::chrono::seconds(4));
}

void TRumbelDisplay::AlertaShow(const QString& remetente) {
    remetente_ = remetente;
    leitura_.setRemainingTime(500);
    LbDisplay->setText("Mensagem\nde\n" + PrimeiraMaiuscula(remetente));
    show();
    raise();
}

// With WA_DeleteOnClose, Qt deletes the widget only later from the event loop, so the method can
// still finish after close().
void TRumbelDisplay::mousePressEvent(QMouseEvent* clique) {
    if (leitura_.hasExpired()) return;
    close();  // it comes again until the message is read
    RepassaClique(*clique);
}

void TRumbelDisplay::Abrir() {
    // The reverse of the test in mousePressEvent(), so no press both opens the chat and goes to
    // what lies below.
    if (!leitura_.hasExpired()) return;
    // It stays for the second press of a double click, which would give the keyboard to the window below.
    timerSaida_.start(QApplication::doubleClickInterval());
    TRumbelDialogo::Abre(remetente_);
}

// A new pop-up needs no owner here, because it deletes itself on closing.
void AlertaRumbel(const QString& remetente) {
    auto* alerta = FormAberto<TRumbelDisplay>();
    (alerta ? alerta : new TRumbelDisplay)->AlertaShow(remetente);
}

}  // namespace torvic
