#pragma once

#include <QString>
#include <functional>

namespace torvic {

/// The windows that the start needs from the layers above. Any may be empty.
struct TJanelasDoInicio {
    /// Told of each step, with the caption for the splash window.
    std::function<void(const QString& titulo)> Etapa = {};
    /// Opens the location form and waits.
    std::function<void()> ConfigMySql = {};
    /// Says why this computer's server does not start, and waits.
    std::function<void(const QString& motivo)> AtivacaoMySql = {};
};

/// Brings the database up from the files of the program folder: installs and starts this computer's server when need
/// be, and connects `TcDb`. In an empty folder it asks nothing. A failure is shown, and then the start is abandoned
/// (`TAborto`) or the program ends. `LiberaBanco` undoes it.
void RotinaMySql(const TJanelasDoInicio& janelas = {});

/// The message for a server that a workstation cannot reach. `codigo` tells the place of the failure to the support,
/// and `conselho` ends the steps to take.
void MostraErroDeRede(const QString& codigo, const QString& endereco, const QString& erro,
                      const QString& conselho = {});

}  // namespace torvic
