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

void Escreve(QObject* foco, const QString& texto) {
    QInputMethodEvent evento;
    evento.setCommitString(texto);
    QCoreApplication::sendEvent(foco, &evento);
}

const QWidget* PainelSob(const QWindow& janela, QPoint ponto) {
    const QWidget* area = QWidget::find(janela.winId());
    if (area) area = area->childAt(ponto);
    while (area && !dynamic_cast<const TPainelFlutuante*>(area)) area = area->parentWidget();
    return area;
}

/// Built anew, as Qt changes the place of an event that was kept once the next one comes.
void Clica(QWindow& janela, QPointF ponto, const QMouseEvent& mouse) {
    if (mouse.flags() & Qt::MouseEventCreatedDoubleClick) return;  // which is for no control
    QMouseEvent clique(mouse.type(), ponto, ponto, janela.mapToGlobal(ponto), mouse.button(), mouse.buttons(),
                       mouse.modifiers());
    clique.setTimestamp(mouse.timestamp());
    QCoreApplication::sendEvent(&janela, &clique);
}

constexpr quint64 Todas = std::numeric_limits<quint64>::max();

std::pair<int, quint64> Momento(const QKeyEvent& tecla) {
    return {tecla.key(), tecla.timestamp()};
}

}  // namespace

TForm::TVigia::TVigia() : QObject(qApp) {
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
        if (Aberta && nova == Aberta->windowHandle()) Abrindo = {};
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
    // A key that the program hands to a list has no moment.
    if (const auto momento = tipo == QEvent::ShortcutOverride ? static_cast<QKeyEvent*>(evento)->timestamp() : 0;
        momento != 0 && QApplication::activePopupWidget())
        daLista_ = momento;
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
    EntregaCompostas(static_cast<QInputEvent*>(evento)->timestamp());
    if ((tipo == QEvent::KeyPress || tipo == QEvent::ShortcutOverride) &&
        rajada_.Perdeu(static_cast<QKeyEvent*>(evento)->timestamp())) {
        evento->accept();
        return true;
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

/// Whether it was struck before the window that a command has opened got the keyboard, and comes to the one below,
/// which that window doesn't block: a sum for the calculator would go over the title in the list. Some desktops leave
/// the keyboard with whoever types on, unless asked again. They refuse it to a window on another workspace, and the one
/// below would obey no key any more.
bool TForm::TVigia::EhDaQueAbre(const QWindow& janela, const QKeyEvent& tecla) {
    constexpr int TempoParaAtender = 1000;
    if (Abrindo.hasExpired() || tecla.timestamp() == 0 || !Aberta || !Aberta->isVisible() ||
        &janela == Aberta->windowHandle())
        return false;
    if (Abrindo.isForever()) Abrindo.setRemainingTime(TempoParaAtender);
    rajada_.Chega(tecla.timestamp(), 0);
    Aberta->activateWindow();
    return true;
}

/// Qt's own dialogs, such as that for files, count as ours: what is typed on after its Enter is for the window below.
void TForm::TVigia::AcompanhaDialogo(QDialog& dialogo) {
    if (!dialogo.isVisible()) return Fechadas.Fechou(dialogo.windowHandle());
    Abrindo = {};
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
        auto& mouse = static_cast<QMouseEvent&>(evento);
        if (PassaDaFechada(janela, mouse)) return rajada_.Atendeu(mouse.timestamp()), true;
        // It is for the title that the click before has missed. A message that has opened since is answered all the
        // same.
        if (&janela == Fechadas.Abaixo() && rajada_.SegueCliquePerdido(mouse.timestamp())) return true;
        if (janela.isVisible()) rajada_.Atendeu(mouse.timestamp());
        if (Saindo() && janela.isVisible()) return Adia(mouse, &janela);
        EntregaAdiantadas(mouse.timestamp());
    }
    switch (evento.type()) {
        case QEvent::MouseButtonDblClick:
            // The desktop gives the keyboard to where the second press falls, such as the menu: an Esc would log off
            // there.
            if (Aberta && Aberta->isVisible()) Aberta->activateWindow();
            [[fallthrough]];
        case QEvent::MouseButtonPress: return SegundoToque(&janela, static_cast<QMouseEvent&>(evento));
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
        case QEvent::ShortcutOverride: {
            auto& tecla = static_cast<QKeyEvent&>(evento);
            if (evento.type() != QEvent::ShortcutOverride && FechouLista(tecla)) return true;
            if (PassaDaFechada(janela, tecla)) return true;
            if (evento.type() == QEvent::KeyRelease) return false;
            if (VeioAJanelaFechada(janela, tecla) || EhDaQueAbre(janela, tecla)) return true;
            EntregaAdiantadas(tecla.timestamp());
            if (Saindo() || rajada_.EsperaClique(tecla.timestamp())) {
                evento.accept();  // no shortcut overtakes them either
                return evento.type() == QEvent::ShortcutOverride || Adia(tecla, Saindo() ? nullptr : &janela);
            }
            return evento.type() == QEvent::KeyPress &&
                   Fechadas.RepeteAResposta(TeclaDe(tecla, nullptr), tecla.timestamp());
        }
        default: return false;
    }
}

/// Whether a click is on a window that obeys nothing, and whoever clicked could see the one that blocks it. That click
/// means nothing, and what is typed next is for the other one: of 1500,00, 500,00 was stored.
bool TForm::TVigia::SabiaBloqueada(WId clicada, quint32 momento) const {
    constexpr int TempoDeReacao = 300;
    const QWidget* janela = QWidget::find(clicada);
    const QWidget* modal = QApplication::activeModalWidget();
    if (!janela || !modal || EhOuDepende(janela->windowHandle(), *modal->windowHandle())) return false;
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
    struct TTeclaDoX11 {
        quint8 Tipo, Codigo;
        quint16 Sequencia;
        quint32 Momento, Raiz, Janela;
    };
    struct TCliqueDoX11 {
        quint8 Tipo, Extensao;
        quint16 Sequencia;
        quint32 Tamanho;
        quint16 Evento, Aparelho;
        quint32 Momento, Botao, Lugar[9];
        quint16 Origem;
    };
    constexpr int Apertou = 2, Soltou = 3, PerdeuTeclado = 10, DeExtensao = 35, Clicou = 4, UltimoBotao = 3;
    auto& tecla = *static_cast<TTeclaDoX11*>(evento);
    const int qual = tecla.Tipo & 0x7f;
    if (tipo != "xcb_generic_event_t") return false;
    // Qt tells it later, as another window of ours may follow. Else it is with another program, and stays there.
    if (qual == PerdeuTeclado) assentou_.stop();
    // What is typed after a click that no window gets is for another title. The second press of a double click may well
    // come to the button's window when the first one has opened the next.
    auto& clique = *static_cast<TCliqueDoX11*>(evento);
    if (qual == DeExtensao && clique.Evento == Clicou && clique.Botao <= UltimoBotao) {
        // X11 tells of the mouse's click, and then of the pointer's, which Qt heeds; beside an open list, a moment
        // later.
        constexpr quint32 UmMomento = 50;
        const bool doMouse = clique.Aparelho == clique.Origem;
        const auto mesmo = std::ranges::find_if(
            cliques_, [&](const TClique& outro) { return clique.Momento - outro.DoX11 < UmMomento; });
        if (!doMouse && mesmo != cliques_.end()) {
            clique.Momento = mesmo->Momento;
            // Of one that was held back, the second tells where the pointer is by then.
            if (clique.Lugar[1] == mesmo->Lugar[1]) std::ranges::copy(mesmo->Lugar, clique.Lugar);
            cliques_.erase(cliques_.begin(), mesmo + 1);
        } else {
            const quint32 doX11 = clique.Momento;
            Distingue(clique.Momento, true);
            if (doMouse) {
                cliques_.push_back({doX11, clique.Momento, {}});
                std::ranges::copy(clique.Lugar, cliques_.back().Lugar);
            }
            const bool segundo = clique.Momento - clicou_ < quint64(QApplication::doubleClickInterval());
            if (!segundo && !SabiaBloqueada(clique.Lugar[1], doX11)) rajada_.Chega(clique.Momento, TRajada::DoMouse);
        }
    }
    if (qual != Apertou && qual != Soltou) return false;
    Distingue(tecla.Momento, qual == Apertou);
    if (const QWindow* abaixo = Fechadas.Tem(tecla.Janela) ? Fechadas.Abaixo() : nullptr) {
        tecla.Janela = abaixo->winId();
        Fechadas.Desviou(tecla.Momento);
    }
    if (qual == Soltou) return false;
    // What comes during long work reaches no window. Nor must the first digits of that amount, typed before it.
    const bool perde = TTrabalhoLongo::EmCurso();
    if (perde) adiantadas_.clear();
    rajada_.Chega(tecla.Momento, perde ? 0 : tecla.Janela);
    chegando_ = tecla.Momento;
    Depois(this, [this] {
        chegando_ = 0;
        EntregaCompostas(Todas);
    });
    return false;
}

/// Whether it is the Enter or Esc that has closed a list, and has done its work. Pressed before a slow list had opened,
/// it comes to the window below: there Enter would pass the next field, and all that follows go one too far.
bool TForm::TVigia::FechouLista(const QKeyEvent& tecla) const {
    return tecla.timestamp() != 0 && tecla.timestamp() == daLista_ && !QApplication::activePopupWidget();
}

/// What was typed after Tab, while the program was busy, still comes to the list that Tab has closed. It is for the
/// window below, or 1500 would become 500 in the next field. So is a click there, or on any other window that has
/// closed: that title's payment would be typed into the field that had the list.
bool TForm::TVigia::PassaDaFechada(const QWindow& fechada, QInputEvent& evento) {
    const bool lista = fechada.type() == Qt::Popup;
    QWindow* abaixo = lista ? fechada.transientParent() : Fechadas.Tem(&fechada) ? Fechadas.Abaixo() : nullptr;
    if (fechada.isVisible() || !abaixo) return false;
    if (!evento.isPointerEvent()) return lista && (QCoreApplication::sendEvent(abaixo, &evento), true);
    const auto& mouse = static_cast<QMouseEvent&>(evento);
    const QWidget* modal = QApplication::activeModalWidget();
    if (modal && !EhOuDepende(abaixo, *modal->windowHandle())) return false;
    // Its Gravar or Sim, or the row that was chosen, pressed again because that took its time.
    const QWidget* janela = QWidget::find(fechada.winId());
    const int distancia = (mouse.globalPosition().toPoint() - ponto_).manhattanLength();
    if ((clicada_ == &fechada && distancia < QApplication::startDragDistance()) ||
        (janela && qobject_cast<QAbstractButton*>(janela->childAt(mouse.position().toPoint()))))
        return false;
    Clica(*abaixo, abaixo->mapFromGlobal(mouse.globalPosition()), mouse);
    return true;
}

bool TForm::TVigia::VeioAJanelaFechada(const QWindow& janela, const QKeyEvent& tecla) {
    if (janela.isVisible() || janela.type() == Qt::Popup) return false;
    const quint64 momento = tecla.timestamp();
    if (Fechadas.Tem(&janela)) {
        if (tecla.type() != QEvent::KeyPress || tecla.isAutoRepeat() || rajada_.Perdeu(momento)) return true;
        Fechadas.Desviou(momento);
        Adia(tecla);
    } else if (tecla.type() == QEvent::KeyPress && restoDaResposta_.Inclui(TeclaDe(tecla, nullptr), momento, true)) {
        restoDaResposta_.Retida();
        rajada_.Perdeu(momento);
    }
    return true;
}

bool TForm::TVigia::Adia(const QInputEvent& evento, QWindow* janela) {
    adiantadas_.push_back({std::shared_ptr<QInputEvent>(evento.clone()), janela});
    Depois(this, [this] { EntregaAdiantadas(Todas); });
    return true;
}

/// Once the command that had opened the closed window is over, unless it has opened another one.
void TForm::TVigia::EntregaAdiantadas(quint64 antesDe) {
    while (!adiantadas_.empty() && adiantadas_.front().Evento->timestamp() < antesDe) {
        const auto [evento, sua] = adiantadas_.front();
        const bool clique = evento->isPointerEvent();
        QWindow* janela = clique || sua ? sua.get() : Fechadas.Abaixo();
        const QWidget* modal = QApplication::activeModalWidget();
        const bool abriuOutra = modal && !EhOuDepende(janela, *modal->windowHandle());
        if ((Saindo() && !abriuOutra) || rajada_.EsperaClique(evento->timestamp()))
            return Depois(this, [this] { EntregaAdiantadas(Todas); });
        adiantadas_.removeFirst();
        if (!janela || (clique && !janela->isVisible()) || abriuOutra) {
            rajada_.Chega(evento->timestamp(), 0);
        } else if (clique) {
            const auto& mouse = static_cast<QMouseEvent&>(*evento);
            Clica(*janela, mouse.position(), mouse);
        } else {
            QCoreApplication::sendEvent(janela, evento.get());
        }
    }
}

/// Offers a key to the form on which `alvo` has the focus, unless it was pressed twice, or typed on a button.
bool TForm::TVigia::Oferece(TForm* form, const QObject* alvo, const QKeyEvent& evento, const TTecla& tecla) {
    if (LetraDeComando.Repete(form, tecla, evento.isAutoRepeat())) return true;
    if (restoDaResposta_.Inclui(tecla, evento.timestamp(), Digitavel(tecla.Controle))) return true;
    if (const QString retida = restoDaResposta_.Retida(); !retida.isEmpty()) {
        const QScopedValueRollback<quint64> chegou(chegando_, 0);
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

/// It waits for the keys that were typed before it: JOÃO, typed while the program was busy, became ÃJOO. Then it is a
/// key like them, for the lists that are searched by typing: ÉRICA would find RICARDO there.
bool TForm::TVigia::Compos(QWidget* alvo, const QString& letra) {
    if (letra.isEmpty()) return false;
    if (chegando_ != 0) {
        compostas_.push_back({chegando_, letra, alvo, qApp->focusObject(), qApp->focusWindow()});
        return true;
    }
    TForm* form = FormDe(alvo);
    return form && alvo == form->focusWidget() && form->TrataTecla({.Texto = letra, .Controle = form->ControleAtivo()});
}

void TForm::TVigia::EntregaCompostas(quint64 antesDe) {
    while (!compostas_.empty() && compostas_.front().Momento < antesDe) {
        const TComposta composta = compostas_.takeFirst();
        // Like any key, it goes to a list that has opened since, or ITAÚ would find ITABUNA there.
        const QWidget* lista = QApplication::activePopupWidget();
        QObject* foco = lista ? lista->focusWidget() : nullptr;
        if (rajada_.Perdeu(composta.Momento) || (!foco && composta.Janela != qApp->focusWindow())) continue;
        if (!foco) foco = qApp->focusObject();
        if (foco == composta.Foco && composta.Alvo) foco = composta.Alvo;
        if (!foco) continue;
        // As that of "não", which answers in full.
        TForm* form = FormDe(qobject_cast<QWidget*>(foco));
        if (form &&
            restoDaResposta_.Inclui({.Texto = composta.Letra}, composta.Momento, Digitavel(form->ControleAtivo())))
            continue;
        const QScopedValueRollback<quint64> chegou(chegando_, 0);
        Escreve(foco, restoDaResposta_.Retida() + composta.Letra);
    }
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
    Aberta = nullptr;
    LetraDeComando.Clicou();
    clicou_ = mouse.timestamp();
    ponto_ = ponto;
    clicada_ = janela;
    painelClicado_ = painel;
    clicouNoModal_ = atual->isModal();
    return false;
}

}  // namespace torvic
