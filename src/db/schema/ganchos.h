#pragma once

#include <QStringList>

/// The routines that a `hook` step of the catalogue may name.
namespace torvic {

class TConexao;
struct TTabelaCatalogo;

struct TChamadaGancho {
    TConexao& Conexao;
    const TTabelaCatalogo& Tabela;
    QStringList Argumentos;
};

/// Reports a failure by throwing, and is then treated as a failed statement.
using TGancho = void (*)(const TChamadaGancho&);

/// Null for an unknown name.
TGancho ProcuraGancho(const QString& nome);

}  // namespace torvic
