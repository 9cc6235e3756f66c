/*
 * Checks that closing a form with unsaved typing asks about it, and that a double click on a
 * toolbar button runs its command once. Closing TFicha reaches Fechando, where EncerraEdicao puts
 * the question and, on Esc, keeps the form open.
 */
#include "core/janelas/alteracoes.h"

#include <QTest>

#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "support/robo.h"

namespace torvic {
namespace {

struct TFicha : TForm {
    TFicha() : TForm("Ficha") {
        Dados.Acrescenta("nome");
        Dados.AbreEmMemoria();
        Dados.Inclui();
        Monta({Nome});
        Ativa(*this);
    }
    void Fechando() override { EncerraEdicao(Dados); }

    // Must stay declared before Nome, whose initializer uses it; members are built in this order,
    // ahead of the constructor body.
    TDataset Dados;
    TEdit* Nome = new TEdit(Dados, "nome");
};

TEST(Alteracoes, ClosingAsksAboutWhatWasTypedAndEscGoesBack) {
    // A new record that nobody typed in closes without a question.
    EXPECT_TRUE(TFicha().close());
    const struct {
        QKeyCombination Resposta;
        bool Fecha;
        const char* Fica;
    } casos[] = {{Qt::Key_Escape, false, "Ana"}, {Qt::Key_N, true, ""}, {Qt::Key_Return, true, "Ana"}};
    // Esc keeps the form and the edit, N closes and drops the text, and Return closes and keeps
    // it, so the question opens on Yes.
    for (const auto& caso : casos) {
        TFicha ficha;
        Digita(ficha, "Ana");
        TRobo robo;
        robo.Janela("gravar as alterações", [&](QWidget& janela) {
            SalvaPng(janela, "antes_de_sair");
            Tecla(janela, caso.Resposta);
        });
        EXPECT_EQ(ficha.close(), caso.Fecha);
        EXPECT_EQ(ficha.Dados.EmEdicao(), !caso.Fecha);
        EXPECT_EQ(ficha.Nome->Texto(), caso.Fica);
    }
}

TEST(Alteracoes, ADoubleClickGivesACommandOnceAndSoDoesTheKeyboard) {
    TForm form("Barra");
    int vezes = 0;
    QToolButton* botao = form.Barra()->Adiciona("Excluir", "excluir", [&] { ++vezes; });
    Ativa(form);
    const auto duplo = [&] {
        QTest::mouseDClick(form.windowHandle(), Qt::LeftButton, {}, botao->mapTo(&form, botao->rect().center()));
    };
    duplo();
    EXPECT_EQ(vezes, 1);
    // After this both clicks of a pair count: 1 + 2 = 3.
    AceitaCliquesSeguidos(botao);
    duplo();
    EXPECT_EQ(vezes, 3);
    // F10 takes the keyboard to the bar, where Return runs the button. The count is read at once,
    // so the command may not be put off to a later event.
    Tecla(form, Qt::Key_F10);
    Tecla(form, Qt::Key_Return);
    EXPECT_EQ(vezes, 4) << "before what is typed next";
}

}  // namespace
}  // namespace torvic
