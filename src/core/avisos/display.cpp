#include "core/avisos/display.h"

#include <QBoxLayout>
#include <QScreen>

#include "core/avisos/pecas.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

constexpr int LarguraDaFigura = 59;
constexpr int MargemDoTexto = 16;

/// Background and letters.
std::pair<QColor, QColor> CoresDoPainel(const QColor& cor) {
    if (cor == Cores::Vermelho) return {Cores::Vinho, Cores::Branco};
    if (cor == Cores::Marinho || cor == Cores::Verde) return {cor, Cores::Branco};
    if (cor == Cores::Amarelo || cor == Cores::Branco) return {Cores::Preto, cor};
    return {Cores::Janela, cor};
}

int LarguraDaJanela(const TMensagem& mensagem, const QFontMetrics& fonte) {
    int largura = mensagem.Largura > 0 ? mensagem.Largura : LarguraDaFigura + 450;
    if (mensagem.Texto.size() < 80) {
        largura =
            mensagem.Largura > 0 ? mensagem.Largura + 20 : fonte.size(0, mensagem.Texto).width() + LarguraDaFigura + 64;
    }
    return std::max(largura, mensagem.Larga || mensagem.JanelaComum ? 600 : 300);
}

}  // namespace

TDisplayTorvic::TDisplayTorvic(const TMensagem& mensagem)
    : TForm(mensagem.Titulo, "DisplayTorvic"),
      status_(mensagem.Tipo == TTipoMensagem::Stop || mensagem.Tipo == TTipoMensagem::Liberado),
      segundos_(mensagem.Tempo) {
    Corpo()->setContentsMargins({});
    Corpo()->setSpacing(0);
    status_ ? MontaStatus(mensagem) : MontaMensagem(mensagem);
    Conecta(&relogio_, &QTimer::timeout, [this] { ContaSegundo(); });
}

void TDisplayTorvic::MontaMensagem(const TMensagem& mensagem) {
    setWindowFlags(Qt::Dialog);
    setWindowFlag(Qt::WindowStaysOnTopHint, !mensagem.JanelaComum);

    const auto [fundo, cor] = CoresDoPainel(mensagem.Cor);
    auto* figura = Figura(mensagem.Tipo == TTipoMensagem::Pergunta ? "interrogacao" : "exclamacao", 48);
    figura->setFixedWidth(LarguraDaFigura);
    auto* memo = TextoDeAviso(mensagem.Texto, fundo, cor, 11);
    auto* painel = new QWidget;
    DefineCor(painel, fundo);
    auto* linha = new QHBoxLayout(painel);
    linha->setContentsMargins(MargemDoTexto, MargemDoTexto, MargemDoTexto, MargemDoTexto);
    linha->setSpacing(MargemDoTexto / 2);
    linha->addWidget(figura);
    linha->addWidget(memo, 1);
    Corpo()->addWidget(painel, 1);

    if (mensagem.Tipo == TTipoMensagem::Ok) {
        btOk_ = Botao("OK", "ok", [this] { reject(); });
        MontaBotoes({btOk_});
    } else {
        btSim_ = Botao("&Sim", "sim", [this] { accept(); });
        auto* btNao = Botao("&Não", "nao", [this] { reject(); });
        MontaBotoes({btSim_, btNao});
        (mensagem.FocoNoSim ? btSim_ : btNao)->setFocus();
    }

    // The window grows with the text, which scrolls only when it would not fit the screen.
    const QSize tela = screen()->availableSize();
    const int largura = std::min(LarguraDaJanela(mensagem, memo->fontMetrics()), tela.width());
    const std::unique_ptr<QTextDocument> medida(memo->document()->clone());
    medida->setDefaultFont(memo->font());
    medida->setTextWidth(largura - LarguraDaFigura - MargemDoTexto * 5 / 2);
    memo->setFixedHeight(std::min(qCeil(medida->size().height()) + 2, tela.height() - 200));
    painel->setMinimumHeight(std::max(96, memo->height() + 2 * MargemDoTexto));
    setFixedSize(largura, minimumSizeHint().height());
    Centraliza(this, mensagem.Topo);
}

void TDisplayTorvic::MontaStatus(const TMensagem& mensagem) {
    auto* figura = Figura(mensagem.Tipo == TTipoMensagem::Stop ? "triste" : "feliz", 44);
    figura->setFixedSize(72, 58);
    auto* titulo = Faixa(mensagem.Titulo);
    titulo->setAlignment(Qt::AlignCenter);
    titulo->setWordWrap(true);
    DefineFonte(titulo, true, 12);
    DefineCor(titulo, mensagem.Cor, Cores::Branco);
    auto* topo = new QHBoxLayout;
    topo->addWidget(figura);
    topo->addWidget(titulo, 1);
    Corpo()->addLayout(topo);

    auto* memo = TextoDeAviso(mensagem.Texto, Cores::Branco, Cores::Texto, 11);
    memo->document()->setDocumentMargin(MargemDoTexto);
    Corpo()->addWidget(memo, 1);
    MontaBotoes({Botao("OK", "ok", [this] { reject(); })});
    // A long text gets a wider box, as tall as it needs.
    const int largura = mensagem.Texto.size() > 200 ? 620 : 405;
    const std::unique_ptr<QTextDocument> medida(memo->document()->clone());
    medida->setDefaultFont(memo->font());
    medida->setTextWidth(largura - 4);
    DefineTamanho(largura, std::max(255, qCeil(medida->size().height()) + 124));
    SemMoldura(this);
    Centraliza(this);
}

void TDisplayTorvic::MontaBotoes(const TItens& botoes) {
    auto* linha = new QHBoxLayout;
    linha->setContentsMargins(Margem, Margem, Margem, Margem);
    linha->setSpacing(12);
    linha->addStretch();
    for (const TItem& botao : botoes) {
        botao.Controle->setMinimumSize(segundos_ > 0 ? 130 : 100, 34);
        linha->addWidget(botao.Controle);
    }
    linha->addStretch();
    Corpo()->addLayout(linha);
}

TResposta TDisplayTorvic::Pergunta() {
    if (segundos_ > 0 && !status_) relogio_.start(1000);
    const bool sim = Executa();
    return status_ ? TResposta::Nenhuma : sim ? TResposta::Sim : TResposta::Nao;
}

bool TDisplayTorvic::Teclou(const TTecla& tecla) {
    if (!btSim_ || (tecla != Qt::Key_S && tecla != Qt::Key_N)) return false;
    done(tecla == Qt::Key_S ? Accepted : Rejected);
    return true;
}

void TDisplayTorvic::ContaSegundo() {
    QPushButton* botao = btSim_ ? btSim_ : btOk_;
    botao->setText(QString("%1 [%2 seg]").arg(btSim_ ? "&Sim" : "Ok").arg(--segundos_));
    botao->setFocus();
    if (segundos_ > 0) return;
    relogio_.stop();
    botao->click();
}

}  // namespace torvic
