// Nothing that the program offers lacks the code behind it.

#include <QDirIterator>

#include "app/menu/menus.h"
#include "app/programa_de_teste.h"
#include "common/chaves/interruptores.h"
#include "core/navegacao.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {
namespace {

using ProgramaInteiro = TTesteDoPrograma;

/// The buttons whose click nobody listens to.
QStringList BotoesMudos(QWidget& janela) {
    // The count of receivers is protected in QObject. The using line makes it public here, and the
    // member pointer still belongs to QObject, so it can be applied to a button of whatever class.
    struct TEspia : QObject {
        using QObject::receivers;
    };
    QStringList mudos;
    for (const QAbstractButton* botao : janela.findChildren<QAbstractButton*>()) {
        // A button that can be checked may act through its state rather than a click. Buttons
        // without text or out of sight are passed over too.
        if (botao->isCheckable() || botao->text().isEmpty() || !botao->isVisible()) continue;
        if ((botao->*&TEspia::receivers)(SIGNAL(clicked(bool))) == 0) mudos << botao->text();
    }
    return mudos;
}

TEST_F(ProgramaInteiro, EveryEntryOfTheMenuAndTheBarOpensItsWindow) {
    AbreComoAna();
    GravaConfigLocal("rumbelativo", true);
    QStringList mudos;
    // Windows are caught in two ways: the robot checks those that block during the click, and the
    // comparison of open forms finds those that stay open after it.
    const auto aciona = [&](const TItemMenu& item) {
        SCOPED_TRACE(item.Rotulo.toStdString());
        if (item.Rotulo == "Log - Usuário") return;  // another edition's
        ASSERT_TRUE(item.Acao);
        // What lies outside the program is tried in programas_externos_test.cpp.
        if (item.Falta && !item.Falta().isEmpty()) return;
        // The button is found by icon name, label and visibility together.
        const auto botoes = Menu().findChildren<QAbstractButton*>(item.Icone);
        const auto botao = std::ranges::find_if(
            botoes, [&](const QAbstractButton* b) { return b->isVisible() && b->text() == item.Rotulo; });
        ASSERT_NE(botao, botoes.end());

        int janelas = 0;
        const auto confere = [&](QWidget& janela) {
            // A window with an OK button is taken for a message that refuses the entry.
            EXPECT_FALSE(BotaoDe(janela, "OK")) << "Refused: " << qPrintable(TextoDaJanela(janela));
            ++janelas;
            for (const QString& mudo : BotoesMudos(janela)) mudos << item.Rotulo + ": " + mudo;
        };
        TRobo robo;
        robo.Tolera("Defina no Filtro").Outras(confere);
        const std::vector<TForm*> antes = FormsAbertos();
        Clica(*botao);
        for (TForm* form : FormsAbertos()) {
            // Closed at once, so that the next entry starts from the same set of forms.
            if (std::ranges::count(antes, form) == 0) confere(*form), form->close();
        }
        QCoreApplication::processEvents();  // the settings have the menu built anew
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_GT(janelas, 0);
    };
    for (const TMenu& menu : Menus()) {
        Escolhe(menu.Titulo);
        std::ranges::for_each(menu.Itens, aciona);
    }
    const std::vector<TItemMenu> barra = BarraDeAtalhos();
    // The last shortcut logs the user off, which would end the round early. It is left out here
    // and its work is done by TrocaUsuario below.
    std::for_each(barra.begin(), barra.end() - 1, aciona);
    TrocaUsuario();
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
    // The organizer's contracts belong to another edition.
    EXPECT_THAT(mudos, testing::ElementsAre("Ostrela: Contratos"));
}

/// The linker silently keeps the implicit members of only one of two such classes, and the other then crashes.
TEST(Cabecalhos, DeclareNoTwoTypesOfOneName) {
    // Matches only at the start of a line and up to the opening brace, so forward declarations and
    // indented nested types do not count.
    const QRegularExpression tipo(R"(^(?:class|struct) (\w+)(?: final)?(?: : [^;{]*)? \{)",
                                  QRegularExpression::MultilineOption);
    QSet<QString> nomes;
    for (QDirIterator arquivos(TORVIC_FONTES, {"*.h"}, QDir::Files, QDirIterator::Subdirectories);
         arquivos.hasNext();) {
        const QString texto = LeArquivo(arquivos.next());
        const QString espaco = QRegularExpression(R"(\nnamespace (\S+))").match(texto).captured(1);
        for (const auto& achado : tipo.globalMatch(texto)) {
            const QString nome = espaco + "::" + achado.captured(1);
            EXPECT_FALSE(nomes.contains(nome)) << qPrintable(nome + " in " + arquivos.filePath());
            nomes << nome;
        }
    }
    // Guards against a scan that finds no files or matches nothing, which would otherwise pass.
    EXPECT_TRUE(nomes.contains("torvic::TForm"));
}

}  // namespace
}  // namespace torvic
