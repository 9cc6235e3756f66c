/*
 * Builds a small form that stays on top and turns what is typed into one urgent activity. The
 * constructor lays out the fields and ties the responsible box to a pick list. The "Siga" button
 * runs the checks, fills a `TNovaAtividade` and hands it to `CriaAtividade`, then empties the text
 * fields for the next entry. `Fechando` looks at those same fields to decide whether closing has
 * to be confirmed.
 */
#include "activities/rapida/megafone.h"

#include "activities/dados/atividade.h"
#include "activities/dados/criacao.h"
#include "activities/dados/equipe.h"
#include "common/dialogs/f3.h"
#include "core/avisos/pecas.h"
#include "core/estado/variaveis.h"
#include "core/janelas/alteracoes.h"
#include "core/mensagem.h"
#include "core/recusa.h"
#include "db/relogio.h"

namespace torvic {

TTorvicMegafone::TTorvicMegafone() : TForm("Inclusão de Atividade", "TorvicMegafone") {
    setWindowFlag(Qt::WindowStaysOnTopHint);
    tituloAtividade_->setObjectName("IncluirCliente");
    incluirResponsavel_->setObjectName("responsavel");
    Monta({Linha({{"Título da Atividade", tituloAtividade_, 2}, {"Responsável", incluirResponsavel_}}),
           {"Descrição", incluirDescricaoProblema_}});
    Rodape()->AdicionaAEsquerda(CkPrivado);
    Rodape()->Adiciona("&Siga", "siga", [this] { SigaInclusaoClick(); });
    Rodape()->AdicionaSaida();
    DefineTamanho(560, 320);
    Centraliza(this);
    // What is urgent goes to nobody who is away, or who has no login to see it with.
    ComboF3AoEntrar(incluirResponsavel_, [this] {
        // Built inside the lambda, so the server's date and the team are read when it runs, not
        // once when the form opens.
        return TComboF3{.Tabela = "vendedor",
                        .Coluna = "apelido",
                        .Condicao = {"apelido in (?)", TEquipeDeAtividades(DataServidor()).NomesComOUsuario()},
                        .Proximo = incluirDescricaoProblema_};
    });
}

void TTorvicMegafone::SigaInclusaoClick() {
    const QString descricao = incluirDescricaoProblema_->Texto();
    Exige(!tituloAtividade_->Vazio(), ", Título da atividade não pode ficar em branco !!!", tituloAtividade_);
    Exige(!incluirResponsavel_->Vazio(), ", Responsável não pode Ficar em Branco !!!", incluirResponsavel_);
    Exige(!TextoLivre(descricao).isEmpty(), ", Descrição não pode ficar em Branco !!!", incluirDescricaoProblema_);
    // The title goes in as `Cliente` and the active user as `Contato`; the description fills both
    // `Problema` and `Observacao`. The deadline is the server's present time, so the task is due
    // as soon as it exists.
    const TNovaAtividade nova{.Cliente = tituloAtividade_->Texto(),
                              .Contato = Variaveis.UsuarioAtivo,
                              .ResumoProblema = "Fast job",
                              .Assunto = "Fast job",
                              .Prioridade = "Urgente",
                              .Problema = descricao,
                              .Responsavel = incluirResponsavel_->Texto().trimmed(),
                              .Observacao = descricao,
                              .Empresa = Variaveis.EmpresaPadrao,
                              .Prazo = DataHoraServidor(),
                              .Privado = CkPrivado->Marcado()};
    RecusandoEm(this, [&] { CriaAtividade(nova); });
    // Clearing comes after the creation, so an exception that leaves the call above keeps the
    // typed text on screen. `CkPrivado` is not touched and carries over to the next entry.
    tituloAtividade_->Limpa();
    incluirResponsavel_->Limpa();
    incluirDescricaoProblema_->Limpa();
    Mensagem({.Texto = ", Atividade Registrada !!!", .Cor = Cores::Verde});
    Foco(tituloAtividade_);
}

/// To save is to send it: an Enter too many must not do so for whoever gives it up.
void TTorvicMegafone::Fechando() {
    // A responsible chosen alone does not count as work to lose. After a successful entry both
    // fields are empty, so closing asks nothing.
    if (!tituloAtividade_->Vazio() || !incluirDescricaoProblema_->Vazio()) ExigeDescarte();
}

}  // namespace torvic
