/*
 * Numbers the successive bank slips of a title, so that the later of two can be told. Each slip is
 * noted as a BoletoNaTroca row of `fatotitulo`, with its version in `id_conta`, its number in
 * `numero` and its lot in `documento`. VersaoDoBoleto and BoletosConhecidos expect the title under
 * the alias `t`.
 */
#include "maintenance/troca/boletos.h"

#include "common/titulos/fatos.h"
#include "db/acesso/pesquisa.h"

namespace torvic {
namespace {

const TSql Numero = "coalesce(t.numerodocumento,'')", Lote = "coalesce(t.loteconta,'')";
const TSql Anotado = "f.numero=" + Numero + " and coalesce(f.documento,'')=" + Lote;

/// Of a fact `f` about the title `t`.
TSql NaTroca() {
    return {"f.id_titulo=t.id_titulo and f.fato=?", LetraDe(TFato::BoletoNaTroca)};
}

}  // namespace

// A row that compares from left to right, so version 2 beats version 1 whatever their numbers.
// Nulls are replaced, as one could make the whole comparison null.
TSql OrdemDoBoleto(const char* tabela) {
    const QString de(tabela);
    return {"(coalesce(?,0),coalesce(?,''),coalesce(?,''))", Identificador(de + ".versaoboleto"),
            Identificador(de + ".numerodocumento"), Identificador(de + ".loteconta")};
}

// Only the latest fact counts. If it is version 2 with number 123, a title with 123 and the same
// lot gives 2, and one with 456 gives 3. Without a fact, a title with a number or lot gives 1, and
// one with neither gives 0.
TSql VersaoDoBoleto(const TSql& fatos) {
    const TSql ultimo = "order by f.id_conta desc,f.numero desc,f.documento desc limit 1";
    return {"coalesce((select f.id_conta+if(?,0,1) from ? f where ? ?),?>'' or ?>'')",
            Anotado,
            fatos,
            NaTroca(),
            ultimo,
            Numero,
            Lote};
}

TSql BoletosConhecidos(const TSql& fatos) {
    return {
        "(select left(group_concat(distinct f.numero order by f.recno desc),250) from ? f where "
        "f.id_titulo=t.id_titulo and f.fato in (?,?) and f.numero>'')",
        fatos, LetraDe(TFato::Emissao), LetraDe(TFato::BoletoNaTroca)};
}

// `titulos` has to supply `versaoboleto`, and rows where it is 0 are skipped. A slip already noted
// under the same version is not written again.
void AnotaBoletos(const TTransacaoDeTitulos&, const TSql& titulos, const TSql& dia) {
    GravaSql(
        {"insert into fatotitulo (id_titulo,fato,id_conta,numero,documento,data) select t.id_titulo,?,t.versaoboleto,"
         "?,?,? from ? t where t.versaoboleto>0 and not exists (select 1 from fatotitulo f where ? and "
         "f.id_conta=t.versaoboleto and ?)",
         LetraDe(TFato::BoletoNaTroca), Numero, Lote, dia, titulos, NaTroca(), Anotado});
}

void AnotaBoletosDeAntes(const TTransacaoDeTitulos& transacao) {
    // The row for title 0 written at the end makes this true from then on, even if no title had a
    // slip.
    if (Existe("fatotitulo", {"fato=? and id_conta>0", LetraDe(TFato::BoletoNaTroca)})) return;
    AnotaBoletos(transacao,
                 "(select id_titulo,numerodocumento,loteconta,1 versaoboleto from recpag where "
                 "numerodocumento>'' or loteconta>'')");
    // Where there was none yet, the first one that is issued is a new one.
    AnotaBoletos(transacao, "(select 0 id_titulo,'' numerodocumento,'' loteconta,1 versaoboleto)");
}

void AnotaBoletosNovos(const TTransacaoDeTitulos& transacao) {
    // Found first, or the server would work out the version of every title that there is.
    const std::vector<qint64> novos =
        LeSql({"select id_titulo from recpag t where coalesce(datapagamento,0)=0 and (numerodocumento>'' or "
               "loteconta>'') and not exists (select 1 from fatotitulo f force index (id_titulo) where ? and ?)",
               NaTroca(), Anotado})
            .Inteiros();
    if (novos.empty()) return;
    // None of these slips matches a fact of its title, so VersaoDoBoleto gives the latest version
    // plus one, or 1 where there is no fact.
    AnotaBoletos(transacao,
                 {"(select id_titulo,numerodocumento,loteconta,? versaoboleto from recpag t where id_titulo in (?))",
                  VersaoDoBoleto("fatotitulo"), novos},
                 "curdate()");
}

TSql ComBoletoNovo(TData desde) {
    return {"id_titulo in (select id_titulo from fatotitulo where fato=? and data>=?)", LetraDe(TFato::BoletoNaTroca),
            desde};
}

}  // namespace torvic
