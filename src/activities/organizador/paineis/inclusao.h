#pragma once

#include "activities/organizador/paineis/destinatarios.h"
#include "core/janelas/alteracoes.h"
#include "core/navegacao.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Opens a new activity.
class TInclusaoDeAtividade : public TPainelFlutuante {
public:
    explicit TInclusaoDeAtividade(TForm* janela);

    /// Shows the panel, cleared; one that is already open keeps its texts.
    void IncluirClick();
    /// Closes it, after asking about what was typed; abandons the event when the user would rather go on.
    void Abandona();
    /// With the new activity's number.
    TEvento<const QString&> AoIncluir;

private:
    void MontaCampos();
    void LigaPesquisas();
    void LigaEnter();
    void CarregaPrioridades();
    void CarregaEquipe();

    void EscolheNaFicha(bool potencial);
    void PropoeContato(const QString& nome, const QString& contato);
    /// Of the client of that name who was chosen, or else in use.
    QString EmpresaDoCliente(const QString& nome) const;
    void IncluirClienteExit();
    void IncluirResponsavelChange();
    void IncluirProblemaChange();
    void SigaInclusaoClick();

    TEdit* const IncluirCliente = new TEdit({.Tamanho = 60, .Maiusculas = true});
    TCheck* const CkPrivado = new TCheck("Privado - Apenas envolvidos");
    TEdit* const incluirContato_ = new TEdit({.Tamanho = 40});
    TCombo* const incluirPrioridade_ = new TCombo;
    TEdit* const incluirProblema_ = new TEdit({.Tamanho = 100});
    TEdit* const incluirAssunto_ = new TEdit({.Tamanho = 100});
    TEditData* const incluirPrazo_ = new TEditData(TFormatoData::DataHora);
    TEditNumero* const incluirValor_ = new TEditNumero;
    TMemo* const incluirDescricaoProblema_ = new TMemo({.Linhas = 5});
    TCombo* const incluirResponsavel_ = new TCombo;
    TDestinatariosDaAtividade* const PgDistribuir = new TDestinatariosDaAtividade(Rodape());
    bool clienteObrigatorio_ = false;
    TClienteEscolhido escolhido_;
    /// By a registry, and of whom.
    std::pair<QString, QString> contatoProposto_;
    /// The party that last passed its checks.
    QString conferido_;
    /// It was in a registry then.
    bool cadastrado_ = false;
    /// Which client that is, or was just chosen; 0 for whoever is none.
    qint64 idCliente_ = 0;
    TRetrato retrato_;
};

}  // namespace torvic
