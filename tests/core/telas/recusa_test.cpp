/*
 * Checks that a refusal raised inside a form is shown to the user and then moves the focus to the
 * control, or the grid column and row, that it names. One form holds a grid over one dataset and
 * an edit over another, so that a name may be found by control name, by bound field or by column.
 */
#include "core/recusa.h"

#include <gtest/gtest.h>

#include "core/estado/variaveis.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "support/robo.h"

namespace torvic {
namespace {

TEST(TRecusa, TheFormShowsItAndLeadsToTheControlOrTheCellThatItNames) {
    TDataset ficha, linhas;
    ficha.Acrescenta("nome", TTipoValor::Texto, 20);
    ficha.Acrescenta("valor", TTipoValor::Real);
    ficha.AbreEmMemoria();
    for (const char* campo : {"data", "valor", "nome"}) linhas.Acrescenta(campo, TTipoValor::Texto, 10);
    linhas.AbreEmMemoria();
    for (const char* data : {"1", "2", "3"}) {
        linhas.Inclui();
        linhas["data"] = data;
        linhas.Grava();
    }
    TForm form("Teste");
    auto* grade = new TGrade(linhas);
    auto* nome = new TEdit(ficha, "nome");
    auto* senha = ComNome("senha", new TEdit);
    form.Monta({new TEdit, grade, nome, senha});
    Ativa(form);
    Variaveis.UsuarioAtivo = "ANA";

    // Case is ignored in names, and row 1 counts from zero, so "VALOR" lands on the record whose
    // data is "2". The last case gives -1 and relies on that row still being current.
    const struct {
        const char* Onde;
        int Linha;
        QWidget* Controle;
    } casos[] = {{"senha", -1, senha}, {"Nome", -1, nome}, {"VALOR", 1, grade}, {"data", -1, grade}};
    for (const auto& caso : casos) {
        TRobo robo;
        robo.Ok("ANA, está errado");
        EXPECT_THROW(RecusandoEm(&form, [&] { ExigeNoCampo(false, caso.Onde, ", está errado", caso.Linha); }), TAborto);
        EXPECT_EQ(form.focusWidget(), caso.Controle) << caso.Onde;
        if (caso.Controle == grade) {
            EXPECT_TRUE(grade->NaColuna(caso.Onde));
            EXPECT_EQ(linhas["data"].Texto(), "2");
        }
    }
    // An empty name must not match the unnamed edit.
    EXPECT_EQ(Aponta(&form, {"", "cidade"}), nullptr);
    EXPECT_EQ(RecusandoEm(&form, [] { return 7; }), 7);
    Variaveis.UsuarioAtivo.clear();
}

}  // namespace
}  // namespace torvic
