/*
 * Turns a row and a field name into clicks and keystrokes on a grid. The mouse gestures take their
 * point from PontoDe, which first activates the window, focuses the grid and scrolls the cell into
 * view; typing selects a column of the current row instead and sends keys to the window.
 */
#include "support/gestos_grade.h"

#include <gtest/gtest.h>

#include <QHeaderView>
#include <QTest>

#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

int ColunaDe(const TGrade* grade, const QString& campo) {
    const int coluna = grade->IndiceColuna(campo);
    if (coluna < 0) throw std::runtime_error("the grid does not show " + campo.toStdString());
    return coluna;
}

QPoint PontoDe(TGrade* grade, int linha, const QString& campo) {
    Ativa(*grade->window());
    Foco(grade);
    const QModelIndex celula = grade->model()->index(linha, ColunaDe(grade, campo));
    grade->scrollTo(celula);
    grade->viewport()->repaint();  // a click is for what is on the screen
    return grade->visualRect(celula).topLeft() + QPoint(5, 5);
}

}  // namespace

void ClicaCelula(TGrade* grade, int linha, const QString& campo) {
    QTest::mouseClick(grade->viewport(), Qt::LeftButton, {}, PontoDe(grade, linha, campo));
}

void DuploClique(TGrade* grade, int linha, const QString& campo) {
    DuploClique(grade->viewport(), PontoDe(grade, linha, campo));
}

void ClicaTitulo(TGrade* grade, const QString& campo) {
    // Called for its effects alone: unless the column is scrolled into view first, the position
    // read below may lie outside the visible header.
    PontoDe(grade, 0, campo);
    const QHeaderView* titulos = grade->horizontalHeader();
    const int coluna = ColunaDe(grade, campo);
    const QPoint meio(titulos->sectionViewportPosition(coluna) + titulos->sectionSize(coluna) / 2, 5);
    QTest::mouseClick(titulos->viewport(), Qt::LeftButton, {}, meio);
}

void PreencheCelula(TGrade* grade, const QString& campo, const QString& texto) {
    Ativa(*grade->window());
    Foco(grade);
    grade->SelecionaColuna(ColunaDe(grade, campo));
    // An empty text, or one that opens with a key such as "\n", has no first character to replace
    // the old content, so Delete clears it. Testing for empty first keeps texto[0] in range.
    if (texto.isEmpty() || texto[0] < ' ') Tecla(*grade, Qt::Key_Delete);
    Digita(*grade->window(), texto);
}

QStringList TextosDaColuna(const TGrade* grade, const QString& campo) {
    QStringList textos;
    for (int i = 0; i < grade->Dataset()->Total(); ++i) textos << grade->Celula(i, ColunaDe(grade, campo)).Texto;
    return textos;
}

}  // namespace torvic
