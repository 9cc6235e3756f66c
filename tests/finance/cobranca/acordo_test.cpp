#include "finance/acordos/acordo.h"

#include "common/titulos/bordero.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "finance/acordos/acompanhamento.h"
#include "finance/acordos/form_acordo.h"
#include "finance/carne/define_carne.h"
#include "finance/cartas/form_carta.h"
#include "finance/cobranca/cobranca.h"
#include "finance/cobranca/form_contato.h"
#include "finance/titulos/rateio_automatico.h"
#include "reports/visor/visores.h"
#include "support/financeiro/cobranca.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

QStringList Linhas(const TSql& sql) {
    return TextosDasLinhas(LeSql(sql));
}

std::string Impresso(const TPedidoFast& pedido, const QString& nome) {
    const TDocumento documento = Prepara(CarregaModelo(pedido));
    SalvaPng(documento, nome);
    EXPECT_THAT(DefeitosDoDocumento(documento), IsEmpty());
    return TextoDoDocumento(documento).toStdString();
}

/// PADARIA SOL, with a fine of 2 and a daily interest of 0,1, owes A1 (105,00 corrected) and A2 (206,00).
class Acordos : public TTesteDeCobranca {
protected:
    Acordos() {
        Sql("insert into cliente (id_cliente,fantasia,nome,empresa,multa,juros,cpf,endereco,numero,cidade,uf,cep) "
            "values "
            "(9,'PADARIA SOL','SOL LTDA','MATRIZ',2,0.1,'529.982.247-25','Rua do "
            "Forno','7','Salvador','BA','40130-000')");
        a1_ = LancaBoleto(
            {.Cliente = "PADARIA SOL", .Documento = "A1", .DataVencimento = {2024, 2, 14}, .NumeroDocumento = "77"});
        a2_ = LancaBoleto(
            {.Cliente = "PADARIA SOL", .Documento = "A2", .DataVencimento = {2024, 3, 5}, .ValorPrevisto = 200});
    }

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

    const TFichaDevedor sol_{.Fantasia = "PADARIA SOL", .Id = 9, .Nome = "SOL LTDA"};
    TTitulo a1_, a2_;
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
    });
    robo.Ok("as parcelas somam 307,34").Sim("A1 (77)").Janela<TPreImprime>([](auto&) {});
    Clica(mesa, "Parcelamento");

    EXPECT_THAT(
        ColunasDosTitulos(
            "documento,tipo,datavencimento,valorprevisto,valorreal,formapagamento,numerodocumento,historico"),
        ElementsAre("A3|2|15/04/2024|100||BOLETO||",
                    "CO-01/04-00000001|4|15/03/2024|60|60|DINHEIRO||Parcelamento N.-00000001 Parcela 01/04",
                    "CO-02/04-00000001|2|15/04/2024|83,67||BOLETO||Parcelamento N.-00000001 Parcela 02/04",
                    "CO-03/04-00000001|2|15/05/2024|83,67||BOLETO||Parcelamento N.-00000001 Parcela 03/04",
                    "CO-04/04-00000001|2|15/06/2024|83,66||BOLETO|555|Parcelamento N.-00000001 Parcela 04/04 ITAU"));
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
    EXPECT_THAT(
        Impresso(FolhaDoAcordo(sol_, "MATRIZ", "-00000001"), "folha_parcelamento"),
        AllOf(HasSubstr("A2 | 05/03/2024 | 200,00"), HasSubstr("CO-04/04-00000001 | 15/06/2024 | 80,70 | 83,66")));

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

TEST_F(Acordos, AnInstalmentGetsItsLeafAndTheBanksReturnSettlesItInTheBordero) {
    Sql("update conta set layoutboleto='lCarne'");
    const std::vector<TBoleto> boletos = NumeraBoletos(LancaAcordo(Proposto()).Titulos);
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

TEST_F(Acordos, AnInstalmentIsSettledWhenArchivedOrReplacedAndPendingWhenReopened) {
    LancaAcordo(Proposto());
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=0 where documento like 'CO-01%'");
    Sql("insert into hstconta (empresa,documento,tipo,datapagamento) values "
        "('MATRIZ','CO-02/04-00000001','4','2024-04-16')");
    Sql("delete from recpag where documento like 'CO-02%'");
    Lanca({.Tipo = TTipoTitulo::ComissaoPaga,
           .Documento = "CO-03/04-00000001",
           .DataPagamento = HojeDoTeste,
           .ValorReal = 1});
    TAcordo segundo = Proposto();
    segundo.Titulos = {segundo.Titulos.back()};
    // The counter set back must not give the first agreement's documents again.
    Sql("update contador set cobranca=0");
    EXPECT_EQ(LancaAcordo(segundo).Numero, "-00000002");
    AtualizaBordero();
    EXPECT_THAT(Linhas("select ocorrencia,datapagamento from bordero order by recno limit 4"),
                ElementsAre("Pendente|", "Liquidado|16/04/2024", "Pendente|", "Liquidado|15/03/2024"));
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
        {[](TAcordo& a) { a.Titulos[0].Titulo.DocumentoAuxiliar = "DT-1"; }, "faz parte do grupo"},
        {[](TAcordo& a) {
             a.Plano = GeraPlano({a.Negociado = 299, 0, {}, 1, HojeDoTeste});
         },
         "menor que o principal"},
        {[](TAcordo& a) { a.Plano[1].Valor += std::exchange(a.Plano[2].Valor, 0); }, "maior que zero"},
        {[](TAcordo& a) { a.Plano[1].Vencimento = HojeDoTeste - 1; }, "de hoje em diante"},
        {[](TAcordo& a) { a.Classificacao.ClienteConta.clear(); }, "Conta Corrente em Branco"},
        {[](TAcordo& a) { a.FormaDaEntrada = "VENTO"; }, "[VENTO]"},
        // As when another workstation changed it meanwhile.
        {[](TAcordo& a) { a.Titulos[1].Titulo.NumeroDocumento = "5"; }, "A2"},
        {[](TAcordo&) { Sql("alter table bordero add constraint recusa check (plano<>'04/04')"); }, "recusa"},
        {[](TAcordo&) { DefineDireito("CprExcluirReceber", false); }, "direito"}};
    for (const auto& [estraga, motivo] : casos) {
        TAcordo acordo = Proposto();
        estraga(acordo);
        EXPECT_TRECHO(RecusaDe([&] { LancaAcordo(acordo); }), motivo);
        EXPECT_THAT(ColunasDosTitulos("documento"), ElementsAre("A1", "A2")) << motivo;
        EXPECT_EQ(Valor("select (select count(*) from hstcobra)+(select count(*) from bordero)"), "0") << motivo;
    }
    DefineDireito("CprExcluirReceber", true);
    Sql("alter table bordero drop constraint recusa");

    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',100)");
    Sql({"update recpag set custosecundario='LUZ' where recno=?", a1_.Recno});
    ASSERT_TRUE(RatAutomatico(a1_.Recno, HojeDoTeste));
    const TAcordo acordo = Proposto();
    EXPECT_EQ(LancaAcordo(acordo).Numero, "-00000001");
    EXPECT_THAT(ColunasDosTitulos("documento", "documento not like 'CO-%'"), IsEmpty());
    EXPECT_THROW(LancaAcordo(acordo), TTituloMudou);
}

TEST_F(Acordos, ADownPaymentMustLeaveSomethingAndADiscountNeedsItsRelease) {
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
    Preenche(form.Entrada, "311");
    robo.Ok("a entrada deve ser menor");
    Clica(form, "Confirmar");
    EXPECT_EQ(form.ControleAtivo(), form.Entrada);
    Preenche(form.Entrada, "0");

    Preenche(form.Negociado, "305");
    DefineDireito("liberajuros", false);
    robo.Ok("nenhum usuário tem direito a liberar [Liberação de Juros]");
    Clica(form, "Confirmar");
    EXPECT_THAT(ColunasDosTitulos("documento"), ElementsAre("A1", "A2"));
}

TEST_F(Acordos, TheChartOfAccountsOffersWhatTheCentreTakes) {
    Sql("insert into ccustos (descricao,tipox) values ('AAA','R'),('ZZZ','R')");
    Sql("insert into prisec (principal,secundario) values ('COM ITENS','ZZZ')");
    TFormAcordo form(sol_, "MATRIZ");
    Ativa(form);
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

TEST_F(Acordos, ATitlePaidMeanwhileMakesTheWindowReadTheListAgain) {
    TFormAcordo form(sol_, "MATRIZ");
    ASSERT_TRUE(BaixaTitulo(a1_, HojeDoTeste, 100));
    robo.Sim("confirma o parcelamento").Ok("A1");
    Clica(form, "Confirmar");
    EXPECT_THAT(TextosDaColuna(form.DbgPlano, "valor"), ElementsAre("206,00"));
    EXPECT_EQ(Valor("select count(*) from bordero"), "0");
}

TEST_F(Acordos, ALetterListsTheDebtIsRecordedAndLeadsToTheNextNotice) {
    Sql("update configquilar set cobencargos=10,cobendereco='Av. Sete, 70',cobcidadeestado='Salvador - BA',"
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
                      HasSubstr("| 31,10"), HasSubstr("| 342,10"), HasSubstr("Pague [já].")));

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
    robo.Sim("deseja gravar");
    Clica(mesa, "Carta");
    EXPECT_EQ(LeTextosDeCarta()[1], "Último aviso.");
    RegistraCartas(cartas, 4);
    EXPECT_EQ(Valor("select count(*) from ocorreuhst where ocorrencia='EMITIDA CARTA 4. AVISO'"), "2");
}

TEST_F(Acordos, NoLetterDunsACreditAndOneForTwoCompaniesIsTheFirms) {
    Sql("insert into empresa (descricao,razaosocial) values ('FILIAL','Filial Ltda')");
    Variaveis.EmpresaVisivel << "FILIAL";
    Lanca({.Empresa = "FILIAL", .Cliente = "PADARIA SOL", .DataVencimento = {2024, 1, 2}});
    Lanca({.DataVencimento = HojeDoTeste - 1, .ValorPrevisto = -50});
    const auto devedores = LeDevedores(HojeDoTeste);
    const auto dividas = FiltraDevedores(devedores, {});
    const TCartas cartas = MontaCartas(dividas, "Pague.", HojeDoTeste);
    EXPECT_THAT(Impresso(cartas.Pedido, "carta_do_grupo"), Not(HasSubstr("Filial Ltda")));
    RegistraCartas(cartas, 0);
    EXPECT_THAT(Linhas("select cliente from ocorreuhst"), ElementsAre("PADARIA SOL"));

    Variaveis.EmpresaVisivel = {"MATRIZ"};
    EXPECT_EQ(ProximoAviso(sol_), 1);
}

TEST_F(Acordos, AStatementLeavesOutWhatWasPaidSinceTheDeskWasRead) {
    TCobranca mesa;
    mesa.EditarCobranca("SOL");
    Sql("update recpag set tipo='4',datapagamento='2024-03-15' where documento='A1'");
    Clica(mesa, "Extrato");
    auto* visor = FormAberto<TVisorRelatorio>();
    ASSERT_TRUE(visor);
    EXPECT_THAT(TextoDoDocumento(visor->Documento()).toStdString(), AllOf(HasSubstr("A2"), Not(HasSubstr("A1"))));
    visor->close();
}

TEST_F(Acordos, ThePrePrintedBookPrintsWhereItsDesignerPutsTheFields) {
    std::vector<TTitulo> titulos;
    for (int i = 5; i > 0; --i)
        titulos.push_back(
            Lanca({.Documento = QString("C%1").arg(i), .DataVencimento = HojeDoTeste + i, .ValorPrevisto = 50}));
    const auto paginas = [&] { return TEstoqueMovimentoCarne{TConfigCarne::Le(), FolhasDoCarne(titulos)}.Paginas(); };
    const auto primeiroValor = [&] { return std::get<TOpTexto>(paginas().Paginas[0].Operacoes.at(6)); };
    EXPECT_EQ(paginas().Papel, QSizeF(213, 450));
    ASSERT_EQ(paginas().TotalPaginas(), 2);
    EXPECT_THAT(TextoDoDocumento(paginas(), 2).toStdString(),
                AllOf(HasSubstr("C5"), HasSubstr("250,00"), Not(HasSubstr("C4"))));
    EXPECT_EQ(primeiroValor().Texto, "50,00");
    const QRectF antes = primeiroValor().Caixa;

    TDefineCarne form;
    Ativa(form);
    QTest::mouseClick(form.Pagina, Qt::LeftButton, {}, {230, 160});
    EXPECT_EQ(form.Campo->Texto(), "Valor 1");
    Preenche(form.Esquerda, "800");
    robo.Ok("[Valor 1] está fora da página");
    Clica(form, "Gravar");
    Preenche(form.Esquerda, "305");
    Foco(form.Pagina);
    Tecla(form, Qt::SHIFT | Qt::Key_Right);
    Tecla(form, Qt::Key_Right);
    SalvaPng(form, "define_carne");
    robo.Sim("deseja gravar");
    form.close();
    EXPECT_EQ(primeiroValor().Caixa, antes.translated(25.4, 0));
}

}  // namespace
}  // namespace torvic
