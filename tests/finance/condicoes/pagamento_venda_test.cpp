/*
 * Tests of the payment page that splits the value of an activity or another document into
 * instalments and posts them as titles in recpag, with cash rows in caixa. The fixture's Trabalha
 * registers what is to happen in the window before the opening call shows it, then runs the test's
 * action inside it. An action fills the controls, presses F7 to distribute the rows and F8 to post
 * them, queueing the expected questions in robo before the step that raises them. Results are read
 * back from the tables as text, one string per row with the columns parted by a bar. The fixture's
 * day is 15/03/2024, from which the due dates follow.
 */
#include "finance/condicoes/pagamento_venda.h"

#include "common/dialogs/f3_janela.h"
#include "common/sessao/listas.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "finance/acordos/acordo.h"
#include "finance/boletos/boleto_bancario.h"
#include "finance/boletos/boletos_avulsos.h"
#include "finance/condicoes/lancamento.h"
#include "finance/dre/demonstrativo.h"
#include "finance/recibo/recibo.h"
#include "support/financeiro/cobranca.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

// Titles take this number plus a suffix, so the first instalment is AT-00000001/a0-F01; tests that
// plant earlier rows build the same text.
const QString Atividade = "AT-00000001/a0";

/// An activity of 200,00 for ACME, and a table for documents of other kinds.
class CondicoesDePagamento : public TTesteDeContas {
protected:
    // The pair VENDAS and SERVICOS PRESTADOS must exist before Trabalha types it. VISA gets a fee
    // of 3, so 100,00 by that card is listed as 97,00, while the client's own form, BOLETO, has
    // none unless a test sets one.
    CondicoesDePagamento() {
        Sql({"insert into atendcli set numero=?,cliente='ACME',empresa='MATRIZ',total=200,nf='77'", Atividade});
        Sql("insert into prisec (principal,secundario) values ('VENDAS','SERVICOS PRESTADOS')");
        Sql("update cliente set formapagamento='BOLETO'");
        Sql("update formapag set administracao=3 where descricao='VISA'");
        Sql("create or replace table pedidos (numero varchar(15),cliente varchar(60),empresa varchar(15),"
            "nf varchar(10),tipo char(1),data date,total double,descontototal double)");
    }

    /// As the organizer opens it, which learns whether titles were posted.
    bool NaAtividade(const TAcao& acao, const QString& conta = "CAIXA") {
        // Set inside the opening callback, which has run to its end by the time Trabalha returns.
        // It stays false where the page is left without posting.
        bool lancou = false;
        Trabalha(acao, [&] {
            lancou = LancaPagamentoDeAtividade({"atendcli", Atividade, "SETOR", "ACME", "BRUNO", conta});
        });
        return lancou;
    }

    /// A document of 100,00, with every page.
    void NoPedido(const QString& numero, const TAcao& acao, const QString& tipo = "1", const QString& nome = "ACME") {
        // The row is added on each call, so a test that opens the same number twice must delete it
        // in between.
        Sql({"insert into pedidos set numero=?,cliente=?,empresa='MATRIZ',tipo=?,total=100", numero, nome, tipo});
        Trabalha(acao, [&] {
            TPagamentoVenda::PagamentoMostrar({.Tabela = "pedidos",
                                               .Numero = numero,
                                               .ClienteFornecedor = nome,
                                               .Emissao = HojeDoTeste,
                                               .ContaCorrente = "CAIXA"});
        });
    }

    // The helpers down to EmTres work through form, so they may be called only inside an action.
    QWidget* Controle(const char* nome) { return ControleDe(*form, nome); }
    QString TextoDe(const char* nome) { return TextoDoControle(Controle(nome)); }
    TGrade* Grade() { return ControleDe<TGrade>(*form, "DbgPagar"); }
    QStringList Coluna(const char* campo) { return TextosDaColuna(Grade(), campo); }
    void F8() { Tecla(*form, Qt::Key_F8); }

    /// Fills those edits and presses F7.
    void Distribui(std::initializer_list<std::pair<const char*, const char*>> campos) {
        // Edits that are not named keep what they had, so a second call can change the interest
        // alone and still use the days typed by the first.
        for (const auto& [nome, texto] : campos) DefineTextoDoControle(Controle(nome), texto);
        Tecla(*form, Qt::Key_F7);
    }
    // 200,00 gives 66,67, 66,67 and 66,66, the last row taking the rounding, due on 14/04, 14/05
    // and 13/06/2024.
    void EmTres() { Distribui({{"EdQtdeParcelas", "3"}, {"EdFrequencia", "30"}}); }

    // The columns come as a TSql, so they enter the query as SQL and not as a quoted value. The
    // order by recno lets tests compare lists in the order of posting.
    static QStringList Caixa(const TSql& colunas) {
        return TextosDasLinhas(TcDb->Rede.Consulta({"select ? from caixa order by recno", colunas}));
    }

    // Set by Trabalha when the window opens. It points at a window owned by the opening call, so
    // it must not be used after that call returns.
    TPagamentoVenda* form = nullptr;

private:
    void Trabalha(const TAcao& acao, const TAcao& abre) {
        // The handler is registered first because the call that opens the window comes back only
        // once the window is done with.
        robo.Janela<TPagamentoVenda>([&](TPagamentoVenda& aberto) {
            form = &aberto;
            // Typed before the action, so that a test has a valid result centre and chart account
            // unless it blanks or changes them itself.
            DefineTextoDoControle(Controle("CbPrincipal"), "VENDAS");
            DefineTextoDoControle(Controle("CbSecundario"), "SERVICOS PRESTADOS");
            acao();
            // The page asks before it abandons rows, and a test that stops short of F8 leaves
            // some. Emptying the grid first lets the window close without that question.
            ControleDe<TGradeDeParcelas>(aberto, "DbgPagar")->Esvazia();
            FechaSemGravar(aberto);
        });
        abre();
    }
};

/// Whoever is sent the slip owes all of it, also where a payment service keeps a share of each.
TEST_F(CondicoesDePagamento, AnActivitysSlipsAskForAllOfItsValueThoughTheirFormHasAFee) {
    // Sets up the account that the slips are issued on; the titles are moved to it further down,
    // since they are posted to CAIXA.
    CriaContaDeCobranca();
    Sql("update cliente set nome='ACME LTDA',cgc='11444777000161',endereco='Rua das Flores',numero='10',"
        "bairro='Centro',cidade='São Paulo',uf='SP',cep='01310-100' where fantasia='ACME'");
    // With a fee of 2 taken off, the titles would add up to 196 and not to the 200 expected below.
    Sql("update formapag set administracao=2 where descricao='BOLETO'");
    NaAtividade([&] {
        EmTres();
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("sum(valorprevisto)"), QStringList("200"));
    Sql("update recpag set clienteconta='COBRANCA' where formapagamento='BOLETO'");
    robo.Janela<TBoletoBancario>(
        [](TBoletoBancario& form) { EXPECT_TRECHO(TextoDaJanela(form), "Boletos: 3     Total: 200,00"); });
    ImprimeBoletosAvulsos("recpag", RecnosDe(LeTitulos(DoTeste())));
    GravaRemessa(BoletosGravados());
    // Each slip is paid back at exactly the value it asks for, so a line PAGO A MENOR would mean
    // that the title expects more than its slip.
    std::vector<boleto::TPagamentoDeTeste> pagamentos;
    for (const TBoleto& boleto : BoletosGravados())
        pagamentos.push_back({.NossoNumero = boleto.Numero.toStdString(), .Valor = boleto.Valor});
    const QString relatorio = LerRetornoBaixa(PedidoCompleto(boleto::MontaRetorno(
                                                  boleto::ContaDeTeste(boleto::cobBradesco), boleto::c400, pagamentos)))
                                  .join('\n');
    EXPECT_TRECHO(relatorio, "Títulos baixados: 3, total 200,00");
    EXPECT_FALSE(relatorio.contains("PAGO A MENOR")) << relatorio.toStdString();
}

/// Its slip would ask for more than the list shows.
TEST_F(CondicoesDePagamento, ARowOfACardsPlanThatIsPaidOtherwiseAfterAllLacksNoFeeOfThatCard) {
    // A second card with another fee, to tell a fee that is worked out anew from one carried over
    // from VISA.
    Sql("insert into formapag (descricao,administracao) values ('ELO',5)");
    // Expected are the net value and the gross one. The row starts as VISA, 97 of 100. BOLETO goes
    // back to 100 with no gross value, or takes the 90 typed. ELO is reckoned from the gross: 100
    // less 5% is 95. A typed 48,50 under VISA is net, so its gross is 48,50 / 0,97 = 50.
    const struct {
        QString Forma, Valor, Esperado;
    } casos[] = {{"BOLETO", "", "100|"}, {"BOLETO", "90", "90|"}, {"ELO", "", "95|100"}, {"VISA", "48,50", "48,5|50"}};
    int pedido = 0;
    for (const auto& [forma, valor, esperado] : casos) {
        const QString numero = "VN-" + QString::number(++pedido);
        NoPedido(numero, [&] {
            Tecla(*form, Qt::Key_F4);
            Distribui({{"NomeCartaoPre", "VISA"}, {"CartaoP1", "30"}});
            TDataset& linhas = ControleDe<TGradeDeParcelas>(*form, "DbgPagar")->PagarTmp;
            linhas["formapagamento"].Digita(forma);
            // An untouched value must follow the new form, while a typed one must stay, which is
            // why the empty cases skip this step altogether.
            if (!valor.isEmpty()) linhas["valorprevisto"].Digita(valor);
            linhas.Grava();
            F8();
        });
        EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorcomtaxa", {"documento=? and tipo='2'", numero + "-F01"}),
                  QStringList(esperado));
    }
}

/// He typed what the client is to pay, which every other plan takes it for.
TEST_F(CondicoesDePagamento, AValueTypedForASlipInACardsPlanIsWhatTheSlipAsksFor) {
    // BOLETO has a fee of its own here, so a slip reckoned like a card would ask for 98.
    Sql("update formapag set administracao=2 where descricao='BOLETO'");
    int pedido = 0;
    // The form and the value are saved in one go or in two. With two, the row has already been
    // worked out for BOLETO when the value arrives, and the result must not differ.
    for (const bool juntos : {true, false}) {
        const QString numero = "VN-" + QString::number(++pedido);
        NoPedido(numero, [&] {
            Tecla(*form, Qt::Key_F4);
            Distribui({{"NomeCartaoPre", "VISA"}, {"CartaoP1", "30"}});
            TDataset& linhas = ControleDe<TGradeDeParcelas>(*form, "DbgPagar")->PagarTmp;
            linhas["formapagamento"].Digita("BOLETO");
            if (!juntos) linhas.Grava();
            linhas["valorprevisto"].Digita("100");
            linhas.Grava();
            F8();
        });
        const TTitulo titulo = LeTitulos(DoTeste({"documento=? and tipo='2'", numero + "-F01"})).at(0);
        EXPECT_EQ(titulo.ValorDevido(), 100) << juntos;
    }
}

// Titles and cash rows must be written as one unit. A failure in the last cash row has to undo the
// two instalments before it, and the same page must be able to post afterwards.
TEST_F(CondicoesDePagamento, PostsAllInstalmentsWithTheirCashRowsOrNone) {
    Sql("update atendcli set descontototal=20");
    // Only the third instalment, 66,66, breaks this rule, so the failure comes after two rows that
    // the table would accept.
    Sql("alter table caixa add constraint recusa check (valor<>66.66)");
    NaAtividade([&] {
        EXPECT_EQ(form->windowTitle(), "Lançar Recebimentos [AT-00000001/a0] [SETOR]");
        // The first F8 finds no rows and complains of the due date; the second, after EmTres,
        // meets the constraint.
        robo.Ok("a data de vencimento não pode ficar em branco").Ok("recusa");
        F8();
        EmTres();
        SalvaPng(*form, "condicoes");
        F8();
        // An empty list shows that the titles already written were taken back along with the cash
        // rows.
        EXPECT_EQ(ColunasDosTitulos("recno"), QStringList());
        Sql("alter table caixa drop constraint recusa");
        F8();
        EXPECT_FALSE(form->isVisible());
    });
    EXPECT_EQ(ColunasDosTitulos("id_recpag,tipo,documento,datavencimento,valorprevisto,valorreal"),
              (QStringList{"1|2|AT-00000001/a0-F01|14/04/2024|66,67|", "2|2|AT-00000001/a0-F02|14/05/2024|66,67|",
                           "3|2|AT-00000001/a0-F03|13/06/2024|66,66|"}));
    EXPECT_EQ(ColunasDosTitulos("empresa,cliente,datadocumento,formapagamento,clienteconta,custoprincipal,"
                                "custosecundario,conciliado,tipolancamento,operador,maquina,nf,historico")[0],
              "MATRIZ|ACME|15/03/2024|BOLETO|CAIXA|VENDAS|SERVICOS PRESTADOS|NÃO|NORMAL|ANA|a0|77|"
              "Pag. Pré, Prestação 01/03 Ref.:AT-00000001/a0");
    // Every cash row bears the activity's whole discount of 20, not a third of it.
    EXPECT_EQ(Caixa("valor,desconto"), (QStringList{"66,67|20", "66,67|20", "66,66|20"}));
    // The cash row is of the sector, SETOR, while the title beside it is of the company, MATRIZ.
    EXPECT_EQ(Caixa("numerocaixa,numerodocumento,dataemissao,empresa,formapagamento,cliente,operador,vendedor")[0],
              "a0|PRODUTO|15/03/2024|SETOR|BOLETO|ACME|ANA|BRUNO");
}

// A second posting must remove the cash rows of the first, and only those. The rows of 7, 8 and 9
// look alike but belong elsewhere. The activity's company is a name that no company bears, so the
// titles fall to MATRIZ.
TEST_F(CondicoesDePagamento, PostingAgainReplacesTheCashRowsAndASectorIsNoCompany) {
    Sql("update atendcli set empresa='Diretoria'");
    Sql("insert into caixa set numerodocumento='PRODUTO',documento='AT-00000002/a0-F01',valor=7");
    // A row of tipo 6 under the activity's own document must not count as an earlier payment, or
    // F8 would refuse.
    Sql({"insert into hstconta set tipo='6',documento=?", Atividade + "-F01"});  // a seller's commission
    // This one does belong to the activity, though it lies in the history of the cash rows, and
    // must be gone at the end.
    Sql({"insert into caixahst set numerodocumento='PRODUTO',documento=?,valor=200", Atividade + "-F01"});
    // Another installation's activity of that number.
    Sql({"insert into hstconta set id_titulo=7,tipo='4',documento=?", Atividade + "-F09"});
    // The fact that goes with title 7 is what sets its document apart from this activity's,
    // although the number before the suffix is the same.
    Sql({"insert into fatotitulo set id_titulo=7,fato='O',numero=?", Atividade + "-F09"});
    Sql({"insert into caixa set numerodocumento='PRODUTO',documento=?,valor=8", Atividade + "-F09"});
    // Of another one, whose title had got its invoice's number before it came.
    Sql({"insert into caixa set numerodocumento='PRODUTO',documento=?,valor=9,daqui='N'", Atividade + "-F08"});
    for (const char* parcelas : {"3", "2"}) {
        // Without titles the page lets the activity be posted again, while the cash rows of the
        // first round remain for the second to replace.
        Sql("delete from recpag");
        NaAtividade([&] {
            Distribui({{"EdQtdeParcelas", parcelas}, {"EdFrequencia", "30"}});
            F8();
        });
    }
    EXPECT_EQ(ColunasDosTitulos("empresa,valorprevisto"), (QStringList{"MATRIZ|100", "MATRIZ|100"}));
    // The three rows of 66,67 and 66,66 from the first round are gone, and the two of 100 from the
    // second follow the foreign ones.
    EXPECT_EQ(Caixa("valor"), (QStringList{"7", "8", "9", "100", "100"}));
    EXPECT_EQ(Valor("select count(*) from caixahst"), "0");
}

// ANA may see MATRIZ alone. The call must fail by naming FILIAL, instead of billing the activity
// to a company that she does see.
TEST_F(CondicoesDePagamento, AnActivityOfAHiddenCompanyIsBilledByWhoSeesIt) {
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    Sql("update atendcli set empresa='FILIAL'");
    MontaEmpresasVisiveis();
    // Called without NaAtividade, as the error comes before there is a window to act in.
    const auto lanca = [] { LancaPagamentoDeAtividade({"atendcli", Atividade, "SETOR", "ACME", "BRUNO", "CAIXA"}); };
    EXPECT_THAT(lanca, testing::ThrowsMessage<TErro>(testing::HasSubstr("é da empresa [FILIAL]")));
}

// The switch writes the chosen form into the client's record, but not where the user lacks the
// right to another seller's clients. The titles are posted all the same.
TEST_F(CondicoesDePagamento, AnotherSellersClientKeepsItsPaymentForm) {
    Sql("update cliente set vendedor='RUI LIMA',formapagamento='DINHEIRO'");
    DefineInterruptor("atualizarformapagcliente");
    DefineDireito("cliveroutrovendedor", false);
    NaAtividade([&] {
        Distribui({{"EdQtdeParcelas", "3"}, {"EdFrequencia", "30"}, {"CbFormaParcela", "BOLETO"}});
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("formapagamento").size(), 3);
    EXPECT_EQ(Valor("select formapagamento from cliente where empresa='MATRIZ'"), "DINHEIRO");
}

// The cell is emptied by hand while the control above still says CHEQUE. Neither the blank nor
// CHEQUE may replace the BOLETO in the client's record.
TEST_F(CondicoesDePagamento, AnInstalmentWithoutPaymentFormLeavesTheClientsAsItWas) {
    DefineInterruptor("atualizarformapagcliente");
    NaAtividade([&] {
        Distribui({{"P1", "30"}, {"CbFormaParcela", "CHEQUE"}});
        PreencheCelula(Grade(), "formapagamento", "\n");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("formapagamento"), QStringList{""});
    EXPECT_EQ(Valor("select formapagamento from cliente where empresa='MATRIZ'"), "BOLETO");
}

// Two clients are called ACME, one in MATRIZ and one in FILIAL. The activity's id_cliente decides
// first, then its company, and a company that does not exist falls back on MATRIZ. The choice also
// settles which company's account is used.
TEST_F(CondicoesDePagamento, AnActivityIsBilledToItsOwnOfTwoNamesakes) {
    Sql("insert into cliente (id_cliente,fantasia,empresa,formapagamento) values (90,'ACME','FILIAL','BOLETO'),"
        "(91,'LUA','FILIAL','')");
    // FILIAL has two accounts and the titles must go to DO SUL, of tipo C, not to APLICACAO, of
    // tipo I. BB serves the cases billed by MATRIZ.
    Sql("insert into conta (clienteconta,empresa,nomecedente,tipo,ativa,ativavendas) values "
        "('APLICACAO','FILIAL','SUL','I','S','S'),('DO "
        "SUL','FILIAL','SUL','C','S','S'),('BB','MATRIZ','SETE','C','S','S')");
    // Each case holds the activity's company, its id_cliente and the company that must bill. Id 90
    // wins even over MATRIZ, id 0 leaves the matter to the company, and id 91 is a client called
    // LUA, so it is disregarded for an activity of ACME.
    const std::tuple<const char*, int, const char*> casos[] = {
        {"Diretoria", 90, "FILIAL"},
        {"MATRIZ", 90, "FILIAL"},
        {"FILIAL", 90, "FILIAL"},
        {"FILIAL", 0, "FILIAL"},
        {"Diretoria", 0, "MATRIZ"},
        // Since then an older workstation has given the activity to this name.
        {"Diretoria", 91, "MATRIZ"}};
    for (const auto& [empresa, cliente, cobra] : casos) {
        Sql("delete from recpag");
        Sql({"update atendcli set empresa=?,id_cliente=?", empresa, cliente});
        NaAtividade(
            [&] {
                // The page is opened with BB, an account of MATRIZ. If FILIAL bills, that one
                // cannot stand and the user may choose; otherwise the control stays locked.
                EXPECT_EQ(Controle("CbConta")->isEnabled(), cobra == QString("FILIAL"))
                    << "it may have others than the proposed one";
                EmTres();
                F8();
            },
            "BB");
        EXPECT_EQ(ColunasDosTitulos("distinct cliente,empresa,clienteconta"),
                  QStringList{QString("ACME|") + cobra + (cobra == QString("MATRIZ") ? "|BB" : "|DO SUL")})
            << empresa << cliente;
    }

    Sql("delete from recpag");
    // A row bears its client's name alone: the list offers nobody whom that would not mean.
    Sql("insert into cliente (fantasia,empresa) values ('LUA','MATRIZ'),('SOL','FILIAL')");
    // ACME and LUA have two records each and yet appear once. SOL exists only in FILIAL and is
    // still offered, since its name can mean nobody else.
    NaAtividade([&] {
        EmTres();
        Foco(Grade());
        Grade()->SelecionaColuna("cliente");
        robo.Janela("Relação de Clientes", [](QWidget& janela) {
            QStringList nomes;
            for (const TRegistro& linha : dynamic_cast<TF3AjudaSql&>(janela).Query) nomes << linha["f3coluna0"].Texto();
            EXPECT_EQ(nomes, (QStringList{"ACME", "HELENA", "LUA", "SOL"}));
            janela.close();
        });
        Tecla(*form, Qt::Key_F3);
    });
    // The activity moves from one ACME to the other while the page is open. The name reads the
    // same, so a check that compared names alone would bill the wrong client.
    NaAtividade([&] {
        EmTres();
        Sql("update atendcli set id_cliente=90");
        robo.Ok("o nome [ACME] foi alterado em outra estação");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("recno"), QStringList());
    // A client without a company leaves nobody to bill, so building the document throws instead of
    // falling back.
    Sql("update cliente set empresa='' where id_cliente=90");
    EXPECT_THROW(TDocumentoAPagar({.Tabela = "atendcli", .Numero = Atividade}, HojeDoTeste), TErro);
}

// Both bear the name ACME, but only the one in FILIAL has no seller. The credit shown is that of
// the one in MATRIZ, and the namesake must not make it visible once the right is gone.
TEST_F(CondicoesDePagamento, TheCreditOfAnotherSellersClientIsNotShownForTheSakeOfANamesake) {
    Sql("update cliente set vendedor='RUI LIMA',limitecredito=50");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','FILIAL')");
    const auto credito = [&] {
        QString texto;
        NoPedido("PD-1", [&] { texto = TextoDe("CCCredito"); });
        // The lambda uses the number PD-1 twice, so its row has to go before the next call.
        Sql("delete from pedidos");
        return texto;
    };
    EXPECT_EQ(credito(), "50,00");
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_EQ(credito(), "");
    NaAtividade([&] {
        EmTres();
        // Hiding the figure does not lift the limit: 200 open against 50 is still refused, and the
        // release window is left without anyone to approve it.
        robo.Ok("estoura o limite de crédito disponível !!!").Janela("Libera Limite", [](QWidget&) {});
        F8();
    });
}

// The titles are renamed to NF and their recno after the first posting, so a search by the
// activity's number in recpag would miss them. The second F8 must still be refused, and the page
// must report that nothing was posted.
TEST_F(CondicoesDePagamento, AnActivityIsNotBilledAgainOnceItsTitlesBearAnotherDocument) {
    for (const bool deNovo : {false, true}) {
        const bool lancou = NaAtividade([&] {
            EmTres();
            if (deNovo) robo.Ok("já existem pagamentos");
            F8();
        });
        EXPECT_EQ(lancou, !deNovo);
        Sql("update recpag set documento=concat('NF ',recno)");
    }
    EXPECT_EQ(ColunasDosTitulos("recno").size(), 3);
}

// An empty account at opening leaves the control free, and what is picked there goes into each of
// the three titles.
TEST_F(CondicoesDePagamento, AFirmThatHasNotSetItsAccountChoosesOne) {
    NaAtividade(
        [&] {
            DefineTextoDoControle(Controle("CbConta"), "CAIXA");
            EmTres();
            F8();
        },
        "");
    EXPECT_EQ(ColunasDosTitulos("clienteconta"), (QStringList{"CAIXA", "CAIXA", "CAIXA"}));
}

// A closed account that the settings still name is neither shown nor locked in.
TEST_F(CondicoesDePagamento, AFirmWhoseAccountWasClosedChoosesAnother) {
    Sql("insert into conta (clienteconta,tipo,ativa) values ('ITAU','C','N')");
    NaAtividade([&] { EXPECT_TRUE(Controle("CbConta")->isEnabled() && TextoDe("CbConta").isEmpty()); }, "ITAU");
}

/// His record may have come from another installation, which has forms of its own.
TEST_F(CondicoesDePagamento, AClientsPaymentFormIsProposedOnlyWhileItIsRegisteredAndOpen) {
    NaAtividade([&] { EXPECT_EQ(TextoDe("CbFormaParcela"), "BOLETO"); });
    // The first change closes the form. The second opens it again under another name, so the
    // client's BOLETO no longer matches a registered one. Either way the proposal is blank.
    for (const TSql& mudanca : {TSql("update formapag set ativo='N' where descricao='BOLETO'"),
                                TSql("update formapag set ativo='S',descricao='SLIP' where descricao='BOLETO'")}) {
        Sql(mudanca);
        NaAtividade([&] { EXPECT_EQ(TextoDe("CbFormaParcela"), ""); });
    }
}

// SERVICOS PRESTADOS was registered under VENDAS only. Changing the centre above it to PESSOAL
// breaks the pair, and F7 must refuse before it builds rows.
TEST_F(CondicoesDePagamento, AChartAccountChosenBeforeItsResultCentreMustBeOneOfIt) {
    NaAtividade([&] {
        robo.Ok("[SERVICOS PRESTADOS] não é do Centro de Resultado [PESSOAL]");
        Distribui({{"CbPrincipal", "PESSOAL"}});
        EXPECT_TRUE(Coluna("datavencimento").isEmpty());
    });
}

// Only a message appears and no window, so the call is made directly; through NaAtividade it would
// wait for a page that never opens.
TEST_F(CondicoesDePagamento, DoesNotOpenWithoutItsRight) {
    DefineDireito("movimentopaglancar", false);
    robo.Ok("não tem direito");
    LancaPagamentoDeAtividade({"atendcli", Atividade});
}

// The page keeps what it read at opening, so F8 has to compare it with the tables again. Six
// changes are made one after another, each met by its own refusal.
TEST_F(CondicoesDePagamento, PostsNothingOnceAnotherWorkstationHasChangedTheActivity) {
    NaAtividade([&] {
        EmTres();
        robo.Ok("a empresa")
            .Ok("foi alterado em outra estação")
            .Ok("já existem pagamentos")
            .Ok("já existem pagamentos");
        robo.Ok("já existem pagamentos").Ok("arquivado ou excluído");
        // These match the queued messages in order. The third to fifth show that either history
        // table is enough: the document is first in hstconta, then in both, then in hstcobra
        // alone.
        for (const TSql& sql :
             {TSql("update atendcli set empresa='FILIAL'"), TSql("update atendcli set empresa='MATRIZ',total=300"),
              TSql{"insert into hstconta set documento=?", Atividade + "-F01"},
              TSql("insert into hstcobra (documento) select documento from hstconta"), TSql("delete from hstconta"),
              TSql("delete from atendcli")}) {
            Sql(sql);
            F8();
        }
    });
    // The two lists are joined, so an empty result means that neither titles nor cash rows were
    // written.
    EXPECT_EQ(ColunasDosTitulos("recno") + Caixa("recno"), QStringList());
}

// The activity becomes private while the page is open, with BRUNO and CARLA on it and ANA, who is
// posting, on neither side.
TEST_F(CondicoesDePagamento, PostsNothingOnceTheActivityIsPrivateToOthers) {
    Variaveis.TipoUsuarioAtivo = "USUARIO";
    NaAtividade([&] {
        EmTres();
        Sql("update atendcli set privado='T',atendente='BRUNO',responsavel='CARLA'");
        robo.Ok("agora é privada");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("recno"), QStringList());
}

// Titles refer to company, account and client by name, so a name that has changed since opening
// would leave them pointing at nothing or at somebody else.
TEST_F(CondicoesDePagamento, PostsNothingUnderANameChangedMeanwhile) {
    NaAtividade([&] {
        EmTres();
        robo.Ok("a empresa de").Ok("[CAIXA] não consta no cadastro").Ok("o nome [ACME] foi alterado");
        Sql("update empresa set descricao='SEDE' where descricao='MATRIZ'");
        F8();
        // The company gets its name back so that the next F8 can reach the check of the account.
        Sql("update empresa set descricao='MATRIZ' where descricao='SEDE'");
        Sql("update conta set clienteconta='COFRE' where clienteconta='CAIXA'");
        F8();
        // Somebody else bears the former name by now.
        Sql("update atendcli set cliente='APEX'");
        // The account is still missing here, yet the message is about the client, so the client's
        // name is checked before the account.
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("recno") + Caixa("recno"), QStringList());
}

// Follows one set of rows through the checks made at F7, while cells are typed and at F8, down to
// what is posted.
TEST_F(CondicoesDePagamento, ChecksTheRowsAsTheyAreTypedAndPosted) {
    DefineInterruptor("mudadiautil");
    const bool lancou = NaAtividade([&] {
        robo.Nao("data Inicial da Contagem está diferente do ano atual");
        // The year 2204 is a slip for 2024. Answering no must leave the list empty.
        Distribui({{"DataContagem", "15032204"}, {"P1", "15"}, {"P3", "30"}});
        robo.Nao("o último vencimento fica em 01/06/2032");
        // 3000 days after 15/03/2024 is 01/06/2032, far enough off to be asked about, though every
        // figure is valid by itself.
        Distribui({{"DataContagem", "15032024"}, {"P3", "3000"}});
        EXPECT_TRUE(Coluna("datavencimento").isEmpty());
        // 15 days from Friday 15/03 is Saturday 30/03, which moves to Monday 01/04 on yes. 30 days
        // is Sunday 14/04, which stays on no.
        robo.Sim("para um Sábado").Nao("para um Domingo");
        Distribui({{"P1", "15"}, {"P3", "30"}});
        EXPECT_EQ(Coluna("datavencimento"), (QStringList{"01/04/2024", "14/04/2024"}));
        // Off again, so that the dates typed from here on raise no questions about weekends.
        DefineInterruptor("mudadiautil", false);

        // One answer for each of the next three F8: reconciled without a payment date, the year
        // 2204, and a sum of 99 + 100 = 199, below the total of 200.
        robo.Ok("conciliado (Sim) tem que ter data de pagamento")
            .Nao("data de vencimento está diferente do ano atual")
            .Ok("é =199,00 e está menor");
        // The name typed here does not take: the title is posted for ACME.
        PreencheCelula(Grade(), "cliente", "OUTRO\n");
        PreencheCelula(Grade(), "conciliado", "sim\n");
        F8();
        PreencheCelula(Grade(), "valorprevisto", "99\n");
        PreencheCelula(Grade(), "datapagamento", "14032024\n");
        PreencheCelula(Grade(), "datavencimento", "01042204\n");
        F8();
        PreencheCelula(Grade(), "datavencimento", "01042024\n");
        F8();

        // Cash that is due is paid by itself, and keeps a discount given afterwards.
        Tecla(*form, Qt::Key_Insert);
        Digita(*form, "15032024\n1\n");
        PreencheCelula(Grade(), "formapagamento", "dinheiro\n");
        Clica(*form, "Salvar");
        // The first row counts as paid since it got a payment date. The new one of 1,00 is cash
        // due today and needs none typed.
        EXPECT_EQ(Coluna("valorreal"), (QStringList{"99,00", "", "1,00"}));
        Clica(*form, "Realizar");
        robo.Ok("de 0 a menos de 100");
        // A discount of 100 would leave nothing to pay and is refused; the range ends just short
        // of it.
        Digita(*form, "100\n\n");
        SalvaPng(*form, "condicoes-desconto");
        // 12,5% off 1,00 is 0,875, posted as 0,88. F8 must not put the automatic 1,00 back in its
        // place.
        Preenche(Controle("EdPagamentoDesconto"), "12,5\n\n");
        F8();
        EXPECT_FALSE(form->isVisible());
    });
    EXPECT_TRUE(lancou);
    // Paid rows are posted as tipo 4 and the open one as tipo 2.
    EXPECT_EQ(
        ColunasDosTitulos("right(documento,3),tipo,cliente,valorprevisto,datapagamento,valorreal,conciliado"),
        (QStringList{"F01|4|ACME|99|14/03/2024|99|SIM", "F02|2|ACME|100|||NÃO", "F03|4|ACME|1|15/03/2024|0,88|NÃO"}));
}

// Enter on the question must mean no. The rows stay after it, and only an explicit yes closes the
// page, with nothing posted.
TEST_F(CondicoesDePagamento, AnEnterTooManyPostsNoTermsThatAreGivenUp) {
    const bool lancou = NaAtividade([&] {
        EmTres();
        robo.Janela("Responda-me", [](QWidget& pergunta) { Tecla(pergunta, Qt::Key_Return); });
        Tecla(*form, Qt::Key_Escape);
        EXPECT_EQ(Coluna("valorprevisto"), (QStringList{"66,67", "66,67", "66,66"}));
        robo.Sim("abandona as parcelas");
        Tecla(*form, Qt::Key_Escape);
        EXPECT_FALSE(form->isVisible());
    });
    EXPECT_FALSE(lancou);
    EXPECT_EQ(ColunasDosTitulos("recno"), QStringList());
}

// The limit is the total with its interest, not the bare 200. Restoring the first value therefore
// posts without a question, although the rows include interest.
TEST_F(CondicoesDePagamento, AsksBeforeItBillsMoreThanTheTotalAndItsInterest) {
    EXPECT_TRUE(NaAtividade([&] {
        Distribui({{"EdQtdeParcelas", "2"}, {"EdFrequencia", "30"}, {"juros", "1"}});
        const QStringList comJuros = Coluna("valorprevisto");
        robo.Nao("as parcelas somam");
        PreencheCelula(Grade(), "valorprevisto", "150\n");
        F8();
        EXPECT_EQ(ColunasDosTitulos("recno"), QStringList());
        PreencheCelula(Grade(), "valorprevisto", comJuros.at(0) + '\n');
        F8();
    }));
    EXPECT_EQ(ColunasDosTitulos("recno").size(), 2);
}

// A payment date after today is doubtful even when it equals the due date, so both 20/04 and 14/04
// are asked about. After a no the cursor is back on the date to be corrected.
TEST_F(CondicoesDePagamento, AsksBeforeAnInstalmentIsPaidOnADayToCome) {
    NaAtividade([&] {
        EmTres();
        const QString vencimento = Coluna("datavencimento").at(0);
        for (const QString& dia : {QString("20042024"), QString(vencimento).remove('/')}) {
            robo.Nao("Alerta\nANA, a Data do Pagamento está maior que a data de hoje");
            PreencheCelula(Grade(), "datapagamento", dia + '\n');
            Clica(*form, "Salvar");
            EXPECT_TRUE(Grade()->NaColuna("datapagamento")) << dia.toStdString();
        }
        // The command means the due date.
        Clica(*form, "Realizar");
        // Two plain Enters accept what Realizar proposes, which is the due date of 14/04, with no
        // question about it.
        Digita(*form, "\n\n");
        EXPECT_EQ(Coluna("datapagamento").at(0), vencimento);
    });
}

// Without days the whole 200 is due today, and being cash it is proposed as paid. When the value
// is cut to 80, the paid value must follow, and the remaining 120 becomes an open title.
TEST_F(CondicoesDePagamento, ADownPaymentInCashIsWhatWasTypedAndNotTheWholeThatWasProposed) {
    NaAtividade([&] {
        Distribui({{"CbFormaParcela", "DINHEIRO"}});
        ASSERT_EQ(Coluna("valorreal"), QStringList{"200,00"});
        PreencheCelula(Grade(), "valorprevisto", "80\n");
        Clica(*form, "Salvar");
        Tecla(*form, Qt::Key_Insert);
        Digita(*form, "15042024\n120\n");
        PreencheCelula(Grade(), "formapagamento", "boleto\n");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("tipo,valorprevisto,valorreal"), (QStringList{"4|80|80", "2|120|"}));
    EXPECT_EQ(ColunasDosTitulos("distinct clienteconta,custoprincipal,custosecundario"),
              QStringList{"CAIXA|VENDAS|SERVICOS PRESTADOS"});
}

// With the control above emptied, a row added by hand has no centre to take over and F8 refuses
// it.
TEST_F(CondicoesDePagamento, AnInstalmentWithoutAPlanNeedsAResultCentreToo) {
    NaAtividade([&] {
        DefineTextoDoControle(Controle("CbPrincipal"), "");
        Tecla(*form, Qt::Key_Insert);
        Digita(*form, "15042024\n200\n");
        robo.Ok("centro de resultado não pode ficar em branco");
        F8();
        robo.Janela("Centro de Resultados", [](QWidget& janela) { Digita(janela, "VENDAS\n"); });
        // The refusal has left the cursor in the column that lacks a value, so F3 opens the lookup
        // for that one.
        Tecla(*form, Qt::Key_F3);
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,custoprincipal"), QStringList{"200|VENDAS"});
}

TEST_F(CondicoesDePagamento, AnInstalmentBegunBeforeTheTermsWereChosenTakesThem) {
    const std::pair<const char*, const char*> termos[] = {
        {"CbPrincipal", "VENDAS"}, {"CbSecundario", "SERVICOS PRESTADOS"}, {"CbFormaParcela", "BOLETO"}};
    NaAtividade([&] {
        // Trabalha has already typed two of these terms, so they are blanked first to let both
        // rows begin without them.
        for (const auto& [nome, texto] : termos) DefineTextoDoControle(Controle(nome), "");
        for (const char* parcela : {"15042024\n120\n", "15052024\n80\n"}) {
            Tecla(*form, Qt::Key_Insert);
            Digita(*form, parcela);
        }
        // The rows exist by now, yet still have nothing of their own in these columns, so the
        // later choice has to reach them.
        for (const auto& [nome, texto] : termos) DefineTextoDoControle(Controle(nome), texto);
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,custoprincipal,custosecundario,formapagamento"),
              (QStringList{"120|VENDAS|SERVICOS PRESTADOS|BOLETO", "80|VENDAS|SERVICOS PRESTADOS|BOLETO"}));
}

/// What was typed into an instalment stays, and so does what stood above when each was added.
TEST_F(CondicoesDePagamento, TermsChangedAfterAnInstalmentWasAddedReachWhatWasNotTypedInIt) {
    Sql("insert into conta (clienteconta,ativa,tipo) values ('BANCO','S','C'),('CARTOES','S','C')");
    Sql("update formapag set clienteconta='CARTOES' where descricao='VISA'");
    // With this switch VISA brings its own account, CARTOES, which must not stick to the second
    // row once its form has changed.
    DefineInterruptor("contacorrenteviculada");
    const auto inclui = [&](const char* parcela) {
        Tecla(*form, Qt::Key_Insert);
        Digita(*form, parcela);
        Clica(*form, "Salvar");
    };
    NaAtividade(
        [&] {
            DefineTextoDoControle(Controle("CbConta"), "CAIXA");
            DefineTextoDoControle(Controle("CbFormaParcela"), "CHEQUE");
            inclui("15042024\n50\n");
            DefineTextoDoControle(Controle("CbFormaParcela"), "VISA");
            inclui("15052024\n70\n");
            inclui("15062024\n80\n");
            PreencheCelula(Grade(), "formapagamento", "dinheiro\n");
            // These changes come after the last row was added. They reach the account and the
            // chart account of all three rows, as nobody typed those.
            DefineTextoDoControle(Controle("CbConta"), "BANCO");
            DefineTextoDoControle(Controle("CbFormaParcela"), "BOLETO");
            DefineTextoDoControle(Controle("CbSecundario"), "");
            F8();
        },
        "");
    // The first keeps CHEQUE, since the form above had already changed when the next row was
    // added. The second was added under the last form and follows it to BOLETO. The third keeps
    // the DINHEIRO typed into it.
    EXPECT_EQ(ColunasDosTitulos("formapagamento,clienteconta,custoprincipal,custosecundario"),
              (QStringList{"CHEQUE|BANCO|VENDAS|", "BOLETO|BANCO|VENDAS|", "DINHEIRO|BANCO|VENDAS|"}));
}

// An unknown form would not be recognised as cash, so the 200 due today would be posted as open.
// F8 stops on that cell, and the correction is typed straight into it.
TEST_F(CondicoesDePagamento, AMistypedPaymentFormIsRefusedSinceItsCashWouldStayOwed) {
    NaAtividade([&] {
        Distribui({{"CbFormaParcela", "CHEQUE"}});
        robo.Ok("forma de pagamento não cadastrada");
        PreencheCelula(Grade(), "formapagamento", "dineiro\n");
        F8();
        EXPECT_TRUE(Grade()->NaColuna("formapagamento"));
        Digita(*form, "dinheiro\n");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("formapagamento,valorreal"), QStringList{"DINHEIRO|200"});
}

// A row added by hand takes over BOLETO from the page but not DINHEIRO. Otherwise 50 due today
// would count as paid without anyone having said so.
TEST_F(CondicoesDePagamento, AnInstalmentAddedByHandIsPaidLikeTheOthersButNotForBeingCash) {
    for (const auto& [daPagina, aIncluida] : {std::pair{"BOLETO", "BOLETO|"}, {"DINHEIRO", "|"}}) {
        NaAtividade([&, forma = daPagina] {
            Distribui({{"P1", "30"}, {"CbFormaParcela", forma}});
            PreencheCelula(Grade(), "valorprevisto", "150\n");
            Tecla(*form, Qt::Key_Insert);
            Digita(*form, "15032024\n50\n");
            F8();
        });
        EXPECT_EQ(ColunasDosTitulos("formapagamento,valorreal"), (QStringList{QString(daPagina) + "|", aIncluida}));
        // Clears the titles, or the next round would be refused because the activity already has
        // payments.
        Sql("delete from recpag");
    }
}

// The row starts as cash due today and therefore as paid. Once its form or its due date changes,
// that is no longer certain, so both changes are tried with both answers.
TEST_F(CondicoesDePagamento, AsksWhetherWhatWasToBeCashIsPaidOnceItIsASlipOrDueLater) {
    const std::pair<const char*, const char*> mudancas[] = {{"formapagamento", "boleto\n"},
                                                            {"datavencimento", "15042024\n"}};
    for (const auto& [campo, texto] : mudancas) {
        for (const bool paga : {true, false}) {
            NaAtividade([&] {
                Distribui({{"CbFormaParcela", "DINHEIRO"}});
                // Not before a mistyped year is put right, which would ask it again.
                robo.Nao("vencimento está diferente do ano atual");
                PreencheCelula(Grade(), "datavencimento", "15042204\n");
                Clica(*form, "Salvar");
                PreencheCelula(Grade(), "datavencimento", "15032024\n");
                // Queued ahead of the edit that raises it. Yes keeps the 200 as paid, tipo 4; no
                // leaves an open title, tipo 2.
                paga ? robo.Sim("Ela já foi paga") : robo.Nao("Ela já foi paga");
                PreencheCelula(Grade(), campo, texto);
                F8();
            });
            EXPECT_EQ(ColunasDosTitulos("tipo,valorreal"), QStringList{paga ? "4|200" : "2|"}) << campo;
            Sql("delete from recpag");
        }
    }
}

// Realizar marks the instalment of 14/04 as paid on its due date with 10% off, which is 180. The
// due date is then cleared, moved and set to today; the payment day has to follow it while the
// discounted value stays.
TEST_F(CondicoesDePagamento, OneGivenAsPaidAheadIsPaidTodayOnceItIsDueToday) {
    NaAtividade([&] {
        Distribui({{"P1", "30"}});
        Clica(*form, "Realizar");
        Digita(*form, "10\n\n");
        for (const char* data : {"\n", "16042024\n", "15032024\n"}) PreencheCelula(Grade(), "datavencimento", data);
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("datapagamento,valorreal"), QStringList{"15/03/2024|180"});
}

// The second round accepts what is proposed with plain Enters. Were the 10% carried over, the
// second row would be paid with 90 instead of 100.
TEST_F(CondicoesDePagamento, TheDiscountOfOneInstalmentIsNotProposedForTheNext) {
    NaAtividade([&] {
        Distribui({{"EdQtdeParcelas", "2"}, {"EdFrequencia", "30"}});
        for (const char* desconto : {"10\n\n", "\n\n"}) {
            Clica(*form, "Realizar");
            Digita(*form, desconto);
            Tecla(*form, Qt::Key_Down);
        }
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal"), (QStringList{"100|90", "100|100"}));
}

// A value typed as paid is kept through later edits, and each time it differs from the instalment
// the user is asked whether that is meant.
TEST_F(CondicoesDePagamento, AsksBeforeTheRestOfAnInstalmentPaidInPartIsGivenUp) {
    NaAtividade([&] {
        EmTres();
        robo.Ok("Valor Pago sem Data Pagamento");
        PreencheCelula(Grade(), "valorreal", "30\n");
        F8();
        // What was typed stays, now that its day follows, and when that is corrected.
        for (const char* dia : {"14032024\n", "15032024\n"}) {
            PreencheCelula(Grade(), "datapagamento", dia);
            robo.Nao("Para cobrar o que falta");
            F8();
            // After a no the cursor stands on the paid value, not on the date typed last.
            EXPECT_TRUE(Grade()->NaColuna("valorreal"));
        }
        PreencheCelula(Grade(), "valorreal", "300\n");
        robo.Nao("foram pagos R$ 300,00. Confirma ?");
        F8();
        // Back to 30, so that the loop below asks about a part payment again, each time with the
        // instalment's current value.
        PreencheCelula(Grade(), "valorreal", "30\n");
        // And when the instalment's own value is corrected, now or later.
        for (const char* valor : {"80", "90"}) {
            PreencheCelula(Grade(), "valorprevisto", QString(valor) + '\n');
            robo.Sim(QString("da parcela de R$ %1,00 foram pagos R$ 30,00").arg(valor));
            Clica(*form, "Salvar");
        }
        // 90 + 66,67 + 66,66 is 223,33, above the total of 200, so this second question follows
        // from the raised first instalment.
        robo.Sim("as parcelas somam 223,33");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("valorreal"), (QStringList{"30", "", ""}));
}

// The firm has renamed DINHEIRO. The entry in renome ties the new name to the old one, and the
// comparison ignores case even in the accented letter.
TEST_F(CondicoesDePagamento, CashThatIsDueIsPaidByItselfUnderWhateverNameTheFirmGaveIt) {
    Sql("update formapag set descricao='Espécie' where descricao='DINHEIRO'");
    Sql("insert into renome (campo,antigo,novo,momento) values ('formapagamento','DINHEIRO','Espécie',now())");
    const auto paga = [](const char* forma) {
        const TParcelaAPagar parcela{.DataVencimento = HojeDoTeste, .ValorPrevisto = 10, .FormaPagamento = forma};
        return ConfereParcela(parcela, {}, HojeDoTeste).Paga();
    };
    EXPECT_TRUE(paga("ESPÉCIE"));
    EXPECT_FALSE(paga("CHEQUE"));
}

// The question comes before the page, so the call is made directly, and a no counts as not posted.
TEST_F(CondicoesDePagamento, AsksBeforeAClosedCompanyGetsTitlesThatNobodyWouldSee) {
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    Sql("update atendcli set empresa='FILIAL'");
    robo.Nao("[FILIAL], que cobra ou paga [AT-00000001/a0], está inativa");
    EXPECT_FALSE(LancaPagamentoDeAtividade({"atendcli", Atividade, "SETOR", "ACME", "BRUNO", "CAIXA"}));
}

// ABEL sorts before ACME. A lookup that opened on its first line rather than on the row's own
// value would put him in on a plain Enter.
TEST_F(CondicoesDePagamento, ALookupLeftWithEnterKeepsWhatTheInstalmentHas) {
    Sql("insert into cliente (fantasia) values ('ABEL')");
    NaAtividade([&] {
        Distribui({{"EdQtdeParcelas", "1"}, {"EdFrequencia", "30"}, {"CbFormaParcela", "CHEQUE"}});
        Foco(Grade());
        for (const char* campo : {"cliente", "formapagamento", "custoprincipal", "custosecundario"}) {
            const QString tem = Coluna(campo)[0];
            Grade()->SelecionaColuna(campo);
            robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) { Digita(janela, "\n"); });
            Tecla(*form, Qt::Key_F3);
            EXPECT_EQ(Coluna(campo)[0], tem);
        }
    });
}

// The first row is paid 14 days back and the second today. The check has to look at each row, and
// with nobody able to release it nothing is posted.
TEST_F(CondicoesDePagamento, APaymentOfLongAgoIsNotMadeWithoutItsRight) {
    DefineDireito("cprpagamentoretroativoreceber", false);
    NaAtividade([&] {
        EmTres();
        PreencheCelula(Grade(), "datapagamento", "01032024\n");
        // One of today beside it does not hide it.
        Tecla(*form, Qt::Key_Down);
        PreencheCelula(Grade(), "datapagamento", "15032024\n");
        EXPECT_EQ(Coluna("datapagamento"), (QStringList{"01/03/2024", "15/03/2024", ""}));
        robo.Ok("nenhum usuário tem direito a liberar [Data Retroativa]");
        F8();
    });
    EXPECT_EQ(Valor("select count(*) from recpag"), "0");
}

// 0,30 is only 30 cents for 40 rows, so some must come out as zero. The whole plan is dropped, not
// only its empty rows.
TEST_F(CondicoesDePagamento, APlanWithAnEmptyInstalmentLeavesNoRowToPost) {
    Sql("update atendcli set total=0.3");
    NaAtividade([&] {
        robo.Ok("o valor previsto não pode ficar zerado");
        Distribui({{"EdQtdeParcelas", "40"}, {"EdFrequencia", "1"}});
        EXPECT_EQ(Coluna("valorprevisto"), QStringList());
    });
}

// 200 with 3% interest is 206, or 103 for each row. The fee is 3% of that gross 103, which is
// 3,09, leaving 99,91. A row turned into a cheque goes back to 103, where taking the fee off the
// net again would show as a smaller value.
TEST_F(CondicoesDePagamento, TheCardFeeComesFromTheGrossValueAndIsTakenOffOnce) {
    // With this set, each card's fee gets a title of its own, seen below as tipo 3.
    Sql("update configferrolimbado set cartaoprincipal='DESPESAS'");
    DefineInterruptor("atualizarformapagcliente");
    Sql("update cliente set atualizado='2024-03-01'");
    NaAtividade([&] {
        // Interest of 30% is asked about as a likely slip. After the no, the second call changes
        // the interest only and the days stay typed.
        robo.Nao("confirma os juros de 30% ?");
        Distribui({{"P1", "30"}, {"P2", "30"}, {"juros", "30"}, {"CbFormaParcela", "VISA"}});
        Distribui({{"juros", "3"}});
        EXPECT_EQ(TextoDe("Total"), "206,00");
        PreencheCelula(Grade(), "formapagamento", "cheque\n");
        F8();
    });
    // An exchange takes it along, but no correction of the other end back.
    EXPECT_EQ(Valor("select concat(formapagamento,atualizado) from cliente where empresa='MATRIZ'"),
              "VISA2024-03-01 00:00:01");
    NoPedido("VN-1", [&] {
        Tecla(*form, Qt::Key_F4);
        Distribui({{"NomeCartaoPre", "VISA"}, {"CartaoP1", "30"}});
        SalvaPng(*form, "condicoes-cartao");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("right(documento,5),tipo,formapagamento,valorprevisto,valororiginal,valorcomtaxa"),
              (QStringList{"0-F01|2|CHEQUE|103|103|", "0-F02|2|VISA|99,91|103|103", "0-F02|3|VISA|3,09|3,09|",
                           "1-F01|2|VISA|97|97|100", "1-F01|3|VISA|3|3|"}));
    EXPECT_EQ(Caixa("valor"), (QStringList{"103", "103", "97"}));

    // A discount given on the spot is off what the card pays too.
    NoPedido("VN-2", [&] {
        // 10% is taken from the net 97, giving 87,30, and not from the gross 100.
        Distribui({{"P1", "30"}, {"CbFormaParcela", "VISA"}});
        Clica(*form, "Realizar");
        Digita(*form, "10\n\n");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("valorprevisto,valorreal", "documento='VN-2-F01' and tipo='4'"),
              QStringList{"97|87,3"});
}

// VISA exists once for each company, with a fee of 0 in FILIAL and 5 in MATRIZ. MATRIZ bills, so
// 200 becomes 190 on the account CARTOES, and of the two ACME only the one in MATRIZ gets the new
// form.
TEST_F(CondicoesDePagamento, ACardsFeeAndAccountAreThoseOfTheTitlesCompany) {
    Sql("insert into conta (clienteconta,ativa,tipo) values ('CARTOES','S','C')");
    Sql("update formapag set empresa='FILIAL',administracao=0 where descricao='VISA'");
    Sql("insert into formapag (descricao,empresa,administracao,clienteconta) values ('VISA','MATRIZ',5,'CARTOES')");
    Sql("update cliente set empresa='FILIAL' where fantasia='ACME'");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','MATRIZ')");
    DefineInterruptor("contacorrenteviculada");
    DefineInterruptor("atualizarformapagcliente");
    NaAtividade([&] {
        Distribui({{"P1", "30"}, {"CbFormaParcela", "VISA"}});
        F8();
    });
    EXPECT_EQ(Valor("select group_concat(empresa) from cliente where formapagamento='VISA'"), "MATRIZ");
    EXPECT_EQ(ColunasDosTitulos("empresa,valorprevisto,valorcomtaxa,clienteconta"),
              QStringList{"MATRIZ|190|200|CARTOES"});
    // The receipt is made out for the gross 200 that the client pays, not for the 190 that
    // arrives.
    EXPECT_EQ(MontaRecibo(LeTitulos({1}), HojeDoTeste).Principal(), 200);
}

// Only the first row is changed to BOLETO. It must return to the page's CAIXA, while the second
// keeps the card's account.
TEST_F(CondicoesDePagamento, WhatIsNotPaidByCardAfterAllLeavesTheAccountOfTheCard) {
    Sql("insert into conta (clienteconta,ativa,tipo) values ('CARTOES','S','C')");
    Sql("update formapag set clienteconta='CARTOES' where descricao='VISA'");
    DefineInterruptor("contacorrenteviculada");
    NaAtividade([&] {
        Distribui({{"EdQtdeParcelas", "2"}, {"EdFrequencia", "30"}, {"CbFormaParcela", "VISA"}});
        PreencheCelula(Grade(), "formapagamento", "boleto\n");
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("formapagamento,clienteconta"), (QStringList{"BOLETO|CAIXA", "VISA|CARTOES"}));
}

// The number of instalments above is changed without F7, so the list no longer matches it. F8
// asks, and a no keeps the three old rows until F7 makes two.
TEST_F(CondicoesDePagamento, AsksBeforeTheRowsOfEarlierTermsArePosted) {
    NaAtividade([&] {
        EmTres();
        DefineTextoDoControle(Controle("EdQtdeParcelas"), "2");
        robo.Nao("as parcelas são as de antes");
        F8();
        EXPECT_EQ(Coluna("valorprevisto").size(), 3);
        Tecla(*form, Qt::Key_F7);
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("valorprevisto"), (QStringList{"100", "100"}));
}

/// F7 is beside F8, and what it proposes again comes to the total too.
TEST_F(CondicoesDePagamento, AsksBeforeAnInstalmentCorrectedByHandIsDistributedAnew) {
    NaAtividade([&] {
        EmTres();
        // Nothing has been typed in the list yet, so distributing again goes through without a
        // question.
        Tecla(*form, Qt::Key_F7);
        PreencheCelula(Grade(), "datavencimento", "01042024\n");
        for (const Qt::Key vizinha : {Qt::Key_F7, Qt::Key_F3}) {
            robo.Nao("digitadas na lista");
            Tecla(*form, vizinha);
        }
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("datavencimento").value(0), "01/04/2024");
}

// One card sale of 100 is posted as three linked titles: 97 open from the card, 100 received from
// the client today and a fee of 3. The received window counts it at 0,00, and one deletion removes
// all three.
TEST_F(CondicoesDePagamento, ACardsFeeAndFullValueGoWithTheirTitle) {
    Sql("update configferrolimbado set cartaoprincipal='DESPESAS'");
    DefineInterruptor("vidaclientebaixacartaovalorcheio");
    NoPedido("VN-1", [&] {
        Tecla(*form, Qt::Key_F4);
        Distribui({{"NomeCartaoPre", "VISA"}, {"CartaoP1", "30"}});
        F8();
    });
    EXPECT_EQ(ColunasDosTitulos("tipo,valorprevisto,datapagamento,tipolancamento"),
              (QStringList{"2|97||NORMAL", "4|100|15/03/2024|DISTRIBUIDOR", "3|3|14/04/2024|DISTRIBUIDO"}));
    EXPECT_EQ(Abre(TTipoTitulo::Recebido).windowTitle(), "Contas Recebidas => 1 Eventos ( R$ 0,00 )");
    EXPECT_EQ(TitulosNegociaveis("ACME", "MATRIZ", HojeDoTeste).at(0).Valor, 100) << "the card did not pay";
    Clica(Abre(), "Excluir");
    EXPECT_EQ(ColunasDosTitulos("recno"), QStringList());
}

// Reads the last line of the year's statement after each sale. 100 by VISA must add 97: counting
// the fee both in the reduced title and as an expense would give 94.
TEST_F(CondicoesDePagamento, TheStatementCountsACardsFeeOnce) {
    Sql("update configferrolimbado set cartaoprincipal='DESPESAS'");
    const auto saldo = [] {
        return CalculaDre({{2024, 1, 1}, {2024, 12, 31}, {"MATRIZ"}, {"MATRIZ"}}, HojeDoTeste).Linhas.back().Total();
    };
    NoPedido("VN-1", [&] {
        Tecla(*form, Qt::Key_F4);
        Distribui({{"NomeCartaoPre", "VISA"}, {"CartaoP1", "30"}});
        F8();
    });
    EXPECT_EQ(saldo(), 97);

    // A down payment keeps its whole value.
    NoPedido("VN-2", [&] {
        Tecla(*form, Qt::Key_F4);
        Distribui({{"ValorEntradaCartao", "50"},
                   {"CartaoPreEntrada", "VISA"},
                   {"DataEntradaCartao", "15032024"},
                   {"NomeCartaoPre", "VISA"},
                   {"NumeroCartaoPre", "1234 12/30"},
                   {"CartaoP1", "30"}});
        F8();
    });
    // The second sale, half down and half in 30 days, adds 97 as well.
    EXPECT_EQ(saldo(), 194);

    // What an older version posted counts as it did there.
    VinculaPelosTextos();
    EXPECT_EQ(saldo(), 189.5_rs);
}

// The kind of document decides the title: OS-1 is posted as 4, OR-1 as 0 and CP-1 as 3, all paid
// by the same cheque. Only OS-1 gets a cash row. A supplier's document for a client, or the
// reverse, is refused because the name is sought in the other register.
TEST_F(CondicoesDePagamento, OnlyReceivablesGetCashRows) {
    const auto aVista = [&] {
        Distribui({{"CbForma", "CHEQUE"}, {"ChequeBanco", "12 ITAU"}});
        F8();
    };
    NoPedido("OS-1", aVista);
    NoPedido("OR-1", aVista);
    NoPedido("CP-1", aVista, "2", "FORNEC");
    NoPedido(
        "CP-2", [&] { robo.Ok("O Fornecedor [ACME] não foi encontrado"), aVista(); }, "2");
    NoPedido(
        "OS-2", [&] { robo.Ok("O Cliente [FORNEC] não foi encontrado"), aVista(); }, "1", "FORNEC");
    EXPECT_EQ(ColunasDosTitulos("documento,tipo,valorreal,numerodocumento"),
              (QStringList{"OS-1-F01|4|100|12 ITAU", "OR-1-F01|0|100|12 ITAU", "CP-1-F01|3|100|12 ITAU"}));
    EXPECT_EQ(Caixa("documento"), QStringList{"OS-1-F01"});
}

// Only the open title of 50 makes up the balance; neither NF1 nor the 100 already received counts.
// Putting the sale of 100 on the account brings it to 150.
TEST_F(CondicoesDePagamento, TheRunningAccountGrowsByTheAmountAlone) {
    Lanca({.Documento = "C.CLIENTE", .ValorPrevisto = 50});
    Lanca({.Documento = "NF1"});
    Lanca({.Tipo = TTipoTitulo::Recebido, .Documento = "C.CLIENTE", .DataPagamento = HojeDoTeste, .ValorReal = 100});
    NoPedido("VN-1", [&] {
        Tecla(*form, Qt::Key_F5);
        EXPECT_EQ(TextoDe("CCSaldo"), "50,00");
        Distribui({{"CbFormaCc", "DINHEIRO"}});
        SalvaPng(*form, "condicoes-conta");
        F8();
    });
    EXPECT_EQ(SaldoDaContaCliente("ACME", "MATRIZ"), 150);
    DefineDireito("aeivercliente", false);
    NoPedido("VN-2", [&] {
        Tecla(*form, Qt::Key_F5);
        EXPECT_EQ(TextoDe("CCSaldo") + TextoDe("CCCredito"), "") << "to whoever may see only clients' names";
    });
    EXPECT_EQ(ColunasDosTitulos("datapagamento", "recno=4") + Caixa("documento,valor"),
              (QStringList{"", "C.CLIENTE|100"}));
}

TEST_F(CondicoesDePagamento, ADiscountIsWrittenAtOnceAndNeedsAReleaseAboveTheMaximum) {
    Configuracoes.DescontoMaximo = 10;
    Variaveis.TipoUsuarioAtivo = "USUARIO";
    Sql("update vendedor set tipousuario='USUARIO' where apelido='ANA'");
    // Somebody of another user type is registered, so that the release window can open for ANA,
    // who may not exceed the 10% herself.
    Sql("insert into vendedor (apelido,nome,tipousuario) values ('CHEFE','CHEFE','SUPERVISOR')");
    const auto desconta = [&](const char* edit, const char* texto) {
        // Returns total, discount and percentage after F7, to show that all three are brought into
        // line whichever edit was typed.
        Preenche(Controle(edit), texto);
        Tecla(*form, Qt::Key_F7);
        return TextoDe("ValorTotal") + '|' + TextoDe("DbDesconto") + '|' + TextoDe("DescontoPercentual");
    };
    NoPedido("OS-1", [&] {
        EXPECT_EQ(desconta("DbDesconto", "8"), "92,00|8,00|8,00");
        // The discount replaces the earlier 8 and is taken from the original 100; taken from 92 it
        // would leave 82.
        EXPECT_EQ(desconta("DbDesconto", "10"), "90,00|10,00|10,00");
        for (const char* edit : {"DbDesconto", "DescontoPercentual"}) {
            robo.Ok("superior ao máximo").Janela("Liberação de Desconto", [](QWidget&) {});
            EXPECT_EQ(desconta(edit, "15"), "90,00|10,00|10,00");
        }
    });
    // Read without an F8: for these documents F7 alone has written the new total and discount.
    EXPECT_EQ(Valor("select concat(total,'|',descontototal) from pedidos"), "90|10");

    NaAtividade([&] {
        // For an activity a 15 in the percentage is asked about, and a no leaves the total
        // untouched.
        robo.Nao("15,00% do valor");
        EXPECT_EQ(desconta("DescontoPercentual", "15"), "200,00|0,00|0,00") << "the days of an instalment";
        robo.Sim("15,00% do valor");
        EXPECT_EQ(desconta("DescontoPercentual", "15"), "170,00|30,00|15,00");
        // A discount equal to the total leaves nothing to charge, so the earlier 30 stays.
        robo.Ok("menor que o valor total");
        EXPECT_EQ(desconta("DbDesconto", "200"), "170,00|30,00|15,00");
        EXPECT_EQ(Coluna("valorprevisto"), QStringList{"170,00"});
        Preenche(Controle("DbDesconto"), "\b\n");
        EXPECT_EQ(Coluna("valorprevisto"), QStringList()) << "rows of the earlier total";
    });
    // Unlike the document above, the activity keeps its total in the table when the page is left
    // without posting.
    EXPECT_EQ(Valor("select total from atendcli"), "200");
}

// The limit is that of the ACME in MATRIZ, 300, not the 9000 of its namesake. An open slip leaves
// 200 of it, and 200 of new instalments is refused because the open sum must be below that.
TEST_F(CondicoesDePagamento, WhatIsOpenMustStayBelowTheAvailableCredit) {
    Sql("update cliente set empresa='FILIAL',limitecredito=9000");
    Sql("insert into cliente (fantasia,empresa,limitecredito,formapagamento) values ('ACME','MATRIZ',300,'BOLETO')");
    Sql("update formapag set debitarlimitecreditocliente='S'");
    Lanca({.FormaPagamento = "BOLETO"});
    NaAtividade([&] {
        EmTres();
        robo.Ok("[200,00] estoura o limite de crédito disponível [200,00]").Janela("Libera Limite", [](QWidget&) {});
        F8();
        EXPECT_EQ(Caixa("valor"), QStringList());
        // With the first instalment paid, only 133,33 stays open, which fits into the 200.
        PreencheCelula(Grade(), "datapagamento", "15032024\n");
        F8();
    });
    EXPECT_EQ(Caixa("valor").size(), 3);
}

// The clock passes midnight while the page is open. The first F7 tells that the dates were of the
// day before and moves both to 16/03; the second has no message queued and simply distributes.
TEST_F(CondicoesDePagamento, LeftOpenOvernightItCountsFromTheNewDay) {
    NaAtividade([&] {
        FixaRelogio(HojeDoTeste + 1);
        robo.Ok("eram de 15/03/2024");
        EmTres();
        EXPECT_EQ(TextoDe("DataEmissao") + ' ' + TextoDe("DataContagem"), "16/03/2024 16/03/2024");
        EmTres();
        EXPECT_EQ(Coluna("datavencimento").size(), 3);
    });
}

}  // namespace
}  // namespace torvic
