/*
 * Pins the conversions of text into cleaned text, numbers, checked documents, digit codes and
 * comparable versions. Tables pair an input with its exact result, because the routines differ in
 * small ways, such as which characters vanish and which become spaces. Bad input gives a defined
 * result, 0 for a number and false for a document, so callers get no exception to handle.
 */
#include "core/conversao/textos.h"

#include <gmock/gmock.h>

#include "core/conversao/codigo_digitos.h"
#include "core/conversao/documentos.h"
#include "core/conversao/numeros.h"
#include "core/estado/versao.h"

namespace torvic {
namespace {

// Case changes reach ç, ã, á and ñ but leave ü and Ü alone, and TiraAcentos keeps Ì, î and è as
// they are. FiltraCaracteres puts a space in place of #, where the other routines drop what they
// refuse.
TEST(Textos, AreCleanedExactlyAsStoredKeysExpect) {
    const struct {
        QString (*Rotina)(const QString&);
        const char* Texto;
        const char* Esperado;
    } casos[] = {
        {MaiusculaSemAspas, "d'água", "DÁGUA"},
        {MaiusculaSemAspas, " 50%; ok\t", "50 OK"},
        {MaiusculaSemAspas, "müller ñ", "MüLLER Ñ"},
        {MinusculaSemAspas, "ÇÃO Ü\\", "ção Ü"},
        {PrimeiraMaiuscula, "JOSÉ DA SILVA", "José da Silva"},
        {PrimeiraMaiuscula, " maria de sá", "Maria de Sá"},
        {PrimeiraMaiuscula, "ana dos reis e ávila", "Ana dos Reis e Ávila"},
        {PrimeiraMaiuscula, "", ""},
        {TiraAcentos, "`Atenção d'Ìîè ", "Atencao dÌîè "},
        {FiltraCaracteres, "Ação #1 a@b-c", "Acao  1 a@b-c"},
        {SoLetrasNumeros, " Cobrança-1/2.è ", "Cobranca12"},
        {TiraNumeros, "1/ a2\\b 3", "ab"},
    };
    for (const auto& caso : casos) EXPECT_EQ(caso.Rotina(caso.Texto), caso.Esperado) << caso.Texto;
}

TEST(Textos, DigitsAndPieces) {
    // The second argument is a minimum width: 1234 is padded to five, and 123456 is not cut to
    // two. Text without digits, such as "isento", comes back whole.
    EXPECT_EQ(SoNumeros("12.3-4", 5), "1234 ");
    EXPECT_EQ(SoNumeros("123456", 2), "123456");
    EXPECT_EQ(SoNumeros("isento"), "isento");
    EXPECT_EQ(SoNumeros("  "), "");
    // Taking "ab" out of "aabb" leaves a new "ab", which has to go as well. An empty search text
    // removes nothing, but the result is still trimmed.
    EXPECT_EQ(RemoveTexto("aabb ", "ab"), "");
    EXPECT_EQ(RemoveTexto(" a ", ""), "a");
    EXPECT_EQ(SubstituiPrimeiro(",", ".", "1,5,6"), "1.5,6");
    // A blank entry counts as empty, yet the chosen one keeps its own spaces.
    EXPECT_EQ(PrimeiroPreenchido({" ", " b ", "c"}), " b ");
}

TEST(Numeros, AreReadAsBrazilianTextAndBadTextIsZero) {
    // A single dot is dropped, but two of them make the text invalid. The signs * and / are
    // dropped too, so 12/5 reads as 125, and $ marks a hexadecimal number: $1F is 16 + 15 = 31.
    // Decimals and overflow give 0.
    const std::pair<const char*, qint64> inteiros[] = {
        {" 42 ", 42}, {"1.234", 1234}, {"4*2", 42}, {"12/5", 125},    {"-17", -17},
        {"$1F", 31},  {"", 0},         {"1,5", 0},  {"1.000.000", 0}, {"99999999999999999999", 0}};
    for (const auto& [texto, numero] : inteiros) EXPECT_EQ(TextoParaInteiro(texto), numero) << texto;

    // Dots are dropped and the comma is the decimal mark, so 3.5 reads as 35. The texts "nan" and
    // "1e999" give 0, which keeps NaN and infinity out of later sums.
    const std::pair<const char*, double> reais[] = {{"1.234.567,56", 1234567.56},
                                                    {"3.5", 35},
                                                    {"1,5E3", 1500},
                                                    {"-,5", -0.5},
                                                    {"1,2,3", 0},
                                                    {"nan", 0},
                                                    {"1e999", 0},
                                                    {"", 0}};
    for (const auto& [texto, numero] : reais) EXPECT_EQ(TextoParaReal(texto), numero) << texto;
}

TEST(Numeros, AreWritten) {
    // The sign counts toward the width, and a longer number is not cut.
    EXPECT_EQ(ZerosEsquerda(-7, 3), "-07");
    EXPECT_EQ(ZerosEsquerda(12345, 3), "12345");
    EXPECT_EQ(RealParaTexto(0.1 + 0.2), "0,3");
    EXPECT_EQ(RealParaTexto(0.00002), "0,00002");
    EXPECT_EQ(RealParaTexto(1e20), "1E20");
}

TEST(Documentos, CheckDigits) {
    // The body 123.456.789 gives the check digits 0 and 9, so -00 fails on the second and -19 on
    // the first. Repeated digits pass, as their arithmetic is right.
    for (const char* cpf : {"123.456.789-09", "12345678909", "111.111.111-11", "00"})
        EXPECT_TRUE(ValidaCpf(cpf)) << cpf;
    for (const char* cpf : {"123.456.789-00", "123.456.789-19", "", "0"}) EXPECT_FALSE(ValidaCpf(cpf)) << cpf;
    EXPECT_TRUE(ValidaCnpj("11.222.333/0001-81"));
    EXPECT_TRUE(ValidaCnpj("00360305000104"));
    EXPECT_FALSE(ValidaCnpj("11.222.333/0001-82"));
    // Letters are allowed in the body of a CNPJ, and lower case counts the same as upper case.
    EXPECT_TRUE(ValidaCnpj("12.abc.345/01DE-35"));
    EXPECT_FALSE(ValidaCnpj("12.ABC.345/01DE-36"));
}

TEST(CodigoDigitos, ReadsBackAndNeverChanges) {
    // The fixed result is needed beside the round trip: a change made to both directions at once
    // would still read back correctly.
    EXPECT_EQ(CodificaDigitos("aÿ"), "398872");
    EXPECT_EQ(DecodificaDigitos(CodificaDigitos("Señha €'\\1")), "Señha €'\\1");
}

TEST(Versoes, CompareNumberByNumber) {
    // The parts weigh from left to right, so 2.1.1-0 beats 2.1.0-345, and they compare as numbers.
    // A missing or non-numeric suffix counts as zero.
    EXPECT_LT(VersaoParaNumero("2.1.0-345"), VersaoParaNumero("2.1.1-0"));
    EXPECT_LT(VersaoParaNumero("5.3.10-1"), VersaoParaNumero("5.4.0-0"));
    EXPECT_LT(VersaoParaNumero("5.3.2"), VersaoParaNumero("5.3.2-7"));
    EXPECT_EQ(VersaoParaNumero("5.3.2-beta"), VersaoParaNumero("5.3.2"));
    EXPECT_LT(VersaoParaNumero(""), VersaoParaNumero("0.0.0-1"));
}

}  // namespace
}  // namespace torvic
