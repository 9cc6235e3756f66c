/*
 * Brings derived columns back in line with the rows they come from: the client of a title with
 * that of its order, and the reserved quantity of stock with the reservation lines. Each repair
 * works on whole tables in single statements.
 */
#include "common/tabelas/integridade.h"

#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

// A title's document begins with the number of its order.
void CorrigeClienteDosTitulos(const QString& ordens, const TSql& condicao) {
    if (!TemLinhas(ordens)) return;
    const TSql juncao{"? o inner join recpag r on o.numero=substring(r.documento,1,14) and o.empresa=r.empresa",
                      Identificador(ordens)};
    const TSql divergentes{"? and o.cliente<>r.cliente", condicao};
    // One differing order is read first, so that nothing is logged or written when all agree. The
    // log names only this example.
    const TResultado primeira =
        LeSql({"select concat(o.empresa,' ',o.numero) from ? where ? limit 1", juncao, divergentes});
    if (primeira.Vazio()) return;
    GravaLog("Integridade Financeiro", primeira.Valor().Texto());
    // The stamp must move forward even when the stored one is ahead of the server's clock: stored
    // 10:00:05 at 10:00:03 becomes 10:00:06. A null stamp becomes the present time.
    const TSql momento = "greatest(now(),coalesce(r.datahoraatualizado+interval 1 second,now()))";
    GravaSql({"update ? set r.cliente=o.cliente,r.datahoraatualizado=? where ?", juncao, momento, divergentes});
}

}  // namespace

void IntegridadeFinanceiro() {
    CorrigeClienteDosTitulos("os", "o.tipo='0'");
    CorrigeClienteDosTitulos("producao", "substring(o.numero,1,2)='OP'");
}

void RecalculaReserva() {
    TTransacao transacao(TcDb->Rede);
    // The next statement reaches only items that have reservation lines, so the others lose an
    // outdated quantity only here. Both updates share the transaction, so the zeros are not
    // confirmed without the new totals.
    GravaSql("update estoque set reservadotmp=0,reservado=0");
    // An item's first line decides for all of them: it must be converted, or belong to an order that has ended.
    GravaSql(
        "update estoque e "
        "inner join (select codigo,empresa,min(recno) primeira,sum(qtde) qtde from vendadet "
        "where empresa<>'' and tipo='H' group by codigo,empresa) s on e.codigo=s.codigo and e.empresa=s.empresa "
        "inner join vendadet d on d.recno=s.primeira "
        "set e.reservado=s.qtde "
        "where coalesce(d.converte,'1')='1' or exists (select 1 from venda v "
        "where v.empresa=d.empresa and v.numero=d.numero and v.pedidofim>=v.data)");
    transacao.Confirma();
}

}  // namespace torvic
