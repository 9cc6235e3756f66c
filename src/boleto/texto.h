#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/digitos.h"
#include "base/moeda.h"

/// Small text routines of the slip engine. Positions count from 1, as in the banks' manuals, and count bytes.
namespace torvic::boleto {

using TLinhas = std::vector<std::string>;

template <typename... TPartes>
std::string Junta(const TPartes&... partes) {
    std::string texto;
    texto.reserve((std::string_view(partes).size() + ...));
    (texto.append(partes), ...);
    return texto;
}

/// These three give what there is of the range, and never fail.
constexpr std::string_view Primeiros(std::string_view texto, std::size_t quantos) {
    return texto.substr(0, quantos);
}
constexpr std::string_view Ultimos(std::string_view texto, std::size_t quantos) {
    return texto.size() > quantos ? texto.substr(texto.size() - quantos) : texto;
}
constexpr std::string_view Trecho(std::string_view texto, std::size_t posicao, std::size_t quantos) {
    return posicao > texto.size() ? std::string_view() : texto.substr(posicao - 1, quantos);
}

/// The line of that index, counted from 0; empty when there is none.
inline std::string_view LinhaDe(const TLinhas& linhas, std::size_t indice) {
    return indice < linhas.size() ? std::string_view(linhas[indice]) : std::string_view();
}

inline std::int64_t ComoInteiro(std::string_view texto, std::int64_t padrao = 0) {
    return LeInteiro(texto).value_or(padrao);
}

/// Changes a to z only.
std::string Maiusculas(std::string_view texto);
bool EhLetraOuDigito(char c);
bool TemLetras(std::string_view texto);

/// Whether a number is not negative and has at most `largura` characters after its leading zeros.
bool Cabe(std::string_view numero, std::size_t largura);
[[noreturn]] void RecusaNumero(std::string_view numero, std::size_t largura, std::string_view campo);

/// `numero` trimmed, without surplus leading zeros and zero-filled to `largura`. A number is never cut: one that does
/// not fit throws `TErro`, naming `campo`.
std::string NumeroDeLargura(std::string_view numero, std::size_t largura, std::string_view campo);
std::string NumeroDeLargura(std::int64_t numero, std::size_t largura, std::string_view campo);

/// `NumeroDeLargura` of the digits alone, for a barcode. An agency typed as "0284-5" is refused, not taken as 2845.
std::string DigitosDeLargura(std::string_view texto, std::size_t largura, std::string_view campo);

/// The digits of an amount with `casas` implied decimals, halves to even: 1,5 with two is "150".
std::string ComCasasImplicitas(TMoeda valor, int casas);

/// `NumeroDeLargura` for a number above zero; any other text ("RG", "0284-5", "0") as it is.
std::string NumeroOuTexto(std::string_view texto, std::size_t largura, std::string_view campo);

/// The letters and digits of a CPF or CNPJ, in capitals: "12.abc.345/01de-35" gives "12ABC34501DE35".
std::string SemPontuacao(std::string_view documento);
/// Whether two are the same, whatever their punctuation and leading zeros.
bool MesmoDocumento(std::string_view a, std::string_view b);
/// Whether that is a CNPJ by its form. The first twelve of its fourteen places may be letters.
bool TemFormaDeCNPJ(std::string_view semPontuacao);
/// `SemPontuacao`, for a bank's record. One with letters that is not a CNPJ throws.
std::string NumeroDoDocumento(std::string_view documento, std::string_view campo);

/// The digits of a postal code. More than eight throw: without its leading zero it would be another town's.
std::string DigitosDoCEP(std::string_view cep, std::string_view campo);

/// Whether `item` is in a list such as "2 6 9-12 A1". Numbers compare by value, so "06" is in it.
bool EstaNaLista(std::string_view item, std::string_view lista);

/// Looks `chave` up in a table such as "DM=01 NP=02".
std::string Traduz(std::string_view chave, std::string_view tabela, std::string_view padrao = {});
/// The other way round: "02" gives "NP".
std::string TraduzDeVolta(std::string_view valor, std::string_view tabela, std::string_view padrao = {});

/// The code of an enumeration value: `CodigoDe(pessoa, {{pFisica, "1"}, {pJuridica, "2"}}, "9")`.
template <typename TEnum>
std::string CodigoDe(TEnum valor, std::initializer_list<std::pair<TEnum, std::string_view>> codigos,
                     std::string_view padrao = {}) {
    for (const auto& [chave, codigo] : codigos) {
        if (chave == valor) return std::string(codigo);
    }
    return std::string(padrao);
}

}  // namespace torvic::boleto
