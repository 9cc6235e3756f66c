/*
 * Converts a layout between its stored text, one line per field, and a TLeiauteTxt, and keeps that
 * text in the first row of `migratxt`. Reading and writing both pick the row by lowest recno, so
 * the layouts share one row, each in its own column. Texto and DeTexto must agree on the format.
 */
#include "common/tabelas/leiaute_txt.h"

#include <QRegularExpression>

#include "core/conversao/numeros.h"
#include "db/acesso/comandos.h"
#include "platform/sql/blob.h"

namespace torvic {

QString TCampoTxt::Texto() const {
    // The number labelled "Fim" is Comprimento, and DeTexto reads it back as such. A name too long
    // for the 27 places is not cut.
    return ('(' + Coluna + ')').leftJustified(27) + "[Ini=" + ZerosEsquerda(Inicio, 3) +
           " Fim=" + ZerosEsquerda(Comprimento, 3) + ']';
}

TLeiauteTxt TLeiauteTxt::DeTexto(const QString& texto) {
    static const QRegularExpression descarte(R"(^descartar\[(.*)\])");
    // Both numbers need exactly three digits. The pattern is not tied to the line's end, so the
    // "\r" left by splitting at "\n" does no harm.
    static const QRegularExpression campo(R"(^\((.+?)\) *\[Ini=(\d{3}) Fim=(\d{3}))");
    TLeiauteTxt leiaute;
    for (const QString& linha : texto.split('\n')) {
        if (const auto achado = descarte.match(linha); achado.hasMatch()) {
            leiaute.Descartar = achado.captured(1).trimmed();
        } else if (const auto partes = campo.match(linha); partes.hasMatch()) {
            leiaute.Campos.push_back(
                {partes.captured(1).trimmed().toLower(), partes.captured(2).toInt(), partes.captured(3).toInt()});
        }
    }
    return leiaute;
}

QString TLeiauteTxt::Texto() const {
    QString texto = Descartar.isEmpty() ? QString() : "descartar[" + Descartar + "]\r\n";
    for (const TCampoTxt& campo : Campos) texto += campo.Texto() + "\r\n";
    return texto;
}

TLeiauteTxt LeLeiauteTxt(const QString& destino) {
    return TLeiauteTxt::DeTexto(
        LeSql({"select ? from migratxt order by recno limit 1", Identificador(destino)}).Valor().Texto());
}

void GravaLeiauteTxt(const QString& destino, const TLeiauteTxt& leiaute) {
    const QByteArray bytes = ParaBlob(leiaute.Texto());
    if (GravaSql({"update migratxt set ?=? order by recno limit 1", Identificador(destino), bytes}) == 0) {
        GravaSql({"insert into migratxt (?) values (?)", Identificador(destino), bytes});
    }
}

}  // namespace torvic
