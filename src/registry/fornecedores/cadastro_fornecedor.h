#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

class TCadastroFornecedor : public TCadastro {
public:
    TCadastroFornecedor();

    /// Opens the registry for a user who may see it; see `TCadastro::Edita`.
    static TFichaGravada EditarFornecedor(const TAberturaCadastro& abertura = {});

private:
    void Incluiu() override;
};

}  // namespace torvic
