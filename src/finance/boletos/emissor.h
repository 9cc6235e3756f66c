#pragma once

#include "boleto/motor_boleto.h"
#include "finance/boletos/boletos.h"
#include "finance/boletos/conta/condicoes.h"

namespace torvic {

/// A slip engine set up for one account, which turns slips into its titles under the account's terms. Nothing of a
/// barcode depends on the day or on the other slips, so a title issued again gets the same one.
class TEmissor {
public:
    /// Throws a TErro that names the account when it cannot issue a slip or write its remittance.
    TEmissor(const TContaBancaria& conta, TDataHora agora);

    /// Whose titles follow. The payee's address is hers, or that of the company which the account's CNPJ names.
    void DefineEmpresa(const QString& empresa);
    /// Throws a TErro that names the document when the slip cannot have a barcode.
    boleto::TTitulo& Adiciona(const TBoleto& boleto, const boleto::TSacado& sacado);

    boleto::TMotorBoleto Motor;

private:
    boleto::TTitulo& Monta(const TBoleto& boleto, const boleto::TSacado& sacado);
    void Ensaia();
    void ExigeEspecieComNumero(std::string_view remessa) const;

    const TContaBancaria conta_;
    const std::string carteira_;
    const boleto::TSacadoAvalista avalista_;
    const TCondicoesDeCobranca condicoes_;
};

}  // namespace torvic
