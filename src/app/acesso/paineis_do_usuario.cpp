/*
 * Lets a user change their password or the return address of their e-mails, each time after
 * proving the current password. Both panels check first, then write, log, report and run volta_,
 * which brings back the login. A failed check aborts the click, so nothing after it runs and the
 * panel stays open. The e-mail panel also remembers which address it read and for whom, to tell an
 * edited address from one merely left standing.
 */
#include <QPushButton>

#include "app/acesso/contas.h"
#include "app/acesso/paineis.h"
#include "common/servicos/internet.h"
#include "common/sessao/senha_do_usuario.h"
#include "common/tabelas/listas.h"
#include "core/mensagem.h"
#include "db/log.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/form.h"

namespace torvic {

// The Enter callbacks name fields that are created further down the list. That works because they
// capture only `this` and read the pointer when the key is pressed.
TPainelSenhaNova::TPainelSenhaNova(TAcao volta)
    : volta_(std::move(volta)),
      apelidoNovo_(new TEdit({.SomenteLeitura = true})),
      senhaAntiga_(EditSenha([this] { Foco(senhaNova_); })),
      senhaNova_(EditSenha([this] { Foco(repitaSenha_); })),
      repitaSenha_(EditSenha([this] { GravarNovaClick(); })) {
    apelidoNovo_->setMinimumHeight(senhaAntiga_->minimumHeight());
    // Tab passes over the name, which is fixed here, while a click can still reach it.
    apelidoNovo_->setFocusPolicy(Qt::ClickFocus);
    Monta({{"Usuário", apelidoNovo_},
           {"Senha Antiga", senhaAntiga_},
           Linha({{"Senha Nova", senhaNova_}, {"Repita Senha Nova", repitaSenha_}})},
          {Principal(Botao(
               "Enter", "siga", [this] { GravarNovaClick(); }, "Entrar no sistema")),
           Mola(), Botao("Saída", "saida", volta_)});
}

void TPainelSenhaNova::Prepara(const QString& apelido) {
    apelidoNovo_->DefineTexto(apelido);
    for (TEdit* senha : {senhaAntiga_, senhaNova_, repitaSenha_}) senha->Limpa();
    Foco(senhaAntiga_);
}

void TPainelSenhaNova::GravarNovaClick() {
    const QString apelido = apelidoNovo_->Texto();
    ExigeSenha(apelido, senhaAntiga_->Texto(),
               {"Senha Alterar", "Nome de usuário para senha nova não encontrado", apelidoNovo_,
                " sua senha não confere, verifique !!!", senhaAntiga_});
    // With both new fields blank the password stays as it is and the panel just closes. One filled
    // field is enough to ask for a change, so a repetition without a new password is refused.
    if (!senhaNova_->Vazio() || !repitaSenha_->Vazio()) {
        Exige(!senhaNova_->Vazio(), apelido + " senha nova não pode ficar em branco !!!", senhaNova_);
        Exige(senhaNova_->Texto() == repitaSenha_->Texto(),
              apelido + " a senha nova está diferente do valor repetido !!!", senhaNova_);
        Exige(!TemEspacoNasPontas(senhaNova_->Texto()), apelido + AvisoDeEspacoNaSenha, senhaNova_);
        GravaSenha(apelido, senhaNova_->Texto());
        GravaLog("Senha Alterar", "Alteração de Senha", apelido);
        Mensagem({.Texto = "sua senha foi alterada tecle (enter) !!!", .Cor = Cores::Verde});
    }
    volta_();
}

TPainelEmail::TPainelEmail(TAcao volta)
    : volta_(std::move(volta)),
      apelidoConfig_(ComboUsuario([this] { Foco(senhaConfig_); })),
      senhaConfig_(EditSenha([this] { MostraAssinatura(); })),
      emailAssinatura_(Edit({.Tamanho = 100}, [this] { Foco(VizinhoNoFoco(this, emailAssinatura_, true)); })) {
    Monta({{"Usuário", apelidoConfig_}, {"Senha", senhaConfig_}, {"Email de Retorno de Mensagens", emailAssinatura_}},
          {Principal(Botao(
               "&Gravar", "gravar", [this] { GravarEmailClick(); }, "Gravar novos dados do e-mail")),
           Mola(), Botao("Saída", "saida", volta_)});
}

void TPainelEmail::Prepara() {
    apelidoConfig_->DefineItens(
        ValoresDaColuna({.Tabela = "vendedor", .Campo = "apelido", .Condicao = "direitosenha<>''"}));
    senhaConfig_->Limpa();
    emailAssinatura_->Limpa();
    // Forgets the address read on an earlier visit; otherwise its owner could pass for the user
    // chosen now.
    lida_ = deQuem_ = QString();
    Foco(apelidoConfig_);
}

void TPainelEmail::MostraAssinatura() {
    const QString apelido = apelidoConfig_->Texto().trimmed();
    ExigeSenha(apelido, senhaConfig_->Texto(),
               {"Senha Alterar", "Nome do Usuário não Encontrado", apelidoConfig_, " senha não confere verifique !!!",
                senhaConfig_});
    // Set only once the password has passed, so deQuem_ names somebody whose address was really
    // shown.
    deQuem_ = apelido;
    // lida_ is kept trimmed because GravarEmailClick compares it with the trimmed text of the
    // field.
    emailAssinatura_->DefineTexto(lida_ = EmailDeRetorno(apelido).trimmed());
    Foco(emailAssinatura_);
}

void TPainelEmail::GravarEmailClick() {
    const QString apelido = apelidoConfig_->Texto().trimmed();
    const QString email = emailAssinatura_->Texto().trimmed();
    // Whoever has not seen this user's address yet means neither to empty it nor to give them another user's.
    if (email == lida_ && !Iguais(apelido, deQuem_)) return MostraAssinatura();
    // Checked again although MostraAssinatura may have done so, since name and password can have
    // changed in between.
    ExigeSenha(apelido, senhaConfig_->Texto(),
               {"Senha Email", "Nome de usuário configuração do email não encontrado", apelidoConfig_,
                " sua senha não confere, fale com seu gerente.", senhaConfig_});
    if (!ValidaEmail(email)) FocoEAborta(emailAssinatura_);
    GravaEmailDeRetorno(apelido, email);
    GravaLog("Senha email", "Alteração de Assinatura", apelido);
    Mensagem({.Texto = "Sua assinatura de e-mail foi alterada !!!", .Cor = Cores::Amarelo});
    volta_();
}

}  // namespace torvic
