#pragma once

#include "base/evento.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Has a window read again what it shows, after something outside it made that old. However often that happens in a
/// command, it reads once, when the window's handlers are over: no dialog is then left over it, and nobody counts on
/// the row where the cursor stood.
class TEmDia : public QObject {
public:
    /// `ocupado` tells when nothing must be read, as during an edit. `Agenda` is to be called when that ends.
    TEmDia(const QWidget& janela, TAcao le, std::function<bool()> ocupado = {});

    /// Reads now, if what is shown is old.
    void Atualiza();
    /// The same when the present command is over.
    void Agenda();
    /// What is shown may be old.
    void Mudou();
    bool Velho() const { return mudou_; }
    /// To be called whenever the window has read it, for whatever reason.
    void Leu() { mudou_ = false; }

private:
    bool EsperaTratador();

    const QWidget& janela_;
    const TAcao le_;
    const std::function<bool()> ocupado_;
    const quint64 nascimento_ = detalhe::TratadoresIniciados();

protected:
    bool mudou_ = false;
};

}  // namespace torvic
