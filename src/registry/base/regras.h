#pragma once

#include <optional>

#include "common/tabelas/referencias.h"
#include "core/recusa.h"
#include "platform/dataset/dataset.h"

/// Saving and deleting the rows of a registry, with no window involved.
namespace torvic {

/// What sets one registry apart. The functions run inside the transaction, under a lock that keeps every other
/// workstation from saving in the same registry, and refuse by throwing. `antes` is the row as it was stored; all null
/// for a new one.
struct TRegrasCadastro {
    QString Tabela;
    /// The name by which other tables refer to a row.
    QString Chave;
    QString RotuloChave;
    QString ColunaId;
    /// "cliente", for messages and the log.
    QString Assunto;

    /// Checks and completes the row, which is being saved at that moment.
    std::function<void(TDataset& ficha, TDataHora agora)> Confere;
    /// Where the name stands: these follow a rename, and keep the row from being deleted.
    std::function<std::vector<TReferencia>(const QString& nome)> Referencias;
    /// The settings that propose the name: these follow a rename too, but do not keep the row.
    std::vector<TReferencia> Padroes{};
    /// Another column whose change `Gravou` carries over to the titles.
    QString OutraChave{};
    std::function<void(const TDataset& ficha, const TLinha& antes)> Gravou{};
    std::function<void(const TLinha& antes)> Excluiu{};
};

/// From now on posting and deleting in `ficha` obey the rules, each whole or not at all.
void AplicaRegras(TDataset& ficha, const TRegrasCadastro& regras);

/// What that row is called by now, since another workstation may have renamed it while it was on show. Throws when it
/// is gone, or has become one that the user may not see.
TValor NomeAtual(const QString& tabela, const QString& chave, qint64 recno);

struct TNomeQueMuda {
    QString Antigo;
    /// Titles bear it, and would follow.
    bool EmTitulos;
};

/// The stored name that this edit changes.
std::optional<TNomeQueMuda> NomeQueMuda(const TDataset& ficha, const TRegrasCadastro& regras);

/// The name (`rotulo`) of another row of the table that meets the condition; null when there is none. One that the user
/// may not see is not named.
TValor OutroRegistro(const TDataset& ficha, const QString& rotulo, const TSql& condicao);

/// For whoever is in the lists that go to the branches: what this edit deleted goes there too, and `antes` is the row
/// as it was.
void LembraApagados(const TDataset& ficha, const TLinha& antes);

/// Whether the field was changed and no other row still bears the name `antigo`, so that what is kept under it follows.
bool DeixouONome(const TCampo& campo, const QString& antigo);

/// Refuses a deletion, with `TErro`, while one of the references holds the value.
void ExigeSemUso(const std::vector<TReferencia>& referencias, const TValor& valor);

/// Tidies a name that is new or changed, and refuses one that is blank or that another row has.
void ConfereChaveUnica(TDataset& ficha, const QString& campo, const QString& rotulo, const QString& assunto);

}  // namespace torvic
