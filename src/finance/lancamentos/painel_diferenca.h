#pragma once

#include "finance/contas/painel_de_contas.h"
#include "finance/lancamentos/diferenca.h"
#include "platform/widgets/controles.h"

namespace torvic {

/// Asks where the difference between the expected and the paid value goes, and then finishes the save that it stopped.
class TPainelDiferenca : public TPainelDeContas {
public:
    explicit TPainelDiferenca(TMesaDeContas& mesa);

private:
    void Diferenca(TMoeda valor);
    void Abandona() override;
    TTipoTitulo TipoEscolhido() const;
    void MudouTipo();
    void ListaAoEntrar(TEdit* edit, const QString& tabela, QWidget* proximo);
    TDestinoDaDiferenca Destino() const;
    void SigaDiferencaClick();
    void GravaComOTitulo(const TLancamentoDaDiferenca& lancamento);

    QLabel* const dfDiferenca_ = Legenda();
    TRadio* const tipo_;
    TEdit* const dfPrincipal_ = new TEdit({.Tamanho = 40});
    TEdit* const dfSecundario_ = new TEdit({.Tamanho = 40});
    TCombo* const dfTipoLancamento_ = new TCombo({.Itens = Lancamento::Todos});
    TCombo* const dfContaCorrente_ = new TCombo;
    TEditData* const dfDataVencimento_ = new TEditData;
};

}  // namespace torvic
