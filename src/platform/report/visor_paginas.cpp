/*
 * Lays out the sheets of a document in a scrollable view and paints them. A new document, page or
 * zoom ends in Mudou, which adjusts the scroll bars, asks for a repaint and calls AoMudar. The
 * sheet size follows from paper and zoom, the grid from page count and paper shape, and both feed
 * the scroll range as well as the painting, so the two must stay in step.
 */
#include "platform/report/visor_paginas.h"

#include <QPainter>
#include <QScrollBar>
#include <QWheelEvent>
#include <algorithm>

#include "platform/report/pintura.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

constexpr int Vao = 14;
constexpr double DpiNatural = 96;

}  // namespace

TVisorPaginas::TVisorPaginas(QWidget* pai) : QAbstractScrollArea(pai) {
    setFrameShape(QFrame::NoFrame);
    verticalScrollBar()->setSingleStep(24);
    horizontalScrollBar()->setSingleStep(24);
}

void TVisorPaginas::Mostra(std::shared_ptr<const TDocumento> documento) {
    documento_ = std::move(documento);
    pagina_ = 1;
    Mudou();
}

int TVisorPaginas::TotalPaginas() const {
    return documento_ ? documento_->TotalPaginas() : 0;
}

void TVisorPaginas::VaiPara(int pagina) {
    pagina = std::clamp(pagina, 1, std::max(1, TotalPaginas()));
    if (std::exchange(pagina_, pagina) == pagina) return;
    verticalScrollBar()->setValue(0);
    Mudou();
}

void TVisorPaginas::DefineZoom(int zoom) {
    zoom_ = std::clamp(zoom, ZoomMinimo, ZoomMaximo);
    Mudou();
}

// varias_ is set first because Grade depends on it. The sheet is brought back to 100 per cent and
// the gaps are taken off the room: with 4 columns, 1270 pixels less 5 gaps of 14 leave 1200, and
// A4 sheets of about 794 pixels allow 37 per cent. The fraction is dropped so that the sheets
// still fit.
void TVisorPaginas::DefineVarias(bool varias) {
    varias_ = varias;
    const QSize grade = Grade();
    const QSizeF folha = TamanhoFolha() * 100 / zoom_;
    const QSize espaco = maximumViewportSize() - QSize(grade.width() + 1, grade.height() + 1) * Vao;
    DefineZoom(static_cast<int>(100 * std::min(espaco.width() / (grade.width() * folha.width()),
                                               espaco.height() / (grade.height() * folha.height()))));
}

QSizeF TVisorPaginas::TamanhoFolha() const {
    return (documento_ ? documento_->Papel : PapelA4) * (DpiNatural / MmPorPolegada * zoom_ / 100);
}

// Depends on the paper's shape, not on the zoom. Ten upright pages give 4 by 2, three give 3 by 1.
QSize TVisorPaginas::Grade() const {
    if (!varias_ || TotalPaginas() < 2) return {1, 1};
    const int colunas = std::min(TotalPaginas(), TamanhoFolha().width() > TamanhoFolha().height() ? 3 : 4);
    return {colunas, TotalPaginas() > colunas ? 2 : 1};
}

QSizeF TVisorPaginas::TamanhoConteudo() const {
    const QSizeF passo = TamanhoFolha() + QSizeF(Vao, Vao);
    return {Grade().width() * passo.width() + Vao, Grade().height() * passo.height() + Vao};
}

void TVisorPaginas::AjustaBarras() {
    const QSize sobra = TamanhoConteudo().toSize() - viewport()->size();
    horizontalScrollBar()->setRange(0, std::max(0, sobra.width()));
    horizontalScrollBar()->setPageStep(viewport()->width());
    verticalScrollBar()->setRange(0, std::max(0, sobra.height()));
    verticalScrollBar()->setPageStep(viewport()->height());
}

void TVisorPaginas::Mudou() {
    AjustaBarras();
    viewport()->update();
    if (AoMudar) AoMudar();
}

void TVisorPaginas::resizeEvent(QResizeEvent*) {
    AjustaBarras();
}

void TVisorPaginas::wheelEvent(QWheelEvent* evento) {
    const int giro = evento->angleDelta().y();
    QScrollBar* barra = verticalScrollBar();
    // When the whole sheet fits, value and maximum are both 0, so each turn of the wheel changes
    // the page.
    if (giro < 0 && barra->value() == barra->maximum()) {
        VaiPara(pagina_ + 1);
    } else if (giro > 0 && barra->value() == 0 && pagina_ > 1) {
        VaiPara(pagina_ - 1);
        // VaiPara has gone to the top and set the new range, so the move to the bottom must come
        // after it. Without the test for page 1 the bar would jump there with no page turned.
        barra->setValue(barra->maximum());
    } else {
        QAbstractScrollArea::wheelEvent(evento);
    }
}

void TVisorPaginas::paintEvent(QPaintEvent*) {
    QPainter pintor(viewport());
    pintor.fillRect(viewport()->rect(), Cores::Mesa);
    const QSize grade = Grade();
    const int porTela = grade.width() * grade.height();
    // Integer division finds the group that holds the page: page 10 with 8 on screen gives 9 / 8 *
    // 8 = 8, the index of page 9.
    const int primeira = (pagina_ - 1) / porTela * porTela;
    const QSize folha = TamanhoFolha().toSize();
    const int margem = std::max(0, (viewport()->width() - TamanhoConteudo().toSize().width()) / 2);
    const QPoint origem(margem + Vao - horizontalScrollBar()->value(), Vao - verticalScrollBar()->value());
    for (int i = 0; i < porTela && primeira + i < TotalPaginas(); ++i) {
        const QPoint passo(i % grade.width() * (folha.width() + Vao), i / grade.width() * (folha.height() + Vao));
        const QRect lugar(origem + passo, folha);
        pintor.fillRect(lugar.translated(3, 3), Cores::Translucida(Cores::Preto, 70));
        if (porTela > 1 && primeira + i + 1 == pagina_)
            pintor.fillRect(lugar.adjusted(-3, -3, 3, 3), palette().highlight());
        // Covers the highlight except for its edge of 3 pixels.
        pintor.fillRect(lugar, Qt::white);
        pintor.save();
        // Keeps drawing that passes the paper's edge off the neighbouring sheets; restore lifts
        // the clip and the shift before the next one.
        pintor.setClipRect(lugar);
        pintor.translate(lugar.topLeft());
        PintaPagina(pintor, documento_->Paginas[primeira + i], DpiNatural * zoom_ / 100);
        pintor.restore();
    }
}

}  // namespace torvic
