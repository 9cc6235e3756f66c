#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

/// The firm's companies and branches, with the address, heading and logo that slips and reports print.
class TTabelaEmpresa : public TCadastro {
public:
    TTabelaEmpresa();

    /// Opens the table for a user who may see it, and waits.
    static void EditarEmpresa();

private:
    void Mudou() override;
};

}  // namespace torvic
