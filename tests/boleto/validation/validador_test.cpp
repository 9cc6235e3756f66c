/*
 * Pins down check digits, validation messages and display masks with literal inputs and results.
 * The calculator is tried by itself first, then the functions that report through a text, where an
 * empty one means valid, then the validator object and last the formatters. The functions take
 * everything as arguments, while the object keeps document, options and last result, so there the
 * order of SetDocumento, Validar and the reading calls matters.
 */
#include "boleto/validation/validador.h"

#include <gmock/gmock.h>

#include "base/erro.h"

namespace torvic::boleto {
namespace {

// By default weights start at 2 on the right and grow. "261533" gives 3*2+3*3+5*4+1*5+6*6+2*7 =
// 90; 90 mod 11 is 2 and 11-2 is 9. "6" gives 12, whose remainder 1 would make 10, so the digit
// becomes 0. In "12A4" the letter adds nothing but uses up weight 3: 4*2+2*4+1*5 = 21.
TEST(Calculadora, WeightsCycleFromTheRight) {
    const struct {
        TCalculadoraDigito Calculadora;
        // Weights can also run downwards, from 9 to 2 for "12345678". Under fdModulo10 the digits
        // of a product are added up: from the right, the 7, 3, 7, 3, 9, 1 of "0019373700" give
        // 5+3+5+3+9+1 = 26, and 4 is missing to 30.
        int Soma, Digito;
    } casos[] = {
        {{.Texto = "261533"}, 90, 9},
        {{.Texto = "6"}, 12, 0},
        {{.Texto = "12A4"}, 21, 1},
        {{.PesoAtual = 3, .Texto = "11"}, 7, 4},
        {{9, 2, 0, fdModulo11, "12345678"}, 240, 2},
        {{1, 2, 2, fdModulo10, "0019373700"}, 26, 4},
    };
    // Bound by value, because CalculaDigito writes its results into the calculator and the table
    // is const.
    for (auto [calculadora, soma, digito] : casos) {
        calculadora.CalculaDigito();
        EXPECT_EQ(std::pair(calculadora.Soma, calculadora.Digito), std::pair(soma, digito)) << calculadora.Texto;
    }
}

TEST(Validador, EachKindOfDocument) {
    const struct {
        TTipoDocumentoValidado Tipo;
        // Complemento carries the state. Without one a CEP is still checked, but a state
        // registration is refused unless it is "isento".
        const char *Texto, *Erro, *Complemento = "";
    } casos[] = {
        {docCPF, "111.444.777-35", ""},
        {docCPF, "111.444.777-36", "CPF inválido."},
        {docCPF, "11111111111", "CPF inválido !"},
        {docCPF, "191", "CPF deve ter 11 dígitos. (Apenas números)"},
        {docCPF, "  ", "CPF não pode ser vazio."},
        {docCNPJ, "11.222.333/0001-81", ""},
        {docCNPJ, "00000000000000", "CNPJ inválido."},
        {docCNPJ, "12.ABC.345/01DE-35", ""},
        {docCNPJ, "12abc34501de35", ""},
        {docCNPJ, "12.ABC.345/01DE-36", "CNPJ inválido."},
        {docCNPJ, "12.ABC.345/01DE-3A", "CNPJ deve ter 14 dígitos. (Apenas números)"},
        {docUF, "ex", ""},
        {docUF, "XX", "UF inválido: XX"},
        {docNumCheque, "1234560", ""},
        {docNumCheque, "1234561", "Número de Cheque inválido."},
        {docPIS, "12056412545", ""},
        {docPIS, "12056412546", "PIS inválido."},
        {docCEP, "01310-100", "", "SP"},
        {docCEP, "01310100", "CEP inválido para RJ !", "RJ"},
        {docCEP, "78950000", "CEP inválido !"},
        {docCartaoCredito, "378282246310005", ""},
        {docCartaoCredito, "4111111111111112", "Numero do Cartão Inválido."},
        {docSuframa, "1001001049", ""},
        {docSuframa, "100100105", "Número SUFRAMA inválido."},
        {docGTIN, "7891234567895", ""},
        {docGTIN, "7891234567890", "Código GTIN inválido."},
        {docPrefixoGTIN, "12345670", ""},
        {docPrefixoGTIN, "1401234567892", "Prefixo \"140\" do GTIN \"1401234567892\" informado inválido"},
        {docRenavam, "00639258484", ""},
        {docRenavam, "00639258485", "RENAVAM inválido."},
        {docEmail, "ana@loja.com", ""},
        {docEmail, "a@b.com", "e-mail não pode conter menos do que 8 caracteres!"},
        {docEmail, "ana.b@loja", "e-mail inválido!"},
        {docEmail, "joão@loja.com", "e-mail inválido!"},
        {docCNH, "12345678900", ""},
        {docCNH, "12345678901", "C.N.H. Inválida !!"},
        {docCAEPF, "12345678901242", ""},
        {docCAEPF, "12345678901243", "CAEPF inválido."},
        {docPlacaMercosul, "abc-1d23", ""},
        {docPlacaMercosul, "ABC12345", "Placa deve ter 7 dígitos. (Somente letras e números)"},
        {docCNS, "100000000060018", ""},
        {docCNS, "123456789010000", ""},
        {docCNS, "700000000000005", ""},
        {docCNS, "100000000060000", "O número do Cartão Nacional do SUS informado é inválido!"},
        {docInscEst, "isento", ""},
        {docInscEst, "110042490114", "Informe a UF no campo Complemento"},
        {docInscEst, "1100A2490114", "Caracteres inválidos na Inscrição Estadual", "SP"},
        {docInscEst, "0930000100109", "Insc.Estadual inválida para DF Dígito 2 deveria ser 7,8 ", "DF"},
        {docInscEst, "062307904008",
         "Insc.Estadual inválida para MG Tamanho inválido: Esperado 13 caracteres, mas foram digitados somente 12 "
         "caracteres.",
         "MG"},
    };
    for (const auto& caso : casos) {
        EXPECT_EQ(ErroValidacaoDocumento(caso.Tipo, caso.Texto, caso.Complemento), caso.Erro) << caso.Texto;
    }
}

TEST(Validador, StateRegistrations) {
    // BA, PE, RN and RO stand twice because their numbers come in two lengths.
    const std::pair<std::string, std::string> validas[] = {
        {"SP", "110042490114"}, {"MG", "0623079040081"}, {"BA", "12345663"},      {"BA", "100000306"},
        {"PR", "1234567850"},   {"RJ", "99999993"},      {"PE", "032141840"},     {"PE", "18100100000049"},
        {"RN", "200400401"},    {"RN", "2000400400"},    {"RO", "101625213"},     {"RO", "00000000625213"},
        {"RR", "240066281"},    {"AP", "030123459"},     {"AL", "240000048"},     {"TO", "29010227836"},
        {"GO", "109876547"},    {"MT", "130000019"},     {"AC", "0100482300112"}, {"DF", "0730000100109"},
    };
    for (auto [uf, numero] : validas) {
        EXPECT_EQ(ErroValidacaoInscricaoEstadual(numero, uf), "") << numero;
        // Flipping the lowest bit swaps 0 with 1, 2 with 3 and so on up to 8 with 9, so the text
        // stays numeric and its length right: just the check digit is wrong.
        numero.back() ^= 1;
        EXPECT_EQ(ErroValidacaoInscricaoEstadual(numero, uf),
                  "Insc.Estadual inválida para " + uf + " Dígito verificador inválido.");
    }
    // Kept out of the loop because the check digit of this rural number is the 3 before the final
    // 002, so changing the last character would not make it invalid.
    EXPECT_EQ(ErroValidacaoInscricaoEstadual("P011004243002", "SP"), "");
}

TEST(Validador, Options) {
    TValidador validador;
    validador.PermiteVazio = validador.AjustarTamanho = validador.ExibeDigitoCorreto = validador.RaiseExcept = true;
    EXPECT_TRUE(validador.Validar());
    // A new document drops the earlier result, so the message asks for Validar even though it has
    // just succeeded.
    validador.SetDocumento("191");
    EXPECT_EQ(validador.MensagemErro(), "Função Validar não foi chamada");
    // AjustarTamanho fills "191" up with zeros to 00000000191, which passes; without that option
    // the same text is a length error.
    EXPECT_TRUE(validador.Validar());
    EXPECT_EQ(validador.FormataDocumento(), "000.000.001-91");

    std::string avisada;
    validador.OnMsgErro = [&](const std::string& mensagem) { avisada = mensagem; };
    validador.SetDocumento("111.444.777-36");
    // The callback has to run before the exception leaves Validar, or the text compared below
    // would still be empty.
    EXPECT_THROW(validador.Validar(), TErro);
    EXPECT_EQ(avisada, "CPF inválido... Dígito calculado: 35");
}

TEST(Formatos, Masks) {
    // The length picks the mask: 11 characters make a CPF, while 12 are filled up to a CNPJ. A
    // 0800 number drops the given area code, and "isento" comes back untouched, blanks included.
    const std::pair<std::string, const char*> casos[] = {
        {FormataCPFouCNPJ("12345678909"), "123.456.789-09"},
        {FormataCPFouCNPJ("222333000181"), "00.222.333/0001-81"},
        {FormataCPFouCNPJ("12abc34501de35"), "12.ABC.345/01DE-35"},
        {FormataCPFouCNPJ(""), ""},
        {FormataCEP("123"), "00123-000"},
        {FormataCEPNumero(1234567), "01234-567"},
        {FormataTelefone("987654321", "11"), "(11)98765-4321"},
        {FormataTelefone("08001234567", "11"), "0800-123-4567"},
        {FormataTelefone("55011987654321"), "+55(11)98765-4321"},
        {FormataInscricaoEstadual(" Isento ", "SP"), " Isento "},
        {FormataInscricaoEstadual("P011004243002", "sp"), "P-01100424.3/002"},
        {FormataPlaca("abc1d23"), "ABC-1D23"},
    };
    for (const auto& [formatado, esperado] : casos) EXPECT_EQ(formatado, esperado);
}

}  // namespace
}  // namespace torvic::boleto
