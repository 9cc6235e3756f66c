/*
 * Checks the settling of many titles at once, both through the TBaixaMultipla form and by direct
 * calls to SomaDaBaixa and BaixaTitulos. A test seeds rows with Lanca and plain SQL, acts, and
 * reads the table back with ColunasDosTitulos, one string per title with its columns joined by
 * "|". In the tipo column, 1 and 2 are open payables and receivables, 3 and 4 the settled ones.
 * Replies to dialogs are queued in robo before the click or key that raises them. Answering with
 * Nao leaves the titles open, so one test can change a field and ask again. HojeDoTeste is 15
 * March 2024, and the written dates are chosen around it.
 */
#include "finance/baixa/baixa_multipla.h"

#include "core/estado/variaveis.h"
#include "finance/titulos/marcacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/retorno_bancario.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

class BaixaMultipla : public TTesteDeContas {};

// Seven titles go in and only A and B may be settled. Each of the others fails for one reason:
// already paid, due one day after the period, payable instead of receivable, of a company outside
// the visible ones, or entered by another operator while the right to see other users' titles is
// off.
TEST_F(BaixaMultipla, PaysEachOpenTitleOfThePeriodOnItsDueDateAndTheListLosesTheOthers) {
    // Four decimals show that rounding is for display only: 10.1234 + 100 is asked about as R$
    // 110,12, yet the row must keep 10,1234 as the amount received.
    Lanca({.Documento = "A", .DataVencimento = {2024, 3, 1}, .ValorPrevisto = 10.1234_rs});
    Lanca({.Documento = "B", .DataVencimento = {2024, 3, 10}});
    Lanca({.Documento = "PAID", .DataVencimento = {2024, 3, 5}});
    Lanca({.Documento = "LATER", .DataVencimento = {2024, 3, 11}});
    Lanca({.Tipo = Pagar, .Documento = "PAYABLE", .DataVencimento = {2024, 3, 5}});
    Lanca({.Empresa = "UNSEEN", .Documento = "UNSEEN", .DataVencimento = {2024, 3, 5}});
    Lanca({.Documento = "A COLLEAGUE'S", .DataVencimento = {2024, 3, 5}, .Operador = "RUI"});
    DefineDireito("cprverusuariologado", false);
    TCprContas& contas = Abre();
    // Settles the title behind the list that Abre has just opened. The batch has to go by the
    // table and not by what was on screen, so this row must still show 7 March and 90 at the end.
    Sql("update recpag set tipo='4',datapagamento='2024-03-07',valorreal=90 where documento='PAID'");

    // The window's script and the two replies are queued first because they run while the click on
    // "Baixa" below is still in progress.
    robo.Janela<TBaixaMultipla>([](TBaixaMultipla& form) {
            Digita(form, "01032024\n10032024");
            SalvaPng(form, "baixa_multipla");
            Tecla(form, Qt::ALT | Qt::Key_S);
            EXPECT_FALSE(form.isVisible());
        })
        .Sim("ANA, confirma a Baixa de 2 lançamentos ( R$ 110,12 ) ?")
        .Ok("Foram Baixados ( 2 ) Lançamentos, ANA !!!");
    Clica(contas, "Baixa");

    // Rows come in the order of entry: A and B paid on their own due dates, PAID untouched, then
    // the four that were left out, with no payment date or amount.
    EXPECT_EQ(ColunasDosTitulos("tipo,datapagamento,valorreal,conciliado,clienteconta"),
              (QStringList{"4|01/03/2024|10,1234|NÃO|CAIXA", "4|10/03/2024|100|NÃO|CAIXA", "4|07/03/2024|90|NÃO|CAIXA",
                           "2|||NÃO|CAIXA", "1|||NÃO|CAIXA", "2|||NÃO|CAIXA", "2|||NÃO|CAIXA"}));
    EXPECT_EQ(TextosDaColuna(&contas.Grade(), "documento"), (QStringList{"A", "LATER"})) << "with the one at hand";
    EXPECT_TRUE(LinhasDoLog("Baixa Multipla").value(0).endsWith(" ( Qtde=2 )"));
}

// Each case pairs a title with the one selection field that should find it. Every title is settled
// in its own turn, so a later selection cannot count it again and the result has to be exactly 1.
TEST_F(BaixaMultipla, EachFieldNarrowsTheSelectionAndCompletesTheTitles) {
    // The client is entered twice under one name, so a lookup by name or activity that multiplied
    // rows would count the title twice. The apostrophe checks that the name reaches the SQL
    // intact.
    Sql("insert into cliente (fantasia,atividade) values ('D''AVILA','BAR'),('D''AVILA','BAR')");
    Sql("insert into conta (clienteconta) values ('ITAU')");
    Sql("insert into formapag (descricao) values ('CHEQUE')");
    Variaveis.EmpresaVisivel << "FILIAL";
    const std::pair<TTitulo, TSelecaoDeBaixa> casos[] = {
        {{.Empresa = "FILIAL"}, {.Empresa = "FILIAL"}},     {{.FormaPagamento = "PIX"}, {.FormaPagamento = "PIX"}},
        {{.Documento = "NF%"}, {.Documento = "NF%"}},       {{.Cliente = "D'AVILA"}, {.Cliente = "D'AVILA"}},
        {{.Cliente = "D'AVILA"}, {.Atividade = "BAR"}},     {{.Tipo = Pagar}, {.Tipo = Pagar}},
        {{.Tipo = ComissaoPagar}, {.Tipo = ComissaoPagar}},
    };
    // Stays open through the whole loop as a decoy: the "NF%" selection must match that text
    // literally. If it were taken as a pattern, NF1 would be found too and the count would be 2.
    Lanca({.Documento = "NF1"});
    // Copies each pair, because the period is written into the selection before it is used.
    for (auto [titulo, selecao] : casos) {
        const TTitulo aberto = Lanca(titulo);
        selecao.Inicio = selecao.Fim = HojeDoTeste;
        EXPECT_EQ(BaixaTitulos(selecao, {HojeDoTeste - 1, true, "ITAU", "DISTRIBUIDO", "CHEQUE"}), 1);
        // Settling also overwrites the title with what the complement carries. HojeDoTeste - 1
        // gives 14/03/2024, and the settled type is derived from the open one, so payables and
        // commissions go through the same check.
        EXPECT_EQ(ColunasDosTitulos("tipo,datapagamento,conciliado,clienteconta,tipolancamento,formapagamento",
                                    {"recno=?", aberto.Recno}),
                  QStringList{CodigoDoTipo(TipoQuitado(aberto.Tipo)) + "|14/03/2024|SIM|ITAU|DISTRIBUIDO|CHEQUE"});
    }
}

// A name alone does not tell the two clients apart, so the question lists each with its company.
// Once the company field leaves a single owner, that sentence has to go.
TEST_F(BaixaMultipla, TellsWhoseTheTitlesAreWhenTwoCompaniesHaveAClientOfThatName) {
    Variaveis.EmpresaVisivel << "FILIAL";
    Sql("insert into cliente (fantasia,empresa,cgc) values ('XIS','MATRIZ','1'),('XIS','FILIAL','2')");
    for (const char* empresa : {"MATRIZ", "FILIAL"}) Lanca({.Empresa = empresa, .Cliente = "XIS"});
    TBaixaMultipla form(Receber);
    Ativa(form);
    for (TEditData* data : {form.InicioMultiVencimento, form.FimMultiVencimento}) data->DefineData(HojeDoTeste);
    form.DbMultiCliente->DefineTexto("XIS");
    robo.Nao("de 2 lançamentos ( R$ 200,00 ) ?\n\nSão de XIS, de FILIAL e XIS, de MATRIZ.");
    Clica(form, "Siga");
    form.MultiEmpresa->DefineTexto("FILIAL");
    robo.Nao("de 1 lançamento ( R$ 100,00 ) ?");
    Clica(form, "Siga");
    EXPECT_FALSE(robo.Vistas().last().contains("São de"));
    // From here the fields no longer narrow the selection but change what the titles become, and
    // each adds its own warning to the question.
    form.MultiTipo->DefineTexto(Lancamento::Distribuidor);
    robo.Nao("deixam de contar no DRE");
    Clica(form, "Siga");
    form.MultiForma->DefineTexto("VISA");
    robo.Nao("A taxa de [VISA] não é abatida");
    Clica(form, "Siga");
}

// With today at 15 March, a period typed to the end of April instead of March takes in the title
// of 10 April. The title due today must not count as not yet due, which the calls ending on 31
// March check.
TEST_F(BaixaMultipla, SaysThatAMistypedMonthPaysWhatIsNotDueYet) {
    Lanca({.DataVencimento = HojeDoTeste});
    Lanca({.DataVencimento = {2024, 4, 10}});
    TBaixaMultipla form(Receber);
    Ativa(form);
    // Fills the dates, declines the settlement and returns the text of the question, so the same
    // two titles serve all four calls.
    const auto pergunta = [&](const char* fim, const char* pagamento) {
        Preenche(form.InicioMultiVencimento, "01032024");
        Preenche(form.FimMultiVencimento, fim);
        Preenche(form.MultiPagamento, pagamento);
        robo.Nao("confirma a Baixa");
        Clica(form, "Siga");
        return robo.Vistas().last();
    };
    EXPECT_TRUE(pergunta("30042024", "").contains("ainda não venceram, e ficam pagos no vencimento, até 10/04/2024"));
    EXPECT_FALSE(pergunta("31032024", "").contains("não venceram"));
    // With a payment date the titles are no longer paid on their due dates, so the warning is
    // worded differently but still names the latest due date.
    EXPECT_TRUE(pergunta("30042024", "15032024").contains("ainda não venceram, com vencimento até 10/04/2024"));
    EXPECT_FALSE(pergunta("31032024", "15032024").contains("não venceram"));
}

// Without a payment date, a title due on 10 January would be booked as paid in January although
// today is 15 March. Giving a payment date removes the cause, and the sentence must disappear with
// it.
TEST_F(BaixaMultipla, SaysThatWhatIsPaidTodayWouldBeOfTheMonthInWhichItFellDue) {
    Lanca({.DataVencimento = {2024, 1, 10}});
    TBaixaMultipla form(Receber);
    Ativa(form);
    Preenche(form.InicioMultiVencimento, "01012024");
    Preenche(form.FimMultiVencimento, "15032024");
    robo.Nao("cada um fica pago no seu vencimento, desde 10/01/2024");
    Clica(form, "Siga");
    Preenche(form.MultiPagamento, "15032024");
    robo.Nao("de 1 lançamento ( R$ 100,00 ) ?");
    Clica(form, "Siga");
    EXPECT_FALSE(robo.Vistas().last().contains("no seu vencimento"));
}

// Only the second title has a null account, so the count is 1 of 2. Choosing an account in the
// form fills the gap for every title, and the warning has no more reason to appear.
TEST_F(BaixaMultipla, SaysWhichTitlesWouldBePaidIntoNoAccount) {
    Lanca();
    Lanca({.Documento = "SEM CONTA"});
    Sql("update recpag set clienteconta=null where documento='SEM CONTA'");
    TBaixaMultipla form(Receber);
    Ativa(form);
    for (TEditData* data : {form.InicioMultiVencimento, form.FimMultiVencimento}) data->DefineData(HojeDoTeste);
    robo.Nao("de 2 lançamentos ( R$ 200,00 ) ?\n\nSem Conta Depósito: 1.");
    Clica(form, "Siga");
    form.MultiConta->DefineTexto("CAIXA");
    robo.Nao("de 2 lançamentos ( R$ 200,00 ) ?");
    Clica(form, "Siga");
    EXPECT_FALSE(robo.Vistas().last().contains("Sem Conta"));
}

// The chosen account belongs to MATRIZ, so of the two titles only the one of FILIAL is counted as
// moving to another company's account.
TEST_F(BaixaMultipla, SaysWhichTitlesWouldBePaidIntoAnotherCompanysAccount) {
    Variaveis.EmpresaVisivel << "FILIAL";
    Sql("insert into conta (clienteconta,empresa,ativa) values ('DA MATRIZ','MATRIZ','S')");
    Lanca();
    Lanca({.Empresa = "FILIAL"});
    TBaixaMultipla form(Receber);
    Ativa(form);
    for (TEditData* data : {form.InicioMultiVencimento, form.FimMultiVencimento}) data->DefineData(HojeDoTeste);
    form.MultiConta->DefineTexto("DA MATRIZ");
    robo.Nao("São de outra empresa, e passam à conta DA MATRIZ: 1.");
    Clica(form, "Siga");
    form.MultiConta->DefineTexto("CAIXA");
    robo.Nao("de 2 lançamentos ( R$ 200,00 ) ?");
    Clica(form, "Siga");
    EXPECT_FALSE(robo.Vistas().last().contains("Passam"));
}

// The account is closed after the title was entered with it, and the form names no other, so the
// money would go to the inactive one.
TEST_F(BaixaMultipla, SaysWhichTitlesNameAnAccountThatWasClosed) {
    Lanca();
    Sql("update conta set ativa='N' where clienteconta='CAIXA'");
    TBaixaMultipla form(Receber);
    Ativa(form);
    for (TEditData* data : {form.InicioMultiVencimento, form.FimMultiVencimento}) data->DefineData(HojeDoTeste);
    robo.Nao("Em conta inativa: 1.");
    Clica(form, "Siga");
}

// Calls BaixaTitulos directly with an account name that is not in the table, as when it is renamed
// while the form is open. It must throw before the title changes type or account.
TEST_F(BaixaMultipla, PaysIntoNoAccountRenamedMeanwhile) {
    Lanca();
    EXPECT_THROW(BaixaTitulos({.Inicio = HojeDoTeste, .Fim = HojeDoTeste}, {.ClienteConta = "ERA ITAU"}), TErro);
    EXPECT_EQ(ColunasDosTitulos("tipo,clienteconta"), QStringList{"2|CAIXA"});
}

// The sum agreed in the question covers one title, and a second one enters the same selection
// before the settlement. BaixaTitulos compares what it finds with that sum and throws, leaving
// both open instead of paying more than was confirmed.
TEST_F(BaixaMultipla, SettlesNoTitleThatCameAfterTheQuestion) {
    Lanca();
    const TSelecaoDeBaixa selecao{.Inicio = HojeDoTeste, .Fim = HojeDoTeste};
    const TSomaDaBaixa combinada = SomaDaBaixa(selecao, {});
    Lanca();
    EXPECT_THROW(BaixaTitulos(selecao, {}, combinada), TErro);
    EXPECT_EQ(ColunasDosTitulos("tipo"), (QStringList{"2", "2"}));
}

// The title was entered as VISA: 100 gross, 3 of fee, 97 net. Paying by ELO takes 5% of the gross,
// which gives 95 and a fee of 5; PIX charges nothing, so the title goes back to 100, loses its
// gross value and its fee entry stops being of type 3.
TEST_F(BaixaMultipla, WhoDoesNotPayByCardPaysWhatItsOperatorWouldHaveKept) {
    // ELO has a rate of 9 in FILIAL and 5 in MATRIZ. The expected 95 shows that the rate comes
    // from the title's own company.
    Sql("insert into formapag (empresa,descricao,administracao) values ('FILIAL','ELO',9),"
        "('MATRIZ','VISA',3),('MATRIZ','ELO',5),('MATRIZ','PIX',0)");
    const struct {
        QString Forma, Titulo, Taxa;
    } casos[] = {{"", "97|97|100", "3|3"},
                 {"VISA", "97|97|100", "3|3"},
                 {"ELO", "95|95|100", "3|5"},
                 {"PIX", "100|100|", "0|3"}};
    // Runs everything with and without the right to see other users' titles, since the fee must
    // follow its title in both cases.
    for (const bool veTodos : {true, false}) {
        DefineDireito("cprverusuariologado", veTodos);
        for (const auto& [forma, esperado, taxa] : casos) {
            const TTitulo cartao = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
            Lanca({.Tipo = Pago,
                   .ValorPrevisto = 3,
                   .DataPagamento = HojeDoTeste,
                   .ValorReal = 3,
                   .NovoVinculo = {TParentesco::Taxa, cartao.Identidade}});
            const TSelecaoDeBaixa selecao{.Inicio = HojeDoTeste, .Fim = HojeDoTeste};
            const TComplementoDeBaixa complemento{.FormaPagamento = forma};
            // The sum is taken with the same complement as the settlement, because the payment
            // form changes the amounts being compared.
            BaixaTitulos(selecao, complemento, SomaDaBaixa(selecao, complemento));
            EXPECT_EQ(
                ColunasDosTitulos("valorprevisto,valorreal,valorcomtaxa,left(situacao,1)", {"recno=?", cartao.Recno}),
                QStringList{esperado + "|P"})
                << veTodos;
            EXPECT_EQ(ColunasDosTitulos("tipo,valorreal", {"id_origem=?", cartao.Identidade}), QStringList{taxa});
        }
    }
}

// The complement asks for NORMAL on all six titles, but only recno 5, the last of the loop, may
// take it. The four with a group document and the card fee keep the kind they had.
TEST_F(BaixaMultipla, TheTitlesOfAGroupKeepTheirKind) {
    for (const char* grupo : {"RT-1", "RTA-1", "DT-1", "OS-1", ""}) {
        Lanca({.TipoLancamento = Lancamento::Distribuidor, .DocumentoAuxiliar = grupo});
    }
    // A card's fee is known by it.
    Lanca({.TipoLancamento = Lancamento::Distribuido, .NovoVinculo = {TParentesco::Taxa, 1}});
    BaixaTitulos({.Inicio = HojeDoTeste, .Fim = HojeDoTeste}, {.TipoLancamento = Lancamento::Normal});
    EXPECT_EQ(ColunasDosTitulos("recno,tipo", "tipolancamento='NORMAL'"), QStringList{"5|4"});
}

TEST_F(BaixaMultipla, RefusesWrongDatesAndNeverReportsAFailureAsSettled) {
    Lanca({.Tipo = Pagar, .ValorPrevisto = 10});
    Lanca({.Tipo = Pagar, .ValorPrevisto = 20});
    TBaixaMultipla form(Pagar);
    Ativa(form);
    EXPECT_FALSE(form.MultiAtividade->isVisible());
    // Enters the three dates, expects the given message and checks that the form stays open, so
    // that the next attempt starts from the same window.
    const auto recusa = [&](const char* inicio, const char* fim, const char* pagamento, const char* texto) {
        Preenche(form.InicioMultiVencimento, inicio);
        Preenche(form.FimMultiVencimento, fim);
        Preenche(form.MultiPagamento, pagamento);
        robo.Ok(texto);
        Clica(form, "Siga");
        EXPECT_TRUE(form.isVisible());
    };
    recusa("01032024", "", "", "a Data do Vencimento não pode Ficar em Branco");
    EXPECT_EQ(form.ControleAtivo(), form.FimMultiVencimento);
    recusa("31022024", "15032024", "", "a data do Vencimento está Incorreta");
    // One day past today is already refused as a payment date.
    recusa("01032024", "15032024", "16032024", "não pode ser maior que a data de Hoje");
    // Both titles are due on the 15th, so a period ending on the 14th finds none.
    recusa("01032024", "14032024", "15032024", "Nenhum Lançamento atendeu aos seus Parametros ANA");

    // Makes the database itself refuse the second title: its 20 would be written to valorreal.
    // Open titles have no value there yet, so the constraint can be added while they exist.
    Sql("alter table recpag add constraint recusa check (valorreal<>20)");
    // Marking one title in the list must not narrow the batch: the question still counts 2 and
    // says that the marks are ignored.
    MarcaTitulo(1);
    Preenche(form.FimMultiVencimento, "15032024");
    robo.Nao("2 lançamentos ( R$ 30,00 ) ?\n\nSão todos os que atendem aos campos acima, e não os marcados");
    Clica(form, "Siga");
    robo.Sim("2 lançamentos");
    recusa("01032024", "15032024", "15032024", "recusa");
    Sql("alter table recpag drop constraint recusa");
    // The title of 10 broke no constraint, yet it must be open as well. The failure of one title
    // undoes the whole batch.
    EXPECT_EQ(ColunasDosTitulos("tipo"), (QStringList{"1", "1"}));

    robo.Nao("deseja sair da baixa multipla");
    Tecla(form, Qt::Key_Escape);
    EXPECT_TRUE(form.isVisible());
}

// The batch must not be a way round the rights asked for when settling a single title. Kind and
// reconciliation are simply disabled, while the retroactive date can only be judged after the
// dates are known.
TEST_F(BaixaMultipla, GivesNobodyWhatTheEntryOfOneTitleRefuses) {
    Lanca({.DataVencimento = HojeDoTeste - 6});
    Lanca();
    for (const char* direito :
         {"cpralterartipolancamentoreceber", "CprConciliarreceber", "cprpagamentoretroativoreceber"})
        DefineDireito(direito, false);
    TBaixaMultipla form(Receber);
    Ativa(form);
    EXPECT_FALSE(form.MultiTipo->isEnabled());
    EXPECT_FALSE(form.CkBaixaConciliada->isEnabled());
    Preenche(form.InicioMultiVencimento, "01032024");
    Preenche(form.FimMultiVencimento, "15032024");
    // Without a payment date, the title due on 9 March would be paid on that day and needs the
    // retroactive right, which nobody has. Neither title is settled, not even the one due today.
    robo.Sim("2 lançamentos").Ok("nenhum usuário tem direito a liberar [Data Retroativa]");
    Clica(form, "Siga");
    EXPECT_EQ(ColunasDosTitulos("tipo"), (QStringList{"2", "2"}));

    // The 10th is accepted for both, although the 9th was refused above.
    Preenche(form.MultiPagamento, "10032024");
    robo.Sim("2 lançamentos").Ok("Foram Baixados ( 2 )");
    Clica(form, "Siga");
}

// Goes through two return files in one form: the first picked with F3, the second typed over it.
// Between them they cover the missing file, account and chart-of-accounts entry, and then how the
// options change what is booked.
TEST_F(BaixaMultipla, ReadsTheReturnFileWhosePathIsInTheEdit) {
    Sql("insert into conta (clienteconta,ativa,nossonumero,nomebanco) values ('ITAU','S',20,'ITAÚ')");
    Sql("update configferrolimbado set baixacentroresultadotarifa='BANCO',baixaplanocontatarifa='TARIFAS',"
        "baixacentroresultadojuros='FINANCEIRO',baixaplanocontajuros='JUROS'");
    Sql("insert into ccustop (descricao,tipox) values ('BANCO','A'),('FINANCEIRO','A')");
    Sql("insert into ccustos (descricao,tipox) values ('TARIFAS','A'),('JUROS','A')");
    // Creates a title of 150 and a matching file in which it was paid on 12 March, credited on the
    // 14th, with 3 of interest and 2 of bank fee.
    const auto retorno = [](const char* numero) {
        Lanca({.ValorPrevisto = 150, .ClienteConta = "ITAU", .NumeroDocumento = numero});
        const QString caminho = PreparaCaminho(QString("banco/%1.ret").arg(numero));
        const boleto::TPagamentoDeTeste pagamento{
            .NossoNumero = numero, .Juros = 3, .Tarifa = 2, .Pagamento = {2024, 3, 12}, .Credito = {2024, 3, 14}};
        GravaArquivo(caminho, MontaRetorno(ContaDeTeste(boleto::cobItau), boleto::c400, {pagamento}).c_str());
        return caminho;
    };
    const QString escolhido = retorno("11");
    const QString digitado = retorno("12");
    TBaixaMultipla form(Receber);
    Ativa(form);
    Foco(form.EdArquivoBanco);
    // Queued in the order of the next three actions: the click without a file, F3 picking one, and
    // the click without an account.
    robo.Ok("necessário definir o arquivo").Arquivo(escolhido).Ok("necessário definir a conta corrente");
    Clica(form, "Siga");
    Tecla(form, Qt::Key_F3);
    Clica(form, "Siga");
    form.CbBancoConta->DefineTexto("ITAU");
    form.EdTarifaPlano->Limpa();
    robo.Ok("para lançar a tarifa faltou o Plano de Contas");
    Clica(form, "Siga");
    robo.Janela("Plano de Contas", [](QWidget& janela) { Digita(janela, "TARIFAS\n"); });
    Tecla(form, Qt::Key_F3);
    SalvaPng(form, "baixa_automatica");
    Clica(form, "Siga");
    EXPECT_TRUE(form.MeBaixaMultipla->isVisible());

    // The path now in the edit must win over the one picked earlier, so the second report may
    // mention only number 12.
    Preenche(form.EdArquivoBanco, digitado);
    form.CkDataCredito->Marca();
    form.CkTarifa->Marca();
    form.CkInterpretarArquivo->Marca();
    Clica(form, "Siga");
    SalvaPng(form, "baixa_relatorio");
    const QString relatorio = form.MeBaixaMultipla->Texto();
    EXPECT_TRUE(relatorio.contains("Localizado Boleto número:12") && relatorio.contains("Totais por ocorrências"));
    EXPECT_FALSE(relatorio.contains("número:11"));
    EXPECT_TRUE(form.MeBaixaMultipla->textCursor().atEnd()) << "a long report would hide what is left to do";
    // The first file was read without the options and uses the payment date; the second uses the
    // credit date.
    EXPECT_EQ(ColunasDosTitulos("tipo,datapagamento", "recno<=2"), (QStringList{"4|12/03/2024", "4|14/03/2024"}));
    // Titles 1 and 2 were created by the test, so anything above recno 2 was booked by the
    // reading. The first file yields a fee and interest entry, the second only the interest, each
    // under the accounts set in the configuration.
    EXPECT_EQ(ColunasDosTitulos("numerodocumento,valorreal,custoprincipal,custosecundario", "recno>2"),
              (QStringList{"11|2|BANCO|TARIFAS", "11|3|FINANCEIRO|JUROS", "12|3|FINANCEIRO|JUROS"}));
}

// A name that is not in the list is kept as typed rather than cleared or replaced by the nearest
// one, and Enter on the kind field leads back to the first date.
TEST_F(BaixaMultipla, ThePartyIsPickedFromAListAndEnterGoesRound) {
    TBaixaMultipla form(Pagar);
    Ativa(form);
    Digita(form, "\n\n\n");
    Digita(form, "FORN");
    Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::Key_Return);
    EXPECT_EQ(form.DbMultiCliente->Texto(), "FORNEC");
    Foco(form.DbMultiCliente);
    Digita(form, "NINGUEM\n");
    EXPECT_EQ(form.DbMultiCliente->Texto(), "NINGUEM");
    Foco(form.MultiTipo);
    Tecla(form, Qt::Key_Return);
    EXPECT_EQ(form.ControleAtivo(), form.InicioMultiVencimento);
}

}  // namespace
}  // namespace torvic
