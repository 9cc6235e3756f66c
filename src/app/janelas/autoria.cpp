/*
 * Shows two small panels on one dialog class: the about text under the emblem, and a message drawn
 * at random from a table. Each function builds its label, hands it to the dialog and runs it until
 * it is dismissed. The emblem's ground is drawn by lot for each opening.
 */
#include "app/janelas/autoria.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QRandomGenerator>

#include "app/marca.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

/// The emblem on one of three grounds.
class TEstampa : public QWidget {
public:
    TEstampa() {
        setMinimumSize(460, 170);
        (new QVBoxLayout(this))->addWidget(Assinatura(72), 0, Qt::AlignCenter);
    }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter pintor(this);
        PintaFundoDaMarca(pintor, rect(), cor_);
    }

private:
    // Drawn once, when the widget is built, so repainting keeps the same ground. bounded(3) gives
    // 0, 1 or 2, and must follow the number of colours in the array.
    const QColor cor_ =
        std::array{Cores::Solida, Cores::Petroleo, Cores::Ameixa}[QRandomGenerator::global()->bounded(3)];
};

/// A text to be read and dismissed with Enter or Esc.
class TAutoria : public TForm {
public:
    // The layout makes the label a child of the dialog, which then deletes it, so callers may pass
    // a fresh one and forget it.
    TAutoria(const QString& titulo, QLabel* texto) : TForm(titulo, "Autoria") {
        texto->setWordWrap(true);
        texto->setMargin(24);
        Corpo()->setContentsMargins({});
        Corpo()->setSpacing(0);
        Corpo()->addWidget(texto, 1);
        Rodape()->Adiciona("Enter", "ok", [this] { close(); });
    }
};

}  // namespace

void MostraAutoria() {
    TAutoria painel(" Direitos Autorais",
                    Letreiro("Torvic Cobrança, versão " + Variaveis.VersaoSistema +
                                 "\nContas a receber e a pagar, boletos, arquivos bancários e cobrança.\n\n"
                                 "© Torvic Software Company. Todos os direitos reservados.\n"
                                 "Feito com Qt, MariaDB e os ícones Breeze, cada um sob a sua licença.",
                             Cores::Texto, 10));
    // The constructor has already added the text, so position 0 puts the emblem above it. The text
    // has the stretch and takes the spare height.
    painel.Corpo()->insertWidget(0, new TEstampa);
    painel.Executa();
}

void DefineProverbios() {
    // The database does the drawing: it shuffles the rows and hands over the first.
    QLabel* mensagem = Letreiro(LeSql("select descricao from biblia order by rand() limit 1").Valor().Texto(), {}, 14);
    mensagem->setAlignment(Qt::AlignCenter);
    mensagem->setMinimumSize(560, 175);
    DefineCor(mensagem, Cores::Marcada, Cores::Castanho);
    TAutoria(" Mensagens Bíblicas", mensagem).Executa();
}

}  // namespace torvic
