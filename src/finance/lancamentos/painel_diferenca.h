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
    /// As the panel shows it.
    TDestinoDaDiferenca Destino() const;
    void ConfereDestino() const;
    void SigaDiferencaClick();
    void GravaComOTitulo(const TLancamentoDaDiferenca& lancamento);

    QLabel* const DfDiferenca = Legenda();
    TRadio* const tipo_;
    TEdit* const DfPrincipal = new TEdit({.Tamanho = 40});
    TEdit* const DfSecundario = new TEdit({.Tamanho = 40});
    TCombo* const DfTipoLancamento = new TCombo({.Itens = Lancamento::Todos});
    TCombo* const DfContaCorrente = new TCombo;
    TEditData* const DfDataVencimento = new TEditData;
    /// Nobody dismissed it, and an Esc pressed next is still meant for it.
    bool fechouSozinho_ = false;
};

}  // namespace torvic
