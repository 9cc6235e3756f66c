#pragma once

#include <QString>

#include "common/atividades/privacidade.h"
#include "common/sessao/supervisor.h"
#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

/// What everything that reads or writes activities agrees on. An activity and its follow-ups are joined by `numero`;
/// attachments point to the activity's `recno`.
namespace torvic {

/// The three tables of the active activities, or those of the concluded ones.
struct TVisaoAtividades {
    const char* TabelaAtividade;
    const char* TabelaAndamento;
    const char* TabelaAnexo;
    bool Concluidas;

    TSql Atividades() const { return Identificador(TabelaAtividade); }
    TSql Andamentos() const { return Identificador(TabelaAndamento); }
    TSql Anexos() const { return Identificador(TabelaAnexo); }
};

inline constexpr TVisaoAtividades AtividadesAtivas{"atendcli", "andamat", "atendclianexo", false};
inline constexpr TVisaoAtividades AtividadesConcluidas{"concluid", "andamhs", "concluidanexo", true};

/// A whole number, such as "AT-00000123/26" or "ZL-00000007/a0".
bool EhNumeroDeAtividade(const QString& texto);

/// The sector in the staff member's row; empty when there is none.
QString SetorDe(const QString& apelido);

/// A typed text as it is stored: trimmed, its lines ended by CR LF.
QString TextoLivre(const QString& texto);

/// " <- Comentário -> ANA - 15/03/2024 09:05:00)" from " <- Comentário -> ". The lone ")" is in stored rows too.
QString Carimbo(const QString& rotulo, TDataHora agora);
/// The assignment that appends `entrada` to a text column on the server, on a new line unless the column is blank.
TSql Acrescimo(const QString& coluna, const QString& entrada);

/// "01d 02h 03m 04s" between two moments; empty when either is missing.
QString DuracaoEntre(TDataHora inicio, TDataHora fim);

/// One follow-up row. The dates left out are null.
struct TNovoAndamento {
    QString Numero;
    QString Atendente;
    QString Texto;
    TDataHora Inicio, Lido, Ciente, Fim, Prazo;
};

void InsereAndamento(const TNovoAndamento& andamento, const TVisaoAtividades& visao = AtividadesAtivas);

/// The activity's row as it is now, locked until the open transaction ends. Every command on an activity begins with
/// it, so that two workstations take turns. Throws when the activity has left that view.
TLinha TravaAtividade(const QString& numero, const TVisaoAtividades& visao = AtividadesAtivas);

}  // namespace torvic
