/*
 * Holds the Itaú rules as constant data, initialised at compile time.
 */
#include "boleto/banks/regras.h"

#include "boleto/banks/itau/itau.h"

namespace torvic::boleto {
namespace {

constexpr TInstrucaoDeProtesto Protesto[] = {{"0 9 34 35 42 81 82"}};

}  // namespace

// The carteiras without charges come from TBancoItau::CarteirasDiretas, so that list is edited in
// one place.
constinit const TRegrasDoBanco RegrasItau{
    .JurosComData400 = true,
    .CarteirasSemEncargos400 = TBancoItau::CarteirasDiretas,
    .Cnab400 = {.Protesto = Protesto, .CreditaSemTarifa = true, .InformaCarteira = true},
    .Cnab240 = {.InformaCarteira = true},
};

}  // namespace torvic::boleto
