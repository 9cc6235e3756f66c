/*
 * Answers questions about tables, columns and indexes by querying information_schema, limited to
 * the session's current database. Nothing is cached, so every call is a round trip and sees the
 * structure as it is at that moment. Table names are lower-cased here before they are compared.
 */
#include "platform/sql/estrutura.h"

#include "platform/texto.h"

namespace torvic {

// The argument is a LIKE pattern, in which "_" stands for any one character: "conta_1" also finds
// "contas1".
QStringList ListaTabelas(TConexao& conexao, const QString& padraoLike) {
    return conexao
        .Consulta({"select lower(table_name) from information_schema.tables "
                   "where table_schema=database() and table_name like ? order by 1",
                   padraoLike.toLower()})
        .Textos();
}

bool TabelaExiste(TConexao& conexao, const QString& tabela) {
    return !conexao
                .Consulta({"select 1 from information_schema.tables where table_schema=database() and table_name=?",
                           tabela.toLower()})
                .Vazio();
}

std::vector<TColunaDaTabela> ColunasDaTabela(TConexao& conexao, const QString& tabela) {
    std::vector<TColunaDaTabela> colunas;
    for (const TLinha& linha :
         conexao.Consulta({"select column_name, data_type, column_type, character_maximum_length, extra "
                           "from information_schema.columns where table_schema=database() and table_name=? "
                           "order by ordinal_position",
                           tabela.toLower()})) {
        // Cells are read by position, so the select list and these indexes must change together.
        colunas.push_back({linha[0].Texto(), linha[1].Texto(), linha[2].Texto(), linha[3].Inteiro(),
                           linha[4].Texto().contains("auto_increment")});
    }
    return colunas;
}

// Fetches all columns of the table at each call; to test several, call `ColunasDaTabela` once. A
// missing table gives false.
bool ColunaExiste(TConexao& conexao, const QString& tabela, const QString& coluna) {
    return std::ranges::any_of(ColunasDaTabela(conexao, tabela),
                               [&](const TColunaDaTabela& existente) { return Iguais(existente.Nome, coluna); });
}

QMap<QString, QStringList> IndicesDaTabela(TConexao& conexao, const QString& tabela) {
    QMap<QString, QStringList> indices;
    for (const TLinha& linha :
         conexao.Consulta({"select lower(index_name), lower(column_name) from information_schema.statistics "
                           "where table_schema=database() and table_name=? order by index_name, seq_in_index",
                           tabela.toLower()})) {
        // Appending relies on the order by seq_in_index: an index on (a, b) arrives as two rows
        // and becomes the list a, b.
        indices[linha[0].Texto()] << linha[1].Texto();
    }
    return indices;
}

}  // namespace torvic
