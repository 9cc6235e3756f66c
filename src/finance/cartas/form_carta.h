#pragma once

#include "finance/cartas/carta.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Picks the text of a collection letter and prints it, for one client or for a list. It is accepted when the letters
/// were recorded.
class TFormCarta : public TForm {
public:
    /// `dividas` must outlive the window; `escolhida` is one of them.
    TFormCarta(std::span<const TDivida> dividas, const TDivida& escolhida);

    TRadio* const Destino;
    TCombo* const Aviso = new TCombo({.Itens = {"1º aviso", "2º aviso", "3º aviso", "4º aviso", "5º texto"}});
    TMemo* const TextoCarta = new TMemo;

protected:
    void Fechando() override;

private:
    void PropoeAviso();
    void MostraTexto();
    void GravarClick();
    void ImprimirClick();

    const std::span<const TDivida> dividas_;
    const TDivida& escolhida_;
    TTextosDeCarta gravados_;
    TTextosDeCarta textos_;
    /// The last text typed was typed for the chosen client.
    bool escritoParaUm_ = false;
    QLabel* const nota_ = Nota();
};

}  // namespace torvic
