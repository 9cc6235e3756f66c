#include "platform/widgets/guarda.h"

#include <QApplication>
#include <QMessageBox>
#include <QScopedValueRollback>
#include <QTimer>

#include "base/erro.h"

namespace torvic {
namespace {

std::function<void(const QString&)> exibeErro;
bool soPintando = false;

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
    const QScopedValueRollback pintando(soPintando, true);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers |
                                    QEventLoop::X11ExcludeTimers);
}

TCursorEspera::TCursorEspera() {
    QApplication::setOverrideCursor(Qt::WaitCursor);
}

TCursorEspera::~TCursorEspera() {
    QApplication::restoreOverrideCursor();
}

}  // namespace torvic
