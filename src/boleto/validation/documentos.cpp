// The checks of TValidador, except the state registration.

#include <algorithm>

#include "boleto/texto.h"
#include "boleto/validation/validador.h"

namespace torvic::boleto {
namespace {

// The second digit is computed over the base plus the first computed digit, not the typed one.
// With `pesoFinal` 11 the weights do not wrap over nine or ten digits: 111111111 gives the sums 54
// and 65, both leave 10, and the result is "11".
std::string DoisDigitos(std::string_view base, int pesoFinal) {
    const std::string primeiro = DigitoModulo11(base, 2, pesoFinal);
    return primeiro + DigitoModulo11(Junta(base, primeiro), 2, pesoFinal);
}

/// A character is worth its ASCII code less that of "0", so a digit is worth itself.
std::string DigitoDoCNPJ(std::string_view base) {
    // The sum is done here because the shared engine counts letters as 0, while here "A" counts as
    // 17 (65 less 48).
    int soma = 0, peso = 2;
    for (auto c = base.rbegin(); c != base.rend(); ++c) {
        soma += (*c - '0') * peso;
        peso = peso == 9 ? 2 : peso + 1;
    }
    const int resto = soma % 11;
    return std::to_string(resto < 2 ? 0 : 11 - resto);
}

// Reads the first character, so the text must not be empty; both callers check for 11 digits
// first.
bool EhRepetido(std::string_view texto) {
    return texto.find_first_not_of(texto[0]) == std::string_view::npos;
}

std::string_view SemOUltimo(std::string_view texto) {
    return texto.substr(0, texto.size() - 1);
}

struct TFaixaCEP {
    int De, Ate;  // the first five digits
    std::string_view UF;
};

// Both ends belong to a range, and a state may have several rows. Prefixes are integers, so
// "01310" is looked up as 1310 and falls to SP. A prefix outside every row, such as 00999, makes
// the CEP invalid.
constexpr TFaixaCEP FaixasCEP[] = {
    {1000, 19999, "SP"},  {20000, 28999, "RJ"}, {29000, 29999, "ES"}, {30000, 39999, "MG"}, {40000, 48999, "BA"},
    {49000, 49999, "SE"}, {50000, 56999, "PE"}, {57000, 57999, "AL"}, {58000, 58999, "PB"}, {59000, 59999, "RN"},
    {60000, 63999, "CE"}, {64000, 64999, "PI"}, {65000, 65999, "MA"}, {66000, 68899, "PA"}, {68900, 68999, "AP"},
    {69000, 69299, "AM"}, {69300, 69399, "RR"}, {69400, 69899, "AM"}, {69900, 69999, "AC"}, {70000, 72799, "DF"},
    {72800, 72999, "GO"}, {73000, 73699, "DF"}, {73700, 76799, "GO"}, {76800, 76999, "RO"}, {77000, 77999, "TO"},
    {78000, 78899, "MT"}, {79000, 79999, "MS"}, {80000, 87999, "PR"}, {88000, 89999, "SC"}, {90000, 99999, "RS"},
};

// The entries have no leading zeros because `ConferePrefixoGTIN` passes the prefix through an
// integer: "007" is looked up as "7".
constexpr std::string_view PrefixosGTIN =
    "0-139 200-380 383 385 387 389 400-440 450-471 474-509 520-521 528-531 535 539-549 560 569-579 590 594 599-601 "
    "603-604 608-609 611 613 615-616 618-629 640-649 690-709 729-746 750 754-755 759-771 773 775 777-780 784 786 "
    "789-790 800-850 858-860 865 867-880 884-885 888 890 893 896 899-919 930-951 955 958 960-969 977-984 990-999";

bool TemProibidoEmEmail(std::string_view texto) {
    constexpr std::string_view proibidos = " àâêôûãõáéíóúçüñýÀÂÊÔÛÃÕÁÉÍÓÚÇÜÑÝ*;:\\|#$%&§!()][{}<>˜ˆ´ªº+¹²³";
    for (std::size_t i = 0; i < proibidos.size();) {
        // Steps by whole UTF-8 characters, as a lone lead byte would also match letters that are
        // not in the list. Each non-ASCII character in the list must take exactly two bytes; a
        // three-byte one would be split wrongly.
        const std::size_t bytes = proibidos[i] & 0x80 ? 2 : 1;
        if (texto.find(proibidos.substr(i, bytes)) != std::string_view::npos) return true;
        i += bytes;
    }
    return false;
}

}  // namespace

void TValidador::ConfereCPF() {
    Ajusta(11);
    // Eleven equal digits satisfy the check-digit arithmetic, as 11111111111 does, so they have to
    // be refused separately.
    if (!ExigeDigitos(11, "CPF") || !Exige(!EhRepetido(limpo_), "CPF inválido !")) return;
    ComparaDigitos(DoisDigitos(Primeiros(limpo_, 9), 11), Ultimos(limpo_, 2), "CPF inválido.");
}

void TValidador::ConfereCNPJ() {
    Ajusta(14);
    if (!TemFormaDeCNPJ(limpo_) && !ExigeDigitos(14, "CNPJ")) return;
    // Fourteen zeros would pass the comparison below, since a sum of 0 gives the digits "00".
    if (!Exige(!SemZerosAEsquerda(limpo_).empty(), "CNPJ inválido.")) return;
    const std::string primeiro = DigitoDoCNPJ(Primeiros(limpo_, 12));
    ComparaDigitos(primeiro + DigitoDoCNPJ(Junta(Primeiros(limpo_, 12), primeiro)), Ultimos(limpo_, 2),
                   "CNPJ inválido.", ".. Digito calculado: ");
}

void TValidador::ConfereCAEPF() {
    Ajusta(14);
    if (!ExigeDigitos(14, "CAEPF") || !Exige(!SemZerosAEsquerda(limpo_).empty(), "CAEPF inválido.")) return;
    // The pair is shifted by 12 as one number and wraps at 100: a computed 95 becomes 107, then 7,
    // which is padded to "07".
    const auto digitos = (ComoInteiro(DoisDigitos(Primeiros(limpo_, 12), 9)) + 12) % 100;
    ComparaDigitos(ZerosAEsquerda(digitos, 2), Ultimos(limpo_, 2), "CAEPF inválido.", ".. Digito calculado: ");
}

// "EX" is accepted besides the states, but it has no CEP range and no state-registration rule, so
// those checks still refuse it.
bool TValidador::ExigeUF(std::string_view uf) {
    return Exige(EstaNaLista(uf, "AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO EX"),
                 Junta("UF inválido: ", uf));
}

void TValidador::ConfereUF() {
    ExigeUF(limpo_);
}

void TValidador::ConfereNumCheque() {
    if (!Exige(TodoDigitos(limpo_), "Digite apenas os números do Cheque")) return;
    ComparaDigitos(DigitoModulo11(SemOUltimo(limpo_)), Ultimos(limpo_, 1), "Número de Cheque inválido.",
                   ".. Dígito correto: ");
}

void TValidador::ConferePIS() {
    Ajusta(11);
    if (!ExigeDigitos(11, "PIS")) return;
    ComparaDigitos(DigitoModulo11(SemOUltimo(limpo_)), Ultimos(limpo_, 1), "PIS inválido.");
}

void TValidador::ConfereCEP() {
    Ajusta(8);
    if (!ExigeDigitos(8, "CEP")) return;
    Complemento = std::string(Aparado(Complemento));
    if (!Complemento.empty() && !ExigeUF(Complemento)) return;
    const auto prefixo = ComoInteiro(Primeiros(limpo_, 5));
    // Without a state any range will do; with one, the range must also belong to it.
    const bool valido = std::ranges::any_of(FaixasCEP, [&](const TFaixaCEP& faixa) {
        return prefixo >= faixa.De && prefixo <= faixa.Ate && (Complemento.empty() || Complemento == faixa.UF);
    });
    Exige(valido, Complemento.empty() ? "CEP inválido !" : "CEP inválido para " + Complemento + " !");
}

void TValidador::ConfereCartaoCredito() {
    if (!Exige(TodoDigitos(limpo_), "Cartão deve ter apenas Números")) return;
    ComparaDigitos(DigitoModulo10(SemOUltimo(limpo_)), Ultimos(limpo_, 1), "Numero do Cartão Inválido.");
}

void TValidador::ConfereSuframa() {
    if (!Exige(TodoDigitos(limpo_) && limpo_.size() >= 9,
               "Código SUFRAMA deve ter no mínimo 9 dígitos. (Apenas números)")) {
        return;
    }
    // The check digit is the ninth character, counted from 1, and not the last one, because longer
    // codes are accepted too.
    ComparaDigitos(DigitoModulo11(Primeiros(limpo_, 8)), Trecho(limpo_, 9, 1), "Número SUFRAMA inválido.",
                   " Dígito calculado: ");
}

std::string DigitoGTIN(std::string_view texto) {
    // Padding to 13 gives the rightmost digit the weight 3 whatever the length of the code. For
    // "1234567" the sum is 60, and the outer modulo turns 10 - 0 into "0" instead of "10".
    const std::string digitos = ZerosAEsquerda(Primeiros(texto, 13), 13);
    int soma = 0;
    for (std::size_t i = 0; i < digitos.size(); ++i) {
        soma += static_cast<int>(ComoInteiro(Trecho(digitos, i + 1, 1))) * (i % 2 == 0 ? 3 : 1);
    }
    return std::to_string((10 - soma % 10) % 10);
}

void TValidador::ConfereGTIN() {
    if (!Exige(TodoDigitos(limpo_), "Código GTIN inválido, o código GTIN deve conter somente números.")) return;
    const std::size_t n = limpo_.size();
    if (!Exige(n == 8 || (n >= 12 && n <= 14),
               "Código GTIN inválido, o código GTIN deve ter 8, 12, 13 ou 14 caracteres.")) {
        return;
    }
    ComparaDigitos(DigitoGTIN(SemOUltimo(limpo_)), Ultimos(limpo_, 1), "Código GTIN inválido.", " Dígito calculado: ");
}

void TValidador::ConferePrefixoGTIN() {
    ConfereGTIN();
    if (!mensagem_.empty()) return;
    const std::string gtin = ZerosAEsquerda(limpo_, 14);
    // Six leading zeros after padding mark an 8-digit code, whose prefix starts at position 7:
    // "12345670" gives 123. Otherwise position 1 is skipped, so a 13-digit code, padded with one
    // zero, yields its own first three digits.
    const std::string prefixo = std::to_string(ComoInteiro(Trecho(gtin, gtin.starts_with("000000") ? 7 : 2, 3)));
    Exige(EstaNaLista(prefixo, PrefixosGTIN),
          "Prefixo \"" + prefixo + "\" do GTIN \"" + documento_ + "\" informado inválido");
}

void TValidador::ConfereRenavam() {
    Ajusta(11);
    if (!ExigeDigitos(11, "RENAVAM")) return;
    // Ten times the sum over the weights 3298765432, modulo 11, is the ordinary modulo-11 digit.
    ComparaDigitos(DigitoModulo11(SemOUltimo(limpo_)), Ultimos(limpo_, 1), "RENAVAM inválido.");
}

void TValidador::ConfereEmail() {
    // The text is checked as it was given, so a space at either end makes it invalid, although
    // `limpo_` is trimmed.
    const std::string& email = documento_;
    // UTF-8 continuation bytes are skipped, so an accented letter counts once.
    const auto caracteres = std::ranges::count_if(email, [](char c) { return (c & 0xC0) != 0x80; });
    if (!Exige(caracteres >= 8, "e-mail não pode conter menos do que 8 caracteres!")) return;
    const auto tem = [&](std::string_view trecho) { return email.find(trecho) != std::string::npos; };
    const auto separador = [](char c) { return c == '.' || c == '@'; };
    Exige(std::ranges::count(email, '@') == 1 && email.find('.', email.find('@')) != std::string::npos && !tem("..") &&
              !tem(".@") && !tem("@.") && !separador(email.front()) && !separador(email.back()) &&
              !TemProibidoEmEmail(email),
          "e-mail inválido!");
}

void TValidador::ConfereCNH() {
    if (!ExigeDigitos(11, "C.N.H.") || !Exige(!EhRepetido(limpo_), "C.N.H. não deve conter números repetidos !"))
        return;
    // The weights run 1 to 9 from the right for the first digit and 9 to 1 for the second. A first
    // remainder of 10 is written as 0 and adds 9 to the second: with a second remainder of 4, (4 +
    // 9) % 11 is 2 and the digits are "02".
    const int primeiro = RestoModulo11(Primeiros(limpo_, 9), 1, 9);
    const int segundo = (RestoModulo11(Primeiros(limpo_, 9), 9, 1) + (primeiro == 10 ? 9 : 0)) % 11;
    Exige(Ultimos(limpo_, 2) == std::to_string(primeiro % 10) + std::to_string(segundo % 10), "C.N.H. Inválida !!");
}

void TValidador::ConferePlaca() {
    Exige(limpo_.size() == 7 && std::ranges::all_of(limpo_, EhLetraOuDigito),
          "Placa deve ter 7 dígitos. (Somente letras e números)");
}

void TValidador::ConfereCNS() {
    Ajusta(15);
    if (!Exige(limpo_.size() == 15, "O número do Cartão Nacional do SUS deve ter 15 dígitos")) return;
    bool valido = false;
    if (limpo_[0] == '1' || limpo_[0] == '2') {
        // The last four characters are fixed by the first eleven: a remainder of 5 requires
        // "0006". A remainder of 1 would need the digit 10, so the ending becomes "0018": its 1
        // has weight 2, which raises the remainder to 3 and the digit to 8.
        const int resto = RestoModulo11(Primeiros(limpo_, 11), 5, 15);
        valido = Ultimos(limpo_, 4) == (resto == 1 ? "0018" : ZerosAEsquerda((11 - resto) % 11, 4));
    } else if (limpo_[0] >= '7' && limpo_[0] <= '9') {
        // These numbers have no separate check digit; the weighted sum of all 15 positions must be
        // a multiple of 11.
        valido = RestoModulo11(limpo_, 1, 15) == 0;
    }
    Exige(valido, "O número do Cartão Nacional do SUS informado é inválido!");
}

}  // namespace torvic::boleto
