#pragma once

#include <QString>
#include <QStringList>

/// Other programs. None of these goes through a shell, so no argument is ever read as a command.
namespace torvic {

/// Starts a program in the program folder and does not wait for it. False when it cannot be started.
bool IniciaPrograma(const QString& programa, const QStringList& argumentos = {});

/// As `IniciaPrograma`, from a line that the user typed: blanks separate arguments, double quotes keep them together.
/// A line that is as a whole the path of a file is that program, blanks and all.
bool IniciaLinhaComando(const QString& linha);

/// Lets the user run a file that came out of an archive. False when it is missing.
bool TornaExecutavel(const QString& programa);

/// Hands a file to the desktop's own viewer, at `topico` if that viewer knows topics. False when the file is missing or
/// nothing takes it.
bool AbreArquivoNoDesktop(const QString& caminho, const QString& topico = {});

/// Opens a web address in the browser. Anything but http and https is refused.
bool AbreEnderecoWeb(const QString& endereco);

}  // namespace torvic
