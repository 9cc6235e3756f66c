#pragma once

#include "finance/contas/dados/recusas.h"

namespace torvic {

/// What the checks settled for the save. None of it touches the title before the save itself, so that a title which
/// is refused, or fails to be written, stays as it was typed.
struct TDecisoes {
    std::vector<std::pair<QString, TValor>> Campos;
    /// Operation and detail.
    std::vector<std::pair<QString, QString>> Logs;
    /// The new paid value of a title in custody is what the bank credited.
    bool CreditoDoBanco = false;

    void Aplica(TDataset& titulos) const {
        for (const auto& [campo, valor] : Campos) titulos[campo] = valor;
    }
};

/// Checks the title being saved, in order, asking what the firm's settings call for. The first refusal aborts.
/// Without `conferirDigitacao` only the rules that hold for every save run.
TDecisoes RecPagBeforePost(TMesaDeContas& mesa, TData hoje, bool conferirDigitacao);

/// The part of those checks that looks at the client, supplier or member of staff, and offers to register them.
void ConfereParte(TMesaDeContas& mesa);

/// Whether a payable or a receivable may name that title's party: a supplier or referrer, or a client; staff; a
/// reseller.
bool ParteCadastrada(TFamiliaTitulo familia, const TTitulo& titulo);

/// Ends the refusals of a field that a switch made compulsory.
inline const QString PodeDefinirNaConfig =
    "você pode definir em [Utilitários + Config] se esse campo deve continuar sendo obrigatório.";

}  // namespace torvic
