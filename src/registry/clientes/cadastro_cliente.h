#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

class TPaginaContatos;
class TPaginaDocumentos;

class TCadastroCliente : public TCadastro {
public:
    TCadastroCliente();

    /// Opens the registry for a user who may see it; see `TCadastro::Edita`.
    static TFichaGravada EditarCliente(const TAberturaCadastro& abertura = {});

private:
    void MontaDados();
    void MontaCobranca();
    void MontaComplemento();
    void MontaImpressos();
    void CopiaEnderecoClick();
    void OfereceNovoEndereco();

    void Incluiu() override;
    void Exibiu() override;
    void VaiGravar() override;
    void VaiExcluir() override;
    void Fechando() override;

    /// The main address that this edit last copied into the billing one, or was not to copy.
    std::vector<std::pair<QString, QString>> copiado_;
    QToolButton* contrato_ = nullptr;
    TPaginaContatos* contatos_ = nullptr;
    /// Null without the FTP account.
    TPaginaDocumentos* documentos_ = nullptr;
};

}  // namespace torvic
