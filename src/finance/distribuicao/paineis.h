#pragma once

#include "finance/distribuicao/painel_de_partes.h"

namespace torvic {

/// Replaces the marked titles with others of the same total, or undoes that.
class TPainelDistribuicao : public TPainelDePartes {
public:
    explicit TPainelDistribuicao(TMesaDeContas& mesa);

private:
    void Inicia() override;
    bool ConfirmaExecucao() override;
    QString Executa() override;
    TTitulo Proposta() const override;
    std::span<const TTitulo> Origens() const override { return origens_; }

    /// As they were when the panel opened, the current title first.
    std::vector<TTitulo> origens_;
};

/// Shares the current title among result centres, or undoes that.
class TPainelRateio : public TPainelDePartes {
public:
    explicit TPainelRateio(TMesaDeContas& mesa);

private:
    void Inicia() override;
    QString Executa() override;
};

}  // namespace torvic
