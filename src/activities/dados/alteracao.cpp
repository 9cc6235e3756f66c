/*
 * Runs a command on one activity inside one transaction and decides at its end what state the
 * activity is left in. Construction checks the view, takes the server's time, and locks and reads
 * the row; the command then writes through the helpers, and `Confirma` settles the activity and
 * commits. The helpers write straight to the database and leave `Atividade` as it was found, so
 * settling reads the row again and compares the two to learn what the command changed. The outcome
 * is a refusal, a call to the responsible, a move to the concluded tables, or no further step.
 */
#include "activities/dados/alteracao.h"

#include "activities/dados/pendencia.h"
#include "common/chaves/direitos.h"
#include "core/mensagem.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// Lets the check run in the initializer list. `Chave` is declared before the transaction and the
// locked row, so a refusal comes before either exists.
const TChaveAtividade& Alteravel(const TChaveAtividade& chave) {
    ExigeVisaoAlteravel(chave.Visao);
    return chave;
}

}  // namespace

bool CriadorOuResponsavel(const TLinha& atividade) {
    return EhOUsuario(atividade["atendente"].Texto()) || EhOUsuario(atividade["responsavel"].Texto());
}

// Only a row marked "T" costs a query, which puts the privacy condition to the database for that
// one `recno`.
bool PodeVer(const TLinha& atividade, const TVisaoAtividades& visao) {
    const QString tabela = visao.TabelaAtividade;
    return atividade["privado"].Texto() != "T" ||
           Existe(tabela, TSql{"recno=?", atividade["recno"]}.E(CondicaoDePrivacidade(tabela)));
}

void ExigeVisaoAlteravel(const TVisaoAtividades& visao) {
    Exige(!visao.Concluidas || TemDireito("ostrelaalterarconcluido"),
          " Atendimentos Concluídos não podem ser alterados !!!");
}

TAlteracaoDeAtividade::TAlteracaoDeAtividade(const TChaveAtividade& chave)
    : Chave(Alteravel(chave)), Agora(DataHoraServidor()), Atividade(TravaAtividade(chave.Numero, chave.Visao)) {
    // Their part in it may have ended while a window still showed it.
    Impoe(PodeVer(Atividade, chave.Visao),
          ", a atividade [" + chave.Numero + "] é privada, e você não participa mais dela !!!");
}

// A refusal in `Assenta` throws before the commit is reached, so what the command wrote is not
// committed.
void TAlteracaoDeAtividade::Confirma() {
    Assenta();
    transacao_.Confirma();
}

void TAlteracaoDeAtividade::Assenta() const {
    // Read again, because `Atividade` still holds the values from before the command's own
    // updates.
    const TResultado linhas = LeSql({"select * from ? where recno=?", Chave.Visao.Atividades(), Atividade["recno"]});
    if (linhas.Vazio()) return;  // the command deleted it
    const TLinha atividade = linhas.Primeira();
    const QString solucao = atividade["solucao"].Texto();
    const TMoeda total = atividade["total"].Moeda();
    // The discount was on the value before, and taking it back would add it to this one.
    if (atividade["total"] != Atividade["total"]) AlteraAtividade("descontototal=0");
    const TDataHora fim = atividade["fim"].DataHora();
    // True only for a date that this command put in or changed. An activity found with `fim` on
    // 15/03 and still having it is not checked again when, say, its description changes; one found
    // without `fim` is.
    const auto recebeu = [&](const char* coluna) {
        return !atividade[coluna].Data().Vazia() && atividade[coluna] != Atividade[coluna];
    };
    if (recebeu("fim")) ExigeProntaParaConcluir(Chave.Numero, solucao, total);
    if (recebeu("retornocliente")) ExigeProntaParaRetornar(Chave.Numero, solucao, total, fim);
    // What follows names the active tables directly, so a row of the concluded view must stop
    // here.
    if (Chave.Visao.Concluidas) return;

    // Work left to do outweighs a return: the return date is cleared and the responsible called.
    // With nothing pending, a returned activity is archived, and one not returned stays as it is.
    if (TemPendencia(atividade)) {
        if (!atividade["retornocliente"].Data().Vazia()) AlteraAtividade("retornocliente=null");
        ChamaResponsavel(atividade["responsavel"].Texto());
    } else if (!atividade["retornocliente"].Data().Vazia()) {
        Arquiva();
    }
}

void TAlteracaoDeAtividade::ChamaResponsavel(const QString& responsavel) const {
    // One without follow-ups is about to be deleted.
    if (responsavel.isEmpty() || !Existe("andamat", "numero", Chave.Numero)) return;
    // One open follow-up is enough. Without this test, each commit on a pending activity would add
    // another stamp to the responsible's text.
    if (Existe("andamat", TSql{"numero=? and atendente=?", Chave.Numero, responsavel}.E(SemData("fim")))) return;
    Entrega(responsavel, Carimbo("<- Responsável Atenção -> ", Agora));
}

void TAlteracaoDeAtividade::Arquiva() const {
    // Somebody still has a part in it, so it stays active; a later command that ends that part
    // comes through here again.
    if (Existe("andamat", PartesAbertas({"?", Chave.Numero}))) return;

    // Must precede the move, so that no follow-up reaches the concluded tables without an end.
    Encerra(SemData("fim"));
    AlteraAtividade({"retornocliente=?", Agora});
    const TValor recno = Atividade["recno"];
    // The row gets a new `recno` in `concluid`, and its deadline loses the time of day: 15/03
    // 14:30 becomes 15/03.
    const TTrasladados arquivada = MoveRegistros({.Origem = "atendcli",
                                                  .Destino = "concluid",
                                                  .Condicao = {"recno=?", recno},
                                                  .Trocas = {{"prazoconclusao", "date(prazoconclusao)"}}});
    MoveRegistros({"andamat", "andamhs", {"numero=?", Chave.Numero}});
    // Attachments point to the activity by `recno`, so they need the new one: if row 50 arrives as
    // 812, their `id_atendimento` goes from 50 to 812. Follow-ups are tied by `numero`, which does
    // not change.
    MoveRegistros(
        {"atendclianexo", "concluidanexo", {"id_atendimento=?", recno}, {{"id_atendimento", {"?", arquivada.Recno}}}});
}

void TAlteracaoDeAtividade::Impoe(bool condicao, const QString& texto) {
    if (!condicao) throw Erro(texto);
}

void TAlteracaoDeAtividade::AlteraAtividade(const TSql& atribuicoes) const {
    GravaSql({"update ? set ? where recno=?", Chave.Visao.Atividades(), atribuicoes, Atividade["recno"]});
}

// The number is part of the condition, so a caller's `recno` cannot reach the follow-up of another
// activity.
qint64 TAlteracaoDeAtividade::AlteraAndamentos(const TSql& atribuicoes, const TSql& condicao) const {
    return GravaSql(
        {"update ? set ? where numero=? and ?", Chave.Visao.Andamentos(), atribuicoes, Chave.Numero, condicao});
}

TLinha TAlteracaoDeAtividade::Andamento(qint64 recno) const {
    const TResultado linhas =
        LeSql({"select * from ? where numero=? and recno=?", Chave.Visao.Andamentos(), Chave.Numero, recno});
    Impoe(!linhas.Vazio(), ", este acompanhamento foi excluído em outra máquina !!!");
    return linhas.Primeira();
}

// False for a concluded activity and for anybody but the responsible, since nothing then waits for
// that row.
bool TAlteracaoDeAtividade::EsperaPor(const TLinha& andamento) const {
    const QString responsavel = Atividade["responsavel"].Texto();
    if (Chave.Visao.Concluidas || !Atividade["fim"].Data().Vazia() ||
        !Iguais(andamento["atendente"].Texto(), responsavel))
        return false;
    return !Existe(
        "andamat",
        TSql{"numero=? and atendente=? and recno<>?", Chave.Numero, responsavel, andamento["recno"]}.E(SemData("fim")));
}

// Empty dates sort first, which puts an open row before the ended ones; among equals the lowest
// `recno` wins.
qint64 TAlteracaoDeAtividade::AndamentoDe(const QString& apelido) const {
    return LeSql({"select recno from ? where numero=? and atendente=? order by fim,recno limit 1",
                  Chave.Visao.Andamentos(), Chave.Numero, apelido})
        .Valor()
        .Inteiro();
}

// Number and start are overwritten here, so callers leave them out, and the rows of one command
// share one time.
void TAlteracaoDeAtividade::Inclui(TNovoAndamento andamento) const {
    andamento.Numero = Chave.Numero;
    andamento.Inicio = Agora;
    InsereAndamento(andamento, Chave.Visao);
}

bool TAlteracaoDeAtividade::Entrega(const QString& apelido, const QString& entrada, TDataHora prazo) const {
    const TDataHora ciente = EhOUsuario(apelido) ? Agora : TDataHora();
    const qint64 recno = AndamentoDe(apelido);
    if (recno == 0) {
        Inclui({.Atendente = apelido, .Texto = entrada, .Lido = ciente, .Ciente = ciente, .Prazo = prazo});
        return false;
    }
    // An existing row is reopened by clearing `fim`. It keeps its start if it has one, and its
    // deadline unless a new one comes: a stored 20/03 stays when `prazo` is empty. For anybody but
    // the user, `ciente` is empty and wipes both marks, which makes the row unread again.
    AlteraAndamentos({"lido=?,ciente=?,fim=null,?,prazo=coalesce(?,prazo),?", ciente, ciente, Preenche("inicio"), prazo,
                      Acrescimo("andamento", " --------------------------------------------\r\n" + entrada)},
                     {"recno=?", recno});
    return true;
}

TSql TAlteracaoDeAtividade::Preenche(const QString& coluna) const {
    return {"?=if(?,?,?)", Identificador(coluna), SemData(coluna), Agora, Identificador(coluna)};
}

// Stamps already there are kept: a row read on the 10th and ended on the 12th keeps the 10th in
// `lido`.
void TAlteracaoDeAtividade::Encerra(const TSql& condicao) const {
    AlteraAndamentos({"?,?,?", Preenche("lido"), Preenche("ciente"), Preenche("fim")}, condicao);
}

}  // namespace torvic
