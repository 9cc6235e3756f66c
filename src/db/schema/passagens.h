#pragma once

#include <QString>
#include <QStringList>
#include <functional>

/// The structuring passes: they declare a group of tables in a fixed order and go on after a failure. Each returns the
/// tables that failed, so an empty list means success.
namespace torvic {

/// Told of each table before it is declared: `feitas` of `total` are done. When a pass is given none, it shows its
/// own progress window.
using TAndamentoEstrutura = std::function<void(const QString& tabela, int feitas, int total)>;

enum class TGrupoTabelas { Rede, Maq, Tmp };

/// The shared tables of this module, this workstation's tables, or its work tables. Scratch tables lose their rows.
QStringList EstruturaTabelas(TGrupoTabelas grupo, const TAndamentoEstrutura& andamento = {});

/// Makes sure of the session, switch, workstation settings and tax-burden tables; those in order are not touched.
QStringList EstruturaTabelasLocais(const TAndamentoEstrutura& andamento = {});

/// The quick upgrade: declares only the tables that lack their newest column. It runs once per structure date, which
/// is stored when no table failed.
QStringList AtualizaEstrutura(const TAndamentoEstrutura& andamento = {});

/// Names to the user the tables that a pass returned. True, in silence, when there are none.
bool ConfereEstruturacao(const QStringList& falhas);

}  // namespace torvic
