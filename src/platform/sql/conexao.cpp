#include "platform/sql/conexao.h"

#include <errmsg.h>
#include <fcntl.h>
#include <mysql.h>
#include <mysqld_error.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>

#include <QDeadlineTimer>
#include <QFile>
#include <QScopedValueRollback>
#include <future>

#include "platform/sql/gravavel.h"

namespace torvic {

using namespace std::chrono_literals;

namespace {

constexpr unsigned ConjuntoBinario = 63;
constexpr int BytesPorCaractere = 4;

TTipoValor TipoDe(const MYSQL_FIELD& campo) {
    const bool binario = campo.charsetnr == ConjuntoBinario;
    switch (campo.type) {
        case MYSQL_TYPE_TINY:
        case MYSQL_TYPE_SHORT:
        case MYSQL_TYPE_INT24:
        case MYSQL_TYPE_LONG:
        case MYSQL_TYPE_LONGLONG:
        case MYSQL_TYPE_YEAR: return TTipoValor::Inteiro;
        case MYSQL_TYPE_FLOAT:
        case MYSQL_TYPE_DOUBLE:
        case MYSQL_TYPE_DECIMAL:
        case MYSQL_TYPE_NEWDECIMAL: return TTipoValor::Real;
        case MYSQL_TYPE_DATE: return TTipoValor::Data;
        case MYSQL_TYPE_TIME: return TTipoValor::Hora;
        case MYSQL_TYPE_DATETIME:
        case MYSQL_TYPE_TIMESTAMP: return TTipoValor::DataHora;
        case MYSQL_TYPE_TINY_BLOB:
        case MYSQL_TYPE_BLOB:
        case MYSQL_TYPE_MEDIUM_BLOB:
        case MYSQL_TYPE_LONG_BLOB: return binario ? TTipoValor::Blob : TTipoValor::Memo;
        case MYSQL_TYPE_NULL: return TTipoValor::Texto;
        default: return binario ? TTipoValor::Blob : TTipoValor::Texto;
    }
}

/// The declared width of an integer says nothing of its range, so each kind gets its usual one.
qint64 TamanhoDe(const MYSQL_FIELD& campo, TTipoValor tipo) {
    switch (campo.type) {
        case MYSQL_TYPE_TINY: return 4;
        case MYSQL_TYPE_SHORT: return 6;
        case MYSQL_TYPE_LONG: return 11;
        case MYSQL_TYPE_LONGLONG: return 20;
        default: break;
    }
    const bool texto = tipo == TTipoValor::Texto || tipo == TTipoValor::Memo;
    return static_cast<qint64>(campo.length / (texto ? BytesPorCaractere : 1));
}

std::vector<TColunaDoResultado> ColunasDe(MYSQL_RES* resultado) {
    std::vector<TColunaDoResultado> colunas;
    for (const MYSQL_FIELD& campo : std::span(mysql_fetch_fields(resultado), mysql_num_fields(resultado))) {
        const TTipoValor tipo = TipoDe(campo);
        colunas.push_back({
            .Nome = QString::fromUtf8(campo.name),
            .Tabela = QString::fromUtf8(campo.org_table),
            .NomeNaTabela = QString::fromUtf8(campo.org_name),
            .Tipo = tipo,
            .Tamanho = TamanhoDe(campo, tipo),
            .Decimais = tipo == TTipoValor::Real && campo.decimals < 31 ? static_cast<int>(campo.decimals) : -1,
        });
    }
    return colunas;
}

/// A server that loses its power or its cable says no goodbye. Left to the system, the wait for it would take hours.
void VigiaServidor(int soquete) {
    const auto define = [&](int nivel, int opcao, int valor) {
        setsockopt(soquete, nivel, opcao, &valor, sizeof valor);
    };
    define(SOL_SOCKET, SO_KEEPALIVE, 1);
    define(IPPROTO_TCP, TCP_KEEPIDLE, 10);
    define(IPPROTO_TCP, TCP_KEEPINTVL, 5);
    define(IPPROTO_TCP, TCP_USER_TIMEOUT, 10'000);
}

/// Alone, or with the locks that it frees.
bool EhCommit(const TSql& sql) {
    return sql.Bytes() == "commit" || sql.Bytes().starts_with("begin not atomic commit;");
}

/// Only what leaves nothing behind when it stops half way, and never what is cleaning up after a failure.
bool PodeInterromper(const TSql& sql, bool emTransacao) {
    static const QStringList escritas = {"insert", "update", "delete", "replace"};
    const QString verbo = sql.Texto().left(40).simplified().section(' ', 0, 0).toLower();
    return std::uncaught_exceptions() == 0 && (verbo == "select" || (emTransacao && escritas.contains(verbo)));
}

/// Returns when `veio`, which blocks for up to that many milliseconds, says so, or when the user has had enough: then
/// `desiste` is called once, and the answer is still waited for. Meanwhile the windows live.
void Aguardando(const std::function<bool(int)>& veio, bool armazena, const std::function<void()>& desiste) {
    constexpr int MilissegundosPorOlhada = 40;
    constexpr int MilissegundosCalado = 300;
    std::shared_ptr<void> demora;
    if (!TConexao::EnquantoEspera) {
        if (!TConexao::AoDemorar || veio(MilissegundosCalado)) return;
        demora = TConexao::AoDemorar(armazena || TConexao::Consumado);
    }
    for (bool desistiu = false; TConexao::EnquantoEspera && !veio(MilissegundosPorOlhada);) {
        if (!TConexao::EnquantoEspera() || std::exchange(desistiu, true)) continue;
        desiste();
    }
}

/// Tells a server that hangs with its connections open from one that is busy, which still takes a new one. Work that
/// must not stop half way leaves the user no way out of the wait for it.
class TVigia {
public:
    explicit TVigia(TParametrosConexao parametros) : parametros_(std::move(parametros)) {
        parametros_.Banco.clear();
        parametros_.SegundosParaConectar = 5;
    }

    bool Pendurado() {
        if (!calado_.hasExpired()) return false;
        if (!sonda_.valid()) sonda_ = std::async(std::launch::async, [this] { return AceitaConexao(); });
        if (sonda_.wait_for(0s) != std::future_status::ready) return false;
        recusas_ = sonda_.get() ? 0 : recusas_ + 1;
        if (recusas_ == 0) calado_.setRemainingTime(Paciencia);
        return recusas_ > 1;
    }

private:
    static constexpr auto Paciencia = 20s;

    bool AceitaConexao() const {
        try {
            TConexao(parametros_).Conecta();
            return true;
        } catch (const TErroSql& erro) {
            return erro.Falha() != TFalhaSql::Conexao;
        }
    }

    TParametrosConexao parametros_;
    QDeadlineTimer calado_{Paciencia};
    int recusas_ = 0;
    std::future<bool> sonda_;
};

}  // namespace

TConexao::~TConexao() {
    Desconecta();
}

void TConexao::Conecta() {
    if (EmTransacao()) {
        if (mysql_ && !transacaoPerdida_) return;
        throw TErroSql(CR_SERVER_LOST, "A operação foi desfeita pelo servidor de dados. Nada foi gravado.");
    }
    if (Conectada()) return;
    Desconecta();

    MYSQL* const nova = mysql_init(nullptr);
    const bool tcp = !Parametros.Host.isEmpty();
    const unsigned protocolo = tcp ? MYSQL_PROTOCOL_TCP : MYSQL_PROTOCOL_SOCKET;
    const unsigned segundos = Parametros.SegundosParaConectar;
    const unsigned desligado = 0;
    mysql_options(nova, MYSQL_OPT_PROTOCOL, &protocolo);
    mysql_options(nova, MYSQL_OPT_CONNECT_TIMEOUT, &segundos);
    mysql_options(nova, MYSQL_OPT_LOCAL_INFILE, &desligado);
    mysql_options(nova, MYSQL_SET_CHARSET_NAME, "utf8mb4");
    // No transaction waits for a user. One that falls silent, or stops taking its answers, is a computer that lost its
    // power or its cable, with locks held. On the server's own computer the socket tells of a process that ended.
    mysql_options(
        nova, MYSQL_INIT_COMMAND,
        tcp ? "set sql_mode='', tx_isolation='READ-COMMITTED', idle_transaction_timeout=8, net_write_timeout=8"
            : "set sql_mode='', tx_isolation='READ-COMMITTED', idle_transaction_timeout=120");

    const QByteArray banco = Parametros.Banco.toUtf8();
    const auto abre = [&, parametros = Parametros] {
        return mysql_real_connect(nova, tcp ? parametros.Host.toUtf8().constData() : "localhost",
                                  parametros.Usuario.toUtf8().constData(), parametros.Senha.toUtf8().constData(),
                                  banco.isEmpty() ? nullptr : banco.constData(), parametros.Porta,
                                  QFile::encodeName(parametros.Socket).constData(), CLIENT_FOUND_ROWS) != nullptr;
    };
    bool abriu = false;
    if (EnquantoEspera || AoDemorar) {
        // A name or an address that does not answer takes seconds, and so does a server that hangs.
        std::future<bool> abertura = std::async(std::launch::async, abre);
        Aguardando(
            [&](int ms) { return abertura.wait_for(std::chrono::milliseconds(ms)) == std::future_status::ready; },
            false, [] {});
        abriu = abertura.get();
    } else {
        abriu = abre();
    }
    if (!abriu) {
        const TErroSql erro(mysql_errno(nova), QString::fromUtf8(mysql_error(nova)), {}, TDesfechoSql::SemSessao);
        mysql_close(nova);
        throw erro;
    }
    // A window that was painted meanwhile may have opened one.
    Desconecta();
    mysql_ = nova;
    // A child process that inherited the socket would keep the session, and its locks, alive.
    fcntl(mysql_get_socket(mysql_), F_SETFD, FD_CLOEXEC);
    if (tcp) VigiaServidor(mysql_get_socket(mysql_));
    emUso_ = Parametros;
    try {
        AoConectar();
    } catch (const TAborto&) {
        Desconecta();  // the next command would take it for a session that is ready
        throw;
    }
}

void TConexao::Retoma() {
    Sonda();
    if (!Retomador) {
        Conecta();
    } else if (!Retomador()) {
        throw TErroSql(CR_CONNECTION_ERROR,
                       "Não há conexão com o servidor de dados: só foi mantido o que já estava gravado.");
    }
    if (Desistiu && std::uncaught_exceptions() == 0) Aborta();
}

/// A session may end without a goodbye, as over a router that forgot it. The next statement would find out, but a write
/// that fails then is the user's to repeat.
void TConexao::Sonda() {
    if (EmTransacao() || emUso_.Host.isEmpty() || !ouvida_.hasExpired() || !Conectada()) return;
    try {
        Consulta("do 0");
    } catch (const TErroSql&) {
        Desconecta();
    }
}

void TConexao::Desconecta() {
    if (pendente_) std::exchange(pendente_, {})();
    if (mysql_) mysql_close(std::exchange(mysql_, nullptr));
}

bool TConexao::Conectada() const {
    if (!mysql_ || emUso_ != Parametros) return false;
    if (pendente_) return true;
    // Between statements a server has nothing to say, except goodbye.
    pollfd espera{.fd = static_cast<int>(mysql_get_socket(mysql_)), .events = POLLIN};
    return espera.fd >= 0 && poll(&espera, 1, 0) <= 0;
}

qint64 TConexao::Executa(const TSql& sql) {
    ExigeGravavel(sql.Bytes());
    qint64 afetadas = 0;
    Envia(sql, TPedido::Escrita, [&] {
        if (mysql_field_count(mysql_) > 0) {
            MYSQL_RES* ignorado = mysql_store_result(mysql_);
            if (!ignorado) Falha(sql, TPedido::Escrita);
            return mysql_free_result(ignorado);
        }
        if (const auto id = mysql_insert_id(mysql_)) ultimoId_ = static_cast<qint64>(id);
        afetadas = static_cast<qint64>(mysql_affected_rows(mysql_));
    });
    return afetadas;
}

TResultado TConexao::Consulta(const TSql& sql) {
    TResultado resultado;
    Envia(sql, TPedido::Leitura, [&] {
        if (mysql_field_count(mysql_) == 0) return;
        std::unique_ptr<MYSQL_RES, decltype(&mysql_free_result)> linhas(mysql_use_result(mysql_), mysql_free_result);
        if (!linhas) Falha(sql, TPedido::Leitura);

        resultado = TResultado(ColunasDe(linhas.get()));
        while (MYSQL_ROW linha = mysql_fetch_row(linhas.get())) {
            resultado.Acrescenta(linha, mysql_fetch_lengths(linhas.get()));
        }
        linhas.reset();
        if (mysql_errno(mysql_) != 0) Falha(sql, TPedido::Leitura);
    });
    return resultado;
}

void TConexao::Envia(const TSql& sql, TPedido pedido, const std::function<void()>& leResposta) {
    if (Desistiu && (EhCommit(sql) || PodeInterromper(sql, EmTransacao()))) Aborta();
    // A window that is painted during the wait may itself ask something, which has to take its turn.
    if (pendente_) std::exchange(pendente_, {})();
    Conecta();
    // A failed query after which the work goes on was only a probe.
    if (std::uncaught_exceptions() == 0) {
        std::erase_if(falhas_, [](const TFalhaNaTransacao& falha) { return falha.Pedido == TPedido::Leitura; });
    }
    if (mysql_send_query(mysql_, sql.Bytes().data(), sql.Bytes().size()) != 0) Falha(sql, pedido);

    std::exception_ptr erro;
    bool interrompido = false;
    pendente_ = [&] {
        try {
            if (mysql_read_query_result(mysql_) != 0) Falha(sql, pedido);
            leResposta();
        } catch (const TErroSql& falha) {
            const bool lida = pedido == TPedido::Leitura && !EmTransacao();
            interrompido = falha.Numero() == ER_QUERY_INTERRUPTED || falha.Numero() == ER_FILSORT_ABORT ||
                           (lida && falha.Falha() == TFalhaSql::Conexao);
            erro = std::current_exception();
        } catch (...) {
            erro = std::current_exception();
        }
    };
    const bool cancelado = Aguarda(sql, pedido);
    if (pendente_) std::exchange(pendente_, {})();
    ouvida_.setRemainingTime(1s);
    if (cancelado && interrompido) Aborta();
    if (erro) std::rethrow_exception(erro);
}

/// Returns when the answer begins to come. True when the statement was given up.
bool TConexao::Aguarda(const TSql& sql, TPedido pedido) {
    pollfd resposta{.fd = static_cast<int>(mysql_get_socket(mysql_)), .events = POLLIN};
    bool cancelado = false;
    TVigia vigia(emUso_);
    Aguardando(
        [&](int ms) {
            if (!pendente_ || poll(&resposta, 1, ms) > 0) return true;
            if (vigia.Pendurado()) shutdown(resposta.fd, SHUT_RDWR);
            return false;
        },
        Armazena(sql, pedido), [&] { cancelado = pendente_ && Desiste(sql); });
    return cancelado;
}

/// Has the server give the statement up, if that leaves nothing half done. With a server that does not answer, or a
/// cable that is out, there is nobody to wait for, and the connection is cut.
bool TConexao::Desiste(const TSql& sql) {
    const bool interrompe = PodeInterromper(sql, EmTransacao());
    TParametrosConexao parametros = emUso_;
    parametros.SegundosParaConectar = 2;
    const auto sessao = static_cast<qint64>(mysql_thread_id(mysql_));
    const int soquete = static_cast<int>(mysql_get_socket(mysql_));
    const QScopedValueRollback<bool (*)()> semEspera(EnquantoEspera, nullptr);
    try {
        TConexao outra(parametros);
        interrompe ? void(outra.Executa({"kill query ?", sessao})) : outra.Conecta();
    } catch (const TErroSql& erro) {
        if (erro.Falha() == TFalhaSql::Conexao) shutdown(soquete, SHUT_RDWR);
    }
    return interrompe;
}

/// Whether its success is final. Otherwise it stores nothing, or nothing without the commit that follows.
bool TConexao::Armazena(const TSql& sql, TPedido pedido) const {
    if (EmTransacao()) return EhCommit(sql);
    return pedido == TPedido::Escrita && sql.Bytes() != "begin";
}

TDesfechoSql TConexao::Desfecho(const TSql& sql, TPedido pedido, unsigned erro) const {
    if (pedido == TPedido::Leitura && !EmTransacao()) return TDesfechoSql::SoLeitura;
    // "Gone" means that the statement could not even be sent.
    const bool semResposta = FalhaDoNumero(erro) == TFalhaSql::Conexao && erro != CR_SERVER_GONE_ERROR;
    return Armazena(sql, pedido) && semResposta ? TDesfechoSql::Incerto : TDesfechoSql::NadaGravado;
}

void TConexao::Falha(const TSql& sql, TPedido pedido) {
    const unsigned numero = mysql_errno(mysql_);
    const TDesfechoSql desfecho = Desfecho(sql, pedido, numero);
    const TErroSql erro(numero, sql.SemSegredos(QString::fromUtf8(mysql_error(mysql_))), sql.Texto(), desfecho);
    if (erro.Falha() == TFalhaSql::Conexao) Desconecta();
    if (EmTransacao()) {
        falhas_.push_back({erro, pedido});
        if (numero == ER_LOCK_DEADLOCK) transacaoPerdida_ = true;
    }
    if (desfecho == TDesfechoSql::Incerto) throw TGravacaoIncerta(numero, erro.Retorno(), erro.Comando());
    throw erro;
}

}  // namespace torvic
