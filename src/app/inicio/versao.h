#pragma once

#include <QString>
#include <optional>

#include "maintenance/integridade/indexacao.h"

namespace torvic {

struct TEstadoInicial {
    /// The versions recorded by the last passes of this workstation and of the network; empty when there was none.
    QString VersaoLocal;
    QString VersaoRede;
    /// The firm's data is on another computer.
    bool Estacao = false;
    bool Forcada = false;
    /// A pass has ended well in this program folder.
    bool Marcador = false;
    /// The workstation's or the network's tables last followed other declarations than this program's.
    bool LocalMudou = false;
    bool RedeMudou = false;
};

/// The pass that a start calls for, if any. A workstation leaves the shared tables to the server, unless nobody has
/// structured them yet.
std::optional<TRotinaIndexa> PassagemDoInicio(const TEstadoInicial& estado);

/// Runs that pass, unattended.
void CheckConfiguracaoInicial(bool forcada);

/// On a workstation that was upgraded before its server, says that the server comes first.
void AvisaServidorAntigo();

}  // namespace torvic
