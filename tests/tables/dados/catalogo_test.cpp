/*
 * Checks the table catalogue in two ways. The plain tests read it in memory: the parser's
 * messages, the keys it cites, and whether renames reach the columns that lookups fill in. The
 * tests on CatalogoNoServidor open tables on a seeded database and send their columns, rules,
 * lookups, cascades and filters to the server, so that a wrong name fails there. Failures are
 * gathered rather than stopping at the first, with the table's name in the trace.
 */
#include "tables/catalogo/catalogo.h"

#include <gmock/gmock.h>

#include "common/chaves/definicoes.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "platform/texto.h"
#include "support/usuario.h"
#include "tables/dados/filtro.h"
#include "tables/dados/tabela.h"

namespace torvic {
namespace {

TEST(CatalogoDeTabelas, AMistakeNamesFileAndLine) {
    const std::pair<const char*, const char*> casos[] = {
        {"table a\n  column b \"B\" widde", "t.txt:2: não se esperava widde"},
        {"table a\n  on save\n\n    refuse b blank \"texto", "t.txt:4: faltam as aspas finais"},
        {"# nota\nentry EditarA a \"A\"", "t.txt:2: não há table a"},
        {"table a\nentry EditarA a \"A\"\n  allow IZ", "t.txt:3: não há comando Z"}};
    for (const auto& [texto, erro] : casos) {
        EXPECT_THAT([&] { TCatalogoTabelas({{"t.txt", texto}}); }, testing::ThrowsMessage<TErro>(erro));
    }
}

TEST(CatalogoDeTabelas, EveryRightAndSwitchIsDefined) {
    // An empty key stands for no right asked, and passes.
    const auto confere = [](const TDefinicoes& definicoes, const QString& chave) {
        EXPECT_TRUE(chave.isEmpty() || definicoes.Busca(chave)) << chave.toStdString();
    };
    for (const TEntradaTabela& entrada : CatalogoTabelas().Entradas()) {
        for (const TPermissaoTabela& permissao : entrada.Permissoes) {
            for (const QString& chave : permissao.Chaves) confere(SenhaBase(), chave);
        }
    }
    for (const auto& [nome, ficha] : CatalogoTabelas().Fichas()) {
        for (const TBuscaFicha& busca : ficha.Buscas) confere(SenhaBase(), busca.DireitoEditor);
        // Generic, so that one check serves the three lists, whose items need only have Condicoes.
        const auto confereCondicoes = [&](const auto& itens) {
            for (const auto& item : itens) {
                for (const TTesteRegra& teste : item.Condicoes) {
                    if (teste.Tipo == TTipoTeste::Direito) confere(SenhaBase(), teste.Argumento);
                    if (teste.Tipo == TTipoTeste::Interruptor) confere(ConfigBase(), teste.Argumento);
                }
            }
        };
        confereCondicoes(ficha.Passos);
        confereCondicoes(ficha.Travadas);
        confereCondicoes(ficha.Reveladas);
    }
}

/// Or the column would go on naming what nobody has registered.
TEST(CatalogoDeTabelas, WhatALookupFillsInFollowsARename) {
    const auto& fichas = CatalogoTabelas().Fichas();
    for (const auto& [nome, ficha] : fichas) {
        for (const TBuscaFicha& busca : ficha.Buscas) {
            // The map is searched with the name in lower case, as the lookup may spell it
            // otherwise.
            const auto origem = fichas.find(busca.Tabela.toLower());
            if (origem == fichas.end() || !origem->second.Renome || !busca.Destino.isEmpty()) continue;
            const TRenomeFicha& renome = *origem->second.Renome;
            // Only a lookup that returns the very column being renamed leaves copies to keep in
            // step.
            if (!Iguais(renome.Coluna, busca.Retorno)) continue;
            for (const QString& coluna : busca.Colunas) {
                const auto alcanca = [&](const TDestinoRenome& destino) {
                    return Iguais(destino.Alvo.Tabela, ficha.Tabela) && Iguais(destino.Alvo.Coluna, coluna);
                };
                // A column the form itself lacks is passed over. For the others, a lookup filling
                // column c of table t needs a rename destination t.c.
                EXPECT_TRUE(!ficha.Coluna(coluna) || std::ranges::any_of(renome.Destinos, alcanca))
                    << (busca.Tabela + " <- " + ficha.Tabela + '.' + coluna).toStdString();
            }
        }
    }
}

/// At run time a missing column is skipped, so a misspelt one would silently turn a guard or a cascade off.
class CatalogoNoServidor : public TTesteComUsuario {
protected:
    // The rows are of no interest: running the query makes the server reject a table, column or
    // condition it does not know.
    static void Seleciona(const QString& tabela, const QStringList& colunas, const TSql& condicao = {}) {
        GaranteTabela(tabela);
        const TLugarTabela lugar = LugarDaTabela(tabela);
        Tenta([&] { lugar.Conexao.Consulta(TSelecao{lugar.Nome, Identificadores(colunas), "t", condicao}.Sql()); });
    }

    // Turns a TErro into a failure that lets the test go on to the next item. A TAborto is let
    // through in silence, since a rule may stop that way with nothing wrong in its names.
    static void Tenta(const std::function<void()>& acao) {
        try {
            acao();
        } catch (const TErro& erro) {
            ADD_FAILURE() << erro.what();
        } catch (const TAborto&) {
        }
    }

    static void ConfereRegras(TTabela& tabela) {
        // Refusals are expected here, as the rules run on a blank new record, so they are received
        // and dropped.
        tabela.AoRecusar = [](const TRecusa&, const TFormaRecusa&) {};
        tabela.Dados.Inclui();
        for (TPassoRegra passo : tabela.Ficha.Passos) {
            // Moves the conditions out of the copied step. They are then tested one by one, where
            // a false one cannot keep the next from being tried, and the step below runs without
            // them.
            TCondicoesRegra testes = std::exchange(passo.Condicoes, {});
            testes.push_back(passo.Teste);
            for (const TTesteRegra& teste : testes) {
                if (!teste.Alvo.Tabela.isEmpty())
                    Seleciona(teste.Alvo.Tabela, teste.Lendo + QStringList{teste.Alvo.Coluna});
                Tenta([&] { TestaRegra(teste, tabela.Contexto()); });
            }
            // Hooks are not run; their tests above still are.
            if (passo.Acao != TAcaoRegra::Gancho)
                Tenta([&] { ExecutaPasso(passo, tabela.Contexto(), tabela.AoRecusar); });
        }
    }

    // Needs an open table. ConfereRegras leaves a new record in edition, whose values the
    // conditions of lookups and cascades may use, so Cancela comes only after those. Details are
    // checked last, by recursion.
    static void Confere(TTabela& tabela) {
        const TFichaTabela& ficha = tabela.Ficha;
        SCOPED_TRACE(ficha.Nome.toStdString());
        QStringList citadas;
        for (const TColunaFicha& coluna : ficha.Colunas) citadas << coluna.Nome;
        for (const QStringList& linha : ficha.Complemento) citadas << linha;
        for (const QString& coluna : citadas) EXPECT_TRUE(tabela.Dados.AchaCampo(coluna)) << coluna.toStdString();
        ConfereRegras(tabela);
        for (const TBuscaFicha& busca : ficha.Buscas) {
            QStringList colunas{busca.Retorno};
            for (const auto& exibida : busca.Exibidas) colunas << exibida.first;
            Seleciona(busca.Tabela, colunas, tabela.Contexto().Sql(busca.Condicao));
        }
        for (const TDestinoRenome& destino : ficha.Renome.value_or(TRenomeFicha{}).Destinos) {
            Seleciona(destino.Alvo.Tabela, {destino.Alvo.Coluna}, tabela.Contexto().Sql(destino.Condicao));
        }
        // Each question is answered alone, so its condition reaches the server without the others.
        // The answer is always the same date, whatever the question asks.
        for (const TPerguntaFiltro& pergunta : ficha.Filtro.value_or(TFiltroFicha{}).Perguntas) {
            Seleciona(ficha.Tabela, {"recno"}, MontaFiltro(*ficha.Filtro, {{pergunta.Nome, "01/02/2024"}}).Condicao);
        }
        tabela.Dados.Cancela();
        if (tabela.Detalhe) Confere(*tabela.Detalhe);
    }
};

TEST_F(CatalogoNoServidor, EveryColumnRuleLookupCascadeAndFilterFitsTheSchema) {
    for (const auto& [nome, ficha] : CatalogoTabelas().Fichas()) {
        // A condition on "{main." needs the main table's record, so such a table is skipped here
        // and reached through the Detalhe of its main one.
        const bool detalhe = ficha.Condicao.contains("{main.");
        // The schema lacks these tables, or some of their columns.
        const bool deOutraEdicao = QStringList{"sincronia", "sincroniasrv", "util"}.contains(nome);
        if (detalhe || deOutraEdicao) continue;
        SCOPED_TRACE(nome.toStdString());
        Tenta([&] {
            TTabela tabela(ficha);
            tabela.Abre({});
            Confere(tabela);
        });
    }
}

TEST_F(CatalogoNoServidor, ADistrictsNewNameReachesEveryAddressThatACitysDoes) {
    // Gives "table.column" in lower case, so the two lists compare whatever the spelling. The form
    // must have a Renome, which is read unchecked.
    const auto destinos = [](const QString& ficha) {
        QStringList colunas;
        for (const TDestinoRenome& destino : CatalogoTabelas().Ficha(ficha).Renome->Destinos)
            colunas << (destino.Alvo.Tabela + '.' + destino.Alvo.Coluna).toLower();
        return colunas;
    };
    const QStringList deBairros = destinos("bairro");
    for (QString coluna : destinos("cidade")) {
        // Derives the district's column from the city's: "x.cidade" becomes "x.bairro", which is
        // then split at the dot into table "x" and column "bairro". It is required only if the
        // database has that column, since an address may hold a city and no district.
        coluna.replace("cidade", "bairro");
        if (ColunaExiste(TcDb->Rede, coluna.section('.', 0, 0), coluna.section('.', 1)))
            EXPECT_TRUE(deBairros.contains(coluna)) << coluna.toStdString();
    }
}

}  // namespace
}  // namespace torvic
