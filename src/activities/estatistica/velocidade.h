#pragma once

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

class TGrafico;
class TPaginaRanking;
class TPaginaTempoMedio;

/// The activity statistics. Nothing is computed until the user asks.
class TTcVelocidade : public TForm {
public:
    TTcVelocidade();

private:
    void SigaGraficoClick();

    TEdit *const graficoInicio_, *const graficoFim_;
    TPaginaTempoMedio* const tempoMedio_;
    TPaginaRanking* const ranking_;
    TGrafico *const quilar_, *const atividades_;
    TGrafico *const pendentes_, *const naoCiente_, *const naoVisto_, *const criacao_, *const conclusao_;
};

}  // namespace torvic
