/*
 * Declares, as a constant initialized at compile time, Sicoob's options for the common code.
 */
#include "boleto/banks/regras.h"

namespace torvic::boleto {

// The address width of 37 matches the CNAB 400 detail, where columns 275 to 311 precede the
// district.
constinit const TRegrasDoBanco RegrasSicoob{
    .Exige = {"codigocedente", "modalidadecobrancacedente"},
    .DigitoNoCodigoCedente = true,
    .JurosAoMes = true,
    .Cnab400 = {.LarguraDoEndereco = 37},
    .InformaConvenio = false,
    .InformaCodigo = false,
};

}  // namespace torvic::boleto
