#include "boleto/banks/bancos.h"

#include <algorithm>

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
#include "boleto/banks/regras.h"
#include "boleto/banks/safra/safra.h"
#include "boleto/banks/santander/santander.h"
#include "boleto/banks/sicoob/sicoob.h"
#include "boleto/banks/sicredi/sicredi.h"

namespace torvic::boleto {
namespace {

template <typename TLeiaute>
constexpr TBanco Banco(TTipoCobranca tipo, int numero, const TRegrasDoBanco& regras,
                       std::string_view incorporados = {}) {
    const auto cria = [](const TMotorBoleto& motor) -> std::unique_ptr<TLeiauteBanco> {
        return std::make_unique<TLeiaute>(motor);
    };
    return {tipo, numero, cria, &regras, incorporados};
}

constexpr TBanco Todos[] = {
    Banco<TBancoBrasil>(cobBancoDoBrasil, 1, RegrasBrasil),
    Banco<TBancoNordeste>(cobBancoDoNordeste, 4, RegrasNordeste),
    Banco<TBancoBanestes>(cobBanestes, 21, RegrasBanestes),
    Banco<TBancoSantander>(cobSantander, 33, RegrasSantander, "8 353"),
    Banco<TBancoBanrisul>(cobBanrisul, 41, RegrasBanrisul),
    Banco<TBancoBRB>(cobBRB, 70, RegrasBrb),
    Banco<TBancoCaixa>(cobCaixaEconomica, 104, RegrasCaixa),
    Banco<TBancoBradesco>(cobBradesco, 237, RegrasBradesco),
    Banco<TBancoItau>(cobItau, 341, RegrasItau),
    Banco<TBancoMercantil>(cobBancoMercantil, 389, RegrasMercantil),
    Banco<TBancoHSBC>(cobHSBC, 399, RegrasHsbc),
    Banco<TBancoSafra>(cobBancoSafra, 422, RegrasSafra),
    Banco<TBancoSicredi>(cobSicred, 748, RegrasSicredi),
    Banco<TBancoSicoob>(cobBancoob, 756, RegrasSicoob),
};

const TBanco* Procura(TTipoCobranca tipo) {
    const auto* banco = std::ranges::find(Todos, tipo, &TBanco::Tipo);
    return banco == std::end(Todos) ? nullptr : banco;
}

}  // namespace

std::span<const TBanco> Bancos() {
    return Todos;
}

std::unique_ptr<TLeiauteBanco> CriaLeiaute(TTipoCobranca tipo, const TMotorBoleto& motor) {
    const TBanco* banco = Procura(tipo);
    return banco ? banco->Cria(motor) : std::make_unique<TLeiauteBanco>(motor);
}

const TRegrasDoBanco& RegrasDoBanco(TTipoCobranca tipo) {
    static constexpr TRegrasDoBanco nenhum;
    const TBanco* banco = Procura(tipo);
    return banco ? *banco->Regras : nenhum;
}

}  // namespace torvic::boleto
