#pragma once

#include <QByteArrayView>
#include <QSaveFile>

namespace torvic {

enum class TAcessoArquivo { Normal, SoDoUsuario };

/// Writes a file piece by piece, whole or nothing: the old file stays until `Conclui`. Failures throw `TErro`.
class TGravacao {
public:
    explicit TGravacao(const QString& caminho, TAcessoArquivo acesso = TAcessoArquivo::Normal);

    void Escreve(QByteArrayView dados);
    void Conclui();

private:
    [[noreturn]] void Falha() const;

    QSaveFile arquivo_;
};

}  // namespace torvic
