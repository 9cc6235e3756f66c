#include "platform/system/rede/rede.h"

#include <curl/curl.h>

#include <QDir>
#include <QFile>
#include <QUrl>

#include <algorithm>
#include <exception>
#include <utility>

#include "base/erro.h"
#include "platform/system/arquivos/gravacao.h"

namespace torvic {
namespace {

using TCurl = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

/// Begins the name of a file that is still arriving. The extension is kept, since some servers accept only certain
/// ones.
const QString Parcial = "_parcial_";

/// The server carried out the transfer, and refused a command that was to follow it.
class TErroDeComando : public TErro {
public:
    using TErro::TErro;
};

QString MotivoDaFalha(CURLcode codigo, const char* detalhe) {
    switch (codigo) {
        case CURLE_COULDNT_RESOLVE_HOST: return "o endereço não foi encontrado";
        case CURLE_COULDNT_CONNECT: return "não foi possível conectar";
        case CURLE_OPERATION_TIMEDOUT: return "o servidor não respondeu a tempo";
        case CURLE_LOGIN_DENIED: return "o servidor recusou o login ou a senha";
        case CURLE_REMOTE_ACCESS_DENIED: return "a pasta não existe no servidor, ou a conta não tem acesso a ela";
        case CURLE_REMOTE_FILE_NOT_FOUND: return "o arquivo não está no servidor";
        case CURLE_REMOTE_DISK_FULL: return "o disco do servidor está cheio";
        case CURLE_UPLOAD_FAILED: return "o servidor recusou o arquivo";
        case CURLE_PARTIAL_FILE:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
        case CURLE_GOT_NOTHING:
            return "a transferência foi interrompida: a conexão caiu, ou falta espaço no disco do servidor";
        default: return *detalhe ? detalhe : curl_easy_strerror(codigo);
    }
}

QByteArray Url(const char* esquema, const QString& endereco) {
    const QUrl lido(endereco.contains("://") ? endereco.trimmed() : "//" + endereco.trimmed());
    QUrl url;
    url.setScheme(esquema);
    url.setHost(lido.host());
    url.setPort(lido.port());
    return url.toEncoded();
}

}  // namespace

struct TClienteFtp::TSessao {
    TCurl Curl{curl_easy_init(), curl_easy_cleanup};
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> Comandos{nullptr, curl_slist_free_all};
    char Motivo[CURL_ERROR_SIZE] = {};
    std::function<void(QByteArrayView)> Destino;
    /// What a callback threw, kept until libcurl has returned.
    std::exception_ptr Excecao;

    template <typename T>
    void Define(CURLoption opcao, T valor) {
        curl_easy_setopt(Curl.get(), opcao, valor);
    }

    bool Tenta(const std::function<void()>& passo) noexcept {
        try {
            passo();
        } catch (...) {
            Excecao = std::current_exception();
        }
        return !Excecao;
    }

    /// To be sent after the transfer, in its folder. One that begins with "*" may fail.
    void ComandaDepois(const QStringList& comandos) {
        Comandos.reset();
        for (const QString& comando : comandos) Comandos.reset(curl_slist_append(Comandos.release(), comando.toUtf8()));
        Define(CURLOPT_POSTQUOTE, Comandos.get());
    }

    void RecebeEm(std::function<void(QByteArrayView)> destino) {
        Destino = std::move(destino);
        Define(CURLOPT_WRITEDATA, this);
        Define(
            CURLOPT_WRITEFUNCTION, +[](char* dados, size_t, size_t tamanho, void* alvo) -> size_t {
                auto* sessao = static_cast<TSessao*>(alvo);
                const QByteArrayView bloco(dados, static_cast<qsizetype>(tamanho));
                return sessao->Tenta([&] { sessao->Destino(bloco); }) ? tamanho : 0;
            });
    }
};

TClienteFtp::TClienteFtp(TContaFtp conta) : conta_(std::move(conta)), sessao_(std::make_unique<TSessao>()) {}

TClienteFtp::~TClienteFtp() {
    curl_easy_reset(sessao_->Curl.get());  // closing the connection must not call back into this object
}

QString TClienteFtp::CaminhoRemoto(const QString& remoto) const {
    QString caminho = remoto.startsWith('/') || conta_.Pasta.isEmpty() ? remoto : conta_.Pasta + '/' + remoto;
    // A line break would end the FTP command and start another.
    const QString enviado = caminho + conta_.Usuario + conta_.Senha;
    if (remoto.isEmpty() || std::ranges::any_of(enviado, [](QChar c) { return c.unicode() < ' '; })) {
        throw TErro("Nome de arquivo ou conta de FTP inválidos.");
    }
    return QDir::cleanPath(caminho.replace('\\', '/'));
}

void TClienteFtp::Prepara(const QString& caminho) {
    curl_easy_reset(sessao_->Curl.get());
    const QByteArray url = Url("ftp", conta_.Endereco) + '/' + QUrl::toPercentEncoding(caminho, "/");
    sessao_->Define(CURLOPT_URL, url.constData());
    sessao_->Define(CURLOPT_USERNAME, conta_.Usuario.toUtf8().constData());
    sessao_->Define(CURLOPT_PASSWORD, conta_.Senha.toUtf8().constData());
    sessao_->Define(CURLOPT_PROXY, "");
    sessao_->Define(CURLOPT_NOSIGNAL, 1L);
    sessao_->Define(CURLOPT_ERRORBUFFER, sessao_->Motivo);
    sessao_->Define(CURLOPT_LOW_SPEED_LIMIT, 1L);
    for (CURLoption limite : {CURLOPT_CONNECTTIMEOUT, CURLOPT_SERVER_RESPONSE_TIMEOUT, CURLOPT_LOW_SPEED_TIME}) {
        sessao_->Define(limite, long{LimiteSegundos});
    }
    sessao_->Define(CURLOPT_PREREQDATA, this);
    sessao_->Define(
        CURLOPT_PREREQFUNCTION, +[](void* alvo, char*, char*, int, int) {
            auto* cliente = static_cast<TClienteFtp*>(alvo);
            const bool segue = !cliente->AoConectar || cliente->sessao_->Tenta(cliente->AoConectar);
            return segue ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
        });
    if (!Progresso) return;
    sessao_->Define(CURLOPT_NOPROGRESS, 0L);
    sessao_->Define(CURLOPT_XFERINFODATA, this);
    sessao_->Define(
        CURLOPT_XFERINFOFUNCTION,
        +[](void* alvo, curl_off_t aReceber, curl_off_t recebido, curl_off_t aEnviar, curl_off_t enviado) {
            auto* cliente = static_cast<TClienteFtp*>(alvo);
            return cliente->sessao_->Tenta([&] { cliente->Progresso(recebido + enviado, aReceber + aEnviar); }) ? 0 : 1;
        });
}

void TClienteFtp::Executa(const QString& remoto) {
    const CURLcode codigo = curl_easy_perform(sessao_->Curl.get());
    if (sessao_->Excecao) std::rethrow_exception(std::exchange(sessao_->Excecao, nullptr));
    if (codigo == CURLE_OK) return;
    const QString motivo = MotivoDaFalha(codigo, sessao_->Motivo);
    const std::string texto = ("Falha no FTP de " + remoto + " em " + conta_.Endereco + ": " + motivo).toStdString();
    curl_off_t conectouEm = 0;
    curl_easy_getinfo(sessao_->Curl.get(), CURLINFO_CONNECT_TIME_T, &conectouEm);
    if (codigo == CURLE_COULDNT_RESOLVE_HOST || codigo == CURLE_COULDNT_CONNECT ||
        (codigo == CURLE_OPERATION_TIMEDOUT && conectouEm == 0)) {
        throw TErroSemConexao(texto);
    }
    if (codigo == CURLE_REMOTE_ACCESS_DENIED) throw TErroSemPasta(texto);
    if (codigo == CURLE_QUOTE_ERROR) throw TErroDeComando(texto);
    throw TErro(texto);
}

void TClienteFtp::Envia(const QString& local, const QString& remoto) {
    const QString caminho = CaminhoRemoto(remoto);
    const QString nome = caminho.section('/', -1);
    try {
        Transmite(local, remoto, caminho.chopped(nome.size()) + Parcial + nome,
                  {"RNFR " + Parcial + nome, "RNTO " + nome});
    } catch (const TErroDeComando&) {
        // Some servers rename nothing, or not over another file.
        Transmite(local, remoto, caminho, {"*DELE " + Parcial + nome});
    }
}

void TClienteFtp::Transmite(const QString& local, const QString& remoto, const QString& caminho,
                            const QStringList& depois) {
    QFile arquivo(local);
    if (!arquivo.open(QIODevice::ReadOnly)) {
        throw TErro(("Não foi possível ler o arquivo " + local + ": " + arquivo.errorString()).toStdString());
    }
    Prepara(caminho);
    sessao_->ComandaDepois(depois);
    sessao_->Define(CURLOPT_UPLOAD, 1L);
    sessao_->Define(CURLOPT_FTP_CREATE_MISSING_DIRS, long{CriaPastas});
    sessao_->Define(CURLOPT_INFILESIZE_LARGE, curl_off_t{arquivo.size()});
    sessao_->Define(CURLOPT_READDATA, &arquivo);
    sessao_->Define(
        CURLOPT_READFUNCTION, +[](char* dados, size_t, size_t tamanho, void* origem) -> size_t {
            const qint64 lidos = static_cast<QFile*>(origem)->read(dados, static_cast<qint64>(tamanho));
            return lidos < 0 ? CURL_READFUNC_ABORT : lidos;
        });
    Executa(remoto);
}

void TClienteFtp::Recebe(const QString& remoto, const QString& local) {
    Prepara(CaminhoRemoto(remoto));
    TGravacao gravacao(local);
    sessao_->RecebeEm([&](QByteArrayView bloco) { gravacao.Escreve(bloco); });
    Executa(remoto);
    gravacao.Conclui();
}

std::optional<TArquivoRemoto> TClienteFtp::RecebeSeMudou(const QString& remoto, const QDateTime& desde) {
    Prepara(CaminhoRemoto(remoto));
    TArquivoRemoto arquivo;
    sessao_->Define(CURLOPT_FILETIME, 1L);
    sessao_->Define(CURLOPT_TIMECONDITION, long{CURL_TIMECOND_IFMODSINCE});
    sessao_->Define(CURLOPT_TIMEVALUE_LARGE, curl_off_t{desde.toSecsSinceEpoch()});
    sessao_->RecebeEm([&](QByteArrayView bloco) { arquivo.Conteudo.append(bloco); });
    Executa(remoto);
    long inalterado = 0;
    curl_off_t data = -1;
    curl_easy_getinfo(sessao_->Curl.get(), CURLINFO_CONDITION_UNMET, &inalterado);
    curl_easy_getinfo(sessao_->Curl.get(), CURLINFO_FILETIME_T, &data);
    if (inalterado || data < 0) return {};
    arquivo.Data = QDateTime::fromSecsSinceEpoch(data);
    return arquivo;
}

void TClienteFtp::Remove(const QString& remoto) {
    const QString caminho = CaminhoRemoto(remoto);
    const qsizetype inicioNome = caminho.lastIndexOf('/') + 1;
    Prepara(caminho.left(inicioNome));
    sessao_->Define(CURLOPT_NOBODY, 1L);
    sessao_->ComandaDepois({"DELE " + caminho.mid(inicioNome)});
    try {
        Executa(remoto);
    } catch (const TErroSemConexao&) {
        throw;
    } catch (const TErro&) {
        // Servers give one answer for "no such file" and "not allowed".
        const QString pasta = remoto.left(remoto.lastIndexOf('/') + 1);
        if (Lista(pasta + '.').contains(caminho.mid(inicioNome))) throw;
    }
}

QStringList TClienteFtp::Lista(const QString& pasta) {
    const QString caminho = CaminhoRemoto(pasta);
    Prepara(caminho == "." ? QString() : caminho.endsWith('/') ? caminho : caminho + '/');
    QByteArray resposta;
    sessao_->Define(CURLOPT_DIRLISTONLY, 1L);
    sessao_->RecebeEm([&](QByteArrayView bloco) { resposta.append(bloco); });
    Executa(caminho);
    QStringList nomes;
    for (const QString& linha : QString::fromUtf8(resposta).remove('\r').split('\n')) {
        const QString nome = linha.section('/', -1);
        if (!nome.isEmpty() && nome != "." && nome != ".." && !nome.startsWith(Parcial)) nomes << nome;
    }
    nomes.sort();
    return nomes;
}

bool ServidorResponde(const QString& endereco, int limiteSegundos) {
    const TCurl curl(curl_easy_init(), curl_easy_cleanup);
    curl_easy_setopt(curl.get(), CURLOPT_URL, Url("http", endereco).constData());
    curl_easy_setopt(curl.get(), CURLOPT_PROXY, "");
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT, long{limiteSegundos});
    return curl_easy_perform(curl.get()) == CURLE_OK;
}

}  // namespace torvic
