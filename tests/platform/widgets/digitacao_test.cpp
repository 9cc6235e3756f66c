/*
 * Checks how dates, amounts and masked texts read what a hand types, pastes, selects or clicks,
 * mostly in small unbound forms and partly against a bound row. Helpers imitate the context menu,
 * the clipboard and a drag pixel by pixel, and tests run tables of input and expected text through
 * them. The result depends on the state of a field: whether it has just got the focus, where the
 * cursor stands and what it showed before. So the cases set text, focus and cursor in that order
 * before they type. Tests that depend on the year replace DiaDeHoje for their duration.
 */
#include <QClipboard>
#include <QDragEnterEvent>
#include <QGuiApplication>
#include <QMenu>
#include <QMimeData>
#include <QTest>

#include "platform/hoje.h"
#include "platform/texto.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/cadastro.h"
#include "support/gestos_grade.h"

namespace torvic {
namespace {

/// Of the menu that the right button opens.
void EscolheNoMenu(QWidget* controle, const char* atalho) {
    QTest::mousePress(controle, Qt::RightButton, {}, {5, 5});
    // QTest sends only the button press, so the event that asks for the menu is sent by hand.
    QContextMenuEvent pedido(QContextMenuEvent::Mouse, {5, 5}, controle->mapToGlobal(QPoint(5, 5)));
    QCoreApplication::sendEvent(controle, &pedido);
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    // A failed assertion returns from this helper only; the calling test goes on and fails at its
    // own checks.
    ASSERT_TRUE(menu);
    for (QAction* acao : menu->actions()) {
        // The entry is found by the shortcut at the end of its text, so the language of the menu
        // does not matter.
        if (acao->text().endsWith(atalho)) acao->trigger();
    }
    menu->close();
    QTest::mouseRelease(controle, Qt::RightButton, {}, {5, 5});
}

TEST(Digitacao, CtrlZLeavesNoPartOfADateToBeCompleted) {
    TCadastro form;
    // The second round runs on the next row, which has no date, so there the undo must lead back
    // to an empty field.
    for (const char* antes : {"15/03/2024", ""}) {
        for (const char* dia : {"30122026", "30/12/26", "3012"}) {
            PreencheCelula(form.Grade, "desde", dia);
            Tecla(form, Qt::CTRL | Qt::Key_Z);
            // Leaving the field is what completes a date. If the undo left "3012" behind, this
            // Enter would turn it into a day of some year.
            Digita(form, "\n");
            EXPECT_EQ(form.Desde->Texto(), antes) << dia;
        }
        form.Dados.Proximo();
    }
    TForm filtro("Filtro");
    auto* solto = new TEditData;
    filtro.Monta({solto, new TEdit});
    // The menu's undo must agree with the key's, in a field without a dataset as in a bound one.
    for (TEditData* data : {solto, form.Desde}) {
        const QString antes = data->Texto();
        Preenche(data, "30122026");
        EscolheNoMenu(data, "Ctrl+Z");
        EXPECT_EQ(data->Texto(), antes);
    }
    Preenche(solto, "31122026\n");
    Foco(solto);
    Tecla(filtro, Qt::Key_Home);
    // Typed over the front of the date, without selecting it. The undo still brings back the whole
    // old date, and what is typed next replaces it.
    Digita(filtro, "05012027");
    Tecla(filtro, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(solto->Texto(), "31/12/2026");
    Digita(filtro, "6/1/27");
    EXPECT_EQ(solto->Data(), TData(2027, 1, 6));
}

TEST(Digitacao, UnboundOnesTidyWhatWasTyped) {
    TForm form("Filtro");
    auto* data = new TEditData;
    auto* momento = new TEditData(TFormatoData::DataHora);
    auto* valor = new TEditNumero;
    auto* cep = new TEdit({.Mascara = "99999-999;1;_"});
    auto* lista = new TListaMarcavel({"Normal", "Com Lote"});
    form.Monta({data, momento, valor, cep, lista});
    // A mask shows its own marks in an empty field, and these do not count as content. An empty
    // date is not a valid one either.
    EXPECT_TRUE(data->Vazio() && cep->Vazio() && !data->Valida());
    // One line for each control in order: the moment gets 00:00 for its missing hour, the point in
    // 1500.5 is read as a decimal mark, and the last space ticks the first item of the list.
    Digita(form, "150324\n29/02/2024\n1500.5\n41000123\n ");
    EXPECT_EQ(data->Texto(), "15/03/2024");
    EXPECT_EQ(momento->Texto(), "29/02/2024 00:00");
    EXPECT_EQ(valor->Texto(), "1.500,50");
    EXPECT_EQ(valor->Valor(), 1500.5_rs);
    EXPECT_EQ(cep->Texto(), "41000-123");
    EXPECT_EQ(lista->Marcados(), QStringList{"Normal"});
    for (const auto& [digitado, lido] : {std::pair{"1.500,25", 1500.25_rs}, {"1.234.567,8", 1234567.8_rs}}) {
        Preenche(valor, digitado);
        EXPECT_EQ(valor->Valor(), lido);
    }
    Preenche(data, "31042024\n");
    // April has 30 days, so the text stays there, neither empty nor valid.
    EXPECT_FALSE(data->Vazio() || data->Valida());
    // Without a year it is the day nearest to today, across a new year too. A plan worked out of it follows.
    TData seguido;
    // The handler reads the date back from the field, so it must be called once the year is there,
    // not only on the raw digits.
    data->AoAlterar += [&] { seguido = data->Data(); };
    for (const int dias : {-100, 100}) {
        const TData perto = TDataHora::DoRelogio().Data + dias;
        // Leaves day and month without a mark: 15/03/2024 becomes 1503. At 100 days away the right
        // year is clearly the nearer one.
        Preenche(data, ParaQt(perto.Brasileiro()).left(5).remove('/') + "\n");
        EXPECT_EQ(data->Data(), perto);
        EXPECT_EQ(seguido, perto);
    }
}

TEST(Digitacao, APeriodTypedWithoutYearsDoesNotEndBeforeItBegins) {
    // The plus turns the lambda into a plain function pointer, the type that DiaDeHoje holds; the
    // old one comes back when the test ends.
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return TData(2026, 12, 29); });
    TForm form("Filtro");
    auto* inicio = new TEditData;
    auto* fim = new TEditData;
    inicio->ComecaPeriodoAte(fim);
    form.Monta({inicio, fim, new TEdit});
    struct TCaso {
        const char *Digitado, *Inicio, *Fim;
    };
    // Taken alone, 1/1 is nearest as 01/01/2027 and 31/12 as 31/12/2026, which would end before it
    // begins, so the start goes back to 2026. With 31/1 the end falls in 2027 and the start may
    // stay there. An end typed as 30/11/2024 pulls 1/12 back to 2023. A year typed at the start is
    // kept, even where the end then comes before it.
    for (const auto& [digitado, primeiro, ultimo] : std::initializer_list<TCaso>{
             {"1/1\n31/12", "01/01/2026", "31/12/2026"},
             {"1/1\n31/12\n", "01/01/2026", "31/12/2026"},
             {"1/1\n31/1\n", "01/01/2027", "31/01/2027"},
             {"1/12\n30/11/2024\n", "01/12/2023", "30/11/2024"},
             {"1/1/2027\n31/12\n", "01/01/2027", "31/12/2026"},
         }) {
        inicio->Limpa();
        fim->Limpa();
        Foco(inicio);
        Digita(form, digitado);
        EXPECT_EQ(inicio->Texto() + ' ' + fim->Texto(), QString(primeiro) + ' ' + ultimo) << digitado;
        // The start must also show its corrected year, although the focus left it before the end
        // was typed.
        EXPECT_EQ(inicio->text(), primeiro) << digitado;
    }
    TForm dre("DRE");
    auto* data = new TEditData;
    dre.Monta({new TEdit, Linha({{"&Fim", data}})});
    data->DefineTexto("31/12/2026");
    // Coming by the letter of the label must let the date be typed over. Were the shown 2026 kept,
    // 31/1 would not become 31/01/2027.
    Tecla(dre, Qt::ALT | Qt::Key_F);
    Digita(dre, "31/1\n");
    EXPECT_EQ(data->Data(), TData(2027, 1, 31)) << "by its letter as by Tab";

    // The end that was there is corrected.
    inicio->DefineTexto("01/12/2026");
    // The end still holds 31/12/2026 from the last case, so 1/1 becomes 2026 although 2027 is
    // nearer.
    Preenche(inicio, "1/1\n");
    EXPECT_EQ(inicio->text(), "01/01/2026");
    // The start was typed without a year, so it follows the new end from 2026 to 2027.
    Preenche(fim, "31/1/2027\n");
    EXPECT_EQ(inicio->text(), "01/01/2027");
}

TEST(Digitacao, APeriodOfDaysThatAreOverMayEndWithItsMonthOrYear) {
    // Static because the lambda that replaces the clock can capture nothing and still become a
    // function pointer.
    static TData dia;
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return dia; });
    TForm form("Filtro");
    auto* inicio = new TEditData;
    auto* fim = new TEditData;
    inicio->ComecaPeriodoAte(fim, TDias::Passados);
    form.Monta({inicio, fim, new TEdit});
    struct TCaso {
        TData Hoje;
        const char *Digitado, *Periodo;
    };
    // The days are taken as past: on 31/12/2026 the next 30/6 is 181 days away and the last one
    // 184, yet the last one is meant. An end still to come is accepted where it closes the running
    // month or year, as 31/10 and 31/12 are on 15/10/2026. 30/11 closes neither on that day, so
    // the period goes back to 2025. On 02/01/2027, 1/1 to 31/12 is the year just over, but 1/1 to
    // 31/1 is the month that runs.
    for (const auto& [data, digitado, periodo] : std::initializer_list<TCaso>{
             {{2026, 12, 31}, "1/1\n30/6\n", "01/01/2026 30/06/2026"},
             {{2026, 12, 31}, "1/1\n31/12\n", "01/01/2026 31/12/2026"},
             {{2026, 12, 31}, "1/1\n31/1\n", "01/01/2026 31/01/2026"},
             {{2026, 12, 31}, "\n30/6\n", " 30/06/2026"},
             {{2027, 1, 2}, "1/1\n30/6\n", "01/01/2026 30/06/2026"},
             {{2027, 1, 2}, "1/1\n31/12\n", "01/01/2026 31/12/2026"},
             {{2027, 1, 2}, "1/7\n31/7\n", "01/07/2026 31/07/2026"},
             {{2027, 1, 2}, "1/1\n31/1\n", "01/01/2027 31/01/2027"},
             {{2026, 10, 15}, "1/10\n31/10\n", "01/10/2026 31/10/2026"},
             {{2026, 10, 15}, "1/1\n31/12\n", "01/01/2026 31/12/2026"},
             {{2026, 10, 15}, "\n31/10\n", " 31/10/2026"},
             {{2026, 10, 15}, "1/1/2024\n31/10\n", "01/01/2024 31/10/2026"},
             {{2026, 10, 15}, "1/11\n30/11\n", "01/11/2025 30/11/2025"},
         }) {
        // Set before the typing, since the year is worked out from it.
        dia = data;
        inicio->Limpa();
        fim->Limpa();
        Foco(inicio);
        Digita(form, digitado);
        // A period without a start begins with the blank that joins the two texts.
        EXPECT_EQ(inicio->Texto() + ' ' + fim->Texto(), periodo) << data.Brasileiro() << ' ' << digitado;
    }
}

TEST(Digitacao, ACommandReadsADateTypedWithoutItsYearAndNotYetLeft) {
    TForm form("Baixa");
    auto* dia = new TEditData;
    TData lido;
    form.Monta({dia, Botao("&Siga", "siga", [&] { lido = dia->Data(); })});
    form.show();
    dia->setFocus();
    const TData hoje = TDataHora::DoRelogio().Data;
    // Only day and month, such as 15/03, with no key to leave the field.
    Digita(form, ParaQt(hoje.Brasileiro()).left(5));
    Tecla(form, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(lido, hoje);
    // The shortcut does not take the focus, so the year cannot have come from leaving the field;
    // reading Data() must supply it.
    EXPECT_TRUE(dia->hasFocus());
}

// Has the parameters of Preenche, so that a test can loop over both ways of entering a text.
void Cola(QWidget* controle, const QString& texto) {
    QGuiApplication::clipboard()->setText(texto);
    Preenche(controle, "");
    Tecla(*controle->window(), Qt::CTRL | Qt::Key_V);
}

TEST(Digitacao, AnAmountMeansTheSameTypedOrPastedAndADoubtfulOneIsRefused) {
    // An empty optional marks a text to be refused. A single point before three digits parts
    // thousands, so 1.500 is 1500; a last point before two digits is a decimal mark, so 1.500.00
    // is 1500 too. 1,500 could be either, and 0.033 has more decimals than the column shows.
    const std::pair<const char*, std::optional<TMoeda>> casos[] = {
        {"1.500", 1500_rs},     {"1.500,00", 1500_rs}, {"1.500.00", 1500_rs},     {"R$ 1.500,00", 1500_rs},
        {"1500.50", 1500.5_rs}, {"-.5", -0.5_rs},      {"1.234.567", 1234567_rs}, {"1,500", {}},
        {"1,500.00", {}},       {"0.033", {}}};
    TCadastro form;
    for (const auto& [texto, valor] : casos) {
        for (const auto entra : {Preenche, Cola}) {
            form.Erros.clear();
            entra(form.Limite, texto);
            Tecla(form, Qt::Key_Return);
            // A refused text leaves the stored 1234.5 in the row.
            EXPECT_EQ(form.Dados["limite"].Moeda(), valor.value_or(1234.5_rs)) << texto;
            // The comparison with !valor asks for exactly one message when refused and none when
            // accepted.
            EXPECT_EQ(form.Erros.filter("Limite está Incorreto").size(), !valor) << texto;
            if (!valor) EXPECT_TRUE(form.ControleAtivo() == form.Limite && form.Limite->Texto() == texto) << texto;
            // Drops the edit, so that the next text starts again from the stored amount.
            form.Dados.Cancela();
        }
    }
    // With three decimals in the format, the same 0.033 is no longer doubtful.
    form.Dados["limite"].Formato = "0.000";
    for (const auto entra : {Preenche, Cola}) {
        entra(form.Limite, "0.033");
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(form.Dados["limite"].Moeda(), 0.033_rs);
    }
    form.Dados["limite"].Formato = "#,##0.00";
    Preenche(form.Limite, "1500\n");
    Foco(form.Limite);
    // Enter on an untouched amount must put back its point and decimals, not leave the bare digits
    // of editing.
    Tecla(form, Qt::Key_Return);
    EXPECT_EQ(form.Limite->text(), "1.500,00") << "left as it was";
}

TEST(Digitacao, AWholeNumberRefusesAFractionInsteadOfLosingItsComma) {
    TCadastro form;
    form.Conexao.Executa("alter table pessoa add dias smallint");
    // Opened again because the column was added after the form had opened its dataset.
    form.Dados.Abre(form.Conexao, TSelecao{.Tabela = "pessoa", .Ordem = "nome"});
    auto* solto = new TEditNumero({.Casas = 0});
    auto* ligado = new TEditNumero(form.Dados, "dias", {.Casas = 0});
    TForm dias("Dias");
    dias.Monta({solto, ligado});
    // Decimals that are zero lose nothing, so 1.500,00 and 30,0 pass. 2,5 would turn into 25 if
    // its comma were just dropped, and "2," is refused as well.
    const std::pair<const char*, std::optional<int>> casos[] = {{"1.500", 1500}, {"1.500,00", 1500}, {"30,0", 30},
                                                                {"2,5", {}},     {"2.5", {}},        {"2,", {}}};
    for (const auto& [texto, valor] : casos) {
        for (TEditNumero* edit : {solto, ligado}) {
            form.Erros.clear();
            Preenche(edit, texto);
            Tecla(dias, Qt::Key_Return);
            EXPECT_EQ(form.Erros.filter("não é um número inteiro").size(), !valor) << texto;
            if (valor) EXPECT_EQ(edit->Inteiro(), *valor) << texto;
            // The refused text is left selected, so the next key replaces it.
            if (!valor) EXPECT_EQ(edit->selectedText(), edit->Texto());
            // Both fields are reset whichever was filled, so that no refused text reaches the next
            // case.
            solto->Limpa();
            form.Dados.Cancela();
        }
    }
}

// Finds the first pixel from the left at which a click would put the cursor at the given place or
// behind it. The place must not lie beyond the end of the text, or the search does not end.
int LugarDoCursor(QLineEdit& edit, int cursor) {
    edit.repaint();  // which moves a number to the right
    int x = 0;
    while (edit.cursorPositionAt({x, 8}) < cursor) ++x;
    return x;
}

/// With the button down.
void Move(QWidget* controle, QPoint ponto) {
    // A move is caused by no button, but lists the left one as held; a line edit extends its
    // selection only then.
    QMouseEvent move(QEvent::MouseMove, ponto, controle->mapToGlobal(ponto), Qt::NoButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(controle, &move);
}

/// Through every place on its way, as a hand does.
void Arrasta(QWidget* controle, int de, int ate, int altura = 8) {
    // Press and release are at height 8; only the moves take the other height, which lets the
    // pointer run outside the field.
    QTest::mousePress(controle, Qt::LeftButton, {}, {de, 8});
    for (int x = de; x != ate;) {
        x += ate > de ? 1 : -1;
        Move(controle, {x, altura});
    }
    QTest::mouseRelease(controle, Qt::LeftButton, {}, {ate, 8});
}

void ColaPeloMenu(QWidget* controle, const QString& texto) {
    QGuiApplication::clipboard()->setText(texto);
    // Without the focus, so that the right button itself has to bring it, as when a user pastes
    // into a field not yet entered.
    controle->clearFocus();
    EscolheNoMenu(controle, "Ctrl+V");
}

TEST(Digitacao, ADateTakesAnyMarkBetweenItsNumbersAndNoLetter) {
    TForm form("Filtro");
    auto* data = new TEditData;
    auto* momento = new TEditData(TFormatoData::DataHora);
    auto* hora = new TEditData(TFormatoData::Hora);
    form.Monta({data, momento, hora});
    for (const auto entra : {Preenche, Cola, ColaPeloMenu}) {
        for (const char* texto : {"1.11.26", "1-11-2026", "01,11,2026", "1 11 26", "1/11/2026", "011126"}) {
            entra(data, texto);
            Tecla(form, Qt::Key_Return);
            EXPECT_EQ(data->Data(), TData(2026, 11, 1)) << texto;
        }
        // Points part both the date and the hour here, and the blank tells the one from the other.
        entra(momento, "1.11.2026 8.30");
        EXPECT_EQ(momento->DataHora().Iso(), "2026-11-01 08:30:00");
        entra(hora, "1.30");
        EXPECT_EQ(hora->Texto(), "1:30");
        // A number alone in an hour field is the full hour.
        entra(hora, "17");
        EXPECT_EQ(hora->Texto(), "17:00");
    }
    // With AltGr still down the keys give ¹ and ², which are read as 1 and 2: 15/12/27.
    Preenche(data, "15/¹2/²7");
    EXPECT_EQ(data->Data(), TData(2027, 12, 15)) << "the AltGr of the bar comes up late";
    // The year comes first in this form, and a field that holds only a date drops the hour.
    Cola(data, "2012-01-05 10:00:00");
    EXPECT_EQ(data->Data(), TData(2012, 1, 5));
    data->selectAll();
    // Neither key belongs in a date, so the selected one must not be erased by them.
    Digita(form, "x ");
    EXPECT_EQ(data->Data(), TData(2012, 1, 5));
    data->DefineTexto("28/12/2026");
    // Takes the selection away, so the new date is typed in front of the old one and must still
    // replace it whole.
    data->home(false);
    Digita(form, "10/1/2027");
    EXPECT_EQ(data->Data(), TData(2027, 1, 10));
}

TEST(Digitacao, TheAmountOnWhichAWindowOpensIsTypedOver) {
    TForm form("Recibo");
    auto* valor = new TEditNumero;
    valor->DefineValor({});
    form.Monta({valor});
    valor->setFocus();
    // Focus alone selects the amount, so 5 replaces it instead of joining its zeros.
    Digita(form, "5");
    EXPECT_EQ(valor->Valor(), 5);
    valor->DefineValor(107.31_rs);
    Tecla(form, Qt::SHIFT | Qt::Key_Home);
    Digita(form, "150");
    EXPECT_EQ(valor->Valor(), 150) << "selected once more";
    valor->DefineValor(1500);
    valor->setCursorPosition(2);
    // Coming back from another window must keep the cursor at 2; selecting all would let the next
    // key wipe an amount being corrected.
    QFocusEvent volta(QEvent::FocusIn, Qt::ActiveWindowFocusReason);
    QCoreApplication::sendEvent(valor, &volta);
    EXPECT_FALSE(valor->hasSelectedText()) << "back from another window";
}

TEST(Digitacao, AFirstClickIsToTypeOverAnAmountOrADateAndASecondToCorrectIt) {
    TForm form("Visita");
    auto* nome = new TEdit;
    auto* valor = new TEditNumero;
    auto* dia = new TEditData;
    form.Monta({nome, valor, dia});
    valor->DefineValor({});
    dia->DefineTexto("28/12/2026");
    nome->setFocus();
    // An amount stands at the right, and most of its field is before it.
    const auto clica = [](QWidget* controle) { QTest::mouseClick(controle, Qt::LeftButton, {}, {12, 8}); };
    clica(valor);
    Digita(form, "150");
    EXPECT_EQ(valor->Valor(), 150);
    // The same spot again, left of the digits, now places the cursor before them: 2 in front of
    // 150 gives 2150.
    clica(valor);
    Digita(form, "2");
    EXPECT_EQ(valor->Valor(), 2150);
    clica(dia);
    Digita(form, "5/1/27\n");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 5));

    valor->DefineValor({});
    ColaPeloMenu(valor, "150");
    EXPECT_EQ(valor->Valor(), 150);
    ColaPeloMenu(dia, "8/1/2027");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 8));

    // It is the first one, too, where a key or the window had brought the focus.
    valor->DefineValor({});
    Foco(nome);
    // Tab has already focused the amount, yet the click after it still counts as the first.
    Tecla(form, Qt::Key_Tab);
    clica(valor);
    Digita(form, "15\n");
    EXPECT_EQ(valor->Valor(), 15);
    Foco(nome);
    valor->setFocus();  // as Qt does where a page is turned
    valor->selectAll();
    clica(valor);
    Digita(form, "18\n");
    EXPECT_EQ(valor->Valor(), 18);
    // Behind the last of the 10 characters of the date. The first click selects all wherever it
    // lands, so the new date replaces the old.
    QTest::mouseClick(dia, Qt::LeftButton, {}, {LugarDoCursor(*dia, 10), 8});
    Digita(form, "9/1/2027");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 9));

    // So it is where the program has shown another one since, as the calendar does when its year is changed.
    dia->DefineTexto("09/01/2028");
    QTest::mouseClick(dia, Qt::LeftButton, {}, {LugarDoCursor(*dia, 10), 8});
    Digita(form, "10/1/2027\n");
    EXPECT_EQ(dia->Data(), TData(2027, 1, 10));

    // The wheel is pressed by accident.
    valor->DefineValor(107.31_rs);
    Foco(valor);
    QTest::mouseClick(valor, Qt::MiddleButton, {}, {12, 8});
    // Had the middle button taken the selection away, 200 would be mixed into 107,31.
    Digita(form, "200");
    EXPECT_EQ(valor->Valor(), 200);

    QMimeData arrastado;
    arrastado.setText("150");
    QDragEnterEvent chegada({12, 8}, Qt::CopyAction, &arrastado, Qt::LeftButton, {});
    QCoreApplication::sendEvent(valor, &chegada);
    EXPECT_FALSE(chegada.isAccepted()) << "it would be dropped amid the digits";

    // A word of "08/01/2027" is only its day, and one of "107,31" its reais. The hand moves a little as it clicks.
    const auto clicaDuas = [](QWidget* controle, int x) {
        // The two clicks are 3 pixels apart and the pointer moves one more before the release,
        // which must not shrink the selection.
        QTest::mouseClick(controle, Qt::LeftButton, {}, {x - 3, 8});
        QTest::mouseDClick(controle, Qt::LeftButton, {}, {x, 8});
        Move(controle, {x + 1, 8});
        QTest::mouseRelease(controle, Qt::LeftButton, {}, {x + 1, 8});
    };
    for (const int x : {12, 40, 60}) {
        clicaDuas(dia, x);
        Digita(form, "5/2/27\n");
        EXPECT_EQ(dia->Data(), TData(2027, 2, 5));
        dia->DefineTexto("08/01/2027");
        valor->DefineValor(107.31_rs);
        // Measured from the right edge, where the amount stands. If only the reais were selected,
        // 200 would give 200,31.
        clicaDuas(valor, valor->width() - x);
        Digita(form, "200");
        EXPECT_EQ(valor->Valor(), 200);
    }
}

TEST(Digitacao, AmountsAndDatesAreCorrectedInPart) {
    TForm form("Baixa");
    auto* valor = new TEditNumero;
    auto* dia = new TEditData;
    form.Monta({valor, dia});
    Ativa(form);
    struct TCaso {
        TEdit* Edit;
        const char* Antes;
        int Cursor;
        const char *Digitado, *Fica;
    };
    // Amounts lose their points on focus, so cursor 4 in 1.200,00 is behind 1200. The zero of 0,00
    // gives way to 150, but that of 0,50 stays and makes 10,50. A comma typed before another steps
    // over it, and typed decimals replace the old ones. In a date, a part that is not typed is
    // kept: 10/ changes the day only, and 27 typed in the year gives 2027.
    for (const auto& [edit, antes, cursor, digitado, fica] : std::initializer_list<TCaso>{
             {valor, "0,00", 0, "150", "150,00"},
             {valor, "0,50", 0, "1", "10,50"},
             {valor, "10,00", 1, "\b2", "20,00"},
             {valor, "35,00", 3, "\b6", "36,00"},
             {valor, "35,00", 2, "\b\b40,50", "40,50"},
             {valor, "35,67", 2, ",", "35,67"},
             {valor, "35,00", 5, "\b\b,75", "35,75"},
             {valor, "1.200,00", 7, "\b\b\b\b", "120,00"},
             {valor, "1.200,00", 7, "\b\b50", "1.200,50"},
             {valor, "1.200,00", 4, "0", "12.000,00"},
             {valor, "1.234,56", 3, "\b\b", "14,56"},
             {valor, "1.234,56", 1, "\b", "234,56"},
             {dia, "15/03/2026", 0, "5/2/27", "05/02/2027"},
             {dia, "15/03/2026", 0, "050227", "05/02/2027"},
             {dia, "28/12/2026", 0, "10/", "10/12/2026"},
             {dia, "28/12/2026", 0, "10.1", "10/01/2026"},
             {dia, "28/12/2026", 0, "5 1", "05/01/2026"},
             {dia, "28/12/2026", 0, "5/1", "05/01/2026"},
             {dia, "15/03/2026", 6, "27", "15/03/2027"},
             {dia, "15/03/2026", 8, "27", "15/03/2027"},
         }) {
        edit->DefineTexto(antes);
        Foco(edit);
        // After the focus, which would otherwise leave the whole text selected and replace it at
        // the first key.
        edit->setCursorPosition(cursor);
        Digita(form, digitado);
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(edit->Texto(), fica) << antes << ' ' << digitado;
    }
    valor->DefineTexto("1.234,56");
    Foco(valor);
    Tecla(form, Qt::Key_Home);
    // Four Deletes take 1234; the fifth leaves the comma and takes the 5, so ",6" is left, which
    // is 0,60.
    for (int vez = 0; vez < 5; ++vez) Tecla(form, Qt::Key_Delete);
    EXPECT_EQ(valor->Valor(), 0.6_rs) << "one key too many";
    // Seven Deletes are more than there are characters. From 0 nothing is left of 120,00 and 45
    // stands alone; from 1 the first digit stays and gives 145.
    for (const auto& [cursor, fica] : {std::pair(0, "45,00"), {1, "145,00"}}) {
        valor->DefineTexto("120,00");
        Foco(valor);
        valor->setCursorPosition(cursor);
        for (int vez = 0; vez < 7; ++vez) Tecla(form, Qt::Key_Delete);
        Digita(form, "45\n");
        EXPECT_EQ(valor->Texto(), fica) << "Delete held down";
    }
    // Typing over a selection keeps its comma: ",00" replaced by 50 gives 35,50. Erasing it first
    // takes the comma away, so a 0 typed then goes on with the reais and gives 350,00. Erasing the
    // comma alone takes the 5 before it, so 6 gives 36.
    for (const auto& [de, letras, digitado, fica] : {std::tuple(2, 3, "50", "35,50"),
                                                     {1, 2, "6", "36,00"},
                                                     {1, 2, "\b6", "36,00"},
                                                     {2, 1, "\b6", "36,00"},
                                                     {2, 3, "\b0", "350,00"},
                                                     {0, 5, "42", "42,00"}}) {
        valor->DefineTexto("35,00");
        Foco(valor);
        valor->setSelection(de, letras);
        Digita(form, digitado);
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(valor->Texto(), fica) << "the comma was selected with the digits beside it";
    }
    valor->DefineTexto("12.345,00");
    Foco(valor);
    EXPECT_EQ(valor->Texto(), "12.345,00") << "no change yet";
    valor->setCursorPosition(1);
    Digita(form, "\b");
    Tecla(form, Qt::Key_End);
    // Four Backspaces take both zeros, the comma and the 5 from 2345,00, which leaves 234.
    Digita(form, "\b\b\b\b");
    EXPECT_EQ(valor->Valor(), 234) << "corrected at both ends";
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(valor->Valor(), 12345);
    Tecla(form, Qt::Key_End);
    // The undone text is again 12345,00 without its point, so four Backspaces reach exactly to
    // 1234.
    Digita(form, "\b\b\b\b");
    EXPECT_EQ(valor->Valor(), 1234) << "its points are still away";
    for (const auto& [cursor, fica] : {std::pair(3, "15/01/2026"), {0, "01/12/2026"}}) {
        dia->DefineTexto("15/12/2026");
        Foco(dia);
        dia->setCursorPosition(cursor);
        // Two Deletes empty the month or day; the third meets the bar and must not go on into the
        // part behind it.
        for (int vez = 0; vez < 3; ++vez) Tecla(form, Qt::Key_Delete);
        Digita(form, "1\n");
        EXPECT_EQ(dia->Texto(), fica) << "one Delete for each digit, and one too many";
    }
    Foco(dia);
    dia->setCursorPosition(4);
    // A whole date pasted inside another replaces it, and the blank at its end is ignored.
    QGuiApplication::clipboard()->setText("31/12/2026 ");
    Tecla(form, Qt::CTRL | Qt::Key_V);
    EXPECT_EQ(dia->Data(), TData(2026, 12, 31));
}

TEST(Digitacao, AClickBehindADayOrMonthIsToCorrectItsLastDigit) {
    TForm form("Visita");
    auto* nome = new TEdit;
    auto* inicio = new TEditData(TFormatoData::DataHora);
    form.Monta({nome, inicio});
    Ativa(form);
    for (const auto& [lugar, digitado, fica] :
         {std::tuple(2, "\b2", "12/10/2026 08:30"), {5, "\b1", "10/11/2026 08:30"}, {10, "\b7", "10/10/2027 08:30"}}) {
        inicio->DefineTexto("10/10/2026 08:30");
        Foco(nome);
        const QPoint ponto(LugarDoCursor(*inicio, lugar), 8);
        // The first click selects all; only the second puts the cursor behind the digit to be
        // corrected.
        for (int vez = 0; vez < 2; ++vez) QTest::mouseClick(inicio, Qt::LeftButton, {}, ponto);
        Digita(form, digitado);
        EXPECT_EQ(inicio->Texto(), fica);
    }
    nome->DefineTexto("ANA SILVA");
    Foco(nome);
    nome->setCursorPosition(3);
    // The right button aims at another place, but opening the menu must leave the cursor where it
    // was.
    QTest::mouseClick(nome, Qt::RightButton, {}, {LugarDoCursor(*nome, 7), 8});
    EXPECT_EQ(nome->cursorPosition(), 3) << "where the menu is to paste";
}

TEST(Digitacao, ADayOrMonthThatTheMouseSelectsIsTypedOverAlone) {
    TForm form("Conta");
    auto* dia = new TEditData;
    form.Monta({dia});
    Ativa(form);
    // The selections run both ways, and some take in a bar: from 5 to 2 is "/12". Typing over it
    // changes the number and keeps the bar.
    for (const auto& [de, ate, digitado, fica] : {std::tuple(5, 2, "11", "10/11/2026"),
                                                  {10, 5, "2027", "10/12/2027"},
                                                  {0, 2, "2", "02/12/2026"},
                                                  {3, 5, "2", "10/02/2026"}}) {
        for (const int tremor : {0, 1}) {
            dia->DefineTexto("10/12/2026");
            // With a tremor of 1 the release is one pixel beyond the boundary, which must not add
            // a character.
            Arrasta(dia, LugarDoCursor(*dia, de), LugarDoCursor(*dia, ate) + tremor);
            Digita(form, digitado);
            EXPECT_EQ(dia->Data().Brasileiro(), fica) << de << ' ' << ate << ' ' << tremor;
        }
    }
}

TEST(Digitacao, AClickOfATremblingHandChoosesNoDigit) {
    TForm form("Conta");
    auto* nome = new TEdit;
    auto* dias = new TEditNumero({.Casas = 0});
    auto* valor = new TEditNumero;
    form.Monta({nome, dias, valor});
    Ativa(form);
    const auto arrasta = [&](TEdit* edit, int de, int ate, int altura = 8) {
        // The drag has to start in a field without the focus, so that its press is also the first
        // click.
        Foco(nome);
        Arrasta(edit, de, ate, altura);
    };
    dias->DefineTexto("30");
    const int depoisDoTres = LugarDoCursor(*dias, 1);
    // Two pixels across the boundary of a digit are still a click, so all is selected and 45
    // replaces 30.
    arrasta(dias, depoisDoTres - 1, depoisDoTres + 1);
    Digita(form, "45");
    EXPECT_EQ(dias->Inteiro(), 45);
    dias->DefineTexto("30");
    arrasta(dias, depoisDoTres + 1, 0);
    Digita(form, "4");
    EXPECT_EQ(dias->Inteiro(), 40) << "one digit, chosen by dragging over it";
    // One height is above the field and one below it; the drag must go by the horizontal place
    // alone. Replacing the middle digit of 300 gives 340.
    for (const int altura : {-6, 30}) {
        dias->DefineTexto("300");
        arrasta(dias, LugarDoCursor(*dias, 2), LugarDoCursor(*dias, 1), altura);
        Digita(form, "4");
        EXPECT_EQ(dias->Inteiro(), 340) << "and beside the field";
    }
    valor->DefineTexto("3.718,57");
    // Both places are measured with the point still shown. The press brings the focus and removes
    // the point, and the selection must still hold the digits the hand went over.
    arrasta(valor, LugarDoCursor(*valor, 2), LugarDoCursor(*valor, 5));
    EXPECT_EQ(valor->selectedText(), "718") << "its point goes away under the mouse";
    Foco(nome);
    // Nothing was typed, but leaving must put the point back.
    EXPECT_EQ(valor->text(), "3.718,57");
}

TEST(Digitacao, AClickOnAFullFieldOfAFewLettersLetsThemBeTypedOver) {
    TForm form("Conta");
    auto* dias = new TEdit({.Tamanho = 2});
    auto* cep = new TEdit({.Tamanho = 9});
    auto* fone = new TEdit({.Mascara = "(99)99999-9999"});
    form.Monta({dias, cep, fone});
    dias->DefineTexto("05");
    cep->DefineTexto("01310-100");
    form.show();
    // A full field of 2 has no room to insert, so a click selects it; the second round checks this
    // with the focus already there.
    for (const char* digitado : {"10", "15"}) {
        QTest::mouseClick(dias, Qt::LeftButton);
        Digita(form, digitado);
        EXPECT_EQ(dias->Texto(), digitado);
    }
    QTest::mouseClick(cep, Qt::LeftButton);
    // Nine characters are too many to be retyped for one mistake, so here the click only places
    // the cursor.
    EXPECT_FALSE(cep->hasSelectedText());
    QTest::mouseClick(fone, Qt::LeftButton, {}, {LugarDoCursor(*fone, 7), 8});
    Digita(form, "11987654321");
    EXPECT_EQ(fone->Texto(), "(11)98765-4321") << "an empty one begins at its first place";
}

TEST(Digitacao, TheHourOfAMomentIsTypedWithoutItsDay) {
    TForm form("Visita");
    auto* nome = new TEdit;
    auto* inicio = new TEditData(TFormatoData::DataHora);
    form.Monta({nome, inicio});
    form.show();
    // The click on the hour must work the same whether it brings the focus or Tab has brought it
    // before.
    for (const bool peloTeclado : {false, true}) {
        for (const auto& [texto, hora] :
             {std::pair("1430", "14:30:00"), std::pair("9:30", "09:30:00"), std::pair("14", "14:00:00")}) {
            inicio->DefineTexto("28/12/2026 03:10");
            Foco(nome);
            if (peloTeclado) Tecla(form, Qt::Key_Tab);
            // Place 13 is between the hour and its minutes. Typing there changes the time alone,
            // and 14 by itself sets the minutes to 00 instead of keeping the 10.
            QTest::mouseClick(inicio, Qt::LeftButton, {}, {LugarDoCursor(*inicio, 13), 8});
            Digita(form, texto);
            EXPECT_EQ(inicio->DataHora().Iso(), std::string("2026-12-28 ") + hora) << texto << peloTeclado;
        }
    }
    // Begun at the hour as well, but a text that holds a date replaces the day too.
    for (const char* texto : {"5/1/2027 14:30", "05/01/2027 14:30", "5/1/27 14:30"}) {
        for (const bool colado : {false, true}) {
            inicio->DefineTexto("28/12/2026 03:10");
            Foco(nome);
            QTest::mouseClick(inicio, Qt::LeftButton, {}, {LugarDoCursor(*inicio, 13), 8});
            QGuiApplication::clipboard()->setText(texto);
            colado ? Tecla(form, Qt::CTRL | Qt::Key_V) : Digita(form, texto);
            EXPECT_EQ(inicio->DataHora().Iso(), "2027-01-05 14:30:00") << texto << colado;
        }
    }
    inicio->DefineTexto("28/12/2026 03:10");
    for (const auto& [texto, hora] : {std::pair("10:10", "10:10:00"), std::pair("9:05", "09:05:00")}) {
        for (const bool colado : {false, true}) {
            Foco(nome);
            // Tab selects the whole moment, yet an hour alone must not lose the day that was typed
            // over.
            Tecla(form, Qt::Key_Tab);
            QGuiApplication::clipboard()->setText(texto);
            colado ? Tecla(form, Qt::CTRL | Qt::Key_V) : Digita(form, texto);
            EXPECT_EQ(inicio->DataHora().Iso(), std::string("2026-12-28 ") + hora) << texto << colado;
        }
    }
    inicio->DefineTexto("28/12/2026 03:15");
    // There is no day 45, so this is refused; the 03:15 from before must survive until the day is
    // right.
    Preenche(inicio, "45/12/2026\n");
    Preenche(inicio, "15/12/2026\n");
    EXPECT_EQ(inicio->DataHora().Iso(), "2026-12-15 03:15:00") << "corrected a second time";
    QGuiApplication::clipboard()->setText("10:10");
    // Once within the day and once within the hour: an hour pasted at either place replaces the
    // old one and breaks nothing around it.
    for (const int cursor : {0, 14}) {
        inicio->DefineTexto("28/12/2026 03:15");
        Foco(inicio);
        inicio->setCursorPosition(cursor);
        Tecla(form, Qt::CTRL | Qt::Key_V);
        EXPECT_EQ(inicio->DataHora().Iso(), "2026-12-28 10:10:00") << "pasted amid " << cursor;
    }
    inicio->DefineTexto("28/12/2026 09:05");
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return TData(2027, 1, 4); });
    const TData amanha = DiaDeHoje() + 1;
    // Without leading zeros: tomorrow is 5/1 here, so its year has to come from the replaced
    // clock.
    const QString dia = QString("%1/%2").arg(amanha.Dia()).arg(amanha.Mes());
    for (const bool colado : {false, true}) {
        Foco(nome);
        Tecla(form, Qt::Key_Tab);
        QGuiApplication::clipboard()->setText(dia + " 9:15");
        colado ? Tecla(form, Qt::CTRL | Qt::Key_V) : Digita(form, dia + " 9:15");
        EXPECT_EQ(inicio->DataHora().Iso(), amanha.Iso() + " 09:15:00") << colado;
    }
    Foco(nome);
    Tecla(form, Qt::Key_Tab);
    Digita(form, QString::asprintf("%02d%02d 0915", amanha.Dia(), amanha.Mes()));
    EXPECT_EQ(inicio->DataHora().Iso(), amanha.Iso() + " 09:15:00");
    const QString doisDigitos = QString::asprintf("%02d/%02d", amanha.Dia(), amanha.Mes());
    // The order matters, because a text without an hour keeps the one left by the case before: the
    // 14:00 after "05/01/27 14" lasts through three more rows. 830 is read as 8:30 and 9 as a full
    // hour. A third number behind a bar is a year, so 05/01/14 is in 2014. 0:00 is a typed
    // midnight, not a missing hour.
    const std::pair<QString, std::string> semDoisPontos[] = {{dia + " 1530", amanha.Iso() + " 15:30:00"},
                                                             {dia + " 830", amanha.Iso() + " 08:30:00"},
                                                             {dia + " 9", amanha.Iso() + " 09:00:00"},
                                                             {doisDigitos + " 14", amanha.Iso() + " 14:00:00"},
                                                             {doisDigitos + " 14h", amanha.Iso() + " 14:00:00"},
                                                             {"05/01/2027 9", "2027-01-05 09:00:00"},
                                                             {"05/01/27 14", "2027-01-05 14:00:00"},
                                                             {doisDigitos, amanha.Iso() + " 14:00:00"},
                                                             {"05/01/14", "2014-01-05 14:00:00"},
                                                             {"05 01 2027", "2027-01-05 14:00:00"},
                                                             {doisDigitos + " 0:00", amanha.Iso() + " 00:00:00"}};
    for (const auto& [texto, momento] : semDoisPontos) {
        Foco(nome);
        Tecla(form, Qt::Key_Tab);
        Digita(form, texto);
        EXPECT_EQ(inicio->DataHora().Iso(), momento) << texto.toStdString();
    }
}

TEST(Digitacao, APasteKeepsWhatTheFieldCanTake) {
    TCadastro form;
    // What the field cannot hold is left out, an accent joins its letter, and the blanks and line
    // break around the text are cut off.
    for (const auto& [colado, fica] :
         {std::pair{"Ana😀 Lú", "ANA LÚ"}, {"e\u0301xito", "ÉXITO"}, {" 982.247-2500 \n", "982.247-2500"}}) {
        Cola(form.Nome, colado);
        EXPECT_EQ(form.Nome->Texto(), fica);
    }
    Tecla(form, Qt::Key_Home);
    // The 12 characters already fill the field, so a 7 in front is refused and pushes none off the
    // end.
    Digita(form, "7");
    EXPECT_EQ(form.Nome->Texto(), "982.247-2500");
    Preenche(form.Nome, "e\u0301xito");
    EXPECT_EQ(form.Nome->Texto(), "ÉXITO");
    // Each holds more than one number. Joining their digits, as 12 x 50 into 1250, would make an
    // amount that nobody wrote.
    for (const char* duvidoso : {"12 x 50", "150\t3", "100\nR$ 200\n"}) {
        form.Erros.clear();
        Cola(form.Limite, duvidoso);
        Tecla(form, Qt::Key_Return);
        EXPECT_EQ(form.Erros.size(), 1) << duvidoso;
    }
}

TEST(Digitacao, AClickInACellOpenedByF2PlacesTheCursor) {
    TCadastro form;
    form.Grade->SelecionaColuna(form.Grade->IndiceColuna("limite"));
    Foco(form.Grade);
    Tecla(form, Qt::Key_F2);
    // The cast to a reference throws if F2 has not put the focus into an editor of this type.
    auto& celula = dynamic_cast<TEdit&>(*form.focusWidget());
    QTest::mouseClick(&celula, Qt::LeftButton, {}, {LugarDoCursor(celula, 4), 8});
    // The click must place the cursor behind the 4 of 1234,50, not select all, or the 5 would be
    // the whole amount.
    Digita(form, "\b5\n");
    EXPECT_EQ(form.Dados["limite"].Moeda(), 1235.5_rs);
}

TEST(Digitacao, ADateTypedInTheColumnOfAmountsIsRefused) {
    TCadastro form;
    // Leaving out the bars would make this 150127, so it is refused with one message.
    PreencheCelula(form.Grade, "limite", "15/01/27\n");
    EXPECT_EQ(form.Erros.size(), 1);
    // The refused text is typed over, and the stray bar in front of the amount is ignored.
    Digita(form, "/1.500,00\n");
    EXPECT_EQ(form.Dados["limite"].Moeda(), 1500_rs);
}

}  // namespace
}  // namespace torvic
