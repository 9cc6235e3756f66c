/*
 * Keeps the rights of the logged-in user as a set of lower-case keys and applies them to buttons.
 * `CarregaDireitos` must have filled the set before `TemDireito` or `EstadoBotao` can grant a
 * right; until then they refuse. `ComDireito` asks the table instead, since it concerns other
 * users as well.
 */
#include "common/chaves/direitos.h"

#include <QAbstractButton>
#include <QPainter>

#include "common/chaves/definicoes.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {
namespace {

constexpr char MarcaSemDireito[] = " [você não tem direito]";
constexpr char IconeSemCadeado[] = "iconeSemCadeado";

QIcon ComCadeado(const QIcon& icone, QSize tamanho) {
    QPixmap figura(tamanho);
    figura.fill(Qt::transparent);
    QPainter pintor(&figura);
    icone.paint(&pintor, figura.rect(), Qt::AlignCenter, QIcon::Disabled);
    // The padlock takes two thirds of the size: on a 48 by 48 icon it is 32 by 32, in the lower
    // right corner.
    QRect canto({}, tamanho * 2 / 3);
    canto.moveBottomRight(figura.rect().bottomRight());
    Icone(tamanho.width() >= 64 ? "semdireito80" : "semdireito40").paint(&pintor, canto);
    pintor.end();

    QIcon composto(figura);
    // Given for the disabled state too, so that Qt does not derive a greyed picture that would dim
    // the padlock.
    composto.addPixmap(figura, QIcon::Disabled);
    return composto;
}

}  // namespace

bool TemDireito(const QString& chave, bool avisarRecusa) {
    if (Variaveis.ListaDireitos.contains(chave.toLower())) return true;
    // Checked only after a miss, as a key that is held needs no check.
    ConfereChave(SenhaBase(), chave);
    if (avisarRecusa) {
        Adverte(" você não tem direito a usar essa função, consulte o administrador de direitos do sistema.");
    }
    return false;
}

TSql ComDireito(const QString& chave) {
    return {"id_vendedor in (select id_vendedor from vensenblob where nome=? and status='T')", chave.toLower()};
}

void CarregaDireitos(int idVendedor) {
    // Cleared before the query, so if that throws, nobody is left with the previous user's rights.
    LimpaDireitos();
    for (const TLinha& linha : LeSql({"select nome from vensenblob where id_vendedor=? and status='T'", idVendedor}))
        Variaveis.ListaDireitos.insert(linha[0].Texto().toLower());
}

void LimpaDireitos() {
    Variaveis.ListaDireitos.clear();
}

void EstadoBotao(QAbstractButton* botao, const QString& chave) {
    // The fixed keys are tested first, so they never reach `TemDireito`, which would warn that
    // they have no line.
    if (!chave.isEmpty()) PermiteBotao(botao, chave == "true" || (chave != "false" && TemDireito(chave)));
}

void PermiteBotao(QAbstractButton* botao, bool permitido) {
    // The plain icon is kept in a property while the button is refused. A second refusal starts
    // from it, so padlocks do not pile up.
    const QVariant guardado = botao->property(IconeSemCadeado);
    const QIcon icone = guardado.isValid() ? guardado.value<QIcon>() : botao->icon();
    const QString dica = botao->toolTip().remove(MarcaSemDireito);

    // An invalid variant removes the property, so an icon set while the button is allowed is the
    // one used at the next refusal.
    botao->setProperty(IconeSemCadeado, permitido ? QVariant() : QVariant(icone));
    botao->setIcon(permitido ? icone : ComCadeado(icone, botao->iconSize()));
    botao->setToolTip(permitido ? dica : dica + MarcaSemDireito);
    botao->setEnabled(permitido);
    // One that no layout has taken yet would open as a window of its own.
    if (permitido && botao->parentWidget()) botao->show();
}

}  // namespace torvic
