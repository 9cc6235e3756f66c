#pragma once

#include <QString>

#include <vector>

/// The layouts of fixed-width text files, kept in the columns `cliente`, `estoque` and `fornecedor` of `migratxt`.
namespace torvic {

struct TCampoTxt {
    /// In lower case.
    QString Coluna;
    /// From 1, in three digits; 0 for a column not yet placed.
    int Inicio = 0;
    int Comprimento = 0;

    /// "(nome)                     [Ini=001 Fim=040]", as it is stored and listed.
    QString Texto() const;
};

struct TLeiauteTxt {
    /// The beginnings of the lines to skip, separated by commas.
    QString Descartar;
    std::vector<TCampoTxt> Campos;

    /// Lines that are neither a field nor the discard line are ignored.
    static TLeiauteTxt DeTexto(const QString& texto);
    QString Texto() const;
};

/// `destino` is the column of `migratxt`. Empty while none was stored.
TLeiauteTxt LeLeiauteTxt(const QString& destino);
void GravaLeiauteTxt(const QString& destino, const TLeiauteTxt& leiaute);

}  // namespace torvic
