/*
 * Rebuilds the level of the tanks from the recorded movements and adds it to the stock balances.
 * The levels start at zero, the sale totals are recomputed from their lines, and then litres are
 * added or subtracted by movement type. It all happens in one transaction, so a failure leaves the
 * former levels and balances.
 */
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "maintenance/contagem/ajustes.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

void TotalizaVendas() {
    SeTiverLinhas({"movdet"}, "delete from movdet where numero='' or numero is null");
    // Nulls become zero first, since one null would make the whole sum below null. Lines worth 100
    // with a discount of 5 and a surcharge of 2 give 97.
    GravaSql(
        "update moviment set total=coalesce(total,0),totallitros=coalesce(totallitros,0),"
        "descontototal=coalesce(descontototal,0),acrescimototal=coalesce(acrescimototal,0)");
    // The total of a sale without lines has its discount already.
    SeTiverLinhas({"movdet"},
                  "update moviment m inner join (select empresa,numero,sum(totallitros) litros,sum(total) total "
                  "from movdet group by 1,2) d on m.numero=d.numero and m.empresa=d.empresa "
                  "set m.total=d.total-m.descontototal+m.acrescimototal,m.totallitros=d.litros");
}

// `sinal` is 1 to fill and -1 to draw. From zero, 500 litres in and 120 out leave 380. A tank
// without movements is not joined and keeps its level.
void MoveTanques(const char* movimentos, const char* tipo, int sinal) {
    SeTiverLinhas({"tanque", movimentos},
                  {"update tanque t inner join (select empresa,tanque,sum(totallitros) litros from ? where tipo=? "
                   "group by 1,2) m on t.nome=m.tanque and t.empresa=m.empresa "
                   "set t.ocupacao=t.ocupacao+?*coalesce(m.litros,0)",
                   Identificador(movimentos), tipo, sinal});
}

}  // namespace

void ContagemSandomira(const TEtapaDaContagem& etapa) {
    if (!TemLinhas("moviment")) return;
    etapa("Contagem Sando Mira");
    TTransacao transacao(TcDb->Rede);
    SeTiverLinhas({"movtanque"}, "delete from movtanque");
    // `MoveTanques` adds to what is there, so old levels would be counted again.
    SeTiverLinhas({"tanque"}, "update tanque set ocupacao=0");
    etapa("Atualizando tanques");
    // Must precede the moves, because the `totallitros` of `moviment` subtracted below is set
    // here.
    TotalizaVendas();
    MoveTanques("movdet", "2", 1);
    MoveTanques("moviment", "1", -1);
    MoveTanques("movdet", "1", -1);
    // Comes before the next update, which finds the material through the tank set here.
    SeTiverLinhas(
        {"encerra", "bomba"},
        "update encerra e inner join bomba b on e.bomba=b.nome and e.empresa=b.empresa set e.tanque=b.tanque");
    SeTiverLinhas({"encerra", "tanque"},
                  "update encerra e inner join tanque t on e.tanque=t.nome and e.empresa=t.empresa "
                  "set e.material=t.material");
    // Adds to `saldo` rather than replacing it, so a second run without a new count of the
    // balances would add the litres twice.
    SeTiverLinhas(
        {"tanque"},
        "update estoque e inner join (select codigo,empresa,sum(ocupacao) litros from tanque where codigo<>'' "
        "group by 1,2) t on e.codigo=t.codigo and e.empresa=t.empresa set e.saldo=e.saldo+t.litros");
    transacao.Confirma();
}

}  // namespace torvic
