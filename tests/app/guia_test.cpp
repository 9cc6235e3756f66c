/*
 * Tests the guide that the program shows on F1 or from its menu. One test follows the links in its
 * text and compares the list of windows with its headings and the settings catalogue. The others
 * open it from several windows, also over a modal one and over its own message, and read which
 * section is at the top.
 */
#include <QLineEdit>
#include <QRegularExpression>
#include <QScrollBar>
#include <QWindow>

#include "app/guia/guia.h"
#include "app/guia/janela_guia.h"
#include "app/programa_de_teste.h"
#include "common/dialogs/f3.h"
#include "config/global/catalogo/catalogo.h"
#include "finance/contas/cpr_contas.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/widgets/dependencia.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

class Guia : public TTesteDoPrograma {
protected:
    // Closes a guide that the test left open, so that the next one does not find it.
    ~Guia() override {
        if (auto* guia = FormAberto<TJanelaGuia>()) guia->close();
    }

    /// The heading at the top of the open page.
    static QString NoAlto() {
        auto* guia = FormAberto<TJanelaGuia>();
        if (!guia) return "closed";
        // Starts at the text near the upper left corner of what is visible and goes down to the
        // first heading. Ordinary paragraphs have level 0; with no heading left, the last block is
        // returned.
        QTextCursor cursor = guia->Pagina->cursorForPosition({40, 20});
        while (!cursor.blockFormat().headingLevel() && cursor.movePosition(QTextCursor::NextBlock)) {
        }
        return cursor.block().text();
    }
};

TEST_F(Guia, EveryLinkAndEveryWindowLeadsToASection) {
    const QString texto = LeArquivo(":/guia/guia.md");
    TJanelaGuia guia;
    Ativa(guia);
    const auto chega = [&](const QString& secao) {
        // Back to the top first, or a section that does not exist would leave the page where the
        // last link had scrolled it and pass as found.
        guia.VaiPara({});
        guia.VaiPara(secao);
        return guia.Pagina->verticalScrollBar()->value() > 0;
    };
    for (const auto& link : QRegularExpression(R"(\]\(#([^)]+)\))").globalMatch(texto))
        EXPECT_TRUE(chega(link.captured(1))) << qPrintable(link.captured(1));

    for (const QString& linha : QString(LeArquivo(":/app/guia/secoes.txt")).split('\n')) {
        // Empty lines and those that begin with # are skipped. A line without indentation starts
        // with a section title, up to the colon, which must be a heading of the guide. On any
        // line, a name after ConfiguracaoGlobal. must be a page of the catalogue.
        if (linha.isEmpty() || linha[0] == '#') continue;
        if (linha[0] != ' ')
            EXPECT_TRUE(texto.contains("\n### " + linha.section(':', 0, 0) + '\n')) << qPrintable(linha);
        for (const auto& pagina : QRegularExpression("ConfiguracaoGlobal\\.(\\w+)").globalMatch(linha))
            EXPECT_TRUE(CatalogoAjustes().Paginas.contains(pagina.captured(1))) << qPrintable(linha);
    }
}

TEST_F(Guia, OpensAtTheWindowInUse) {
    AbreComoAna();
    Clica(Menu(), "Ajuda");
    EXPECT_EQ(NoAlto(), "Guia do Torvic Cobrança");
    FormAberto<TJanelaGuia>()->close();

    TCprContas contas({.TipoSelecionado = TTipoTitulo::Receber});
    Ativa(contas);
    Tecla(contas, Qt::Key_F1);
    EXPECT_EQ(NoAlto(), "Lançar os títulos");

    // Over a modal window it can be read, and the next window brings its own section.
    TRobo robo;
    robo.Janela("Bancos", [](QWidget& busca) {
        Tecla(busca, Qt::Key_F1);
        EXPECT_EQ(NoAlto(), "Teclas, valores e datas");
        busca.close();
    });
    // Returns only when the handler above has closed the look-up.
    AjudaF3({.Titulo = "Bancos", .Tabela = "banco", .Colunas = {{"descricao"}}});
    TDocumento documento;
    documento.Paginas.emplace_back();
    TPreImprime visor(documento);
    Ativa(visor);
    Clica(visor, "F1 Help");
    EXPECT_EQ(NoAlto(), "Ver, imprimir e salvar");
}

/// A message belongs to the window that shows it; were that one to belong to the message, Qt would never return.
TEST_F(Guia, CanBeCalledFromItsOwnMessage) {
    AbreComoAna();
    Clica(Menu(), "Ajuda");
    auto* guia = FormAberto<TJanelaGuia>();
    TRobo robo;
    // The second round shows that the guide still works after a message over it has been closed.
    for (int vez = 0; vez < 2 && !HasFailure(); ++vez) {
        robo.Janela("não está no guia", [&](QWidget& mensagem) {
            Tecla(mensagem, Qt::Key_F1);
            EXPECT_NE(mensagem.windowHandle()->transientParent(), guia->windowHandle());
            EXPECT_EQ(guia->windowHandle()->transientParent(), mensagem.windowHandle());
            EXPECT_TRUE(FicaAcima(guia->windowHandle()->flags())) << "the message hides it";
        });
        Ativa(*guia);
        Preenche(guia->findChild<QLineEdit*>(), "zzzz\n");
        // The guide stays above other windows only while the message is open.
        EXPECT_FALSE(FicaAcima(guia->windowHandle()->flags())) << "it would hide the next window";
    }
}

}  // namespace
}  // namespace torvic
