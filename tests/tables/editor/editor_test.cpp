/*
 * Drives table editors end to end: keys, clicks and filters go into live forms, and the outcome is
 * read from grid cells, captions and the database. Answers to messages and handlers for nested
 * windows are queued on robo before the gesture that brings them up, so the order of those lines
 * matters. Some tests write to the database behind an open editor, to stand for a change made
 * elsewhere. Where a string of joined cells is compared, the comma is both separator and decimal
 * sign.
 */
#include "editor.h"

#include <QWindow>
#include <thread>

#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "common/titulos/tipo.h"

namespace torvic {
namespace {

TEST_F(EditorDeTabelas, EveryEntryOpensAndFitsASmallScreen) {
    for (const TEntradaTabela& entrada : CatalogoTabelas().Entradas()) {
        if (entrada.Ficha.isEmpty()) continue;
        SCOPED_TRACE(entrada.Metodo.toStdString());
        TTabelasAdmin editor(entrada);
        EXPECT_TRUE(editor.windowTitle().endsWith(" Registro(s)"));
        EXPECT_FALSE(editor.Grid1->Colunas().empty());
        // The smallest size that the layout accepts is laid at the origin and must lie wholly
        // within the rectangle; a wider or taller form fails.
        EXPECT_TRUE(QRect(0, 0, 1366, 730).contains(QRect({}, editor.minimumSizeHint())));
        // Equality checks both directions: the command must be offered where there is a Vinculo
        // and must be missing where there is none.
        EXPECT_EQ(entrada.Oferece(TComandoTabela::Organizador), !editor.Tabela.Ficha.Vinculo.isEmpty());
        for (const QString& tipo : entrada.Listagens) EXPECT_TRUE(editor.Tabela.Ficha.Listagem(tipo));
        for (const TPaginaFicha& memo : entrada.Memos) EXPECT_NO_THROW(ControleDe(editor, memo.Coluna));
    }
}

TEST_F(EditorDeTabelas, RowsOfACompanyTakenFromTheUserLeaveAnOpenTable) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    MontaEmpresasVisiveis();
    Sql("insert into bordero (empresa,cliente) values ('FILIAL','SOL'),('MATRIZ','LUA')");
    TTabelasAdmin& bordero = Abre("EditarBordero");
    // The second pass has a row in edit when the scope shrinks. The edit must outlive
    // AtualizaAlcance, and the FILIAL row may leave only after Cancela and a turn of the event
    // loop.
    for (const bool editado : {false, true}) {
        // With visiemp empty both companies show again. The second pass needs this as well,
        // because the first one left ANA with MATRIZ alone.
        Sql("delete from visiemp");
        AtualizaAlcance();
        QCoreApplication::processEvents();
        EXPECT_EQ(bordero.Tabela.Dados.Total(), 2);
        if (editado) bordero.Tabela.Dados.Edita();
        Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
        AtualizaAlcance();
        EXPECT_EQ(bordero.Tabela.Dados.EmEdicao(), editado);
        bordero.Tabela.Dados.Cancela();
        QCoreApplication::processEvents();
        EXPECT_EQ(Celulas(*bordero.Grid1, "cliente"), "LUA");
    }
}

TEST_F(EditorDeTabelas, PaymentFormsAndAccountsShowTheirLayouts) {
    TTabelasAdmin& formas = Abre("EditarFormaPag");
    EXPECT_EQ(formas.windowTitle(), " Forma de Pagamento - 10 Registro(s)");
    EXPECT_TRUE(formas.isMaximized());
    QStringList titulos = Titulos(*formas.Grid1);
    EXPECT_EQ(titulos.size(), 21);
    EXPECT_EQ(titulos.first() + titulos.last(), "Empresa [F3]CNPJ operadora");
    EXPECT_EQ(formas.Grid1->Celula(0, "descricao").Texto, "AMERICAN");
    EXPECT_EQ(formas.Grid1->Celula(9, "administracao").Texto, "3,50");
    SalvaPng(formas, "tabela_formapag");

    // An inactive account is left out of the rows that the entry opens with, hence the single
    // record in the caption below.
    TcDb->Rede.Executa("insert into conta (clienteconta,ativa) values ('VELHA','N')");
    TTabelasAdmin& contas = Abre("EditarConta");
    EXPECT_EQ(contas.windowTitle(), " Conta Corrente - 1 Registro(s)");
    titulos = Titulos(*contas.Grid1);
    EXPECT_EQ(titulos.size(), 16);
    EXPECT_EQ(titulos.first(2) + titulos.last(1), (QStringList{"Id", "Nome da Conta", "Empresa [ F3 ]"}));
    Tecla(contas, Qt::Key_Insert);
    EXPECT_EQ(contas.Status()->Estado(), "Inclusão");
    QString propostos;
    for (const char* coluna : {"id_contacorrente", "tipo", "ativa", "ativavendas", "tipoinscricao"}) {
        // Row 0 is the only listed account, so row 1 is the one just inserted.
        propostos += contas.Grid1->Celula(1, coluna).Texto;
    }
    // The proposals joined in the order of the list above: id 2, tipo C, ativa S, ativavendas S
    // and tipoinscricao J.
    EXPECT_EQ(propostos, "2CSSJ");
    robo.Ok("ANA [40] está incorreto");
    DigitaEm(*contas.Grid1, "layoutcnab", "40\n");
    // The new row holds no accepted input after the refusal, and moving up drops it: only CAIXA
    // remains listed.
    Tecla(contas, Qt::Key_Up);
    EXPECT_EQ(Celulas(*contas.Grid1, "clienteconta"), "CAIXA");
    // Ctrl+N is pressed from a control beside the grid, yet the text typed next has to land in the
    // name of a new row.
    Foco(ControleDe(contas, "carteira"));
    Tecla(contas, Qt::CTRL | Qt::Key_N);
    Digita(contas, "NOVA\n");
    EXPECT_EQ(Celulas(*contas.Grid1, "clienteconta"), "CAIXA,NOVA");
}

/// After each row of this table a new name is carried over to the titles, and the settings are read again. A busy
/// server takes a moment for either.
TEST_F(EditorDeTabelas, WhatIsTypedAheadOfASavedRowReachesTheNextOneWholeOrIsToldOf) {
    Sql("insert into conta (clienteconta,tipo,ativa) values ('BANCO','C','S')");
    TTabelasAdmin& contas = Abre("EditarConta");
    // Saves one row while another connection holds a table that the save needs, with the text for
    // the next row already on its way. Returns the limits of all rows, so that a lost, cut or
    // misplaced text shows.
    const auto digitaAdiantado = [&](const TSql& trava, const TSql& tempo, const QString& primeiro,
                                     const QString& segundo) {
        // Declared before the thread, and so destroyed after the thread has been joined.
        TConexao outra(TcDb->Rede.Parametros);
        DigitaEm(*contas.Grid1, "limite", primeiro);
        // The lock is taken on this thread, after the first value is typed and before Down is
        // pressed. Taken inside the thread it could come too late, and the save would meet no
        // wait.
        outra.Executa(trava);
        const std::jthread ocupado([&] {
            outra.Executa(tempo);
            // Ending the session releases its table lock, which lets the waiting save go on.
            outra.Desconecta();
        });
        // Queued rather than called, so the text arrives whenever events are next processed:
        // during the wait inside the save, or at the processEvents after it.
        QMetaObject::invokeMethod(
            &contas, [&] { Digita(contas, segundo + '\n'); }, Qt::QueuedConnection);
        Tecla(contas, Qt::Key_Down);
        QCoreApplication::processEvents();
        Tecla(contas, Qt::CTRL | Qt::Key_S);
        return Celulas(*contas.Grid1, "limite");
    };
    // Goes back up to the first row and renames it, which gives the next save a name to carry
    // over, the work that a lock on hstcobra holds up.
    const auto renomeia = [&](const QString& nome) {
        Tecla(contas, Qt::Key_Up);
        robo.Sim("passa a se chamar [" + nome);
        DigitaEm(*contas.Grid1, "clienteconta", nome + '\n');
    };
    // Two cells, 100,00 and 250,00: the second value reached the next row whole in spite of the
    // wait.
    EXPECT_EQ(digitaAdiantado("lock tables configgeral write", "do sleep(0.8)", "100", "250"), "100,00,250,00");
    renomeia("AGENCIA");
    EXPECT_EQ(digitaAdiantado("lock tables hstcobra write", "do sleep(0.8)", "300", "400"), "300,00,400,00");
    renomeia("BANCO");
    // With a wait of three seconds the text typed ahead is given up and the user is told. 500 is
    // saved in the first row, while the second keeps 400,00 instead of taking all or part of 600.
    robo.Ok("não teve efeito");
    EXPECT_EQ(digitaAdiantado("lock tables hstcobra write", "do sleep(3)", "500", "600"), "500,00,400,00");
}

TEST_F(EditorDeTabelas, EscInACellThatAColleagueHasChangedLeavesItAsTheyStoredIt) {
    TTabelasAdmin& formas = Abre("EditarFormaPag");
    for (const char* coluna : {"nomeoperadora", "tefredecartao"}) {
        DigitaEm(*formas.Grid1, coluna, "VISA");
        // Written after VISA was typed but before it is saved, so the save finds a stored value
        // other than the one the editor had read.
        Sql({"update formapag set ?='ELO' where descricao='AMERICAN'", Identificador(coluna)});
        robo.Ok("alterado em outra estação");
        Tecla(formas, Qt::CTRL | Qt::Key_S);
        // Esc gives up VISA, and leaving the row with Down must then write nothing. Were the old
        // text or VISA still pending, it would replace ELO here.
        Tecla(formas, Qt::Key_Escape);
        Tecla(formas, Qt::Key_Down);
        EXPECT_EQ(Valor({"select ? from formapag where descricao='AMERICAN'", Identificador(coluna)}), "ELO");
        // Back to AMERICAN, the first row, for the next column.
        Tecla(formas, Qt::Key_Up);
    }
}

TEST_F(EditorDeTabelas, AnAccountIsSetUpForSlipsThroughThreeNestedEditors) {
    TTabelasAdmin& formas = Abre("EditarFormaPag");
    const auto incluiBanco = [](TTabelasAdmin& bancos) {
        Clica(bancos, "Incluir");
        Digita(bancos, "756\nSICOOB\n");
        EXPECT_EQ(bancos.Status()->Estado(), "Gravado");
        SalvaPng(bancos, "tabela_banco");
        Tecla(bancos, Qt::Key_Escape);
    };
    const auto escolheBanco = [](QWidget& busca) {
        // The search must belong to the editor's window that called it, not to the payment forms
        // underneath.
        EXPECT_EQ(busca.windowHandle()->transientParent()->objectName(), "TabelasAdminWindow");
        Clica(busca, "Editar");
        Digita(busca, "Sicoob\n");
    };
    // Handlers are queued in the order in which the windows come up: account search, bank search,
    // bank editor. The last two open while this first handler is still running, from its F3.
    robo.Janela("Conta Corrente", [](QWidget& busca) {
        Clica(busca, "Editar");
        TTabelasAdmin* editor = nullptr;
        // The payment forms editor has the same type and is open too, so the accounts editor is
        // told apart by its caption.
        for (TForm* form : FormsAbertos()) {
            if (form->windowTitle().startsWith(" Conta Corrente")) editor = dynamic_cast<TTabelasAdmin*>(form);
        }
        // A failed ASSERT leaves only this lambda; the test itself goes on after it.
        ASSERT_TRUE(editor);
        TTabelasAdmin& contas = *editor;
        Clica(contas, "Incluir");
        // The first Enter accepts the proposed id, the second leaves the name for the bank column,
        // where F3 opens the search.
        Digita(contas, "\nCOBRANCA\n");
        Tecla(contas, Qt::Key_F3);
        Digita(contas, "12345-7\n");
        // The Enter after lpadrao moves on to layoutcnab, which takes 240. The layout name is
        // expected back as lPadrao, so its capitals come from the editor and not from the typing.
        DigitaEm(*contas.Grid1, "layoutboleto", "lpadrao\n240\n");
        // Enter on the last column has to lead out of the grid to the first field beside it.
        contas.Grid1->SelecionaColuna(static_cast<int>(contas.Grid1->Colunas().size()) - 1);
        Digita(contas, "\n");
        EXPECT_EQ(contas.ControleAtivo(), ControleDe(contas, "Nome Cedente"));
        Preenche(ControleDe(contas, "Carteira"), "1");
        Preenche(ControleDe(contas, "Nosso Número"), "100");
        Preenche(ControleDe(contas, "% Multa"), "2,00");
        Tecla(contas, Qt::CTRL | Qt::Key_S);
        // Counts the edit controls bound to the same dataset as the grid, so a field that is
        // dropped or bound elsewhere changes the total.
        const auto daFicha = [&](const QWidget* controle) {
            const auto* edit = dynamic_cast<const TEdit*>(controle);
            return edit && edit->Dataset() == contas.Grid1->Dataset();
        };
        EXPECT_EQ(std::ranges::count_if(contas.findChildren<QWidget*>(), daFicha), 28);
        SalvaPng(contas, "tabela_conta");
        Clica(contas, "Saída");
        // The search must have read its rows again once the editor closed: CAIXA and the new
        // COBRANCA. COB is then enough to pick it for the payment form.
        EXPECT_EQ(ControleDe<TGrade>(busca)->Dataset()->Total(), 2);
        Digita(busca, "COB\n");
    });
    robo.Janela("Relação de Bancos", escolheBanco).Janela<TTabelasAdmin>(incluiBanco);
    formas.Grid1->SelecionaColuna("clienteconta");
    Tecla(formas, Qt::Key_F3);
    Clica(formas, "Salvar");
    // The last part is a comparison, so the fine typed as 2,00 shows as 1 when it was stored as 2.
    EXPECT_EQ(Valor("select concat_ws('/',nomebanco,numeroconta,id_contacorrente,layoutboleto,layoutcnab,carteira,"
                    "nossonumero,multa=2) from conta where clienteconta='COBRANCA'"),
              "Sicoob/12345-7/2/lPadrao/240/1/100/1");
    EXPECT_EQ(Valor("select clienteconta from formapag where descricao='AMERICAN'"), "COBRANCA");
}

TEST_F(EditorDeTabelas, AStoredNameChangesOnlyWithAYes) {
    TcDb->Rede.Executa("delete from taboco");
    TcDb->Rede.Executa("insert into taboco (ocorrencia) values ('RETORNAR')");
    TcDb->Rede.Executa("insert into ocorreu (cliente,ocorrencia) values ('ACME','RETORNAR')");
    // Each table holds one row, so the cross join gives one string with the stored name before the
    // slash and the place that uses it after.
    const auto nomes = [] { return Valor("select concat(t.ocorrencia,'/',o.ocorrencia) from taboco t,ocorreu o"); };
    TTabelasAdmin& ocorrencias = Abre("EditarTabOco");
    robo.Ok("não tem filtro").Ok("não tem filtro");
    Tecla(ocorrencias, Qt::CTRL | Qt::Key_F);
    Tecla(ocorrencias, Qt::ALT | Qt::Key_F);
    // As if the list were for searching.
    robo.Nao("[RETORNAR] passa a se chamar [PAGOU], também onde já é usado");
    DigitaEm(*ocorrencias.Grid1, "ocorrencia", "PAGOU\n");
    // A No must end the edit altogether; otherwise PAGOU would stay pending and the next save
    // could write it.
    EXPECT_FALSE(ocorrencias.Tabela.Dados.EmEdicao());
    EXPECT_EQ(Celulas(*ocorrencias.Grid1, "ocorrencia"), "RETORNAR");
    EXPECT_EQ(nomes(), "RETORNAR/RETORNAR");

    robo.Sim("passa a se chamar");
    DigitaEm(*ocorrencias.Grid1, "ocorrencia", "LIGAR\n");
    EXPECT_EQ(nomes(), "LIGAR/LIGAR");

    // Nor does one that nothing uses yet give way to the next.
    TcDb->Rede.Executa("update ocorreu set ocorrencia=''");
    robo.Nao("[LIGAR] passa a se chamar [VISITAR]");
    DigitaEm(*ocorrencias.Grid1, "ocorrencia", "VISITAR\n");
    EXPECT_EQ(nomes(), "LIGAR/");
}

// The No concerns the name alone. With the change to agencia still in the row, Insert must get
// through to a new row, and only one answer is queued for the rename.
TEST_F(EditorDeTabelas, AfterANoInsertAddsTheOtherNameAlsoWhereTheRowHasOtherChanges) {
    TTabelasAdmin& contas = Abre("EditarConta");
    DigitaEm(*contas.Grid1, "agencia", "123\n");
    robo.Nao("[CAIXA] passa a se chamar [BRADESCO]");
    DigitaEm(*contas.Grid1, "clienteconta", "BRADESCO\n");
    Tecla(contas, Qt::Key_Insert);
    EXPECT_TRUE(contas.Tabela.Dados.Incluindo());
}

TEST_F(EditorDeTabelas, ANameThatTheTableTidiesIsAskedAboutOnce) {
    TcDb->Rede.Executa("delete from motivocancela");
    TcDb->Rede.Executa("insert into motivocancela (descricao) values ('Preço')");
    TTabelasAdmin& motivos = Abre("EditarMotivoCancela");
    robo.Sim("[Preço] passa a se chamar");
    // The table stores prazo as Prazo. That change of capitals must not count as another rename
    // when Ctrl+S saves, so a single Sim is queued.
    DigitaEm(*motivos.Grid1, "descricao", "prazo\n");
    Tecla(motivos, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Valor("select descricao from motivocancela"), "Prazo");
}

TEST_F(EditorDeTabelas, TheNextRowIsNotTypedOverTheOneJustAdded) {
    // Linha fills a whole row, and its last Enter saves it: one value for taboco, a date and two
    // numbers for dolar. Primeiro is the text that must still be there at the end.
    const struct {
        const char *Entrada, *Tabela, *Coluna, *Linha, *Primeiro, *Segundo;
    } casos[] = {{"EditarTabOco", "taboco", "ocorrencia", "RECADO\n", "RECADO", "VIAJOU"},
                 {"EditarDolar", "dolar", "data", "28/12/2026\n5,1\n5,2\n", "28/12/2026", "29/12/2026"}};
    for (const auto& caso : casos) {
        TcDb->Rede.Executa({"delete from ?", Identificador(caso.Tabela)});
        TTabelasAdmin& tabela = Abre(caso.Entrada);
        Tecla(tabela, Qt::Key_Insert);
        Digita(tabela, caso.Linha);
        robo.Nao(QString("[%1] já foi gravado. Deseja trocá-lo por [%2]").arg(caso.Primeiro, caso.Segundo));
        // Typed without Insert, as by someone who expects to be on a fresh row already. The cursor
        // is still on the saved row, so the editor asks before replacing its value, and the No
        // keeps Primeiro.
        Digita(tabela, QString(caso.Segundo) + "\n");
        EXPECT_FALSE(tabela.Tabela.Dados.EmEdicao());
        EXPECT_EQ(Celulas(*tabela.Grid1, caso.Coluna), caso.Primeiro);
    }
}

TEST_F(EditorDeTabelas, ANumberTypedAnewOnceANewRowIsDroppedIsNotForAnotherRow) {
    const std::pair<const char*, std::function<void(TTabelasAdmin&)>> gestos[] = {
        {"Cancelar", [](TTabelasAdmin& formas) { Clica(Botao(formas, "BtCancelar")); }},
        {"Esc",
         [&](TTabelasAdmin& formas) {
             // The first Esc comes before any answer is queued, since it only leaves the cell
             // being typed. The second one drops the new row, and that one asks.
             Tecla(formas, Qt::Key_Escape);
             robo.Sim("descarta o que não foi gravado");
             Tecla(formas, Qt::Key_Escape);
         }},
    };
    for (const auto& [gesto, desiste] : gestos) {
        SCOPED_TRACE(gesto);
        TTabelasAdmin& formas = Abre("EditarFormaPag");
        // Ordering by recno makes the comparison independent of the order in the grid.
        const QString antes = Valor("select group_concat(administracao order by recno) from formapag");
        Tecla(formas, Qt::Key_Insert);
        DigitaEm(*formas.Grid1, "descricao", "VALE");
        DigitaEm(*formas.Grid1, "administracao", "44");
        desiste(formas);
        robo.Nao("passa a se chamar [4]");
        // The number is typed again as if the new row were still there. It has to meet the rename
        // question on the name column, not slip into administracao of an existing row.
        Digita(formas, "4\n");
        Clica(formas, "Salvar");
        EXPECT_EQ(Valor("select group_concat(administracao order by recno) from formapag"), antes);
    }
}

TEST_F(EditorDeTabelas, ATextTypedAnewOnceANewRowIsDroppedIsNotForAnotherRow) {
    TcDb->Rede.Executa("delete from setor");
    TcDb->Rede.Executa("insert into setor (descricao,missao) values ('Vendas','Vender')");
    TTabelasAdmin& setores = Abre("EditarSetor");
    Tecla(setores, Qt::Key_Insert);
    // Here the dropped text was in a memo outside the grid. What is typed after Cancelar must not
    // go into the mission of Vendas, the row that is left; it meets the rename question instead.
    Foco(ControleDe<TMemo>(setores));
    Digita(setores, "Cobar");
    Clica(Botao(setores, "BtCancelar"));
    robo.Nao("passa a se chamar");
    Digita(setores, "Cobrar\n");
    Clica(setores, "Salvar");
    EXPECT_EQ(Valor("select concat(descricao,missao) from setor"), "VendasVender");
}

TEST_F(EditorDeTabelas, WithoutRightsTheTableIsOnlySeen) {
    // Checked while the rights are still granted, so that the disabled buttons below can be put
    // down to the rights taken away.
    EXPECT_TRUE(Botao(Abre("EditarEstado"), "BtImprimir")->isEnabled());
    for (const char* verbo : {"incluir", "alterar", "excluir", "imprimir"})
        DefineDireito(QString("estado") + verbo, false);
    TTabelasAdmin& estados = Abre("EditarEstado");
    for (const char* nome : {"BtIncluir", "BtEditar", "BtExcluir", "BtImprimir", "BtFiltro"}) {
        EXPECT_FALSE(Botao(estados, nome)->isEnabled()) << nome;
    }
    robo.Ok("ANA você não tem direito a alterar este arquivo, operação abortada !!!");
    Digita(estados, "X");
    // Answers are used in order: the refusal to insert belongs to Insert, the unavailable command
    // to Alt+E.
    robo.Ok("não tem direito a incluir").Ok("[Excluir] não está disponível agora");
    Tecla(estados, Qt::Key_Insert);
    Tecla(estados, Qt::ALT | Qt::Key_E);
    EXPECT_FALSE(estados.Tabela.Dados.EmEdicao());
    EXPECT_EQ(estados.windowTitle(), " Estados / Províncias - 29 Registro(s)");
}

TEST_F(EditorDeTabelas, ARefusalSelectsItsColumnAndEscDoesNotCloseAnEdit) {
    TTabelasAdmin& formas = Abre("EditarFormaPag");
    // The wrong letter is accepted while typing and refused only on saving, which leaves time to
    // move to another field first.
    DigitaEm(*formas.Grid1, "usarboleto", "x\n");
    Preenche(ControleDe(formas, "Qtde parcelas"), "3\n");
    // From a field beside the grid, Esc goes back to the grid and leaves both the form and the
    // edit open.
    Tecla(formas, Qt::Key_Escape);
    ASSERT_TRUE(formas.isVisible());
    EXPECT_EQ(formas.ControleAtivo(), formas.Grid1);
    robo.Ok("deve ser preenchido com (S=Sim ou N=Não)");
    Clica(formas, "Salvar");
    // The refusal brings the cursor to the offending column, and the row stays in edit so that it
    // can be corrected.
    EXPECT_EQ(formas.ControleAtivo(), formas.Grid1);
    EXPECT_TRUE(formas.Grid1->NaColuna("usarboleto"));
    EXPECT_EQ(formas.Status()->Estado(), "Alteração");
}

TEST_F(EditorDeTabelas, DeletingAsksOnlyWhenTheSwitchIsOn) {
    TTabelasAdmin& formas = Abre("EditarFormaPag");
    DefineInterruptor("confirmaexclusao");
    // From 10 rows, the No leaves 10 and the Sim leaves 9. The third click, with the switch off,
    // deletes without a question and leaves 8.
    robo.Nao("deseja excluir este registro").Sim("deseja excluir este registro");
    Clica(formas, "Excluir");
    Clica(formas, "Excluir");
    DefineInterruptor("confirmaexclusao", false);
    Clica(formas, "Excluir");
    EXPECT_EQ(formas.windowTitle(), " Forma de Pagamento - 8 Registro(s)");
    EXPECT_EQ(Valor("select count(*) from formapag"), "8");
}

TEST_F(EditorDeTabelas, ASortKeepsTheFilterAndCancelBringsBackTheEntrysRows) {
    TcDb->Rede.Executa(
        "insert into conta (id_contacorrente,clienteconta,ativa,tipo) values (2,'VELHA','N','I'), "
        "(3,'APLIC','S','I')");
    TTabelasAdmin& contas = Abre("EditarConta");
    Tecla(contas, Qt::ALT | Qt::Key_F);
    Digita(contas, "i");
    // The backspace empties the field for active accounts, so that inactive ones are found too;
    // otherwise VELHA would be missing from the result.
    Preenche(ControleDe(contas, "FtCprAtiva"), "\b");
    SalvaPng(contas, "tabela_filtro");
    Clica(contas, "Filtrar");
    EXPECT_EQ(Celulas(*contas.Grid1, "clienteconta"), "VELHA,APLIC");
    EXPECT_EQ(contas.Grid1->Celula(0, "agencia").Fundo, Cores::Vermelho);
    EXPECT_EQ(Botao(contas, "BtFiltro")->toolTip(), "Filtro ativo");

    DigitaEm(*contas.Grid1, "agencia", "12\n");
    // The first click on the title is answered No and keeps the edit; the second is answered Sim,
    // loses it and sorts.
    robo.Nao("[Alteração]").Sim("serão perdidos");
    ClicaTitulo(*contas.Grid1, "clienteconta");
    EXPECT_TRUE(contas.Tabela.Dados.EmEdicao());
    ClicaTitulo(*contas.Grid1, "clienteconta");
    // The names give APLIC,VELHA and the two empty agencia cells give the final comma, so the 12
    // is gone.
    EXPECT_EQ(Celulas(*contas.Grid1, "clienteconta") + Celulas(*contas.Grid1, "agencia"), "APLIC,VELHA,");
    // The current record is still VELHA, although sorting moved it from the first row to the
    // second.
    EXPECT_EQ(contas.Tabela.Dados["clienteconta"].Texto(), "VELHA");

    Tecla(contas, Qt::CTRL | Qt::Key_F);
    Clica(contas, "Cancelar");
    // Cancelar in the filter goes back to the active accounts that the entry opens with, still
    // sorted by name.
    EXPECT_EQ(Celulas(*contas.Grid1, "clienteconta"), "APLIC,CAIXA");
    EXPECT_EQ(Botao(contas, "BtFiltro")->toolTip(), "Filtrar");
}

TEST_F(EditorDeTabelas, TheCaptionCountsTheFilteredRows) {
    Sql("delete from cidade");
    Sql("insert into cidade (cidade) values ('Santos'), ('Santo André'), ('Recife')");
    TTabelasAdmin& cidades = Abre("EditarCidade");
    // SANTO has to match Santos and Santo André regardless of case. The apostrophe in D'OESTE has
    // to reach the query as plain text and find nothing, rather than break it.
    for (const auto& [texto, titulo] :
         {std::pair{"SANTO", "Cidades - 2 Registro(s)"}, {"D'OESTE", "Cidades - 0 Registro(s)"}}) {
        Clica(cidades, "Filtro");
        Preenche(ControleDe(cidades, "FtCidadeDescricao"), texto);
        Clica(cidades, "Filtrar");
        // Sorting comes between the filter and the check, so the caption must still count the
        // filtered rows afterwards.
        ClicaTitulo(*cidades.Grid1, "cidade");
        EXPECT_EQ(cidades.windowTitle(), titulo);
    }
}

TEST_F(EditorDeTabelas, SortingTheHistoryByClientReachesEveryRow) {
    TcDb->Rede.Executa("insert into cliente (id_cliente,fantasia) values (71,'ZELIA'), (72,'ABEL')");
    // The ids run over 71, 72 and 73, with 34 rows each, and 73 has no client. Sorted by name, the
    // nameless rows take 0 to 33, ABEL 34 to 67 and ZELIA 68 to 101.
    TcDb->Rede.Executa("insert into ocorreuhst (id_cliente) select 71+seq mod 3 from seq_1_to_102");
    TTabelasAdmin& historico = Abre("EditarOcorreuHst");
    // Only 100 of the 102 rows are read at first. Sorting just those would leave no row 101 to
    // look at below.
    EXPECT_EQ(historico.Tabela.Dados.Total(), 100);
    ClicaTitulo(*historico.Grid1, "nomecliente");
    EXPECT_EQ(historico.Grid1->Celula(34, "nomecliente").Texto + historico.Grid1->Celula(101, "nomecliente").Texto,
              "ABELZELIA");
    SalvaPng(historico, "tabela_ocorreuhst");
    ClicaTitulo(*historico.Grid1, "empresa");
    EXPECT_EQ(historico.windowTitle(), " Registro de cobranças - 102 Registro(s)");

    robo.Ok("esta celula não permite ordenação");
    ClicaTitulo(*Abre("EditarSetor").Grid1, "nomeresponsavel");
}

TEST_F(EditorDeTabelas, ContactsAndAgreementsOfAHiddenCompanyAreLeftOutInAnyOrder) {
    for (const auto& [tabela, metodo] : {std::pair{"ocorreuhst", "EditarOcorreuHst"}, {"bordero", "EditarBordero"}}) {
        // OCULTA is the row to be hidden. A row without a company stays visible, and Matriz counts
        // as MATRIZ in spite of its capitals.
        TcDb->Rede.Executa({"insert into ? (empresa) values ('Matriz'),('OCULTA'),(null)", Identificador(tabela)});
        TTabelasAdmin& editor = Abre(metodo);
        EXPECT_EQ(editor.Tabela.Dados.Total(), 2) << tabela;
        // Sorting reads the rows again, and the restriction must hold in that query too.
        ClicaTitulo(*editor.Grid1, "empresa");
        EXPECT_EQ(editor.Tabela.Dados.Total(), 2) << tabela;
    }
}

TEST_F(EditorDeTabelas, WhoeverSeesOnlyTheirOwnTitlesStillSeesTheAgreementThatTheyTyped) {
    TcDb->Rede.Executa(
        "insert into bordero (documento,id_titulo) values ('TYPED',null),('CO-01/02',null),('CO-02/02',5)");
    DefineDireito("cprverusuariologado", false);
    // CO-01/02 is left out although its id_titulo is null like that of TYPED, so a missing title
    // id alone does not make a row visible.
    EXPECT_EQ(Celulas(*Abre("EditarBordero").Grid1, "documento"), "TYPED");
}

TEST_F(EditorDeTabelas, AnInstalmentReceivedWhileTheBorderoIsOpenIsSettledThereOnceItIsReadAgain) {
    Sql("insert into recpag (id_titulo,tipo) values (5,'2')");
    Sql("insert into bordero (id_titulo,ocorrencia) values (5,'Pendente')");
    TTabelasAdmin& bordero = Abre("EditarBordero");
    // The instalment is settled behind the open editor, and the test never touches the bordero row
    // itself: the change from Pendente to Liquidado has to come from Refresh.
    Sql("update recpag set tipo='4',datapagamento='2024-03-15'");
    Clica(bordero, "Refresh");
    EXPECT_EQ(Celulas(*bordero.Grid1, "ocorrencia"), "Liquidado");
}

TEST_F(EditorDeTabelas, TheBorderoIsFilteredByDueDate) {
    TcDb->Rede.Executa(
        "insert into bordero (documento,datavencimento) values "
        "('A','2024-01-31'),('B','2024-02-01'),('C','2024-02-29'),"
        "('D','2024-03-01')");
    TTabelasAdmin& bordero = Abre("EditarBordero");
    Clica(bordero, "Filtro");
    // Both limits are inclusive: B and C fall exactly on them, while A and D lie one day outside.
    Preenche(ControleDe(bordero, "Vencimento Começo"), "01/02/2024");
    Preenche(ControleDe(bordero, "Vencimento Fim"), "29/02/2024");
    Clica(bordero, "Filtrar");
    EXPECT_EQ(Celulas(*bordero.Grid1, "documento"), "B,C");
    EXPECT_EQ(bordero.windowTitle(), " Borderô de Recebimentos Parcelados - 2 Registro(s)");
}

TEST_F(EditorDeTabelas, ACentresAccountsFollowItAndAreCheckedAndSorted) {
    TTabelasAdmin& centros = Abre("EditarCcustoP");
    EXPECT_EQ(centros.windowTitle(), " Centro de Resultado - 6 Registro(s)");
    // Moving the main grid to a centre must make the second grid show that centre's accounts.
    centros.Tabela.Dados.Localiza("descricao", "PESSOAL");
    TGrade& contas = *centros.DbgQuery;
    EXPECT_EQ(Celulas(contas, "secundario"), "FERIAS,FGTS,INSS,SALARIO");

    TcDb->Rede.Executa("insert into ccustos (descricao,codigo,id_planoconta) values ('Abono','9',77)");
    Clica(Botao(centros, "BtIncluirAux"));
    robo.Ok("ANA, plano de contas [XYZ] não encontrado !!!");
    Digita(centros, "XYZ\n\n");
    Digita(centros, "Abono\n");
    Clica(Botao(centros, "BtSalvarAux"));
    // Only the account's name was typed: the centre comes from the main grid's row and 77 from the
    // ccustos row inserted above.
    EXPECT_EQ(Valor("select concat(principal,id_planoconta) from prisec where secundario='Abono'"), "PESSOAL77");
    Clica(Botao(centros, "BtIncluirAux"));
    Digita(centros, "FRETE\n");
    // With the focus in the main grid, Esc must lead back to the unsaved account instead of
    // closing the form. The next two Esc then ask: No keeps the insert, Sim drops it.
    Foco(centros.Grid1);
    Tecla(centros, Qt::Key_Escape);
    EXPECT_EQ(centros.ControleAtivo(), &contas);
    robo.Nao("descarta o que não foi gravado").Sim("descarta o que não foi gravado");
    Tecla(contas, Qt::Key_Escape);
    EXPECT_TRUE(contas.Dataset()->Incluindo());
    Tecla(contas, Qt::Key_Escape);
    EXPECT_FALSE(contas.Dataset()->Incluindo());
    ClicaTitulo(contas, "codigocontabil");
    EXPECT_EQ(contas.Dataset()->Total(), 5);
    // Abono has code 9 and sorts last of the five accounts, after the four that were there before.
    EXPECT_EQ(contas.Celula(4, "secundario").Texto, "Abono");
    SalvaPng(centros, "tabela_ccustop");

    DefineDireito("CprAlterarPriSec", false);
    robo.Ok("você não tem direito a alterar essa tabela !!!");
    DigitaEm(*Abre("EditarCcustoP").DbgQuery, "secundario", "X");
}

TEST_F(EditorDeTabelas, EnvelopeNumberingSkipsExistingNumbers) {
    TcDb->Rede.Executa("insert into envelope (numero,usado) values ('3','S'), ('4','S')");
    TTabelasAdmin& envelopes = Abre("EditarEnvelope");
    Clica(envelopes, "Gerar Números");
    // Fills both ends of the range with 1. The first Siga is refused because the final number must
    // exceed the initial one, and the second runs with 1 to 10.
    Digita(envelopes, "1\n1");
    robo.Ok("maior que o Inicial").Ok("concluída com sucesso");
    Clica(envelopes, "Siga");
    Preenche(ControleDe(envelopes, "Final"), "10");
    Clica(envelopes, "Siga");
    // Of the ten numbers, 3 and 4 exist already and keep usado S, so eight are added. The memo
    // lists the two that were skipped.
    EXPECT_EQ(Valor("select count(*) from envelope where usado='N'"), "8");
    EXPECT_EQ(envelopes.Tabela.Dados.Total(), 10);
    EXPECT_EQ(ControleDe<TMemo>(envelopes)->Texto(), "3\n4");
}

TEST_F(EditorDeTabelas, ASubTableListsAndStampsOnlyItsOwnersRows) {
    Sql("insert into localcargadescarga (id_tabela,tipo,cargadescarga,cidade) values (7,'MDFe','C','Velha'), "
        "(7,'MDFe','D','Descarga'), (7,'CTe','C','Outro tipo'), (8,'MDFe','C','Outro dono')");
    // Only Velha matches all three parts of the link; the other rows differ in direction, type or
    // owner. The lower-case c still finds the rows stored with C.
    TTabelasAdmin& locais = Abre("Editarlocalcargadescarga", {.Vinculo = {"7", "MDFe", "c"}});
    Clica(locais, "Incluir");
    DigitaEm(*locais.Grid1, "cidade", "Nova\nBA\n");
    EXPECT_EQ(locais.windowTitle(), " Local carregamento - MDFe - 2 Registro(s)");
    // Nova is listed only if the editor stamped the owner's values on it, as just the city and
    // state were typed.
    EXPECT_EQ(Celulas(*locais.Grid1, "cidade"), "Nova,Velha");

    // Rows with another registro in the same table, which the E530 editor must leave out.
    Sql("insert into spede520_e530 (registro) values (''), ('E520')");
    for (const auto& [metodo, registro] :
         {std::pair{"EditarSpedF1200", "1200"}, {"EditarSpedF1210", "1210"}, {"EditarSpedE520_E530", "E530"}}) {
        TTabelasAdmin& sped = Abre(metodo, {.Argumento = registro});
        Clica(sped, "Incluir");
        DigitaEm(*sped.Grid1, "empresa", "MATRIZ\n");
        Clica(sped, "Salvar");
        EXPECT_EQ(Celulas(*sped.Grid1, "registro"), registro);
    }
}

TEST_F(EditorDeTabelas, AVariantHasItsOwnCaptionAndRightsAndAnUnknownOneOpensNothing) {
    // Neither request names a known variant, one by a wrong argument and the other by none, so no
    // form may open.
    EditarTabela({.Metodo = "EditarKitPrima", .Argumento = "Outro"});
    EditarTabela({.Metodo = "EditarSpedE520_E530"});
    EXPECT_TRUE(FormsAbertos().empty());

    for (const char* chave : {"producaokitprimaincluir", "producaokitprimaexcluir", "receitaexcluir", "incluirkit"})
        DefineDireito(chave, false);
    TTabelasAdmin& receitas = Abre("EditarKitPrima", {.Argumento = "Produção"});
    EXPECT_EQ(receitas.windowTitle(), " Kit de Matéria Prima - 0 Registro(s)");
    EXPECT_TRUE(Botao(receitas, "BtIncluirAux")->isEnabled());
    EXPECT_FALSE(Botao(receitas, "BtExcluir")->isEnabled());
    // The same denied rights give different results by variant: Gourmet may still insert, while
    // Outro may not.
    EXPECT_TRUE(Botao(Abre("EditarKit", {.Argumento = "Gourmet"}), "BtIncluir")->isEnabled());
    EXPECT_FALSE(Botao(Abre("EditarKit", {.Argumento = "Outro"}), "BtIncluir")->isEnabled());
}

TEST_F(EditorDeTabelas, OpeningByNameChecksTheRightAndWaitsForTheEditor) {
    // The handler has to be queued first, because the editor comes up and is dealt with before the
    // call below returns.
    robo.Janela<TTabelasAdmin>([](TTabelasAdmin& centros) { EXPECT_FALSE(centros.isMaximized()); });
    AbrirTabelaPorNome({.Tabela = "CentroResultados", .Direito = "cprvercprincipal"});

    DefineDireito("cprvercprincipal", false);
    robo.Ok("ANA, você não tem direito a ver essa tabela, fale com seu SUPERVISOR !!!");
    AbrirTabelaPorNome({.Tabela = "CentroResultados", .Direito = "cprvercprincipal"});
    for (const char* nome : {"vendedor", "senhagrapelido", "tipo", "clipot"}) AbrirTabelaPorNome({nome});
    EXPECT_TRUE(FormsAbertos().empty());

    QString cliente;
    // Clients go to this hook instead of a table editor, and the requested position arrives as the
    // name.
    Navegacao.EditarCliente = [&](const TAberturaCadastro& pedido) { return cliente = pedido.Nome; };
    AbrirTabelaPorNome({.Tabela = "Cliente", .Posicao = "ABEL"});
    EXPECT_EQ(cliente, "ABEL");
}

TEST_F(EditorDeTabelas, OpensFromAFieldOnTheRowThatItNames) {
    TcDb->Rede.Executa(
        "insert into conta (clienteconta,empresa,multa,ativa) values "
        "('BRADESCO','MATRIZ',1,'S'), ('ITAU','FILIAL',2,'S'), ('ITAU','MATRIZ',3,'S')");
    const struct {
        // Multa serves to identify the row. Case is ignored in the name, and the company decides
        // between the two ITAU rows. An unknown company falls back to the first ITAU, and the
        // unknown SAFRA leaves the editor on BRADESCO.
        QString Nome, Empresa, Multa;
    } casos[] = {{"ITAU", "MATRIZ", "3"}, {"itau", "FILIAL", "2"}, {"ITAU", "SUL", "2"}, {"SAFRA", "MATRIZ", "1"}};
    for (const auto& [nome, empresa, multa] : casos) {
        AbrirTabelaPorNome({.Tabela = "Conta", .Posicao = nome, .Empresa = empresa});
        auto* contas = FormAberto<TTabelasAdmin>();
        ASSERT_TRUE(contas);
        EXPECT_EQ(contas->Tabela.Dados["multa"].Valor().Inteiro(), multa.toInt())
            << qPrintable(nome + " of " + empresa) << ": the side page would change another account";
        FechaSemGravar(*contas);
        // Deletes the closed editor now, so that FormAberto finds the one opened in the next
        // round.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

TEST_F(EditorDeTabelas, ALinkLeadsToItsTitleItsProfileOrItsRecord) {
    std::vector<TAberturaContas> pedidos;
    Navegacao.AbrirContas = [&](const TAberturaContas& pedido) { pedidos.push_back(pedido); };
    TcDb->Rede.Executa("insert into recpag (recno,tipo) values (123,'7')");
    TcDb->Rede.Executa("insert into hstconta (recno) values (124)");
    robo.Ok("Arquivo de Histórico").Ok("Registro não encontrado");
    // 123 is in recpag and is handed to AbrirContas, 124 is only in hstconta and gets the history
    // message, and 125 is in neither and is not found.
    for (const char* recno : {"123", "124", "125"}) AbrirDocumentoVinculado({"Financeiro", recno});
    AbrirDocumentoVinculado({.Tipo = "Financeiro", .Documento = "PESSOAL", .Perfil = TPerfilContas::Pagas});
    // An ASSERT, because the lines below index both requests: one from the record 123, one from
    // the profile.
    ASSERT_EQ(pedidos.size(), 2);
    EXPECT_EQ(pedidos[0].Registro, 123);
    EXPECT_EQ(pedidos[0].TipoSelecionado, TTipoTitulo::NaoPagar);
    EXPECT_EQ(pedidos[1].Tipos, (std::vector{TTipoTitulo::Pago, TTipoTitulo::ComissaoPaga}));
    EXPECT_TRUE(pedidos[1].PeriodoRealizado);

    TcDb->Rede.Executa("insert into sindicatojuridico (recno,sede) values (1,'A'), (2,'B')");
    robo.Janela<TTabelasAdmin>([](TTabelasAdmin& juridico) {
        ClicaTitulo(*juridico.Grid1, "sede");
        // The link shows record 2 alone, and sorting must not bring back the other row.
        EXPECT_EQ(Celulas(*juridico.Grid1, "sede"), "B");
        Clica(juridico, "Filtro");
        SalvaPng(juridico, "tabela_juridico");
    });
    AbrirDocumentoVinculado({"sindicatojuridico", "2"});
}

}  // namespace
}  // namespace torvic
