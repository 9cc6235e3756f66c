/*
 * Clicks the table buttons of the menu and checks which table each one opens, then follows a link
 * to a title that is not to be paid. A modal editor is met by the robot during the click, any
 * other is looked up afterwards, and both go through the same check.
 */
#include "app/programa_de_teste.h"
#include "finance/contas/cpr_contas.h"
#include "platform/widgets/controles.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

using MenusDeTabelas = TTesteDoPrograma;

TEST_F(MenusDeTabelas, EachButtonOpensItsTable) {
    const struct {
        const char *Modulo, *Botao, *Metodo;
        bool Modal = false;
    } casos[] = {{"Cobrança", "Ocorrência", "EditarTabOco"},
                 {"Cobrança", "Borderô", "EditarBordero"},
                 {"Cobrança", "Histórico", "EditarOcorreuHst"},
                 {"Tabelas", "Forma Pagam", "EditarFormaPag"},
                 {"Tabelas", "Dolar", "EditarDolar", true},
                 {"Tabelas", "Estado", "EditarEstado"},
                 {"Tabelas", "Cidade", "EditarCidade", true},
                 {"Tabelas", "Setor", "EditarSetor"},
                 {"Tabelas", "Origem Indicação", "EditarCiente", true},
                 {"Utilitários", "Sys Msg", "EditarSysInt"}};
    AbreComoAna();
    for (const auto& caso : casos) {
        QString aberta;
        const auto confere = [&](TTabelasAdmin& editor) {
            aberta = editor.Entrada.Metodo;
            Tecla(editor, Qt::Key_Escape);
        };
        TRobo robo;
        // Must precede the click, which returns only once a modal editor is closed.
        if (caso.Modal) robo.Janela<TTabelasAdmin>(confere);
        Aciona(caso.Modulo, caso.Botao);
        // A modal editor was already closed by Escape, so the check runs once per case.
        if (auto* editor = FormAberto<TTabelasAdmin>()) confere(*editor);
        EXPECT_EQ(aberta, caso.Metodo);
    }
}

TEST_F(MenusDeTabelas, ALinkOpensATitleNotToBePaidInItsOwnList) {
    AbreComoAna();
    GravaSql({"insert into recpag (recno,tipo,empresa) values (123,'7',?)", Variaveis.EmpresaPadrao});
    TRobo robo;
    robo.Janela<TCprContas>([](TCprContas& contas) {
        // The combo must offer this one list.
        EXPECT_THAT(ControleDe<TCombo>(contas, "CbTipoConta")->Itens(), testing::ElementsAre("Não Pagar"));
        Clica(contas, "Saída");
    });
    Navegacao.AbrirDocumentoVinculado({"Financeiro", "123"});
}

}  // namespace
}  // namespace torvic
