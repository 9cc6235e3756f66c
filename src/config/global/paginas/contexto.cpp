#include "config/global/paginas/contexto.h"

#include <QEvent>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

class TOuvinteDaExibicao : public QObject {
public:
    TOuvinteDaExibicao(QWidget* controle, TAcao acao) : QObject(controle), acao_(std::move(acao)) {
        controle->installEventFilter(this);
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        if (evento->type() == QEvent::Show && !evento->spontaneous()) Protege(acao_);
        return false;
    }

private:
    TAcao acao_;
};

}  // namespace

void AoMostrar(QWidget* controle, TAcao acao) {
    new TOuvinteDaExibicao(controle, std::move(acao));
}

QWidget* LigaRotulo(QWidget* controle, TAcao acao) {
    QLabel* rotulo = RotuloDe(controle);
    QFont fonte = rotulo->font();
    fonte.setUnderline(true);
    rotulo->setFont(fonte);
    rotulo->setCursor(Qt::PointingHandCursor);
    DefineCor(rotulo, {}, Cores::Solida);
    AoClicar(rotulo, std::move(acao));
    return rotulo;
}

}  // namespace torvic
