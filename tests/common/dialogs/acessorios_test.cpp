/*
 * Drives the calculator, the calendar and the on-screen keyboard as a user would and checks what
 * ends up in the fields. TRobo holds the script for a window and has to be loaded before the call
 * that opens it, since the script runs while that window is open. The calendar tests fix the clock
 * first, because typed dates without a year and the starting day both depend on it.
 */
#include <QSpinBox>
#include <QTest>

#include "common/dialogs/calculadora.h"
#include "common/dialogs/calendario.h"
#include "common/dialogs/somadora.h"
#include "common/dialogs/teclado.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/controles/dia_por_vir.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"
#include "support/banco.h"
#include "support/robo.h"

namespace torvic {
namespace {

// A percentage refers to the first number: "200-10%=" takes 20 from 200. "=" shows two decimals, a
// running total just those it has, and surplus ones are cut and not rounded, as 10,377 becomes
// 10,37. In "5*3+" the closing plus replaces the pending times, giving 8.
TEST(Calculadora, WorksAsAnAddingMachine) {
    // "<" is Backspace and "~" changes the sign.
    const std::pair<QString, QString> casos[] = {
        {"5-3=", "2,00"},
        {"6/3=", "2,00"},
        {"5+3+", "8"},
        {"5++3==", "8,00"},
        {"200+10%", "220,00"},
        {"200-10%=", "180,00"},
        {"200*10%", "20,00"},
        {"10,5-0,123-", "10,37"},
        {"100,1-100-", "0,1"},
        {"5*32<=", "15,00"},
        {"5*3~=", "-15,00"},
        {"1,,5+,5=", "2,00"},
        {"1000+234,5=+1=", "1.235,50"},
        {"5+3=2+1=", "9,00"},
        {"5*3+", "8"},
    };
    for (const auto& [teclas, visor] : casos) {
        // A fresh machine per case, so no total or pending operator carries over.
        TSomadora maquina;
        for (const QChar tecla : teclas) {
            tecla == '<' ? maquina.Retrocede() : tecla == '~' ? maquina.TrocaSinal() : maquina.Tecla(tecla);
        }
        EXPECT_EQ(maquina.Visor(), visor) << teclas.toStdString();
    }
}

TEST(Calculadora, PrintsItsTapeAndClearsAfterADivisionByZero) {
    TRobo robo;
    robo.Janela("Calculadora",
                [](QWidget& janela) {
                    Digita(janela, "5+3\n");
                    // The tape gets a line per entry and ends with an indented empty one, ready
                    // for the next number.
                    EXPECT_EQ(ControleDe<TMemo>(janela)->Texto(), "   5\n + 3\n = 8,00\n   ");
                    SalvaPng(janela, "calculadora");
                    // The message appears during this typing and is answered by the Ok queued
                    // below. Afterwards both display and tape must have started over.
                    Digita(janela, "/0\n");
                    EXPECT_EQ(ControleDe<QLabel>(janela, "HpDisplay")->text(), "0");
                    EXPECT_TRUE(ControleDe<TMemo>(janela)->Vazio());
                })
        .Ok("dividir por zero");
    AbreCalculadora();
}

TEST(Calendario, TakesADateAsItIsTypedInAField) {
    ConectaBancoDeTeste();
    FixaRelogio({2026, 12, 29});
    InstalaCalendario();
    TForm form("Título");
    auto* vencimento = new TEditData;
    form.Monta({vencimento});
    const auto escolhe = [&](const QString& digitado) {
        TRobo robo;
        robo.Janela("Calendário", [&](QWidget& janela) { Digita(janela, digitado); });
        Tecla(form, Qt::Key_F3);
        return vencimento->Texto();
    };
    // On 29/12/2026 "5/1" means next week's January, not the past one, while a lone "8" stays in
    // the current month although that day is over.
    for (const auto& [digitado, data] :
         {std::pair("5/1\n", "05/01/2027"), {"05/02/27\n", "05/02/2027"}, {"8\n", "08/12/2026"}})
        EXPECT_EQ(escolhe(digitado), data) << digitado;
    // The field holds 08/12/2026 by now, so this also shows that the calendar starts from today
    // and not from the field.
    EXPECT_EQ(escolhe("\t "), "29/12/2026") << "a blank presses Siga";
    vencimento->setProperty(DiasAdiante, DiaPorVir);
    EXPECT_EQ(escolhe("0208\n"), "02/08/2027") << "a vacation that is planned";
    TRobo robo;
    robo.Janela("Calendário", [](QWidget& janela) {
        // The click takes away the selection that a first digit would have replaced; the typed
        // date must still replace the old one whole.
        QTest::mouseClick(ControleDe<TEdit>(janela), Qt::LeftButton);
        Digita(janela, "15/01/2027\n");
    });
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(vencimento->Texto(), "15/01/2027") << "typed after a click on the date";
}

TEST(Calendario, KeepsTheChosenMonthAcrossYearsAndLowersTheDay) {
    ConectaBancoDeTeste();
    FixaRelogio({2024, 3, 31});
    InstalaCalendario();
    TForm form("Filtro");
    auto* data = new TEditData;
    auto* momento = new TEditData(TFormatoData::DataHora);
    form.Monta({data, momento});
    TRobo robo;
    robo.Janela("Calendário", [](QWidget& janela) {
        // The day goes from 31 March to 29 February 2024, and then to 28 when the year becomes
        // 2025.
        Clica(janela, "FEV");
        SalvaPng(janela, "calendario");
        ControleDe<QSpinBox>(janela, "AnoCalendario")->stepUp();
        Clica(janela, "Siga");
    });
    Tecla(form, Qt::Key_F3);
    EXPECT_EQ(data->Texto(), "28/02/2025");
    // A date without a year goes by the server's clock, too.
    Preenche(data, "0512\n");
    EXPECT_EQ(data->Texto(), "05/12/2023");
    data->DefineData({2025, 2, 28});

    robo.Janela("Calendário", [](QWidget& janela) { Digita(janela, "\n"); });
    // The second opening is cancelled and must leave the moment that the first one wrote.
    robo.Janela("Calendário", [](QWidget& janela) { Tecla(janela, Qt::Key_Escape); });
    AbreCalendario(momento);
    AbreCalendario(momento);
    EXPECT_EQ(momento->Texto(), "31/03/2024 10:20");

    // What was set for 14:00 stays at 14:00 on its new day.
    const auto escolheFevereiro = [](QWidget& janela) {
        Clica(janela, "FEV");
        Clica(janela, "Siga");
    };
    // One script for each of the four openings below, which consume them in order.
    robo.Janela("Calendário", escolheFevereiro)
        .Janela("Calendário", escolheFevereiro)
        .Janela("Calendário", escolheFevereiro)
        .Janela("Calendário", escolheFevereiro);
    momento->DefineDataHora({{2024, 3, 20}, {14, 0}});
    AbreCalendario(momento);
    EXPECT_EQ(momento->Texto(), "29/02/2024 14:00");
    TDataset dados;
    TCampo& prazo = dados.Acrescenta("prazo", TTipoValor::DataHora);
    dados.AbreEmMemoria();
    // The field needs a row being edited before it can take a value.
    dados.Inclui();
    prazo = TDataHora{{2024, 3, 20}, {14, 0}};
    AbreCalendario(prazo);
    EXPECT_EQ(prazo.DataHora(), (TDataHora{{2024, 2, 29}, {14, 0}}));
    // The end of a period is the end of its day.
    momento->Limpa();
    // Makes momento the end of a period that begins with data, which is why its time becomes 23:59
    // and not that of the clock.
    ContaDiasInteiros(data, momento, TDias::Quaisquer);
    AbreCalendario(momento);
    EXPECT_EQ(momento->Texto(), "29/02/2024 23:59");
    prazo.Limpa();
    // The field has no such link itself; it takes the end of the day from the control passed
    // along.
    AbreCalendario(prazo, momento);
    EXPECT_EQ(prazo.DataHora(), (TDataHora{{2024, 2, 29}, {23, 59}}));
    Preenche(momento, "15032024");
    EXPECT_EQ(momento->DataHora(), (TDataHora{{2024, 3, 15}, {23, 59}}));
    // A time that is typed wins over the end of the day.
    Preenche(momento, "150320241400");
    EXPECT_EQ(momento->Texto(), "15/03/2024 14:00");
}

TEST(Teclado, OpensOnlyWhereWantedAndWritesIntoMemosAndGrids) {
    TDataset dados;
    dados.Acrescenta("nome");
    dados.Acrescenta("valor", TTipoValor::Real);
    dados.AbreEmMemoria();
    TForm form("Toque");
    auto* memo = new TMemo;
    auto* combo = new TCombo;
    auto* grade = new TGrade(dados);
    form.Monta({memo, combo, grade});
    // Nothing is queued in the robot here, as neither call may open a window: the memo lacks
    // Forcar, and a combo is refused even with it.
    EXPECT_FALSE(Teclado({.Controle = memo}));
    EXPECT_FALSE(Teclado({.Controle = combo, .Forcar = true}));

    TRobo robo;
    const auto toca = [&](const QStringList& teclas, const QString& figura) {
        // Captured by value, because the script runs after toca has returned and its arguments are
        // gone.
        robo.Janela("Teclado", [=](QWidget& janela) {
            SalvaPng(janela, figura);
            for (const QString& tecla : teclas) Clica(janela, tecla);
        });
    };
    // Cancelar drops the X and leaves the window open, so the text starts again at O.
    toca({"X", "Cancelar", "O", "Espaço", "K", "Executar"}, "teclado");
    EXPECT_TRUE(Teclado({.Controle = memo, .Forcar = true}));
    // Saída discards the X and makes the call return false; the memo keeps what the first round
    // wrote.
    toca({"X", "Saída"}, "teclado");
    EXPECT_FALSE(Teclado({.Controle = memo, .Forcar = true}));
    EXPECT_EQ(memo->Texto(), "O K");
    toca({"7", ",", "5", "Executar"}, "teclado_numerico");
    // The dataset was opened without a row, yet the number must arrive in valor, which is named
    // here and not taken from the grid's current column.
    EXPECT_TRUE(Teclado({.Controle = grade, .Numerico = true, .Forcar = true, .NomeDoCampo = "valor"}));
    EXPECT_EQ(dados["valor"].Moeda(), 7.5_rs);
}

}  // namespace
}  // namespace torvic
