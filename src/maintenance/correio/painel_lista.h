#pragma once

#include "common/sessao/alcance_em_dia.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Adds an address to those of a field, after a ";".
void AcrescentaEndereco(TMemo* campo, const QString& endereco);

/// Finds addresses in the registries, and hands them to the composer's two fields.
class TPainelListaEmail : public TPainelFlutuante {
public:
    TPainelListaEmail(TForm* form, TMemo* destino, TMemo* copia);

    /// Opens on the clients.
    void Abre();

private:
    struct TCadastro;

    QWidget* BotoesDeTransferencia(TDataset& origem, const QString& deQuem);
    void BtTipoClick(const TCadastro& cadastro);
    void Pesquisa();
    void ListaContatos();

    static const TCadastro Cadastros[];

    TMemo* destino_;
    TMemo* copia_;
    const TCadastro* cadastro_ = nullptr;
    TDataset Lista, Contato;
    TEdit* NomePesquisa = new TEdit({.Maiusculas = true});
    TGrade* GradeLista = new TGrade;
    QWidget* PnContatos = nullptr;
    TAlcanceEmDia alcance_{*this, [this] { Pesquisa(); }};
};

}  // namespace torvic
