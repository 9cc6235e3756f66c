#pragma once

#include <gtest/gtest.h>

#include <QScopedValueRollback>

#include "platform/sql/conexao.h"

namespace torvic {

/// While it lives, whoever waits long for the server cannot give up. The first such wait ends with `termina`.
class TEsperaSemSaida {
public:
    explicit TEsperaSemSaida(std::function<void()> termina) {
        termina_ = std::move(termina);
        esperas_ = 0;
    }
    ~TEsperaSemSaida() { EXPECT_EQ(esperas_, 1); }

    /// Whether that one is over.
    static bool Houve() { return esperas_ > 0; }

private:
    static std::shared_ptr<void> Demorou(bool armazena) {
        EXPECT_TRUE(armazena);
        ++esperas_;
        termina_();
        return {};
    }

    static inline std::function<void()> termina_;
    static inline int esperas_ = 0;
    const QScopedValueRollback<decltype(TConexao::AoDemorar)> demora_{TConexao::AoDemorar, Demorou};
};

}  // namespace torvic
