/*
 * Judges the palette by numbers: a luminance per colour, a contrast ratio per pair, and 4.5 as the
 * least that letters may have on the grounds listed for them. Other tests apply the style and ask
 * Qt what came of it, in a disabled strip's palette, a hint's window flags and the ink of icons at
 * several sizes. The last one searches the sources for shades written in place, so a new shade
 * belongs in estilo.h.
 */
#include "platform/widgets/aparencia/estilo.h"

#include <gtest/gtest.h>

#include <QDirIterator>
#include <QGuiApplication>
#include <QLabel>
#include <QRegularExpression>
#include <QToolTip>
#include <QWindow>
#include <algorithm>
#include <cmath>

#include "platform/system/arquivos/arquivo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

// Each channel is turned back from the sRGB curve into linear light before it is weighted. The
// weights add up to 1, so white gives 1 and black 0, and Contraste of the two is 1.05 / 0.05 = 21.
double Luminancia(const QColor& cor) {
    const auto linear = [](double canal) {
        return canal <= 0.03928 ? canal / 12.92 : std::pow((canal + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(cor.redF()) + 0.7152 * linear(cor.greenF()) + 0.0722 * linear(cor.blueF());
}

/// As WCAG counts it.
double Contraste(const QColor& letra, const QColor& fundo) {
    // The braces matter: the list form returns values, while std::minmax of two temporaries would
    // return references that dangle. Sorting them makes the ratio at least 1, whichever colour is
    // the lighter.
    const auto [menor, maior] = std::minmax({Luminancia(letra), Luminancia(fundo)});
    return (maior + 0.05) / (menor + 0.05);
}

TEST(Estilo, LettersCanBeReadOnEveryGround) {
    using namespace Cores;
    const auto confere = [](const QColor& letra, const QColor& fundo) {
        EXPECT_GE(Contraste(letra, fundo), 4.5) << qPrintable(letra.name() + " on " + fundo.name());
    };
    // The current row is the darkest ground that coloured letters stand on.
    for (const QColor& letra : {Texto, TextoSuave, Solida, Urgencia, Atencao, Vermelho, Vinho, Verde, Azul, Marinho})
        confere(letra, Realce);
    for (const QColor& fundo :
         {Solida, SolidaEscura, Escolha, Vermelho, Vinho,  Verde, Azul,    Marinho, Petroleo,   Ocre,  Castanho,
          Ameixa, Uva,          Ardosia, Noite,    Realce, Foco,  Marcada, Agua,    VerdeClaro, Borda, Amarelo})
        confere(LetraSobre(fundo), fundo);
    // A menu's grey entry says there what it lacks.
    for (const QColor& fundo : {Branco, Janela, Cores::Grupo, Botao}) confere(Apagado, fundo);
    confere(Urgencia, VermelhoClaro);
    confere(SobreNoite, Noite);
}

TEST(Estilo, ATitleStripCanBeReadWhileItsWindowWorks) {
    AplicaEstilo();
    const std::unique_ptr<QLabel> faixa(Faixa("Destino"));
    faixa->setEnabled(false);
    // The palette of a disabled widget answers for its disabled colours, so the two roles below
    // are read as they look during the work.
    const QPalette cores = faixa->palette();
    EXPECT_GE(Contraste(cores.color(QPalette::WindowText), cores.color(QPalette::Window)), 4.5);
}

TEST(Estilo, AHintTakesNoClickFromTheFieldThatItHides) {
    AplicaEstilo();
    QToolTip::showText({}, "Click aqui para Editar a Tabela de Bairro (F4)");
    const QWindowList janelas = QGuiApplication::topLevelWindows();
    EXPECT_TRUE(std::ranges::any_of(janelas, [](const QWindow* janela) {
        return janela->type() == Qt::ToolTip &&
               janela->flags().testFlags(Qt::WindowTransparentForInput | Qt::WindowStaysOnTopHint);
    }));
    QToolTip::hideText();
}

/// A screen at 125 % or 150 % asks for sizes that the theme draws as filled pictures.
TEST(Icones, KeepTheirLinesOnAnyScreen) {
    const auto coberto = [](const QString& nome, int lado) {
        const QImage figura = Icone(nome).pixmap(lado).toImage();
        double tinta = 0;
        // Walks the picture row by row; the mean of the alpha lies between 0 and 1, so different
        // sizes can be compared.
        for (int i = 0; i < lado * lado; ++i) tinta += figura.pixelColor(i % lado, i / lado).alphaF();
        return tinta / lado / lado;
    };
    for (const QString nome : {"pdf", "excel", "teclado", "empresa", "historico"}) {
        for (const int lado : {24, 28, 33, 48})
            EXPECT_LT(coberto(nome, lado), 1.3 * coberto(nome, 22)) << qPrintable(nome) << lado;
    }
}

TEST(Estilo, NoShadeIsWrittenOutsideThePalette) {
    // Matches QColor(12 and QColor tom{12, rgb(12, an opaque 0xff number other than black, and
    // Qt's named colours. QColor(Texto) passes, since no digit follows the bracket.
    const QRegularExpression tom(R"(QColor(\s+\w+)?\s*[({]\s*\d|\brgb\(\s*\d|0xff(?!000000)[0-9a-f]{6}|)"
                                 R"(Qt::(dark|light)?(red|green|blue|yellow|cyan|magenta|gray)\b)",
                                 QRegularExpression::CaseInsensitiveOption);
    for (QDirIterator fontes(TORVIC_FONTES, {"*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
         fontes.hasNext();) {
        const QString caminho = fontes.next();
        if (caminho.endsWith("/aparencia/estilo.h")) continue;
        // Without a match captured() is empty; with one, the failure prints the first shade found
        // beside its file.
        EXPECT_EQ(tom.match(LeArquivo(caminho)).captured().toStdString(), "") << qPrintable(caminho);
    }
}

}  // namespace
}  // namespace torvic
