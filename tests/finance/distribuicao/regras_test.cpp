/*
 * Exercises, against the test database, the splitting of financial titles among new ones and its
 * undo. DistribuiValores settles a group of sources and writes new titles in their place,
 * RateiaTitulo breaks one title into shares, and CustodiaTitulos receives titles at their value
 * less interest. The fixtures save their titles first; a test then runs an operation and compares
 * the rows as text joined by bars. The operations take titles as they were read and refuse them
 * once the rows have changed, so a title that was split is read again with LeTitulos before its
 * undo.
 */
#include "core/recusa.h"
#include "db/schema/declaracao.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/lancamentos/clones.h"
#include "finance/lancamentos/diferenca.h"
#include "platform/texto.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

const TSql Situacao = "tipo,valorprevisto,valorreal,datapagamento,conciliado,tipolancamento,documentoauxiliar";

class Distribuicao : public TTesteComUsuario {
protected:
    // A paid source weighs by what was paid and an open one by what is expected: 100 + 55 + 30 =
    // 185, which is also what the parts below add up to. The sources are records 1 to 3, so the
    // parts become 4 and 5, the numbers that the refusals quote.
    const std::vector<TTitulo> origens{
        Gravado({.Tipo = Pagar, .Documento = "NF1", .ValorPrevisto = 100, .Nf = "77"}),
        Gravado({.Tipo = Pago, .ValorPrevisto = 50, .DataPagamento = {2024, 3, 1}, .ValorReal = 55}),
        Gravado({.Tipo = Pagar, .ValorPrevisto = 30}),
    };
    const std::vector<TTitulo> partes{{.ValorPrevisto = 120},
                                      {.ValorPrevisto = 65, .DataPagamento = {2024, 3, 10}, .ValorReal = 65}};
    // Members are initialised in the order of declaration, so this must stay below origens, or it
    // would be read before the sources are saved.
    const QStringList antes = ColunasDosTitulos(Situacao);
};

TEST_F(Distribuicao, SettlesTheSourcesAndTheUndoGivesThemBack) {
    EXPECT_EQ(DistribuiValores(origens, origens[0], partes), "DT-00000001/a0");
    // Open sources are settled on the day of the test, 15/03/2024, while the one already paid
    // keeps 01/03/2024 and its 55. Only that one ends in $, and it is the one that the undo below
    // leaves paid.
    EXPECT_THAT(ColunasDosTitulos(Situacao), ElementsAre("3|100|100|15/03/2024|SIM|DISTRIBUIDO|DT-00000001/a0{M}",
                                                         "3|50|55|01/03/2024|SIM|DISTRIBUIDO|DT-00000001/a0{M}$",
                                                         "3|30|30|15/03/2024|SIM|DISTRIBUIDO|DT-00000001/a0{M}",
                                                         "1|120|||NÃO|DISTRIBUIDOR|DT-00000001/a0",
                                                         "3|65|65|10/03/2024|NÃO|DISTRIBUIDOR|DT-00000001/a0"));
    EXPECT_THAT(ColunasDosTitulos("documento,nf,anexado", "valorprevisto=120"), ElementsAre("DT-00000001/a0|77|"));

    // A type changed after the split is not overwritten: the undo clears the payment, but this
    // source comes back as 7 and not as the 1 it was saved with.
    TcDb->Rede.Executa("update recpag set tipo='7' where valorprevisto=30");
    GaranteTabela("hstcobra");
    Sql("insert into hstcobra (cliente,documento) values ('BETA','DT-00000001/a0')");  // of a branch's split
    // The undo starts from the second source and still reaches the whole group. The title is read
    // again because origens holds the rows as they were before the split.
    DesfazDistribuicao(LeTitulos({origens[1].Recno}).front());
    EXPECT_THAT(ColunasDosTitulos(Situacao), ElementsAre(antes[0], antes[1], "7|30|||NÃO|NORMAL|"));
    EXPECT_EQ(LinhasDoLog("Exclusão de Financeiro").size(), 2);
}

TEST_F(Distribuicao, IsNotUndoneOverWhatHappenedToItsNewTitles) {
    DistribuiValores(origens, origens[0], partes);
    const TTitulo origem = LeTitulos({origens[0].Recno}).front();
    const auto recusa = [&](const char* motivo) {
        EXPECT_THAT([&] { DesfazDistribuicao(origem); }, ThrowsMessage<TErro>(HasSubstr(motivo)));
    };
    Sql("insert into hstconta (documentoauxiliar) values ('DT-00000001/a0')");
    recusa("no histórico");
    // As when its cheque bounces: the source that had been paid would read as paid again.
    Sql("update recpag set tipo='1',valorreal=null,datapagamento=null where valorprevisto=65");
    // This part was created as paid, so reopening it counts as a change as much as paying an open
    // one does.
    recusa("registro 5, de 65,00, foi pago ou alterado");
    Sql("update recpag set conciliado='SIM' where valorprevisto=65");
    recusa("registro 5, de 65,00, está conciliado");
    FixaRelogio(HojeDoTeste, {10, 21, 0});
    // The payment is dated twenty days back, 24/02/2024, earlier than the split itself, so its
    // date alone would not show that the part was paid afterwards.
    BaixaTitulo(PartesDaDistribuicao(origem).front(), HojeDoTeste - 20, 120);
    // As when their client gets a new name.
    Sql("update recpag set datahoraatualizado=now()");
    // Every row has just received a new time of update, so that column cannot tell which title was
    // touched, yet record 4 is still named as paid.
    recusa("registro 4, de 120,00, foi pago");
    EXPECT_EQ(ColunasDosTitulos("recno").size(), 5);
}

TEST_F(Distribuicao, IsNotUndoneByWhoMayNotSeeAllItsNewTitles) {
    Sql("insert into empresa (descricao) values ('FILIAL')");
    std::vector<TTitulo> daFilial = partes;
    daFilial[0].Empresa = "FILIAL";
    DistribuiValores(origens, origens[0], daFilial);
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    const QStringList distribuidos = ColunasDosTitulos(Situacao);
    const TTitulo origem = LeTitulos({origens[0].Recno}).front();
    const auto recusa = ThrowsMessage<TErro>(HasSubstr("não tem direito a ver"));
    EXPECT_THAT([&] { DesfazDistribuicao(origem); }, recusa);
    EXPECT_EQ(ColunasDosTitulos(Situacao), distribuidos);
    // Two refusals now apply, and the one for a reconciled part quotes its record and value, so
    // the check of rights has to come before it.
    Sql("update recpag set conciliado='SIM' where empresa='FILIAL'");
    EXPECT_THAT([&] { ExigeDesfazivel(origem); }, recusa) << "its amount would be told";
}

TEST_F(Distribuicao, AnApportionmentIsUndoneOnlyByWhoSeesAllItsParts) {
    Sql("insert into empresa (descricao) values ('FILIAL')");
    RateiaTitulo(origens[0], {{.Empresa = "MATRIZ", .ValorPrevisto = 40}, {.Empresa = "FILIAL", .ValorPrevisto = 60}});
    const auto desfaz = [&] { DesfazRateio(LeTitulos({origens[0].Recno}).front()); };
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    EXPECT_THAT(desfaz, ThrowsMessage<TErro>(HasSubstr("não tem direito a ver")));
    EXPECT_EQ(ColunasDosTitulos("recno").size(), 5);
    // Without rows in visiemp the user is limited to no company, and the same call, which reads
    // the title again each time, goes through.
    Sql("delete from visiemp");
    desfaz();
    EXPECT_EQ(ColunasDosTitulos(Situacao), antes);
}

TEST_F(Distribuicao, WritesNothingWhenAnythingFails) {
    // The sources weigh 185, so this is one centavo short.
    EXPECT_THROW(DistribuiValores(origens, origens[0], {{.ValorPrevisto = 184.99_rs}}), TErro);
    {
        // While this object lives, inserting a title of 65 fails. In both calls below that is the
        // second part, so the first one, of 120 or of 35, has to be taken back.
        const TInsercaoRecusada recusa(65);
        EXPECT_THROW(DistribuiValores(origens, origens[0], partes), TErro);
        EXPECT_THAT(
            [&] {
                RateiaTitulo(origens[0], {{.ValorPrevisto = 35}, {.ValorPrevisto = 65}});
            },
            ThrowsMessage<TErro>(HasSubstr("incluir o lançamento [2]")));
    }
    EXPECT_EQ(ColunasDosTitulos(Situacao), antes);

    // The payment reaches the database while origens keeps the open title. The third source is not
    // the model of the split, which shows that the comparison does not stop at the model.
    ASSERT_TRUE(BaixaTitulo(origens[2], HojeDoTeste, 30));
    EXPECT_THROW(DistribuiValores(origens, origens[0], partes), TTituloMudou);
    EXPECT_THROW(RateiaTitulo(origens[2], {{.ValorPrevisto = 30}}), TTituloMudou);
    EXPECT_THAT(ColunasDosTitulos("tipolancamento"), ElementsAre("NORMAL", "NORMAL", "NORMAL"));
}

TEST_F(Distribuicao, NoNewTitleTakesWhatAColleagueHasCorrectedMeanwhile) {
    const auto recusam = [&] {
        EXPECT_THROW(DistribuiValores(origens, origens[0], partes), TTituloMudou);
        EXPECT_THROW(RateiaTitulo(origens[0], {origens[0]}), TTituloMudou);
        EXPECT_THROW(ClonaTitulo(origens[0], {.Quantidade = 1}), TTituloMudou);
    };
    // Only the third source differs here, which an apportionment or a clone of origens[0] does not
    // involve, so just the split is tried.
    TcDb->Rede.Executa({"update recpag set cliente='OUTRO' where recno=?", origens[2].Recno});
    EXPECT_THROW(DistribuiValores(origens, origens[0], partes), TTituloMudou);
    Sql("update recpag set cliente='NOVO NOME'");
    recusam();
    // The first source gets its client back, so that for it only the due date differs.
    Sql({"update recpag set cliente=?,datavencimento='2024-04-20'", origens[0].Cliente});
    recusam();
}

TEST_F(Distribuicao, EachPartyKeepsItsSumAndWhatWasPaidStaysPaid) {
    const std::vector<TTitulo> mistas{
        Gravado({.Tipo = Receber, .Cliente = "ACME", .ValorPrevisto = 70}),
        Gravado({.Tipo = Recebido,
                 .Cliente = "ACME",
                 .ValorPrevisto = 100,
                 .DataPagamento = {2024, 3, 1},
                 .ValorReal = 100,
                 .ClienteConta = "BANCO"}),
        Gravado({.Tipo = Receber, .Cliente = "BETA", .ValorPrevisto = 30}),
    };
    // All three lists add up to the 200 of the sources and fail for other reasons. ACME has 70 +
    // 100 = 170 and BETA 30: the first list charges BETA's 30 to ACME, the second leaves open the
    // 100 that ACME has paid, and the third mixes 100 paid and 70 open in one title.
    const struct {
        std::vector<TTitulo> Partes;
        const char* Motivo;
    } recusas[] = {
        {{{.Cliente = "ACME", .ValorPrevisto = 200}}, "[ACME] somam 200,00"},
        {{{.Cliente = "ACME", .ValorPrevisto = 170}, {.Cliente = "BETA", .ValorPrevisto = 30}}, "já foram pagos"},
        {{{.Cliente = "ACME", .ValorPrevisto = 170, .DataPagamento = HojeDoTeste, .ValorReal = 100},
          {.Cliente = "BETA", .ValorPrevisto = 30}},
         "lance o restante em outra linha"},
    };
    for (const auto& [partes, motivo] : recusas) {
        EXPECT_THAT([&] { DistribuiValores(mistas, mistas[0], partes); }, ThrowsMessage<TErro>(HasSubstr(motivo)));
    }

    // ProximaParte proposes what the parts so far leave uncovered. Each answer goes back into the
    // list, and three of them make up the 200: ACME 70, ACME 100 and BETA 30.
    std::vector<TTitulo> propostas;
    while (propostas.size() < 3) {
        TTitulo proxima = ProximaParte(mistas, propostas);
        if (proxima.Cliente == "ACME") {
            // The 100 already paid comes proposed with its own date, 01/03/2024, and must keep it;
            // only the open 70 is dated today.
            if (!proxima.Pago()) proxima.DataPagamento = HojeDoTeste;
            proxima.ValorReal = proxima.ValorPrevisto;
        }
        propostas.push_back(proxima);
    }
    DistribuiValores(mistas, mistas[0], propostas);
    EXPECT_THAT(ColunasDosTitulos("tipo,cliente,valorprevisto,datapagamento,valorreal,clienteconta",
                                  "tipolancamento='DISTRIBUIDOR'"),
                ElementsAre("4|ACME|70|15/03/2024|70|", "4|ACME|100|01/03/2024|100|BANCO", "2|BETA|30|||"));
}

TEST_F(Distribuicao, ClientsOfOneNameInTwoCompaniesKeepTheirOwnDebts) {
    Sql("insert into cliente (fantasia,empresa) values ('GAMA','MATRIZ'),('GAMA','FILIAL')");
    const auto de = [](const char* empresa, TMoeda valor) {
        return TTitulo{.Tipo = Receber, .Empresa = empresa, .Cliente = "GAMA", .ValorPrevisto = valor};
    };
    const std::vector<TTitulo> titulos{Gravado(de("MATRIZ", 100)), Gravado(de("FILIAL", 50))};
    // The total of 150 is right, but it takes over FILIAL's 50, for which nothing is left.
    EXPECT_THAT([&] { DistribuiValores(titulos, titulos[0], {de("MATRIZ", 150)}); },
                ThrowsMessage<TErro>(HasSubstr("[GAMA, de FILIAL] somam 0,00")));
    DistribuiValores(titulos, titulos[0], {de("FILIAL", 50), de("MATRIZ", 100)});

    // Of one client, the titles may change company.
    Sql("update cliente set cgc='11.444.777/0001-61',cpf=if(empresa='FILIAL','529.982.247-25','') where "
        "fantasia='GAMA'");
    // Both records now share one cgc, and a cpf present in only one of them does not keep them
    // apart, so the debts of 100 and 50 may be settled together.
    const std::vector<TTitulo> doMesmo{Gravado(de("MATRIZ", 100)), Gravado(de("FILIAL", 50))};
    // But not of themselves, or the next slip would be another company's.
    const auto proposta = [&](std::vector<TTitulo> partes) {
        const TTitulo proxima = ProximaParte(doMesmo, partes);
        return proxima.Empresa + " " + Texto(proxima.ValorPrevisto);
    };
    TTitulo paga = de("MATRIZ", 100);
    paga.ValorReal = 100;
    EXPECT_EQ(proposta({de("MATRIZ", 40)}), "MATRIZ 60");
    EXPECT_EQ(proposta({de("MATRIZ", 100)}), "FILIAL 50");
    EXPECT_EQ(proposta({paga}), "FILIAL 50");
    // MATRIZ took 20 more than its 100, which come off FILIAL: 50 - 20 = 30. In the next line
    // FILIAL exceeds its 50 by 70, which leaves MATRIZ 100 - 70 = 30.
    EXPECT_EQ(proposta({de("MATRIZ", 120)}), "FILIAL 30");
    EXPECT_EQ(proposta({de("FILIAL", 120)}), "MATRIZ 30");
    DistribuiValores(doMesmo, doMesmo[0], {de("MATRIZ", 150)});
}

TEST_F(Distribuicao, APartOfACommissionThatIsOwedStaysOwed) {
    const TTitulo comissao = Gravado({.Tipo = ComissaoPagar, .ValorPrevisto = 100});
    // The parts give no type. It follows from the source and from each part's own payment: 5 for
    // the 60 still owed, 6 for the 40 paid.
    DistribuiValores({&comissao, 1}, comissao,
                     {{.ValorPrevisto = 60}, {.ValorPrevisto = 40, .DataPagamento = HojeDoTeste, .ValorReal = 40}});
    EXPECT_THAT(ColunasDosTitulos("tipo,valorreal", "tipolancamento='DISTRIBUIDOR'"), ElementsAre("5|", "6|40"));
}

TEST_F(Distribuicao, NothingOfACommissionsFractionsOfACentavoIsLost) {
    const TTitulo comissao = Gravado({.Tipo = ComissaoPagar, .ValorPrevisto = 1.897_rs});
    // These add up to 1.90 against a source of 1.897. A difference below one centavo is accepted
    // and the last part absorbs it: 1.897 - 0.63 = 1.267.
    const std::vector<TTitulo> emDois{{.ValorPrevisto = 0.63_rs}, {.ValorPrevisto = 1.27_rs}};
    const auto atual = [&] { return LeTitulos({comissao.Recno}).front(); };
    const TSql asPartes{"recno>?", comissao.Recno};
    RateiaTitulo(comissao, emDois);
    EXPECT_THAT(ColunasDosTitulos("valorprevisto,valorreal", asPartes), ElementsAre("0,63|0,63", "1,267|1,267"));
    DesfazRateio(atual());
    DistribuiValores({&comissao, 1}, comissao, emDois);
    EXPECT_THAT(ColunasDosTitulos("valorprevisto,valorreal", asPartes), ElementsAre("0,63|", "1,267|"));
}

TEST_F(Distribuicao, APartOfACardsTitleKnowsWhatItsClientWouldOweWithoutTheCard) {
    const std::vector<TTitulo> vendas{
        Gravado({.Tipo = Receber, .Cliente = "A", .ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100}),
        Gravado({.Tipo = Receber, .Cliente = "B", .ValorPrevisto = 97, .FormaPagamento = "VISA"})};
    TTitulo metade = vendas[0];
    // Only the expected value is halved; the copy still has 100 in ValorComTaxa. The split
    // rescales it to the part: 48.5 x 100 / 97 = 50.
    metade.ValorPrevisto = 48.5_rs;
    DistribuiValores(vendas, vendas[0], {metade, metade, vendas[1]});
    EXPECT_THAT(ColunasDosTitulos("cliente,valorprevisto,valorcomtaxa", "tipolancamento='DISTRIBUIDOR'"),
                ElementsAre("A|48,5|50", "A|48,5|50", "B|97|"));
}

TEST_F(Distribuicao, APartPaidWithoutTheCardOwesItsFeeToo) {
    Sql("insert into formapag (descricao,administracao) values ('ELO',5)");
    const TTitulo venda =
        Gravado({.Tipo = Receber, .Cliente = "A", .ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    const auto parte = [](TMoeda valor, const char* forma, TMoeda pago = {}) {
        return TTitulo{.Cliente = "A",
                       .ValorPrevisto = valor,
                       .DataPagamento = pago > 0 ? HojeDoTeste : TData(),
                       .ValorReal = pago,
                       .FormaPagamento = forma};
    };
    // The parts are given net of the fee and add up to the 97 of the sale. The cash ones are then
    // raised to what is owed without the card: 32.33 x 100 / 97 = 33.33.
    DistribuiValores({&venda, 1}, venda,
                     {parte(32.33_rs, "DINHEIRO"), parte(32.33_rs, "DINHEIRO", 32.33_rs), parte(16.17_rs, "VISA"),
                      parte(16.17_rs, "ELO")});
    const TSql valores = "valorprevisto,valorreal,valorcomtaxa";
    // The source is settled at 99, the sum of the parts as written: 33.33 x 2 + 16.17 x 2. The
    // VISA part keeps its value, with 16.17 x 100 / 97 = 16.67 beside it; the ELO one, whose form
    // has its own charge, is neither raised nor given a value with fee.
    EXPECT_THAT(ColunasDosTitulos(valores, "cliente='A'"),
                ElementsAre("97|99|100", "33,33||", "33,33|33,33|", "16,17||16,67", "16,17||"));
    DesfazDistribuicao(LeTitulos({venda.Recno}).front());
    EXPECT_THAT(ColunasDosTitulos(valores, "cliente='A'"), ElementsAre("97||100"));
}

TEST_F(Distribuicao, AnUndoNeverTakesTitlesOfNoGroup) {
    // The mark is there without a group number before it. A search by an empty number could match
    // ordinary titles, so the undo must stop before it deletes.
    const TTitulo semNumero = Gravado({.Tipo = Pago, .TipoLancamento = "DISTRIBUIDO", .DocumentoAuxiliar = "{M}"});
    EXPECT_THROW(DesfazDistribuicao(semNumero), TErro);
    EXPECT_THROW(DesfazRateio(origens[0]), TErro);
    EXPECT_EQ(ColunasDosTitulos("recno").size(), 4);
}

TEST_F(Distribuicao, ApportionsThePaidValueAndUndoesIt) {
    const TData vencimento{2024, 2, 28};
    // Expected at 1000 but with a real value of 950, and it is the 950 that the shares add up to:
    // 600 + 350.
    const TTitulo pai = Gravado({.Tipo = Receber, .Documento = "NF9", .ValorPrevisto = 1000, .ValorReal = 950});
    const QString numero = RateiaTitulo(pai, {{.DataVencimento = vencimento, .ValorPrevisto = 600},
                                              {.DataVencimento = vencimento, .ValorPrevisto = 350}});
    const TSql doGrupo{"recno>=?", pai.Recno};
    // The kinds are the reverse of a split's: here the original is the DISTRIBUIDOR and the shares
    // are DISTRIBUIDO. The shares are settled on their own due date and not on the day of the
    // test.
    EXPECT_THAT(ColunasDosTitulos(Situacao + ",documento,numerodocumento", doGrupo),
                ElementsAre("2|1000|950||NÃO|DISTRIBUIDOR|" + numero + "|NF9|",
                            "4|600|600|28/02/2024|SIM|DISTRIBUIDO|" + numero + "|" + numero + "|Ref:[NF9]",
                            "4|350|350|28/02/2024|SIM|DISTRIBUIDO|" + numero + "|" + numero + "|Ref:[NF9]"));

    DesfazRateio(LeTitulos({pai.Recno}).front());
    EXPECT_THAT(ColunasDosTitulos(Situacao, doGrupo), ElementsAre("2|1000|950||NÃO|NORMAL|"));
}

TEST_F(Distribuicao, AnUndoGivesBackTheLinkToAServiceOrder) {
    const TTitulo titulo = Gravado({.Tipo = Receber, .ValorPrevisto = 100, .DocumentoAuxiliar = "OS-1"});
    // Both operations write the group's number over documentoauxiliar, so each step needs the row
    // as it stands now.
    const auto atual = [&] { return LeTitulos({titulo.Recno}).front(); };
    DistribuiValores({&titulo, 1}, titulo, {titulo});
    DesfazDistribuicao(atual());
    EXPECT_EQ(atual().DocumentoAuxiliar, "OS-1");
    RateiaTitulo(atual(), {titulo});
    DesfazRateio(atual());
    EXPECT_EQ(atual().DocumentoAuxiliar, "OS-1");

    // The shares that a rule made hang on that link.
    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',100)");
    Sql("update recpag set custosecundario='LUZ'");
    RatAutomatico(titulo.Recno, HojeDoTeste);
    ASSERT_TRUE(EhPaiDeRateio(atual()));
    DesfazRateio(atual());
    EXPECT_THAT(ColunasDosTitulos("tipolancamento,documentoauxiliar", {"recno>=?", titulo.Recno}),
                ElementsAre("NORMAL|OS-1"));
}

TEST_F(Distribuicao, UndoingAnApportionmentKeepsADifferenceInStep) {
    // The rows counted at the end must still give what came in: 10 + 100 = 110; 100 received less
    // 10 paid = 90; and 90 received, with the rest open and its valorreal empty.
    const struct {
        TMoeda Recebido;
        TTipoTitulo Destino;
        QStringList Contados;
    } casos[] = {{110, Recebido, {"4|10", "4|100"}}, {90, Pago, {"3|10", "4|100"}}, {90, Receber, {"4|90", "2|"}}};
    for (const auto& caso : casos) {
        Sql("delete from recpag");
        const qint64 recno = InsereTitulo({.Tipo = Receber, .ValorPrevisto = 100});
        const auto titulo = [recno] { return LeTitulos({recno}).front(); };
        RateiaTitulo(titulo(), {{.ValorPrevisto = 100}});
        BaixaTitulo(titulo(), HojeDoTeste, caso.Recebido);
        LancaDiferenca(recno, LancamentoDaDiferenca(Receber, titulo(), {.Tipo = caso.Destino}));
        DesfazRateio(titulo());
        // DISTRIBUIDOR rows are left out so that no amount counts twice.
        EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", "tipolancamento<>'DISTRIBUIDOR'"), caso.Contados);
    }
}

TEST(ExigeDistribuiveis, LooksAtEveryTitle) {
    const std::pair<TTitulo, const char*> casos[] = {
        {{.Tipo = Recebido, .DocumentoAuxiliar = "DT-1"}, "já foi distribuído"},
        {{.Tipo = Receber, .TipoLancamento = "DISTRIBUIDOR"}, "tipo Normal"},
        {{.Tipo = Recebido, .DocumentoAuxiliar = "DOC1"}, "tipo Normal"},
        {{.Tipo = Perdido}, "tipo Normal"},
        {{.Tipo = Receber, .Vinculo = {TParentesco::Diferenca, 1}}, "tipo Normal"},
        {{.Tipo = Pagar}, "a pagar e a receber"},
    };
    for (const auto& [titulo, motivo] : casos) {
        // An acceptable title comes first, so a check that stopped there would let the second
        // through. In the last case it also supplies the other side: Pagar is refused for standing
        // beside a Receber.
        const std::vector<TTitulo> titulos{{.Tipo = Receber}, titulo};
        EXPECT_THAT([&] { ExigeDistribuiveis(titulos); }, ThrowsMessage<TRecusa>(HasSubstr(motivo)));
    }
    EXPECT_NO_THROW(ExigeDistribuiveis(std::vector<TTitulo>{{.Tipo = Receber}, {.Tipo = Recebido}}));
}

class Custodia : public TTesteComUsuario {
protected:
    // The body runs after the members below are initialised, so the titles are saved before the
    // accounts are renamed to BANCO. The name only has to exist by the time a test calls
    // CustodiaTitulos.
    Custodia() { Sql("insert into conta set clienteconta='BANCO'"); }

    const TCustodia custodia{.Data = HojeDoTeste, .Taxa = 3, .Conta = "BANCO", .Forma = "CHEQUE"};
    const std::vector<TTitulo> titulos{
        Gravado({.Tipo = Receber, .DataVencimento = HojeDoTeste + 30, .ValorPrevisto = 1000}),
        Gravado({.Tipo = Receber, .DataVencimento = HojeDoTeste - 10, .ValorPrevisto = 123.45_rs}),
        Gravado({.Tipo = Receber, .ValorPrevisto = 10}),
    };
};

TEST_F(Custodia, ReceivesEachTitleLessItsInterest) {
    CustodiaTitulos(titulos, custodia);
    // The rate of 3 is a percentage for thirty days. The 1000 due in 30 days loses 30, while the
    // 123.45 that is 10 days overdue gains 1%: 123.45 x 1.01 = 124.6845, kept with four decimals.
    EXPECT_THAT(ColunasDosTitulos("tipo,valorreal,datapagamento,clienteconta,formapagamento"),
                ElementsAre("4|970|15/03/2024|BANCO|CHEQUE", "4|124,6845|15/03/2024|BANCO|CHEQUE",
                            "4|10|15/03/2024|BANCO|CHEQUE"));
    // Until the bank has its money, none of them is split.
    EXPECT_THAT([&] { ExigeDistribuiveis(LeTitulos({titulos[0].Recno})); },
                ThrowsMessage<TRecusa>(HasSubstr("está em custódia")));
}

TEST_F(Custodia, ReplacesAPaymentOnlyWhenToldToAndUnderBothRights) {
    TTitulo pago = Gravado(
        {.Tipo = Recebido, .Documento = "CH1", .ValorPrevisto = 100, .DataPagamento = {2024, 1, 10}, .ValorReal = 90});
    EXPECT_THAT([&] { CustodiaTitulos({&pago, 1}, custodia); }, ThrowsMessage<TErro>(HasSubstr("[CH1], que já tem")));

    TCustodia substitui = custodia;
    substitui.SubstituiPagamentos = true;
    // One right is withdrawn at a time and then given back, so each of the two is shown to be
    // required by itself.
    for (const char* direito : {"CprAlterarRecebido", "CprMudaValorRecebido"}) {
        DefineDireito(direito, false);
        EXPECT_THROW(CustodiaTitulos({&pago, 1}, substitui), TErro) << direito;
        DefineDireito(direito, true);
    }
    // Leave to replace payments, the true here, does not cover everything: a title with another
    // document attached, one in ContaInexistente and one linked to a difference are still refused.
    EXPECT_THROW(ExigeCustodiavel({.ValorReal = 90, .DocumentoAuxiliar = "DOC1"}, true), TRecusa);
    EXPECT_THROW(ExigeCustodiavel({.ClienteConta = ContaInexistente}, true), TRecusa);
    EXPECT_THROW(ExigeCustodiavel({.ValorReal = 90, .Vinculo = {TParentesco::Diferenca, 1}}, true), TRecusa);

    CustodiaTitulos({&pago, 1}, substitui);
    // The new value starts from the expected 100 and not from the 90 paid before, which the log
    // keeps.
    EXPECT_THAT(ColunasDosTitulos("valorreal", "documento='CH1'"), ElementsAre("100"));
    EXPECT_THAT(LinhasDoLog("Custódia de Recebido").join("").toStdString(), HasSubstr("Valor Real=90,00"));
}

TEST_F(Custodia, CreditsNoAccountRenamedMeanwhile) {
    Sql("update conta set clienteconta='OUTRO' where clienteconta='BANCO'");
    EXPECT_THAT([&] { CustodiaTitulos(titulos, custodia); }, ThrowsMessage<TErro>(HasSubstr("[BANCO] não consta")));
}

TEST_F(Custodia, RemembersTheAccountAndTheFormOfTheTitlesOwnCompany) {
    Sql("insert into conta (empresa,clienteconta) values ('MATRIZ','COFRE'),('FILIAL','COFRE')");
    Sql("insert into formapag (empresa,descricao) values ('MATRIZ','VALE'),('FILIAL','VALE')");
    const TTitulo titulo = Gravado(
        {.Tipo = Receber, .Empresa = "FILIAL", .ValorPrevisto = 10, .FormaPagamento = "VALE", .ClienteConta = "COFRE"});
    CustodiaTitulos({&titulo, 1}, custodia);
    Sql("update conta set clienteconta='COFRE 1' where clienteconta='COFRE' and empresa='MATRIZ'");
    Sql("update formapag set descricao='VALE 1' where descricao='VALE' and empresa='MATRIZ'");
    // The custody put BANCO and CHEQUE on the title. Had it remembered MATRIZ's records of the
    // same names instead of FILIAL's, the renames would show here as COFRE 1 VALE 1.
    const TTitulo antes = ComoAntesDaCustodia(LeTitulos({titulo.Recno}).at(0));
    EXPECT_EQ(antes.ClienteConta + ' ' + antes.FormaPagamento, "COFRE VALE");
}

TEST_F(Custodia, IsRefusedWholeWhenOneTitleChanged) {
    // Each change is refused for its own sake: the second takes back the reconciliation and alters
    // only the due date, and the third removes that date and adds a paid value.
    for (const TSql& mudanca : {TSql("conciliado='SIM'"), TSql("conciliado='NÃO',datavencimento='2024-12-01'"),
                                TSql("datavencimento=null,valorreal=9")}) {
        TcDb->Rede.Executa({"update recpag set ? where recno=?", mudanca, titulos[2].Recno});
        EXPECT_THROW(CustodiaTitulos(titulos, custodia), TErro) << mudanca;
    }
    EXPECT_THROW(CustodiaTitulos({&titulos[0], 1}, {.Data = HojeDoTeste, .Taxa = 100}), TErro);
    // The first two titles had not changed, yet they are not received either: the lot goes through
    // whole or not at all.
    EXPECT_THAT(ColunasDosTitulos("tipo"), ElementsAre("2", "2", "2"));
}

}  // namespace
}  // namespace torvic
