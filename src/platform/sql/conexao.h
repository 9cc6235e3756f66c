#pragma once

#include <QDeadlineTimer>
#include <functional>

#include "base/evento.h"
#include "platform/sql/erro_sql.h"
#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

struct st_mysql;

namespace torvic {

class TTrava;

struct TParametrosConexao {
    /// With a host the connection goes over TCP; without one, through `Socket`.
    QString Host;
    int Porta = 3306;
    QString Socket;
    QString Usuario = "root";
    QString Senha;
    QString Banco;
    int SegundosParaConectar = 5;

    bool operator==(const TParametrosConexao&) const = default;
};

/// A connection to a MariaDB server. Every failure throws TErroSql; nothing is shown, logged or sent twice.
/// Sessions speak utf8mb4, have an empty sql_mode and read what others have committed.
class TConexao {
public:
    TConexao() = default;
    explicit TConexao(TParametrosConexao parametros) : Parametros(std::move(parametros)) {}
    TConexao(const TConexao&) = delete;
    TConexao& operator=(const TConexao&) = delete;
    ~TConexao();

    /// A change takes effect at the next Conecta, which then opens a new session.
    TParametrosConexao Parametros;
    /// Runs whenever a new session has opened.
    TEvento<> AoConectar;
    /// How `Retoma` gets the connection back, which may mean waiting and asking. False when it stays down.
    std::function<bool()> Retomador;
    /// Runs once the outermost transaction has been undone, for each statement that failed in it.
    TEvento<const TErroSql&> AoDesfazer;
    /// The user gave up a wait for the server. Its answer may have come all the same, so the command in course ends
    /// before it stores anything: `Retoma`, the next select, the next write inside a transaction and the commit throw
    /// `TAborto`. `Protege` takes it back for the next command.
    static inline thread_local bool Desistiu = false;
    /// The command in course has done something for good, as a commit does, and goes on to its end: no further wait can
    /// be given up, or the window would stand there as if nothing had been done. `Protege` takes it back for the next
    /// command.
    static inline thread_local bool Consumado = false;
    static void Consuma() {
        Consumado = true;
        Desistiu = false;
    }
    /// Set by long work: called, many times a second, while a statement of this thread waits for the server. When it
    /// answers true, a select or a write inside a transaction is interrupted and throws `TAborto`.
    static inline thread_local bool (*EnquantoEspera)() = nullptr;
    /// Called on a thread without `EnquantoEspera` when the server has been silent for a moment. For as long as the
    /// result lives, it may give the thread one. What `armazena` is being stored for good, and too late to give up.
    static inline std::shared_ptr<void> (*AoDemorar)(bool armazena) = nullptr;

    /// Returns at once when Conectada. Executa and Consulta call it. A transaction never gets a new session.
    void Conecta();
    /// `Conecta` by way of `Retomador`. Every outermost transaction and every read or write of a dataset begins with
    /// it.
    void Retoma();
    void Desconecta();
    /// Open, with the present parameters, and not hung up by the server. Costs no round trip.
    bool Conectada() const;

    /// Returns the rows affected; for an update, the rows that its condition matched, changed or not.
    qint64 Executa(const TSql& sql);
    TResultado Consulta(const TSql& sql);
    /// The first column of the first row; null when there is no row.
    TValor Valor(const TSql& sql) { return Consulta(sql).Valor(); }
    /// Whether the table has a row that meets the condition.
    bool Existe(const QString& tabela, const TSql& condicao = {}) {
        return !Consulta(SelecaoDeExistencia(tabela, condicao)).Vazio();
    }
    /// The auto-increment value of the last insert.
    qint64 UltimoId() const { return ultimoId_; }

    bool EmTransacao() const { return nivel_ > 0; }

private:
    friend class TTransacao;

    enum class TPedido { Leitura, Escrita };
    struct TFalhaNaTransacao {
        TErroSql Erro;
        TPedido Pedido;
    };

    void Sonda();
    void Envia(const TSql& sql, TPedido pedido, const std::function<void()>& leResposta);
    bool Aguarda(const TSql& sql, TPedido pedido);
    bool Desiste(const TSql& sql);
    bool Armazena(const TSql& sql, TPedido pedido) const;
    TDesfechoSql Desfecho(const TSql& sql, TPedido pedido, unsigned erro) const;
    [[noreturn]] void Falha(const TSql& sql, TPedido pedido);

    st_mysql* mysql_ = nullptr;
    TParametrosConexao emUso_;
    /// Reads the answer to the statement that is at the server, if there is one.
    std::function<void()> pendente_;
    /// Runs while the server's last answer is too fresh to ask whether it is still there.
    QDeadlineTimer ouvida_;
    qint64 ultimoId_ = 0;
    int nivel_ = 0;
    /// The server undid the open transaction by itself, so nothing more may be written in it.
    bool transacaoPerdida_ = false;
    std::vector<TFalhaNaTransacao> falhas_;
    std::vector<std::shared_ptr<TTrava>> travas_;
    std::vector<std::function<void()>> aoConfirmar_;
};

}  // namespace torvic
