#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "boleto/cnab/datas.h"
#include "boleto/cnab/remessa.h"

/// The fields of a remittance record. Each is a column (from 1), a width, a format and the source of its value.
namespace torvic::boleto::cnab {

/// Where a value comes from: a lambda without captures over a `TTitulo`, a `TCedente` or the whole `TRemessa`, and
/// the name that a refusal calls it by. A value that can always be written needs no name.
template <typename T>
struct TFonte {
    template <typename TLambda>
    requires std::is_empty_v<TLambda>
    constexpr TFonte(std::string_view nome, TLambda) : Nome(nome), Le(&Chama<TLambda>) {}
    template <typename TLambda>
    requires std::is_empty_v<TLambda>
    constexpr TFonte(TLambda lambda) : TFonte({}, lambda) {}

    T operator()(const TRemessa& remessa) const { return Le(remessa); }

    std::string_view Nome;
    T (*Le)(const TRemessa&);

private:
    template <typename TValor>
    static T Converte(TValor&& valor) {
        if constexpr (std::is_same_v<T, std::string> && std::is_integral_v<std::decay_t<TValor>>) {
            return std::to_string(valor);
        } else {
            return T(std::forward<TValor>(valor));
        }
    }
    template <typename TLambda>
    static T Chama(const TRemessa& remessa) {
        if constexpr (std::is_invocable_v<TLambda, const TTitulo&>) {
            return Converte(TLambda{}(remessa.Titulo));
        } else if constexpr (std::is_invocable_v<TLambda, const TCedente&>) {
            return Converte(TLambda{}(remessa.Cedente));
        } else {
            return Converte(TLambda{}(remessa));
        }
    }
};
using TFonteTexto = TFonte<std::string>;  ///< its lambda may also return an integer
using TFonteValor = TFonte<TMoeda>;
using TFonteData = TFonte<TData>;

/// What becomes of a value that is not as wide as its field.
enum class TAjuste : std::uint8_t {
    Corta,   ///< padded, or cut on the right
    Recusa,  ///< trimmed and padded; refused when negative, or too long even without its leading zeros
    Exato,   ///< refused
};

enum class TCaixa : std::uint8_t { ComoEsta, Maiusculas, MaiusculasAcentuadas };

/// Made by the functions below, and refined by its own: `Texto(235, 40, NomeSacado).SemAcentos()`.
struct TCampo {
    int Posicao = 0;
    int Largura = 0;
    std::string_view Nome;
    // The value is the first of these that is set.
    std::string (*LeTexto)(const TRemessa&) = nullptr;
    TMoeda (*LeValor)(const TRemessa&) = nullptr;
    TData (*LeData)(const TRemessa&) = nullptr;
    std::string_view Literal;
    bool Constante = false;

    char Enchimento = ' ';
    bool AlinhaADireita = false;
    TAjuste Ajuste = TAjuste::Corta;
    TMascara Mascara = ddmmaa;
    std::uint8_t Casas = 2;
    TCaixa Caixa = TCaixa::ComoEsta;
    bool TiraAcentos = false;
    bool ExigeValor = false;

    constexpr int Fim() const { return Posicao + Largura; }

    template <typename T>
    constexpr TCampo Com(T TCampo::*membro, T valor) const {
        TCampo campo = *this;
        campo.*membro = valor;
        return campo;
    }
    constexpr TCampo SemAcentos() const { return Com(&TCampo::TiraAcentos, true); }
    /// Changes a to z only.
    constexpr TCampo EmMaiusculas() const { return Com(&TCampo::Caixa, TCaixa::Maiusculas); }
    constexpr TCampo ADireita() const { return Com(&TCampo::AlinhaADireita, true); }
    /// For an identifier among blanks: refuse it rather than cut it.
    constexpr TCampo SemCorte() const { return Com(&TCampo::Ajuste, TAjuste::Recusa); }
    /// For a number that the bank wants cut.
    constexpr TCampo Cortado() const { return Com(&TCampo::Ajuste, TAjuste::Corta); }
    /// Refuse an empty value rather than fill the field.
    constexpr TCampo Obrigatorio() const { return Com(&TCampo::ExigeValor, true); }
    /// The padding, which is also what an empty text or "no date" is written as.
    constexpr TCampo Enchendo(char enchimento) const { return Com(&TCampo::Enchimento, enchimento); }
};

/// A constant, followed by blanks up to `largura`.
constexpr TCampo Fixo(int posicao, int largura, std::string_view texto) {
    if (std::ranges::count_if(texto, [](char c) { return (c & 0xC0) != 0x80; }) > largura) throw "constant too long";
    return {.Posicao = posicao, .Largura = largura, .Literal = texto, .Constante = true};
}
constexpr TCampo Fixo(int posicao, std::string_view ascii) {
    return Fixo(posicao, static_cast<int>(ascii.size()), ascii);
}
constexpr TCampo Brancos(int posicao, int largura) {
    return Fixo(posicao, largura, "");
}
constexpr TCampo Zeros(int posicao, int largura) {
    return Brancos(posicao, largura).Enchendo('0');
}

/// Names, addresses and messages: blanks on the right, cut when too long.
constexpr TCampo Texto(int posicao, int largura, TFonteTexto fonte) {
    return {.Posicao = posicao, .Largura = largura, .Nome = fonte.Nome, .LeTexto = fonte.Le};
}
/// Numbers and identifiers: zeros on the left, refused when too long.
constexpr TCampo Numero(int posicao, int largura, TFonteTexto fonte) {
    return Texto(posicao, largura, fonte).Enchendo('0').ADireita().SemCorte();
}
constexpr TCampo ZerosADireita(int posicao, int largura, TFonteTexto fonte) {
    return Texto(posicao, largura, fonte).Enchendo('0').SemCorte();
}
/// Exactly as wide as the field, or refused. So a value that the bank has no code for is an empty text.
constexpr TCampo Codigo(int posicao, int largura, TFonteTexto fonte) {
    TCampo campo = Texto(posicao, largura, fonte);
    campo.Ajuste = TAjuste::Exato;
    return campo;
}
/// The first character of a check digit; `vazio` when there is none.
constexpr TCampo Digito(int posicao, TFonteTexto fonte, char vazio) {
    return Texto(posicao, 1, fonte).Enchendo(vazio);
}

/// An amount or a rate with `casas` implied decimals, halves to even. Refused when negative or too large.
constexpr TCampo Escalado(int posicao, int largura, std::uint8_t casas, TFonteValor fonte) {
    return {.Posicao = posicao,
            .Largura = largura,
            .Nome = fonte.Nome,
            .LeValor = fonte.Le,
            .Enchimento = '0',
            .AlinhaADireita = true,
            .Ajuste = TAjuste::Recusa,
            .Casas = casas};
}
constexpr TCampo Centavos(int posicao, int largura, TFonteValor fonte) {
    return Escalado(posicao, largura, 2, fonte);
}

/// Zeros for no date.
constexpr TCampo Data(int posicao, TMascara mascara, TFonteData fonte) {
    return {.Posicao = posicao,
            .Largura = LarguraDe(mascara),
            .Nome = fonte.Nome,
            .LeData = fonte.Le,
            .Enchimento = '0',
            .Mascara = mascara};
}

}  // namespace torvic::boleto::cnab
