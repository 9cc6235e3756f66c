#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "common/titulos/tipo.h"
#include "db/acesso/tabelas.h"
#include "platform/sql/conexao.h"

/// Business tables refer to clients, accounts, cities and the like by name. These keep such references whole when a
/// name changes or its row is deleted. Names compare without case; a table or column that is not there holds none.
namespace torvic {

/// A column that holds a name kept in another table.
struct TReferencia {
    QString Tabela;
    QString Coluna;
    /// For a column that holds other names too: the rows that count.
    TSql Condicao;
    /// The notice on show from the renaming of this column on; empty keeps the one before.
    QString Aviso;
    /// What the user is told when this column keeps a row from being deleted; empty for the usual words.
    QString Recusa;
    /// The column that tells whose company's name this is. Empty for a setting, which means this installation's.
    QString Empresa = "empresa";
    /// The column that keeps the id of whoever is named, if the table has one.
    QString Id{};
    /// Rows of no company serve them all. When one company's name changes they stay, and it gets a copy of them, unless
    /// there is a row with the new name and, if a column is named here, with the same value in it.
    std::optional<QString> Comuns{};
};

struct TRenome {
    QString Antigo;
    QString Novo;
    /// For a name that another company's row still bears: the condition, on the column that is given, of the rows that
    /// follow. Tables that have no such column are left alone.
    std::function<TSql(const TSql& empresa)> Empresas{};
    /// Whose name it is, for the tables that keep the id: there it goes before the company, and so do
    qint64 Id = 0;
    /// those of the others who bear the old name.
    std::vector<qint64> OutrosIds{};
    /// Another installation gave the name: here the titles were not written later than there.
    bool DeFora = false;
    /// When he got the name; without one it is now.
    TDataHora Momento{};
    /// Since when there is the row that is renamed, if the other one is older: what was last written before means that.
    TDataHora Desde{};
    /// Only what was last written before then, where the table tells.
    TDataHora Ate{};
    /// The `recno` of a bank account: a title whose slip is out stays with the one that issued it, before all that.
    qint64 Conta = 0;
    /// Further rows for a change that is remembered already: to another installation a second one would be another.
    bool Anotado = false;
};

/// Writes the new name wherever the old one stands; does nothing when the old one is blank or exactly the new one.
/// All or nothing: every reference is tried, and one `TErro` then names those that failed or are too narrow for the
/// name. Call it inside the transaction that saves the renamed row.
void PropagaRenome(TConexao& conexao, const std::vector<TReferencia>& referencias, const TRenome& renome);

/// Of the rows that bear the old name, those that mean the one of `renome` where others have it too. Empty when the
/// table, whose columns are given, cannot tell.
TSql LinhasDoHomonimo(const TReferencia& referencia, const TRenome& renome,
                      const std::vector<TColunaDaTabela>& colunas);

/// The same in a column whose text lists names, one a line. With no `novo` the old one leaves the lists.
void RenomeiaNasListas(const QString& tabela, const QString& coluna, const QString& antigo, const QString& novo);

/// Remembers since when there is something of that name, if titles name it: it is not what had the name before.
void AnotaNomeNovo(TConexao& conexao, const std::vector<TReferencia>& referencias, const QString& nome);

/// What `renome` has in its first column where a record of the staff or of a supplier lost a value here: `antigo` is
/// its `id_pessoa`, and `novo` the column. Blanks that were never filled in say nothing to the other end. Where
/// somebody changed a form of payment, these are its name and the column, or "taxa" for what it costs.
inline const QString ValorApagado = "apagado";
void AnotaApagados(const TValor& idPessoa, const QStringList& colunas);

/// Whether the party that titles named `antigo` at that moment has since been renamed to `atual`.
bool PassouASeChamar(const QString& antigo, TDataHora desde, const QString& atual);

/// Gives the rows of `tabela` whose `coluna`, named as in the titles, has a name that is no longer among `registrados`,
/// a select of each `nome`, the present one. `quais` may ask something of the row, `t`, or of that name, `n.novo`.
/// A column that is called otherwise has the names that titles have in `nosTitulos`.
void AtualizaNomes(const QString& tabela, const QString& coluna, const TSql& registrados, const TSql& quais = "true",
                   const QString& nosTitulos = {});

/// The first row that holds `nome`, with the columns `lendo`; empty when there is none. A row in use is not deleted.
TResultado ProcuraUso(TConexao& conexao, const TReferencia& referencia, const TValor& nome,
                      const QStringList& lendo = {"recno"});

/// The first reference that holds `nome`, or null.
const TReferencia* PrimeiraEmUso(TConexao& conexao, const std::vector<TReferencia>& referencias, const TValor& nome);

/// The same column of several tables, named with blanks between them.
std::vector<TReferencia> EmTabelas(const QString& coluna, const QString& tabelas, const TSql& condicao = {});

/// All that names a form of payment, whether its table's window or another installation renames it.
std::vector<TReferencia> ReferenciasAForma();

/// The titles of a client, supplier or member of staff, all of whom `recpag.cliente` names alike: those of
/// its `familia`, with the money to be given back on them, and of the rest those that nobody of the same name in a
/// registry other than `tabela` may have.
std::vector<TReferencia> TitulosDe(const QString& nome, const QString& tabela, TFamiliaTitulo familia);

/// The titles of a referrer, who may be a client too. None if somebody of the staff, or a reseller, has the name: their
/// salary and commissions could not be told apart.
std::vector<TReferencia> TitulosDoIndicador(const QString& nome);

inline std::vector<TReferencia> operator+(std::vector<TReferencia> a, const std::vector<TReferencia>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

}  // namespace torvic
