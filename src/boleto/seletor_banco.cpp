#include "boleto/seletor_banco.h"

#include "boleto/banks/bancos.h"

namespace torvic::boleto {

TSeletorBanco::TSeletorBanco(const TMotorBoleto& motor) : motor_(motor), leiaute_(CriaLeiaute(tipo_, motor)) {
    SetLocalPagamento({});
}

void TSeletorBanco::SetTipoCobranca(TTipoCobranca tipo) {
    if (tipo == tipo_) return;
    const bool localDoBanco = LocalPagamento() == leiaute_->TextoLocalPagamento();
    leiaute_ = CriaLeiaute(tipo, motor_);
    if (localDoBanco) SetLocalPagamento({});
    tipo_ = tipo;
}

void TSeletorBanco::SetLocalPagamento(std::string_view texto) {
    texto = texto.substr(0, texto.find_last_not_of(' ') + 1);
    textos_->LocalPagamento = texto.empty() ? leiaute_->TextoLocalPagamento() : std::string(texto);
}

TTipoCobranca TipoCobrancaDoNumero(int numero) {
    switch (numero) {
        case 1: return cobBancoDoBrasil;
        case 4: return cobBancoDoNordeste;
        case 8:
        case 33:
        case 353: return cobSantander;
        case 21: return cobBanestes;
        case 41: return cobBanrisul;
        case 70: return cobBRB;
        case 104: return cobCaixaEconomica;
        case 237: return cobBradesco;
        case 341: return cobItau;
        case 389: return cobBancoMercantil;
        case 399: return cobHSBC;
        case 422: return cobBancoSafra;
        case 748: return cobSicred;
        case 756: return cobBancoob;
        default:
            throw TErro("Erro ao configurar o tipo de cobrança.\r\nNúmero do Banco inválido: " +
                        std::to_string(numero));
    }
}

}  // namespace torvic::boleto
