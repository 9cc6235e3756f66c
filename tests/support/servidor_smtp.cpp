/*
 * Runs a Python SMTP server as a child process in a temporary folder, which is also how the two
 * sides talk. The child prints its port once, then leaves the verbs and the last message in files
 * that Comandos and Recebido read on demand. Nothing is cached here, so a caller sees what the
 * files hold at that moment.
 */
#include "support/servidor_smtp.h"

#include <QJsonDocument>
#include <QJsonObject>

#include "common/servicos/servicos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

// The first argument picks the transport: 1 is TLS from the first byte, 2 offers STARTTLS, and
// other values give plain text. The rest are quirks. Each spied verb is logged before it is
// handled, so a refused one shows too. The port is printed after the certificate and an empty
// "commands" exist, and flushed, since Python would otherwise hold it back in a pipe's buffer.
constexpr char Programa[] = R"py(
import asyncio, email, email.policy, json, ssl, subprocess, sys
from aiosmtpd.smtp import SMTP, AuthResult

security, quirks = int(sys.argv[1]), sys.argv[2:]
subprocess.run("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -keyout key.pem -out cert.pem"
               " -subj /CN=teste -addext subjectAltName=IP:127.0.0.1".split(), check=True, capture_output=True)
tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
tls.load_cert_chain("cert.pem", "key.pem")
open("commands", "w").close()

class Server(SMTP):
    pass

def spy(verb):
    async def command(self, argument):
        with open("commands", "a") as log:
            log.write(verb + " ")
        await getattr(SMTP, "smtp_" + verb)(self, argument)
    setattr(Server, "smtp_" + verb, command)

for verb in "HELO EHLO STARTTLS AUTH MAIL RCPT DATA".split():
    spy(verb)

def login(server, session, envelope, method, data):
    good = data.password == b"s3nha" and (method == "LOGIN" or "so-login" not in quirks)
    return AuthResult(success=good, handled=False, auth_data=data.login.decode())

class Handler:
    async def handle_RCPT(self, server, session, envelope, address, options):
        if address.startswith("ninguem"):
            return "550 no such user"
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_QUIT(self, server, session, envelope):
        return "421 going down" if "quit-falha" in quirks else "221 Bye"

    async def handle_DATA(self, server, session, envelope):
        mail = email.message_from_bytes(envelope.content, policy=email.policy.default)
        files = [f"{p.get_content_type()} {p['Content-ID'] or p.get_filename()} {p.get_content()[:4].decode('latin1')}"
                 for p in mail.walk() if p["Content-Transfer-Encoding"] == "base64"]
        seen = {name: str(value) for name, value in mail.items()}
        seen.update(login=session.auth_data, rcpt=" ".join(envelope.rcpt_tos), partes="|".join(files),
                    html=mail.get_body(["html"]).get_content())
        with open("mail.json", "w") as out:
            json.dump(seen, out)
        return "250 OK"

async def main():
    server = await asyncio.get_running_loop().create_server(
        lambda: Server(Handler(), hostname="teste", authenticator=login, auth_require_tls=False,
                       tls_context=tls if security == 2 else None),
        "127.0.0.1", 0, ssl=tls if security == 1 else None)
    print(server.sockets[0].getsockname()[1], flush=True)
    await server.serve_forever()

asyncio.run(main())
)py";

}  // namespace

TServidorSmtp::TServidorSmtp(TSegurancaSmtp seguranca, const QStringList& manias) : seguranca_(seguranca) {
    // The child writes the key, certificate, log and message under relative names, so its folder
    // must be set before it starts.
    processo_.setWorkingDirectory(pasta_.path());
    processo_.start("/usr/bin/python3",
                    QStringList{"-c", Programa, QString::number(static_cast<int>(seguranca))} + manias);
    // Waits for a whole line, since a port cut short would still look like a number. A child that
    // dies early ends the wait, and its error output goes into the exception.
    while (!processo_.canReadLine()) {
        if (!processo_.waitForReadyRead(60000)) {
            throw TErro("The SMTP server did not start: " + processo_.readAllStandardError().toStdString());
        }
    }
    porta_ = processo_.readLine().trimmed();
}

TServidorSmtp::~TServidorSmtp() {
    processo_.kill();
    processo_.waitForFinished();
    // Takes back what Confia wrote. Where there is no such file, remove just returns false.
    QFile::remove(CaminhoPrograma(ArquivoServicos));
}

TContaEmail TServidorSmtp::Conta() const {
    // The same number indexes ProtocolosSsl and is the child's first argument, so the order of
    // TSegurancaSmtp must agree with both.
    return {"firma@x.com", "s3nha", "127.0.0.1", porta_, ProtocolosSsl[static_cast<int>(seguranca_)]};
}

void TServidorSmtp::Confia() const {
    GravaArquivo(CaminhoPrograma(ArquivoServicos), "[email]\ncertificado=" + pasta_.filePath("cert.pem").toUtf8());
}

QString TServidorSmtp::Comandos() const {
    // The child ends each verb with a space, of which the last is trimmed. Before the first
    // command the text is empty.
    return LeArquivo(pasta_.filePath("commands")).trimmed();
}

QString TServidorSmtp::Recebido(const QString& chave) const {
    // An absent key gives an empty string. Headers keep the spelling they had in the message, and
    // the lookup is sensitive to case.
    return QJsonDocument::fromJson(LeArquivo(pasta_.filePath("mail.json"))).object()[chave].toString();
}

}  // namespace torvic
