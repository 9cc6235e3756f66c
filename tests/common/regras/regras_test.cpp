/*
 * Exercises rules shared by many forms against a test database: the debt of a client, payment
 * forms and their fees, dollar rates, the conversion of prospects, repairs of derived data and the
 * copying of rows. The tests plant rows with Sql, call the rule and compare its result or the rows
 * it left, which Linhas joins into one text. Dialogs are announced to TRobo beforehand, in the
 * order in which they must appear. Dates count from HojeDoTeste, which is 15 March 2024, so
 * expected days and interest stay fixed.
 */
#include <QImage>

#include "common/clientes/clientes.h"
#include "common/imagens/jpeg.h"
#include "common/pessoal/pessoal.h"
#include "common/tabelas/integridade.h"
#include "common/tabelas/registros.h"
#include "common/titulos/valores.h"
#include "core/estado/configuracoes.h"
#include "platform/dataset/dataset.h"
#include "platform/system/arquivos/pasta.h"
#include "support/consultas.h"
#include "support/robo.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using Rotinas = TTesteComUsuario;

/// "a|b; c|d"
QString Linhas(const TSql& sql, TConexao& conexao = TcDb->Rede) {
    return TextosDasLinhas(conexao.Consulta(sql)).join("; ");
}

// The text shows the plain debt in square brackets and the debt with charges in round ones. The
// titles of type 8 and type 2 make 150, and the one of type 4 adds nothing. Only the 100 that is
// ten days late bears charges.
TEST_F(Rotinas, AClientsDebtCarriesFineAndInterestAfterTheDaysOfGrace) {
    Configuracoes.MultaAtraso = 10;
    Configuracoes.JurosMora = 1;
    Sql("insert into cliente (fantasia) values ('JOSE')");
    Sql("insert into formapag (descricao,debitarlimitecreditocliente) values ('FIADO','S'),('VALE','N')");
    Sql(
        {"insert into recpag (cliente,tipo,valorprevisto,datavencimento,formapagamento) values "
         "('JOSE','8',100,?,'FIADO'),('JOSE','2',50,?,'FIADO'),('JOSE','4',7,?,'FIADO')",
         HojeDoTeste - 10, HojeDoTeste + 1, HojeDoTeste});
    // Each row changes only the columns it names, so multa=2 and juros=0.15 last into the fourth
    // case. Zero takes the general settings: 10% fine and 1% a day for ten days add 20. Minus one
    // means no charge. With 11 days of grace nothing is due yet; with 10, the fine of 2 and
    // interest of 1.5 give 153.5, counted from the due date.
    const struct {
        TSql Ficha;
        const char* Saldo;
    } casos[] = {
        {"multa=0,juros=0", "[150](170)"},
        {"multa=-1,juros=-1", "[150](150)"},
        {"multa=2,juros=0.15,diasjuros=11", "[150](150)"},
        {"diasjuros=10", "[150](153,5)"},
        {"juros=0.1,diasjuros=0", "[150](153)"},
    };
    for (const auto& caso : casos) {
        Sql({"update cliente set ? where fantasia='JOSE'", caso.Ficha});
        EXPECT_EQ(SaldoDevedorCliente("JOSE", {}, HojeDoTeste).Texto(), caso.Saldo) << caso.Ficha;
    }
    // Without a credit limit there is no figure at all, which differs from a credit of zero.
    EXPECT_EQ(SaldoDevedorCliente("JOSE", {}, HojeDoTeste).CreditoDisponivel(), std::nullopt);
    EXPECT_EQ(SaldoDevedorCliente("NINGUEM", {}, HojeDoTeste).Texto(), "[0](0)");

    // VALE does not draw on the credit limit. Its 30 raises the debt to 183, but the credit left
    // is 200 - 153 = 47.
    Sql("insert into recpag (cliente,tipo,valorprevisto,formapagamento) values ('JOSE','2',30,'VALE')");
    EXPECT_EQ(SaldoDevedorCliente("JOSE", {}, HojeDoTeste).Texto(), "[180](183)");
    Sql("update cliente set limitecredito=200");
    EXPECT_EQ(SaldoDevedorCliente("JOSE", {}, HojeDoTeste).CreditoDisponivel(), 47_rs);

    // The entry that was overspent, 5 less 9, does not reduce the other, so 10 - 2.5 remains.
    // Spaces around the name are ignored.
    Sql("insert into clientefidelidade (fantasia,valorbonus,valorutilizado) values ('JOSE',10,2.5),('JOSE',5,9)");
    EXPECT_EQ(SaldoFidelidade(" JOSE "), 7.5_rs);
}

TEST_F(Rotinas, EachOfTwoCompaniesClientsOfOneNameOwesHisOwnTitles) {
    Sql("insert into cliente (empresa,fantasia,limitecredito,multa,juros) values ('MATRIZ','JOSE',0,-1,-1),"
        "('FILIAL','JOSE',500,10,-1)");
    Sql("insert into formapag (empresa,descricao,debitarlimitecreditocliente) values ('MATRIZ','FIADO','N'),"
        "('FILIAL','FIADO','S')");
    // LOJA has no client of this name, so its title of 5 falls to the older JOSE, that of MATRIZ,
    // who then owes 105. He pays no charges because his multa and juros are -1.
    for (const auto& [empresa, valor] : {std::pair{"MATRIZ", 100}, {"FILIAL", 30}, {"LOJA", 5}}) {
        Sql(
            {"insert into recpag (empresa,cliente,tipo,valorprevisto,datavencimento,formapagamento) values "
             "(?,'JOSE','2',?,?,'FIADO')",
             empresa, valor, HojeDoTeste - 10});
    }
    EXPECT_EQ(SaldoDevedorCliente("JOSE", "Filial", HojeDoTeste).Texto(), "[30](33)");
    // The limit of 500 less the 33 that include the 10% fine. The FIADO of FILIAL draws on the
    // limit, though that of MATRIZ does not.
    EXPECT_EQ(SaldoDevedorCliente("JOSE", "FILIAL", HojeDoTeste).CreditoDisponivel(), 467_rs);
    for (const char* empresa : {"MATRIZ", "LOJA", ""})
        EXPECT_EQ(SaldoDevedorCliente("JOSE", empresa, HojeDoTeste).Texto(), "[105](105)") << "the older one";
}

TEST_F(Rotinas, APaymentFormMustBeActiveAndAllowedForSales) {
    // A null ativo counts as inactive, as form B shows.
    Sql("insert into formapag (descricao,ativo,usarvenda) values ('A','S','S'),('B',null,'S'),('C','S','N')");
    TRobo robo;
    robo.Ok("[ B ] definida como inativa").Ok("[ C ] definida como não pode ser usado").Ok("[ D ] não encontrada");
    EXPECT_TRUE(ValidaFormaPagamento("A", "MATRIZ"));
    for (const char* forma : {"B", "C", "D"}) EXPECT_FALSE(ValidaFormaPagamento(forma, "MATRIZ"));
}

TEST_F(Rotinas, AProspectBecomesAClientOnlyWhenCompleteAndNew) {
    // The existing client has id 40, so the converted one must get 41. Its CNPJ is stored without
    // punctuation, yet must match the punctuated one given to the prospect below.
    Sql("update cliente set id_cliente=40,cgc='11222333000181'");
    Sql("insert into clipot (fantasia,cpf,nascimento,historico) values ('D''AVILA','isento','1990-05-04',x'e7e36f')");
    // The dataset is opened anew at each attempt, so that it sees what the test has changed in
    // clipot since the last one.
    const auto converte = [] {
        TDataset prospecto;
        prospecto.Abre(TcDb->Rede, TSelecao{.Tabela = "clipot"});
        return ConverteClientePotencial(prospecto.Atual());
    };
    for (const char* nome : {"clientecpfobriga", "clientebairroobriga", "clienteinscricaoestadualobriga"})
        DefineInterruptor(nome);
    TRobo robo;
    // One call reports all three gaps instead of stopping at the first. A CPF of "isento" counts
    // as blank, and the demand falls away once the prospect has a CNPJ.
    robo.Ok("ANA, CPF não pode ficar em Branco").Ok("empresa não pode ficar em branco").Ok("Bairro não pode");
    EXPECT_FALSE(converte());

    Sql("update clipot set empresa='MATRIZ',bairro='CENTRO',inscricaoestadual='1',cgc='11.222.333/0001-81'");
    robo.Ok("ANA, [11.222.333/0001-81] já cadastrado em cliente !!!");
    EXPECT_FALSE(converte());

    DefineInterruptor("clientepermitecnpjigual");
    EXPECT_TRUE(converte());
    EXPECT_EQ(Linhas("select fantasia,ativo,clientedesde,nascimento,bairro,historico from cliente where id_cliente=41"),
              "D'AVILA|S|15/03/2024|04/05/1990|CENTRO|ção");
    EXPECT_EQ(LinhasDoLog("Cenversão").filter("AVILA] em Cliente Definitivo.").size(), 1);

    // The switch allows only a repeated CNPJ; a repeated name is still refused.
    Sql("insert into clipot (fantasia,empresa,bairro,cpf) values ('D''AVILA','MATRIZ','CENTRO','1')");
    robo.Ok("[D'AVILA] já cadastrado");
    EXPECT_FALSE(converte());
}

// A rate of zero and a missing day each show a message and give 1, so that a multiplication leaves
// the amount as it is. With converterdolar on, the result is 1 even for a day that has a rate, and
// no dialog appears.
TEST_F(Rotinas, TheDollarRateFallsBackToOne) {
    Sql("insert into dolar (data,valor) values ('2024-03-01',4.9732),('2024-03-02',0)");
    TRobo robo;
    robo.Ok("data sem valor do dolar na tabela").Ok("data [03/03/2024] não encontrada na tabela");
    EXPECT_EQ(CotacaoDolar({2024, 3, 1}, true), 4.9732_rs);
    EXPECT_EQ(CotacaoDolar({2024, 3, 2}, true), 1);
    EXPECT_EQ(CotacaoDolar({2024, 3, 3}, true), 1);
    DefineInterruptor("converterdolar");
    EXPECT_EQ(CotacaoDolar({2024, 3, 1}, true), 1);
}

TEST_F(Rotinas, DollarsAreConvertedAtTheLatestRateUpToTheDay) {
    Sql("insert into dolar (data,valor) values ('2024-03-01',4),('2024-03-05',5),('2024-03-09',8)");
    // The rate of the 5th applies, as that of the 9th lies ahead: 100 / 5 = 20. Before the first
    // rate the result is 0, not an error.
    EXPECT_EQ(ConverteDolar({2024, 3, 7}, 100), 20);
    EXPECT_EQ(ConverteDolar({2024, 2, 1}, 100), 0);
}

TEST_F(Rotinas, AFormsFeeIsTheCompanysOwnElseThatOfTheSharedForm) {
    Sql("insert into formapag (empresa,descricao,administracao) values ('FILIAL','CARTAO',5),('','CARTAO',3)");
    EXPECT_EQ(TaxaDaForma("CARTAO", "FILIAL"), 5);
    EXPECT_EQ(TaxaDaForma("CARTAO", "MATRIZ"), 3);
    Sql("update formapag set ativo='N' where descricao='CARTAO' and empresa='FILIAL'");
    EXPECT_EQ(TaxaDaForma("CARTAO", "FILIAL"), 3) << "the lists offer the shared one now";
    // With both forms inactive, the company's own comes first again.
    Sql("update formapag set ativo='N' where descricao='CARTAO'");
    EXPECT_EQ(TaxaDaForma("CARTAO", "FILIAL"), 5);
}

// Where valorcomtaxa is filled, the amount is scaled by it over valorprevisto: 20 * 50 / 40 = 25.
// Otherwise the rate of the form applies, 96 / 0.96 = 100, but only if valorprevisto shows that
// the fee was taken off. An expected 50 or 100 against an original 100 is not 96% of it, so those
// amounts stay unchanged.
TEST_F(Rotinas, TheFeeIsAddedBackWhereItWasTakenOff) {
    Sql("insert into formapag (descricao,administracao) values ('COM TAXA',4),('SEM TAXA',0)");
    const struct {
        TMoeda Original, ComTaxa, Previsto, Pago, Valor, Cheio;
    } casos[] = {
        {100, 0, 96, 0, 96, 100}, {100, 0, 96, 96, 96, 100},    {100, 0, 96, 48, 48, 50}, {0, 0, 96, 0, 96, 100},
        {100, 0, 50, 0, 50, 50},  {100, 0, 100, 110, 110, 110}, {100, 50, 47, 0, 47, 50}, {100, 50, 40, 20, 20, 25},
    };
    for (qint64 recno = 1; const auto& [original, comTaxa, previsto, pago, valor, cheio] : casos) {
        Sql({"insert into recpag (recno,valororiginal,valorcomtaxa,valorprevisto,valorreal) values (?,?,?,?,?)", recno,
             original, comTaxa, previsto, pago});
        EXPECT_EQ(ValorComTaxaAdministracao("COM TAXA", recno++, valor), cheio);
    }
    EXPECT_EQ(ValorComTaxaAdministracao("SEM TAXA", 1, 96), 96);
    // The client paid it, though the operator no longer takes a fee.
    Sql("update formapag set administracao=0");
    // Title 7 still gives 50, because its own valorcomtaxa of 50 against 47 decides and not the
    // present rate of the form.
    EXPECT_EQ(ValorComTaxaAdministracao("COM TAXA", 7, 47), 50);
}

TEST_F(Rotinas, DerivedDataIsRepairedFromTheOrders) {
    Sql("insert into os (empresa,numero,tipo,cliente) values ('MATRIZ','OS-00000001/a0','0','CERTO')");
    Sql("insert into recpag (empresa,documento,cliente) values "
        "('MATRIZ','OS-00000001/a0-2','X'),('OUTRA','OS-00000001/a0','Y')");
    // The second run must find nothing left to repair, so the log holds a single line. The
    // instalment suffix -2 still leads to the order, while the same number in OUTRA is another
    // document.
    IntegridadeFinanceiro();
    IntegridadeFinanceiro();
    EXPECT_EQ(Linhas("select cliente from recpag order by recno"), "CERTO; Y");
    EXPECT_EQ(LinhasDoLog("Integridade Financeiro").filter("MATRIZ OS-00000001/a0").size(), 1);

    Sql("insert into estoque (empresa,codigo,reservado) values ('F','A',9),('F','B',9),('F','C',9),('G','A',9)");
    Sql("insert into venda (empresa,numero,data,pedidofim) values "
        "('F','R2','2024-03-01','2024-03-02'),('G','R1','2024-03-01','2024-03-02')");
    // Only lines of type H reserve stock, so A gets 2 + 3 = 5 without the 50. C counts with
    // converte 0 because its order R2 has a pedidofim in the same company. B does not, as the R1
    // that has one belongs to G.
    Sql("insert into vendadet (empresa,numero,codigo,tipo,converte,qtde) values "
        "('F','R1','A','H','1',2),('F','R1','A','H','1',3),('F','R1','A','0','1',50),('F','R1','B','H','0',4),('F','R2'"
        ",'C','H','0',6)");
    RecalculaReserva();
    EXPECT_EQ(Linhas("select reservado from estoque where empresa in ('F','G') order by recno"), "5; 0; 6; 0");
}

TEST_F(Rotinas, TheSellerListHoldsActiveResellersThenStaff) {
    Sql("insert into revenda (id_revenda,nome,empresa) values (7,'LOJA "
        "AZUL','MATRIZ'),(8,'','MATRIZ'),(9,'LONGE','OUTRA')");
    Sql("update vendedor set demissao='2020-01-01' where apelido<>'ANA'");
    // The second call must replace what the first one put into ventpa0, not add to it. The
    // reseller without a name and the one of OUTRA stay out.
    MontaTabelaVendedores();
    MontaTabelaVendedores({"empresa=?", "MATRIZ"});
    EXPECT_EQ(Linhas("select id,nome from ventpa0 order by recno", TcDb->Tmp), "7|Loja Azul; 3|Ana Souza");
}

TEST_F(Rotinas, TheTimeSheetGainsExpectedTimesAndKeepsItsPunches) {
    // The 11th is a Monday and the 12th a Tuesday, each with its own expected time. The 10:00
    // already stored for Tuesday wins over the 09:00 of the register. For Otávio the end lies
    // before the start, and the first day is still created.
    Sql("update vendedor set registrapontoeletronico='S',segentradaturnoum='08:00',terentradaturnoum='09:00' where "
        "apelido='ANA'");
    Sql("insert into ponto (usuario,data,entradaturnoum,entradaprevistaturnoum) values "
        "('ANA','2024-03-11','08:07',null),('ANA','2024-03-12',null,'10:00')");
    MontaArquivoPonto("ANA", {2024, 3, 10}, {2024, 3, 12}, true);
    MontaArquivoPonto("Otávio", {2024, 3, 11}, {2024, 3, 1});
    EXPECT_EQ(Linhas("select usuario,day(data),entradaprevistaturnoum,entradaturnoum from ponto order by 1,2"),
              "ANA|10|00:00:00|; ANA|11|08:00:00|08:07:00; ANA|12|10:00:00|; Otávio|11||");
}

TEST_F(Rotinas, RowsAreCopiedByWholeColumnNamesWithTheirTypes) {
    Sql("create table a (recno int auto_increment primary key,id int,idc_perfil int,nome varchar(9),quando "
        "datetime,valor double,so_a int)");
    Sql("create table b (recno int auto_increment primary key,valor double,quando datetime,Nome varchar(9),idc_perfil "
        "int,id int)");
    Sql("insert into a values (10,1,5,'um','2024-03-15 09:05:30',1000.5,0),(20,2,6,'dois',null,2.25,0)");
    // Names match whole and without regard to case, the key recno is left out, and the list comes
    // sorted rather than in table order.
    EXPECT_EQ(CamposComuns("b", "a", TcDb->Rede, TcDb->Rede).join(','), "id,idc_perfil,nome,quando,valor");

    TDataset origem;
    origem.Abre(TcDb->Rede, TSelecao{.Tabela = "a", .Ordem = "recno"});
    EXPECT_EQ(SomaCampoDataset(origem, "valor"), 1002.75_rs);
    EXPECT_EQ(SomaCampoDataset(
                  origem, "valor", [](const TRegistro& linha) { return linha["id"] == 2; }, true),
              2.25_rs);

    // The sums above must leave the dataset on its first row, which is the one copied here. The
    // result is the recno of the last row written: 1, then 3 after two more. The values of
    // idc_perfil are not carried over, though both tables have the column.
    EXPECT_EQ(DuplicaRegistro(origem, TcDb->Rede, "b", TModoCopia::Atual, {{"NOME", "clone"}}), 1);
    EXPECT_EQ(DuplicaRegistro(origem, TcDb->Rede, "b", TModoCopia::Todos), 3);
    EXPECT_EQ(Linhas("select id,idc_perfil,nome,quando,valor from b order by recno"),
              "1||clone|15/03/2024 09:05:30|1000,5; 1||um|15/03/2024 09:05:30|1000,5; 2||dois||2,25");

    Sql("insert into b (recno) values (20)");
    // With its keys, row 10 would fit and row 20 collides. Afterwards only the planted 20 is
    // there, so the copy goes in whole or not at all.
    EXPECT_THROW(DuplicaRegistro(origem, TcDb->Rede, "b", TModoCopia::TodosComChaves), TErroSql);
    EXPECT_EQ(Linhas("select recno from b where recno>3"), "20");
}

// Whatever identifies the client is renewed: the id follows 40, the person is another one, the
// name is a text to be replaced and the date is today. The city is copied.
TEST_F(Rotinas, AClonedClientGetsItsOwnIdAndName) {
    Sql("update cliente set id_cliente=40,id_pessoa=7,cidade='ILHEUS',clientedesde='2001-01-01'");
    TDataset cliente;
    cliente.Abre(TcDb->Rede, TSelecao{.Tabela = "cliente"});
    const qint64 recno = DuplicaRegistro(cliente, TcDb->Rede, "cliente", TModoCopia::Clone);
    EXPECT_EQ(Linhas({"select id_cliente,id_pessoa<>7,fantasia,clientedesde,cidade from cliente where recno=?", recno}),
              "41|1|CLONE ALTERE AQUI O NOME FANTASIA|15/03/2024|ILHEUS");
}

TEST(ListaDeTextos, TheSearchStopsAtAnEmptyEntry) {
    EXPECT_EQ(IndiceTexto("b", {"A", "B", "", "C"}), 1);
    // The C behind the empty entry is not reached, so lists padded with blanks end at the first
    // one.
    EXPECT_EQ(IndiceTexto("c", {"A", "B", "", "C"}), -1);
}

TEST(Imagens, ABitmapIsSavedAsJpegBesideItself) {
    QImage figura(8, 4, QImage::Format_RGB32);
    figura.fill(Qt::red);
    figura.save(PreparaCaminho("bmp/logo.bmp"));
    EXPECT_EQ(BmpParaJpg(CaminhoPrograma("bmp/logo.bmp")), CaminhoPrograma("bmp/logo.jpg"));
    // Only the size is compared, as JPEG does not keep the pixels exactly.
    EXPECT_EQ(QImage(CaminhoPrograma("bmp/logo.jpg"), "JPEG").size(), figura.size());
    EXPECT_THROW(BmpParaJpg(CaminhoPrograma("bmp/falta.bmp")), TErro);
}

}  // namespace
}  // namespace torvic
