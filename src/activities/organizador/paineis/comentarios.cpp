/*
 * One panel serves two purposes: commenting on the current follow-up and complementing the
 * activity's description. `Comenta` and `Complementa` both pass through `Abre`, which notes the
 * target in `andamento_`; `SigaAndamentoClick` later reads it to choose what to write.
 */
#include "activities/organizador/paineis/comentarios.h"

#include "activities/dados/andamentos.h"
#include "common/dialogs/calendario.h"
#include "core/recusa.h"

namespace torvic {

TComentarioDeAtividade::TComentarioDeAtividade(TFichaDaAtividade& ficha)
    : TPainelDaAtividade(ficha, "Comentários", [this] { SigaAndamentoClick(); }) {
    setMinimumWidth(560);
    DadosAndamento->setObjectName("DadosAndamento");
    Monta({DadosAndamento, {"Novo Prazo :", EdNovoPrazo}});
    TerminaComODia(EdNovoPrazo);
}

void TComentarioDeAtividade::Comenta(bool pelaColunaDoPrazo) {
    if (ficha_.Andamento.Vazio()) return;
    paraOutro_ = !EhOUsuario(ficha_.Andamento["atendente"].Texto());
    // Opened from the deadline column, the new deadline is shown only to the creator; opened
    // otherwise, only to the responsible.
    Abre("Comentários para " + ficha_.Andamento["atendente"].Texto(), ficha_.Andamento["recno"].Inteiro(),
         EhOUsuario(pelaColunaDoPrazo ? ficha_.Criador() : ficha_.Responsavel()));
}

void TComentarioDeAtividade::Complementa() {
    ficha_.ExigeEmDia();
    RecusandoEm(window(), [this] { ExigeComplementavel(ficha_.Lida()); });
    Abre("Complemento Atividade", 0, EhOUsuario(ficha_.Responsavel()));
}

void TComentarioDeAtividade::Abre(const QString& titulo, qint64 andamento, bool comPrazo) {
    ExigeVisaoAlteravel(ficha_.Visao);
    andamento_ = andamento;
    Titulo()->setText(titulo);
    // A text being typed survives a second opening, but the deadline is cleared each time:
    // `SigaAndamentoClick` reads it even while hidden, so an old date would be sent along.
    if (!Aberto()) DadosAndamento->Limpa();
    EdNovoPrazo->Limpa();
    EdNovoPrazo->setVisible(comPrazo);
    Mostra(DadosAndamento);
}

void TComentarioDeAtividade::SigaAndamentoClick() {
    const TDataHora prazo = MomentoDigitado(EdNovoPrazo);
    if (andamento_ == 0) {
        ComplementaAtividade(ficha_.Chave(), DadosAndamento->Texto(), prazo);
        return Conclui(ficha_.Arvore);
    }
    ComentaAndamento(ficha_.Chave(), andamento_, DadosAndamento->Texto(), prazo);
    Conclui(ficha_.Grade);
    if (paraOutro_) AvisaSeArquivada();
}

}  // namespace torvic
