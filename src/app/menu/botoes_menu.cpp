/*
 * Turns menu entries into the buttons of the main window, either as a grid of painted cards or as
 * a bar. Both kinds pass through Prepara, which gives each button a TDisponibilidade; that object
 * decides whether the button is enabled and what its tooltip says. A card with a hint paints it
 * from the tooltip, so the reason why an entry is unavailable appears on the card itself.
 */
#include "app/menu/botoes_menu.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QToolButton>

#include "app/marca.h"
#include "common/chaves/direitos.h"
#include "core/janelas/ajuda.h"
#include "core/janelas/telas.h"
#include "platform/widgets/ajuste.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

constexpr int CartoesPorLinha = 4;
constexpr int Intervalo = 12;

class TCartao : public QToolButton {
public:
    TCartao(const TItemMenu& item, bool comDica) : comDica_(comDica) {
        setText(item.Rotulo);
        setToolTip(item.Dica);
        setIcon(Icone(item.Icone));
        setAttribute(Qt::WA_Hover);
        // Ignoring the text's own width lets the grid's equal stretches set it, so a long caption
        // cannot widen its column; painting then fits the text to the room.
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        setFixedHeight(comDica ? 84 : 56);
        if (item.Acao) Conecta(this, &QAbstractButton::clicked, item.Acao);
    }

protected:
    // By default the second press of a double click counts as a new press, and its release would
    // run the action again. Dropping it makes a double click act once.
    void mouseDoubleClickEvent(QMouseEvent*) override {}

    void paintEvent(QPaintEvent*) override {
        QPainter pintor(this);
        pintor.setRenderHint(QPainter::Antialiasing);
        const bool realcado = isEnabled() && (underMouse() || hasFocus());
        pintor.setPen(QPen(realcado ? Cores::Solida : Cores::Borda, hasFocus() ? 2 : 1));
        pintor.setBrush(!isEnabled() ? Cores::Janela : isDown() ? Cores::Realce : Cores::Branco);
        pintor.drawRoundedRect(QRectF(rect()).adjusted(1.5, 1.5, -1.5, -1.5), 8, 8);

        // On a narrow screen the caption needs the room more than the picture does.
        if (width() < 170) return PintaTextos(pintor, rect().adjusted(12, 6, -8, -6));
        const bool estreito = comDica_ && width() < 215;
        // A card 300 wide with a hint gets a square of 48 and a margin of 14; one 200 wide gets 34
        // and 10, which leaves more room for text.
        const int lado = comDica_ && !estreito ? 48 : 34, margem = estreito ? 10 : 14;
        const QRect quadro(margem, (height() - lado) / 2, lado, lado);
        pintor.setPen(Qt::NoPen);
        pintor.setBrush(isEnabled() ? Cores::LinhaPar : Cores::SomenteLeitura);
        pintor.drawRoundedRect(quadro, 10, 10);
        const int folga = lado == 48 ? 8 : 6;
        icon().paint(&pintor, quadro.adjusted(folga, folga, -folga, -folga), Qt::AlignCenter,
                     !isEnabled() ? QIcon::Disabled
                     : realcado   ? QIcon::Active
                                  : QIcon::Normal);
        // For the card 300 wide, the square ends at pixel 61, so the text starts at 61 + 14 - 1 =
        // 74 and stops 10 short of the right edge.
        PintaTextos(pintor, rect().adjusted(quadro.right() + margem - 1, 6, 4 - margem, -6));
    }

private:
    void PintaTextos(QPainter& pintor, QRect area) const {
        const QColor apagado = palette().color(QPalette::Disabled, QPalette::Text);
        // A hint that only repeats the caption is not painted.
        const QString dica = comDica_ && toolTip() != text() ? toolTip() : QString();
        const QFont fonteDica(font().family(), 9);
        QFont fonteRotulo(font().family(), comDica_ ? 11 : 10, comDica_ ? QFont::Bold : QFont::Normal);
        // A caption a little too long for its card is better smaller than cut.
        if (QFontMetrics(fonteRotulo).horizontalAdvance(text()) > area.width())
            fonteRotulo.setPointSize(fonteRotulo.pointSize() - 1);
        const QFontMetrics medida(fonteRotulo);
        const int alturaDica =
            dica.isEmpty() ? 0 : 3 + QFontMetrics(fonteDica).boundingRect(area, Qt::TextWordWrap, dica).height();
        // Caption and hint are centred as one block. When they are too tall for the card, the top
        // stays at the margin instead of rising above it.
        area.setTop(std::max(area.top(), (height() - medida.height() - alturaDica) / 2));

        pintor.setFont(fonteRotulo);
        pintor.setPen(isEnabled() ? Cores::Texto : apagado);
        pintor.drawText(area, 0, medida.elidedText(text(), Qt::ElideRight, area.width()));
        pintor.setFont(fonteDica);
        pintor.setPen(isEnabled() ? Cores::TextoSuave : apagado);
        pintor.drawText(area.adjusted(0, medida.height() + 3, 0, 0), Qt::TextWordWrap, dica);
    }

    bool comDica_;
};

/// Keeps a button grey while its entry cannot work, and looks again whenever the user comes back to the menu.
class TDisponibilidade : public QObject {
public:
    TDisponibilidade(QToolButton* botao, TItemMenu item) : QObject(botao), botao_(botao), item_(std::move(item)) {
        botao->installEventFilter(this);
        Atualiza();
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        // Entries without a Falta keep the state they were built with, so a change in the user's
        // rights does not show on them until the button is built again.
        if (evento->type() == QEvent::WindowActivate && item_.Falta) Protege([this] { Atualiza(); });
        // False lets the button receive the event as well.
        return false;
    }

private:
    void Atualiza() {
        const QString falta = item_.Falta ? item_.Falta() : QString();
        // An empty Direito means that no right is asked for.
        botao_->setEnabled(item_.Acao && falta.isEmpty() && (item_.Direito.isEmpty() || TemDireito(item_.Direito)));
        // Only a Falta explains itself: a button that is grey for want of a right keeps its usual
        // hint.
        botao_->setToolTip(falta.isEmpty() ? item_.Dica : falta);
    }

    QToolButton* botao_;
    TItemMenu item_;
};

QToolButton* Prepara(QToolButton* botao, const TItemMenu& item) {
    botao->setObjectName(item.Icone);
    botao->setFocusPolicy(Qt::TabFocus);
    botao->setCursor(Qt::PointingHandCursor);
    // The button is the parent and deletes this helper, so nobody needs to hold the pointer.
    new TDisponibilidade(botao, item);
    CarregaImagensBotao(botao, "btn/frentedecaixa/" + item.Icone);
    AjudaPopup(botao, "help_torvic_operacional");
    return botao;
}

QLayout* Cartoes(const std::vector<TItemMenu>& itens, int porLinha, bool comDica) {
    auto* grade = new QGridLayout;
    grade->setSpacing(Intervalo);
    // Columns left empty stretch too, so a menu with a single entry shows a card about a quarter
    // of the width and not one across the whole window.
    for (int coluna = 0; coluna < porLinha; ++coluna) grade->setColumnStretch(coluna, 1);
    for (int i = 0; const TItemMenu& item : itens) {
        // With 4 per row, the tenth entry (i = 9) goes to row 2, column 1, both counted from 0. An
        // empty list never gets here, so a porLinha of 0 is not divided by.
        grade->addWidget(Prepara(new TCartao(item, comDica), item), i / porLinha, i % porLinha);
        ++i;
    }
    return grade;
}

}  // namespace

QWidget* FrameMenu(const TMenu& menu) {
    auto* frame = new QWidget;
    frame->setMaximumWidth(1400);
    auto* coluna = new QVBoxLayout(frame);
    coluna->setContentsMargins({});
    coluna->addLayout(Cartoes(menu.Itens, CartoesPorLinha, true));
    if (menu.ComAtalhosDaMaquina) {
        const std::vector<TItemMenu> atalhos = AtalhosDaMaquina();
        coluna->addSpacing(Intervalo);
        coluna->addWidget(Letreiro("Botões de Atalho", Cores::TextoSuave, 9, true));
        // As many columns as shortcuts puts them all in one row.
        coluna->addLayout(Cartoes(atalhos, static_cast<int>(atalhos.size()), false));
    }
    coluna->addStretch();
    return frame;
}

QWidget* FrameSubMenu(const std::vector<TItemMenu>& itens) {
    auto* barra = new QWidget;
    DefineCor(barra, Cores::Branco);
    auto* linha = new TLeiauteFila(barra);
    linha->setContentsMargins(20, Espaco, 20, Espaco);
    linha->setSpacing(2);
    for (const TItemMenu& item : itens) {
        // The stretch before the last entry pushes it to the far end. The test compares addresses,
        // so item must stay a reference: a copy would never match.
        if (&item == &itens.back()) linha->addStretch();
        QToolButton* botao = Prepara(BotaoDeBarra(item.Rotulo, item.Icone, item.Acao, item.Dica), item);
        botao->setMinimumHeight(54);
        linha->addWidget(botao);
    }
    return barra;
}

}  // namespace torvic
