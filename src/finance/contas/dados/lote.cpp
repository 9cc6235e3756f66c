/*
 * Stores a bank lot number on a set of titles, and supplies the SQL condition and the summary text
 * that go with that step.
 */
#include "finance/contas/dados/lote.h"

#include "common/sessao/alcance.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/valores.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {

void DefineLoteDosTitulos(const TSql& condicao, const QString& lote) {
    TTransacaoDeTitulos transacao;
    // The third ? stands where an assignment belongs, so MomentoDoBoleto() has to supply a whole
    // assignment, not a bare value.
    GravaSql({"update recpag set loteconta=?,operador=?,? where ?", lote, Variaveis.UsuarioAtivo, MomentoDoBoleto(),
              TSql(condicao).E(Visiveis("recpag"))});
    transacao.Confirma();
}

// Looks for an 'E' fact that comes after the title's 'G' facts. A 'G' with the same number counts
// as the 'E' itself: with 'G' 10, an 'E' 12 of the same number gives 12>12 and the title stays; of
// another number, 12>10 leaves it out. Without a 'G', the highest recno when the condition is
// built is the limit.
TSql ComBoletoRemetido() {
    return {
        "not exists (select 1 from fatotitulo e where e.id_titulo=recpag.id_titulo and e.fato='E' and "
        "e.recno>coalesce((select max(if(g.numero=e.numero,e.recno,g.recno)) from fatotitulo g where "
        "g.id_titulo=e.id_titulo and g.fato='G'),?))",
        LeSql("select coalesce(max(recno),0) from fatotitulo").Valor()};
}

QString ResumoParaOLote(const TSql& condicao) {
    // Each amount is rounded before the sum: three of 0.333 make 0.99, not 1.00.
    const TLinha titulos =
        LeSql(
            {"select count(*),coalesce(sum(coalesce(numerodocumento,'')=''),0),coalesce(sum(round(?,2)),0) from recpag "
             "where ?",
             ValorDevido, TSql(condicao).E(Visiveis("recpag"))})
            .Primeira();
    const qint64 todos = titulos[0].Inteiro(), semBoleto = titulos[1].Inteiro();
    const QString resumo =
        QString("\n\nTítulos: %1, total %2. Confira com os da remessa.").arg(todos).arg(Formatada(titulos[2].Moeda()));
    if (semBoleto == 0 || semBoleto == todos) return resumo;
    return resumo +
           (semBoleto == 1
                ? "\n\nAtenção: um deles ainda não tem boleto, e não foi em nenhuma remessa. Faça antes a dele."
                : QString("\n\nAtenção: %1 deles ainda não têm boleto, e não foram em nenhuma remessa. Faça antes a "
                          "deles.")
                      .arg(semBoleto));
}

}  // namespace torvic
