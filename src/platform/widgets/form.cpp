#include "platform/widgets/form.h"

#include <QAbstractItemView>
#include <QAbstractNativeEventFilter>
#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QMenu>
#include <QScopedValueRollback>
#include <QScreen>
#include <QTimer>
#include <QWindow>

#include <limits>

#include "platform/widgets/ajuste.h"
#include "platform/widgets/controles/vinculo.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"
#include "platform/widgets/teclas_desviadas.h"

namespace torvic {
namespace {

TTecla TeclaDe(const QKeyEvent& evento, QWidget* controle) {
    return {.Codigo = evento.key() == Qt::Key_Enter ? Qt::Key_Return : evento.key(),
            .Modificadores = evento.modifiers() & ~Qt::KeypadModifier,
            .Texto = evento.text(),
            .Controle = controle};
}

TLetraDeComando letraDeComando;
TRespostaRepetida respostaRepetida;

/// Whether a letter typed there would begin to change a stored record.
bool SobreGravado(const QWidget* controle) {
    const auto* grade = dynamic_cast<const TGrade*>(controle);
    const auto* vinculado = dynamic_cast<const TControleDeDados*>(controle);
    const TDataset* dados = grade ? grade->Dataset() : vinculado ? vinculado->Dataset() : nullptr;
    return dados && !dados->EmEdicao();
}

/// The style must be in place before the first widget of a form is made.
QWidget* SemPai() {
    AplicaEstilo();
    return nullptr;
}

/// Qt would centre the contents alone, and could leave the title bar off the screen. Just after a dialog has closed no
/// window is active yet, and the screen takes its place.
void Centraliza(QWidget& janela, const QWidget* fundo) {
    const QRect tela = (fundo ? fundo : &janela)->screen()->availableGeometry();
    QRect quadro({}, janela.size() + tela.size() - TamanhoMaximo(fundo ? fundo : &janela));
    quadro.moveCenter(fundo ? fundo->frameGeometry().center() : tela.center());
    janela.move(std::max(tela.left(), std::min(quadro.left(), tela.right() + 1 - quadro.width())),
                std::max(tela.top(), std::min(quadro.top(), tela.bottom() + 1 - quadro.height())));
}

/// The buttons of a bar take no focus, and not all have a letter: this menu is the keyboard's way to them, and to the
/// other buttons of the form, or of the panel that lies over it. They stand as they are read.
void MostraComandos(QWidget& area) {
    QList<QAbstractButton*> botoes = area.findChildren<QAbstractButton*>();
    botoes.removeIf([](const QAbstractButton* botao) {
        const bool comando = qobject_cast<const QToolButton*>(botao) || qobject_cast<const QPushButton*>(botao);
        return !comando || botao->text().isEmpty() || !botao->isVisible() || !botao->isEnabled();
    });
    std::ranges::stable_sort(botoes, {}, [&area](const QAbstractButton* botao) {
        const QPoint centro = botao->mapTo(&area, botao->rect().center());
        return std::pair(centro.y(), centro.x());
    });
    auto* menu = new QMenu(&area);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (QAbstractButton* botao : botoes) {
        QObject::connect(menu->addAction(botao->icon(), botao->text()), &QAction::triggered, botao,
                         &QAbstractButton::click, Qt::QueuedConnection);
    }
    if (menu->isEmpty()) return menu->deleteLater();
    menu->popup(area.mapToGlobal(QPoint(Margem, Margem)));
    menu->setActiveAction(menu->actions().first());
}

void AvisaCinza(const QAbstractButton& botao) {
    if (TForm::AoTeclarCinza) TForm::AoTeclarCinza(botao.text().remove('&'));
}

/// The window that the user is working in, which may be one that the top modal window opened without waiting.
QWidget* JanelaEmUso() {
    QWidget* modal = QApplication::activeModalWidget();
    QWidget* ativa = QApplication::activeWindow();
    if (!modal) return ativa;
    const auto depende = [modal](QWidget* outra) { return modal->windowHandle()->isAncestorOf(outra->windowHandle()); };
    if (ativa && ativa->isVisible()) return depende(ativa) ? ativa : modal;
    // Just after a dialog has closed no window is active yet, and the modal one must not rise over its preview.
    for (TForm* form : FormsAbertos()) {
        if (form->isMaximized() && depende(form)) return form;
    }
    return modal;
}

/// Qt never returns from a ring of owners, as of the guide that is called from a message of its own. What depended on
/// `janela` passes to its former owner.
void Subordina(QWindow& janela, QWindow& dona) {
    for (QWindow* elo = &dona; elo; elo = elo->transientParent()) {
        if (elo->transientParent() == &janela) elo->setTransientParent(janela.transientParent());
    }
    janela.setTransientParent(&dona);
}

/// A modal window that is minimised alone leaves windows on the screen that obey nothing. They go with it, and all come
/// back with any of them.
void AcompanhaMinimizacao(TForm* form) {
    static QList<QPointer<TForm>> recolhidos;
    auto* modal = dynamic_cast<TForm*>(QApplication::activeModalWidget());
    if (!modal || (form != modal && !recolhidos.contains(form))) return;
    if (form == modal && form->isMinimized() && recolhidos.isEmpty()) {
        for (TForm* outro : FormsAbertos())
            if (outro != modal && !outro->isMinimized()) recolhidos << outro;
        for (TForm* outro : QList(recolhidos)) outro->setWindowState(outro->windowState() | Qt::WindowMinimized);
    } else if (!form->isMinimized() && !recolhidos.isEmpty()) {
        for (const auto& outro : std::exchange(recolhidos, {}))
            if (outro) outro->setWindowState(outro->windowState() & ~Qt::WindowMinimized);
        modal->TrazParaFrente();
    }
}

}  // namespace

/// Watches the whole application, so that a form sees keys and focus moves before its controls do.
class TForm::TVigia : public QObject, public QAbstractNativeEventFilter {
public:
    TVigia() : QObject(qApp) {
        qApp->installEventFilter(this);
        qApp->installNativeEventFilter(this);
        connect(qApp, &QApplication::focusChanged, this, [](QWidget*, QWidget* novo) {
            TForm* form = FormDe(novo);
            if (!form) return;
            if (!form->ativo_ || form->ativo_->isVisible()) return form->AcompanhaFoco();
            // While a page turns, Qt passes the focus through the control after the pages, which nobody entered.
            Depois(form, [form] { form->AcompanhaFoco(); });
        });
    }

    bool eventFilter(QObject* alvo, QEvent* evento) override {
        const auto tipo = evento->type();
        if (alvo->isWindowType() && (tipo == QEvent::MouseButtonPress || tipo == QEvent::MouseButtonDblClick) &&
            SegundoToque(alvo, *static_cast<QMouseEvent*>(evento))) {
            return true;
        }
        if (tipo == QEvent::ShortcutOverride && QApplication::activePopupWidget())
            daLista_ = static_cast<QKeyEvent*>(evento)->timestamp();
        if ((tipo == QEvent::KeyPress || tipo == QEvent::KeyRelease) && alvo->isWindowType() &&
            static_cast<QKeyEvent*>(evento)->timestamp() != daLista_) {
            // What was typed after Tab, while the program was busy, still comes to the list that Tab has closed. It is
            // for the window below, or 1500 would become 500 in the next field.
            const auto& janela = static_cast<QWindow&>(*alvo);
            if (janela.type() == Qt::Popup && !janela.isVisible() && janela.transientParent()) {
                QCoreApplication::sendEvent(janela.transientParent(), evento);
                return true;
            }
        }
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
        if (tipo == QEvent::KeyPress && alvo->isWidgetType() && Sobra(*static_cast<QKeyEvent*>(evento), form))
            return true;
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
        if (tipo == QEvent::KeyPress) {
            if (letraDeComando.Repete(form, tecla, static_cast<QKeyEvent*>(evento)->isAutoRepeat())) return true;
            if (respostaRepetida.Repete(tecla, static_cast<QKeyEvent*>(evento)->timestamp(),
                                        SobreGravado(tecla.Controle)))
                return true;
            if (qobject_cast<QAbstractButton*>(alvo) && texto_.TemEsteBranco(tecla)) return true;
            const auto obedecendo = letraDeComando.Obedece(tecla);
            const QPointer aindaAberto(form);
            const bool noPainel = form->PainelAberto();
            const bool tratada = form->TrataTecla(tecla);
            // What lies under a panel that the letter has closed may have another command of that letter.
            if (aindaAberto && noPainel && !form->PainelAberto()) letraDeComando.Abriu(form);
            return tratada;
        }
        if (tipo == QEvent::KeyRelease) {
            if (form->status_) form->status_->EstadoTeclado();
            return false;
        }
        if (!form->TemAtalho(tecla)) return false;
        evento->accept();  // keeps it from Qt's own shortcuts, which act late and stall on repeated letters
        return true;
    }

    bool nativeEventFilter(const QByteArray& tipo, void* evento, qintptr*) override {
        struct TTeclaDoX11 {
            quint8 Tipo, Codigo;
            quint16 Sequencia;
            quint32 Momento, Raiz, Janela;
        };
        constexpr int Apertou = 2;
        const auto& tecla = *static_cast<const TTeclaDoX11*>(evento);
        if (tipo != "xcb_generic_event_t" || (tecla.Tipo & 0x7f) != Apertou) return false;
        rajada_.Chega(tecla.Momento, tecla.Janela);
        chegando_ = tecla.Momento;
        Depois(this, [this] {
            chegando_ = 0;
            EntregaCompostas(std::numeric_limits<quint64>::max());
        });
        return false;
    }

private:
    /// An accented letter, which two keys make and Qt hands over as soon as X11 has sent the second.
    struct TComposta {
        quint64 Momento;
        QString Letra;
        QPointer<QObject> Alvo;
        const QObject* Foco;
        const QWindow* Janela;
    };

    /// It waits for the keys that were typed before it: JOÃO, typed while the program was busy, became ÃJOO. Then it is
    /// a key like them, for the lists that are searched by typing: ÉRICA would find RICARDO there.
    bool Compos(QWidget* alvo, const QString& letra) {
        if (letra.isEmpty()) return false;
        if (chegando_ != 0) {
            compostas_.push_back({chegando_, letra, alvo, qApp->focusObject(), qApp->focusWindow()});
            return true;
        }
        TForm* form = FormDe(alvo);
        return form && alvo == form->focusWidget() &&
               form->TrataTecla({.Texto = letra, .Controle = form->ControleAtivo()});
    }

    void EntregaCompostas(quint64 antesDe) {
        while (!compostas_.empty() && compostas_.front().Momento < antesDe) {
            const TComposta composta = compostas_.takeFirst();
            // Like any key, it goes to a list that has opened since, or ITAÚ would find ITABUNA there.
            const QWidget* lista = QApplication::activePopupWidget();
            QObject* foco = lista ? lista->focusWidget() : nullptr;
            if (rajada_.Perdeu(composta.Momento) || (!foco && composta.Janela != qApp->focusWindow())) continue;
            if (!foco) foco = qApp->focusObject();
            if (foco == composta.Foco && composta.Alvo) foco = composta.Alvo;
            if (!foco) continue;
            const QScopedValueRollback<quint64> chegou(chegando_, 0);
            QInputMethodEvent evento;
            evento.setCommitString(composta.Letra);
            QCoreApplication::sendEvent(foco, &evento);
        }
    }

    /// A key that is held down ends with the window that it was pressed in, and Esc takes one step. A hand that rests
    /// on it must not close the windows below as well, nor answer the message that it has opened.
    bool Sobra(const QKeyEvent& tecla, TForm* form) {
        // A repetition is released and pressed in one moment. Qt overlooks some while windows come and go.
        const bool segurada = tecla.isAutoRepeat() || (tecla.timestamp() != 0 && Momento(tecla) == solta_);
        if (segurada) return form && (tecla.key() == Qt::Key_Escape || form != apertadaEm_);
        apertadaEm_ = form;
        return false;
    }

    /// Whether it ends a double click that began in another window or panel, such as a list that the first press shut.
    /// It would move the focus to whatever lies below, and the next field's text into some title's value. A slow one,
    /// which Qt takes for two clicks, would take a table out of the backup that the first press opened.
    bool SegundoToque(QObject* janela, const QMouseEvent& mouse) {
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
        if (abriuOuFechou && atual->type() != Qt::Popup && clicou_ != 0 &&
            mouse.timestamp() - clicou_ < TempoDeUmEngano &&
            (ponto - ponto_).manhattanLength() < QApplication::startDragDistance())
            return true;
        clicou_ = mouse.timestamp();
        ponto_ = ponto;
        clicada_ = janela;
        painelClicado_ = painel;
        clicouNoModal_ = atual->isModal();
        return false;
    }

    static const QWidget* PainelSob(const QWindow& janela, QPoint ponto) {
        const QWidget* area = QWidget::find(janela.winId());
        if (area) area = area->childAt(ponto);
        while (area && !dynamic_cast<const TPainelFlutuante*>(area)) area = area->parentWidget();
        return area;
    }

    static std::pair<int, quint64> Momento(const QKeyEvent& tecla) { return {tecla.key(), tecla.timestamp()}; }

    TRajada rajada_;
    TTextoNoBotao texto_;
    /// The key that X11 has just sent, while Qt looks at it.
    quint64 chegando_ = 0;
    QList<TComposta> compostas_;
    /// The last key that an open list was asked about, which Enter closes before it is pressed.
    quint64 daLista_ = 0;
    std::pair<int, quint64> solta_;
    QPointer<TForm> apertadaEm_;
    QPointer<QObject> clicada_;
    /// The floating panel in it, only to be compared.
    const QWidget* painelClicado_ = nullptr;
    quint64 clicou_ = 0;
    QPoint ponto_;
    bool clicouNoModal_ = false;
};

TForm::TForm(const QString& titulo, const QString& nome)
    : QDialog(SemPai(), Qt::Window),
      moldura_(new QVBoxLayout(this)),
      corpo_(new QVBoxLayout),
      rolagem_(new TRolagem(corpo_)) {
    [[maybe_unused]] static const auto* vigia = new TVigia;
    setWindowTitle(titulo);
    setObjectName(nome);
    setAttribute(Qt::WA_QuitOnClose, false);
    moldura_->setContentsMargins({});
    moldura_->setSpacing(0);
    moldura_->addWidget(rolagem_, 1);
    corpo_->setContentsMargins(Margem, Margem, Margem, Margem);
    corpo_->setSpacing(Espaco);
}

TBarraBotoes* TForm::Barra() {
    if (!barra_) moldura_->insertWidget(0, barra_ = new TBarraBotoes);
    return barra_;
}

void TForm::Monta(const TItens& itens) {
    corpo_->addWidget(Coluna(itens));
}

TRodape* TForm::Rodape() {
    if (!rodape_) moldura_->insertWidget(barra_ ? 2 : 1, rodape_ = new TRodape);
    return rodape_;
}

TBarraStatus* TForm::Status() {
    if (!status_) moldura_->addWidget(status_ = new TBarraStatus);
    return status_;
}

void TForm::DefineTamanho(int largura, int altura) {
    resize(QSize(largura, altura).boundedTo(TamanhoMaximo(this)));
}

void TForm::CabeNaTela() {
    const QSize limite = TamanhoMaximo(this);
    const auto estado = windowState();  // a resize forgets it
    ensurePolished();
    moldura_->activate();
    if (minimumSize() != minimumSize().boundedTo(limite)) setMinimumSize(minimumSize().boundedTo(limite));
    resize(TamanhoQueCabe(*this, *rolagem_, testAttribute(Qt::WA_Resized) ? size() : sizeHint(), limite));
    setWindowState(estado);
}

bool TForm::Executa() {
    const QPointer<QWidget> anterior = QApplication::activeWindow();
    const QPointer<TForm> vivo = this;
    const bool apagaAoFechar = testAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_DeleteOnClose, false);
    const bool esperando = QApplication::overrideCursor();
    if (esperando) QApplication::setOverrideCursor(Qt::ArrowCursor);

    hide();
    setModal(true);
    setResult(Rejected);
    show();
    if (isVisible()) exec();

    if (esperando) QApplication::restoreOverrideCursor();
    if (anterior && anterior->isVisible()) anterior->activateWindow();
    if (vivo && apagaAoFechar) deleteLater();
    return vivo && result() == Accepted;
}

void TForm::Mostra() {
    setAttribute(Qt::WA_DeleteOnClose);
    TrazParaFrente();
}

void TForm::TrazParaFrente() {
    const QWidget* modal = QApplication::activeModalWidget();
    if (modal && !isModal() && isVisible() && windowHandle()->transientParent() != modal->windowHandle()) hide();
    setWindowState(windowState() & ~Qt::WindowMinimized);
    show();
    raise();
    activateWindow();
    letraDeComando.Abriu(this);
}

void TForm::setVisible(bool visivel) {
    if (!visivel || isVisible()) return QDialog::setVisible(visivel);

    if (isWindow()) CabeNaTela();
    // A modal window blocks all but its own dependants, and a dependant stays above the window it belongs to.
    QWidget* dono = isModal() ? JanelaEmUso() : QApplication::activeModalWidget();
    if (const QWidget* fundo = dono ? dono : QApplication::activeWindow();
        isWindow() && fundo != this && !testAttribute(Qt::WA_Moved) && !isMaximized()) {
        Centraliza(*this, fundo);  // before `create`, after which a position leaves out the title bar
    }
    if (isWindow() && dono && dono != this) {
        create();
        Subordina(*windowHandle(), *dono->windowHandle());
    }
    if (!focusWidget()) {
        if (QWidget* primeiro = VizinhoNoFoco(this, nullptr, true)) primeiro->setFocus(Qt::TabFocusReason);
    }
    QDialog::setVisible(true);
    if (!std::exchange(jaMostrado_, true)) Protege([this] { Mostrou(); });
    AcompanhaFoco();
    letraDeComando.Abriu(this);
}

void TForm::done(int resultado) {
    if (!Protege([this] { Fechando(); })) return;
    if (windowType() == Qt::Window) fechouPronta_ = resultado == Accepted;
    SemEventosDeFoco([&] { QDialog::done(resultado); });
    respostaRepetida.FechouJanela();
}

void TForm::FechaPronta() {
    if (close()) fechouPronta_ = true;
}

void TForm::Atalho(QKeyCombination tecla, TAcao acao) {
    atalhos_.emplace_back(tecla, std::move(acao));
}

void TForm::Atalho(QKeyCombination tecla, QAbstractButton* botao) {
    Atalho(tecla, [this, botao] {
        if (botao->isVisibleTo(this)) botao->isEnabled() ? botao->click() : AvisaCinza(*botao);
    });
}

QWidget* TForm::ControleAtivo() const {
    for (QWidget* pai = focusWidget(); pai && pai != this; pai = pai->parentWidget()) {
        if (qobject_cast<QAbstractItemView*>(pai)) return pai;
    }
    return focusWidget();
}

void TForm::ProximoControle() {
    QWidget* atual = ControleAtivo();
    const TPainelFlutuante* painel = PainelAberto();
    Foco(
        VizinhoNoFoco(painel && painel->isAncestorOf(atual) ? static_cast<const QWidget*>(painel) : this, atual, true));
}

TPainelFlutuante* TForm::PainelAberto() const {
    const QObjectList& filhos = children();  // in stacking order
    for (auto i = filhos.rbegin(); i != filhos.rend(); ++i) {
        auto* painel = dynamic_cast<TPainelFlutuante*>(*i);
        if (painel && painel->Aberto()) return painel;
    }
    return nullptr;
}

void TForm::AcompanhaFoco() {
    if (focoSuspenso_ || !isVisible() || !ControleAtivo() || ControleAtivo() == ativo_) return;
    if (ativo_ && ativo_->isVisible() && ativo_->isEnabled()) {
        const QScopedValueRollback suspende(focoSuspenso_, true);
        const QWidget* destino = ControleAtivo();
        if (!Protege([this] { detalhe::DisparaSaida(ativo_); })) {
            saidaRecusada_ = true;
            if (ControleAtivo() == destino) Foco(ativo_);
        }
    }
    if (!ControleAtivo() || ControleAtivo() == ativo_) return;
    ativo_ = ControleAtivo();
    if (!QApplication::mouseButtons()) RolaAte(ativo_);  // nothing moves under a click
    Protege([this] { detalhe::DisparaEntrada(ativo_); });
}

void TForm::SemEventosDeFoco(const TAcao& acao) {
    const QScopedValueRollback suspende(focoSuspenso_, true);
    acao();
    ativo_ = ControleAtivo();
}

void TForm::TeclouEsc() {
    if (auto* painel = PainelAberto()) return painel->Fecha();
    close();
}

bool TForm::event(QEvent* evento) {
    if (evento->type() != QEvent::DeferredDelete) {
        const bool tratado = QDialog::event(evento);
        if (evento->type() == QEvent::WindowStateChange) AcompanhaMinimizacao(this);
        return tratado;
    }
    ApagaQuandoLivre();
    return true;
}

/// Any handler that began after the form was made may be its own, waiting in the loop of some modal window.
void TForm::ApagaQuandoLivre() {
    const bool adiado = detalhe::AdiaSeTratando(nascimento_, [form = QPointer(this)] {
        if (form) QTimer::singleShot(0, form, [form] { form->ApagaQuandoLivre(); });
    });
    if (!adiado) delete this;
}

void TForm::keyPressEvent(QKeyEvent* evento) {
    const TTecla tecla = TeclaDe(*evento, ControleAtivo());
    Protege([&] {
        if (tecla == Qt::Key_Escape) {
            TeclouEsc();
        } else if (tecla == Qt::Key_F1) {
            if (Ajuda) Ajuda(tecla.Controle ? tecla.Controle->objectName() : QString());
        } else if (tecla == Qt::Key_F10) {
            // The few buttons of a message take the focus, and its list would open on "Sim".
            TPainelFlutuante* painel = PainelAberto();
            if (windowType() == Qt::Window) MostraComandos(painel ? static_cast<QWidget&>(*painel) : *this);
        } else if (tecla != Qt::Key_Return) {
            evento->ignore();
        } else if (qobject_cast<QPushButton*>(tecla.Controle) || qobject_cast<QToolButton*>(tecla.Controle)) {
            static_cast<QAbstractButton*>(tecla.Controle)->click();
        } else {
            ProximoControle();
        }
    });
}

bool TForm::TrataTecla(const TTecla& tecla) {
    bool consumida = true;
    Protege([&] {
        if (detalhe::DisparaTecla(tecla) || Teclou(tecla)) return;
        for (const auto& [combinacao, acao] : atalhos_) {
            if (tecla == combinacao) return TAcao(acao)();
        }
        QAbstractButton* botao = BotaoDaTecla(tecla);
        const TPainelFlutuante* painel = PainelAberto();
        if (!botao) {
            // Qt's edits would type the letter of a command that there is not.
            consumida = tecla.Modificadores == Qt::AltModifier && !tecla.Texto.isEmpty() && tecla.Texto[0].isPrint();
            if (const QAbstractButton* cinza = BotaoDaTecla(tecla, true)) AvisaCinza(*cinza);
        } else if (!painel || !painel->Exclusivo || painel->isAncestorOf(botao)) {
            botao->click();
        }
    });
    return consumida;
}

QAbstractButton* TForm::BotaoDaTecla(const TTecla& tecla, bool cinza) const {
    const bool grava = tecla == (Qt::CTRL | Qt::Key_S);
    if (!grava && tecla.Modificadores != Qt::AltModifier) return nullptr;
    const auto responde = [&](const QString& rotulo) {
        if (grava) return rotulo == "&Gravar" || rotulo == "&Salvar";
        const QKeySequence letra = QKeySequence::mnemonic(rotulo);
        return !letra.isEmpty() && tecla == letra[0];
    };
    // Whoever saves what is typed in a panel does not mean the record below it.
    const QWidget* painel = PainelAberto();
    for (const QWidget* area : {painel, grava && painel ? nullptr : static_cast<const QWidget*>(this)}) {
        if (!area) continue;
        for (auto* botao : area->findChildren<QAbstractButton*>()) {
            if (responde(botao->text()) && botao->isVisible() && botao->isEnabled() != cinza) return botao;
        }
    }
    return nullptr;
}

bool TForm::TemAtalho(const TTecla& tecla) const {
    return BotaoDaTecla(tecla) || std::ranges::any_of(atalhos_, [&](const auto& a) { return tecla == a.first; });
}

TForm* FormDe(const QWidget* controle) {
    return controle ? dynamic_cast<TForm*>(controle->window()) : nullptr;
}

QWidget* VizinhoNoFoco(const QWidget* area, QWidget* atual, bool proximo) {
    QWidget* const inicio = atual ? atual : area->window();
    QWidget* candidato = inicio;
    do {
        candidato = proximo ? candidato->nextInFocusChain() : candidato->previousInFocusChain();
        if ((candidato->focusPolicy() & Qt::TabFocus) && !candidato->focusProxy() && candidato != area &&
            area->isAncestorOf(candidato) && candidato->isVisibleTo(area) && candidato->isEnabled() &&
            !(atual && atual != candidato && atual->isAncestorOf(candidato))) {
            return candidato;
        }
    } while (candidato != inicio);
    return nullptr;
}

std::vector<TForm*> FormsAbertos() {
    std::vector<TForm*> forms;
    for (QWidget* janela : QApplication::topLevelWidgets()) {
        auto* form = dynamic_cast<TForm*>(janela);
        if (form && form->isVisible()) forms.push_back(form);
    }
    return forms;
}

}  // namespace torvic
