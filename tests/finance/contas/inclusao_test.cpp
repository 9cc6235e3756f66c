/*
 * Follows a title from Insert to its stored row: the defaults proposed, the account that goes with
 * its company, the numbers and dates given on saving, and the questions that guard against a slip
 * of the hand. Settings and accounts are written to the database before the form is opened, since
 * the new title draws on them. Some tests assign fields through RecPag, others type through the
 * grid, because where the cursor stands is part of what they check. The answers for robo are
 * queued before the keys that raise the dialogs.
 */
#include "common/titulos/fatos.h"
#include "finance/contas/dados/exclusao.h"
#include "finance/contas/edicao.h"
#include "finance/lancamentos/clones.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(Edicao, ANewTitleGetsItsDefaultsNumberIdAndLogRow) {
    DefineInterruptor("NumeracaoAutomatica");
    // The largest id is in the history, while recpag is empty. The new title must get 56, or it
    // would share an id with a title that was archived.
    Sql("insert into hstconta (id_recpag) values (55)");
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
    Sql("update configferrolimbado set ContaClienteDefaultR='CAIXA',HistoricoDefaultR='Mensalidade',"
        "CustoPrincipalDefaultR='RECEITAS'");
    // Stands in for the window in which a client is looked up, so F3 below comes back with ACME at
    // once.
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    TCprContas& form = Abre();

    Tecla(form, Qt::Key_Insert);
    // Insert leaves the cursor in the company's column. Return accepts the company and goes on to
    // the client, where F3 looks one up.
    Tecla(form, Qt::Key_Return);
    Tecla(form, Qt::Key_F3);
    Digita(form, "datavencimento", "20032024");
    Digita(form, "valorprevisto", "100");
    Tecla(form, Qt::ALT | Qt::Key_S);

    // The due date typed is not today's, so 2024-03-20 as competence shows that it follows the due
    // date. concat_ws leaves out nulls but keeps empty strings: the gap between RECEITAS and
    // Mensalidade means that the secondary centre was stored empty, not null.
    EXPECT_EQ(
        Valor("select concat_ws('|',documento,cliente,tipo,conciliado,valororiginal,datacompetencia,id_recpag,"
              "clienteconta,custoprincipal,custosecundario,convert(historico using latin1),operador) from recpag"),
        QString("DC-00000001/a0|ACME|2|NÃO|100.0000|2024-03-20|56|CAIXA|RECEITAS||Mensalidade|ANA"));
    EXPECT_EQ(LinhasDoLog("Inclusão de Financeiro").size(), 1);
    EXPECT_EQ(form.windowTitle(), "Contas a Receber => 1 Eventos ( R$ 100,00 )");
    EXPECT_EQ(form.Status()->Estado(), "Gravado");
}

TEST_F(Edicao, AHistoryThatRepeatsTheCentreOrTheChartAccountFollowsItUntilItIsTyped) {
    for (const auto& [padrao, campo] : {std::pair{"PRINCIPAL", "custoprincipal"}, {"SECUNDARIO", "custosecundario"}}) {
        // PRINCIPAL and SECUNDARIO are no texts to be copied here: they make the history repeat
        // the field of that name.
        Sql({"update configferrolimbado set HistoricoDefaultR=?", padrao});
        TCprContas& form = Abre();
        Tecla(form, Qt::Key_Insert);
        const TCampo& historico = form.RecPag()["historico"];
        // Two values one after the other, because following once is not enough: after VENDAS has
        // been copied, the history must still count as not typed and take OFICINA.
        for (const char* nome : {"VENDAS", "OFICINA"}) {
            form.RecPag()[campo] = nome;
            EXPECT_EQ(historico.Texto(), nome);
        }
        // From here on the history is the user's own text, and a later change of the centre must
        // leave it alone.
        form.RecPag()["historico"] = "Conserto";
        form.RecPag()[campo] = "VENDAS";
        EXPECT_EQ(historico.Texto(), "Conserto");
    }
}

TEST_F(Edicao, AStoredHistoryFollowsTheCentreThatItRepeatsUnlessItMayOnlyBeAddedTo) {
    Sql("update configferrolimbado set HistoricoDefaultR='PRINCIPAL'");
    for (const bool soAcrescenta : {false, true}) {
        DefineInterruptor("financeirohistoricoincremental", soAcrescenta);
        // Each case is a stored history and what it becomes. VENDAS equals the stored centre and
        // so goes along to ALUGUEL; Conserto and an empty history repeat nothing and stay. With
        // soAcrescenta on, all three stay as they were.
        for (const auto& [historico, depois] : {std::pair{"VENDAS", "ALUGUEL"}, {"Conserto", "Conserto"}, {"", ""}}) {
            Sql("delete from recpag where recno>0");
            Lanca({.CustoPrincipal = "VENDAS", .Historico = historico});
            TCprContas& form = Abre();
            form.RecPag().Edita();
            // The step through OFICINA matters: after it the history no longer equals the centre
            // that was stored, and it has to follow to ALUGUEL all the same.
            for (const char* centro : {"OFICINA", "ALUGUEL"}) form.RecPag()["custoprincipal"] = centro;
            EXPECT_EQ(form.RecPag()["historico"].Texto(), soAcrescenta ? historico : depois);
        }
    }
}

TEST_F(Edicao, ANewTitleIsProposedAnAccountOfItsCompanyThoughTheSettingsNameAnotherOnes) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values "
        "('COBRANCA','FILIAL','SUL'),('BB','MATRIZ','SETE')");
    // Its own of that name was closed.
    Sql("insert into conta (clienteconta,empresa,ativa) values ('COBRANCA','MATRIZ','N')");
    // The setting has a name and no company. For MATRIZ that name leads to a closed account, so BB
    // is proposed; for FILIAL it leads to an open one, so COBRANCA is.
    Sql("update configferrolimbado set ContaClienteDefaultR='COBRANCA'");
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    const TCampo& conta = form.RecPag()["clienteconta"];
    EXPECT_EQ(conta.Texto(), "BB");
    form.RecPag()["empresa"] = "FILIAL";
    EXPECT_EQ(conta.Texto(), "COBRANCA") << "its client was found to be that one's";
    // An account picked by hand is no proposal any more: going back to MATRIZ must not put BB over
    // CAIXA.
    form.RecPag()["clienteconta"] = "CAIXA";
    form.RecPag()["empresa"] = "MATRIZ";
    EXPECT_EQ(conta.Texto(), "CAIXA");
}

TEST_F(Edicao, AnAccountWithoutACompanyIsThatOnesWhoseCnpjItsPayeeHas) {
    // The companies have bare digits and the accounts below have punctuation, so the two match
    // only if the punctuation is left out of the comparison.
    Sql("update empresa set cnpj=if(descricao='MATRIZ','11222333000181','12345678000195')");
    Sql("insert into conta (clienteconta,nomecedente,cpfcnpj) values ('BB','SETE','11.222.333/0001-81'),"
        "('ITAU','SUL','12.345.678/0001-95'),('DO GRUPO','SETE','')");
    // Each case is the account in the settings, then what MATRIZ and FILIAL are offered. With ITAU
    // set, MATRIZ gets BB, whose CNPJ is its own. DO GRUPO has no CNPJ that would tie it to one
    // company, so it serves both.
    for (const auto& [padrao, daMatriz, daFilial] :
         {std::tuple{"BB", "BB", "ITAU"}, {"ITAU", "BB", "ITAU"}, {"DO GRUPO", "DO GRUPO", "DO GRUPO"}}) {
        Sql({"update configferrolimbado set ContaClienteDefaultR=?", padrao});
        TCprContas& form = Abre();
        Tecla(form, Qt::Key_Insert);
        EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), daMatriz);
        form.RecPag()["empresa"] = "FILIAL";
        EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), daFilial);
    }
}

TEST_F(Edicao, NoTitleTakesTheAccountOfTheCompanyThatItLeavesAlongUnlessItWasPaidThere) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('BB','MATRIZ','SETE'),('ITAU','FILIAL','SUL'),"
        "('BB 2','MATRIZ','SETE'),('GAVETA','MATRIZ','')");
    // Gives the cash account of FILIAL a name of its own. If both were called CAIXA, the title in
    // GAVETA could not show to which company's cash it had gone.
    Sql("update conta set clienteconta='BALCAO' where clienteconta='CAIXA' and empresa='FILIAL'");
    Sql("update configferrolimbado set ContaClienteDefaultR='BB'");
    const auto lanca = [](const char* documento, const char* conta, const char* numero = "", const char* forma = "") {
        return Lanca(
            {.Documento = documento, .FormaPagamento = forma, .ClienteConta = conta, .NumeroDocumento = numero});
    };
    lanca("proposed", "BB");
    lanca("chosen", "BB 2");
    lanca("cash", "GAVETA");
    lanca("of none", "CAIXA");
    lanca("by cheque", "BB", "850012", "CHEQUE");
    // A return finds the title of a slip from another program only by its account.
    lanca("slip from elsewhere", "BB", "77");
    // In payables the form makes the difference: the cheque is drawn on the account BB and must
    // stay there, while a supplier's slip can be paid from ITAU.
    for (const auto& [documento, forma] : {std::pair{"own cheque", "CHEQUE"}, {"supplier's slip", "BOLETO"}}) {
        Lanca({.Tipo = Pagar,
               .Documento = documento,
               .FormaPagamento = forma,
               .ClienteConta = "BB",
               .NumeroDocumento = "850013"});
    }
    const TTitulo emitido = lanca("slip from here", "BB", "101");
    // The fact E with number 101 tells that this slip was issued here. The title can then be found
    // without its account, unlike the one with number 77, and may move to ITAU.
    Sql({"insert into fatotitulo (id_titulo,fato,numero) values (?,'E','101')", emitido.Identidade});
    Lanca({.Tipo = Recebido, .Documento = "paid", .DataPagamento = HojeDoTeste, .ValorReal = 1, .ClienteConta = "BB"});
    // Type, document and the account expected once the company has become FILIAL. Four stay where
    // they were: the one in CAIXA, the slip from elsewhere, the one already paid and the own
    // cheque.
    const std::tuple<TTipoTitulo, const char*, const char*> casos[] = {
        {Receber, "proposed", "ITAU"},       {Receber, "chosen", "ITAU"},    {Receber, "cash", "BALCAO"},
        {Receber, "of none", "CAIXA"},       {Receber, "by cheque", "ITAU"}, {Receber, "slip from elsewhere", "BB"},
        {Receber, "slip from here", "ITAU"}, {Recebido, "paid", "BB"},       {Pagar, "own cheque", "BB"},
        {Pagar, "supplier's slip", "ITAU"}};
    for (const auto& [tipo, documento, conta] : casos) {
        TCprContas& form = Abre(tipo);
        Escolhe(form, "documento", documento);
        const QString antes = form.RecPag()["clienteconta"].Texto();
        // The second round repeats the change after Cancela. What was remembered about the first
        // account must neither be lost with the cancelled edit nor spill into the next one.
        for (const char* vez : {"first", "after Esc"}) {
            form.RecPag().Edita();
            form.RecPag()["empresa"] = "FILIAL";
            EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), conta) << documento << ", " << vez;
            form.RecPag()["empresa"] = "MATRIZ";
            // Going back to MATRIZ brings back the very account that the title had, such as BB 2
            // for the chosen one, and not the BB of the settings.
            EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), antes) << documento << ", " << vez;
            form.RecPag().Cancela();
        }
    }
}

TEST_F(Edicao, ASalaryEnteredAsPaidStaysInTheAccountThatPaidItThoughItIsAnotherCompanys) {
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('BB','MATRIZ','SETE'),('ITAU','FILIAL','SUL')");
    Sql("insert into vendedor (nome,empresa) values ('LEO','FILIAL')");
    MostraFilial();
    TCprContas& form = Abre(Pago);
    Tecla(form, Qt::Key_Insert);
    for (const auto& [campo, texto] :
         {std::pair{"cliente", "LEO"}, {"clienteconta", "BB"}, {"valorprevisto", "900"}, {"valorreal", "900"}})
        form.RecPag()[campo].Digita(texto);
    // Yes moves the title to the employee's company, FILIAL. The account would follow in a title
    // still owed, but this one was paid from BB, so BB stays although it is MATRIZ's.
    robo.Sim("diferente do que a do Funcionário(a) [FILIAL]");
    Clica(form, "Salvar");
    EXPECT_EQ(ColunasDosTitulos("empresa,clienteconta"), QStringList("FILIAL|BB"));
}

TEST_F(Edicao, ACompanyWhoseAccountIssuesNoSlipsPaysByItAndBillsByTheOneThatDoes) {
    // BB has no nomecedente, and that is what sets it apart as an account that bills nobody. So a
    // receivable of MATRIZ is proposed COBRANCA, though it is FILIAL's, while a payable gets
    // MATRIZ's own BB in spite of the setting.
    Sql("insert into conta (clienteconta,empresa,nomebanco,nomecedente) values ('COBRANCA','FILIAL','ITAU','SUL'),"
        "('BB','MATRIZ','BB','')");
    Sql("update configferrolimbado set ContaClienteDefaultR='COBRANCA',ContaClienteDefaultP='COBRANCA'");
    for (const auto& [tipo, conta] : {std::pair{TTipoTitulo::Receber, "COBRANCA"}, {TTipoTitulo::Pagar, "BB"}}) {
        TCprContas& form = Abre(tipo);
        Tecla(form, Qt::Key_Insert);
        EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), conta);
    }
}

/// Each installation numbers its activities from 1. Whoever takes a payment back may have to post the title anew.
TEST_F(Edicao, WhatIsMadeOfATitleBillsNoActivityOfHereUnlessThatOneDid) {
    const QString numero = "AT-00000007/a0";
    // Makes a title called AT-00000007/a0-F01 and one fact about it. With DeFora the fact carries
    // the whole document, otherwise the bare number of the activity.
    const auto lanca = [&](TFato fato) {
        const TTitulo titulo = Lanca({.Documento = numero + "-F01"});
        Sql({"insert into fatotitulo (id_titulo,fato,id_conta,numero) values (?,?,0,?)", titulo.Identidade,
             LetraDe(fato), fato == TFato::DeFora ? titulo.Documento : numero});
        return titulo;
    };
    // Deletes the title with its dependents and enters a new one under the same document, as after
    // a payment is taken back. The fact must still be of use once its title is gone.
    const auto relanca = [&](const TTitulo& titulo) {
        ExcluiComDependentes(titulo);
        TCprContas& form = Abre();
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "ACME";
        form.RecPag()["documento"] = titulo.Documento;
        Digita(form, "valorprevisto", "100");
        Clica(form, "Salvar");
    };
    const TTitulo deFora = lanca(TFato::DeFora);
    // The clone must not bill the activity either, so two titles exist afterwards, the clone and
    // the one entered anew, and neither is found under the number.
    ClonaTitulo(deFora, {.Quantidade = 1});
    relanca(deFora);
    EXPECT_EQ(ColunasDosTitulos("documento").size(), 2);
    EXPECT_THAT(ColunasDosTitulos("documento", DoDocumento(numero)), IsEmpty());

    // Same document and same steps, with another fact: now the title entered anew is found under
    // the activity. So the fact decides, and not the look of the document.
    relanca(lanca(TFato::Cobranca));
    EXPECT_THAT(ColunasDosTitulos("documento", DoDocumento(numero)), ElementsAre(numero + "-F01"));
}

TEST_F(Edicao, TheNextClientIsNotTypedOverTheTitleJustSaved) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ'),('GAMA','MATRIZ')");
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    // Return in this column saves the title; no button is clicked. The cursor then stands on the
    // saved row, where the next client's name might be typed.
    form.Foca("tipolancamento");
    Tecla(form, Qt::Key_Return);

    robo.Nao("[ACME] já foi gravado");
    // The qualified Digita types wherever the cursor is, without going to a column first. That is
    // the slip being tested: BETA lands on the title of ACME.
    torvic::Digita(form, "BETA\n");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    Tecla(form, Qt::Key_Insert);
    Digita(form, "cliente", "BETA");
    Digita(form, "valorprevisto", "50");
    Tecla(form, Qt::ALT | Qt::Key_S);
    // A slip that is noticed at once is corrected there.
    robo.Sim("[BETA] já foi gravado");
    Digita(form, "cliente", "GAMA");
    Tecla(form, Qt::ALT | Qt::Key_S);
    // ACME kept its row because the answer was no. BETA became GAMA because it was yes, in the
    // same row with its 50.
    EXPECT_THAT(ColunasDosTitulos("cliente,valorprevisto"), ElementsAre("ACME|100", "GAMA|50"));
}

TEST_F(Edicao, TheNextTitleOfTheSameClientIsNotTypedOverTheOneJustSaved) {
    TCprContas& form = Abre();
    const auto inclui = [&](const QString& documento) {
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "ACME";
        Digita(form, "documento", documento);
        Digita(form, "valorprevisto", "100");
        form.Foca("tipolancamento");
        Tecla(form, Qt::Key_Return);
    };
    inclui("T7");
    // Typing ACME over ACME changes nothing, so a hint to press Insert is all that comes. T8 over
    // T7 would change the saved title, so that is asked.
    robo.Ok("já é de [ACME]. Para incluir outro, tecle Insert").Nao("[T7] já foi gravado. Deseja trocá-lo por [T8]");
    torvic::Digita(form, "ACME\nT8\n");
    inclui("T8");
    EXPECT_THAT(ColunasDosTitulos("documento"), ElementsAre("T7", "T8"));

    DefineInterruptor("NumeracaoAutomatica");
    TCprContas& numerada = Abre();
    Tecla(numerada, Qt::Key_Insert);
    numerada.RecPag()["cliente"] = "ACME";
    Digita(numerada, "valorprevisto", "90");
    Tecla(numerada, Qt::ALT | Qt::Key_S);
    // With automatic numbering no document is typed that could give the slip away. The due date
    // does it here, and the question names the old and the new date.
    robo.Nao("[15/03/2024] já foi gravado. Deseja trocá-lo por [20/03/2024]");
    Digita(numerada, "datavencimento", "20032024");
}

TEST_F(Edicao, APaperTypedTwiceIsAskedAboutWhereNoNumberTells) {
    for (const bool numera : {false, true}) {
        // Without this the title of the first round would be the duplicate of the first one
        // entered in the second round.
        Sql("delete from recpag");
        DefineInterruptor("NumeracaoAutomatica", numera);
        TCprContas& form = Abre();
        const auto digita = [&] {
            Tecla(form, Qt::Key_Insert);
            form.RecPag()["cliente"] = "ACME";
            Digita(form, "valorprevisto", "100");
            Clica(form, "Salvar");
        };
        digita();
        robo.Nao("[ACME] já tem um lançamento em aberto de R$ 100,00 com vencimento em 15/03/2024");
        // Same client, value and due date as the open title. The answer no leaves one row, and the
        // new title stays on the screen unsaved.
        digita();
        EXPECT_EQ(Valor("select count(*) from recpag"), "1");
        // An invoice number sets the two apart. No answer is queued for this save, so it has to go
        // through without a question.
        Digita(form, "nf", "12");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select count(*) from recpag"), "2");
    }
}

TEST_F(Edicao, ANewTitleLeftUnsavedOvernightIsNotBornLate) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    FixaRelogio(HojeDoTeste + 1);
    robo.Ok("era de 15/03/2024 e passou a ser hoje");
    // The first click changes the dates to 16/03 and stops, so that the user sees them; the second
    // one saves. All three dates move together.
    Clica(form, "Salvar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat_ws('|',datadocumento,datavencimento,datacompetencia) from recpag"),
              "2024-03-16|2024-03-16|2024-03-16");

    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    // The second title equals the one saved on 16/03, so the duplicate question comes first. The
    // clock runs on to 18/03 while it is open: the dates have to be compared with today after the
    // answer, not before the question.
    robo.Janela("já tem um lançamento em aberto",
                [](QWidget& pergunta) {
                    FixaRelogio(HojeDoTeste + 3);
                    Clica(pergunta, "Sim");
                })
        .Ok("era de 16/03/2024 e passou a ser hoje");
    Clica(form, "Salvar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select max(datavencimento) from recpag"), "18/03/2024");
}

TEST_F(Edicao, OneEnteredAmongThePaidIsNotOwedUnasked) {
    for (const auto& [tipo, parte, vai] :
         {std::tuple{Pago, "FORNEC", "Contas a Pagar"}, {Recebido, "ACME", "Contas a Receber"}}) {
        TCprContas& form = Abre(tipo);
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "OUTRO";
        form.RecPag()["clienteconta"] = "CAIXA";
        Digita(form, "valorprevisto", "100");
        // OUTRO is not registered and is not to be created, so the save ends there. The missing
        // payment is asked about only once a registered party is in place.
        robo.Nao("não Encontrado. Deseja Criar").Ok("não Cadastrado");
        Clica(form, "Salvar");
        form.RecPag()["cliente"] = parte;
        // The answer no means that it was paid: nothing is saved, and the cursor goes to the
        // column of the missing date.
        robo.Nao(QString("falta o Pagamento deste lançamento. Sem ele, vai para ") + vai);
        Clica(form, "Salvar");
        EXPECT_TRUE(form.Grade().NaColuna("datapagamento"));
        Digita(form, "datapagamento", "14032024");
        Clica(form, "Salvar");
    }
    // Only the payment date was typed, yet 100 was stored as paid: the expected value is taken for
    // it.
    EXPECT_THAT(ColunasDosTitulos("tipo,valorreal"), ElementsAre("3|100", "4|100"));
}

TEST_F(Edicao, OneEnteredAmongTheLostIsOwedUnlessItIsLostToo) {
    TCprContas& form = Abre(Perdido);
    for (const bool perdido : {false, true}) {
        Tecla(form, Qt::Key_Insert);
        form.RecPag()["cliente"] = "ACME";
        Digita(form, "valorprevisto", "100");
        // No sends the title to the receivables, type 2, and yes leaves it among the lost, type 8,
        // which is the order of the rows expected below.
        perdido ? robo.Sim("já está perdido") : robo.Nao("já está perdido");
        Clica(form, "Salvar");
    }
    EXPECT_THAT(ColunasDosTitulos("tipo"), ElementsAre("2", "8"));
}

TEST_F(Edicao, WhatIsTypedAfterChoosingTheClientIsTheDocumentWithOrWithoutAnEnterBetween) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    TCprContas& form = Abre();
    // The name may have been typed out before it was looked up.
    for (const auto& [nome, digitado] : {std::pair{"", "1001\n"}, {"", "\n1001\n"}, {"ACME", "1001\n"}}) {
        Tecla(form, Qt::Key_Insert);
        Tecla(form, Qt::Key_Return);
        torvic::Digita(form, nome);
        Tecla(form, Qt::Key_F3);
        torvic::Digita(form, digitado);
        EXPECT_EQ(form.TituloAtual().Cliente + ' ' + form.TituloAtual().Documento, "ACME 1001");
        // The document took the digits and its Enter moved on by one column. Had the extra Enter
        // counted, the cursor would be elsewhere.
        EXPECT_TRUE(form.Grade().NaColuna("datadocumento"));
        form.RecPag().Cancela();
    }
}

TEST_F(Edicao, SlipsOfTheHandOnANewTitleCostNothing) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    Lanca();
    TCprContas& form = Abre();
    Tecla(form, Qt::CTRL | Qt::Key_N);
    // Row 1 is the new one, below the title stored before. The double click looks the client up,
    // as F3 does.
    DuploClique(&form.Grade(), 1, "cliente");
    robo.Ok("Data Invalida");
    // There is no 31 February. The date is refused and the cursor stays, so the next text typed
    // goes into the same cell.
    Digita(form, "datavencimento", "31022027");
    // The short date becomes 05/04/2024, and the point in 1.500 separates thousands: 1500, not one
    // and a half.
    torvic::Digita(form, "5/4/24\n1.500\n");
    // Three answers for three attempts to leave: Esc is told not to discard, the first close is
    // sent back and returns false, the second one saves and returns true.
    robo.Nao("descarta o que").Responde("deseja gravar", "Voltar").Sim("deseja gravar");
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(form.close());
    EXPECT_TRUE(form.close());
    EXPECT_THAT(ColunasDosTitulos("cliente,datavencimento,valorprevisto"),
                ElementsAre("ACME|15/03/2024|100", "ACME|05/04/2024|1500"));
}

TEST_F(Edicao, AClientTypedInTheCompanysColumnIsRefusedThere) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    robo.Ok("[ACME] não é uma empresa do grupo");
    // The cursor is still in the company's column after Insert. Nothing is lost by the refusal:
    // the cursor stays, and a company typed in small letters is taken and stored as MATRIZ.
    torvic::Digita(form, "acme\n");
    EXPECT_TRUE(form.Grade().NaColuna("empresa"));
    torvic::Digita(form, "matriz\n");
    EXPECT_TRUE(form.Grade().NaColuna("cliente"));
    EXPECT_EQ(form.RecPag()["empresa"].Texto(), "MATRIZ");
    form.RecPag().Cancela();
}

TEST_F(Edicao, ADateTypedOneColumnTooEarlyInANewTitleBecomesNoLotUnasked) {
    Sql("update conta set layoutcnab='400'");
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.Grade().SelecionaColuna("loteconta");
    // Eight digits that read as day, month and year are questioned before they become a lot. After
    // the no, the cursor waits in the same column; 123 reads as no date and passes unasked.
    robo.Nao("[30032024], parece a data 30/03/2024");
    torvic::Digita(form, "30032024\n");
    EXPECT_TRUE(form.Grade().NaColuna("loteconta"));
    Tecla(form, Qt::Key_Escape);
    torvic::Digita(form, "123\n");
    EXPECT_EQ(form.RecPag()["loteconta"].Texto(), "123");
}

}  // namespace
}  // namespace torvic
