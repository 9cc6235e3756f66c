/*
 * Keeps a bank's layout and the place of payment in step: while the caller gives no text, the
 * bank's own is used.
 */
#include "boleto/seletor_banco.h"

#include "boleto/banks/bancos.h"

namespace torvic::boleto {

TSeletorBanco::TSeletorBanco(const TMotorBoleto& motor) : motor_(motor), leiaute_(CriaLeiaute(tipo_, motor)) {
    SetLocalPagamento({});
}

void TSeletorBanco::SetTipoCobranca(TTipoCobranca tipo) {
    if (tipo == tipo_) return;
    // Asked while the old layout is still there; afterwards its text could not be told from one of
    // the caller's.
    const bool localDoBanco = LocalPagamento() == leiaute_->TextoLocalPagamento();
    leiaute_ = CriaLeiaute(tipo, motor_);
    if (localDoBanco) SetLocalPagamento({});
    // Set last, so that a throwing `CriaLeiaute` leaves the old bank in place.
    tipo_ = tipo;
}

void TSeletorBanco::SetLocalPagamento(std::string_view texto) {
    // With blanks only, `npos + 1` wraps to 0 and the text becomes empty, which selects the
    // bank's.
    texto = texto.substr(0, texto.find_last_not_of(' ') + 1);
    textos_->LocalPagamento = texto.empty() ? leiaute_->TextoLocalPagamento() : std::string(texto);
}

TTipoCobranca TipoCobrancaDoNumero(int numero) {
    for (const TBanco& banco : Bancos()) {
        if (banco.Numero == numero || EstaNaLista(std::to_string(numero), banco.Incorporados)) return banco.Tipo;
    }
    throw TErro("Erro ao configurar o tipo de cobrança.\r\nNúmero do Banco inválido: " + std::to_string(numero));
}

}  // namespace torvic::boleto
