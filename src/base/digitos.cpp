#include "base/digitos.h"

#include <algorithm>
#include <charconv>

namespace torvic {

bool TodoDigitos(std::string_view texto) {
    return !texto.empty() && std::ranges::all_of(texto, EhDigito);
}

std::string SoDigitos(std::string_view texto) {
    std::string digitos;
    std::ranges::copy_if(texto, std::back_inserter(digitos), EhDigito);
    return digitos;
}

std::string_view Aparado(std::string_view texto) {
    const auto branco = [](char c) { return static_cast<unsigned char>(c) <= ' '; };
    while (!texto.empty() && branco(texto.front())) texto.remove_prefix(1);
    while (!texto.empty() && branco(texto.back())) texto.remove_suffix(1);
    return texto;
}

std::string_view SemZerosAEsquerda(std::string_view texto) {
    return texto.substr(std::min(texto.find_first_not_of('0'), texto.size()));
}

std::string ZerosAEsquerda(std::string_view texto, std::size_t largura) {
    std::string cheio(largura - std::min(largura, texto.size()), '0');
    cheio += texto;
    return cheio;
}

std::string ZerosAEsquerda(std::int64_t numero, std::size_t largura) {
    const std::string texto = std::to_string(numero);
    if (numero >= 0) return ZerosAEsquerda(texto, largura);
    return '-' + ZerosAEsquerda(std::string_view(texto).substr(1), largura > 0 ? largura - 1 : 0);
}

std::string ComMilhar(std::string_view digitos) {
    std::string texto;
    for (std::size_t i = 0; i < digitos.size(); ++i) {
        if (i > 0 && (digitos.size() - i) % 3 == 0) texto += '.';
        texto += digitos[i];
    }
    return texto;
}

std::optional<std::int64_t> LeInteiro(std::string_view texto) {
    texto = Aparado(texto);
    if (texto.starts_with('+') && !texto.starts_with("+-")) texto.remove_prefix(1);
    std::int64_t numero = 0;
    const auto [fim, erro] = std::from_chars(texto.data(), texto.data() + texto.size(), numero);
    if (erro != std::errc{} || fim != texto.data() + texto.size()) return {};
    return numero;
}

std::optional<std::string> DecimalDeBrasileiro(std::string_view texto) {
    texto = Aparado(texto);
    std::string decimal = texto.starts_with('-') ? "-" : "";
    if (texto.starts_with('-') || texto.starts_with('+')) texto.remove_prefix(1);

    const auto virgula = std::min(texto.find(','), texto.size());
    const std::string_view inteira = texto.substr(0, virgula);
    const std::string_view fracao = texto.substr(std::min(virgula + 1, texto.size()));
    const std::string digitos = SoDigitos(inteira);
    if (inteira != digitos && inteira != ComMilhar(digitos)) return {};
    if (fracao.empty() ? digitos.empty() : !TodoDigitos(fracao)) return {};

    decimal += digitos.empty() ? "0" : digitos;
    if (!fracao.empty()) decimal.append(".").append(fracao);
    return decimal;
}

}  // namespace torvic
