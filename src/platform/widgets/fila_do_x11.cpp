/*
 * Lets one press at a time through to Qt and holds the others back in fila_. Entrega judges each
 * event; what must wait is sent to the program again by Anda, in rounds of a timer, and comes back
 * through Entrega to Volta. Qt's share is followed in estado_: ComQt once it has an event,
 * Obedecendo once Obedece is called, and Livre again when enough rounds have passed in Anda. All
 * waiting is counted in rodadas_, which starts anew at each of these steps.
 */
#include "platform/widgets/fila_do_x11.h"

#include <QtGui/qguiapplication_platform.h>
#include <QAbstractButton>
#include <QApplication>

#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

using TAperto = TFilaDoX11::TAperto;

// In milliseconds. The limits below are counted in such rounds, so 60 of them take at least 300
// ms.
constexpr int Rodada = 5;

// A key code and a button number may be equal, so the kind is compared as well. Both key events
// lie below XCB_BUTTON_PRESS, which lets a press match its release.
bool MesmaTecla(const TAperto& a, const TAperto& b) {
    return a.detail == b.detail && (TFilaDoX11::Tipo(a) < XCB_BUTTON_PRESS) == (TFilaDoX11::Tipo(b) < XCB_BUTTON_PRESS);
}

/// Space holds a tick box as the mouse does a button.
bool SeguraBotao() {
    const auto* botao = qobject_cast<QAbstractButton*>(QApplication::focusWidget());
    return botao && botao->isDown();
}

}  // namespace

xcb_connection_t* X11() {
    const auto* interface = qApp->nativeInterface<QNativeInterface::QX11Application>();
    return interface ? interface->connection() : nullptr;
}

std::function<void(const TAperto&)> TFilaDoX11::Envia = [](const TAperto& aperto) {
    xcb_connection_t* x11 = X11();
    // With an empty mask X11 sends it to the client that made the window, and sets the top bit of
    // its type. By that bit Entrega knows it again.
    const auto pedido =
        xcb_send_event_checked(x11, 0, aperto.event, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&aperto));
    // X11 may stand still as well. Then nothing has been lost, though it takes long to come back.
    free(xcb_request_check(x11, pedido));
};

std::function<bool()> TFilaDoX11::MouseApertado = [] {
    xcb_connection_t* x11 = X11();
    if (!x11) return false;
    const xcb_window_t tela = xcb_setup_roots_iterator(xcb_get_setup(x11)).data->root;
    const std::unique_ptr<xcb_query_pointer_reply_t, decltype(&free)> ponteiro(
        xcb_query_pointer_reply(x11, xcb_query_pointer(x11, tela), nullptr), free);
    // The wheel, which X11 reports as further buttons, does not count. Without an answer no button
    // is taken to be down.
    return ponteiro && (ponteiro->mask & (XCB_BUTTON_MASK_1 | XCB_BUTTON_MASK_2 | XCB_BUTTON_MASK_3)) != 0;
};

TFilaDoX11::TFilaDoX11(std::function<TVez(TAperto&, int)> vez) : vez_(std::move(vez)) {
    connect(&tenta_, &QTimer::timeout, this, [this] { Anda(); });
}

bool TFilaDoX11::Entrega(TAperto& aperto) {
    if (!Apertou(aperto)) return Solta(aperto);
    if (aperto.response_type != Tipo(aperto)) return Volta(aperto);
    const auto anunciada = std::ranges::find_if(
        fila_, [&](const TNaFila& e) { return EhClique(e.Aperto) && e.Aperto.time == aperto.time; });
    const bool nova = anunciada == fila_.end();
    // A new press may pass only an empty queue, and an announced click only from the front, or it
    // would overtake those before it.
    const bool naVez = nova ? fila_.empty() : anunciada == fila_.begin();
    const TVez vez = naVez && estado_ == Livre ? vez_(aperto, 0) : Espera;
    if (vez == Espera) {
        if (nova) Enfileira({aperto});
        return false;
    }
    if (!nova) fila_.pop_front();
    return Passa(aperto, vez);
}

bool TFilaDoX11::Volta(TAperto& aperto) {
    // One that does not match the front was not sent from this queue, or is no longer awaited, and
    // goes to Qt as it is.
    if (fila_.empty() || !fila_.front().Enviada || fila_.front().Aperto.time != aperto.time) return true;
    // If it must wait again, Segue can then send it once more.
    fila_.front().Enviada.reset();
    const TVez vez = estado_ == Livre ? vez_(aperto, rodadas_) : Espera;  // a window may have opened since
    if (vez == Espera) return false;
    const auto soltura = fila_.front().Soltura;
    fila_.pop_front();
    const bool passa = Passa(aperto, vez);
    // The release came while the press waited, so the hand is off the button. apertando_ stays set
    // until the release sent here arrives in Solta.
    if (passa && soltura) {
        segurando_ = false;
        Envia(*soltura);
    }
    return passa;
}

void TFilaDoX11::Enfileira(TNaFila ultima) {
    fila_.push_back(std::move(ultima));
    // A running timer is left alone, or fast typing would put the next round off with each key.
    if (!tenta_.isActive()) tenta_.start(Rodada);
}

/// A release goes with its press.
bool TFilaDoX11::Solta(TAperto& aperto) {
    const auto apertada = std::ranges::find_if(
        fila_, [&](const TNaFila& e) { return !e.Soltura && e.Veio && MesmaTecla(e.Aperto, aperto); });
    // A release that was sent again is not caught here. With the same key typed twice, that of the
    // first press would otherwise be tied to the second, which still waits.
    if (aperto.response_type == Tipo(aperto) && apertada != fila_.end()) {
        apertada->Soltura = aperto;
        return false;
    }
    vez_(aperto, 0);  // for its address alone
    const bool doMouse = Tipo(aperto) == XCB_BUTTON_RELEASE;
    if (!doMouse && !qobject_cast<QAbstractButton*>(QApplication::focusWidget())) return true;  // which does nothing
    if (doMouse) apertando_ = false;
    // A release can set off a button, so the next one waits for it as for a press.
    estado_ = ComQt;
    rodadas_ = 0;
    if (!tenta_.isActive()) tenta_.start(Rodada);
    return true;
}

bool TFilaDoX11::Passa(const TAperto& aperto, TVez vez) {
    rodadas_ = 0;
    tenta_.start(Rodada);
    // The difference is unsigned and repouso_ is 500 after a key: a press 499 later is lost and
    // starts the time anew in Perde, while one 500 later passes. A click that passes ends the
    // loss.
    if (aperto.time - perdeu_ >= repouso_) repouso_ = 0;
    if (vez == Perdida || (repouso_ != 0 && Tipo(aperto) == XCB_KEY_PRESS)) {
        Perde(aperto);
        return false;
    }
    if (EhClique(aperto)) repouso_ = 0, apertando_ = segurando_ = true;
    estado_ = ComQt;
    return true;
}

void TFilaDoX11::Anuncia(const TAperto& clique, quint32 doX11, bool semEfeito) {
    // With Alt the window manager keeps it.
    const bool naRajada = doX11 - anunciou_ < UmMomento || (clique.state & XCB_MOD_MASK_1);
    // With Veio false it keeps its place and holds up what is typed after it, until Veio replaces
    // it or Sumiu gives it up.
    Enfileira({.Aperto = clique, .Veio = false, .SemEfeito = semEfeito, .NaRajada = naRajada, .DoX11 = doX11});
    anunciou_ = doX11;
}

bool TFilaDoX11::Veio(TAperto& clique) {
    const auto anunciado =
        std::ranges::find_if(fila_, [&](const TNaFila& e) { return !e.Veio && clique.time - e.DoX11 < UmMomento; });
    if (anunciado == fila_.end()) return false;
    TAperto antes = anunciado->Aperto;
    // Of one that was held back, X11 tells where the pointer is by now.
    if (antes.event != clique.event) antes = clique;
    // Entrega finds the entry by this time, so the caller's click and the queue must both have it.
    antes.time = anunciado->Aperto.time;
    *anunciado = {clique = antes};
    return true;
}

bool TFilaDoX11::Supoe(TNaFila& clique) {
    if (!clique.NaRajada) return false;
    // From here on it looks like a click that has come and been released: Segue sends it, and
    // Volta sends the release after it.
    clique.Veio = true;
    clique.Soltura = clique.Aperto;
    clique.Soltura->response_type = XCB_BUTTON_RELEASE;
    desistiu_ = clique.DoX11;
    return true;
}

void TFilaDoX11::Adia(std::function<void()> pedido) {
    // An empty Aperto is neither press nor release, so Perde ignores it.
    Enfileira({.Aperto = {}, .Pedido = std::move(pedido)});
}

void TFilaDoX11::Obedece() {
    // The rounds then follow as soon as Qt is idle. Anda lets the first go by and sets the
    // interval back in the second.
    if (estado_ != Obedecendo) tenta_.start(0);
    estado_ = Obedecendo;
    rodadas_ = 0;
}

void TFilaDoX11::Passa(xcb_window_t janela) {
    for (auto e = fila_.begin(); e != fila_.end() && !EhClique(e->Aperto); ++e) e->Aperto.event = janela;
}

void TFilaDoX11::Perde(const TAperto& aperto) {
    if (!Apertou(aperto)) return;
    perdeu_ = aperto.time;
    repouso_ = EhClique(aperto) ? RepousoDoClique : Repouso;
}

void TFilaDoX11::Anda() {
    // An accent makes no event of its own, and an input service answers late.
    static const int rodadasDoQt = qEnvironmentVariableIsSet("QT_IM_MODULE") ? 30 : 2;
    // X11 is asked about the button only in each 60th round. Past 2000 rounds the wait ends
    // whatever it says, at 2040, the next multiple of 60.
    constexpr int RodadasDoDedo = 60, RodadasDeUmArrasto = 2000;
    // What a key has left to be done next is done in the first round after it.
    if (++rodadas_ < (estado_ == Obedecendo ? 2 : estado_ == ComQt ? rodadasDoQt : 0)) return;
    // A button acts when it comes up, of which X11 does not always tell. With an arrow before that, the next title
    // would be paid instead.
    if (rodadas_ % RodadasDoDedo == 0 && (rodadas_ > RodadasDeUmArrasto || !MouseApertado())) apertando_ = false;
    if (apertando_ || (SeguraBotao() && rodadas_ < RodadasDoDedo)) return tenta_.start(Rodada);
    if (estado_ != Livre) {
        estado_ = Livre;
        rodadas_ = 0;
        tenta_.start(Rodada);
    }
    if (fila_.empty()) return tenta_.stop();
    TNaFila& primeira = fila_.front();
    // One that is yet to come, or to come back, is judged by Sumiu, and one that is ready by
    // Segue. True from either means that it leaves the queue.
    if (!primeira.Veio || primeira.Enviada ? !Sumiu(primeira) : !Segue(primeira)) return;
    rodadas_ = 0;
    fila_.pop_front();
}

bool TFilaDoX11::Segue(TNaFila& primeira) {
    const TVez vez = vez_(primeira.Aperto, rodadas_);
    if (vez == Espera) return false;
    if (primeira.Pedido) {
        Depois(this, std::move(primeira.Pedido));
        estado_ = ComQt;
        return true;
    }
    if (vez == Perdida) {
        Perde(primeira.Aperto);
        return true;
    }
    // Sumiu counts its wait from this round. The entry stays in front until Volta takes it.
    primeira.Enviada = rodadas_;
    Envia(primeira.Aperto);
    return false;
}

bool TFilaDoX11::Sumiu(TNaFila& primeira) {
    constexpr int RodadasDoX11 = 100, RodadasDoGerente = 300;
    const int espera = primeira.Veio || primeira.NaRajada ? RodadasDoX11 : RodadasDoGerente;
    const bool outroVeio = std::ranges::any_of(fila_, [](const TNaFila& e) { return e.Veio && EhClique(e.Aperto); });
    // A click that has come shows that an announced one at the front will not, so that one is
    // given up at once. Otherwise the limits are 100 rounds, about half a second, or 300.
    if ((primeira.Veio || !outroVeio) && rodadas_ - primeira.Enviada.value_or(0) < espera) return false;
    if (!primeira.Veio) {
        // It stays, and the next round sends it.
        if (Supoe(primeira)) return false;
        desistiu_ = primeira.DoX11;
    }
    if (primeira.SemEfeito) return true;
    // What was typed after a lost click is for where it would have led, however slowly.
    const auto resto =
        std::find_if(fila_.begin() + 1, fila_.end(), [](const TNaFila& e) { return Tipo(e.Aperto) != XCB_KEY_PRESS; });
    // The loss is counted from the last press that goes with it, or from the first entry itself if
    // no press follows. With a click, two keys and another click, both keys go and the second
    // click stays.
    Perde((resto - 1)->Aperto);
    fila_.erase(fila_.begin() + 1, resto);
    return true;
}

}  // namespace torvic
