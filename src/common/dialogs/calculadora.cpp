/*
 * Shows a calculator around a `TSomadora`, which supplies the display text, the operation mark and
 * the paper roll. Button clicks and typed keys meet in `Opera`, which runs one action on the
 * machine and then redraws all three from it. The widgets only mirror the machine, so a new
 * command has to go through `Opera` to become visible.
 */
#include "common/dialogs/calculadora.h"

#include <QGridLayout>
#include <QScrollBar>

#include "common/dialogs/apoio.h"
#include "common/dialogs/somadora.h"
#include "platform/widgets/controles/memo.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

class TCalculadora : public TForm {
public:
    TCalculadora() : TForm("Calculadora", "Calculadora") {
        setWindowFlag(Qt::WindowStaysOnTopHint);
        bobina_->setFocusPolicy(Qt::NoFocus);
        bobina_->setMinimumWidth(170);
        DefineCor(bobina_, Cores::Branco);
        HpDisplay->setObjectName("HpDisplay");
        HpDisplay->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
        // The roll and the buttons refuse the focus and the display takes it, so a click does not
        // move the keyboard to a button, where Enter or the space bar could press it again.
        HpDisplay->setFocusPolicy(Qt::StrongFocus);
        operacao_->setFixedWidth(34);
        for (QLabel* parte : {HpDisplay, operacao_}) DefineFonte(parte, true, 15);
        QWidget* mostrador = Linha({operacao_, {HpDisplay, 1}});
        mostrador->layout()->setSpacing(0);

        QWidget* comandos = Linha({Comando("&OFF", "saida", [this] { close(); }),
                                   Comando("&Retroceder", "paraesquerda", [this] { maquina_.Retrocede(); }),
                                   Comando("&Limpar", "limpar", [this] { maquina_.Limpa(); })});
        Monta({Linha({bobina_, {Coluna({mostrador, comandos, {Teclas(), 1}}), 0}})});
        Atualiza();
    }

    void HpClearClick() {
        maquina_.Limpa();
        Atualiza();
    }

protected:
    // The length is tested before the search because an empty text counts as contained in any
    // string. Keys that write nothing, such as the arrows, thus fall through to false, which tells
    // the caller that they were not used here.
    bool Teclou(const TTecla& tecla) override {
        if (tecla == Qt::Key_Backspace) {
            Opera([this] { maquina_.Retrocede(); });
        } else if (tecla == Qt::Key_Return) {
            MostraDisplay('=');
        } else if (tecla.Texto.size() == 1 && QStringView(u"0123456789,.+-*/=%").contains(tecla.Texto)) {
            // A typed point is taken as the decimal comma, the only separator with a button.
            MostraDisplay(tecla.Texto == "." ? QChar(',') : tecla.Texto[0]);
        } else {
            return false;
        }
        return true;
    }

private:
    QPushButton* Comando(const QString& rotulo, const QString& icone, const TAcao& acao) {
        QPushButton* botao = Botao(rotulo, icone, [this, acao] { Opera(acao); });
        botao->setFocusPolicy(Qt::NoFocus);
        return botao;
    }

    QWidget* Teclas() {
        auto* teclas = new QWidget;
        auto* grade = new QGridLayout(teclas);
        grade->setContentsMargins({});
        grade->setSpacing(4);
        const auto poe = [&](QChar simbolo, int linha, int coluna, int altura = 1) {
            QPushButton* tecla = TeclaDeToque(simbolo, [this, simbolo] { MostraDisplay(simbolo); });
            if (!simbolo.isDigit() && simbolo != ',') DefineCor(tecla, Cores::LinhaPar, Cores::Solida);
            // Replaces the colours just set, since "=" is not a digit either.
            if (simbolo == '=') DefineCor(tecla, Cores::Solida, Cores::Branco);
            grade->addWidget(tecla, linha, coluna, altura, 1);
        };
        // The digits rise from the bottom row: i = 0 puts 1 at row 2, column 0, and i = 8 puts 9
        // at row 0, column 2.
        for (int i = 0; i < 9; ++i) poe(QChar('1' + i), 2 - i / 3, i % 3);
        poe('0', 3, 0);
        grade->addWidget(TeclaDeToque("+/-", [this] { Opera([this] { maquina_.TrocaSinal(); }); }), 3, 1);
        poe(',', 3, 2);
        poe('/', 0, 3);
        poe('%', 0, 4);
        poe('*', 1, 3);
        poe('-', 1, 4);
        poe('+', 2, 3, 2);
        poe('=', 2, 4, 2);
        return teclas;
    }

    void MostraDisplay(QChar simbolo) {
        Opera([&] { maquina_.Tecla(simbolo); });
    }

    void Opera(const TAcao& acao) {
        // The guard runs however the function is left, so after an exception the window still
        // shows the state in which the machine was left.
        const auto mesmoComErro = qScopeGuard([this] { Atualiza(); });
        acao();
    }

    void Atualiza() {
        HpDisplay->setText(maquina_.Visor());
        operacao_->setText(maquina_.Indicador());
        bobina_->DefineTexto(maquina_.Bobina().join('\n'));
        // Scrolls to the newest entry. This has to follow the new text, which changes the maximum.
        bobina_->verticalScrollBar()->setValue(bobina_->verticalScrollBar()->maximum());
    }

    TSomadora maquina_;
    TMemo* const bobina_ = new TMemo({.SomenteLeitura = true, .Monoespacado = true});
    QLabel* const HpDisplay = Faixa();
    QLabel* const operacao_ = Faixa();
};

}  // namespace

void AbreCalculadora(bool modal) {
    // A calculator that is already open is cleared and brought forward whatever `modal` says; the
    // flag matters only when a new one is made.
    auto* janela = FormAberto<TCalculadora>();
    if (janela) {
        janela->HpClearClick();
        janela->TrazParaFrente();
    } else if (modal) {
        TCalculadora().Executa();
    } else {
        AbreUnico<TCalculadora>();
    }
}

}  // namespace torvic
