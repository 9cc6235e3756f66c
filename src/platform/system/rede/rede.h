#pragma once

#include <QDateTime>
#include <QStringList>

#include <functional>
#include <memory>
#include <optional>

#include "base/erro.h"
#include "platform/system/rede/conta_ftp.h"

namespace torvic {

/// The server could not be reached at all.
class TErroSemConexao : public TErro {
public:
    using TErro::TErro;
};

/// The server would not enter a folder, which is mostly because it does not exist.
class TErroSemPasta : public TErro {
public:
    using TErro::TErro;
};

struct TArquivoRemoto {
    QByteArray Conteudo;
    /// When it was changed on the server.
    QDateTime Data;
};

/// A passive, binary FTP connection, opened at the first transfer and kept for the next ones.
///
/// A remote name is taken inside the account's folder; one that starts with "/" is taken from the server's root.
/// A failure, or a server that stays silent beyond the time limit, throws `TErro` with a message for the user.
class TClienteFtp {
public:
    explicit TClienteFtp(TContaFtp conta);
    ~TClienteFtp();

    /// The file takes its name only when all of it has arrived, on any server that lets it be renamed.
    void Envia(const QString& local, const QString& remoto);
    /// The local file is replaced only when the whole of the new one has arrived.
    void Recebe(const QString& remoto, const QString& local);
    /// The file, if it has changed since then. Nothing when it has not, or when the server does not tell.
    std::optional<TArquivoRemoto> RecebeSeMudou(const QString& remoto, const QDateTime& desde);
    /// A file that is already gone is no failure.
    void Remove(const QString& remoto);
    /// The names in that folder or, without one, in the account's, sorted.
    QStringList Lista(const QString& pasta = ".");

    int LimiteSegundos = 20;
    /// `Envia` creates the remote folders that are missing.
    bool CriaPastas = false;
    /// Told the bytes done and the total (0 while unknown) at least once a second. Throwing from it ends the transfer.
    std::function<void(qint64 feito, qint64 total)> Progresso;
    /// Called when the server has accepted the login.
    std::function<void()> AoConectar;

private:
    struct TSessao;

    QString CaminhoRemoto(const QString& remoto) const;
    void Prepara(const QString& caminho);
    void Executa(const QString& remoto);
    void Transmite(const QString& local, const QString& remoto, const QString& caminho, const QStringList& depois);

    TContaFtp conta_;
    std::unique_ptr<TSessao> sessao_;
};

/// True when something accepts a TCP connection at "host" (port 80) or "host:port" within the time limit.
bool ServidorResponde(const QString& endereco, int limiteSegundos = 5);

}  // namespace torvic
