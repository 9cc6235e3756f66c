/*
 * Wires the program's five connections to their handlers and decides what happens while a server
 * does not answer. The waiting is done by `EsperaConexao`, which tries until a deadline and
 * returns the error; `RetomaConexao` and `Reconecta` then ask the user, and differ in what giving
 * up means. `abandonada` is shared by them, so that a connection already given up on is not waited
 * for again. Inside a transaction or a periodic turn there is one attempt, and its error is
 * thrown.
 */
#include "db/conexoes.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QThread>
#include <optional>

#include "core/mensagem.h"
#include "db/encerramento.h"
#include "db/espera.h"
#include "db/instalacao/marca.h"
#include "db/instalacao/servidor_local.h"
#include "db/log.h"
#include "db/ocupacao.h"
#include "db/periodicas.h"
#include "db/relogio.h"
#include "db/segredos.h"
#include "platform/dataset/campo.h"
#include "platform/sql/ocupacao.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

constexpr int MilissegundosEntreTentativas = 200;

/// The connection that the user gave up on, until it opens or she asks to go on trying. Closing one window may take
/// several statements, and each would otherwise make her sit through the whole wait again.
const TConexao* abandonada = nullptr;

// A lost session takes its transaction with it, so waiting for a new one could not save the work.
bool UmaSoTentativa() {
    return TTransacao::AlgumaAberta() || EmVezPeriodica();
}

std::optional<TErroSql> EsperaConexao(TConexao& conexao, std::chrono::milliseconds espera) {
    // A zero wait still allows one attempt, since the deadline is looked at only after `Conecta`
    // has failed.
    QDeadlineTimer prazo(&conexao == abandonada ? std::chrono::milliseconds() : espera);
    std::optional<TEsperaPeloServidor> janela;
    for (;;) {
        // An empty host means the server of this computer, which can be revived from here.
        if (conexao.Parametros.Host.isEmpty() && !conexao.Conectada() && !SaidaPedida) ReanimaServidorLocal();
        try {
            conexao.Conecta();
            return {};
        } catch (const TErroSql& erro) {
            const bool basta = prazo.hasExpired() || TConexao::Desistiu || SaidaPedida || EmVezPeriodica();
            // Only a failure to reach the server is worth repeating; a refusal returns at once.
            if (basta || erro.Falha() != TFalhaSql::Conexao) return erro;
        }
        // Created after the first failure, so a connection that opens straight away shows no
        // window.
        if (!janela) janela.emplace("Procurando o servidor de dados");
        try {
            TTrabalhoLongo::Respira();
        } catch (const TAborto&) {
            prazo.setRemainingTime(0);  // giving up the wait leads to the question
        }
        // Spares the processor and the server. In nine seconds this leaves room for about 45
        // attempts.
        QThread::msleep(MilissegundosEntreTentativas);
    }
}

/// While the server is silent, a window says so, and from it the user may give up.
std::shared_ptr<void> MostraEspera(bool armazena) {
    // Widgets may be used only in the application's main thread; elsewhere the wait goes on
    // without a window.
    if (!qApp || QThread::currentThread() != qApp->thread()) return {};
    // The window lasts as long as the caller keeps the pointer. While something is being stored,
    // it offers no cancel.
    return std::make_shared<TEsperaPeloServidor>("Aguardando a resposta do servidor de dados",
                                                 armazena ? TTrabalhoLongo::Inteiro : TTrabalhoLongo::Cancelavel);
}

/// Left alone, the question goes on trying, unless the server has refused: waiting does not mend that.
bool ContinuaTentando(const TErroSql& erro, const QString& titulo, const QString& final) {
    TConexao::Desistiu = false;  // now the answer decides
    // Nobody is asked once the program is closing; the answer is no.
    if (SaidaPedida) return false;
    const bool recusa = erro.Falha() == TFalhaSql::AcessoNegado || erro.Falha() == TFalhaSql::SemBanco;
    const QString texto =
        QString(", não foi possível conectar ao MySql com o retorno:\n") + erro.Retorno() + '\n' + final;
    return Pergunta({.Texto = texto, .Titulo = titulo, .Tempo = recusa ? 0 : 5});
}

}  // namespace

TTcDb* const TcDb = new TTcDb;

TTcDb::TTcDb() {
    Rede.AoConectar += [this] { ExigeMesmoBanco(Rede); };
    Rede.AoConectar += [this] { LeRelogio(Rede); };
    Rede.AoConectar += IdentificaSessao;
    Ocupacao = OcupacaoDaTrava;
    TConexao::AoDemorar = MostraEspera;
    // `Desconecta` has the same list, and a new connection must go into both.
    for (TConexao* conexao : {&Rede, &Local, &Tmp, &RedeTmp, &ArqCaptura}) {
        // False tells the connection that the user gave up. Once it is open again, the failures
        // that could not be recorded meanwhile are written.
        conexao->Retomador = [conexao] {
            if (!RetomaConexao(*conexao, "ExecutaSql")) return false;
            GravaFalhasPendentes();
            return true;
        };
        // Once open, the connection is entitled to the full wait the next time.
        conexao->AoConectar += [conexao] {
            if (conexao == abandonada) abandonada = nullptr;
        };
        conexao->AoDesfazer += [conexao](const TErroSql& erro) { RegistraFalhaSql(erro, *conexao); };
    }
    Cofre = {.EhSecreta = [](const QString& tabela, const QString& coluna) { return ColunaSecreta(tabela, coluna); },
             .Sela = [](const QString& claro) { return Selado(claro).Valor; },
             .Abre = [](const QString& guardado) { return LeSegredo(guardado); },
             .EhOculta = ColunaOculta};
}

TConexao& TTcDb::Conexao(TLocalTabela local) {
    switch (local) {
        case TLocalTabela::Local: return Local;
        case TLocalTabela::Tmp: return Tmp;
        case TLocalTabela::RedeTmp: return RedeTmp;
        case TLocalTabela::Rede: break;
    }
    // Placed after the switch so that a value outside the enumeration also gets a connection.
    return Rede;
}

void TTcDb::Desconecta() {
    for (TConexao* conexao : {&Rede, &Local, &Tmp, &RedeTmp, &ArqCaptura}) conexao->Desconecta();
}

void CopiaConexaoRede(TConexao& conexao) {
    // Only the settings are copied; the session, and any transaction in it, stays with `Rede`.
    conexao.Parametros = TcDb->Rede.Parametros;
}

QString Conecta(TConexao& conexao) {
    const auto erro = EsperaConexao(conexao, TcDb->EsperaPeloServidor);
    return erro ? erro->Retorno() : QString();
}

bool RetomaConexao(TConexao& conexao, const char* marca, const TSql& sintaxe) {
    if (UmaSoTentativa()) {
        conexao.Conecta();
        return true;
    }
    if (conexao.Conectada()) return true;
    // Each yes starts another full wait.
    while (const auto erro = EsperaConexao(conexao, TcDb->EsperaPeloServidor)) {
        const TParametrosConexao& parametros = conexao.Parametros;
        QString texto = "Database = " + parametros.Banco +
                        "\nHost Name = " + (parametros.Host.isEmpty() ? "localhost" : parametros.Host) + '\n';
        if (!sintaxe.Vazio()) texto += "Sintaxe = " + sintaxe.Texto() + '\n';
        texto += "Atenção !!! Devo continuar tentando ?";
        const bool continua = ContinuaTentando(*erro, QString("Importante (%1) !!!").arg(marca), texto);
        // A no makes the next wait for this connection a single attempt; a yes restores the usual
        // one.
        abandonada = continua ? nullptr : &conexao;
        if (!continua) return false;
    }
    return true;
}

bool GaranteConexao(TConexao& conexao, const char* marca, const TSql& sintaxe) {
    // The second call runs only after a no, and by then the connection is marked as abandoned: it
    // tries once and asks again without the long wait.
    return RetomaConexao(conexao, marca, sintaxe) || RetomaConexao(conexao, marca, sintaxe);
}

void Reconecta(TConexao& conexao) {
    if (UmaSoTentativa()) return conexao.Conecta();
    // With no waiting time there is one attempt per question, and the number shown counts them.
    for (int tentativa = 1; const auto erro = EsperaConexao(conexao, {}); ++tentativa) {
        const QString texto = QString("Atenção !!! Tentativa (%1) Devo continuar tentando ? ").arg(tentativa);
        // A request to quit also ends here, because it is answered with no.
        if (!ContinuaTentando(*erro, "Reconecta importante !!!", texto)) EncerraPrograma();
    }
}

}  // namespace torvic
