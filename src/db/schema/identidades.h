#pragma once

#include <QString>

/// Every title has an identity that nobody types and that it keeps for life, through edits, archiving and agreements:
/// `id_titulo`. A row that stands for a title, or was posted with it, names that title in `id_origem`, and `vinculo`
/// says how it belongs to it. Clients and suppliers have one too: `id_pessoa`.
namespace torvic {

class TConexao;

/// For a title that is being made: random, and positive.
qint64 NovaIdentidade();

/// Gives the titles that have no identity a negative one, which says that another installation may know the same title
/// by another, and ties just those to the titles that they belong to, as far as their texts tell. Such rows come from
/// before there were identities, and from workstations that know none. Without them it costs one quick question.
void VinculaTitulos();

/// Marks what banks' returns posted, among the titles that had got their identities before such rows were marked.
void VinculaLancamentosAntigos();

/// Does the same to the titles of an installation that knows no identities, all of which are in that table.
void VinculaTitulosDe(const QString& tabela);

/// For "cliente" or "fornec": gives `id_pessoa` to those who have none yet. It is a negative one if nobody had any:
/// then another installation may know them by another.
void IdentificaPessoas(TConexao& conexao, const QString& cadastro);

}  // namespace torvic
