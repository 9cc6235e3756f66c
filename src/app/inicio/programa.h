#pragma once

#include <QStringList>
#include <memory>
#include <optional>

#include "app/menu/menu_principal.h"

/// The order in which the program comes up and goes down.
namespace torvic {

struct TOpcoesInicio {
    /// `--pasta DIR`
    QString Pasta;
    /// `--rede`: asks where the database is before connecting.
    bool ConfigurarRede = false;
    /// `--help`, `--version`
    bool Ajuda = false, Versao = false;
    /// Whatever else was given. Any of these forces the full structuring pass; "BUSCA" first leaves right after it.
    QStringList Parametros;
};

/// Throws `TErro` for an option that is unknown or lacks its value.
TOpcoesInicio LeOpcoes(const QStringList& argumentos);

/// Answers on the terminal a command line that asks for the help or the version, or is wrong, and gives the exit code.
/// Nothing when the program is to start. Needs no display.
std::optional<int> RespondeNoTerminal(const QStringList& argumentos);

/// Advances the splash, under a new caption.
using TEtapa = std::function<void(const QString& titulo)>;

/// From the splash to the login. `ligaBanco` must leave `TcDb` connected. Null when there is nothing more to do.
std::unique_ptr<TMenuPrincipal> AbrePrograma(const QStringList& parametros,
                                             const std::function<void(const TEtapa&)>& ligaBanco);

/// A whole run. Returns the process's exit code.
int ExecutaPrograma(const QStringList& argumentos);

}  // namespace torvic
