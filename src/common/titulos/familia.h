#pragma once

#include <memory>
#include <vector>

#include "common/titulos/carimbo.h"
#include "common/titulos/tipo.h"
#include "common/titulos/transacao.h"
#include "common/titulos/vinculo.h"
#include "platform/sql/sql.h"

/// A title's family: the rows that name it in `id_origem`. Those that repeat its money, or were posted with it, go
/// where it goes (`TParentesco` says which); the others are titles of their own.
namespace torvic {

/// The condition of the rows that go with the title that they name.
inline const TSql VaoJunto = "vinculo in ('R','D','T')";
/// Of all others, which are titles of their own.
inline const TSql TituloProprio = "not coalesce(" + VaoJunto + ",false)";

/// The document of the rows that come from a title's difference, for people to read and for older workstations.
QString DocumentoDaDiferenca(const QString& documento);

/// The condition of a row that only repeats the money of another title, wherever that one is.
inline const TSql RepeteOutro{
    "(coalesce(vinculo,'') in ('R','D') or coalesce(documentoauxiliar,'') like 'DT%{%' or coalesce(vinculo='T' and "
    "clienteconta=?,0))",
    ContaInexistente};

/// The row `s` is what remained of a title that was paid in part. An excess that the client also owes is other money.
inline const TSql Restante =
    "s.vinculo='S' and not exists (select 1 from recpag t where t.id_titulo=s.id_origem and "
    "t.valorreal>t.valorprevisto) and not exists (select 1 from hstconta t where t.id_titulo=s.id_origem and "
    "t.valorreal>t.valorprevisto)";

/// True for the rows among the titles of `tabela` that meet `condicao` which only repeat the money of another of them:
/// the shares of an apportionment or a difference, the sources of a split, and the full value of a card payment. They
/// enter no total, and nobody is billed for them.
TSql Repetido(const QString& tabela, const TSql& condicao);

/// Whether a title's difference was posted, wherever its rows are now.
bool TemDiferenca(qint64 identidade);
/// Whether rows made by that stand for the title, which then cannot be apportioned too.
bool DivididoPorDiferenca(qint64 identidade);

/// Keeps the rows that stand for some titles in step with a write to those titles: what a row shares with its title
/// follows it, shares are divided anew when its value changes, and the sources of a split add up to what is left of it.
///
///     const TAcompanhamento familia(transacao, {titulo.Identidade});
///     AlteraTitulo(titulo, ...);
///     familia.Conclui();
class TAcompanhamento {
public:
    /// To be made before the write, in its transaction. A title that is new has none.
    TAcompanhamento(const TTransacaoDeTitulos& transacao, const std::vector<qint64>& identidades);
    /// To be called after it, with the moment that it gave the titles. Whether other rows than these were at stake.
    bool Conclui(const TSql& momento = MomentoDaAlteracao) const;

private:
    struct TFamilia {
        qint64 Identidade = 0;
        TLinha Titulo;
        std::vector<TLinha> Partes;
    };

    std::vector<TFamilia> familias_;
    /// Their rows may have been apportioned in their turn.
    std::unique_ptr<const TAcompanhamento> dasPartes_;
    /// The numbers of the splits that the titles are parts of.
    QStringList distribuicoes_;
    /// The titles that the written ones go with.
    std::vector<qint64> titulosDasPartes_;
};

/// Deletes the titles with all that repeats their money or was posted with it, and returns how many rows went. The
/// sources of a split go with its last part. Throws TErro when the user may not see one of them.
qint64 ExcluiFamilia(const TTransacaoDeTitulos& transacao, const std::vector<qint64>& identidades);

/// The end of a SET list on `recpag`, but for `MomentoDaAlteracao`, by which a title that a split of that family had
/// settled is open again, or has the payment that it had before.
TSql ComoAntesDaDivisao(TTipoTitulo familia, bool paga);
/// Does that to some titles, whose parts are still there.
void DevolveOrigens(const TTransacaoDeTitulos& transacao, const std::vector<qint64>& identidades);

/// Before the difference of a title is posted beside the shares of its apportionment, which from then on are worth its
/// expected value. False when it has none.
bool PartesValemOPrevisto(qint64 identidade);
/// Deletes the shares of a title's apportionment, and returns how many they were.
qint64 ApagaPartes(qint64 identidade);
/// Deletes all that repeats a title's money or was posted with it.
qint64 ApagaDependentes(qint64 identidade);

/// `condicao`, of titles of `tabela` that are to go to another table, made to take whole families: what goes with a
/// title is taken when the title is, unless it is still owed, and a split is taken whole or not at all.
TSql ComFamilia(const QString& tabela, const TSql& condicao);

}  // namespace torvic
