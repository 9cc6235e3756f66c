#pragma once

#include <QTimer>

#include <xcb/xcb.h>

#include <algorithm>
#include <deque>
#include <functional>
#include <optional>

namespace torvic {

/// Null where the display is of another kind.
xcb_connection_t* X11();

/// Keys and clicks that came faster than the program obeys them.
///
/// Qt takes all that X11 has sent in one go, each key for the window that has the keyboard at that moment, and drops it
/// if a modal one blocks that by the time of its turn. So Qt is handed one alone, and the next when that one is over
/// and the windows that it has opened or closed have settled. The rest waits here, and is then sent to the program
/// anew: everything finds it as on a fast computer.
class TFilaDoX11 : public QObject {
public:
    /// A key or a button of the mouse, which have one form.
    using TAperto = xcb_key_press_event_t;
    enum TVez { Espera, Chegou, Perdida };

    static int Tipo(const TAperto& aperto) { return aperto.response_type & 0x7f; }
    static bool EhClique(const TAperto& aperto) { return Tipo(aperto) == XCB_BUTTON_PRESS; }
    static bool Apertou(const TAperto& aperto) { return Tipo(aperto) == XCB_KEY_PRESS || EhClique(aperto); }

    /// To this program, as if the user had made it now.
    static std::function<void(const TAperto&)> Envia;
    /// Whether a button of the mouse is down.
    static std::function<bool()> MouseApertado;

    /// `vez` tells whether the windows are ready for the next one, which has waited for some rounds, and addresses it
    /// to the one that it belongs to by now.
    explicit TFilaDoX11(std::function<TVez(TAperto&, int rodadas)> vez);

    /// For each one that X11 sends: whether Qt may have it now.
    bool Entrega(TAperto& aperto);
    /// For a click that Qt does not heed yet. Some window managers hold that of the pointer back, while keys go by:
    /// what is typed after it would be for the title before. With `semEfeito` nothing is lost if it never comes.
    void Anuncia(const TAperto& clique, quint32 doX11, bool semEfeito);
    /// Whether it is the one that was announced. Its place and moment are those at which it was made.
    bool Veio(TAperto& clique);
    /// Whether it comes after all, once what was typed after it has gone the way of a lost click. Then it must not be
    /// obeyed either: the rest of that amount would pass for the whole.
    bool VeioTarde(quint32 doX11) const { return desistiu_ + UmMomento - doX11 < UmaPausa; }
    bool Vazia() const { return fila_.empty(); }
    /// Whether the hand still holds the button down that the rest waits for.
    bool Arrasta() const { return apertando_ && segurando_; }
    /// Does in its turn what the user asked for by other means.
    void Adia(std::function<void()> pedido);
    /// For whatever Qt hands to a window.
    void Obedece();

    /// What was typed before the next click is for that window.
    void Passa(xcb_window_t janela);

    /// What reached no window. The rest of what was being typed must go, too, until the hand rests: half an amount
    /// would be typed, and without its "Insert" a new title over a stored one.
    void Perde(const TAperto& aperto);
    /// Whether a click that reached none came just before.
    bool SegueCliquePerdido(quint32 momento) const {
        return repouso_ == RepousoDoClique && momento - perdeu_ < repouso_;
    }
    void Esvazia() { fila_.clear(), rodadas_ = 0; }

private:
    static constexpr quint32 Repouso = 500, RepousoDoClique = 1000, UmaPausa = 10000;
    /// Beside an open list the pointer's click comes a little later than the mouse's.
    static constexpr quint32 UmMomento = 50;

    struct TNaFila {
        TAperto Aperto;
        bool Veio = true, SemEfeito = false, NaRajada = false;
        quint32 DoX11 = 0;
        /// To the program, in that round, where it has not come back yet.
        std::optional<int> Enviada = {};
        /// Its release, if that has come.
        std::optional<TAperto> Soltura = {};
        /// In place of a key or a click.
        std::function<void()> Pedido = {};
    };

    /// After a pause of the whole computer X11 makes one click of several, in a moment in which no hand clicks twice.
    /// Whether that one is such, and is obeyed though it never comes.
    bool Supoe(TNaFila& clique);
    void Enfileira(TNaFila ultima);
    /// For one that was sent to the program, and comes back.
    bool Volta(TAperto& aperto);
    bool Solta(TAperto& aperto);
    bool Passa(const TAperto& aperto, TVez vez);
    /// Each round.
    void Anda();
    /// Whether the first one has left the queue.
    bool Segue(TNaFila& primeira);
    /// The same of one that has not come, or not come back: it never will.
    bool Sumiu(TNaFila& primeira);

    const std::function<TVez(TAperto&, int)> vez_;
    std::deque<TNaFila> fila_;
    /// Of the last one that Qt was handed.
    enum { Livre, ComQt, Obedecendo } estado_ = Livre;
    /// Since then, or since the first one in the queue became that. Time in which the program stands still does not
    /// count.
    int rodadas_ = 0;
    /// Whether the last click still lacks its release, and whether that has not even come.
    bool apertando_ = false, segurando_ = false;
    QTimer tenta_;
    quint32 perdeu_ = 0, repouso_ = 0;
    /// When the last click was made that had not come in time.
    quint32 desistiu_ = 0;
    quint32 anunciou_ = 0;
};

}  // namespace torvic
