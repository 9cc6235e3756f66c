/*
 * Drives the registry windows through the program's menus, logged in as Ana at first. The tests
 * follow what one window does to another: a user made in the staff registry then logs in, a table
 * opened from a caption refreshes the list it came from, and a prospect leads to the visit agenda.
 * Where a window or question holds up the caller, its answer is given to `TRobo` before the action
 * that brings it up.
 */
#include <QTreeWidget>

#include "activities/agenda/agenda_visita.h"
#include "app/programa_de_teste.h"
#include "core/janelas/telas.h"
#include "registry/empresas/tabela_empresa.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/profissionais/tabela_dentista.h"
#include "registry/prospectos/cliente_potencial.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

using MenusDeCadastro = TTesteDoPrograma;

TEST_F(MenusDeCadastro, AUserMadeInTheStaffRegistryLogsInAndOpensTheRegistries) {
    AbreComoAna();
    TRobo robo;
    Aciona("Utilitários", "Direitos");
    TForm* pessoal = FormAberto<TCadastroVendedor>();
    ASSERT_TRUE(pessoal);
    Clica(*pessoal, "Incluir");
    Digita(*pessoal, "Beto Reis\nbeto");
    Preenche(ControleDe(*pessoal, "Senha Nova"), "abc1\nabc1");
    Clica(*pessoal, "Gravar");
    Foco(ControleDe<QTreeWidget>(*pessoal));
    // Queued before the click, as the question appears while the click is still being handled.
    robo.Sim("concede todos");
    Clica(*pessoal, "Conceder todos");

    TrocaUsuario();
    Entra("beto", "abc1");
    // Typed as "Beto Reis": the registry keeps the name in capitals.
    ASSERT_EQ(Variaveis.NomeCompletoUsuario, "BETO REIS");
    for (const QString cadastro : {"Cliente", "Fornecedor", "Vendedor"}) {
        Aciona("Tabelas", cadastro);
        EXPECT_TRUE(AtivaFormPorNome("Cadastro" + cadastro)) << cadastro.toStdString();
    }
    robo.Janela<TTabelaEmpresa>([](TTabelaEmpresa&) {});
    Aciona("Tabelas", "empresa");
}

TEST_F(MenusDeCadastro, EachUnderlinedCaptionLeadsToItsTableAndTheListCatchesUp) {
    AbreComoAna();
    TRobo robo;
    for (const QString cadastro : {"Cliente", "Fornecedor"}) {
        Aciona("Tabelas", cadastro);
        const std::vector<TForm*> abertos = FormsAbertos();
        TForm& form = **std::ranges::find(abertos, "Cadastro" + cadastro, &TForm::objectName);
        Clica(form, "Incluir");
        // The second round can choose "Cliente" because the first one renamed the types to that.
        // The order of the two registries therefore matters.
        Preenche(ControleDe(form, "tipocli"), cadastro == "Cliente" ? "BOM" : "Cliente");
        for (QComboBox* lista : form.findChildren<QComboBox*>()) {
            // An underlined caption marks a list that F4 can open as a table; the others are
            // passed over.
            if (!RotuloDe(lista)->font().underline()) continue;
            if (lista->objectName() == "dentista") {
                Foco(lista);
                Tecla(form, Qt::Key_F4);
                ASSERT_NE(FormAberto<TTabelaDentista>(), nullptr);
                FormAberto<TTabelaDentista>()->close();
                continue;
            }
            robo.Janela<TTabelasAdmin>([&](TTabelasAdmin& tabela) {
                if (lista->objectName() != "tipocli") return;
                EXPECT_EQ(tabela.Tabela.Dados["tipo"].Texto(), lista->currentText()) << "another would be changed";
                // Renamed straight in the database while the table is open, so the list can show
                // the new name only by reading it again.
                TcDb->Rede.Executa({"update tipocli set tipo=?", cadastro});
            });
            Foco(lista);
            Tecla(form, Qt::Key_F4);
            ASSERT_TRUE(robo.Terminou()) << lista->objectName().toStdString();
        }
        // `findText` gives -1 for a missing text, and the first place, 0, isn't accepted either.
        EXPECT_GT(ControleDe<QComboBox>(form, "tipocli")->findText(cadastro), 0);
        EXPECT_EQ(ControleDe<QComboBox>(form, "tipocli")->currentText(), cadastro) << "the one chosen was renamed";
        Foco(ControleDe(form, "fantasia"));
        SalvaPng(form, "rotulos_" + cadastro);
        Clica(form, "Cancelar");
    }
}

TEST_F(MenusDeCadastro, TheProspectsOpenedByTableNameAreWaitedForAndLeadToTheVisitAgenda) {
    AbreComoAna();
    TRobo robo;
    robo.Janela<TClientePotencial>([](TClientePotencial& form) {
        Clica(form, "Agendar visita");
        ASSERT_TRUE(FormAberto<TAgendaVisita>());
        FormAberto<TAgendaVisita>()->close();
    });
    // The agenda is checked inside the handler, while the prospects window is still open;
    // `Terminou` then tells whether that handler ran at all.
    Navegacao.AbrirTabelaPorNome({.Tabela = "clipot"});
    EXPECT_TRUE(robo.Terminou());
}

}  // namespace
}  // namespace torvic
