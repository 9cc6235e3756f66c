/*
 * Builds the desk of the main window: a dark column with the module list, the header, the cards of
 * the chosen menu, and the shortcut bar under a thin line. The constructor puts the fixed parts in
 * a grid once; only the frame with the cards is replaced later. Control runs from the list's row
 * change, or from `RefazMenu`, to `MenuErpChange`, which deletes the old frame and builds one from
 * `menus_`. Rows of the list and positions in `menus_` are the same number, so both must keep one
 * order.
 */
#include "app/menu/mesa.h"

#include <QAbstractButton>
#include <QBoxLayout>
#include <QLabel>
#include <QListWidget>

#include "app/marca.h"
#include "app/menu/botoes_menu.h"
#include "core/conversao/datas.h"
#include "core/estado/variaveis.h"
#include "platform/texto.h"
#include "platform/widgets/ajuste.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

/// %1 is the letters' colour, %2 the chosen entry's, and %3 and %4 what lightens the entry under the mouse and the
/// chosen one without the keyboard.
constexpr char EstiloDaLista[] = R"(
    QListWidget { background: transparent; border: 0; outline: 0; color: %1; font-size: 11pt; }
    QListWidget::item { height: 42px; padding-left: 10px; margin: 1px 0; border-radius: 6px; }
    QListWidget::item:hover { background: %3; }
    QListWidget::item:selected { background: %4; color: white; }
    QListWidget::item:selected:focus { background: %2; })";

}  // namespace

// `Cabecalho` and `Lateral` place widgets that this initializer list has already made, so the
// labels and the list must exist before the body runs.
TMesa::TMesa()
    : menuErp_(new QListWidget),
      titulo_(Letreiro({}, Cores::Texto, 20, true)),
      usuario_(Letreiro({}, Cores::Texto, 10, true)),
      local_(Nota()),
      centro_(new QVBoxLayout),
      barra_(FrameSubMenu(BarraDeAtalhos())) {
    centro_->setContentsMargins(28, 20, 28, Margem);
    centro_->setSpacing(16);
    centro_->addWidget(Cabecalho());
    auto* traco = new QWidget;
    traco->setFixedHeight(1);
    DefineCor(traco, Cores::Borda);

    auto* grade = new QGridLayout(this);
    grade->setContentsMargins({});
    grade->setSpacing(0);
    grade->addWidget(Lateral(), 0, 0, 3, 1);
    grade->addLayout(centro_, 0, 1);
    grade->addWidget(traco, 1, 1);
    grade->addWidget(barra_, 2, 1);
    // Row 0 takes all the spare height, which keeps the line and the shortcut bar at their own
    // heights at the bottom.
    grade->setRowStretch(0, 1);

    AtualizaCabecalho();
    // Connected before the first row is chosen, because that choice is what builds the first menu.
    // The list must also be filled by then, which `Lateral` did above.
    Conecta(menuErp_, &QListWidget::currentRowChanged, [this](int indice) { MenuErpChange(indice); });
    menuErp_->setCurrentRow(0);
}

QWidget* TMesa::Lateral() {
    menuErp_->setObjectName("MenuErp");
    // The colour is written with its alpha (#AARRGGBB); the plain `name()` would drop it and paint
    // the entry solid white.
    const auto clareia = [](int opacidade) {
        return Cores::Translucida(Cores::Branco, opacidade).name(QColor::HexArgb);
    };
    menuErp_->setStyleSheet(
        QString(EstiloDaLista).arg(Cores::SobreNoite.name(), Cores::Escolha.name(), clareia(20), clareia(38)));
    menuErp_->setIconSize({22, 22});
    menuErp_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // One entry for each menu, in order: `MenuErpChange` uses the row directly as an index into
    // `menus_`.
    for (const TMenu& menu : menus_)
        new QListWidgetItem(Tingido(Icone(menu.Icone), Cores::Branco), menu.Titulo, menuErp_);

    auto* lateral = new QWidget;
    lateral->setFixedWidth(196);
    DefineCor(lateral, Cores::Noite);
    auto* coluna = new QVBoxLayout(lateral);
    coluna->setContentsMargins(12, 22, 12, 14);
    QWidget* assinatura = Assinatura(42);
    assinatura->setContentsMargins(8, 0, 0, 18);
    coluna->addWidget(assinatura);
    coluna->addWidget(menuErp_, 1);
    coluna->addWidget(
        Letreiro("Versão " + Variaveis.VersaoSistema + "  [" + Variaveis.CodigoMaquina + "]", Cores::SobreNoite, 8), 0,
        Qt::AlignCenter);
    return lateral;
}

QWidget* TMesa::Cabecalho() {
    auto* cabecalho = new QWidget;
    auto* grade = new QGridLayout(cabecalho);
    grade->setContentsMargins(2, 0, 2, 0);
    grade->setVerticalSpacing(2);
    grade->addWidget(titulo_, 0, 0, 2, 1);
    grade->addWidget(usuario_, 0, 1, Qt::AlignRight | Qt::AlignBottom);
    grade->addWidget(local_, 1, 1, Qt::AlignRight | Qt::AlignTop);
    return cabecalho;
}

// The labels hold copies of the text, so this has to be called again whenever the user, the
// company or the day in `Variaveis` changes.
void TMesa::AtualizaCabecalho() {
    usuario_->setText(JuntaPreenchidos({Variaveis.UsuarioAtivo, Variaveis.EmpresaPadrao}, "  ·  "));
    local_->setText(NomeDiaSemana(Variaveis.DataHoje) + ", " + DataPorExtenso(Variaveis.DataHoje));
}

void TMesa::RefazMenu() {
    AtualizaCabecalho();
    menuErp_->setFocus();
    // Called directly, since the row stays the same and the list would send no signal for it.
    MenuErpChange(menuErp_->currentRow());
}

void TMesa::MenuErpChange(int indice) {
    // The list reports row -1 when it has no current entry; the menu shown before then stays.
    if (indice < 0) return;
    // Deleting the frame also takes it out of `centro_` and destroys its buttons, so no pointer to
    // one may be kept across a change of menu. On the first call the pointer is null, and the
    // delete does nothing.
    delete frame_;
    titulo_->setText(menus_[indice].Titulo);
    auto* cartoes = new QVBoxLayout;
    cartoes->setContentsMargins({});
    cartoes->addWidget(FrameMenu(menus_[indice]));
    frame_ = new TRolagem(cartoes);
    frame_->setMinimumHeight(100);
    centro_->addWidget(frame_, 1);
    frame_->show();

    // New controls would come last, after the shortcut bar.
    QWidget* anterior = menuErp_;
    // Chains the Tab key from the list through the buttons of the menu and then those of the bar.
    // `anterior` holds the last link: each step ties it to the next button and moves on to that
    // one. A menu without buttons leads straight from the list to the bar.
    for (const QWidget* area : {frame_.data(), barra_}) {
        for (auto* botao : area->findChildren<QAbstractButton*>()) setTabOrder(std::exchange(anterior, botao), botao);
    }
}

}  // namespace torvic
