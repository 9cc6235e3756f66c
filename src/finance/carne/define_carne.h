#pragma once

#include "finance/carne/carne.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Places the 28 fields of the pre-printed payment book on its page.
class TDefineCarne : public TForm {
public:
    TDefineCarne();

    TEditNumero* const PapelLargura = new TEditNumero({.Casas = 0, .Largura = 7});
    TEditNumero* const PapelAlt = new TEditNumero({.Casas = 1, .Largura = 7});
    TCombo* const Campo = new TCombo({.Largura = 14});
    TEditNumero* const Esquerda = new TEditNumero({.Casas = 0, .Largura = 7});
    TEditNumero* const Topo = new TEditNumero({.Casas = 0, .Largura = 7});
    TEditNumero* const Largura = new TEditNumero({.Casas = 0, .Largura = 7});
    /// One pixel of it is one of the layout.
    QWidget* Pagina;

protected:
    void Mostrou() override { Foco(Pagina); }
    void Fechando() override;

private:
    class TPagina;

    TLugarNoCarne& Escolhido() { return config_.Lugares[Campo->currentIndex()]; }
    void Escolhe(int campo);
    /// Keeps the chosen field on the page.
    void MovePara(QPoint canto);
    void LeCampos();
    void Confere();
    void GravarClick();
    void TestarClick();

    TConfigCarne gravada_;
    TConfigCarne config_;
};

/// Opens the window, or brings it forward if it is open.
void AbreDefinicaoCarne();

}  // namespace torvic
