/*
 * Checks how financial titles behave in the database: what lateness adds, who may lock, settle or
 * mark a title, and how one is divided among cost centres. Many tests keep the copy of a posted
 * title as what a user saw, change the stored row, and then see whether a command still takes that
 * copy. The later tests divide titles by the rules in the table rateio, running RatAutomatico
 * again after a change because it works from the stored title and the present rules.
 */
#include "common/sessao/listas.h"
#include "common/tabelas/referencias.h"
#include "common/titulos/familia.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/encargos.h"
#include "finance/titulos/marcacao.h"
#include "finance/titulos/taxa_cartao.h"
#include "platform/sql/transacao.h"
#include "support/financeiro/contas.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;
using Titulos = TTesteDeContas;

TEST(Encargos, FineOnceAndSimpleInterestAfterTheDaysOfGrace) {
    // The values are the fine in percent, the interest in percent per day and the days of grace.
    // By firma, 100 that is 10 days late owes 2 + 10 × 0.033 = 2.33. A client's rate of zero falls
    // back to the firm's, while a negative one means none, so {2, -1} stays at 102 after 30 days.
    const TEncargos firma{2, 0.033_rs}, semTaxas{.DiasDeCarencia = 5}, proprias{1, 0.1_rs, 5};
    const auto hoje = HojeDoTeste;
    // Grace puts off the charge without shortening the count: under proprias, 5 days late give 0
    // days and 100, but 6 days give 1 + 6 × 0.1 = 1.6.
    const std::tuple<TAtraso, int, TMoeda> casos[] = {
        {AtrasoPelaFirma(100, hoje - 10, hoje, firma), 10, 102.33_rs},
        {AtrasoPelaFirma(100, hoje, hoje, firma), 0, 102},
        {AtrasoPeloCliente(100, hoje, hoje, {}, firma), 0, 100},
        {AtrasoPeloCliente(100, hoje + 3, hoje, {}, firma), -3, 100},
        {AtrasoPelaFirma(100, {}, hoje, firma), 0, 100},
        {AtrasoPeloCliente(100, hoje - 5, hoje, proprias, firma), 0, 100},
        {AtrasoPeloCliente(100, hoje - 6, hoje, proprias, firma), 6, 101.6_rs},
        {AtrasoPeloCliente(100, hoje - 6, hoje, semTaxas, firma), 6, 102.198_rs},
        {AtrasoPeloCliente(100, hoje - 30, hoje, {2, -1}, firma), 30, 102},
        {AtrasoPeloCliente(100, hoje - 10, hoje, {-1, 0.1_rs}, firma), 10, 101},
    };
    for (const auto& [atraso, dias, corrigido] : casos) {
        EXPECT_EQ(std::pair(atraso.Dias, atraso.Corrigido), std::pair(dias, corrigido));
    }
}

/// A list that is painted asks for them, and the firm's would have been told to the client as his.
TEST_F(Titulos, AfterAWaitForClientsRatesThatWasGivenUpThereAreNoneUntilTheListIsReadAgain) {
    Sql("update cliente set multa=10");
    TEncargosDosClientes encargos;
    // The abandoned load leaves an entry for ACME without rates, and De throws for it instead of
    // answering with the firm's. Esquece has to drop that entry before Carrega can read the 10.
    EXPECT_FALSE(Protege([&] {
        TConexao::Desistiu = true;
        encargos.Carrega({"ACME"});
    }));
    EXPECT_TRUE(encargos.Tem("ACME")) << "or each row would wait anew";
    EXPECT_THROW(encargos.De("ACME", "MATRIZ"), TAborto);
    encargos.Esquece();
    encargos.Carrega({"ACME"});
    EXPECT_EQ(encargos.De("ACME", "MATRIZ").Multa, 10);
}

TEST_F(Titulos, NewIdsLieAboveTheArchivedOnes) {
    // New ids must pass the highest one in the archive too. It ends at 55 here, so the 501 titles
    // take 56 to 556.
    Sql("insert into hstconta (id_recpag) values (55)");
    std::vector<TTitulo> titulos(501, {.Tipo = Pagar, .ValorPrevisto = 4.35_rs, .Historico = "Ação d'água"});
    InsereTitulos(titulos);

    const TTitulo ultimo = Guardado(titulos.back().Recno);
    EXPECT_EQ(ultimo.Id, 556);
    EXPECT_EQ(ultimo.Historico, "Ação d'água");
    EXPECT_EQ(Valor("select concat(sum(valororiginal),' ',min(operador)) from recpag"), "2179.3500 ANA");
}

TEST_F(Titulos, TheyAreSignedByTheNameThatTheirUserHasByNow) {
    Sql("update vendedor set apelido='ANINHA' where apelido='ANA'");
    InsereTitulo({.Tipo = Pagar, .ValorPrevisto = 1});
    EXPECT_EQ(Valor("select operador from recpag"), "ANINHA");
}

TEST_F(Titulos, ACardFeeIsPostedWithItsTotalAndComplement) {
    DefineInterruptor("vidaclientebaixacartaovalorcheio");
    TTaxaCartao taxa{1, "D1", "MATRIZ", "JOSE", "VISA", HojeDoTeste, {2024, 4, 14}, "CAIXA", 2.5_rs, 100};
    // The first call writes three rows: the total of 100, the fee of 2.50 and its complement. The
    // second, with SoTaxa and a total already there, adds the fee alone.
    LancaTaxaCartao(taxa);
    taxa.SoTaxa = true;
    LancaTaxaCartao(taxa);
    // Another company's document of that number has a total of its own.
    taxa.Empresa = "FILIAL";
    // FILIAL has no total for D1 yet, so even with SoTaxa set one is written before the fee, as
    // rows 5 and 6.
    LancaTaxaCartao(taxa);
    EXPECT_THAT(
        ColunasDosTitulos("concat_ws(' ',id_recpag,tipo,valorreal,datapagamento,tipolancamento,clienteconta)"),
        ElementsAre("1 4 100.0000 2024-03-15 DISTRIBUIDOR XXX-XXX-XXX-XXX", "2 3 2.5000 2024-04-14 DISTRIBUIDO CAIXA",
                    "3 4 2.5000 2024-04-14 DISTRIBUIDO CAIXA", "4 3 2.5000 2024-04-14 DISTRIBUIDO CAIXA",
                    "5 4 100.0000 2024-03-15 DISTRIBUIDOR XXX-XXX-XXX-XXX", "6 3 2.5000 2024-04-14 DISTRIBUIDO CAIXA"));
    EXPECT_THAT(ColunasDosTitulos("id_recpag", "empresa='FILIAL'"), ElementsAre("5", "6"));
}

TEST_F(Titulos, ATitleIsSettledOnce) {
    const TTitulo titulo = Lanca();
    TTitulo comOutroValor = titulo;
    comOutroValor.ValorPrevisto = 99;
    EXPECT_FALSE(titulo.MesmaSituacao(comOutroValor));

    // The second call holds a copy from before the settlement, the third a fresh one that already
    // shows it. Both return false and the 90 stays, whereas TravaTitulo throws on the stale copy,
    // so callers must expect either form of refusal.
    EXPECT_TRUE(BaixaTitulo(titulo, HojeDoTeste, 90));
    EXPECT_FALSE(BaixaTitulo(titulo, HojeDoTeste, 100));
    EXPECT_FALSE(BaixaTitulo(Guardado(titulo.Recno), HojeDoTeste, 100));
    EXPECT_EQ(Guardado(titulo.Recno).ValorReal, 90);

    TTransacao transacao(TcDb->Rede);
    EXPECT_THROW(TravaTitulo(titulo), TTituloMudou);
}

TEST_F(Titulos, NoCommandTakesOneThatWasGivenToSomebodyElseButARenamedPartyKeepsIt) {
    const auto renomeia = [](const QString& antigo, const QString& novo) {
        Sql({"update cliente set fantasia=? where fantasia=?", novo, antigo});
        PropagaRenome(TcDb->Rede, EmTabelas("cliente", "recpag hstconta"), {antigo, novo, DaMatriz});
    };
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    const TTitulo visto = Lanca(), dado = Lanca();
    MarcaTitulo(visto.Recno);
    MarcaTitulo(dado.Recno);
    AlteraTitulo(dado, "cliente='BETA'");
    EXPECT_THROW(TravaTitulo(dado), TTituloMudou);

    renomeia("ACME", "ACME NORTE");
    // This rename spells the old name in another case, yet the chain from ACME to ACME SUL must
    // hold, since visto knows only its first name.
    renomeia("Acme Norte", "ACME SUL");
    EXPECT_EQ(TravaTitulo(visto).Cliente, "ACME SUL");
    EXPECT_THROW(TravaTitulo(dado), TTituloMudou) << "nobody is called ACME by now";
    DesmarcaOsQueMudaram();
    EXPECT_EQ(TitulosMarcados().size(), 1u);
    DesmarcaTitulos();

    Sql("insert into cliente (fantasia,empresa) values ('ACME','MATRIZ')");
    EXPECT_THROW(TravaTitulo(visto), TTituloMudou) << "whoever sees that name may mean the new one";
    Sql("delete from cliente where fantasia='ACME'");

    // Who bore the name before the title was written is another.
    Sql("update renome set momento=momento-interval 1 day");
    EXPECT_THROW(TravaTitulo(visto), TTituloMudou);

    // The earlier renames no longer count, so visto is matched by the name itself: Ácme and ACME
    // differ only in accent and case.
    renomeia("ACME SUL", "Ácme");
    EXPECT_EQ(TravaTitulo(visto).Cliente, "Ácme");
}

TEST_F(Titulos, NoCommandTakesOneThatTheUserMayNotSee) {
    // Another workstation limits her while she works.
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    // visiemp leaves ANA the company MATRIZ, and without this right she sees only titles she
    // entered. Each hidden title breaks just one of the two limits, so both are tested apart.
    DefineDireito("cprverusuariologado", false);
    const TTitulo proprio = Lanca(), escondidos[] = {Lanca({.Operador = "RUI"}), Lanca({.Empresa = "FILIAL"})};
    const TTransacaoDeTitulos transacao;
    EXPECT_EQ(TravaTitulo(proprio).Recno, proprio.Recno);
    const auto recusa = testing::ThrowsMessage<TErro>(testing::HasSubstr("não tem direito a ver"));
    for (const TTitulo& escondido : escondidos) {
        EXPECT_THAT([&] { TravaTitulos(std::array{proprio, escondido}); }, recusa);
        EXPECT_THAT([&] { ExcluiFamilia(transacao, {escondido.Identidade}); }, recusa);
    }
}

TEST_F(Titulos, TypesFollowThePayment) {
    // The result is read by recno, so each place answers to one inserted row. The first A has a
    // date and a value and becomes 3; the second has neither and stays. The '4' without a date and
    // with zero goes back to 2.
    Sql("insert into recpag (tipo,datapagamento,valorreal) values ('A','2024-03-01',5),('A',null,null),('K',null,5),"
        "('4',null,0),('8',null,5),('P','2024-03-01',5),('Z',null,null),('2','0000-00-00',0),('Y','2024-03-01',null)");
    Translacao();
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,A,1,2,4,P,3,2,5");
}

TEST_F(Titulos, MarksGoEverywhereAndLeaveEverywhere) {
    const qint64 recno = Lanca().Recno;
    // A mark lives both in the column anexado and in the temporary table marcaa0, so unmarking has
    // to clear the two together.
    MarcaTitulo(recno);
    EXPECT_EQ(TitulosMarcados().size(), 1u);
    EXPECT_EQ(Valor("select anexado from recpag"), "Z");

    EXPECT_FALSE(Protege([] {
        TConexao::Desistiu = true;
        DesmarcaTitulos();
    }));
    EXPECT_EQ(TitulosMarcados().size(), 1u) << "who gave up leaving them";
    DesmarcaTitulos();
    EXPECT_TRUE(SemMarcas());
    EXPECT_EQ(Valor("select anexado from recpag"), "");
    EXPECT_EQ(TcDb->Tmp.Valor("select count(*) from marcaa0"), 0);
}

// Sets two rules for the cost centre LUZ: 60 percent to LOJA in MATRIZ and 40 percent to DEPOSITO
// in FILIAL. Tests steer the division by the title's CustoSecundario and by editing these rules.
class Rateio : public TTesteDeContas {
protected:
    Rateio() {
        Sql("insert into rateio (secundario,empresa,secundarioratiar,percentual) values "
            "('LUZ','MATRIZ','LOJA',60),('LUZ','FILIAL','DEPOSITO',40)");
    }
    static QStringList Partes() {
        return TcDb->Rede
            .Consulta(
                "select concat_ws(' ',documento,tipo,empresa,valorprevisto,valorreal) from recpag "
                "where tipolancamento='DISTRIBUIDO' order by recno")
            .Textos();
    }
};

TEST_F(Rateio, RowsAreRebuiltUnderOneReferenceAndGoWithTheRule) {
    const qint64 recno =
        Lanca({.Tipo = Pagar, .DataVencimento = {2024, 4, 10}, .ValorPrevisto = 1000, .CustoSecundario = "LUZ"}).Recno;
    // The second run must keep the reference of the first and replace its rows, not add to them.
    // With 1000 planned and 900 paid, 60 percent give 600 and 540.
    ASSERT_TRUE(RatAutomatico(recno, HojeDoTeste));
    Sql({"update recpag set valorreal=900 where recno=?", recno});
    RatAutomatico(recno, HojeDoTeste);
    EXPECT_THAT(Partes(), ElementsAre("RTA-00001/a0-001/002 3 MATRIZ 600.0000 540.0000",
                                      "RTA-00001/a0-002/002 3 FILIAL 400.0000 360.0000"));
    EXPECT_EQ(Valor("select group_concat(distinct datapagamento) from recpag where vinculo='R'"), "2024-04-10");
    EXPECT_TRUE(Guardado(recno).EhDistribuidor());

    Sql({"update recpag set tipo='7' where recno=?", recno});
    RatAutomatico(recno, HojeDoTeste);
    EXPECT_THAT(Partes(), ElementsAre());
    EXPECT_EQ(Guardado(recno).TipoLancamento, "NORMAL");
}

TEST_F(Rateio, ACompanyWithRulesOfItsOwnDividesItsTitlesByThoseAlone) {
    Sql("insert into rateio (secundario,empresarateio,empresa,percentual) values ('LUZ','FILIAL','FILIAL',100)");
    // MATRIZ has no rules of its own, so the general ones apply. Adding FILIAL's rule to them
    // would make the sum 2000.
    RatAutomatico(Lanca({.Tipo = Pagar, .ValorPrevisto = 1000, .CustoSecundario = "LUZ"}).Recno, HojeDoTeste);
    EXPECT_EQ(Valor("select sum(valorreal) from recpag where vinculo='R'"), "1000");
    Sql("delete from recpag");
    RatAutomatico(Lanca({.Tipo = Pagar, .Empresa = "FILIAL", .ValorPrevisto = 1000, .CustoSecundario = "LUZ"}).Recno,
                  HojeDoTeste);
    EXPECT_EQ(Valor("select group_concat(empresa,' ',valorreal) from recpag where vinculo='R'"), "FILIAL 1000.0000");
}

TEST_F(Rateio, TheSharesAddUpToTheTitleWhateverTheRulesDo) {
    const TTitulo titulo =
        Lanca({.Tipo = Pagar, .ValorPrevisto = 1000, .CustoPrincipal = "OBRAS", .CustoSecundario = "LUZ"});
    const auto rateia = [&](TMoeda matriz, TMoeda filial) {
        Sql({"update rateio set percentual=if(empresa='MATRIZ',?,?)", matriz, filial});
        RatAutomatico(titulo.Recno, HojeDoTeste);
        return Valor(
            "select group_concat(custoprincipal,'/',custosecundario,' ',round(valorprevisto,2) order by recno) from "
            "recpag where vinculo='R'");
    };
    EXPECT_EQ(rateia(60, 30), "/LOJA 600.00,/DEPOSITO 300.00,OBRAS/LUZ 100.00");
    // 66.67 + 33.32 leave 0.01 percent, or 0.10, which goes to the last share: 333.20 becomes
    // 333.30. In the next case the gap is 0.30 and gets a row under the title's own centres.
    EXPECT_EQ(rateia(66.67_rs, 33.32_rs), "/LOJA 666.70,/DEPOSITO 333.30");
    EXPECT_EQ(rateia(66.67_rs, 33.30_rs), "/LOJA 666.70,/DEPOSITO 333.00,OBRAS/LUZ 0.30");
    EXPECT_EQ(rateia(80, 40), "") << "more than there is";
    EXPECT_EQ(Guardado(titulo.Recno).TipoLancamento, "NORMAL");
}

TEST_F(Rateio, ATitlePaidWithADifferenceStaysDividedAsTheRulesSay) {
    Sql("insert into ccustos (descricao,tipox) values ('JUROS','A')");
    const auto noDre = [] {
        return Valor(
            "select group_concat(custosecundario,' ',round(valorreal,2) order by valorreal desc) from recpag where "
            "tipolancamento<>'DISTRIBUIDOR'");
    };
    for (const char* ordem : {"", "OS-1"}) {
        Sql("delete from recpag where recno>0");
        const TTitulo pago = Lanca({.Tipo = Pago,
                                    .ValorPrevisto = 1000,
                                    .DataPagamento = HojeDoTeste,
                                    .ValorReal = 1100,
                                    .CustoSecundario = "LUZ",
                                    .DocumentoAuxiliar = ordem});
        RatAutomatico(pago.Recno, HojeDoTeste);
        // The 100 paid beyond the plan becomes a row under JUROS, and the rules go on dividing the
        // planned 1000. Swapping 60 and 40 must then rewrite those two shares and leave JUROS
        // alone.
        LancaDiferenca(pago.Recno, LancamentoDaDiferenca(Pago, pago, {.Tipo = Pago, .CustoSecundario = "JUROS"}));
        EXPECT_EQ(noDre(), "LOJA 600.00,DEPOSITO 400.00,JUROS 100.00");
        Sql("update rateio set percentual=100-percentual");
        RatAutomatico(pago.Recno, HojeDoTeste);
        EXPECT_EQ(noDre(), "DEPOSITO 600.00,LOJA 400.00,JUROS 100.00");
        Sql("update rateio set percentual=100-percentual");
        // After DesfazRateio the title stays whole under LUZ, although the rules still exist and
        // RatAutomatico runs again.
        DesfazRateio(Guardado(pago.Recno));
        RatAutomatico(pago.Recno, HojeDoTeste);
        EXPECT_EQ(noDre(), "LUZ 1000.00,JUROS 100.00");
    }
}

TEST_F(Rateio, WithoutItsRulesATitlePaidWithADifferenceIsWholeAgain) {
    Sql("insert into ccustos (descricao,tipox) values ('JUROS','A')");
    const TTitulo pago =
        Lanca({.Tipo = Pago, .DataPagamento = HojeDoTeste, .ValorReal = 110, .CustoSecundario = "LUZ"});
    RatAutomatico(pago.Recno, HojeDoTeste);
    LancaDiferenca(pago.Recno, LancamentoDaDiferenca(Pago, pago, {.Tipo = Pago, .CustoSecundario = "JUROS"}));
    Sql("delete from rateio");
    // The shares of 60 and 40 become one row of 100 beside the difference of 10, so the title
    // stays a distributor. The second run must change nothing.
    for (int vez = 0; vez < 2; ++vez) RatAutomatico(pago.Recno, HojeDoTeste);
    EXPECT_EQ(Valor("select group_concat(tipolancamento,' ',round(valorreal) order by valorreal desc) from recpag"),
              "DISTRIBUIDOR 110,DISTRIBUIDO 100,DISTRIBUIDO 10");
}

TEST_F(Rateio, LeavesOtherGroupsAndReferencesAlone) {
    const qint64 manual = Lanca({.CustoSecundario = "LUZ", .DocumentoAuxiliar = "RT-00000001/a0"}).Recno;
    EXPECT_FALSE(RatAutomatico(manual, HojeDoTeste));

    // This row already uses number 1, so the next apportionment takes RTA-00002. Partes counts it
    // along with the two new shares.
    Lanca({.TipoLancamento = Lancamento::Distribuido, .DocumentoAuxiliar = "RTA-00001/a0"});
    const qint64 recno = Lanca({.CustoSecundario = "LUZ"}).Recno;
    RatAutomatico(recno, HojeDoTeste);
    EXPECT_EQ(Guardado(recno).DocumentoAuxiliar, "RTA-00002/a0");
    EXPECT_EQ(Partes().size(), 3);
}

TEST_F(Rateio, OnlyRowsAreTakenForThoseOfAnEarlierApportionment) {
    Lanca({.Documento = "RT-123", .ValorPrevisto = 5000});
    Lanca({.Documento = "RT-123", .TipoLancamento = Lancamento::Distribuido});
    // RT-123 has the digits of NF123, so the DISTRIBUIDO row under it is taken for an old share
    // and deleted. The ordinary title of 5000 must stay; with both rows the sum would be 5100.
    RatAutomatico(Lanca({.Documento = "NF123", .CustoSecundario = "LUZ"}).Recno, HojeDoTeste);
    EXPECT_EQ(Valor("select sum(valorprevisto) from recpag where documento='RT-123'"), "5000");
}

TEST_F(Rateio, RowsUnderTheLinkToAnOrderGoWithTheRuleAndWithTheTitle) {
    const qint64 recno = Lanca({.CustoSecundario = "LUZ", .DocumentoAuxiliar = "OS-1"}).Recno;
    RatAutomatico(recno, HojeDoTeste);
    // AGUA has no rule, so the shares go, but OS-1 must stay on the title as its link to the
    // order.
    Sql({"update recpag set custosecundario='AGUA' where recno=?", recno});
    RatAutomatico(recno, HojeDoTeste);
    EXPECT_EQ(Valor("select group_concat(tipolancamento,' ',documentoauxiliar) from recpag"), "NORMAL OS-1");

    Sql("update recpag set custosecundario='LUZ'");
    RatAutomatico(recno, HojeDoTeste);
    EXPECT_EQ(ExcluiComDependentes(Guardado(recno)), 3);
}

TEST_F(Rateio, ASaveThatFailsHalfwayWritesNothing) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    Lanca({.CustoSecundario = "LUZ"});
    // The trigger comes after Lanca, whose own insert it would refuse. What it stops is the insert
    // of the shares when the title is turned into a paid one.
    Sql("create trigger falha before insert on recpag for each row signal sqlstate '45000' set message_text='disco "
        "cheio'");
    TCprContas& form = AbreNoPrimeiro();

    robo.Ok("disco cheio");
    Clica(form, "Realizado");
    // One row, still of type 2 and NORMAL, shows that the title's change was rolled back with the
    // failed shares. The form has to return to the same state.
    EXPECT_EQ(Valor("select concat(count(*),tipo,tipolancamento) from recpag"), "12NORMAL");
    EXPECT_EQ(form.TituloAtual().Tipo, Receber);
    EXPECT_NE(form.Status()->Estado(), "Gravado");
}

}  // namespace
}  // namespace torvic
