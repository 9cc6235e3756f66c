#include <QApplication>
#include <QBoxLayout>
#include <QMouseEvent>
#include <QTimer>

#include "core/avisos.h"
#include "core/avisos/pecas.h"
#include "core/janelas/telas.h"
#include "platform/widgets/clique_repassado.h"
#include "platform/widgets/form.h"

namespace torvic {
namespace {

/// A borderless box: a picture at the left, the contents at the right, and a close button.
class TCaixaDeAviso : public TForm {
protected:
    TCaixaDeAviso(const QString& titulo, const QString& nome) : TForm(titulo, nome) { Corpo()->setContentsMargins({}); }

    void MontaCaixa(QSize tamanho, QLabel* figura, const QColor& cor, QWidget* conteudo) {
        conteudo->setContentsMargins(0, 0, 12, 0);
        Corpo()->addWidget(PainelDeAviso(figura, cor, conteudo));

        auto* fechar = new QToolButton(this);
        fechar->setIcon(Tingido(Icone("fechar"), Cores::TextoSuave));
        fechar->setToolTip("Fechar");
        fechar->setAutoRaise(true);
        fechar->setFocusPolicy(Qt::NoFocus);
        fechar->setGeometry(tamanho.width() - 26, 4, 22, 22);
        AoClicar(fechar, [this] { close(); });

        resize(tamanho);
        SemMoldura(this);
        Centraliza(this);
        setAttribute(Qt::WA_DeleteOnClose);
    }
};

class TFrmAviso : public TCaixaDeAviso {
public:
    explicit TFrmAviso(const TAviso& aviso) : TCaixaDeAviso("Aviso", "FrmAviso"), memo_(TextoDeAviso()) {
        auto* figura = Figura("informacao", 48);
        FundoAleatorio(figura);
        figura->setMaximumWidth(170);
        figura->setAlignment(Qt::AlignHCenter | Qt::AlignTop);  // beside the first line
        Rodape()->hide();
        BtOk->setMinimumWidth(120);
        const bool neutro = aviso.CorFundo == Cores::Branco || aviso.CorFundo == Cores::Preto;
        const QColor cor = !neutro ? aviso.CorFundo : aviso.CorFonte == Cores::Texto ? Cores::Solida : aviso.CorFonte;
        MontaCaixa({690, 202}, figura, cor, memo_);
        Conecta(&relogio_, &QTimer::timeout, [this] {
            BtOk->setText(QString("Ok [ %1 seg ]").arg(segundos_));
            if (segundos_-- <= 0) FechaPronta();
        });
    }

    void Pergunta(const TAviso& aviso) {
        memo_->moveCursor(QTextCursor::End);
        memo_->insertPlainText((memo_->document()->isEmpty() ? "" : "\n") + aviso.Texto);
        memo_->ensureCursorVisible();
        if (aviso.Tipo == TTipoAviso::Passo) {
            setAttribute(Qt::WA_ShowWithoutActivating);
            return MostraJa(this);
        }
        setAttribute(Qt::WA_ShowWithoutActivating, false);
        Rodape()->show();
        BtOk->setFocus();
        segundos_ = aviso.Tempo;
        if (segundos_ > 0) relogio_.start(1000);
        Executa();
    }

private:
    QTextEdit* memo_;
    QPushButton* BtOk = Rodape()->Adiciona("Ok", "ok", [this] { close(); });
    QTimer relogio_;
    int segundos_ = 0;
};

class TFrmAlerta : public TCaixaDeAviso {
public:
    TFrmAlerta() : TCaixaDeAviso("Alerta", "FrmAlerta") {
        texto_->setAlignment(Qt::AlignCenter);
        texto_->setWordWrap(true);
        DefineFonte(texto_, false, 11);
        MontaCaixa({480, 104}, Figura("informacao", 48), Cores::Solida, texto_);
        // Some desktops would give it the keyboard as the preview below closes, and an amount its first digits.
        setWindowFlag(Qt::WindowDoesNotAcceptFocus);
        setAttribute(Qt::WA_ShowWithoutActivating);
        Conecta(&relogio_, &QTimer::timeout, [this] { FechaPronta(); });
        qApp->installEventFilter(this);
    }

    /// Whoever clicks on something else has read a passing notice, which would hide what the click opens.
    bool eventFilter(QObject* alvo, QEvent* evento) override {
        if (evento->type() == QEvent::MouseButtonPress && Passageiro() && alvo->isWidgetType() &&
            static_cast<QWidget*>(alvo)->window() != this)
            close();
        return TCaixaDeAviso::eventFilter(alvo, evento);
    }

    /// One on the notice is for what it hides: an amount typed after it would go to the title chosen before.
    void mousePressEvent(QMouseEvent* clique) override {
        if (!Passageiro()) return;
        close();
        RepassaClique(*clique);
    }

    void Exibe(const QString& texto, int segundos) {
        texto_->setText(" " + texto + " ");
        segundos > 0 ? relogio_.start(segundos * 1000) : relogio_.stop();
        MostraJa(this);
    }

    bool Passageiro() const { return relogio_.isActive(); }

private:
    QLabel* texto_ = Legenda();
    QTimer relogio_;
};

}  // namespace

void Aviso(const TAviso& aviso) {
    if (aviso.Tipo == TTipoAviso::OkNovo) FechaAviso();
    auto* janela = FormAberto<TFrmAviso>();
    (janela ? janela : new TFrmAviso(aviso))->Pergunta(aviso);
    Foco(aviso.Controle);
}

void FechaAviso() {
    FechaFormsClasse<TFrmAviso>();
}

bool DispensaAlerta() {
    auto* janela = FormAberto<TFrmAlerta>();
    return janela && janela->close();
}

void RetiraAlertaPassageiro() {
    if (auto* janela = FormAberto<TFrmAlerta>(); janela && janela->Passageiro()) janela->close();
}

void MostraAlerta(const QString& texto, int segundos) {
    if (texto.isEmpty()) return FechaFormsClasse<TFrmAlerta>();
    auto* janela = FormAberto<TFrmAlerta>();
    (janela ? janela : new TFrmAlerta)->Exibe(texto, segundos);
}

}  // namespace torvic
