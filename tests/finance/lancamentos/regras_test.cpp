#include "finance/lancamentos/clones.h"
#include "finance/lancamentos/diferenca.h"
#include "platform/texto.h"
#include "support/consultas.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;

class Clones : public TTesteComUsuario {
protected:
    static QStringList Colunas(const TSql& colunas) { return ColunasDosTitulos(colunas, "documento like '%-%'"); }
};

TEST_F(Clones, AreOpenMonthlyTitlesWithCompoundInterest) {
    const TTitulo recebido = Gravado({.Tipo = Recebido,
                                      .Empresa = "FILIAL",
                                      .Cliente = "ACME",
                                      .Documento = "NF123",
                                      .DataDocumento = {2024, 1, 5},
                                      .DataVencimento = {2024, 1, 31},
                                      .ValorPrevisto = 100,
                                      .DataPagamento = {2024, 2, 1},
                                      .ValorReal = 100,
                                      .Conciliado = true,
                                      .DocumentoAuxiliar = "DOC1",
                                      .Historico = "Aluguel",
                                      .Operador = "BIA",
                                      .ValorComTaxa = 105});
    ClonaTitulo(recebido, {.Quantidade = 3, .Juros = 1, .Numera = true, .Historico = "Sala 2"});
    EXPECT_THAT(Colunas("documento,datavencimento,valorprevisto,valorcomtaxa"),
                ElementsAre("NF123-C01|29/02/2024|101|106,05", "NF123-C02|31/03/2024|102,01|107,11",
                            "NF123-C03|30/04/2024|103,03|108,18"));
    EXPECT_EQ(
        Colunas("tipo,empresa,cliente,datadocumento,datapagamento,valorreal,conciliado,documentoauxiliar,operador,"
                "historico")[2],
        QString("2|FILIAL|ACME|05/01/2024|||NÃO||ANA|Aluguel\r\n003/003\r\nSala 2"));
    EXPECT_EQ(ClonesDe(recebido, {.Quantidade = 1, .Historico = "Sala 2"})[0].Historico, "Aluguel\r\nSala 2");
    EXPECT_EQ(ClonesDe(recebido, {.Quantidade = 1})[0].Historico, "Aluguel");
}

TEST_F(Clones, KeepOnlyAKindThatNoGroupGave) {
    const std::pair<TTitulo, QString> casos[] = {
        {{.TipoLancamento = Lancamento::Distribuidor, .DocumentoAuxiliar = "RT-1"}, Lancamento::Normal},
        {{.TipoLancamento = Lancamento::Distribuido, .DocumentoAuxiliar = "DT-1{M}"}, Lancamento::Normal},
        {{.ValorPrevisto = 100, .ValorReal = 110, .TipoLancamento = Lancamento::Distribuidor}, Lancamento::Normal},
        {{.TipoLancamento = Lancamento::Distribuidor}, Lancamento::Distribuidor},
    };
    for (const auto& [titulo, esperado] : casos)
        EXPECT_EQ(ClonesDe(titulo, {.Quantidade = 1})[0].TipoLancamento, esperado);
}

TEST_F(Clones, StepByDaysAndLeaveEmptyDatesEmpty) {
    ClonaTitulo(Gravado({.Tipo = Pagar, .Documento = "1234567890123456789", .DataVencimento = {2024, 1, 10}}),
                {.Quantidade = 2, .Dias = 30, .IncrementaEmissao = true});
    EXPECT_THAT(Colunas("documento,datavencimento,datadocumento is null"),
                ElementsAre("1234567890123456789-|09/02/2024|1", "1234567890123456789-|10/03/2024|1"));
}

TEST_F(Clones, NeverRepeatASlipNumber) {
    TcDb->Rede.Executa("insert into conta (clienteconta,nossonumero) values ('BANCO',5)");
    const struct {
        TTipoTitulo Tipo;
        const char *Conta, *Numero;
        bool Incrementa;
        QStringList Esperados;
    } casos[] = {
        {Receber, "BANCO", "123", false, {"", ""}},
        {Receber, "CAIXA", "123", false, {"123", "123"}},
        {Pagar, "BANCO", "123", false, {"123", "123"}},
        {Receber, "BANCO", "CHQ 000.108", true, {"109", "110"}},
        {Pagar, "", "", true, {"1", "2"}},
        {Pagar, "", "99999999999999999998", true, {"99999999999999999999", "100000000000000000000"}},
    };
    for (const auto& caso : casos) {
        TcDb->Rede.Executa("delete from recpag");
        ClonaTitulo(Gravado({.Tipo = caso.Tipo, .ClienteConta = caso.Conta, .NumeroDocumento = caso.Numero}),
                    {.Quantidade = 2, .IncrementaDocumento = caso.Incrementa});
        EXPECT_EQ(Colunas("numerodocumento"), caso.Esperados) << caso.Numero;
    }

    // Not even that of a title since deleted, whose slip may still be paid.
    TTitulo ultimo{.Tipo = Receber, .ClienteConta = "BANCO", .NumeroDocumento = "5"};
    ClonaTitulo(Gravado(ultimo), {.Quantidade = 2, .IncrementaDocumento = true});
    TcDb->Rede.Executa("delete from recpag");
    for (const char* numero : {"5", "6"}) {
        ultimo.NumeroDocumento = numero;
        EXPECT_THAT([&] { ClonaTitulo(Gravado(ultimo), {.Quantidade = 1, .IncrementaDocumento = true}); },
                    testing::ThrowsMessage<TErro>(testing::HasSubstr("já foi usado")))
            << numero;
    }

    // Another company's account of that name counts its own, and must not give this one again.
    TcDb->Rede.Executa(
        "insert into conta (empresa,clienteconta,nossonumero,numeroconta) values "
        "('FILIAL','BANCO',50,'22')");
    ClonaTitulo(Gravado({.Tipo = Receber, .Empresa = "FILIAL", .ClienteConta = "BANCO", .NumeroDocumento = "50"}),
                {.Quantidade = 1, .IncrementaDocumento = true});
    EXPECT_EQ(Valor("select group_concat(nossonumero order by recno) from conta where clienteconta='BANCO'"), "7,51");
}

TTitulo PagoPor(TMoeda valor) {
    return {.Documento = "12345678901234567 9012",
            .DataVencimento = {2024, 3, 1},
            .ValorPrevisto = 100,
            .DataPagamento = {2024, 3, 2},
            .ValorReal = valor,
            .CustoPrincipal = "DO TITULO"};
}

TEST(Diferenca, TheSettledTypeOfTheOwnSideIsOnlyForAnExcess) {
    EXPECT_THAT(TiposDaDiferenca(Receber, PagoPor(90)), ElementsAre(Receber, Pagar, Pago));
    EXPECT_THAT(TiposDaDiferenca(Recebido, PagoPor(110)), ElementsAre(Recebido, Receber, Pagar, Pago));
    EXPECT_THAT(TiposDaDiferenca(Pago, PagoPor(90)), ElementsAre(Pagar));
    EXPECT_THAT(TiposDaDiferenca(Pagar, PagoPor(110)), ElementsAre(Pago));
    EXPECT_THAT(TiposDaDiferenca(ComissaoPagar, PagoPor(90)), ElementsAre(ComissaoPagar));
    EXPECT_THAT(TiposDaDiferenca(ComissaoPagar, PagoPor(110)), ElementsAre(ComissaoPaga));
}

TEST(Diferenca, CountsTheMoneyOnce) {
    TTitulo rateado = PagoPor(110);
    rateado.TipoLancamento = Lancamento::Distribuidor;
    rateado.DocumentoAuxiliar = "RT-00000001/a0";
    // Type, expected and paid value, due and payment day, kind and centre of each new title.
    const struct {
        TTipoTitulo Visao;
        TTitulo Titulo;
        TTipoTitulo Destino;
        bool Divide;
        QStringList Novos;
    } casos[] = {
        {Receber, PagoPor(90), Receber, false, {"2 10 0 20  NORMAL NOVO"}},
        {Receber, PagoPor(90), Pagar, false, {"1 10 0 01  NORMAL NOVO"}},
        {Receber, PagoPor(90), Pago, true, {"4 100 100 01 02 DISTRIBUIDO DO TITULO", "3 10 10 01 01 NORMAL NOVO"}},
        {Perdido, PagoPor(110), Pago, true, {"4 110 110 01 02 DISTRIBUIDO DO TITULO", "3 10 10 01 01 NORMAL NOVO"}},
        {Receber,
         PagoPor(110),
         Recebido,
         true,
         {"4 100 100 01 02 DISTRIBUIDO DO TITULO", "4 10 10 01 02 DISTRIBUIDO NOVO"}},
        {Receber, rateado, Recebido, true, {"4 10 10 01 02 DISTRIBUIDO NOVO"}},
        {Pagar, PagoPor(90), Pagar, false, {"1 10 0 20  NORMAL NOVO"}},
        {Pagar, PagoPor(110), Pago, true, {"3 100 100 01 02 DISTRIBUIDO DO TITULO", "3 10 10 01 02 DISTRIBUIDO NOVO"}},
        {ComissaoPaga, PagoPor(90), ComissaoPagar, false, {"5 10 0 20  NORMAL NOVO"}},
        {ComissaoPagar,
         PagoPor(110),
         ComissaoPaga,
         true,
         {"6 100 100 01 02 DISTRIBUIDO DO TITULO", "6 10 10 01 02 DISTRIBUIDO NOVO"}},
    };
    for (const auto& caso : casos) {
        const auto lancamento = LancamentoDaDiferenca(
            caso.Visao, caso.Titulo, {.Tipo = caso.Destino, .CustoPrincipal = "NOVO", .Vencimento = {2024, 6, 20}});
        QStringList novos;
        for (const TTitulo& novo : lancamento.Titulos) {
            EXPECT_EQ(novo.Documento, "12345678901234567-D");
            novos << QStringList{CodigoDoTipo(novo.Tipo),
                                 Texto(novo.ValorPrevisto),
                                 Texto(novo.ValorReal),
                                 Texto(novo.DataVencimento).left(2),
                                 Texto(novo.DataPagamento).left(2),
                                 novo.TipoLancamento,
                                 novo.CustoPrincipal}
                         .join(' ');
        }
        EXPECT_EQ(novos, caso.Novos);
        EXPECT_EQ(lancamento.DivideOTitulo, caso.Divide) << caso.Novos[0].toStdString();
    }
    rateado.ValorReal = 90;
    EXPECT_TRUE(LancamentoDaDiferenca(Pagar, rateado, {.Tipo = Pagar}).Aviso.contains("sem o rateio"));
}

}  // namespace
}  // namespace torvic
