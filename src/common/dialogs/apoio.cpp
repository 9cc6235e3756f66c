/*
 * Helpers that tie dialogs to data fields, build search patterns and touch keys, and place popup
 * windows.
 */
#include "common/dialogs/apoio.h"

#include <QLineEdit>
#include <QScreen>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles/vinculo.h"

namespace torvic {

TCampo* CampoDoControle(const QWidget* controle) {
    // The cast gives null both for a widget that is not a data control and for a null pointer.
    const auto* ligado = dynamic_cast<const TControleDeDados*>(controle);
    return ligado ? ligado->Campo() : nullptr;
}

void AtribuiEscolha(TCampo& campo, const TValor& valor) {
    campo.Dataset().Edita();
    campo = valor;
}

QString PadraoDeBusca(const QLineEdit& caixa) {
    // Backslashes are doubled first, or those put before "_" would be doubled in turn: "a_b"
    // becomes "a\_b%".
    return caixa.text().replace("\\", "\\\\").replace("_", "\\_") + "%";
}

QPushButton* TeclaDeToque(const QString& rotulo, TAcao acao) {
    QPushButton* tecla = Botao(rotulo, {}, std::move(acao));
    tecla->setFocusPolicy(Qt::NoFocus);
    tecla->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Expanding);
    AceitaCliquesSeguidos(tecla);
    tecla->setMinimumSize(52, 46);
    DefineFonte(tecla, true, 14);
    return tecla;
}

void PosicionaSob(QWidget& janela, const QWidget& controle) {
    const QRect tela = controle.screen()->availableGeometry();
    const QPoint canto = controle.mapToGlobal(QPoint());
    const int abaixo = canto.y() + controle.height();
    // For a control at 700 that is 20 high, a window of 300 would end at 1020; on a screen ending
    // at 900 it goes to 400 instead.
    const int topo = abaixo + janela.height() <= tela.bottom() ? abaixo : canto.y() - janela.height();
    // The left and top edges are applied last, so they win when the window is larger than the
    // screen.
    janela.move(std::max(tela.left(), std::min(canto.x(), tela.right() - janela.width())), std::max(tela.top(), topo));
}

}  // namespace torvic
