#include "activities/organizador/paineis/conclusao.h"

#include "common/chaves/interruptores.h"
#include "core/mensagem.h"
#include "db/relogio.h"

namespace torvic {

TConclusaoDeAtividade::TConclusaoDeAtividade(TFichaDaAtividade& ficha, TPaginasDaAtividade& paginas)
    : TPainelDaAtividade(ficha, "Conclusão", [this] { SigaConclusaoClick(); }) {
    setMinimumWidth(560);
    Monta({{"Solução", solucao_}, Linha({{"Concluído", fim_}, {"Retorno ao Cliente", retorno_}, Mola()})});
    fim_->DefineSomenteLeitura(true);
    AvisaCampoCinza(fim_);
    AoDuploClique(fim_, [this] { DbConcluidoDblClick(); });
    AoDuploClique(retorno_, [this, &paginas] {
        if (!paginas.SolucaoVisivel()) return;
        paginas.ExigeRetornoPossivel(fim_->DataHora());
        retorno_->DefineDataHora(DataHoraServidor());
    });
}

void TConclusaoDeAtividade::Abre() {
    ExigeVisaoAlteravel(ficha_.Visao);
    if (Aberto()) return Mostra(solucao_);
    const TLinha& atividade = ficha_.Lida();
    const TDataHora agora = DataHoraServidor();
    andamento_ = ficha_.Andamento["recno"].Inteiro();
    concluindo_ = ficha_.Andamento["fim"].Data().Vazia();

    Titulo()->setText((concluindo_ ? "Conclusão da Atividade " : "Reativação da Atividade ") + ficha_.Numero());
    // A solution already written is offered, since "Siga" replaces it.
    solucao_->DefineTexto(atividade["solucao"].Texto().trimmed());
    fim_->DefineDataHora(concluindo_ ? agora : atividade["fim"].DataHora());
    retorno_->DefineDataHora(atividade["retornocliente"].DataHora());
    retornoLido_ = retorno_->Texto();
    if (concluindo_ && ConfigAtiva("ostrelasolucaodataretorno")) retorno_->DefineDataHora(agora);
    Mostra(solucao_);
}

void TConclusaoDeAtividade::DbConcluidoDblClick() {
    if (!fim_->Vazio()) return;
    concluindo_ = true;
    fim_->DefineDataHora(DataHoraServidor());
}

void TConclusaoDeAtividade::SigaConclusaoClick() {
    Exige(!concluindo_ || !solucao_->Vazio(), " necessário preencher solução da atividade !!!", solucao_);
    std::optional<TDataHora> retorno;
    if (retorno_->Texto() != retornoLido_) retorno = MomentoDigitado(retorno_);
    ConcluiAtividade(ficha_.Chave(), andamento_, solucao_->Texto(), concluindo_ ? DataHoraServidor() : TDataHora(),
                     retorno);
    Conclui(ficha_.Grade);
}

}  // namespace torvic
