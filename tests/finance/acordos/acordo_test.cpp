#include "finance/acordos/acordo.h"

#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/titulos/bordero.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/acordos/form_acordo.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/emissao.h"
#include "finance/cobranca/cobranca.h"
#include "finance/cobranca/form_contato.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo.h"
#include "finance/titulos/paradeiro.h"
#include "reports/visor/visores.h"
#include "support/financeiro/devedor.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class Acordos : public TTesteDeDevedor {
protected:
    /// 60,00 today and three instalments from 15/04.
    TAcordo Proposto() const {
        return {.Cliente = sol_,
                .Empresa = "MATRIZ",
                .Titulos = TitulosNegociaveis("PADARIA SOL", "MATRIZ", HojeDoTeste),
                .Negociado = 311,
                .Plano = GeraPlano({311, 60, HojeDoTeste, 3, {2024, 4, 15}}),
                .ComEntrada = true,
                .FormaDaEntrada = "DINHEIRO",
                .Classificacao = {"BOLETO", "COBRANCA"}};
    }
};

TEST(PlanoDoAcordo, KeepsTheDayOfTheMonthAndGivesTheLastRowTheRemainder) {
    const auto resumo = [](const TPropostaDeAcordo& proposta) {
        QStringList linhas;
        for (const auto& parcela : GeraPlano(proposta))
            linhas << Texto(parcela.Vencimento) + ' ' + Formatada(parcela.Valor);
        return linhas;
    };
    EXPECT_THAT(resumo({.Negociado = 100, .Parcelas = 3, .PrimeiroVencimento = {2024, 1, 31}}),
                ElementsAre("31/01/2024 33,33", "29/02/2024 33,33", "31/03/2024 33,34"));
    EXPECT_THAT(resumo({.Negociado = 10, .Parcelas = 2, .PrimeiroVencimento = {2024, 2, 20}, .Dias = 10}),
                ElementsAre("20/02/2024 5,00", "01/03/2024 5,00"));
}

TEST(PlanoDoAcordo, WhatWasTypedStaysWithItsInstalmentWhenADownPaymentComesBeforeIt) {
    TPropostaDeAcordo proposta{.Negociado = 100, .Parcelas = 2, .PrimeiroVencimento = {2024, 4, 15}};
    TDigitadoNoPlano digitado;
    TPlanoDoAcordo plano = digitado.Propoe(GeraPlano(proposta), false);
    plano[1] = {.Vencimento = {2024, 5, 20}, .Valor = 50, .Cheque = "555"};
    digitado.Guarda(plano);
    proposta.Entrada = 20;
    proposta.DataEntrada = {2024, 3, 15};
    plano = digitado.Propoe(GeraPlano(proposta), true);
    EXPECT_EQ(plano[1].Vencimento, TData(2024, 4, 15));
    EXPECT_EQ(plano[2].Vencimento, TData(2024, 5, 20));
    EXPECT_EQ(plano[1].Cheque + '/' + plano[2].Cheque, "/555");
}

TEST_F(Acordos, TheDeskReplacesTheMarkedTitlesAndFollowsTheInstalments) {
    LancaBoleto({.Cliente = "PADARIA SOL", .Documento = "A3"});
    TCobranca mesa;
    mesa.EditarCobranca("SOL");
    robo.Janela<TFormAcordo>([](TFormAcordo& form) {
        EXPECT_THAT(TextosDaColuna(form.DbgTitulos, "corrigido"), ElementsAre("105,00", "206,00", "100,00"));
        EXPECT_EQ(form.Principal->Valor(), 300);
        EXPECT_EQ(form.Negociado->Valor(), 311);
        Preenche(form.Entrada, "60");
        form.FormaDaEntrada->DefineTexto("DINHEIRO");
        Preenche(form.Parcelas, "3");
        EXPECT_THAT(TextosDaColuna(form.DbgPlano, "semencargos"), ElementsAre("57,88", "80,71", "80,71", "80,70"));
        ClicaCelula(form.DbgPlano, 3, "valor");
        PreencheCelula(form.DbgPlano, "valor", "80\n");
        EXPECT_TRECHO(TextoDaJanela(form), "Diferença -3,66");
        Clica(form, "Confirmar");
        PreencheCelula(form.DbgPlano, "valor", "83,66\n");
        PreencheCelula(form.DbgPlano, "cheque", "555\n");
        PreencheCelula(form.DbgPlano, "banco", "ITAU");
        SalvaPng(form, "parcelamento");
        Clica(form, "Confirmar");
        EXPECT_FALSE(BotaoDe(form, "Confirmar")->isEnabled());
        Clica(form, "Carnê");
        Clica(form, "Boletos");
    });
    robo.Ok("as parcelas somam 307,34")
        .Sim("A1 (77)")
        .Janela<TPreImprime>([](auto&) {})
        .Janela<TBoletoBancario>([](auto&) {});
    Clica(mesa, "Parcelamento");

    EXPECT_THAT(
        ColunasDosTitulos(
            "documento,tipo,datavencimento,valorprevisto,valorreal,formapagamento,numerodocumento,historico"),
        ElementsAre("F1|2|01/02/2024|500||BOLETO||", "A3|2|15/04/2024|100||BOLETO||",
                    "CO-01/04-00000001|4|15/03/2024|60|60|DINHEIRO||Parcelamento N.-00000001 Parcela 01/04",
                    "CO-02/04-00000001|2|15/04/2024|83,67||BOLETO|101|Parcelamento N.-00000001 Parcela 02/04",
                    "CO-03/04-00000001|2|15/05/2024|83,67||BOLETO|102|Parcelamento N.-00000001 Parcela 03/04",
                    "CO-04/04-00000001|2|15/06/2024|83,66||CHEQUE|555|Parcelamento N.-00000001 Parcela 04/04 ITAU"));
    EXPECT_THAT(Linhas("select documento,cliente,valorreal,datapagamento,historico from hstcobra order by recno"),
                ElementsAre("A1|PADARIA SOL|100|15/03/2024|Parcelamento N.-00000001 Data:15/03/2024",
                            "A2|PADARIA SOL|200|15/03/2024|Parcelamento N.-00000001 Data:15/03/2024"));
    EXPECT_THAT(Linhas("select clienteconta,numerodocumento from hstcobra where documento='A1'"),
                ElementsAre("COBRANCA|77"));
    EXPECT_THAT(Linhas("select cliente,plano,valorprincipal,valornegociado,valorsemencargos,ocorrencia,datapagamento "
                       "from bordero where plano in ('01/04','04/04') order by recno"),
                ElementsAre("PADARIA SOL/SOL LTDA|01/04|300|311|57,88|Liquidado|15/03/2024",
                            "PADARIA SOL/SOL LTDA|04/04|300|311|80,7|Pendente|"));
    EXPECT_THAT(Linhas("select ocorrencia,id_cliente from ocorreuhst"), ElementsAre("TÍTULO RENEGOCIADO|9"));
    EXPECT_TRECHO(LinhasDoLog("Parcelamento").join('\n'), "A1 14/02/2024 100,00 Conta:COBRANCA Número:77");
    // Another company's agreement with the same client has the same number.
    Sql("insert into bordero (empresa,cliente,documento,plano) select 'FILIAL',cliente,'CO-05/05-00000001','05/05' "
        "from bordero limit 1");
    Sql("insert into hstcobra (empresa,cliente,documento,historico) select 'FILIAL',cliente,'B7',historico "
        "from hstcobra limit 1");
    // So has one that came from another installation.
    Sql("insert into hstcobra (empresa,cliente,documento,historico) select empresa,'PADARIA','C8',historico "
        "from hstcobra limit 1");
    EXPECT_THAT(
        Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_parcelamento"),
        AllOf(HasSubstr("A2 | 05/03/2024 | 200,00"), HasSubstr("CO-04/04-00000001 | 15/06/2024 | 80,70 | 83,66"),
              Not(HasSubstr("B7")), Not(HasSubstr("C8")), Not(HasSubstr("CO-05/05"))));
    {
        const QScopedValueRollback moeda(Variaveis.MoedaSimbolo, QString("Kz"));
        EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_de_angola"),
                    AllOf(HasSubstr("no total de Kz 311,00"), Not(HasSubstr("R$"))));
    }

    // Nothing is overdue now, yet the search finds the client, who can be given a contact.
    ASSERT_EQ(mesa.Clientes.Total(), 1);
    robo.Janela<TFormContato>([](TFormContato&) {});
    Clica(mesa, "Novo Contato");
    Sql("update recpag set tipo='4',datapagamento='2024-04-15',valorreal=83.67 where documento like 'CO-02%'");
    mesa.Devedor->Paginas->setCurrentIndex(1);
    ASSERT_TRUE(EsperaAte([&] { return mesa.Devedor->Acordos->Parcelas.Total() == 4; }));
    SalvaPng(mesa, "cobranca_parcelamentos");
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->Acordos->DbgParcelas, "datapagamento"),
                ElementsAre("15/03/24", "15/04/24", "", ""));
    EXPECT_THAT(TextosDaColuna(mesa.Devedor->Acordos->DbgSubstituidos, "documento"), ElementsAre("A1", "A2"));
}

/// The third number went over the first instalment's value.
TEST_F(Acordos, ChequeAfterChequeIsTypedForInstalmentAfterInstalment) {
    TFormAcordo form(sol_, "MATRIZ");
    form.show();
    Preenche(form.Parcelas, "3");
    ClicaCelula(form.DbgPlano, 0, "cheque");
    // There is one more than the plan has instalments. Its number pressed Confirmar, and its bank answered Sim.
    Digita(form, "551\nITAU\n552\nITAU\n553\nITAU\n554\nsantander\n");
    EXPECT_THAT(TextosDaColuna(form.DbgPlano, "cheque"), ElementsAre("551", "552", "553"));
    EXPECT_THAT(TextosDaColuna(form.DbgPlano, "valor"), ElementsAre("103,67", "103,67", "103,66"));
    EXPECT_EQ(Valor("select count(*) from bordero"), "0");

    // The bank went where the cheque's number belongs, and the next due date in place of the bank.
    ClicaCelula(form.DbgPlano, 0, "vencimento");
    Digita(form, "20042024\n100\n661\nCAIXA\n20052024\n100\n662\nCAIXA\n");
    EXPECT_THAT(TextosDaColuna(form.DbgPlano, "vencimento"), ElementsAre("20/04/2024", "20/05/2024", "15/06/2024"));
    EXPECT_THAT(TextosDaColuna(form.DbgPlano, "cheque"), ElementsAre("661", "662", "553"));
    EXPECT_THAT(TextosDaColuna(form.DbgPlano, "banco"), ElementsAre("CAIXA", "CAIXA", "ITAU"));
}

TEST_F(Acordos, AnAgreementIsChangedThoughTheClientIsLateOnlyWithAnotherCompany) {
    Variaveis.EmpresaVisivel << "FILIAL";
    TAcordo daFilial = Proposto();
    daFilial.Empresa = "FILIAL";
    daFilial.Titulos = TitulosNegociaveis("PADARIA SOL", "FILIAL", HojeDoTeste);
    daFilial.Negociado = 600;
    daFilial.Plano = GeraPlano({600, 0, {}, 2, HojeDoTeste + 30});
    daFilial.ComEntrada = false;
    daFilial.Classificacao.ClienteConta = "CAIXA";
    const std::vector<TTitulo> parcelas = LancaAcordo(daFilial, HojeDoTeste).Titulos;
    // One has the invoice's number by now, and the client gave a cheque for the other.
    Sql("update recpag set documento='NF 7' where documento='CO-01/02-00000001'");
    DistribuiValores(std::span(parcelas).last(1), parcelas[1], {parcelas[1]});
    // He is late with a title that is no part of the agreement.
    LancaBoleto({.Empresa = "FILIAL", .Cliente = "PADARIA SOL", .Documento = "F2", .DataVencimento = HojeDoTeste - 9});

    TCobranca mesa;
    mesa.EditarCobranca("SOL");
    mesa.Devedor->Paginas->setCurrentIndex(1);
    ASSERT_TRUE(EsperaAte([&] { return mesa.Devedor->Acordos->Parcelas.Total() == 2; }));
    mesa.Devedor->Acordos->Parcelas.Ultimo();
    robo.Janela<TFormAcordo>([](TFormAcordo& form) {
            EXPECT_THAT(TextosDaColuna(form.DbgTitulos, "documento"), ElementsAre("F2", "NF 7", "DT-00000001/a0"));
            Clica(form, "Confirmar");
        })
        .Sim("2 títulos em 1 parcela,");
    Clica(mesa, "Renegociar");
    EXPECT_EQ(mesa.Devedor->Acordos->Parcelas["documento"].Texto(), "CO-01/01-00000002")
        << "or Imprimir gives the former plan to sign";
    EXPECT_EQ(mesa.Busca->selectedText(), "SOL") << "or the next name is typed behind it";

    mesa.Devedor->Acordos->Parcelas.Ultimo();
    robo.Janela<TFormAcordo>([](TFormAcordo& form) {
        EXPECT_EQ(form.Principal->Valor(), 0) << "nothing remains of the first agreement, and F2 is no part of it";
    });
    Clica(mesa, "Renegociar");
}

TEST_F(Acordos, WhoIsLateWithNothingIsOfferedWhatHeOwes) {
    Variaveis.EmpresaVisivel << "FILIAL";
    Sql("insert into cliente (id_cliente,fantasia,empresa) values (10,'LUA','FILIAL'),(11,'MAR','FILIAL')");
    Sql("insert into ocorreu (id_cliente,cliente,empresa) values (10,'LUA','FILIAL'),(11,'MAR','FILIAL')");
    LancaBoleto({.Empresa = "FILIAL", .Cliente = "LUA", .Documento = "L1"});
    LancaBoleto({.Empresa = "MATRIZ", .Cliente = "MAR", .Documento = "M1"});
    LancaBoleto({.Empresa = "FILIAL", .Cliente = "MAR", .Documento = "CO-01/01-00000001"});
    for (const auto& [cliente, documento] : {std::pair{"LUA", "L1"}, {"MAR", "M1"}}) {
        TCobranca mesa;
        mesa.EditarCobranca(cliente);
        robo.Janela<TFormAcordo>([&](TFormAcordo& form) {
            EXPECT_THAT(TextosDaColuna(form.DbgTitulos, "documento"), ElementsAre(documento));
        });
        Clica(mesa, "Parcelamento");
    }
}

TEST_F(Acordos, TheDeskStillFindsWhoIsLateWithNothingOnceTheInstalmentsHaveTheInvoicesNumber) {
    LancaAcordo(Proposto(), HojeDoTeste);
    Sql("update recpag set documento='NF 7'");
    const std::vector<TDevedor> devedores = LeDevedores(HojeDoTeste);
    EXPECT_EQ(FiltraDevedores(devedores, {.Texto = "SOL"}).size(), 1);
}

/// As when the client gave cheques for them.
TEST_F(Acordos, TheDeskStillFindsWhoIsLateWithNothingOnceTheInstalmentsAreSplit) {
    TAcordo acordo = Proposto();
    acordo.ComEntrada = false;
    acordo.Plano = GeraPlano({311, 0, {}, 1, {2024, 4, 15}});
    const std::vector<TTitulo> parcelas = LancaAcordo(acordo, HojeDoTeste).Titulos;
    DistribuiValores(parcelas, parcelas[0], {parcelas[0]});
    const std::vector<TDevedor> devedores = LeDevedores(HojeDoTeste);
    EXPECT_EQ(FiltraDevedores(devedores, {.Texto = "SOL"}).size(), 1);
}

TEST_F(Acordos, TheInterestIsThatOfTheClientOfTheTitlesCompanyWhichGetsTheInstalments) {
    Sql("update cliente set empresa='FILIAL' where fantasia='PADARIA SOL'");
    Sql("insert into cliente (fantasia,empresa,multa,juros) values ('PADARIA SOL','MATRIZ',10,0.1)");
    EXPECT_EQ(TitulosNegociaveis("PADARIA SOL", "MATRIZ", HojeDoTeste)[0].Corrigido, 113);

    TAcordo daFilial = Proposto();
    daFilial.Empresa = "FILIAL";
    daFilial.Titulos = TitulosNegociaveis("PADARIA SOL", "FILIAL", HojeDoTeste);
    daFilial.Negociado = 600;
    daFilial.Plano = GeraPlano({600, 0, {}, 2, HojeDoTeste});
    daFilial.ComEntrada = false;
    daFilial.Classificacao.ClienteConta = "CAIXA";
    LancaAcordo(daFilial, HojeDoTeste);
    EXPECT_THAT(Linhas("select clienteconta,t.empresa,b.empresa from recpag t join bordero b using (id_titulo)"),
                ElementsAre("CAIXA|FILIAL|FILIAL", "CAIXA|FILIAL|FILIAL"));
}

TEST_F(Acordos, TakesWhatTheClientOwesWithoutTheCardAndNoTitleOfAColleague) {
    Sql("update recpag set valorcomtaxa=105,operador='ANA' where documento='A1'");
    Sql("update recpag set operador='RUI' where documento='A2'");
    DefineDireito("cprverusuariologado", false);
    const std::vector<TTituloNegociavel> titulos = TitulosNegociaveis("PADARIA SOL", "MATRIZ", HojeDoTeste);
    EXPECT_EQ(titulos.at(0).Valor, 105);
    EXPECT_TRUE(std::ranges::none_of(titulos, [](const auto& t) { return t.Titulo.Documento == "A2"; }));
}

TEST_F(Acordos, AnInstalmentGetsItsLeafAndTheBanksReturnSettlesItInTheBordero) {
    Sql("update conta set layoutboleto='lCarne'");
    const std::vector<TBoleto> boletos = NumeraBoletos(LancaAcordo(Proposto(), HojeDoTeste).Titulos);
    EXPECT_TRECHO(TextoDoDocumento(PaginasDosBoletos(boletos)), "002 / 004 | 15/04/2024");

    LerRetornoBaixa(PedidoCompleto(MontaRetorno(ContaDeTeste(boleto::cobBradesco), boleto::c400,
                                                {{.NossoNumero = boletos.at(0).Numero.toStdString(),
                                                  .Valor = 83.67_rs,
                                                  .Pagamento = {2024, 4, 15},
                                                  .Credito = {2024, 4, 15}}})));
    AtualizaBordero();
    EXPECT_THAT(Linhas("select plano,ocorrencia,datapagamento from bordero order by recno limit 1,2"),
                ElementsAre("02/04|Liquidado|15/04/2024", "03/04|Pendente|"));
}

TEST_F(Acordos, WhatACardKeepsIsTakenOffTheDownPaymentAndTheInstalments) {
    DefineInterruptor("contacorrenteviculada");
    Sql("insert into formapag (descricao,empresa,administracao,clienteconta) values ('CARTAO DA LOJA','FILIAL',5,''),"
        "('CARTAO DA LOJA','MATRIZ',2.125,'CAIXA')");
    TAcordo acordo = Proposto();
    acordo.FormaDaEntrada = acordo.Classificacao.FormaPagamento = "CARTAO DA LOJA";
    const TAcordoLancado lancado = LancaAcordo(acordo, HojeDoTeste);
    EXPECT_THAT(ColunasDosTitulos("tipo,valorprevisto,coalesce(valorreal,0),valorcomtaxa,clienteconta",
                                  "documento like 'CO-01%' or documento like 'CO-02%'"),
                ElementsAre("4|58,73|58,73|60|CAIXA", "2|81,9|0|83,67|CAIXA"))
        << "the firm gets the half centavo, as it does from a title";
    EXPECT_THAT(Linhas("select valorparcela from bordero where plano in ('01/04','02/04')"),
                ElementsAre("60", "83,67"));
    EXPECT_EQ(MontaRecibo({&lancado.Titulos.front(), 1}, HojeDoTeste).Principal(), 60);
}

TEST_F(Acordos, TheSheetHasWhatWasOwedForATitleWhoseCardDidNotPay) {
    Sql("update recpag set valorprevisto=194,valorcomtaxa=200 where documento='A2'");
    const TAcordo acordo = Proposto();
    EXPECT_EQ(acordo.Principal(), 300);
    LancaAcordo(acordo, HojeDoTeste);
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_do_cartao"),
                AllOf(HasSubstr("A2 | 05/03/2024 | 200,00"), HasSubstr("Principal | 300,00")));
}

TEST_F(Acordos, IsWholeOrHiddenForWhoeverSeesOnlyTheirOwnTitles) {
    LancaAcordo(Proposto(), HojeDoTeste);
    // A colleague read the bank's return.
    Sql("update recpag set operador='RUI' where documento like 'CO-02%'");
    DefineDireito("cprverusuariologado", false);
    EXPECT_EQ(ParcelasDoCliente(sol_).Total(), 4);
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_do_vendedor"),
                HasSubstr("CO-02/04-00000001"));
    Sql("update recpag set operador='RUI'");
    EXPECT_EQ(ParcelasDoCliente(sol_).Total(), 0);
    EXPECT_THROW(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), TErro);
}

TEST_F(Acordos, AnInstalmentReadsSettledWhenArchivedPendingWhenReopenedAndRenegotiatedWhenReplaced) {
    LancaAcordo(Proposto(), HojeDoTeste);
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=0 where documento like 'CO-01%'");
    Sql("insert into hstconta (id_titulo,documento,tipo,datapagamento) select id_titulo,'CORRIGIDO','4','2024-04-16' "
        "from recpag where documento like 'CO-02%'");
    Sql("delete from recpag where documento like 'CO-02%'");
    Lanca({.Tipo = TTipoTitulo::ComissaoPaga,
           .Documento = "CO-03/04-00000001",
           .DataPagamento = HojeDoTeste,
           .ValorReal = 1});
    TAcordo segundo = Proposto();
    segundo.Titulos = {segundo.Titulos.back()};
    // The counter set back must not give the first agreement's documents again, nor those of one that came from another
    // installation.
    Sql("update contador set cobranca=0");
    Sql("insert into hstcobra (empresa,historico) values ('MATRIZ','Parcelamento N.-00000002 Data:14/03/2024')");
    EXPECT_EQ(LancaAcordo(segundo, HojeDoTeste).Numero, "-00000003");
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia,datapagamento from bordero order by recno limit 4"),
                ElementsAre("Pendente|", "Liquidado|16/04/2024", "Pendente|", "Renegociado|"))
        << "nobody paid the last one";
}

/// The client's page had it as paid on the day of the part payment.
TEST_F(Acordos, AnInstalmentPaidInPartReadsRenegotiatedWhenAnotherAgreementTakesTheRest) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    BaixaTitulo(parcelas[1], HojeDoTeste, 50);
    const TTitulo paga = Guardado(parcelas[1].Recno);
    LancaDiferenca(paga.Recno, LancamentoDaDiferenca(TTipoTitulo::Recebido, paga, {.Tipo = TTipoTitulo::Receber}));
    LancaAcordo(Proposto(), HojeDoTeste);
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia,datapagamento,pagoemparte from bordero order by recno limit 4"),
                ElementsAre("Liquidado|15/03/2024|", "Renegociado||50", "Renegociado||", "Renegociado||"))
        << "or the Borderô knows no more of what he paid";
}

/// Of two that the client paid with two cheques, one of which bounced, the second read as paid.
TEST_F(Acordos, InstalmentsThatWereSplitTogetherReadRenegotiatedWhenAnotherAgreementTakesAPart) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    const std::vector<TTitulo> duas{parcelas[1], parcelas[2]};
    TTitulo pago = duas[0], devolvido = duas[1];
    pago.ValorReal = pago.ValorPrevisto;
    pago.DataPagamento = HojeDoTeste;
    DistribuiValores(duas, duas[0], {pago, devolvido});
    LancaAcordo(Proposto(), HojeDoTeste);
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia from bordero order by recno limit 4"),
                ElementsAre("Liquidado", "Renegociado", "Renegociado", "Renegociado"));
}

/// The client's page had all three as owed once the first of two cheques was paid.
TEST_F(Acordos, InstalmentsThatWereSplitTogetherShareWhatIsStillOwed) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    const std::vector<TTitulo> tres{parcelas.begin() + 1, parcelas.end()};
    TTitulo pago = tres[0], aberto = tres[0];
    pago.ValorPrevisto = pago.ValorReal = 151;
    pago.DataPagamento = HojeDoTeste;
    aberto.ValorPrevisto = 100;
    DistribuiValores(tres, tres[0], {pago, aberto});
    const TResultado naPagina = ParcelasDoCliente(sol_);
    TMoeda falta;
    for (const TLinha& parcela : naPagina) falta += parcela["falta"].Moeda();
    EXPECT_EQ(Formatada(falta), "100,00");
}

TEST_F(Acordos, AnInstalmentThatWasDeletedIsPendingOnlyWhileSomeOfItIsOwed) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    BaixaTitulo(parcelas[2], HojeDoTeste, 50);
    const TTitulo paga = Guardado(parcelas[2].Recno);
    LancaDiferenca(paga.Recno, LancamentoDaDiferenca(TTipoTitulo::Recebido, paga, {.Tipo = TTipoTitulo::Receber}));
    TTransacaoDeTitulos transacao;
    ExcluiFamilia(transacao, {parcelas[1].Identidade, parcelas[2].Identidade});
    transacao.Confirma();
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia from bordero order by recno"),
                ElementsAre("Liquidado", "Excluído", "Pendente", "Pendente"));
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_excluida"),
                AllOf(Not(HasSubstr("CO-02/04-")), HasSubstr("Total negociado | 227,33")))
        << "or the client signs for it";

    TCprContas& form = Abre();
    Clica(form, "Incluir");
    TDataset& titulos = form.RecPag();
    titulos["cliente"] = "PADARIA SOL";
    titulos["documento"] = "CO-02/04-0000001";
    titulos["datadocumento"] = titulos["datavencimento"] = HojeDoTeste;
    titulos["valorprevisto"] = 83.67_rs;
    titulos["clienteconta"] = "COBRANCA";
    titulos.Grava();
    robo.Sim("Deseja trocá-lo por [CO-02/04-00000001]");
    titulos.Edita();
    titulos["documento"] = "CO-02/04-00000001";
    titulos.Grava();
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_refeita"),
                HasSubstr("Total negociado | 311,00"))
        << "typed in again, it is owed again";

    const auto ultima = [&](const TSql& aposIsso) {
        Sql(aposIsso);
        AtualizaBordero();
        return Valor("select ocorrencia from bordero order by recno desc limit 1");
    };
    EXPECT_EQ(ultima({"update recpag set tipo='8' where recno=?", parcelas[3].Recno}), "Perdido");
    EXPECT_EQ(ultima({"update recpag set tipo='2' where recno=?", parcelas[3].Recno}), "Pendente");
}

/// An exchange had brought a namesake, to whom the client left his name; the newcomer's page had the agreement.
TEST_F(Acordos, AnAgreementStaysWithItsClientWhenSomebodyElseGetsHisName) {
    LancaAcordo(Proposto(), HojeDoTeste);
    for (const char* tabela : {"recpag", "hstcobra"})
        Sql({"update ? set cliente='SOL 2' where cliente='PADARIA SOL'", Identificador(tabela)});
    Sql("update cliente set fantasia='SOL 2' where fantasia='PADARIA SOL'");
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa) values (10,'PADARIA SOL','SOL LTDA','MATRIZ')");
    AcompanhaNomesNoBordero();
    EXPECT_THAT(Linhas("select distinct cliente from bordero"), ElementsAre("SOL 2/SOL LTDA"));
}

/// The page of whoever had given the goods back had another client's instalment as owed.
TEST_F(Acordos, AnInstalmentThatWasDeletedIsNotThatOfAnotherInstallationsAgreementOfTheSameNumber) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    const TTitulo outra = Lanca({.Cliente = "ACME", .Documento = parcelas[1].Documento});
    TTransacaoDeTitulos transacao;
    ExcluiFamilia(transacao, {parcelas[1].Identidade});
    transacao.Confirma();
    TDataset& titulos = Abre().RecPag();
    ASSERT_TRUE(titulos.Localiza("recno", outra.Recno));
    titulos["valorprevisto"].Digita("70");
    titulos.Grava();
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia,valorparcela from bordero where plano='02/04'"),
                ElementsAre("Excluído|83,67"));
}

TEST_F(Acordos, WhoeverDeletesAnInstalmentIsToldWhatDoesNotComeBack) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    TCprContas& abertas = Abre();
    ASSERT_TRUE(abertas.RecPag().Localiza("recno", parcelas[1].Recno));
    robo.Nao("parcelamento de [A1], [A2], e esses títulos não voltam");
    Clica(abertas, "Excluir");
    TCprContas& recebidas = Abre(TTipoTitulo::Recebido);
    ASSERT_TRUE(recebidas.RecPag().Localiza("recno", parcelas[0].Recno));
    robo.Nao("Para desfazer só a baixa");
    Clica(recebidas, "Excluir");
    EXPECT_EQ(ColunasDosTitulos("tipo", "documento like 'CO-%'").size(), 4);

    // A seller's commission on it is nobody's instalment.
    Lanca({.Tipo = TTipoTitulo::ComissaoPagar, .Cliente = "JOSE", .Documento = parcelas[0].Documento});
    Clica(Abre(TTipoTitulo::ComissaoPagar), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("tipo", "documento like 'CO-%'").size(), 4);
}

TEST_F(Acordos, AnInstalmentIsPendingWhileAnyOfItIsOwedWhateverItsTextsSay) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    const auto bordero = [] {
        AtualizaBordero();
        return Linhas("select ocorrencia,datapagamento from bordero order by recno limit 1,3");
    };
    Sql("update recpag set documento='NF 1',empresa='FILIAL' where documento like 'CO-02%'");
    for (const int i : {1, 2}) BaixaTitulo(LeTitulos({parcelas[i].Recno}).at(0), HojeDoTeste, 50);
    const TTitulo paga = LeTitulos({parcelas[2].Recno}).at(0);
    LancaDiferenca(paga.Recno, LancamentoDaDiferenca(TTipoTitulo::Recebido, paga, {.Tipo = TTipoTitulo::Receber}));
    const TTitulo ultima = LeTitulos({parcelas[3].Recno}).at(0);
    TTitulo metade = ultima;
    metade.ValorPrevisto = ultima.ValorPrevisto - 40;
    TTitulo outra = ultima;
    outra.ValorPrevisto = 40;
    DistribuiValores({&ultima, 1}, ultima, {metade, outra});
    EXPECT_THAT(bordero(), ElementsAre("Liquidado|15/03/2024", "Pendente|", "Pendente|"));

    Sql("update recpag set tipo='4',valorreal=valorprevisto,datapagamento='2024-04-20' where tipo='2'");
    EXPECT_THAT(bordero(), ElementsAre("Liquidado|15/03/2024", "Liquidado|20/04/2024", "Liquidado|20/04/2024"));

    // What its client owes beside the excess that he paid is no part of it.
    Sql({"update recpag set valorreal=valorprevisto+20 where recno=?", parcelas[1].Recno});
    const TTitulo aMais = LeTitulos({parcelas[1].Recno}).at(0);
    LancaDiferenca(aMais.Recno, LancamentoDaDiferenca(TTipoTitulo::Recebido, aMais, {.Tipo = TTipoTitulo::Receber}));
    EXPECT_EQ(bordero().front(), "Liquidado|15/03/2024");
}

/// Its client, who had asked for ten more days, was shown as late, and signed a sheet with the former date.
TEST_F(Acordos, AnInstalmentIsDueWhenWhatIsOwedOfItFallsDue) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    AlteraTitulo(parcelas[1], {"datavencimento='2024-04-25'"});
    BaixaTitulo(parcelas[2], HojeDoTeste, 50);
    const TTitulo paga = Guardado(parcelas[2].Recno);
    LancaDiferenca(paga.Recno, LancamentoDaDiferenca(TTipoTitulo::Recebido, paga,
                                                     {.Tipo = TTipoTitulo::Receber, .Vencimento = {2024, 7, 1}}));
    ParcelasDoCliente(sol_);
    EXPECT_THAT(Linhas("select datavencimento from bordero order by recno"),
                ElementsAre("15/03/2024", "25/04/2024", "01/07/2024", "15/06/2024"));
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_adiada"),
                HasSubstr("CO-02/04-00000001 | 25/04/2024"));
    // Whoever opens the instalment finds what can still be paid.
    EXPECT_EQ(Guardado(TituloDaParcela(parcelas[2].Identidade)).ValorPrevisto, parcelas[2].ValorPrevisto - 50);
    EXPECT_EQ(TituloDaParcela(parcelas[0].Identidade), parcelas[0].Recno);
}

/// The client signed for what the clerk had corrected. Neither a part payment, nor interest, nor a card's fee is that.
TEST_F(Acordos, AnInstalmentIsWorthWhatWasAgreedAsCorrectedInTheAccounts) {
    const std::vector<TTitulo> parcelas = LancaAcordo(Proposto(), HojeDoTeste).Titulos;
    AlteraTitulo(parcelas[0], {"valorprevisto=58.2,valorreal=58.2,valorcomtaxa=60"});
    AlteraTitulo(parcelas[1], {"valorprevisto=80"});
    BaixaTitulo(parcelas[2], HojeDoTeste, 50);
    const TTitulo paga = Guardado(parcelas[2].Recno);
    LancaDiferenca(paga.Recno, LancamentoDaDiferenca(TTipoTitulo::Recebido, paga, {.Tipo = TTipoTitulo::Receber}));
    BaixaTitulo(parcelas[3], HojeDoTeste, 90);
    const TResultado naPagina = ParcelasDoCliente(sol_);
    EXPECT_THAT(Linhas("select valorparcela from bordero order by recno"), ElementsAre("60", "80", "83,67", "83,66"));
    EXPECT_THAT(naPagina.Textos(naPagina.IndiceDe("falta")), ElementsAre("", "80", "33,67", ""))
        << "or whoever has paid a part is asked for all of it";
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_corrigida"),
                AllOf(HasSubstr("no total de R$ 307,33 (TREZENTOS E SETE"), HasSubstr("Encargos | 7,33"),
                      HasSubstr("Total negociado | 307,33")));

    AlteraTitulo(Guardado(parcelas[1].Recno), {"valorprevisto=70"});
    Sql("update cliente set nome='SOL E MAR LTDA',cpf='111.444.777-35' where id_cliente=9");
    EXPECT_THAT(Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_com_desconto"),
                AllOf(HasSubstr("Desconto | -2,67"), HasSubstr("Total negociado | 297,33"),
                      HasSubstr("SOL E MAR LTDA | 111.444.777-35")));
}

TEST_F(Acordos, TakesThePartsOfASplitThatAreStillOwed) {
    const auto antigos = LeTitulos(TSelecao{.Tabela = "recpag", .Ordem = "documento"});
    TTitulo paga = antigos[0], aberta = antigos[0];
    paga.ValorPrevisto = paga.ValorReal = 40;
    paga.DataPagamento = HojeDoTeste;
    aberta.ValorPrevisto = 60;
    DistribuiValores({antigos.data(), 1}, antigos[0], {paga, aberta});
    const auto daDivisao = [] {
        return ColunasDosTitulos("tipo,valorprevisto,valorreal", "documentoauxiliar like 'DT%'");
    };
    EXPECT_THAT(daDivisao(), ElementsAre("4|100|100", "4|40|40", "2|60|"));
    Sql("update recpag set documento='A1-B' where valorprevisto=60");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) select id_titulo,'T',1,'101' from recpag where "
        "documento='A1-B'");
    // An older version posted the split title for an activity.
    Sql({"update recpag set documento='AT-00000002/a0-F01' where recno=?", antigos[0].Recno});
    // Of this split, of an activity's title, the agreement takes all.
    Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,'B',0,'AT-00000001/a0')",
         antigos[1].Identidade});
    DistribuiValores({&antigos[1], 1}, antigos[1], {antigos[1]});
    Sql({"insert into bordero (documento,id_titulo) values ('CO-01/01-00000009',?)", antigos[1].Identidade});
    TAcordo acordo = Proposto();
    acordo.Negociado = 260;
    acordo.ComEntrada = false;
    acordo.Plano = GeraPlano({260, 0, {}, 2, HojeDoTeste});
    LancaAcordo(acordo, HojeDoTeste);
    EXPECT_EQ(Valor("select count(distinct id_titulo) from fatotitulo where numero='101'"), "2")
        << "or the other end is told to have the slip of the part written off";
    // The source stands for what the split still has.
    EXPECT_THAT(daDivisao(), ElementsAre("4|100|40", "4|40|40"));
    EXPECT_TRECHO(RecusaDe([&] { ExigeDesfazivel(LeTitulos({antigos[0].Recno}).at(0)); }), "entrou em um parcelamento");
    EXPECT_TRECHO(ParadeiroDe(antigos[1].Identidade).Texto(), "foi renegociado: Parcelamento N.-00000001");
    AtualizaBordero();
    EXPECT_EQ(Valor("select concat_ws('|',ocorrencia,datapagamento) from bordero limit 1"), "Renegociado");
    for (const char* atividade : {"AT-00000001/a0", "AT-00000002/a0"})
        EXPECT_TRUE(Existe("hstcobra", DoDocumento(atividade))) << "or the activity would be billed again";
}

TEST_F(Acordos, AnInstalmentIsNotSettledByAnotherCompanysTitle) {
    Sql("insert into bordero (empresa,documento,ocorrencia) values ('MATRIZ','CO-01/01-00000009','Pendente')");
    Sql("insert into recpag (empresa,documento,tipo,datapagamento) values "
        "('FILIAL','CO-01/01-00000009','4','2024-03-15')");
    AtualizaBordero();
    EXPECT_EQ(Valor("select ocorrencia from bordero"), "Pendente");
}

TEST(PlanoDoAcordo, SharesThePrincipalToTheCentavo) {
    TPlanoDoAcordo plano = GeraPlano({.Negociado = 110, .Parcelas = 3, .PrimeiroVencimento = {2024, 4, 15}});
    DescontaEncargos(plano, 100, 110);
    TMoeda soma;
    for (const TParcelaDoAcordo& parcela : plano) soma += parcela.ValorSemEncargos;
    EXPECT_EQ(soma, 100);
}

TEST_F(Acordos, ARefusalOrAFailureWritesNothingAndUsesNoNumber) {
    const std::pair<std::function<void(TAcordo&)>, const char*> casos[] = {
        {[](TAcordo& a) { a.Titulos.clear(); }, "marque os títulos"},
        {[](TAcordo& a) { a.Titulos[0].Titulo.DocumentoAuxiliar = "RT-1"; }, "faz parte do grupo"},
        {[](TAcordo& a) {
             a.Plano = GeraPlano({a.Negociado = 299, 0, {}, 1, HojeDoTeste});
         },
         "menor que o principal"},
        {[](TAcordo& a) { a.Plano[1].Valor += std::exchange(a.Plano[2].Valor, 0); }, "maior que zero"},
        {[](TAcordo& a) { a.Plano[1].Vencimento = HojeDoTeste - 1; }, "de hoje em diante"},
        {[](TAcordo& a) {
             a.Plano[1].Vencimento = {2072, 2, 15};
         },
         "deve ser até"},
        {[](TAcordo& a) { a.Classificacao.ClienteConta.clear(); }, "Conta Corrente em Branco"},
        {[](TAcordo& a) { a.FormaDaEntrada = "VENTO"; }, "[VENTO]"},
        // As when another workstation changed it meanwhile.
        {[](TAcordo& a) { a.Titulos[1].Titulo.NumeroDocumento = "5"; }, "A2"},
        {[](TAcordo&) { Sql("alter table bordero add constraint recusa check (plano<>'04/04')"); }, "recusa"},
        {[](TAcordo&) { DefineDireito("CprExcluirReceber", false); }, "direito"}};
    for (const auto& [estraga, motivo] : casos) {
        TAcordo acordo = Proposto();
        estraga(acordo);
        EXPECT_TRECHO(RecusaDe([&] { LancaAcordo(acordo, HojeDoTeste); }), motivo);
        EXPECT_THAT(ColunasDosTitulos("documento"), ElementsAre("A1", "A2", "F1")) << motivo;
        EXPECT_EQ(Valor("select (select count(*) from hstcobra)+(select count(*) from bordero)"), "0") << motivo;
    }
    DefineDireito("CprExcluirReceber", true);
    Sql("alter table bordero drop constraint recusa");

    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',100)");
    Sql({"update recpag set custosecundario='LUZ' where recno=?", a1_.Recno});
    ASSERT_TRUE(RatAutomatico(a1_.Recno, HojeDoTeste));
    const TAcordo acordo = Proposto();
    Sql("insert into bordero (empresa,documento) values ('MATRIZ','CO-01/04-00000001'),('FILIAL','CO-01/04-00000002')");
    EXPECT_EQ(LancaAcordo(acordo, HojeDoTeste).Numero, "-00000002");
    EXPECT_THAT(ColunasDosTitulos("documento", "documento not like 'CO-%'"), ElementsAre("F1"));
    EXPECT_THROW(LancaAcordo(acordo, HojeDoTeste), TTituloMudou);
}

TEST_F(Acordos, AnAccountOrPaymentFormOutOfUseIsRefusedThoughTheOldTitlesHaveIt) {
    const TAcordo acordo = Proposto();
    const auto recusa = [&] { return RecusaDe([&] { LancaAcordo(acordo, HojeDoTeste); }); };
    Sql("update conta set ativa='N' where clienteconta='COBRANCA'");
    EXPECT_TRECHO(recusa(), "Conta Corrente [COBRANCA]");
    Sql("update conta set ativa='S'");
    Sql("update formapag set ativo='N' where descricao='BOLETO'");
    EXPECT_TRECHO(recusa(), "Forma de Pagamento [BOLETO]");
}

TEST_F(Acordos, AnInstalmentThatAnotherClientTakesOverIsOnHisPage) {
    Sql("insert into cliente (id_cliente,fantasia,nome,empresa) values (10,'LUA','LUA LTDA','MATRIZ')");
    LancaAcordo(Proposto(), HojeDoTeste);
    TDataset& titulos = Abre().RecPag();
    ASSERT_TRUE(titulos.Localiza("documento", "CO-02/04-00000001"));
    titulos.Edita();
    robo.Sim("Deseja passá-lo a [LUA]");
    titulos["cliente"] = "LUA";
    titulos.Grava();
    const TFichaDevedor lua{.Fantasia = "LUA", .Id = 10, .Nome = "LUA LTDA"};
    EXPECT_EQ(ParcelasDoCliente(lua).Total(), 1);
    EXPECT_EQ(ParcelasDoCliente(sol_).Total(), 3);
    robo.Nao("nem todas as parcelas deste parcelamento são de [LUA]");
    EXPECT_THROW(FolhaDoAcordo(lua, "MATRIZ", "-00000001"), TAborto) << "she would sign for all of it";
}

TEST_F(Acordos, WhoeverMayNotSeeAClientsRecordSharesHisAgreementsWithTheOthers) {
    TAcordo acordo = Proposto();
    Sql("update cliente set empresa='FILIAL' where id_cliente=9");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    AtualizaAlcance();
    acordo.Cliente = LeDevedores(HojeDoTeste).at(0).Ficha;
    ASSERT_EQ(acordo.Cliente.Nome, "");
    LancaAcordo(acordo, HojeDoTeste);
    EXPECT_EQ(Valor("select distinct cliente from bordero"), "PADARIA SOL/SOL LTDA");
    EXPECT_EQ(ParcelasDoCliente(acordo.Cliente).Total(), 4);
}

TEST_F(Acordos, ADownPaymentGoesToTheAccountOfItsFormIfTheSettingsSaySo) {
    DefineInterruptor("contacorrenteviculada");
    Sql("update formapag set clienteconta='CAIXA' where descricao='DINHEIRO'");
    LancaAcordo(Proposto(), HojeDoTeste);
    EXPECT_THAT(ColunasDosTitulos("clienteconta", "documento like 'CO-%'"),
                ElementsAre("CAIXA", "COBRANCA", "COBRANCA", "COBRANCA"));
}

TEST_F(Acordos, ADownPaymentToBeBroughtInCashGetsNoSlipUnlikeTheInstalments) {
    TAcordo acordo = Proposto();
    acordo.Plano.front().Vencimento = HojeDoTeste + 7;
    for (const auto& [forma, boletos] : {std::pair{"DINHEIRO", 3}, {"BOLETO", 4}}) {
        acordo.FormaDaEntrada = forma;
        EXPECT_EQ(ParcelasComBoleto(LancaAcordo(acordo, HojeDoTeste)).size(), boletos) << forma;
        acordo.Titulos = TitulosNegociaveis("PADARIA SOL", "MATRIZ", HojeDoTeste);
    }
}

/// Its date is proposed, and nobody billed the client for what the program had taken for paid.
TEST_F(Acordos, ADownPaymentBySlipIsOwedUntilTheSlipIsPaid) {
    TAcordo acordo = Proposto();
    EXPECT_TRECHO(PerguntaDoAcordo(acordo, HojeDoTeste), "A entrada, de R$ 60,00, fica recebida hoje");
    acordo.FormaDaEntrada = "BOLETO";
    EXPECT_THAT(PerguntaDoAcordo(acordo, HojeDoTeste).toStdString(), Not(HasSubstr("recebida")));
    const TAcordoLancado lancado = LancaAcordo(acordo, HojeDoTeste);
    EXPECT_FALSE(lancado.Titulos.front().Pago());
    EXPECT_EQ(ParcelasComBoleto(lancado).size(), 4);
    EXPECT_EQ(Valor("select ocorrencia from bordero limit 1"), "Pendente");
}

TEST_F(Acordos, WhoeverGaveAChequeForAnInstalmentGetsNoSlipForItUnasked) {
    TAcordo acordo = Proposto();
    acordo.Plano[0].Cheque = "850011";
    acordo.Plano[2].Cheque = "850012";
    acordo.FormaDaEntrada.clear();
    const std::vector<TTitulo> titulos = LancaAcordo(acordo, HojeDoTeste).Titulos;
    EXPECT_THAT(TextosDe(titulos, &TTitulo::FormaPagamento), ElementsAre("CHEQUE", "BOLETO", "CHEQUE", "BOLETO"));
    robo.Nao("cheque ou cartão em CO-03/04-00000001 (850012). ");
    EXPECT_THROW(BoletoEmitir(titulos), TAborto);
    EXPECT_EQ(Valor("select count(*) from fatotitulo where fato='E'"), "0");
    robo.Janela<TBoletoBancario>([](TBoletoBancario& form) { EXPECT_EQ(form.ArqBoleto.Total(), 2); });
    BoletoEmitir({titulos[1], titulos[3]});
}

TEST_F(Acordos, InstalmentsToBePaidBySlipStaySoThoughOneBeforeThemWasToBePaidByCheque) {
    TAcordo acordo = Proposto();
    acordo.ComEntrada = false;
    acordo.Plano[0].Cheque = "850011";
    LancaAcordo(acordo, HojeDoTeste);
    TFormAcordo form(sol_, "MATRIZ", TitulosDasParcelas(ParcelasDoAcordo("MATRIZ", "-00000001")));
    EXPECT_EQ(form.Forma->Texto(), "BOLETO");
}

TEST_F(Acordos, ADownPaymentMustLeaveSomethingAndADiscountNeedsItsRelease) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    Preenche(form.Entrada, "311");
    robo.Ok("a entrada deve ser menor");
    Clica(form, "Confirmar");
    EXPECT_EQ(form.ControleAtivo(), form.Entrada);
    Preenche(form.Entrada, "0");

    Preenche(form.PrimeiroVencimento, "15042042");
    robo.Ok("o primeiro vencimento deve ser uma data válida, de hoje a 15/03/2026");
    Clica(form, "Confirmar");
    Preenche(form.PrimeiroVencimento, "15042024");

    Preenche(form.Negociado, "305");
    DefineDireito("liberajuros", false);
    robo.Ok("nenhum usuário tem direito a liberar [Liberação de Juros]");
    Clica(form, "Confirmar");
    EXPECT_THAT(ColunasDosTitulos("documento"), ElementsAre("A1", "A2", "F1"));
}

TEST_F(Acordos, LeftOpenOverTheWeekendItCountsTheInterestUntilToday) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    DefineDireito("liberajuros", false);
    FixaRelogio(HojeDoTeste + 3);
    robo.Ok("os encargos até hoje").Sim("no total de R$ 311,90");
    Clica(form, "Confirmar");
    Clica(form, "Confirmar");
    EXPECT_THAT(Linhas("select valorprevisto from recpag where documento like 'CO-%'"), ElementsAre("311,9"));
}

/// The down payment was to come that day, and was stored as received.
TEST_F(Acordos, AQuestionThatIsAnsweredTheNextMorningIsNotForThatDay) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    Preenche(form.Entrada, "100");
    Preenche(form.DataEntrada, "16032024");
    form.FormaDaEntrada->DefineTexto("DINHEIRO");
    robo.Janela("confirma o parcelamento",
                [](QWidget& pergunta) {
                    FixaRelogio(HojeDoTeste + 1);
                    Clica(pergunta, "Sim");
                })
        .Ok("os encargos até hoje");
    Clica(form, "Confirmar");
    EXPECT_THAT(Linhas("select tipo,documento from recpag where documento like 'CO-%'"), ElementsAre());
}

TEST_F(Acordos, IsFiledAsTheSlipSettingsSayAndTheChartOfAccountsOffersWhatTheCentreTakes) {
    Sql("insert into ccustos (descricao,tipox) values ('AAA','R'),('ZZZ','R')");
    Sql("insert into prisec (principal,secundario) values ('COM ITENS','ZZZ')");
    Sql("update recpag set custoprincipal='DO TITULO',custosecundario='DO TITULO'");
    Sql("update configferrolimbado set boletocontacorrente='CAIXA',boletocentroresultado='COM ITENS'");
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    EXPECT_THAT(
        (QStringList{form.Forma->Texto(), form.Conta->Texto(), form.Centro->Texto(), form.PlanoDeContas->Texto()}),
        ElementsAre("BOLETO", "CAIXA", "COM ITENS", "DO TITULO"));
    for (const auto& [centro, primeiro] : {std::pair{"COM ITENS", "ZZZ"}, {"SEM ITENS", "AAA"}}) {
        form.Centro->DefineTexto(centro);
        form.PlanoDeContas->Limpa();
        Foco(form.PlanoDeContas);
        ASSERT_TRUE(EsperaAte(QApplication::activePopupWidget));
        Tecla(form, Qt::Key_Down);
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(form.PlanoDeContas->Texto(), primeiro);
    }
}

TEST_F(Acordos, TheInstalmentsAreNotPaidToAnotherCompanyBecauseTheSettingsNameItsAccount) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('DO SUL','FILIAL','SUL'),('DE TODAS','','SETE'),"
        "('GAVETA','FILIAL','')");
    const auto proposta = [](const QString& padrao, const QString& empresa, const QString& conta) {
        Sql({"update configferrolimbado set boletocontacorrente=?", padrao});
        return ClassificacaoProposta({.Empresa = empresa, .ClienteConta = conta}).ClienteConta.toStdString();
    };
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", "DO SUL"), "DO SUL");
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", "DE TODAS"), "DE TODAS");
    EXPECT_EQ(proposta("DE TODAS", "FILIAL", "DO SUL"), "DE TODAS");
    EXPECT_EQ(proposta("COBRANCA", "MATRIZ", "CAIXA"), "COBRANCA");
    // The two share it.
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", "COBRANCA"), "COBRANCA");
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", "GAVETA"), "DO SUL");
    Sql("delete from conta where clienteconta='DO SUL'");
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", ""), "COBRANCA");
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", "GAVETA"), "COBRANCA");
    // Its own bank account issues no slips, which go out by the other one's.
    Sql("insert into conta (clienteconta,empresa,nomebanco) values ('SEM BOLETO','FILIAL','BANCO DO BRASIL')");
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", ""), "COBRANCA");
    Sql("update conta set nomecedente='' where clienteconta='COBRANCA'");
    EXPECT_EQ(proposta("COBRANCA", "FILIAL", ""), "SEM BOLETO");
}

TEST_F(Acordos, AClickInTheBoxMarksAndChequesOutlastRetypedTerms) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    Preenche(form.Parcelas, "2");
    ClicaCelula(form.DbgPlano, 1, "cheque");
    PreencheCelula(form.DbgPlano, "cheque", "555\n");
    Preenche(form.Parcelas, "12");
    QTest::mouseClick(form.DbgTitulos->viewport(), Qt::LeftButton, {},
                      {12, form.DbgTitulos->rowViewportPosition(1) + 9});
    EXPECT_TRUE(EsperaAte([&] { return form.Principal->Valor() == 100; }));
    EXPECT_EQ(TextosDaColuna(form.DbgPlano, "cheque").value(1), "555");
}

/// The title that had just been left out was replaced by an agreement over all three, and asked for again.
TEST_F(Acordos, ThePlanIsThatOfTheMarkedTitlesThoughTheWaitForTheirAccountWasGivenUp) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    Protege([&] {
        TConexao::Desistiu = true;
        DuploClique(form.DbgTitulos, 0, "documento");
    });
    EXPECT_EQ(TextosDaColuna(form.DbgPlano, "valor"), QStringList{form.Negociado->Texto()});
}

TEST_F(Acordos, DatesAndValuesTypedInThePlanOutlastTermsThatProposeThemAsBefore) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    Preenche(form.Parcelas, "2");
    ClicaCelula(form.DbgPlano, 1, "vencimento");
    PreencheCelula(form.DbgPlano, "vencimento", "20052024\n");
    PreencheCelula(form.DbgPlano, "valor", "100\n");
    const QStringList datas = TextosDaColuna(form.DbgPlano, "vencimento");
    EXPECT_EQ(datas.value(1), "20/05/2024");

    const QStringList valores = TextosDaColuna(form.DbgPlano, "valor"), refeitos{"200,00", "200,00"};
    const QString principal = form.Negociado->Texto();

    // Another debt is no reason to fall due on another day, nor another day to pay in other parts.
    Preenche(form.Negociado, "400");
    EXPECT_EQ(TextosDaColuna(form.DbgPlano, "vencimento"), datas);
    EXPECT_EQ(TextosDaColuna(form.DbgPlano, "valor"), refeitos);
    EXPECT_THAT(TextoDaJanela(form).toStdString(), HasSubstr("Os valores digitados no plano foram refeitos"));
    Preenche(form.Negociado, principal);
    Preenche(form.PrimeiroVencimento, "25032024");
    EXPECT_EQ(TextosDaColuna(form.DbgPlano, "valor"), valores);
    EXPECT_EQ(TextosDaColuna(form.DbgPlano, "vencimento"), QStringList({"25/03/2024", "25/04/2024"}));
}

TEST_F(Acordos, ATitlePaidOrTakenOverMeanwhileMakesTheWindowReadTheListAgain) {
    Sql("update recpag set operador='ANA'");
    DefineDireito("cprverusuariologado", false);
    for (const bool pago : {false, true}) {
        TFormAcordo form(sol_, "MATRIZ");
        pago ? void(BaixaTitulo(a1_, HojeDoTeste, 100)) : Sql("update recpag set operador='RUI' where documento='A1'");
        robo.Sim("confirma o parcelamento").Ok(pago ? "A1" : "não tem direito a ver");
        Clica(form, "Confirmar");
        EXPECT_THAT(TextosDaColuna(form.DbgPlano, "valor"), ElementsAre("206,00"));
        EXPECT_EQ(Valor("select count(*) from bordero"), "0");
        Sql("update recpag set operador='ANA'");
    }
}

}  // namespace
}  // namespace torvic
