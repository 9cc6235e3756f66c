#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

#include "base/erro.h"

namespace torvic {

enum class TArredondamento {
    Comercial,  ///< halves away from zero
    Bancario,   ///< halves to the even neighbour
    Corte,      ///< towards zero
};

/// An exact amount, or percentage, with four decimals. Arithmetic that would overflow throws TErro.
class TMoeda {
public:
    static constexpr std::int64_t Escala = 10000;

    constexpr TMoeda() = default;
    /// Whole reais. There is no conversion from double: write 12.5_rs, or call DeReal.
    template <std::integral T>
    constexpr TMoeda(T reais) : unidades_(Produto(static_cast<std::int64_t>(reais), Escala)) {}

    /// From ten-thousandths.
    static constexpr TMoeda DeUnidades(std::int64_t unidades) {
        TMoeda moeda;
        moeda.unidades_ = unidades;
        return moeda;
    }
    static constexpr TMoeda DeCentavos(std::int64_t centavos) { return DeUnidades(Produto(centavos, 100)); }
    /// From "-1234.5" or "1.2e3", as a server or a literal writes it. Further decimals are rounded.
    static std::optional<TMoeda> DeDecimal(std::string_view texto);
    /// From "1.234,5" or "1234,5". A "." must be followed by three digits.
    static std::optional<TMoeda> DeBrasileiro(std::string_view texto);
    /// Through the shortest decimal text of the number, so 0.29 is exactly 0,29. Throws when out of range.
    static TMoeda DeReal(double valor);

    constexpr std::int64_t Unidades() const { return unidades_; }
    std::int64_t Centavos(TArredondamento modo = TArredondamento::Comercial) const;
    constexpr double Real() const { return static_cast<double>(unidades_) / Escala; }
    constexpr TMoeda Absoluto() const { return unidades_ < 0 ? -*this : *this; }

    TMoeda Arredondada(int casas = 2, TArredondamento modo = TArredondamento::Comercial) const;
    TMoeda Truncada(int casas = 2) const { return Arredondada(casas, TArredondamento::Corte); }
    /// this x parte / todo, rounded once, at `casas` decimals. Throws when `todo` is zero.
    TMoeda Proporcao(TMoeda parte, TMoeda todo, int casas = 4, TArredondamento modo = TArredondamento::Comercial) const;
    /// `taxa` per cent of this amount, rounded once, at `casas` decimals.
    TMoeda Percentual(TMoeda taxa, int casas = 4, TArredondamento modo = TArredondamento::Comercial) const {
        return Proporcao(taxa, 100, casas, modo);
    }

    /// "1234.5": for SQL and files.
    std::string Decimal() const;
    /// "1234,5": as a field reads as text.
    std::string Brasileiro() const;
    /// "1.234,50", rounded to `casas` decimals.
    std::string Formatada(int casas = 2, bool comMilhar = true) const;

    friend constexpr auto operator<=>(TMoeda, TMoeda) = default;
    constexpr TMoeda operator-() const { return DeUnidades(Produto(unidades_, -1)); }
    friend constexpr TMoeda operator+(TMoeda a, TMoeda b) {
        std::int64_t soma = 0;
        if (__builtin_add_overflow(a.unidades_, b.unidades_, &soma)) Estouro();
        return DeUnidades(soma);
    }
    friend constexpr TMoeda operator-(TMoeda a, TMoeda b) { return a + -b; }
    /// Products and quotients are rounded at the fourth decimal, halves away from zero.
    friend TMoeda operator*(TMoeda a, TMoeda b) { return a.Proporcao(b, 1); }
    friend TMoeda operator/(TMoeda a, TMoeda b) { return a.Proporcao(1, b); }
    constexpr TMoeda& operator+=(TMoeda outra) { return *this = *this + outra; }
    constexpr TMoeda& operator-=(TMoeda outra) { return *this = *this - outra; }

private:
    [[noreturn]] static void Estouro();
    static constexpr std::int64_t Produto(std::int64_t a, std::int64_t b) {
        std::int64_t produto = 0;
        if (__builtin_mul_overflow(a, b, &produto)) Estouro();
        return produto;
    }
    static TMoeda DeLargo(__int128_t unidades);

    std::int64_t unidades_ = 0;
};

/// Whether two amounts are the same once rounded to centavos.
inline bool IguaisEmCentavos(TMoeda a, TMoeda b) {
    return a.Centavos() == b.Centavos();
}

/// An exact amount in the source: 150.25_rs.
consteval TMoeda operator""_rs(const char* literal) {
    std::int64_t unidades = 0;
    std::int64_t peso = 0;
    for (const char c : std::string_view(literal)) {
        if (c == '\'') continue;
        if (c == '.') {
            peso = TMoeda::Escala;
        } else if (c < '0' || c > '9' || peso == 1) {
            throw "an amount is digits with at most four decimals";
        } else if (peso == 0) {
            unidades = unidades * 10 + (c - '0') * TMoeda::Escala;
        } else {
            peso /= 10;
            unidades += (c - '0') * peso;
        }
    }
    return TMoeda::DeUnidades(unidades);
}

std::ostream& operator<<(std::ostream& saida, TMoeda valor);

}  // namespace torvic
