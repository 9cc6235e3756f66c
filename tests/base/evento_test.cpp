#include "base/evento.h"

#include <gtest/gtest.h>

#include <string>

namespace torvic {
namespace {

TEST(Evento, ASubscriptionTakesOnlyItsOwnHandlerAway) {
    std::string chamados;
    TInscricao ultima;  // outlives the event
    TEvento<> evento;
    {
        const TInscricao passageira = evento.Inscreve([&] { chamados += 'a'; });
        evento += [&] { chamados += 'b'; };
        evento();
    }
    evento();
    EXPECT_EQ(chamados, "abb");

    TInscricao dispensada;
    ultima = evento.Inscreve([&] { dispensada = {}; });
    dispensada = evento.Inscreve([&] { chamados += 'c'; });
    evento();
    EXPECT_EQ(chamados, "abbb") << "one dropped while the event runs is not called";
}

}  // namespace
}  // namespace torvic
