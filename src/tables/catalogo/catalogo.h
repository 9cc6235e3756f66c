#pragma once

#include <map>

#include "tables/catalogo/entrada.h"

namespace torvic {

/// Every reference table and every way of opening one.
class TCatalogoTabelas {
public:
    /// From the texts of files, by name. Throws `TErro`, with file and line, at the first mistake.
    explicit TCatalogoTabelas(const std::map<QString, QString>& arquivos);

    const std::vector<TEntradaTabela>& Entradas() const { return entradas_; }
    const std::map<QString, TFichaTabela>& Fichas() const { return fichas_; }

    // These throw `TErro` when there is none.
    const TEntradaTabela& Entrada(const QString& metodo) const;
    const TFichaTabela& Ficha(const QString& nome) const;

    // These give null when there is none.
    const TEntradaTabela* Variante(const QString& metodo, const QString& argumento) const;
    const TEntradaTabela* EntradaPorNome(const QString& nome) const;
    const TEntradaTabela* EntradaDoDocumento(const QString& tipo) const;

private:
    std::vector<TEntradaTabela> entradas_;
    std::map<QString, TFichaTabela> fichas_;
};

/// The catalogue compiled into the program, read on first use.
const TCatalogoTabelas& CatalogoTabelas();

}  // namespace torvic
