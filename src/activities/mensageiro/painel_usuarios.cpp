/*
 * Keeps a narrow window of colleagues at the right edge of the screen and watches for incoming
 * messages. Mostrou starts three timers and Fechando stops them: one renews the session, one looks
 * for a waiting sender, one rebuilds the list. MontaX rebuilds that list whole, and each item
 * carries the nickname under PapelDoApelido, by which NoDe, VerificaMensagem and TreeDblClick find
 * the person again. CedeAoModal minimises the window when a modal one needs its place and brings
 * it back afterwards.
 */
#include "activities/mensageiro/painel_usuarios.h"

#include <QApplication>
#include <QBoxLayout>
#include <QCloseEvent>
#include <QFile>
#include <QScreen>

#include "activities/mensageiro/alerta.h"
#include "activities/mensageiro/colegas.h"
#include "activities/mensageiro/dialogo.h"
#include "activities/mensageiro/pecas.h"
#include "activities/organizador/organizador.h"
#include "activities/rapida/megafone.h"
#include "activities/responsabilidades/responsabilidades.h"
#include "common/chaves/interruptores.h"
#include "common/sessao/sessao.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/mensageiro.h"
#include "core/janelas/telas.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using std::chrono::seconds;

constexpr int Largura = 200;
// The visible text is recapitalised by PrimeiraMaiuscula, so the nickname as read is kept apart
// under this role.
constexpr int PapelDoApelido = Qt::UserRole;

// The presence of norb.ini turns the messenger off, whatever the local setting says.
bool MensageiroAtivo() {
    return ConfigLocal("rumbelativo") && !QFile::exists(CaminhoPrograma("norb.ini"));
}

QString NomeDoUsuario() {
    return PrimeiroPreenchido({PrimeiraMaiuscula(Variaveis.UsuarioAtivo), "Free"});
}

// The order of the tests decides: absence beats a photo, and a photo beats the icons for service,
// man and woman.
QIcon FiguraDe(const TColega& colega) {
    if (!colega.OnLine()) return Tingido(Icone("rumbelausente"), Cores::Borda.darker(120));
    if (!colega.Foto.isNull()) return QPixmap::fromImage(colega.Foto);
    return Icone(EhContaDeServico(colega.Apelido) ? "rumbelservico" : colega.Homem ? "rumbelhomem" : "rumbelmulher");
}

// A form already open is brought forward and switched to the user's activities; otherwise a new
// one opens, filtered to the user's unfinished ones.
void BtOstrellaClick() {
    if (AtivaForm(FormAberto<TOstrelaOrganizerGestaoAtividade>(), Qt::WindowMaximized))
        return TOstrelaOrganizerGestaoAtividade::MostraDoUsuario();
    SegueUsuario();
    TOstrelaOrganizerGestaoAtividade::MostraTela(
        {.Acompanhamento = Variaveis.UsuarioAtivo, .Situacao = TSituacaoAndamento::NaoConcluido});
}

}  // namespace

// The timers are only set up here, and run once Mostrou calls Liga.
TRumbellUsuario::TRumbellUsuario()
    : TForm("Rumbel", NomeDoMensageiro),
      tmUsuario_(seconds(130), RenovaSessaoUsuario),
      tmVerificaMensagem_(seconds(10), [this] { VerificaMensagem(); }),
      tempoMensagem_(seconds(30), [this] {
          // A minimised list is not rebuilt; changeEvent catches up when the window is restored.
          if (!isMinimized()) MontaX();
      }) {
    // With CustomizeWindowHint, only the buttons named here appear, so the title bar can minimise
    // but has no close button.
    setWindowFlags(Qt::Window | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMinimizeButtonHint |
                   Qt::WindowStaysOnTopHint);
    setAttribute(Qt::WA_ShowWithoutActivating);
    // It deletes itself, which lets AbreRumbellUsuario create it with new and keep no pointer.
    setAttribute(Qt::WA_DeleteOnClose);

    Tree->setObjectName("Tree");
    Tree->setIconSize({32, 32});
    Tree->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    AoDuploClique(Tree, [this] { TreeDblClick(); });
    AoTeclar(Tree, Qt::Key_Return, [this] { TreeDblClick(); });

    QWidget* fotoEu = Retrato(FotoDoUsuario(), {Largura - 2 * Espaco, 96});
    fotoEu->setObjectName("FotoEu");
    AoClicar(fotoEu, [this] { ExecutaVez([this] { MontaX(); }); });

    Corpo()->setContentsMargins(Espaco, Espaco, Espaco, Espaco);
    Monta({{fotoEu, 0}, {MontaBotoes(), 0}, {ComFaixa(NomeDoUsuario(), Tree), 1}});
    Posiciona();
    // A modal window that another one opens blocks nothing anew, but always takes the keyboard.
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this] { Depois(this, [this] { CedeAoModal(); }); });
}

QWidget* TRumbellUsuario::MontaBotoes() {
    TItens botoes;
    const auto adiciona = [&](const QString& icone, const QString& dica, TAcao acao) {
        QPushButton* botao = Botao({}, icone, std::move(acao), dica);
        botao->setIconSize({24, 24});
        botao->setFixedSize(42, 36);
        botoes.push_back(botao);
    };
    adiciona("ostrela", "Comunicação Interna", BtOstrellaClick);
    adiciona("megafone", "Criar Atedimento Rápido", [] { TTorvicMegafone().Executa(); });
    adiciona("quilar", "Atividades de " + NomeDoUsuario(), [] { TFrmTcAtividade().Executa(); });
    adiciona("grafico", "Resuma das atividades", AbreUnico<TOstrelaOrganizerGestaoResumoPessoal>);
    // Four buttons of 42 pixels take 168 of the 200, which leaves 32 for margins and gaps.
    return Colunas(4, botoes);
}

// On a work area 1040 high, livre is 950, the height 770 and the top 180. At 400, livre is 310,
// the height stays at the minimum of 300 and the top is 10. Lower still, the top stops at 0.
void TRumbellUsuario::Posiciona() {
    constexpr int Topo = 180, Folga = 60, BarraDeTitulo = 30, MenorAltura = 300;
    const QRect tela = screen()->availableGeometry();
    // On a small screen it begins higher, so that it leaves the menu's lower bar free.
    const int livre = tela.height() - Folga - BarraDeTitulo;
    const int altura = std::max(MenorAltura, livre - Topo);
    setFixedSize(Largura, altura);
    // QRect::right() is the last pixel inside the rectangle, hence the 1 added to touch the edge.
    move(tela.right() + 1 - Largura, tela.top() + std::max(0, livre - altura));
}

void TRumbellUsuario::Mostrou() {
    Foco(Tree);
    for (TTarefaPeriodica* tarefa : {&tmUsuario_, &tmVerificaMensagem_, &tempoMensagem_}) tarefa->Liga();
    // The first turn is taken now instead of after a full interval, and the session is renewed
    // before the list is read.
    ExecutaVez([this] {
        RenovaSessaoUsuario();
        MontaX();
    });
}

void TRumbellUsuario::closeEvent(QCloseEvent* evento) {
    // A spontaneous event comes from the window system, for example from Alt+F4, and only
    // minimises. A close() called by the program goes through.
    if (!evento->spontaneous()) return TForm::closeEvent(evento);
    evento->ignore();
    setWindowState(Qt::WindowMinimized);
}

void TRumbellUsuario::changeEvent(QEvent* evento) {
    TForm::changeEvent(evento);
    if (evento->type() != QEvent::WindowStateChange || isMinimized()) return;
    // It was not kept up while it was minimised.
    Depois(this, [this] {
        ExecutaVez([this] {
            MontaX();
            VerificaMensagem();
        });
    });
}

/// Being on top, it would cover part of the one window that can be used.
void TRumbellUsuario::CedeAoModal() {
    if (!isVisible()) return;
    // The panel gives way only to a modal window that is maximised or overlaps it, and not to one
    // that stays on top itself.
    const QWidget* modal = QApplication::activeModalWidget();
    if (!modal) {
        // The exchange clears the flag as it is read, so the panel returns once, and one that the
        // user minimised stays down.
        if (std::exchange(cedeu_, false)) MostraSemAtivar(*this);
    } else if (!isMinimized() && !modal->windowFlags().testFlag(Qt::WindowStaysOnTopHint) &&
               (modal->isMaximized() || modal->frameGeometry().intersects(frameGeometry()))) {
        cedeu_ = true;
        setWindowState(Qt::WindowMinimized);
    }
}

void TRumbellUsuario::Fechando() {
    // The timers stop before the chats close, so that no turn starts in between.
    for (TTarefaPeriodica* tarefa : {&tmUsuario_, &tmVerificaMensagem_, &tempoMensagem_}) tarefa->Para();
    FechaFormsClasse<TRumbelDialogo>();
    FechaFormsClasse<TRumbelDisplay>();
}

// Both names are compared by their key, so differing spellings with the same key match. The result
// is null when nobody matches.
QListWidgetItem* TRumbellUsuario::NoDe(const QString& apelido) const {
    for (int i = 0; i < Tree->count(); ++i) {
        if (ChaveDoNome(Tree->item(i)->data(PapelDoApelido).toString()) == ChaveDoNome(apelido)) return Tree->item(i);
    }
    return nullptr;
}

void TRumbellUsuario::MontaX() {
    std::vector<TColega> colegas = LeColegas();
    // Each heartbeat changes the order, and the hand is on its way to a name.
    if (Tree->underMouse()) {
        // People already listed keep their row, and newcomers get the count, which puts them last
        // in the order read. With ana in row 0 and bia in row 1, a reading of caio, bia, ana gets
        // the keys 2, 1, 0 and shows ana, bia, caio.
        std::ranges::stable_sort(colegas, {}, [this](const TColega& colega) {
            const QListWidgetItem* no = NoDe(colega.Apelido);
            return no ? Tree->row(no) : Tree->count();
        });
    }
    // The choice is saved as a nickname because clear() deletes the items.
    const QString escolhido = Tree->currentIndex().data(PapelDoApelido).toString();
    Tree->clear();
    for (const TColega& colega : colegas) {
        auto* no = new QListWidgetItem(FiguraDe(colega), PrimeiraMaiuscula(colega.Apelido), Tree);
        no->setData(PapelDoApelido, colega.Apelido);
        no->setToolTip(colega.OnLine() ? "On Line" : "Off Line");
        no->setSizeHint({0, 38});
        if (!colega.OnLine()) no->setForeground(Cores::TextoSuave);
    }
    // If the chosen person is gone, NoDe gives null and no row is current.
    Tree->setCurrentItem(NoDe(escolhido));
}

void TRumbellUsuario::VerificaMensagem() {
    // Whoever logs off at another workstation is still here.
    if (!Existe("usuario", "usuario", Variaveis.UsuarioAtivo, "dataatividade>0")) RenovaSessaoUsuario();
    const QString remetente = RemetenteEmEspera(TRumbelDialogo::Exibidos());
    if (remetente.isEmpty()) return;
    // The rebuild comes before the marking, since it would wipe the message icon.
    MontaX();
    if (QListWidgetItem* no = NoDe(remetente)) {
        no->setIcon(Icone("rumbelrecado"));
        no->setToolTip("Mensagem");
    }
    // The sender is captured by value, because the local variable is gone when this runs.
    DepoisDaVez([remetente] {
        TRumbelDialogo* dialogo = TRumbelDialogo::Aberto(remetente);
        // A chat already open is shown without taking the keyboard; if there is none, or it would
        // cover another in use, an alert appears instead.
        dialogo && !dialogo->CobreOutraEmUso() ? MostraSemAtivar(*dialogo) : AlertaRumbel(remetente);
    });
}

void TRumbellUsuario::TreeDblClick() {
    // With no current row this is empty, and the panel minimises without opening a chat.
    const QString apelido = Tree->currentIndex().data(PapelDoApelido).toString();
    // First, or the desktop would pass the keyboard on to some other window than the chat.
    setWindowState(Qt::WindowMinimized);
    if (!apelido.isEmpty()) TRumbelDialogo::Abre(apelido);
}

void AbreRumbellUsuario() {
    // Besides the switch, there must be at least one user other than the active one.
    if (!MensageiroAtivo() || !Existe("usuario", {"usuario<>?", Variaveis.UsuarioAtivo})) return;
    if (TemLinhas("atendcli")) LimpaTabela("rumbelalerta" + Variaveis.CodigoMaquina, TcDb->Local);
    // An existing panel is reused, so a second call does not make a second one.
    auto* painel = FormAberto<TRumbellUsuario>();
    MostraSemAtivar(painel ? *painel : *new TRumbellUsuario);
}

bool MostraRumbellUsuario() {
    // With the messenger off, the second operand is not evaluated and nothing opens.
    return MensageiroAtivo() && AbreUnico<TRumbellUsuario>();
}

}  // namespace torvic
