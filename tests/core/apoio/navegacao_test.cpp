#include "core/navegacao.h"

#include <gtest/gtest.h>

namespace torvic {
namespace {

/// Whether a list that fills in one member only compiles.
template <class TLista>
concept AceitaFalta = requires {
    TLista{.ParaTimers = [] {}};
};

TEST(Navegacao, NoOpenerCanBeForgottenAndAnUnfilledOneDoesNothing) {
    EXPECT_FALSE(AceitaFalta<TNavegacao>);
    TNavegacao vazia;
    vazia.ParaTimers();
    EXPECT_FALSE(vazia.SemInternet());
    EXPECT_EQ(vazia.VidaMostrar("ACME", {}, 0).Fantasia, QString());
}

}  // namespace
}  // namespace torvic
