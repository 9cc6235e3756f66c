/*
 * Computes check digits from a weighted sum taken right to left, modulo 10 or 11. `Calcula` reads
 * the weights and formula set in the object and leaves `Soma`, `Resto` and `Digito` there; the
 * free functions run it on a temporary.
 */
#include "boleto/validation/calculadora_digito.h"

#include "base/digitos.h"
#include "base/erro.h"

namespace torvic::boleto {

TCalculadoraDigito& TCalculadoraDigito::Calcula(std::string_view texto) {
    const int passo = PesoInicial <= PesoFinal ? 1 : -1;
    // `PesoAtual` is the first weight only when it lies in an ascending range; otherwise
    // `PesoInicial` is.
    int peso = PesoInicial <= PesoAtual && PesoAtual <= PesoFinal ? PesoAtual : PesoInicial;
    int soma = 0;
    for (auto c = texto.rbegin(); c != texto.rend(); ++c) {
        // Any other character adds nothing but still uses up a weight.
        int produto = (*c >= '0' && *c <= '9' ? *c - '0' : 0) * peso;
        if (Formula == fdModulo10) {
            while (produto > 99) produto /= 10;
            // Adds the digits of the product: 8 times 2 is 16, which counts as 7.
            produto = produto / 10 + produto % 10;
        }
        soma += produto;
        peso = peso == PesoFinal ? PesoInicial : peso + passo;
    }
    const int modulo = Formula == fdModulo10 ? 10 : 11;
    Soma = soma;
    Resto = soma % modulo;
    // In modulo 11 the remainders 0 and 1 both give 0; only `Resto` tells them apart.
    Digito = modulo - Resto > 9 ? 0 : modulo - Resto;
    return *this;
}

void TCalculadoraDigito::PadraoModulo11() {
    PesoInicial = 2;
    PesoFinal = 9;
    PesoAtual = 0;
    Formula = fdModulo11;
}

std::string DigitoModulo11(std::string_view texto, int pesoInicial, int pesoFinal) {
    return std::to_string(TCalculadoraDigito{pesoInicial, pesoFinal}.Calcula(texto).Digito);
}

int RestoModulo11(std::string_view texto, int pesoInicial, int pesoFinal) {
    return TCalculadoraDigito{pesoInicial, pesoFinal}.Calcula(texto).Resto;
}

std::string DigitoModulo10(std::string_view texto) {
    return std::to_string(TCalculadoraDigito{1, 2, 2, fdModulo10}.Calcula(texto).Digito);
}

std::string DigitoDuplo(std::string_view digitos) {
    std::string texto(digitos);
    if (!TodoDigitos(texto)) throw TErro("Dígito verificador: " + texto + " deve conter somente números");
    texto += DigitoModulo10(digitos);
    // With remainder 1 the second digit would have to be 10. The last place weighs 2, so adding
    // one moves the remainder to 3, and turning 9 into 0 moves it to 5; the second digit is then 8
    // or 6.
    if (RestoModulo11(texto, 2, 7) == 1) texto.back() = texto.back() == '9' ? '0' : static_cast<char>(texto.back() + 1);
    return texto.back() + DigitoModulo11(texto, 2, 7);
}

}  // namespace torvic::boleto
