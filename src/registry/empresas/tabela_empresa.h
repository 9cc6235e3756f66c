#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

class TPaginaCertificado;

/// The firm's companies and branches, with the address, heading and logo that slips and reports print.
class TTabelaEmpresa : public TCadastro {
public:
    TTabelaEmpresa();

    /// Opens the table for a user who may see it, and waits.
    static void EditarEmpresa();

private:
    void Exibiu() override;
    void VaiGravar() override;
    void Mudou() override;

    /// Only for those who may change companies.
    TPaginaCertificado* certificado_ = nullptr;
};

}  // namespace torvic
