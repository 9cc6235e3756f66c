/*
 * Supplies fixed bank accounts and an engine loaded with one of them, so that tests of slips and
 * remittances start from known data. The lookup finds an account by its bank, the constructor
 * copies it into the payee, and each title issued then takes its carteira from the engine. The
 * clock handed to the engine is fixed as well, so document dates do not depend on the day of the
 * run.
 */
#pragma once

#include <algorithm>
#include <string>

#include "boleto/motor_boleto.h"

// A sound account at each bank, and titles for it. Header only, so that programs without Qt can use it too.

namespace torvic::boleto {

// Rows of the table fill the members by position, so a member added in the middle would shift the
// values of the rows below. Members that a row leaves out keep their defaults: empty strings, or
// the number and name given here.
struct TContaDeTeste {
    TTipoCobranca Banco;
    std::string Agencia, AgenciaDigito, Conta, ContaDigito, Carteira;
    std::string CodigoCedente, Convenio, Modalidade, CodigoTransmissao;
    std::string CNPJCPF = "11.222.333/0001-81";
    std::string Nome = "Torvic Comércio Ltda";
};

// clang-format off
inline const TContaDeTeste ContasDeTeste[] = {
    // bank              agency       account         carteira
    {cobBancoDoBrasil,   "1234", "5", "12345", "6",   "17",  "", /*convênio*/ "1234567", /*modality*/ "019"},
    {cobCaixaEconomica,  "1234", "5", "12345", "6",   "RG",  /*code*/ "123456"},
    {cobItau,            "0057", "",  "12345", "8",   "109"},
    {cobBradesco,        "1234", "5", "12345", "6",   "9",   /*code*/ "4567"},
    {cobSantander,       "1234", "5", "130001234", "6", "101", /*code*/ "1234567", "", /*modality*/ "101", /*transmission*/ "123400001234567"},
    {cobSicred,          "0100", "68", "12345", "6",  "1",   /*code*/ "12345"},
    {cobBancoob,         "4321", "5", "12345", "6",   "1",   /*code*/ "123456", "", /*modality*/ "01"},
    {cobBanrisul,        "1234", "",  "12345", "6",   "1",   /*code*/ "1234567", /*convênio*/ "1234123456789"},
    {cobBancoSafra,      "01234", "0", "12345678", "5", "1", /*code*/ "12345"},
    {cobBanestes,        "123",  "",  "12345678", "", "11"},
    {cobHSBC,            "0057", "0", "12345", "8",   "CSB", /*code*/ "123458", /*convênio*/ "98765"},
    {cobBancoDoNordeste, "1234", "5", "12345", "6",   "1"},
    {cobBancoMercantil,  "1234", "5", "12345", "6",   "1",   /*code*/ "123456789"},
    {cobBRB,             "12",   "0", "1234",  "5",   "1",   "", "", /*modality*/ "1"},
};
// clang-format on

inline const TContaDeTeste& ContaDeTeste(TTipoCobranca banco) {
    const auto* conta = std::ranges::find(ContasDeTeste, banco, &TContaDeTeste::Banco);
    // Without a match the search yields the end of the table, which must not be dereferenced, so a
    // bank without a row stops the test here.
    if (conta == std::end(ContasDeTeste)) throw TErro("no test account at this bank");
    return *conta;
}

/// An engine on 26/12/2026 at 10:20:30, with its bank and payee set.
class TMotorDeTeste : public TMotorBoleto {
public:
    explicit TMotorDeTeste(TTipoCobranca banco, TLayoutRemessa layout = c400)
        : TMotorDeTeste(ContaDeTeste(banco), layout) {}
    explicit TMotorDeTeste(const TContaDeTeste& conta, TLayoutRemessa layout = c400)
        : TMotorBoleto({{2026, 12, 26}, {10, 20, 30}}), Carteira(conta.Carteira) {
        Banco.SetTipoCobranca(conta.Banco);
        LayoutRemessa = layout;
        Cedente.Nome = conta.Nome;
        // Eleven digits make a person and any other count a company: "11.222.333/0001-81" leaves
        // 14 digits, hence pJuridica.
        Cedente.TipoInscricao = SoDigitos(conta.CNPJCPF).size() == 11 ? pFisica : pJuridica;
        Cedente.SetCNPJCPF(conta.CNPJCPF);
        Cedente.SetAgencia(conta.Agencia);
        Cedente.AgenciaDigito = conta.AgenciaDigito;
        Cedente.SetConta(conta.Conta);
        Cedente.ContaDigito = conta.ContaDigito;
        Cedente.CodigoCedente = conta.CodigoCedente;
        Cedente.Convenio = conta.Convenio;
        Cedente.Modalidade = conta.Modalidade;
        Cedente.CodigoTransmissao = conta.CodigoTransmissao;
    }

    /// Adds document "DOC1", issued today and due on 15/01/2027, with a complete payer.
    TTitulo& Emite(std::string_view nossoNumero = "1", TMoeda valor = 150) {
        TTitulo& titulo = AdicionaTitulo();
        titulo.SetCarteira(Carteira);
        titulo.SetNossoNumero(nossoNumero);
        titulo.SetValorDocumento(valor);
        titulo.SetVencimento({2027, 1, 15});
        // The engine's fixed date, 26/12/2026, so the title is issued in the year before it falls
        // due.
        titulo.DataDocumento = Agora.Data;
        titulo.NumeroDocumento = "DOC1";
        titulo.Sacado = {.NomeSacado = "José da Conceição",
                         .CNPJCPF = "111.444.777-35",
                         .Logradouro = "Rua das Flores",
                         .Numero = "10",
                         .Complemento = "ap 2",
                         .Bairro = "Centro",
                         .Cidade = "São Paulo",
                         .UF = "SP",
                         .CEP = "01310-100"};
        return titulo;
    }

    /// The lines of remittance number 7, as bytes.
    TLinhas Remessa() const {
        TLinhas linhas;
        const std::string bytes = TextoRemessa(7);
        // Each line goes in without its CRLF and the search resumes two bytes past it:
        // "A\r\nB\r\n" gives "A" and "B". Bytes after the last CRLF are not returned, so an
        // unended line would be missing from the result.
        for (std::size_t inicio = 0, fim; (fim = bytes.find("\r\n", inicio)) != bytes.npos; inicio = fim + 2) {
            linhas.push_back(bytes.substr(inicio, fim - inicio));
        }
        return linhas;
    }

    // Emite gives it to each new title, so a change made here affects the titles issued
    // afterwards.
    std::string Carteira;
};

}  // namespace torvic::boleto
