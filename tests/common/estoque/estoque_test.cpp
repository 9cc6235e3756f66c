/*
 * Checks how stock balances arise and how item lines are written. Balances change in two ways: a
 * recount sums the lines of active and archived tables from zero, while GravaItemMovimento shifts
 * the stored balance as it writes a line. InsereItemMovimento checks the line first and may
 * recount the product before refusing it. Writing also fills missing fields from the product,
 * seller and tax tables and updates the totals of the order. Results are mostly read back as text,
 * with | between columns and a space between rows.
 */
#include <gmock/gmock.h>

#include "common/estoque/movimento.h"
#include "common/estoque/produto.h"
#include "common/estoque/recontagem.h"
#include "common/estoque/saldos.h"
#include "common/estoque/tributos.h"
#include "core/estado/configuracoes.h"
#include "platform/sql/transacao.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

class Estoque : public TTesteComUsuario {
protected:
    Estoque() {
        Sql("delete from estoque");
        // P exists in both companies under different descriptions, which exposes a lookup that
        // forgets the company.
        Sql("insert into estoque (empresa,codigo,descricao,unidade,tipoproduto,saldo) values "
            "('FILIAL','P','DA FILIAL','UND','Produto',0),('MATRIZ','P','PREGO','UND','Produto',2),"
            "('MATRIZ','S','REPARO','UND','Serviço',0)");
        Sql("delete from unidade");
        Sql("insert into unidade (descricao,unidade,relacao) values ('CX','UND',12),('UND','',0)");
    }

    static QString Linha(const TSql& consulta) {
        return TextosDasLinhas(TcDb->Rede.Consulta(consulta), "null").join(' ');
    }
    /// P of MATRIZ, P of FILIAL and the service.
    static QString Saldos() { return Linha("select saldo from estoque order by codigo,empresa desc"); }

    static TItemMovimento Item(TMoeda qtde = 1, const QString& codigo = "P") {
        return {.Tabela = "osdet",
                .AtualizaEstoque = true,
                .Empresa = "MATRIZ",
                .Numero = "OS-1",
                .Codigo = codigo,
                .Tipo = "0",
                .PrecoVenda = 100,
                .Total = qtde * 100,
                .Qtde = qtde};
    }

    // Writes a new line on each call, while the query is being built, then reads the columns back
    // by the recno that GravaItemMovimento returned.
    static QString Gravado(const TItemMovimento& item, const TSql& colunas) {
        return Linha({"select ? from ? where recno=?", colunas, Identificador(item.Tabela), GravaItemMovimento(item)});
    }

    TRobo robo;
};

TEST_F(Estoque, ALineCountsTheSameActiveOrArchived) {
    // Two lines of 2 make 4 units. CX multiplies them by 12 to 48, qtderelacionada=6 takes the
    // place of that 12 and gives 24, and metroquadrado=1.5 gives 6. Type 2 adds, types 0 and 1
    // take away, and empresabaixa names the company whose balance moves. A produtos line of type Z
    // counts only once dataconclusao is set.
    const struct {
        const char* Ativa;
        const char* Historico;
        TSql Linha;
        const char* Saldos;
    } casos[] = {
        {"vendadet", "dethst", "tipo='2'", "4 0 0"},
        {"vendadet", "dethst", "tipo='2',codigo='S'", "0 0 0"},
        {"vendadet", "dethst", "tipo='3'", "0 0 0"},
        {"vendadet", "dethst", "tipo=''", "0 0 0"},
        {"vendadet", "dethst", "tipo='1',unidade='CX'", "-48 0 0"},
        {"vendadet", "dethst", "tipo='1',unidade='CX',icms=18", "0 0 0"},
        {"vendadet", "dethst", "tipo='1',unidade='CX',qtderelacionada=6", "-24 0 0"},
        {"vendadet", "dethst", "tipo='1',empresabaixa='FILIAL'", "0 -4 0"},
        {"vendadet", "dethst", "tipo='1',empresabaixa='MATRIZ'", "-4 0 0"},
        {"osdet", "osdethst", "tipo='0',icms=18", "-4 0 0"},
        {"osdet", "osdethst", "tipo='0',unidade='CX'", "-48 0 0"},
        {"osdet", "osdethst", "tipo='0',metroquadrado=1.5", "-6 0 0"},
        {"osdet", "osdethst", "tipo='C'", "0 0 0"},
        {"produtos", "prodthst", "tipo='Z'", "0 0 0"},
        {"produtos", "prodthst", "tipo='Z',dataconclusao=now()", "4 0 0"},
        {"matprima", "matphst", "tipo='1'", "-4 0 0"},
        {"matprima", "matphst", "tipo='Z'", "0 0 0"},
    };
    for (const auto& caso : casos) {
        for (const char* nome : {caso.Ativa, caso.Historico}) {
            const TSql tabela = Identificador(nome);
            // Never committed, so the lines and balances of one case are undone before the next;
            // P's stored 2 is back each time and must play no part in the sum.
            const TTransacao desfeita(TcDb->Rede);
            Sql(
                {"insert into ? (empresa,codigo,unidade,qtde,data) select 'MATRIZ','P','UND',2,curdate() from "
                 "seq_1_to_2",
                 tabela});
            Sql({"update ? set ?", tabela, caso.Linha});
            ContagemHistorico();
            ContagemSaldo();
            EXPECT_EQ(Saldos(), caso.Saldos) << nome << ' ' << caso.Linha;
        }
    }
}

TEST_F(Estoque, CountsUpToADayOrOnlyFiscalDocumentsAndBatchesFromZero) {
    // Counting must cope with these tables being absent, and must not create matprima again.
    Sql("drop table matprima,produtos,saldohst");
    Sql("update estoque set unidade='PCT',tipoproduto='Matéria Prima' where empresa='FILIAL'");
    // Number B has an nf only at FILIAL, so MATRIZ's sale B must not pass as fiscal by its number
    // alone.
    Sql("insert into venda (empresa,numero,nf) values ('MATRIZ','A','77'),('MATRIZ','B',''),('FILIAL','B','78')");
    // January brings 5*2 = 10, as qtderelacionada overrides the 12 of CX. February takes 3, as a
    // qtderelacionada of 0 means no conversion. That leaves 7.
    Sql("insert into vendadet (empresa,codigo,unidade,lote,numero,tipo,qtde,qtderelacionada,data) values "
        "('MATRIZ','P','CX','L1','A','2',5,2,'2024-01-10'),('MATRIZ','P','UND','L1','B','1',3,0,'2024-02-10')");
    Sql("insert into validade (empresa,codigo,lote,saldo) values "
        "('MATRIZ','P','L1',99),('MATRIZ','P','L2',99),('FILIAL','P','L1',99)");
    // The first case runs twice to show that a recount replaces the balance instead of adding to
    // it. The day given is included: up to 9 February the result is 10, up to the 10th it is 7.
    const std::pair<TContagemSaldo, const char*> casos[] = {
        {{}, "7"}, {{}, "7"}, {{.Data = {2024, 2, 9}}, "10"}, {{.Data = {2024, 2, 10}}, "7"}, {{.Fiscal = true}, "10"}};
    for (const auto& [contagem, saldo] : casos) {
        ContagemSaldo(contagem);
        EXPECT_EQ(Saldos(), QString(saldo) + " 0 0");
        EXPECT_EQ(Linha("select saldo from validade order by recno"), QString(saldo) + " 0 0");
    }
    EXPECT_EQ(Valor("show tables like 'matprima'"), "");
}

TEST_F(Estoque, RecountingOneProductLeavesTheOthersAndAFailureLeavesItsBalance) {
    Sql("update estoque set saldo=9 where empresa='FILIAL'");
    Sql("insert into vendadet set empresa='MATRIZ',codigo='P',unidade='UND',tipo='2',qtde=5,data=curdate()");
    // Without lote the recount fails, and the stored 2 must remain.
    Sql("alter table vendadet rename column lote to outro");
    EXPECT_THROW(RecontaProduto("P", "MATRIZ"), TErroSql);
    EXPECT_EQ(Saldos(), "2 9 0");
    Sql("alter table vendadet rename column outro to lote");

    // One answer for each call below, in order: declining returns the stored 2, the next recount
    // corrects it to 5, the third finds nothing to change, and the service gets its message even
    // without Avisar.
    robo.Nao("reconte o código [P]").Ok("é 5 o saldo anterior era [2]").Ok("estava correta").Ok("sempre zero");
    EXPECT_EQ(RecontaProduto("P", "MATRIZ", {.Perguntar = true}), 2);
    EXPECT_EQ(RecontaProduto("P", "MATRIZ", {.Avisar = true}), 5);
    RecontaProduto("P", "MATRIZ", {.Avisar = true});
    // FILIAL's row becomes a second S with balance 9, so Saldos now lists P, S of MATRIZ and S of
    // FILIAL. The 9 must survive the recount of MATRIZ's S.
    Sql("update estoque set codigo='S' where empresa='FILIAL'");
    RecontaProduto("S", "MATRIZ");
    EXPECT_EQ(Saldos(), "5 0 9");
    EXPECT_EQ(LinhasDoLog("contagem de produto").filter("código:P  MATRIZ cadastro=2 saldo depois=5").size(), 1);
}

TEST_F(Estoque, AnItemIsCheckedBeforeItIsWritten) {
    EXPECT_TRUE(ChecaItemMovimento(Item(2))) << "all that there is";
    robo.Ok("solicitado [ 3 ] Disponível [ 2 ]").Nao("reconte");
    EXPECT_EQ(InsereItemMovimento(Item(3)), 0);
    // There are no lines to sum, so the accepted recount brings P down to 0, and that stays stored
    // although the item is refused.
    robo.Ok("Alerta Saldo").Sim("reconte").Ok("mesmo depois da contagem");
    EXPECT_EQ(InsereItemMovimento(Item(3)), 0);
    robo.Ok("[ MATRIZ;E] não encontrado");
    EXPECT_FALSE(ChecaItemMovimento(Item(1, "E")));
    EXPECT_TRUE(ChecaItemMovimento(Item(1, "COUVERT")));

    // The service now depends on PREGO, which the recount left at 0; the check passes once the
    // update below restores 2. FILIAL's kit row, asking for 3, must not apply to MATRIZ.
    Sql("insert into kitprima (empresa,codigoproduto,codigo,qtde) values ('MATRIZ','S','P',2),('FILIAL','S','P',3)");
    robo.Ok("matéria prima [PREGO empresa MATRIZ]");
    EXPECT_FALSE(ChecaItemMovimento(Item(1, "S")));
    Sql("update estoque set saldo=2 where empresa='MATRIZ' and codigo='P'");
    EXPECT_TRUE(ChecaItemMovimento(Item(5, "S")));

    Configuracoes.UnidadeInteira = "UND,CX";
    robo.Ok("só pode ter quantidade inteira");
    EXPECT_EQ(InsereItemMovimento(Item(1.5_rs)), 0);
    EXPECT_EQ(Valor("select count(*) from osdet"), "0");

    // With this switch on, the 3 refused above go through: 2-3 = -1. The whole-unit rule is still
    // set, and 3 meets it.
    DefineInterruptor("estoquenegativo");
    EXPECT_NE(InsereItemMovimento(Item(3)), 0);
    EXPECT_EQ(Saldos(), "-1 0 0");
}

TEST_F(Estoque, AnItemMovesTheBalanceOfItsStockCompanyByItsType) {
    TItemMovimento item = Item(2);
    item.QtdeRelacionada = 12;
    // The line belongs to MATRIZ, but 2*12 = 24 come off FILIAL. FILIAL had 0, so
    // GravaItemMovimento does not refuse for lack of balance.
    item.EmpresaBaixa = "FILIAL";
    GravaItemMovimento(item);
    GravaItemMovimento(Item(1, "S"));
    EXPECT_EQ(Saldos(), "2 -24 0");
    // Excluir reverses a movement: removing an exit gives 5 back, 2 to 7; type 3 changes nothing;
    // removing an entry takes 5 off again. The balance carries over from round to round.
    for (const auto& [tipo, saldos] : {std::pair{"0", "7 -24 0"}, {"3", "7 -24 0"}, {"2", "2 -24 0"}}) {
        AtualizaSaldoEstoque({"MATRIZ", "P"}, 5, tipo, TOperacaoSaldo::Excluir);
        EXPECT_EQ(Saldos(), saldos);
    }
}

TEST_F(Estoque, AnItemTakesWhatItLacksFromTheProductTheHourAndTheSeller) {
    Sql("update estoque set tributaria='020',natureza='5102',reducaobase=10");
    Sql("update tributo set icms=18,reducao=33,modbcst=4,tipotributo='T' where codigo='020'");
    EXPECT_EQ(Gravado(Item(),
                      "descricao,unidade,converte,natureza,sittrib,icms,reducaobase,modbcst,tipotributo,data,"
                      "qtderelacionada"),
              "PREGO|UND|P|5102|020|18|10|4|T|15/03/2024|null");

    TItemMovimento item = Item(3);
    // On a total of 300, MATRIZ's JOSE earns 1.5%, or 4.5. A product rate of 2 overrides his, and
    // a product amount of 7 per unit overrides both: 3*7 = 21. The percentage is then worked back,
    // 21/300 = 7%, and is 0 when the total is 0.
    item.Vendedor = "JOSE";
    Sql("insert into vendedor (empresa,nome,percentual) values ('FILIAL','JOSE',9),('MATRIZ','JOSE',1.5)");
    EXPECT_EQ(Gravado(item, "comissao,vlcomissao"), "1,5|4,5");
    Sql("update estoque set comissaoproduto=2");
    EXPECT_EQ(Gravado(item, "comissao,vlcomissao"), "2|6");
    Sql("update estoque set comissaovalorproduto=7");
    EXPECT_EQ(Gravado(item, "comissao,vlcomissao"), "7|21");
    item.Total = 0;
    EXPECT_EQ(Gravado(item, "comissao,vlcomissao"), "0|21");

    // 15/03/2024 is a Friday, day 6 counting from Sunday as 1. Two at 8.5 give 17 until the minute
    // 14:00 is over; at 14:01 the item keeps its own total of 200.
    Sql("insert into precohora (id_estoque,diasemana,horainicio,horafim,precovenda) "
        "select recno,'6','11:00','14:00',8.5 from estoque where empresa='MATRIZ' and codigo='P'");
    for (const auto& [hora, total] :
         {std::pair<THora, const char*>{{11, 0, 0}, "17"}, {{14, 0, 59}, "17"}, {{14, 1, 0}, "200"}}) {
        FixaRelogio(HojeDoTeste, hora);
        EXPECT_EQ(Gravado(Item(2), "total"), total);
    }
}

TEST_F(Estoque, PisAndCofinsFollowTheRuleAndAServiceTotalsItsRetentions) {
    Sql("delete from tribpiscofins");
    // For code 01 the rule of the item's company must win; rows with a blank company serve 03 and
    // 07, the codes used for entries. A valorpis counts per unit and beats the percentage: 3*0.105
    // = 0.315, stored as 0.32. An isento rule gives 0 despite its 1% rate.
    Sql("insert into tribpiscofins (empresa,codigo,isento,valorpis,aliquotapis,aliquotacofins,aliquotacofinsst) values "
        "('FILIAL','01','N',0,9,9,9),('MATRIZ','01','N',0,1.65,7.6,3),('','03','N',0.105,5,0,0),('','07','S',1,1,1,0)");
    Sql("update estoque set piscst='01',cofcst='01',piscstcompra='03',cofcstcompra='07',irrf=1.5,csll=1");
    const TSql colunas =
        "piscst,tipodecalculopis,pisvbc,pisppis,pisvaliqprod,pisvpis,tipodecalculocofins,cofvcofins,cofstvcofins";
    TItemMovimento item = Item(3);
    item.Tabela = "vendadet";
    EXPECT_EQ(Gravado(item, colunas), "01|Percentual|300|1,65|0|4,95|Percentual|22,8|9");
    item.Tipo = "2";
    EXPECT_EQ(Gravado(item, colunas), "03|Em Valor|0|0|0,105|0,32|Isento|0|null");

    InsereMovimento({.Tabela = "os", .Empresa = "MATRIZ", .Total = 99.99_rs, .Comissao = 1, .Numero = "OS-1"});
    InsereMovimento({.Tabela = "os", .Empresa = "FILIAL", .Numero = "OS-1"});
    Sql("insert into osdet (empresa,numero,tipo,codigo,total,pisvpis) values ('FILIAL','OS-1','0','S',500,5)");
    Sql("update estoque set codigo='S',irrf=90,csll=90 where empresa='FILIAL'");
    item = Item(1, "S");
    item.Total = 33.33_rs;
    // PIS adds up rounded lines, 3*0.55 = 1.65, whereas servir is 1.5% of 99.99 = 1.49985, cut to
    // 1.49. FILIAL's order has the same number and must not be touched.
    for (int i = 0; i < 3; ++i) GravaItemMovimento(item);
    EXPECT_EQ(Linha("select vlcomissao,servpis,servcofins,servir,servcsll from os where empresa='MATRIZ'"),
              "0,99|1,65|7,59|1,49|0,99");
    EXPECT_EQ(Linha("select servpis from os where empresa='FILIAL'"), "null");
}

TEST_F(Estoque, IcmsIsSharedOnlyForANonContributorOfAnotherState) {
    Sql("update empresa set siglaestado='BA'");
    // The fund takes 2% of 1000 = 20. SP's 18 less the line's 12 leaves 6%, or 60, of which 80%
    // goes to the destination, 48, and 12 to the sender. BA's own 17 must not be used.
    Sql("update estado set picmsinter=12,picmsinterpart=80,icmsvenda=if(codigo='SP',18,17),pfcpufdest=2");
    Sql("insert into cliente set fantasia='ACME',uf='SP',cgc='11444777000161'");
    for (const char* empresa : {"FILIAL", "MATRIZ"})
        InsereMovimento({.Tabela = "os", .Empresa = empresa, .Cliente = "ACME", .Numero = "OS-1"});
    Sql("insert into osdet set recno=1,empresa='MATRIZ',numero='OS-1',maquina='',tipo='0',total=1000,icms=12");
    Sql("insert into osdet set empresa='FILIAL',numero='OS-1',maquina='',tipo='0',vfcpufdest=7");
    // A valorbcicms replaces the total as the base: 2% of 100.25 = 2.005, stored as 2.01. Null,
    // unlike 0, marks an order with no sharing at all: the client is in the company's own state,
    // in whatever letter case, or has an inscricaoestadual.
    const std::pair<TSql, const char*> casos[] = {
        {"do 0", "20|48|12"},
        {"update estado set picmsinterpart=100", "20|60|0"},
        {"update osdet set valorbcicms=100.25", "2,01|4,81|1,2"},
        {"update osdet set icms=0", "0|0|0"},
        {"update osdet set useraltbasereg='S'", "0|0|0"},
        {"update cliente set uf='ba'", "null|null|null"},
        {"update cliente set inscricaoestadual='123'", "null|null|null"},
    };
    for (const auto& [mudanca, totais] : casos) {
        const TTransacao desfeita(TcDb->Rede);
        Sql(mudanca);
        CalculaPartilhaIcms("osdet", 1);
        EXPECT_EQ(Linha("select vfcpufdest,vicmsufdest,vicmsufremet from os where empresa='MATRIZ'"), totais)
            << mudanca;
    }
}

}  // namespace
}  // namespace torvic
