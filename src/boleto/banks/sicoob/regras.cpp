#include "boleto/banks/regras.h"

namespace torvic::boleto {

constinit const TRegrasDoBanco RegrasSicoob{
    .Exige = {"codigocedente", "modalidadecobrancacedente"},
    .DigitoNoCodigoCedente = true,
    .JurosAoMes = true,
    .InformaConvenio = false,
    .InformaCodigo = false,
};

}  // namespace torvic::boleto
