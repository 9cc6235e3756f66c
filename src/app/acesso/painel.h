#pragma once

#include <QWidget>

#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

class QPushButton;

namespace torvic {

/// One of the faces of the login frame: fields above, buttons below.
class TPainelAcesso : public QWidget {
public:
    /// Esc in any of its fields.
    TAcao AoEsc;

protected:
    void Monta(const TItens& campos, const TItens& botoes);

    /// An edit with a button for the on-screen keyboard. Enter runs `avanca`, unless the edit is empty.
    TEdit* Edit(const TOpcoesEdit& opcoes, TAcao avanca);
    TEdit* EditSenha(TAcao avanca) { return Edit({.Maiusculas = true, .Senha = true}, std::move(avanca)); }

    /// A box that offers its nicknames when entered, and takes any other that is typed.
    TCombo* ComboUsuario(TAcao avanca);

    /// The panel's main button, in the theme's colour.
    static QPushButton* Principal(QPushButton* botao);

    /// A yellow reminder of what must be filled in first; then focus and abort.
    static void ExigePreenchido(QWidget* controle, const QString& texto);

    /// Passes when the password is the user's. Otherwise it logs the attempt under `operacao` and refuses.
    struct TRecusas {
        QString Operacao;
        QString SemUsuario;
        QWidget* FocoUsuario;
        QString SenhaErrada;
        QWidget* FocoSenha;
    };
    static void ExigeSenha(const QString& apelido, const QString& senha, const TRecusas& recusas);

private:
    void LigaTeclas(QWidget* controle, const TAcao& avanca);
};

}  // namespace torvic
