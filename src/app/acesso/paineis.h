#pragma once

#include "app/acesso/painel.h"

/// The three faces of the login frame.
namespace torvic {

class TPainelEntrada : public TPainelAcesso {
public:
    TPainelEntrada();

    TAcao AoAcessar, AoMudarSenha, AoConfigurar, AoSaida;

    /// Reads the user list and the remembered e-mail.
    void Prepara();
    /// On what is missing. Beside a user's name that is the password, which the name's field would show in clear.
    void Foca();
    /// Asks for the e-mail when none is typed or remembered.
    void LembraDoEmail();
    /// The nickname typed. Refuses a blank one.
    QString Apelido();

private:
    void EntradaSenhaSiga();
    void ConfereEmail();
    void ConfereApelido(const QString& apelido);

    TEdit* EdEmail;
    TCombo* apelidoAcesso_;
    TEdit* senhaAcesso_;
    /// Only at the first access, whose password nobody could reset.
    TEdit* repitaSenha_;
};

class TPainelSenhaNova : public TPainelAcesso {
public:
    explicit TPainelSenhaNova(TAcao volta);

    void Prepara(const QString& apelido);

private:
    void GravarNovaClick();

    TAcao volta_;
    TEdit* apelidoNovo_;
    TEdit* senhaAntiga_;
    TEdit* senhaNova_;
    TEdit* repitaSenha_;
};

/// Where a user sets the return address of their e-mails.
class TPainelEmail : public TPainelAcesso {
public:
    explicit TPainelEmail(TAcao volta);

    void Prepara();

private:
    void MostraAssinatura();
    void GravarEmailClick();

    TAcao volta_;
    TCombo* apelidoConfig_;
    TEdit* senhaConfig_;
    TEdit* emailAssinatura_;
    /// The address last read, and whose it is.
    QString lida_, deQuem_;
};

}  // namespace torvic
