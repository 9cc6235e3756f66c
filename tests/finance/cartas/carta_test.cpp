#include "finance/cartas/carta.h"

#include "core/estado/variaveis.h"
#include "finance/cartas/form_carta.h"
#include "finance/cobranca/cobranca.h"
#include "platform/report/leiaute/paginacao.h"
#include "reports/visor/visores.h"
#include "support/financeiro/devedor.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class Cartas : public TTesteDeDevedor {};

TEST_F(Cartas, ALetterListsTheDebtIsRecordedAndLeadsToTheNextNotice) {
    Sql("update configquilar set cobencargos=10.2,cobendereco='Av. Sete, 70',cobcidadeestado='Salvador - BA',"
        "cobtelefone='(71) 3333-0000',cobmensagemcarta='Departamento de cobrança'");
    Lanca({.Cliente = "SEM CADASTRO", .DataVencimento = HojeDoTeste - 1});
    Lanca({.Documento = "B1", .DataVencimento = HojeDoTeste - 1});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    const TCartas cartas = MontaCartas(dividas, "Pague [já].", HojeDoTeste);
    EXPECT_THAT(cartas.SemEndereco, ElementsAre("SEM CADASTRO"));
    EXPECT_EQ(Prepara(CarregaModelo(cartas.Pedido)).TotalPaginas(), 2);
    EXPECT_THAT(Impresso(cartas.Pedido, "carta"),
                AllOf(HasSubstr("SOL LTDA"), HasSubstr("Rua do Forno, 7"),
                      HasSubstr("A1 | 14/02/2024 | 30 | 100,00 | 105,00"), HasSubstr("Totais | 300,00 | 311,00"),
                      HasSubstr("| 31,72"), HasSubstr("| 342,72"), HasSubstr("Pague [já].")));
    const TDocumento longas =
        Prepara(CarregaModelo(MontaCartas(dividas, QString("Pague.\n").repeated(60), HojeDoTeste).Pedido));
    for (const auto& [pagina, nome] : {std::pair{1, "ACME COMÉRCIO LTDA"}, {3, "SOL LTDA"}}) {
        EXPECT_TRECHO(TextoDoDocumento(longas, pagina), nome);
        EXPECT_EQ(TextoDoDocumento(longas, pagina + 1).remove("Pague.").simplified(),
                  QString(nome) + " Departamento de cobrança")
            << "or the page could go to another client; a text has no titles of columns above it";
    }

    TCobranca mesa;
    mesa.EditarCobranca("SOL");
    robo.Janela<TFormCarta>([](TFormCarta& form) {
        SalvaPng(form, "carta_dialogo");
        Clica(form, "Imprimir");
    });
    robo.Sim("(XX)").Janela<TPreImprimeFast>([](auto&) {}).Sim("registra o envio de 1");
    Clica(mesa, "Carta");
    EXPECT_THAT(Linhas("select cliente,ocorrencia from ocorreuhst"), ElementsAre("PADARIA SOL|EMITIDA CARTA 1. AVISO"));

    robo.Janela<TFormCarta>([](TFormCarta& form) {
        EXPECT_EQ(form.Aviso->currentIndex(), 1);
        EXPECT_TRECHO(form.TextoCarta->Texto(), "regularizar a situação");
        Preenche(form.TextoCarta, "Último aviso.");
        form.close();
    });
    robo.Sim("de todos os clientes");
    Clica(mesa, "Carta");
    EXPECT_EQ(LeTextosDeCarta()[1], "Último aviso.");
    robo.Janela<TFormCarta>([](TFormCarta& form) {
        Preenche(form.TextoCarta, "José, o seu cheque voltou.");
        form.close();
    });
    robo.Janela("de todos os clientes", [](QWidget& pergunta) { Tecla(pergunta, Qt::Key_Return); });
    Clica(mesa, "Carta");
    EXPECT_EQ(LeTextosDeCarta()[1], "Último aviso.") << "the others would read what concerns him";
    RegistraCartas(cartas, 4);
    EXPECT_EQ(Valor("select count(*) from ocorreuhst where ocorrencia='EMITIDA CARTA 4. AVISO'"), "2");
    EXPECT_EQ(ProximoAviso(devedores.at(1)), 4);
    Sql("update ocorreuhst set datahoracontato='2024-02-13 18:00'");
    EXPECT_EQ(ProximoAviso(devedores.at(1)), 0) << "those were about debts that he has paid";
}

TEST_F(Cartas, ATextThatAColleagueChangedMeanwhileIsNotReplacedUnasked) {
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    TFormCarta form(dividas, dividas.at(0));
    Sql("update configferrolimbado set textocarta1='dela',textocarta2='idem'");
    Preenche(form.TextoCarta, "meu");
    robo.Ok("foi alterado em outra estação");
    Clica(form, "Gravar textos");
    EXPECT_EQ(LeTextosDeCarta()[0], "dela");
    Clica(form, "Gravar textos");
    EXPECT_EQ(LeTextosDeCarta()[0] + ' ' + LeTextosDeCarta()[1], "meu idem");
}

TEST_F(Cartas, NoLetterDemandsWhatWasPaidWhileItsDialogWasOpenNorWhatTheFilterLeftOut) {
    Lanca({.Cliente = "PADARIA SOL", .Documento = "A3", .DataVencimento = HojeDoTeste - 1});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {.AtrasoMinimo = 2});
    TFormCarta form(dividas, dividas.at(0));
    Ativa(form);
    ASSERT_TRUE(BaixaTitulo(a1_, HojeDoTeste, 105));
    robo.Sim("(XX)").Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        EXPECT_THAT(TextoDoDocumento(visor.Documento()).toStdString(),
                    AllOf(HasSubstr("A2 |"), Not(HasSubstr("A1 |")), Not(HasSubstr("A3 |"))));
    });
    robo.Nao("registra o envio de 1");
    Clica(form, "Imprimir");
    // His name is corrected, and he owes it still.
    Sql("update cliente set fantasia='PADARIA DO SOL' where id_cliente=9");
    Sql("update recpag set cliente='PADARIA DO SOL' where cliente='PADARIA SOL'");
    robo.Sim("(XX)").Janela<TPreImprimeFast>([](auto&) {}).Nao("registra o envio de 1");
    Clica(form, "Imprimir");
    ASSERT_TRUE(BaixaTitulo(a2_, HojeDoTeste, 206));
    robo.Sim("(XX)").Ok("não há saldo vencido");
    Clica(form, "Imprimir");
}

TEST_F(Cartas, WhoeverMailsThoseOfSeveralClientsIsToldThatEachGetsThemAll) {
    Lanca({.DataVencimento = HojeDoTeste - 1});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) { Clica(visor, "E-mail"); })
        .Nao("há aqui documentos de clientes diferentes");
    ImprimeFast(MontaCartas(dividas, "Pague.", HojeDoTeste).Pedido);
    EXPECT_FALSE(MontaCartas(std::span(dividas).first(1), "Pague.", HojeDoTeste).Pedido.Saida.DeVariosClientes);
}

TEST_F(Cartas, ATextWrittenToOneClientGoesToNoOtherUnasked) {
    Lanca({.DataVencimento = HojeDoTeste - 1});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    TFormCarta form(dividas, dividas.at(0));
    Preenche(form.TextoCarta, "O seu cheque voltou.");
    form.Destino->DefineIndice(1);
    robo.Nao("com [ACME] escolhido vai nas cartas de todos");
    Clica(form, "Imprimir");

    Preenche(form.TextoCarta, "Boas festas. Pague antes delas.");
    robo.Janela<TPreImprimeFast>([](auto&) {}).Nao("registra o envio de 2");
    Clica(form, "Imprimir");
}

TEST_F(Cartas, AnotherSellersClientIsNotSaidToHaveNoAddress) {
    Sql("update cliente set vendedor='RUI'");
    DefineDireito("cliveroutrovendedor", false);
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    TFormCarta form(dividas, dividas.at(0));
    robo.Sim("(XX)").Ok("ou do direito a vê-lo: PADARIA SOL");
    Clica(form, "Imprimir");
}

TEST_F(Cartas, ALetterIsDatedInTheCityOfTheCompanyThatDemands) {
    Variaveis.EmpresaCidade = "SÃO PAULO";
    Sql("update configquilar set cobtelefone='(71) 3333-0000',cobemail='cobranca@sete.com'");
    Sql("update empresa set razaosocial='Filial Ltda',endereco='Rua do Sul',numero='9',bairro='Centro',cidade='OLINDA',"
        "cep='53000-000',telefone='(81) 3333-1111' where descricao='FILIAL'");
    Variaveis.EmpresaVisivel << "FILIAL";
    Sql("insert into cliente (id_cliente,fantasia,endereco,empresa) values (76,'MERCADO','RUA A','MATRIZ'),"
        "(77,'MERCADO','RUA B','FILIAL')");
    Lanca({.Empresa = "FILIAL", .Cliente = "MERCADO", .DataVencimento = {2024, 1, 2}});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    EXPECT_THAT(Impresso(MontaCartas(dividas, "Pague.", HojeDoTeste).Pedido, "cartas_de_duas"),
                AllOf(HasSubstr("SÃO PAULO, 15 de"), HasSubstr("OLINDA, 15 de"), HasSubstr("RUA B"),
                      Not(HasSubstr("RUA A")), HasSubstr("Rua do Sul, 9"), HasSubstr("(71) 3333-0000")))
        << "only the telephone of the desk was typed in the settings";

    // One that the firm changed in the first versions has its sender and place elsewhere.
    const QString modelo = PreparaCaminho("fastreport/cartacobranca.fr3");
    const auto apaga = qScopeGuard([&] { QFile::remove(modelo); });
    GravaArquivo(modelo,
                 "modelo 1\ndetalhe Frx01\n  linha 20\n    texto 0 0 170 12 \"[Frx02.remetente]\" quebra\n"
                 "    texto 0 14 170 5 \"[Frx02.local]\"\n");
    const auto daFilial = FiltraDevedores(devedores, {.Empresa = "FILIAL"});
    EXPECT_THAT(Impresso(MontaCartas(daFilial, "Pague.", HojeDoTeste).Pedido, "carta_antiga"),
                AllOf(HasSubstr("Rua do Sul, 9"), HasSubstr("(71) 3333-0000"), HasSubstr("OLINDA, 15 de")));
}

TEST_F(Cartas, NoLetterDunsACreditAndOneForTwoCompaniesIsTheFirms) {
    Sql("update configgeral set empresa='Grupo Sete'");
    Sql("update empresa set razaosocial='Filial Ltda' where descricao='FILIAL'");
    MostraFilial();
    Lanca({.Empresa = "FILIAL", .Cliente = "PADARIA SOL", .DataVencimento = {2024, 1, 2}});
    Lanca({.DataVencimento = HojeDoTeste - 1, .ValorPrevisto = -50});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    const TCartas cartas = MontaCartas(dividas, "Pague.", HojeDoTeste);
    EXPECT_THAT(Impresso(cartas.Pedido, "carta_do_grupo"),
                AllOf(HasSubstr("Grupo Sete"), Not(HasSubstr("Filial Ltda"))));
    const QScopedValueRollback moeda(Variaveis.MoedaSimbolo, QString("Kz"));
    EXPECT_THAT(Impresso(MontaCartas(dividas, "Pague.", HojeDoTeste).Pedido, "carta_de_angola"),
                AllOf(HasSubstr("Total a pagar Kz"), Not(HasSubstr("R$"))));
    RegistraCartas(cartas, 0);
    EXPECT_THAT(Linhas("select cliente from ocorreuhst"), ElementsAre("PADARIA SOL"));

    Variaveis.EmpresaVisivel = {"MATRIZ"};
    EXPECT_EQ(ProximoAviso({.Ficha = sol_}), 1);
}

}  // namespace
}  // namespace torvic
