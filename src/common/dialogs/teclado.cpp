/*
 * Opens an on-screen keyboard for a control and writes the confirmed text back into it.
 * TGeralTeclado collects the text in its own edit, which starts empty; Teclado decides whether to
 * open it, waits for the result and then fills the grid's field or the control. Closing the window
 * without confirming leaves the target as it was.
 */
#include "common/dialogs/teclado.h"

#include <QComboBox>
#include <QGridLayout>

#include "common/chaves/interruptores.h"
#include "common/dialogs/apoio.h"
#include "common/dialogs/calculadora.h"
#include "core/conversao/textos.h"
#include "platform/texto.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

class TGeralTeclado : public TForm {
public:
    explicit TGeralTeclado(const TPedidoTeclado& pedido) : TForm("Teclado", "GeralTeclado") {
        const auto* edit = qobject_cast<QLineEdit*>(pedido.Controle);
        // Either sign is enough, as a grid column has no echo mode to look at.
        if (Iguais(pedido.NomeDoCampo, "senha") || (edit && edit->echoMode() == QLineEdit::Password)) {
            Digitado->setEchoMode(QLineEdit::Password);
        }
        if (pedido.Numerico && edit && !edit->toolTip().isEmpty()) {
            setWindowTitle("Digite " + PrimeiraMaiuscula(edit->toolTip()));
        }
        DefineFonte(Digitado, true, 18);
        AoTeclar(Digitado, Qt::Key_Return, [this] { accept(); });
        // A key that is repeated in a row is that much wider.
        Monta({Digitado,
               {pedido.Numerico ? Teclas({"123F", "456G", "789M", "00,P"})
                                : Teclas({"1234567890", "QWERTYUIOP", "ASDFGHJKL/", "ZXCVBNM,..", "@@      -_"}),
                1}});
        Comando("Executar", "siga", [this] { accept(); });
        AceitaCliquesSeguidos(Comando("Apagar", "paraesquerda", [this] { Digitado->backspace(); }));
        Comando("Cancelar", "limpar", [this] { Digitado->Limpa(); });
        if (pedido.Numerico) Comando("Calculadora", "calculadora", [] { AbreCalculadora(); });
        Comando("Saída", "saida", [this] { close(); });
        resize(QSize(pedido.Numerico ? 342 : 640, 380).expandedTo(minimumSizeHint()));
    }

    TEdit* const Digitado = new TEdit;

private:
    QWidget* Teclas(const QStringList& fileiras) {
        auto* teclas = new QWidget;
        auto* grade = new QGridLayout(teclas);
        grade->setContentsMargins({});
        grade->setSpacing(4);
        for (int linha = 0; linha < fileiras.size(); ++linha) {
            const QString& fileira = fileiras[linha];
            for (int coluna = 0; coluna < fileira.size(); ++coluna) {
                const QChar letra = fileira[coluna];
                // Set before repeated keys are skipped, so the columns under a wide key keep their
                // share of the width.
                grade->setColumnStretch(coluna, 1);
                // One button is made for a run and spans its count: in the last row of letters the
                // blank starts at column 2 and covers 6. This needs equal characters to stand
                // together.
                if (fileira.indexOf(letra) != coluna) continue;
                auto* tecla =
                    TeclaDeToque(letra == ' ' ? "Espaço" : QString(letra), [this, letra] { Digitado->insert(letra); });
                grade->addWidget(tecla, linha, coluna, 1, static_cast<int>(fileira.count(letra)));
            }
        }
        return teclas;
    }

    QPushButton* Comando(const QString& rotulo, const QString& icone, TAcao acao) {
        QPushButton* botao = Rodape()->Adiciona(rotulo, icone, std::move(acao));
        // Keeps the focus, and with it the cursor and Enter, in Digitado.
        botao->setFocusPolicy(Qt::NoFocus);
        botao->setMinimumHeight(42);
        return botao;
    }
};

}  // namespace

bool Teclado(const TPedidoTeclado& pedido) {
    if (!pedido.Controle || qobject_cast<QComboBox*>(pedido.Controle)) return false;
    // Forcar skips the switch but not the refusal above.
    if (!pedido.Forcar && !ConfigLocal("UsoTouchScreen")) return false;
    TGeralTeclado janela(pedido);
    PosicionaSob(janela, *pedido.Controle);
    if (!janela.Executa()) return false;

    const auto* grade = dynamic_cast<TGrade*>(pedido.Controle);
    if (!grade) {
        // An empty text counts as confirmed and is passed on too.
        DefineTextoDoControle(pedido.Controle, janela.Digitado->Texto());
        return true;
    }
    // A grid without a current field gets nothing, even when NomeDoCampo names a column and the
    // text was confirmed.
    if (!grade->CampoAtual()) return false;
    TCampo& campo = pedido.NomeDoCampo.isEmpty() ? *grade->CampoAtual() : grade->Dataset()->Campo(pedido.NomeDoCampo);
    campo.Digita(janela.Digitado->Texto());
    return true;
}

}  // namespace torvic
