#include "platform/widgets/progresso/trabalho_longo.h"

#include <QApplication>
#include <QBoxLayout>
#include <QDeadlineTimer>
#include <QKeyEvent>
#include <QTime>
#include <QWindow>

#include "base/erro.h"
#include "platform/sql/conexao.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {
namespace {

using namespace std::chrono_literals;

constexpr auto EsperaPelaJanela = 300ms;
/// Where somebody types on, and it would lose what comes.
constexpr auto EsperaDeQuemDigita = 2s;
constexpr auto EntrePinturas = 40ms;
constexpr int PassosDoGauge = 1000;

int trechosSemCancelar = 0;

class TJanelaDoTrabalho : public TForm {
public:
    TJanelaDoTrabalho(const QString& titulo, bool cancelavel) : TForm(titulo, "TrabalhoLongo") {
        if (cancelavel) Mostrador.Cancelar = Rodape()->Adiciona("Cancelar", "cancelar", {}, "Cancelar (Esc)");
        setWindowFlags(Qt::Dialog);
        setAttribute(Qt::WA_ShowWithoutActivating);
        Mostrador.Texto->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        Corpo()->setContentsMargins(16, 14, 16, 14);
        Monta({Linha({Figura("relogio", 44), Coluna({Mostrador.Texto, Mostrador.Gauge})})});
        setFixedSize(483, sizeHint().height());
    }

    TMostrador Mostrador{new TGauge, Legenda()};
};

}  // namespace

/// One piece of work. While it lets events through, it is also the filter that keeps the user's from the windows.
class TTrabalhoLongo::TEstado : public QObject {
public:
    /// The innermost work in course.
    static inline TEstado* Atual = nullptr;

    TEstado(const QString& titulo, const TMostrador& mostrador, TModo modo)
        : Texto(titulo), titulo_(titulo), mostrador_(mostrador) {
        if (modo == Inteiro) inteiro_.emplace();
        relogio_.start();
        if (!externo_) TConexao::EnquantoEspera = [] { return Atual->Atende(); };
        if (mostrador.Gauge) {
            Adota(mostrador);
        } else if (!externo_) {
            proximaPintura_.setRemainingTime(mostrador.AoPerderComando ? EsperaDeQuemDigita : EsperaPelaJanela);
        }
    }

    ~TEstado() override {
        if (mostrador_.Gauge) {
            // Keys pressed meanwhile are spent here, or they would answer the message that tells how the work ended.
            Pinta();
            mostrador_.Gauge->resetFormat();
            if (mostrador_.Cancelar) {
                mostrador_.Cancelar->setDown(false);
                mostrador_.Cancelar->setEnabled(cancelarHabilitado_);
            }
        }
        if (janela_) janela_->FechaPronta();
        Atual = externo_;
        if (!externo_) TConexao::EnquantoEspera = nullptr;
    }

    /// Paints and listens, if it is time to. True when the work is to stop.
    bool Atende() {
        if (raiz_.proximaPintura_.hasExpired() && !raiz_.pintando_) {
            if (!raiz_.mostrador_.Gauge && !mostrador_.Gauge) raiz_.AbreJanela();
            Pinta();
        }
        return raiz_.cancelado_ && trechosSemCancelar == 0;
    }

    bool Cancelado() const { return raiz_.cancelado_; }
    QWidget* Janela() const { return raiz_.janela_.get(); }

    const QWidget* const Modal = QApplication::activeModalWidget();
    QString Texto;
    int Posicao = 0;

private:
    void Adota(const TMostrador& mostrador) {
        mostrador_ = mostrador;
        espera_.emplace();
        if (mostrador.Cancelar) {
            cancelarHabilitado_ = !mostrador.Cancelar->testAttribute(Qt::WA_ForceDisabled);
            mostrador.Cancelar->setEnabled(true);
        }
        mostrador.Gauge->Inicia(PassosDoGauge);
    }

    void AbreJanela() {
        janela_ = std::make_unique<TJanelaDoTrabalho>(titulo_, !inteiro_);
        janela_->Mostrador.AoPerderComando = mostrador_.AoPerderComando;
        // One struck before it is on screen was to leave the window below, and would give up the save before it.
        janela_->Mostrador.EscCancela = false;
        Adota(janela_->Mostrador);
        if (const QWidget* ativa = QApplication::activeWindow()) {
            janela_->winId();
            janela_->windowHandle()->setTransientParent(ativa->windowHandle());  // which so stays below it
        }
        janela_->show();
    }

    void Pinta() {
        raiz_.pintando_ = true;
        qApp->installEventFilter(this);
        for (TEstado* trabalho = this; trabalho; trabalho = trabalho->externo_) trabalho->Mostra();
        detalhe::AtualizaTelaComEntrada();
        qApp->removeEventFilter(this);
        if (raiz_.janela_) raiz_.mostrador_.EscCancela = true;
        raiz_.pintando_ = false;
        raiz_.proximaPintura_.setRemainingTime(EntrePinturas);
    }

    void Mostra() const {
        if (!mostrador_.Gauge) return;
        // One large step keeps the gauge still for many seconds, so it also counts the time.
        mostrador_.Gauge->setFormat("%p%  -  " + QTime(0, 0).addMSecs(relogio_.elapsed()).toString("HH:mm:ss"));
        mostrador_.Gauge->DefinePosicao(Posicao);
        if (QLabel* legenda = mostrador_.Texto) {
            const QString texto = raiz_.cancelado_ ? "Cancelando..." : Texto;
            legenda->setText(legenda->fontMetrics().elidedText(texto, Qt::ElideMiddle, legenda->width()));
        }
    }

    /// Input is stopped at the native window, before it can move the focus.
    bool eventFilter(QObject* alvo, QEvent* evento) override {
        if (evento->type() == QEvent::FocusIn && alvo->isWindowType()) FicaPorCima(alvo);
        const bool fecha = evento->type() == QEvent::Close && evento->spontaneous();
        if (!fecha && !evento->isInputEvent()) return false;
        for (TEstado* trabalho = this; trabalho; trabalho = trabalho->externo_) {
            if (trabalho->PedeCancelamento(alvo, *evento)) raiz_.cancelado_ = true;
            if (trabalho->mostrador_.AoPerderComando && trabalho->Perde(alvo, *evento))
                trabalho->mostrador_.AoPerderComando();
        }
        evento->setAccepted(!fecha);  // an accepted key is no shortcut, and a refused close leaves the window open
        return true;
    }

    /// A window that is brought forward, and would obey nothing, must not hide why.
    void FicaPorCima(const QObject* ativada) const {
        const TEstado* visivel = this;
        while (visivel && !visivel->mostrador_.Gauge) visivel = visivel->externo_;
        if (!visivel) return;
        QWidget* janela = visivel->mostrador_.Gauge->window();
        if (janela->windowHandle() == ativada) return;
        // Once the other one's activation is over.
        const auto volta = [janela, ativa = !visivel->janela_] {
            janela->raise();
            if (ativa) janela->activateWindow();
        };
        QMetaObject::invokeMethod(janela, volta, Qt::QueuedConnection);
    }

    /// After an arrow or a click that went nowhere, what is typed next would go to the title that was left.
    bool Perde(const QObject* alvo, const QEvent& evento) const {
        if (evento.type() == QEvent::MouseButtonPress)
            return !mostrador_.Gauge || alvo != mostrador_.Gauge->window()->windowHandle();
        if (evento.type() != QEvent::KeyPress) return false;
        const int tecla = static_cast<const QKeyEvent&>(evento).key();
        if (tecla == Qt::Key_Escape) return janela_ && !mostrador_.EscCancela;
        return tecla < Qt::Key_Shift || tecla > Qt::Key_ScrollLock;
    }

    bool PedeCancelamento(const QObject* alvo, const QEvent& evento) const {
        QAbstractButton* botao = mostrador_.Cancelar;
        if (!botao) return false;
        const bool naJanela = alvo == botao->window()->windowHandle();
        const auto noBotao = [&] {
            const QPoint ponto = static_cast<const QMouseEvent&>(evento).position().toPoint();
            return naJanela && botao->isVisible() && botao->rect().contains(botao->mapFrom(botao->window(), ponto));
        };
        switch (evento.type()) {
            case QEvent::Close: return naJanela;
            case QEvent::KeyPress:
                return mostrador_.EscCancela && static_cast<const QKeyEvent&>(evento).key() == Qt::Key_Escape;
            case QEvent::MouseButtonPress: botao->setDown(noBotao()); return false;
            case QEvent::MouseButtonRelease: {
                const bool clicou = botao->isDown() && noBotao();
                botao->setDown(false);
                return clicou;
            }
            default: return false;
        }
    }

    TEstado* const externo_ = std::exchange(Atual, this);
    TEstado& raiz_ = externo_ ? externo_->raiz_ : *this;
    const QString titulo_;
    TMostrador mostrador_;
    std::unique_ptr<TJanelaDoTrabalho> janela_;
    std::optional<TCursorEspera> espera_;
    std::optional<TSemCancelar> inteiro_;
    QElapsedTimer relogio_;
    bool cancelarHabilitado_ = false;

    // Only the outermost work's count.
    QDeadlineTimer proximaPintura_;
    bool pintando_ = false;
    bool cancelado_ = false;
};

TTrabalhoLongo::TTrabalhoLongo(const QString& titulo, TModo modo, std::function<void()> aoPerderComando)
    : estado_(std::make_unique<TEstado>(titulo, TMostrador{.AoPerderComando = std::move(aoPerderComando)}, modo)) {}

TTrabalhoLongo::TTrabalhoLongo(const TMostrador& mostrador)
    : estado_(std::make_unique<TEstado>(QString(), mostrador, Cancelavel)) {}

TTrabalhoLongo::~TTrabalhoLongo() = default;

void TTrabalhoLongo::Etapa(const QString& texto) {
    estado_->Texto = texto;
    Respira();
}

void TTrabalhoLongo::Avanca(qint64 feito, qint64 total) {
    if (total > 0) estado_->Posicao = static_cast<int>(std::clamp<qint64>(feito, 0, total) * PassosDoGauge / total);
    Respira();
}

std::function<void(qint64, qint64)> TTrabalhoLongo::Andamento() {
    return [this](qint64 feito, qint64 total) { Avanca(feito, total); };
}

bool TTrabalhoLongo::Cancelado() const {
    return estado_->Cancelado();
}

void TTrabalhoLongo::Respira() {
    if (TEstado::Atual && TEstado::Atual->Atende()) Aborta();
}

bool TTrabalhoLongo::EmCurso() {
    return TEstado::Atual;
}

bool TTrabalhoLongo::TomaEntrada() {
    return EmCurso() && TEstado::Atual->Modal == QApplication::activeModalWidget();
}

TTrabalhoLongo::TRecolhido::TRecolhido() : janela_(TEstado::Atual ? TEstado::Atual->Janela() : nullptr) {
    if (janela_) janela_->hide();
}

TTrabalhoLongo::TRecolhido::~TRecolhido() {
    if (janela_) janela_->show();
}

TTrabalhoLongo::TSemCancelar::TSemCancelar() {
    ++trechosSemCancelar;
}

TTrabalhoLongo::TSemCancelar::~TSemCancelar() {
    --trechosSemCancelar;
}

}  // namespace torvic
