#pragma once

#include "db/acesso/temporaria.h"
#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/nomes.h"

/// A member of staff is the one to whom the head office gave her `id_pessoa`, whatever either end calls her. Its list
/// brings it. A branch gives none: those whom no list has named yet have none there.
namespace torvic {

/// Gives one to those of the head office who have none yet: the same one again after a backup from before was restored.
void IdentificaFuncionarios();

/// Titles, clients and sales may come without the staff list. Whoever they name in that column of `tabela`, and is not
/// here, would be taken for the one who had her name there before: she gets another one. Gives what somebody has to be
/// told.
QStringList NomeiaQuemFaltaNaLista(const QString& tabela, const QString& coluna, const TSql& quais,
                                   const TMudancasDeNome& deLa);

/// Who of the staff list that arrives is here already. Use it inside a transaction.
class TFuncionariosDaqui {
public:
    /// The rows that arrive, which have an `id_pessoa`, be it null.
    TFuncionariosDaqui(const TBancoDeCaptura& captura, const QString& origem, const TSql& entram);

    /// Gives each her full name of there, with all that is filed under the one of here, and lets her keep the nickname
    /// that she has here, unless somebody else comes with it. Gives what somebody has to be told.
    QStringList AcertaNomes() const;

    /// A select of the `recno` of each row that arrives, with the `id` that she has here, for `TPares`.
    static inline const TSql Conhecidos =
        "select m.recno,null vindo,v.id_vendedor id from mesmos m join vendedor v on v.recno=m.aqui where "
        "v.id_vendedor>0";

private:
    const TSql origem_, entram_;
    /// Whether `la` and `aqui` have one CPF. Null where one of them has none.
    const TSql mesmoCpf_;
    const TTabelaTemporaria mesmos_;
};

}  // namespace torvic
