/*
 * States the Mercantil rules as compile-time data, with codigocedente as the required field.
 */
#include "boleto/banks/regras.h"

namespace torvic::boleto {

constinit const TRegrasDoBanco RegrasMercantil{
    .Exige = {"codigocedente"},
    .DigitoNoCodigoCedente = true,
    .Cnab400 = {.ProtestoSoPorInstrucao = true},
    .EmbrulhaNumeros = true,
};

}  // namespace torvic::boleto
