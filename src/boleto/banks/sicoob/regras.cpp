#include "boleto/banks/regras.h"

namespace torvic::boleto {

constinit const TRegrasDoBanco RegrasSicoob{
    .Exige = {"codigocedente", "modalidadecobrancacedente"},
    .DigitoNoCodigoCedente = true,
    .JurosAoMes = true,
    .InformaConvenio = false,
    .InformaCodigo = false,
    .TambemPagam = "5",  // the payment of an unregistered slip
};

}  // namespace torvic::boleto
