#pragma once

#include "activities/dados/conclusao.h"
#include "activities/organizador/paginas.h"

namespace torvic {

/// Where the responsible gives the solution. Nothing of it reaches the activity before "Siga".
class TConclusaoDeAtividade : public TPainelDaAtividade {
public:
    TConclusaoDeAtividade(TFichaDaAtividade& ficha, TPaginasDaAtividade& paginas);

    /// On the current follow-up; when that and the activity have ended already, only the solution is revised.
    void Abre();

private:
    void DbConcluidoDblClick();
    void SigaConclusaoClick();
    void ReabrirClick();
    /// Whether "Siga" concludes the activity or only revises its solution, and the dates that go with it.
    void ExibeSituacao(bool concluindo);
    /// What the user has seen of the activity by now.
    void AnotaLidos();

    TEditData* const fim_ = new TEditData(TFormatoData::DataHora);
    TEditData* const DbRetorno = new TEditData(TFormatoData::DataHora);
    TMemo* const dadosConclusao_ = new TMemo({.Linhas = 8});
    /// Only for one that was concluded.
    QLabel* const aviso_ = Nota("Siga só grava a solução. Para refazer a atividade, clique em Reabrir.");
    QPushButton* const reabrir_ = Botao("&Reabrir", "refresh", [this] { ReabrirClick(); });
    std::vector<TAndamentoLido> lidos_;
    QString solucaoLida_;
    bool concluindo_ = false;
    /// What `DbRetorno` showed of the stored row.
    QString retornoLido_;
};

}  // namespace torvic
