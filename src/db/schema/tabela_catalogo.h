#pragma once

#include <QString>
#include <QStringList>
#include <vector>

#include "core/estado/variaveis.h"
#include "db/criacao_tabela.h"

/// What the files of the catalogue say of a table, as plain data.
namespace torvic {

/// Something that must be true for a step to run.
struct TCondicaoPasso {
    enum class TTeste { Vazia, Preenchida, Tem, Falta, Texto, Ganhou };
    TTeste Teste;
    /// Empty for the table being declared.
    QString Tabela;
    QString Coluna;
};

struct TPassoTabela {
    enum class TAcao { Sql, Declara, Gancho };
    TAcao Acao = TAcao::Sql;
    /// The statement, the other table, or the hook's name followed by its arguments.
    QString Texto;
    bool AntesDeCriar = false;
    std::vector<TCondicaoPasso> Condicoes;
    /// "file:line".
    QString Origem;
};

struct TTabelaCatalogo {
    /// In lower case, without the workstation code.
    QString Nome;
    QString Metodo;
    TLocalTabela Local = TLocalTabela::Rede;
    bool PorEstacao = false;
    /// Dropped and created afresh at every declaration: its rows are not worth keeping.
    bool Rascunho = false;
    bool MyIsam = false;
    /// The key `recno` comes first.
    std::vector<TColunaTabela> Colunas;
    std::vector<TIndiceTabela> Indices;
    /// Columns whose whole type, not only its width, is kept as declared.
    QStringList Exatas;
    std::vector<TPassoTabela> Passos;
    QString Origem;

    /// The name in the database, for the workstation `codigo` or for this one.
    QString NomeGravado(const QString& codigo) const { return PorEstacao ? Nome + codigo : Nome; }
    QString NomeGravado() const { return NomeGravado(Variaveis.CodigoMaquina); }
};

struct TArquivoCatalogo {
    QString Nome;
    QString Texto;
};

}  // namespace torvic
