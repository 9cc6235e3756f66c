/*
 * Lets the user conclude an activity with a solution, or revise the solution of one already
 * concluded. `Abre` notes what has been read and lets `ExibeSituacao` set the mode and dates;
 * `SigaConclusaoClick` then sends the typed text together with those notes. A refusal refreshes
 * the notes.
 */
#include "activities/organizador/paineis/conclusao.h"

#include "common/chaves/interruptores.h"
#include "core/recusa.h"
#include "db/relogio.h"

namespace torvic {

TConclusaoDeAtividade::TConclusaoDeAtividade(TFichaDaAtividade& ficha, TPaginasDaAtividade& paginas)
    : TPainelDaAtividade(ficha, "Conclusão", [this] { SigaConclusaoClick(); }) {
    setMinimumWidth(560);
    Monta({{"Solução", dadosConclusao_},
           Linha({{"Concluído", fim_}, {"Retorno ao Cliente", DbRetorno}, Mola()}),
           aviso_});
    Rodape()->AdicionaAEsquerda(reabrir_);
    fim_->DefineSomenteLeitura(true);
    AvisaCampoCinza(fim_);
    AoDuploClique(fim_, [this] { DbConcluidoDblClick(); });
    AoDuploClique(DbRetorno, [this, &paginas] {
        if (!paginas.SolucaoVisivel()) return;
        paginas.ExigeRetornoPossivel(fim_->DataHora());
        DbRetorno->DefineDataHora(DataHoraServidor());
    });
}

void TConclusaoDeAtividade::Abre() {
    ExigeVisaoAlteravel(ficha_.Visao);
    // An open panel is only brought forward, so the typed solution and the notes taken at its
    // opening remain.
    if (Aberto()) return Mostra(dadosConclusao_);
    AnotaLidos();
    // One missing end date is enough to conclude: a finished follow-up in an activity without
    // `fim` still concludes, and only when both are filled is it a revision.
    ExibeSituacao(ficha_.Andamento["fim"].Data().Vazia() || ficha_.Lida()["fim"].Data().Vazia());
    // A solution already written is offered, since "Siga" replaces it.
    dadosConclusao_->DefineTexto(ficha_.Lida()["solucao"].Texto().trimmed());
    dadosConclusao_->moveCursor(QTextCursor::End);
    Mostra(dadosConclusao_);
}

void TConclusaoDeAtividade::ExibeSituacao(bool concluindo) {
    const TLinha& atividade = ficha_.Lida();
    const TDataHora agora = DataHoraServidor();
    concluindo_ = concluindo;
    Titulo()->setText((concluindo_ ? "Conclusão da Atividade " : "Reativação da Atividade ") + ficha_.Numero());
    for (QWidget* deReabrir : std::initializer_list<QWidget*>{aviso_, reabrir_})
        deReabrir->setVisible(!concluindo_ && !ficha_.Visao.Concluidas);
    fim_->DefineDataHora(concluindo_ ? agora : atividade["fim"].DataHora());
    DbRetorno->DefineDataHora(atividade["retornocliente"].DataHora());
    // Noted before the switch proposes today's date. `SigaConclusaoClick` compares against this
    // text, so the proposal counts as a change and is sent; noted afterwards, it would pass for
    // untouched.
    retornoLido_ = DbRetorno->Texto();
    if (concluindo_ && ConfigAtiva("ostrelasolucaodataretorno")) DbRetorno->DefineDataHora(agora);
}

void TConclusaoDeAtividade::AnotaLidos() {
    solucaoLida_ = ficha_.Lida()["solucao"].Texto();
    lidos_.clear();
    for (const TRegistro& linha : ficha_.Andamento) {
        // Only the user's own follow-ups already marked as read are noted, each with the text it
        // had.
        if (EhOUsuario(linha["atendente"].Texto()) && !linha["lido"].Data().Vazia())
            lidos_.push_back({linha["recno"].Inteiro(), linha["andamento"].Texto()});
    }
}

void TConclusaoDeAtividade::DbConcluidoDblClick() {
    if (!fim_->Vazio()) return;
    concluindo_ = true;
    fim_->DefineDataHora(DataHoraServidor());
}

void TConclusaoDeAtividade::ReabrirClick() {
    ReabreAtividade(ficha_.Numero(), dadosConclusao_->Texto(), solucaoLida_);
    Conclui(ficha_.Grade);
}

void TConclusaoDeAtividade::SigaConclusaoClick() {
    Exige(!concluindo_ || !dadosConclusao_->Vazio(), " necessário preencher solução da atividade !!!", dadosConclusao_);
    std::optional<TDataHora> retorno;
    // An untouched date leaves `retorno` without a value, while a cleared one differs from the
    // noted text and is sent.
    if (DbRetorno->Texto() != retornoLido_) retorno = MomentoDigitado(DbRetorno);
    try {
        // The server's time is taken again here, since the panel may have been open for long; a
        // revision sends an empty date.
        ConcluiAtividade(ficha_.Chave(), dadosConclusao_->Texto(), concluindo_ ? DataHoraServidor() : TDataHora(),
                         retorno, lidos_, solucaoLida_);
    } catch (const TRecusa& recusa) {
        // Reading again makes the next press start from the stored state.
        ficha_.Rele();
        AnotaLidos();
        // Reopened while its solution was revised, it is to be concluded again.
        if (!concluindo_ && ficha_.Lida()["fim"].Data().Vazia()) ExibeSituacao(true);
        Recusa(recusa, Aponta(&ficha_.Janela, recusa));
    }
    Conclui(ficha_.Grade);
}

}  // namespace torvic
