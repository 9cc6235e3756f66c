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
    /// What the user has seen of the activity by now.
    void AnotaLidos();

    TEditData* const fim_ = new TEditData(TFormatoData::DataHora);
    TEditData* const DbRetorno = new TEditData(TFormatoData::DataHora);
    TMemo* const dadosConclusao_ = new TMemo({.Linhas = 8});
    std::vector<TAndamentoLido> lidos_;
    QString solucaoLida_;
    bool concluindo_ = false;
    /// What `DbRetorno` showed of the stored row.
    QString retornoLido_;
};

}  // namespace torvic
