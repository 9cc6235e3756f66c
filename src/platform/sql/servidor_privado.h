#pragma once

#include "platform/sql/conexao.h"

namespace torvic {

/// The path of one of MariaDB's programs. Throws TErro when it is not installed.
QString ProgramaDoMariaDb(const QString& nome);

/// A MariaDB server that lives in one folder: "my.ini", and under "mysql" its data, error log and socket.
/// It runs detached, so it outlives this object and this process until someone calls Para.
class TServidorPrivado {
public:
    explicit TServidorPrivado(const QString& pasta);

    QString ArquivoDeConfiguracao() const { return pasta_ + "/my.ini"; }
    QString PastaDeDados() const { return pasta_ + "/mysql/data"; }
    /// In a directory that only this user can enter, which is all that protects root.
    QString Socket() const;
    /// Root, on the socket.
    TParametrosConexao Parametros(const QString& banco = {}) const;

    bool Instalado() const;
    /// Creates the data folder, whole or not at all. Its only account is root on the socket.
    void Instala();
    /// Writes "my.ini", which the next start reads. Port 0 means no TCP. `extras` are further "name=value" lines.
    void Configura(int porta = 0, const QStringList& extras = {});
    /// Gives a folder of an earlier version today's transaction log, from the next start on. With the smaller one, long
    /// commands waited for the disk. Leaves a size that was set by hand, and a disk that is nearly full.
    void AmpliaLog();

    bool Responde() const;
    /// Whether its process is there, even if it does not answer.
    bool EmExecucao() const { return Processo() != 0; }
    /// Starts the server unless it runs, and waits until it answers. Throws TErro with the end of its error log.
    void Inicia(int segundos = 60);
    /// Whether the running server is newer than the one that installed or last upgraded the data folder.
    bool DadosDesatualizados() const;
    /// Brings the data folder up to the running server's version. When it fails, the folder still counts as old.
    void AtualizaDados();
    /// Shuts the server down, when it runs, and waits until it has left. False when it is still there.
    bool Para(int segundos = 60);
    /// Without the routine notes, among which the cause would be lost.
    QString FimDoLog(int linhas = 12) const;

private:
    void GravaConfiguracao(const QByteArray& texto);
    QString ArquivoDeLog() const { return pasta_ + "/mysql/erro.log"; }
    QString ArquivoDePid() const { return pasta_ + "/mysql/mysql.pid"; }
    /// The process that the pid file names, when it is really this folder's server; else 0.
    qint64 Processo() const;

    QString pasta_;
};

}  // namespace torvic
