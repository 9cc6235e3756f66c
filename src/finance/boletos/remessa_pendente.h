#pragma once

#include <QStringList>

#include "platform/sql/transacao.h"

/// A remittance gets its name only once its lot number is committed, so two files ready to send never share a lot.
/// Until then it waits under a name of its own, which the lot's transaction stores in `remessapendente`: whoever finds
/// the file later can tell whether that transaction committed.
namespace torvic {

QString PastaDeRemessas();
/// Moves files that are about a year old into a folder of their year. The banks' names have only day and month, and a
/// few for each day.
void SeparaRemessasAntigas(TData hoje);

class TRemessaPendente {
public:
    /// Takes its turn among the commands that write titles, and keeps the others out until `Confirma`: a payment that
    /// is being stored must not come too late for its slip. Files that an interruption left are then given their names
    /// if their lot was committed, and removed if not.
    TRemessaPendente();

    TTransacao& Transacao() { return *transacao_; }
    /// The files that were given their names.
    const QStringList& Recuperadas() const { return recuperadas_; }

    /// Commits the transaction and writes the file, both or neither. When the server's answer is lost, it asks again
    /// what happened; if it cannot, it throws and leaves the file for the next remittance.
    void Confirma(const QString& arquivo, const QByteArray& conteudo);

private:
    void Comeca();
    /// Whether any was given its name.
    bool ResolveSobras();

    std::optional<TTransacao> transacao_;
    QStringList recuperadas_;
};

}  // namespace torvic
