#include "finance/mesa_cobranca/cobranca.h"
#include "app/programa_de_teste.h"

namespace torvic {
namespace {

using BillingMenu = TTesteDoPrograma;

TEST_F(BillingMenu, TheDeskOpensOnceAndComesBackMaximised) {
    AbreComoAna();
    Aciona("Cobrança", "Cobrança");
    TCobranca* mesa = FormAberto<TCobranca>();
    ASSERT_TRUE(mesa);
    mesa->showMinimized();
    const auto abertos = FormsAbertos().size();

    Aciona("Cobrança", "Cobrança");
    EXPECT_EQ(FormsAbertos().size(), abertos);
    EXPECT_EQ(mesa->windowState() & ~Qt::WindowActive, Qt::WindowMaximized);
}

}  // namespace
}  // namespace torvic
