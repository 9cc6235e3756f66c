#pragma once

#include <functional>
#include <optional>

#include "maintenance/myisam/quarentena.h"
#include "platform/sql/defeito.h"
#include "platform/sql/transacao.h"

namespace torvic {

/// Told before each step of a long run, with the fraction of the run that is done (0 to 1). It may abort the run, but
/// must not touch the database: tables may be locked.
using TAndamentoTabela = std::function<void(const QString& tabela, double feito)>;

/// The files of a MyISAM table as the server names them, in the order in which archives hold them.
inline const QStringList ExtensoesMyIsam = {".frm", ".MYI", ".MYD"};

/// An empty database beside the real one, with a connection of its own, whose folder this program can read and write.
/// It is where tables become files and files become tables. It is dropped with this object; one that a killed program
/// left behind is dropped by the next one made.
class TBancoProvisorio {
public:
    /// `real` says how the real database is reached. Throws `TErro` when the server's data folder is out of reach.
    explicit TBancoProvisorio(const TParametrosConexao& real);
    TBancoProvisorio(const TBancoProvisorio&) = delete;
    TBancoProvisorio& operator=(const TBancoProvisorio&) = delete;
    ~TBancoProvisorio();

    /// Its current database is the real one.
    TConexao& Conexao() { return conexao_; }
    const QString& Nome() const { return nome_; }
    const QString& Pasta() const { return pasta_; }
    QString PastaReal() const;
    /// The table of that name in this database.
    TSql Tabela(const QString& nome) const { return Identificador(nome_ + '.' + nome); }

    /// Runs a statement that may take long, and stops it if the long work in course is cancelled.
    /// When the server's disk is about to fill, it is cancelled and `TErro` is thrown.
    TResultado Executa(const TSql& sql);

    /// Throws `TErro` when the session with the server is gone, or when its disk has no room for `bytes` more.
    void ExigeCondicoes(qint64 bytes = 0) const;

    /// Where files from outside are opened on their way here. It starts at its first use and serves every later one.
    TQuarentena& Quarentena();
    void DescartaQuarentena() { quarentena_.reset(); }

private:
    void ApagaRestos();
    void Apaga(const QString& banco) noexcept;
    QString PastaDe(const QString& banco) const;
    void ExigeEspaco(qint64 bytes = 0) const;
    void Vigia() const;

    TConexao conexao_;
    QString nome_;
    /// Tells other programs that this database is in use.
    std::optional<TTrava> trava_;
    /// The id of the connection at the server; 0 once it has been replaced by another.
    qint64 sessao_ = 0;
    QString pastaDeDados_;
    QString pasta_;
    std::optional<TQuarentena> quarentena_;
};

/// A failure that belongs to one table, and says nothing about the others.
struct TFalhaDeTabela {
    QString Tabela;
    QString Motivo;
};

}  // namespace torvic
