#pragma once

#include "activities/dados/equipe.h"
#include "activities/organizador/paineis/destinatarios.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Opens a new activity.
class TInclusaoDeAtividade : public TPainelFlutuante {
public:
    TInclusaoDeAtividade(TForm* janela, const TEquipeDeAtividades& equipe);

    /// Shows the panel, cleared; one that is already open keeps its texts.
    void IncluirClick();
    TEvento<> AoIncluir;

private:
    void MontaCampos();
    void LigaPesquisas();
    void LigaEnter();
    void CarregaPrioridades();

    void EscolheNaFicha(bool potencial);
    void IncluirClienteExit();
    void IncluirResponsavelChange();
    void IncluirProblemaChange();
    void SigaInclusaoClick();

    TEdit* const cliente_ = new TEdit({.Tamanho = 60, .Maiusculas = true});
    TCheck* const privado_ = new TCheck("Privado - Apenas envolvidos");
    TEdit* const contato_ = new TEdit({.Tamanho = 40});
    TCombo* const prioridade_ = new TCombo;
    TEdit* const problema_ = new TEdit({.Tamanho = 100});
    TEdit* const assunto_ = new TEdit({.Tamanho = 100});
    TEditData* const prazo_ = new TEditData(TFormatoData::DataHora);
    TEditNumero* const valor_ = new TEditNumero;
    TMemo* const descricao_ = new TMemo({.Linhas = 5});
    TCombo* const responsavel_;
    TDestinatariosDaAtividade* const copias_;
    bool clienteObrigatorio_ = false;
    /// The party that last passed its checks.
    QString conferido_;
};

}  // namespace torvic
