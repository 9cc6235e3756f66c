#pragma once

#include <QDateTime>
#include <QString>
#include <optional>
#include <string_view>

#include <QStringList>
#include "base/data.h"
#include "base/erro.h"
#include "base/moeda.h"

// The base types as Qt sees them.

namespace torvic {

inline QString ParaQt(std::string_view utf8) {
    return QString::fromUtf8(utf8.data(), static_cast<qsizetype>(utf8.size()));
}

/// The invalid QDate stands for no date.
QDate ParaQt(TData data);
TData DeQt(QDate data);

/// throw Erro("Arquivo " + nome + " não encontrado.");
inline TErro Erro(const QString& texto) {
    return TErro(texto.toStdString());
}

/// Without regard to case, as the database compares names.
inline bool Iguais(const QString& a, const QString& b) {
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

/// Without case and accents: what a search compares.
QString ParaBusca(const QString& texto);
/// `ParaBusca` of a name without its outer blanks: the key under which names are gathered.
inline QString ChaveDoNome(const QString& nome) {
    return ParaBusca(nome.trimmed());
}

/// Without apostrophes either, as `NomeComo` seeks a name in a table: SANT'ANA is registered as SANTANA.
inline QString NomeParaBusca(const QString& nome) {
    return ParaBusca(nome).remove('\'');
}

QString Digitos(const QString& texto);
bool TemDigitos(const QString& texto);

/// With its lines ended as text columns hold them.
inline QString ComCrLf(QString texto) {
    return texto.replace('\n', "\r\n");
}

/// Joins the texts that are not blank.
QString JuntaPreenchidos(QStringList textos, const QString& separador = "   ·   ");

/// "A, B e mais 3": the first ones, and how many more there are.
QString OsPrimeiros(const QStringList& itens, qsizetype quantos = 1);

/// As few texts as say it all, each of which begins with `inicio` and is short enough for a window.
QStringList EmPaginas(const QString& inicio, const QStringList& linhas);

/// The position of the first character that Windows-1252 lacks, or -1.
qsizetype ForaDoCp1252(const QString& texto);

/// "15/03/2024", "09:05:30", "15/03/2024 09:05:30"; empty for no date.
QString Texto(TData data);
QString Texto(THora hora);
QString Texto(TDataHora momento);
/// "1234,5": a number as a field reads as text.
QString Texto(TMoeda valor);
QString TextoReal(double valor);
/// "1.234,50"
QString Formatada(TMoeda valor, int casas = 2);

/// The mask of an amount in a grid or a listing.
inline constexpr char MascaraMoeda[] = "#,##0.00";

/// Formats by a mask such as "#,##0.00", "000" or "0.0## %": "0" is a digit that always shows, "#" one that may, ","
/// asks for thousands, "." is the decimal place and the rest is copied. Up to three sections, separated by ";", serve
/// positive, negative and zero. The result is Brazilian, with halves rounded away from zero.
QString FormataNumero(const QString& mascara, TMoeda valor);
QString FormataReal(const QString& mascara, double valor);
/// Formats by d, dd, ddd, dddd, m, mm, mmm, mmmm, yy, yyyy, h, hh, n, nn, s, ss; "mm" after an hour is the minutes.
QString FormataData(const QString& mascara, TDataHora momento);
inline QString FormataData(const QString& mascara, TData data) {
    return FormataData(mascara, TDataHora{data, {}});
}

}  // namespace torvic
