#include "app/acesso/painel.h"

#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QBoxLayout>
#include <QCompleter>
#include <QKeyEvent>
#include <QPushButton>
#include <QWindow>

#include "app/acesso/contas.h"
#include "common/dialogs/teclado.h"
#include "core/janelas/ajuda.h"
#include "core/mensagem.h"
#include "db/log.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/clique_repassado.h"

namespace torvic {
namespace {

/// A combo's own list takes the keys while it is open; that of a completer lets the user go on typing.
class TSugestoes : public QCompleter {
public:
    TSugestoes(QComboBox* combo, TAcao aoEnter) : QCompleter(combo->model(), combo), aoEnter_(std::move(aoEnter)) {
        setCaseSensitivity(Qt::CaseInsensitive);
    }

protected:
    bool eventFilter(QObject* alvo, QEvent* evento) override {
        const auto tipo = alvo == widget() ? QEvent::None : evento->type();
        // The open list is asked whether accents compose, and would say no.
        if (tipo == QEvent::InputMethodQuery) return QCoreApplication::sendEvent(widget(), evento);
        // A closed list must not hand the focus back to the combo, which the user may have left by now.
        if (tipo == QEvent::Show || tipo == QEvent::Hide)
            popup()->setFocusProxy(tipo == QEvent::Show ? widget() : nullptr);
        // The keys that still come to the list once it has closed go on to this window, where the password is next.
        if (tipo == QEvent::Show) popup()->windowHandle()->setTransientParent(widget()->window()->windowHandle());
        // Keys pressed on the open list do not pass through the form.
        const int tecla = tipo == QEvent::KeyPress ? static_cast<QKeyEvent*>(evento)->key() : 0;
        if (tecla != 0 && tecla < Qt::Key_Escape && static_cast<QKeyEvent*>(evento)->modifiers() == Qt::AltModifier) {
            popup()->hide();
            QCoreApplication::postEvent(widget(), evento->clone());
            return true;
        }
        const bool tratado = QCompleter::eventFilter(alvo, evento);
        if (tecla == Qt::Key_Return || tecla == Qt::Key_Enter) Protege(aoEnter_);
        // A password meant for the field under the click would be typed in clear behind the name.
        if (tipo == QEvent::MouseButtonPress && tratado) RepassaClique(widget(), *static_cast<QMouseEvent*>(evento));
        return tratado;
    }

private:
    TAcao aoEnter_;
};

}  // namespace

void TPainelAcesso::Monta(const TItens& campos, const TItens& botoes) {
    auto* coluna = new QVBoxLayout(this);
    coluna->setContentsMargins({});
    coluna->setSpacing(Margem);
    for (const TItem& campo : campos) coluna->addWidget(campo.Controle);
    coluna->addStretch();
    coluna->addWidget(Linha(botoes));
}

TEdit* TPainelAcesso::Edit(const TOpcoesEdit& opcoes, TAcao avanca) {
    auto* edit = new TEdit(opcoes);
    const TAcao seguir = [edit, avanca] {
        if (!edit->Vazio()) avanca();
    };
    LigaTeclas(edit, seguir);
    AoClicar(edit, [edit, seguir] {
        if (Teclado({.Controle = edit})) seguir();
    });
    QAction* teclado = edit->addAction(Icone("teclado"), QLineEdit::TrailingPosition);
    teclado->setToolTip("Teclado na tela");
    Conecta(teclado, &QAction::triggered, [edit] { Teclado({.Controle = edit, .Forcar = true}); });
    return edit;
}

TCombo* TPainelAcesso::ComboUsuario(TAcao avanca) {
    auto* combo = new TCombo({.Editavel = true, .Maiusculas = true});
    combo->lineEdit()->setMaxLength(40);
    const TAcao seguir = [combo, avanca] {
        if (!combo->Vazio()) avanca();
    };
    LigaTeclas(combo, seguir);

    auto* sugestoes = new TSugestoes(combo, seguir);
    combo->setCompleter(sugestoes);
    combo->AoEscolher += [sugestoes, seguir] {
        sugestoes->popup()->hide();  // while it is open, it keeps from the combo that the focus leaves
        seguir();
    };
    AoEntrar(combo, [combo, sugestoes] {
        if (!combo->isActiveWindow() || !combo->Vazio()) return;
        sugestoes->setCompletionPrefix({});
        sugestoes->complete();
    });
    AoSair(combo, [sugestoes] { sugestoes->popup()->hide(); });
    return combo;
}

void TPainelAcesso::LigaTeclas(QWidget* controle, const TAcao& avanca) {
    controle->setMinimumHeight(32);
    AoTeclar(controle, Qt::Key_Return, avanca);
    AoTeclar(controle, Qt::Key_Escape, [this] { AoEsc(); });
    SocorroTorvic(controle);
}

QPushButton* TPainelAcesso::Principal(QPushButton* botao) {
    DefineCor(botao, Cores::VerdeClaro);
    DefineFonte(botao, true);
    botao->setMinimumWidth(96);
    return botao;
}

void TPainelAcesso::ExigePreenchido(QWidget* controle, const QString& texto) {
    if (TextoDoControle(controle).trimmed().isEmpty()) {
        Mensagem({.Texto = texto, .Cor = Cores::Amarelo, .ControleFoco = controle});
    }
}

void TPainelAcesso::ExigeSenha(const QString& apelido, const QString& senha, const TRecusas& recusas) {
    switch (ConfereUsuario(apelido, senha)) {
        case TConferencia::Confere: return;
        case TConferencia::SemUsuario:
            GravaLog(recusas.Operacao, "Usuário Incorreto");
            Recusa(recusas.SemUsuario, recusas.FocoUsuario);
        case TConferencia::SenhaErrada:
            GravaLog(recusas.Operacao, "Senha Incorreta", apelido);
            Recusa(apelido + recusas.SenhaErrada, recusas.FocoSenha);
    }
}

}  // namespace torvic
