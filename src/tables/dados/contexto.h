#pragma once

#include <QHash>

#include "platform/dataset/dataset.h"

namespace torvic {

/// Where a table that the catalogue names is kept.
struct TLugarTabela {
    /// With the workstation's code, for a table that has one.
    QString Nome;
    TConexao& Conexao;
};
TLugarTabela LugarDaTabela(const QString& nome);

/// What the names in the catalogue's texts stand for: "descricao" is a column of the row, "main.descricao" one of the
/// main row, "$Moeda" a variable, and "?" what a test found or the user typed.
struct TContextoTabela {
    TDataset* Linha = nullptr;
    TDataset* Principal = nullptr;
    /// The variables that the caller gives: `Argumento`, the owner of a transport document's rows (`VinculoId`,
    /// `VinculoTipo`, `VinculoCarga`, `VinculoDestino`) and, for a listing, the window's caption (`Janela`) and the
    /// filter in force (`Filtro.Ativo`, `Filtro.NAME`).
    QHash<QString, QString> Argumentos;

    /// A null text reads as the empty one. Throws `TErro` for an unknown name.
    TValor Valor(const QString& nome) const;
    /// With each "{name}" replaced.
    QString Texto(const QString& modelo, const QString& achado = {}) const;
    /// The same for a statement, in which each name becomes a value, and "{grid}" a subquery of the rows listed.
    TSql Sql(const QString& modelo, const QString& achado = {}) const;
};

/// Sets a variable ("UltimoKitCodigo") for the rest of the run: the next new row may start from it.
void LembraValor(const QString& variavel, const QString& valor);

}  // namespace torvic
