/*
 * Puts separators into document numbers by filling the "*" places of a mask. Most routines reduce
 * the text to the characters they want and pass it through `Mascara`, which cuts it to the
 * capacity of the mask, and then `AplicaMascara`, which fills from the right and pads with zeros.
 * Phones and state registrations first choose a mask by length, prefix or state. Nothing is
 * validated, so a wrong number still comes out formatted.
 */
#include "boleto/validation/formatos.h"

#include <algorithm>

#include "boleto/texto.h"

namespace torvic::boleto {
namespace {

/// Keeps the left end of a text that is too long.
std::string Mascara(std::string_view texto, std::string_view mascara) {
    // The number of "*" is the capacity of the mask. Without this cut `AplicaMascara` would drop
    // the surplus from the left instead, and a 12-digit CPF would lose its first digit.
    return AplicaMascara(Primeiros(Aparado(texto), std::ranges::count(mascara, '*')), mascara);
}

}  // namespace

// For example, "1234" in "**-***" gives "01-234". The result is always as long as the mask.
std::string AplicaMascara(std::string_view texto, std::string_view mascara) {
    texto = Aparado(texto);
    std::string resultado(mascara);
    auto proximo = texto.rbegin();
    for (auto c = resultado.rbegin(); c != resultado.rend(); ++c) {
        if (*c == '*') *c = proximo == texto.rend() ? '0' : *proximo++;
    }
    return resultado;
}

std::string FormataCPF(std::string_view texto) {
    return Mascara(SoDigitos(texto), "***.***.***-**");
}
std::string FormataCNPJ(std::string_view texto) {
    const std::string numero = SemPontuacao(texto);
    // Letters are kept only when the whole text has the shape of a CNPJ; otherwise just its digits
    // go into the mask.
    return Mascara(TemFormaDeCNPJ(numero) ? numero : SoDigitos(texto), "**.***.***/****-**");
}
std::string FormataCAEPF(std::string_view texto) {
    return Mascara(SoDigitos(texto), "***.***.***/***-**");
}
std::string FormataNumCheque(std::string_view texto) {
    // Only trimmed, not reduced to digits: a separator left in the text would take up a "*" place.
    return Mascara(texto, "******-*");
}
std::string FormataPIS(std::string_view texto) {
    return Mascara(texto, "**.*****.***.*");
}
std::string FormataSuframa(std::string_view texto) {
    return std::string(texto);
}
std::string FormataCEPNumero(int cep) {
    return FormataCEP(std::to_string(cep));
}

std::string FormataCPFouCNPJ(std::string_view texto) {
    const std::string digitos = SoDigitos(texto);
    if (digitos.empty()) return {};
    if (TemLetras(texto)) return TemFormaDeCNPJ(SemPontuacao(texto)) ? FormataCNPJ(texto) : std::string(Aparado(texto));
    return digitos.size() > 11 ? FormataCNPJ(digitos) : FormataCPF(digitos);
}

std::string FormataCEP(std::string_view texto) {
    std::string digitos = SoDigitos(texto);
    // A short code is taken as a prefix, so the zeros go on the right before the mask pads the
    // left: "1310" becomes "1310000" and then "01310-000".
    if (digitos.size() <= 5) digitos += "000";
    return Mascara(digitos, "*****-***");
}

std::string FormataPlaca(std::string_view texto) {
    const std::string placa = Maiusculas(Aparado(texto));
    return Junta(Primeiros(placa, 3), "-", Trecho(placa, 4, 4));
}

std::string FormataTelefone(std::string_view texto, std::string_view dddPadrao) {
    const std::string digitado = SoDigitos(texto);
    std::string numero(SemZerosAEsquerda(digitado));
    if (numero.empty()) return {};
    if (numero.size() <= 9) numero.insert(0, Primeiros(dddPadrao, 2));
    // Removes a trunk zero after the country code: 55011987654321 becomes 5511987654321, shown as
    // "+55(11)98765-4321".
    if (numero.size() > 12) numero = Junta(Primeiros(numero, 2), SemZerosAEsquerda(numero.substr(2)));

    // The leading zero is looked up in the typed digits because `numero` has lost it. The 11
    // places of the mask put it back: 08001234567 gives "0800-123-4567".
    const bool gratuito = digitado.starts_with('0') && Trecho(numero, 2, 2) == "00";
    switch (numero.size()) {
        case 9: return AplicaMascara(numero, "*****-****");
        case 10: return AplicaMascara(numero, gratuito ? "****-***-****" : "(**)****-****");
        case 11: return AplicaMascara(numero, "(**)*****-****");
        case 12: return AplicaMascara(numero, "+**(**)****-****");
        default: return AplicaMascara(numero, numero.size() < 9 ? "****-****" : "+**(**)*****-****");
    }
}

std::string FormataInscricaoEstadual(std::string_view texto, std::string_view uf) {
    // Returned before the mask is applied, which would otherwise spread the letters of the word
    // over its places.
    if (Maiusculas(Aparado(texto)) == "ISENTO") return std::string(texto);
    std::string limpo(texto);
    std::erase_if(limpo, [](char c) { return !EhLetraOuDigito(c); });
    return AplicaMascara(limpo, MascaraInscricaoEstadual(texto, uf));
}

std::string MascaraInscricaoEstadual(std::string_view texto, std::string_view uf) {
    const std::size_t n = texto.size();
    // Built on every call because some rows depend on the text: PE, RN, RO and TO have two
    // lengths, and SP has another mask for a leading "P".
    const struct {
        std::string_view Estados;
        const char* Mascara;
    } mascaras[] = {
        {"AC", "**.***.***/***-**"},
        {"AL AP ES MA PI", "*********"},
        {"AM GO MS SE", "**.***.***-*"},
        {"BA", "*******-**"},
        {"CE PB RR", "********-*"},
        {"DF", "***********-**"},
        {"MT", "**********-*"},
        {"MG", "***.***.***/****"},
        {"PA", "**-******-*"},
        {"PR", "***.*****-**"},
        {"PE", n > 9 ? "**.*.***.*******-*" : "*******-**"},
        {"RJ", "**.***.**-*"},
        {"RN", n > 9 ? "**.*.***.***-*" : "**.***.***-*"},
        {"RS", "***/*******"},
        {"RO", n > 13 ? "*************-*" : "***.*****-*"},
        {"SC", "***.***.***"},
        {"SP", n >= 2 && texto.starts_with('P') ? "*-********.*/***" : "***.***.***.***"},
        {"TO", n == 11 ? "**.**.******-*" : "**.***.***-*"},
    };
    const std::string estado = Maiusculas(uf);
    for (const auto& linha : mascaras) {
        if (EstaNaLista(estado, linha.Estados)) return linha.Mascara;
    }
    // A state without a row gets a mask of plain "*", which adds no separators.
    return std::string(n, '*');
}

}  // namespace torvic::boleto
