// The state-registration check of TValidador: one row per state and length.

#include <algorithm>

#include "boleto/texto.h"
#include "boleto/validation/validador.h"

namespace torvic::boleto {
namespace {

/// From the rightmost character leftwards; set 1 is the first row.
constexpr int Pesos[14][14] = {
    {0, 2, 3, 4, 5, 6, 7, 8, 9, 2, 3, 4, 5, 6},   {0, 0, 2, 3, 4, 5, 6, 7, 8, 9, 2, 3, 4, 5},
    {2, 0, 3, 4, 5, 6, 7, 8, 9, 2, 3, 4, 5, 6},   {0, 2, 3, 4, 5, 6, 0, 0, 0, 0, 0, 0, 0, 0},
    {0, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0, 0, 0, 0},   {0, 2, 3, 4, 5, 6, 7, 0, 0, 8, 9, 0, 0, 0},
    {0, 2, 3, 4, 5, 6, 7, 8, 9, 1, 2, 3, 4, 5},   {0, 2, 3, 4, 5, 6, 7, 2, 3, 4, 5, 6, 7, 8},
    {0, 0, 2, 3, 4, 5, 6, 7, 2, 3, 4, 5, 6, 7},   {0, 0, 2, 1, 2, 1, 2, 1, 2, 1, 1, 2, 1, 0},
    {0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 2, 3, 0}, {0, 0, 0, 0, 10, 8, 7, 6, 5, 4, 3, 1, 0, 0},
    {0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 2, 3, 0, 0},  {0, 0, 2, 3, 4, 5, 6, 7, 8, 3, 4, 5, 6, 7},
};

// The letters of `Rotina` combine, and their place matters: A, B and C are recognised only as the
// first letter and E only as the last. "BD" thus multiplies the sum by ten and takes the
// remainder.
struct TDigitoEstadual {
    int Conjunto = 0;  // 0: the state has no such digit
    // A: add the tens of each product. B: times ten. C: add 5 or 9. E: the modulus minus the remainder. D: the
    // remainder.
    std::string_view Rotina = "E";
    int Modulo = 11;
};

struct TRegraEstadual {
    std::string_view Estados;
    // One character per position: "." any digit, "X" and "Y" the check digits, "a" to "f" a rule of `RegraDaPosicao`,
    // anything else itself.
    std::string_view Posicoes;
    // By default a row has one check digit, with weight set 1, modulo 11 and the modulus minus the
    // remainder.
    TDigitoEstadual X{1};
    TDigitoEstadual Y{};
    // The digit to write when the computation gives 11 or 10, which do not fit one character.
    // `ValorDe11` also selects what routine C adds.
    int ValorDe11 = 0;
    int ValorDe10 = 0;
};

/// Of the rows of one state, the one of the text's length applies, else the last.
constexpr TRegraEstadual Regras[] = {
    {"AC", "01......X"},
    {"AC", "01.........XY", {2}, {1}},
    {"AL", "24......X", {1, "BD"}},
    {"AP", "03......X", {1, "CE"}},
    {"AM ES SC SE", "........X"},
    {"BA", ".......YX", {2}, {3}},
    {"CE", "0.......X"},
    {"DF", "0b.........XY", {2}, {1}},
    {"GO", "1c......X"},
    {"MA", "12......X"},
    {"MT", "..........X"},
    {"MS", "28......X"},
    {"MG", "...........XY", {10, "AE", 10}, {11}},
    {"PA", "15......X"},
    {"PB", "16......X"},
    {"PR", "........XY", {9}, {8}},
    {"PE", "18a..........X", {7}, {}, 1},
    {"PE", ".......XY", {14}, {7}},
    {"PI", "19......X"},
    {"RJ", "d......X", {8}},
    {"RN", "20......X", {1, "BD"}},
    {"RN", "20.......X", {11, "BD"}},
    {"RS", ".........X"},
    {"RO", "a.......X", {4}, {}, 1},
    {"RO", ".............X", {1}, {}, 1},
    {"RR", "24......X", {5, "D", 9}},
    {"SP", "........X..Y", {12, "D"}, {13, "D"}},
    {"TO", "29ef......X", {6}},
    {"TO", "........X"},
};
// Kept out of `Regras` because it is chosen by its leading "P" and not by its length.
constexpr TRegraEstadual ProdutorRuralPaulista{"SP", "P........X...", {12, "D"}};

/// What a position may hold, in the words of the error message.
std::string RegraDaPosicao(char posicao) {
    switch (posicao) {
        case '.': return "0-9";
        case 'X': return "DVX";
        case 'Y': return "DVY";
        case 'a': return "1-9";
        case 'b': return "7,8";
        case 'c': return "0,1,5";
        case 'd': return "1,7,8,9";
        case 'e': return "0,9";
        case 'f': return "1,2,3,9";
        default: return {posicao};
    }
}

// A rule is a range ending in "-9" or a list of characters. The commas of a list would match as
// well, so the caller first makes sure that the text holds only digits and perhaps a leading "P".
bool Aceita(std::string_view regra, char c) {
    if (regra.starts_with("DV")) regra = "0-9";
    return regra.ends_with("-9") ? c >= regra[0] && c <= '9' : regra.find(c) != std::string_view::npos;
}

/// Also zero-fills the short forms that two states still use.
TRegraEstadual RegraPara(std::string_view uf, std::string& texto) {
    if (uf == "SP" && texto.starts_with('P')) return ProdutorRuralPaulista;
    TRegraEstadual regra{};
    for (const auto& candidata : Regras) {
        if (!EstaNaLista(uf, candidata.Estados)) continue;
        regra = candidata;
        if (regra.Posicoes.size() == texto.size()) break;
    }
    // Comparing strings orders these numbers correctly because they have the same length and
    // leading zeros.
    if (uf == "AP" && texto >= "030170010" && texto <= "030190229") regra.ValorDe11 = 1;
    if (uf == "AP" && texto >= "030190230") regra.X.Rotina = "E";
    if (uf == "GO" && texto >= "101031050" && texto <= "101199979") regra.ValorDe10 = 1;
    if (uf == "MT" && texto.size() == 9) texto = ZerosAEsquerda(texto, 11);
    // Padding comes first, so that the second character exists and is the first digit of an
    // 8-digit number: "12345678" becomes "012345678", and its 1 selects modulo 10 for both digits.
    // With 6, 7 or 9 there the modulus stays 11.
    if (uf == "BA") {
        texto = ZerosAEsquerda(texto, 9);
        if (Aceita("0123458", texto[1])) regra.X.Modulo = regra.Y.Modulo = 10;
    }
    return regra;
}

// Runs over the whole text, check digits included, so the weight set must hold 0 at the position
// of the digit being computed. For SE, "123456789" gives 156, whose remainder 2 leads to 11 - 2 =
// 9, the last digit. The text may not exceed the 14 columns of `Pesos`.
int Calcula(std::string_view texto, const TDigitoEstadual& digito, const TRegraEstadual& regra) {
    int soma = 0;
    for (std::size_t i = 0; i < texto.size(); ++i) {
        const char c = texto[texto.size() - 1 - i];
        const int produto = c == 'P' ? 0 : (c - '0') * Pesos[digito.Conjunto - 1][i];
        // For modulo 10 this equals adding the two digits of the product: 14 counts as 15, which
        // leaves 5, like 1 + 4.
        soma += produto + (digito.Rotina.starts_with('A') ? produto / 10 : 0);
    }
    if (digito.Rotina.starts_with('B')) soma *= 10;
    if (digito.Rotina.starts_with('C')) soma += 5 + 4 * regra.ValorDe11;
    const int resto = soma % digito.Modulo;
    const int valor = digito.Rotina.ends_with('E') ? digito.Modulo - resto : resto;
    // Modulus minus remainder reaches the modulus itself when the remainder is 0, so modulo 10 can
    // give 10 here and modulo 11 can give 11.
    return valor == 10 ? regra.ValorDe10 : valor == 11 ? regra.ValorDe11 : valor;
}

}  // namespace

void TValidador::ConfereInscEstadual() {
    if (limpo_ == "ISENTO") return;
    if (!Exige(!Complemento.empty(), "Informe a UF no campo Complemento") || !ExigeUF(Complemento)) return;
    if (!Exige(TodoDigitos(limpo_.substr(1)) && Aceita("0123456789P", limpo_[0]),
               "Caracteres inválidos na Inscrição Estadual")) {
        return;
    }
    // Must run before `Ajusta`, since the typed length selects the row. It may also lengthen
    // `limpo_`, which is passed by reference.
    const TRegraEstadual regra = RegraPara(Complemento, limpo_);
    const std::size_t n = regra.Posicoes.size();
    // "EX" has no row and so a length of 0. Adjusting to 0 would empty the text and let it pass
    // the length check below.
    if (n > 0) Ajusta(n);

    const std::string invalida = "Insc.Estadual inválida para " + Complemento + " ";
    if (!Exige(limpo_.size() == n, invalida + "Tamanho inválido: Esperado " + std::to_string(n) +
                                       " caracteres, mas foram digitados somente " + std::to_string(limpo_.size()) +
                                       " caracteres.")) {
        return;
    }
    // This also guarantees that `Calcula` meets only digits, apart from the leading "P".
    for (std::size_t i = 0; i < n; ++i) {
        const std::string esperado = RegraDaPosicao(regra.Posicoes[i]);
        if (Aceita(esperado, limpo_[i])) continue;
        mensagem_ = invalida + "Dígito " + std::to_string(i + 1) + " deveria ser " + esperado + " ";
        return;
    }
    const auto confere = [&](const TDigitoEstadual& digito, char marca) {
        return ComparaDigitos(std::to_string(Calcula(limpo_, digito, regra)),
                              limpo_.substr(regra.Posicoes.find(marca), 1), invalida + "Dígito verificador inválido.",
                              ".. Calculado: ");
    };
    // The second digit is checked only after the first has matched, because its sum includes the
    // first one as typed. In BA the first to be checked is the last character.
    if (confere(regra.X, 'X') && regra.Y.Conjunto > 0) confere(regra.Y, 'Y');
}

}  // namespace torvic::boleto
