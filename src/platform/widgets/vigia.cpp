#include "platform/widgets/vigia.h"

#include <QApplication>
#include <QWindow>

#include <limits>

#include "platform/widgets/controles/vinculo.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {
namespace {

bool Digitavel(const QWidget* controle) {
    return dynamic_cast<const TGrade*>(controle) || dynamic_cast<const TControleDeDados*>(controle);
}

/// `QWidget::find` does not know it once its flags have changed.
QWindow* JanelaDe(WId numero) {
    const QWindowList janelas = QGuiApplication::allWindows();
    const auto sua = std::ranges::find_if(
        janelas, [=](const QWindow* janela) { return janela->handle() && janela->winId() == numero; });
    return sua == janelas.end() ? nullptr : *sua;
}

const QWidget* PainelSob(const QWindow& janela, QPoint ponto) {
    const QWidget* area = QWidget::find(janela.winId());
    if (area) area = area->childAt(ponto);
    while (area && !dynamic_cast<const TPainelFlutuante*>(area)) area = area->parentWidget();
    return area;
}

void Clica(QWindow& janela, QPointF ponto, const QMouseEvent& mouse) {
    if (mouse.flags() & Qt::MouseEventCreatedDoubleClick) return;  // which is for no control
    QMouseEvent clique(mouse.type(), ponto, ponto, janela.mapToGlobal(ponto), mouse.button(), mouse.buttons(),
                       mouse.modifiers());
    clique.setTimestamp(mouse.timestamp());
    QCoreApplication::sendEvent(&janela, &clique);
}

std::pair<int, quint64> Momento(const QKeyEvent& tecla) {
    return {tecla.key(), tecla.timestamp()};
}

}  // namespace

struct TForm::TVigia::TTeclaDoX11 {
    quint8 Tipo, Codigo;
    quint16 Sequencia;
    quint32 Momento, Raiz, Janela;
};

struct TForm::TVigia::TCliqueDoX11 {
    quint8 Tipo, Extensao;
    quint16 Sequencia;
    quint32 Tamanho;
    quint16 Evento, Aparelho;
    quint32 Momento, Botao;
    TFilaDeEntrada::TLugar Lugar;
    quint16 Origem;
};

TForm::TVigia::TVigia() : QObject(qApp) {
    Fila = &fila_;
    entrada_->setFlags(Qt::ToolTip);
    entrada_->create();
    qApp->installEventFilter(this);
    qApp->installNativeEventFilter(this);
    // Some desktops give the keyboard to one window after another.
    assentou_.setSingleShot(true);
    assentou_.setInterval(100);
    connect(&assentou_, &QTimer::timeout, this, [] {
        const QWidget* modal = QApplication::activeModalWidget();
        QWidget* ativa = QApplication::activeWindow();
        if (!ativa || (modal && !EhOuDepende(ativa->windowHandle(), *modal->windowHandle()))) return;
        if (ativa->windowHandle() == Fechadas.EmUso()) PoeAVista(*ativa);  // else another one is opening
    });
    connect(qApp, &QApplication::focusChanged, this, [](QWidget*, QWidget* novo) {
        TForm* form = FormDe(novo);
        if (!form) return;
        if (!form->ativo_ || form->ativo_->isVisible()) return form->AcompanhaFoco();
        // While a page turns, Qt passes the focus through the control after the pages, which nobody entered.
        Depois(form, [form] { form->AcompanhaFoco(); });
    });
    connect(qApp, &QGuiApplication::focusWindowChanged, this, [this](QWindow* nova) {
        Fechadas.Ativou(nova);
        if (Abrindo && Aberta && nova == Aberta->windowHandle()) Abriu();
        assentou_.start();
    });
}

TTecla TForm::TVigia::TeclaDe(const QKeyEvent& evento, QWidget* controle) {
    return {.Codigo = evento.key() == Qt::Key_Enter ? Qt::Key_Return : evento.key(),
            .Modificadores = evento.modifiers() & ~Qt::KeypadModifier,
            .Texto = evento.text(),
            .Controle = controle};
}

bool TForm::TVigia::eventFilter(QObject* alvo, QEvent* evento) {
    const auto tipo = evento->type();
    if (tipo == QEvent::Show || tipo == QEvent::Hide) {
        auto* dialogo = qobject_cast<QDialog*>(alvo);
        if (dialogo && !dynamic_cast<TForm*>(dialogo)) AcompanhaDialogo(*dialogo);
        const QWidget* modal = tipo == QEvent::Hide ? QApplication::activeModalWidget() : dialogo;
        if (dialogo && modal && modal->isModal()) SubordinaOsDeCima(*modal);
        if (tipo == QEvent::Show && dialogo && dialogo->isModal()) bloqueou_ = QDeadlineTimer::current().deadline();
    }
    if (alvo->isWindowType() && EhDeOutraJanela(static_cast<QWindow&>(*alvo), *evento)) return true;
    if (tipo == QEvent::InputMethod && alvo->isWidgetType())
        return Compos(static_cast<QWidget*>(alvo), static_cast<QInputMethodEvent*>(evento)->commitString());
    if (tipo != QEvent::KeyPress && tipo != QEvent::KeyRelease && tipo != QEvent::ShortcutOverride &&
        tipo != QEvent::MouseButtonPress) {
        return false;
    }
    TForm* form = alvo->isWidgetType() ? FormDe(static_cast<QWidget*>(alvo)) : nullptr;
    if (tipo == QEvent::KeyRelease) solta_ = Momento(*static_cast<QKeyEvent*>(evento));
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

/// Whether a window has closed, and the command that had opened it doesn't go on yet. What had come by then, Qt hands
/// over before. All else must wait: a click on another title made that one the deleted one, and a key that passed the
/// arrow before it went to the title that was left.
bool TForm::TVigia::Saindo() {
    return EmExecucao && !EmExecucao->isVisible();
}

/// Once the window that a command has brought forward has the keyboard. What was struck before is for it as well: a sum
/// for the calculator would go over the title in the list.
void TForm::TVigia::Abriu() {
    Abrindo = false;
    Fila->Passa(Aberta->winId());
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
    // Where the window manager held the press back, the pointer has gone on since: Cancelar was not clicked.
    const bool soltou = evento.type() == QEvent::MouseButtonRelease;
    if ((soltou || evento.type() == QEvent::MouseMove) && clicada_ == &janela) {
        constexpr qint64 UmInstante = 10;
        const auto& mouse = static_cast<QMouseEvent&>(evento);
        const auto desde = static_cast<qint64>(mouse.timestamp() - clicou_);
        if (clicou_ != 0 && std::abs(desde) < UmInstante && mouse.globalPosition().toPoint() != ponto_) {
            if (soltou) Clica(janela, janela.mapFromGlobal(ponto_), mouse);
            return true;
        }
    }
    const bool clique = evento.type() == QEvent::MouseButtonPress || evento.type() == QEvent::MouseButtonDblClick ||
                        evento.type() == QEvent::MouseButtonRelease;
    if (clique) {
        const auto& mouse = static_cast<QMouseEvent&>(evento);
        // It is for the title that the click before has missed. A message that has opened since is answered all the
        // same.
        if (&janela == Fechadas.Abaixo() && fila_.SegueCliquePerdido(mouse.timestamp())) return true;
        if (fila_.Retem(mouse, janela.winId(), &janela != entrada_)) return true;
        if (&janela == entrada_ && soltou && clicada_) {  // whose press has not waited for it
            auto& sua = static_cast<QWindow&>(*clicada_);
            return Clica(sua, sua.mapFromGlobal(ponto_), mouse), true;
        }
        if (!janela.isVisible()) {
            if (!PassaDaFechada(janela, mouse) && !soltou) fila_.Perde({QEvent::MouseButtonPress, mouse.timestamp()});
            return true;
        }
    }
    switch (evento.type()) {
        case QEvent::MouseButtonDblClick:
            // The desktop gives the keyboard to where the second press falls, such as the menu: an Esc would log off
            // there.
            if (Aberta && Aberta->isVisible() && Aberta->windowHandle() != clicada_) Aberta->activateWindow();
            [[fallthrough]];
        case QEvent::MouseButtonPress: return SegundoToque(&janela, static_cast<QMouseEvent&>(evento));
        case QEvent::ShortcutOverride:
            if (evento.spontaneous()) evento.accept();  // no shortcut overtakes the keys before it
            return evento.spontaneous();
        case QEvent::KeyPress:
        case QEvent::KeyRelease: {
            const auto& tecla = static_cast<QKeyEvent&>(evento);
            if (!evento.spontaneous())
                return evento.type() == QEvent::KeyPress &&
                       Fechadas.RepeteAResposta(TeclaDe(tecla, nullptr), tecla.timestamp());
            fila_.Chega(tecla, janela.winId());
            return true;
        }
        default: return false;
    }
}

/// Whether a click is on a window that obeys nothing, and whoever clicked could see the one that blocks it. That click
/// means nothing, and what is typed next is for the other one: of 1500,00, 500,00 was stored.
bool TForm::TVigia::SabiaBloqueada(WId clicada, quint32 momento) const {
    constexpr int TempoDeReacao = 300;
    const QWindow* janela = JanelaDe(clicada);
    const QWidget* modal = QApplication::activeModalWidget();
    if (!janela || !modal || EhOuDepende(janela, *modal->windowHandle())) return false;
    const qint64 agora = QDeadlineTimer::current().deadline();
    return agora - static_cast<qint32>(agora - momento) > bloqueou_ + TempoDeReacao;
}

/// After a pause of the whole computer, or of the line to a remote desktop, a burst has one moment for all. Each press
/// gets its own, by which it is known from then on: of 1500, with a click after it, 15 was stored. A release gets none,
/// or the next press of that key would pass for the rest of a repetition, whose two halves share theirs.
void TForm::TVigia::Distingue(quint32& momento, bool apertou) {
    constexpr quint32 UmaRajada = 100;
    if (apertou_ - momento < UmaRajada) momento = apertou ? apertou_ + 1 : 0;
    if (apertou) apertou_ = momento;
}

bool TForm::TVigia::nativeEventFilter(const QByteArray& tipo, void* evento, qintptr*) {
    constexpr int ApertouTecla = 2, SoltouTecla = 3, PerdeuTeclado = 10, DeExtensao = 35;
    if (tipo != "xcb_generic_event_t") return false;
    switch (*static_cast<quint8*>(evento) & 0x7f) {
        case ApertouTecla: AnunciaTecla(*static_cast<TTeclaDoX11*>(evento), QEvent::KeyPress); break;
        case SoltouTecla: AnunciaTecla(*static_cast<TTeclaDoX11*>(evento), QEvent::KeyRelease); break;
        case DeExtensao: AnunciaClique(*static_cast<TCliqueDoX11*>(evento)); break;
        // Qt tells it later, as another window of ours may follow. Else it is with another program, and stays there.
        case PerdeuTeclado: assentou_.stop(); break;
        default: break;
    }
    return false;
}

void TForm::TVigia::AnunciaTecla(TTeclaDoX11& tecla, QEvent::Type tipo) {
    const bool apertou = tipo == QEvent::KeyPress;
    Distingue(tecla.Momento, apertou);
    if (!TTrabalhoLongo::TomaEntrada()) {
        // Where the desktop leaves the keyboard with a window that a modal one blocks, Qt drops it.
        const QWidget* modal = QApplication::activeModalWidget();
        const QWindow* emUso = QGuiApplication::focusWindow();
        const bool entrega = !modal || !emUso || EhOuDepende(emUso, *modal->windowHandle());
        const WId sua = std::exchange(tecla.Janela, static_cast<quint32>(entrada_->winId()));
        return fila_.Anuncia(tipo, tecla.Momento, sua, entrega);
    }
    // What comes during long work reaches no window. Nor must the first digits of that amount, typed before it.
    fila_.Esvazia();
    if (apertou) fila_.Perde({tipo, tecla.Momento});
}

/// X11 tells of the mouse's click, and then of the pointer's, which Qt heeds.
void TForm::TVigia::AnunciaClique(TCliqueDoX11& clique) {
    constexpr int Apertou = 4, Soltou = 5, UltimoBotao = 3;
    if ((clique.Evento != Apertou && clique.Evento != Soltou) || clique.Botao > UltimoBotao) return;
    const bool doPonteiro = clique.Aparelho != clique.Origem;
    if (clique.Evento == Apertou && !(doPonteiro && fila_.VemClique(clique.Momento, clique.Lugar))) {
        const quint32 doX11 = clique.Momento;
        Distingue(clique.Momento, true);
        // The second press of a double click may well come to the button's window when the first has opened the next.
        const bool segundo = clique.Momento - clicou_ < quint64(QApplication::doubleClickInterval());
        fila_.AnunciaClique(clique.Momento, doX11, clique.Lugar, segundo || SabiaBloqueada(clique.Lugar[1], doX11));
    }
    if (!doPonteiro) return;
    // Where nothing has to be obeyed before it, Qt hands it to its own window.
    if (clique.Evento == Apertou) naFila_ = !fila_.EhPrimeiro(clique.Momento);
    if (naFila_) clique.Lugar[1] = static_cast<quint32>(entrada_->winId());
}

/// Who gets a key that was sent to that window: the list, the message or another window that has opened since, or the
/// one below, if it has closed.
QWindow* TForm::TVigia::Destino(WId janela) {
    if (const QWidget* lista = QApplication::activePopupWidget()) return lista->windowHandle();
    if (Abrindo && Aberta && Aberta->isVisible()) return Aberta->windowHandle();
    QWindow* destino = JanelaDe(janela);
    if (!destino || !destino->isVisible()) destino = Fechadas.Abaixo();
    if (!destino) destino = Fechadas.EmUso();
    const QWidget* modal = QApplication::activeModalWidget();
    if (!modal || EhOuDepende(destino, *modal->windowHandle())) return destino;
    QWindow* emUso = QGuiApplication::focusWindow();
    return EhOuDepende(emUso, *modal->windowHandle()) ? emUso : modal->windowHandle();
}

/// A key also waits until its window has the keyboard. Some desktops leave that with whoever types on, unless asked
/// again, or refuse it to a window on another workspace.
bool TForm::TVigia::Pronto(const TFilaDeEntrada::TEntrada& entrada) {
    constexpr int TempoParaAtender = 500, TempoParaAbrir = 3000;
    if (Saindo()) return false;
    QWindow* destino = entrada.EhClique() ? nullptr : Destino(entrada.Janela);
    if (!destino || destino->type() == Qt::Popup || destino == QGuiApplication::focusWindow()) return true;
    if (std::exchange(esperada_, destino) != destino) {
        espera_.setRemainingTime(Abrindo ? TempoParaAbrir : TempoParaAtender);
        if (Abrindo) destino->requestActivate();
    }
    if (!espera_.hasExpired()) return false;
    if (std::exchange(Abrindo, false)) fila_.Perde(entrada);  // the one below would get it
    return true;
}

void TForm::TVigia::Obedece(const TFilaDeEntrada::TEntrada& entrada) {
    const QWidget* modal = QApplication::activeModalWidget();
    if (entrada.EhClique()) {
        const QPointer janela = JanelaDe(entrada.Janela);
        const bool bloqueada = modal && janela && janela->isVisible() && !EhOuDepende(janela, *modal->windowHandle());
        if (!janela || bloqueada) return fila_.Perde(entrada);
        for (const auto& evento : entrada.Eventos) {
            if (janela) Clica(*janela, janela->mapFromGlobal(entrada.Lugar), static_cast<QMouseEvent&>(*evento));
        }
        return;
    }
    const QPointer destino = Destino(entrada.Janela);
    if (!destino) return;
    if (Fechadas.Tem(entrada.Janela)) Fechadas.Desviou(entrada.Momento);
    QEvent& evento = *entrada.Eventos[0];
    const QWidget* lista = QApplication::activePopupWidget();
    if (evento.type() == QEvent::InputMethod) {
        auto* foco = lista ? lista->focusWidget() : qobject_cast<QWidget*>(destino->focusObject());
        const QString letra = static_cast<QInputMethodEvent&>(evento).commitString();
        TForm* form = FormDe(foco);
        // As that of "não", which answers in full.
        if (!foco ||
            (form && restoDaResposta_.Inclui({.Texto = letra}, entrada.Momento, Digitavel(form->ControleAtivo()))))
            return;
        return Escreve(foco, restoDaResposta_.Retida() + letra);
    }
    // An open list heeds Enter and Esc before they are pressed, and closes. In the window below Enter would pass the
    // next field.
    if (lista && evento.type() == QEvent::KeyPress) {
        const auto& tecla = static_cast<QKeyEvent&>(evento);
        QKeyEvent antes(QEvent::ShortcutOverride, tecla.key(), tecla.modifiers(), tecla.text(), tecla.isAutoRepeat());
        antes.setTimestamp(tecla.timestamp());
        QWidget* foco = lista->focusWidget();
        QCoreApplication::sendEvent(foco ? foco : const_cast<QWidget*>(lista), &antes);
        if (!QApplication::activePopupWidget()) return;
    }
    if (destino) QCoreApplication::sendEvent(destino, &evento);
}

/// A click on a window that has closed since is for what lies below: another title's payment would be typed into the
/// field that had the list.
bool TForm::TVigia::PassaDaFechada(const QWindow& fechada, const QMouseEvent& mouse) {
    const bool lista = fechada.type() == Qt::Popup;
    QWindow* abaixo = lista ? fechada.transientParent() : Fechadas.Tem(&fechada) ? Fechadas.Abaixo() : nullptr;
    const QWidget* modal = QApplication::activeModalWidget();
    if (!abaixo || (modal && !EhOuDepende(abaixo, *modal->windowHandle()))) return false;
    // Its Gravar or Sim, or the row that was chosen, pressed again because that took its time.
    const QWidget* janela = QWidget::find(fechada.winId());
    const int distancia = (mouse.globalPosition().toPoint() - ponto_).manhattanLength();
    if ((clicada_ == &fechada && distancia < QApplication::startDragDistance()) ||
        (janela && qobject_cast<QAbstractButton*>(janela->childAt(mouse.position().toPoint()))))
        return false;
    Clica(*abaixo, abaixo->mapFromGlobal(mouse.globalPosition()), mouse);
    return true;
}

/// Offers a key to the form on which `alvo` has the focus, unless it was pressed twice, or typed on a button.
bool TForm::TVigia::Oferece(TForm* form, const QObject* alvo, const QKeyEvent& evento, const TTecla& tecla) {
    if (LetraDeComando.Repete(form, tecla, evento.isAutoRepeat())) return true;
    if (restoDaResposta_.Inclui(tecla, evento.timestamp(), Digitavel(tecla.Controle))) return true;
    if (const QString retida = restoDaResposta_.Retida(); !retida.isEmpty()) {
        Escreve(form->focusWidget(), retida + evento.text());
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

void TForm::TVigia::Escreve(QObject* foco, const QString& texto) {
    const QScopedValueRollback escrevendo(escrevendo_, true);
    QInputMethodEvent evento;
    evento.setCommitString(texto);
    QCoreApplication::sendEvent(foco, &evento);
}

/// An accented letter, which two keys make. It waits for those before it: JOÃO, typed while the program was busy,
/// became ÃJOO. Then it is a key like them, for the lists that are searched by typing: ÉRICA would find RICARDO there.
bool TForm::TVigia::Compos(QWidget* alvo, const QString& letra) {
    if (letra.isEmpty()) return false;
    if (!escrevendo_ && fila_.Chega(letra)) return true;
    TForm* form = FormDe(alvo);
    return form && alvo == form->focusWidget() && form->TrataTecla({.Texto = letra, .Controle = form->ControleAtivo()});
}

/// A key that is held down ends with the window that it was pressed in, and Esc takes one step. A hand that rests on it
/// must not close the windows below as well, nor answer the message that it has opened.
bool TForm::TVigia::Sobra(const QKeyEvent& tecla, TForm* form) {
    // A repetition is released and pressed in one moment. Qt overlooks some while windows come and go.
    const bool segurada = tecla.isAutoRepeat() || (tecla.timestamp() != 0 && Momento(tecla) == solta_);
    if (segurada) return form && (tecla.key() == Qt::Key_Escape || form != apertadaEm_);
    apertadaEm_ = form;
    return false;
}

/// Whether it ends a double click that began in another window or panel, such as a list that the first press shut. It
/// would move the focus to whatever lies below, and the next field's text into some title's value. A slow one, which Qt
/// takes for two clicks, would take a table out of the backup that the first press opened.
bool TForm::TVigia::SegundoToque(QObject* janela, const QMouseEvent& mouse) {
    constexpr quint64 TempoDeUmEngano = 800;
    const QWidget* painel = PainelSob(static_cast<QWindow&>(*janela), mouse.position().toPoint());
    if (mouse.type() == QEvent::MouseButtonDblClick) return clicada_ != janela || painelClicado_ != painel;
    // Qt announces a double click by one more press, which it delivers to no control.
    if (mouse.flags() & Qt::MouseEventCreatedDoubleClick) return false;
    const QPoint ponto = mouse.globalPosition().toPoint();
    const auto* anterior = static_cast<QWindow*>(clicada_.get());
    const auto* atual = static_cast<QWindow*>(janela);
    // A press beside an open list closes it, and is then for what lies there.
    const bool abriuOuFechou =
        anterior == atual ? painelClicado_ != painel : clicouNoModal_ || (anterior && anterior->isVisible());
    if (abriuOuFechou && atual->type() != Qt::Popup && clicou_ != 0 && mouse.timestamp() - clicou_ < TempoDeUmEngano &&
        (ponto - ponto_).manhattanLength() < QApplication::startDragDistance())
        return true;
    // The desktop takes a moment to give it the keyboard: of 1987,65, typed after a click beside the calculator, 87,65
    // was stored.
    const bool temTeclado = atual == QGuiApplication::focusWindow();
    const bool recebe = !temTeclado && atual->type() != Qt::Popup && !(atual->flags() & Qt::WindowDoesNotAcceptFocus);
    Aberta = recebe ? FormDe(QWidget::find(atual->winId())) : nullptr;
    Abrindo = Aberta;
    if (temTeclado) fila_.Passa(atual->winId());
    LetraDeComando.Clicou();
    clicou_ = mouse.timestamp();
    ponto_ = ponto;
    clicada_ = janela;
    painelClicado_ = painel;
    clicouNoModal_ = atual->isModal();
    return false;
}

}  // namespace torvic
