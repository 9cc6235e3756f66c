/*
 * Runs a chat window with one colleague: a poll every two seconds brings messages in, and the
 * typing box sends them out. Le() shows what is new and keeps its numbers in `porArquivar_`;
 * Arquiva() files them once `presente_` tells of a key or mouse press. Showing and filing are
 * separate, because a message on an unattended screen has not been read. Each change of the focus
 * window runs CedeAoCursor(), which lets the chat stay on top or not, and LeituraTimer() holds
 * reading back while the chat would cover the place in use.
 */
#include "activities/mensageiro/dialogo.h"

#include <QApplication>
#include <QWindow>

#include "activities/mensageiro/colegas.h"
#include "activities/mensageiro/distribuicao.h"
#include "activities/mensageiro/pecas.h"
#include "core/avisos/pecas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/janelas/mensageiro.h"
#include "core/janelas/telas.h"
#include "db/acesso/comandos.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

/// Whether `janela` hides the control or cell that gets the keys of `emUso`.
bool CobreOCursor(const QWidget& janela, const QWidget& emUso) {
    const QWidget* foco = emUso.focusWidget();
    if (!foco) return false;
    QRect lugar = foco->rect();
    if (const auto* grade = dynamic_cast<const TGrade*>(foco)) {
        // For a grid the place that matters is the current cell. Its rectangle is relative to the
        // viewport, so the mapping to the screen must start from there too.
        foco = grade->viewport();
        lugar = grade->visualRect(grade->CelulaAtual());
    }
    // Only the centre of the control or cell counts; a chat that overlaps just its edge does not
    // hide it.
    return janela.frameGeometry().contains(foco->mapToGlobal(lugar.center()));
}

}  // namespace

TRumbelDialogo* TRumbelDialogo::Abre(const QString& parceiro) {
    TRumbelDialogo* dialogo = Aberto(parceiro);
    if (!dialogo) dialogo = new TRumbelDialogo(parceiro);
    // Whoever opens the chat is there to read it, so what it shows next may be filed at once.
    dialogo->presente_ = true;
    dialogo->Mostra();
    // An open distribution panel keeps the focus.
    if (!dialogo->PainelAberto()) Foco(dialogo->MemoDigitacao);
    return dialogo;
}

TRumbelDialogo* TRumbelDialogo::Aberto(const QString& parceiro) {
    // Names are compared by their key, so that another spelling of the same nickname finds the
    // window already open instead of making a second one.
    for (TForm* form : FormsAbertos()) {
        auto* dialogo = dynamic_cast<TRumbelDialogo*>(form);
        if (dialogo && ChaveDoNome(dialogo->parceiro_) == ChaveDoNome(parceiro)) return dialogo;
    }
    return nullptr;
}

std::vector<qint64> TRumbelDialogo::Exibidos() {
    std::vector<qint64> recnos;
    for (TForm* form : FormsAbertos()) {
        if (const auto* dialogo = dynamic_cast<TRumbelDialogo*>(form))
            recnos.insert(recnos.end(), dialogo->porArquivar_.begin(), dialogo->porArquivar_.end());
    }
    return recnos;
}

TRumbelDialogo::TRumbelDialogo(const QString& parceiro)
    : TForm(PrimeiraMaiuscula(parceiro), "RumbelDialogo"),
      parceiro_(parceiro),
      PnDistribuir(new TPainelDistribuir(this, [this](const QStringList& nomes) { Envia(nomes); })) {
    setWindowFlag(Qt::WindowStaysOnTopHint);
    setAttribute(Qt::WA_ShowWithoutActivating);
    rich_->setObjectName("rich");
    rich_->setReadOnly(true);
    rich_->setFocusPolicy(Qt::ClickFocus);
    DefineCor(rich_, Cores::Branco, Cores::Preto);
    MemoDigitacao->setObjectName("MemoDigitacao");
    MemoDigitacao->setPlaceholderText("Escreva e tecle Enter");
    Monta({{Linha({{Coluna({rich_, MemoDigitacao}), 1}, {MontaPessoas(), 0}}), 1}});
    DefineTamanho(620, 470);
    Centraliza(this);

    Rodape()->Adiciona("&Enviar", "enviar", [this] { BtEnviarClick(); });
    const auto distribuir = [this] {
        Foco(MemoDigitacao);  // where the panel gives the focus back
        PnDistribuir->Abre();
    };
    Rodape()->Adiciona("&Distribuir", "rateio", distribuir, "Distribuir Mensagem");
    Rodape()->AdicionaSaida();
    AoTeclar(MemoDigitacao, [this](const TTecla& tecla) {
        if (tecla.Codigo == Qt::Key_Return) BtEnviarClick();
        return tecla.Codigo == Qt::Key_Return;
    });

    // The timer repeats: if something is being written when it fires, closing waits for a later
    // turn, 30 seconds on. Le() restarts it with each new message of a service account.
    tempoQuilar_.setInterval(std::chrono::seconds(30));
    Conecta(&tempoQuilar_, &QTimer::timeout, [this] {
        if (!Escrevendo()) close();
    });
    // Runs when the chat gets the focus, too, so that its messages appear at once and not only at
    // the next poll. With `this` as context, the connection ends with the window.
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this] {
        Depois(this, [this] {
            CedeAoCursor();
            if (isActiveWindow()) ExecutaVez([this] { LeituraTimer(); });
        });
    });
    // On the application, the filter sees the keys and clicks of every window of the program, not
    // just those of this chat.
    qApp->installEventFilter(this);
}

QWidget* TRumbelDialogo::MontaPessoas() {
    constexpr int Largura = 170;
    const TLinha outro =
        LeSql({"select foto,emailempresa,fonecelular,nome from vendedor where apelido=?", parceiro_}).Primeira();
    const auto dado = [](const QString& texto, const QString& falta, bool negrito = false) {
        QLabel* rotulo = Letreiro(PrimeiroPreenchido({texto, falta}), Cores::Texto, 0, negrito);
        rotulo->setAlignment(Qt::AlignCenter);
        rotulo->setWordWrap(true);
        rotulo->setFixedWidth(Largura);
        rotulo->setTextInteractionFlags(Qt::TextSelectableByMouse);
        return rotulo;
    };
    // An address has no blank to wrap at.
    QString email = outro["emailempresa"].Texto();
    if (fontMetrics().horizontalAdvance(email) > Largura) email.replace("@", "\n@");
    return Coluna({{Retrato(FotoOuPadrao(outro["foto"].Bytes(), "golfinho"), {Largura, 130}), 0},
                   dado(PrimeiraMaiuscula(outro["nome"].Texto()), "sem nome", true),
                   dado(email, "sem email"),
                   dado(outro["fonecelular"].Texto(), "sem celular"),
                   Mola(),
                   {Retrato(FotoDoUsuario(), {Largura, 90}), 0},
                   dado(PrimeiraMaiuscula(Variaveis.UsuarioAtivo), {}, true)});
}

// It calls Le() and not LeituraTimer(), so what waits is shown on opening without asking whether
// the chat covers another window.
void TRumbelDialogo::Mostrou() {
    leitura_.Liga();
    ExecutaVez([this] { Le(); });
}

void TRumbelDialogo::Fechando() {
    // This comes before anything is stopped: if it throws, the poll is still running.
    if (Escrevendo()) ExigeDescarte();
    leitura_.Para();
    tempoQuilar_.stop();
    // Without a press since the last poll nothing is filed here, and the messages stay unread in
    // `conversa`.
    ExecutaVez([this] { Arquiva(); });
}

bool TRumbelDialogo::eventFilter(QObject* alvo, QEvent* evento) {
    if (evento->type() == QEvent::KeyPress || evento->type() == QEvent::MouseButtonPress) presente_ = true;
    return TForm::eventFilter(alvo, evento);
}

/// A click on a blocked window, too, may bring that one up over the window that gets the keys.
void TRumbelDialogo::CedeAoCursor() {
    QWidget* emUso = QApplication::activeWindow();
    // A hidden chat has no place to give up, and without an active window the flag stays as it is.
    if (!emUso || !isVisible()) return;
    if (emUso == this) ultimo_ = this;
    // The flag is set on the window handle because QWidget::setWindowFlag() would hide the widget.
    windowHandle()->setFlag(Qt::WindowStaysOnTopHint, !CobreOutraEmUso());
}

bool TRumbelDialogo::CobreOutraEmUso() const {
    const QWidget* emUso = QApplication::activeWindow();
    if (emUso == this) return false;
    // Nor may it come under a click on the next title: that payment would be written to the colleague.
    if (emUso && !underMouse() && frameGeometry().contains(QCursor::pos())) return true;
    // The chat used last counts even when another window is active, but not when it is hidden,
    // minimised or already gone; `ultimo_` turns null by itself in that case.
    const bool outra = ultimo_ && ultimo_ != this && ultimo_->isVisible() && !ultimo_->isMinimized();
    return (emUso && CobreOCursor(*this, *emUso)) || (outra && CobreOCursor(*this, *ultimo_));
}

bool TRumbelDialogo::Escrevendo() const {
    return !Apara(MemoDigitacao->Texto()).isEmpty();
}

void TRumbelDialogo::BtEnviarClick() {
    if (Escrevendo()) Envia({parceiro_});
    Foco(MemoDigitacao);
}

void TRumbelDialogo::Envia(const QStringList& destinatarios) {
    // An exception here leaves the typed text in place, since the box is cleared only at the end.
    TRecado recado = EnviaRecado(MemoDigitacao->Texto(), destinatarios);
    // A distribution may leave out the one whose chat shows it.
    if (!destinatarios.contains(parceiro_, Qt::CaseInsensitive))
        recado.Texto.prepend("Para " + destinatarios.join(", ") + ":\n");
    Exibe(recado, Cores::Azul);
    MemoDigitacao->Limpa();
}

void TRumbelDialogo::LeituraTimer() {
    if (!CobreOutraEmUso()) Le();
}

void TRumbelDialogo::Le() {
    std::vector<qint64> lidos;
    bool novidade = false;
    for (const TRecado& recado : RecadosNaoLidos(parceiro_)) {
        lidos.push_back(recado.Recno);
        // Messages shown but not filed come back at each poll. If 7 and 8 are on show and the poll
        // brings 7, 8 and 9, only 9 is added.
        if (std::ranges::count(porArquivar_, recado.Recno)) continue;
        Exibe(recado, Cores::Vermelho);
        novidade = true;
    }
    // The list is replaced, not extended, so numbers that have been filed elsewhere in the
    // meantime drop out.
    porArquivar_ = lidos;
    if (novidade) {
        if (EhContaDeServico(parceiro_)) tempoQuilar_.start();
        windowHandle()->setFlag(Qt::WindowStaysOnTopHint);
        MostraSemAtivar(*this);
        TocaMidia(CaminhoPrograma("som2.wav"));
    }
    Arquiva();
}

void TRumbelDialogo::Arquiva() {
    if (!presente_) return;
    // If filing throws, the list and `presente_` stay as they are, and the next poll tries again.
    if (!porArquivar_.empty()) ArquivaRecados(porArquivar_);
    porArquivar_.clear();
    // It is reset even when there was nothing to file: a press counts for one poll only, not for a
    // message that comes later.
    presente_ = false;
}

void TRumbelDialogo::Exibe(const TRecado& recado, const QColor& cor) {
    QTextCharFormat cabecalho;
    cabecalho.setFontWeight(QFont::Bold);
    cabecalho.setForeground(cor);
    // A cursor of its own, moved to the end, so that text goes there wherever the reader has
    // clicked or selected.
    QTextCursor cursor(rich_->document());
    cursor.movePosition(QTextCursor::End);
    cursor.insertText(" " + PrimeiraMaiuscula(recado.Remetente) + " [ Escreve em " + Texto(recado.Enviado) + " ]\n",
                      cabecalho);
    // The plain format is given expressly, or the text would take on the bold and the colour of
    // the heading.
    cursor.insertText(recado.Texto + "\n \n", QTextCharFormat());
    rich_->setTextCursor(cursor);
}

}  // namespace torvic
