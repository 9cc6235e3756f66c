#include "maintenance/myisam/banco_provisorio.h"

#include <mysqld_error.h>

#include <QDir>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <atomic>
#include <filesystem>
#include <future>

#include "platform/texto.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

using namespace std::chrono_literals;

/// The firm's account may only create databases whose names begin with the real one's and "_".
constexpr auto Infixo = "_provisorio_";
/// Left free for the real database, which stops working on a full disk.
constexpr std::uintmax_t ReservaDeDisco = 64 << 20;

/// Set once nobody waits for the statement of this thread any more.
thread_local const std::atomic<bool>* abandonado;

}  // namespace

TBancoProvisorio::TBancoProvisorio(const TParametrosConexao& real)
    : conexao_(real),
      nome_(real.Banco.toLower() + Infixo + QString::asprintf("%08x", QRandomGenerator::system()->generate())) {
    conexao_.Executa("set sql_mode='NO_AUTO_VALUE_ON_ZERO,NO_ENGINE_SUBSTITUTION', lock_wait_timeout=30");
    const TLinha servidor = conexao_.Consulta("select @@datadir, connection_id()").Primeira();
    pastaDeDados_ = QDir::cleanPath(servidor[0].Texto());
    sessao_ = servidor[1].Inteiro();
    conexao_.AoConectar += [this] { sessao_ = 0; };
    ApagaRestos();

    trava_.emplace(conexao_, nome_, 0);
    conexao_.Executa({"create database ?", Identificador(nome_)});
    // Another computer may well have a folder of the same path, but not this database's in it.
    pasta_ = PastaDe(nome_);
    if (const QFileInfo pasta(pasta_); !pasta.isReadable() || !pasta.isWritable()) {
        Apaga(nome_);
        throw Erro("Este computador não tem acesso à pasta de dados do servidor (" + pastaDeDados_ +
                   "). Faça esta operação no Servidor de Dados.");
    }
}

TBancoProvisorio::~TBancoProvisorio() {
    DescartaQuarentena();
    Apaga(nome_);
}

QString TBancoProvisorio::PastaReal() const {
    return pasta_.left(pasta_.lastIndexOf(Infixo));
}

TResultado TBancoProvisorio::Executa(const TSql& sql) {
    ExigeCondicoes();
    std::atomic<bool> desistiu = false;
    auto resposta = std::async(std::launch::async, [&] {
        abandonado = &desistiu;
        TConexao::EnquantoEspera = [] { return abandonado->load(); };
        return conexao_.Consulta(sql);
    });
    try {
        while (resposta.wait_for(40ms) != std::future_status::ready) Vigia();
    } catch (...) {
        if (resposta.wait_for(0s) != std::future_status::ready) {
            desistiu = true;
            try {
                TConexao(conexao_.Parametros).Executa({"kill query ?", sessao_});
            } catch (const TErroSql&) {
                // A server that hangs takes no orders. The other thread cuts its connection.
            }
        }
        throw;
    }
    return resposta.get();
}

void TBancoProvisorio::ExigeCondicoes(qint64 bytes) const {
    // A new session would hold none of the locks.
    if (sessao_ == 0 || !conexao_.Conectada()) throw Erro("A conexão com o servidor de dados foi perdida.");
    ExigeEspaco(bytes);
}

TQuarentena& TBancoProvisorio::Quarentena() {
    // Inside this database's folder: on the same disk, as private, and removed with it after a run that was killed.
    if (!quarentena_) quarentena_.emplace(pasta_ + "/quarentena", [this] { Vigia(); });
    return *quarentena_;
}

void TBancoProvisorio::ApagaRestos() {
    static const QRegularExpression sorteio(R"(\A[0-9a-f]{8}\z)");
    const QString prefixo = conexao_.Parametros.Banco.toLower() + Infixo;
    for (const QString& banco : conexao_.Consulta({"show databases like ?", ComecaCom(prefixo)}).Textos()) {
        if (!sorteio.match(banco.mid(prefixo.size())).hasMatch()) continue;
        try {
            const TTrava semDono(conexao_, banco, 0);
            Apaga(banco);
        } catch (const TErroSql& erro) {
            if (erro.Falha() != TFalhaSql::Bloqueio) throw;
        }
    }
}

void TBancoProvisorio::Apaga(const QString& banco) noexcept {
    const TSql comando{"drop database if exists ?", Identificador(banco)};
    try {
        try {
            conexao_.Executa("unlock tables");
            conexao_.Executa(comando);
        } catch (const TErroSql& erro) {
            // The server leaves the folder when it holds a file that is no table's, such as one half extracted.
            const QString pasta = PastaDe(banco);
            if (erro.Numero() != ER_DB_DROP_RMDIR || pasta.isEmpty()) throw;
            QDir(pasta).removeRecursively();
        }
    } catch (const TErroSql&) {
        // It holds nothing that is needed, and the next one made tries again.
    }
}

/// Empty when it cannot be seen. Found by its end, since the server encodes some characters of a name.
QString TBancoProvisorio::PastaDe(const QString& banco) const {
    const QDir dados(pastaDeDados_);
    const QStringList achadas = dados.entryList({'*' + banco.mid(banco.lastIndexOf(Infixo))}, QDir::Dirs);
    return achadas.size() == 1 ? dados.filePath(achadas.first()) : QString();
}

void TBancoProvisorio::ExigeEspaco(qint64 bytes) const {
    std::error_code erro;
    if (std::filesystem::space(QFile::encodeName(pasta_).toStdString(), erro).available < ReservaDeDisco + bytes)
        throw Erro("Não há espaço livre no disco de " + pastaDeDados_ + '.');
}

void TBancoProvisorio::Vigia() const {
    // MyISAM never fails for lack of room: it waits for some, with its locks held.
    ExigeEspaco();
    TTrabalhoLongo::Respira();
}

}  // namespace torvic
