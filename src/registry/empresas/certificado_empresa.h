#pragma once

#include "platform/system/certificado.h"

/// A company's digital certificate, kept in its row of `configfiscal`. `empresa` is the company's `recno`.
namespace torvic {

/// A file that its password opened.
struct TArquivoDeCertificado {
    QString Caminho;
    QByteArray Conteudo;
    QString Senha;
    TCertificado Certificado;
};

/// Refuses with `TRecusa`, on `caminho` or `senha`.
TArquivoDeCertificado LeArquivoDeCertificado(const QString& caminho, const QString& senha);

/// Takes the right "EmpresaAlterar". The password is stored sealed.
void GravaCertificado(qint64 empresa, const TArquivoDeCertificado& arquivo);

struct TCertificadoGuardado {
    bool Existe = false;
    QString Caminho;
    QString Serial;
    /// Nothing when the stored password does not open it, as with another installation's key.
    std::optional<TCertificado> Aberto;
};

TCertificadoGuardado CertificadoDaEmpresa(qint64 empresa);

}  // namespace torvic
