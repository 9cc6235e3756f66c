#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

class TPaginaContatos;

/// The registry of prospective clients, which takes the client registry's rights.
class TClientePotencial : public TCadastro {
public:
    TClientePotencial();

    /// Opens it for a user who may see it, asking before it adds an unknown name; see `TCadastro::Edita`.
    static TFichaGravada EditarCliente(const TAberturaCadastro& abertura = {});

private:
    void MontaDados();
    void MontaComplemento();
    void MontaConcorrente();
    void MontaVisitas();
    void MontaComandos();
    TItem Notas(const QString& rotulo, const QString& campo);
    void Amplia(TMemo* memo, const QString& titulo);

    void ProspectarClick();
    void AgendarSigaClick();
    void BtAgendaVisitaClick();
    void BtEmailClick();
    void EsperaClick();
    void ConverterClick();

    void Incluiu() override;
    void Exibiu() override;
    void VaiGravar() override { ConfirmaVendedor(); }
    void VaiExcluir() override;
    void Fechando() override;

    TPaginaContatos* contatos_ = nullptr;
    TDataset visitas_, atividades_;
    /// The commands that the user may give, once the row is stored.
    std::vector<QWidget*> doGravado_;
};

}  // namespace torvic
