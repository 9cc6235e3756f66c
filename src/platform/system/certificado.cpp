/*
 * Opens a PKCS#12 file with its password and returns the certificate's holder, serial number and
 * period of validity. OpenSSL's objects are held by owners that free them on every path, and its
 * error queue is cleared on leaving.
 */
#include "platform/system/certificado.h"

#include <openssl/err.h>
#include <openssl/pkcs12.h>
#include <openssl/provider.h>

#include <QScopeGuard>

#include "platform/texto.h"

namespace torvic {
namespace {

// Makes a unique_ptr from an OpenSSL free function. The function is not called for null, so a
// provider that did not load needs no special case.
template <class T, auto Libera>
using TDono = std::unique_ptr<T, decltype([](T* objeto) { Libera(objeto); })>;

QString Titular(const X509* certificado) {
    const X509_NAME* nome = X509_get_subject_name(certificado);
    const int posicao = X509_NAME_get_index_by_NID(nome, NID_commonName, -1);
    if (posicao < 0) return {};
    unsigned char* utf8 = nullptr;
    const int tamanho = ASN1_STRING_to_UTF8(&utf8, X509_NAME_ENTRY_get_data(X509_NAME_get_entry(nome, posicao)));
    // On failure the length is negative and the pointer stays null: the result is then an empty
    // text, and freeing null does nothing.
    const auto libera = qScopeGuard([&] { OPENSSL_free(utf8); });
    return QString::fromUtf8(reinterpret_cast<const char*>(utf8), std::max(tamanho, 0));
}

QString Serial(const X509* certificado) {
    const ASN1_INTEGER* numero = X509_get0_serialNumber(certificado);
    const QByteArray bytes(reinterpret_cast<const char*>(ASN1_STRING_get0_data(numero)), ASN1_STRING_length(numero));
    // The bytes go from the most significant down: the number 4660 gives "1234".
    return bytes.toHex().toUpper();
}

TDataHora Momento(const ASN1_TIME* tempo) {
    std::tm t{};
    if (!ASN1_TIME_to_tm(tempo, &t)) return {};
    // `tm` counts years from 1900 and months from 0, so 124 and 2 mean March 2024. The conversion
    // from UTC can change the day.
    const QDateTime local =
        QDateTime({t.tm_year + 1900, t.tm_mon + 1, t.tm_mday}, {t.tm_hour, t.tm_min, t.tm_sec}, Qt::UTC).toLocalTime();
    return {DeQt(local.date()), THora::DeSegundos(local.time().msecsSinceStartOfDay() / 1000)};
}

}  // namespace

std::optional<TCertificado> AbreCertificado(const QByteArray& arquivo, const QString& senha) {
    // The TLS of the mail and FTP clients reads the same error queue.
    const auto limpaErros = qScopeGuard(ERR_clear_error);
    // Certifying authorities still issue files encrypted with RC2.
    const TDono<OSSL_PROVIDER, OSSL_PROVIDER_unload> cifrasAntigas(OSSL_PROVIDER_try_load(nullptr, "legacy", 1));

    // `d2i_PKCS12` moves the pointer that it is given, hence a separate variable.
    const auto* bytes = reinterpret_cast<const unsigned char*>(arquivo.constData());
    const TDono<PKCS12, PKCS12_free> pacote(d2i_PKCS12(nullptr, &bytes, arquivo.size()));
    if (!pacote) throw TErro("O arquivo não é um certificado digital (PKCS#12).");

    EVP_PKEY* chave = nullptr;
    X509* lido = nullptr;
    // A failure here, such as a wrong password, gives an empty result, whereas an unusable file
    // throws.
    if (!PKCS12_parse(pacote.get(), senha.toUtf8().constData(), &chave, &lido, nullptr)) return {};
    // Both objects now belong to this function; the private key is not needed and is freed at
    // once.
    EVP_PKEY_free(chave);
    const TDono<X509, X509_free> certificado(lido);
    if (!certificado) throw TErro("O arquivo não traz um certificado com a sua chave privada.");
    return TCertificado{Titular(lido), Serial(lido), Momento(X509_get0_notBefore(lido)),
                        Momento(X509_get0_notAfter(lido))};
}

}  // namespace torvic
