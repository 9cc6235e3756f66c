/*
 * Follows one key by its X11 code, from press to release, to tell repetitions from new strokes.
 */
#include "platform/widgets/tecla_segurada.h"

#include <memory>

namespace torvic {

bool TTeclaSegurada::RepeteDemais(const TFilaDoX11::TAperto& tecla, bool ocupado) {
    const bool mesma = tecla.detail == codigo_;
    if (!TFilaDoX11::Apertou(tecla)) {
        if (mesma) codigo_ = 0;
        return false;
    }
    if (!mesma) {
        codigo_ = tecla.detail;
        ultima_ = 0;
        return false;
    }
    // Zero means not repeated yet: the first repetition is refused even when idle.
    const bool primeira = ultima_ == 0;
    if (primeira) primeira_ = tecla.time;
    ultima_ = tecla.time;
    return primeira || ocupado;
}

void TTeclaSegurada::VeSeSoltou() {
    xcb_connection_t* x11 = X11();
    if (codigo_ == 0 || !x11) return;
    const std::unique_ptr<xcb_query_keymap_reply_t, decltype(&free)> teclas(
        xcb_query_keymap_reply(x11, xcb_query_keymap(x11), nullptr), free);
    // One bit per code: 38 is bit 6 of byte 4. Without a reply the key still counts as held.
    if (teclas && (teclas->keys[codigo_ / 8] >> codigo_ % 8 & 1) == 0) codigo_ = 0;
}

}  // namespace torvic
