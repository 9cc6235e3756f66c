/*
 * Exercises TDataset against a real table in the test database: editing, saving, moving,
 * reloading, sealing and sorting. The fixture fills the table and opens it by name; the tests then
 * change fields through the dataset and read the table back with plain SQL. SQL run directly
 * behind the dataset's back stands for another station changing the same rows. Saving passes
 * through replaceable hooks, which the tests use to refuse, fail or delay a write at a chosen
 * point.
 */
#include "platform/dataset/dataset.h"

#include "support/servidor.h"

namespace torvic {
namespace {

using testing::ElementsAre;

// By name the order is BB, CAIXA, ITAÚ, with recno 3, 1 and 2. The cursor starts on BB, which is
// why tests that do not move first check recno 3.
class Dataset : public testing::Test {
protected:
    Dataset() {
        conexao.Executa(
            "create table conta (recno int auto_increment primary key, nome varchar(8), saldo double(8,2) default 7, "
            "abertura date, lote smallint, senha varchar(30), notas blob) engine=InnoDB default charset=latin1");
        conexao.Executa("insert into conta (nome, saldo, lote) values ('CAIXA', 10, 1), ('ITAÚ', 20, 1), ('BB', 5, 1)");
        dados.Abre(conexao, {.Tabela = "conta", .Ordem = "nome"});
    }
    // Cofre is shared by the whole program, so it is emptied here lest one test's sealing reach
    // the next.
    ~Dataset() override { Cofre = {}; }

    QStringList Nomes() const {
        QStringList nomes;
        for (const TRegistro& registro : dados) nomes << registro["NOME"].Texto();
        return nomes;
    }

    // Declared before dados, so it is built first and destroyed last; the dataset never outlives
    // its connection.
    TConexao conexao{BancoDeTeste()};
    TDataset dados;
};

TEST_F(Dataset, WritesOnlyWhatThisEditChanged) {
    // The search ignores case and accents: itau finds ITAÚ.
    ASSERT_TRUE(dados.Localiza("nome", "itau"));
    // Typing starts the edit without a call to Edita. The text is read with a point for thousands
    // and a comma for decimals, and 1234.567 is rounded to the column's two places, 1234.57.
    dados["saldo"].Digita("1.234,567");
    conexao.Executa("update conta set lote=9");
    EXPECT_EQ(dados["saldo"].ValorAnterior(), 20);
    // Moving away saves the pending edit. The update must name saldo alone: writing lote as well
    // would put back 1 over the 9 stored meanwhile.
    dados.Primeiro();

    EXPECT_FALSE(dados.EmEdicao());
    EXPECT_EQ(conexao.Valor("select concat(saldo, ' ', lote) from conta where recno=2"), "1234.57 9");
    EXPECT_EQ(dados.Registro(2)["saldo"], 1234.57);
}

TEST_F(Dataset, AsksBeforeAChangeOfTheSameFieldElsewhereIsLost) {
    // What the program adds on the way to the table is nobody's choice.
    dados.AntesDeGravar += [&] { dados["lote"] = dados["lote"].Inteiro() + 1; };
    const auto grava = [&](double saldo) {
        dados.Edita();
        dados["saldo"] = saldo;
        dados.Grava();
    };
    ASSERT_TRUE(dados.Localiza("nome", "itau"));
    // Neither column is edited by the user here, so the save goes through although the handler
    // writes lote too, and the row is read again, which brings in the new date.
    conexao.Executa("update conta set abertura='2024-03-15', lote=5");
    grava(21);
    EXPECT_EQ(dados["abertura"].Texto(), "15/03/2024");

    conexao.Executa("update conta set saldo=99, abertura=null where nome='itau'");
    // The refusal quotes the value stored elsewhere and keeps the typed 22 in the edit, while the
    // untouched abertura is already refreshed to null. Cancelling then shows 99, not the 21 this
    // dataset last saved.
    EXPECT_THAT([&] { grava(22); }, testing::ThrowsMessage<TErro>(testing::HasSubstr("outra estação para [99]")));
    EXPECT_EQ(conexao.Valor("select saldo from conta where recno=2"), 99);
    EXPECT_EQ(dados["saldo"].Real(), 22);
    EXPECT_TRUE(dados["abertura"].Nulo());
    dados.Cancela();
    EXPECT_EQ(dados["saldo"].Real(), 99);

    conexao.Executa("update conta set saldo=98");
    EXPECT_THROW(grava(23), TErro);
    // The first attempt made the other change known; saving again without further edits is the
    // confirmation and overwrites 98 with 23.
    dados.Grava();
    EXPECT_EQ(conexao.Valor("select saldo from conta where recno=2"), 23);
}

TEST_F(Dataset, GivingUpTheWaitAfterARowIsStoredNeitherStoresItAgainNorHidesADoubt) {
    // A second connection is needed because a table lock does not hold back the session that took
    // it.
    TConexao outra(conexao.Parametros);
    bool duvida = false;
    // Stores the row and then locks the table, so reading it back has to wait. EnquantoEspera
    // returns true, which gives up that wait.
    dados.Gravador = [&] {
        dados.GravaNaTabela();
        outra.Executa("lock tables conta write");
        if (duvida) throw TGravacaoIncerta(0, "", "");
    };
    TConexao::EnquantoEspera = [] { return true; };
    const auto limpeza = qScopeGuard([] { TConexao::EnquantoEspera = nullptr; });
    dados.Inclui();
    dados["nome"] = "NOVA";
    EXPECT_NO_THROW(dados.Grava());
    // The edit must end even though the row could not be read back; otherwise the next save would
    // insert it twice.
    EXPECT_FALSE(dados.EmEdicao());
    outra.Executa("unlock tables");
    EXPECT_EQ(conexao.Valor("select count(*) from conta where nome='NOVA'"), 1);

    duvida = true;
    dados.Edita();
    dados["lote"] = 8;
    // Here the write itself is in doubt, so the exception must reach the caller, but the edit
    // still ends and nothing is sent again.
    EXPECT_THROW(dados.Grava(), TGravacaoIncerta);
    EXPECT_FALSE(dados.EmEdicao());
}

TEST_F(Dataset, InsertsDeletesAndKeepsItsRowOverAReload) {
    dados.Inclui();
    dados["nome"] = "A'B\\";
    dados.Grava();
    // The key comes from the table's auto_increment, and the 7 is the column's default, which
    // nobody typed.
    EXPECT_EQ(dados.Recno(), 4);
    EXPECT_EQ(dados["saldo"].Moeda(), 7);

    dados.Recarrega();
    EXPECT_THAT(Nomes(), ElementsAre("A'B\\", "BB", "CAIXA", "ITAÚ"));
    // The new name sorts first, and the cursor follows its row there. After the deletion it rests
    // on the next one, BB.
    EXPECT_EQ(dados.Posicao(), 0);
    dados.Exclui();
    EXPECT_EQ(dados["nome"].Texto(), "BB");
    EXPECT_EQ(conexao.Valor("select count(*) from conta"), 3);
}

TEST_F(Dataset, DropsANewRowThatHoldsOnlyItsDefaults) {
    dados.DepoisDeIncluir += [&] { dados["lote"] = 1; };
    dados.Proximo();
    dados.Inclui();
    // The handler's value counts as a default, so the row is dropped instead of stored, and the
    // cursor returns to where it was before Inclui.
    dados.ConcluiEdicao();
    EXPECT_EQ(dados.Total(), 3);
    EXPECT_EQ(dados.Posicao(), 1);
}

TEST_F(Dataset, ARefusalKeepsTheEditAndSuspensionsNest) {
    dados.AntesDeGravar += [] { Aborta(); };
    dados["nome"].AoValidar += [](TCampo& campo) {
        if (campo.Vazio()) Aborta();
    };
    dados["nome"].Digita("NOVO");
    // A refused value is undone: the field keeps NOVO. Moving is refused too, since it has to save
    // first.
    EXPECT_THROW(dados["nome"].Limpa(), TAborto);
    EXPECT_THROW(dados.Proximo(), TAborto);
    EXPECT_TRUE(dados.EmEdicao());
    EXPECT_EQ(dados["nome"].Texto(), "NOVO");

    // Events stay off until the outermost guard goes. Were the end of the inner one to turn them
    // on again, AntesDeGravar would abort the save below.
    const auto fora = dados.SuspendeEventos();
    { const auto dentro = dados.SuspendeEventos(); }
    dados.Grava();
    EXPECT_EQ(conexao.Valor("select nome from conta where recno=3"), "NOVO");
}

TEST_F(Dataset, AFailedWriteLeavesTheRowToBeSavedAgain) {
    dados.Edita();
    dados["lote"] = 2;
    // The update now finds no row to change, which must count as a failure and not as a save.
    conexao.Executa("delete from conta where recno=3");
    EXPECT_THROW(dados.Grava(), TErro);
    EXPECT_TRUE(dados.EmEdicao());
    dados.Cancela();

    // Imitates a write undone after the insert. The row must go back to recno 0, so that another
    // save inserts it instead of updating a key that does not exist.
    dados.Gravador = [&] {
        dados.GravaNaTabela();
        throw TErro("desfeito");
    };
    dados.Inclui();
    EXPECT_THROW(dados.Grava(), TErro);
    EXPECT_EQ(dados.Recno(), 0);
}

TEST_F(Dataset, RefusesWhatAColumnCannotHold) {
    // Each text just breaks its column's limit: nine characters in varchar(8), a sign outside
    // latin1, 999999.99 as the most double(8,2) holds, 32767 for smallint and 2147483647 for int.
    // In 3.5 the point would be a thousands separator, which needs three digits after it.
    const std::pair<const char*, const char*> casos[] = {
        {"nome", "123456789"}, {"nome", "ação ✓"},         {"saldo", "1000000"}, {"saldo", "3.5"},
        {"lote", "1,5"},       {"abertura", "31/02/2024"}, {"lote", "32768"},    {"recno", "2147483648"},
    };
    for (const auto& [campo, texto] : casos) EXPECT_THROW(dados[campo].Digita(texto), TErro) << texto;
    EXPECT_FALSE(dados.Modificado());
    // An empty date mask and a text of nothing but line breaks are stored as null.
    for (const auto& [campo, branco] : {std::pair{"abertura", "  /  /    "}, {"notas", "\r\n\r\n"}}) {
        dados[campo].Digita(branco);
        EXPECT_TRUE(dados[campo].Nulo()) << campo;
    }
}

TEST_F(Dataset, SealsSecretsAndNeverShowsThem) {
    Cofre = {.EhSecreta = [](const QString&, const QString& coluna) { return coluna == "senha"; },
             .Sela = [](const QString& claro) { return "#" + claro; },
             .Abre = [](const QString& guardado) { return guardado.mid(1); }};
    dados.Recarrega();
    dados["senha"].Digita("abc");
    EXPECT_EQ(dados["senha"].ValorSql().Texto().count("abc"), 0);
    dados.Grava();
    EXPECT_EQ(conexao.Valor("select senha from conta where recno=3"), "#abc");
    EXPECT_EQ(dados["senha"].Texto(), "abc");
    EXPECT_EQ(dados["senha"].TextoExibido().count("abc"), 0);
}

TEST_F(Dataset, RowsInMemoryAreCalculatedAndSortedWithoutATable) {
    dados.AbreEmMemoria(conexao.Consulta("select * from conta"));
    dados.Calcula("dobro", TTipoValor::Real, [](const TRegistro& r) { return r["saldo"].Moeda() * 2; }).Formato =
        "0.00";
    // The cursor is on CAIXA, so its double becomes 100 at once. Sorted by that column the values
    // are 10, 40 and 100, and the cursor goes with CAIXA to position 2, while the table keeps its
    // own amounts.
    dados["saldo"].Digita("50");
    EXPECT_EQ(dados["dobro"].TextoExibido(), "100,00");
    dados.Ordena("dobro");

    EXPECT_THAT(Nomes(), ElementsAre("BB", "ITAÚ", "CAIXA"));
    EXPECT_EQ(dados.Posicao(), 2);
    EXPECT_EQ(conexao.Valor("select max(saldo) from conta"), 20);
}

}  // namespace
}  // namespace torvic
