/*
 * Stores the payee's branch, account and CNPJ or CPF in their normal form, with widths read from
 * whichever bank the motor holds at the time of the call.
 */
#include "boleto/cedente.h"

#include "boleto/motor_boleto.h"
#include "boleto/validation/validador.h"

namespace torvic::boleto {

void TCedente::SetAgencia(std::string_view agencia) {
    Agencia = NumeroOuTexto(agencia, motor_->Banco->TamanhoAgencia, "agência");
}

void TCedente::SetConta(std::string_view conta) {
    Conta = NumeroOuTexto(conta, motor_->Banco->TamanhoConta, "conta");
}

void TCedente::SetCNPJCPF(std::string_view documento) {
    if (documento == CNPJCPF) return;
    const std::string numero = NumeroDoDocumento(documento, "CNPJ/CPF do cedente");
    if (numero.empty()) return CNPJCPF.clear();

    TValidador validador;
    validador.TipoDocto = TipoInscricao == pJuridica ? docCNPJ : docCPF;
    validador.RaiseExcept = true;
    validador.SetDocumento(Ultimos(numero, TipoInscricao == pJuridica ? 14 : 11));
    validador.Validar();
    // Assigned last, so a throw from `Validar` leaves the old number in place.
    CNPJCPF = validador.FormataDocumento();
}

}  // namespace torvic::boleto
