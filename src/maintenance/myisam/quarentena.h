#pragma once

#include <QProcess>
#include <chrono>

#include "platform/sql/conexao.h"

namespace torvic {

/// The fault is in the files that came from outside, and says nothing about any others.
class TArquivoRecusado : public TErro {
public:
    explicit TArquivoRecusado(const QString& motivo) : TErro(motivo.toStdString()) {}
};

/// A throw-away server, the only one that opens table files from outside: one wrong byte in them can kill a server or
/// freeze it. It has no network and no data of the firm, and ends with this object or with this process.
class TQuarentena {
public:
    /// Its two databases: for the files as they came, and for the tables that it writes itself.
    enum class TBanco { Entrada, Saida };

    /// Creates `pasta`, which is removed with this object. `vigia` is called while the server works, and may throw to
    /// give the work up. Throws `TErro` when the server does not start.
    TQuarentena(const QString& pasta, std::function<void()> vigia);
    TQuarentena(const TQuarentena&) = delete;
    TQuarentena& operator=(const TQuarentena&) = delete;
    ~TQuarentena();

    /// What each statement may take, also on a computer that is busy with something else.
    std::chrono::milliseconds Prazo{std::chrono::seconds(30)};

    QString Pasta(TBanco banco) const;

    /// Throws `TArquivoRecusado` when the server refuses the statement, dies or runs out of time.
    /// `enquanto` is called while the server works, and may use the other database.
    TResultado Executa(TBanco banco, const TSql& sql, const std::function<void()>& enquanto = {});

private:
    void Inicia();
    void Mata();
    void Encerra();

    const QString pasta_;
    const std::function<void()> vigia_;
    /// The folder, open: a socket's path must be short, and this gives it one wherever the folder is.
    int descritor_ = -1;
    QProcess servidor_;
    std::array<TConexao, 2> conexoes_;
};

/// Whether the statement failed for what its table holds, rather than for the state of the server or of its disk.
bool CulpaDaTabela(const TErroSql& erro);

}  // namespace torvic
