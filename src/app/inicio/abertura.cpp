/*
 * Shows the start's progress as a frameless window with the emblem, a caption and a thin gauge.
 * The owner gives the number of steps at construction and then calls Etapa once for each, which
 * renews the caption, advances the gauge and puts the window on screen. The background is painted
 * by hand under the child widgets.
 */
#include "app/inicio/abertura.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QScreen>

#include "app/marca.h"
#include "core/avisos/pecas.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/leiaute.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {

TMarketing::TMarketing(int etapas)
    : TForm(" Torvic Cobrança", "Marketing"), etapa_(Letreiro({}, Cores::SobreNoite, 9)), andamento_(new TGauge) {
    setWindowFlag(Qt::FramelessWindowHint);
    setFixedSize(480, 280);
    andamento_->setTextVisible(false);
    andamento_->setFixedHeight(6);
    andamento_->setStyleSheet(
        QString("QProgressBar { border: 0; background: %1; } QProgressBar::chunk { background: %2; }")
            .arg(Cores::Translucida(Cores::Branco, 40).name(QColor::HexArgb), Cores::Esmeralda.name()));
    // The gauge fills up when Etapa is called this many times, so a step added to the start must
    // be counted here too.
    andamento_->Inicia(etapas);
    Corpo()->setContentsMargins(28, 0, 28, 24);
    Corpo()->addWidget(Assinatura(80), 1, Qt::AlignCenter);
    Corpo()->addWidget(etapa_);
    Corpo()->addWidget(andamento_);
    // Above the middle, so that an alert of the start covers the gauge and not the emblem.
    Centraliza(this, screen()->availableGeometry().center().y() + 53 - height());
}

void TMarketing::Etapa(const QString& titulo) {
    // The window title doubles as the store of the last caption, which the label reads back when
    // the new one is empty.
    if (!titulo.isEmpty()) setWindowTitle(titulo);
    etapa_->setText(windowTitle().trimmed());
    andamento_->Avanca();
    MostraJa(this);
}

void TMarketing::paintEvent(QPaintEvent*) {
    QPainter pintor(this);
    PintaFundoDaMarca(pintor, rect(), Cores::Solida);
}

}  // namespace torvic
