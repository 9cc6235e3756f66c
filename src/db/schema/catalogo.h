#pragma once

#include <QHash>
#include <QString>
#include <QStringList>
#include <vector>

#include "db/schema/tabela_catalogo.h"

/// The declaration of every table and the order of the structuring passes, as plain data. The format of the files is
/// described in docs/schema.md.
namespace torvic {

class TCatalogo {
public:
    /// Throws `TErro`, naming file and line, at the first mistake.
    TCatalogo(const std::vector<TArquivoCatalogo>& tabelas, const TArquivoCatalogo& passagens);

    const std::vector<TTabelaCatalogo>& Tabelas() const { return tabelas_; }

    /// By name ("marca"), by the name stored on this workstation ("marcaa0") or by method ("CriaTmpMarca"), in any
    /// case. Null when there is none.
    const TTabelaCatalogo* Procura(const QString& nome) const;

    /// The tables of a pass in their order: "maq", "tmp", or "rede " and a family. Empty for an unknown pass.
    std::vector<const TTabelaCatalogo*> Passagem(const QString& nome) const;

private:
    void ConfereReferencias() const;
    void LePassagens(const TArquivoCatalogo& arquivo);

    std::vector<TTabelaCatalogo> tabelas_;
    QHash<QString, std::size_t> posicoes_;
    QHash<QString, QStringList> passagens_;
};

/// The catalogue compiled into the program, read on first use.
const TCatalogo& Catalogo();

}  // namespace torvic
