#pragma once

#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/painel_de_linhas.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {

/// Simulates, prints and settles the custody of the marked titles, or of the open ones from the current to the last.
class TPainelCustodia : public TPainelDeLinhas {
public:
    explicit TPainelCustodia(TMesaDeContas& mesa);

private:
    void MontaTela();
    bool DeRecebidos() const { return mesa_.TipoAtual() == TTipoTitulo::Recebido; }
    void CustodiaClick();
    std::vector<TTitulo> TitulosEscolhidos();
    /// One row per title, with the values of the simulation if there is one.
    void Lista();

    TCustodia Digitada() const;
    void SigaCustodiaClick();
    void AtualizaBotoes();
    void PreviewCustodiaClick();
    bool ConfirmaExecucao() override;
    QString Executa() override;

    std::vector<TTitulo> titulos_;
    std::optional<TCustodia> simulada_;
    TData hoje_;

    TEditData* const data_ = new TEditData;
    TEditNumero* const taxa_ = new TEditNumero({.Largura = 14});
    TCombo* const conta_ = new TCombo;
    TCombo* const forma_ = new TCombo;
    QLabel* const bruto_ = Total("CustodiaTotal");
    QLabel* const liquido_ = Total("CustodiaLiquido");
    QLabel* const perda_ = Total("CustodiaPerda");
    TGauge* const evolucao_ = new TGauge;
    QAbstractButton* preview_ = nullptr;
};

}  // namespace torvic
