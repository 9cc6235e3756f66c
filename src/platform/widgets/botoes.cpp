#include "platform/widgets/botoes.h"

#include <QBoxLayout>
#include <QFrame>
#include <QPainter>

#include "platform/widgets/ajuste.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/painel.h"

namespace torvic {
namespace {

constexpr char CliquesSeguidos[] = "cliquesSeguidos";

template <class TBotao>
class TDeUmClique : public TBotao {
protected:
    void mouseDoubleClickEvent(QMouseEvent* evento) override {
        if (this->property(CliquesSeguidos).toBool()) TBotao::mouseDoubleClickEvent(evento);
    }
};

template <class TBotao>
TBotao* Cria(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
    auto* botao = new TDeUmClique<TBotao>;
    botao->setText(rotulo);
    botao->setIcon(Icone(icone));
    botao->setToolTip(dica);
    if (acao) Conecta(botao, &QAbstractButton::clicked, std::move(acao));
    return botao;
}

void PintaFaixa(QWidget* faixa, const QColor& fundo, int yDaBorda) {
    QPainter pintor(faixa);
    pintor.fillRect(faixa->rect(), fundo);
    pintor.fillRect(0, yDaBorda, faixa->width(), 1, Cores::Borda);
}

class TBotaoDeBarra : public QToolButton {
public:
    QSize sizeHint() const override {
        if (toolButtonStyle() == Qt::ToolButtonTextBesideIcon) return QToolButton::sizeHint();
        return {std::max(60, fontMetrics().size(Qt::TextShowMnemonic, text()).width() + 12),
                QToolButton::sizeHint().height()};
    }
    /// A bar's buttons move together before its line breaks.
    QSize minimumSizeHint() const override {
        if (toolButtonStyle() == Qt::ToolButtonTextBesideIcon) return sizeHint();
        return {std::max(32, fontMetrics().size(Qt::TextShowMnemonic, text()).width() + 4), sizeHint().height()};
    }
};

struct TTraco : QFrame {};

bool Escondido(const QWidget* controle) {
    return controle->isHidden() && controle->testAttribute(Qt::WA_WState_ExplicitShowHide);
}

/// Keeps only the lines that stand after a button that is seen.
class TVigiaDeTracos : public QObject {
public:
    TVigiaDeTracos(QWidget* barra, QLayout* linha) : QObject(barra), linha_(linha) { barra->installEventFilter(this); }

    bool eventFilter(QObject*, QEvent* evento) override {
        bool algum = false;
        for (int i = 0; evento->type() == QEvent::LayoutRequest && i < linha_->count(); ++i) {
            QWidget* controle = linha_->itemAt(i)->widget();
            if (!controle) continue;
            if (!dynamic_cast<TTraco*>(controle)) {
                algum = algum || !Escondido(controle);
            } else if (Escondido(controle) == std::exchange(algum, false)) {
                controle->setVisible(Escondido(controle));
            }
        }
        return false;
    }

private:
    QLayout* linha_;
};

}  // namespace

QPushButton* Botao(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
    auto* botao = Cria<QPushButton>(rotulo, icone, std::move(acao), dica);
    botao->setAutoDefault(false);
    botao->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return botao;
}

QToolButton* BotaoDeBarra(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
    auto* botao = Cria<TBotaoDeBarra>(rotulo, icone, std::move(acao), dica);
    botao->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    botao->setIconSize({22, 22});
    botao->setAutoRaise(true);
    botao->setFocusPolicy(Qt::NoFocus);
    botao->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    DefineFonte(botao, false, 9);
    return botao;
}

void AceitaCliquesSeguidos(QAbstractButton* botao) {
    botao->setProperty(CliquesSeguidos, true);
}

TBarraBotoes::TBarraBotoes(QWidget* pai) : QWidget(pai), linha_(new TLeiauteFila) {
    auto* fileiras = new QVBoxLayout(this);
    fileiras->setContentsMargins(Espaco, 3, Espaco, 4);
    fileiras->setSpacing(2);
    fileiras->addLayout(linha_);
    linha_->setSpacing(1);
    linha_->addStretch();
    new TVigiaDeTracos(this, linha_);
}

QToolButton* TBarraBotoes::Adiciona(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
    auto* botao = BotaoDeBarra(rotulo, icone, std::move(acao), dica);
    Adiciona(botao);
    return botao;
}

void TBarraBotoes::Adiciona(QWidget* controle) {
    linha_->insertWidget(linha_->count() - (aDireita_ ? 0 : 1), controle);
}

void TBarraBotoes::Separa() {
    auto* traco = new TTraco;
    traco->setFrameShape(QFrame::VLine);
    traco->setFixedSize(9, 34);
    QPalette paleta;
    paleta.setColor(QPalette::WindowText, Cores::Borda);  // also while the bar is disabled
    traco->setPalette(paleta);
    Adiciona(traco);
}

void TBarraBotoes::ADireita() {
    aDireita_ = true;
}

void TBarraBotoes::Abaixo(QWidget* fileira) {
    layout()->addWidget(fileira);
}

void TBarraBotoes::paintEvent(QPaintEvent*) {
    PintaFaixa(this, Cores::Branco, height() - 1);
}

TRodape::TRodape(QWidget* pai) : QWidget(pai), linha_(new TLeiauteFila(this)) {
    linha_->setContentsMargins(Margem, 9, Margem, 8);
    linha_->setSpacing(Espaco);
    linha_->addStretch();
}

QPushButton* TRodape::Adiciona(const QString& rotulo, const QString& icone, TAcao acao, const QString& dica) {
    auto* botao = Botao(rotulo, icone, std::move(acao), dica);
    linha_->addWidget(botao);
    return botao;
}

QPushButton* TRodape::AdicionaSaida(const QString& dica) {
    const auto fecha = [this] {
        auto* painel = dynamic_cast<TPainelFlutuante*>(parentWidget());
        painel ? painel->Fecha() : void(window()->close());
    };
    return Adiciona("Esc", "saida", fecha, dica);
}

void TRodape::AdicionaAEsquerda(QWidget* controle) {
    linha_->insertWidget(aEsquerda_++, controle);
}

void TRodape::paintEvent(QPaintEvent*) {
    PintaFaixa(this, Cores::Barra, 0);
}

}  // namespace torvic
