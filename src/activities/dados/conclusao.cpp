/*
 * Carries out the commands that save, conclude, reopen and delete an activity. Each one opens a
 * TAlteracaoDeAtividade, checks its rules against the row held there, writes through it and ends
 * with Confirma. Leaving by an exception skips Confirma, so refusals come before it. Confirma also
 * runs AssentaAtividade, which decides whether the activity is refused, waits for its responsible
 * or is archived, so the commands don't do that themselves.
 */
#include "activities/dados/conclusao.h"

#include "activities/dados/andamentos.h"
#include "activities/dados/pendencia.h"
#include "common/chaves/direitos.h"
#include "common/sessao/supervisor.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/comandos.h"
#include "platform/sql/blob.h"
#include "platform/sql/condicoes.h"

namespace torvic {
namespace {

/// What was added to those that are unseen again.
QString NovidadesEm(const std::vector<TAndamentoLido>& lidos, const TVisaoAtividades& visao) {
    // Comments are appended to a follow-up, so cutting off the length that was read leaves the
    // news: read "abc", stored "abc", CR LF, "xyz" gives "xyz". The query returns nothing for a
    // follow-up whose `lido` is filled, so one already seen again adds no news.
    QStringList novidades;
    for (const auto& [recno, texto] : lidos) {
        const TSql denovo{"select andamento from ? where recno=? and ?", visao.Andamentos(), recno, SemData("lido")};
        for (const QString& agora : LeSql(denovo).Textos()) novidades << agora.mid(texto.size()).remove('\r').trimmed();
    }
    return novidades.join('\n');
}

/// The stored solution, when it is neither the one that was read nor the one that is given now.
QString OutraSolucao(const QString& guardada, const QString& lida, const QString& nova) {
    // All three texts pass through TextoLivre, so a difference in outer blanks or line endings
    // doesn't count as another solution.
    const QString texto = TextoLivre(guardada);
    if (texto.isEmpty() || texto == TextoLivre(lida) || texto == TextoLivre(nova)) return {};
    return "Solução, que a sua vai substituir: " + QString(texto).remove('\r');
}

}  // namespace

bool PodeDarRetorno(const TLinha& atividade) {
    return UsuarioSupervisor() || CriadorOuResponsavel(atividade);
}

// `confere` runs after the activity is opened and before the first write, so it judges the stored
// values and can still stop everything by throwing. The changes are then gathered into one update.
void GravaAtividade(const TChaveAtividade& chave, const std::vector<TCampoValor>& mudancas, bool anotaRetorno,
                    const std::function<void(const TLinha&)>& confere) {
    TAlteracaoDeAtividade alteracao(chave);
    if (confere) confere(alteracao.Atividade);
    std::vector<TSql> atribuicoes;
    for (const auto& [campo, valor] : mudancas) {
        // A new deadline also concerns the follow-ups, so LevaPrazo gets it besides the assignment
        // to the activity's own column.
        if (campo.toLower() == "prazoconclusao") LevaPrazo(alteracao, valor.DataHora());
        const bool livre = campo.toLower() == "solucao";
        atribuicoes.push_back({"?=?", Identificador(campo), livre ? ParaBlob(TextoLivre(valor.Texto())) : valor});
    }
    if (anotaRetorno)
        atribuicoes.push_back(Acrescimo("problema", "[ Retorno Cliente = " + Variaveis.UsuarioAtivo + "]"));
    // With no changed column and no return note there is no assignment to join, and the update is
    // left out.
    if (!atribuicoes.empty()) alteracao.AlteraAtividade(TSql::Junta(atribuicoes, ","));
    // An active activity without follow-ups gets one for its creator, already read and ended, so
    // it waits for nobody. It matters to Confirma as well: ChamaResponsavel passes over an
    // activity that has no follow-up rows at all.
    if (!chave.Visao.Concluidas && !Existe("andamat", "numero", chave.Numero)) {
        alteracao.Inclui({.Atendente = alteracao.Atividade["atendente"].Texto(),
                          .Texto = "<- Criação -> \r",
                          .Lido = alteracao.Agora,
                          .Fim = alteracao.Agora});
    }
    alteracao.Confirma();
}

void ConcluiAtividade(const TChaveAtividade& chave, const QString& solucao, TDataHora fim,
                      std::optional<TDataHora> retorno, const std::vector<TAndamentoLido>& lidos,
                      const std::optional<QString>& solucaoLida) {
    TAlteracaoDeAtividade alteracao(chave);
    const QString responsavel = alteracao.Atividade["responsavel"].Texto();
    // The activity may have been handed to somebody else while the window was open, so the stored
    // responsible is the one compared with the user.
    alteracao.Impoe(EhOUsuario(responsavel), ", o Responsável por essa atividade agora é [" + responsavel + "] !!!");
    // Without `solucaoLida` the stored solution stands in for the one read, so OutraSolucao finds
    // no difference and just the follow-ups can refuse.
    const QString guardada = alteracao.Atividade["solucao"].Texto();
    const QString novidades = JuntaPreenchidos(
        {NovidadesEm(lidos, chave.Visao), OutraSolucao(guardada, solucaoLida.value_or(guardada), solucao)}, "\n");
    ExigeNoCampo(novidades.isEmpty(), "DbgAcompanhamento",
                 ", isto chegou enquanto você escrevia:\n\n" + novidades +
                     "\n\nPara concluir mesmo assim, clique em Siga de novo !!!");
    alteracao.Encerra({"atendente=?", responsavel});
    // An empty `fim` reaches `coalesce` as null and keeps the stored date. The return date has its
    // own statement below, left out altogether when `retorno` has no value.
    alteracao.AlteraAtividade({"solucao=?,fim=coalesce(?,fim)", ParaBlob(TextoLivre(solucao)), fim});
    if (retorno) alteracao.AlteraAtividade({"retornocliente=?", *retorno});
    alteracao.Confirma();
}

void EncerraAndamento(const TChaveAtividade& chave, qint64 andamento) {
    TAlteracaoDeAtividade alteracao(chave);
    // A comment that came meanwhile has to be acknowledged first.
    const TLinha encerrado = alteracao.Andamento(andamento);
    alteracao.Impoe(!encerrado["ciente"].Data().Vazia(), RecusaSemCiente);
    alteracao.Impoe(!alteracao.EsperaPor(encerrado), ", o Responsável encerra a sua parte ao concluir a Atividade !!!");
    alteracao.AlteraAndamentos(alteracao.Preenche("fim"), {"recno=?", andamento});
    alteracao.Confirma();
}

// Clearing `fim` makes the activity pending again. Confirma then takes back a return date and
// gives the responsible an open follow-up if they have none, so neither is done here.
void ReabreAtividade(const QString& numero, const QString& solucao, const QString& lida) {
    TAlteracaoDeAtividade alteracao({numero});
    alteracao.AlteraAtividade("fim=null");
    if (TextoLivre(solucao) != TextoLivre(lida)) LevaTexto(alteracao, "solucao", lida, TextoLivre(solucao));
    alteracao.Confirma();
}

void LevaTexto(const TAlteracaoDeAtividade& alteracao, const char* coluna, const QString& anterior,
               const QString& novo) {
    const QString guardado = alteracao.Atividade[coluna].Texto();
    // Stored "abc", CR LF, "nota" with `anterior` "abc" and `novo` "xyz" becomes "xyz", CR LF,
    // "nota". The test for an empty `anterior` is needed because every text starts with the empty
    // one, and `novo` would then be glued to the front of what others wrote.
    if (!anterior.isEmpty() && guardado.startsWith(anterior)) {
        // When the former text no longer opens the column, the new one is appended instead, unless
        // the column already contains it.
        alteracao.AlteraAtividade({"?=?", Identificador(coluna), ParaBlob(novo + guardado.mid(anterior.size()))});
    } else if (!guardado.contains(novo)) {
        alteracao.AlteraAtividade(Acrescimo(coluna, novo));
    }
}

void ExcluiAtividade(const TChaveAtividade& chave) {
    if (!TemDireito("ostrelaexcluir", true)) Aborta();
    TAlteracaoDeAtividade alteracao(chave);
    // The attachment rows go before the activity, whose `recno` they point to. Confirma then finds
    // no row to settle and returns early.
    alteracao.Impoe(!Existe(chave.Visao.TabelaAndamento, "numero", chave.Numero), RecusaPorAndamentos);
    GravaSql({"delete from ? where id_atendimento=?", chave.Visao.Anexos(), alteracao.Atividade["recno"]});
    GravaSql({"delete from ? where recno=?", chave.Visao.Atividades(), alteracao.Atividade["recno"]});
    alteracao.Confirma();
}

void ArquivaDeQuemSaiu() {
    const TSql esquecidas{"select numero from atendcli where ? and ? and not exists (select 1 from andamat where ?)",
                          ComData("retornocliente"), CondicaoDePrivacidade("atendcli"),
                          PartesAbertas("atendcli.numero")};
    for (const QString& numero : LeSql(esquecidas).Textos()) {
        try {
            TAlteracaoDeAtividade({numero}).Confirma();
        } catch (const TErro&) {
            // Another workstation archives it at this moment, or the next list tries again.
        }
    }
}

}  // namespace torvic
