/*
 * Paints the operations of a finished page with a QPainter. PintaPagina scales the painter to the
 * units in which TMetrica sizes its fonts, then sends each operation in order to a TPintor, which
 * turns millimetres into those units. ImagemDaPagina does the same over a white image, and FolhaDe
 * describes the sheet to a printer or PDF writer.
 */
#include "platform/report/pintura.h"

#include <QPainter>
#include <QPainterPath>

#include "platform/report/metrica.h"

namespace torvic {
namespace {

QRectF EmUnidades(const QRectF& caixa) {
    return {caixa.topLeft() * UnidadesPorMm, caixa.size() * UnidadesPorMm};
}

/// Changes pen and font only when they differ: each change costs a PDF several operators.
class TPintor {
public:
    explicit TPintor(QPainter& pintor) : pintor_(pintor) {}

    void operator()(const TOpTexto& op) {
        const TMetrica& metrica = TMetrica::De(op.Fonte);
        // Comparing addresses is enough, since TMetrica::De keeps one object per font.
        if (std::exchange(metrica_, &metrica) != &metrica) pintor_.setFont(metrica.Fonte());
        Caneta({.Cor = op.Fonte.Cor});
        QPointF origem = op.Caixa.topLeft();
        if (op.Girado) {
            // Font and pen are set before the save, so the restore brings back the very ones that
            // metrica_ and traco_ remember.
            pintor_.save();
            pintor_.translate(std::exchange(origem, {}) * UnidadesPorMm);
            pintor_.rotate(-90);
        }
        // drawText places the baseline, not the top of the letters.
        origem.ry() += metrica.Ascendente();
        for (const QStringView linha : op.Linhas()) {
            double recuo = 0;
            // Each line is placed by itself: one of 30 mm in a box of 50 mm moves 20 mm, or 10 mm
            // when centred.
            if (op.Alinhamento != TAlinhamento::Esquerda) recuo = op.Caixa.width() - metrica.Largura(linha);
            if (op.Alinhamento == TAlinhamento::Centro) recuo /= 2;
            pintor_.drawText((origem + QPointF(recuo, 0)) * UnidadesPorMm, linha.toString());
            origem.ry() += metrica.AlturaLinha();
        }
        if (op.Girado) pintor_.restore();
    }

    void operator()(const TOpLinha& op) {
        Caneta(op.Traco);
        pintor_.drawLine(op.Linha.p1() * UnidadesPorMm, op.Linha.p2() * UnidadesPorMm);
    }

    void operator()(const TOpRetangulo& op) {
        if (qAlpha(op.Fundo) != 0) pintor_.fillRect(EmUnidades(op.Caixa), QColor(op.Fundo));
        if (op.Traco.Estilo == Qt::NoPen) return;
        Caneta(op.Traco);
        pintor_.drawRect(EmUnidades(op.Caixa));
    }

    void operator()(const TOpPoligono& op) {
        QPolygonF pontos = op.Pontos;
        for (QPointF& ponto : pontos) ponto *= UnidadesPorMm;
        Caneta(op.Traco);
        // Without a fill the outline stays open; drawPolygon joins the last point to the first.
        if (qAlpha(op.Fundo) == 0) return pintor_.drawPolyline(pontos);
        pintor_.setBrush(QColor(op.Fundo));
        pintor_.drawPolygon(pontos);
        // drawRect above relies on an empty brush to draw the outline alone.
        pintor_.setBrush(Qt::NoBrush);
    }

    void operator()(const TOpImagem& op) { pintor_.drawImage(EmUnidades(op.Caixa), op.Imagem); }

    void operator()(const TOpModulos& op) {
        // One path, so that no seam shows between the rows of a QR code.
        QPainterPath barras;
        barras.setFillRule(Qt::WindingFill);
        for (const QRectF& barra : op.Barras()) barras.addRect(EmUnidades(barra));
        pintor_.fillPath(barras, Qt::black);
    }

private:
    void Caneta(const TTraco& traco) {
        if (traco_ == traco) return;
        traco_ = traco;
        pintor_.setPen(
            QPen(QColor(traco.Cor), traco.Espessura * UnidadesPorMm, traco.Estilo, Qt::SquareCap, Qt::MiterJoin));
    }

    QPainter& pintor_;
    const TMetrica* metrica_ = nullptr;
    // Empty until the first operation that needs a pen, so that one sets it whatever pen the
    // painter came with.
    std::optional<TTraco> traco_;
};

}  // namespace

void PintaPagina(QPainter& pintor, const TPagina& pagina, double dpi) {
    pintor.save();
    pintor.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
    // Comes to dpi / 720: at 144 dpi a unit is 0.2 of a pixel.
    const double escala = dpi / MmPorPolegada / UnidadesPorMm;
    pintor.scale(escala, escala);
    pintor.setBrush(Qt::NoBrush);
    TPintor pinta(pintor);
    for (const TOperacao& op : pagina.Operacoes) std::visit(pinta, op);
    pintor.restore();
}

QImage ImagemDaPagina(const TDocumento& documento, int pagina, double dpi) {
    QImage imagem((documento.Papel * dpi / MmPorPolegada).toSize(), QImage::Format_RGB32);
    imagem.fill(Qt::white);
    {
        QPainter pintor(&imagem);
        PintaPagina(pintor, documento.Paginas.at(pagina - 1), dpi);
    }
    const int pontosPorMetro = qRound(dpi * 1000 / MmPorPolegada);
    imagem.setDotsPerMeterX(pontosPorMetro);
    imagem.setDotsPerMeterY(pontosPorMetro);
    return imagem;
}

QPageLayout FolhaDe(const TDocumento& documento) {
    const bool deitado = documento.Papel.width() > documento.Papel.height();
    // The size is given upright and the orientation turns it: a sheet of 297 x 210 mm becomes 210
    // x 297, Landscape.
    return {QPageSize(deitado ? documento.Papel.transposed() : documento.Papel, QPageSize::Millimeter),
            deitado ? QPageLayout::Landscape : QPageLayout::Portrait,
            {}};
}

}  // namespace torvic
