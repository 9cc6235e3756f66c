#include "app/menu/menu_principal.h"

#include <QBoxLayout>
#include <QDeadlineTimer>
#include <QListWidget>
#include <QPainter>
#include <QScreen>
#include <QThread>
#include <QWindow>

#include "activities/mensageiro/painel_usuarios.h"
#include "app/acesso/entrada.h"
#include "app/acesso/frame_senha.h"
#include "app/inicio/saida.h"
#include "app/janelas/autoria.h"
#include "app/marca.h"
#include "app/menu/mesa.h"
#include "base/erro.h"
#include "common/sessao/carga.h"
#include "core/avisos.h"
#include "core/avisos/pecas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/telas.h"
#include "db/acesso/se_puder.h"
#include "db/conexoes.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"

namespace torvic {
namespace {

/// The desktop takes a moment to activate a window, and until then a question would open over the one before.
void AtivaJa(TForm& form) {
    const QPointer<TForm> vivo = &form;
    form.TrazParaFrente();
    for (const QDeadlineTimer limite(500); vivo && !form.isActiveWindow() && !limite.hasExpired(); AtualizaTela()) {
        QThread::msleep(2);
    }
}

/// The form may ask about its unsaved work, and the question does not say whose it is. False when it stays open.
bool FechaAVista(const QPointer<TForm>& form) {
    AtivaJa(*form);
    return !form || form->close();
}

/// Chats and the calculator stay above the menu, also when the keyboard passes to it from another one that was closed.
bool FechaOQueEstaAcima() {
    for (TForm* form : FormsAbertos()) {
        const bool acima = form->windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint) && !form->isMinimized();
        if (!acima || dynamic_cast<TRumbellUsuario*>(form)) continue;
        FechaAVista(form);
        return true;
    }
    return false;
}

}  // namespace

TMenuPrincipal::TMenuPrincipal() : TForm(" Torvic Cobrança", NomeDoMenu), marcaDagua_(MarcaTorvic(96)) {
    Corpo()->setContentsMargins({});
    Atalho(Qt::Key_F2, MostraAutoria);
}

void TMenuPrincipal::Apresenta() {
    // The edition is not known before the first login.
    const QString edicao = Variaveis.EdicaoSistema.isEmpty() ? "" : Variaveis.EdicaoSistema + " - ";
    setWindowTitle(" " + PrimeiraMaiuscula(Variaveis.NomeModulo) + " - " + edicao + Variaveis.VersaoSistema + " [ " +
                   Variaveis.CodigoMaquina + " ]");
    fundoEspecial_.load(CaminhoPrograma("logoespecial.jpg"));
    setGeometry(screen()->availableGeometry());  // for desktops that do not maximise
    setWindowState(Qt::WindowMaximized);
    MostraJa(this);
}

void TMenuPrincipal::EntradaSenha() {
    ParaTimers();
    FechaFormsClasse<TRumbellUsuario>();
    Protege(SaiDoSistema);
    Reconecta(TcDb->Rede);
    CarregaLogomarca();
    SePuder(CarregaBackupProgramado);
    auto* login = new TFrameSenhaEntrada([this] { MontaMenu(); }, [this] { SaidaClick(); });
    mesa_ = nullptr;
    Exibe(login, Qt::AlignCenter);
    tcTempo_.LigaRelogio();
    activateWindow();
    login->EditarSenha();
}

void TMenuPrincipal::MontaMenu() {
    houveAcesso_ = true;
    FechouPronta();  // what the login showed is over
    mesa_ = new TMesa;
    Exibe(mesa_);
    activateWindow();
    Foco(mesa_->MenuErp());
    TTcTempo::TmRelogioTimer();
    Protege(AbreRumbellUsuario);
}

void TMenuPrincipal::RefazMenu() {
    // Later, since one of the menu's own buttons is asking.
    if (mesa_) Depois(mesa_, [mesa = mesa_] { mesa->RefazMenu(); });
    update();
}

void TMenuPrincipal::Exibe(QWidget* conteudo, Qt::Alignment alinhamento) {
    SemEventosDeFoco([&] {
        if (conteudo_) {
            // It is one of its own controls that asks for the change.
            conteudo_->hide();
            conteudo_->deleteLater();
        }
        Corpo()->addWidget(conteudo_ = conteudo, 1, alinhamento);
        conteudo->show();
        layout()->activate();
        setFocus();
    });
    update();
}

void TMenuPrincipal::SaidaClick() {
    close();
}

bool TMenuPrincipal::Teclou(const TTecla& tecla) {
    if (tecla != Qt::Key_Escape) FechouPronta();
    return false;
}

/// To log off for an Esc that was meant for another window would also close all the others.
void TMenuPrincipal::TeclouEsc() {
    const bool deOutra = FechouPronta() || DispensaAlerta() || FechaOQueEstaAcima();
    if (!deOutra || !mesa_) TForm::TeclouEsc();
}

/// Closing the menu logs off, and closing the login ends the program.
void TMenuPrincipal::Fechando() {
    if (mesa_) {
        FechaJanelasDeTrabalho();
        EntradaSenha();
        Aborta();
    }
    if (std::exchange(saindo_, true)) return;
    ParaTimers();
    Protege([this] { RotinaSaida(houveAcesso_ ? TSaida::PeloUsuario : TSaida::SemPerguntas); });
}

/// A window that refuses to close, as one with an unfinished edit may, keeps the user logged in; so the
/// messenger stays until the login is shown.
void TMenuPrincipal::FechaJanelasDeTrabalho() {
    const std::vector<TForm*> abertos = FormsAbertos();
    for (const QPointer<TForm>& form : std::vector<QPointer<TForm>>(abertos.begin(), abertos.end())) {
        if (!form || !form->isVisible() || form == this || form == FormAberto<TRumbellUsuario>()) continue;
        if (!FechaAVista(form)) Aborta();
    }
}

void TMenuPrincipal::paintEvent(QPaintEvent*) {
    QPainter pintor(this);
    if (!fundoEspecial_.isNull()) {
        pintor.setRenderHint(QPainter::SmoothPixmapTransform);
        pintor.drawPixmap(rect(), fundoEspecial_);
        // A veil keeps the headings readable on any picture.
        if (mesa_) pintor.fillRect(rect(), Cores::Translucida(Cores::Branco, 150));
    } else if (!mesa_) {
        PintaFundoDaMarca(pintor, rect(), Cores::Solida.lighter(125));
    } else {
        const QImage& logo = Variaveis.LogoEmpresa.isNull() ? marcaDagua_ : Variaveis.LogoEmpresa;
        QRect area({}, logo.size().scaled(logo.size().boundedTo({280, 96}), Qt::KeepAspectRatio));
        area.moveBottomRight(rect().bottomRight() - QPoint(30, 88));
        pintor.setRenderHint(QPainter::SmoothPixmapTransform);
        pintor.setOpacity(Variaveis.LogoEmpresa.isNull() ? 0.12 : 1);
        pintor.drawImage(area, logo);
    }
}

void TMenuPrincipal::changeEvent(QEvent* evento) {
    // The company in use may have been changed in the window that the user comes back from.
    if (evento->type() == QEvent::ActivationChange && mesa_) mesa_->AtualizaCabecalho();
    TForm::changeEvent(evento);
}

}  // namespace torvic
