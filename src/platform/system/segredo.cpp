/*
 * Protects passwords and checks signatures with libsodium. Login passwords are hashed one way;
 * secrets that must be read back are encrypted with a key held in a file, and stored as a prefix
 * followed by the base 64 of nonce, authentication tag and ciphertext. Sealing creates the key
 * file when there is none, while opening just reads it.
 */
#include "platform/system/segredo.h"

#include <sodium.h>

#include <QFile>
#include <QLockFile>

#include "base/erro.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"

namespace torvic {
namespace {

// Tells a sealed text from a plain one. With another prefix, texts already stored would be read
// back as plain passwords.
constexpr QLatin1StringView Prefixo{"$selo1$"};
constexpr qsizetype TamanhoNonce = crypto_secretbox_NONCEBYTES;
// 24 bytes of nonce and 16 of tag. A secret of 140 bytes thus makes 180, or 240 characters in base
// 64 and 247 with the prefix.
constexpr qsizetype TamanhoCabecalho = TamanhoNonce + crypto_secretbox_MACBYTES;

void IniciaSodium() {
    // Repeated calls are harmless: libsodium answers 1 when it is already started.
    if (sodium_init() < 0) throw TErro("Não foi possível iniciar a biblioteca de criptografia.");
}

const unsigned char* Bytes(const QByteArray& dados) {
    return reinterpret_cast<const unsigned char*>(dados.constData());
}

unsigned char* Bytes(QByteArray& dados) {
    return reinterpret_cast<unsigned char*>(dados.data());
}

/// Empty when the file is missing or holds no key.
QByteArray LeChave() {
    const QString caminho = CaminhoPrograma(ArquivoChave);
    // fromHex skips the line break that GaranteChave writes at the end.
    const QByteArray chave = QFile::exists(caminho) ? QByteArray::fromHex(LeArquivo(caminho)) : QByteArray();
    return chave.size() == crypto_secretbox_KEYBYTES ? chave : QByteArray();
}

QByteArray GaranteChave() {
    const QString caminho = CaminhoPrograma(ArquivoChave);
    QLockFile trava(caminho + ".lock");  // two instances must not each make a key
    trava.tryLock(5000);
    // Tested after taking the lock, since another instance may have just made the file. An
    // existing file is not replaced even when damaged: a new key could not open the earlier seals.
    if (!QFile::exists(caminho)) {
        QByteArray nova(crypto_secretbox_KEYBYTES, Qt::Uninitialized);
        crypto_secretbox_keygen(Bytes(nova));
        GravaArquivo(caminho, nova.toHex() + '\n', TAcessoArquivo::SoDoUsuario);
    }
    const QByteArray chave = LeChave();
    if (chave.isEmpty()) throw TErro(("O arquivo de chave " + caminho + " está danificado.").toStdString());
    return chave;
}

}  // namespace

QString CodificaSenha(const QString& senha) {
    IniciaSodium();
    const QByteArray bytes = senha.toUtf8();
    char codificada[crypto_pwhash_STRBYTES];
    // The result carries the salt and the cost limits, so ConfereSenha needs nothing else and can
    // still check old hashes if the limits change.
    if (crypto_pwhash_str_alg(codificada, bytes.constData(), bytes.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                              crypto_pwhash_MEMLIMIT_INTERACTIVE, crypto_pwhash_ALG_ARGON2ID13) != 0) {
        throw TErro("Memória insuficiente para codificar a senha.");
    }
    return codificada;
}

bool ConfereSenha(const QString& digitada, const QString& guardada) {
    IniciaSodium();
    const QByteArray bytes = digitada.toUtf8();
    return crypto_pwhash_str_verify(guardada.toUtf8().constData(), bytes.constData(), bytes.size()) == 0;
}

bool SegredoSelado(const QString& guardado) {
    return guardado.startsWith(Prefixo);
}

QString SelaSegredo(const QString& segredo) {
    if (segredo.isEmpty() || SegredoSelado(segredo)) return segredo;
    IniciaSodium();
    const QByteArray chave = GaranteChave();
    const QByteArray claro = segredo.toUtf8();
    QByteArray selado(TamanhoCabecalho + claro.size(), Qt::Uninitialized);
    // A new nonce each time; repeating one under the same key would expose the contents.
    randombytes_buf(selado.data(), TamanhoNonce);
    crypto_secretbox_easy(Bytes(selado) + TamanhoNonce, Bytes(claro), claro.size(), Bytes(selado), Bytes(chave));
    return Prefixo + QString::fromLatin1(selado.toBase64());
}

std::optional<QString> AbreSegredo(const QString& guardado) {
    if (!SegredoSelado(guardado)) return guardado;
    IniciaSodium();
    // Does not create a missing key, as a new one could open nothing.
    const QByteArray chave = LeChave();
    const QByteArray selado = QByteArray::fromBase64(guardado.mid(Prefixo.size()).toLatin1());
    // Also keeps the size computed below from going negative.
    if (chave.isEmpty() || selado.size() < TamanhoCabecalho) return std::nullopt;
    QByteArray claro(selado.size() - TamanhoCabecalho, Qt::Uninitialized);
    // The tag is verified first, so a wrong key or an altered byte gives no password instead of
    // garbage.
    if (crypto_secretbox_open_easy(Bytes(claro), Bytes(selado) + TamanhoNonce, selado.size() - TamanhoNonce,
                                   Bytes(selado), Bytes(chave)) != 0) {
        return std::nullopt;
    }
    return QString::fromUtf8(claro);
}

bool AssinaturaConfere(const QByteArray& conteudo, const QByteArray& assinatura, const QString& chavePublica) {
    IniciaSodium();
    const QByteArray chave = QByteArray::fromBase64(chavePublica.toLatin1());
    // The sizes are checked first because libsodium takes the key and the signature as bare
    // pointers and would read past a short one.
    return chave.size() == crypto_sign_PUBLICKEYBYTES && assinatura.size() == crypto_sign_BYTES &&
           crypto_sign_verify_detached(Bytes(assinatura), Bytes(conteudo), conteudo.size(), Bytes(chave)) == 0;
}

}  // namespace torvic
