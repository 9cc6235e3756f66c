/*
 * Answers questions about tables, mostly from `information_schema`, limited to the connection's
 * current database. `TabelaExiste`, `ColunasDaTabela` and `TemLinhas` do the reading and let
 * failures through; several others combine them. Those that go through `Responde` turn a failure
 * outside a transaction into an answer.
 */
#include "db/acesso/tabelas.h"

#include "core/mensagem.h"
#include "db/acesso/comandos.h"
#include "db/acesso/reacoes.h"
#include "platform/texto.h"

namespace torvic {

bool TabelaExiste(TConexao& conexao, const QString& tabela) {
    return !LeSql({"select 1 from information_schema.tables where table_schema=database() and table_name=?",
                   tabela.toLower()},
                  conexao)
                .Vazio();
}

bool ColunaExiste(TConexao& conexao, const QString& tabela, const QString& coluna) {
    return std::ranges::any_of(ColunasDaTabela(conexao, tabela),
                               [&](const TColunaDaTabela& existente) { return Iguais(existente.Nome, coluna); });
}

bool TemLinhas(const QString& tabela, TConexao& conexao) {
    // Existence is asked first, so that a missing table gives false and the select on it is not
    // sent.
    return TabelaExiste(conexao, tabela) && !LeSql(SelecaoDeExistencia(tabela, {}), conexao).Vazio();
}

std::vector<TColunaDaTabela> ColunasDaTabela(TConexao& conexao, const QString& tabela) {
    std::vector<TColunaDaTabela> colunas;
    for (const TLinha& linha : LeSql({"select column_name, data_type, column_type, character_maximum_length, extra "
                                      "from information_schema.columns where table_schema=database() and table_name=? "
                                      "order by ordinal_position",
                                      tabela.toLower()},
                                     conexao)) {
        // The positions follow the order of the select list. The length is null for a column that
        // is not text, which gives 0.
        colunas.push_back({linha[0].Texto(), linha[1].Texto(), linha[2].Texto(), linha[3].Inteiro(),
                           linha[4].Texto().contains("auto_increment")});
    }
    return colunas;
}

// The sort by `seq_in_index` matters, because each column is appended to its index's list: an
// index on (banco, conta) must come out in that order.
QMap<QString, QStringList> IndicesDaTabela(TConexao& conexao, const QString& tabela) {
    QMap<QString, QStringList> indices;
    for (const TLinha& linha : LeSql({"select lower(index_name), lower(column_name) from information_schema.statistics "
                                      "where table_schema=database() and table_name=? order by index_name, "
                                      "seq_in_index",
                                      tabela.toLower()},
                                     conexao)) {
        indices[linha[0].Texto()] << linha[1].Texto();
    }
    return indices;
}

// `padraoLike` is a "like" pattern, so "_" in it matches any one character, not just an
// underscore.
QStringList ListaTabelas(TConexao& conexao, const QString& padraoLike) {
    return LeSql({"select lower(table_name) from information_schema.tables "
                  "where table_schema=database() and table_name like ? order by 1",
                  padraoLike.toLower()},
                 conexao)
        .Textos();
}

// For a table with recno, codigo and nome, `Fora` gives "codigo,nome", `Incluido` gives
// "recno,codigo,nome" and `Nulo` gives "null,codigo,nome". The null holds the place of `recno`, so
// the list still lines up with the table's columns.
TSql ListaCamposTabela(const QString& tabela, TRecnoNaLista recno, TConexao& conexao) {
    const TResultado modelo = LeSql({"select * from ? limit 0", Identificador(tabela)}, conexao);
    std::vector<TSql> campos;
    for (const TColunaDoResultado& coluna : modelo.Colunas()) {
        if (!Iguais(coluna.Nome, "recno") || recno == TRecnoNaLista::Incluido) {
            campos.push_back(Identificador(coluna.Nome.toLower()));
        } else if (recno == TRecnoNaLista::Nulo) {
            campos.emplace_back("null");
        }
    }
    return TSql::Junta(campos, ",");
}

bool ExisteArquivoMySql(TConexao& conexao, const QString& tabela) {
    // A failed question counts as "exists"; only an answer without a row gives false.
    return Responde([&] { return TabelaExiste(conexao, tabela); }, [](const TErroSql&) { return true; });
}

bool ExisteFieldMySql(TConexao& conexao, const QString& tabela, const QString& campo) {
    return Responde([&] { return ColunaExiste(conexao, tabela, campo); },
                    [](const TErroSql& erro) {
                        // A lost connection gives false without a message; the other failures are
                        // shown and then count as "exists".
                        if (erro.Falha() == TFalhaSql::Conexao) return false;
                        Mensagem({.Texto = "existe field retorno " + erro.Retorno()});
                        return true;
                    });
}

TEstadoCampo TestaTabelaCampo(TConexao& conexao, const QString& tabela, const QString& campo) {
    const auto estado = [&] {
        // A column that is found proves its table too, so the second question is sent only when it
        // is missing, to tell which of the two is absent.
        if (ColunaExiste(conexao, tabela, campo)) return TEstadoCampo::Presente;
        return TabelaExiste(conexao, tabela) ? TEstadoCampo::SemCampo : TEstadoCampo::SemTabela;
    };
    return Responde(estado, [](const TErroSql&) { return TEstadoCampo::SemCampo; });
}

bool CampoTipoMySql(TConexao& conexao, const QString& tabela, const QString& campo, const QString& tipo) {
    return std::ranges::any_of(ColunasDaTabela(conexao, tabela), [&](const TColunaDaTabela& coluna) {
        // Compares only the beginning: "varchar(4" fits both "varchar(4)" and "varchar(40)", while
        // "varchar(4)" fits just the first.
        return Iguais(coluna.Nome, campo) && coluna.TipoCompleto.startsWith(tipo, Qt::CaseInsensitive);
    });
}

bool TabelaVazia(const QString& tabela, TConexao& conexao) {
    // `TemLinhas` is also false for a missing table, so existence has to be asked separately here.
    return TabelaExiste(conexao, tabela) && !TemLinhas(tabela, conexao);
}

bool CampoExiste(const QString& tabela, TConexao& conexao, const QString& campo) {
    // A table that has the column but also has rows gives false.
    return ColunaExiste(conexao, tabela, campo) && !TemLinhas(tabela, conexao);
}

}  // namespace torvic
