#pragma once

#include "db/acesso/temporaria.h"

namespace torvic {

/// Rows of this installation among which twins are sought.
struct TCandidatos {
    QString Tabela;
    TSql Condicao;
};

struct TPedidoDePares {
    /// The rows that arrive.
    QString Origem;
    TSql Entram;
    std::vector<TCandidatos> Daqui;
    /// Twins agree in these columns, as the database compares names; null counts as empty.
    QStringList Chave;
    /// Among several with one key, those that agree in more of these, from the first on, are paired first.
    QStringList Desempates;
    /// A select of `recno` and `vindo` of each row that arrives whose twin is known already, with that one's `id`.
    TSql Conhecidos = {};
    /// The column by which other tables know a row.
    QString Id;
    /// That of the rows that arrive, if they have it.
    TSql IdVindo = "null";
};

/// Pairs the rows that arrive with those that are here already, one to one. Use it inside a transaction.
class TPares {
public:
    explicit TPares(const TPedidoDePares& pedido);

    /// Lets a row with no twin keep the id that it brings, if that is above `ultimo`.
    void AceitaIdsAcimaDe(qint64 ultimo);
    /// Gives those still without an id the ones after `ultimo`, or after the highest that was accepted.
    void Numera(qint64 ultimo);

    /// The id of a source row, which is its twin's when it has one.
    TSql Id() const;
    /// A select of the `recno`, the id and the id brought (`vindo`) of each source row that has a twin, and whether
    /// that one was `achado` just now.
    static inline const TSql Gemeos = "select recno,id,vindo,par>0 achado from chegam where par is not null";
    /// Those that were not known before.
    static inline const TSql GemeosAchados = "select recno,id,vindo from chegam where par>0";

private:
    qint64 Pareia();

    const QString origem_;
    const TSql id_;
    const TTabelaTemporaria chegam_;
};

}  // namespace torvic
