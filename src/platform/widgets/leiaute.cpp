/*
 * Turns nested lists of `TItem` into Qt widgets and layouts. A caption is put above its control by
 * wrapping both in a `TRotulado`, so code that needs the control itself has to look through that
 * wrapper. Rows go through `Enfileira`, which decides how the width is shared and how items line
 * up; columns, groups and tab pages go through `Empilha`, which gives spare height to tall
 * controls. The layouts make the controls children of the boxes returned, and those boxes are
 * themselves items for the next level out.
 */
#include "platform/widgets/leiaute.h"

#include <QAbstractButton>
#include <QBoxLayout>
#include <QEvent>
#include <QGridLayout>
#include <QPainter>
#include <QStyle>
#include <QTabBar>

#include "platform/widgets/ajuste.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

// With an ignored width policy the layout pays no heed to the text's length, so the label can
// become narrower than its text, and `paintEvent` draws the shortened form. `text()` stays whole
// throughout, for the hint and for copying.
class TLegendaElastica : public QLabel {
public:
    TLegendaElastica() {
        setTextFormat(Qt::PlainText);
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        setTextInteractionFlags(Qt::TextSelectableByMouse);
        setFocusPolicy(Qt::NoFocus);
    }

protected:
    void paintEvent(QPaintEvent* evento) override {
        const QString cabe = QueCabe();
        // Only the label itself can show what is being selected.
        if (cabe == text() || hasSelectedText()) return QLabel::paintEvent(evento);
        QPainter pintor(this);
        style()->drawItemText(&pintor, contentsRect(), static_cast<int>(alignment()), palette(), isEnabled(), cabe,
                              foregroundRole());
    }

    bool event(QEvent* evento) override {
        // The hint is made when Qt is about to show it, so it fits the present text and width. It
        // is empty when nothing is cut off. The text is escaped because the surrounding tag makes
        // Qt read the hint as HTML.
        if (evento->type() == QEvent::ToolTip)
            setToolTip(QueCabe() == text() ? "" : "<p style='white-space:pre'>" + text().toHtmlEscaped() + "</p>");
        return QLabel::event(evento);
    }

private:
    QString QueCabe() const {
        // Each line is shortened by itself, so a long first line does not swallow the second.
        QStringList linhas = text().split('\n');
        for (QString& linha : linhas) linha = fontMetrics().elidedText(linha, Qt::ElideRight, contentsRect().width());
        return linhas.join('\n');
    }
};

// A caption above its control, both treated as one item by the layouts. The event filter keeps the
// pair's visibility in step with the control's.
class TRotulado : public QWidget {
public:
    TRotulado(const QString& rotulo, QWidget* controle) : Rotulo(Nota(rotulo)), Controle(controle) {
        // A widget not yet shown counts as hidden too. The attribute tells apart the one that was
        // hidden by an explicit call, and only then must the caption start out hidden with it.
        const bool oculto = controle->isHidden() && controle->testAttribute(Qt::WA_WState_ExplicitShowHide);
        Rotulo->setIndent(1);
        Rotulo->setContentsMargins(0, 0, 4, 0);  // the next caption must not touch it
        Rotulo->setBuddy(controle);
        Rotulo->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
        controle->setAccessibleName(rotulo);
        auto* coluna = new QVBoxLayout(this);
        coluna->setContentsMargins({});
        coluna->setSpacing(2);
        coluna->addWidget(Rotulo);
        coluna->addWidget(controle);
        if (oculto) hide();
        controle->installEventFilter(this);
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        // These two events come when the control itself is shown or hidden, not when a window or
        // page around it is. Without a parent, `show()` would open the pair as a window of its
        // own.
        if (evento->type() == QEvent::HideToParent) hide();
        if (evento->type() == QEvent::ShowToParent && isHidden() && parentWidget()) show();
        return false;
    }

    void resizeEvent(QResizeEvent*) override {
        if (!Rotulo->wordWrap()) return;
        Rotulo->setMinimumHeight(0);  // or it would never ask for less
        Rotulo->setFixedHeight(Rotulo->heightForWidth(width()));
    }

    QLabel* const Rotulo;
    QWidget* const Controle;
};

// Whether a control wants spare height. A plain container has no such policy itself, so its layout
// is asked as well; that is how a grid deep inside nested columns still makes the outer ones grow.
bool Alto(const QWidget* controle) {
    if (controle->sizePolicy().expandingDirections() & Qt::Vertical) return true;
    return controle->layout() && (controle->layout()->expandingDirections() & Qt::Vertical);
}

// An explicit weight wins. Otherwise the control behind a caption decides: a captioned edit of
// free width gets 1, while a button, a label or a control whose width was set by `DefineLargura`
// gets 0.
int PesoNaLinha(const TItem& item) {
    if (item.Peso != TItem::PesoNatural) return item.Peso;
    const auto* rotulado = dynamic_cast<const TRotulado*>(item.Controle);
    const QWidget* controle = rotulado ? rotulado->Controle : item.Controle;
    const bool fixo = controle->minimumWidth() == controle->maximumWidth() ||
                      controle->sizePolicy().horizontalPolicy() == QSizePolicy::Fixed ||
                      qobject_cast<const QAbstractButton*>(controle) || qobject_cast<const QLabel*>(controle);
    return fixo ? 0 : 1;
}

/// Fields line up by their base, with or without a caption; frames and tall controls fill the row's height.
Qt::Alignment AlinhamentoNaLinha(QWidget* controle) {
    // Besides choosing the alignment, this raises buttons and labels to at least 26 pixels, so
    // that their text sits level with the fields beside them. An empty alignment lets the item
    // fill its cell.
    if (qobject_cast<QAbstractButton*>(controle) || qobject_cast<QLabel*>(controle)) {
        controle->setMinimumHeight(std::max({26, controle->minimumHeight(), controle->minimumSizeHint().height()}));
    } else if (Alto(controle) || qobject_cast<QGroupBox*>(controle) ||
               (controle->layout() && !dynamic_cast<TRotulado*>(controle))) {
        return {};
    }
    return Qt::AlignBottom;
}

/// Kept at the top, Qt gives a column its usual height even when a line of it has wrapped and needs more.
class TLeiauteColuna : public QVBoxLayout {
public:
    using QVBoxLayout::QVBoxLayout;

    void setGeometry(const QRect& area) override {
        // Only a column that has wrapping content and nothing that grows needs the correction.
        // With an area of 300 by 500 and a height of 180 for that width, it gets 300 by 180 at the
        // top. The alignment is cleared meanwhile, or Qt would cut the area down to the usual
        // height again, and then put back as `Empilha` set it.
        if (!hasHeightForWidth() || (expandingDirections() & Qt::Vertical)) return QVBoxLayout::setGeometry(area);
        setAlignment({});
        QVBoxLayout::setGeometry({area.topLeft(), area.size().boundedTo({area.width(), heightForWidth(area.width())})});
        setAlignment(Qt::AlignTop);
    }
};

QVBoxLayout* Empilha(QWidget* caixa, const TItens& itens, int margem) {
    auto* coluna = new TLeiauteColuna(caixa);
    coluna->setContentsMargins(margem, margem, margem, margem);
    coluna->setSpacing(Espaco);
    coluna->setAlignment(Qt::AlignTop);
    for (const TItem& item : itens) {
        // For a natural weight the boolean serves as the stretch: 1 for a tall control, 0 for the
        // others.
        coluna->addWidget(item.Controle, item.Peso == TItem::PesoNatural ? Alto(item.Controle) : item.Peso);
    }
    return coluna;
}

QWidget* Enfileira(QHBoxLayout* linha, const TItens& itens) {
    auto* caixa = new QWidget;
    caixa->setLayout(linha);
    linha->setContentsMargins({});
    linha->setSpacing(Espaco + 2);
    for (const TItem& item : itens) {
        const int peso = PesoNaLinha(item);
        // Shares hold whatever the controls would like to measure.
        if (peso > 0 && item.Controle->minimumWidth() == 0 && dynamic_cast<TRotulado*>(item.Controle)) {
            item.Controle->setSizePolicy(QSizePolicy::Expanding, item.Controle->sizePolicy().verticalPolicy());
        }
        linha->addWidget(item.Controle, peso, AlinhamentoNaLinha(item.Controle));
    }
    // When no item takes a share, this stretch takes the spare room, and the items stay together
    // at the left in their own sizes.
    if (std::ranges::none_of(itens, PesoNaLinha)) linha->addStretch(1);
    return caixa;
}

/// A long title ends in "…" rather than make its window scroll sideways.
class TGrupo : public QGroupBox {
public:
    using QGroupBox::QGroupBox;

    // A title wider than the contents may ask for 480 pixels at most, but the contents always get
    // what they need. A title of 700 over contents of 300 gives 480; over contents of 600 it gives
    // 600.
    QSize minimumSizeHint() const override {
        constexpr int TituloInteiro = 480;
        const QSize minimo = QGroupBox::minimumSizeHint();
        const int largura = std::max(TituloInteiro, layout() ? layout()->totalMinimumSize().width() : 0);
        return {std::min(minimo.width(), largura), minimo.height()};
    }
};

}  // namespace

// From here on `Controle` is the wrapper and not the control that was passed in.
TItem::TItem(const QString& rotulo, QWidget* controle, int peso)
    : Controle(new TRotulado(rotulo, controle)), Peso(peso) {}

QWidget* Linha(const TItens& itens) {
    return Enfileira(new QHBoxLayout, itens);
}

QWidget* Fila(const TItens& itens) {
    return Enfileira(new TLeiauteFila, itens);
}

QWidget* Coluna(const TItens& itens) {
    auto* caixa = new QWidget;
    Empilha(caixa, itens, 0);
    return caixa;
}

QGroupBox* Grupo(const QString& titulo, const TItens& itens) {
    auto* grupo = new TGrupo(titulo);
    Empilha(grupo, itens, Espaco + 2);
    return grupo;
}

QWidget* Colunas(int colunas, const TItens& itens) {
    auto* caixa = new QWidget;
    auto* grade = new QGridLayout(caixa);
    grade->setContentsMargins({});
    grade->setSpacing(Espaco);
    grade->setAlignment(Qt::AlignTop);
    for (int i = 0; i < colunas; ++i) grade->setColumnStretch(i, 1);
    // Places are filled row by row: with 3 columns, item 4 (counted from 0) goes to row 1, column
    // 1. `colunas` must be above 0, and the items' weights are not used.
    for (int i = 0; const TItem& item : itens) {
        grade->addWidget(item.Controle, i / colunas, i % colunas);
        ++i;
    }
    return caixa;
}

void Encaixa(QWidget* moldura, QWidget* conteudo) {
    auto* leiaute = new QVBoxLayout(moldura);
    leiaute->setContentsMargins({});
    leiaute->addWidget(conteudo);
}

// Because its weight is explicit, it also keeps `Enfileira` from adding a stretch at the end.
TItem Mola(int peso) {
    return {new QWidget, peso};
}

QTabWidget* Abas(const std::vector<TAba>& abas) {
    auto* controle = new QTabWidget;
    controle->tabBar()->setFocusPolicy(Qt::NoFocus);  // Ctrl+Tab turns the pages; Enter should not stop here
    controle->setFocusPolicy(Qt::NoFocus);
    SelecionaAoVirar(controle);
    for (const TAba& aba : abas) AdicionaAba(controle, aba.Titulo, aba.Conteudo);
    return controle;
}

void SelecionaAoVirar(QTabWidget* abas) {
    Conecta(abas, &QTabWidget::currentChanged, [abas] {
        QWidget* campo = abas->window()->focusWidget();
        // The focus may be outside the tabs, or nowhere, and then no text is selected.
        if (abas->isAncestorOf(campo)) SelecionaTexto(campo);
    });
}

int AdicionaAba(QTabWidget* abas, const QString& titulo, QWidget* conteudo) {
    auto* pagina = new QWidget;
    // The content becomes an item of natural weight, so a tall one fills the page and any other
    // stays at the top.
    Empilha(pagina, {conteudo}, Espaco + 2);
    return abas->addTab(pagina, titulo);
}

QSplitter* Divisao(Qt::Orientation orientacao, const TItens& itens) {
    auto* divisao = new QSplitter(orientacao);
    divisao->setChildrenCollapsible(false);
    divisao->setHandleWidth(Espaco);
    divisao->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    QList<int> tamanhos;
    for (const TItem& item : itens) {
        divisao->addWidget(item.Controle);
        divisao->setStretchFactor(divisao->count() - 1, std::abs(item.Peso));
        // Qt scales these sizes to the real room, so only their ratio counts: weights 3 and 1 give
        // 3000 and 1000. The natural weight, -1, counts as 1. A weight of 0 gives 1, since a size
        // of 0 would stand for a collapsed part.
        tamanhos << std::max(1, std::abs(item.Peso) * 1000);
    }
    divisao->setSizes(tamanhos);
    return divisao;
}

QLabel* Legenda(const QString& texto) {
    auto* legenda = new QLabel;
    legenda->setTextFormat(Qt::PlainText);
    legenda->setText(texto);
    return legenda;
}

QLabel* Letreiro(const QString& texto, const QColor& cor, int pontos, bool negrito) {
    QLabel* letreiro = Legenda(texto);
    DefineFonte(letreiro, negrito, pontos);
    DefineCor(letreiro, {}, cor);
    return letreiro;
}

QLabel* LegendaElastica(bool negrito, int pontos) {
    auto* legenda = new TLegendaElastica;
    DefineFonte(legenda, negrito, pontos);
    return legenda;
}

QLabel* Nota(const QString& texto) {
    return Letreiro(texto, Cores::TextoSuave, 9);
}

QLabel* Figura(const QString& icone, int lado) {
    auto* figura = new QLabel;
    figura->setPixmap(Icone(icone).pixmap(lado, lado));
    figura->setAlignment(Qt::AlignCenter);
    return figura;
}

QLabel* Faixa(const QString& texto) {
    auto* faixa = Legenda(texto);
    faixa->setContentsMargins(Margem, Espaco, Margem, Espaco);
    DefineFonte(faixa, true);
    DefineCor(faixa, Cores::Solida, Cores::Branco);
    return faixa;
}

QLabel* RotuloDe(const QWidget* controle) {
    // Works only while the wrapper is the control's direct parent; a control moved elsewhere has
    // no caption here.
    const auto* rotulado = dynamic_cast<const TRotulado*>(controle->parentWidget());
    return rotulado ? rotulado->Rotulo : nullptr;
}

void QuebraRotulo(const QWidget* controle) {
    QLabel* rotulo = RotuloDe(controle);
    if (!rotulo) return;
    // Turning on word wrap makes a `QLabel` declare that its height depends on its width. Putting
    // this policy back undoes just that.
    const QSizePolicy semAlturaPelaLargura = rotulo->sizePolicy();
    rotulo->setWordWrap(true);
    // Columns a pixel apart would disagree about the lines. Its `TRotulado` sets the height.
    rotulo->setSizePolicy(semAlturaPelaLargura);
}

void DefineLargura(QWidget* controle, int caracteres) {
    // One character is added as slack, then 12 pixels, and 22 more where there is an arrow. With
    // digits 8 pixels wide, 10 characters give 100, or 122 for a combo box. The font is measured
    // now, so it must be set before.
    const int seta = controle->inherits("QComboBox") || controle->inherits("QAbstractSpinBox") ? 22 : 0;
    controle->setFixedWidth(controle->fontMetrics().horizontalAdvance('0') * (caracteres + 1) + 12 + seta);
}

}  // namespace torvic
