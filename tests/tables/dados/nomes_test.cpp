/*
 * Checks against the database that a rename carries over to the columns which the catalogue lists
 * as its destinations. Two rows called 01 and 02 go into a table, two more that mention them go
 * into its destination tables, and the first two are then renamed through TTabela while plain SQL
 * reads the mentions back. Mentions hold a name and not a row number, so a wrong cascade shows as
 * a stale or swapped name. The renames build on one another: each starts from the names that the
 * one before it left.
 */
#include <gmock/gmock.h>

#include "common/sessao/listas.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "support/consultas.h"
#include "support/usuario.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

/// Every column that a cascade of the catalogue names, against whatever may happen to the row that it means.
class NomesDasTabelas : public TTesteComUsuario {
protected:
    /// Inserts a row with those of the values that the table has columns for.
    static qint64 Poe(const QString& tabela, const QHash<QString, QString>& valores) {
        std::vector<TSql> colunas;
        // Dropping the columns that a table lacks lets one set of values serve tables of different
        // shapes.
        for (const auto& [coluna, valor] : valores.asKeyValueRange())
            if (ColunaExiste(TcDb->Rede, tabela, coluna)) colunas.push_back({"?=?", Identificador(coluna), valor});
        Sql({"insert into ? set ?", Identificador(tabela), TSql::Junta(colunas, ",")});
        // The new row is found as the one with the highest recno, which needs recno to grow and
        // nobody else to insert in between.
        return LeSql({"select max(recno) from ?", Identificador(tabela)}).Valor().Inteiro();
    }

    /// Whether the table lets it be done.
    static bool Renomeia(const TFichaTabela& ficha, qint64 recno, const QString& novo) {
        TTabela tabela(ficha);
        // The message is of no interest here: a refusal counts when it ends in TAborto or TErro,
        // and false does not tell which of them it was.
        tabela.AoRecusar = [](const TRecusa&, const TFormaRecusa&) {};
        tabela.Abre({{"t.recno=?", recno}});
        try {
            tabela.Dados.Edita();
            tabela.Dados[ficha.Renome->Coluna] = novo;
            tabela.Dados.Grava();
        } catch (const TAborto&) {
            return false;
        } catch (const TErro&) {
            return false;
        }
        return true;
    }
};

TEST_F(NomesDasTabelas, WhatNamesARowGoesOnMeaningIt) {
    for (const auto& [nomeDaFicha, ficha] : CatalogoTabelas().Fichas()) {
        // A pump needs its tank, and asks for a price.
        if (!ficha.Renome || nomeDaFicha == "bomba") continue;
        const QString tabela = ficha.Tabela, coluna = ficha.Renome->Coluna.toLower();
        SCOPED_TRACE(nomeDaFicha.toStdString());
        GaranteTabela(tabela);
        const auto registra = [&](const QString& nome) {
            QHash<QString, QString> valores{{"descricao", "x"},     {"codigo", nome}, {"empresa", "MATRIZ"},
                                            {"tipox", "A"},         {"tipo", "C"},    {"ativo", "S"},
                                            {"tipoinscricao", "J"}, {"ativa", "S"}};
            // Set last so that it wins over a default under the same key: where the renamed column
            // is descricao, the name replaces the x.
            valores[coluna] = nome;
            return Poe(tabela, valores);
        };
        const auto renomeia = [&](qint64 recno, const QString& novo) { return Renomeia(ficha, recno, novo); };
        // Two of each, of which one means the first row and the other the second.
        struct TUso {
            QString Tabela, Coluna;
            qint64 Um, Dois;
        };
        std::vector<TUso> usos;
        Sql({"delete from ?", Identificador(tabela)});
        const qint64 um = registra("01"), dois = registra("02");
        for (const TDestinoRenome& destino : ficha.Renome->Destinos) {
            const auto& [outra, onde] = destino.Alvo;
            if (outra == tabela || !GaranteTabela(outra)) continue;
            const auto usa = [&](const QString& nome) {
                // The mention gets the company of the row it means, in whichever column this
                // destination keeps it.
                QHash<QString, QString> valores{{"tipo", "2"}, {destino.Empresa, "MATRIZ"}};
                valores[onde.toLower()] = nome;
                return Poe(outra, valores);
            };
            usos.push_back({outra, onde, usa("01"), usa("02")});
        }
        const auto confere = [&](const QString& doPrimeiro, const QString& doSegundo, const char* depoisDe) {
            for (const TUso& uso : usos) {
                const auto nome = [&](qint64 recno) {
                    return Valor(
                        {"select ? from ? where recno=?", Identificador(uso.Coluna), Identificador(uso.Tabela), recno});
                };
                // Comparing both names as one text shows the pair on failure, such as 01 01 where
                // 01 02 was due.
                EXPECT_EQ(nome(uso.Um) + ' ' + nome(uso.Dois), doPrimeiro + ' ' + doSegundo)
                    << depoisDe << ": " << (uso.Tabela + '.' + uso.Coluna).toStdString();
            }
        };
        EXPECT_FALSE(renomeia(um, "02"));
        confere("01", "02", "a name that is taken");
        // The third name makes the exchange possible, since a direct one would meet a taken name:
        // the first row goes 01, 03, 02 and the second 02, 01.
        EXPECT_TRUE(renomeia(um, "03") && renomeia(dois, "01") && renomeia(um, "02"));
        confere("02", "01", "an exchange of names");
        // The second row leaves 01 before a third takes that name and becomes 05. Its mention has
        // to stay at 04, not follow the newcomer.
        EXPECT_TRUE(renomeia(dois, "04") && renomeia(registra("01"), "05"));
        confere("02", "04", "a former name given to another row");
    }
}

}  // namespace
}  // namespace torvic
