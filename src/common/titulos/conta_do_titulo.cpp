/*
 * Builds SQL fragments that choose, among bank accounts sharing one name, the one that a company's
 * titles mean. One ranking serves both the lookup per title and the closed-account check, while
 * the test for moves between companies rests on an account's owner.
 */
#include "common/titulos/conta_do_titulo.h"

#include "db/acesso/comandos.h"
#include "db/schema/por_empresa.h"

namespace torvic {

TSql ContasParaAEmpresa(const TSql& empresa) {
    // One that has issued none yet has no last number, but names the payee.
    return {
        "(coalesce(conta.nossonumero,0)>0 or coalesce(conta.nomecedente,'')<>'') and "
        "coalesce(conta.empresa,'') in ('',coalesce(?,'')) desc,?",
        empresa, LinhasParaAEmpresa("conta", "coalesce(conta.ativa,'')<>'N'", empresa)};
}

// Correlated subquery: the outer query must have `tabela` in scope under that name.
TSql ContaDoTitulo(const QString& tabela) {
    const TSql titulo = Identificador(tabela);
    return {
        "(select conta.recno from conta where conta.clienteconta=?.clienteconta order by "
        "exists (select 1 from fatotitulo f where f.id_titulo=?.id_titulo and f.fato='E' and "
        "f.numero=?.numerodocumento and f.id_conta=conta.recno) desc,? limit 1)",
        titulo, titulo, titulo, ContasParaAEmpresa(Identificador(tabela + ".empresa"))};
}

// Only the first-ranked account counts; a null `ativa`, or no account of that name, gives 0.
TSql ContaFechada(const TSql& conta, const TSql& empresa) {
    return {"coalesce((select conta.ativa<=>'N' from conta where conta.clienteconta=? order by ? limit 1),0)", conta,
            ContasParaAEmpresa(empresa)};
}

bool EmContaFechada(const QString& conta, const QString& empresa) {
    return LeSql({"select ?", ContaFechada({"?", conta}, {"?", empresa})}).Valor().Inteiro();
}

// Requiring a digit 1-9 keeps blank or all-zero CNPJs from matching a payee without one. No match
// gives ''.
TSql DonaDaConta(const TSql& empresa) {
    return {
        "coalesce(nullif(conta.empresa,''),(select descricao from empresa where cnpj regexp '[1-9]' and "
        "regexp_replace(cnpj,'[^0-9a-z]','')=regexp_replace(conta.cpfcnpj,'[^0-9a-z]','') "
        "order by descricao=? desc limit 1),'')",
        empresa};
}

// An account whose owner comes out as '' suits every title, so it moves none.
TSql VaiAContaDeOutra(const QString& conta) {
    return {
        "?<>'' and coalesce(recpag.clienteconta,'')<>? and not exists (select 1 from conta where conta.clienteconta=? "
        "and ? in ('',coalesce(recpag.empresa,'')))",
        conta, conta, conta, DonaDaConta("recpag.empresa")};
}

}  // namespace torvic
