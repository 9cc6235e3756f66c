/*
 * Moves a client's files to and from one FTP account, each client in a subfolder named by his id.
 * Each operation opens its own transfer on the account that ContaDo builds, and a name is checked
 * before the server is contacted. Sending and removing write their log entry after the transfer
 * returns, so one that throws leaves no entry.
 */
#include "registry/clientes/documentos.h"

#include <QFile>
#include <QFileInfo>

#include "core/estado/configuracoes.h"
#include "core/ftp/transferir.h"
#include "db/log.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

TContaFtp ContaDo(qint64 cliente) {
    // An id of 0 would put the files of different clients together in one folder.
    if (cliente <= 0) throw TErro("Este cliente está sem identificador. Rode Utilitários > Indexa.");
    TContaFtp conta = Configuracoes.FtpCliente;
    // With the folder "docs" and client 12 this gives "docs/12".
    conta.Pasta = JuntaPreenchidos({conta.Pasta, QString::number(cliente)}, "/");
    return conta;
}

void ConfereNome(const QString& nome) {
    if (!NomeSimples(nome)) throw Erro("O nome do documento [" + nome + "] é inválido.");
}

void Registra(const QString& operacao, qint64 cliente, const QString& nome) {
    GravaLog(operacao, QString("%1 do documento [%2] do cliente %3").arg(operacao, nome, QString::number(cliente)));
}

}  // namespace

bool TemDocumentosDeClientes() {
    return !Configuracoes.FtpCliente.Endereco.trimmed().isEmpty();
}

QStringList ListaDocumentos(qint64 cliente) {
    try {
        return TTransferir(ContaDo(cliente)).Lista();
    } catch (const TErroSemPasta&) {
        return {};  // it is made with the first document
    }
}

void EnviaDocumento(qint64 cliente, const QString& arquivo) {
    // Only the last part of the path is kept: "C:/temp/rg.pdf" becomes "rg.pdf".
    const QString nome = QFileInfo(arquivo).fileName();
    ConfereNome(nome);
    TTransferir ftp(ContaDo(cliente));
    ftp.CriaPastasAoEnviar();
    ftp.Envia(arquivo, nome);
    Registra("Inclusão", cliente, nome);
}

QString RecebeDocumento(qint64 cliente, const QString& nome) {
    ConfereNome(nome);
    const QString copia = PreparaCaminho("brisa/clientes/" + QString::number(cliente), nome);
    // A copy from an earlier opening was left read-only below, which can keep the download from
    // writing over it.
    QFile::remove(copia);
    TTransferir(ContaDo(cliente)).Recebe(nome, copia);
    // The next time replaces the copy, with whatever was saved in it. So its program asks for another name.
    QFile::setPermissions(copia, QFile::ReadOwner);
    return copia;
}

void RemoveDocumento(qint64 cliente, const QString& nome) {
    ConfereNome(nome);
    TTransferir(ContaDo(cliente)).Remove(nome);
    Registra("Exclusão", cliente, nome);
}

}  // namespace torvic
