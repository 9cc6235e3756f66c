#pragma once

#include <QTimer>

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"

namespace torvic {

/// The time clock. Any staff member punches here with their own password, whoever is logged in.
class TPontoEletronico : public TForm {
public:
    TPontoEletronico();

private:
    void RegistrarClick();
    void FolhaClick();
    void AcertaRelogio(TDataHora servidor);
    void MostraRelogio();
    void MostraBatidas(const std::vector<TValor>& batidas, const QString& recado);

    QLabel *hora_, *data_, *recado_;
    TCombo* apelido_;
    TEdit* senha_;
    std::vector<QLabel*> batidas_;
    QTimer relogio_;
    /// The seconds by which the server's clock is ahead of this computer's.
    long long adiantamento_ = 0;
};

}  // namespace torvic
