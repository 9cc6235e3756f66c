#pragma once

#include <map>
#include <optional>

#include "platform/dataset/dataset.h"

namespace torvic {

/// Set by every write of the settings form, and cleared when it opens: the program must then load its settings again.
inline bool ConfiguracaoAlterada = false;

/// The one row of each settings table, with the changes that wait to be saved. This workstation's table is called
/// "configgrl", without its code. Only what was changed here is ever written, so that a row read long ago undoes
/// nobody's work.
class TAjustes {
public:
    /// Opens the tables that most pages use.
    TAjustes();

    /// Opens the table at its first use, deleting the rows beyond the first.
    TDataset& operator[](const QString& tabela);

    /// Has the controls hand over what was typed.
    void Descarrega();
    bool Alterada(const QString& tabela) const;
    /// Counts what is still being typed, too.
    bool HaAlteracoes() const;

    /// Changes a column, to be written by `Grava`.
    static void Define(TCampo& campo, const TValor& valor);
    /// Changes and writes one column, leaving the row's other changes waiting. After a failure it is as it was.
    void DefineAgora(TCampo& campo, const TValor& valor);

    /// Writes and logs all changes, with what `completa` adds to them, or throws and keeps them all waiting. It throws
    /// also when another workstation has changed one of the same fields; saving again then settles it.
    void Grava(const std::function<void()>& completa);
    /// Shows what other workstations have stored meanwhile, unless the table has changes waiting.
    void Rele(const QString& tabela);

    /// A password that was typed and is not yet saved. Only its hash ever reaches the row.
    std::optional<QString> SenhaQuilar;

    /// The passwords that were dropped, because their account has moved to another server, and not typed again.
    std::vector<TCampo*> SenhasPorDigitar() const;

private:
    /// The shortcuts' commands stand in the row of "configgrl" while the form is open, and are stored elsewhere.
    void LeAtalhos();
    void GravaAtalhos();
    void Rele(TDataset& dados);

    std::map<QString, TDataset> tabelas_;
};

}  // namespace torvic
