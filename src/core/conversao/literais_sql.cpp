/*
 * Turns texts and numbers of the user interface into bound SQL values: the statement gets a "?"
 * and the typed value travels beside it, so no quoting happens here.
 */
#include "core/conversao/literais_sql.h"

#include "core/conversao/datas.h"
#include "core/conversao/numeros.h"
#include "core/conversao/textos.h"

namespace torvic {
namespace {

TData DataOuNenhuma(const QString& texto) {
    // The first two characters are the day. "00/00/0000" and an empty mask both give 0 there, so
    // they become an empty date without being parsed.
    return TextoParaInteiro(SoNumeros(texto.left(2))) > 0 ? TextoParaData(texto) : TData{};
}

}  // namespace

TSql AspasSql(const QString& texto) {
    return {"?", texto};
}

TSql RealParaTextoSql(double valor) {
    // The trip through text rounds to 15 significant digits, and infinity or NaN, whose text is no
    // number, becomes 0.
    return {"?", RealDoTexto(RealParaTexto(valor)).value_or(0)};
}

TSql DataSql(const QString& data) {
    return {"?", DataOuNenhuma(data)};
}

TSql DataHoraSql(const QString& dataHora) {
    const QString texto = Apara(dataHora);
    // The time is all that follows the first blank, which is why leading blanks must be gone
    // before.
    return {"?", TDataHora{DataOuNenhuma(texto), TextoParaHora(texto.section(' ', 1))}};
}

TSql HoraSql(const QString& hora) {
    const std::optional<THora> lida = THora::DeTexto(hora.toStdString());
    if (lida) return AspasSql(HoraTexto(*lida).chopped(3));
    // For a text that is no time: a first character that is blank or ":" means an unfilled mask
    // and gives null; otherwise the first five characters go as typed.
    return Apara(hora.left(1)).isEmpty() || hora.startsWith(':') ? TSql("null") : AspasSql(hora.left(5));
}

}  // namespace torvic
