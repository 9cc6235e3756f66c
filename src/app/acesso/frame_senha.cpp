/*
 * Builds the login card, a dark strip beside a stack of three panels, and switches between them.
 * The panels do not call each other: the constructor gives them callbacks, and the two secondary
 * ones share one way back to the login. Switches go through Mostra, which also renews the title
 * and the version line. EditarSenha starts a login and reads primeiraSenha_, which the login's
 * title follows until the next call.
 */
#include "app/acesso/frame_senha.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QPainterPath>
#include <QStackedWidget>

#include "app/acesso/contas.h"
#include "app/acesso/paineis.h"
#include "app/marca.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

constexpr int LarguraLateral = 270;

void AvisoPrimeiroAcesso() {
    const QString texto =
        "Bem Vindo ao Modulo da Torvic Software Company , este é seu primeiro acesso ao Sistema. É necessário criar "
        "uma senha inicial, digite o Usuário e a (Senha com 10 dígitos no máximo) , esta será sua chave de acesso. "
        "Antes de começar a usar o programa olhe "
        "o Help ele mostra como funciona tudo no Sistema. Para Acionar o Help click com o Botão direito do mouse sobre "
        "aquilo que deseja saber explicações.";
    Informa(texto, "Atenção !!!");
}

}  // namespace

TFrameSenhaEntrada::TFrameSenhaEntrada(TAcao aoAcessar, TAcao aoSair)
    : titulo_(Letreiro({}, Cores::Texto, 16, true)),
      subtitulo_(Nota()),
      paineis_(new QStackedWidget),
      PnEntradaSenha(new TPainelEntrada) {
    // LembraDoEmail comes last because it aborts on a blank e-mail; by then the login is already
    // in view and prepared.
    const TAcao volta = [this] {
        MostraEntrada(" Acesso ao Torvic ");
        PnEntradaSenha->LembraDoEmail();
    };
    PnSenhaNova = new TPainelSenhaNova(volta);
    PnConfig = new TPainelEmail(volta);
    // Esc takes a copy of aoSair here, so the loop has to run before the std::move below gives it
    // away. On the login Esc leaves; on the other two panels it goes back.
    for (TPainelAcesso* painel : std::initializer_list<TPainelAcesso*>{PnEntradaSenha, PnSenhaNova, PnConfig}) {
        painel->AoEsc = painel == PnEntradaSenha ? aoSair : volta;
        paineis_->addWidget(painel);
    }
    PnEntradaSenha->AoAcessar = std::move(aoAcessar);
    PnEntradaSenha->AoSaida = std::move(aoSair);
    // Apelido() aborts on a blank name, so it is asked before the switch: the user then stays at
    // the login, where the name can be typed.
    PnEntradaSenha->AoMudarSenha = [this] {
        const QString apelido = PnEntradaSenha->Apelido();
        Mostra(PnSenhaNova, " Alterar Senha no Módulo " + Variaveis.NomeModulo);
        PnSenhaNova->Prepara(apelido);
    };
    PnEntradaSenha->AoConfigurar = [this] {
        Mostra(PnConfig, " Configurar Email " + Variaveis.NomeModulo);
        PnConfig->Prepara();
    };

    auto* formulario = new QVBoxLayout;
    formulario->setContentsMargins(32, 28, 32, 28);
    formulario->setSpacing(2);
    formulario->addWidget(titulo_);
    formulario->addWidget(subtitulo_);
    formulario->addSpacing(18);
    formulario->addWidget(paineis_, 1);
    auto* linha = new QHBoxLayout(this);
    linha->setContentsMargins({});
    linha->setSpacing(0);
    linha->addWidget(Lateral());
    linha->addLayout(formulario, 1);
    setObjectName("SenhaEntrada");
    setMinimumSize(810, 380);
}

QWidget* TFrameSenhaEntrada::Lateral() {
    auto* lateral = new QWidget;
    lateral->setFixedWidth(LarguraLateral);
    auto* coluna = new QVBoxLayout(lateral);
    coluna->setContentsMargins(24, 28, 24, 20);
    coluna->addStretch();
    coluna->addWidget(Assinatura(64), 0, Qt::AlignCenter);
    // Looked at once, while the card is being built; a logo loaded later does not reach this
    // label.
    if (!Variaveis.LogoEmpresa.isNull()) {
        auto* logo = new QLabel;
        logo->setPixmap(
            QPixmap::fromImage(Variaveis.LogoEmpresa.scaled(180, 100, Qt::KeepAspectRatio, Qt::SmoothTransformation)));
        coluna->addSpacing(20);
        coluna->addWidget(logo, 0, Qt::AlignCenter);
    }
    coluna->addStretch();
    QLabel* serial = Letreiro({}, Cores::SobreNoite, 8);
    // 48 is the strip's two side margins of 24, which leaves 222 pixels. A longer text is cut
    // there, and the tooltip keeps it whole.
    serial->setText(serial->fontMetrics().elidedText(Variaveis.IdentidadeMaquina, Qt::ElideRight, LarguraLateral - 48));
    serial->setToolTip(Variaveis.IdentidadeMaquina);
    coluna->addWidget(serial, 0, Qt::AlignCenter);
    return lateral;
}

void TFrameSenhaEntrada::EditarSenha() {
    primeiraSenha_ = PrimeiroAcesso();
    MostraEntrada(" Acesso ao ");
    if (primeiraSenha_) AvisoPrimeiroAcesso();
}

void TFrameSenhaEntrada::MostraEntrada(const QString& prefixo) {
    Mostra(PnEntradaSenha, primeiraSenha_ ? " Primeira Senha" : prefixo + PrimeiraMaiuscula(Variaveis.NomeModulo));
    // Prepara may fill in the e-mail from its file, and Foca chooses the field by what is filled,
    // so the order matters.
    PnEntradaSenha->Prepara();
    PnEntradaSenha->Foca();
}

void TFrameSenhaEntrada::Mostra(QWidget* painel, const QString& titulo) {
    const QString edicao = Variaveis.EdicaoSistema.isEmpty() ? "Versão " : Variaveis.EdicaoSistema + " - ";
    titulo_->setText(titulo.trimmed());
    subtitulo_->setText(edicao + Variaveis.VersaoSistema + "  [" + Variaveis.CodigoMaquina + "]");
    paineis_->setCurrentWidget(painel);
}

void TFrameSenhaEntrada::paintEvent(QPaintEvent*) {
    QPainter pintor(this);
    pintor.setRenderHint(QPainter::Antialiasing);
    QPainterPath cartao;
    cartao.addRoundedRect(rect(), 10, 10);
    QLinearGradient cores(0, 0, width(), 0);
    // The edge of the strip as a fraction of the width: 270 / 810 gives 1/3. The next stop lies
    // only 0.0001 further on, under a tenth of a pixel at that width, so the gradient shows a
    // sharp edge. The minimum width keeps both stops below 1.
    const double divisa = double(LarguraLateral) / width();
    cores.setStops({{0, Cores::Noite.darker(130)}, {divisa, Cores::Noite}, {divisa + 1e-4, Cores::Branco}});
    pintor.fillPath(cartao, cores);
}

}  // namespace torvic
