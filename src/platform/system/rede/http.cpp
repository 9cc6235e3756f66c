#include "platform/system/rede/http.h"

#include <curl/curl.h>

#include <QUrl>

#include <exception>
#include <memory>

#include "base/erro.h"

namespace torvic {
namespace {

constexpr qsizetype MaiorResposta = 1 << 20;

struct TEspera {
    const std::function<void()>& Acao;
    /// Kept until libcurl has returned.
    std::exception_ptr Excecao;
};

size_t Recebeu(char* dados, size_t, size_t tamanho, void* destino) {
    auto* corpo = static_cast<QByteArray*>(destino);
    corpo->append(dados, static_cast<qsizetype>(tamanho));
    return corpo->size() <= MaiorResposta ? tamanho : 0;
}

int Esperou(void* alvo, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    auto* espera = static_cast<TEspera*>(alvo);
    try {
        if (espera->Acao) espera->Acao();
    } catch (...) {
        espera->Excecao = std::current_exception();
    }
    return espera->Excecao ? 1 : 0;
}

}  // namespace

QByteArray LeDaWeb(const QString& endereco, int limiteSegundos, const std::function<void()>& esperando) {
    QByteArray corpo;
    TEspera espera{esperando, {}};
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
    const auto define = [&](CURLoption opcao, auto valor) { curl_easy_setopt(curl.get(), opcao, valor); };
    define(CURLOPT_URL, QUrl(endereco.trimmed()).toEncoded().constData());
    define(CURLOPT_PROTOCOLS_STR, "http,https");
    define(CURLOPT_FOLLOWLOCATION, 1L);
    define(CURLOPT_MAXREDIRS, 5L);
    define(CURLOPT_PROXY, "");
    define(CURLOPT_NOSIGNAL, 1L);
    define(CURLOPT_USERAGENT, "Torvic");
    define(CURLOPT_TIMEOUT, long{limiteSegundos});
    define(CURLOPT_WRITEFUNCTION, Recebeu);
    define(CURLOPT_WRITEDATA, &corpo);
    define(CURLOPT_NOPROGRESS, 0L);
    define(CURLOPT_XFERINFOFUNCTION, Esperou);
    define(CURLOPT_XFERINFODATA, &espera);

    const CURLcode codigo = curl_easy_perform(curl.get());
    if (espera.Excecao) std::rethrow_exception(espera.Excecao);
    if (codigo == CURLE_OPERATION_TIMEDOUT) throw TErro("o serviço não respondeu a tempo");
    if (codigo == CURLE_WRITE_ERROR) throw TErro("a resposta é grande demais");
    if (codigo != CURLE_OK) throw TErro(std::string("a conexão falhou (") + curl_easy_strerror(codigo) + ")");
    long situacao = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &situacao);
    if (situacao / 100 != 2) throw TErro("o serviço respondeu com o código " + std::to_string(situacao));
    return corpo;
}

}  // namespace torvic
