#pragma once

#include <vector>

#include "db/schema/tabela_catalogo.h"

/// The syntax of the catalogue files. `TCatalogo` is the only caller.
namespace torvic {

/// A line with its continuations joined to it.
struct TLinhaCatalogo {
    QString Texto;
    bool NaMargem = false;
    /// "file:line".
    QString Origem;
};

[[noreturn]] void FalhaNoCatalogo(const QString& origem, const QString& motivo);

/// The lines of a file, without blank ones and comments.
std::vector<TLinhaCatalogo> LinhasDoCatalogo(const TArquivoCatalogo& arquivo);

/// The entries of all files, with `like` resolved and the short steps spelled out as statements.
std::vector<TTabelaCatalogo> LeTabelasDoCatalogo(const std::vector<TArquivoCatalogo>& arquivos);

}  // namespace torvic
