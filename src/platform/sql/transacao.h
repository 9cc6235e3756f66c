#pragma once

#include "platform/sql/conexao.h"

namespace torvic {

/// Everything written on the connection from here to Confirma happens whole or not at all: leaving the scope without
/// Confirma undoes it. One opened inside another is a savepoint, and only the outermost commits.
/// The outermost begins with `TConexao::Retoma`, so it may wait for the server and ask.
class TTransacao {
public:
    explicit TTransacao(TConexao& conexao);
    TTransacao(const TTransacao&) = delete;
    TTransacao& operator=(const TTransacao&) = delete;
    ~TTransacao();

    /// Throws `TGravacaoIncerta` when the connection is lost before the server's answer.
    void Confirma();

    /// Takes a named lock (see TTrava) and holds it until the outermost transaction has ended.
    void TravaAteOFim(const QString& nome, int segundos = 30);

    /// Runs `acao` once the connection's outermost transaction has committed, and never if it is undone. With no
    /// transaction open it runs now.
    static void DepoisDeConfirmar(TConexao& conexao, std::function<void()> acao);
    /// Whether any connection of this thread is in a transaction: then no window may open and no timer may run.
    static bool AlgumaAberta();

private:
    void Encerra() noexcept;

    TConexao& conexao_;
    int nivel_;
    std::size_t acoesAnteriores_;
    bool aberta_ = true;
};

/// A lock by name among all users of the connection's database, held for the scope.
/// Throws TErroSql (Bloqueio) when it does not come in time.
class TTrava {
public:
    TTrava(TConexao& conexao, const QString& nome, int segundos = 30);
    TTrava(const TTrava&) = delete;
    TTrava& operator=(const TTrava&) = delete;
    ~TTrava();

private:
    TConexao& conexao_;
    QString nome_;
};

}  // namespace torvic
