/*
 * Drives combo boxes with simulated keys, mouse clicks and input method events, then checks their
 * text, the focus and whether the list is open. The fields are mounted on a small form; Digita and
 * Tecla send keys to that form, where a line break acts as Enter, while keys for an open list go
 * to its view. Letters typed in quick succession form one search, so tests that start a new word
 * wait longer than Qt's keyboard input interval. Much of what is checked is to which field a key
 * belongs when a list closes or the focus moves.
 */
#include <QInputMethodEvent>
#include <QTabWidget>
#include <QTest>

#include "platform/widgets/cadastro.h"

namespace torvic {
namespace {

TEST(Combo, ANameWithABlankIsTypedWholeOnAListAndEnterMovesOn) {
    TForm form("Custódia");
    auto* conta = new TCombo({.Itens = {"BRADESCO 1", "BRADESCO 2", "CAIXA"}});
    auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}});
    form.Monta({conta, forma});
    form.show();
    Foco(conta);
    // Both accounts share "BRADESCO ", so the blank and the 2 must join the search instead of
    // opening the list. The line break then moves to the second field.
    Digita(form, "BRADESCO 2\nCHEQUE");
    EXPECT_EQ(conta->Texto(), "BRADESCO 2");
    EXPECT_EQ(forma->Texto(), "CHEQUE");
    // Case and accents are ignored, and so is the apostrophe: "ot'avio g" finds the same name as
    // "OTAVIO G". Each round starts on "Otávio", so an apostrophe alone leaves that choice in
    // place.
    for (const auto& [digitado, escolhe] : {std::pair("OTAVIO G", "Otávio Garçom"),
                                            {"iris", "Íris"},
                                            {"otavio", "Otávio"},
                                            {"'", "Otávio"},
                                            {"ot'avio g", "Otávio Garçom"}}) {
        auto* vendedor = new TCombo({.Itens = {"Otávio", "Otávio Garçom", "Íris"}});
        vendedor->setCurrentIndex(0);
        TForm comissao("Comissão");
        comissao.Monta({vendedor});
        comissao.show();
        Foco(vendedor);
        Digita(comissao, digitado);
        EXPECT_EQ(vendedor->Texto(), escolhe) << digitado;
    }

    auto* empresas = new TListaMarcavel({"LOJA CENTRO", "LOJA SUL"});
    TForm acesso("Acesso");
    acesso.Monta({empresas});
    acesso.show();
    Foco(empresas);
    Digita(acesso, "LOJA SUL");
    // The blank inside the name belongs to the search and must not tick the item.
    EXPECT_EQ(empresas->Marcados(), QStringList());

    // Once the interval has passed, the search is over and Space ticks the item that was found.
    QTest::qWait(QApplication::keyboardInputInterval() + 50);
    Tecla(acesso, Qt::Key_Space);
    EXPECT_EQ(empresas->Marcados(), QStringList("LOJA SUL"));
    acesso.close();
    // With no search running, Space opens the combo's list just as F3 does.
    for (const Qt::Key tecla : {Qt::Key_Space, Qt::Key_F3}) {
        Foco(conta);
        Tecla(form, tecla);
        ASSERT_TRUE(QApplication::activePopupWidget());
        QApplication::activePopupWidget()->close();
    }
}

TEST(Combo, AClickBesideAnOpenListTakesTheNameTypedThereAndReachesTheFieldUnderIt) {
    TForm form("Recebimento");
    auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}});
    auto* historico = new TEdit;
    form.Monta({Linha({forma, historico})});
    Ativa(form);
    // Without a letter the click chooses nothing; with "c" it takes CHEQUE although Enter was not
    // pressed.
    for (const QString digitado : {"", "c"}) {
        Foco(forma);
        forma->showPopup();
        QWidget* lista = QApplication::activePopupWidget();
        ASSERT_TRUE(lista);
        QTest::keyClicks(forma->view(), digitado);
        // An open popup receives clicks outside it as well, so the click goes to the list with the
        // other field's position translated into the list's coordinates.
        QTest::mouseClick(lista, Qt::LeftButton, {}, lista->mapFromGlobal(historico->mapToGlobal(QPoint(9, 9))));
        // The text is typed without setting the focus again, so it lands in the right field only
        // if the click was passed on.
        Digita(form, "chuva");
        EXPECT_EQ(forma->Texto(), digitado.isEmpty() ? "" : "CHEQUE");
        EXPECT_EQ(historico->Texto(), "chuva");
        historico->clear();
    }
}

TEST(Combo, WhatIsTypedOnTheOpenListOfAFieldStandsInItAndMarksTheNameThatItBegins) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"SALVADOR", "SANTOS DUMONT"}, .Editavel = true, .Maiusculas = true});
    form.Monta({cidade});
    Ativa(form);
    Foco(cidade);
    // Opens the list anew for each name and types it letter by letter. Letters outside ASCII come
    // as an input method commit, the way a composed accent does.
    const auto digita = [&](const QString& nome) {
        cidade->showPopup();
        for (const QChar letra : nome) {
            QTest::keyClick(cidade->view(), Qt::Key_Shift);  // capitals come with it
            if (letra.unicode() < 128) {
                QTest::keyClick(cidade->view(), letra.toLatin1());
                continue;
            }
            // Without this attribute Qt would deliver no composed letters to the list in real use,
            // though the event sent below would still arrive.
            ASSERT_TRUE(cidade->view()->testAttribute(Qt::WA_InputMethodEnabled));
            QInputMethodEvent composta;
            composta.setCommitString(letra);
            QCoreApplication::sendEvent(cidade->view(), &composta);
        }
    };
    // "sal" is completed from the list, while "SERRA" begins no item and stays as typed. Accented
    // letters must also turn into capitals.
    for (const auto& [digitado, fica] : {std::pair{"sal", "SALVADOR"},
                                         {"SERRA", "SERRA"},
                                         {"SANT", "SANTOS DUMONT"},
                                         {"São Paulo", "SÃO PAULO"},
                                         {"Águas", "ÁGUAS"}}) {
        digita(digitado);
        QTest::keyClick(cidade->view(), Qt::Key_Return);
        EXPECT_FALSE(QApplication::activePopupWidget());
        EXPECT_EQ(cidade->Texto(), fica);
    }
    // "sala" begins no item. Backspace leaves "sal", which marks SALVADOR, and Down goes from
    // there to SANTOS DUMONT.
    digita("sala");
    QTest::keyClick(cidade->view(), Qt::Key_Backspace);
    QTest::keyClick(cidade->view(), Qt::Key_Down);
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    EXPECT_EQ(cidade->Texto(), "SANTOS DUMONT");
    // The name just chosen must be replaced and not continued.
    Digita(form, "Recife");
    EXPECT_EQ(cidade->Texto(), "RECIFE");
    digita("s");
    // Escape drops the letter typed on the list and brings back the earlier text.
    QTest::keyClick(cidade->view(), Qt::Key_Escape);
    EXPECT_EQ(cidade->Texto(), "RECIFE");
}

TEST(Combo, AQuickClickBesideAnOpenListPressesTheButtonUnderIt) {
    TForm form("Recebimento");
    auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}});
    auto* salva = new QPushButton("Salvar");
    int cliques = 0;
    QObject::connect(salva, &QPushButton::clicked, [&] { ++cliques; });
    form.Monta({Linha({forma, salva})});
    Ativa(form);
    forma->showPopup();
    // The list gets the button's release before the click is handed on.
    QWidget* lista = QApplication::activePopupWidget();
    QTest::mouseClick(lista, Qt::LeftButton, {}, lista->mapFromGlobal(salva->mapToGlobal(QPoint(9, 9))));
    // The click may be passed on through the event loop, so pending events run before the count.
    // Exactly one click means it was neither lost nor doubled.
    QCoreApplication::processEvents();
    EXPECT_EQ(cliques, 1);
}

TEST(Combo, TabAndCommandsTakeTheNameTypedOnAnOpenListAndGoOn) {
    for (const bool editavel : {false, true}) {
        TForm form("Recebimento");
        auto* conta = new TCombo({.Itens = {"BRADESCO", "CAIXA"}});
        auto* forma = new TCombo({.Itens = {"BOLETO", "CHEQUE"}, .Editavel = editavel});
        form.Monta({Linha({forma, conta})});
        Ativa(form);
        for (const QString digitado : {"", "c"}) {
            Foco(forma);
            forma->showPopup();
            ASSERT_TRUE(QApplication::activePopupWidget());
            for (const QChar letra : digitado) QTest::keyPress(forma->view(), letra.toLatin1());
            QTest::keyClick(forma->view(), Qt::Key_Tab);
            EXPECT_FALSE(QApplication::activePopupWidget());
            // Tab both closes the list and moves on, so the "b" typed next chooses BRADESCO in the
            // second field.
            EXPECT_EQ(form.focusWidget(), conta);
            Digita(form, "b");
            EXPECT_EQ(forma->Texto(), digitado.isEmpty() ? "" : "CHEQUE");
            EXPECT_EQ(conta->Texto(), "BRADESCO");
        }
        QString gravado;
        // Each command starts from CHEQUE with the mark moved up to BOLETO. Its handler reads the
        // text, so the marked name must be taken before the command runs, not after it. The
        // exchange empties the result, so that no round can pass on the value of the one before.
        for (const QKeyCombination comando :
             {QKeyCombination(Qt::Key_Insert), Qt::KeypadModifier | Qt::Key_Insert, Qt::CTRL | Qt::Key_S}) {
            forma->DefineTexto("CHEQUE");
            form.Atalho(comando, [&] { gravado = forma->Texto(); });
            Foco(forma);
            forma->showPopup();
            QTest::keyPress(forma->view(), Qt::Key_Up);
            QTest::keyClick(forma->view(), comando.key(), comando.keyboardModifiers());
            EXPECT_FALSE(QApplication::activePopupWidget());
            EXPECT_EQ(std::exchange(gravado, ""), "BOLETO");
        }

        // The mouse has only passed over the other name, as when somebody looks.
        forma->showPopup();
        for (const int nome : {0, 1}) {
            const QModelIndex item = forma->model()->index(nome, 0);
            QTest::mouseMove(forma->view()->viewport(), forma->view()->visualRect(item).center());
        }
        // Makes sure the mouse really moved the mark; otherwise the check below would prove
        // nothing.
        ASSERT_EQ(forma->view()->currentIndex().row(), 1);
        // Control goes down before the S on a real keyboard, and this press alone must not take
        // the name under the mouse. The field keeps BOLETO from the last round above.
        QTest::keyPress(forma->view(), Qt::Key_Control);
        QTest::keyClick(forma->view(), Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(gravado, "BOLETO");
    }
}

TEST(Combo, AFieldWhoseListIsReadOnEnteringItIsTypedOver) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"RECIFE"}, .Editavel = true});
    form.Monta({Linha({new TEdit, cidade})});
    cidade->DefineTexto("RECIFE");
    // New items arrive just as the field is entered. The text must still be selected afterwards,
    // or SANTOS would be added to RECIFE instead of replacing it.
    AoEntrar(cidade, [=] { cidade->DefineItens({"RECIFE", "SALVADOR"}); });
    Ativa(form);
    Digita(form, "\nSANTOS");
    EXPECT_EQ(cidade->Texto(), "SANTOS");
}

TEST(Combo, AListThatWasOnlyLookedAtChangesNothing) {
    for (const bool editavel : {false, true}) {
        for (const auto sai : {Qt::Key_Tab, Qt::Key_Return}) {
            TForm form("Cliente");
            auto* cidade = new TCombo({.Itens = {"RECIFE", "SALVADOR"}, .Editavel = editavel});
            form.Monta({Linha({cidade, new TEdit})});
            Ativa(form);
            Foco(cidade);
            if (editavel) Digita(form, "SANTOS");
            cidade->showPopup();
            // The key that opened the list comes up only when the list already has the keyboard;
            // this release must not count as typing or choosing.
            QTest::keyRelease(cidade->view(), Qt::Key_F3);
            QTest::keyClick(cidade->view(), sai);
            EXPECT_FALSE(QApplication::activePopupWidget());
            // A name that is not in the list survives, and an empty field stays empty instead of
            // taking the first item.
            EXPECT_EQ(cidade->Texto(), editavel ? "SANTOS" : "");
        }
    }
}

TEST(Combo, ANameChosenInAnotherWindowIsTypedOver) {
    TForm form("Inclusão");
    auto* nome = new TEdit;
    form.Monta({{"Nome", nome}});
    Ativa(form);
    // Leaves the cursor behind a typed letter with nothing selected, the state in which new text
    // would otherwise be appended.
    Digita(form, "x");
    {
        TForm lista("Relação");
        Ativa(lista);
        // The name is set while the other window is active; that window is gone at the end of the
        // block, before typing goes on.
        nome->DefineTexto("HELENA");
    }
    Digita(form, "LUA");
    EXPECT_EQ(nome->Texto(), "LUA");
}

TEST(Combo, ARefusedNameIsTypedOver) {
    TForm form("Acesso");
    auto* usuario = new TCombo({.Editavel = true});
    form.Monta({{"Usuário", usuario}});
    Ativa(form);
    Digita(form, "BX");
    {
        TForm mensagem("Atenção");
        Ativa(mensagem);
        // The field gets the focus while its window is still inactive, as when a refusal sends the
        // user back to it. Once the window is active again, typing must give "BIA" and not
        // "BXBIA".
        Foco(usuario);
    }
    Ativa(form);
    Digita(form, "BIA");
    EXPECT_EQ(usuario->Texto(), "BIA");
}

TEST(Combo, ANameWhoseChoiceBringsAMessageIsTypedOver) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"RECIFE", "SALVADOR"}, .Editavel = true});
    form.Monta({cidade});
    bool avisou = false;
    cidade->AoAlterar += [&] {
        // Only the first change shows the message; the letters typed later change the text too and
        // would open it again.
        if (std::exchange(avisou, true)) return;
        TForm mensagem("Atenção");
        Ativa(mensagem);
    };
    Ativa(form);
    Foco(cidade);
    cidade->showPopup();
    QTest::keyClick(cidade->view(), Qt::Key_Down);
    // Enter makes the choice, and the message takes the active window away while the list is still
    // finishing its work.
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    ASSERT_EQ(cidade->Texto(), "RECIFE");
    Ativa(form);
    Digita(form, "OLINDA");
    EXPECT_EQ(cidade->Texto(), "OLINDA");
}

TEST(Combo, AnEditableListTakesWhatItsColumnHoldsOrAWholeItem) {
    TCadastro form;
    // Shows "Sergipe" but stores "SE". The column holds two characters, so "MGXYZ" is cut to "MG",
    // while a whole item is accepted although it is longer than the column.
    auto* uf = new TCombo(form.Dados, "uf", {.Itens = {"Sergipe"}, .Valores = {"SE"}, .Editavel = true});
    form.Corpo()->addWidget(uf);
    // The form is already visible, and a widget added afterwards stays hidden until it is shown.
    uf->show();
    for (const auto& [digitado, gravado] : {std::pair{"MGXYZ", "MG"}, {"Sergipe", "SE"}}) {
        Preenche(uf, digitado);
        Clica(form, "Salvar");
        EXPECT_EQ(form.Gravado("uf").Texto(), gravado);
    }
    EXPECT_EQ(form.Erros, QStringList());
}

/// The list has names in small letters, too, and shows them in capitals.
TEST(Combo, PassingThroughAnEditableListBeginsNoEdit) {
    TCadastro form;
    // The record holds "Ana" and the field shows "ANA". Leaving it must not take this difference
    // for a change by the user.
    auto* nome = new TCombo(form.Dados, "nome", {.Itens = {"Ana"}, .Editavel = true, .Maiusculas = true});
    form.Corpo()->addWidget(nome);
    nome->show();
    Foco(nome);
    ASSERT_EQ(form.ControleAtivo(), nome);
    Digita(form, "\n");
    EXPECT_FALSE(form.Dados.EmEdicao());
}

TEST(Combo, ALongNameIsReadFromItsStart) {
    TForm form("Filtro");
    auto* lista = new TCombo({.Editavel = true});
    auto* edit = new TEdit;
    auto* outro = new TEdit;
    form.Monta({lista, edit, outro});
    Ativa(form);
    Foco(outro);
    const QString nome = "MANUTENÇÃO DE MÁQUINAS E EQUIPAMENTOS";
    lista->DefineTexto(nome);
    // With the cursor at the end, a narrow field would show only the tail of the name.
    EXPECT_EQ(lista->lineEdit()->cursorPosition(), 0);
    // Typing leaves the cursor at the end, so it has to return to the start when the focus moves
    // on.
    Preenche(lista, nome);
    Preenche(edit, nome);
    Foco(outro);
    EXPECT_EQ(lista->lineEdit()->cursorPosition(), 0);
    EXPECT_EQ(edit->cursorPosition(), 0);
}

TEST(Combo, TheNextFieldsTextChangesNoChoiceThatWasJustMadeInTheOpenList) {
    TForm form("Título");
    auto* lista = new TCombo({.Itens = {"BOLETO", "CARTÃO", "DINHEIRO"}});
    auto* seguinte = new TEdit;
    form.Monta({lista, seguinte});
    Ativa(form);
    lista->DefineTexto("BOLETO");
    lista->showPopup();
    const QRect cartao = lista->view()->visualRect(lista->model()->index(1, 0));
    QTest::mouseClick(lista->view()->viewport(), Qt::LeftButton, {}, cartao.center());
    ASSERT_EQ(lista->Texto(), "CARTÃO");
    // The "d" would choose DINHEIRO if it counted as a search. After a choice in the open list,
    // letters are taken as meant for the next field.
    Digita(form, "dona ana");
    // Its first letters come together behind the answer to a question that the choice brought.
    QInputMethodEvent juntas;
    juntas.setCommitString("di");
    QCoreApplication::sendEvent(lista, &juntas);
    EXPECT_EQ(lista->Texto(), "CARTÃO");
    Digita(form, "\n");
    EXPECT_EQ(form.ControleAtivo(), seguinte);
    // Leaving the field and coming back makes letters count again, so now "d" does choose
    // DINHEIRO.
    Foco(lista);
    Digita(form, "d");
    EXPECT_EQ(lista->Texto(), "DINHEIRO");
}

TEST(Combo, WhatWasMeantForAnotherFieldLeavesAClosedListAsItIs) {
    TForm form("Cliente");
    auto* pais = new TCombo({.Itens = {"ANGOLA", "BRASIL", "JAPÃO", "UK"}});
    form.Monta({pais});
    Ativa(form);
    // A name may match at first and then turn out to be something else. "japuiba velha" and
    // "japoa" both agree with JAPÃO for three letters, but ten others follow in the first and two
    // in the second: the first puts BRASIL back, the second passes for a slip and keeps JAPÃO.
    // "uk40000" has matched a whole name before the digits come, so UK stays.
    for (const auto& [digitado, fica] : {std::pair("AMARALINA", "BRASIL"),
                                         {"jardim sul", "BRASIL"},
                                         {"japuiba velha", "BRASIL"},
                                         {"japoa", "JAPÃO"},
                                         {"uk40000", "UK"},
                                         {"a", "ANGOLA"},
                                         {"j", "JAPÃO"},
                                         {"an", "ANGOLA"}}) {
        pais->DefineTexto("BRASIL");
        Digita(form, digitado);
        EXPECT_EQ(pais->Texto(), fica) << digitado;
        // Ends the search, or the next word would continue this one.
        QTest::qWait(QApplication::keyboardInputInterval() + 50);
    }
    pais->DefineTexto("BRASIL");
    quint64 momento = 1;
    for (const QChar letra : QString("AMARALINA")) {
        QKeyEvent tecla(QEvent::KeyPress, letra.unicode(), Qt::NoModifier, letra);
        // 600 ms between letters is more than Qt's usual interval of 400 ms. If time alone ended a
        // search, the final "A" would begin a new one and choose ANGOLA. Setting the timestamps by
        // hand avoids real waiting.
        tecla.setTimestamp(momento += 600);
        QCoreApplication::sendEvent(pais, &tecla);
    }
    EXPECT_EQ(pais->Texto(), "BRASIL") << "typed with one finger";
    pais->DefineTexto("ANGOLA");
    // On a closed list these keys open it instead of changing the choice unseen, and Escape then
    // leaves the text as it was.
    for (const auto seta : {Qt::Key_Down, Qt::Key_Up, Qt::Key_PageDown, Qt::Key_End}) {
        Tecla(form, seta);
        ASSERT_TRUE(QApplication::activePopupWidget());
        QTest::keyClick(pais->view(), Qt::Key_Escape);
        EXPECT_EQ(pais->Texto(), "ANGOLA");
    }
}

/// It may be a password, which would show in the list's field.
TEST(Combo, WhatFollowsANameChosenInAnOpenListIsForTheNextField) {
    for (const auto& [editavel, porSeta] : {std::pair(false, true), {false, false}, {true, true}, {true, false}}) {
        TForm form("Ponto");
        auto* nome = new TCombo({.Itens = {"ANA", "BRUNO"}, .Editavel = editavel});
        auto* senha = new TEdit;
        // The third field would catch the text if Tab or Enter moved the focus twice.
        form.Monta({Linha({nome, senha, new TEdit})});
        Ativa(form);
        // After a capital its Shift comes up late.
        for (const auto& [sai, com] : {std::pair{Qt::Key_Return, Qt::NoModifier},
                                       {Qt::Key_Return, Qt::ShiftModifier},
                                       {Qt::Key_Tab, Qt::NoModifier}}) {
            // From an empty field, the first Down marks ANA and the second BRUNO; with no Down,
            // Enter or Tab must leave the field empty.
            for (const auto& [setas, escolhido] : {std::pair(0, ""), {2, "BRUNO"}}) {
                nome->Limpa();
                senha->Limpa();
                Foco(nome);
                // The Down that opens the list is not a step in it, so two more still end on BRUNO
                // either way.
                porSeta ? Tecla(form, Qt::Key_Down) : nome->showPopup();
                for (int i = 0; i < setas; ++i) QTest::keyClick(nome->view(), Qt::Key_Down);
                QTest::keyClick(nome->view(), sai, com);
                Digita(form, "abc");
                EXPECT_EQ(nome->Texto(), escolhido);
                EXPECT_EQ(senha->Texto(), "abc");
            }
        }
    }
}

TEST(Combo, ABackspaceTakesAWrongLetterBackFromTheNameThatAListIsSearchedFor) {
    for (const bool aberta : {false, true}) {
        // "v" alone already finds VALE and has to be undone entirely. After "bow", Backspace must
        // leave "bo" for "leto" to complete; if it ended the search instead, "leto" would begin a
        // new one and find LETRA.
        for (const auto& [errado, certo, escolhe] : {std::tuple("v", "boleto", "BOLETO"), {"bow", "leto", "BOLETO"}}) {
            TForm form("Recebimento");
            auto* forma = new TCombo({.Itens = {"BOLETO", "DINHEIRO", "LETRA", "VALE"}});
            form.Monta({forma});
            Ativa(form);
            forma->DefineTexto("DINHEIRO");
            if (aberta) forma->showPopup();
            // An open list gets its keys in the view, a closed one in the combo itself.
            QWidget* lista = aberta ? forma->view() : static_cast<QWidget*>(forma);
            QTest::keyClicks(lista, errado);
            QTest::keyClick(lista, Qt::Key_Backspace);
            QTest::keyClicks(lista, certo);
            if (aberta) QTest::keyClick(lista, Qt::Key_Return);
            EXPECT_EQ(forma->Texto(), escolhe) << errado << (aberta ? ", open" : ", closed");
        }
    }
}

/// Whoever wants another name first strikes out the one there.
TEST(Combo, ANameTypedAfterDeleteOrBackspaceOnAClosedListIsChosen) {
    for (const auto& [tecla, texto] : {std::pair(Qt::Key_Delete, "\x7f"), {Qt::Key_Backspace, "\b"}}) {
        // The second list also has an empty item, which striking out could select; the name typed
        // next must be found in both.
        for (const QStringList& itens : {QStringList{"BOLETO", "DINHEIRO"}, {"", "BOLETO", "DINHEIRO"}}) {
            TForm form("Recebimento");
            auto* forma = new TCombo({.Itens = itens});
            form.Monta({forma});
            Ativa(form);
            // The first name is chosen in the open list on purpose, because letters after such a
            // choice are otherwise left for the next field. Delete or Backspace shows that they
            // are meant for this one.
            forma->showPopup();
            QTest::keyClicks(forma->view(), "d");
            QTest::keyClick(forma->view(), Qt::Key_Return);
            ASSERT_EQ(forma->Texto(), "DINHEIRO");
            // The control characters that come as the text of these keys must not be taken for the
            // first letter of a name.
            QTest::sendKeyEvent(QTest::Click, forma, tecla, QString(texto), {});  // its text as on X11
            Digita(form, "boleto");
            EXPECT_EQ(forma->Texto(), "BOLETO") << tecla << ' ' << itens.size();
        }
    }
}

TEST(Combo, AListOpenedOnANameThatItsFieldHasCompletedMarksThatName) {
    TForm form("Cliente");
    auto* cidade = new TCombo({.Itens = {"OLINDA", "RECIFE", "SALVADOR"}, .Editavel = true, .Maiusculas = true});
    form.Monta({Linha({cidade, new TEdit})});
    cidade->DefineTexto("OLINDA");
    Ativa(form);
    // With OLINDA selected, "sal" replaces it and the field completes it to SALVADOR. The list
    // must open on this name and not on the item set before, since Enter takes the marked one.
    cidade->lineEdit()->selectAll();
    Digita(form, "sal");
    Tecla(form, Qt::Key_Down);
    QTest::keyClick(cidade->view(), Qt::Key_Return);
    EXPECT_EQ(cidade->Texto(), "SALVADOR");
}

/// Choosing the kind of account by its first letter reads the accounts, which take the focus for a moment.
TEST(Combo, AWordGoesOnWhereItsFirstLetterMovedTheFocusAndGaveItBack) {
    TForm form("Contas");
    auto* tipo = new TCombo({.Itens = {"Pagar", "Receber", "Recebido"}});
    auto* titulos = new TEdit;
    // The first "r" already chooses "Pagar"'s neighbour "Receber" and so runs this handler in the
    // middle of the word. Digitando tells it to give the focus back.
    tipo->AoAlterar += [=] {
        Foco(titulos);
        if (tipo->Digitando()) Foco(tipo);
    };
    form.Monta({Linha({tipo, titulos})});
    Ativa(form);
    Foco(tipo);
    // Only the "i" separates "Recebido" from "Receber". If the round trip of the focus ended the
    // search, the second letter would begin a new one that fits no item.
    Digita(form, "recebi");
    EXPECT_EQ(tipo->Texto(), "Recebido");
}

TEST(Combo, AChoiceThatGoesToAFieldOfItsOwnStaysThere) {
    for (const auto sai : {Qt::Key_Return, Qt::Key_Tab}) {
        TForm form("Contas");
        auto* tipo = new TCombo({.Itens = {"Receber", "Recebido"}});
        auto* titulos = new TEdit;
        // This handler moves the focus for good, so the step to the next field that Enter or Tab
        // brings must not be added to it. The third field is where such a step would end.
        tipo->AoAlterar += [=] { Foco(titulos); };
        form.Monta({Linha({tipo, titulos, new TEdit})});
        Ativa(form);
        Foco(tipo);
        Tecla(form, Qt::Key_Down);
        QTest::keyClick(tipo->view(), Qt::Key_Down);
        QTest::keyClick(tipo->view(), sai);
        EXPECT_EQ(form.focusWidget(), titulos);

        QString gravado;
        form.Atalho(Qt::CTRL | Qt::Key_S, [&] { gravado = tipo->Texto(); });
        Foco(tipo);
        Tecla(form, Qt::Key_Down);
        // The field holds "Receber" from the first part, so this Down reaches "Recebido". The
        // shortcut must still run, with the new text, although the choice sends the focus
        // elsewhere.
        QTest::keyClick(tipo->view(), Qt::Key_Down);
        QTest::keyClick(tipo->view(), Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(gravado, "Recebido");
    }
}

TEST(Combo, CtrlTabTurnsThePageFromAListToo) {
    TForm form("Filtro");
    auto* lista = new TCombo({.Itens = {"A", "B"}});
    auto* paginas = new QTabWidget;
    paginas->addTab(lista, "1");
    paginas->addTab(new TEdit, "2");
    form.Monta({paginas});
    // The list must not take the tab character for a letter to search. It has to let the event go
    // on to its parent, since QTabWidget is what turns the page.
    QKeyEvent tecla(QEvent::KeyPress, Qt::Key_Tab, Qt::ControlModifier, "\t");  // its text as on X11
    QCoreApplication::sendEvent(lista, &tecla);
    EXPECT_EQ(paginas->currentIndex(), 1);
}

}  // namespace
}  // namespace torvic
