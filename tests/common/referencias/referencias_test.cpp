/*
 * Tests carrying a rename through the columns that refer to a value, and finding out whether a
 * value is still in use. Both functions walk the same kind of reference list, pass over absent
 * tables and columns, and must report other SQL errors. Values are compared without regard to
 * letter case.
 */
#include "common/tabelas/referencias.h"

#include <gmock/gmock.h>

#include "support/servidor.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

class Referencias : public testing::Test {
protected:
    Referencias() {
        // InnoDB matters here: undoing a failed rename needs transactional tables.
        banco.Executa("create table titulo (empresa varchar(9), forma varchar(20), tipo char(1)) engine=InnoDB");
        // Eight characters are too few for Visa Net1, so that rename fails here after titulo.forma
        // has accepted it.
        banco.Executa("create table cliente (forma varchar(8)) engine=InnoDB");
        banco.Executa("insert into titulo values ('A','Visa','1'), ('B','VISA','2'), ('A','Elo','1')");
        banco.Executa("insert into cliente values ('visa')");
    }

    QString Formas() {
        return banco.Consulta("select forma from titulo union all select forma from cliente").Textos().join(',');
    }

    TConexao banco{BancoDeTeste()};
    std::vector<TReferencia> referencias{
        {"ausente", "forma"}, {"cliente", "ausente"}, {"titulo", "forma", {}, "Alterando"}, {"cliente", "forma"}};
};

TEST_F(Referencias, RenameReachesEveryCaseAndSkipsWhatIsNotThere) {
    PropagaRenome(banco, referencias, {"VISA", "D'Or"});
    EXPECT_EQ(Formas(), "D'Or,D'Or,Elo,D'Or");
}

TEST_F(Referencias, RenameKeepsToTheCompanyAndTheCondition) {
    // cliente has no empresa column, so under a company filter its visa is left alone.
    PropagaRenome(banco, referencias, {"Visa", "Nova", [](const TSql& empresa) { return TSql{"?=?", empresa, "A"}; }});
    EXPECT_EQ(Formas(), "Nova,VISA,Elo,visa");
    // Elo has tipo 1, so the condition leaves nothing to rename.
    PropagaRenome(banco, {{"titulo", "forma", "tipo='2'"}}, {"Elo", "Outra"});
    EXPECT_EQ(Formas(), "Nova,VISA,Elo,visa");
}

TEST_F(Referencias, FailedRenameNamesEveryFailureAndChangesNothing) {
    referencias.insert(referencias.begin(), {"titulo", "empresa", "coluna_errada=1"});
    const auto renomeia = [&] { PropagaRenome(banco, referencias, {"Visa", "Visa Net1"}); };
    EXPECT_THAT(renomeia, ThrowsMessage<TErro>(AllOf(HasSubstr("titulo.empresa"), HasSubstr("cliente.forma"))));
    EXPECT_EQ(Formas(), "Visa,VISA,Elo,visa");
}

TEST_F(Referencias, GuardFindsTheFirstUseAndNeverHidesAFailure) {
    // The result points into the caller's own list, so that list must outlive it. The % is an
    // ordinary character, not a wildcard.
    EXPECT_EQ(PrimeiraEmUso(banco, referencias, "elo"), &referencias[2]);
    EXPECT_EQ(PrimeiraEmUso(banco, referencias, "Vis%"), nullptr);
    EXPECT_THROW(PrimeiraEmUso(banco, {{"titulo", "forma", "coluna_errada=1"}}, "Elo"), TErroSql);
}

TEST_F(Referencias, GuardWaitsForAServerThatWentAway) {
    TConexao caida;
    // This connection starts without parameters; the callback supplies them, and returning true
    // lets the interrupted query go ahead.
    caida.Retomador = [&] {
        caida.Parametros = banco.Parametros;
        return true;
    };
    EXPECT_EQ(PrimeiraEmUso(caida, referencias, "elo"), &referencias[2]);
}

}  // namespace
}  // namespace torvic
