#include "platform/system/arquivos/gravacao.h"

#include "base/erro.h"

namespace torvic {

TGravacao::TGravacao(const QString& caminho, TAcessoArquivo acesso) : arquivo_(caminho) {
    if (!arquivo_.open(QIODevice::WriteOnly)) Falha();
    if (acesso == TAcessoArquivo::SoDoUsuario && !arquivo_.setPermissions(QFile::ReadOwner | QFile::WriteOwner))
        Falha();
}

void TGravacao::Escreve(QByteArrayView dados) {
    if (arquivo_.write(dados.data(), dados.size()) != dados.size()) Falha();
}

void TGravacao::Conclui() {
    // `commit` alone does not report a full disk met while the last buffer is written.
    if (!arquivo_.flush() || !arquivo_.commit()) Falha();
}

void TGravacao::Falha() const {
    throw TErro(
        ("Não foi possível gravar o arquivo " + arquivo_.fileName() + ": " + arquivo_.errorString()).toStdString());
}

}  // namespace torvic
