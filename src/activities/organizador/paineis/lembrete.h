#pragma once

#include "activities/organizador/ficha.h"

namespace torvic {

/// Sets the alert of the user's own follow-up, which is how they acknowledge it.
class TLembreteDeAtividade : public TPainelDaAtividade {
public:
    explicit TLembreteDeAtividade(TFichaDaAtividade& ficha);

    /// On the current follow-up. But for the first alert, the deadline is proposed.
    void Abre(bool primeiro);

private:
    void SigaPrevisaoAlertaClick();

    QLabel* const LbAlerta = Faixa();
    QLabel* const EdPrazoAtividade = Legenda();
    TEditData* const alertaData_ = new TEditData(TFormatoData::DataHora);
    qint64 andamento_ = 0;
};

}  // namespace torvic
