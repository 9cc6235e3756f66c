#pragma once

#include "finance/contas/mesa.h"

namespace torvic {

/// The buttons that hand titles to another window: receipt, commission, multiple write-off, NFS-e, the title's PDF
/// and its linked documents.
class TAcoesVinculadas final : public TOperacaoDeContas, private TObservador {
public:
    explicit TAcoesVinculadas(TMesaDeContas& mesa);
    ~TAcoesVinculadas() override;

private:
    void BtReciboClick();
    void ComissaoClick();
    void BtBaixaMultiplaClick();
    void BtNfeServicoClick();
    void NewUploadClick();
    void NewLupaClick();
    void BtVinculadoClick();

    /// Refuses when the list is empty.
    TTitulo TituloEscolhido();
    QString DocFtp();

    void DadosMudaram(TMudanca, TCampo*) override;
    void DadosDestruidos() override { observado_ = nullptr; }

    TMesaDeContas& mesa_;
    TDataset* observado_;
};

}  // namespace torvic
