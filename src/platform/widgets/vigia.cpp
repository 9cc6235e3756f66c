#include "platform/widgets/vigia.h"

#include <QtGui/qguiapplication_platform.h>
#include <QApplication>
#include <QComboBox>
#include <QLibrary>
#include <QWindow>

#include "platform/widgets/controles/vinculo.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

bool Digitavel(const QWidget* controle) {
    return dynamic_cast<const TGrade*>(controle) || dynamic_cast<const TControleDeDados*>(controle);
}

/// Of the keys and buttons that pass the queue.
bool EhEntrada(const QEvent& evento) {
    switch (evento.type()) {
        case QEvent::ShortcutOverride:
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
        case QEvent::InputMethod:
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseButtonRelease: return true;
        default: return false;
    }
}

const QWidget* PainelSob(const QWindow& janela, QPoint ponto) {
    const QWidget* area = QWidget::find(janela.winId());
    if (area) area = area->childAt(ponto);
    while (area && !dynamic_cast<const TPainelFlutuante*>(area)) area = area->parentWidget();
    return area;
}

/// `QWidget::find` does not know it once its flags have changed.
QWindow* JanelaDe(WId numero) {
    const QWindowList janelas = QGuiApplication::allWindows();
    const auto sua = std::ranges::find_if(
        janelas, [=](const QWindow* janela) { return janela->handle() && janela->winId() == numero; });
    return sua == janelas.end() ? nullptr : *sua;
}

/// The modal window that keeps that one from obeying, or null.
const QWidget* Bloqueio(const QWindow* janela) {
    const QWidget* modal = QApplication::activeModalWidget();
    return modal && !EhOuDepende(janela, *modal->windowHandle()) ? modal : nullptr;
}

/// What the desktop sends for Alt+F4, or for a click on the window's X.
bool PedeParaFechar(const xcb_client_message_event_t& pedido) {
    static const xcb_atom_t fecha = [] {
        constexpr std::string_view Nome = "WM_DELETE_WINDOW";
        xcb_connection_t* x11 = X11();
        if (!x11) return xcb_atom_t(XCB_ATOM_NONE);
        const auto pedida = xcb_intern_atom(x11, 0, Nome.size(), Nome.data());
        const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&free)> resposta(
            xcb_intern_atom_reply(x11, pedida, nullptr), free);
        return resposta ? resposta->atom : xcb_atom_t(XCB_ATOM_NONE);
    }();
    return pedido.data.data32[0] == fecha;
}

/// By their numbers on the keyboard.
bool Esta(int tecla, int primeira, int ultima) {
    return tecla >= primeira && tecla <= ultima;
}

bool EhLetra(int tecla) {
    constexpr int Q = 24, P = 33, A = 38, Cedilha = 47, Z = 52, M = 58;
    return Esta(tecla, Q, P) || Esta(tecla, A, Cedilha) || Esta(tecla, Z, M);
}

/// Else a key that is held down looks like one that is struck twice during a pause.
void RepeteSemSoltar() {
    using TPedido = int (*)(void* x11, int sim, int* conhece);
    const auto* interface = qApp->nativeInterface<QNativeInterface::QX11Application>();
    const auto pede = reinterpret_cast<TPedido>(QLibrary::resolve("X11", 6, "XkbSetDetectableAutoRepeat"));
    if (interface && interface->display() && pede) pede(interface->display(), 1, nullptr);
}

}  // namespace

/// As X11's second input extension tells it.
struct TForm::TVigia::TCliqueDoX11 {
    quint8 Tipo, Extensao;
    quint16 Sequencia;
    quint32 Tamanho;
    quint16 Evento, Aparelho;
    quint32 Momento, Botao;
    struct {
        quint32 Raiz, Janela, Filha, Sequencia;
        /// In parts of a pixel.
        qint32 XNaRaiz, YNaRaiz, X, Y;
    } Lugar;
    quint16 Botoes, Valores, Origem, Resto;
    quint32 Marcas, Modificadores[4];
    quint8 Grupo[4];

    static constexpr int Apertou = 4, Moveu = 6, PartesDoPonto = 0x10000;

    /// It comes from the mouse, and then from the pointer, which Qt heeds.
    bool DoPonteiro() const { return Aparelho != Origem; }

    /// As the first version of the protocol would tell it.
    TAperto Aperto() const {
        return {.response_type = static_cast<quint8>(Evento == Apertou ? XCB_BUTTON_PRESS : XCB_BUTTON_RELEASE),
                .detail = static_cast<quint8>(Botao),
                .time = Momento,
                .root = Lugar.Raiz,
                .event = Lugar.Janela,
                .root_x = static_cast<qint16>(Lugar.XNaRaiz / PartesDoPonto),
                .root_y = static_cast<qint16>(Lugar.YNaRaiz / PartesDoPonto),
                .event_x = static_cast<qint16>(Lugar.X / PartesDoPonto),
                .event_y = static_cast<qint16>(Lugar.Y / PartesDoPonto),
                .state = static_cast<quint16>(Modificadores[3]),
                .same_screen = 1};
    }

    /// Takes on the moment and the place of that one.
    void Assume(const TAperto& aperto) {
        Momento = aperto.time;
        Lugar = {.Raiz = aperto.root,
                 .Janela = aperto.event,
                 .Filha = 0,
                 .Sequencia = Lugar.Sequencia,
                 .XNaRaiz = aperto.root_x * PartesDoPonto,
                 .YNaRaiz = aperto.root_y * PartesDoPonto,
                 .X = aperto.event_x * PartesDoPonto,
                 .Y = aperto.event_y * PartesDoPonto};
    }
};

TForm::TVigia::TVigia() : QObject(qApp), fila_([this](TAperto& aperto, int rodadas) { return Vez(aperto, rodadas); }) {
    Fila = &fila_;
    qApp->installEventFilter(this);
    qApp->installNativeEventFilter(this);
    RepeteSemSoltar();
    // Some desktops give the keyboard to one window after another.
    assentou_.setSingleShot(true);
    assentou_.setInterval(100);
    connect(&assentou_, &QTimer::timeout, this, [] {
        QWidget* ativa = QApplication::activeWindow();
        if (!ativa || Bloqueio(ativa->windowHandle())) return;
        if (ativa->windowHandle() == Fechadas.EmUso()) PoeAVista(*ativa);  // else another one is opening
    });
    connect(qApp, &QApplication::focusChanged, this, [](QWidget*, QWidget* novo) {
        TForm* form = FormDe(novo);
        if (!form) return;
        if (!form->ativo_ || form->ativo_->isVisible()) return form->AcompanhaFoco();
        // While a page turns, Qt passes the focus through the control after the pages, which nobody entered.
        Depois(form, [form] { form->AcompanhaFoco(); });
    });
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [](QWindow* nova) {
        Fechadas.Ativou(nova);
        if (Aberta && nova == Aberta->windowHandle()) Abrindo = false;
    });
}

bool TForm::TVigia::eventFilter(QObject* alvo, QEvent* evento) {
    const auto tipo = evento->type();
    if (EhEntrada(*evento)) fila_.Obedece();
    const bool abriu = tipo == QEvent::Show;
    if (auto* dialogo = abriu || tipo == QEvent::Hide ? qobject_cast<QDialog*>(alvo) : nullptr)
        AbriuOuFechou(*dialogo, abriu);
    if (alvo->isWindowType() && EhDeOutraJanela(static_cast<QWindow&>(*alvo), *evento)) return true;
    if (tipo == QEvent::InputMethod && alvo->isWidgetType())
        return Compos(static_cast<QWidget*>(alvo), static_cast<QInputMethodEvent*>(evento)->commitString());
    if (tipo != QEvent::KeyPress && tipo != QEvent::KeyRelease && tipo != QEvent::ShortcutOverride &&
        tipo != QEvent::MouseButtonPress) {
        return false;
    }
    TForm* form = alvo->isWidgetType() ? FormDe(static_cast<QWidget*>(alvo)) : nullptr;
    if (tipo == QEvent::KeyPress && alvo->isWidgetType() && Sobra(*static_cast<QKeyEvent*>(evento), form)) return true;
    if (!form) {
        // A click reaches its native window first, before it moves the focus.
        if (auto* ativo = FormDe(QApplication::activeWindow())) ativo->saidaRecusada_ = false;
        return false;
    }
    // The click that tried to take the focus from a control that refused must not press anything.
    if (tipo == QEvent::MouseButtonPress) return std::exchange(form->saidaRecusada_, false);

    // An unused key climbs through the control's parents; it is offered to the form only once.
    if (alvo != (form->focusWidget() ? form->focusWidget() : form)) return false;
    const TTecla tecla = TeclaDe(*static_cast<QKeyEvent*>(evento), form->ControleAtivo());
    if (tipo == QEvent::KeyPress) return Oferece(form, alvo, *static_cast<QKeyEvent*>(evento), tecla);
    if (tipo == QEvent::KeyRelease) {
        if (form->status_) form->status_->EstadoTeclado();
        return false;
    }
    if (!form->TemAtalho(tecla)) return false;
    evento->accept();  // keeps it from Qt's own shortcuts, which act late and stall on repeated letters
    return true;
}

/// Whether a window has closed, and the command that had opened it doesn't go on yet. A click on another title would
/// make that one the deleted one, and a key that passed the arrow before it would go to the title that was left.
bool TForm::TVigia::Saindo() {
    return EmExecucao && !EmExecucao->isVisible();
}

/// What was struck before it had the keyboard is for it as well: a sum for the calculator would go over the title in
/// the list.
void TForm::TVigia::Abre(TForm& form) {
    Aberta = &form;
    Abrindo = !form.isActiveWindow();
    Fila->Passa(static_cast<xcb_window_t>(form.winId()));
}

void TForm::TVigia::AbriuOuFechou(QDialog& dialogo, bool abriu) {
    if (!dynamic_cast<TForm*>(&dialogo)) AcompanhaDialogo(dialogo);
    const QWidget* modal = abriu ? &dialogo : QApplication::activeModalWidget();
    if (modal && modal->isModal()) SubordinaOsDeCima(*modal);
    if (abriu && dialogo.isModal()) bloqueou_ = QDeadlineTimer::current().deadline();
}

/// Qt's own dialogs, such as that for files, count as ours: what is typed on after its Enter is for the window below.
void TForm::TVigia::AcompanhaDialogo(QDialog& dialogo) {
    if (!dialogo.isVisible()) return Fechadas.Fechou(dialogo.windowHandle());
    Abrindo = false;
    if (EmExecucao == &dialogo) return;
    connect(&dialogo, &QObject::destroyed, this, [anterior = EmExecucao] { EmExecucao = anterior; });
    EmExecucao = &dialogo;
}

/// A click or a key comes to its native window first, and then to one of its controls. Whether it goes no further, as
/// it was meant for another window.
bool TForm::TVigia::EhDeOutraJanela(QWindow& janela, QEvent& evento) {
    switch (evento.type()) {
        case QEvent::MouseButtonDblClick:
            if (teclou_) return ClicaDeNovo(janela, static_cast<QMouseEvent&>(evento)), true;
            // The desktop gives the keyboard to where the second press falls, such as the menu: an Esc would log off
            // there.
            if (Aberta && Aberta->isVisible() && Aberta->windowHandle() != clique_.Janela) Aberta->activateWindow();
            [[fallthrough]];
        case QEvent::MouseButtonPress: return SegundoToque(janela, static_cast<QMouseEvent&>(evento));
        case QEvent::KeyPress:
            teclou_ = true;
            if (EntregaSo(janela, static_cast<QKeyEvent&>(evento))) return true;
            [[fallthrough]];
        case QEvent::KeyRelease:
            // Enter and Esc close a list before they are pressed, and are for no other window.
            if (!janela.isVisible()) return true;
            return evento.type() == QEvent::KeyPress &&
                   Fechadas.RepeteAResposta(TeclaDe(static_cast<QKeyEvent&>(evento)),
                                            static_cast<QKeyEvent&>(evento).timestamp());
        default: return false;
    }
}

/// Two clicks with a key between them are no double click, though a quick hand or a pause of the whole computer leaves
/// as little time between them: with the pointer on Realizado and the other hand on the arrow, every second title would
/// stay open.
void TForm::TVigia::ClicaDeNovo(QWindow& janela, const QMouseEvent& duplo) {
    QMouseEvent clique(QEvent::MouseButtonPress, duplo.position(), duplo.globalPosition(), duplo.button(),
                       duplo.buttons(), duplo.modifiers(), duplo.pointingDevice());
    clique.setTimestamp(duplo.timestamp());
    QCoreApplication::sendEvent(&janela, &clique);
}

/// Hands a key on without the Shift, Ctrl or Alt that is down, if these are none of its own. A window that has a
/// command for them all gets them.
bool TForm::TVigia::EntregaSo(QWindow& janela, const QKeyEvent& tecla) {
    const Qt::KeyboardModifiers sobras = modificadores_.Sobras(tecla);
    if (!sobras) return false;
    const TForm* form = FormDe(QApplication::focusWidget());
    if (form && form->TemAtalho(TeclaDe(tecla))) return false;
    const int codigo = tecla.key();
    const bool sinal = codigo > Qt::Key_Space && codigo < Qt::Key_A;
    QKeyEvent so(QEvent::KeyPress, codigo == Qt::Key_Backtab ? int(Qt::Key_Tab) : codigo, tecla.modifiers() & ~sobras,
                 sinal ? QString(QChar(codigo)) : tecla.text());
    so.setTimestamp(tecla.timestamp());
    QCoreApplication::sendEvent(&janela, &so);
    return true;
}

/// Whether a click is on a window that obeys nothing, and whoever clicked could see the one that blocks it, or had
/// opened it with the first press of a double click. That click means nothing, and what is typed next is for the other
/// one: of 1500,00, 500,00 would be stored.
bool TForm::TVigia::SabiaBloqueada(const TAperto& clique) const {
    constexpr int TempoDeReacao = 300;
    const QWindow* janela = JanelaDe(clique.event);
    if (!janela || !Bloqueio(janela)) return false;
    if (clique.time - clique_.Momento < quint64(QApplication::doubleClickInterval())) return true;
    const qint64 agora = QDeadlineTimer::current().deadline();
    return agora - static_cast<qint32>(agora - clique.time) > bloqueou_ + TempoDeReacao;
}

/// After a pause of the whole computer, or of the line to a remote desktop, a burst has one moment for all. Each press
/// gets its own, by which it is known from then on: of 1500, with a click after it, 15 would be stored.
void TForm::TVigia::Distingue(quint32& momento) {
    constexpr quint32 UmaRajada = 100;
    if (apertou_ - momento < UmaRajada) momento = apertou_ + 1;
    apertou_ = momento;
}

bool TForm::TVigia::nativeEventFilter(const QByteArray& tipo, void* evento, qintptr*) {
    if (tipo != "xcb_generic_event_t") return false;
    auto& aperto = *static_cast<TAperto*>(evento);
    switch (TFilaDoX11::Tipo(aperto)) {
        case XCB_KEY_PRESS:
        case XCB_KEY_RELEASE:
        case XCB_BUTTON_PRESS:
        case XCB_BUTTON_RELEASE: return Retem(aperto);
        case XCB_CLIENT_MESSAGE: return Retem(*static_cast<const xcb_client_message_event_t*>(evento));
        case XCB_GE_GENERIC: return Retem(*static_cast<TCliqueDoX11*>(evento));
        // Qt tells it later, when another program may have it by now, and never of a blocked window: under Xfce a click
        // on the collection desk would leave it over the accounts.
        case XCB_FOCUS_OUT:
            assentou_.stop();
            if (static_cast<const xcb_focus_out_event_t*>(evento)->mode == XCB_NOTIFY_MODE_GRAB) PerdeComAlt();
            return false;
        case XCB_FOCUS_IN:
            assentou_.start();
            segurada_.VeSeSoltou();
            return false;
        default: return false;
    }
}

/// On the keypad, with NumLock, Shift makes arrows of the digits. With that of the D still down, D2234 would become D,
/// and the next title's document 234. Above the letters it makes signs of them. With that of Shift+Tab or Shift+End
/// still down, 850 would become 50.
void TForm::TVigia::LivraDoShift(TAperto& aperto) {
    constexpr int Um = 10, Zero = 19, Tab = 23, Sete = 79, Virgula = 91, Home = 110, ParaBaixo = 116;
    const int antes = TFilaDoX11::Apertou(aperto) ? std::exchange(tecla_, aperto.detail) : 0;
    const bool noTeclado = Esta(aperto.detail, Sete, Virgula) && (aperto.state & XCB_MOD_MASK_2) != 0;
    const bool andou = antes == Tab || Esta(antes, Home, ParaBaixo);
    if ((aperto.state & XCB_MOD_MASK_SHIFT) == 0 || !(noTeclado || (andou && Esta(aperto.detail, Um, Zero)))) return;
    aperto.state ^= XCB_MOD_MASK_SHIFT;
    aperto.response_type |= 0x80;  // else Qt heeds the keyboard instead
}

/// For a key that the desktop takes for itself. With the Alt of Alt+S still down, Xfce adds a workspace by the Insert
/// that follows, and the new title would be typed over the one just saved. A list of ours takes the keyboard as well.
void TForm::TVigia::PerdeComAlt() {
    if (comAlt_ != 0 && !QApplication::activePopupWidget())
        fila_.Adia([this, antes = apertou_] { fila_.Perde({.response_type = XCB_KEY_PRESS, .time = antes}); });
}

void TForm::TVigia::AcompanhaAlt(const TAperto& tecla) {
    constexpr int Shift = 50, OutroShift = 62, Alt = 64;
    constexpr quint32 EntreLetras = 150, UmInstante = 60;
    if (!TFilaDoX11::Apertou(tecla)) {
        if (tecla.detail != Alt) return;
        if (seguiuLetra_ && tecla.time - apertou_ < UmInstante) depoisDoComando_ = apertou_;
        comAlt_ = 0;
        return;
    }
    if (tecla.detail == Shift || tecla.detail == OutroShift) return;
    const int antes = std::exchange(comAlt_, (tecla.state & XCB_MOD_MASK_1) != 0 ? tecla.detail : 0);
    const bool seguiu = antes != 0 && EhLetra(comAlt_) && antes != comAlt_ && tecla.time - apertou_ < EntreLetras;
    if (seguiu) antesDoComando_ = apertou_;
    seguiuLetra_ = seguiu && EhLetra(antes);
    if (seguiuLetra_ && (tecla.state & XCB_MOD_MASK_SHIFT) != 0) depoisDoComando_ = tecla.time;  // a capital is none
}

/// The last letter of "a pagar" may be struck when the Alt of the Alt+S after it is down already: it would mark the
/// title as paid. The first one of Carlos may be struck before that of Alt+N is up: the contact would be concluded, and
/// nobody call again. Whether only the next key, or Alt's release, will tell it from a quick Alt+R.
bool TForm::TVigia::PodeSerDoTexto(TAperto& tecla, int rodadas) const {
    constexpr int RodadasEntreLetras = 30;
    if ((tecla.state & XCB_MOD_MASK_1) == 0 || !modificadores_.NoMeioDoTexto(tecla.time)) return false;
    if (tecla.time == antesDoComando_ || tecla.time == depoisDoComando_) tecla.state ^= XCB_MOD_MASK_1;
    return tecla.time == apertou_ && comAlt_ != 0 && rodadas < RodadasEntreLetras;
}

bool TForm::TVigia::Retem(TAperto& aperto) {
    if (aperto.response_type == TFilaDoX11::Tipo(aperto)) {  // else the program itself has sent it
        AcompanhaAlt(aperto);
        if (TFilaDoX11::Apertou(aperto)) Distingue(aperto.time);
        if (segurada_.RepeteDemais(aperto, !fila_.Vazia())) return true;
        if (Gasta(aperto)) return false;
        if (Abrindo && Aberta) aperto.event = static_cast<xcb_window_t>(Aberta->winId());
    }
    if (!fila_.Entrega(aperto)) return true;
    LivraDoShift(aperto);
    return false;
}

/// Closing a window takes its turn. Else the payment entered just before would be lost, and of 1987,65, typed just
/// after for the window below, 987,65 be stored.
bool TForm::TVigia::Retem(const xcb_client_message_event_t& pedido) {
    if (!PedeParaFechar(pedido) || TTrabalhoLongo::TomaEntrada()) return false;
    // What was typed before the desktop obeyed that click has gone with the window.
    const quint32 clicou = pedido.data.data32[1];
    const bool tarde = clicou != 0 && static_cast<qint32>(apertou_ - clicou) >= 0;
    fila_.Adia([this, numero = pedido.window, ultima = tarde ? apertou_ : 0] {
        if (ultima != 0) fila_.Perde({.response_type = XCB_KEY_PRESS, .time = ultima});
        QWindow* janela = JanelaDe(numero);
        if (janela && !Bloqueio(janela)) janela->close();
    });
    return true;
}

bool TForm::TVigia::Retem(TCliqueDoX11& clique) {
    constexpr int UltimoBotao = 3;
    constexpr quint32 UmInstante = 10;
    if (clique.Evento < TCliqueDoX11::Apertou || clique.Evento > TCliqueDoX11::Moveu) return false;
    // On the way to the next click, which would end a double one, or begin to drag. The wheel would take away the title
    // that those before it are for.
    if (clique.Evento == TCliqueDoX11::Moveu || clique.Botao > UltimoBotao)
        return (!fila_.Vazia() && !fila_.Arrasta()) || clique.Momento - apertouMouse_ < UmInstante;
    TAperto aperto = clique.Aperto();
    if (!clique.DoPonteiro()) return Anuncia(aperto), false;
    const bool apertou = TFilaDoX11::Apertou(aperto);
    if (!apertou) {
        SoltaOndeApertou(aperto);
    } else {
        apertouMouse_ = clique.Momento;
        if (!fila_.Veio(aperto)) Distingue(aperto.time);
    }
    if (Gasta(aperto)) return false;
    if ((apertou && fila_.VeioTarde(clique.Momento)) || !fila_.Entrega(aperto)) return true;
    clique.Assume(aperto);
    return false;
}

/// For a click of the mouse, while that of the pointer may still be held back.
void TForm::TVigia::Anuncia(TAperto clique) {
    if (!TFilaDoX11::Apertou(clique)) {
        soltas_ << clique;
        return;
    }
    const quint32 doX11 = clique.time;
    Distingue(clique.time);
    // With Alt or the Windows key the desktop moves the window, and keeps that click. But where Alt is still down after
    // Alt+G it is for the next client.
    const bool doGerente = (clique.state & (XCB_MOD_MASK_1 | XCB_MOD_MASK_4)) != 0 && comAlt_ == 0;
    if (!doGerente && !TTrabalhoLongo::TomaEntrada()) fila_.Anuncia(clique, doX11, SabiaBloqueada(clique));
}

/// The pointer's release tells where that is by now, if the window manager held the press back. That of the mouse tells
/// where the button came up: else Cancelar would not be clicked.
void TForm::TVigia::SoltaOndeApertou(TAperto& soltura) {
    constexpr quint32 UmMomento = 50;
    const auto sua = std::ranges::find_if(soltas_, [&](const TAperto& doMouse) {
        return doMouse.detail == soltura.detail && soltura.time - doMouse.time < UmMomento;
    });
    if (sua == soltas_.end()) return;
    const TAperto doMouse = *sua;
    soltas_.erase(soltas_.begin(), sua + 1);
    if (doMouse.event == soltura.event) soltura = doMouse;
}

/// What comes during long work reaches no window. Nor must the first digits of that amount, typed before it.
bool TForm::TVigia::Gasta(const TAperto& aperto) {
    if (!TTrabalhoLongo::TomaEntrada()) return false;
    fila_.Esvazia();
    fila_.Perde(aperto);
    return true;
}

TFilaDoX11::TVez TForm::TVigia::Vez(TAperto& aperto, int rodadas) {
    if (Saindo()) return TFilaDoX11::Espera;
    if (TFilaDoX11::Tipo(aperto) >= XCB_BUTTON_PRESS) return VezDoClique(aperto);
    return TFilaDoX11::Apertou(aperto) ? VezDaTecla(aperto, rodadas) : TFilaDoX11::Chegou;
}

/// Who gets a key that was sent to that window: the list, the message or another window that has opened since, or the
/// one below, if it has closed.
QWindow* TForm::TVigia::Destino(WId janela) {
    QWindow* emUso = QGuiApplication::focusWindow();
    if (const QWidget* lista = QApplication::activePopupWidget())
        return emUso && emUso->type() == Qt::Popup ? emUso : lista->windowHandle();
    if (Abrindo && Aberta && Aberta->isVisible()) return Aberta->windowHandle();
    QWindow* destino = JanelaDe(janela);
    if (!destino || !destino->isVisible()) destino = Fechadas.Abaixo(janela);
    if (!destino) destino = Fechadas.EmUso();
    const QWidget* modal = Bloqueio(destino);
    if (!modal) return destino;
    return EhOuDepende(emUso, *modal->windowHandle()) ? emUso : modal->windowHandle();
}

/// A key waits until its window has the keyboard. Some desktops leave that with whoever types on, unless asked again,
/// or refuse it to a window on another workspace: then nobody gets that key. Where another program has it by now, the
/// key was struck before.
TFilaDoX11::TVez TForm::TVigia::VezDaTecla(TAperto& tecla, int rodadas) {
    constexpr int EntrePedidos = 50, RodadasSemTeclado = 100, RodadasPeloTeclado = 600;
    if (Fechadas.FoiSozinha(tecla.event)) return TFilaDoX11::Perdida;
    QWindow* destino = Destino(tecla.event);
    const QWindow* emUso = QGuiApplication::focusWindow();
    // After some messages Qt knows of no window that has the keyboard, though X11 sends the keys to this one.
    const bool semOutra = destino && !emUso && (tecla.event == destino->winId() || rodadas >= RodadasSemTeclado);
    if (destino && (destino == emUso || semOutra)) {
        if (PodeSerDoTexto(tecla, rodadas)) return TFilaDoX11::Espera;
        if (Fechadas.Tem(tecla.event)) Fechadas.Desviou(tecla.time);
        tecla.event = static_cast<xcb_window_t>(destino->winId());
        return TFilaDoX11::Chegou;
    }
    if (destino && emUso && rodadas % EntrePedidos == EntrePedidos / 5) {
        assentou_.stop();  // it has not
        destino->requestActivate();
    }
    if (rodadas < RodadasPeloTeclado) return TFilaDoX11::Espera;
    Abrindo = false;
    return TFilaDoX11::Perdida;
}

/// A click on a window that has closed since is for what lies below: another title's payment would be typed into the
/// field that had the list. One on a window that is blocked by now is lost.
TFilaDoX11::TVez TForm::TVigia::VezDoClique(TAperto& clique) {
    const bool apertou = TFilaDoX11::Apertou(clique);
    QWindow* janela = JanelaDe(clique.event);
    if (!janela || !janela->isVisible()) {
        const bool lista = janela && janela->type() == Qt::Popup && janela->transientParent();
        QWindow* abaixo = lista ? janela->transientParent() : Fechadas.Abaixo(clique.event);
        if (!abaixo || !abaixo->isVisible() || (apertou && RepeteClique(clique, janela))) return TFilaDoX11::Perdida;
        const QPoint tela = abaixo->screen()->geometry().topLeft();
        const QPointF canto = tela + QPointF(abaixo->position() - tela) * abaixo->devicePixelRatio();
        clique.event = static_cast<xcb_window_t>(abaixo->winId());
        clique.event_x = static_cast<qint16>(clique.root_x - canto.x());
        clique.event_y = static_cast<qint16>(clique.root_y - canto.y());
        janela = abaixo;
    }
    if (!apertou) return TFilaDoX11::Chegou;
    if (Bloqueio(janela)) return SabiaBloqueada(clique) ? TFilaDoX11::Chegou : TFilaDoX11::Perdida;
    // It is for the title that the click before has missed. A message that has opened since is answered all the same.
    return janela == Fechadas.AbaixoDaUltima() && fila_.SegueCliquePerdido(clique.time) ? TFilaDoX11::Perdida
                                                                                        : TFilaDoX11::Chegou;
}

/// Its Gravar or Sim, or the row that was chosen, pressed again because that took its time.
bool TForm::TVigia::RepeteClique(const TAperto& clique, const QWindow* fechada) const {
    const QPoint ponto = (QPointF(clique.root_x, clique.root_y) / qApp->devicePixelRatio()).toPoint();
    if (clique_.NoX11 == clique.event && clique_.Perto(ponto)) return true;
    const QWidget* janela = fechada ? QWidget::find(fechada->winId()) : nullptr;
    return janela && qobject_cast<QAbstractButton*>(janela->childAt(
                         (QPointF(clique.event_x, clique.event_y) / fechada->devicePixelRatio()).toPoint()));
}

/// Offers a key to the form on which `alvo` has the focus, unless it was pressed twice, or typed on a button.
bool TForm::TVigia::Oferece(TForm* form, const QObject* alvo, const QKeyEvent& evento, const TTecla& tecla) {
    if (LetraDeComando.Repete(form, tecla, segurada_.Repetiu(evento))) return true;
    if (restoDaResposta_.Inclui(tecla, evento.timestamp(), Digitavel(tecla.Controle))) return true;
    if (const QString retida = restoDaResposta_.Retida(); !retida.isEmpty()) {
        Escreve(*form->focusWidget(), retida + evento.text());
        if (tecla.Escreve()) return true;  // the first letter may have opened a cell or a list, which has both
    }
    if (qobject_cast<const QAbstractButton*>(alvo) && texto_.TemEsteBranco(tecla)) return true;
    const auto obedecendo = LetraDeComando.Obedece(tecla);
    const QPointer aindaAberto(form);
    const bool noPainel = form->PainelAberto();
    const bool tratada = form->TrataTecla(tecla);
    if (!aindaAberto || !form->isVisible()) restoDaResposta_.FechouJanela();
    // What lies under a panel that the letter has closed may have another command of that letter.
    if (aindaAberto && noPainel && !form->PainelAberto()) LetraDeComando.Abriu(form);
    return tratada;
}

/// An accented letter, which several keys make. It is a key like them, for the lists that are searched by typing: ÉRICA
/// would find RICARDO there.
bool TForm::TVigia::Compos(QWidget* alvo, const QString& letra) {
    if (letra.isEmpty()) return false;
    if (!escrevendo_) modificadores_.Escreveu(apertou_);
    TForm* form = FormDe(alvo);
    if (!form || alvo != form->focusWidget()) return false;
    const TTecla tecla{.Texto = letra, .Controle = form->ControleAtivo()};
    if (!escrevendo_) {
        // As that of "não", which answers in full.
        if (restoDaResposta_.Inclui(tecla, apertou_, Digitavel(tecla.Controle))) return true;
        if (const QString retida = restoDaResposta_.Retida(); !retida.isEmpty()) return Escreve(*alvo, retida + letra);
    }
    return form->TrataTecla(tecla);
}

bool TForm::TVigia::Escreve(QWidget& controle, const QString& texto) {
    const QScopedValueRollback escrevendo(escrevendo_, true);
    QInputMethodEvent evento;
    evento.setCommitString(texto);
    QCoreApplication::sendEvent(&controle, &evento);
    return true;
}

/// A key that is held down ends with the window that it was pressed in, and Esc takes one step. A hand that rests on it
/// must not close the windows below as well, nor answer the message that it has opened.
bool TForm::TVigia::Sobra(const QKeyEvent& tecla, TForm* form) {
    if (segurada_.Repetiu(tecla)) return form && (tecla.key() == Qt::Key_Escape || form != apertadaEm_);
    apertadaEm_ = form;
    return false;
}

/// Whether it ends a double click that began in another window or panel, such as a list that the first press shut. It
/// would move the focus to whatever lies below, and the next field's text into some title's value. A slow one, which Qt
/// takes for two clicks, would take a table out of the backup that the first press opened.
bool TForm::TVigia::SegundoToque(QWindow& janela, const QMouseEvent& mouse) {
    constexpr quint64 TempoDeUmEngano = 800;
    const QWidget* painel = PainelSob(janela, mouse.position().toPoint());
    if (mouse.type() == QEvent::MouseButtonDblClick) return clique_.Janela != &janela || clique_.Painel != painel;
    // Qt announces a double click by one more press, which it delivers to no control.
    if (mouse.flags() & Qt::MouseEventCreatedDoubleClick) return false;
    const bool seguido = !std::exchange(teclou_, false);
    const QPoint ponto = mouse.globalPosition().toPoint();
    const bool lista = janela.type() == Qt::Popup;
    // A press beside an open list closes it, and is then for what lies there.
    const bool abriuOuFechou = clique_.Janela == &janela
                                   ? clique_.Painel != painel
                                   : clique_.NoModal || (clique_.Janela && clique_.Janela->isVisible());
    if (seguido && abriuOuFechou && !lista && mouse.timestamp() - clique_.Momento < TempoDeUmEngano &&
        clique_.Perto(ponto))
        return true;
    // What is typed after it is for that window, to which the desktop takes a moment to give the keyboard: of 1987,65,
    // typed after a click beside the calculator, 87,65 would be stored.
    const bool recebe = !lista && !janela.flags().testFlag(Qt::WindowDoesNotAcceptFocus);
    Aberta = nullptr;
    if (TForm* form = recebe ? FormDe(QWidget::find(janela.winId())) : nullptr) Abre(*form);
    LetraDeComando.Clicou();
    clique_ = {.Janela = &janela,
               .NoX11 = janela.winId(),
               .Painel = painel,
               .Ponto = ponto,
               .Momento = mouse.timestamp(),
               .NoModal = janela.isModal()};
    return false;
}

}  // namespace torvic
