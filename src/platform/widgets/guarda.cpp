#include "platform/widgets/guarda.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QMessageBox>
#include <QScopedValueRollback>
#include <QThread>
#include <QTimer>

#include "base/erro.h"
#include "platform/sql/conexao.h"

namespace torvic {
namespace {

std::function<void(const QString&)> exibeErro;
bool soPintando = false;
quint64 tratadoresIniciados = 0;

/// A handler that is running.
struct TTratamento {
    static inline TTratamento* Atual = nullptr;

    TTratamento() {
        if (!EhParteDoExterno()) TConexao::Desistiu = TConexao::Consumado = false;
    }
    ~TTratamento() {
        if (!EhParteDoExterno()) {
            TConexao::Desistiu = false;
            TConexao::Consumado = ConsumadoAntes;
        }
        Atual = Externo;
        for (const TAcao& acao : NoFim) acao();
    }

    TTratamento* const Externo = std::exchange(Atual, this);
    const quint64 Numero = ++tratadoresIniciados;
    /// Each modal window has a loop of its own, in which the user gives new commands.
    const int Laco = QThread::currentThread()->loopLevel();
    const bool ConsumadoAntes = Externo && TConexao::Consumado;
    std::vector<TAcao> NoFim;

private:
    /// Called by a signal in the middle of a command.
    bool EhParteDoExterno() const { return Externo && Externo->Laco == Laco; }
};

void ProcessaSemTimers(QEventLoop::ProcessEventsFlags opcoes) {
    const QScopedValueRollback pintando(soPintando, true);
    QCoreApplication::processEvents(opcoes | QEventLoop::ExcludeSocketNotifiers | QEventLoop::X11ExcludeTimers);
}

void MostraErro(const QString& texto) noexcept {
    try {
        if (exibeErro) {
            exibeErro(texto);
        } else {
            QMessageBox caixa(QMessageBox::Critical, "Erro", texto, QMessageBox::Ok);
            caixa.setTextFormat(Qt::PlainText);
            caixa.exec();
        }
    } catch (...) {
        qWarning("%s", qUtf8Printable(texto));
    }
}

}  // namespace

bool Protege(const TAcao& acao) noexcept {
    TTratamento tratamento;
    try {
        if (acao) acao();
        return true;
    } catch (const TAborto&) {
        // Whoever aborts has already told the user why.
    } catch (const std::exception& erro) {
        MostraErro(QString::fromUtf8(erro.what()));
    } catch (...) {
        MostraErro("Erro inesperado.");
    }
    return false;
}

void DefineExibicaoDeErros(std::function<void(const QString&)> exibe) {
    exibeErro = std::move(exibe);
}

void Depois(QObject* dono, TAcao acao) {
    QTimer::singleShot(0, dono, [dono, acao = std::move(acao)] {
        // Qt posts a wait of 0 as an event, which `AtualizaTela` delivers; a real timer it leaves alone.
        if (soPintando) return QTimer::singleShot(1, dono, [acao] { Protege(acao); });
        Protege(acao);
    });
}

void AtualizaTela() {
    ProcessaSemTimers(QEventLoop::ExcludeUserInputEvents);
}

void detalhe::AtualizaTelaComEntrada() {
    // On X11, the input that `AtualizaTela` set aside is looked at again only when something wakes the dispatcher.
    QAbstractEventDispatcher::instance()->wakeUp();
    ProcessaSemTimers(QEventLoop::AllEvents);
}

quint64 detalhe::TratadoresIniciados() {
    return tratadoresIniciados;
}

bool detalhe::AdiaSeTratando(quint64 iniciados, TAcao acao) {
    if (!TTratamento::Atual || TTratamento::Atual->Numero <= iniciados) return false;
    TTratamento::Atual->NoFim.push_back(std::move(acao));
    return true;
}

TCursorEspera::TCursorEspera() {
    QApplication::setOverrideCursor(Qt::WaitCursor);
}

TCursorEspera::~TCursorEspera() {
    QApplication::restoreOverrideCursor();
}

}  // namespace torvic
