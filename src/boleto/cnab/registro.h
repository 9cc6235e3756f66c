#pragma once

#include <algorithm>
#include <array>
#include <initializer_list>
#include <span>

#include "boleto/cnab/campo.h"

namespace torvic::boleto::cnab {

/// A record of a remittance, as a table of fields. One that leaves a gap, overlaps or misses its width does not
/// compile, and the error shows the column as the subscript of `gapOrOverlapAtColumn`.
/// Always declare a record `constexpr`: that is what makes the check run in the compiler.
///
///     constexpr TRegistro Trailer(400, {Fixo(1, "9"), Brancos(2, 393), Numero(395, 6, Sequencia)});
class TRegistro {
public:
    constexpr TRegistro(int largura, std::initializer_list<TCampo> campos) : largura_(largura) {
        for (const TCampo& campo : campos) Acrescenta(campo);
        ExigeCobertura();
    }

    /// This record followed by more fields, up to a greater width.
    constexpr TRegistro Seguido(int largura, std::initializer_list<TCampo> campos) const {
        TRegistro longo = *this;
        longo.largura_ = largura;
        for (const TCampo& campo : campos) longo.Acrescenta(campo);
        longo.ExigeCobertura();
        return longo;
    }

    /// This record with other fields in some ranges. Blanks and zeros give way column by column; any other field
    /// must be replaced whole.
    constexpr TRegistro Variante(std::initializer_list<TCampo> trocas) const {
        TRegistro variante = *this;
        variante.quantos_ = 0;
        for (const TCampo& troca : trocas) variante.Acrescenta(troca);
        for (const TCampo& campo : Campos()) variante.AcrescentaOQueSobra(campo, trocas);
        std::ranges::sort(variante.campos_.begin(), variante.campos_.begin() + variante.quantos_, {}, &TCampo::Posicao);
        variante.ExigeCobertura();
        return variante;
    }

    /// Upper-cases the whole record: a to z only, unless `caixa` says otherwise.
    constexpr TRegistro EmMaiusculas(TCaixa caixa = TCaixa::Maiusculas) const {
        TRegistro registro = *this;
        registro.caixa_ = caixa;
        return registro;
    }

    constexpr int Largura() const { return largura_; }
    constexpr TCaixa Caixa() const { return caixa_; }
    constexpr std::span<const TCampo> Campos() const { return {campos_.data(), quantos_}; }

private:
    constexpr void Acrescenta(const TCampo& campo) { campos_.at(quantos_++) = campo; }

    constexpr void AcrescentaOQueSobra(TCampo campo, std::initializer_list<TCampo> trocas) {
        const int fim = campo.Fim();
        const bool enchimento = campo.Constante && campo.Literal.empty();
        for (const TCampo& troca : trocas) {
            if (troca.Fim() <= campo.Posicao || troca.Posicao >= fim) continue;
            if (!enchimento) return;
            campo.Largura = troca.Posicao - campo.Posicao;
            if (campo.Largura > 0) Acrescenta(campo);
            campo.Posicao = troca.Fim();
        }
        campo.Largura = fim - campo.Posicao;
        if (campo.Largura > 0) Acrescenta(campo);
    }

    constexpr void ExigeCobertura() const {
        bool gapOrOverlapAtColumn[1] = {};
        int coluna = 1;
        for (const TCampo& campo : Campos()) {
            if (campo.Posicao != coluna || campo.Largura < 1) gapOrOverlapAtColumn[coluna] = true;
            coluna = campo.Fim();
        }
        if (coluna != largura_ + 1) gapOrOverlapAtColumn[coluna] = true;
        static_cast<void>(gapOrOverlapAtColumn);
    }

    std::array<TCampo, 64> campos_{};
    std::size_t quantos_ = 0;
    int largura_;
    TCaixa caixa_ = TCaixa::ComoEsta;
};

}  // namespace torvic::boleto::cnab
