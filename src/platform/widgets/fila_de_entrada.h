#pragma once

#include <QDeadlineTimer>
#include <QMouseEvent>
#include <QTimer>
#include <QWindow>

#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

namespace torvic {

/// Keys and clicks in the order in which the hands made them, which is not that in which they come: Qt hands over an
/// accented letter before the keys that it still has, and some window managers hold clicks back while keys go by. Each
/// waits for those before it, and until a window is ready for it.
class TFilaDeEntrada : public QObject {
public:
    struct TEntrada {
        /// `KeyPress`, `KeyRelease`, or `MouseButtonPress` for a whole click. `InputMethod` is a letter whose keys are
        /// not known yet.
        QEvent::Type Tipo = QEvent::None;
        quint64 Momento = 0;
        /// The one that it was sent to.
        WId Janela = 0;
        /// None until it comes.
        std::vector<std::shared_ptr<QEvent>> Eventos = {};
        /// The place of a click on the screen. Qt changes that of an event that was kept, once the next one comes.
        QPointF Lugar = {};

        bool EhClique() const { return Tipo == QEvent::MouseButtonPress; }
    };
    /// Where a click was made, as X11 tells it.
    using TLugar = std::array<quint32, 9>;

    /// `pronto` is whether it can be obeyed by now, and `obedece` does so.
    TFilaDeEntrada(std::function<bool(const TEntrada&)> pronto, std::function<void(const TEntrada&)> obedece);

    /// For each key that X11 sends. If it comes to no window, what follows is lost, too, but not with `semEfeito`.
    void Anuncia(QEvent::Type tipo, quint64 momento, WId janela, bool semEfeito);
    /// For each click that it tells of, at `doX11`.
    void AnunciaClique(quint64 momento, quint32 doX11, const TLugar& lugar, bool semEfeito);
    /// Whether one that was announced is about to come, with the moment and the place that it was made at.
    bool VemClique(quint32& momento, TLugar& lugar);

    void Chega(const QKeyEvent& tecla, WId janela);
    /// For a letter that several keys have made, which Qt does at once, and an input service later, in their order.
    /// False if none has been announced.
    bool Chega(const QString& letra);
    /// For each press and release of a button that comes to a window: whether it goes through the queue. It need not if
    /// it is next, and that is its own window.
    bool Retem(const QMouseEvent& mouse, WId janela, bool naSua);
    bool EhPrimeiro(quint64 momento) const { return !fila_.empty() && fila_.front().Momento == momento; }
    /// What was typed before the next click goes to that window.
    void Passa(WId janela);

    /// What reached no window. The rest of what was being typed must go, too, until the hand rests: without its
    /// "Insert", a new title would be typed over a stored one.
    void Perde(const TEntrada& entrada);
    /// Whether a click that reached none came just before.
    bool SegueCliquePerdido(quint64 momento) const;
    void Esvazia() { fila_.clear(); }

private:
    bool event(QEvent* evento) override;

    static constexpr quint64 Repouso = 500, RepousoDoClique = 1000;

    struct TNaFila : TEntrada {
        quint32 DoX11 = 0;
        TLugar NoX11{};
        bool SemEfeito = true;
        /// Whether Qt has it, and hands it over in its next round.
        bool ComQt = true;
        QDeadlineTimer Prazo{1000};
    };

    /// Whether it is a press that has no event yet.
    static bool Espera(const TNaFila& e) { return e.Tipo == QEvent::KeyPress && e.Eventos.empty(); }
    /// All that Qt has must come before any of it is obeyed: it drops the keys of a window that a modal one blocks by
    /// then, and of a client's name the end alone would be sought.
    bool QtTemMais() const;
    void Anda();
    /// Gives the first one, a service's letter, the place of its two presses. They get no event, and by now all plain
    /// ones have theirs. Shift may lie between the two.
    void PoeLetra();
    bool Perdeu(quint64 momento);

    const std::function<bool(const TEntrada&)> pronto_;
    const std::function<void(const TEntrada&)> obedece_;
    std::deque<TNaFila> fila_;
    QTimer tenta_;
    /// In which Qt could hand over what was announced last.
    int rodadas_ = 0;
    /// Whether Qt is looking at the last one.
    bool nova_ = false;
    /// The last one that was lost, and for how long what follows is.
    quint64 perdeu_ = 0, repouso_ = 0;
};

}  // namespace torvic
