#pragma once

#include "activities/dados/atividade.h"
#include "common/atividades/transacao.h"

namespace torvic {

/// Names an activity for a command.
struct TChaveAtividade {
    QString Numero;
    TVisaoAtividades Visao = AtividadesAtivas;
};

/// Whether the user is the creator or the responsible of that row of an activity table.
bool CriadorOuResponsavel(const TLinha& atividade);

/// Whether the user may see that row of the view's activity table.
bool PodeVer(const TLinha& atividade, const TVisaoAtividades& visao = AtividadesAtivas);

/// Refuses a change of concluded activities to whoever lacks "ostrelaalterarconcluido".
void ExigeVisaoAlteravel(const TVisaoAtividades& visao);

/// The frame of every command on an activity: the right, the server's time, one transaction and the activity's lock. It
/// throws for one that the user may not see.
/// What the command decides rests on `Atividade`, never on a window's copy.
class TAlteracaoDeAtividade {
public:
    explicit TAlteracaoDeAtividade(const TChaveAtividade& chave);

    /// Decides what the activity now is and for whom it waits, and commits:
    /// - A conclusion or a return to the client that lacks its solution or its payment is refused; one that has lost
    ///   them since then is taken back.
    /// - While there is anything to do, the responsible has an open follow-up.
    /// - One that was returned moves to the concluded tables once nobody who still works here has an open part in it.
    void Confirma();

    /// Throws the message unless the condition holds.
    static void Impoe(bool condicao, const QString& texto);

    void AlteraAtividade(const TSql& atribuicoes) const;
    /// Returns how many of the activity's follow-ups met the condition.
    qint64 AlteraAndamentos(const TSql& atribuicoes, const TSql& condicao = "true") const;
    /// Throws when that follow-up is gone.
    TLinha Andamento(qint64 recno) const;
    /// Whether it is the one open follow-up of the responsible's, without which an open activity would wait for nobody.
    bool EsperaPor(const TLinha& andamento) const;
    /// The `recno` of the person's follow-up, an open one first; 0 when there is none.
    qint64 AndamentoDe(const QString& apelido) const;
    /// Adds a follow-up that starts now.
    void Inclui(TNovoAndamento andamento) const;
    /// Gives the person a follow-up with that entry, or reopens the one that they have. It is news to them, unless they
    /// are the user. Returns whether they had one already.
    bool Entrega(const QString& apelido, const QString& entrada, TDataHora prazo = {}) const;
    /// The assignment that puts the present time into a date column that has none.
    TSql Preenche(const QString& coluna) const;
    /// Marks the follow-ups seen, acknowledged and ended, as far as they are not yet.
    void Encerra(const TSql& condicao) const;

    const TChaveAtividade Chave;

private:
    void Assenta() const;
    void ChamaResponsavel(const QString& responsavel) const;
    void Arquiva() const;

    TTransacaoDeAtividades transacao_;

public:
    const TDataHora Agora;
    /// The row as the command found it.
    const TLinha Atividade;
};

}  // namespace torvic
