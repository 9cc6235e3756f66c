#pragma once

#include <string>
#include <string_view>

namespace torvic::boleto {

enum class TFormulaDigito { fdModulo11, fdModulo11Limitado, fdModulo10 };
using enum TFormulaDigito;

/// The one check-digit engine: a weighted sum from the rightmost character, turned into a digit by `Formula`.
/// The weights cycle from `PesoInicial` to `PesoFinal`, upwards or downwards. Other characters than digits count as 0.
struct TCalculadoraDigito {
    int PesoInicial = 2;
    int PesoFinal = 9;
    int PesoAtual = 0;  ///< weight of the rightmost character, when it lies within an ascending cycle
    TFormulaDigito Formula = fdModulo11;
    std::string Texto{};

    int Digito = 0;
    int Soma = 0;
    int Resto = 0;

    void CalculaDigito() { Calcula(Texto); }
    /// The same over `texto`, which is not copied.
    TCalculadoraDigito& Calcula(std::string_view texto);
    /// Back to weights 2 to 9 and modulo 11, for those who keep a calculator and use it by `CalculaDigito`.
    void PadraoModulo11();
};

/// The modulo-11 digit of `texto`: "0" for the remainders 0 and 1, else 11 minus the remainder.
std::string DigitoModulo11(std::string_view texto, int pesoInicial = 2, int pesoFinal = 9);

/// The weighted sum of `texto` modulo 11, for the rules that map the remainder themselves.
int RestoModulo11(std::string_view texto, int pesoInicial = 2, int pesoFinal = 9);

/// The modulo-10 (Luhn) digit of `texto`: weights 2, 1, 2... from the right.
std::string DigitoModulo10(std::string_view texto);

/// The two digits of Banrisul, Banestes and BRB: modulo 10, then modulo 11 with weights 2 to 7 over the text and that
/// digit, which moves up by one when the remainder is 1. Throws for a text that is not all digits.
std::string DigitoDuplo(std::string_view digitos);

}  // namespace torvic::boleto
