#pragma once

#include <QHash>
#include <QString>
#include <QStringList>
#include <vector>

#include "db/criacao_tabela.h"

/// The declaration of every table and the order of the structuring passes, as plain data. The format of the files is
/// described in docs/schema.md.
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
    QString NomeGravado() const;
};

struct TArquivoCatalogo {
    QString Nome;
    QString Texto;
};

class TCatalogo {
public:
    /// Throws `TErro`, naming file and line, at the first mistake.
    TCatalogo(const std::vector<TArquivoCatalogo>& tabelas, const TArquivoCatalogo& passagens);

    const std::vector<TTabelaCatalogo>& Tabelas() const { return tabelas_; }

    /// By name ("marca"), by the name stored on this workstation ("marcaa0") or by method ("CriaTmpMarca"), in any
    /// case. Null when there is none.
    const TTabelaCatalogo* Procura(const QString& nome) const;

    /// The tables of a pass in their order: "maq", "tmp", or "rede " and a family. Empty for an unknown pass.
    std::vector<const TTabelaCatalogo*> Passagem(const QString& nome) const;

private:
    void ConfereReferencias() const;
    void LePassagens(const TArquivoCatalogo& arquivo);

    std::vector<TTabelaCatalogo> tabelas_;
    QHash<QString, std::size_t> posicoes_;
    QHash<QString, QStringList> passagens_;
};

/// The catalogue compiled into the program, read on first use.
const TCatalogo& Catalogo();

}  // namespace torvic
