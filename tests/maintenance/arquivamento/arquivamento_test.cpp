/*
 * Moves rows between live tables and their archive twins and checks what left, what stayed and
 * what came back. Some tests drive the real window through Pede, with the dialog answers queued in
 * robo beforehand, while others hand a request built by DeMarco straight to Arquiva. The later
 * tests run the stock count and the data adjustment, whose balances and counters have to take
 * archived rows into account too. Results are mostly read back from the database as one string
 * through Linhas.
 */
#include "maintenance/arquivamento/arquivamento.h"

#include <gmock/gmock.h>

#include "common/estoque/saldos.h"
#include "common/sessao/listas.h"
#include "db/schema/declaracao.h"
#include "maintenance/arquivamento/historico.h"
#include "maintenance/contagem/ajustes.h"
#include "maintenance/contagem/contagem_estoque.h"
#include "platform/widgets/controles.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using enum TAssunto;
using enum TSentido;
using testing::ElementsAre;
using testing::IsEmpty;

// Rows are joined by a space and the columns of a row by '|', so two rows of two columns read
// "73|100 4|0". A query without rows gives an empty string.
QString Linhas(const TSql& consulta) {
    return TextosDasLinhas(TcDb->Rede.Consulta(consulta)).join(' ');
}

// Both end dates belong to the period. Company and reconciliation filter keep their defaults, and
// a test that needs them, or a longer period, changes the returned request before passing it on.
TPedidoDeArquivo DeMarco(TSentido sentido, TAssunto assunto, const QStringList& tipos = {}) {
    return {.Sentido = sentido, .Assunto = assunto, .Tipos = tipos, .Inicio = {2026, 3, 1}, .Fim = {2026, 3, 31}};
}

class Arquivamento : public TTesteComUsuario {
protected:
    // Of these titles just number 1 falls in March as a received one: 2 was paid in April and 3
    // has no payment date. The stock is emptied first so that P is its single line and the balance
    // queries return one row.
    Arquivamento() {
        Sql("insert into recpag (id_recpag,empresa,tipo,datapagamento,valorprevisto,id_arquivo,conciliado) values "
            "(1,'MATRIZ','4','2026-03-10',10.01,'NOTA','NÃO'),(2,'MATRIZ','4','2026-04-10',20,null,'SIM'),"
            "(3,'MATRIZ','2',null,30,null,'NÃO')");
        Sql("delete from estoque");
        Sql("insert into estoque (empresa,codigo,unidade) values ('MATRIZ','P','UND')");
    }
    // The count window stays open after MostraContagem returns, so it is closed here, before the
    // base class destructor runs.
    ~Arquivamento() override {
        if (auto* contagem = FormAberto<TFrmContagemEstoque>()) contagem->close();
    }

    /// Fills the window in and presses Siga. True when it has closed.
    static bool Pede(TSentido sentido, int pagina, const char* lista, const QString& tipo,
                     const QString& fim = "31032026") {
        TArquivamento form(sentido);
        Ativa(form);
        ControleDe<QTabWidget>(form)->setCurrentIndex(pagina);
        // The entry may also be "Apenas Conciliado", which is a filter and does not count as a
        // chosen type.
        ControleDe<TListaMarcavel>(form, lista)->Marca(tipo);
        Preenche(ControleDe(form, "Início"), "01032026");
        Preenche(ControleDe(form, "Fim"), fim);
        SalvaPng(form, QString("arquivamento%1").arg(pagina));
        // The dialogs come up during this click, so their answers must be in robo before Pede is
        // called. The form is local, which is why its visibility is read before returning.
        Clica(form, "Siga");
        return !form.isVisible();
    }

    // Inserts a header and one item under the same company, number, type and date. The date lies
    // inside the period of DeMarco and the item is of product P, so it also counts for the seeded
    // stock line. Table names are parameters, which lets a test write straight into the archive
    // tables.
    static void Documento(const char* cabecas, const char* itens, const char* numero, const char* tipo, int qtde = 1,
                          const char* unidade = "UND") {
        const TSql chave{"empresa='MATRIZ',numero=?,tipo=?,data='2026-03-10'", numero, tipo};
        Sql({"insert into ? set ?", Identificador(cabecas), chave});
        Sql({"insert into ? set ?,codigo='P',qtde=?,unidade=?,icms=0", Identificador(itens), chave, qtde, unidade});
    }

    TRobo robo;
};

// A round trip must restore the listed columns exactly, including a null id_arquivo. The mark in
// anexado is set after the snapshot and is not among those columns, because it is expected to be
// gone when the title returns.
TEST_F(Arquivamento, TitlesGoAndComeBackWithAllTheirValues) {
    const TSql todos = "select id_recpag,tipo,datapagamento,valorprevisto,id_arquivo from recpag order by id_recpag";
    const QString antes = Linhas(todos);
    Sql("update recpag set anexado='Z' where id_recpag=1");
    robo.Sim("do Ativo para o Histórico").Ok("Registros transferidos: 1");
    EXPECT_TRUE(Pede(Enviar, 0, "CkContas", "Contas Recebidas"));
    EXPECT_EQ(Linhas("select id_recpag from hstconta"), "1");
    EXPECT_EQ(LinhasDoLog("Arquivamento").size(), 2);

    robo.Sim("do Histórico para o Ativo").Ok("Registros transferidos: 1");
    EXPECT_TRUE(Pede(Trazer, 0, "CkContas", "Contas Recebidas"));
    EXPECT_EQ(Linhas(todos), antes);
    EXPECT_EQ(Linhas("select id_recpag from recpag where anexado='Z'"), "");
    EXPECT_EQ(Valor("select count(*) from hstconta"), "0");
}

// Apportioned rows follow their title and not their own date. Row 11 was paid in January but
// leaves with title 1, while row 13, paid in March, stays because title 3 is still open.
TEST_F(Arquivamento, AnApportionmentGoesWithItsTitle) {
    Sql("update recpag set tipolancamento='DISTRIBUIDOR',documentoauxiliar=concat('RTA-',id_recpag)");
    // Identified as the rows of an older workstation are: by their texts.
    Sql("insert into recpag (id_recpag,tipo,datapagamento,tipolancamento,documentoauxiliar) values "
        "(11,'4','2026-01-05','DISTRIBUIDO','RTA-1'),(13,'4','2026-03-05','DISTRIBUIDO','RTA-3')");
    Arquiva(DeMarco(Enviar, Contas, {"Contas Recebidas"}));
    EXPECT_EQ(Linhas("select id_recpag from hstconta order by 1"), "1 11");
    EXPECT_EQ(Arquiva(DeMarco(Trazer, Contas, {"Contas Recebidas"})).Registros, 2);
}

// Title 1 qualifies and takes 2 and 3 along, though neither is reconciled and 3 is dated April; 9
// follows through 3. Split DT-1 stays whole because part 5 is open, and DT-2 goes whole. Row 8 is
// unpaid and stays even though it originates from 1.
TEST_F(Arquivamento, AFamilyGoesAndComesWholeWhateverIsAskedOfItsRows) {
    Sql("delete from recpag");
    // A title with the rows of its difference, of which one was apportioned, and an excess still to be paid back; a
    // split of which a part is open, and one that was paid.
    Sql("insert into recpag (id_recpag,tipo,datapagamento,conciliado,id_titulo,id_origem,vinculo,documentoauxiliar) "
        "values "
        "(1,'4','2026-03-05','SIM',1,null,null,null),(2,'4','2026-03-05','NÃO',2,1,'D',null),"
        "(3,'3','2026-04-05','NÃO',3,1,'D',null),(4,'4','2026-03-05','SIM',4,null,null,'DT-1{M}'),"
        "(5,'2',null,'NÃO',5,null,null,'DT-1'),(6,'4','2026-03-05','SIM',6,null,null,'DT-2{M}'),"
        "(7,'4','2026-03-06','SIM',7,null,null,'DT-2'),(8,'1',null,'NÃO',8,1,'T',null),"
        "(9,'3','2026-04-05','SIM',9,3,'R',null)");
    TPedidoDeArquivo pedido = DeMarco(Enviar, Contas, {"Contas Recebidas"});
    pedido.ApenasConciliado = true;
    Arquiva(pedido);
    EXPECT_EQ(Linhas("select id_recpag from hstconta order by 1"), "1 2 3 6 7 9");
    // What is owed comes back whatever the period.
    Sql("insert into hstconta (id_recpag,tipo,id_titulo) values (10,'2',10)");
    // Row 10 has no payment date at all, and rows 3 and 9 are dated April, yet the March request
    // has to bring them back.
    Arquiva(DeMarco(Trazer, Contas, {"Contas Recebidas"}));
    EXPECT_EQ(Linhas("select id_recpag from recpag order by 1"), "1 2 3 4 5 6 7 8 9 10");
}

// Each queued answer matches one attempt, in order: an empty end date, an end date in 2025 before
// the start in 2026, no type ticked, and finally a "no" to the confirmation.
TEST_F(Arquivamento, NothingMovesOnASlipARefusalOrAFailure) {
    robo.Ok("a data Fim está Incorreta")
        .Ok("anterior à data Início")
        .Ok("Defina primeiro o tipo")
        .Nao("Posso Continuar");
    EXPECT_FALSE(Pede(Enviar, 0, "CkContas", "Contas Recebidas", ""));
    EXPECT_FALSE(Pede(Enviar, 0, "CkContas", "Contas Recebidas", "31032025"));
    EXPECT_FALSE(Pede(Enviar, 0, "CkContas", "Apenas Conciliado"));
    EXPECT_FALSE(Pede(Enviar, 0, "CkContas", "Contas Recebidas"));

    Documento("venda", "vendadet", "VN-1", "1");
    // Documento inserts a quantity of 1 by default, so this constraint makes the archive refuse
    // the item. Header and item must then both still be in the live tables, and the last check of
    // this test shows that no header was left behind in movihst.
    Sql("alter table dethst add constraint recusa check (qtde<>1)");
    robo.Sim().Ok("recusa");
    EXPECT_FALSE(Pede(Enviar, 1, "CkMovimento", "Venda"));
    EXPECT_EQ(Linhas("select numero from venda union all select numero from vendadet"), "VN-1 VN-1");

    DefineDireito("utilitarioarquivar", false);
    robo.Ok();
    EXPECT_FALSE(Pede(Enviar, 0, "CkContas", "Contas Recebidas"));
    EXPECT_EQ(Valor("select (select count(*) from hstconta)+(select count(*) from movihst)"), "0");
}

// The cases run in order on the same data, and the ones that bring rows back rely on the earlier
// ones that sent them. A reordered table would therefore change the expected results.
TEST_F(Arquivamento, EachSubjectTakesItsOwnRows) {
    for (const char* tabela : {"radiog", "radiogdt", "segunda", "terca"}) GaranteTabela(tabela);
    // The Danfe case reads danfehst afterwards, so archiving has to create a missing archive
    // table. With quarta and fotorad absent, their subjects must still go through.
    Sql("drop table if exists danfehst,quarta,fotorad");
    Sql("insert into caixa (empresa,dataemissao) values ('MATRIZ','2026-03-31'),('FILIAL','2026-03-31')");
    Sql("insert into segunda (data) values ('2026-03-02 00:00:00'),('2026-04-06 00:00:00')");
    // The last second of 31 March must still be inside the period, so the end date has to cover
    // its whole day.
    Sql("insert into terca (data) values ('2026-03-31 23:59:59')");
    // Treatment A is concluded and moves with its detail row; B has no conclusion date and stays,
    // although both start on the same day.
    Sql("insert into radiog (numero,tipo,data,conclusao) values "
        "('A','2','2026-03-02','2026-03-09'),('B','2','2026-03-02',null)");
    Sql("insert into radiogdt (numero) values ('A'),('B')");
    // The twenty blanks put the two digits at positions 21 and 22. The row with 65 is taken and
    // the one with 55 stays.
    Sql("insert into danfe (danfe,datahora) values "
        "(concat(space(20),'65'),'2026-03-01'),(concat(space(20),'55'),'2026-03-01')");
    Documento("os", "osdet", "OS-1", "0");
    Documento("os", "osdet", "OC-1", "C");
    // This item differs from its header in type and is dated 2020, yet it must leave with order
    // OS-1 and return with its decimal value intact.
    Sql("insert into osdet (empresa,numero,tipo,data,vissqn) values ('MATRIZ','OS-1','R','2020-01-01',1.25)");
    // Another company's of the same number, which stays.
    Sql("insert into os (empresa,numero,tipo,data) values ('FILIAL','OS-1','0','2026-04-01')");
    Sql("insert into osdet (empresa,numero,tipo) values ('FILIAL','OS-1','0')");

    TPedidoDeArquivo daFilial = DeMarco(Enviar, Caixa);
    daFilial.Empresa = "FILIAL";
    TPedidoDeArquivo conciliados = DeMarco(Enviar, Contas, {"Contas Recebidas"});
    conciliados.ApenasConciliado = true;
    // Title 2 was paid in April, so the period is extended to reach it. Title 1 is then in range
    // as well, but is not reconciled and stays.
    conciliados.Fim = {2026, 12, 31};
    // After the agenda is sent, days 2 and 31 are archived and 6 April stays in segunda. Bringing
    // it back must return each day to its own weekday table; the minus sign marks the rows of
    // terca, giving "-31 2 6".
    const std::tuple<TPedidoDeArquivo, TSql, const char*> casos[] = {
        {daFilial, "select empresa from caixahst", "FILIAL"},
        {conciliados, "select id_recpag from hstconta", "2"},
        {DeMarco(Enviar, Agenda), "select day(data) from agnhst", "2 31"},
        {DeMarco(Trazer, Agenda), "select day(data) from segunda union all select -day(data) from terca order by 1",
         "-31 2 6"},
        {DeMarco(Enviar, Tratamentos, {"Tratamentos"}),
         "select numero from radioghst union all select numero from radiogdthst", "A A"},
        {DeMarco(Enviar, Danfe), "select trim(danfe) from danfehst", "65"},
        {DeMarco(Enviar, Movimento, {"Ordem de Serviço", "Nota Cancelada"}),
         "select numero from os union all select numero from osdet order by 1", "OC-1 OC-1 OS-1 OS-1"},
        {DeMarco(Trazer, Movimento, {"Ordem de Serviço"}), "select vissqn from osdet where tipo='R'", "1,25"},
    };
    for (const auto& [pedido, consulta, esperado] : casos) {
        Arquiva(pedido);
        EXPECT_EQ(Linhas(consulta), esperado) << consulta;
    }
}

// Row 4 belongs to a company ANA may not see and row 5 to another operator, so of the March titles
// only 1 moves. The visible companies are rebuilt after the inserts because they depend on them.
TEST_F(Arquivamento, NoCompanyMeansAllThatTheUserMaySee) {
    Sql("insert into empresa (descricao) values ('FILIAL')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    Sql("update recpag set operador='ANA'");
    Sql("insert into recpag (id_recpag,empresa,tipo,datapagamento,operador) values "
        "(4,'FILIAL','4','2026-03-10','ANA'),(5,'MATRIZ','4','2026-03-10','BRUNO')");
    DefineDireito("cprverusuariologado", false);
    Arquiva(DeMarco(Enviar, Contas, {"Contas Recebidas"}));
    EXPECT_EQ(Linhas("select id_recpag from hstconta"), "1");
}

TEST_F(Arquivamento, RawMaterialStillPointsAtItsProductWhenItComesBack) {
    Sql("insert into producao (empresa,numero,tipo,data) values ('MATRIZ','OP-1','Z','2026-03-10')");
    Sql("insert into produtos (recno,empresa,numero,codigo) values (7,'MATRIZ','OP-1','A'),(9,'MATRIZ','OP-1','B')");
    // The materials are inserted in the opposite order to their products, so pairing them by
    // position would give MA to B. One has no company, yet all four rows, two products and two
    // materials, must move.
    Sql("insert into matprima (id_produto,empresa,numero,codigo) values (9,'MATRIZ','OP-1','MB'),(7,null,'OP-1','MA')");
    EXPECT_EQ(Arquiva(DeMarco(Enviar, Producao)).Itens, 4);
    Arquiva(DeMarco(Trazer, Producao));
    EXPECT_EQ(ContagemEstoqueAntiga(), 0);
    EXPECT_EQ(Linhas("select m.codigo,p.codigo from matprima m join produtos p on p.recno=m.id_produto order by 1"),
              "MA|A MB|B");
}

// With a box worth 12 units, the balance is 100 - 3 - 2 * 12 = 73; the 5 of OR-1 do not count.
// Once the purchase is archived its 100 moves into the historical balance and the total stays at
// 73.
TEST_F(Arquivamento, ArchivingAPurchaseKeepsTheBalance) {
    Sql("delete from unidade");
    Sql("insert into unidade (descricao,unidade,relacao) values ('CX','UND',12)");
    Documento("venda", "vendadet", "CP-1", "2", 100);
    Documento("venda", "vendadet", "VN-1", "1", 3);
    Documento("venda", "vendadet", "VN-2", "1", 2, "CX");
    Documento("os", "osdet", "OR-1", "3", 5);
    const TSql saldos = "select saldo,saldohistorico from estoque order by recno";
    EXPECT_TRUE(TFrmContagemEstoque::MostraContagem(TTipoContagem::Curta));
    EXPECT_EQ(Linhas(saldos), "73|0");

    robo.Sim().Ok("Registros transferidos: 1 (itens: 1)");
    Pede(Enviar, 1, "CkMovimento", "Compra");
    EXPECT_EQ(Linhas(saldos), "73|100");
    // The window opened by MostraContagem must still exist here, since the pointer is dereferenced
    // without a check.
    TFrmContagemEstoque& contagem = *FormAberto<TFrmContagemEstoque>();
    SalvaPng(contagem, "contagem");
    EXPECT_TRUE(TextoDaJanela(contagem).contains("contagem concluída com sucesso"));

    Sql("insert into estoque (empresa,codigo,unidade) values ('MATRIZ','N','UND')");
    Sql("insert into vendadet set empresa='MATRIZ',codigo='N',unidade='UND',tipo='2',qtde=4,data=curdate()");
    ContagemSaldo();
    EXPECT_EQ(Linhas(saldos), "73|100 4|0");
    Tecla(contagem, Qt::ALT | Qt::Key_S);  // the short run, which leaves that headless line alone
    EXPECT_EQ(Linhas(saldos), "73|100 4|0");
}

class Contagem : public Arquivamento {
protected:
    // Returns the names of the steps that failed, so an empty list means that the whole adjustment
    // went through. The progress texts are discarded.
    static QStringList Ajusta() {
        return AjustarDados([](const QString&) {});
    }
};

// The general sales counter becomes 10, the highest number of either company, while the company's
// own becomes 9, found in the archive. Purchases drop from 50 to 0 as none exist, but production
// keeps its 50. The electronic invoice counter is left at 50 until the switch is turned off, and
// then follows invoice 12.
TEST_F(Contagem, CountersFollowTheHighestNumberActiveOrArchived) {
    Sql("update contador set venda=50,compra=50,producao=50,numnotafiscaleletronica=50");
    Sql("update empresa set numerocompra=50,numerodav=50");
    Documento("venda", "vendadet", "VN-00000007/26", "1");
    Documento("movihst", "dethst", "VN-00000009/26", "1");
    Documento("os", "osdet", "OS-00000002/26", "0");
    Documento("os", "osdet", "ZC-00000044/26", "C");
    Sql("insert into venda (empresa,numero,tipo) values ('FILIAL','VN-00000010/26','1')");
    Sql("insert into atendcli (numero) values ('AT-00000003/a0')");
    Sql("insert into concluid (numero) values ('AT-00000004/a0')");
    Sql("insert into transito (empresa,numero) values ('MATRIZ','PV0000000045')");
    Sql("insert into danfe (notafiscal,autorizacao,ambiente) values ('00000012','Autorizado','Produção')");
    EXPECT_THAT(Ajusta(), IsEmpty());
    EXPECT_EQ(
        Linhas(
            "select venda,compra,os,orcamentocancelado,producao,quilar,prevenda,numnotafiscaleletronica from contador"),
        "10|0|2|44|50|4|45|50");
    EXPECT_EQ(Linhas("select numerovenda,numerocompra,numerodav,numeroprevenda from empresa"), "9|0|50|45");
    DefineInterruptor("naocontarnumeracaonfenfce", false);
    EXPECT_THAT(Ajusta(), IsEmpty());
    EXPECT_EQ(Valor("select numnotafiscaleletronica from contador"), "12");
}

TEST_F(Contagem, RepairsLinesListsAndActivitiesAndGoesOnAfterAFailedStep) {
    Sql("insert into venda (empresa,numero,tipo,data) values ('FILIAL','VN-1','3','2024-01-05')");
    Documento("venda", "vendadet", "VN-1", "6");
    Documento("venda", "vendadet", "PD-1", "6");
    // The lines lose their date and get a wrong type. VN-1 must come back as type 1, although its
    // header was inserted with 6, and take day 10 from its own company's header, not day 5 from
    // FILIAL. Type X is kept.
    Sql("update vendadet set tipo='2',data=null");
    Sql("insert into vendadet (empresa,numero,tipo) values ('MATRIZ','VN-1','X')");
    Sql("update estoque set grupo='FERRO'");
    Sql("update vendedor set setor='',tipo='D''ARTE'");
    Sql("insert into atendcli (numero,responsavel,setor) values ('AT-1','ANA','VENDAS')");
    // AT-2 has no activity and is not checked, so it is removed. AT-1 has its activity and AT-3 is
    // checked, so both stay.
    Sql("insert into andamat (numero,checado) values ('AT-1',null),('AT-2',null),('AT-3','1')");
    Sql("alter table contador drop tef");
    // Without the tef column the numbering step fails, but the later steps must still run. The
    // second pass must give the same outcome, with FERRO listed once.
    for (int vez = 0; vez < 2; ++vez) EXPECT_THAT(Ajusta(), ElementsAre("Verificando numeração"));
    EXPECT_EQ(Linhas("select tipo,day(data) from vendadet order by recno"), "1|10 6|10 X|10");
    EXPECT_EQ(Linhas("select descricao from grupo where descricao='FERRO' union all "
                     "select descricao from funcao where descricao like 'D_ARTE'"),
              "FERRO");
    EXPECT_EQ(Linhas("select setor from atendcli union all select numero from andamat"), "VENDAS AT-1 AT-3");
}

// The company changes only where it is empty or equals the old sector: AT-2 goes from Caixa/Caixa
// to Vendas/Vendas, while AT-1 keeps MATRIZ.
TEST_F(Contagem, AnActivityFollowsItsResponsiblesSectorAndIsBilledByTheSameCompany) {
    Sql("update vendedor set setor='Vendas' where apelido='ANA'");
    Sql("insert into atendcli (numero,responsavel,setor,empresa) values ('AT-1','ANA','Caixa','MATRIZ'),"
        "('AT-2','ANA','Caixa','Caixa'),('AT-3','ANA',null,null)");
    EXPECT_THAT(Ajusta(), IsEmpty());
    EXPECT_EQ(Linhas("select concat(setor,'/',empresa) from atendcli order by numero"),
              "Vendas/MATRIZ Vendas/Vendas Vendas/Vendas");
}

// The unnumbered line is announced, logged and dropped, whereas the archived item of OS-1 survives
// because its header is still live, even with oshst missing. Serial 1 was sold, so just 2 remains.
TEST_F(Contagem, TheFullRunDropsLostLinesAndRebuildsSerialsAndTanks) {
    Documento("venda", "vendadet", "", "1");
    Documento("venda", "vendadet", "CP-1", "2", 5);
    Documento("os", "osdethst", "OS-1", "3");
    Sql("drop table oshst");
    Sql("insert into seriecp (empresa,codigo,codigobarra,numero) values "
        "('MATRIZ','P','1','CP-1'),('MATRIZ','P','2','CP-1')");
    Sql("insert into serievn (empresa,codigo,codigobarra) values ('MATRIZ','P','1')");
    // FILIAL has a tank of the same name, and a sale of the same number.
    Sql("insert into tanque (empresa,nome,codigo,ocupacao) values ('FILIAL','T1','P',7),('MATRIZ','T1','P',7)");
    Sql("insert into moviment (empresa,numero,tipo,descontototal) values ('FILIAL','1','2',0),('MATRIZ','1','2',10),"
        "('MATRIZ','2','1',0)");
    Sql("insert into movdet (empresa,numero,tanque,tipo,totallitros,total) values ('FILIAL','1','T1','2',50,500),"
        "('MATRIZ','1','T1','2',100,300),"
        "('MATRIZ','2','T1','1',30,120)");
    robo.Ok("Qtde=1 !!!");
    EXPECT_TRUE(TFrmContagemEstoque::MostraContagem(TTipoContagem::Completa));
    EXPECT_EQ(
        LinhasDoLog("Fragmento").filter("Cod:P  Empresa:MATRIZ   Numero:  Qtde:1  Valor Unitario:0,000000").size(), 1);
    EXPECT_EQ(Linhas("select numero from vendadet union all select numero from osdethst"), "CP-1 OS-1");
    EXPECT_EQ(Linhas("select codigobarra,numero from serie"), "2|CP-1");
    // The stock is 5 bought plus the 70 left in MATRIZ's tank (100 in, 30 out). The total of 290
    // is 300 less the discount of 10.
    EXPECT_EQ(Linhas("select saldo from estoque union all select total from moviment"), "75 500 290 120");
    EXPECT_EQ(Linhas("select ocupacao from tanque order by empresa"), "50 70");
}

}  // namespace
}  // namespace torvic
