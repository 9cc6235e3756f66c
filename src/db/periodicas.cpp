#include "db/periodicas.h"

#include <QPointer>
#include <QScopedValueRollback>
#include <QThread>
#include <memory>
#include <vector>

#include "base/erro.h"
#include "db/conexoes.h"
#include "db/encerramento.h"
#include "db/log.h"
#include "platform/sql/transacao.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

/// Never destroyed, so that a task may be a static object of any file.
std::vector<TTarefaPeriodica*>& Tarefas() {
    static auto* const tarefas = new std::vector<TTarefaPeriodica*>;
    return *tarefas;
}

/// What the running turn has put off; null between turns.
std::vector<TAcao>* adiadas = nullptr;

bool HoraImpropria() {
    return EmVezPeriodica() || TTransacao::AlgumaAberta() || TTrabalhoLongo::EmCurso() || SaidaPedida;
}

/// Tries the server from another thread, since a computer that is switched off takes seconds not to answer.
void Sonda(const TParametrosConexao& servidor, QObject* dono, std::function<void(bool respondeu)> aoSaber) {
    const auto respondeu = std::make_shared<bool>(false);
    QThread* sonda = QThread::create([servidor, respondeu] {
        try {
            TConexao(servidor).Conecta();
            *respondeu = true;
        } catch (const TErroSql&) {
            // That is the answer.
        }
    });
    QObject::connect(sonda, &QThread::finished, dono, [=] { Depois(dono, [=] { aoSaber(*respondeu); }); });
    QObject::connect(sonda, &QThread::finished, sonda, &QObject::deleteLater);
    sonda->start();
}

void Registra(const std::exception& erro) {
    GravaLog("Tarefa periódica", QString::fromUtf8(erro.what()));
}

/// True when `acao` ran to its end.
bool TentaEmSilencio(const TAcao& acao) {
    try {
        if (!Conecta(TcDb->Rede).isEmpty()) return false;
        acao();
        return true;
    } catch (const TAborto&) {
        // The task gave its turn up.
    } catch (const TErroSql& erro) {
        if (erro.Falha() != TFalhaSql::Conexao) Registra(erro);
    } catch (const std::exception& erro) {
        Registra(erro);
    }
    return false;
}

}  // namespace

TTarefaPeriodica::TTarefaPeriodica(std::chrono::milliseconds intervalo, TAcao acao) : acao_(std::move(acao)) {
    relogio_.setInterval(intervalo);
    Conecta(&relogio_, &QTimer::timeout, [this] { Bate(); });
    Tarefas().push_back(this);
}

TTarefaPeriodica::~TTarefaPeriodica() {
    std::erase(Tarefas(), this);
}

void TTarefaPeriodica::Bate() {
    if (ocupada_ || HoraImpropria()) return;
    if (TcDb->Rede.Parametros.Host.isEmpty()) return Executa();
    // Even a connection that looks open: a server that lost its power says no goodbye.
    ocupada_ = true;
    Sonda(TcDb->Rede.Parametros, &relogio_, [this](bool respondeu) {
        ocupada_ = false;
        if (respondeu && Ligada()) Executa();
    });
}

void TTarefaPeriodica::Executa() {
    // The turn may destroy its own task.
    const QPointer<QTimer> viva = &relogio_;
    ocupada_ = true;
    Protege([acao = acao_] { ExecutaVez(acao); });
    if (viva) ocupada_ = false;
}

void ParaTimers() {
    for (TTarefaPeriodica* tarefa : Tarefas()) tarefa->Para();
}

void ExecutaVez(const TAcao& acao) {
    if (HoraImpropria()) return;
    std::vector<TAcao> paraDepois;
    {
        const QScopedValueRollback vez(adiadas, &paraDepois);
        if (!TentaEmSilencio(acao)) return;
    }
    for (const TAcao& adiada : paraDepois) Protege(adiada);
}

void DepoisDaVez(TAcao acao) {
    if (!adiadas) return acao();
    adiadas->push_back(std::move(acao));
}

bool EmVezPeriodica() {
    return adiadas != nullptr;
}

}  // namespace torvic
