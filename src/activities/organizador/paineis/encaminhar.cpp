/*
 * Sends a new follow-up to chosen people, with or without handing over the responsibility. `Abre`
 * sets the mode by showing or hiding the combo of the responsible, and `SigaNovoAndamentoClick`
 * reads it back from there, checks the fields and sends everything in one call.
 */
#include "activities/organizador/paineis/encaminhar.h"

#include "activities/dados/andamentos.h"
#include "activities/dados/equipe.h"
#include "common/dialogs/calendario.h"
#include "core/mensagem.h"
#include "db/relogio.h"
#include "platform/widgets/controles/lista_em_dia.h"

namespace torvic {

TEncaminhamentoDeAtividade::TEncaminhamentoDeAtividade(TFichaDaAtividade& ficha)
    : TPainelDaAtividade(ficha, "Encaminhar", [this] { SigaNovoAndamentoClick(); }) {
    setMinimumWidth(700);
    TerminaComODia(prazoAcompanhamento_);
    Monta({Linha(
        {{Coluna(
              {{"Responsável", CbResponsavel}, {"Descreva", memoAndamento_}, {"Novo Prazo :", prazoAcompanhamento_}}),
          3},
         {"Acompanhamento", PgEncaminhar, 2}})});
    LeAoUsar(CbResponsavel, [this] { CarregaEquipe(); });
    Rodape()->AdicionaAEsquerda(Botao(
        "&Envolvidos", "usuarios", [this] { MarcarAndamentoEnvolvidoClick(); },
        "Marcar apenas os envolvidos na atividade"));
}

void TEncaminhamentoDeAtividade::Abre(bool responsabiliza) {
    ExigeVisaoAlteravel(ficha_.Visao);
    // When the panel is already open, the description and the ticks survive; only the responsible
    // is chosen anew.
    if (!Aberto()) {
        if (!responsabiliza) prazoAcompanhamento_->Limpa();
        memoAndamento_->Limpa();
        CarregaEquipe();
        PgEncaminhar->Limpa();
    }
    CbResponsavel->Limpa();
    CbResponsavel->setVisible(responsabiliza);
    Mostra(responsabiliza ? static_cast<QWidget*>(CbResponsavel) : memoAndamento_);
}

// One reading of the team feeds both the combo and the recipients. It also runs from the combo
// while the panel is in use, which costs no ticks because `Oferece` restores them.
void TEncaminhamentoDeAtividade::CarregaEquipe() {
    const TEquipeDeAtividades equipe(DataServidor());
    CbResponsavel->DefineItens(equipe.Nomes);
    PgEncaminhar->Oferece(equipe.Nomes, equipe.Setores);
}

void TEncaminhamentoDeAtividade::MarcarAndamentoEnvolvidoClick() {
    ficha_.Rele();
    // Besides unticking, this turns to the names, where the marks below are set.
    PgEncaminhar->Limpa();
    for (const TRegistro& linha : ficha_.Andamento) {
        const QString dono = linha["atendente"].Texto();
        if (!dono.contains("QUILAR") && !EhOUsuario(dono)) PgEncaminhar->Nomes->Marca(dono);
    }
}

void TEncaminhamentoDeAtividade::SigaNovoAndamentoClick() {
    const bool responsabiliza = CbResponsavel->isVisible();
    Exige(!responsabiliza || !CbResponsavel->Vazio(), ", defina o Responsável !!!", CbResponsavel);
    // A handover needs no tick while the names are on show; with the sectors on show, or without a
    // handover, one is required.
    Exige(PgEncaminhar->Exibida()->AlgumMarcado() || (responsabiliza && !PgEncaminhar->PorSetor()),
          ", defina o Acompanhamento !!!", PgEncaminhar->Exibida());
    Exige(!memoAndamento_->Vazio(), ", defina o Descrição do Andamento !!!", memoAndamento_);

    // `Escolhidos` may itself refuse, which happens before anything is sent. Without a handover
    // the combo's text is empty, as `Abre` cleared it.
    EncaminhaAtividade(ficha_.Chave(), {CbResponsavel->Texto(), PgEncaminhar->Escolhidos(), memoAndamento_->Texto(),
                                        MomentoDigitado(prazoAcompanhamento_)});
    Conclui(ficha_.Arvore);
    AvisaSeArquivada();
}

}  // namespace torvic
