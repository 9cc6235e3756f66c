/*
 * Keeps the days of the time clock in step with a change of someone's hours. `MontaDiasPassados`
 * must run before the change is saved, because `MontaArquivoPonto` reads the hours and the
 * punching flag from `vendedor`. `EsqueceDiasPrevistos` then clears the days from today on, for a
 * later `MontaArquivoPonto` to fill.
 */
#include "common/pessoal/ponto.h"

#include "common/pessoal/pessoal.h"
#include "db/acesso/pesquisa.h"

namespace torvic {
namespace {

/// The columns with what somebody punched on a day, or a colleague corrected.
QStringList BatidasECorrecoes() {
    QStringList colunas;
    for (const QString& batida : Batidas) colunas << batida << "correcao" + batida;
    return colunas;
}

}  // namespace

TSql DiaEmBranco() {
    const QStringList horas = QStringList{"horaextraprevistainicio", "horaextraprevistafim"} + BatidasECorrecoes();
    // `coalesce` is null only if all these columns are, so a punch at midnight still counts as
    // one.
    return {"coalesce(?) is null and coalesce(motivo,'')='' and coalesce(ocorrencia,'')=''", Identificadores(horas)};
}

void MontaDiasPassados(const QString& apelido, bool comeca, TData hoje) {
    const TData ontem = hoje - 1, limite = ontem - 366;
    const TSql passados{"usuario=? and data between ? and ?", apelido, limite, ontem};
    // Whoever has never punched has no days yet.
    const TSql desde{
        "select min(dia) from (select min(data) dia from ponto where ? union all "
        "select greatest(date(inclusao),?) from vendedor where apelido=? and registrapontoeletronico='S') dias",
        passados, limite, apelido};
    // The earliest existing row or the date of registration, whichever comes first, but not before
    // `limite`. With neither, the date is empty and nothing is built.
    const TData primeiro = comeca ? limite : LeSql(desde).Valor().Data();
    // For someone registered today, `primeiro` is after `ontem`; without this test
    // `MontaArquivoPonto` would build today's row.
    if (!primeiro.Vazia() && primeiro <= ontem) MontaArquivoPonto(apelido, primeiro, ontem);
    if (!comeca) return;
    // Zero is not null, so later calls of `MontaArquivoPonto` leave these days without hours owed.
    GravaSql(
        {"update ponto set entradaprevistaturnoum=0,saidaprevistaturnoum=0,entradaprevistaturnodois=0,"
         "saidaprevistaturnodois=0 where ? and ?",
         passados, SemHorarioPrevisto});
}

void EsqueceDiasPrevistos(const QString& apelido) {
    GravaSql({"delete from ponto where usuario=? and data>=curdate() and ?", apelido, DiaEmBranco()});
    // Rows that survive the deletion because of a note lose only their expected times.
    GravaSql(
        {"update ponto set entradaprevistaturnoum=null,saidaprevistaturnoum=null,entradaprevistaturnodois=null,"
         "saidaprevistaturnodois=null where usuario=? and data>=curdate() and coalesce(?) is null",
         apelido, Identificadores(BatidasECorrecoes())});
}

}  // namespace torvic
