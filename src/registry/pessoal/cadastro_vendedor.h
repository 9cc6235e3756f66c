#pragma once

#include "registry/base/cadastro.h"

namespace torvic {

class TListaDeResponsabilidades;
class TPaginaDireitos;

/// The staff, among them the users of the program, with their passwords and rights.
class TCadastroVendedor : public TCadastro {
public:
    TCadastroVendedor();

    /// Opens the registry for a user who may see it or who administers users; see `TCadastro::Edita`.
    static TFichaGravada EditarFuncionario(const TAberturaCadastro& abertura = {});

private:
    void MontaDados();
    TItem MontaDepartamento();
    void MontaHorario();
    void MontaAcesso();
    void EntraNaPagina();
    void TirarSenhaClick();
    void ExibeDepartamento();
    void ExibeVisiveis();

    void Incluiu() override;
    void Exibiu() override;
    void VaiGravar() override;
    void Mudou() override;

    TEdit* departamento_ = nullptr;
    TListaMarcavel* visiveis_ = nullptr;
    QString visiveisLidas_;
    TListaDeResponsabilidades* responsabilidades_ = nullptr;
    QLabel* situacao_ = nullptr;
    QPushButton* tirarSenha_ = nullptr;
    bool demitindo_ = false;
    bool ausentando_ = false;
    /// The day since when somebody had been away who is taken back under the former admission.
    TData voltaDe_;
    bool perdeSenha_ = false;
    /// Only for those who administer users.
    TPaginaDireitos* direitos_ = nullptr;
};

}  // namespace torvic
