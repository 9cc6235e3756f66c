#pragma once

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QMouseEvent>
#include <QTest>
#include <QTimer>
#include <QWindow>

#include <array>
#include <cstring>
#include <deque>
#include <functional>
#include <memory>

#include "platform/widgets/fila_do_x11.h"

namespace torvic {

/// What X11 sends, and Qt hands over once the program gets round to it.
class TX11 {
public:
    TX11() {
        TFilaDoX11::Envia = [this](TAperto aperto) {
            aperto.response_type |= 0x80;
            QTimer::singleShot(0, &dono_, [this, aperto] { Chega(aperto); });
        };
    }

    ~TX11() { QTest::qWait(50); }  // for what is on its way

    /// Whether a window of ours has the keyboard, of which Qt tells later.
    static void DaTeclado(bool nosso, quint8 modo = XCB_NOTIFY_MODE_NORMAL) {
        xcb_focus_in_event_t evento{.response_type = quint8(nosso ? XCB_FOCUS_IN : XCB_FOCUS_OUT), .mode = modo};
        Filtra(&evento);
    }

    /// When the last one was sent.
    static inline quint32 Agora = 10000;
    /// The hand's pace, in milliseconds. None is a pause of the whole computer.
    int Ritmo = 100;

    /// To the window that has the keyboard there. An accented letter takes two keys.
    void Digita(WId janela, const QString& texto) {
        for (const QChar letra : texto) {
            if (letra.unicode() > 0x7f) Chega(Aperto(XCB_KEY_PRESS, Acento, janela));
            TAperto tecla = Aperto(XCB_KEY_PRESS, static_cast<quint8>(letra.unicode()), janela);
            Chega(tecla);
            tecla.response_type = XCB_KEY_RELEASE;
            Filtra(&tecla);
        }
    }
    void Digita(const QWidget& janela, const QString& texto) { Digita(janela.winId(), texto); }
    void SoltaAlt(const QWidget& janela) {
        TAperto alt = Aperto(XCB_KEY_RELEASE, Alt, janela.winId());
        Filtra(&alt);
        Modificadores = 0;
    }

    void Segura(const QWidget& janela, QChar letra, int repeticoes) {
        TAperto tecla = Aperto(XCB_KEY_PRESS, static_cast<quint8>(letra.unicode()), janela.winId());
        for (int i = 0; i <= repeticoes; ++i, tecla.time = Agora += 30) {
            Chega(tecla);
            Entrega();
            QTest::qWait(30);
        }
        tecla.response_type = XCB_KEY_RELEASE;
        Filtra(&tecla);
    }

    /// In the middle of `alvo`. With `retido` the window manager holds it back until `Solta`.
    void Clica(WId janela, const QWidget* alvo, bool retido = false) {
        const TAperto clique = Aponta(Aperto(XCB_BUTTON_PRESS, 1, janela), *alvo);
        for (const int tipo : {XCB_BUTTON_PRESS, XCB_BUTTON_RELEASE}) DaExtensao(clique, tipo, DoMouse);
        retidos_ << clique;
        if (!retido) Solta();
    }
    void Clica(const QWidget& janela, const QWidget* alvo, bool retido = false) { Clica(janela.winId(), alvo, retido); }
    /// The pointer may have gone on since.
    void Solta(const QWidget* ponteiro = nullptr) {
        for (const TAperto& retido : std::exchange(retidos_, {}))
            for (const int tipo : {XCB_BUTTON_PRESS, XCB_BUTTON_RELEASE})
                DaExtensao(ponteiro ? Aponta(retido, *ponteiro) : retido, tipo, DoPonteiro);
    }

    /// The other hand types before the button comes up. Whether a drag would go on.
    bool ClicaDigitando(const QWidget& janela, const QWidget* alvo, const QString& texto, int demora) {
        const TAperto clique = Aponta(Aperto(XCB_BUTTON_PRESS, 1, janela.winId()), *alvo);
        const QScopedValueRollback apertado(TFilaDoX11::MouseApertado, {[] { return true; }});
        for (const TAparelho um : {DoMouse, DoPonteiro}) DaExtensao(clique, XCB_BUTTON_PRESS, um);
        Digita(janela, texto);
        QTest::qWait(demora);
        TAperto move = clique;
        move.time = Agora;
        const bool arrasta = DaExtensao(move, XCB_MOTION_NOTIFY, DoPonteiro);
        for (const TAparelho um : {DoMouse, DoPonteiro}) DaExtensao(clique, XCB_BUTTON_RELEASE, um);
        return arrasta;
    }

    void EspacoDigitando(const QWidget& janela, const QString& texto) {
        TAperto espaco = Aperto(XCB_KEY_PRESS, ' ', janela.winId());
        Chega(espaco);
        QTest::qWait(60);
        Digita(janela, texto);
        QTest::qWait(60);
        espaco.response_type = XCB_KEY_RELEASE;
        Chega(espaco);
    }

    /// What X11 has made one of with the click before it never comes, nor what the window manager keeps.
    void Engole() { retidos_.clear(); }
    quint32 Modificadores = 0;

    /// Whether Qt gets a notch of the wheel, which a remote desktop sends as a button.
    bool Roda(const QWidget& janela) {
        constexpr quint8 ParaBaixo = 5;
        return DaExtensao(Aperto(XCB_BUTTON_PRESS, ParaBaixo, janela.winId()), XCB_BUTTON_PRESS, DoPonteiro);
    }

    /// Alt+F4, which the window manager takes, and may have taken some time ago.
    void Fecha(QWidget& janela, int demora = 0) {
        xcb_client_message_event_t pedido{.response_type = 0x80 | XCB_CLIENT_MESSAGE,
                                          .window = static_cast<xcb_window_t>(janela.winId())};
        pedido.data.data32[1] = (Agora += Ritmo) - demora;
        if (!Filtra(&pedido)) comQt_.push_back({janela.windowHandle(), std::make_shared<QCloseEvent>()});
    }

    void Descansa(int tempo = 2000) { Agora += tempo; }
    /// By this computer's clock.
    void AcertaRelogio() { Agora = static_cast<quint32>(QDeadlineTimer::current().deadline()); }

    /// Qt hands over all that has come, unless a modal window blocks it.
    void Entrega() {
        QCoreApplication::sendPostedEvents();
        while (!comQt_.empty()) {
            const auto [janela, evento] = comQt_.front();
            comQt_.pop_front();
            const QWidget* modal = QApplication::activeModalWidget();
            if (!janela || (modal && janela->type() != Qt::Popup && janela != modal->windowHandle())) continue;
            QTimer::singleShot(0, &dono_, [this] { Entrega(); });  // where this one opens a window, it goes on there
            if (!evento->isPointerEvent()) {
                qApp->notify(janela, evento.get());
                continue;
            }
            // Those of one pointer share the place of the last one that was obeyed.
            const auto& mouse = static_cast<const QMouseEvent&>(*evento);
            QMouseEvent clique(mouse.type(), mouse.position(), janela->mapToGlobal(mouse.position()), mouse.button(),
                               mouse.buttons(), mouse.modifiers());
            clique.setTimestamp(mouse.timestamp());
            qApp->notify(janela, &clique);
        }
    }

    /// As long work does.
    void Gasta() { comQt_.clear(); }

private:
    using TAperto = TFilaDoX11::TAperto;
    /// With Shift the keypad's 2 is an arrow, and the 8 above the letters an asterisk.
    static constexpr quint8 Acento = 1, Oito = 17, De = 40, Esse = 39, Alt = 64, Dois = 88;
    enum TAparelho : quint16 { DoPonteiro = 2, DoMouse = 7 };

    TAperto Aperto(int tipo, quint8 codigo, WId janela) const {
        return {.response_type = static_cast<quint8>(tipo),
                .detail = codigo,
                .time = Agora += Ritmo,
                .event = static_cast<xcb_window_t>(janela),
                .state = static_cast<quint16>(Modificadores)};
    }

    static TAperto Aponta(TAperto clique, const QWidget& alvo) {
        const QPoint naTela = alvo.mapToGlobal(alvo.rect().center()), nela = alvo.window()->mapFromGlobal(naTela);
        clique.root_x = static_cast<qint16>(naTela.x());
        clique.root_y = static_cast<qint16>(naTela.y());
        clique.event_x = static_cast<qint16>(nela.x());
        clique.event_y = static_cast<qint16>(nela.y());
        return clique;
    }

    static bool Filtra(void* evento) {
        qintptr resposta = 0;
        return QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", evento, &resposta);
    }

    void Chega(TAperto aperto) {
        if (!Filtra(&aperto)) Converte(aperto);
    }

    /// A click comes by X11's second input extension.
    bool DaExtensao(TAperto clique, int tipoDoX11, TAparelho aparelho) {
        clique.response_type = static_cast<quint8>(tipoDoX11);
        const quint32 tipo = clique.response_type, parte = 0x10000;
        std::array<quint32, 32> evento{XCB_GE_GENERIC,
                                       0,
                                       tipo | quint32(aparelho) << 16,
                                       clique.time,
                                       clique.detail,
                                       0,
                                       clique.event,
                                       0,
                                       0,
                                       clique.root_x * parte,
                                       clique.root_y * parte,
                                       clique.event_x * parte,
                                       clique.event_y * parte,
                                       0,
                                       DoMouse,
                                       0,
                                       0,
                                       0,
                                       0,
                                       Modificadores};
        if (Filtra(evento.data())) return false;
        if (aparelho == DoMouse || clique.detail > 1 || tipoDoX11 == XCB_MOTION_NOTIFY) return true;
        TAperto veio = clique;
        veio.time = evento[3];
        veio.event = evento[6];
        veio.root_x = static_cast<qint16>(evento[9] / parte);
        veio.root_y = static_cast<qint16>(evento[10] / parte);
        Converte(veio);
        return true;
    }

    /// As Qt does at once.
    void Converte(const TAperto& aperto) {
        // Qt asks the keyboard, unless the key was sent.
        const quint32 com = aperto.response_type > 0x7f ? aperto.state : Modificadores;
        const bool comShift = (com & XCB_MOD_MASK_SHIFT) != 0;
        const QChar letra = aperto.detail == Oito   ? (comShift ? u'*' : u'8')
                            : aperto.detail == De   ? u'd'
                            : aperto.detail == Esse ? u's'
                                                    : QChar(char16_t(aperto.detail));
        const bool soltou = TFilaDoX11::Tipo(aperto) == XCB_KEY_RELEASE;
        if (soltou && aperto.detail > 0x7f) return;
        if (TFilaDoX11::Tipo(aperto) >= XCB_BUTTON_PRESS) {
            const bool apertou = TFilaDoX11::Apertou(aperto);
            QWindow* quem = JanelaDe(aperto.event);
            if (!quem) return;
            const QPointF naTela(aperto.root_x, aperto.root_y);
            auto clique = std::make_shared<QMouseEvent>(apertou ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease,
                                                        quem->mapFromGlobal(naTela), naTela, Qt::LeftButton,
                                                        apertou ? Qt::LeftButton : Qt::NoButton, Qt::NoModifier);
            clique->setTimestamp(aperto.time);
            comQt_.push_back({quem, clique});
        } else if (letra.unicode() > 0x7f) {
            QInputMethodEvent composta;
            composta.setCommitString(letra);
            if (QObject* foco = QGuiApplication::focusObject()) QCoreApplication::sendEvent(foco, &composta);
        } else if (aperto.detail != Acento) {
            const bool seta = aperto.detail == Dois && comShift;
            const auto codigo = letra == '\r'          ? Qt::Key_Return
                                : letra == '\x1b'      ? Qt::Key_Escape
                                : seta                 ? Qt::Key_Down
                                : aperto.detail == Alt ? Qt::Key_Alt
                                                       : Qt::Key(letra.toUpper().unicode());
            auto tecla = std::make_shared<QKeyEvent>(
                soltou ? QEvent::KeyRelease : QEvent::KeyPress, codigo,
                com & XCB_MOD_MASK_1 ? Qt::AltModifier : Qt::NoModifier,
                letra.isPrint() && !seta && aperto.detail != Alt ? QString(letra) : QString());
            tecla->setTimestamp(aperto.time);
            // The window that Qt knows to have the keyboard gets it, whatever X11 says.
            QWindow* foco = QGuiApplication::focusWindow();
            comQt_.push_back({foco ? foco : JanelaDe(aperto.event), tecla});
        }
        QTimer::singleShot(0, &dono_, [this] { Entrega(); });
    }

    static QWindow* JanelaDe(WId numero) {
        for (QWindow* janela : QGuiApplication::allWindows())
            if (janela->handle() && janela->winId() == numero) return janela;
        return nullptr;
    }

    QObject dono_;
    std::deque<std::pair<QPointer<QWindow>, std::shared_ptr<QEvent>>> comQt_;
    QList<TAperto> retidos_;
};

}  // namespace torvic
