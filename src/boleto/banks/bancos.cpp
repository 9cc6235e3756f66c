#include "boleto/banks/bancos.h"

#include "boleto/banks/banestes/banestes.h"
#include "boleto/banks/banrisul/banrisul.h"
#include "boleto/banks/bradesco/bradesco.h"
#include "boleto/banks/brasil/brasil.h"
#include "boleto/banks/brb/brb.h"
#include "boleto/banks/caixa/caixa.h"
#include "boleto/banks/hsbc/hsbc.h"
#include "boleto/banks/itau/itau.h"
#include "boleto/banks/mercantil/mercantil.h"
#include "boleto/banks/nordeste/nordeste.h"
#include "boleto/banks/safra/safra.h"
#include "boleto/banks/santander/santander.h"
#include "boleto/banks/sicoob/sicoob.h"
#include "boleto/banks/sicredi/sicredi.h"

namespace torvic::boleto {

std::unique_ptr<TLeiauteBanco> CriaLeiaute(TTipoCobranca tipo, const TMotorBoleto& motor) {
    switch (tipo) {
        case cobBancoDoBrasil: return std::make_unique<TBancoBrasil>(motor);
        case cobCaixaEconomica: return std::make_unique<TBancoCaixa>(motor);
        case cobItau: return std::make_unique<TBancoItau>(motor);
        case cobBradesco: return std::make_unique<TBancoBradesco>(motor);
        case cobSantander: return std::make_unique<TBancoSantander>(motor);
        case cobSicred: return std::make_unique<TBancoSicredi>(motor);
        case cobBancoob: return std::make_unique<TBancoSicoob>(motor);
        case cobBanrisul: return std::make_unique<TBancoBanrisul>(motor);
        case cobBancoSafra: return std::make_unique<TBancoSafra>(motor);
        case cobBanestes: return std::make_unique<TBancoBanestes>(motor);
        case cobHSBC: return std::make_unique<TBancoHSBC>(motor);
        case cobBancoDoNordeste: return std::make_unique<TBancoNordeste>(motor);
        case cobBancoMercantil: return std::make_unique<TBancoMercantil>(motor);
        case cobBRB: return std::make_unique<TBancoBRB>(motor);
        default: return std::make_unique<TLeiauteBanco>(motor);
    }
}

}  // namespace torvic::boleto
