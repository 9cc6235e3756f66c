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

QWidget* ComNomeAoLado(const QString& nome, QWidget* controle) {
    QLabel* faixa = Faixa(nome.split(QString(), Qt::SkipEmptyParts).join('\n'));
    faixa->setContentsMargins(0, 8, 0, 0);
    faixa->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    faixa->setFixedWidth(26);
    faixa->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Ignored);
    auto* conjunto = new QWidget;
    auto* linha = new QHBoxLayout(conjunto);
    linha->setContentsMargins({});
    linha->setSpacing(0);
    linha->addWidget(faixa);
    linha->addWidget(controle, 1);
    return conjunto;
}

}  // namespace torvic
