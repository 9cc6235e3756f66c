#include "core/avisos/display.h"

#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>

#include "core/avisos/pecas.h"
#include "platform/widgets/ajuste.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

const char* IconeDe(const TMensagem& mensagem) {
    switch (mensagem.Tipo) {
        case TTipoMensagem::Pergunta:
        case TTipoMensagem::SimNaoVoltar: return "interrogacao";
        case TTipoMensagem::ErroSimNao: return "exclamacao";
        case TTipoMensagem::Stop: return "erro";
        case TTipoMensagem::Liberado: return "sucesso";
        case TTipoMensagem::Ok: break;
    }
    if (mensagem.Cor == Cores::Verde) return "sucesso";
    return mensagem.Cor == Cores::Marinho || mensagem.Cor == Cores::Branco ? "informacao" : "exclamacao";
}

/// Other news may say what is still to be done: a slip to be changed at the bank, for example.
bool BoaNoticia(const TMensagem& mensagem) {
    return IconeDe(mensagem) == std::string_view("sucesso");
}

bool DeSituacao(const TMensagem& mensagem) {
    return mensagem.Tipo == TTipoMensagem::Stop || mensagem.Tipo == TTipoMensagem::Liberado;
}

/// Opens a row for a text, or looks up the name that is to go there.
bool AbreCampo(const TTecla& tecla) {
    return tecla == Qt::Key_Insert || tecla == (Qt::CTRL | Qt::Key_N) ||
           (tecla.Codigo >= Qt::Key_F3 && tecla.Codigo <= Qt::Key_F6);
}

/// Ends a text, and goes on to the next field.
bool PassaAdiante(const TTecla& tecla) {
    return tecla.Codigo == Qt::Key_Return || tecla.Codigo == Qt::Key_Tab;
}

bool EscolheBotao(const TTecla& tecla) {
    return (tecla.Codigo >= Qt::Key_Left && tecla.Codigo <= Qt::Key_Down) || tecla.Codigo == Qt::Key_Tab ||
           tecla.Codigo == Qt::Key_Backtab;
}

int LarguraDaJanela(const TMensagem& mensagem, const QFontMetrics& fonte) {
    int largura = mensagem.Largura > 0 ? mensagem.Largura : mensagem.Texto.size() > 300 ? 640 : 520;
    if (mensagem.Texto.size() < 80) {
        largura =
            20 + (mensagem.Largura > 0 ? mensagem.Largura : fonte.size(0, mensagem.Texto).width() + BordasDoAviso);
    }
    return std::max(largura, mensagem.Larga || mensagem.JanelaComum ? 600 : 360);
}

}  // namespace

TDisplayTorvic::TDisplayTorvic(const TMensagem& mensagem)
    : TForm(mensagem.Titulo, "DisplayTorvic"),
      resposta_(DeSituacao(mensagem) || mensagem.Tipo == TTipoMensagem::SimNaoVoltar ? TResposta::Nenhuma
                                                                                     : TResposta::Nao),
      segundos_(DeSituacao(mensagem) ? 0 : mensagem.Tempo),
      leituraMinima_(BoaNoticia(mensagem) ? 0 : Repouso),
      olhosNoPapel_(mensagem.SobreODigitado ? EntreDoisCampos : 0) {
    setWindowFlags(Qt::Dialog);
    setWindowFlag(Qt::WindowStaysOnTopHint, !mensagem.JanelaComum);
    auto* memo = TextoDeAviso(mensagem.Texto);
    Corpo()->setContentsMargins({});
    Corpo()->addWidget(PainelDeAviso(Figura(IconeDe(mensagem), 48), mensagem.Cor, memo));
    MontaBotoes(mensagem);
    qApp->installEventFilter(this);
    Conecta(&relogio_, &QTimer::timeout, [this] { ContaSegundo(); });

    // The window grows with the text, which scrolls only when it would not fit the screen.
    const QSize tela = TamanhoMaximo(this);
    const int largura = std::min(LarguraDaJanela(mensagem, memo->fontMetrics()), tela.width());
    const std::unique_ptr<QTextDocument> medida(memo->document()->clone());
    medida->setDefaultFont(memo->font());
    medida->setTextWidth(largura - BordasDoAviso);
    memo->setFixedHeight(std::min(qCeil(medida->size().height()) + 2, tela.height() - 120));
    setFixedSize(largura, std::max(memo->height(), 64) + 32 + Rodape()->heightForWidth(largura));
    Centraliza(this, mensagem.Topo);
}

void TDisplayTorvic::MontaBotoes(const TMensagem& mensagem) {
    const auto botao = [this](const char* rotulo, const char* icone, TResposta resposta) {
        QPushButton* novo = Rodape()->Adiciona(rotulo, icone, [this, resposta] { Responde(resposta); });
        novo->setMinimumSize(segundos_ > 0 ? 130 : 100, 32);
        return novo;
    };
    if (mensagem.Tipo == TTipoMensagem::Ok || DeSituacao(mensagem)) {
        BtOk = botao("OK", "ok", resposta_);
        return;
    }
    BtSim = botao("&Sim", "sim", TResposta::Sim);
    QPushButton* btNao = botao("&Não", "nao", TResposta::Nao);
    if (mensagem.Tipo == TTipoMensagem::SimNaoVoltar) botao("&Voltar", "cancelar", TResposta::Nenhuma);
    (mensagem.FocoNoSim ? BtSim : btNao)->setFocus();
}

void TDisplayTorvic::Responde(TResposta resposta) {
    resposta_ = resposta;
    done(resposta == TResposta::Sim ? Accepted : Rejected);
}

TResposta TDisplayTorvic::Pergunta() {
    if (segundos_ > 0) relogio_.start(1000);
    Executa();
    return resposta_;
}

/// A message can open while somebody types on, or under the second press of a double click. What belongs to the text or
/// to the click before is no answer: the hand must rest first. What the program sends by itself bears no time.
bool TDisplayTorvic::eventFilter(QObject* alvo, QEvent* evento) {
    if (!alvo->isWidgetType() || static_cast<QWidget*>(alvo)->window() != this) return false;
    const auto tipo = evento->type();
    if (tipo == QEvent::WindowActivate) leitura_.setRemainingTime(leituraMinima_);
    const bool aperto =
        tipo == QEvent::KeyPress || tipo == QEvent::MouseButtonPress || tipo == QEvent::MouseButtonDblClick;
    if (!aperto || static_cast<QInputEvent*>(evento)->timestamp() == 0) return false;
    if (tipo != QEvent::KeyPress) return !leitura_.hasExpired();
    const auto& apertada = static_cast<QKeyEvent&>(*evento);
    return !EhParaAMensagem({.Codigo = apertada.key(),
                             .Modificadores = apertada.modifiers(),
                             .Texto = apertada.text(),
                             .Controle = static_cast<QWidget*>(alvo)});
}

bool TDisplayTorvic::EhParaAMensagem(const TTecla& tecla) {
    // Alt + S clicks on Sim, and ends a title in the window below.
    const bool comanda = tecla.Comanda() && std::exchange(escreveu_, false);
    // An answer given too soon may be given again at once.
    const bool responde = BtSim && (tecla.Codigo == Qt::Key_S || tecla.Codigo == Qt::Key_N);
    const bool escreve = AbreCampo(tecla) || (!responde && tecla.Escreve());
    // Whoever is at a text has not seen the message, however long it stands there: the blank after the first word, or
    // the Enter that chooses a name, would close it, and what follows would go into the record below. Nor has she after
    // comparing the text with her paper, for however long, before its Enter. Nor after an answer that was given too
    // soon: the Esc that is to leave the window below would say No, and the next client's agreement become this one's.
    const bool doTexto = noTexto_ && (escreve || PassaAdiante(tecla) || tecla == Qt::Key_Escape);
    noTexto_ = escreve || responde;
    const bool descansada = leitura_.hasExpired() && olhosNoPapel_.hasExpired() && !doTexto;
    // The buttons stand side by side, so Down goes to the next row of the list below. It would leave the Enter there on
    // Sim.
    const bool mudaDeLinha =
        qobject_cast<QPushButton*>(tecla.Controle) && (tecla.Codigo == Qt::Key_Up || tecla.Codigo == Qt::Key_Down);
    if (descansada && !mudaDeLinha && !comanda && (!escreve || tecla.Codigo == Qt::Key_Space)) return true;
    // The Enter after a lost Tab is meant for another button than the one that it would press. Several in a row, after
    // a text, pass the next fields.
    if (EscolheBotao(tecla) || (escreveu_ && PassaAdiante(tecla))) leitura_.setRemainingTime(Repouso);
    if (escreve || comanda) olhosNoPapel_.setRemainingTime(EntreDoisCampos);
    escreveu_ |= noTexto_ && !tecla.Comanda();
    return false;
}

bool TDisplayTorvic::Teclou(const TTecla& tecla) {
    auto* botao = qobject_cast<QPushButton*>(tecla.Controle);
    if (botao && tecla == Qt::Key_Space) {
        botao->click();  // Qt waits for its release, and the key pressed by then is lost: 1500 became 500 below
        return true;
    }
    if (!BtSim || (tecla != Qt::Key_S && tecla != Qt::Key_N)) return false;
    Responde(tecla == Qt::Key_S ? TResposta::Sim : TResposta::Nao);
    return true;
}

void TDisplayTorvic::ContaSegundo() {
    constexpr int UltimoMinuto = 60;
    if (--segundos_ >= UltimoMinuto) return;
    QPushButton* botao = BtSim ? BtSim : BtOk;
    botao->setText(QString("%1 [%2 seg]").arg(BtSim ? "&Sim" : "Ok").arg(segundos_));
    botao->setFocus();
    if (segundos_ > 0) return;
    relogio_.stop();
    if (BtSim) resposta_ = TResposta::Sim;
    FechaPronta();
}

}  // namespace torvic
