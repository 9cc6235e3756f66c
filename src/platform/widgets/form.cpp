#include "platform/widgets/form.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QMenu>
#include <QScopedValueRollback>
#include <QScreen>
#include <QTimer>
#include <QWindow>

#include "platform/widgets/ajuste.h"
#include "platform/widgets/dependencia.h"
#include "platform/widgets/painel.h"
#include "platform/widgets/vigia.h"

namespace torvic {
namespace {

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
                         &QAbstractButton::click);
    }
    if (menu->isEmpty()) return menu->deleteLater();
    menu->popup(area.mapToGlobal(QPoint(Margem, Margem)));
    menu->setActiveAction(menu->actions().first());
}

void AvisaCinza(const QAbstractButton& botao) {
    if (TForm::AoTeclarCinza) TForm::AoTeclarCinza(botao.text().remove('&'));
}

/// The window that the user is working in, which may be one that the top modal window opened without waiting.
QWidget* JanelaEmUso(QWidget* ativa) {
    QWidget* modal = QApplication::activeModalWidget();
    if (!modal) return ativa;
    return ativa && EhOuDepende(ativa->windowHandle(), *modal->windowHandle()) ? ativa : modal;
}

/// A modal window that is minimised alone leaves windows on the screen that obey nothing, as a message on it does once
/// it is answered. They go with it, and all come back with any of them. That one keeps the keyboard unless it is
/// blocked, or a sum for the calculator would go over the title below.
void AcompanhaMinimizacao(TForm* form) {
    static QList<QPointer<TForm>> recolhidos;
    static bool recolhendo = false;
    const QWidget* modal = QApplication::activeModalWidget();
    if (form->isMinimized()) {
        if (!modal || !form->isModal() || !recolhidos.isEmpty()) return;
        for (TForm* outro : FormsAbertos())
            if (EhOuDepende(modal->windowHandle(), *outro->windowHandle()) || !outro->isMinimized())
                recolhidos << outro;
        // With none in use somebody looks at the desktop, and may choose a window there at once.
        recolhendo = QApplication::activeWindow();
        QTimer::singleShot(300, [] { recolhendo = false; });
        for (TForm* outro : QList(recolhidos)) outro->setWindowState(outro->windowState() | Qt::WindowMinimized);
    } else if (!recolhidos.isEmpty()) {
        // Some desktops meanwhile give the keyboard to one that is yet to go, and so bring back the modal one.
        if (form == modal && recolhendo) return form->setWindowState(form->windowState() | Qt::WindowMinimized);
        // For a moment, X11 also says so of a window that is just being minimised.
        QTimer::singleShot(100, form, [form] {
            if (form->isMinimized() || recolhidos.isEmpty()) return;
            QWidget* ativa = QApplication::activeWindow();
            auto* emUso = dynamic_cast<TForm*>(JanelaEmUso(ativa ? ativa : form));
            for (const auto& outro : std::exchange(recolhidos, {}))
                if (outro) outro->setWindowState(outro->windowState() & ~Qt::WindowMinimized);
            // Last, since Qt hands the keyboard that a blocked one gets as it comes back to the modal one, which would
            // else lie behind those that it blocks.
            if (!emUso) return;
            QTimer::singleShot(100, emUso, [emUso] {
                if (QWidget* modal = QApplication::activeModalWidget()) modal->raise();
                emUso->TrazParaFrente();
            });
        });
    }
}

}  // namespace

TForm::TForm(const QString& titulo, const QString& nome)
    : QDialog(SemPai(), Qt::Window),
      moldura_(new QVBoxLayout(this)),
      corpo_(new QVBoxLayout),
      rolagem_(new TRolagem(corpo_)) {
    [[maybe_unused]] static const auto* vigia = new TVigia;
    setWindowTitle(titulo);
    setObjectName(nome);
    // A question on the other screen would seem to be no answer at all, and get what is typed on for the next title.
    if (const QWindow* emUso = TVigia::Fechadas.EmUso()) setScreen(emUso->screen());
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
    if (isVisible()) {
        const QScopedValueRollback<QPointer<QWidget>> executa(TVigia::EmExecucao, this);
        exec();
    }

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
    if (modal && !isModal() && isVisible() && !EhOuDepende(windowHandle(), *modal->windowHandle()))
        Subordina(*windowHandle(), *modal->windowHandle());
    setWindowState(windowState() & ~Qt::WindowMinimized);
    show();
    raise();
    activateWindow();
    TVigia::Fechadas.Ativou(windowHandle());
    TVigia::Abre(*this);
    TVigia::LetraDeComando.Abriu(this);
}

void TForm::setVisible(bool visivel) {
    if (!visivel || isVisible()) return QDialog::setVisible(visivel);

    if (isWindow()) CabeNaTela();
    // A modal window blocks all but its own dependants, and a dependant stays above the window it belongs to.
    QWidget* ativa = QApplication::activeWindow();
    if (!ativa || !ativa->isVisible()) {
        const QWindow* ultima = TVigia::Fechadas.EmUso();
        ativa = ultima ? QWidget::find(ultima->winId()) : nullptr;
    }
    QWidget* dono = isModal() || windowType() == Qt::Popup ? JanelaEmUso(ativa) : QApplication::activeModalWidget();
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
    TVigia::LetraDeComando.Abriu(this);
    TVigia::Abrindo = false;
}

void TForm::done(int resultado) {
    if (!Protege([this] { Fechando(); })) return;
    if (windowType() == Qt::Window) fechouPronta_ = resultado == Accepted;
    if (isVisible() && (isModal() || isActiveWindow() || windowType() == Qt::Popup))
        TVigia::Fechadas.Fechou(windowHandle());
    SemEventosDeFoco([&] { windowType() == Qt::Popup ? hide() : QDialog::done(resultado); });
}

void TForm::FechaPronta() {
    if (!close()) return;
    fechouPronta_ = true;
    TVigia::Fechadas.Esquece();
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
