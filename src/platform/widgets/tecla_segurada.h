#pragma once

#include <QKeyEvent>

#include "platform/widgets/fila_do_x11.h"

namespace torvic {

/// The last key that was struck, until it is released. X11 repeats it meanwhile.
class TTeclaSegurada {
public:
    /// For each key that X11 sends: whether it is one repetition too many. X11 makes the first one also after a pause
    /// of the whole computer, though the hand has long let go: 1500,00 would become 15000,00. Nor does a busy program,
    /// with others to obey first, repeat it.
    bool RepeteDemais(const TFilaDoX11::TAperto& tecla, bool ocupado);

    /// For a window of ours that gets the keyboard. Who let go of the key while none had it will mean the next stroke.
    void VeSeSoltou();

    /// Whether Qt hands over a repetition.
    bool Repetiu(const QKeyEvent& tecla) const {
        return tecla.isAutoRepeat() || (ultima_ != 0 && tecla.timestamp() - primeira_ <= ultima_ - primeira_);
    }

private:
    int codigo_ = 0;
    /// When it was repeated.
    quint32 primeira_ = 0, ultima_ = 0;
};

}  // namespace torvic
