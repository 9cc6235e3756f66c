/*
 * Maps the group reference of each arriving title to the one it is to have here, and keeps only
 * those that change in the temporary table `grupos`. The constructor prefers the reference of the
 * twins, then the arriving one if nobody here has it, and then a fresh number. `Referencia` gives
 * an expression that looks a row's reference up there when a later statement runs.
 */
#include "maintenance/troca/titulos/grupos.h"

#include <QMap>
#include <QSet>

#include "base/lotes.h"
#include "common/numeracao/numeracao.h"
#include "db/acesso/comandos.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// The sources of a split have a mark in braces after the reference.
const TSql Grupo = "substring_index(documentoauxiliar,'{',1)";
const TSql Agrupado = "documentoauxiliar>'' and documentoauxiliar regexp '^(DOC|DT|RTA?)-'";

QString Serie(const QString& referencia) {
    return referencia.section('-', 0, 0).toUpper();
}

/// Adds the references of those rows, in upper case.
void Junta(QSet<QString>& referencias, const QString& tabela) {
    for (const TLinha& linha : LeSql({"select distinct ? from ? where ?", Grupo, Identificador(tabela), Agrupado}))
        referencias << linha[0].Texto().toUpper();
}

QString Nova(const QString& serie, const QSet<QString>& ocupadas) {
    // One try more than there are taken references: of n+1 different numbers at least one is not
    // among n.
    for (qsizetype i = 0; i <= ocupadas.size(); ++i) {
        const QString numero = ProximosNumeros({}, serie, "recpag", 1).first();
        if (!ocupadas.contains(numero.toUpper())) return numero;
    }
    throw Erro("não há número livre na série " + serie);
}

}  // namespace

TGrupos::TGrupos(const QString& origem, const TSql& entram)
    : trocas_("grupos", "(vindo varchar(40) primary key, aqui varchar(40)) engine=MyISAM") {
    const TSql chegam{"? where ?", Identificador(origem), TSql(Agrupado).E(entram)};
    const QStringList vindos = LeSql({"select distinct ? from ? order by 1", Grupo, chegam}).Textos();
    if (vindos.isEmpty()) return;

    QSet<QString> emUso;
    QMultiMap<QString, QString> dosGemeos;
    for (const QString tabela : {"recpag", "hstconta"}) {
        Junta(emUso, tabela);
        for (const TLinha& par :
             LeSql({"select distinct vindo,? from (select ? vindo,id_titulo from ? where ?) c join ? "
                    "using (id_titulo) where ?",
                    Grupo, Grupo, Identificador(origem), Agrupado, Identificador(tabela), Agrupado})) {
            // A twin whose reference is of another series does not count, so a group stays in its
            // own series.
            if (Serie(par[0].Texto()) == Serie(par[1].Texto()))
                dosGemeos.insert(par[0].Texto().toUpper(), par[1].Texto());
        }
    }
    // What arrives counts as taken too, even in rows that do not enter, so that a fresh number
    // cannot merge two groups.
    QSet<QString> ocupadas = emUso;
    Junta(ocupadas, origem);

    QSet<QString> herdadas;
    std::vector<TSql> trocas;
    for (const QString& vindo : vindos) {
        QString aqui = dosGemeos.value(vindo.toUpper());
        // Twins of two arriving groups may share one reference here. The first group in order
        // inherits it, and the next one goes on as if it had no twins.
        if (aqui.isEmpty() || herdadas.contains(aqui)) {
            if (!emUso.contains(vindo.toUpper())) continue;
            aqui = Nova(Serie(vindo), ocupadas);
        }
        herdadas << aqui;
        if (aqui != vindo) trocas.push_back({"(?,?)", vindo, aqui});
    }
    for (const std::span<TSql> lote : EmLotes<TSql>(trocas, 2000)) GravaSql({"insert into grupos values ?", lote});
}

// Only the part before the brace is exchanged: with RT-15 mapped to RT-40, `RT-15{2}` becomes
// `RT-40{2}`. Rows without an entry keep what they have.
TSql TGrupos::Referencia() const {
    return {
        "coalesce((select concat(aqui,substring(documentoauxiliar,char_length(vindo)+1)) from grupos where vindo=?),"
        "documentoauxiliar)",
        Grupo};
}

}  // namespace torvic
