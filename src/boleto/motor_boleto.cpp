/*
 * Keeps the link between the engine and its print front end equal on both sides, and checks the
 * payee before printing. Both destructors go through `SetMotorBoleto`, so neither side keeps a
 * pointer to the other after it is gone.
 */
#include "boleto/motor_boleto.h"

namespace torvic::boleto {

TSaidaBoleto::~TSaidaBoleto() {
    SetMotorBoleto(nullptr);
}

void TSaidaBoleto::SetMotorBoleto(TMotorBoleto* motor) {
    // Old partners are released before the new link is made. Setting the same engine again works
    // too: this line empties its pointer, so the next one finds nothing to release.
    if (motor_) motor_->impressao_ = nullptr;
    if (motor && motor->impressao_) motor->impressao_->motor_ = nullptr;
    motor_ = motor;
    if (motor) motor->impressao_ = this;
}

TMotorBoleto::~TMotorBoleto() {
    SetImpressaoBoleto(nullptr);
}

void TMotorBoleto::SetImpressaoBoleto(TSaidaBoleto* impressao) {
    if (impressao_) impressao_->SetMotorBoleto(nullptr);
    if (impressao) impressao->SetMotorBoleto(this);
}

TTitulo& TMotorBoleto::AdicionaTitulo() {
    return ListadeBoletos.emplace_back(*this);
}

void TMotorBoleto::VerificaCedente() const {
    Banco->VerificaNomeCedente();
    Banco->VerificaConta();
    Banco->VerificaDigitoConta();
    Banco->VerificaAgencia();
    Banco->VerificaDigitoAgencia();
}

void TMotorBoleto::ImprimeBoletos() {
    if (!impressao_) throw TErro("Nenhum componente \"ImpressaoBoleto\" associado");
    if (Banco->Numero == 0) throw TErro("Banco não definido, impossivel listar boleto");
    VerificaCedente();
    impressao_->ImprimeTitulos();
}

}  // namespace torvic::boleto
