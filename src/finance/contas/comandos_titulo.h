#pragma once

#include "finance/contas/dados/arq_pr.h"

namespace torvic {

/// The commands that enter, change, settle and mark the current title. It ties itself to their buttons.
class TComandosTitulo {
public:
    TComandosTitulo(TMesaDeContas& mesa, TArqPr& arqPr);

private:
    struct TMovimento {
        TTipoTitulo Destino;
        const char* Operacao;
        const char* Parte;
        bool ComRegras = true;
    };

    void IncluirClick();
    void GravarClick();
    void CancelarClick();
    void ExcluirClick();
    void PerdidoClick();
    void AtivarPerdidoClick();
    void BtNaoPagarClick();
    void BtAtivarNaoPagarClick();
    void ConciliarClick();
    void BtRealizarClick();
    void DuploClick();

    /// A question about the title on show, with what goes before it. It names the title where nobody chose it, for that
    /// may have taken the place of one that a colleague deleted.
    bool ConfirmaOTitulo(QStringList textos) const;
    /// Posts the title, which is in edit, under another type. A refused save leaves it as it was stored.
    void Move(const TMovimento& movimento);
    void PreenchePagamento();
    /// Once the mark is taken back, unless the payment was corrected since. The bank may only not have shown it yet.
    void ConfirmaPagamentoDaMarca();
    void AlternaMarca();

    TMesaDeContas& mesa_;
    TArqPr& arqPr_;
    TDataset& dados_;
    /// The payment that a double click on the mark filled in, in this edit.
    std::optional<std::pair<TData, TMoeda>> pagoPelaMarca_;
};

}  // namespace torvic
