/*
 * Answers modal windows while the test's own call is still blocked inside them. One event filter
 * on the application schedules a check whenever a window shows or hides; the check passes the
 * active modal window to the current robot, which tries the first announced answer, then the
 * tolerated texts, then the catch-all. A served window that is still visible afterwards is hidden,
 * so a blocked call returns even after a failure.
 */
#include "support/robo.h"

#include <QApplication>
#include <QDialog>
#include <QFileDialog>
#include <QLineEdit>
#include <QPointer>
#include <QTimer>

#include "base/erro.h"

namespace torvic {
namespace {

TRobo* roboAtual = nullptr;

}  // namespace

class TRobo::TVigia : public QObject {
public:
    TVigia() : QObject(qApp) { qApp->installEventFilter(this); }

    bool eventFilter(QObject* alvo, QEvent* evento) override {
        if ((evento->type() == QEvent::Show || evento->type() == QEvent::Hide) && alvo->isWindowType()) {
            // A timer of its own for each, since one that is being served does not fire in a nested loop.
            QTimer::singleShot(1, this, [this] { Verifica(); });
        }
        return false;
    }

private:
    void Verifica() {
        // Guarded, since the action may destroy the window before it is looked at again below.
        const QPointer<QWidget> janela = QApplication::activeModalWidget();
        // An action can run a nested event loop and bring this method back in; a window already
        // being served is then left to the outer call.
        if (!janela || emAtendimento_.contains(janela)) return;
        if (roboAtual && roboAtual->descansa_) return Ativa(*janela);
        emAtendimento_ << janela;
        Ativa(*janela);
        try {
            if (!roboAtual || !roboAtual->Atende(*janela)) {
                ADD_FAILURE() << "Unexpected window: " << TextoDaJanela(*janela).toStdString();
            }
        } catch (const TAborto&) {
            ADD_FAILURE() << "The robot's action was aborted";
        } catch (const std::exception& erro) {
            ADD_FAILURE() << "The robot's action threw: " << erro.what();
        }
        if (janela && janela->isVisible()) janela->hide();  // ends its loop even if it refuses to close
        emAtendimento_.removeLast();
    }

    QList<QPointer<QWidget>> emAtendimento_;
};

void TRobo::Instala() {
    new TVigia;
}

// Robots nest like a stack: the newest one answers, and its destructor puts the previous one back,
// so they must be destroyed in reverse order.
TRobo::TRobo() : anterior_(std::exchange(roboAtual, this)) {}

TRobo::~TRobo() {
    roboAtual = anterior_;
    for (const TEsperada& esperada : esperadas_) {
        ADD_FAILURE() << "A window never opened: " << esperada.Descricao.toStdString();
    }
}

TRobo& TRobo::Responde(const QString& trecho, const QString& botao) {
    return Janela(trecho, [botao](QWidget& janela) { Clica(janela, botao); });
}

TRobo& TRobo::OkComTodos(const QStringList& trechos) {
    const auto confere = [trechos](QWidget& janela) {
        const QString texto = TextoDaJanela(janela);
        return std::ranges::all_of(trechos, [&](const QString& trecho) { return texto.contains(trecho); });
    };
    esperadas_.push_back({trechos.join(" + "), confere, [](QWidget& janela) { Clica(janela, "OK"); }});
    return *this;
}

TRobo& TRobo::Janela(const QString& trecho, std::function<void(QWidget&)> acao) {
    esperadas_.push_back(
        {trecho, [trecho](QWidget& janela) { return TextoDaJanela(janela).contains(trecho); }, std::move(acao)});
    return *this;
}

TRobo& TRobo::Arquivo(const QString& caminho) {
    return Janela<QFileDialog>([caminho](QFileDialog& dialogo) {
        dialogo.setOption(QFileDialog::DontConfirmOverwrite);
        dialogo.findChild<QLineEdit*>("fileNameEdit")->setText(caminho);
        // accept() is protected in QFileDialog but public in QDialog; the call is virtual and
        // still runs the file dialog's version.
        static_cast<QDialog&>(dialogo).accept();
    });
}

TRobo& TRobo::Tolera(const QString& trecho) {
    toleradas_ << trecho;
    return *this;
}

bool TRobo::Atende(QWidget& janela) {
    const QString texto = TextoDaJanela(janela);
    vistas_ << texto;
    if (!esperadas_.empty() && esperadas_.front().Confere(janela)) {
        // Taken off the queue before the action runs, since windows that it opens are matched
        // against the next one announced.
        const auto acao = std::move(esperadas_.front().Acao);
        esperadas_.pop_front();
        acao(janela);
        return true;
    }
    if (std::ranges::none_of(toleradas_, [&](const QString& trecho) { return texto.contains(trecho); })) {
        if (outras_) outras_(janela);
        return bool(outras_);
    }
    Clica(janela, BotaoDe(janela, "OK") ? "OK" : "Não");  // a tolerated question is declined
    return true;
}

}  // namespace torvic
