/*
 * Carries out what users do to follow-ups: forward, comment, complement, capture, set an alert,
 * mark as seen and delete. Apart from marking as seen, which is a single guarded update, a command
 * builds a `TAlteracaoDeAtividade`, checks its rules against the locked row, writes, and ends with
 * `Confirma`, without which nothing is committed. A follow-up is unread while `lido` is empty and
 * open while `fim` is, so clearing these columns is how a person is called back to an activity.
 * `PassaResponsabilidade` and `LevaPrazo` do not commit, and leave that to the command that calls
 * them.
 */
#include "activities/dados/andamentos.h"

#include "activities/dados/equipe.h"
#include "activities/dados/pendencia.h"
#include "common/chaves/direitos.h"
#include "core/estado/variaveis.h"
#include "core/recusa.h"
#include "db/acesso/pesquisa.h"
#include "db/relogio.h"
#include "platform/sql/condicoes.h"
#include "platform/texto.h"

namespace torvic {
namespace {

constexpr char SemTexto[] = ", escreva o texto !!!";
/// Where another activity is chosen.
constexpr char NaArvore[] = "TreeAtividade";

TSql ALinha(qint64 recno) {
    return {"recno=?", recno};
}

// An empty deadline leaves the stored one, so callers can pass on what the user left blank.
TSql NovoPrazo(TDataHora prazo) {
    return {"prazo=coalesce(?,prazo)", prazo};
}

/// Returns whether the person had a follow-up already.
bool Entrega(const TAlteracaoDeAtividade& alteracao, const QString& apelido, const QString& rotulo,
             const TEncaminhamento& pedido) {
    return alteracao.Entrega(
        apelido, Carimbo("<- Origem -> ", alteracao.Agora) + "\r\n" + rotulo + "\r\n" + TextoLivre(pedido.Texto),
        pedido.Prazo);
}

// The start moves to now if the row was already read or had none: read and then commented on at
// 15:00, it starts at 15:00, while an unread one from 09:00 keeps 09:00. This assignment looks at
// `lido`, so in a database that assigns from left to right, as MySQL does, it has to stand before
// a `lido=null`.
TSql Comentario(const TAlteracaoDeAtividade& alteracao, const QString& texto) {
    return {"inicio=if(? or ?,?,inicio),?", ComData("lido"), SemData("inicio"), alteracao.Agora,
            Acrescimo("andamento", Carimbo(" <- Comentário -> ", alteracao.Agora) + "\r\n" + TextoLivre(texto))};
}

/// The author keeps a copy of what they wrote to somebody else.
void AnotaParaOAutor(const TAlteracaoDeAtividade& alteracao, const QString& texto) {
    // `AndamentoDe` answers 0 for a person without a follow-up, which leads to the insertion
    // below.
    if (const qint64 recno = alteracao.AndamentoDe(Variaveis.UsuarioAtivo)) {
        alteracao.AlteraAndamentos(Comentario(alteracao, texto), ALinha(recno));
        return;
    }
    // Entered as read and acknowledged, since the author has no news in their own words.
    alteracao.Inclui({.Atendente = Variaveis.UsuarioAtivo,
                      .Texto = "<- Comentário -> \r\n" + TextoLivre(texto),
                      .Lido = alteracao.Agora,
                      .Ciente = alteracao.Agora});
}

void Responsabiliza(const TAlteracaoDeAtividade& alteracao, const TEncaminhamento& pedido) {
    alteracao.Impoe(CriadorOuResponsavel(alteracao.Atividade),
                    ", só o Criador ou o Responsável pode encaminhar essa atividade !!!");
    const bool reaberto = PassaResponsabilidade(alteracao, pedido);
    // The author gets a copy only if the new responsible already had a follow-up and the author is
    // neither that person nor among the recipients, whose rows receive the text anyway.
    if (reaberto && !EhOUsuario(pedido.Responsavel) && std::ranges::none_of(pedido.Destinatarios, EhOUsuario))
        AnotaParaOAutor(alteracao, pedido.Texto);
}

}  // namespace

QString AcompanhamentoCompleto(const TChaveAtividade& chave) {
    return LeSql({"select andamento from ? where numero=? order by recno", chave.Visao.Andamentos(), chave.Numero})
        .Textos()
        .join('\n');
}

// Follow-ups are matched by the deadline that the activity had when it was locked. With 20/03 on
// the activity, and 20/03 and 18/03 on two follow-ups, a new 25/03 moves the first and leaves the
// second.
void LevaPrazo(const TAlteracaoDeAtividade& alteracao, TDataHora prazo) {
    alteracao.AlteraAndamentos({"prazo=?", prazo}, {"prazo=?", alteracao.Atividade["prazoconclusao"]});
    alteracao.AlteraAtividade({"prazoconclusao=?", prazo});
}

bool PassaResponsabilidade(const TAlteracaoDeAtividade& alteracao, const TEncaminhamento& pedido) {
    const QString anterior = alteracao.Atividade["responsavel"].Texto();
    const QString& novo = pedido.Responsavel;
    const bool reaberto = Entrega(alteracao, novo, "<- Responsável Atenção -> ", pedido);
    // Handing it to the person who already has it only delivers the entry. Going on would end the
    // follow-up just reopened.
    if (Iguais(anterior, novo)) return reaberto;
    alteracao.Encerra({"atendente=?", anterior});
    // Who has done it stays in the statistics.
    const TChaveAtividade& chave = alteracao.Chave;
    // The row is read again, because an enclosing command may have changed it since `Atividade`
    // was taken. With nothing pending the responsible stays the same, although the other person
    // has received the entry.
    if (!chave.Visao.Concluidas && TemPendencia(TravaAtividade(chave.Numero)))
        alteracao.AlteraAtividade({"responsavel=?,setor=?", novo, SetorDe(novo)});
    return reaberto;
}

// Owner and unread state are conditions of the update itself, so a second window that still shows
// the row as unread changes nothing and adds no second stamp.
bool MarcaVisto(const TVisaoAtividades& visao, qint64 andamento) {
    const TDataHora agora = DataHoraServidor();
    return GravaSql({"update ? set lido=?,? where recno=? and atendente=? and ?", visao.Andamentos(), agora,
                     Acrescimo("andamento", Carimbo("-- Visto --> ", agora)), andamento, Variaveis.UsuarioAtivo,
                     SemData("lido")}) > 0;
}

void EncaminhaAtividade(const TChaveAtividade& chave, const TEncaminhamento& pedido) {
    TAlteracaoDeAtividade alteracao(chave);
    ExigeNaEquipe(pedido.Destinatarios);
    if (!pedido.Responsavel.isEmpty()) {
        ExigeNaEquipe({pedido.Responsavel});
        Responsabiliza(alteracao, pedido);
    }
    for (const QString& apelido : pedido.Destinatarios) {
        // The new responsible already has the entry from `Responsabiliza`; a second one would
        // repeat the text in the same row.
        if (!Iguais(apelido, pedido.Responsavel)) Entrega(alteracao, apelido, "<- Novo Andamento -> ", pedido);
    }
    alteracao.Confirma();
}

void ComentaAndamento(const TChaveAtividade& chave, qint64 andamento, const QString& texto, TDataHora novoPrazo) {
    TAlteracaoDeAtividade alteracao(chave);
    // A new deadline alone is enough, and the row then gets the stamp of a comment without text.
    alteracao.Impoe(!TextoLivre(texto).isEmpty() || !novoPrazo.Vazia(), SemTexto);
    const QString dono = alteracao.Andamento(andamento)["atendente"].Texto();
    const bool proprio = EhOUsuario(dono);
    // The user's own row passes without the access test, and so does any row of a concluded
    // activity.
    alteracao.Impoe(proprio || chave.Visao.Concluidas || TemAcesso(dono),
                    ", [" + dono +
                        "] não entra mais no sistema, e não leria o comentário. Responsabilize outra pessoa, ou "
                        "comente na linha de quem ficou !!!");
    // Clearing the three dates reopens the row as unread. `Comentario` comes first because it
    // still needs the old `lido`.
    alteracao.AlteraAndamentos(
        {"?,?,lido=null,ciente=null,fim=null", Comentario(alteracao, texto), NovoPrazo(novoPrazo)}, ALinha(andamento));
    // On the user's own row the comment is already where the copy would go.
    if (!proprio) AnotaParaOAutor(alteracao, texto);
    alteracao.Confirma();
}

void ExigeComplementavel(const TLinha& atividade) {
    ExigeNoCampo(atividade["fim"].Data().Vazia(), NaArvore,
                 ", Esse Atendimento já foi Concluído não é possível Alterar !!!");
    ExigeNoCampo(CriadorOuResponsavel(atividade), NaArvore,
                 ", Só quem pode alterar a descrição dessa atividade é o Criador ou o Responsável !!!");
}

void ComplementaAtividade(const TChaveAtividade& chave, const QString& texto, TDataHora novoPrazo) {
    TAlteracaoDeAtividade alteracao(chave);
    ExigeComplementavel(alteracao.Atividade);
    alteracao.Impoe(!TextoLivre(texto).isEmpty(), SemTexto);
    const QString entrada = Carimbo(" <- Complemento -> ", alteracao.Agora) + "\r\n" + TextoLivre(texto);
    alteracao.AlteraAtividade(Acrescimo("problema", "\r\n" + entrada));
    // Without a condition this reaches ended follow-ups too. They become unread but keep their
    // `fim`, and so are left out of the new deadline below.
    alteracao.AlteraAndamentos({"lido=null,ciente=null,?", Acrescimo("andamento", entrada)});
    alteracao.AlteraAndamentos(NovoPrazo(novoPrazo), SemData("fim"));
    alteracao.Confirma();
}

void ExigeCapturavel(const TLinha& atividade) {
    ExigeNoCampo(atividade["fim"].Data().Vazia(), NaArvore,
                 " não é possível Capturar a Responsabilidade de uma Atividade Concluída !!!");
    ExigeNoCampo(!EhOUsuario(atividade["responsavel"].Texto()), NaArvore,
                 " você já é Responsavel por essa atividade !!!");
}

void CapturaAtividade(const TChaveAtividade& chave) {
    TAlteracaoDeAtividade alteracao(chave);
    ExigeCapturavel(alteracao.Atividade);
    const QString& usuario = Variaveis.UsuarioAtivo;
    alteracao.AlteraAtividade({"responsavel=?,setor=?", usuario, SetorDe(usuario)});
    // For a concluded activity only the responsible and the sector change; its follow-ups are
    // neither reopened nor added to.
    if (chave.Visao.Concluidas) return alteracao.Confirma();

    // Updates all rows that the person has in the activity and answers false when there is none,
    // which is when the callers insert one.
    const auto reabre = [&](const QString& apelido, const TSql& marcas, const QString& texto) {
        return alteracao.AlteraAndamentos(
                   {"?,fim=null,inicio=?,?", marcas, alteracao.Agora, Acrescimo("andamento", texto)},
                   {"atendente=?", apelido}) > 0;
    };
    // Still the former responsible, although the update above has already stored the user:
    // `Atividade` does not follow writes.
    const QString anterior = alteracao.Atividade["responsavel"].Texto();
    const QString aviso = "<- Capturado por " + usuario + " ->";
    // A row of nobody's could never be ended.
    if (!anterior.isEmpty() && !reabre(anterior, "lido=null,ciente=null", aviso))
        alteracao.Inclui({.Atendente = anterior, .Texto = aviso});
    // The user's row is marked as read but not as acknowledged; `DefineAlerta` can fill that in
    // later.
    if (!reabre(usuario, {"lido=?", alteracao.Agora}, "<- Criador Capturado ->"))
        alteracao.Inclui({.Atendente = usuario, .Texto = "<- Criador Capturado-> ", .Lido = alteracao.Agora});
    alteracao.Confirma();
}

// A deadline of 15/03 00:00 allows an alert up to 00:01 that day, while one of 15/03 14:30 allows
// it up to 14:30.
TDataHora UltimoAlertaDoPrazo(TDataHora prazo) {
    return prazo.Vazia() || prazo.Hora != THora() ? prazo : prazo.MaisSegundos(60);
}

void ConfereAlerta(TDataHora alerta, TDataHora prazoDoAndamento, TDataHora prazoDaAtividade, TDataHora agora) {
    ExigeNoCampo(!alerta.Vazia(), "alerta", " data hora do alerta não pode ficar em branco !!!");
    // An alert has no seconds.
    ExigeNoCampo(agora - alerta < 60, "alerta",
                 " data hora do alerta do andamento não pode ser menor que a data hora atual !!!");
    // The follow-up's own deadline wins even when it is later than the activity's, and the message
    // names the one that was applied.
    const TDataHora prazo = prazoDoAndamento.Vazia() ? prazoDaAtividade : prazoDoAndamento;
    ExigeNoCampo(prazo <= agora || alerta <= UltimoAlertaDoPrazo(prazo), "alerta",
                 prazoDoAndamento.Vazia()
                     ? " data hora do alerta não pode ser maior que o prazo para solução da atividade !!!"
                     : " data hora do alerta do andamento não pode ser maior que o prazo do andamento !!!");
}

void DefineAlerta(const TChaveAtividade& chave, qint64 andamento, TDataHora alerta) {
    TAlteracaoDeAtividade alteracao(chave);
    ConfereAlerta(alerta, alteracao.Andamento(andamento)["prazo"].DataHora(),
                  alteracao.Atividade["prazoconclusao"].DataHora(), alteracao.Agora);
    alteracao.AlteraAndamentos({"alerta=?,?", alerta, alteracao.Preenche("ciente")}, ALinha(andamento));
    alteracao.Confirma();
}

// The right covers ended follow-ups as well; without it, the creator or the responsible can delete
// only open ones.
bool PodeExcluirAndamento(const TLinha& atividade, TDataHora fimDoAndamento) {
    return TemDireito("ostrelaexcluir") || (CriadorOuResponsavel(atividade) && fimDoAndamento.Vazia());
}

void ExcluiAndamento(const TChaveAtividade& chave, qint64 andamento) {
    TAlteracaoDeAtividade alteracao(chave);
    const TLinha excluido = alteracao.Andamento(andamento);
    alteracao.Impoe(PodeExcluirAndamento(alteracao.Atividade, excluido["fim"].DataHora()),
                    ", você não tem direito a excluir este acompanhamento !!!");
    // The last to go, since an open activity waits for somebody.
    alteracao.Impoe(!alteracao.EsperaPor(excluido) ||
                        !Existe(chave.Visao.TabelaAndamento, {"numero=? and recno<>?", chave.Numero, andamento}),
                    ", este é o acompanhamento do Responsável. Para excluir a Atividade, exclua antes os outros !!!");
    GravaSql({"delete from ? where recno=?", chave.Visao.Andamentos(), andamento});
    alteracao.Confirma();
}

}  // namespace torvic
