#pragma once

#include <gtest/gtest.h>

#include <QScopedValueRollback>

#include "platform/sql/conexao.h"

namespace torvic {

/// While it lives, somebody waits for the server and cannot give up. Each wait ends with `termina`; one before the
/// commit, as on a busy computer, does not count.
class TEsperaSemSaida {
public:
    explicit TEsperaSemSaida(std::function<void()> termina) {
        termina_ = std::move(termina);
        esperas_ = 0;
    }
    ~TEsperaSemSaida() { EXPECT_GT(esperas_, 0); }

    /// Whether it is over.
    static bool Houve() { return esperas_ > 0; }

private:
    static std::shared_ptr<void> Demorou(bool armazena) {
        esperas_ += armazena;
        termina_();
        return {};
    }

    static inline std::function<void()> termina_;
    static inline int esperas_ = 0;
    const QScopedValueRollback<decltype(TConexao::AoDemorar)> demora_{TConexao::AoDemorar, Demorou};
};

}  // namespace torvic
