#pragma once

#include <gmock/gmock.h>

#include <QProcess>

#include "support/servidor.h"

namespace torvic {

/// scripts/faults.sh sets it to the place for the program folders, to get more kills and races than a test run has time
/// for.
inline const bool FormaLonga = qEnvironmentVariableIsSet("TORVIC_FALHAS");

struct TRespostaDoOperador {
    enum { Ok, Erro, Morreu } Desfecho = Morreu;
    /// The results, or the message.
    QStringList Palavras;
};

/// A computer: a program folder with the server that the program installs in it, and a clerk's process (operador.cpp).
class TMicro {
public:
    TMicro();
    /// Its program folder is made inside `onde`.
    explicit TMicro(const QString& onde);
    /// The program opened a second time on that computer.
    TMicro OutraInstancia() const { return TMicro(pasta_); }
    ~TMicro();

    QString Caminho(const QString& nome) const { return pasta_->Caminho() + '/' + nome; }

    /// Starts the process if there is none. Does not wait for the order to be carried out.
    void Manda(const QStringList& ordem);
    TRespostaDoOperador Resposta();
    TRespostaDoOperador Tenta(const QStringList& ordem);
    /// Throws unless the order succeeds.
    QStringList Faz(const QStringList& ordem);

    void Mata();
    /// Kills the process, and starts the program anew up to its menu.
    void Reinicia();
    /// The network namespace that it is in, if it has one of its own.
    QString Rede;
    /// When set, it stops at the login.
    bool SemLogin = false;
    /// The first start: ANA, a client, a bank account and the open titles.
    void Funda();

    /// The first column, read as root on this computer's server.
    QStringList Le(const TSql& consulta) const;
    /// The titles, the cash rows, the sales, the account's numbers and the counters, less what depends on the moment.
    QStringList Dados() const;
    /// When set, what `Dados` reads in their place.
    std::optional<TSql> Retrato;
    /// The archives that a restore would be offered, by table.
    QMap<QString, QByteArray> Backup() const;

private:
    explicit TMicro(std::shared_ptr<TPastaDeServidor> pasta);

    std::shared_ptr<TPastaDeServidor> pasta_;
    QProcess processo_;
};

/// The staff, and how many rights each has.
inline const TSql RetratoDosUsuarios =
    "select concat_ws('|',apelido,tipousuario,direitosenha<>'',"
    "(select count(*) from vensenblob d where d.id_vendedor=v.id_vendedor and status='T')) from vendedor v "
    "union all select count(distinct id_vendedor) from vensenblob order by 1";

/// A backup of what the commands write to, and of the one table that is MyISAM.
inline const QStringList BackupCurto{"backup", "configgrla0", "conta", "contador", "recpag"};

}  // namespace torvic
