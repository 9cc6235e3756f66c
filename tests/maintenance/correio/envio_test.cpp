/*
 * Exercises the sending of mail without the composer window: a request goes to EnviaEmail, a local
 * SMTP server records the commands and headers it gets, and the database shows what was kept. A
 * sent mail leaves a copy in the email table, while a failed one leaves a message to the user and
 * no copy. The account's storage and the low-level sender's time limit and cancelling are checked
 * as well.
 */
#include "common/correio/envio.h"

#include <gmock/gmock.h>

#include <QTcpServer>

#include "core/estado/variaveis.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/guarda.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/servidor_smtp.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using enum TSegurancaSmtp;

class EnvioDeEmail : public TTesteComUsuario {
protected:
    EnvioDeEmail() { Variaveis.EmailAssinaturaUsuario = "ana@x.com"; }

    // Writes the file in the program folder and returns its full path, so it can be used directly
    // inside a request.
    static QString Arquivo(const QString& nome, const QByteArray& conteudo) {
        GravaArquivo(CaminhoPrograma(nome), conteudo);
        return CaminhoPrograma(nome);
    }
};

TEST_F(EnvioDeEmail, GoesToEveryAddressWithItsPicturesAndAttachmentAndIsRecorded) {
    const TServidorSmtp servidor(StartTls);
    servidor.Confia();
    GravaContaEmail(servidor.Conta());
    // Both separators are accepted, the comma inside the quoted name does not split it, and the
    // empty piece after the copy's last semicolon is dropped. That makes three recipients and one
    // copy, hence four RCPT commands.
    EXPECT_TRUE(EnviaEmail({.Para = "a@x.com;b@x.com,\"Silva, C\" <c@x.com>",
                            .Copia = " d@x.com; ",
                            .Assunto = "Cobrança do mês de março\r\nBcc: intruso@x.com",
                            .Imagens = {Arquivo("p1.jpg", "um"), Arquivo("p2.jpg", "dois")},
                            .Anexos = {Arquivo("cobrança.pdf", "%PDF")}}));

    EXPECT_EQ(servidor.Comandos(), "EHLO STARTTLS EHLO AUTH MAIL RCPT RCPT RCPT RCPT DATA");
    // The line break in the subject is flattened to a space, so the text after it stays part of
    // the subject and no Bcc header comes into being. Pictures are numbered from IMAGE1 in the
    // order given.
    const std::pair<const char*, const char*> esperado[] = {
        {"rcpt", "a@x.com b@x.com c@x.com d@x.com"},
        {"From", "\"ana@x.com\" <firma@x.com>"},
        {"Reply-To", "ana@x.com"},
        {"Cc", "d@x.com"},
        {"Subject", "Cobrança do mês de março Bcc: intruso@x.com"},
        {"Bcc", ""},
        {"partes", "image/jpeg <IMAGE1> um|image/jpeg <IMAGE2> dois|application/pdf cobrança.pdf %PDF"}};
    for (const auto& [chave, valor] : esperado) EXPECT_EQ(servidor.Recebido(chave), valor) << chave;
    EXPECT_TRUE(servidor.Recebido("html").contains("cid:IMAGE2"));
    // The closing 1 is the result of the LIKE: the stored body still refers to the pictures by
    // their cid.
    EXPECT_EQ(
        Valor("select group_concat(usuario,'|',assinatura,'|',datahora,'|',corpo like '%cid:IMAGE1%') from email"),
        "ANA|ana@x.com|2024-03-15 10:20:30|1");
}

TEST_F(EnvioDeEmail, SurvivesTheWaysOfServers) {
    // Implicit TLS encrypts from the start, so no STARTTLS appears. A server that takes just the
    // LOGIN method costs a second EHLO and AUTH, and a failure at QUIT comes after the message was
    // accepted, so it still counts as sent.
    const std::tuple<TSegurancaSmtp, const char*, const char*> casos[] = {
        {Implicita, "", "EHLO AUTH MAIL RCPT DATA"},
        {Nenhuma, "so-login", "EHLO AUTH EHLO AUTH MAIL RCPT DATA"},
        {Nenhuma, "quit-falha", "EHLO AUTH MAIL RCPT DATA"}};
    for (const auto& [seguranca, mania, comandos] : casos) {
        const TServidorSmtp servidor(seguranca, {mania});
        servidor.Confia();
        EXPECT_TRUE(EnviaEmail({.Para = "a@x.com", .Conta = servidor.Conta()})) << mania;
        EXPECT_EQ(servidor.Comandos(), comandos);
    }
}

TEST_F(EnvioDeEmail, OneThatIsOutCountsAsSentThoughTheWaitToKeepItsCopyWasGivenUp) {
    const TServidorSmtp servidor(Nenhuma);
    // The wait is given up before the send starts, yet the mail goes out and its copy is stored.
    // Reporting a failure here would invite the user to send the same mail twice.
    Protege([&] {
        TConexao::Desistiu = true;
        EXPECT_TRUE(EnviaEmail({.Para = "a@x.com", .Conta = servidor.Conta()}));
    });
    EXPECT_EQ(Valor("select count(*) from email"), "1");
}

TEST_F(EnvioDeEmail, AFailureSaysWhichAndRecordsNothing) {
    const TServidorSmtp seguro(StartTls), aberto(Nenhuma);
    // Copies the working account and spoils a single field, so each failure below has one cause.
    const auto conta = [&](QString TContaEmail::*campo, const QString& valor) {
        TContaEmail mudada = aberto.Conta();
        mudada.*campo = valor;
        return mudada;
    };
    const auto falha = [](TPedidoEmail pedido, const QString& motivo) {
        if (pedido.Para.isEmpty()) pedido.Para = "a@x.com";
        TRobo robo;
        robo.Ok(motivo);
        EXPECT_FALSE(EnviaEmail(pedido));
    };
    falha({.Conta = seguro.Conta()}, "envio de email falhou !!!\nO certificado do servidor 127.0.0.1 não é confiável");
    // The session stops at the certificate, before AUTH, so the password was not sent.
    EXPECT_EQ(seguro.Comandos(), "EHLO STARTTLS");
    // The server without TLS is asked for STARTTLS, and the sender gives up rather than going on
    // unencrypted. This leaves the lone EHLO checked below: a bad address or a missing attachment
    // is found before connecting.
    falha({.Conta = conta(&TContaEmail::ProtocoloSsl, "Explicit (STARTTLS)")}, "não aceitou a conexão segura");
    falha({.Para = "a@x.com;joão x.com", .Conta = aberto.Conta()}, "O endereço [joão x.com] está incorreto");
    falha({.Anexos = {"/falta.pdf"}, .Conta = aberto.Conta()}, "ler o anexo /falta.pdf");
    falha({.Conta = conta(&TContaEmail::Porta, "1")}, "Não foi possível conectar");
    falha({.Conta = conta(&TContaEmail::ProtocoloSsl, "")}, "preencha os dados de E-mail");
    EXPECT_EQ(aberto.Comandos(), "EHLO");
    GravaArquivo(CaminhoPrograma("servicos.ini"), "[email]\ncertificado=/falta.pem");
    falha({.Conta = seguro.Conta()}, "ler o certificado do servidor de e-mail /falta.pem");
    falha({.Conta = conta(&TContaEmail::Senha, "errada")}, "recusou a conta ou a senha");
    EXPECT_EQ(Valor("select count(*) from atendcli"), "0");

    // Sending twice to the same refused copy opens one entry in atendcli, not two. It is filed
    // under the main recipient, and the refused address stands in its text.
    for (int vez = 0; vez < 2; ++vez) {
        falha({.Para = "b@x.com", .Copia = "ninguem@x.com", .Conta = aberto.Conta()}, "o endereço <ninguem@x.com>");
    }
    EXPECT_EQ(Valor("select group_concat(resumoproblema,'|',cliente) from atendcli"), "EMAIL REJEITADO|b@x.com");
    EXPECT_TRUE(Valor("select problema from atendcli").contains("<ninguem@x.com>"));
    EXPECT_EQ(Valor("select count(*) from email"), "0");
    // Ten sends failed above but nine lines are expected, so not each refusal is logged as an
    // error.
    EXPECT_EQ(LinhasDoLog("Email erro").size(), 9);
}

TEST_F(EnvioDeEmail, AWorkstationWithoutTheKeyDoesNotEraseTheFirmsPassword) {
    GravaContaEmail({.Senha = "s3nha"});
    // Reversing what follows the first 20 characters leaves a value that cannot be opened here, as
    // if it had been sealed with another key.
    Sql("update configgeral set senha=concat(left(senha,20),reverse(substring(senha,21)))");
    const QString deOutraChave = Valor("select senha from configgeral");
    TContaEmail conta = LeContaEmail();
    ASSERT_EQ(conta.Senha, "");
    conta.Porta = "587";
    // The password was read as blank, but saving that blank must not replace the sealed one. Only
    // the port changes.
    GravaContaEmail(conta);
    EXPECT_EQ(Valor("select concat(emailporta,senha) from configgeral"), "587" + deOutraChave);

    // A blank does clear the password when the stored one could be read, so blanks are not simply
    // ignored.
    for (const QString senha : {"nova", ""}) {
        GravaContaEmail({.Senha = senha});
        EXPECT_EQ(LeContaEmail().Senha, senha);
    }
}

TEST(Smtp, ASilentServerEndsAtTheTimeLimitOrWhenCancelled) {
    // The socket listens but no code answers it, so the client connects and then waits for a
    // greeting that does not come.
    QTcpServer mudo;
    ASSERT_TRUE(mudo.listen(QHostAddress::LocalHost));
    TInternetEnviarEmail remetente({.Servidor = "127.0.0.1", .Porta = QString::number(mudo.serverPort())});
    const auto envia = [&] { remetente.Enviar({.Remetente = "f@x.com", .Para = "a@x.com"}); };
    remetente.LimiteSegundos = 1;
    EXPECT_THAT(envia, testing::ThrowsMessage<TErro>(testing::HasSubstr("não respondeu a tempo")));
    // The progress callback also runs while waiting, which is what lets a user cancel. Cancelling
    // surfaces as TAborto and not as the TErro of a timeout.
    remetente.Progresso = [](qint64, qint64) { Aborta(); };
    EXPECT_THROW(envia(), TAborto);
}

}  // namespace
}  // namespace torvic
