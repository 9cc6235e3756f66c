/*
 * Draws the emblem, the panel that sets it beside the product's name, and a dark background with
 * bars. The panel gets its emblem from the same routine that serves other callers, at the pixel
 * density of the screen. Sizes follow from the arguments, and nothing is kept between calls.
 */
#include "app/marca.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

QImage MarcaTorvic(int lado) {
    QImage marca(lado, lado, QImage::Format_ARGB32_Premultiplied);
    marca.fill(Qt::transparent);
    QPainter pintor(&marca);
    pintor.setRenderHint(QPainter::Antialiasing);
    // From here on coordinates lie on a 64 by 64 grid: with a lado of 96 the scale is 1.5, and the
    // stroke 38 units wide covers 57 pixels.
    pintor.scale(lado / 64.0, lado / 64.0);
    pintor.setPen(Qt::NoPen);
    QLinearGradient verde(0, 0, 64, 64);
    verde.setColorAt(0, Cores::Esmeralda);
    verde.setColorAt(1, Cores::EsmeraldaEscura);
    pintor.setBrush(verde);
    pintor.drawRoundedRect(0, 0, 64, 64, 14, 14);
    pintor.setBrush(Qt::white);
    pintor.drawRoundedRect(13, 14, 38, 8, 2, 2);
    pintor.drawRoundedRect(28, 18, 8, 33, 2, 2);
    pintor.setOpacity(0.55);
    // Each pair is a left edge and a width. They leave 28 to 36 free for the stem of the T.
    for (const auto& [x, largura] : {std::pair{13, 4}, {20, 2}, {24, 2}, {39, 2}, {43, 3}, {48, 3}}) {
        pintor.drawRect(x, 27, largura, 18);
    }
    return marca;
}

QWidget* Assinatura(int lado) {
    auto* emblema = new QLabel;
    // At a pixel ratio of 2, a lado of 48 is drawn with 96 pixels and still takes up 48 in the
    // layout.
    QPixmap figura = QPixmap::fromImage(MarcaTorvic(qRound(lado * emblema->devicePixelRatioF())));
    figura.setDevicePixelRatio(emblema->devicePixelRatioF());
    emblema->setPixmap(figura);

    auto* caixa = new QWidget;
    auto* grade = new QGridLayout(caixa);
    grade->setContentsMargins({});
    grade->setHorizontalSpacing(lado / 4);
    grade->setVerticalSpacing(0);
    grade->addWidget(emblema, 0, 0, 2, 1);
    grade->addWidget(Letreiro("Torvic", Cores::Branco, lado * 3 / 8, true), 0, 1, Qt::AlignBottom);
    grade->addWidget(Letreiro("Cobrança", Cores::SobreNoite, lado / 4), 1, 1, Qt::AlignTop);
    grade->setColumnStretch(1, 1);
    caixa->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return caixa;
}

void PintaFundoDaMarca(QPainter& pintor, const QRect& area, const QColor& clara) {
    QLinearGradient degrade(area.topLeft(), area.bottomRight());
    degrade.setColorAt(0, Cores::Noite);
    degrade.setColorAt(1, clara);
    pintor.fillRect(area, degrade);

    // The count of widths is odd, so a width that is a gap in one round becomes a bar in the next.
    constexpr int larguras[] = {1, 3, 1, 1, 2, 1, 3, 2, 1, 1, 2, 3, 1};
    // An area 1700 wide gives a unit of 10 pixels. The minimum also keeps the loop moving: under
    // 170 the division gives 0, and x would never advance.
    const int modulo = std::max(3, area.width() / 170);
    QLinearGradient barra(0, area.top() + area.height() / 2, 0, area.bottom());
    barra.setColorAt(0, Cores::Translucida(Cores::Branco, 0));
    barra.setColorAt(1, Cores::Translucida(Cores::Branco, 16));
    for (int i = 0, x = area.left(); x < area.right(); ++i) {
        const int largura = larguras[i % std::ssize(larguras)] * modulo;
        if (i % 2) pintor.fillRect(QRect(x, area.top(), largura, area.height()) & area, barra);
        x += largura;
    }
}

}  // namespace torvic
