/*
 * Drives the income statement, by cost centre and month, through its window and directly through
 * CalculaDre. The fixture records a few titles around a fixed today; a test adds its own, types
 * the period, clicks Executar and reads the grid back as text. The Financeiro button opens the
 * titles behind a cell, and several tests check that this list adds up to the figure. Dialogs are
 * answered by robo, which is told what to expect before the click that opens them. In the current
 * month settled titles count up to today and open ones from today on.
 */
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/traslado.h"
#include "finance/distribuicao/rateio_automatico.h"
#include "finance/dre/form_dre.h"
#include "finance/dre/saidas.h"
#include "platform/texto.h"
#include "reports/visor/visores.h"
#include "support/financeiro/contas.h"
#include "support/impressao/impresso.h"
#include "tables/abertura.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

class Dre : public TTesteDeContas {
protected:
    Dre() {
        Conta(Recebido, "VENDAS", {2024, 2, 10}, 500);
        // Today is 15/03/2024, so this title is overdue and counts in no month: March shows only
        // the 300 of the 20th.
        Conta(Receber, "VENDAS", {2024, 3, 10}, 80);
        Conta(Receber, "VENDAS", {2024, 3, 20}, 300);
        Conta(Receber, "VENDAS", {2024, 4, 10}, 200);
        Conta(Pago, "ALUGUEL", HojeDoTeste, 120);
        Navegacao.AbrirDocumentoVinculado = AbrirDocumentoVinculado;
        Navegacao.AbrirContas = AbreContas;
    }

    /// A settled title was expected at another date and value.
    static void Conta(TTipoTitulo tipo, const QString& centro, TData dia, TMoeda valor, TTitulo titulo = {}) {
        // The arguments win over what titulo brings. A settled type takes the day and value as its
        // payment and an open one as its due date and expected value, which are the fields that
        // the statement counts it by.
        titulo.Tipo = tipo;
        titulo.CustoPrincipal = centro;
        (EhQuitado(tipo) ? titulo.DataPagamento : titulo.DataVencimento) = dia;
        (EhQuitado(tipo) ? titulo.ValorReal : titulo.ValorPrevisto) = valor;
        Lanca(titulo);
    }

    static void Calcula(TFormDre& form, const QString& inicio = "01022024", const QString& fim = "30042024") {
        Ativa(form);
        Preenche(ControleDe(form, "Início"), inicio);
        Preenche(ControleDe(form, "Fim"), fim);
        Clica(form, "Executar");
    }

    // Reads the cells as shown and in the current order, so the row numbers used in the tests are
    // those on the screen. Column 0 is the name, the months follow and the total comes last.
    static QStringList Linhas(const TFormDre& form) {
        QStringList linhas;
        for (int i = 0; i < form.SortGrid->Dataset()->Total(); ++i) {
            QStringList celulas;
            for (int j = 0; j < std::ssize(form.SortGrid->Colunas()); ++j) celulas << form.SortGrid->Celula(i, j).Texto;
            linhas << celulas.join('|');
        }
        return linhas;
    }

    static void VaiPara(TFormDre& form, int linha, int coluna) {
        form.SortGrid->Dataset()->VaiPara(linha);
        form.SortGrid->SelecionaColuna(coluna);
    }
};

TEST_F(Dre, TheStatementIsShownChartedAndPrinted) {
    MostraFilial();
    TFormDre form;
    Calcula(form);
    const QStringList esperadas{"  (+) Vendas|500,00|300,00|200,00|1.000,00",
                                "  (+) Sub Total |500,00|300,00|200,00|1.000,00", "  (-) Aluguel||120,00||120,00",
                                "  (-) Sub Total ||120,00||120,00", "  Saldo |500,00|180,00|200,00|880,00"};
    EXPECT_EQ(Linhas(form), esperadas);
    // This second window is not asked to calculate: it starts with the last statement made.
    EXPECT_EQ(Linhas(TFormDre()), esperadas);
    SalvaPng(form, "dre");

    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        const QString texto = TextoDoDocumento(visor.Documento());
        EXPECT_TRUE(texto.contains("Ano/Mês | 2024/02 | 2024/03 | 2024/04 | Total\n")) << qPrintable(texto);
        EXPECT_TRUE(texto.contains("(-) Aluguel | 0,00 | 120,00 | 0,00 | 120,00\n"));
        EXPECT_EQ(DefeitosDoDocumento(visor.Documento()), QStringList());
        SalvaPng(visor.Documento(), "dre_impresso");
    });
    Clica(form, "Preview");

    Clica(form, "Gráfico");
    auto* grafico = FormAberto<TGraficoDre>();
    ASSERT_TRUE(grafico);
    EXPECT_EQ(grafico->Grafico1->Dados().Series[0].Valores, (std::vector<double>{500, 300, 200}));
    // The average of the charted row over its three months: 1000 / 3.
    EXPECT_EQ(grafico->Grafico1->Dados().Series[1].Nome, "Média = 333,33");
    SalvaPng(*grafico, "dre_grafico");
    Clica(*grafico, "Preview");
    EXPECT_TRUE(TextoDoDocumento(FormAberto<TPreImprimeNovo>()->Documento()).contains("Mar/2024"));
    FormAberto<TPreImprimeNovo>()->close();

    // 31022024 is no date, and the refusal must leave the previous statement in the grid.
    robo.Ok("a data fim");
    Calcula(form, "01012024", "31022024");
    EXPECT_EQ(Linhas(form), esperadas);

    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    AtualizaAlcance();
    // Narrowing what the user may see empties the statement already on screen, down to a balance
    // of zero, until it is calculated again. The window may take a moment to react, hence the
    // wait.
    EXPECT_TRUE(EsperaAte([&] { return Linhas(form) == QStringList{"  Saldo |0,00"}; }));

    // Renamed on another workstation while the window is open.
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    // visiemp and recpag refer to the company by its name, so the rename has to reach them too.
    Sql("update visiemp set descricao='SEDE'");
    Sql("update recpag set empresa='SEDE'");
    AtualizaAlcance();
    Clica(form, "Empresas");
    EXPECT_EQ(form.findChild<TListaMarcavel*>()->Marcados(), QStringList{"SEDE"});
    Calcula(form);
    EXPECT_EQ(Linhas(form), esperadas);
}

TEST_F(Dre, WhatIsPrintedIsOfTodayInTheOrderOfTheScreen) {
    // Puts Aluguel among the receipts as well, with 900 against the 1000 of Vendas, so the two
    // clicks on the total column give opposite orders: ascending first, then descending.
    Conta(Recebido, "ALUGUEL", {2024, 2, 10}, 900);
    TFormDre form;
    Calcula(form);
    for (const char* primeira : {"  (+) Aluguel", "  (+) Vendas"}) {
        form.SortGrid->AoClicarTitulo(*form.SortGrid->Colunas().back());
        QCoreApplication::processEvents();
        ASSERT_TRUE(Linhas(form)[0].startsWith(primeira));
    }

    // Found from the statement, and put right.
    Sql("update recpag set custoprincipal='SERVIÇOS' where valorreal=500");
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    Sql("update recpag set empresa='SEDE' where empresa='MATRIZ'");
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        const QString texto = TextoDoDocumento(visor.Documento());
        // The figures are calculated anew while the order of the screen is kept. The 500 moved to
        // Serviços leave Vendas with 500, and descending by total gives 900, 500 and 500.
        EXPECT_TRUE(
            texto.contains("(+) Aluguel | 900,00 | 0,00 | 0,00 | 900,00\n"
                           "(+) Serviços | 500,00 | 0,00 | 0,00 | 500,00\n"
                           "(+) Vendas | 0,00 | 300,00 | 200,00 | 500,00\n"
                           "(+) Sub Total | 1.400,00 | 300,00 | 200,00 | 1.900,00\n"))
            << qPrintable(texto);
    });
    Clica(form, "Preview");
    EXPECT_TRUE(Linhas(form)[1].startsWith("  (+) Serviços|500,00"));
}

TEST_F(Dre, WhichTitlesCount) {
    // The amounts differ enough to be recognised in a total. Counted are this 1, whose centre
    // differs only in case, the 300 without a kind and the commission of 10; left out are the
    // receipt dated tomorrow, the Distribuidor, the other company's title and the Perdido.
    Conta(Receber, "vendas", HojeDoTeste, 1);
    Conta(Recebido, "VENDAS", HojeDoTeste + 1, 2000);
    Conta(Receber, "VENDAS", HojeDoTeste, 4000, {.TipoLancamento = Lancamento::Distribuidor});
    Conta(Receber, "VENDAS", HojeDoTeste, 8000, {.Empresa = "OCULTA"});
    Conta(Perdido, "VENDAS", HojeDoTeste, 16000);
    Conta(ComissaoPagar, "VENDAS", {2024, 3, 31}, 10);
    // Another module may have posted one without its kind.
    Sql("update recpag set tipolancamento=null where valorprevisto=300");
    const QStringList matriz{"MATRIZ"};
    // A period is widened to whole months: 20 to 21 March takes all of March, 300 + 1 = 301
    // received less 120 + 10 = 130 spent, which leaves 171. An end before the start yields the
    // first month alone. The two lists of companies are for receipts and for expenses, so an empty
    // first one leaves only expenses. With nothing to count, the balance line remains.
    const std::pair<TPedidoDre, QString> casos[] = {
        {{{2024, 3, 20}, {2024, 3, 21}, matriz, matriz}, "301 301 120 10 130 171"},
        {{{2024, 2, 1}, {2023, 1, 1}, matriz, matriz}, "500 500 500"},
        {{{2024, 1, 1}, {2024, 12, 31}, {}, matriz}, "120 10 130 -130"},
        {{{2020, 1, 1}, {2020, 12, 31}, matriz, matriz}, "0"},
    };
    for (const auto& [pedido, esperados] : casos) {
        QStringList totais;
        for (const TLinhaDre& linha : CalculaDre(pedido, HojeDoTeste).Linhas) totais << Texto(linha.Total());
        EXPECT_EQ(totais.join(' '), esperados);
    }
    // The paper names the days that it counts.
    EXPECT_TRUE(DescricaoDoDre(CalculaDre(casos[0].first, HojeDoTeste).Pedido).contains("01/03/2024 até 31/03/2024"));
}

TEST_F(Dre, ATitleCountsOnTheSameDaysWhetherOrNotItIsApportioned) {
    Sql("insert into rateio (secundario,empresa,principalratiar,percentual) values ('LUZ','MATRIZ','LOJA',60),"
        "('LUZ','MATRIZ','OFICINA',40)");
    const TData ontem = HojeDoTeste - 1, amanha = HojeDoTeste + 1;
    const struct {
        TData Vencimento, Pagamento;
        const char* NoMes;
    } casos[] = {
        {amanha, {}, "100"}, {HojeDoTeste, {}, "100"}, {ontem, {}, "0"}, {amanha, ontem, "100"}, {ontem, ontem, "100"}};
    for (const auto& [vencimento, pagamento, noMes] : casos) {
        // AGUA has no rule and LUZ has one, so the same title is tried once whole and once in
        // shares of 60 and 40, and both must give the same figure.
        for (const char* plano : {"AGUA", "LUZ"}) {
            const bool pago = !pagamento.Vazia();
            Sql("delete from recpag");
            const TTitulo conta = Lanca({.Tipo = pago ? Pago : Pagar,
                                         .DataVencimento = vencimento,
                                         .ValorPrevisto = 100,
                                         .DataPagamento = pagamento,
                                         .ValorReal = pago ? 100 : 0,
                                         .CustoPrincipal = "LOJA",
                                         .CustoSecundario = plano});
            RatAutomatico(conta.Recno, HojeDoTeste);
            const TPedidoDre marco{HojeDoTeste, HojeDoTeste, {"MATRIZ"}, {"MATRIZ"}};
            const TDemonstrativo dre = CalculaDre(marco, HojeDoTeste);
            EXPECT_EQ(Texto(-dre.Linhas.back().Total()), noMes)
                << plano << Texto(vencimento).toStdString() << Texto(pagamento).toStdString();
            // A share of a title due tomorrow already counts this month, so its cell has to list
            // up to tomorrow; ending at today, it would open without the title it added.
            if (vencimento == amanha && plano == QLatin1StringView("LUZ"))
                EXPECT_EQ(TitulosDaCelula(dre, dre.Linhas[0], dre.Meses[0]).DataFinal, amanha);
        }
    }
}

TEST_F(Dre, AnyNumberOfCentresButTwelveMonthsOnPaper) {
    // i % 13 spreads the centres from January 2025 to January 2026, one month more than fits on
    // paper.
    for (int i = 0; i < 130; ++i)
        Conta(Pagar, "CENTRO " + QString::number(i), TData(2025, 1, 1).MaisMeses(i % 13), 1000 + i);
    TFormDre form;
    Calcula(form, "01012025", "31012026");
    ASSERT_EQ(Linhas(form).size(), 132);
    robo.Ok("menor ou igual a 12");
    Clica(form, "Preview");

    // Centre i is worth 1000 + i, so ascending by total starts at 0 and descending at 129. The
    // balance has to stay last in both.
    for (const QString primeira : {"  (-) Centro 0|", "  (-) Centro 129|"}) {
        form.SortGrid->AoClicarTitulo(*form.SortGrid->Colunas().back());
        QCoreApplication::processEvents();
        EXPECT_TRUE(EsperaAte([&] { return Linhas(form).first().startsWith(primeira); }));
        EXPECT_TRUE(Linhas(form).last().startsWith("  Saldo "));
    }

    Calcula(form, "01012025", "31122025");
    robo.Janela<TPreImprimeFast>([](TPreImprimeFast& visor) {
        EXPECT_TRUE(TextoDoDocumento(visor.Documento()).contains("2025/12 | Total"));
        EXPECT_EQ(DefeitosDoDocumento(visor.Documento()), QStringList());
    });
    Clica(form, "Preview");
}

TEST_F(Dre, TheNamesOfManyCompaniesPushNoFigureOutOfSight) {
    for (int i = 1; i <= 9; ++i)
        Sql({"insert into empresa (descricao) values (?)", "FILIAL NÚMERO " + QString::number(i)});
    MontaEmpresasVisiveis();
    TFormDre form;
    Calcula(form);
    // A minimum width above that of the window would push the last columns out of it.
    EXPECT_LT(form.SortGrid->parentWidget()->minimumSizeHint().width(), form.width());
}

TEST_F(Dre, EveryShareOfAFigureCanBeReached) {
    Conta(Recebido, "VENDAS", {2024, 3, 1}, 40);
    Conta(Recebido, "VENDAS", HojeDoTeste + 1, 2000);
    Conta(Recebido, "VENDAS", {2024, 5, 2}, 7);
    // The 500 of February goes to the archive table and still counts in the statement. Its cell
    // therefore warns first, and the list is checked through the Histórico button.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "datapagamento='2024-02-10'"});
    TFormDre form;
    Calcula(form, "01022024", "31052024");
    // March is 300 open + 40 received. The 2000 dated tomorrow stay out of the current month,
    // while the 7 dated in May count in theirs.
    EXPECT_EQ(Linhas(form).first(), "  (+) Vendas|500,00|340,00|200,00|7,00|1.047,00");

    const auto abre = [&](int coluna, const char* total, const char* botao = "Atualizar") {
        VaiPara(form, 0, coluna);
        robo.Janela<TCprContas>([=](TCprContas& contas) {
            Clica(contas, botao);
            EXPECT_THAT(contas.windowTitle().toStdString(), testing::HasSubstr(total));
        });
        Clica(form, "Financeiro");
    };
    robo.Ok("500,00 deste valor estão arquivados");
    abre(1, "R$ 500,00", "Histórico");
    // March has both settled and open titles, so a question chooses the list: Sim opens the 40
    // received and Não the 300 still open.
    robo.Sim("40,00 já quitados e R$ 300,00 em aberto");
    abre(2, "R$ 40,00");
    robo.Nao("já quitados");
    abre(2, "R$ 300,00");
    abre(4, "R$ 7,00");
}

TEST_F(Dre, ACellOpensItsTitlesInTheCompaniesChosen) {
    MostraFilial();
    // The titles added here lie close to the cells opened below: one of a company that gets
    // unticked, one whose centre begins like another and one with no centre at all.
    Conta(Receber, "VENDAS", {2024, 4, 11}, 9, {.Empresa = "FILIAL"});
    Conta(Receber, "101", {2025, 2, 1}, 7);
    Conta(Receber, "VENDAS ONLINE", {2024, 4, 12}, 30);
    Conta(Pago, "", {2024, 3, 6}, 4);
    Conta(ComissaoPaga, "VENDEDORES", {2024, 3, 6}, 6);
    Conta(ComissaoPagar, "VENDEDORES", {2024, 4, 6}, 8);
    {
        TFormDre form;
        Clica(form, "Empresas");
        ControleDe<TListaMarcavel>(form, "Empresa receita")->Marca("FILIAL", false);
        robo.Ok("dados armazenados");
        Clica(form, "Salvar");
    }
    TFormDre form;
    Calcula(form, "01022024", "28022025");
    // Only months with movement get a column, so column 4 is February 2025 and 5 the total. Row 3
    // is the subtotal of receipts and row 4 the centre without a name, which must open its own
    // 4,00 and not the expenses of every centre.
    const std::tuple<int, int, QString> celulas[] = {
        {1, 3, "Contas a Receber => 1 Eventos ( R$ 200,00 )"}, {1, 2, "Contas a Receber => 1 Eventos ( R$ 300,00 )"},
        {1, 1, "Contas Recebidas => 1 Eventos ( R$ 500,00 )"}, {4, 2, "Contas Pagas => 1 Eventos ( R$ 4,00 )"},
        {5, 2, "Contas Pagas => 1 Eventos ( R$ 120,00 )"},     {0, 4, "Contas a Receber => 1 Eventos ( R$ 7,00 )"},
        {6, 2, "Comissões Pagas => 1 Eventos ( R$ 6,00 )"},    {6, 3, "Comissões a Pagar => 1 Eventos ( R$ 8,00 )"}};
    for (const auto& [linha, coluna, titulo] : celulas) {
        VaiPara(form, linha, coluna);
        robo.Janela<TCprContas>([esperado = titulo](TCprContas& contas) { EXPECT_EQ(contas.windowTitle(), esperado); });
        Clica(form, "Financeiro");
    }

    // The cell {0, 4} opened a moment ago; without this right it is refused, since it leads to a
    // title to be received.
    DefineDireito("CprVerReceber", false);
    const std::tuple<int, int, QString> recusas[] = {
        {1, 0, "célula título"}, {1, 5, "totalizadora"}, {3, 1, "totalizadora"}, {0, 4, "não tem direito"}};
    for (const auto& [linha, coluna, recusa] : recusas) {
        VaiPara(form, linha, coluna);
        robo.Ok(recusa);
        Clica(form, "Financeiro");
    }
}

TEST_F(Dre, ATitleCorrectedFromItsCellCountsAsItIsNow) {
    // Keeps February in the grid once the 500 have left it, and puts Vendas on row 1, so that a
    // jump back to the first row would be noticed.
    Conta(Recebido, "SERVIÇOS", {2024, 2, 12}, 40);
    TFormDre form;
    Calcula(form);
    VaiPara(form, 1, 1);
    robo.Janela<TCprContas>([this](TCprContas& contas) {
        ClicaCelula(&contas.Grade(), 0, "datapagamento");
        Digita(contas, "10032024");
        robo.Nao("Existe uma diferença");
        Clica(contas, "Salvar");
    });
    Clica(form, "Financeiro");
    EXPECT_EQ(Linhas(form)[1], "  (+) Vendas||800,00|200,00|1.000,00");
    EXPECT_EQ(form.SortGrid->Dataset()->Posicao(), 1);
    EXPECT_EQ(form.SortGrid->ColunaAtual(), 1);
}

TEST_F(Dre, ACellOfAStatementKeptFromBeforeACompanysRenameOpensItsTitles) {
    TFormDre form;
    Calcula(form);
    // Executar is not clicked again after the rename, so the statement was made for MATRIZ while
    // its titles are already under SEDE.
    Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
    Sql("update recpag set empresa='SEDE' where empresa='MATRIZ'");
    VaiPara(form, 0, 1);
    robo.Janela<TCprContas>(
        [](TCprContas& contas) { EXPECT_EQ(contas.windowTitle(), "Contas Recebidas => 1 Eventos ( R$ 500,00 )"); });
    Clica(form, "Financeiro");
}

TEST_F(Dre, ACompanyThatOpensLaterCountsForWhoeverKeptThemAll) {
    {
        TFormDre form;
        Clica(form, "Empresas");
        robo.Ok("dados armazenados");
        // Saved with every company ticked, which has to go on meaning all of them and not today's
        // names: FILIAL, which appears afterwards, still adds its 9 to the 500.
        Clica(form, "Salvar");
    }
    MostraFilial();
    Conta(Recebido, "VENDAS", {2024, 2, 11}, 9, {.Empresa = "FILIAL"});
    TFormDre form;
    Calcula(form);
    EXPECT_EQ(Linhas(form).first(), "  (+) Vendas|509,00|300,00|200,00|1.009,00");
}

TEST_F(Dre, TheMonthsOfACompanyThatClosedStayInTheYear) {
    MostraFilial();
    Conta(Recebido, "VENDAS", {2024, 2, 11}, 9, {.Empresa = "FILIAL"});
    // Closing the company does not take its 9 out of February, neither in the statement nor in the
    // list of titles. Only the limit in visiemp, set further down, does.
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    MontaEmpresasVisiveis();
    TFormDre form;
    Calcula(form);
    EXPECT_EQ(Linhas(form).first(), "  (+) Vendas|509,00|300,00|200,00|1.009,00");
    VaiPara(form, 0, 1);
    robo.Janela<TCprContas>([](TCprContas& contas) {
        Clica(contas, "Atualizar");
        EXPECT_EQ(contas.windowTitle(), "Contas Recebidas => 2 Eventos ( R$ 509,00 )");
    });
    Clica(form, "Financeiro");

    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    Calcula(form);
    EXPECT_TRUE(Linhas(form).first().startsWith("  (+) Vendas|500,00|"));
}

TEST_F(Dre, ACellOpensNoTitleThatItDoesNotAdd) {
    Sql("delete from recpag");
    Sql("insert into rateio (secundario,empresa,principalratiar,percentual) values ('LUZ','MATRIZ','LOJA',100)");
    Conta(Pago, "LOJA", {2024, 3, 6}, 40);
    // The instalment is expected without the card's fee already.
    const TTitulo cartao = Lanca({.ValorPrevisto = 97, .ValorComTaxa = 100});
    // This fee is linked to the instalment above, which already counts as 97 and not 100, so
    // adding the 3 as an expense would deduct it twice.
    Conta(Pago, "LOJA", {2024, 3, 7}, 3,
          {.TipoLancamento = Lancamento::Distribuido, .NovoVinculo = {TParentesco::Taxa, cartao.Identidade}});
    Conta(Pago, "LOJA", HojeDoTeste + 1, 7000);
    // One that is overdue counts in no month, and its shares neither.
    RatAutomatico(
        Lanca({.Tipo = Pagar, .DataVencimento = HojeDoTeste - 1, .ValorPrevisto = 500, .CustoSecundario = "LUZ"}).Recno,
        HojeDoTeste);
    // The share of one that falls due later this month does.
    RatAutomatico(
        Lanca({.Tipo = Pagar, .DataVencimento = HojeDoTeste + 5, .ValorPrevisto = 2, .CustoSecundario = "LUZ"}).Recno,
        HojeDoTeste);
    TFormDre form;
    Calcula(form, "01032024", "31032024");
    // The 40 paid and the 2 of the share due on 20/03. The two rows above are the card's receipt
    // and its subtotal.
    EXPECT_EQ(Linhas(form).at(2), "  (-) Loja|42,00|42,00");
    VaiPara(form, 2, 1);
    robo.Janela<TCprContas>(
        [](TCprContas& contas) { EXPECT_EQ(contas.windowTitle(), "Contas Pagas => 2 Eventos ( R$ 42,00 )"); });
    Clica(form, "Financeiro");
}

TEST_F(Dre, WhoSeesOnlyTheirOwnTitlesMissesNoneThatWasApportioned) {
    Sql("delete from recpag");
    Sql("insert into rateio (secundario,empresa,principalratiar,percentual) values ('LUZ','MATRIZ','LOJA',60),"
        "('LUZ','MATRIZ','OFICINA',40)");
    for (const char* operador : {"ANA", "RUI"}) {
        const TTitulo titulo = Lanca({.Tipo = Pago,
                                      .ValorPrevisto = 100,
                                      .DataPagamento = {2024, 3, 6},
                                      .ValorReal = 100,
                                      .CustoSecundario = "LUZ"});
        RatAutomatico(titulo.Recno, HojeDoTeste);
        // Only the original title changes operator, since one record is addressed; its shares keep
        // what they were written with. They must still follow the title they came from: of the two
        // titles of 100, ANA sees one, in full, as 60 + 40.
        Sql({"update recpag set operador=? where recno=?", operador, titulo.Recno});
    }
    Sql("update recpag set datapagamento='2024-03-06'");
    DefineDireito("cprverusuariologado", false);
    TFormDre form;
    Calcula(form);
    EXPECT_EQ(Linhas(form), (QStringList{"  (-) Loja|60,00|60,00", "  (-) Oficina|40,00|40,00",
                                         "  (-) Sub Total |100,00|100,00", "  Saldo |-100,00|-100,00"}));
}

}  // namespace
}  // namespace torvic
