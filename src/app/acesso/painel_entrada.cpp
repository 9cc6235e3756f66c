/*
 * Runs the login panel, from the remembered e-mail to the hand-over to the menu. Prepara fills the
 * fields and Foca then picks the first one missing. EntradaSenhaSiga does the login as a chain of
 * checks, each of which aborts with a message and the focus on the field at fault, so a line is
 * reached only when those above it passed. At the first access the same chain also creates the
 * supervisor.
 */
#include <QPushButton>

#include "app/acesso/atualizacao.h"
#include "app/acesso/contas.h"
#include "app/acesso/entrada.h"
#include "app/acesso/paineis.h"
#include "app/tempo.h"
#include "common/servicos/internet.h"
#include "common/servicos/servicos.h"
#include "common/sessao/listas.h"
#include "common/sessao/senha_do_usuario.h"
#include "common/sessao/senha_mestra.h"
#include "core/arquivos.h"
#include "core/mensagem.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/relogio.h"
#include "platform/maiusculas.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

constexpr char ArquivoEmail[] = "dsk/email.txt";

// Does not return to the caller: given a ControleFoco, the message ends in focus and abort.
// RecusaUsuario below relies on the same.
void Impede(const QString& texto, QWidget* controle) {
    Mensagem({.Texto = texto, .Tipo = TTipoMensagem::Stop, .Cor = Cores::Petroleo, .ControleFoco = controle});
}

void RecusaUsuario(const QString& texto, QWidget* controle) {
    Mensagem({.Texto = texto, .Titulo = "Atenção !!!", .ControleFoco = controle});
}

}  // namespace

TPainelEntrada::TPainelEntrada()
    : EdEmail(Edit({}, [this] { Foco(apelidoAcesso_); })),
      apelidoAcesso_(ComboUsuario([this] { Foco(senhaAcesso_); })),
      senhaAcesso_(EditSenha([this] { repitaSenha_->isHidden() ? EntradaSenhaSiga() : Foco(repitaSenha_); })),
      repitaSenha_(EditSenha([this] { EntradaSenhaSiga(); })) {
    AoSair(EdEmail, [this] { EdEmail->DefineTexto(EdEmail->Texto().trimmed().toLower()); });
    Monta({{"E-mail principal da empresa", EdEmail},
           {"Usuário", apelidoAcesso_},
           Linha({{"Senha", senhaAcesso_}, {"Repita a senha", repitaSenha_}})},
          {Principal(Botao(
               "&Siga", "siga", [this] { EntradaSenhaSiga(); }, "Entrar no sistema (ALT + S) ou (Enter)")),
           Botao(
               "&Mudar senha", "chave", [this] { AoMudarSenha(); }, "Trocar senha"),
           Botao(
               "&Configurar", "email", [this] { AoConfigurar(); }, "Configurar E-mail"),
           Mola(),
           Botao(
               "Saída", "saida", [this] { AoSaida(); }, "Saida (Esc)")});
}

void TPainelEntrada::Prepara() {
    // An address already typed wins over the one in the file.
    if (EdEmail->Vazio()) EdEmail->DefineTexto(LeTexto(CaminhoPrograma(ArquivoEmail)));
    apelidoAcesso_->DefineItens(MontaUsuarios(DataServidor()));
    repitaSenha_->setVisible(PrimeiroAcesso());
}

void TPainelEntrada::Foca() {
    senhaAcesso_->Limpa();
    QWidget* aDigitar = EdEmail;
    if (!EdEmail->Vazio()) aDigitar = apelidoAcesso_->Vazio() ? static_cast<QWidget*>(apelidoAcesso_) : senhaAcesso_;
    Foco(aDigitar);
}

void TPainelEntrada::LembraDoEmail() {
    ExigePreenchido(EdEmail, "defina primeiro o email para conectar !!!");
}

QString TPainelEntrada::Apelido() {
    ExigePreenchido(apelidoAcesso_, "defina primeiro o nome do usuário !!!");
    // " ana " becomes "ANA", the form in which the name is checked, logged and stored below.
    return EmMaiusculas(apelidoAcesso_->Texto().trimmed());
}

void TPainelEntrada::ConfereEmail() {
    ExigePreenchido(EdEmail, "defina primeiro o e-mail para conectar !!!");
    if (Iguais(EdEmail->Texto().trimmed(), Servico("acesso/emailrecusado")))
        Impede("e-mail não autorizado !!!", EdEmail);
}

void TPainelEntrada::ConfereApelido(const QString& apelido) {
    if (UsuarioBloqueado(apelido)) {
        RecusaUsuario(apelido +
                          ", este usuário foi bloqueado pelo supervisor, provavelmente por motivo de atualização "
                          "de versão do Sistema, entre em contato com o supervisor. O sistema será desligado "
                          "automaticamente !!!",
                      apelidoAcesso_);
    }
    // Read afresh: this window may have been waiting since before somebody was hired or dismissed.
    const QStringList usuarios = MontaUsuarios(DataServidor());
    // An empty list lets the name through, as there is nobody to compare it with; the dismissal
    // check still applies.
    if ((!usuarios.isEmpty() && !usuarios.contains(apelido, Qt::CaseInsensitive)) || BarradoPorDemissao(apelido)) {
        RecusaUsuario(apelido + ", usuário não encontrado !!!", apelidoAcesso_);
    }
}

void TPainelEntrada::EntradaSenhaSiga() {
    // The connection and the log table come first, since the checks below read the database and a
    // refused password is written to the log.
    Reconecta(TcDb->Rede);
    if (!TabelaExiste(TcDb->Rede, NomeTabelaLog(DataServidor()))) CriaTabelaLog();
    ConfereEmail();
    const QString apelido = Apelido();
    ConfereApelido(apelido);
    TTcTempo::TmRelogioTimer();

    const QString senha = senhaAcesso_->Texto();
    // Read before the supervisor is created and kept, because the kind of entry at the end depends
    // on it.
    const bool primeiraSenha = PrimeiroAcesso();
    if (primeiraSenha) {
        Exige(!senhaAcesso_->Vazio(), "Sua senha não pode ficar em Branco. Verifique !!!", senhaAcesso_);
        Exige(!TemEspacoNasPontas(senha), apelido + AvisoDeEspacoNaSenha, senhaAcesso_);
        // Prepara may have left the field hidden. The blank repetition then fails the comparison,
        // and the user finds both fields empty and visible for the next try.
        repitaSenha_->show();
        if (repitaSenha_->Texto() != senha) {
            for (TEdit* edit : {senhaAcesso_, repitaSenha_}) edit->Limpa();
            Recusa("A senha e a sua repetição estão diferentes. Digite as duas outra vez !!!", senhaAcesso_);
        }
        repitaSenha_->Limpa();
        // If a later step aborts, the panel is already an ordinary login again, and Enter on the
        // password goes straight on.
        repitaSenha_->hide();
        CriaPrimeiroSupervisor(apelido, senha);
    }
    senhaAcesso_->Limpa();
    const TConferencia conferencia = ConfereUsuario(apelido, senha);
    // Tried only for a known user with a wrong password, so an unknown name is refused whatever
    // was typed.
    const bool mestra = conferencia == TConferencia::SenhaErrada && ConfereSenhaMestra(senha);
    if (conferencia != TConferencia::Confere && !mestra) {
        // Repeats the check in order to log the failure and refuse with the right text and field.
        ExigeSenha(apelido, senha,
                   {"Senha", "Nome de usuário não encontrado", apelidoAcesso_,
                    ", sua senha não confere, fale com seu Gerente.", senhaAcesso_});
    }
    // Written only after the password is accepted. Lower case is applied here too, so that the
    // file does not depend on the field having lost the focus.
    GravaTexto(PreparaCaminho(ArquivoEmail), EdEmail->Texto().trimmed().toLower());

    if (!InternetAtiva(true)) {
        Impede(
            "não estou conseguindo conectar a Internet, o sistema precisa disso para fazer o login na da Torvic na "
            "Google, verifique e volte a tentar !!!",
            EdEmail);
    }
    AtualizaVersao();
    // Asked a second time, because the check in ConfereApelido was made before the update ran.
    if (UsuarioBloqueado(apelido)) {
        RecusaUsuario(apelido + ", este usuário foi bloqueado pelo supervisor entre em contato com o ele !!!",
                      apelidoAcesso_);
    }
    using enum TEntrada;
    EntraNoSistema(apelido, mestra ? SenhaMestra : primeiraSenha ? PrimeiraSenha : SenhaPropria);
    AoAcessar();
}

}  // namespace torvic
