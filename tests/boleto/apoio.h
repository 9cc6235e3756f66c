#pragma once

#include <gmock/gmock.h>

#include <initializer_list>
#include <utility>

#include "support/retorno_bancario.h"

namespace torvic::boleto {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// The message of the `TErro` that `acao` throws; empty when it throws none.
template <typename TAcao>
std::string Recusa(TAcao acao) {
    try {
        acao();
    } catch (const TErro& erro) {
        return erro.what();
    }
    return {};
}

/// Expects each text, written in UTF-8, at its column of a record.
inline void Confere(std::string_view registro, std::initializer_list<std::pair<int, std::string>> campos) {
    for (const auto& [posicao, texto] : campos) {
        EXPECT_EQ(DeCp1252(Trecho(registro, posicao, Comprimento(texto))), texto)
            << "column " << posicao << " of " << DeCp1252(Primeiros(registro, 20));
    }
}

/// What kind each record is: its first character in CNAB 400; in CNAB 240 its segment letter, or else its type.
inline std::string TiposDe(const TLinhas& linhas) {
    std::string tipos;
    for (const std::string& linha : linhas) tipos += linha[linha.size() != 240 ? 0 : linha[7] == '3' ? 13 : 7];
    return tipos;
}

/// A return with `texto` written over a line, counted from 1.
inline std::string Alterado(std::string retorno, int linha, int posicao, std::string_view texto) {
    const std::size_t passo = retorno.find('\n') + 1;
    return retorno.replace((linha - 1) * passo + posicao - 1, texto.size(), texto);
}

}  // namespace torvic::boleto
