/*
 * Checks how single records are looked up, updated, inserted and posted from a dataset, against a
 * real table rebuilt for each test. Values go in as loose text or typed values, are compared with
 * the stored row, and leave a log of what differed. Secret columns run through it all: sealed in
 * the table, open to whoever reads through the lookup functions, and masked or absent in the log.
 */
#include <gmock/gmock.h>

#include "db/acesso/datasets.h"
#include "db/criacao_tabela.h"
#include "platform/system/segredo.h"
#include "support/banco.h"
#include "support/robo.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class Registro : public TTesteComBanco {
protected:
    Registro() {
        CriaArquivoSql(rede, {"vendedor",
                              {{"recno", "int"},
                               {"nome", "varchar", "40"},
                               {"setor", "varchar", "40"},
                               {"salario", "double", "16,2"},
                               {"entrada", "time"},
                               {"foto", "blob"},
                               {"senha", "varchar", "128"},
                               {"emailsenha", "varchar", "20"}}});
        rede.Executa("insert into vendedor (nome, setor, salario) values (' ANA ', null, 10), ('BIA', 'CAIXA', 7)");
    }

    // Reads by the connection itself, past the layer that opens seals, so a test sees what is
    // really stored.
    TValor Guardado(const QString& campo) {
        return rede.Valor({"select ? from vendedor where recno=1", Identificador(campo)});
    }
    std::string Log() { return LinhasDoLog().join('\n').toStdString(); }

    TConexao& rede = TcDb->Rede;
};

TEST_F(Registro, LookupsTreatPatternsAndEmptyKeys) {
    EXPECT_EQ(PesquisaCampo("vendedor", "nome", "%AN%", "nome"), "ANA");
    EXPECT_EQ(PesquisaCampo("vendedor", "nome", "x' or '1'='1", "nome"), "");
    EXPECT_EQ(PesquisaCampo("vendedor", "nome", "bia", "setor", "salario>7 or salario=10"), "");
    // An empty key matches null as well: ANA's setor is null, and she is found with her salario of
    // 10.
    EXPECT_EQ(PesquisaCampo({"vendedor", {{"nome", " ANA"}, {"setor", ""}}, {"recno", "salario"}})[1], 10);
    rede.Executa("insert into vendedor (nome) values ('')");
    // A row with an empty nome and a null setor now exists, yet keys that are all empty find
    // nothing. Nor does a bare %, which would otherwise match whichever row came first.
    EXPECT_FALSE(PesquisaCampo({"vendedor", {{"nome", ""}, {"setor", ""}}}));
    EXPECT_TRUE(Localiza({"vendedor", {{"nome", "%"}}}).Vazio());
    EXPECT_THAT(Localiza({.Tabela = "vendedor", .Condicao = "salario>0", .Ordem = "salario"}).Inteiros(),
                ElementsAre(2, 1));
}

TEST_F(Registro, UpdateWritesWhatDiffersAsTypedValuesAndLogsIt) {
    // Nothing here counts as a difference: the empty text equals the null setor, "10" equals the
    // number 10, and outro is not a column. Hence the empty log.
    EXPECT_TRUE(AtualizaRegistro({{"nome", " ANA "}, {"setor", ""}, {"salario", "10"}, {"outro", 1}}, "vendedor", 1));
    EXPECT_EQ(Log(), "");

    // The length is given because the first byte is zero and would end the text at once.
    const QByteArray foto("\0\xff'\\PNG", 7);
    EXPECT_TRUE(AtualizaRegistro(
        {{"setor", "c:\\d'água"}, {"Salario", "12,5"}, {"entrada", THora(8, 30)}, {"foto", foto}}, "vendedor", 1));
    EXPECT_EQ(Guardado("setor"), "c:\\d'água");
    EXPECT_EQ(Guardado("salario"), 12.5);
    EXPECT_EQ(Guardado("entrada"), THora(8, 30));
    EXPECT_EQ(Guardado("foto"), foto);
    EXPECT_THAT(Log(), testing::AllOf(HasSubstr("Campo [salario] (10) ==>  (12,5)"),
                                      HasSubstr("Alteração Vendedor (Registro=1)"), Not(HasSubstr("PNG"))));

    // Empty text becomes 0 in a numeric column; an update of a record that doesn't exist answers
    // false instead of throwing.
    EXPECT_TRUE(AtualizaRegistro({{"salario", ""}}, "vendedor", 1));
    EXPECT_EQ(Guardado("salario"), 0);
    EXPECT_FALSE(AtualizaRegistro({{"nome", "X"}}, "vendedor", 9));
}

TEST_F(Registro, SecretsAreSealedAndStayOutOfTheLog) {
    ASSERT_TRUE(AtualizaRegistro({{"emailsenha", "abacaxi"}, {"senha", "caju"}}, "vendedor", 1));
    EXPECT_TRUE(SegredoSelado(Guardado("emailsenha").Texto()));
    EXPECT_EQ(PesquisaCampo("vendedor", "recno", 1, "emailsenha"), "abacaxi");
    EXPECT_EQ(LeSql("select v.emailsenha x from vendedor v where recno=1").Valor(), "abacaxi");

    rede.Executa("alter table vendedor add unique (nome)");
    // BIA is taken, so the unique key refuses the update. It carries two new secrets, to prove
    // that a failure doesn't spill them into the log either.
    EXPECT_THROW((void)AtualizaRegistro({{"nome", "BIA"}, {"emailsenha", "manga"}, {"senha", "umbu"}}, "vendedor", 1),
                 TErroSql);
    EXPECT_EQ(LinhasDoLog("Alteração Arquivo").size(), 1);
    EXPECT_THAT(Log(), Not(testing::ContainsRegex("abacaxi|caju|manga|umbu")));
}

TEST_F(Registro, ASealOfAnotherKeyReadsEmptyAndSurvivesASave) {
    QString alheio = SelaSegredo("abacaxi");
    // One changed character makes a seal that the present key can't open.
    alheio[30] = alheio[30] == 'A' ? 'B' : 'A';
    rede.Executa({"update vendedor set emailsenha=?", alheio});
    TDataset dados;
    ASSERT_TRUE(Localiza(dados, {"vendedor", {{"recno", 1}}}));
    EXPECT_EQ(dados["emailsenha"].Texto(), "");
    // The field reads empty, but it was not edited. Saving that emptiness would destroy a secret
    // that its own key could still open.
    EXPECT_TRUE(AtualizaRegistro(dados, "vendedor", 1));
    EXPECT_EQ(Guardado("emailsenha"), alheio);
}

TEST_F(Registro, ADatasetPostsOnlyItsOwnChangesAndCopiesRows) {
    TDataset dados;
    LeSql(dados, {.Tabela = "vendedor"});
    // The dataset still holds the setor it read earlier. Posting whole rows would put that back
    // over the other user's change.
    rede.Executa("update vendedor set setor='DE OUTRO'");
    dados.Edita();
    dados["emailsenha"] = "abacaxi";
    EXPECT_TRUE(AtualizaRegistro(dados, "vendedor", 1));
    EXPECT_EQ(Guardado("setor"), "DE OUTRO");
    EXPECT_THAT(Log(), HasSubstr("Campo [emailsenha] (***) ==>  (***)"));

    // The copied row gets a recno of its own, 3, and its secret must open there to the plain text,
    // not to another seal.
    EXPECT_EQ(InsereRegistro(dados, "vendedor"), 3);
    EXPECT_EQ(PesquisaCampo("vendedor", "recno", 3, "emailsenha"), "abacaxi");
    // After the command the dataset is left on the row that the given key finds, whatever the case
    // of its letters.
    EXPECT_TRUE(ExecutaSql("update vendedor set nome='CIDA' where recno=3", dados, {"nome", "cida"}));
    EXPECT_EQ(dados.Recno(), 3);

    dados.Edita();
    dados["nome"] = "DORA";
    // The row vanishes between the edit and the post, which must fail aloud instead of losing the
    // change in silence.
    rede.Executa("delete from vendedor");
    EXPECT_THROW(dados.Grava(), TErro);
}

}  // namespace
}  // namespace torvic
