#pragma once

#include "boleto/titulo.h"
#include "finance/boletos/conta/conta_bancaria.h"

namespace torvic {

/// What an account's slips say about late payment: interest, fine, protest and write-off. The bank charges what was
/// registered, so a slip must not print terms that the account's remittance cannot carry.
class TCondicoesDeCobranca {
public:
    /// Throws a TErro that names the field whose value the remittance would drop or change.
    explicit TCondicoesDeCobranca(const TContaBancaria& conta);

    /// To a title that has its value and due date.
    void Aplica(boleto::TTitulo& titulo) const;

private:
    void AjustaAoCnab400(const TContaBancaria& conta);
    void ExigeMultaQueCabe(const TContaBancaria& conta, const boleto::TRegrasDoLayout& layout);
    void ExigeProtestoQueCabe(const TContaBancaria& conta, const boleto::TRegrasDoLayout& layout) const;

    bool jurosAoMes_;
    /// Both in per cent; the interest is per month.
    TMoeda juros_, multa_;
    int diasSemJuros_, diasParaProtesto_, diasParaBaixa_;
    std::string instrucao1_, instrucao2_;
};

}  // namespace torvic
