#pragma once

#include <optional>

#include "boleto/motor_boleto.h"
#include "finance/boletos/conta/conta_bancaria.h"

/// Whether a return is an account's. Each row of `conta` numbers its slips on its own, so the same number under another
/// account, convênio or carteira is another title. Only what both the file and the row hold is compared.
namespace torvic {

/// Throws TErro when the engine has read, or begun to read, another bank's file.
void ExigeMesmoBanco(const boleto::TMotorBoleto& lido, const TContaBancaria& conta);

class TDonoDoRetorno {
public:
    /// Throws TErro for a file of another bank, firm, account or convênio. The engine's payee must be the file's word.
    TDonoDoRetorno(const boleto::TMotorBoleto& lido, const TContaBancaria& conta);

    /// "da carteira 26" for an entry that its own record shows not to be the account's; else empty.
    QString OutroDono(const boleto::TTitulo& titulo) const;
    /// Whether its lot or its record is another account's, whatever its carteira or convênio.
    bool DeOutraConta(const boleto::TTitulo& titulo) const;
    /// Whether the check digit beside an entry's number is right. Nothing where there is none, or the row lacks what it
    /// is worked out over. A sound one is wrong if the account moved to another agency since.
    std::optional<bool> DigitoConfere(const boleto::TTitulo& titulo) const;

private:
    /// Without leading zeros; the digit may be unknown.
    struct TNumero {
        std::string Numero, Digito;
    };

    bool Difere(const TNumero& lido, const TNumero& meu) const;
    bool DeOutraConta(const std::string& agencia, const TNumero& conta) const;
    bool ContaDifereNoArquivo() const;
    bool EntreOutrasContas() const;
    void ExigeMesmaFirma() const;
    void ExigeMesmaConta() const;
    void ExigeMesmoConvenio() const;
    void ExigeDigitosDaConta() const;
    std::string OutraCarteira(const boleto::TTitulo& titulo) const;

    const boleto::TMotorBoleto& lido_;
    const TContaBancaria& conta_;
    const boleto::TRegrasDoBanco& regras_;
    const boleto::TRegrasDoLayout& layout_;
    const TNumero agencia_, numero_, codigo_, convenio_;
    const std::string carteira_;
    boleto::TMotorBoleto meu_;  ///< with the row's payee
};

}  // namespace torvic
