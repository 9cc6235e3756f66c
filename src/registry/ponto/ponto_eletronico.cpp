/*
 * Runs the time clock: a member chooses a name, types the password and punches, and the form shows
 * the punches of the day with a message. The time on display is this computer's clock plus the
 * difference that `AcertaRelogio` measured, so the timer need not ask the server at each tick.
 * `RegistrarClick` leaves the form ready for the next person, and `FolhaClick` opens the time
 * sheet, with the password or, for an administrator, without it.
 */
#include "registry/ponto/ponto_eletronico.h"

#include "common/tabelas/listas.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"
#include "registry/ponto/batida.h"
#include "registry/ponto/folha_ponto.h"

namespace torvic {

TPontoEletronico::TPontoEletronico()
    : TForm("Ponto Eletrônico", "PontoEletronico"),
      hora_(Letreiro({}, Cores::Solida, 40, true)),
      data_(Letreiro({}, Cores::TextoSuave, 12)),
      recado_(Letreiro({}, Cores::Verde, 11, true)),
      apelido_(ComNome("apelido", new TCombo({.Editavel = true, .Maiusculas = true}))),
      // The login takes passwords in upper case.
      senha_(ComNome("senha", new TEdit({.Tamanho = 40, .Maiusculas = true, .Senha = true}))) {
    TItens batidas;
    for (const char* rotulo : {"1ª Entrada", "1ª Saída", "2ª Entrada", "2ª Saída"}) {
        // The labels are kept in the order of the punches, because `MostraBatidas` matches them by
        // position.
        batidas_.push_back(Letreiro({}, Cores::Texto, 16, true));
        batidas.push_back({rotulo, batidas_.back()});
    }
    for (QLabel* letreiro : {hora_, data_, recado_}) letreiro->setAlignment(Qt::AlignCenter);
    Monta({hora_, data_, Linha({{"Funcionário", apelido_}, {"Senha", senha_}}),
           Grupo("Batidas do dia", {Colunas(4, batidas)}), recado_});
    QPushButton* registrar = Rodape()->Adiciona("&Registrar", "relogio", [this] { RegistrarClick(); });
    Rodape()->Adiciona(
        "&Folha", "relatorio", [this] { FolhaClick(); }, "A folha de ponto, com as horas e o saldo");
    Rodape()->AdicionaSaida();
    registrar->setEnabled(MicroBatePonto());
    if (!MicroBatePonto()) Monta({Nota("Este micro não está autorizado a registrar o ponto.")});
    DefineTamanho(480, 360);

    // The list has those who punch and have no `demissao`, or have one from yesterday on. Someone
    // who left two days ago is no longer in it.
    PreencheCombo(
        apelido_,
        {"vendedor", "apelido",
         TSql{"? or demissao>=curdate()-interval 1 day", SemData("demissao")}.E("registrapontoeletronico='S'")});
    // A change of name wipes the punches and the message of the person before.
    apelido_->AoAlterar += [this] { MostraBatidas({}, " "); };
    apelido_->AoEscolher += [this] { Foco(senha_); };
    // Where punching is not allowed, Return opens the sheet, the one thing the password still
    // serves for.
    AoTeclar(senha_, Qt::Key_Return, [this] { MicroBatePonto() ? RegistrarClick() : FolhaClick(); });
    MostraBatidas({}, " ");
    AcertaRelogio(DataHoraServidor());
    Conecta(&relogio_, &QTimer::timeout, [this] { MostraRelogio(); });
    // Two ticks a second keep the seconds on display at most about half a second late.
    relogio_.start(500);
}

void TPontoEletronico::RegistrarClick() {
    const QString apelido = apelido_->Texto().trimmed();
    const QString senha = senha_->Texto();
    // Whatever the outcome, the next in line must not find it there.
    senha_->Limpa();
    const TBatida batida = RecusandoEm(this, [&] { return BatePonto(apelido, senha); });
    // The clock is set again by the moment of the punch, so that the display agrees with the time
    // in the message.
    AcertaRelogio(batida.Momento);
    apelido_->Limpa();
    MostraBatidas(batida.DoDia, apelido + ", ponto registrado às " + FormataData("hh:nn", batida.Momento));
    Foco(apelido_);
}

void TPontoEletronico::FolhaClick() {
    QString apelido = apelido_->Texto().trimmed();
    const QString senha = senha_->Texto();
    senha_->Limpa();
    // An administrator may leave the password empty. Once typed, it is checked like anyone's.
    if (!AdministraPonto() || !senha.isEmpty()) {
        // The name is taken from the row that was found and not from what was typed.
        apelido =
            RecusandoEm(this, [&] { return IdentificaFuncionario(apelido, senha, DataServidor()); })["apelido"].Texto();
    } else if (!apelido_->Itens().contains(apelido, Qt::CaseInsensitive)) {
        // An unknown name is dropped, and the sheet opens with nobody chosen.
        apelido.clear();
    }
    TFolhaPonto(apelido).Executa();
}

void TPontoEletronico::AcertaRelogio(TDataHora servidor) {
    // With the server at 10:00:30 and this computer at 10:00:00 it is 30; with this computer ahead
    // it is negative.
    adiantamento_ = servidor - TDataHora::DoRelogio();
    MostraRelogio();
}

void TPontoEletronico::MostraRelogio() {
    const TDataHora agora = TDataHora::DoRelogio().MaisSegundos(adiantamento_);
    hora_->setText(Texto(agora.Hora));
    data_->setText(FormataData("dddd, dd/mm/yyyy", agora));
}

void TPontoEletronico::MostraBatidas(const std::vector<TValor>& batidas, const QString& recado) {
    // The loop runs over the labels, so an empty list resets them all to "--:--". A time such as
    // "08:25:00" is cut to "08:25".
    for (std::size_t i = 0; i < batidas_.size(); ++i) {
        batidas_[i]->setText(i < batidas.size() && !batidas[i].Nulo() ? batidas[i].Texto().left(5) : "--:--");
    }
    recado_->setText(recado);
}

}  // namespace torvic
