/*
 * Asks for the date and time of the next alert on the current follow-up and stores it. Abre shows
 * the deadline, marks it when overdue and proposes a date; confirming passes the date typed to
 * DefineAlerta.
 */
#include "activities/organizador/paineis/lembrete.h"

#include "activities/dados/andamentos.h"
#include "core/recusa.h"
#include "db/relogio.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {

TLembreteDeAtividade::TLembreteDeAtividade(TFichaDaAtividade& ficha)
    : TPainelDaAtividade(ficha, "Data Hora do Próximo Alerta", [this] { SigaPrevisaoAlertaClick(); }) {
    setMinimumWidth(380);
    alertaData_->setObjectName("alerta");
    Monta({Linha({{Coluna({LbAlerta, EdPrazoAtividade}), 1}, {"Alerte-me na data", alertaData_}})});
}

void TLembreteDeAtividade::Abre(bool primeiro) {
    ExigeVisaoAlteravel(ficha_.Visao);
    const TDataHora agora = DataHoraServidor();
    // Remembered at opening, so the alert goes to this follow-up even if another row becomes
    // current before the user confirms.
    andamento_ = ficha_.Andamento["recno"].Inteiro();
    const TDataHora doAndamento = ficha_.Andamento["prazo"].DataHora();
    // The follow-up's own deadline takes precedence; the activity's is used when it has none.
    const TDataHora prazo = doAndamento.Vazia() ? ficha_.Lida()["prazoconclusao"].DataHora() : doAndamento;
    const bool vencido = !prazo.Vazia() && prazo < agora;

    Titulo()->setText(primeiro ? "Data Hora do Primeiro Alerta" : "Definição do Alerta");
    LbAlerta->setText(vencido ? "Prazo Vencido" : "Prazo");
    DefineCor(LbAlerta, vencido ? Cores::Vermelho : Cores::Verde, Cores::Branco);
    EdPrazoAtividade->setText(prazo.Vazia() ? "Sem prazo" : FormataData("dd/mm/yyyy hh:nn", prazo));
    // A past or absent deadline gives nothing to count back from, so the proposal is 259200
    // seconds from now, which is three days.
    if (vencido || prazo.Vazia()) {
        alertaData_->DefineDataHora(agora.MaisSegundos(3 * 86400));
    } else if (!primeiro) {
        alertaData_->DefineDataHora(UltimoAlertaDoPrazo(prazo));
    }
    Mostra(alertaData_);
}

void TLembreteDeAtividade::SigaPrevisaoAlertaClick() {
    RecusandoEm(this, [this] { DefineAlerta(ficha_.Chave(), andamento_, MomentoDigitado(alertaData_)); });
    Conclui(ficha_.Grade);
}

}  // namespace torvic
