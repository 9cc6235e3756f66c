/*
 * Checks whose name and company a title ends up with when they are changed in the accounts form by
 * typing, by a lookup or by registering somebody new, and what is paid or printed for that party.
 * The Navegacao hooks stand in for the client's page, the choice of a company and the registration
 * forms, and return what the user would have chosen there. Answers go into robo before the key or
 * click that raises the question. Results are read from the form while an edit may still be open,
 * and from recpag once it is saved.
 */
#include "common/dialogs/f3_janela.h"
#include "common/sessao/listas.h"
#include "finance/contas/edicao.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/recibo/recibo.h"
#include "finance/recibo/recibo_novo.h"
#include "finance/vinculos/documentos_avulsos.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

TEST_F(Edicao, ANameTypedToFindItsTitlesDoesNotTakeThoseOfTheClientOnShow) {
    Sql("insert into cliente (fantasia,empresa) values ('BETA','MATRIZ')");
    Lanca();
    TCprContas& form = Abre();
    // A declined name must leave no edit open, and the name of the present client brings only a
    // message. Just the last of the three names, accepted with Sim, reaches the table.
    robo.Nao("é de [ACME]. Deseja passá-lo a [beta]");
    torvic::Digita(form, "beta\n");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    robo.Ok("já é de [ACME]");
    torvic::Digita(form, "acme\n");
    robo.Sim("é de [ACME]. Deseja passá-lo a [BETA]");
    Digita(form, "cliente", "BETA");
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(Valor("select cliente from recpag"), "BETA");
}

TEST_F(Edicao, ATitleForSomebodyOfAHiddenCompanyKeepsItsOwn) {
    Sql("insert into empresa (descricao,ativo) values ('SUL','S')");
    // ANA is given MATRIZ and SUL but not FILIAL, the company where JOSE is registered both as
    // staff and as supplier. The rows have to be in before MontaEmpresasVisiveis is called.
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ'),('ANA','SUL')");
    Sql("insert into vendedor (nome,empresa) values ('JOSE','FILIAL')");
    // He also sells to that company, whose suppliers are kept from the user.
    Sql("insert into fornec (fantasia,empresa) values ('JOSE','FILIAL')");
    MontaEmpresasVisiveis();
    TCprContas& form = Abre(Pagar);
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["empresa"] = "SUL";
    form.Foca("cliente");
    robo.Janela("Relação de Funcionários", [](QWidget& janela) { torvic::Digita(janela, "JOSE\n"); });
    Tecla(form, Qt::Key_F4);
    Digita(form, "valorprevisto", "100");
    Tecla(form, Qt::CTRL | Qt::Key_S);
    // The title stays with SUL, the company set before the lookup: choosing JOSE must not bring
    // his FILIAL along.
    EXPECT_EQ(Valor("select concat_ws(' ',empresa,cliente) from recpag"), "SUL JOSE");
}

TEST_F(Edicao, ATitleGoesToNoNamesakeWhoIsHiddenFromTheUser) {
    // MATRIZ's ACME now belongs to another seller, whose clients this user has no right to see,
    // while FILIAL's ACME stays within reach. The same name is therefore refused in one company
    // and accepted in the other.
    Sql("update cliente set vendedor='RUI LIMA' where empresa='MATRIZ'");
    DefineDireito("cliveroutrovendedor", false);
    MostraFilial();
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    Digita(form, "valorprevisto", "100");
    robo.Ok("é de outra empresa ou de outro vendedor");
    Clica(form, "Salvar");
    form.RecPag()["empresa"] = "FILIAL";
    Clica(form, "Salvar");
    // A title already saved is checked again when its company changes: going back to MATRIZ would
    // hand it to the hidden namesake, so the row keeps FILIAL.
    form.RecPag().Edita();
    form.RecPag()["empresa"] = "MATRIZ";
    robo.Ok("é de outra empresa ou de outro vendedor");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select concat_ws(' ',empresa,cliente) from recpag"), "FILIAL ACME");
    // The refused save leaves the record in edit, so the edit is given up here.
    form.RecPag().Cancela();
}

TEST_F(Edicao, ATitleIsOwedByTheNamesakeThatWasChosen) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME", "FILIAL"}; };
    for (const TTipoTitulo tipo : {Receber, Pagar}) {
        const TTitulo titulo = Lanca({.Tipo = tipo, .Cliente = "OUTRO"});
        TCprContas& form = Abre(tipo);
        // The first letter of the expected text selects the answer: for MATRIZ OUTRO the namesake
        // is declined and the title keeps both its old company and name; otherwise both change
        // together. The refusal comes first, while the title still is OUTRO's.
        for (const char* esperado : {"MATRIZ OUTRO", tipo == Receber ? "FILIAL ACME" : "FILIAL FORNEC"}) {
            form.Foca("cliente");
            if (tipo == Pagar) {
                robo.Janela("Relação de Fornecedores", [](QWidget& janela) {
                    auto& lista = dynamic_cast<TF3AjudaSql&>(janela);
                    torvic::Digita(janela, "FORNEC");
                    // Both companies have a FORNEC, so the typed name alone does not tell them
                    // apart; the row is found by its company before Siga confirms it.
                    lista.Query.Localiza("f3empresa", "FILIAL");
                    Clica(janela, "Siga");
                });
            }
            torvic::Digita(form, "x");
            robo.Sim("Deseja passá-lo a");
            esperado[0] == 'M' ? robo.Nao("é outro") : robo.Sim("é outro");
            Tecla(form, Qt::Key_F3);
            EXPECT_EQ(form.TituloAtual().Empresa + ' ' + form.TituloAtual().Cliente, esperado);
        }
    }
    // Typed, the name means that of the title's company, whoever was registered first.
    Sql("insert into fornec (fantasia,empresa,cgc) values ('ZETA','FILIAL','3'),('ZETA','MATRIZ','4')");
    TCprContas& form = Abre(Pagar);
    form.Foca("cliente");
    robo.Janela("Relação de Fornecedores", [](QWidget& janela) { torvic::Digita(janela, "ZETA\n"); });
    robo.Sim("Deseja passá-lo a");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Empresa + ' ' + form.TituloAtual().Cliente, "MATRIZ ZETA");
}

TEST_F(Edicao, ATitleGoesToANamesakeWithItsNewCompanyOnlyWithAYes) {
    MostraFilial();
    for (const TTipoTitulo tipo : {Receber, Pagar}) {
        const QString nome = tipo == Receber ? "ACME" : "FORNEC";
        Lanca({.Tipo = tipo, .Cliente = nome});
        TCprContas& form = Abre(tipo);
        for (const char* esperado : {"MATRIZ", "FILIAL"}) {
            form.RecPag().Edita();
            form.RecPag()["empresa"] = "FILIAL";
            // With Nao nothing is written and the table still says MATRIZ; with Sim the same save
            // moves the title to FILIAL. The table is read after Cancela, so a value left only in
            // the edit cannot pass for a saved one.
            esperado[0] == 'M' ? robo.Nao("é outro") : robo.Sim("é outro");
            Clica(form, "Salvar");
            form.RecPag().Cancela();
            EXPECT_EQ(Valor({"select empresa from recpag where cliente=?", nome}), esperado);
        }
    }
    // Whoever chooses him from the list is asked no more than that.
    Sql("update recpag set empresa='MATRIZ'");
    TCprContas& form = Abre(Pagar);
    form.Foca("cliente");
    robo.Janela("Relação de Fornecedores", [](QWidget& janela) {
        auto& lista = dynamic_cast<TF3AjudaSql&>(janela);
        torvic::Digita(janela, "FORNEC");
        lista.Query.Localiza("f3empresa", "FILIAL");
        Clica(janela, "Siga");
    });
    Tecla(form, Qt::Key_F3);
    // This question belongs to the save, not to the lookup before it. The title already has the
    // name FORNEC, so picking FILIAL's raises no question about passing it to somebody else.
    robo.Sim("é outro");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select empresa from recpag where cliente='FORNEC'"), "FILIAL");
}

TEST_F(Edicao, ACompanyThatCameWithAClientIsAskedAboutWhenAnotherIsTyped) {
    MostraFilial();
    Sql("insert into cliente (fantasia,empresa) values ('ZETA','FILIAL'),('BETA','MATRIZ')");
    Navegacao.EscolheEmpresa = [](const QString&) { return QString("MATRIZ"); };
    // Only a name comes back from the client's page, so the company offered below has to be found
    // from ZETA's own registration, which is FILIAL.
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ZETA"}; };
    TCprContas& form = Abre();
    const TCampo& empresa = form.RecPag()["empresa"];
    // In the first round the company comes with a client chosen by lookup, so typing BETA later
    // asks about going back to MATRIZ. In the second nothing was chosen, the company is MATRIZ
    // from the start, and no question is expected.
    for (const bool escolhe : {true, false}) {
        Tecla(form, Qt::Key_Insert);
        form.Foca("cliente");
        if (escolhe) {
            robo.Sim("[MATRIZ] está diferente da empresa do cliente escolhido [FILIAL]");
            Tecla(form, Qt::Key_F3);
            EXPECT_EQ(empresa.Texto(), "FILIAL");
            // Queued here but used only when BETA is typed below; emptying the field first must
            // not use it up.
            robo.Sim("[FILIAL] está diferente da empresa do cliente escolhido [MATRIZ]");
        }
        for (const char* cliente : {"", "BETA"}) Digita(form, "cliente", cliente);
        EXPECT_EQ(empresa.Texto(), "MATRIZ");
        Digita(form, "cliente", "ZETA");
        EXPECT_EQ(empresa.Texto(), "MATRIZ") << "nobody chose him";
        form.RecPag().Cancela();
    }
}

TEST_F(Edicao, ATitleIsNotOfferedToTheClosedCompanyOfItsClient) {
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    Sql("insert into cliente (fantasia,empresa) values ('ZETA','FILIAL')");
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ZETA"}; };
    Lanca();
    TCprContas& form = Abre();
    form.Foca("cliente");
    // Whoever only looked at what that client owes, and left with Enter, means another title.
    robo.Nao("é de [ACME]. Deseja passá-lo a [ZETA]");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Cliente, "ACME");
    robo.Sim("é de [ACME]. Deseja passá-lo a [ZETA]");
    Tecla(form, Qt::Key_F3);
    // The title passes to ZETA but stays in MATRIZ. FILIAL, where ZETA is registered, is closed,
    // so no question about the company is queued.
    EXPECT_EQ(form.TituloAtual().Empresa + ' ' + form.TituloAtual().Cliente, "MATRIZ ZETA");
}

TEST_F(Edicao, WhatFollowsTheClientsPageIsForTheTitleThatAReceiptSettledThere) {
    const TTitulo pago = Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2", .DataVencimento = HojeDoTeste + 1});
    // The page settles NF1 while F3 is still being handled. On return the form must still stand on
    // NF1, though it is now paid and NF2 is the one left open.
    Navegacao.VidaMostrar = [&](const QString&, const QString&, qint64) {
        EXPECT_TRUE(BaixaTitulo(pago, HojeDoTeste, 100));
        return TClienteEscolhido{};
    };
    TCprContas& form = Abre();
    form.Foca("cliente");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Documento, "NF1") << "or the seller would get the commission of another sale";
}

TEST_F(Edicao, AFineThatIsCorrectedOnTheClientsPageShowsInTheListAtOnce) {
    // With interest at zero the days overdue add nothing, so the corrected value depends on the
    // fine alone: 100 plus 10% is 110,00, and after the change to 20% it is 120,00.
    Sql("update cliente set multa=10,juros=0 where fantasia='ACME'");
    Lanca({.DataVencimento = HojeDoTeste + -5});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    ControleDe<TEdit>(form, "ClienteFilter")->DefineTexto("ACME");
    Clica(form, "Filtrar");
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "corrigido").at(0), "110,00");
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) {
        // The fine changes inside the hook, so the list has to be worked out again after the page
        // closes; the test never clicks Atualizar.
        Sql("update cliente set multa=20 where fantasia='ACME'");
        return TClienteEscolhido{};
    };
    form.Foca("cliente");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "corrigido").at(0), "120,00");
}

TEST_F(Edicao, TheClientsPageMakesNoPaperOfATitleThatIsBeingTyped) {
    Navegacao.VidaMostrar = [&](const QString&, const QString&, qint64 titulo) {
        // EmiteDocumento is handed only the title's number, not the values being typed in the
        // form.
        Protege([&] { EmiteDocumento(TDocumentoDeTitulos::Recibo, {titulo}); });
        return TClienteEscolhido{};
    };
    Lanca();
    TCprContas& form = Abre();
    const auto procura = [&](const char* nome) {
        form.Foca("cliente");
        torvic::Digita(form, nome);
        Tecla(form, Qt::Key_F3);
    };
    // A name over the client's changes nothing, nor does his own.
    for (const char* nome : {"AC", "ACME"}) {
        robo.Janela<TReciboNovo>([](TReciboNovo&) {});
        procura(nome);
    }
    // From here an edit is open, and the same lookup that opened a receipt before must now be
    // refused with a message. The typed 80 has to survive both refusals.
    Digita(form, "valorprevisto", "80");
    for (const char* nome : {"", "AC"}) {
        robo.Ok("salve-o antes");
        procura(nome);
    }
    EXPECT_EQ(form.TituloAtual().ValorPrevisto, 80) << "whoever only looked may still give it up";
}

TEST_F(Edicao, ABeginningTypedBeforeTheLookupIsOnlyWhatToLookFor) {
    Sql("insert into cliente (fantasia,empresa) values ('ZETA','MATRIZ')");
    QString procurado, escolhido;
    // Both strings are captured by reference: procurado shows what the lookup passed on, and
    // setting escolhido later changes what the next lookup returns. While it is empty, the page is
    // left without a choice.
    Navegacao.VidaMostrar = [&](const QString& cliente, const QString&, qint64) {
        procurado = cliente;
        return TClienteEscolhido{escolhido};
    };
    Lanca();
    TCprContas& form = Abre();
    const auto procura = [&](const char* texto) {
        form.Foca("cliente");
        torvic::Digita(form, texto);
        Tecla(form, Qt::Key_F3);
        EXPECT_EQ(procurado.toUpper(), texto);
    };
    // Left without a choice, also by somebody who had typed a whole name to see what he owes.
    procura("ZETA");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    escolhido = "ZETA";
    robo.Nao("é de [ACME]. Deseja passá-lo a [ZETA]");
    procura("ZE");
    EXPECT_FALSE(form.RecPag().EmEdicao());
    // Now an edit is open for another field. Declining ZETA must put ACME back in place of the
    // typed ZE without losing NF9, and accepting it later must save both changes together.
    Digita(form, "documento", "NF9");
    robo.Nao("é de [ACME]. Deseja passá-lo a [ZETA]");
    procura("ZE");
    EXPECT_EQ(form.TituloAtual().Cliente + ' ' + form.TituloAtual().Documento, "ACME NF9");
    robo.Sim("é de [ACME]. Deseja passá-lo a [ZETA]");
    procura("ZE");
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(Valor("select concat_ws(' ',cliente,documento) from recpag"), "ZETA NF9");
}

TEST_F(Edicao, ATitleIsNotOfferedToTheClosedCompanyOfSomebodyOfTheStaff) {
    Sql("update empresa set ativo='N' where descricao='FILIAL'");
    Sql("insert into vendedor (nome,empresa) values ('JOSE','FILIAL')");
    TCprContas& form = Abre(Pagar);
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "JOSE";
    form.RecPag()["valorprevisto"] = 100;
    Tecla(form, Qt::CTRL | Qt::Key_S);
    // JOSE's company is closed, so the title is saved in MATRIZ; no answer is queued because no
    // question is expected.
    EXPECT_EQ(Valor("select concat_ws(' ',empresa,cliente) from recpag"), "MATRIZ JOSE");
}

TEST_F(Edicao, NoTitleGoesToACompanyThatAnotherWorkstationClosedMeanwhile) {
    Lanca();
    TCprContas& form = Abre();
    // The company is closed after the form has opened, so what the form loaded at the start is out
    // of date. The save has to notice it, and the stored value stays 100 instead of 200.
    Sql("update empresa set ativo='N' where descricao='MATRIZ'");
    form.RecPag().Edita();
    form.RecPag()["valorprevisto"] = 200;
    robo.Ok("nome da empresa não cadastrado");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select valorprevisto from recpag"), "100");
    form.RecPag().Cancela();
}

TEST_F(Edicao, AClientWhoIsNotRegisteredGivesWayToOneOfALikeNameOnlyWithAYes) {
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) { return TClienteEscolhido{"ACME"}; };
    Lanca({.Cliente = "ACM"});
    TCprContas& form = Abre();
    // Nao goes first: after Sim the title is ACME's, and the question would no longer name [ACM].
    for (const bool passa : {false, true}) {
        // The title cannot be saved before.
        Digita(form, "valorprevisto", "80");
        form.Foca("cliente");
        passa ? robo.Sim("é de [ACM]") : robo.Nao("é de [ACM]");
        Tecla(form, Qt::Key_F3);
        EXPECT_EQ(form.TituloAtual().Cliente, passa ? "ACME" : "ACM");
    }
}

TEST_F(Edicao, ALookupTakesNobodyElseForATitlesHiddenSupplier) {
    Sql("insert into fornec (fantasia,empresa) values ('ZETA','FILIAL'),('ZETA LTDA','MATRIZ')");
    // The title is made while ZETA can still be seen. Once ANA is limited to MATRIZ, the only
    // supplier with a like name within reach is ZETA LTDA.
    Lanca({.Tipo = Pagar, .Cliente = "ZETA"});
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    MontaEmpresasVisiveis();
    TCprContas& form = Abre(Pagar);
    form.Foca("cliente");
    robo.Janela("Relação de Fornecedores",
                [](QWidget& janela) {
                    // Enter alone must not settle for ZETA LTDA just because its name begins with
                    // the one on show. The list stays open for Escape, and then the message
                    // explains why ZETA was not found.
                    torvic::Digita(janela, "\n");
                    Tecla(janela, Qt::Key_Escape);
                })
        .Ok("[ZETA] é de outra empresa");
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(form.TituloAtual().Cliente, "ZETA");
}

TEST_F(Edicao, MoneyOwedBackToAClientIsPaidToHim) {
    const TTitulo recebido = Paga({.ValorPrevisto = 90});
    // The difference is payable, yet its party is ACME, a client and not a supplier. It gets recno
    // 2, after the received title, and the receipt must still find his name.
    LancaDiferenca(recebido.Recno, LancamentoDaDiferenca(Recebido, recebido, {.Tipo = Pagar, .Conta = "CAIXA"}));
    TCprContas& form = AbreNoPrimeiro(Pagar);
    Clica(form, "Realizado");
    Clica(form, "Conciliado");
    EXPECT_EQ(Valor("select concat(tipo,cliente,valorreal,conciliado) from recpag where recno=2"), "3ACME10.0000SIM");
    EXPECT_EQ(MontaRecibo(std::vector{Guardado(2)}, HojeDoTeste).Nome, "ACME");

    // Also in the parts that it was split into.
    LancaDiferenca(recebido.Recno, LancamentoDaDiferenca(Recebido, recebido, {.Tipo = Pagar, .Conta = "CAIXA"}));
    const TTitulo inteiro = Guardado(3);
    TTitulo metade = inteiro;
    // The second difference, recno 3, is also of 10 and is split into two halves of 5, which
    // become recnos 4 and 5. The click on Realizado changes the type of the first half only, hence
    // 3,1.
    metade.ValorPrevisto = 5;
    DistribuiValores({&inteiro, 1}, inteiro, {metade, metade});
    Clica(AbreNoPrimeiro(Pagar), "Realizado");
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag where recno>3"), "3,1");
    EXPECT_EQ(MontaRecibo(std::vector{Guardado(4)}, HojeDoTeste).Nome, "ACME");
}

TEST_F(Edicao, ACommissionIsOwedToNobodyWhoWasNotRegisteredAfterAll) {
    Lanca({.Tipo = ComissaoPagar, .Cliente = "JOSE"});
    bool cadastra = false;
    Navegacao.EditarFuncionario = [&](const TAberturaCadastro&) {
        // The hook returns an empty name in both cases, so what lets the second save through is
        // the row in vendedor. Without it the save stops and the edit stays open for another try.
        if (cadastra) Sql("insert into vendedor (nome) values ('JOSE')");
        return QString();
    };
    TCprContas& form = Abre(ComissaoPagar);
    robo.Sim("Deseja Criar").Ok("Funcionário não Cadastrado");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.RecPag().EmEdicao());
    cadastra = true;
    robo.Sim("Deseja Criar");
    Clica(form, "Salvar");
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, FollowsThePartyThatIsRegisteredForItUnderAnotherName) {
    const auto cadastra = [](const char* tabela) {
        // The pointer is copied into the inner function, which outlives this call; that holds
        // because the table names are literals.
        return [tabela](const TAberturaCadastro& abertura) {
            Sql({"insert into ? set fantasia='LOJA NOVA ME',empresa=?", Identificador(tabela), abertura.Empresa});
            return QString("LOJA NOVA ME");
        };
    };
    Navegacao.EditarCliente = cadastra("cliente");
    Navegacao.EditarFornecedor = cadastra("fornec");
    for (const TTipoTitulo tipo : {Receber, Pagar}) {
        TCprContas& form = Abre(tipo);
        Tecla(form, Qt::Key_Insert);
        Digita(form, "cliente", "nova loja");
        Digita(form, "valorprevisto", "90");
        robo.Sim("( nova loja ) não Encontrado. Deseja Criar");
        Clica(form, "Salvar");
        EXPECT_FALSE(form.RecPag().EmEdicao());
        // The title must take the name that the registration returned, not the typed nova loja.
        // The highest recno is read because the second round adds its title after the first.
        EXPECT_EQ(Valor("select cliente from recpag order by recno desc limit 1"), "LOJA NOVA ME");
    }
}

TEST_F(Edicao, ATitleThatPassesToANewClientIsAskedAboutOnce) {
    Navegacao.EditarCliente = [](const TAberturaCadastro&) {
        Sql("insert into cliente set fantasia='LOJA NOVA ME',empresa='MATRIZ'");
        return QString("LOJA NOVA ME");
    };
    Lanca();
    TCprContas& form = Abre();
    // Yes to nova loja also covers the name it is finally registered under: the save asks about
    // creating the client, but not again about leaving ACME for LOJA NOVA ME.
    robo.Sim("Deseja passá-lo a [nova loja]");
    Digita(form, "cliente", "nova loja");
    robo.Sim("( nova loja ) não Encontrado. Deseja Criar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select cliente from recpag"), "LOJA NOVA ME");
}

TEST_F(Edicao, ACommissionIsOwedToStaffOfItsCompany) {
    // Both names begin with JOS, and JOSE comes first both by alphabet and by insertion. Only the
    // company of the title can make the list settle on JOSUE.
    Sql("insert into vendedor (nome,empresa) values ('JOSE','FILIAL'),('JOSUE','MATRIZ')");
    TCprContas& form = Abre(ComissaoPagar);
    Tecla(form, Qt::Key_Insert);
    form.Foca("cliente");
    robo.Janela("Relação de Funcionários", [](QWidget& janela) { torvic::Digita(janela, "JOS\n"); });
    Tecla(form, Qt::Key_F4);
    EXPECT_EQ(form.RecPag()["cliente"].Texto(), "JOSUE");
}

}  // namespace
}  // namespace torvic
