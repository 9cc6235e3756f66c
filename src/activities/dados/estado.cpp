/*
 * Settles what an activity has become after a command: it refuses a conclusion or return that
 * isn't ready, takes back a return that no longer holds, calls the responsible, or archives.
 * AssentaAtividade reads the row again and compares it with the one held by the
 * TAlteracaoDeAtividade to see what the command changed. It runs inside that command's
 * transaction, so a refusal thrown here also stops what the command wrote.
 */
#include "activities/dados/estado.h"

#include "activities/dados/conclusao.h"
#include "activities/dados/pagamento.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "platform/sql/condicoes.h"

namespace torvic {
namespace {

/// `TiraCaracteres` on the server.
TSql Limpo(const QString& coluna) {
    // Each turn wraps the expression so far in one more `replace`, so six nested calls strip the
    // six characters in a single expression.
    TSql texto = Identificador(coluna);
    for (const QChar proibido : QString("'%;\"\\`")) texto = {"replace(?,?,'')", texto, QString(proibido)};
    return texto;
}

/// The follow-ups not ended yet. Those of people who have left, or who have no login, will never be.
TSql AbertosDe(const TSql& numero) {
    // An open follow-up counts only if its owner is still employed and has a password. A null
    // password fails the comparison too, so it counts as no login.
    return TSql{"andamat.numero=? and atendente in (select apelido from vendedor where ? and direitosenha<>'')", numero,
                SemData("demissao")}
        .E(SemData("andamat.fim"));
}

// Does nothing while somebody who can still act has an open part. The parts left open after that
// test belong to people without access, and are ended here before the move.
void Arquiva(const TAlteracaoDeAtividade& alteracao) {
    const QString& numero = alteracao.Chave.Numero;
    if (Existe("andamat", AbertosDe({"?", numero}))) return;

    alteracao.Encerra(SemData("fim"));
    alteracao.AlteraAtividade({"retornocliente=?", alteracao.Agora});
    const TValor recno = alteracao.Atividade["recno"];
    // The activity moves first because its attachments need the `recno` that it gets in the
    // concluded table. Follow-ups are joined by `numero`, which doesn't change, so they need no
    // such exchange.
    const TTrasladados arquivada = MoveRegistros({.Origem = "atendcli",
                                                  .Destino = "concluid",
                                                  .Condicao = {"recno=?", recno},
                                                  .Trocas = {{"problema", Limpo("problema")},
                                                             {"solucao", Limpo("solucao")},
                                                             {"prazoconclusao", "date(prazoconclusao)"}}});
    MoveRegistros({"andamat", "andamhs", {"numero=?", numero}, {{"andamento", Limpo("andamento")}}});
    MoveRegistros(
        {"atendclianexo", "concluidanexo", {"id_atendimento=?", recno}, {{"id_atendimento", {"?", arquivada.Recno}}}});
}

void ChamaResponsavel(const TAlteracaoDeAtividade& alteracao, const QString& responsavel) {
    // One without follow-ups is about to be deleted.
    if (responsavel.isEmpty() || !Existe("andamat", "numero", alteracao.Chave.Numero)) return;
    // One open follow-up is enough; without this test, each command on a pending activity would
    // add another.
    if (Existe("andamat", TSql{"numero=? and atendente=?", alteracao.Chave.Numero, responsavel}.E(SemData("fim"))))
        return;
    alteracao.Entrega(responsavel, Carimbo("<- Responsável Atenção -> ", alteracao.Agora));
}

}  // namespace

bool TemPendencia(const TLinha& atividade) {
    return atividade["fim"].Data().Vazia() || TextoLivre(atividade["solucao"].Texto()).isEmpty() ||
           FaltaPagamento(atividade["numero"].Texto(), atividade["total"].Moeda());
}

void AssentaAtividade(const TAlteracaoDeAtividade& alteracao) {
    const TChaveAtividade& chave = alteracao.Chave;
    const TResultado linhas =
        LeSql({"select * from ? where recno=?", chave.Visao.Atividades(), alteracao.Atividade["recno"]});
    if (linhas.Vazio()) return;  // the command deleted it
    const TLinha atividade = linhas.Primeira();
    const QString solucao = atividade["solucao"].Texto();
    // These values are read after the command's writes, so a solution or total given in the same
    // command already counts.
    const TMoeda total = atividade["total"].Moeda();
    // The discount was on the value before, and taking it back would add it to this one.
    if (atividade["total"] != alteracao.Atividade["total"]) alteracao.AlteraAtividade("descontototal=0");
    const TDataHora fim = atividade["fim"].DataHora();
    // True for a date that this command set or changed. One that was there before isn't checked
    // again, so an unrelated edit of an activity that has since lost its payment isn't refused;
    // its return is taken back below instead.
    const auto recebeu = [&](const char* coluna) {
        return !atividade[coluna].Data().Vazia() && atividade[coluna] != alteracao.Atividade[coluna];
    };
    if (recebeu("fim")) ExigeProntaParaConcluir(chave.Numero, solucao, total);
    if (recebeu("retornocliente")) ExigeProntaParaRetornar(chave.Numero, solucao, total, fim);
    // Concluded activities are checked, but don't wait for anybody and aren't moved.
    if (chave.Visao.Concluidas) return;

    // One that is solved and paid but not yet returned meets neither branch and stays as it is.
    if (TemPendencia(atividade)) {
        if (!atividade["retornocliente"].Data().Vazia()) alteracao.AlteraAtividade("retornocliente=null");
        ChamaResponsavel(alteracao, atividade["responsavel"].Texto());
    } else if (!atividade["retornocliente"].Data().Vazia()) {
        Arquiva(alteracao);
    }
}

void ArquivaDeQuemSaiu() {
    const TSql esquecidas{"select numero from atendcli where ? and ? and not exists (select 1 from andamat where ?)",
                          ComData("retornocliente"), CondicaoDePrivacidade("atendcli"), AbertosDe("atendcli.numero")};
    for (const QString& numero : LeSql(esquecidas).Textos()) {
        try {
            // An alteration without changes is enough, as Confirma runs AssentaAtividade, which
            // archives. Each activity has its own, so a failure leaves the others unaffected.
            TAlteracaoDeAtividade({numero}).Confirma();
        } catch (const TErro&) {
            // Another workstation archives it at this moment, or the next list tries again.
        }
    }
}

}  // namespace torvic
