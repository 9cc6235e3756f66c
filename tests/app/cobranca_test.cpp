/*
 * Opens the collection desk from the menu and checks how it behaves beside other windows: a second
 * call must reuse it, and a title settled elsewhere must leave its list.
 */
#include "finance/cobranca/cobranca.h"
#include "app/programa_de_teste.h"
#include "finance/contas/cpr_contas.h"
#include "finance/titulos/titulo.h"

namespace torvic {
namespace {

using MenuDeCobranca = TTesteDoPrograma;

TEST_F(MenuDeCobranca, TheDeskOpensOnceAndComesBackMaximised) {
    AbreComoAna();
    Aciona("Cobrança", "Cobrança");
    TCobranca* mesa = FormAberto<TCobranca>();
    ASSERT_TRUE(mesa);
    mesa->showMinimized();
    const auto abertos = FormsAbertos().size();

    Aciona("Cobrança", "Cobrança");
    EXPECT_EQ(FormsAbertos().size(), abertos);
    // The active flag is masked out, since it depends on which window has the focus.
    EXPECT_EQ(mesa->windowState() & ~Qt::WindowActive, Qt::WindowMaximized);
}

TEST_F(MenuDeCobranca, ATitleSettledInTheAccountsFormLeavesTheDesk) {
    AbreComoAna();
    // One debtor with two overdue titles, DC-9 and DC-3. The handler settles the one that the
    // accounts form shows; DC-3 remaining means that it was the older, DC-9.
    for (const int dias : {9, 3}) {
        InsereTitulo({.Tipo = TTipoTitulo::Receber,
                      .Empresa = Variaveis.EmpresaPadrao,
                      .Cliente = "HELENA",
                      .Documento = QString("DC-%1").arg(dias),
                      .DataVencimento = HojeDoTeste - dias,
                      .ValorPrevisto = 100});
    }
    Aciona("Cobrança", "Cobrança");
    TCobranca& mesa = *FormAberto<TCobranca>();
    TRobo robo;
    robo.Janela<TCprContas>([](TCprContas& contas) {
        ASSERT_EQ(contas.RecPag().Total(), 1);
        GravaSql({"update recpag set tipo='4',valorreal=100 where recno=?", contas.RecPag().Recno()});
    });
    Digita(mesa, "\n\n");
    ASSERT_EQ(mesa.Devedor->Titulos.Total(), 1);
    EXPECT_EQ(mesa.Devedor->TituloEscolhido()->Documento, "DC-3");
}

}  // namespace
}  // namespace torvic
