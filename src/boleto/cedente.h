#pragma once

#include <string>
#include <string_view>

#include "boleto/servico_web.h"
#include "boleto/tipos.h"

namespace torvic::boleto {

class TMotorBoleto;

/// The payee: the firm that issues the slips, and its account at the bank. Choose the bank before filling it.
class TCedente {
public:
    explicit TCedente(const TMotorBoleto& motor) : motor_(&motor) {}

    /// A number is zero-filled to the bank's width, and refused when it does not fit. Other text is kept as given.
    void SetAgencia(std::string_view agencia);
    void SetConta(std::string_view conta);
    /// Checks the number as the kind in `TipoInscricao`, so set that first, and stores it with its mask. An invalid
    /// number, or one with letters, throws and changes nothing.
    void SetCNPJCPF(std::string_view documento);

    // Write these three through their setters.
    std::string Agencia, Conta, CNPJCPF;

    std::string Nome, FantasiaCedente;
    TPessoaCedente TipoInscricao = pJuridica;
    std::string Logradouro, NumeroRes, Complemento, Bairro, Cidade, UF, CEP, Telefone;

    std::string AgenciaDigito, ContaDigito, DigitoVerificadorAgenciaConta;
    std::string CodigoCedente, CodigoTransmissao, Modalidade, Convenio, Operacao;
    TTipoCarteira TipoCarteira = tctSimples;
    TResponEmissao ResponEmissao = tbCliEmite;
    TCaracTitulo CaracTitulo = tcSimples;
    TIdentDistribuicao IdentDistribuicao = tbClienteDistribui;
    int TipoDocumento = 1;  ///< 2 for book-entry titles
    TCedenteWS CedenteWS;

private:
    const TMotorBoleto* motor_;
};

}  // namespace torvic::boleto
