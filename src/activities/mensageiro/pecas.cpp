/*
 * Assembles two small widgets for the messenger: a picture of fixed size, and a control stacked
 * without gaps under its title strip.
 */
#include "activities/mensageiro/pecas.h"

#include <QBoxLayout>

#include "platform/widgets/controles/imagem.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

QWidget* Retrato(const QImage& foto, QSize tamanho) {
    auto* retrato = new TImagem;
    retrato->DefineImagem(foto);
    retrato->setFixedSize(tamanho);
    retrato->setToolTip(QString("Dimensões Largura=%1 Altura=%2").arg(tamanho.width()).arg(tamanho.height()));
    return retrato;
}

QWidget* ComFaixa(const QString& nome, QWidget* controle) {
    auto* conjunto = new QWidget;
    auto* coluna = new QVBoxLayout(conjunto);
    coluna->setContentsMargins({});
    coluna->setSpacing(0);
    coluna->addWidget(Faixa(nome));
    // The stretch of 1 gives the control the height that the strip leaves over.
    coluna->addWidget(controle, 1);
    return conjunto;
}

}  // namespace torvic
