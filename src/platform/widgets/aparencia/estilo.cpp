#include "platform/widgets/aparencia/estilo.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QFileDialog>
#include <QLibraryInfo>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPainter>
#include <QPlainTextEdit>
#include <QProxyStyle>
#include <QPushButton>
#include <QRegularExpression>
#include <QStyleOption>
#include <QTextEdit>
#include <QToolButton>
#include <QToolTip>
#include <QTranslator>

#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

constexpr const char* FundoProprio = "fundoProprio";
constexpr const char* TextoProprio = "textoProprio";

bool EhCampo(const QObject* objeto) {
    // The edit inside a combo or spin box takes its owner's colours.
    if (qobject_cast<const QLineEdit*>(objeto)) return !EhCampo(objeto->parent());
    return qobject_cast<const QComboBox*>(objeto) || qobject_cast<const QAbstractSpinBox*>(objeto) ||
           qobject_cast<const QPlainTextEdit*>(objeto) || qobject_cast<const QTextEdit*>(objeto);
}

/// What is too long for a field that was left. Another window or a menu only borrows the focus.
void MostraDoComeco(QWidget* campo, Qt::FocusReason motivo) {
    if (motivo == Qt::ActiveWindowFocusReason || motivo == Qt::PopupFocusReason) return;
    const auto* lista = qobject_cast<QComboBox*>(campo);
    auto* edit = lista ? lista->lineEdit() : qobject_cast<QLineEdit*>(campo);
    if (edit) edit->setCursorPosition(0);
}

void CorCampo(QWidget* campo, bool focado) {
    QColor fundo = campo->property(FundoProprio).value<QColor>();
    QColor texto = campo->property(TextoProprio).value<QColor>();
    const bool somenteLeitura = campo->property("readOnly").toBool();
    if (focado && !somenteLeitura) {
        fundo = Cores::Foco;
        texto = Cores::Texto;
    } else if (!fundo.isValid()) {
        fundo = somenteLeitura ? Cores::SomenteLeitura : Cores::Branco;
    }
    QPalette paleta = campo->palette();
    for (const auto grupo : {QPalette::Active, QPalette::Inactive}) {
        paleta.setColor(grupo, QPalette::Base, fundo);
        paleta.setColor(grupo, QPalette::Button, fundo);
        paleta.setColor(grupo, QPalette::Text, texto.isValid() ? texto : Cores::Texto);
    }
    campo->setPalette(paleta);
}

/// A press on selected text would let the mouse carry it off, into another field or out of its place, which one-line
/// fields do not do either; and Qt fails when the window goes meanwhile. This way the press starts a new selection.
template <class TTexto>
void SoltaSelecao(QObject* area, QPoint ponto) {
    auto* texto = qobject_cast<TTexto*>(area->parent());
    if (!texto || texto->viewport() != area || !texto->textCursor().hasSelection()) return;
    texto->setTextCursor(texto->cursorForPosition(ponto));
}

/// Fusion, flattened and given a little more room.
class TEstilo : public QProxyStyle {
public:
    TEstilo() : QProxyStyle("Fusion") {}

    using QProxyStyle::polish;
    void polish(QWidget* controle) override {
        QProxyStyle::polish(controle);
        // A click on a hint is for the field that it hides: what was typed next went into the one before. Qt puts hints
        // on top itself, but then they take clicks again.
        if (controle->inherits("QTipLabel"))
            controle->setWindowFlags(controle->windowFlags() | Qt::WindowTransparentForInput |
                                     Qt::WindowStaysOnTopHint);
        if (qobject_cast<QFileDialog*>(controle)) controle->installEventFilter(this);
        // A text's viewport takes its mouse.
        const QWidget* pai = controle->parentWidget();
        if (qobject_cast<const QPlainTextEdit*>(pai) || qobject_cast<const QTextEdit*>(pai))
            controle->installEventFilter(this);
        if (!EhCampo(controle)) return;
        controle->installEventFilter(this);
        CorCampo(controle, controle->hasFocus());
    }

    bool eventFilter(QObject* objeto, QEvent* evento) override {
        const auto tipo = evento->type();
        if (auto* dialogo = tipo == QEvent::Show ? qobject_cast<QFileDialog*>(objeto) : nullptr) {
            // Its view of details speaks English, and clips its titles.
            dialogo->setViewMode(QFileDialog::List);
            for (auto* modo : dialogo->findChildren<QWidget*>(QRegularExpression("ModeButton$"))) modo->hide();
        }
        if (tipo == QEvent::FocusIn || tipo == QEvent::FocusOut || tipo == QEvent::ReadOnlyChange) {
            auto* campo = static_cast<QWidget*>(objeto);
            if (EhCampo(campo)) CorCampo(campo, tipo != QEvent::FocusOut && campo->hasFocus());
            if (tipo == QEvent::FocusOut) MostraDoComeco(campo, static_cast<QFocusEvent*>(evento)->reason());
        }
        if (tipo == QEvent::MouseButtonPress) {
            const auto& mouse = *static_cast<QMouseEvent*>(evento);
            if (mouse.button() == Qt::LeftButton && mouse.modifiers() == Qt::NoModifier) {
                SoltaSelecao<QPlainTextEdit>(objeto, mouse.pos());
                SoltaSelecao<QTextEdit>(objeto, mouse.pos());
            }
        }
        return QProxyStyle::eventFilter(objeto, evento);
    }

    int styleHint(StyleHint dica, const QStyleOption* opcao, const QWidget* controle,
                  QStyleHintReturn* retorno) const override {
        switch (dica) {
            case SH_UnderlineShortcut: return 1;
            case SH_Table_GridLineColor: return static_cast<int>(Cores::Cabecalho.rgba());
            case SH_ComboBox_AllowWheelScrolling:  // would set the contract that is selected in another font
            case SH_ComboBox_Popup:
            case SH_EtchDisabledText: return 0;
            default: return QProxyStyle::styleHint(dica, opcao, controle, retorno);
        }
    }

    QSize sizeFromContents(ContentsType tipo, const QStyleOption* opcao, const QSize& conteudo,
                           const QWidget* controle) const override {
        const QSize tamanho = QProxyStyle::sizeFromContents(tipo, opcao, conteudo, controle);
        switch (tipo) {
            case CT_LineEdit:
            case CT_ComboBox:
            case CT_SpinBox: return tamanho.expandedTo({0, 26});
            case CT_HeaderSection: return tamanho + QSize(8, 8);
            case CT_ItemViewItem: return tamanho.expandedTo({0, 21});
            case CT_PushButton: return (tamanho + QSize(10, 0)).expandedTo({0, 30});
            default: return tamanho;
        }
    }

    // A group's title stands inside its frame, in line with the controls, and needs room for its bold letters.
    QRect subControlRect(ComplexControl tipo, const QStyleOptionComplex* opcao, SubControl parte,
                         const QWidget* controle) const override {
        const QRect area = QProxyStyle::subControlRect(tipo, opcao, parte, controle);
        if (tipo != CC_GroupBox || (parte != SC_GroupBoxLabel && parte != SC_GroupBoxCheckBox)) return area;
        return area.translated(Margem + 1, Espaco).adjusted(0, 0, parte == SC_GroupBoxLabel ? area.width() / 4 : 0, 0);
    }

    void drawComplexControl(ComplexControl tipo, const QStyleOptionComplex* opcao, QPainter* pintor,
                            const QWidget* controle) const override {
        if (const auto* lista = qstyleoption_cast<const QStyleOptionComboBox*>(opcao)) {
            return PintaLista(*lista, pintor, controle);
        }
        const auto* grupo = qstyleoption_cast<const QStyleOptionGroupBox*>(opcao);
        if (!grupo) return QProxyStyle::drawComplexControl(tipo, opcao, pintor, controle);
        QStyleOptionGroupBox titulado = *grupo;
        if (grupo->state & State_Enabled) titulado.palette.setColor(QPalette::WindowText, Cores::Solida);
        QFont negrito = pintor->font();
        negrito.setBold(true);
        pintor->save();
        pintor->setFont(negrito);
        titulado.text = pintor->fontMetrics().elidedText(grupo->text, Qt::ElideRight, grupo->rect.width() - Margem - 3,
                                                         Qt::TextShowMnemonic);
        QProxyStyle::drawComplexControl(tipo, &titulado, pintor, controle);
        pintor->restore();
    }

    /// The titles of a list are those of a grid that the keyboard is not in.
    void drawControl(ControlElement elemento, const QStyleOption* opcao, QPainter* pintor,
                     const QWidget* controle) const override {
        if (elemento == CE_HeaderEmptyArea) return pintor->fillRect(opcao->rect, Cores::Cabecalho);
        if (elemento != CE_HeaderSection) return QProxyStyle::drawControl(elemento, opcao, pintor, controle);
        pintor->fillRect(opcao->rect, Cores::Cabecalho);
        pintor->fillRect(opcao->rect.right(), opcao->rect.top() + 4, 1, opcao->rect.height() - 8, Cores::Contorno);
    }

    void drawPrimitive(PrimitiveElement elemento, const QStyleOption* opcao, QPainter* pintor,
                       const QWidget* controle) const override {
        const bool botao = qobject_cast<const QPushButton*>(controle);
        if (elemento == PE_FrameStatusBarItem || (elemento == PE_FrameFocusRect && botao)) return;
        if (elemento == PE_IndicatorArrowDown) {
            QStyleOption seta = *opcao;
            // Qt would put that of a button with a menu over its caption.
            if (const auto* comMenu = qobject_cast<const QToolButton*>(controle)) {
                const int figura = comMenu->iconSize().width();
                seta.rect = QRect(comMenu->width() / 2 + figura / 2 + 2, 0, 16, figura + 8);
            }
            return PintaSeta(seta, pintor);
        }
        if (elemento == PE_PanelItemViewItem && (opcao->state & State_Selected)) {
            return pintor->fillRect(opcao->rect, opcao->palette.highlight());  // as flat as in a grid
        }
        if (elemento == PE_FrameGroupBox) return Moldura(pintor, opcao->rect, Cores::Borda, 1, Cores::Grupo);
        if (elemento == PE_Frame && qobject_cast<const QAbstractScrollArea*>(controle))
            return ContornaLista(opcao->rect, opcao->palette, pintor);
        QProxyStyle::drawPrimitive(elemento, opcao, pintor, controle);
        // Enter presses the focused button, so there must be no doubt about which one it is.
        if (elemento == PE_PanelButtonCommand && botao && (opcao->state & State_HasFocus)) {
            Moldura(pintor, opcao->rect, Cores::Solida, 2, Qt::transparent);
        }
    }

private:
    /// The field that an edit is, with the arrow where an edit with a list bears it.
    void PintaLista(const QStyleOptionComboBox& lista, QPainter* pintor, const QWidget* controle) const {
        constexpr int Recuo = 4;
        if (lista.frame) {
            pintor->fillRect(lista.rect.adjusted(1, 1, -1, -1), lista.palette.brush(QPalette::Base));
            drawPrimitive(PE_FrameLineEdit, &lista, pintor, controle);
        }
        QStyleOption seta = lista;
        seta.rect = subControlRect(CC_ComboBox, &lista, SC_ComboBoxArrow, controle);
        if (lista.frame) seta.rect.translate(-Recuo, 0);
        PintaSeta(seta, pintor);
    }

    static void PintaSeta(const QStyleOption& seta, QPainter* pintor) {
        QRect lugar(0, 0, 16, 16);
        lugar.moveCenter(seta.rect.center());
        Icone("parabaixo")
            .paint(pintor, lugar, Qt::AlignCenter, seta.state & State_Enabled ? QIcon::Normal : QIcon::Disabled);
    }

    /// As Fusion does, but filled: on a screen at 125 % or 150 % the contents would hide some sides of a drawn line.
    static void ContornaLista(const QRect& area, const QPalette& paleta, QPainter* pintor) {
        const QColor cor = paleta.window().color().darker(140).lighter(108);
        for (const QRect& lado :
             {QRect(area.left(), area.top(), area.width(), 1), QRect(area.left(), area.bottom(), area.width(), 1),
              QRect(area.left(), area.top(), 1, area.height()), QRect(area.right(), area.top(), 1, area.height())})
            pintor->fillRect(lado, cor);
    }

    static void Moldura(QPainter* pintor, const QRectF& area, const QColor& cor, double traco, const QColor& fundo) {
        pintor->save();
        pintor->setRenderHint(QPainter::Antialiasing);
        pintor->setPen(QPen(cor, traco));
        pintor->setBrush(fundo);
        pintor->drawRoundedRect(area - QMarginsF(traco, traco, traco, traco) / 2, 3, 3);
        pintor->restore();
    }
};

QPalette Paleta() {
    QPalette paleta(Cores::Botao, Cores::Janela);
    for (const auto papel : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
        paleta.setColor(papel, Cores::Texto);
        paleta.setColor(QPalette::Disabled, papel, Cores::Apagado);
    }
    paleta.setColor(QPalette::Base, Cores::Branco);
    paleta.setColor(QPalette::Disabled, QPalette::Base, Cores::Janela);
    paleta.setColor(QPalette::AlternateBase, Cores::LinhaPar);
    paleta.setColor(QPalette::Highlight, Cores::Escolha);
    paleta.setColor(QPalette::HighlightedText, Cores::Branco);
    paleta.setColor(QPalette::Link, Cores::Solida);
    paleta.setColor(QPalette::PlaceholderText, Cores::TextoSuave);
    paleta.setColor(QPalette::ToolTipBase, Cores::Foco);
    return paleta;
}

}  // namespace

void AplicaEstilo() {
    static bool aplicado = false;
    if (std::exchange(aplicado, true)) return;

    const QLocale brasil(QLocale::Portuguese, QLocale::Brazil);
    QLocale::setDefault(brasil);
    auto* tradutor = new QTranslator(qApp);
    if (tradutor->load(brasil, "qtbase", "_", QLibraryInfo::path(QLibraryInfo::TranslationsPath))) {
        QApplication::installTranslator(tradutor);
    }

    QApplication::setStyle(new TEstilo);
    QApplication::setPalette(Paleta());
    QToolTip::setPalette(Paleta());  // hints don't follow the application's
    QApplication::setFont(QFont("Liberation Sans", 10));
    QIcon::setThemeSearchPaths(QIcon::themeSearchPaths() << "/usr/share/icons");
    QIcon::setThemeName("breeze");
}

void DefineCor(QWidget* controle, const QColor& fundo, const QColor& texto) {
    if (EhCampo(controle)) {
        controle->setProperty(FundoProprio, fundo);
        controle->setProperty(TextoProprio, texto);
        return CorCampo(controle, controle->hasFocus());
    }
    QPalette paleta;
    const bool botao = controle->inherits("QPushButton") || controle->inherits("QToolButton");
    if (fundo.isValid()) paleta.setColor(botao ? QPalette::Button : QPalette::Window, fundo);
    if (texto.isValid()) {
        for (const auto grupo : {QPalette::Active, QPalette::Inactive}) {
            paleta.setColor(grupo, botao ? QPalette::ButtonText : QPalette::WindowText, texto);
        }
        // A ground of its own stays while a window works, and grey could not be read on it.
        if (fundo.isValid() && !botao) paleta.setColor(QPalette::Disabled, QPalette::WindowText, texto);
    }
    controle->setPalette(paleta);
    if (fundo.isValid() && !botao) controle->setBackgroundRole(QPalette::Window);  // not the role of what holds it
    controle->setAutoFillBackground(fundo.isValid() && !botao);
}

void DefineFonte(QWidget* controle, bool negrito, int pontos) {
    QFont fonte = controle->font();
    fonte.setBold(negrito);
    if (pontos > 0) fonte.setPointSize(pontos);
    controle->setFont(fonte);
}

}  // namespace torvic
