/*
 * Runs the title listings, invoices, rosters, totals and text export of the TCprContas form, and
 * checks the text that comes out. A test stores titles through Lanca or Sql, opens the form with
 * Abre, picks an entry through Escolhe or Visualiza, and hands the page text to Confere with
 * fragments that must or must not appear. Windows and messages that wait for an answer are
 * announced to robo before the action that raises them, since that action does not return until
 * they are dealt with. Expected amounts and dates follow from HojeDoTeste, which the printed dates
 * show to be 15/03/2024, and from 100,00 as the value of a title launched without one.
 */
#include <QDir>
#include <QListWidget>

#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "finance/impressos/fatura.h"
#include "finance/titulos/marcacao.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/controles.h"
#include "reports/visor/visores.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

// Adds to the accounts fixture the client and company details that the printed pages show, and the
// helpers that pick an entry and read its preview. Googletest builds a new instance for each test,
// so changes made to its members do not reach the next one.
class Impressos : public TTesteDeContas {
protected:
    // The base class is constructed first, so its clients and companies are there to be updated.
    // The first statement goes by company and not by client: ACME and D'ÁVILA get the same address
    // and telephone, and a fragment of the address alone does not tell their rows apart.
    Impressos() {
        Sql("update cliente set cgc='11.222.333/0001-81',endereco='RUA DAS FLORES',numero='10',referencia='SALA 2',"
            "bairro='CENTRO',cidade='SALVADOR',uf='BA',cep='40000-000',foneresidencial='3333-4444' where "
            "empresa='MATRIZ'");
        Sql("update empresa set empresanomecompleto='Matriz Serviços Ltda',vendamensagem='Av. Sete, 100',"
            "vendadados='Salvador - BA' where descricao='MATRIZ'");
    }

    /// 1.000,00 ten days late, which makes 1.023,30, and 250,50 not yet due.
    std::pair<TTitulo, TTitulo> LancaDois() {
        // Elements of a braced list are evaluated from left to right, so the ACME title is stored
        // before the one of D'ÁVILA. The suffix -F01 matters to the duplicata, which prints the
        // number both with it and without it.
        return {Lanca({.Documento = "AT-00000001/a0-F01",
                       .DataVencimento = HojeDoTeste - 10,
                       .ValorPrevisto = 1000,
                       .CustoPrincipal = "VENDAS",
                       .FormaPagamento = "BOLETO",
                       .NumeroDocumento = "000123",
                       .Nf = "77",
                       .Historico = "Manutenção de março"}),
                Lanca({.Cliente = "D'ÁVILA",
                       .Documento = "B2",
                       .DataVencimento = HojeDoTeste + 50,
                       .ValorPrevisto = 250.5_rs})};
    }

    static QListWidget* Lista(TCprContas& form) { return ControleDe<QListWidget>(form, "CbTipoListagem"); }

    // Alt+P is pressed only while the list is hidden, so the helper serves a form just opened as
    // well as one already used. The entry has to exist under exactly this text, because the first
    // match is taken without a check.
    static void Escolhe(TCprContas& form, const QString& entrada, bool fast = false, bool selecionados = false) {
        if (!Lista(form)->isVisible()) Tecla(form, Qt::ALT | Qt::Key_P);
        Lista(form)->setCurrentItem(Lista(form)->findItems(entrada, Qt::MatchExactly).at(0));
        // Set on each call, to on or off, because tests pass the same form through here with both
        // values.
        static_cast<TCheck*>(BotaoDe(form, "Fast report"))->Marca(fast);
        // Only ever switched on: a later call without selecionados leaves the tick of an earlier
        // one on the same form as it was.
        if (selecionados) static_cast<TCheck*>(BotaoDe(form, "Apenas os selecionados"))->Marca();
        Tecla(form, Qt::Key_Return);
    }

    /// The text of the entry's preview, whether that waits or not.
    QString Visualiza(TCprContas& form, const QString& entrada, bool fast = false, bool selecionados = false) {
        // Filled by the lambda below, either from robo while Escolhe is still running or directly
        // after it. It stays empty when no viewer was read, and then the fragments Confere expects
        // to find are reported as missing.
        QString texto;
        const auto le = [&](TVisorRelatorio& visor) {
            texto = TextoDoDocumento(visor.Documento());
            // Each preview read through this helper is also checked for layout defects, so a test
            // that only compares text still fails on a page that is badly laid out.
            EXPECT_EQ(DefeitosDoDocumento(visor.Documento()), QStringList()) << qPrintable(entrada);
            EXPECT_NE(visor.Documento().Titulo, Variaveis.EmpresaNomeCompleto)
                << "no name for a file of " << qPrintable(entrada);
            // Type, entry and the fr3 mark together make the picture's name, so the built-in and
            // the template form of one listing do not overwrite each other.
            SalvaPng(visor.Documento(), CodigoDoTipo(form.TipoAtual()) + entrada + (fast ? " fr3" : ""));
        };
        // "Listagem Fr3" shares the prefix but has a waiting viewer even without the Fast report
        // tick, so it is taken out here.
        const bool listagem = (entrada.startsWith("Listagem") && entrada != "Listagem Fr3");
        // A waiting viewer has to be announced before Escolhe, which returns only once it is
        // closed. The roster and the built-in listings do not wait: they are found open
        // afterwards, read and closed below. "Listagem Sintética" is thus announced only with
        // fast, "Fatura" with or without it, and "Romaneio de Cobrança" in neither case.
        if (!entrada.startsWith("Romaneio") && (fast || !listagem)) robo.Janela<TVisorRelatorio>(le);
        Escolhe(form, entrada, fast, selecionados);
        if (auto* visor = FormAberto<TVisorRelatorio>()) {
            le(*visor);
            visor->close();
        }
        return texto;
    }

    // Collects what is sent to a printer, so that a test can read the printed document from
    // Impressos instead of from a viewer.
    TImpressorasDeTeste impressoras;
};

// Fragments are compared as plain substrings, so "250,50" is also found inside "1.250,50".
// Forbidding the short one rules out both, while requiring it may be satisfied by the longer. The
// checks do not stop the test, and each failure shows the whole page text.
void Confere(const QString& texto, const QStringList& presentes, const QStringList& ausentes = {}) {
    for (const QString& trecho : presentes) EXPECT_TRUE(texto.contains(trecho)) << qPrintable(trecho + " in\n" + texto);
    for (const QString& trecho : ausentes) EXPECT_FALSE(texto.contains(trecho)) << qPrintable(trecho + " in\n" + texto);
}

// The same fragments are required of the built-in form and of the template, so a change to one
// that is not made to the other fails here.
TEST_F(Impressos, EveryListingAgreesWithTheFormBuiltInAndAsATemplate) {
    const TTitulo vencido = LancaDois().first;
    Lanca({.Tipo = ComissaoPaga,
           .Cliente = "ANA SOUZA",
           .DataPagamento = HojeDoTeste,
           .ValorReal = 95,
           .Historico = "Bônus"});
    Sql("update vendedor set fonecelular='71988887777'");
    // The start of the row of the overdue title, up to its planned value. The due date 05/03/2024
    // is HojeDoTeste less ten days.
    const QString sintetica =
        "ACME | 3333-4444 | 000123 | AT-00000001/a0-F01 | 77 | 15/03/2024 | 05/03/2024 | 1.000,00";
    // The totals are those of LancaDois: 1.000,00 + 250,50 = 1.250,50 as planned, and 1.023,30 +
    // 250,50 = 1.273,80 with the charges for delay. The paid commission has 100,00 planned and
    // 95,00 paid.
    const std::tuple<TTipoTitulo, QString, QStringList> casos[] = {
        {Receber, "Listagem Sintética", {sintetica + " | BOLETO | 1.023,30", "D'ÁVILA | B2", "1.250,50", "1.273,80"}},
        {Receber, "Listagem Sintética sem quebrar texto", {sintetica, "Matriz Serviços Ltda", "(Emp=MAT)"}},
        {Receber, "Listagem Sintética com Histórico", {"Manutenção de março", "1.250,50"}},
        {Receber, "Listagem de Boletos Emitidos", {"000123", "Manutenção de março", "1.250,50"}},
        {Receber, "Listagem Analítica", {"Analítica de Contas a Receber", "VENDAS", "1.250,50"}},
        {ComissaoPaga, "Listagem Sintética", {"Vendedor", "ANA SOUZA | 71988887777", "Pagam.", "Total Real:", "95,00"}},
        {ComissaoPaga, "Listagem Sintética com Histórico", {"Bônus", "100,00", "95,00"}},
    };
    for (const auto& [tipo, entrada, trechos] : casos) {
        for (const bool fast : {false, true}) Confere(Visualiza(Abre(tipo), entrada, fast), trechos);
    }

    TCprContas& form = Abre();
    Confere(Visualiza(form, "Listagem Fr3"), {"D'ÁVILA", "1.250,50"});
    // From here only the ACME title is marked, so neither the other's 250,50 nor the joint
    // 1.250,50 may be printed.
    MarcaTitulo(vencido.Recno);
    for (const bool fast : {false, true})
        Confere(Visualiza(form, "Listagem Sintética", fast, true), {"(apenas selecionados)", "ACME"}, {"250,50"});
    // Selecionados is not passed here, and the tick set in the loop above is still on.
    Confere(Visualiza(form, "Listagem Fr3"), {"ACME"}, {"250,50"});

    // Only of one company alone does it bear her name, be she the one in use and the first title's.
    Sql("update configgeral set empresa='Grupo Sete'");
    Sql("update empresa set logomarca='x'");
    // The rows were changed directly in the database, so the settings and the visible companies
    // are loaded again before the next form is opened.
    CarregaConfiguracoes();
    MontaEmpresasVisiveis();
    for (const QString entrada : {"Listagem Sintética", "Listagem Fr3", "Total por cliente"}) {
        for (const bool fast : {false, true}) {
            Confere(Visualiza(Abre(), entrada, fast), {"Grupo Sete", "(Emp=FIL)(Emp=MAT)", "7.000,00"},
                    {"Matriz Serviços Ltda"});
        }
    }
}

// The first name with its separator and the last of the five added ones must both be in the
// heading, so a list of names cut at either end fails. Visualiza checks the layout of the same
// page.
TEST_F(Impressos, TheNamesOfSeveralCompaniesFitInTheHeading) {
    Sql("update configgeral set empresa=''");
    for (int i = 1; i <= 5; ++i)
        Sql({"insert into empresa (descricao,razaosocial) values (?,?)", QString("E%1").arg(i),
             QString("Comércio de Alimentos e Bebidas Número %1 Ltda").arg(i)});
    CarregaConfiguracoes();
    MostraFilial();
    Lanca();
    Lanca({.Empresa = "FILIAL"});
    Confere(Visualiza(Abre(), "Listagem Fr3"), {"Matriz Serviços Ltda / ", "Número 5 Ltda"});
}

// D'ÁVILA falls due sixty days after ACME. Its title is marked first and then brought to the top
// with "Agrupar", and both listings have to keep that order instead of going back to their own.
TEST_F(Impressos, MarkedTitlesThatWereGroupedOnTopArePrintedThere) {
    const TTitulo ultimo = LancaDois().second;
    TCprContas& form = Abre();
    MarcaTitulo(ultimo.Recno);
    Clica(form, "Agrupar");
    for (const QString entrada : {"Listagem Sintética", "Listagem Fr3"}) {
        const QString texto = Visualiza(form, entrada);
        EXPECT_LT(texto.indexOf("D'ÁVILA"), texto.indexOf("ACME")) << qPrintable(texto);
    }
}

TEST_F(Impressos, WithoutWrappingALongTextIsCutAndStaysReadable) {
    const QString nome = "CONDOMÍNIO EDIFÍCIO GRANDE JARDIM DAS ACÁCIAS";
    const QString telefones = "(11) 98765-4321 / (11) 3456-7890";
    // MySQL carries out these assignments from left to right, so nome receives the fantasia set
    // just before it.
    Sql({"insert into cliente set fantasia=?,nome=fantasia,empresa='MATRIZ',fonecomercial=?", nome, telefones});
    Lanca({.Cliente = nome});
    TCprContas& form = Abre();
    // Escolhe is called directly because the test needs the drawing operations and their font
    // sizes, which the text returned by Visualiza does not carry.
    Escolhe(form, "Listagem Sintética sem quebrar texto");
    TVisorRelatorio& visor = *FormAberto<TVisorRelatorio>();
    std::vector<float> letras;
    for (const TOperacao& operacao : visor.Documento().Paginas.at(0).Operacoes) {
        const auto* texto = std::get_if<TOpTexto>(&operacao);
        // An operation keeps its full text even when the column is too narrow for it, so the
        // comparison finds the cell although the page text read below has it cut.
        if (texto && (texto->Texto == nome || texto->Texto == telefones)) letras.push_back(texto->Fonte.Pontos);
    }
    // Read before the viewer is closed, because the document belongs to it.
    const QString pagina = TextoDoDocumento(visor.Documento());
    SalvaPng(visor.Documento(), "sem quebrar");
    visor.close();
    // Exactly one name and one telephone cell, in that order: the name is printed at 7 points and
    // the telephones at 5. Smaller letters would let more text fit, but no longer be readable.
    EXPECT_THAT(letras, testing::ElementsAre(7, 5));
    Confere(pagina, {"CONDOMÍNIO EDI", "(11) 98765-4321", "… |"}, {"ACÁCIAS", telefones});

    // The slip could not be told from the next one.
    Lanca({.Cliente = nome, .NumeroDocumento = "00000123456780"});
    // The template form of this listing waits, so its check is announced before Escolhe. Here the
    // long number has to come out whole, where the name and the telephones above were allowed to
    // be cut.
    robo.Janela<TVisorRelatorio>(
        [](TVisorRelatorio& modelo) { Confere(TextoDoDocumento(modelo.Documento()), {"00000123456780"}); });
    Escolhe(Abre(), "Listagem Sintética sem quebrar texto", true);
}

// One title of 100 is shared out as 60 and 40, and a share of 7 has no title of its own in the
// list. The whole and the lone share count: 100 + 7 = 107. With the client's own fine of 10 per
// cent and no interest that makes 117,70.
TEST_F(Impressos, AnApportionedTitleCountsOnceAndAtItsClientsRates) {
    Sql("update cliente set multa=10,juros=0 where fantasia='ACME'");
    const auto lanca = [](const QString& documento, TMoeda valor, const QString& lancamento, const QString& grupo) {
        TTitulo titulo{.Documento = documento, .DataVencimento = HojeDoTeste - 10, .ValorPrevisto = valor};
        titulo.TipoLancamento = lancamento;
        titulo.DocumentoAuxiliar = grupo;
        Lanca(titulo);
    };
    lanca("TODO", 100, Lancamento::Distribuidor, "RT-1");
    lanca("PARTE1", 60, Lancamento::Distribuido, "RT-1");
    lanca("PARTE2", 40, Lancamento::Distribuido, "RT-1");
    lanca("ORFA", 7, Lancamento::Distribuido, "RT-2");
    // Runs after the four titles are stored, since RT-1 ties together rows that have to exist by
    // then.
    VinculaPelosTextos();
    TCprContas& form = Abre();
    EXPECT_TRUE(form.windowTitle().contains("R$ 107,00"));
    for (const bool fast : {false, true}) {
        // The shares are still printed as rows, and the note "uma só vez" tells the reader why the
        // rows add up to more than the total.
        Confere(Visualiza(form, "Listagem Sintética", fast), {"PARTE1", "107,00", "117,70", "uma só vez"});
        Confere(Visualiza(form, "Listagem Analítica", fast), {"107,00"});
    }
    // "Fatura Completa" takes marked titles, so each row is marked, the shares included. Adding
    // them all up would give 100 + 60 + 40 + 7 = 207, the amount that must not appear.
    for (const TRegistro& titulo : form.RecPag()) MarcaTitulo(titulo["recno"].Inteiro());
    for (const QString entrada : {"Listagem Fr3", "Total por cliente", "Fatura Completa"})
        Confere(Visualiza(form, entrada), {"107,00"}, {"207,00"});
    // What is sent to a client or used to collect from him names the whole title and the lone
    // share, not the parts.
    for (const QString entrada : {"Fatura", "Romaneio de Cobrança"})
        Confere(Visualiza(form, entrada), {"TODO", "ORFA"}, {"PARTE"});
}

TEST_F(Impressos, ATitleJustSettledStaysOnScreenButIsNotListedAsOpen) {
    LancaDois();
    TCprContas& form = AbreNoPrimeiro();
    BotaoDe(form, "Realizado")->click();
    // Checked first because the case needs the settled title to be still on screen: had it left
    // the list, its absence from the print would show nothing.
    ASSERT_EQ(form.RecPag().Total(), 2);
    // "250,50" alone would also be met by "1.250,50", so the old total is ruled out by name.
    for (const QString entrada : {"Listagem Sintética", "Listagem Fr3", "Romaneio de Cobrança", "Fatura"})
        Confere(Visualiza(form, entrada), {"250,50"}, {"ACME", "1.250,50"});
}

TEST_F(Impressos, ATitleJustGivenToAnotherClientIsNotListedAmongThoseOfTheFormer) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    Lanca({.Documento = "A1", .DataVencimento = HojeDoTeste - 1, .ValorPrevisto = 570});
    Lanca({.Documento = "A2", .ValorPrevisto = 250.5_rs});
    TCprContas& form = Abre();
    Tecla(form, Qt::ALT | Qt::Key_F);
    ControleDe<TEdit>(form, "ClienteFilter")->DefineTexto("ACME");
    Clica(form, "Filtrar");
    ASSERT_TRUE(form.RecPag().Localiza("documento", "A1"));
    // The answer is prepared before the client is typed and saved, because the question comes up
    // in the course of those steps.
    robo.Sim("Deseja passá-lo a [BETA]");
    form.RecPag()["cliente"].Digita("BETA");
    form.Grava();
    ASSERT_EQ(form.RecPag().Total(), 2) << "it stays in sight";
    // Once A1 belongs to BETA it no longer meets the filter on ACME. Neither its 570,00 nor the
    // former total 570,00 + 250,50 = 820,50 may be printed, although the row is still in sight.
    for (const QString entrada : {"Listagem Sintética", "Listagem Analítica", "Listagem Fr3", "Romaneio de Cobrança",
                                  "Fatura", "Total por cliente"})
        Confere(Visualiza(form, entrada), {"250,50"}, {"570,00", "820,50"});
}

// The reverse of the case before: a mark outweighs the filter. NF1 is renamed to 1 and no longer
// matches NF, but as a marked title it still counts, 570,00 + 250,50 = 820,50.
TEST_F(Impressos, AMarkedTitleThatLeftTheFilterIsListedAmongTheMarked) {
    Lanca({.Documento = "NF1", .ValorPrevisto = 570});
    Lanca({.Documento = "NF2", .ValorPrevisto = 250.5_rs});
    TCprContas& form = Abre();
    Tecla(form, Qt::ALT | Qt::Key_F);
    ControleDe<TEdit>(form, "DocumentoFilter")->DefineTexto("NF");
    Clica(form, "Filtrar");
    for (const int linha : {0, 1}) DuploClique(&form.Grade(), linha, "documento");
    ASSERT_TRUE(form.RecPag().Localiza("documento", "NF1"));
    form.RecPag()["documento"].Digita("1");
    form.Grava();
    for (const QString entrada : {"Listagem Sintética", "Listagem Fr3"})
        Confere(Visualiza(form, entrada, false, true), {"570,00", "820,50"});
}

TEST_F(Impressos, NobodyIsAskedForWhatAColleagueHasSettledSinceTheListWasRead) {
    LancaDois();
    TCprContas& form = Abre();
    // Done by statement and not through the form, whose list still holds both titles as open.
    Sql("update recpag set tipo='4',datapagamento=datavencimento,valorreal=valorprevisto where valorprevisto=1000");
    for (const QString entrada : {"Listagem Sintética", "Romaneio de Cobrança", "Fatura"}) {
        // Raises the open title by 1 on each pass, to 251,50, 252,50 and 253,50. A print with
        // 250,50 would have been taken from the rows read when the form was opened.
        Sql("update recpag set valorprevisto=valorprevisto+1 where tipo='2'");
        Confere(Visualiza(form, entrada), {}, {"ACME", "250,50"});
    }
    // Row 1 is the remaining open title, as the settled one still takes row 0 of the list. The
    // double click marks it, and it is settled only afterwards, so "Fatura Completa" meets a mark
    // that no longer holds.
    DuploClique(&form.Grade(), 1, "documento");
    Sql("update recpag set tipo='4',datapagamento=datavencimento,valorreal=valorprevisto where tipo='2'");
    robo.Ok("perdeu a marca");
    Escolhe(form, "Fatura Completa");
}

TEST_F(Impressos, AListingSaysWhenItIsCutAndNothingToListGivesNoFile) {
    for (const QString entrada : {"Gerar Arquivo TXT", "Listagem Fr3"}) {
        robo.Ok("Não foi encontrado registro");
        Escolhe(Abre(), entrada);
    }
    for (int i = 0; i < 51; ++i) Lanca({.Documento = QString::number(i)});
    // A share whose title is beyond the cut.
    Sql("update recpag set documentoauxiliar='RT-1',tipolancamento=if(documento='0','DISTRIBUIDO','DISTRIBUIDOR'),"
        "datavencimento=datavencimento+interval documento-1 day where documento in ('0','50')");
    VinculaPelosTextos();
    TCprContas& form = Abre();
    Tecla(form, Qt::ALT | Qt::Key_F);
    static_cast<TCheck*>(BotaoDe(form, "Mostrar 50 Registro"))->Marca();
    for (const QString entrada : {"Listagem Sintética", "Listagem Fr3"})
        Confere(Visualiza(form, entrada), {"(só os 50 primeiros)", "5.000,00"});

    // What has no such heading takes them all.
    Sql("insert into impressaotipo (modulo,ativo,tituloformulario,nomeformulario) values "
        "('Financeiro','S','Extrato','extrato.fr3')");
    // The row in impressaotipo gives only the file name, so the file has to be in the fastreport
    // folder before the entry is chosen. Its summary band prints the number of rows, which shows
    // that the limit of fifty was not applied.
    GravaArquivo(PreparaCaminho("fastreport/extrato.fr3"),
                 "modelo 1\ndetalhe Frx01\n  linha 6\nsumario 6\n  texto 0 0 180 5 \"[Conta(Frx01)] títulos\"\n");
    Confere(Visualiza(form, "Extrato"), {"51 títulos"});
    Tecla(form, Qt::ALT | Qt::Key_F);
    static_cast<TCheck*>(BotaoDe(form, "Mostrar 50 Registro"))->Marca();
    robo.Ok("Gerado na pasta");
    Escolhe(form, "Gerar Arquivo TXT");
    EXPECT_EQ(LeLinhas(CaminhoPrograma("txt/receber.txt")).size(), 51);
}

TEST_F(Impressos, TheCorrectedTotalIsThatOfThePrintedRows) {
    // 12,2796 each.
    for (int i = 0; i < 20; ++i) Lanca({.DataVencimento = HojeDoTeste - 10, .ValorPrevisto = 12});
    // One row is 12 x 1,0233 = 12,2796, printed as 12,28. Twenty printed rows make 245,60, while
    // adding the exact amounts would give 245,592 and print 245,59.
    for (const bool fast : {false, true}) Confere(Visualiza(Abre(), "Listagem Sintética", fast), {"12,28", "245,60"});
}

TEST_F(Impressos, TheRosterAveragesTheDelaysInDays) {
    LancaDois();
    // Masks with no digits in them count as not filled in: the row goes on with the CNPJ and the
    // home telephone.
    Sql("update cliente set fonecomercial='(  )     -    ',cpf='   .   .   -  ' where empresa='MATRIZ'");
    // The first two delays are 9 and 11 days, since February 2024 has 29, and their average is the
    // 10 expected in ACME's row. The third, of 3 days, would bring it down to 7,67 if it were
    // counted, and the fourth, of 151, would raise it far above 10.
    const std::pair<TData, TData> pagos[] = {{{2024, 2, 25}, {2024, 3, 5}},
                                             {{2024, 3, 1}, {2024, 3, 12}},
                                             {{2024, 2, 28}, {2024, 3, 2}},  // within five days
                                             {{2023, 1, 1}, {2023, 6, 1}}};  // too long ago
    for (const auto& [vencimento, pagamento] : pagos)
        Lanca({.Tipo = Recebido, .DataVencimento = vencimento, .DataPagamento = pagamento, .ValorReal = 100});
    Confere(Visualiza(Abre(), "Romaneio de Cobrança", true),
            {"ACME | 11.222.333/0001-81 |",
             "05/03/2024 | 10 | 10 | 1.000,00 | 1.023,30 | RUA DAS FLORES, 10, SALA 2, CENTRO | 3333-4444",
             "D'ÁVILA | B2 | 04/05/2024 | -50 | 0 | 250,50 | 250,50\n"});
    // The collection address takes the place of the ordinary one. Telephones are tried in turn:
    // with the home number cleared the mobile is printed, and with that cleared too, below, the
    // one of WhatsApp.
    Sql("update cliente set enderecocob='RUA DO PORTO, 7',complementocobranca='FUNDOS',bairrocob='COMÉRCIO',"
        "foneresidencial='',celular='71988887777' where empresa='MATRIZ'");
    Confere(Visualiza(Abre(), "Romaneio de Cobrança"), {"RUA DO PORTO, 7, FUNDOS, COMÉRCIO | 71988887777"}, {"FLORES"});
    Sql("update cliente set celular='',whatsapp='71966665555' where empresa='MATRIZ'");
    Confere(Visualiza(Abre(), "Romaneio de Cobrança"), {"COMÉRCIO | 71966665555"});
}

TEST_F(Impressos, TheFilterPanelPrintsWhatItShowsForThoseWhoMayPrint) {
    LancaDois();
    TCprContas& form = Abre();
    Tecla(form, Qt::ALT | Qt::Key_F);
    Digita(form, "B2");
    Clica(form, "Imprimir");
    SalvaPng(form, "painel_imprimir");
    // Reached through "Imprimir", the entry goes to the printer and opens no viewer, so the
    // document is read from impressoras. Its heading names the filter that was typed in the panel.
    Escolhe(form, "Listagem Sintética");
    ASSERT_EQ(impressoras.Impressos.size(), 1);
    Confere(TextoDoDocumento(impressoras.Impressos[0].Documento), {"(Doc=B2)", "250,50"}, {"ACME"});

    DefineDireito("CprImprimirReceber", false);
    // A second form is opened after the right is withdrawn, and none of the three shortcuts may
    // bring up its list.
    TCprContas& semDireito = Abre();
    Tecla(semDireito, Qt::ALT | Qt::Key_F);
    for (const Qt::Key letra : {Qt::Key_P, Qt::Key_W, Qt::Key_I}) Tecla(semDireito, Qt::ALT | letra);
    EXPECT_FALSE(Lista(semDireito)->isVisible());
}

TEST_F(Impressos, TheTextFileIsAnnouncedOnlyWhenItWasWritten) {
    const TTitulo titulo = LancaDois().first;
    TCprContas& form = Abre();
    const QString caminho = PreparaCaminho("txt/receber.txt");
    QFile::remove(caminho);
    // A folder with the name of the file makes the writing fail. A file left there by an earlier
    // run is removed first, as it would keep the folder from being created.
    QDir().mkpath(caminho);
    robo.Ok("receber.txt");
    Escolhe(form, "Gerar Arquivo TXT");
    EXPECT_FALSE(robo.Vistas().last().contains("Gerado"));

    QDir().rmdir(caminho);
    // The semicolon separates the fields of the file, so one inside a value has to come out as a
    // comma. Otherwise 000123;4 would push each later field of the line one place along.
    Sql("update recpag set nf='77;78',numerodocumento='000123;4' where nf='77'");
    robo.Ok("Arquivo (receber.txt) Gerado na pasta (" + CaminhoPrograma("txt") + ")");
    Escolhe(form, "Gerar Arquivo TXT");
    const QStringList linhas = LeLinhas(caminho);
    ASSERT_EQ(linhas.size(), 2);
    // Sections 0 to 15 are the first sixteen fields, empty ones included. Amounts are written
    // plainly, 1000 and not 1.000,00.
    EXPECT_EQ(linhas[0].section(';', 0, 15), QString::number(titulo.Recno) +
                                                 ";MATRIZ;2;VENDAS;;BOLETO;AT-00000001/a0-F01;15/03/2024;ACME;"
                                                 "05/03/2024;1000;;;CAIXA;000123,4;NORMAL");
    Confere(linhas[0].section(';', 23), {";77,78;"}, {"Manutenção", ";1023.3"});
}

TEST_F(Impressos, EachTitleGivesADuplicataOnTheConfiguredPaper) {
    const TTitulo titulo = LancaDois().first;
    Confere(Visualiza(Abre(), "Fatura"),
            {"AT-00000001/a0\n", "AT-00000001/a0-F01 | 1.000,00 | 1.000,00 | 05/03/2024",
             "RUA DAS FLORES,10 | CENTRO | 3333-4444", "11.222.333/0001-81", "UM MIL REAIS", "B2 | 250,50 | 250,50"});
    // On the paper set at first, two duplicatas take two pages. With the height set to 280 they
    // share one, which still has to be free of layout defects.
    EXPECT_EQ(Prepara(MontaDuplicata({titulo, titulo})).TotalPaginas(), 2);
    TcDb->Local.Executa("update configdp set papelalt=280");
    const TDocumento folha = Prepara(MontaDuplicata({titulo, titulo}));
    EXPECT_EQ(folha.Papel, QSizeF(213, 280));
    EXPECT_EQ(folha.TotalPaginas(), 1);
    EXPECT_EQ(DefeitosDoDocumento(folha), QStringList());
}

TEST_F(Impressos, WhoeverMailsTheDuplicatasOfSeveralClientsIsToldThatEachGetsThemAll) {
    QStringList enviados;
    // Navegacao outlives the test and the function put into it refers to the local enviados, so
    // the former one has to be restored when the scope ends.
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) { enviados << email.Associado; };
    const auto [acme, outro] = LancaDois();
    const auto envia = [](TPreImprime& visor) { Clica(visor, "E-mail"); };
    // The question comes up while the window's own "E-mail" click is being handled, so both are
    // announced before ImprimeFatura. After a No nothing is sent. With two duplicatas of ACME
    // there is no question, and one mail goes out.
    robo.Janela<TPreImprime>(envia).Nao("há aqui documentos de clientes diferentes");
    ImprimeFatura({acme, outro});
    EXPECT_EQ(enviados.size(), 0);
    robo.Janela<TPreImprime>(envia);
    ImprimeFatura({acme, acme});
    EXPECT_EQ(enviados, QStringList("ACME")) << "whose addresses are offered";
}

TEST_F(Impressos, TheMailOfAListingOfOneClientsTitlesIsOfferedHisAddresses) {
    QStringList clientes;
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) { clientes << email.Associado; };
    const auto envia = [](TVisorRelatorio& visor) { Clica(visor, "E-mail"); };
    // Returns the client handed to the mail by each of four ways to a listing: built-in, template,
    // analytical and Fr3. The list is cleared first, so each run counts from zero.
    const auto enviaTodas = [&] {
        clientes.clear();
        TCprContas& form = Abre();
        for (const auto& [entrada, fast] : {std::pair{"Listagem Sintética", false},
                                            {"Listagem Sintética", true},
                                            {"Listagem Analítica", false},
                                            {"Listagem Fr3", false}}) {
            // The entry is a plain C string here, so it is turned into a QString to compare the
            // text and not the pointers. The template form and Fr3 wait, and are announced as in
            // Visualiza.
            if (fast || entrada == QString("Listagem Fr3")) robo.Janela<TVisorRelatorio>(envia);
            Escolhe(form, entrada, fast);
            if (auto* visor = FormAberto<TVisorRelatorio>()) {
                envia(*visor);
                visor->close();
            }
        }
        return clientes;
    };
    for (int i = 0; i < 2; ++i) Lanca();
    EXPECT_EQ(enviaTodas(), QStringList(4, "ACME"));
    Lanca({.Cliente = "D'ÁVILA"});
    EXPECT_EQ(enviaTodas(), QStringList(4, ""));
}

TEST_F(Impressos, TheFullInvoiceTakesTheMarkedTitlesOfOneClient) {
    const auto [acme, outro] = LancaDois();
    // Written in small letters on purpose: acme and ACME have to count as one client. Once the
    // title of D'ÁVILA is unmarked, the invoice adds up to 1.000,00 + 20,05 = 1.020,05.
    const TTitulo segundo =
        Lanca({.Cliente = "acme", .Documento = "C3", .DataVencimento = {2024, 4, 30}, .ValorPrevisto = 20.05_rs});
    TCprContas& form = Abre();
    robo.Ok("selecione primeiro os lançamentos");
    Escolhe(form, "Fatura Completa");
    for (const TTitulo& titulo : {acme, outro, segundo}) MarcaTitulo(titulo.Recno);
    robo.Ok("clientes diferentes");
    Escolhe(form, "Fatura Completa");
    DesmarcaTitulo(outro.Recno);
    Confere(Visualiza(form, "Fatura Completa"),
            {"Matriz Serviços Ltda", "ACME COMERCIO LTDA", "RUA DAS FLORES, 10, SALA 2 - CENTRO", "30/04/2024",
             "VINTE REAIS E CINCO CENTAVOS", "R$ 1.020,05"},
            {"B2"});

    // Of two companies it is neither's alone.
    Sql("update configgeral set empresa='Grupo Sete'");
    Sql("update empresa set logomarca='x'");
    MostraFilial();
    const TTitulo daFilial = Lanca({.Empresa = "FILIAL", .Cliente = "D'ÁVILA", .ValorPrevisto = 50});
    TCprContas& todas = Abre();
    // Both titles are D'ÁVILA's but belong to different companies, so one invoice is allowed and
    // bears the group's name. Its total 250,50 + 50,00 = 300,50 has nothing of the titles marked
    // earlier for ACME.
    for (const TTitulo& titulo : {outro, daFilial}) MarcaTitulo(titulo.Recno);
    Confere(Visualiza(todas, "Fatura Completa"), {"Grupo Sete", "R$ 300,50"}, {"Matriz Serviços Ltda"});
}

// The client pays 100 and 97 is left after the card operator's fee. Charges for delay are reckoned
// on the 100 too, which gives 102,33 after ten days.
TEST_F(Impressos, InvoicesAndTheRosterHaveWhatTheClientPaysByCardNotWhatItsOperatorLeaves) {
    const TTitulo titulo = Lanca({.DataVencimento = HojeDoTeste - 10, .ValorPrevisto = 97, .ValorComTaxa = 100});
    TCprContas& form = Abre();
    Confere(Visualiza(form, "Romaneio de Cobrança"), {"| 100,00 | 102,33 |"});
    Confere(Visualiza(form, "Fatura"), {"100,00 | 100,00", "CEM REAIS"}, {"97,00"});
    MarcaTitulo(titulo.Recno);
    Confere(Visualiza(form, "Fatura Completa"), {"R$ 100,00", "CEM REAIS"}, {"97,00"});
}

TEST_F(Impressos, TotalsByPartyFollowTheViewItsFilterAndItsTable) {
    const auto recebe = [](const QString& cliente, int mes, TMoeda valor) {
        Lanca({.Tipo = Recebido,
               .Cliente = cliente,
               .Documento = "bordero",
               .DataVencimento = {2024, mes, 10},
               .DataPagamento = HojeDoTeste,
               .ValorReal = valor});
    };
    // Stored out of order so that sorting shows: months go by due date and clients by name. ACME
    // has 10 + 20 = 30 in January, D'ÁVILA 5 in February and 7 in March, 42 in all.
    recebe("D'ÁVILA", 3, 7);
    recebe("D'ÁVILA", 2, 5);
    recebe("ACME", 1, 10);
    recebe("ACME", 1, 20);
    // This row exists only in the history table, so it may be printed only while "Histórico" is
    // chosen, and ACME's rows only while it is not.
    Sql("insert into hstconta (empresa,tipo,cliente,documento,tipolancamento,datavencimento,valorreal) "
        "values ('MATRIZ','4','ANTIGO','bordero','NORMAL','2020-05-01',44)");
    TCprContas& form = Abre(Recebido);
    Tecla(form, Qt::ALT | Qt::Key_F);
    Digita(form, "bordero");
    Tecla(form, Qt::ALT | Qt::Key_P);
    Confere(Visualiza(form, "Total por cliente"),
            {"Totalizador financeiro (Recebido)", "ACME | D'ÁVILA",
             "01/2024 | 30,00 | 30,00\n02/2024 | 5,00 | 5,00\n03/2024 | 7,00 | 7,00\nTotal | 42,00 | 30,00 | 12,00"});
    Clica(form, "Histórico");
    Confere(Visualiza(form, "Total por cliente"), {"ANTIGO", "05/2020 | 44,00"}, {"ACME"});
    Confere(Visualiza(form, "Listagem Sintética"), {"ANTIGO", "44,00"}, {"ACME"});
    Clica(form, "Ativo");

    // Eleven clients more make thirteen columns, the most the page takes. The total is 11 x
    // 1.234.567 + 42 = 13.580.279, and as the rows are stored while the form is open, it has to be
    // read again for the print. One client more is refused with a message.
    for (int i = 3; i <= 13; ++i) recebe("CLIENTE DE NOME LONGO " + QString::number(i), 1, 1234567);
    Confere(Visualiza(form, "Total por cliente"), {"13.580.279,00"});
    recebe("MAIS UM", 1, 1);
    robo.Ok("excede 13 colunas");
    Escolhe(form, "Total por cliente");
    robo.Ok("Não foi encontrado registro");
    Escolhe(Abre(Pagar), "Total por fornecedor");
}

TEST_F(Impressos, TotalsAndDelaysTellClientsOfOneNameInTwoCompaniesApart) {
    MostraFilial();
    Sql("insert into cliente (fantasia,empresa,cgc) values ('XIS','MATRIZ','1'),('XIS','FILIAL','2')");
    // Each number serves as the open amount and as the days of delay of a paid title. MATRIZ owes
    // 10 and FILIAL 20 + 40 = 60, and the average delays are 10 and (20 + 40) / 2 = 30. Mixed
    // together, both clients would show one average.
    for (const auto& [empresa, atraso] : {std::pair{"MATRIZ", 10}, {"FILIAL", 20}, {"FILIAL", 40}}) {
        Lanca({.Empresa = empresa, .Cliente = "XIS", .ValorPrevisto = atraso});
        Lanca({.Tipo = Recebido,
               .Empresa = empresa,
               .Cliente = "XIS",
               .DataVencimento = HojeDoTeste - atraso,
               .DataPagamento = HojeDoTeste,
               .ValorReal = 100});
    }
    TCprContas& form = Abre();
    Confere(Visualiza(form, "Total por cliente"),
            {"XIS, de FILIAL", "XIS, de MATRIZ", "Total | 70,00 | 60,00 | 10,00"});
    Confere(Visualiza(form, "Romaneio de Cobrança"), {"| 10 | 10,00", "| 30 | 20,00", "| 30 | 40,00"});

    // With the same registration number the two are taken for one client, so there is a single
    // column of 70,00 and no company after the name.
    Sql("update cliente set cgc='1'");
    Confere(Visualiza(form, "Total por cliente"), {"Total | 70,00 | 70,00"}, {", de "});
}

TEST_F(Impressos, TheFirmsOwnTemplatesAreOfferedAndMustBePlainFileNames) {
    LancaDois();
    Sql("insert into impressaotipo (modulo,ativo,tituloformulario,nomeformulario) values "
        "('Financeiro','S','Carta','carta.fr3'),('Financeiro','S','Fora','../"
        "carta.fr3'),('Financeiro','N','Velha',''),('Financeiro','N','Listagem Analítica','carta.fr3')");
    GravaArquivo(PreparaCaminho("fastreport/carta.fr3"),
                 "modelo 1\ndetalhe Frx01\n  linha 6\n"
                 "    texto 0 0 180 5 \"[TituloPrincipal] [documento] [Frx02.nome] [Frx07.descricao]\"\n");
    TCprContas& form = Abre();
    // B2 is D'ÁVILA's title and still prints ACME's name: [documento] changes with each detail
    // line, while [Frx02.nome] does not.
    Confere(Visualiza(form, "Carta"), {"Carta B2 ACME COMERCIO LTDA MATRIZ"});
    EXPECT_TRUE(Lista(form)->findItems("Velha", Qt::MatchExactly).isEmpty());
    // The letter covers titles of two clients, so the mail asks first. Further down, with ACME's
    // settled, only B2 is left and the mail goes to D'ÁVILA without a question.
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) { Clica(visor, "E-mail"); })
        .Nao("há aqui documentos de clientes diferentes");
    Escolhe(form, "Carta");
    // A colleague has settled it meanwhile, and the next one is another client's.
    Sql("update recpag set tipo='4',datapagamento=datavencimento,valorreal=valorprevisto where cliente='ACME'");
    Confere(Visualiza(form, "Carta"), {"Carta B2 ACME COMERCIO LTDA MATRIZ"});
    QString associado;
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) { associado = email.Associado; };
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) { Clica(visor, "E-mail"); });
    Escolhe(form, "Carta");
    EXPECT_EQ(associado, "D'ÁVILA") << "whose addresses are offered";
    robo.Ok("Nome de modelo de relatório inválido");
    Escolhe(form, "Fora");
    // Whoever changes a template of the program's gives its row the listing's title, and N in "Ativo".
    form.RecPag().Proximo();
    // Proximo has moved on to the second title, so the mark falls on B2, the one the listing has
    // to show.
    MarcaTitulo(form.RecPag().Recno());
    Confere(Visualiza(form, "Listagem Analítica", true, true), {"Analítica de Contas a Receber", "B2"});
}

/// The debts of ACME were in a letter to LUA.
TEST_F(Impressos, ATitleThatPassedToAnotherClientDoesNotAddressTheFormersLetterToHim) {
    Sql("insert into cliente (fantasia,nome,empresa) values ('LUA','LUA LTDA','MATRIZ')");
    Sql("insert into impressaotipo (modulo,ativo,tituloformulario,nomeformulario) values "
        "('Financeiro','S','Carta','carta.fr3')");
    GravaArquivo(PreparaCaminho("fastreport/carta.fr3"),
                 "modelo 1\ndetalhe Frx01\n  linha 6\n    texto 0 0 180 5 \"[documento] [Frx02.nome]\"\n");
    const TTitulo errado = Lanca({.Documento = "B1"});
    Lanca({.Documento = "B2"});
    TCprContas& form = Abre();
    Tecla(form, Qt::ALT | Qt::Key_F);
    ControleDe<TEdit>(form, "ClienteFilter")->DefineTexto("ACME");
    Clica(form, "Filtrar");
    TDataset& titulos = form.RecPag();
    // B1 becomes the current record and still is when the letter is printed, now as a title of
    // LUA. The letter must take its client from the titles it lists, here B2 of ACME, and not from
    // that record.
    ASSERT_TRUE(titulos.Localiza("recno", errado.Recno));
    titulos.Edita();
    robo.Sim("Deseja passá-lo a [LUA]");
    titulos["cliente"] = "LUA";
    titulos.Grava();
    Confere(Visualiza(form, "Carta"), {"B2 ACME COMERCIO LTDA"}, {"LUA"});
}

TEST_F(Impressos, NoTemplatePrintsAPassword) {
    Sql("insert into impressaotipo (modulo,ativo,tituloformulario,nomeformulario) values "
        "('Financeiro','S','Carta','carta.fr3')");
    GravaArquivo(PreparaCaminho("fastreport/carta.fr3"),
                 "modelo 1\ndetalhe Frx01\n  linha 6\n    texto 0 0 180 5 \"[Frx04.nome] [Frx04.direitosenha].\"\n");
    Lanca({.Tipo = TTipoTitulo::ComissaoPagar, .Cliente = "ANA SOUZA"});
    // The full stop at the end of the template closes the line right after the password field, so
    // "ANA SOUZA ." can only match if the field printed nothing, while the name beside it is
    // printed.
    Confere(Visualiza(Abre(TTipoTitulo::ComissaoPagar), "Carta"), {"ANA SOUZA ."});
}

}  // namespace
}  // namespace torvic
