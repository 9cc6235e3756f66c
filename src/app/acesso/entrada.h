#pragma once

#include <QString>

/// What happens between an accepted password and the menu, and on the way back.
namespace torvic {

/// With which password the user got in.
enum class TEntrada { SenhaPropria, PrimeiraSenha, SenhaMestra };

/// Loads the user's data, rights, settings and companies, and records the access. When it fails, nobody is logged in.
void EntraNoSistema(const QString& apelido, TEntrada entrada);

/// Forgets the user and, if the server answers, records the log-off. Does nothing while nobody is logged in.
void SaiDoSistema();

/// Reads the firm's logo into `Variaveis.LogoEmpresa` and writes the picture files that printed forms use.
void CarregaLogomarca();

}  // namespace torvic
