/*
 * Reprices or fills a whole price table in the database, without reading rows into the program.
 * The public functions build a statement from nested `TSql` fragments and hand it to `Altera`,
 * which runs it in a transaction of its own and returns the count. The two cost-based changes
 * share `SobreOCusto`, and differ only in whether the percentage is a bound value or a column.
 */
#include "tables/dados/precos.h"

#include "db/acesso/comandos.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

/// `base` plus `percentual`, in the server's exact arithmetic: the columns are of floating point.
TSql Acrescido(const TSql& base, const TSql& percentual) {
    // A cost of 10 with 25 gives 10 * 125 * 0.01 = 12.5.
    return {"round(cast(? as decimal(20,4)) * (100 + cast(? as decimal(20,4))) * 0.01, 4)", base, percentual};
}

/// In a transaction, so that a statement whose answer is lost leaves no change behind.
qint64 Altera(const TSql& comando) {
    TTransacao transacao(TcDb->Rede);
    const qint64 linhas = GravaSql(comando);
    transacao.Confirma();
    return linhas;
}

qint64 SobreOCusto(qint64 tabelaCodigo, const TSql& percentual) {
    // The percentage is also a filter: zero, a negative or null reaches no row.
    return Altera(
        {"update estoquepreco p join estoque e on e.codigo=p.codigo and e.empresa=p.empresa set p.preco=? "
         "where p.tabelacodigo=? and p.codigo<>'' and e.precocusto>0 and ?>0",
         Acrescido("e.precocusto", percentual), tabelaCodigo, percentual});
}

}  // namespace

qint64 ImportaEstoqueParaTabelaDePreco(const QString& empresa, qint64 tabelaCodigo) {
    // Grouping adds a code once even if the stock repeats it; `not exists` makes a second run add
    // nothing.
    return Altera(
        {"insert into estoquepreco (empresa,tabelacodigo,codigo,preco,menorpreco) "
         "select e.empresa,?,e.codigo,e.precovenda,e.precominimo from estoque e where e.empresa=? "
         "and not exists (select 1 from estoquepreco p "
         "where p.tabelacodigo=? and p.codigo=e.codigo and p.empresa=e.empresa) group by e.codigo",
         tabelaCodigo, empresa, tabelaCodigo});
}

bool PercentualDeAjusteValido(TMoeda percentual) {
    // At -100 the factor would be 0, and so would every price.
    return percentual > -100 && percentual < 100'000;
}

qint64 ReajustaPrecos(qint64 tabelaCodigo, TMoeda percentual) {
    if (!PercentualDeAjusteValido(percentual)) throw TErro("Percentual de ajuste inválido.");
    return Altera({"update estoquepreco set preco=? where tabelacodigo=? and codigo<>'' and preco>0",
                   Acrescido("preco", {"?", percentual}), tabelaCodigo});
}

qint64 AjustaPrecosPeloCusto(qint64 tabelaCodigo, TMoeda percentual) {
    return SobreOCusto(tabelaCodigo, {"?", percentual});
}

qint64 AjustaPrecosPelaMargem(qint64 tabelaCodigo) {
    return SobreOCusto(tabelaCodigo, "p.margemlucro");
}

}  // namespace torvic
