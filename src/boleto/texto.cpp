/*
 * Turns loose text from callers into the fixed fields of bank records and barcodes, and looks
 * codes up in tables written as blank-separated words. `DigitosDeLargura`, `NumeroOuTexto` and the
 * integer overload hand numbers to the text form of `NumeroDeLargura`, which checks with `Cabe`,
 * refuses through `RecusaNumero` and only then pads. Nothing here keeps state between calls.
 */
#include "boleto/texto.h"

#include <algorithm>

#include "base/erro.h"

namespace torvic::boleto {
namespace {

bool EhLetra(char c) {
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

/// Takes the next blank-separated word off `lista`.
std::string_view Proxima(std::string_view& lista) {
    const std::string_view palavra = lista.substr(0, lista.find(' '));
    // The last word has no blank after it, so the cut is held to what is left; `remove_prefix`
    // beyond the end is undefined.
    lista.remove_prefix(std::min(lista.size(), palavra.size() + 1));
    return palavra;
}

}  // namespace

std::string Maiusculas(std::string_view texto) {
    std::string resultado(texto);
    for (char& c : resultado) {
        if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
    }
    return resultado;
}

bool EhLetraOuDigito(char c) {
    return EhLetra(c) || EhDigito(c);
}

bool TemLetras(std::string_view texto) {
    return std::ranges::any_of(texto, EhLetra);
}

bool Cabe(std::string_view numero, std::size_t largura) {
    return !numero.starts_with('-') && SemZerosAEsquerda(numero).size() <= largura;
}

void RecusaNumero(std::string_view numero, std::size_t largura, std::string_view campo) {
    if (numero.starts_with('-')) throw TErro(Junta("Campo ", campo, " (", numero, ") não pode ser negativo"));
    throw TErro(Junta("Campo ", campo, " (", numero, ") não cabe em ", std::to_string(largura),
                      largura == 1 ? " posição" : " posições"));
}

std::string NumeroDeLargura(std::string_view numero, std::size_t largura, std::string_view campo) {
    numero = Aparado(numero);
    if (!Cabe(numero, largura)) RecusaNumero(numero, largura, campo);
    // `Cabe` has passed, so `Ultimos` can drop zeros only: "00045" in width 3 becomes "045", while
    // "7" is filled to "007".
    return ZerosAEsquerda(Ultimos(numero, largura), largura);
}

std::string DigitosDeLargura(std::string_view texto, std::size_t largura, std::string_view campo) {
    const std::string digitos = SoDigitos(texto);
    // A dropped separator must not hide a digit too many: "0284-5" in width 4 gives "02845", which
    // would otherwise lose its zero and pass as 2845. Plain "00284" goes on.
    if (digitos.size() > largura && digitos != Aparado(texto)) RecusaNumero(texto, largura, campo);
    return NumeroDeLargura(digitos, largura, campo);
}

std::string ComCasasImplicitas(TMoeda valor, int casas) {
    if (casas >= 4) return std::to_string(valor.Unidades()) + std::string(casas - 4, '0');
    if (valor == 0) return "0";
    constexpr std::int64_t divisores[] = {10000, 1000, 100, 10};
    casas = std::max(casas, 0);
    // `Unidades` counts ten-thousandths: 0,125 with two places is rounded to 1200 units and
    // divided by 100, giving "12". After the rounding the division drops nothing.
    return std::to_string(valor.Arredondada(casas, TArredondamento::Bancario).Unidades() / divisores[casas]);
}

std::string NumeroDeLargura(std::int64_t numero, std::size_t largura, std::string_view campo) {
    return NumeroDeLargura(std::to_string(numero), largura, campo);
}

std::string NumeroOuTexto(std::string_view texto, std::size_t largura, std::string_view campo) {
    const bool numero = TodoDigitos(SemZerosAEsquerda(Aparado(texto)));
    // Width 0 returns the text as it is, where `NumeroDeLargura` would refuse the number.
    return numero && largura > 0 ? NumeroDeLargura(texto, largura, campo) : std::string(texto);
}

std::string SemPontuacao(std::string_view documento) {
    std::string limpo = Maiusculas(documento);
    std::erase_if(limpo, [](char c) { return !EhLetraOuDigito(c); });
    return limpo;
}

bool MesmoDocumento(std::string_view a, std::string_view b) {
    return SemZerosAEsquerda(SemPontuacao(a)) == SemZerosAEsquerda(SemPontuacao(b));
}

bool TemFormaDeCNPJ(std::string_view semPontuacao) {
    // Looks at the form only; whether the last two digits agree with the rest is not computed.
    return semPontuacao.size() == 14 && std::ranges::all_of(semPontuacao, EhLetraOuDigito) &&
           TodoDigitos(Ultimos(semPontuacao, 2));
}

std::string NumeroDoDocumento(std::string_view documento, std::string_view campo) {
    std::string numero = SemPontuacao(documento);
    if (TemLetras(documento) && !TemFormaDeCNPJ(numero)) {
        throw TErro(Junta("Campo ", campo, " (", documento, ") tem letras e não é um CNPJ"));
    }
    return numero;
}

std::string DigitosDoCEP(std::string_view cep, std::string_view campo) {
    std::string digitos = SoDigitos(cep);
    // Leading zeros count here, unlike in `Cabe`. Fewer than eight digits pass and are not filled
    // up.
    if (digitos.size() > 8) RecusaNumero(cep, 8, campo);
    return digitos;
}

bool EstaNaLista(std::string_view item, std::string_view lista) {
    // -1 marks an item that is not a number and can match by its text only.
    const std::int64_t numero = TodoDigitos(item) ? ComoInteiro(item, -1) : -1;
    while (!lista.empty()) {
        const std::string_view palavra = Proxima(lista);
        if (palavra == item) return true;
        if (numero < 0) continue;
        const std::size_t traco = palavra.find('-');
        const std::int64_t de = ComoInteiro(palavra.substr(0, traco), -1);
        // A single number is a range of one: 6 runs from 6 to 6, and 10 lies within "9-12".
        const std::int64_t ate = traco == std::string_view::npos ? de : ComoInteiro(palavra.substr(traco + 1), -1);
        if (numero >= de && numero <= ate) return true;
    }
    return false;
}

std::string Traduz(std::string_view chave, std::string_view tabela, std::string_view padrao) {
    while (!tabela.empty()) {
        const std::string_view par = Proxima(tabela);
        const std::size_t igual = par.find('=');
        // A word without `=` translates to itself, since `npos + 1` is 0 and takes the whole word.
        if (par.substr(0, igual) == chave) return std::string(par.substr(igual + 1));
    }
    return std::string(padrao);
}

std::string TraduzDeVolta(std::string_view valor, std::string_view tabela, std::string_view padrao) {
    while (!tabela.empty()) {
        const std::string_view par = Proxima(tabela);
        const std::size_t igual = par.find('=');
        // Where several keys share a value, the first in the table is given back.
        if (par.substr(igual + 1) == valor) return std::string(par.substr(0, igual));
    }
    return std::string(padrao);
}

}  // namespace torvic::boleto
