/*
 * Puts the stored documents in order before the balances are summed. `ContagemEstoqueAntiga`
 * corrects type codes, deletes lines whose head is gone, renews the counting marks, fills in blank
 * tax flags and rebuilds the table of serial numbers. Its result is the number of lost lines
 * deleted, which are also written to the log. Each pair of tables is cleaned in a transaction of
 * its own, so a failure halfway keeps the pairs already done.
 */
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/acesso/temporaria.h"
#include "db/log.h"
#include "maintenance/contagem/ajustes.h"
#include "platform/sql/transacao.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// A table of lines with its table of heads. The null-safe `<=>` lets a line without `empresa` find
// a head that has none either; a plain `=` would make such a line look lost.
struct TDocumento {
    const char* Itens;
    const char* Cabecas;
    /// Between the line `d` and its head `c`.
    TSql Ligacao = "c.numero=d.numero and c.empresa<=>d.empresa";
};

const TDocumento Documentos[] = {
    {"vendadet", "venda"},
    {"dethst", "movihst"},
    {"osdet", "os"},
    {"osdethst", "oshst"},
    {"matprima", "produtos", "c.recno=d.id_produto"},
};

// The company is left out when empty, and the price has six decimals, so that the log keeps enough
// to enter the line again by hand.
QString Descricao(const TLinha& item) {
    const QString empresa = item["empresa"].Texto();
    return "Cod:" + item["codigo"].Texto() + (empresa.isEmpty() ? "" : "  Empresa:" + empresa) +
           "   Numero:" + item["numero"].Texto() + "  Qtde:" + item["qtde"].Texto() +
           "  Valor Unitario:" + FormataNumero("#,##0.000000", item["precovenda"].Moeda());
}

qint64 ApagaFragmentos(const TDocumento& documento) {
    // Without the table of heads, every line would seem lost.
    if (!TabelaExiste(TcDb->Rede, documento.Cabecas)) return 0;
    const TSql cabecas = Identificador(documento.Cabecas);
    const TSql itens = Identificador(documento.Itens);
    TTransacao transacao(TcDb->Rede);
    // Heads without a number go first, so that lines tied to them are found lost by the query
    // below in the same run.
    GravaSql({"delete from ? where numero is null or numero=''", cabecas});
    TResultado perdidos;
    if (TemLinhas(documento.Itens)) {
        perdidos =
            LeSql({"select recno,codigo,empresa,numero,qtde,precovenda from ? d "
                   "where not exists (select 1 from ? c where ?) order by recno",
                   itens, cabecas, documento.Ligacao});
        // The rows were read before the first deletion, and their description goes to the log
        // because the table will no longer have them.
        for (const TLinha& item : perdidos) {
            GravaSql({"delete from ? where recno=?", itens, item["recno"]});
            GravaLog("Fragmento", Descricao(item));
        }
    }
    // Needed even when no line was lost, since heads may have been deleted above.
    transacao.Confirma();
    return perdidos.Total();
}

/// Sales, and today's orders, carry the mark "C"; no other line carries any.
void MarcaContados() {
    for (const TDocumento& documento : Documentos) {
        // `and` binds tighter than `or`: type 1 is marked whatever its date, type 6 only when
        // dated today. A type 6 line of yesterday gets the empty mark.
        const TSql marca = documento.Itens == QString("vendadet")
                               ? TSql("if(tipo='1' or tipo='6' and data=curdate(),'C','')")
                               : TSql("''");
        // The condition leaves rows alone that already have the right mark, taking null and empty
        // as equal.
        SeTiverLinhas({documento.Itens}, {"update ? set contagem=? where coalesce(contagem,'')<>?",
                                          Identificador(documento.Itens), marca, marca});
    }
}

void AjustaIndicadores() {
    for (const char* nome : {"cobraricms", "cobraricmssn", "tributarapenassaida", "cobraricmssubstituicao"}) {
        const TSql coluna = Identificador(nome);
        SeTiverLinhas({"estoque"}, {"update estoque set ?='F' where coalesce(?,'')=''", coluna, coluna});
    }
    // A null `tributaria` becomes '000' in any case, an empty one only where `cobraricms` is 'T'.
    SeTiverLinhas({"estoque"},
                  "update estoque set tributaria='000' where cobraricms='T' and tributaria='' or tributaria is null");
}

/// What was bought more often than sold is in stock, under the number of its last purchase.
void RefazSeries() {
    if (!TemLinhas("seriecp") || !TabelaExiste(TcDb->Rede, "serie")) return;
    // A sale counts as -1 and brings a null purchase, which `max` ignores. Bought in rows 5 and 9
    // and sold once, a serial number sums to 1 and is kept with purchase 9; sold twice, it sums to
    // 0 and drops out.
    const TSql vendidas =
        TemLinhas("serievn") ? TSql(" union all select empresa,codigo,codigobarra,-1,null from serievn") : TSql();
    TTransacao transacao(TcDb->Rede);
    const TTabelaTemporaria contagem(
        "seriecontagem", {"select max(compra) compra from (select empresa,codigo,codigobarra,1 qtde,recno compra from "
                          "seriecp?) s group by empresa,codigobarra,codigo having sum(qtde)>0",
                          vendidas});
    // Emptying and refilling share the transaction, so a failure between them does not leave
    // `serie` empty.
    GravaSql("delete from serie");
    GravaSql(
        "insert into serie (empresa,codigo,codigobarra,numero) select empresa,codigo,codigobarra,numero "
        "from seriecontagem inner join seriecp on seriecp.recno=compra order by compra");
    transacao.Confirma();
}

}  // namespace

qint64 ContagemEstoqueAntiga() {
    GravaLog("Contagem", "Contagem de Estoque");
    SeTiverLinhas({"produtos"}, "update produtos set tipo='Z' where numero like 'OP%' and tipo='3'");
    // A null `tipo` is left as it is, because `<>` does not match null.
    SeTiverLinhas({"matprima"}, "update matprima set tipo='3' where numero like 'OR%' and tipo<>'3'");
    qint64 fragmentos = 0;
    for (const TDocumento& documento : Documentos) fragmentos += ApagaFragmentos(documento);
    MarcaContados();
    AjustaIndicadores();
    RefazSeries();
    return fragmentos;
}

}  // namespace torvic
