#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

class TCadastroCliente : public TCadastro {
public:
    TCadastroCliente();

    /// Opens the registry for a user who may see it; see `TCadastro::Edita`.
    static void EditarCliente(const TAberturaCadastro& abertura = {});

private:
    void MontaDados();
    void MontaCobranca();
    void MontaComplemento();
    void MontaContatos();
    void CopiaEnderecoClick();

    void Incluiu() override;
    void Exibiu() override;
    void VaiGravar() override;
    void Fechando() override;

    TDataset contatos_;
    QWidget* paginaContatos_ = nullptr;
    QWidget* contrato_ = nullptr;
};

/// The columns in which a client's contacts are shown.
std::vector<TColunaGrade> ColunasDeContatos();

}  // namespace torvic
