#pragma once

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QMouseEvent>
#include <QTest>
#include <QTimer>
#include <QWindow>

#include <array>
#include <deque>
#include <functional>
#include <memory>

namespace torvic {

/// What X11 sends, and Qt hands over once the program gets round to it.
class TX11 {
public:
    using TEvento = std::array<quint32, 15>;

    /// As Qt then gets it.
    static TEvento Envia(TEvento evento) {
        qintptr resposta = 0;
        QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", evento.data(), &resposta);
        return evento;
    }

    /// When the last one was sent.
    static inline quint32 Agora = 10000;
    /// The hand's pace, in milliseconds. None is a pause of the whole computer.
    int Ritmo = 100;

    /// To the window that has the keyboard there.
    void Digita(WId janela, const QString& texto) {
        for (const QChar letra : texto) {
            const quint32 momento = Agora += Ritmo;
            const TEvento chegou = Envia({2, momento, 0, static_cast<quint32>(janela)});
            const auto codigo = letra == '\r'     ? Qt::Key_Return
                                : letra == '\x1b' ? Qt::Key_Escape
                                : letra == '\x0e' ? Qt::Key_Shift
                                                  : Qt::Key(letra.toUpper().unicode());
            auto tecla = std::make_shared<QKeyEvent>(QEvent::KeyPress, codigo, Qt::NoModifier,
                                                     letra.isPrint() ? QString(letra) : QString());
            tecla->setTimestamp(chegou[1]);
            // The window that Qt knows to have the keyboard gets it, whatever X11 says.
            QWindow* foco = QGuiApplication::focusWindow();
            comQt_.push_back({foco ? foco : JanelaDe(chegou[3]), tecla});
        }
    }
    void Digita(const QWidget& janela, const QString& texto) { Digita(janela.winId(), texto); }

    /// Several keys, of which Qt makes a letter at once. That of a `servico`, such as ibus, comes later, and before the
    /// plain keys that Qt still has.
    void Compoe(const QWidget& janela, const QString& letra, int teclas = 2, bool servico = false) {
        for (int i = 0; i < teclas; ++i) {
            if (i > 0) Digita(janela, "\x0e");
            Envia({2, Agora += Ritmo, 0, static_cast<quint32>(janela.winId())});
        }
        QInputMethodEvent composta;
        composta.setCommitString(letra);
        if (servico) {
            QCoreApplication::sendPostedEvents();
            return QCoreApplication::postEvent(janela.focusWidget(), composta.clone());
        }
        QCoreApplication::sendEvent(janela.focusWidget(), &composta);
    }

    /// In the middle of `alvo`. With `retido` the window manager holds it back until `Solta`.
    void Clica(const QWidget& janela, const QWidget* alvo, bool retido = false) {
        const auto numero = static_cast<quint32>(janela.winId());
        const quint32 momento = Agora += Ritmo;
        const auto envia = [=](quint32 tipo, quint32 aparelho) {
            return Envia({35, 0, tipo | aparelho << 16, momento, 1, 0, numero, 0, 0, 0, 0, 0, 0, 0, 7});
        };
        envia(4, 7);
        const auto solta = [=, this] {
            const QPointF naTela = alvo->mapToGlobal(alvo->rect().center());
            for (const quint32 tipo : {4, 5}) {
                const TEvento chegou = envia(tipo, 2);
                QWindow* quem = JanelaDe(chegou[6]);
                auto clique = std::make_shared<QMouseEvent>(
                    tipo == 4 ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease, quem->mapFromGlobal(naTela),
                    naTela, Qt::LeftButton, tipo == 4 ? Qt::LeftButton : Qt::NoButton, Qt::NoModifier);
                clique->setTimestamp(chegou[3]);
                comQt_.push_back({quem, clique});
            }
        };
        retido ? retidos_.push_back(solta) : solta();
    }
    void Solta() {
        for (const auto& clique : std::exchange(retidos_, {})) clique();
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
            const bool bloqueada = janela && modal && janela->type() != Qt::ToolTip && janela != modal->windowHandle();
            if (!janela || bloqueada) continue;
            QTimer::singleShot(0, &dono_, [this] { Entrega(); });  // where this one opens a window, it goes on there
            if (!evento->isPointerEvent()) QSpontaneKeyEvent::setSpontaneous(evento.get());
            qApp->notify(janela, evento.get());
        }
    }

    /// As long work does.
    void Gasta() { comQt_.clear(); }

private:
    static QWindow* JanelaDe(WId numero) {
        for (QWindow* janela : QGuiApplication::allWindows())
            if (janela->handle() && janela->winId() == numero) return janela;
        return nullptr;
    }

    QObject dono_;
    std::deque<std::pair<QPointer<QWindow>, std::shared_ptr<QEvent>>> comQt_;
    std::vector<std::function<void()>> retidos_;
};

}  // namespace torvic
