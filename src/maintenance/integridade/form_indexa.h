#pragma once

#include <QCheckBox>

#include "maintenance/integridade/indexacao.h"
#include "platform/widgets/form.h"

namespace torvic {

class TGauge;

/// The window of the integrity check. The menu opens it with `TFormIndexa().Executa()`.
class TFormIndexa : public TForm {
public:
    TFormIndexa();

    /// For the start-up: shows the window while the routine runs, and waits for the user only to name tables that
    /// failed. True when none did.
    static bool IndexaSemPerguntar(TRotinaIndexa rotina);

private:
    void SigaIndexaClick();
    QCheckBox* Opcao(TRotinaIndexa rotina) const;
    bool Indexa(TRotinaIndexa rotina);

    QCheckBox* CkRede;
    QCheckBox* CkLocal;
    QCheckBox* CkTmp;
    QCheckBox* CkEstrutura;
    QLabel* LbEtapa1 = Legenda("Etapa");
    QLabel* LbNomeArquivo = Legenda();
    TGauge* Ga01;
};

}  // namespace torvic
