#include "boleto/banks/mercantil/mercantil.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {

void TBancoMercantil::DefineCodigos() {
    codigosRemessa_ = InstrucoesComuns;
}

}  // namespace torvic::boleto
