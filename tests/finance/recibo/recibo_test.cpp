/*
 * Tests of the payment receipt window, run against a real database with simulated windows and
 * printers. A test enters titles, builds the receipt from them, acts on the form as a user would
 * and then compares the printed text with what the title table holds. Questions and windows are
 * answered through robo, whose replies must be queued before the keystroke or click that raises
 * them, because a modal window keeps that call from returning. The company settings, the clock,
 * the title marks and the printer hooks are global, so several tests put them back by hand or with
 * a scoped rollback. Amounts follow from a fixed day, 15/03/2024, and from a usual title of 100
 * for client ACME.
 */
#include <QFileDialog>
#include <QThread>
#include <QWindow>
#include <future>

#include "common/clientes/taxas.h"
#include "core/conversao/valores.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "finance/distribuicao/custodia.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/impressos/fatura.h"
#include "finance/impressos/partes.h"
#include "finance/impressos/pedidos.h"
#include "finance/lancamentos/clones.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/titulos/marcacao.h"
#include "platform/report/leiaute/paginacao.h"
#include "reports/visor/visores.h"
#include "support/financeiro/cobranca.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/impressao/impresso.h"
#include "support/impressao/impressoras_de_teste.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

// Fixture on top of the accounts tests: it adds captured printers and the two helpers that most
// tests here use, one to print a receipt and one to read back what was settled.
class Recibo : public TTesteDeContas {
protected:
    /// Opens the receipt of those titles, lets the user work on it and prints it. Returns what was printed.
    QString Imprime(const std::vector<TTitulo>& titulos, const std::function<void(TReciboNovo&)>& usuario = {}) {
        // The receipt is computed here, before the user's turn, from the titles as passed in. What
        // changes during that turn, such as a payment or the date, has to be noticed by the form
        // itself.
        TReciboNovo form(MontaRecibo(titulos, HojeDoTeste));
        Ativa(form);
        if (usuario) usuario(form);
        // The shortcut prints after the callback has run, so a callback that clicks Imprimir as
        // well makes a second attempt, not the only one.
        Tecla(form, Qt::ALT | Qt::Key_I);
        // A form still visible means that printing was refused or given up, and the answer is an
        // empty string. A hidden form is taken as printed, so a document must have been captured
        // by then. Simplified text lets the tests search across line breaks and runs of spaces.
        return form.isVisible() ? QString() : TextoDoDocumento(impressoras.Impressos.back().Documento).simplified();
    }

    // One string per title, with fields parted by bars: "2|||" is an open receivable with no
    // payment or number, and "4|15/03/2024|100|" is one received that day for 100. A payable
    // starts with 1.
    static QStringList Pagamentos() { return ColunasDosTitulos("tipo,datapagamento,valorreal,numerodocumento"); }

    TImpressorasDeTeste impressoras;
};

// The mark belongs to a title that is not on this receipt, so closing or printing the receipt has
// no business clearing it.
TEST_F(Recibo, AsksBeforeDroppingWhatWasTypedAndLeavesOtherWindowsMarksAlone) {
    const TTitulo marcado = Lanca({});
    MarcaTitulo(marcado.Recno);
    EXPECT_NE(Imprime({Lanca({})},
                      [&](TReciboNovo& form) {
                          Preenche(form.RcTaxas, "5");
                          // Answering No to the loss of the typed text must make close() return
                          // false. The form then stays open and the shortcut in Imprime can still
                          // print, which is why the result is not empty.
                          robo.Nao("descarta");
                          EXPECT_FALSE(form.close());
                      }),
              "");
    EXPECT_TRUE(TituloMarcado(marcado.Recno));
    // The mark survived the receipt, so the test removes it itself.
    DesmarcaTitulos();
}

TEST_F(Recibo, GoesToThePartyOfTheMarkedTitleAndSettlesItAtThePrintedTotal) {
    // The cell phone holds only its mask, with no digit in it. The receipt has to treat that as
    // empty and print the WhatsApp number under Celular.
    Sql("update cliente set cgc='11.222.333/0001-81',endereco='RUA A',numero='10',bairro='CENTRO',"
        "celular='(  )     -    ',whatsapp='71988887777'");
    // Another client's overdue title, entered first, shows that the receipt follows the mark and
    // not the first row: it must still read "2|||" at the end.
    Lanca({.Cliente = "OUTRO", .DataVencimento = HojeDoTeste - 9});
    const TTitulo titulo = Lanca({.Documento = "NF123",
                                  .DataVencimento = HojeDoTeste - 1,
                                  .NumeroDocumento = "101",
                                  .Nf = "4567",
                                  .Historico = "mensalidade de março"});
    TCprContas& contas = Abre();
    // With nothing marked, the button only explains how to mark a title. The reply is queued
    // first, and the same button opens the receipt once a mark exists.
    robo.Ok("você tem que dar duplo click");
    Clica(contas, "Recibo");

    MarcaTitulo(titulo.Recno);
    // One day late on 100 costs a fine of 2.00 and interest of 0.03, hence the 102.03 that is both
    // printed and written to the title.
    robo.Janela<TReciboNovo>([](TReciboNovo& form) {
        form.CkBaixaAutomatica->Marca();
        form.CkDadosCliente->Marca();
        Clica(form, "Recalcular");
        Preenche(form.RcCheque, "850001");
        SalvaPng(form, "recibo");
        Clica(form, "Imprimir");
    });
    Clica(contas, "Recibo");

    const TDocumento& papel = impressoras.Impressos.at(0).Documento;
    SalvaPng(papel, "recibo_impresso");
    EXPECT_EQ(DefeitosDoDocumento(papel), QStringList());
    const QString texto = TextoDoDocumento(papel).simplified();
    // Counting to exactly one catches a piece printed twice as well as one left out.
    for (const char* trecho :
         {"Recebemos de ACME a importância de R$ 102,03 (CENTO E DOIS REAIS E", "Multa | R$ 2,00", "Juros | R$ 0,03",
          "CNPJ:11.222.333/0001-81", "Endereço:RUA A, 10", "Celular:71988887777", "850001", "Pagamento:15/03/2024",
          "15 de Março de 2024", "Visto"}) {
        EXPECT_EQ(texto.count(trecho), 1) << trecho << " in " << texto.toStdString();
    }
    // The typed cheque number takes the place of the title's own 101, since this receipt covers a
    // single title.
    EXPECT_EQ(Pagamentos(), (QStringList{"2|||", "4|15/03/2024|102,03|850001"}));
    EXPECT_EQ(LinhasDoLog("Baixa Pagamento").size(), 1);
    // Settling uses up the marks, so the next receipt does not start with a title already paid.
    EXPECT_TRUE(SemMarcas());
    EXPECT_TRUE(contas.windowTitle().contains("1 Eventos"));
}

/// The seller got the commission of another sale, and the next client next month's fee.
TEST_F(Recibo, WhatFollowsIsForTheTitleThatItSettledAndNotForTheNextOne) {
    const TTitulo pago = Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2", .DataVencimento = HojeDoTeste + 1});
    TCprContas& contas = Abre();
    // The cursor is put on the title about to be paid. Once it is settled the list has a reason to
    // move on to NF2, and whatever acts on the current title would then act on the wrong one.
    ClicaCelula(&contas.Grade(), 0, "documento");
    MarcaTitulo(pago.Recno);
    robo.Janela<TReciboNovo>([](TReciboNovo& form) {
        form.CkBaixaAutomatica->Marca();
        Clica(form, "Imprimir");
    });
    Clica(contas, "Recibo");
    // Lets events still waiting in the queue run before the current title is read, so a late move
    // of the cursor would be seen.
    QCoreApplication::processEvents();
    EXPECT_EQ(contas.TituloAtual().Documento, "NF1");
    EXPECT_TRUE(contas.TituloAtual().Pago());
}

TEST_F(Recibo, WithNoHistoryOfAllItNamesTheDocumentsAndWithNoChequeItSaysNothingOfOne) {
    // The history of an instalment speaks only of that one.
    for (const auto& [primeiro, segundo] : {std::pair{"", ""}, {"Parcela 01/04", "Parcela 02/04"}}) {
        const QString texto = Imprime(
            {Lanca({.Documento = "DC-1", .Historico = primeiro}), Lanca({.Documento = "DC-2", .Historico = segundo})});
        EXPECT_TRUE(texto.contains("referente aos documentos DC-1 e DC-2.")) << texto.toStdString();
        EXPECT_FALSE(texto.contains("cheque"));
    }
}

TEST_F(Recibo, SaysNothingWasPaidThatIsOwedUnderAnotherTitle) {
    const TTitulo origem = Lanca({.Documento = "DC-1"}),
                  paga = Lanca({.Tipo = Recebido, .Documento = "DC-2", .DataPagamento = HojeDoTeste, .ValorReal = 100});
    // Distribution moves the debt to new titles. The open original can then no longer be
    // receipted, while the one received beforehand still counts for its 100.
    DistribuiValores({&origem, 1}, origem, {origem});
    DistribuiValores({&paga, 1}, paga, {paga});
    robo.Ok("[DC-1] ainda não foi pago: o que se deve por ele está em [DT-00000001/a0]");
    EXPECT_THROW(MontaRecibo(std::array{Guardado(origem.Recno)}, HojeDoTeste), TAborto);
    EXPECT_EQ(MontaRecibo(std::array{Guardado(paga.Recno)}, HojeDoTeste).Principal(), 100);

    const TTitulo rateado = Lanca({.Documento = "DC-3"});
    // A share is paid through the title it was split from, so the refusal names that title, DC-3,
    // and not the share.
    RateiaTitulo(rateado, {rateado});
    const auto partes = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='R'"});
    robo.Ok("o que se deve por ele está em [DC-3]");
    EXPECT_THROW(MontaRecibo(partes, HojeDoTeste), TAborto);

    // The title that a share stands for may be kept from the user.
    Sql("update recpag set operador='RUI' where documento='DC-3'");
    // Without this right, titles entered by another operator are hidden. The message still
    // explains the refusal but must not give away the number of the hidden title.
    DefineDireito("cprverusuariologado", false);
    robo.Ok("o que se deve por ele está em um lançamento que você não vê");
    EXPECT_THROW(MontaRecibo(partes, HojeDoTeste), TAborto);
    DefineDireito("cprverusuariologado", true);

    // The shares in partes were read before this payment and are not read again. The receipt
    // therefore has to look up the parent's present state to accept them.
    BaixaTitulo(Guardado(rateado.Recno), HojeDoTeste, 100);
    EXPECT_EQ(MontaRecibo(partes, HojeDoTeste).Principal(), 100);
}

TEST_F(Recibo, BearsTheCityAndAddressOfTheCompanyWhoseTitleItIs) {
    Variaveis.EmpresaCidade = "SÃO PAULO";
    Variaveis.EmpresaEndereco1 = "RUA DA MATRIZ";
    Sql("update empresa set razaosocial='Filial Ltda',endereco='RUA XV',cidade='OLINDA' where descricao='FILIAL'");
    EXPECT_TRECHO(Imprime({Lanca({})}), "SÃO PAULO, 15 de Março");
    const QString texto = Imprime({Lanca({.Empresa = "FILIAL"})});
    EXPECT_TRECHO(texto, "OLINDA, 15 de Março");
    EXPECT_TRECHO(texto, "RUA XV OLINDA");
    EXPECT_FALSE(texto.contains("RUA DA MATRIZ"));
    // On a payable the company is the one that pays, so its legal name moves into the body of the
    // receipt.
    EXPECT_TRECHO(Imprime({Lanca({.Tipo = Pagar, .Empresa = "FILIAL"})}), "Recebi de Filial Ltda");
    // SOL is registered without a company, which lets one client hold titles of both and so share
    // one receipt.
    Sql("insert into cliente (fantasia) values ('SOL')");
    Sql("update configgeral set empresa='Grupo Sete',enderecoempresa1='RUA DA MATRIZ'");
    // With titles of two companies neither can head the receipt alone, so the general address is
    // used and nothing of the branch appears.
    const QString dasDuas = Imprime({Lanca({.Cliente = "SOL"}), Lanca({.Empresa = "FILIAL", .Cliente = "SOL"})});
    EXPECT_TRECHO(dasDuas, "RUA DA MATRIZ");
    EXPECT_FALSE(dasDuas.contains("Filial Ltda") || dasDuas.contains("RUA XV")) << "it got only one of the two";

    // With the branch closed, the firm is what the settings say again, and the branch's old titles are not.
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    Sql("update empresa set razaosocial='Matriz Ltda' where descricao='MATRIZ'");
    // The settings are read again because the SQL above changes only the tables, while printing
    // takes the firm's data from memory.
    CarregaConfiguracoes();
    EXPECT_TRECHO(Imprime({Lanca({.Tipo = Pagar})}), "Recebi de Grupo Sete");
    EXPECT_TRECHO(Imprime({Lanca({.Tipo = Pagar, .Empresa = "FILIAL"})}), "Recebi de Filial Ltda");
}

TEST_F(Recibo, SeveralTitlesKeepTheirNumbersAndOnlyOpenReceivablesAreSettled) {
    // One late open title, one already received and one given up as lost. The lost one counts as
    // open here: it bears charges and ends up received.
    std::vector titulos{
        Lanca({.DataVencimento = HojeDoTeste - 10, .NumeroDocumento = "101"}),
        Lanca({.Tipo = Recebido, .DataVencimento = {2024, 1, 1}, .DataPagamento = {2024, 3, 1}, .ValorReal = 90}),
        Lanca({.Tipo = Perdido, .DataVencimento = HojeDoTeste - 1, .NumeroDocumento = "102"})};
    const QStringList antes = Pagamentos();
    // The empty handler just lets the preview come and go.
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast&) {});
    TReciboNovo form(MontaRecibo(titulos, HojeDoTeste));
    Ativa(form);
    Preenche(form.EdJuros, "9\t");
    Preenche(form.RcCheque, "999");
    // The rate typed above does not change the sum over several titles: 100 + 2 + 0.33 for ten
    // days late, 90 as received, and 100 + 2 + 0.03 for one day late, 294.36 in all.
    EXPECT_EQ(form.RcTotal->Valor(), 294.36_rs);
    Clica(form, "Preview");
    // A preview must write nothing, neither payments nor the typed 999.
    EXPECT_EQ(Pagamentos(), antes);

    Imprime(titulos, [](TReciboNovo& outro) { outro.CkBaixaAutomatica->Marca(); });
    // The received title keeps its own date and amount, and the numbers 101 and 102 stay with
    // their titles. Only the first and third get today's date.
    EXPECT_EQ(Pagamentos(), (QStringList{"4|15/03/2024|102,33|101", "4|01/03/2024|90|", "4|15/03/2024|102,03|102"}));
}

TEST_F(Recibo, TheWriteOffFollowsWhatTheUserChanged) {
    Sql("insert into formapag (descricao,administracao) values ('CARTAO X',20)");
    // Total is what the client reads, Pago what the title records. Ten days late costs 2.00 and
    // 0.33, so 1% a day gives 100 + 2 + 10 = 112. Other charges of 7 are printed but not booked:
    // 109.33 against 102.33. A title on time takes no fine, yet 1.5 of interest adds 1.50. The
    // card keeps 20%, so 100 net is 125 gross: with a 10% fine and 0.41 of interest the client
    // pays 137.91, and 80% of that, 110.33, is booked.
    const struct {
        int Atraso;
        const char* Forma;
        TEditNumero* const TReciboNovo::*Campo;
        const char* Teclas;
        const char* Total;
        TMoeda Pago;
    } casos[] = {
        {10, "", &TReciboNovo::RcMulta, "0", "100,33", 100.33_rs},
        {10, "", &TReciboNovo::RcJuros, "5.5\t", "107,50", 107.5_rs},
        {10, "", &TReciboNovo::EdJuros, "1\t", "112,00", 112},
        {10, "", &TReciboNovo::RcOutros, "7", "109,33", 102.33_rs},
        {0, "", &TReciboNovo::EdMulta, "2\t\t\t\t", "100,00", 100},
        {0, "", &TReciboNovo::EdJuros, "1.5", "101,50", 101.5_rs},
        {10, "CARTAO X", &TReciboNovo::EdMulta, "10", "137,91", 110.33_rs},
    };
    for (const auto& caso : casos) {
        const TTitulo titulo = Lanca({.DataVencimento = HojeDoTeste - caso.Atraso, .FormaPagamento = caso.Forma});
        Sql("update recpag set valororiginal=0");
        // The form restates a daily rate by the month and asks about it, so the reply is queued
        // only for the cases that type into that field.
        if (caso.Campo == &TReciboNovo::EdJuros) robo.Sim("% ao mês. Confirma essa taxa ?");
        const QString texto = Imprime({titulo}, [&](TReciboNovo& form) {
            form.CkBaixaAutomatica->Marca();
            Preenche(form.*caso.Campo, caso.Teclas);
        });
        EXPECT_TRUE(texto.contains(QString("importância de R$ ") + caso.Total)) << texto.toStdString();
        EXPECT_EQ(Guardado(titulo.Recno).ValorReal, caso.Pago) << caso.Total;
    }
}

TEST_F(Recibo, AsksWhetherAnAmountOrAMonthsInterestIsMeantForTheRate) {
    const TTitulo titulo = Lanca({.DataVencimento = HojeDoTeste - 30});
    // A percentage field is easily mistaken for an amount, and a daily rate for a monthly one: 50
    // would add half the debt, and 1 a day makes 30 in a month. Answering No stops the printing,
    // so the title is still open for the second round.
    for (const auto& [taxa, digitado, pergunta] :
         {std::tuple(&TReciboNovo::EdMulta, "50", "confirma o acréscimo de 50%"),
          {&TReciboNovo::EdJuros, "1", "juros de 1% ao dia são 30% ao mês"}}) {
        robo.Nao(pergunta);
        EXPECT_EQ(Imprime({titulo},
                          [&](TReciboNovo& form) {
                              form.CkBaixaAutomatica->Marca();
                              Preenche(form.*taxa, digitado);
                          }),
                  "");
    }
    EXPECT_EQ(Pagamentos(), QStringList("2|||"));
}

TEST_F(Recibo, AsksOfALateClientWhatTheCollectionDeskAsks) {
    for (const auto& [valor, multa] : {std::pair(110.2_rs, 0), {88.15_rs, 0}, {110.2_rs, 10}}) {
        const TTitulo titulo = Lanca({.DataVencimento = HojeDoTeste - 10, .ValorPrevisto = valor});
        // Rounding is applied to the corrected amount as a whole. A 2% fine is 2.204 on 110.20 and
        // 1.763 on 88.15, so charges rounded one by one could end a cent away from what collection
        // asks.
        const TMoeda pedido = TTaxasDoCliente{.Multa = multa}.Corrigido(valor, 10).Arredondada();
        const auto emite = [multa](TReciboNovo& form) {
            form.CkBaixaAutomatica->Marca();
            // A zero leaves the form's own fine untouched, and only the last case types a rate.
            if (multa > 0) Preenche(form.EdMulta, QString::number(multa));
        };
        EXPECT_TRECHO(Imprime({titulo}, emite), ("a importância de " + EmMoeda(pedido)).toStdString());
        EXPECT_EQ(Guardado(titulo.Recno).ValorReal, pedido);
    }
}

TEST_F(Recibo, AsksBeforeItSettlesATitleIntoNoAccountOrAClosedOne) {
    const TTitulo titulo = Lanca({.Documento = "NF1"});
    Sql("update recpag set clienteconta=''");
    const auto baixa = [](TReciboNovo& form) { form.CkBaixaAutomatica->Marca(); };
    robo.Nao("sem Conta Depósito: [NF1]. O que for recebido");
    // The title is read again because the copy in memory still carries the account that the SQL
    // has just cleared.
    EXPECT_EQ(Imprime({Guardado(titulo.Recno)}, baixa), "");
    Sql("update recpag set clienteconta='CAIXA'");
    Sql("update conta set ativa='N' where clienteconta='CAIXA'");
    robo.Nao("em conta inativa: [NF1] (CAIXA)");
    EXPECT_EQ(Imprime({Guardado(titulo.Recno)}, baixa), "");
    // Neither refusal may leave a trace: the title is still an open receivable.
    EXPECT_EQ(Pagamentos().first().left(2), "2|");
}

TEST_F(Recibo, LeftOpenOvernightItIsOfTheNewDay) {
    // Moves the clock past midnight while the form is open, after its charges were computed for
    // the day before.
    const auto deixaAberto = [&](TReciboNovo& form) {
        form.CkBaixaAutomatica->Marca();
        FixaRelogio(HojeDoTeste + 1);
    };
    // Due later in the month, the title gains no charges overnight, so only the date changes and
    // it prints at the first attempt.
    EXPECT_TRECHO(Imprime({Lanca({.DataVencimento = HojeDoTeste + 9})}, deixaAberto), "16 de Março de 2024");
    FixaRelogio(HojeDoTeste);
    EXPECT_TRECHO(Imprime({Lanca({})},
                          [&](TReciboNovo& form) {
                              deixaAberto(form);
                              // Due on the 15th, the title is one day late on the 16th and goes
                              // from 100 to 102.03. The form shows the new total and stops, so the
                              // user sees it before anything is printed; the shortcut in Imprime
                              // then goes through.
                              robo.Ok("Com os encargos até hoje, o total é de R$ 102,03");
                              Clica(form, "Imprimir");
                          }),
                  "a importância de R$ 102,03");
    FixaRelogio(HojeDoTeste);
    const TTitulo semConta = Lanca({});
    Sql({"update recpag set clienteconta='' where recno=?", semConta.Recno});
    EXPECT_TRECHO(Imprime({Guardado(semConta.Recno)},
                          [&](TReciboNovo& form) {
                              form.CkBaixaAutomatica->Marca();
                              // Here midnight passes while the question about the account is on
                              // screen, so the date must be checked again after the answer. The
                              // first attempt ends with the new total, and the second asks about
                              // the account once more, hence the last reply.
                              robo.Janela("sem Conta Depósito",
                                          [](QWidget& pergunta) {
                                              FixaRelogio(HojeDoTeste + 1);
                                              Clica(pergunta, "Sim");
                                          })
                                  .Ok("Com os encargos até hoje, o total é de R$ 102,03");
                              Clica(form, "Imprimir");
                              robo.Sim("sem Conta Depósito");
                          }),
                  "a importância de R$ 102,03");
    // The payment date follows the clock at the time of printing, like the date on the paper.
    EXPECT_EQ(Pagamentos(), (QStringList{"4|16/03/2024|100|", "4|16/03/2024|102,03|", "4|16/03/2024|102,03|"}));
}

TEST_F(Recibo, StatesWhatTheClientPaysWhateverTheFirmGets) {
    Sql("insert into formapag (descricao,administracao) values ('CARTAO X',3),('CHEQUE',0)");
    // Reads the title again on each call, so changes made by SQL count in the next figure.
    const auto principal = [](qint64 recno) {
        return MontaRecibo(std::vector{Guardado(recno)}, HojeDoTeste).Principal();
    };
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    for (const auto& [campo, valor] : {std::pair<const char*, TValor>{"cliente", "ACME"},
                                       {"valorprevisto", 100},
                                       {"datapagamento", HojeDoTeste},
                                       {"valorreal", 100},
                                       {"formapagamento", "CARTAO X"},
                                       {"clienteconta", "CAIXA"}}) {
        form.RecPag()[campo] = valor;
    }
    // Agreeing to take off the card's 3% stores 97 in both amounts, though the client handed over
    // 100.
    robo.Sim("abater o percentual");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal"), QStringList{"97|97"});
    EXPECT_EQ(principal(1), 100);

    ClonaTitulo(Guardado(1), {.Quantidade = 1});
    // Worked back from the new rate, 97 would give 97 / 0.95 = 102.11. The copy must still say
    // 100, so the gross cannot depend on today's rate.
    Sql("update formapag set administracao=5 where descricao='CARTAO X'");
    EXPECT_EQ(principal(2), 100);
    Sql("update formapag set administracao=0 where descricao='CARTAO X'");
    for (const char* nome : {"CARTAO X", "VISA", "MASTERCARD", "REDESHOP"}) {
        Sql({"update recpag set formapagamento=? where recno=1", nome});
        EXPECT_EQ(principal(1), 100) << nome << ", in a second copy, once the card charges nothing";
    }
    // Puts the rate back to 3% for the cases below.
    Sql("update formapag set administracao=3 where descricao='CARTAO X'");

    Sql("update recpag set formapagamento='DINHEIRO' where recno=1");
    // Paid in cash there is no card fee to add back, so the 97 stands as it is.
    EXPECT_EQ(principal(1), 97) << "and not what is in the cash drawer";

    const qint64 corrigido = Lanca({.DataVencimento = HojeDoTeste + 1, .FormaPagamento = "CARTAO X"}).Recno;
    // Record 3 is the title just entered, after the one typed in the form and its clone; an entry
    // added above would shift this number. The changed amount is taken as it stands, 50, and not
    // raised to 50 / 0.97 = 51.55.
    Sql("update recpag set valorprevisto=50 where recno=3");
    EXPECT_EQ(principal(corrigido), 50);

    // Of an instalment that was split, and of what remained of one that was paid in part.
    const TTitulo cartao = Lanca({.ValorPrevisto = 97, .FormaPagamento = "CARTAO X", .ValorComTaxa = 100});
    const TTitulo metade{.Empresa = "MATRIZ",
                         .Cliente = "ACME",
                         .DataVencimento = HojeDoTeste,
                         .ValorPrevisto = 48.5_rs,
                         .FormaPagamento = "CARTAO X"};
    // Splitting 97 net into two halves of 48.50 must split the gross of 100 as well, giving 50 for
    // each half.
    DistribuiValores({&cartao, 1}, cartao, {metade, metade});
    const TTitulo parte = LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "documentoauxiliar like 'DT%0'"}).at(0);
    EXPECT_EQ(principal(parte.Recno), 50);
    BaixaTitulo(parte, HojeDoTeste, 9.7_rs);
    // Of 48.50 net, 9.70 was paid and 38.80 is left, a fifth and four fifths. The gross of 50
    // follows in the same proportion: 10 on the paid title and 40 on the one entered for the rest.
    LancaDiferenca(parte.Recno, LancamentoDaDiferenca(Recebido, Guardado(parte.Recno), {.Tipo = Receber}));
    EXPECT_EQ(principal(parte.Recno), 10);
    EXPECT_EQ(principal(LeTitulos(TSelecao{.Tabela = "recpag", .Condicao = "vinculo='S'"}).at(0).Recno), 40);

    const TTitulo cheque = Lanca({.DataVencimento = HojeDoTeste + 30, .FormaPagamento = "CHEQUE"});
    // Thirty days ahead of its date at a rate of 3, the cheque brings in 97. That discount is the
    // firm's cost, so the client's receipt still says 100.
    CustodiaTitulos({&cheque, 1}, {.Data = HojeDoTeste, .Taxa = 3, .Conta = "CAIXA", .Forma = "CHEQUE"});
    EXPECT_EQ(Guardado(cheque.Recno).ValorReal, 97);
    EXPECT_EQ(principal(cheque.Recno), 100);

    // Half of what was paid by card, and of what a bank has advanced.
    Sql("update recpag set formapagamento='CARTAO X' where recno=1");
    for (const qint64 titulo : {qint64{1}, cheque.Recno}) {
        TTitulo cota = Guardado(titulo);
        cota.ValorPrevisto = cota.ValorReal = 48.5_rs;
        // With its own gross cleared, the share can only get it through the link to its parent:
        // 48.50 out of 97 is half, and half of 100 is 50.
        cota.ValorComTaxa = 0;
        cota.NovoVinculo = {TParentesco::Rateio, cota.Identidade};
        EXPECT_EQ(principal(InsereTitulo(cota)), 50);
    }
}

TEST_F(Recibo, TheMailOfAReceiptOrAFullInvoiceIsOfferedTheClientsAddresses) {
    QStringList clientes;
    // Restores the global callback when the test ends. It is declared after clientes so that it is
    // undone first, since the callback holds a reference to that list.
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) { clientes << email.Associado; };
    // Two previews are expected, one from the receipt and one from the full invoice, so the
    // handler is queued twice.
    for (int i = 0; i < 2; ++i) robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) { Clica(visor, "E-mail"); });
    const std::vector titulos{Lanca()};
    TReciboNovo form(MontaRecibo(titulos, HojeDoTeste));
    Ativa(form);
    Clica(form, "Preview");
    ImprimeFast(GerarFaturaCompleta(titulos));
    EXPECT_EQ(clientes, (QStringList{"ACME", "ACME"}));
}

TEST_F(Recibo, OnlyAChequeMayBounce) {
    Sql("insert into conta (clienteconta,nossonumero) values ('COBRANCA',9)");
    Sql("insert into formapag (descricao,administracao) values ('CHEQUE PRE',2)");  // sold to a factoring firm
    // The title's number goes on the receipt as a cheque number only if the payment may be by
    // cheque. With no payment form the account decides, so COBRANCA gives none, but an explicit
    // CHEQUE outweighs it. The fee on CHEQUE PRE does not turn it into a card, and a title with
    // neither hint counts as a cheque.
    const std::pair<TTitulo, const char*> casos[] = {
        {{.FormaPagamento = "BOLETO"}, ""},      {{.FormaPagamento = "Cartão"}, ""},
        {{.FormaPagamento = "VISA 2X"}, ""},     {{.FormaPagamento = "PIX"}, ""},
        {{.ClienteConta = "COBRANCA"}, ""},      {{.FormaPagamento = "CHEQUE", .ClienteConta = "COBRANCA"}, "4"},
        {{.FormaPagamento = "CHEQUE PRE"}, "4"}, {{}, "4"},
    };
    // Taken by value, because the number is filled in on a copy while the table is constant.
    for (auto [titulo, cheque] : casos) {
        titulo.NumeroDocumento = "4";
        const TTitulo lancado = Lanca(titulo);
        EXPECT_EQ(MontaRecibo(std::vector{lancado}, HojeDoTeste).Cheque, cheque) << titulo.FormaPagamento.toStdString();
        Imprime({lancado});
        // A number left off the receipt must not be wiped from the title when it is printed.
        EXPECT_EQ(Guardado(lancado.Recno).NumeroDocumento, "4");
    }
}

TEST_F(Recibo, NothingIsSettledOrPrintedWhenATitleWasPaidMeanwhile) {
    const std::vector titulos{Lanca(), Lanca()};
    robo.Ok("já foi pago em outra estação: 95,00 em 14/03/2024, por ANA");
    Imprime(titulos, [&](TReciboNovo& form) {
        form.CkBaixaAutomatica->Marca();
        // Plays a colleague who settles the second title while the receipt is open, on the day
        // before and for another amount.
        BaixaTitulo(titulos[1], HojeDoTeste - 1, 95);
    });
    // One paid title blocks the whole receipt: the first stays open although it could have been
    // settled. The check comes before printing, so no paper goes out either.
    EXPECT_EQ(Pagamentos(), (QStringList{"2|||", "4|14/03/2024|95|"}));
    EXPECT_TRUE(impressoras.Impressos.empty());
}

TEST_F(Recibo, GivingUpTheFileOfItsPdfSettlesNothingAndKeepsWhatWasTyped) {
    const TTitulo titulo = Lanca();
    TReciboNovo form(MontaRecibo({&titulo, 1}, HojeDoTeste));
    Ativa(form);
    form.CkBaixaAutomatica->Marca();
    Preenche(form.RcOutros, "7");
    {
        // The inner block limits the PDF printer to the first attempt, so the second click goes to
        // the usual one.
        const QScopedValueRollback pdf(Impressoras.ImpressoraEscolhida, ImpressoraPdf);
        robo.Janela<QFileDialog>([](QFileDialog& arquivo) { Tecla(arquivo, Qt::Key_Escape); });
        Clica(form, "Imprimir");
    }
    EXPECT_EQ(Pagamentos(), QStringList{"2|||"});
    EXPECT_TRUE(form.isVisible());
    EXPECT_EQ(form.RcOutros->Valor(), 7);
    Clica(form, "Imprimir");
    // The extra 7 is still in the form and on the paper, but the title is settled at its own 100.
    // The single log entry shows that the abandoned attempt did not count.
    EXPECT_EQ(Pagamentos(), QStringList{"4|15/03/2024|100|"});
    EXPECT_EQ(LinhasDoLog("Baixa Pagamento").size(), 1);
}

/// Closes the window of a wait as soon as it is there.
struct TImpaciente : QObject {
    TImpaciente() { qApp->installEventFilter(this); }
    bool eventFilter(QObject* alvo, QEvent* evento) override {
        // Closes through the native window, the way the user's close button does, so the wait
        // window gets a real close request.
        const auto fecha = [alvo] { static_cast<QWidget*>(alvo)->windowHandle()->close(); };
        if (evento->type() == QEvent::Show && alvo->objectName() == "TrabalhoLongo")
            QMetaObject::invokeMethod(alvo, fecha, Qt::QueuedConnection);
        // Returning false passes the event on, so the window still shows as usual.
        return false;
    }
};

/// The client has it by then, and was asked for the money again.
TEST_F(Recibo, OnceItIsPrintedTheWaitToSettleItsTitlesCannotBeGivenUp) {
    const TImpaciente impaciente;
    // Kept outside the print hook because the destructor of a future from std::async waits for its
    // task. Inside the hook it would hold printing until the lock was free, and the settling would
    // have nothing to wait for.
    std::future<void> colega;
    Impressoras.Envia = [&](const TDocumento&, const TTrabalhoImpressao&) {
        std::promise<void> comecou;
        colega = std::async(std::launch::async, [&] {
            TConexao outra(TcDb->Rede.Parametros);
            // A second connection holds the titles' lock for three seconds, as another workstation
            // would, and lets go when the task ends.
            const TTrava trava(outra, TravaDosTitulos);
            comecou.set_value();
            QThread::sleep(3);
        });
        // The hook returns only once the lock is taken, so settling is certain to start while it
        // is held.
        comecou.get_future().wait();
    };
    const TTitulo titulo = Lanca();
    TReciboNovo form(MontaRecibo({&titulo, 1}, HojeDoTeste));
    Ativa(form);
    form.CkBaixaAutomatica->Marca();
    Clica(form, "Imprimir");
    // The wait window was closed, yet the title must be settled, because the paper already exists.
    EXPECT_EQ(Pagamentos(), QStringList{"4|15/03/2024|100|"});
}

TEST_F(Recibo, SettlesOnceWhereTheTablesCannotUndo) {
    // MyISAM has no transactions, so a rollback leaves behind what was already written. Settling
    // therefore has to come out right in a single pass on such a table.
    Sql("alter table recpag engine=MyISAM");
    Imprime({Lanca()}, [](TReciboNovo& form) { form.CkBaixaAutomatica->Marca(); });
    EXPECT_EQ(Pagamentos(), QStringList{"4|15/03/2024|100|"});
}

TEST_F(Recibo, ATotalThatIsNotAboveZeroIsRefused) {
    robo.Ok("deve ser maior que zero");
    Imprime({Lanca()}, [](TReciboNovo& form) {
        form.CkBaixaAutomatica->Marca();
        // Takes the total to exactly zero, 100 - 100, the edge of what is refused. The title must
        // stay open.
        Preenche(form.RcOutros, "-100");
    });
    EXPECT_EQ(Pagamentos(), QStringList{"2|||"});
}

TEST_F(Recibo, WriteOffAndNumberTakeTheirRights) {
    DefineDireito("recibobaixafinanceiro", false);
    DefineDireito("cpralterarreceberboleto", false);
    Imprime({Lanca({.NumeroDocumento = "101"})}, [](TReciboNovo& form) {
        EXPECT_FALSE(form.CkBaixaAutomatica->isEnabled());
        // Sets the text directly instead of typing it, so the number reaches the form whatever
        // state the field is in. Without the right, it must still not reach the title.
        form.RcCheque->DefineTexto("999");
    });
    // Payables have their own right for changing the number, so the second title checks it apart
    // from the first.
    DefineDireito("CprAlterarPagar", false);
    Imprime({Lanca({.Tipo = Pagar, .NumeroDocumento = "55"})},
            [](TReciboNovo& form) { form.RcCheque->DefineTexto("999"); });
    // Both numbers are as they were entered, and neither title shows a payment.
    EXPECT_EQ(Pagamentos(), (QStringList{"2|||101", "1|||55"}));
}

TEST_F(Recibo, APayeeSignsItAndIsOfferedNoWriteOff) {
    Sql("insert into vendedor (nome,cpf) values ('JOSE','111.444.777-35')");
    const QString texto = Imprime({Lanca({.Tipo = ComissaoPagar, .Cliente = "JOSE"})}, [](TReciboNovo& form) {
        // The write-off and the client's details make no sense for someone the firm pays, so the
        // boxes are hidden and not merely disabled.
        EXPECT_FALSE(form.CkBaixaAutomatica->isVisible() || form.CkDadosCliente->isVisible());
    });
    EXPECT_TRUE(texto.contains("Eu, JOSE, Recebi de " + Variaveis.EmpresaNomeCompleto)) << texto.toStdString();
    EXPECT_TRUE(texto.contains("CPF:111.444.777-35"));
    // Once in the text and once under the signature line.
    EXPECT_EQ(texto.count("JOSE"), 2);
}

TEST_F(Recibo, BearsNoDocumentOfANamesakeWhenItsOwnClientIsHidden) {
    const TTitulo titulo = Lanca({});
    Sql("update cliente set vendedor='RUI LIMA' where empresa='MATRIZ'");
    // The client of the title's own company now belongs to another seller and can't be seen. The
    // lookups below must then come back empty and not settle for another client called ACME, whose
    // document would be wrong.
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_EQ(MontaRecibo({&titulo, 1}, HojeDoTeste).Documento, "");
    EXPECT_EQ(GerarFaturaCompleta({titulo}, nullptr).Dados[1]->Linhas(), 0);
    EXPECT_EQ(DadosDoFinanceiro({.Tabela = "recpag", .Condicao = "true"}, titulo.Tipo, titulo)[1]->Linhas(), 0);
    EXPECT_EQ(TFichasDasPartes("cliente", "fantasia", "cgc", {"ACME"}).De("ACME", "MATRIZ")["cgc"].Texto(), "");
}

TEST_F(Recibo, IsForOneRegisteredPartyOrOneLegalName) {
    // ACME2 has a legal name that merely begins with the one asked for. It must not match, so its
    // receipt keeps the name ACME2.
    Sql("insert into cliente (fantasia,nome) values ('ACME SUL','ACME COMERCIO LTDA'),('ACME2','ACME COMERCIO LTDA "
        "2')");
    Sql("insert into cliente (fantasia,nome,empresa) values ('ACME2','OUTRA','FILIAL')");
    // Two clients with the same name and an all-zero CPF: the zeros are an unfilled field and must
    // not prove them to be one person.
    Sql("insert into cliente (fantasia,empresa,cpf) values ('ZEROS','MATRIZ','000.000.000-00'),('ZEROS','FILIAL',"
        "'000.000.000-00')");
    const TTitulo zeros = Lanca({.Cliente = "ZEROS"});
    const TTitulo acme = Lanca(), sul = Lanca({.Cliente = "ACME SUL"}), outra = Lanca({.Cliente = "ACME2"});
    const QString razao = "ACME COMERCIO LTDA";
    EXPECT_EQ(MontaRecibo(std::vector{acme, sul}, HojeDoTeste, razao).Nome, razao);
    EXPECT_EQ(MontaRecibo(std::vector{outra}, HojeDoTeste, razao).Nome, "ACME2");

    // The same short name in two companies is not enough to make one party, and receipts cannot
    // mix money in with money out. The name "AC%" must be looked up literally, since as a pattern
    // it would find ACME. ACME is a client but no supplier, so a payable to it is refused.
    const std::pair<std::vector<TTitulo>, const char*> recusas[] = {
        {{acme, outra}, "pessoas diferentes"},
        {{acme, Lanca({.Empresa = "FILIAL"})}, "pessoas diferentes"},
        {{outra, Lanca({.Empresa = "FILIAL", .Cliente = "ACME2"})}, "pessoas diferentes"},
        {{zeros, Lanca({.Empresa = "FILIAL", .Cliente = "ZEROS"})}, "pessoas diferentes"},
        {{acme, Lanca({.Tipo = Pagar, .Cliente = "ACME"})}, "misturam recebimentos e pagamentos"},
        {{Lanca({.Cliente = "AC%"})}, "Cliente [AC%] não Cadastrado"},
        {{Lanca({.Tipo = Pagar, .Cliente = "ACME"})}, "Fornecedor / Funcionário [ACME] não Cadastrado"},
    };
    for (const auto& [titulos, texto] : recusas) {
        robo.Ok(texto);
        EXPECT_THROW(MontaRecibo(titulos, HojeDoTeste, razao), TAborto);
    }
}

TEST_F(Recibo, IsHeadedByTheCompanyWhoseTitleItIsThoughTheSettingsNameAnotherAndNoneHasALogo) {
    // Name and address in the settings both contain CASA, so a single search shows whether either
    // one slipped into the heading.
    Sql("update configgeral set empresa='CASA SETE',enderecoempresa2='RUA DA CASA'");
    Sql("update empresa set razaosocial='FILIAL LTDA',endereco='RUA XV' where descricao='FILIAL'");
    CarregaConfiguracoes();
    const QString texto = Imprime({Lanca({.Empresa = "FILIAL"})});
    EXPECT_TRECHO(texto, "FILIAL LTDA");
    EXPECT_FALSE(texto.contains("CASA")) << texto.toStdString();
    // The full invoice goes through the same check, as its heading must name the same company as
    // the receipt.
    const TDocumento fatura = Prepara(CarregaModelo(GerarFaturaCompleta({Lanca({.Empresa = "FILIAL"})}, nullptr)));
    EXPECT_TRECHO(TextoDoDocumento(fatura), "FILIAL LTDA");
    EXPECT_TRECHO(TextoDoDocumento(fatura), "RUA XV");
    EXPECT_FALSE(TextoDoDocumento(fatura).contains("CASA"));
}

TEST_F(Recibo, NamesTheDocumentThatTheClientHasNotTheUnfilledOne) {
    const QString cpf = "529.982.247-25", cnpj = "11.222.333/0001-81";
    // CPF, CNPJ and the one to be printed. An unfilled document comes either as a bare mask or as
    // zeros, and in both forms the other one has to be chosen.
    const std::tuple<QString, QString, QString> casos[] = {{"   .   .   -  ", cnpj, cnpj},
                                                           {"000.000.000-00", cnpj, cnpj},
                                                           {cpf, "  .   .   /    -  ", cpf},
                                                           {cpf, "00.000.000/0000-00", cpf}};
    const std::vector titulos{Lanca({})};
    for (const auto& [doCpf, doCnpj, tem] : casos) {
        Sql({"update cliente set cpf=?,cgc=? where empresa='MATRIZ'", doCpf, doCnpj});
        EXPECT_EQ(MontaRecibo(titulos, HojeDoTeste).Documento, (tem == cpf ? "CPF:" : "CNPJ:") + tem);
        // Both kinds of invoice must settle on the same document as the receipt.
        for (const TLayout& fatura : {CarregaModelo(GerarFaturaCompleta(titulos, nullptr)), MontaDuplicata(titulos)})
            EXPECT_TRECHO(TextoDoDocumento(Prepara(fatura)), tem.toStdString());
    }
    // With neither document filled in, the receipt leaves the field empty and prints no label
    // followed by a bare mask.
    Sql("update cliente set cpf='   .   .   -  ',cgc=''");
    EXPECT_EQ(MontaRecibo(titulos, HojeDoTeste).Documento, "");
}

}  // namespace
}  // namespace torvic
