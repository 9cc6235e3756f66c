/*
 * Sends one e-mail over SMTP through libcurl. Each attempt is a TConversa: its constructor turns
 * the account and the message into headers, recipients, a MIME tree and curl options, and Executa
 * then blocks until the transfer ends. During the transfer curl calls back into Ouve, which
 * records the server's last answer and the recipient in progress, and into Anda, which passes
 * progress on and holds what the caller throws. Falha reads that state together with curl's code
 * to choose the exception. Enviar makes a second attempt after a refused login, and both attempts
 * draw on one deadline.
 */
#include "platform/system/rede/smtp.h"

#include <curl/curl.h>

#include <QDeadlineTimer>
#include <QFileInfo>
#include <QMimeDatabase>
#include <QRegularExpression>
#include <QUrl>
#include <QUuid>

#include "base/cp1252.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Bounds the connection and each wait for an answer; the limit for the whole send is set apart, in
// Executa.
constexpr long SegundosPorResposta = 15;
// The reply that asks for the message's content. If it is still the last answer at a timeout, the
// content was on its way or awaiting its receipt, so the outcome is unknown.
constexpr long EnvieAMensagem = 354;
// The reply to bad credentials, and the one answer after which Enviar tries again.
constexpr long LoginRecusado = 535;

using TLista = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;

// curl copies each text as it appends it, so the temporary bytes may die at once. No texts give a
// null list, which the constructor of TConversa tests for.
TLista ListaDe(const QStringList& textos) {
    curl_slist* lista = nullptr;
    for (const QString& texto : textos) lista = curl_slist_append(lista, texto.toUtf8().constData());
    return {lista, curl_slist_free_all};
}

/// A line break would end a header or a command and start another.
QString NumaLinha(QString texto) {
    // A whole run becomes one space: a CR LF between two words leaves them one blank apart.
    static const QRegularExpression controles("[\\x00-\\x1f]+");
    return texto.replace(controles, " ").trimmed();
}

/// As it is when it is plain ASCII, else as encoded words.
QString ParaCabecalho(const QString& texto, const QString& entrePalavras = "\r\n ") {
    // Besides what is not ASCII, this leaves out the double quote and the backslash, which would
    // upset the quoted name in From, and the equals sign. A plain text therefore cannot begin with
    // "=?", and Cabecalhos relies on that to tell the two forms apart.
    static const QRegularExpression simples(R"(^[ !#-<>-\[\]-~]{0,200}$)");
    const QString limpo = NumaLinha(texto);
    if (simples.match(limpo).hasMatch()) return limpo;
    QStringList palavras;
    // Split by code points, so that no surrogate pair or UTF-8 sequence is cut and each word
    // decodes by itself.
    const std::u32string letras = limpo.toStdU32String();
    constexpr size_t PorPalavra = 11;  // even at four bytes each, within the 75 characters of a word
    // At worst 11 letters make 44 bytes, hence 60 characters of base 64, and the 12 around them
    // give 72.
    for (size_t i = 0; i < letras.size(); i += PorPalavra) {
        palavras << "=?UTF-8?B?" + QString::fromStdU32String(letras.substr(i, PorPalavra)).toUtf8().toBase64() + "?=";
    }
    // Readers drop the blank space between neighbouring encoded words, so folding here adds
    // nothing to the text.
    return palavras.join(entrePalavras);
}

QStringList Cabecalhos(const TMensagemSmtp& mensagem) {
    const QString remetente = NumaLinha(mensagem.Remetente);
    const QString nome = ParaCabecalho(mensagem.NomeRemetente);
    QStringList linhas = {
        "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date),
        "Message-ID: <" + QUuid::createUuid().toString(QUuid::Id128) + '@' + remetente.section('@', -1) + '>',
        "From: " + (nome.startsWith("=?") ? nome : '"' + nome + '"') + " <" + remetente + '>',
        "To: " + SeparaEnderecos(mensagem.Para).join(",\r\n "), "Subject: " + ParaCabecalho(mensagem.Assunto)};
    if (const QStringList copias = SeparaEnderecos(mensagem.Copia); !copias.isEmpty()) {
        linhas << "Cc: " + copias.join(",\r\n ");
    }
    // A text without "@" is passed over, where SeparaEnderecos would throw and stop the send.
    if (mensagem.ResponderPara.contains('@')) {
        linhas << "Reply-To: " + SeparaEnderecos(mensagem.ResponderPara).join(", ");
    }
    return linhas;
}

// Existing CRs go first, or ComCrLf would turn CR LF into CR CR LF. The bytes are converted to
// match the charset that both callers declare in `tipo`, and curl_mime_data copies them, so the
// local string may end here.
void PoeTexto(curl_mime* mime, const QString& texto, const char* tipo) {
    const std::string bytes = ParaCp1252(ComCrLf(QString(texto).remove('\r')).toStdString());
    curl_mimepart* parte = curl_mime_addpart(mime);
    curl_mime_data(parte, bytes.data(), bytes.size());
    curl_mime_type(parte, tipo);
    curl_mime_encoder(parte, "quoted-printable");
}

/// The file is read while it is sent.
curl_mimepart* PoeArquivo(curl_mime* mime, const QString& caminho) {
    const QFileInfo arquivo(caminho);
    // Checked while the message is being built, so a missing attachment is reported by its path
    // before any connection is made.
    if (!arquivo.isFile() || !arquivo.isReadable()) throw Erro("Não foi possível ler o anexo " + caminho + '.');
    curl_mimepart* parte = curl_mime_addpart(mime);
    curl_mime_filedata(parte, QFile::encodeName(caminho).constData());
    // Must follow curl_mime_filedata, which sets a file name of its own from the path. The encoded
    // words are joined by a space because the name sits inside a header parameter, where a folded
    // line has no place.
    curl_mime_filename(parte, ParaCabecalho(arquivo.fileName(), " ").toUtf8().constData());
    curl_mime_type(parte, QMimeDatabase().mimeTypeForFile(arquivo).name().toUtf8().constData());
    curl_mime_encoder(parte, "base64");
    return parte;
}

/// The result belongs to `mime`.
curl_mime* PoeGrupo(CURL* curl, curl_mime* mime, const char* tipo) {
    curl_mime* grupo = curl_mime_init(curl);
    curl_mimepart* parte = curl_mime_addpart(mime);
    // The part takes ownership of the group, so freeing the root frees the whole tree and the
    // group must not be freed separately.
    curl_mime_subparts(parte, grupo);
    curl_mime_type(parte, tipo);
    // The last argument hands the list to the part, hence the release().
    curl_mime_headers(parte, ListaDe({"Content-Disposition: inline"}).release(), 1);
    return grupo;
}

// With HTML, one image and one attachment the tree is: root holding an alternative group and the
// attachment; the alternative holding the plain text and a related group; the related holding the
// page and its image. The plain text goes first because readers prefer the last alternative they
// can show. Without HTML the text hangs from the root and the images are not used.
void MontaCorpo(CURL* curl, curl_mime* corpo, const TMensagemSmtp& mensagem) {
    const bool html = !mensagem.Html.isEmpty();
    curl_mime* versoes = html ? PoeGrupo(curl, corpo, "multipart/alternative") : corpo;
    PoeTexto(versoes, mensagem.Texto, "text/plain; charset=windows-1252");
    if (html) {
        curl_mime* pagina = mensagem.Imagens.isEmpty() ? versoes : PoeGrupo(curl, versoes, "multipart/related");
        PoeTexto(pagina, mensagem.Html, "text/html; charset=windows-1252");
        for (qsizetype i = 0; i < mensagem.Imagens.size(); ++i) {
            // The number comes from the position in Imagens, so reordering that list breaks the
            // references in the page.
            const QStringList cabecalhos = {QString("Content-ID: <IMAGE%1>").arg(i + 1), "Content-Disposition: inline"};
            curl_mimepart* imagem = PoeArquivo(pagina, mensagem.Imagens[i]);
            // An explicit disposition keeps curl from writing "attachment" for a part that has a
            // file name.
            curl_mime_headers(imagem, ListaDe(cabecalhos).release(), 1);
        }
    }
    for (const QString& anexo : mensagem.Anexos) PoeArquivo(corpo, anexo);
}

// "smtps" starts TLS with the connection itself; STARTTLS begins as plain "smtp" and is asked for
// by an option. A port such as "abc" or "70000" converts to 0 and is refused below.
QByteArray UrlDe(const TContaSmtp& conta) {
    const QString porta = conta.Porta.trimmed();
    QUrl url;
    url.setScheme(conta.Seguranca == TSegurancaSmtp::Implicita ? "smtps" : "smtp");
    url.setHost(conta.Servidor.trimmed());
    url.setPort(porta.isEmpty() || porta == "smtp" ? 25 : porta.toUShort());
    if (url.host().isEmpty() || url.port() <= 0) {
        throw Erro("O servidor [" + conta.Servidor + "] ou a porta [" + conta.Porta + "] de e-mail está incorreto.");
    }
    return url.toEncoded();
}

/// One connection to the server, from the greeting to QUIT.
class TConversa {
public:
    // The initializers parse every address before the curl handle exists, so a bad one throws
    // early. The ";" keeps the last address of Para apart from the first of Copia.
    TConversa(const TContaSmtp& conta, const TMensagemSmtp& mensagem)
        : servidor_(conta.Servidor),
          certificado_(conta.Certificado),
          cabecalhos_(ListaDe(Cabecalhos(mensagem))),
          destinos_(ListaDe(SeparaEnderecos(mensagem.Para + ';' + mensagem.Copia))) {
        if (!destinos_) throw TErro("Não há nenhum endereço de destino.");
        MontaCorpo(curl_.get(), corpo_.get(), mensagem);
        // curl copies the strings given as options, so temporaries will do here. The lists and the
        // MIME tree set below are merely pointed to, and must live as long as the transfer.
        Define(CURLOPT_URL, UrlDe(conta).constData());
        Define(CURLOPT_PROXY, "");
        // Keeps curl from using signals for its timeouts, which would disturb a program with
        // several threads.
        Define(CURLOPT_NOSIGNAL, 1L);
        Define(CURLOPT_CONNECTTIMEOUT, SegundosPorResposta);
        Define(CURLOPT_SERVER_RESPONSE_TIMEOUT, SegundosPorResposta);
        // Demands TLS: if the server does not offer it the transfer fails, and Falha words that as
        // a refused secure connection.
        if (conta.Seguranca == TSegurancaSmtp::StartTls) Define(CURLOPT_USE_SSL, long{CURLUSESSL_ALL});
        if (!conta.Certificado.isEmpty()) Define(CURLOPT_CAINFO, QFile::encodeName(conta.Certificado).constData());
        if (!conta.Usuario.isEmpty() && !conta.Senha.isEmpty()) {
            Define(CURLOPT_USERNAME, conta.Usuario.toUtf8().constData());
            Define(CURLOPT_PASSWORD, conta.Senha.toUtf8().constData());
        }
        Define(CURLOPT_MAIL_FROM, NumaLinha(mensagem.Remetente).toUtf8().constData());
        // The server delivers by this list; the To and Cc headers are just what the reader sees.
        Define(CURLOPT_MAIL_RCPT, destinos_.get());
        Define(CURLOPT_HTTPHEADER, cabecalhos_.get());
        Define(CURLOPT_MIMEPOST, corpo_.get());
        // Without verbose mode curl would not call Ouve, and CodigoDaResposta would stay at 0.
        Define(CURLOPT_VERBOSE, 1L);
        // curl keeps this address, so the object must not move once built.
        Define(CURLOPT_DEBUGDATA, this);
        Define(CURLOPT_DEBUGFUNCTION, &TConversa::Ouve);
        // Progress is off by default, and Anda would not be called.
        Define(CURLOPT_NOPROGRESS, 0L);
        Define(CURLOPT_XFERINFODATA, this);
        Define(CURLOPT_XFERINFOFUNCTION, &TConversa::Anda);
    }

    // The value goes through C varargs, so its type must be exactly the one the option reads: a
    // long for numbers, hence 1L and not 1.
    template <typename T>
    void Define(CURLoption opcao, T valor) {
        curl_easy_setopt(curl_.get(), opcao, valor);
    }

    /// QUIT comes afterwards, so its answer cannot turn an accepted message into a failure.
    CURLcode Executa(const QDeadlineTimer& prazo, std::function<void(qint64, qint64)> progresso) {
        progresso_ = std::move(progresso);
        // The time left of the shared deadline. Zero would mean no limit to curl, so an expired
        // deadline becomes 1 ms.
        Define(CURLOPT_TIMEOUT_MS, std::max<long>(prazo.remainingTime(), 1));
        const CURLcode codigo = curl_easy_perform(curl_.get());
        // From here on Anda finds nothing to call, even if curl reports progress while it cleans
        // up.
        progresso_ = {};
        // What the caller threw inside Anda goes on from here, clear of curl's own frames. If the
        // transfer succeeded all the same, the message was accepted and the exception is dropped.
        if (excecao_ && codigo != CURLE_OK) std::rethrow_exception(excecao_);
        return codigo;
    }

    // "535 5.7.8 Error" gives 535; no answer, or one that does not begin with a number, gives 0.
    long CodigoDaResposta() const { return resposta_.left(3).toLong(); }

    // Causes that curl's code identifies come first; what remains is judged by the server's
    // answer. Just codes from 400 up are refusals worth quoting, so a last answer of "250 OK" is
    // left out.
    [[noreturn]] void Falha(CURLcode codigo) const {
        const QString resposta = CodigoDaResposta() >= 400 ? "\n" + resposta_ : QString();
        switch (codigo) {
            case CURLE_COULDNT_RESOLVE_HOST:
            case CURLE_COULDNT_CONNECT:
                throw TErroSemConexao(("Não foi possível conectar ao servidor " + servidor_ + '.').toStdString());
            case CURLE_OPERATION_TIMEDOUT:
                throw Erro("O servidor " + servidor_ + " não respondeu a tempo." +
                           (CodigoDaResposta() == EnvieAMensagem ? " A mensagem pode ter sido entregue." : ""));
            case CURLE_PEER_FAILED_VERIFICATION:
                throw Erro("O certificado do servidor " + servidor_ + " não é confiável.");
            case CURLE_SSL_CACERT_BADFILE:
                throw Erro("Não foi possível ler o certificado do servidor de e-mail " + certificado_ + '.');
            case CURLE_USE_SSL_FAILED:
            case CURLE_SSL_CONNECT_ERROR:
                throw Erro("O servidor " + servidor_ + " não aceitou a conexão segura; confira o protocolo e a porta.");
            case CURLE_LOGIN_DENIED: throw Erro("O servidor recusou a conta ou a senha." + resposta);
            default: break;
        }
        if (resposta.isEmpty()) throw Erro("Falha no servidor " + servidor_ + ": " + curl_easy_strerror(codigo));
        // No recipient in progress means that the refusal answered another command, such as the
        // sender or the content.
        if (destinoEmCurso_.isEmpty()) throw Erro("O servidor recusou a mensagem." + resposta);
        throw TDestinatarioRecusado(("O servidor recusou o endereço " + destinoEmCurso_ + resposta).toStdString());
    }

private:
    /// Keeps the last answer and the address that it was about; never the commands, which carry the password.
    static int Ouve(CURL*, curl_infotype tipo, char* dados, size_t tamanho, void* alvo) {
        auto* conversa = static_cast<TConversa*>(alvo);
        if (tipo != CURLINFO_HEADER_IN && tipo != CURLINFO_HEADER_OUT) return 0;
        const QString linha = QString::fromUtf8(dados, static_cast<qsizetype>(tamanho)).trimmed();
        // Later lines are ignored, so the farewell does not overwrite the answer that Falha needs.
        if (linha == "QUIT") conversa->despedida_ = true;
        if (conversa->despedida_) return 0;
        if (tipo == CURLINFO_HEADER_IN) {
            conversa->resposta_ = linha;
        } else {
            conversa->destinoEmCurso_ = linha.startsWith("RCPT TO:") ? linha.section(':', 1) : QString();
        }
        return 0;
    }

    // An exception must not cross curl's C code, so it is stored and a nonzero result aborts the
    // transfer. curl gives the upload total before the amount sent, and the caller gets them the
    // other way round.
    static int Anda(void* alvo, curl_off_t, curl_off_t, curl_off_t total, curl_off_t feito) {
        auto* conversa = static_cast<TConversa*>(alvo);
        try {
            if (conversa->progresso_) conversa->progresso_(feito, total);
            return 0;
        } catch (...) {
            conversa->excecao_ = std::current_exception();
            return 1;
        }
    }

    QString servidor_, certificado_, resposta_, destinoEmCurso_;
    bool despedida_ = false;
    std::function<void(qint64, qint64)> progresso_;
    std::exception_ptr excecao_;
    // The order of declaration matters: the lists and the fields written by the callbacks come
    // before the handle, so they outlive it, and the MIME tree comes after it because it is
    // created from it.
    TLista cabecalhos_, destinos_;
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl_{curl_easy_init(), curl_easy_cleanup};
    std::unique_ptr<curl_mime, decltype(&curl_mime_free)> corpo_{curl_mime_init(curl_.get()), curl_mime_free};
};

}  // namespace

QStringList SeparaEnderecos(const QString& lista) {
    static const QRegularExpression item(R"((?:"[^"]*"|[^;,\r\n])+)");
    static const QRegularExpression comNome(R"(<([^<>]*)>$)");
    static const QRegularExpression valido(R"(^[\w.!#$%&'*+/=?^`{|}~-]+@[A-Za-z0-9-]+(\.[A-Za-z0-9-]+)*$)");
    QStringList enderecos;
    for (const QRegularExpressionMatch& achado : item.globalMatch(lista)) {
        const QString texto = achado.captured().trimmed();
        if (texto.isEmpty()) continue;
        // The angle brackets must close the item. With text after them nothing is captured, and
        // the empty address fails the test below.
        const QString endereco = texto.contains('<') ? comNome.match(texto).captured(1).trimmed() : texto;
        if (!valido.match(endereco).hasMatch()) throw Erro("O endereço [" + texto + "] está incorreto.");
        enderecos << endereco;
    }
    return enderecos;
}

void TInternetEnviarEmail::Enviar(const TMensagemSmtp& mensagem) const {
    // Started once, outside the loop, so the second attempt has just the time that the first left.
    const QDeadlineTimer prazo{std::chrono::seconds(LimiteSegundos)};
    // Some servers offer methods that they then refuse, and take only LOGIN.
    for (const bool soLogin : {false, true}) {
        // A new conversation for each attempt, so no connection, answer or recipient is carried
        // over.
        TConversa conversa(conta_, mensagem);
        if (soLogin) conversa.Define(CURLOPT_LOGIN_OPTIONS, "AUTH=LOGIN");
        const CURLcode codigo = conversa.Executa(prazo, Progresso);
        if (codigo == CURLE_OK) return;
        // The loop goes round again on one condition: a 535 at the first attempt. Falha does not
        // return, so the method ends either accepted or with an exception.
        if (soLogin || conversa.CodigoDaResposta() != LoginRecusado) conversa.Falha(codigo);
    }
}

}  // namespace torvic
