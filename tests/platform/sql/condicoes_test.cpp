/*
 * Checks that searching a name by its beginning ignores apostrophes on either side, and that the
 * condition run by the server and the NomeParaBusca form compared in memory agree.
 */
#include "platform/sql/condicoes.h"

#include <gtest/gtest.h>

#include "platform/texto.h"
#include "support/servidor.h"

namespace torvic {

TEST(Condicoes, ANameIsFoundWhateverApostrophesItIsStoredOrSoughtWith) {
    TConexao conexao{BancoDeTeste()};
    // In the last case the underscore must match itself; as a wildcard it would find SANTANA.
    const std::tuple<const char*, const char*, bool> casos[] = {
        {"SANTANA", "sant'a", true},  {"SANT'ANA", "sant'ana", true}, {"SANT'ANA", "santa", true},
        {"SANTANA", "'santa'", true}, {"SANT'ANA", "sant'o", false},  {"SANTANA", "s_nt'", false},
    };
    for (const auto& [gravado, procurado, acha] : casos) {
        const auto acham = [&](const TSql& condicao) { return conexao.Valor({"select ?", condicao}).Inteiro() == 1; };
        const TSql nome{"?", gravado};
        EXPECT_EQ(acham(NomeSemApostrofoComo(nome, ComecaCom(procurado))), acha) << procurado;
        EXPECT_EQ(NomeParaBusca(gravado).startsWith(NomeParaBusca(procurado)), acha) << procurado;
        // The quick one leaves a name's own apostrophes to be typed.
        const bool digitado = QString(procurado).contains('\'') || !QString(gravado).contains('\'');
        // SANT'ANA sought as "santa" is found above but not here.
        EXPECT_EQ(acham(NomeComo(nome, ComecaCom(procurado))), acha && digitado) << procurado;
    }
}

}  // namespace torvic
