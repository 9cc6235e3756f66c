/*
 * Checks what the list of titles shows: its order, colours, totals and limits, what each filter
 * finds, and which companies and titles a user gets to see. Most tests open the window and read
 * the grid and its caption; the finer ones call TListaTitulos or CompoeFiltro directly and compare
 * sums or record numbers. A total counts money and not rows, so a title and the parts that repeat
 * it add up once. Changes made by Sql while the window is open play the part of another
 * workstation.
 */
#include "common/dialogs/calendario.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "finance/contas/filtro/filtro.h"
#include "finance/contas/lista_titulos.h"
#include "finance/contas/marcas_da_lista.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo.h"
#include "finance/titulos/marcacao.h"
#include "platform/widgets/controles.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;

// Adds a reader of the document column in the order shown, so a comparison with ElementsAre checks
// both which titles are listed and how they are sorted.
class Lista : public TTesteDeContas {
protected:
    static QStringList Documentos(TCprContas& form) { return TextosDaColuna(&form.Grade(), "documento"); }
};

TEST_F(Lista, ShowsDaysCorrectedValuesAndColours) {
    Lanca({.Documento = "B", .ValorPrevisto = 1234.5_rs});
    Lanca({.Documento = "A", .DataVencimento = {2024, 3, 5}, .Historico = "Mensalidade"});
    Lanca({.Documento = "C", .DataVencimento = {2024, 4, 20}, .ValorPrevisto = 50});
    TCprContas& form = Abre();
    TGrade* grade = &form.Grade();
    SalvaPng(form, "contas");

    // 1.234,50 + 100 + 50. The sum is of the expected values: the 2,33 of interest on A appears in
    // its own column and not here.
    EXPECT_EQ(form.windowTitle(), "Contas a Receber => 3 Eventos ( R$ 1.384,50 )");
    // Counted from 15/03/2024, the day of the tests: due on 05/03 is 10 days late, due today is 0,
    // and 20/04 lies 36 days ahead, hence the minus.
    EXPECT_THAT(TextosDaColuna(grade, "diasatraso"), ElementsAre("10", "0", "-36"));
    EXPECT_THAT(TextosDaColuna(grade, "corrigido"), ElementsAre("102,33", "1.234,50", "50,00"));
    // The colour tells late from due today and from not yet due: red, blue and green.
    EXPECT_EQ(grade->Celula(0, "documento").Cor, Cores::Vermelho);
    EXPECT_EQ(grade->Celula(0, "diasatraso").Cor, Cores::Vermelho);
    EXPECT_EQ(grade->Celula(1, "documento").Cor, Cores::Azul);
    EXPECT_EQ(grade->Celula(2, "documento").Cor, Cores::Verde);
    EXPECT_EQ(form.Status()->Texto(), QString("Atenção. Documento Está com Atraso na Execução !!!"));

    ClicaTitulo(grade, "valorprevisto");
    EXPECT_THAT(Documentos(form), ElementsAre("C", "A", "B"));
    Clica(form, "Agrupar");
    EXPECT_THAT(Documentos(form), ElementsAre("A", "B", "C")) << "with nothing marked";
    // Marks row 1, which is B after the grouping above.
    DuploClique(grade, 1, "documento");
    // Marked at another workstation.
    Sql("update recpag set anexado='Z' where documento='C'");
    Clica(form, "Agrupar");
    // B comes first as marked here. C, marked by someone else, stays behind A: taking over a
    // colleague's mark would put it in front.
    EXPECT_THAT(Documentos(form), ElementsAre("B", "A", "C"));
    EXPECT_EQ(grade->Celula(0, "empresa").Fundo, Cores::Marcada);
}

TEST_F(Lista, ASplitTitleIsListedAndItsMoneyCountsOnce) {
    DefineInterruptor("financeirorecarrega50");
    for (const char* documento : {"A", "B", "C"}) Lanca({.Documento = documento});
    // A is the source of RT-1 and B its part, while C is a part whose source is not in the list.
    Sql("update recpag set tipolancamento=if(documento='A','DISTRIBUIDOR','DISTRIBUIDO'),"
        "documentoauxiliar=if(documento='C','RT-2','RT-1')");
    VinculaPelosTextos();
    // All three are listed, but A and B stand for the same 100. C counts by itself, which makes
    // 200.
    EXPECT_EQ(Abre().windowTitle(), "Contas a Receber => 3 Eventos ( R$ 200,00 )");
}

TEST_F(Lista, WhatRepeatsMoneyOfAnotherAccountIsNotInItsOwn) {
    const TTitulo origem = Lanca({.Documento = "A", .ValorPrevisto = 237, .ClienteConta = "ITAU"});
    TTitulo paga = origem, aberta = origem;
    paga.ValorPrevisto = paga.ValorReal = 137;
    paga.DataPagamento = HojeDoTeste;
    aberta.ValorPrevisto = 100;
    // The 237 become 137 paid and 100 still open. Among the received titles that leaves the origin
    // and the paid part.
    DistribuiValores({&origem, 1}, origem, {paga, aberta});
    // Runs the list without a window and keeps what its caption says after the arrow: the number
    // of titles and their sum.
    const auto total = [](const TFiltroContas& filtro, TTipoTitulo tipo = Recebido) {
        TDataset dados;
        TListaTitulos lista(dados);
        lista.Filtra(filtro, {tipo});
        return lista.TituloFormulario().section("=> ", 1);
    };
    // The origin and its paid part are both in ITAU and both listed, and their money is counted
    // once, as the 137 that came in.
    EXPECT_EQ(total({.Conta = "ITAU"}), "2 Eventos ( R$ 137,00 )");
    Sql("update recpag set clienteconta='COFRE' where valorreal=137");
    EXPECT_EQ(total({.Conta = "COFRE"}), "1 Eventos ( R$ 137,00 )");
    // The origin is still in ITAU, but its money now lies in COFRE. Listing it here would count
    // the 137 in two accounts.
    EXPECT_EQ(total({.Conta = "ITAU"}), " Nenhum Evento");
    EXPECT_EQ(total({.Contas = {"ITAU"}}), " Nenhum Evento");
    // With both accounts chosen, the origin and the part are listed together again, and the sum is
    // still 137.
    EXPECT_EQ(total({.Contas = {"ITAU", "COFRE"}}), "2 Eventos ( R$ 137,00 )");
    EXPECT_EQ(total({.Especiais = {Especial::Distribuido}, .Conta = "ITAU"}), "1 Eventos ( R$ 237,00 )")
        << "without its parts, it stands for them";

    // The interest was posted in another account than the one that was paid.
    const TTitulo comJuros =
        Lanca({.Tipo = Pago, .DataPagamento = HojeDoTeste, .ValorReal = 110, .ClienteConta = "ITAU"});
    // The difference is posted in CAIXA, but the whole 110 left from ITAU. It must be found there
    // in full and not as a sum in CAIXA.
    LancaDiferenca(comJuros.Recno, LancamentoDaDiferenca(Pago, comJuros, {.Tipo = Pago, .Conta = "CAIXA"}));
    EXPECT_EQ(total({.Conta = "ITAU"}, Pago), "1 Eventos ( R$ 110,00 )");
    EXPECT_EQ(total({.Empresas = {"MATRIZ"}, .Conta = "CAIXA"}, Pago), " Nenhum Evento");
    // A colleague, who has corrected it since, answers for it.
    Sql({"update recpag set operador='BIA' where recno=?", comJuros.Recno});
    EXPECT_EQ(total({.Empresas = {"MATRIZ"}, .Operador = "BIA"}, Pago), "1 Eventos ( R$ 110,00 )");
    EXPECT_EQ(total({.Empresas = {"MATRIZ"}, .Operador = "ANA"}, Pago), " Nenhum Evento");
}

TEST_F(Lista, EachMonthAndEachPaymentFormHasOnlyWhatWasPaidInIt) {
    // Gives the sum alone, or an empty text when nothing is listed. MATRIZ is put in where no
    // company is named, so that the cases below need not repeat it.
    const auto total = [](TFiltroContas filtro, TTipoTitulo tipo) {
        if (filtro.Empresas.isEmpty()) filtro.Empresas = {"MATRIZ"};
        TDataset dados;
        TListaTitulos lista(dados);
        lista.Filtra(filtro, {tipo});
        return lista.TituloFormulario().section("R$ ", 1).section(" )", 0, 0);
    };
    const TFiltroContas marco{.InicioRealizado = "01/03/2024", .FimRealizado = "31/03/2024"},
        abril{.InicioRealizado = "01/04/2024", .FimRealizado = "30/04/2024"};

    // Its shares are dated when it was due.
    const TTitulo luz = Lanca({.Tipo = Pagar, .Documento = "LUZ", .ValorPrevisto = 1000});
    TTitulo parte = luz;
    parte.ValorPrevisto = 500;
    // Two shares of 500 each, which keep the due date in March whatever happens to their title
    // later.
    RateiaTitulo(luz, {parte, parte});
    EXPECT_EQ(total(marco, Pago), "1.000,00") << "as long as it is owed";
    Sql("update recpag set tipo='3',datapagamento='2024-04-02',valorreal=1000 where documento='LUZ'");
    // Once the title is paid in April, its shares follow the payment and leave March. By their own
    // dates the 1.000 would show in both months.
    EXPECT_EQ(total(marco, Pago), "");
    EXPECT_EQ(total(abril, Pago), "1.000,00");
    // Shares made by a rule are issued on the day when their title was saved.
    Sql("update recpag set datadocumento=if(documento='LUZ','2024-02-27','2024-03-15')");
    // The issue date of the title counts, 27/02, and not the 15/03 of its shares. So February has
    // it all and March nothing.
    EXPECT_EQ(total({.InicioEmissao = "01/02/2024", .FimEmissao = "29/02/2024"}, Pago), "1.000,00");
    EXPECT_EQ(total({.InicioEmissao = "01/03/2024", .FimEmissao = "31/03/2024"}, Pago), "");
    // Shares are reconciled from the start, their title once the bank shows it.
    EXPECT_EQ(total({.Especiais = {Especial::ConciliadoSim}}, Pago), "");
    EXPECT_EQ(total({.Especiais = {Especial::ConciliadoNao}}, Pago), "1.000,00");
    // The cheque's number and the bank's lot come with the payment, which may be corrected later.
    Sql("update recpag set numerodocumento='850012',loteconta='L7',datahoraatualizado='2024-04-03' where "
        "documento='LUZ'");
    EXPECT_EQ(total({.Especiais = {Especial::ChequeEmBranco}}, Pago), "");
    EXPECT_EQ(total({.Especiais = {Especial::ChequePreenchido}}, Pago), "1.000,00");
    EXPECT_EQ(total({.Especiais = {Especial::SemLote}}, Pago), "");
    // The title was changed on 03/04, after this limit. Shares changed earlier must not bring it
    // back in.
    EXPECT_EQ(total({.FimAtualizado = "02/04/2024 23:59"}, Pago), "");
    // A share of another company, or centre, is all that is listed there.
    Sql("update recpag set empresa='LOJA',custoprincipal='OBRAS' where documento like 'RT-%' limit 1");
    TFiltroContas loja = marco, obras = marco;
    loja.Empresas = {"LOJA"};
    obras.Empresas = {"MATRIZ", "LOJA"};
    obras.Principal = "OBRAS";
    EXPECT_EQ(total(loja, Pago), "500,00");
    EXPECT_EQ(total(obras, Pago), "500,00");
    // So is that of a title which only a colleague sees.
    DefineDireito("cprverusuariologado", false);
    Sql("update recpag set operador='BIA' where documento='LUZ'");
    // With the title hidden, its shares count by their own dates, which are in March. The one in
    // MATRIZ gives 500; the other went to LOJA above.
    EXPECT_EQ(total(marco, Pago), "500,00");
    // Given back because the cases below are about dates and payment forms, not about whose titles
    // they are.
    DefineDireito("cprverusuariologado", true);

    const TTitulo origem = Lanca({.Documento = "NF", .ValorPrevisto = 237, .FormaPagamento = "BOLETO"});
    TTitulo cheque = origem;
    cheque.FormaPagamento = "CHEQUE";
    // The slip is turned into one cheque of the same value, so two rows stand for the same 237.
    DistribuiValores({&origem, 1}, origem, {cheque});
    Sql("update recpag set datapagamento='2024-03-15' where documento='NF'");
    Sql("update recpag set tipo='4',datapagamento='2024-04-02',valorreal=237 where formapagamento='CHEQUE'");
    // NF bears a date in March, but the money came with the cheque in April. It must count in
    // April, and as a cheque.
    EXPECT_EQ(total(marco, Recebido), "");
    EXPECT_EQ(total(abril, Recebido), "237,00");
    EXPECT_EQ(total({.Formas = {"BOLETO"}}, Recebido), "");
    EXPECT_EQ(total({.Formas = {"CHEQUE"}}, Recebido), "237,00");
    // Sought by its document or by the seller of its sale, it is all that is listed.
    TFiltroContas documento = marco, vendedor = marco;
    documento.Documento = "NF";
    // The sale inserted below has the document of NF. The cheque is not found by it, so NF is
    // listed alone and has to answer for the money, even in March.
    vendedor.VendedorVenda = "ROSA";
    Sql("insert into venda (cliente,numero,empresa,vendedor) select cliente,documento,empresa,'ROSA' from recpag where "
        "documento='NF'");
    EXPECT_EQ(total(documento, Recebido), "237,00");
    EXPECT_EQ(total(vendedor, Recebido), "237,00");
    // So it is by its payment form when its part names none.
    Sql("update recpag set formapagamento='' where formapagamento='CHEQUE'");
    TFiltroContas boleto = marco;
    boleto.Formas = {"BOLETO"};
    EXPECT_EQ(total(boleto, Recebido), "237,00");
}

TEST_F(Lista, ATitleDividedByItsDifferenceCountsOnce) {
    const TTitulo pago = Lanca({.Tipo = Pago, .DataPagamento = HojeDoTeste, .ValorReal = 110});
    LancaDiferenca(pago.Recno, LancamentoDaDiferenca(Pago, pago, {.Tipo = Pago}));
    // This row stands for another title.
    Lanca({.Tipo = Pago,
           .Documento = "-D",
           .ValorReal = 7,
           .TipoLancamento = Lancamento::Distribuido,
           .NovoVinculo = {TParentesco::Diferenca, 1}});
    TCprContas& form = Abre(Pago);
    for (int linha = 0; linha < 4; ++linha) DuploClique(&form.Grade(), linha, "documento");
    // 110 + 7. The paid title and its parts are three rows that count once; the row -D belongs to
    // none of them and adds its own 7.
    EXPECT_EQ(form.windowTitle(), "Contas Pagas => 4 Eventos ( R$ 117,00 )");
    EXPECT_EQ(QuantosEQuanto(TitulosMarcados()), QString("4 lançamentos ( R$ 117,00 )"));
    // The list, the marks and the receipt each work out the sum, and all must come to 117, or a
    // receipt would be made out for more than was paid.
    EXPECT_EQ(MontaRecibo(TitulosMarcados(), HojeDoTeste).Principal(), 117);
}

TEST_F(Lista, TheTotalFollowsEachSaveAndDelete) {
    for (const char* documento : {"A", "C"}) Lanca({.Documento = documento});
    // D is a part of B, but B is not yet named DISTRIBUIDOR, so for now both count: the four
    // titles begin with 100 each.
    Lanca({.Documento = "D",
           .TipoLancamento = Lancamento::Distribuido,
           .NovoVinculo = {TParentesco::Rateio, Lanca({.Documento = "B"}).Identidade}});
    TCprContas& form = Abre();
    const auto salva = [&](const char* documento, const char* campo, const char* texto) {
        Escolhe(form, "documento", documento);
        form.RecPag()[campo].Digita(texto);
        Clica(form, "Salvar");
        return form.windowTitle().section("=> ", 1);
    };
    EXPECT_EQ(salva("A", "valorprevisto", "150"), "4 Eventos ( R$ 450,00 )");
    // Paying A takes its 150 out of the receivables, from 450 to 300. The next save touches its
    // history alone and must not take them out again.
    EXPECT_EQ(salva("A", "valorreal", "150"), "3 Eventos ( R$ 300,00 )");
    EXPECT_EQ(salva("A", "historico", "pago"), "3 Eventos ( R$ 300,00 )");
    robo.Sim("deixa de contar");
    // As DISTRIBUIDOR, B stays listed but its money is that of D. Of the 300, 200 are left: C and
    // D.
    EXPECT_EQ(salva("B", "tipolancamento", "DISTRIBUIDOR"), "3 Eventos ( R$ 200,00 )");
    Sql("update recpag set valorprevisto=30 where documento='C'");
    // The stored value of C differs from the one in the list. The save brings the total to 130,
    // the 30 of C and the 100 of D, and the user is told that the list is out of date.
    robo.Ok("recarregue a lista");
    EXPECT_EQ(salva("C", "historico", "ligar"), "3 Eventos ( R$ 130,00 )");
    Clica(form, "Excluir");
    EXPECT_EQ(form.windowTitle(), "Contas a Receber => 2 Eventos ( R$ 100,00 )");
    Clica(form, "Incluir");
    form.RecPag()["valorprevisto"].Digita("5");
    Clica(form, "Salvar");
    EXPECT_EQ(form.windowTitle(), "Contas a Receber => 3 Eventos ( R$ 105,00 )");
    robo.Sim("o pagamento de 15/03/2024 é desfeito");
    // The payment undone brings A back with its 150: 105 + 150.
    EXPECT_EQ(salva("A", "datapagamento", ""), "4 Eventos ( R$ 255,00 )") << "a settlement undone";
}

TEST_F(Lista, SettledTitlesTakeNoPlaceAmongTheFirst50) {
    DefineInterruptor("financeirorecarrega50");
    // One title due each day from today on, so the due date gives the order, and those numbered 50
    // to 54 fall beyond the first 50.
    for (int i = 0; i < 55; ++i) Lanca({.Documento = QString::number(i), .DataVencimento = HojeDoTeste + i});
    TCprContas& form = Abre();
    // Down comes before the click, so title 0 stays open and those from 1 to 9 are settled.
    for (int i = 0; i < 9; ++i) {
        Tecla(form, Qt::Key_Down);
        Clica(form, "Realizado");
    }
    EXPECT_EQ(form.NaoListados(), 5) << "or Boleto would leave them out without a word";
    Tecla(form, Qt::Key_Down);
    form.RecPag()["datavencimento"].Digita("01/06/2024");
    Clica(form, "Atualizar");
    EXPECT_EQ(form.TituloAtual().Documento, "10") << "put off beyond the first ones, it is still the one at hand";
    // The 46 still open fit into the 50 places, and the 9 settled ones are kept beside them: 55 in
    // all. Had they taken places, some open titles would be left out.
    EXPECT_EQ(form.RecPag().Total(), 55);
    EXPECT_EQ(form.NaoListados(), 0);
    // Five more make 51 open titles, one more than the limit.
    for (int i = 0; i < 5; ++i) Lanca({});
    Clica(form, "Atualizar");
    EXPECT_EQ(form.NaoListados(), 0) << "the 50 first ones and the one at hand are all 51";
    DefineInterruptor("financeirorefreshautomatico");
    Tecla(form, Qt::Key_Up);
    const qint64 adiado = form.RecPag().Recno();
    form.RecPag()["datavencimento"].Digita("02/06/2024");
    Clica(form, "Salvar");
    EXPECT_EQ(form.RecPag().Recno(), adiado) << "only those that are settled go at once";
}

TEST_F(Lista, ThePanelFiltersLimitsAndCancels) {
    for (int i = 0; i < 80; ++i) Lanca({.Documento = "NF" + QString::number(i), .ValorPrevisto = 10});
    TCprContas& form = Abre();
    Tecla(form, Qt::CTRL | Qt::Key_F);
    SalvaPng(form, "contas_filtro");
    Clica(form, "Mostrar 50 Registro");
    Clica(form, "Filtrar");
    EXPECT_EQ(form.RecPag().Total(), 50);
    // The grid holds 50 rows, but the caption still speaks of all 80 and their 800, and says that
    // the list was cut.
    EXPECT_TRUE(form.windowTitle().endsWith("80 Eventos ( R$ 800,00 )(Exibido 50 registros use filtro)"));

    Clica(form, "Filtro");
    auto* atualizado = ControleDe<TEditData>(form, "InicioAtualizado");
    // Siga accepts the day that the calendar proposes, today. A field where a range begins
    // completes it with 00:00.
    robo.Janela("Calendário", [](QWidget& janela) { Clica(janela, "Siga"); });
    AbreCalendario(atualizado);
    EXPECT_EQ(atualizado->Texto(), "15/03/2024 00:00") << "the whole day";
    // The date was filled in just to look at it. Left there, it would narrow the filter applied
    // below.
    atualizado->Limpa();
    Preenche(ControleDe(form, "DocumentoFilter"), "F79");
    Preenche(ControleDe(form, "InicioPrevisto"), "32032024");
    // There is no 32 March. The filter is refused and names the field, and the panel stays open to
    // have it corrected.
    robo.Ok("a data Início Vencimento");
    Tecla(form, Qt::ALT | Qt::Key_F);
    ControleDe<TEditData>(form, "InicioPrevisto")->Limpa();
    Clica(form, "Filtrar");
    EXPECT_THAT(Documentos(form), ElementsAre("NF79"));

    Clica(form, "Filtro");
    Tecla(form, Qt::ALT | Qt::Key_C);
    // Alt+C in the panel drops both the text sought and the limit of 50, so all 80 are back.
    EXPECT_EQ(form.RecPag().Total(), 80);
}

TEST_F(Lista, TheFilterGoesToTheTitleWhoseWholeNumberOrClientWasTyped) {
    // A near match placed first on purpose: it is due five days earlier, its document contains
    // 125, its number 101 and its client's name ACME.
    Lanca({.Cliente = "ACME FILIAL",
           .Documento = "DC-00001125/a0",
           .DataVencimento = HojeDoTeste - 5,
           .NumeroDocumento = "1010"});
    Lanca({.Cliente = "ACME", .Documento = "DC-00000125/a0", .NumeroDocumento = "101"});
    TCprContas& form = Abre();
    const auto filtra = [&](const char* campo, const char* texto) {
        Clica(form, "Filtro");
        // Empties the panel, so that what the last case typed does not narrow this one.
        Clica(form, "Limpar");
        Preenche(ControleDe(form, campo), texto);
        Clica(form, "Filtrar");
    };
    for (const auto& [campo, texto] :
         {std::pair{"DocumentoFilter", "125"}, {"ChequeFilter", "101"}, {"ClienteFilter", "ACME"}}) {
        filtra(campo, texto);
        // Both titles are found each time, as the text is part of both. The cursor must go to the
        // one whose whole number or name it is, although that is listed second.
        EXPECT_EQ(form.RecPag().Total(), 2);
        EXPECT_EQ(form.TituloAtual().Cliente, "ACME") << campo;
    }
}

TEST_F(Lista, PaymentsAreTypedOneAfterTheOtherInTheTitlesToWhichTheFilterLeads) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    // The column chosen here has to survive each filter, since the dates below are typed without
    // going to it again.
    ClicaCelula(&form.Grade(), 0, "datapagamento");
    for (const char* documento : {"2", "3"}) {
        Clica(form, "Filtro");
        Preenche(ControleDe(form, "DocumentoFilter"), documento);
        Clica(form, "Filtrar");
        // No save follows the first date: going on to the next filter must store it. Salvar after
        // the loop is for the last one.
        Digita(form, "14032024");
    }
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "2,3");
}

TEST_F(Lista, APaymentIsConfirmedWhenTheFilterDoesNotTellWhichTitleWasMeant) {
    Sql("insert into cliente (fantasia,empresa) values ('JOSE FILHO','MATRIZ')");
    // JOSE has already paid and so is not in this list. A filter by his name then leads to JOSE
    // FILHO, who was not meant.
    Lanca({.Tipo = TTipoTitulo::Recebido, .Cliente = "JOSE"});
    Lanca({.Cliente = "JOSE FILHO", .Documento = "1125"});
    Lanca({.Cliente = "ACME", .Documento = "7-C01"});
    Lanca({.Cliente = "ACME", .Documento = "7-C02", .DataVencimento = HojeDoTeste + 30});
    Lanca({.Cliente = "ACME", .Documento = "31", .Nf = "55"});
    Lanca({.Cliente = "OUTRO", .Documento = "31", .Nf = "55"});
    TCprContas& form = Abre();
    // Filters, clicks Realizado at once and returns how many titles were paid by now, less the one
    // of JOSE that was paid from the start.
    const auto paga = [&](const char* campo, const char* texto) {
        Clica(form, "Filtro");
        Clica(form, "Limpar");
        Preenche(ControleDe(form, campo), texto);
        Clica(form, "Filtrar");
        Clica(form, "Realizado");
        return Valor("select count(*) from recpag where tipo='4'").toInt() - 1;
    };
    // The one meant was paid before, or its number mistyped, or is another's.
    for (const auto& [campo, texto] : {std::pair{"DocumentoFilter", "125"},
                                       {"DocumentoFilter", "31"},
                                       {"NotaFiscalFilter", "55"},
                                       {"ClienteFilter", "JOSE"}}) {
        robo.Nao("Confirma a baixa");
        EXPECT_EQ(paga(campo, texto), 0) << texto;
    }
    form.Grade().SelecionaColuna("datapagamento");
    // Two answers for two steps: the first for Realizado inside paga, the second for the date
    // typed afterwards in the payment column.
    robo.Nao("Confirma a baixa").Nao("Deseja passá-lo a [01032024]");
    EXPECT_EQ(paga("DocumentoFilter", "31"), 0);
    Digita(form, "01032024\n");
    EXPECT_FALSE(form.TituloAtual().Pago()) << "typed where the last payment was";
    EXPECT_EQ(paga("ClienteFilter", "JOSE F"), 1) << "nobody else is called so";
    Clica(form, "Filtro");
    Clica(form, "Ordem Decrescente");
    // 7 finds two titles, but they are clones of one, so no question comes. C01 is paid although
    // the descending order lists C02 first.
    EXPECT_EQ(paga("DocumentoFilter", "7"), 2);
    EXPECT_EQ(form.TituloAtual().Documento, "7-C01") << "the first of its clones, in any order of the list";
}

TEST_F(Lista, AClientTypedInTheFilterStaysWhateverCodeWasTypedBefore) {
    Sql("insert into cliente (fantasia,empresa,codigo) values ('JOSE','MATRIZ','12')");
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    QWidget* cliente = ControleDe(form, "ClienteFilter");
    // Enters the code's field and leaves it without typing, then reads the client. Leaving the
    // field is the moment when a code is turned into a name.
    const auto passaPeloCodigo = [&] {
        Foco(ControleDe(form, "Código do Cliente"));
        Foco(ControleDe(form, "DocumentoFilter"));
        return TextoDoControle(cliente);
    };
    Preenche(ControleDe(form, "Código do Cliente"), "12");
    EXPECT_EQ(passaPeloCodigo(), "JOSE");
    Preenche(cliente, "ACME");
    // The code 12 is still in its field. Passing through it unchanged must not put JOSE back over
    // the client typed since.
    EXPECT_EQ(passaPeloCodigo(), "ACME");
}

TEST_F(Lista, TheFilterFollowsAClientsCodeThatAShortcutLeavesUnfinished) {
    Sql("insert into cliente (fantasia,empresa,codigo) values ('JOSE','MATRIZ','12')");
    Lanca({.Cliente = "JOSE", .Documento = "DE JOSE"});
    Lanca({.Cliente = "ACME", .Documento = "DE ACME"});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "Código do Cliente"), "12");
    // The shortcut filters while the cursor is still in the code's field. The code must be turned
    // into its client first, or all titles would be listed.
    Tecla(form, Qt::ALT | Qt::Key_F);
    EXPECT_THAT(Documentos(form), ElementsAre("DE JOSE"));

    Clica(form, "Filtro");
    // A code that nobody has must stop the filter, since ignoring it would list everybody's
    // titles.
    Preenche(ControleDe(form, "Código do Cliente"), "13");
    robo.Ok("nenhum cliente tem o código [13]");
    Clica(form, "Filtrar");
    Tecla(form, Qt::Key_Escape);
    Clica(form, "Histórico");
    EXPECT_TRUE(form.RecPag().SomenteLeitura) << "what is left in a closed filter stops nothing";
}

TEST_F(Lista, ATitleBearsTheInterestOfItsOwnCompanysClient) {
    // The same name with two rates: 10 in MATRIZ and 20 in FILIAL. LOJA, added below, has no
    // client JOSE of its own.
    Sql("insert into cliente (empresa,fantasia,multa,juros,atividade) values ('MATRIZ','JOSE',10,-1,'JOIAS'),"
        "('FILIAL','JOSE',20,-1,'FRETES')");
    Sql("insert into empresa (descricao,ativo) values ('LOJA','S')");
    MontaEmpresasVisiveis();
    for (const char* empresa : {"FILIAL", "MATRIZ", "LOJA"})
        Lanca({.Empresa = empresa, .Cliente = "JOSE", .Documento = empresa, .DataVencimento = {2024, 3, 5}});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "ClienteFilter"), "JOSE");
    Clica(form, "Filtrar");
    ClicaTitulo(&form.Grade(), "documento");
    EXPECT_THAT(Documentos(form), ElementsAre("FILIAL", "LOJA", "MATRIZ"));
    // Each title of 100 takes the fine of its own company's JOSE: 120 in FILIAL, 110 in MATRIZ.
    // LOJA falls back on the one of MATRIZ.
    EXPECT_THAT(TextosDaColuna(&form.Grade(), "corrigido"), ElementsAre("120,00", "110,00", "110,00"));

    // The filter by activity has to pick the client in the same way: JOIAS covers LOJA and MATRIZ,
    // while the JOSE of FILIAL is under FRETES. The condition goes into the query in place of the
    // question mark.
    const TSql condicao = CompoeFiltro({.Atividade = "JOIAS"}, {Receber}, HojeDoTeste).Condicao;
    EXPECT_EQ(Valor({"select group_concat(documento order by documento) from recpag where ?", condicao}),
              "LOJA,MATRIZ");
}

TEST_F(Lista, TheFilterOffersANewAccountAndKeepsTheOneTicked) {
    Lanca({.Documento = "NA CAIXA"});
    Lanca({.Documento = "NA NOVA", .ClienteConta = "NOVA"});
    TCprContas& form = Abre();
    // Added after the window was opened, so the panel has to read the accounts again when it is
    // shown.
    Sql("insert into conta (clienteconta) values ('NOVA')");
    Clica(form, "Filtro");
    // The panel has several lists that can be ticked, and the account is sought in all of them.
    for (auto* lista : form.findChildren<QListWidget*>()) {
        if (auto* marcavel = dynamic_cast<TListaMarcavel*>(lista)) marcavel->Marca("NOVA");
    }
    Clica(form, "Filtrar");
    EXPECT_THAT(Documentos(form), ElementsAre("NA NOVA"));

    // A closed account would normally no longer be offered. This one is ticked, and dropping it
    // would silently widen the filter to all accounts.
    Sql("update conta set ativa='N' where clienteconta='NOVA'");
    Clica(form, "Filtro");
    Clica(form, "Filtrar");
    EXPECT_THAT(Documentos(form), ElementsAre("NA NOVA"));
}

TEST_F(Lista, EachInputFindsItsTitleOnce) {
    // Two clients share the name D'OURO. A plain join by name would return the title twice, once
    // for each. The quote in it also tries the escaping.
    Sql("insert into cliente (fantasia,nome,atividade,indicacao,vendedor) values ('D''OURO','OURO "
        "SA','JOIAS','JORNAL','ZE'),"
        "('D''OURO','OURO FILIAL','JOIAS','JORNAL','ZE')");
    Sql("insert into venda (numero,cliente,empresa,vendedor,operador) values "
        "('VN-00000001/a0','D''OURO','MATRIZ','LU','BIA'),('VN-00000002/a0','ACME','FILIAL','LU','BIA')");
    const TTitulo alvo = Lanca({.Cliente = "D'OURO",
                                .Documento = "VN-00000001/a0-F01",
                                .DataDocumento = {2024, 1, 2},
                                .DataVencimento = {2024, 1, 3},
                                .ValorPrevisto = 1500,
                                .DataPagamento = {2024, 1, 4},
                                .ValorReal = 7,
                                .CustoPrincipal = "LOJA",
                                .CustoSecundario = "VENDAS",
                                .FormaPagamento = "PIX",
                                .ClienteConta = "ITAU",
                                .DocumentoAuxiliar = "OS-1",
                                .Nf = "77",
                                .Historico = "Pgto Ação 100%",
                                .Operador = "BIA"});
    // Nulls on purpose: a missing cheque number has to count as blank and a missing reconciliation
    // as not reconciled.
    Sql("update recpag set loteconta='L1',numerodocumento=null,conciliado=null,datahoraatualizado='2024-01-05 08:00'");
    // FILIAL has sold to the same client under the same number.
    Lanca({.Documento = "VN-00000002/a0", .Conciliado = true, .NumeroDocumento = "9", .Historico = "1000"});

    // Each filter is tried alone and must find the target, and nothing else, by that one input.
    // Most give just a piece of the value. The two amounts are the same 1500 written in two ways.
    const TFiltroContas filtros[] = {
        {.Formas = {"PIX"}},
        {.Contas = {"ITAU"}},
        {.Especiais = {Especial::ComLote}},
        {.Especiais = {Especial::ConciliadoNao}},
        {.Especiais = {Especial::ChequeEmBranco}},
        {.Especiais = {Especial::PagoMenor}},
        {.FimAtualizado = "05/01/2024 08:00"},
        {.FimPrevisto = "03/01/2024"},
        {.InicioRealizado = "04/01/2024"},
        {.FimEmissao = "02/01/2024"},
        {.Operador = "BI"},
        {.Principal = "LOJA"},
        {.Secundario = "VEN"},
        {.Lote = "L"},
        {.Cliente = "D'"},
        {.Cliente = "DOU'RO"},
        {.Conta = "IT"},
        {.Historico = "ação 100%"},
        {.Historico = "100%"},
        {.Documento = "-F01"},
        {.MenorValor = "1.500,00", .MaiorValor = "1500"},
        {.Atividade = "JOIAS",
         .Indicacao = "JORNAL",
         .VendedorVenda = "LU",
         .VendedorCliente = "ZE",
         .OperadorVenda = "BIA"},
        {.VendedorVenda = "LU"},
        {.OperadorVenda = "BIA"},
        {.Registro = QString::number(alvo.Recno)},
        {.NotaFiscal = "77"},
        {.DocAuxiliar = "OS"},
    };
    for (const TFiltroContas& filtro : filtros) {
        const TSql condicao = CompoeFiltro(filtro, {Receber}, HojeDoTeste).Condicao;
        // Comparing the whole list of record numbers shows both faults at once: a title found
        // twice and a stranger found with it.
        EXPECT_EQ(ColunasDosTitulos("recno", condicao), QStringList{QString::number(alvo.Recno)}) << condicao;
    }
    // They are worth what was expected of them, as in the list's total.
    for (const TTipoTitulo tipo : {Perdido, NaoPagar}) {
        const TTitulo titulo = Lanca({.Tipo = tipo, .ValorPrevisto = 80});
        const TSql condicao = CompoeFiltro({.MenorValor = "80", .MaiorValor = "80"}, {tipo}, HojeDoTeste).Condicao;
        EXPECT_THAT(TcDb->Rede.Consulta({"select recno from recpag where ?", condicao}).Inteiros(),
                    ElementsAre(titulo.Recno));
    }
    // What the user reads about the filter: the company is cut to three letters, and a lower limit
    // without an upper one is shown as such.
    EXPECT_EQ(
        CompoeFiltro({.Empresas = {"MATRIZ"}, .Cliente = "AC", .MenorValor = "5"}, {Receber}, HojeDoTeste).Descricao,
        "(Emp=MAT) (Cliente=AC) (Previsto R$ >=5)");
    EXPECT_EQ(CompoeFiltro({.Cliente = "ACME", .PorRazao = true}, {Receber}, HojeDoTeste).RazaoSocial,
              "ACME COMERCIO LTDA");
}

TEST_F(Lista, AUserSeesOnlyTheirTypesCompaniesAndTitles) {
    Lanca({.Documento = "MEU"});
    Lanca({.Documento = "DE OUTRO", .Operador = "BIA"});
    Lanca({.Empresa = "FILIAL", .Documento = "DE FORA"});
    // A row in visiemp narrows ANA to the companies listed there. In the tests without such rows
    // she sees them all.
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    DefineDireito("cprverusuariologado", false);
    DefineDireito("CprVerRecebido", false);
    TCprContas& form =
        Abre({.Tipos = {TTipoTitulo::Receber, TTipoTitulo::Recebido}, .TipoSelecionado = TTipoTitulo::Recebido});

    // The window was asked to open on Recebido, which she may not see. It falls back on Receber,
    // and the other type is not even offered.
    EXPECT_THAT(ControleDe<TCombo>(form, "CbTipoConta")->Itens(), ElementsAre("Receber"));
    EXPECT_THAT(Documentos(form), ElementsAre("MEU"));
    // For a user limited to some companies, a filter that names none finds nothing. A caller who
    // forgets to name them shows no titles instead of too many.
    EXPECT_EQ(Valor({"select count(*) from recpag where ?", CompoeFiltro({}, {Receber}, HojeDoTeste).Condicao}), "0");
    // Nothing she may see is asked for here. The window that is already open must stay as it is.
    AbreContas({.Tipos = {TTipoTitulo::Recebido}, .TipoSelecionado = TTipoTitulo::Recebido});
    EXPECT_TRUE(form.isVisible());
}

TEST_F(Lista, OpensOnARecordOrOnACentreAndPeriod) {
    const TTitulo pai = Lanca({.Documento = "PAI", .TipoLancamento = Lancamento::Distribuidor});
    Lanca({.Documento = "DENTRO", .CustoPrincipal = "100"});
    Lanca({.Documento = "FORA", .DataVencimento = {2024, 4, 1}, .CustoPrincipal = "100"});

    EXPECT_THAT(Documentos(Abre(
                    {.Registro = pai.Recno, .Tipos = {TTipoTitulo::Receber}, .TipoSelecionado = TTipoTitulo::Receber})),
                ElementsAre("PAI"));
    // Centre and period work together: FORA has the same centre but is due on 01/04, one day after
    // the period.
    TCprContas& form = Abre({.CentroResultado = "100",
                             .Tipos = {TTipoTitulo::Receber, TTipoTitulo::Recebido},
                             .TipoSelecionado = TTipoTitulo::Receber,
                             .DataInicial = {2024, 3, 1},
                             .DataFinal = {2024, 3, 31}});
    Clica(form, "Filtro");
    // Cancelling the panel goes back to what the window was opened with, and not to a list without
    // any filter.
    Clica(form, "Cancelar");
    EXPECT_THAT(Documentos(form), ElementsAre("DENTRO"));
}

TEST_F(Lista, EveryViewOpensWithItsOwnTitles) {
    // One title for each view, with the view's name as its document, so the list itself tells
    // which view is shown.
    for (const TVisao& visao : Visoes()) Lanca({.Tipo = visao.Tipo, .Documento = visao.Entrada});
    TCprContas& form = Abre(Pagar);
    auto* tipos = ControleDe<TCombo>(form, "CbTipoConta");
    for (const TVisao& visao : Visoes()) {
        EXPECT_THAT(Documentos(form), ElementsAre(QString(visao.Entrada)));
        EXPECT_EQ(form.Botao(TComando::Incluir)->isVisible(), visao.Tipo != NaoPagar) << visao.Entrada;
        EXPECT_EQ(form.Botao(TComando::Boleto)->isVisible(), visao.Tipo == Receber) << visao.Entrada;
        Foco(tipos);
        // The first Down opens the list of types; the next keys go to that list and choose the
        // entry below. So each round moves one view on, and Pagar, with which the window opened,
        // has to be the first of Visoes.
        Tecla(form, Qt::Key_Down);
        for (const auto tecla : {Qt::Key_Down, Qt::Key_Return}) QTest::keyClick(tipos->view(), tecla);
    }
    // Its name may be typed: no letter of it goes into a title.
    Foco(tipos);
    Digita(form, "Recebido");
    EXPECT_EQ(form.TipoAtual(), Recebido);
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Lista, TheHistoryIsOnlyLookedAt) {
    const TTitulo vivo = Lanca({.Tipo = Recebido, .Documento = "VIVO", .DataPagamento = HojeDoTeste, .ValorReal = 100});
    // The archived row has the same recno as the live one but another document and value. Reading
    // from the wrong table would show at once.
    Sql(
        {"insert into hstconta (recno,tipo,empresa,documento,tipolancamento,valorreal) values "
         "(?,'4','MATRIZ','VELHO','NORMAL',7)",
         vivo.Recno});
    TCprContas& form = Abre(Recebido);
    Clica(form, "Histórico");
    EXPECT_EQ(form.windowTitle(), "Histórico de Contas Recebidas => 1 Eventos ( R$ 7,00 )");

    // Each of these would sort, toggle, edit or start a change in the live list. None of them may
    // put the history into edit.
    ClicaTitulo(&form.Grade(), "documento");
    DuploClique(&form.Grade(), 0, "conciliado");
    PreencheCelula(&form.Grade(), "documento", "X\n");
    Tecla(form, Qt::ALT | Qt::Key_E);
    EXPECT_FALSE(form.RecPag().EmEdicao());
    Clica(form, "Ativo");
    EXPECT_THAT(Documentos(form), ElementsAre("VIVO"));
}

TEST_F(Lista, ALotGoesToExactlyTheTitlesListed) {
    Sql("update conta set layoutcnab='400'");
    Lanca();
    // Its slip asks for the fee, too.
    Lanca({.ValorPrevisto = 98, .ValorComTaxa = 100});
    // A payable without a lot, which is not in the list. It must neither be counted in the
    // question nor get the lot.
    Lanca({.Tipo = Pagar});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    ControleDe<TListaMarcavel>(form, "Tipo Especial")->Marca(Especial::SemLote);
    Clica(form, "Filtrar");

    // 100 + 100: the second title counts with its fee, as its slip asks for 100 and not 98.
    // Otherwise the total could not be compared with the remittance.
    robo.Sim("Títulos: 2, total 200,00. Confira com os da remessa");
    PreencheCelula(&form.Grade(), "loteconta", "L7\n");
    // The lot is written to the other titles after the key has returned, so the test waits for the
    // edit to end before it reads the rows.
    ASSERT_TRUE(EsperaAte([&] { return !form.RecPag().EmEdicao(); }));
    EXPECT_THAT(TextosDaColuna(&form.Grade(), "loteconta"), ElementsAre("L7", "L7"));
    EXPECT_EQ(Valor("select count(*) from recpag where loteconta='L7'"), "2");

    // One was posted after the others had been remitted.
    Sql("update recpag set loteconta=null,numerodocumento=recno");
    Clica(form, "Filtro");
    ControleDe<TListaMarcavel>(form, "Tipo Especial")->Marca(Especial::SemLote);
    Clica(form, "Filtrar");
    Lanca();
    robo.Nao("um deles ainda não tem boleto, e não foi em nenhuma remessa");
    PreencheCelula(&form.Grade(), "loteconta", "L8\n");

    // One was corrected before, and left the filter but not the list.
    Clica(form, "Cancelar");
    Sql("update recpag set loteconta=null,numerodocumento=recno,documento='NF1'");
    Clica(form, "Filtro");
    ControleDe<TListaMarcavel>(form, "Tipo Especial")->Marca(Especial::SemLote);
    ControleDe<TEdit>(form, "DocumentoFilter")->DefineTexto("NF");
    Clica(form, "Filtrar");
    // XY no longer matches the NF of the filter, but the title stays in the open list. The lot is
    // for the titles on the screen, so all three must get it.
    form.RecPag()["documento"].Digita("XY");
    Clica(form, "Salvar");
    robo.Sim("Títulos: 3,");
    PreencheCelula(&form.Grade(), "loteconta", "L9\n");
    EXPECT_TRUE(EsperaAte([] { return Valor("select count(*) from recpag where loteconta='L9'") == "3"; }));
}

TEST_F(Lista, ASlipThatAColleagueIssuesAfterTheRemittanceIsNotTakenForRemittedWithIt) {
    Sql("update conta set layoutcnab='400'");
    const qint64 remetido = Lanca({.Documento = "REMETIDO"}).Identidade;
    const qint64 trocado = Lanca({.Documento = "OUTRO BOLETO"}).Identidade;
    // The first one was corrected since, and printed again.
    for (const auto& [titulo, numero] : {std::pair(remetido, "100"), {trocado, "102"}}) {
        // Both titles have the facts E and G with number 100. The last E repeats 100 for the first
        // title, but brings 102 for the second, and no G goes with that.
        for (const auto& [fato, dele] : {std::pair("E", "100"), {"G", "100"}, {"E", numero}})
            Sql({"insert into fatotitulo set id_titulo=?,fato=?,numero=?", titulo, fato, dele});
    }
    const TTitulo titulo = Lanca({.Documento = "BOLETO NOVO"});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    ControleDe<TListaMarcavel>(form, "Tipo Especial")->Marca(Especial::SemLote);
    Clica(form, "Filtrar");
    // Works inside the open question. After a wait, Alt+S must not be taken as its answer. Then
    // the third title gets its slip, and only after that comes the yes.
    robo.Janela("alterar todos os lotes", [&](QWidget& pergunta) {
        QTest::qWait(900);
        BateTecla(pergunta, Qt::ALT | Qt::Key_S);
        ASSERT_TRUE(pergunta.isVisible()) << "it was to save the title whose lot was typed";
        Sql({"insert into fatotitulo set id_titulo=?,fato='E',numero='103'", titulo.Identidade});
        Clica(pergunta, "Sim");
    });
    PreencheCelula(&form.Grade(), "loteconta", "L8\n");
    EXPECT_TRUE(EsperaAte([&] { return !form.RecPag().EmEdicao(); }));
    // REMETIDO alone: its last slip is the one with the G. The slip 102 has none, and 103 was
    // issued while the question was open, so the titles have to be looked at as they are when the
    // lot is written.
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where loteconta='L8'"), "REMETIDO");
}

TEST_F(Lista, ACompanyTakenFromTheUserLeavesTheOpenListAtOnce) {
    Sql("update conta set layoutcnab='400'");
    MostraFilial();
    Lanca({.Documento = "MEU"});
    Lanca({.Empresa = "FILIAL", .Documento = "DE FORA"});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    ControleDe<TListaMarcavel>(form, "Tipo Especial")->Marca(Especial::SemLote);
    Clica(form, "Filtrar");
    EXPECT_THAT(Documentos(form), ElementsAre("MEU", "DE FORA"));

    // Written straight to the table, with no AtualizaAlcance: the open window has not been told
    // that FILIAL is gone.
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    robo.Sim("alterar todos os lotes");
    PreencheCelula(&form.Grade(), "loteconta", "L7\n");
    ASSERT_TRUE(EsperaAte([&] { return !form.RecPag().EmEdicao(); }));
    // DE FORA was still on the screen when the answer was yes. It gets no lot, so the right to its
    // company is checked again on writing.
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where loteconta='L7'"), "MEU") << "the open list";

    // Gives both companies back and reads the limits again, so that the next case starts from the
    // full list.
    Sql("delete from visiemp");
    AtualizaAlcance();
    Clica(form, "Filtro");
    Clica(form, "Filtrar");
    EXPECT_THAT(Documentos(form), ElementsAre("MEU", "DE FORA"));
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    PreencheCelula(&form.Grade(), "documento", "SALVO\n");
    Clica(form, "Salvar");
    // Here a mere save makes the window notice: the title of FILIAL leaves the list without a
    // reload being asked for.
    EXPECT_TRUE(EsperaAte([&] { return Documentos(form) == QStringList{"SALVO"}; }));

    Sql("delete from visiemp");
    AtualizaAlcance();
    Clica(form, "Filtro");
    Clica(form, "Filtrar");
    EXPECT_THAT(Documentos(form), ElementsAre("SALVO", "DE FORA"));
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    // This time nothing is saved or clicked. Reading the limits again has to be enough to take DE
    // FORA off the list.
    AtualizaAlcance();
    EXPECT_TRUE(EsperaAte([&] { return Documentos(form) == QStringList{"SALVO"}; })) << "only the limits were read";
}

TEST_F(Lista, TheTitlesOfACompanyThatAColleagueJustAddedAreListed) {
    MostraFilial();
    Lanca({.Documento = "DAQUI"});
    TCprContas& form = Abre();
    Sql("insert into empresa (descricao,ativo) values ('SUL','S')");
    Lanca({.Empresa = "SUL", .Documento = "DE LA"});
    // The window opened before SUL existed. The companies have to be read again before Atualizar,
    // as a title of an unknown company would not be listed.
    AtualizaAlcance();
    Clica(form, "Atualizar");
    EXPECT_THAT(Documentos(form), ElementsAre("DAQUI", "DE LA"));
}

TEST_F(Lista, WhoeverGoesOverToAnotherBranchWorksThereAtOnce) {
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MostraFilial();
    Lanca({.Empresa = "FILIAL", .Documento = "DE LA"});
    TCprContas& form = Abre();
    Sql("update visiemp set descricao='FILIAL'");
    AtualizaAlcance();
    // The list that was empty for MATRIZ fills with FILIAL's title by itself, with no button
    // clicked.
    EXPECT_TRUE(EsperaAte([&] { return Documentos(form) == QStringList{"DE LA"}; }));
    Clica(form, "Incluir");
    // A new title must start in the company she works in now. The one that was hers when the
    // window opened would hide it from her once saved.
    EXPECT_EQ(form.RecPag()["empresa"].Texto(), "FILIAL");
    form.RecPag().Cancela();

    // Renamed on another workstation.
    Sql("update empresa set descricao='NOVA' where descricao='FILIAL'");
    Sql("update visiemp set descricao='NOVA'");
    Sql("update recpag set empresa='NOVA'");
    AtualizaAlcance();
    Clica(form, "Atualizar");
    EXPECT_THAT(Documentos(form), ElementsAre("DE LA"));

    // The only one that is ticked stays so, where the user sees others too.
    Sql("delete from visiemp");
    Lanca({.Empresa = "MATRIZ", .Documento = "DAQUI"});
    AtualizaAlcance();
    Clica(form, "Atualizar");
    Clica(form, "Filtro");
    auto* empresas = ControleDe<TListaMarcavel>(form, "Empresa");
    // Leaves NOVA as the only company ticked, while MATRIZ is there too and can be seen.
    empresas->MarcaTodos(false);
    empresas->Marca("NOVA");
    Clica(form, "Filtrar");
    Sql("update empresa set descricao='SUL' where descricao='NOVA'");
    Sql("update recpag set empresa='SUL' where empresa='NOVA'");
    AtualizaAlcance();
    Clica(form, "Atualizar");
    // The tick followed the rename to SUL. Had it been lost, the list would be empty or, with no
    // company chosen, show DAQUI as well.
    EXPECT_THAT(Documentos(form), ElementsAre("DE LA"));
}

}  // namespace
}  // namespace torvic
