#pragma once

#include "finance/contas/dados/arq_pr.h"
#include "platform/widgets/controles.h"

namespace torvic {

/// The fields of the current title that have no column in the grid.
class TRodapeTitulo : public QFrame {
public:
    /// `botoes` stand under the fields.
    TRodapeTitulo(TMesaDeContas& mesa, TArqPr& arqPr, QWidget* botoes);

    void AplicaVisao();
    /// What nobody types in gives its line to the list when the window is low.
    void MostraSoLeitura(bool mostra);

private:
    void LigaListas();
    void LigaTabelas();
    void LigaTeclas();
    void SecundarioEntrada();
    /// Under that switch a saved history is only ever added to.
    bool HistoricoIncremental() const;
    void ComplementaHistorico();

    TMesaDeContas& mesa_;
    TArqPr& arqPr_;
    TDataset& dados_;
    TEdit* const ECustoPrincipal;
    TEdit* const ECustoSecundario;
    TEdit* const EformaPagamento;
    TEdit* const EContaCorrente;
    TMemo* const EHistorico;
    TEdit* const ECheque;
    TCombo* const ELancamento;
    std::vector<TEdit*> soLeitura_;
};

}  // namespace torvic
