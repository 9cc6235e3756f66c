#include "db/schema/formas.h"

#include "db/acesso/comandos.h"

namespace torvic {

TSql FormasParaAEmpresa(const TSql& empresa) {
    return {
        "coalesce(formapag.ativo,'')<>'N' and coalesce(formapag.empresa,'') in ('',coalesce(?,'')) desc,"
        "formapag.empresa<=>? desc,coalesce(formapag.empresa,'')='' desc,formapag.recno",
        empresa, empresa};
}

QString FormaDinheiro() {
    const QString original = "DINHEIRO";
    const TResultado atual =
        LeSql({"with recursive deles as (select * from renome where campo='formapagamento'),nomes as (select "
               "novo,momento from deles where antigo=? union select r.novo,r.momento from nomes n join deles r on "
               "r.antigo=n.novo and r.momento>=n.momento) select descricao from formapag left join nomes on "
               "novo=descricao where descricao=? or novo<>'' order by descricao=? desc,momento desc limit 1",
               original, original, original});
    return atual.Vazio() ? original : atual.Valor().Texto();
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
