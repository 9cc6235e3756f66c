#include "db/schema/formas.h"

namespace torvic {

TSql FormasParaAEmpresa(const TSql& empresa) {
    return {"formapag.empresa<=>? desc,coalesce(formapag.empresa,'')='' desc,formapag.recno", empresa};
}

TSql PagoSemBoleto(const QString& tabela) {
    const TSql forma{"coalesce(?,'')", Identificador(tabela + ".formapagamento")};
    return {
        "(? regexp '^(CHEQUE|DINHEIRO|PIX)|CART.O' or coalesce((select descricao not like '%BOLETO%' and "
        "(usarboleto='N' or administracao>0 or tefredecartao<>'') from formapag where descricao=? order by ? limit "
        "1),0))",
        forma, forma, FormasParaAEmpresa(Identificador(tabela + ".empresa"))};
}

}  // namespace torvic
