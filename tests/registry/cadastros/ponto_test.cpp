/*
 * Exercises the time clock from the punch to the printed sheet. BatePonto, called directly or
 * through the clock window, puts each time in one of the four places of a row of ponto. A TFolha
 * then reads a period of those rows, lays corrections and reasons over the punches, and works out
 * the hours worked and the balance. The row a punch goes to depends on the time, so the tests fix
 * the clock before punching. The last cases use the member's form, whose hours, admission and
 * dismissal decide what a day owes.
 */
#include <gmock/gmock.h>

#include <QAbstractItemView>
#include <QScopedValueRollback>
#include <QTest>

#include "apoio.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "platform/hoje.h"
#include "platform/system/maquina.h"
#include "registry/base/semana.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/ponto/batida.h"
#include "registry/ponto/folha_ponto.h"
#include "registry/ponto/ponto_eletronico.h"
#include "reports/visor/visores.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using testing::HasSubstr;

// Given to TFolha as the present moment: shifts up to 15 March have ended, and later days are
// still to come.
const TDataHora FimDoExpediente{HojeDoTeste, {23, 59}};

/// "ABC", hashed at the least cost, since every punch checks it.
constexpr char SenhaDeBruno[] =
    "$argon2id$v=19$m=8,t=1,p=1$rlvFVCIsLxtK0AVCVCqgcA$YSSU7PqM2pv2XEVD6WGZNlnFv0nwU+0lP1rAgqAs898";

// Registers BRUNO with two shifts, 8 hours in all, on Monday, Tuesday, Wednesday and Saturday.
// Thursday, Friday and Sunday have none, and the expected balances lean on that: today, 15 March
// 2024, is a Friday and owes nothing.
class Ponto : public TTesteComUsuario {
protected:
    Ponto() {
        Sql(
            {"insert into vendedor (id_vendedor,nome,apelido,empresa,direitosenha,registrapontoeletronico) values "
             "(9,'BRUNO LIMA','BRUNO','MATRIZ',?,'S')",
             SenhaDeBruno});
        for (const QString dia : {"seg", "ter", "qua", "sab"}) {
            // Batidas holds the column endings in the order entry, exit, entry, exit. The index
            // starts again with each day, so seg runs from segentradaturnoum at 08:00 to
            // segsaidaturnodois at 17:00.
            for (int i = 0; const char* hora : {"08:00", "12:00", "13:00", "17:00"}) {
                Sql({"update vendedor set ?=? where id_vendedor=9", Identificador(dia + Batidas[i++]), hora});
            }
        }
    }
    // Punches for BRUNO on that day of March 2024, setting the clock before each punch and going
    // back to today at the end. A refusal leaves by exception before the clock is set back, so
    // whatever follows one has to set its own time.
    static void Bate(int dia, const std::vector<THora>& horas) {
        for (const THora hora : horas) {
            FixaRelogio({2024, 3, dia}, hora);
            BatePonto("BRUNO", "ABC");
        }
        FixaRelogio(HojeDoTeste);
    }
    // Joins the four punches of a row with bars and the rows with semicolons; a place without a
    // punch stays empty between its bars. Rows without a first entry, such as the blank days that
    // a sheet creates, are left out.
    static QString Batido() {
        return Linhas({"select ? from ponto where entradaturnoum is not null", Identificadores(Batidas)});
    }
    TRobo robo;
};

TEST_F(Ponto, AMemberPunchesWithTheirOwnPasswordAndTheServersTime) {
    TPontoEletronico form;
    Ativa(form);
    // The last digit is left open, so the clock may run on to 10:20:39 before the window is read.
    EXPECT_TRUE(TextoDaJanela(form).contains("10:20:3"));
    robo.Ok("sua senha não confere");
    // Name and password are typed in small letters although the hash is of ABC, so case must not
    // matter on the way in.
    Digita(form, "bruno\n1234\n");
    EXPECT_EQ(Focado(form), "senha");
    Digita(form, "abc\n");
    EXPECT_EQ(Batido(), "10:20:30|||");
    EXPECT_EQ(Linhas("select usuario,data,micro from ponto where micro<>''"), "BRUNO|15/03/2024|" + NomeDoMicro());
    EXPECT_TRUE(TextoDaJanela(form).contains("BRUNO, ponto registrado às 10:20"));
    EXPECT_TRUE(ControleDe<TEdit>(form, "senha")->Vazio());
    SalvaPng(form, "ponto");
}

TEST_F(Ponto, ThePasswordIsTypedRightAfterAClickOnTheName) {
    TPontoEletronico form;
    Ativa(form);
    auto* nome = ControleDe<TCombo>(form, "apelido");
    nome->showPopup();
    const QRect bruno = nome->view()->visualRect(nome->model()->index(0, 0));
    // The click has to choose the name and also move the focus to the password, since the next
    // keys are typed without going there. BRUNO is taken to be the first in the list.
    QTest::mouseClick(nome->view()->viewport(), Qt::LeftButton, {}, bruno.center());
    Digita(form, "abc\n");
    EXPECT_EQ(Batido(), "10:20:30|||");
}

TEST_F(Ponto, ARefusedPunchRecordsNothing) {
    // Compares every column of the table before and after, so a refusal may not leave even a blank
    // row behind.
    const auto recusa = [](const char* motivo) {
        const QString antes = Linhas("select * from ponto");
        EXPECT_THAT([] { BatePonto("BRUNO", "ABC"); }, testing::ThrowsMessage<TRecusa>(HasSubstr(motivo)));
        EXPECT_EQ(Linhas("select * from ponto"), antes);
    };
    const QScopedValueRollback<QString> identidade(Variaveis.IdentidadeMaquina, "A1B2");
    Configuracoes.PontoSerial = {"OUTRO"};
    recusa("não está autorizado");
    // The trailing blank must not matter: the machine now passes, and the next refusal is about
    // the dismissal instead.
    Configuracoes.PontoSerial << "A1B2 ";
    Sql("update vendedor set demissao='2024-03-01'");
    recusa("demitido");
    Sql("update vendedor set demissao=null,registrapontoeletronico='N'");
    recusa("não registra ponto");
    Sql("update vendedor set registrapontoeletronico='S'");
    // Bate sets the clock back to 10:20, the minute of the last punch, so one more is refused. The
    // punch at midnight counts as a punch and not as an empty place, and two more fill the row.
    Bate(15, {{0, 0}, {10, 20, 1}});
    recusa("neste minuto");
    Bate(15, {{10, 21}, {10, 22}});
    FixaRelogio(HojeDoTeste, {18, 0});
    recusa("quatro pontos");
    EXPECT_EQ(Batido(), "00:00:00|10:20:01|10:21:00|10:22:00");
}

TEST_F(Ponto, AFifthPunchOfANightIsRefusedAndDoesNotBeginTheNextOne) {
    for (const QString dia : {"seg", "ter"}) {
        for (int i = 0; const char* hora : {"22:00", "02:00", "03:00", "07:00"})
            Sql({"update vendedor set ?=? where id_vendedor=9", Identificador(dia + Batidas[i++]), hora});
    }
    // The repeated entry uses up the second place, so 03:00 takes the fourth and the exit at 08:30
    // finds none. Were it to begin Tuesday's row, the entry at 22:00 would land there as an exit.
    Bate(11, {{22, 0}, {22, 1}});
    Bate(12, {{2, 0}, {3, 0}});
    EXPECT_THAT([] { Bate(12, {{8, 30}}); }, testing::ThrowsMessage<TRecusa>(HasSubstr("quatro pontos")));
    Bate(12, {{22, 0}});
    EXPECT_EQ(Batido(), "22:00:00|22:01:00|02:00:00|03:00:00;22:00:00|||");
}

TEST_F(Ponto, ANightBeforeADayOffKeepsItsMealAndItsExit) {
    // The pair 00:00 and 00:00 means no second shift. The row has four places all the same, so the
    // meal from 00:30 to 01:30 fits between the entry and the exit.
    for (int i = 0; const char* hora : {"19:00", "07:00", "00:00", "00:00"})
        Sql({"update vendedor set ?=? where id_vendedor=9", Identificador("qua" + Batidas[i++]), hora});
    for (int i = 0; const char* hora : {"11:00", "15:00", "19:00", "01:00"})
        Sql({"update vendedor set ?=? where id_vendedor=9", Identificador("sab" + Batidas[i++]), hora});
    Bate(13, {{19, 0}});
    Bate(14, {{0, 30}, {1, 30}, {7, 0}});
    // The break was not punched.
    Bate(16, {{11, 0}});
    // Sunday has no hours of its own, and 02:10 is 70 minutes after Saturday's last shift ends, so
    // it closes Saturday. With the break missing it stands in the second place.
    Bate(17, {{2, 10}});
    EXPECT_EQ(Batido(), "19:00:00|00:30:00|01:30:00|07:00:00;11:00:00|02:10:00||");
}

TEST_F(Ponto, AnExitPunchedTwiceAfterMidnightDoesNotBeginTheNextDay) {
    const QString noite = "18:00:00|01:31:00|01:32:00|;18:00:00|||";
    for (const char* fim : {"00:00", "18:00"}) {  // the latter is nobody's hours
        Sql("delete from ponto");
        for (const QString dia : {"seg", "ter"}) {
            for (int i = 0; const char* hora : {"18:00", fim, "00:00", "00:00"})
                Sql({"update vendedor set ?=? where id_vendedor=9", Identificador(dia + Batidas[i++]), hora});
        }
        Bate(11, {{18, 0}});
        // Both punches after midnight stay with Monday, whose fourth place is then still free.
        // 18:00 must open Tuesday's row instead of filling it.
        Bate(12, {{1, 31}, {1, 32}, {18, 0}});
        EXPECT_EQ(Batido(), noite) << fim;
    }
    // Without hours of one's own, a third stretch of a night goes on in the next row.
    Sql("delete from ponto");
    // The loop leaves hours of 18:00 to 18:00, which count as none. The punch at 02:00 fills
    // Monday's row, so 02:30 opens Tuesday's and 07:00 closes it.
    Bate(11, {{19, 0}, {22, 0}, {23, 0}});
    Bate(12, {{2, 0}, {2, 30}, {7, 0}});
    EXPECT_EQ(Batido(), "19:00:00|22:00:00|23:00:00|02:00:00;02:30:00|07:00:00||");
}

TEST_F(Ponto, WorkOnADayOffIsItsOwnThoughAPunchWasForgottenTheDayBefore) {
    for (int i = 0; const char* hora : {"10:00", "13:00", "14:00", "19:00"})
        Sql({"update vendedor set ?=? where id_vendedor=9", Identificador("qua" + Batidas[i++]), hora});
    // Thursday is off.
    Bate(13, {{10, 0}, {14, 0}, {19, 5}});
    // Wednesday's fourth place is still free. If 08:00 filled it, Thursday's other punches would
    // each stand one place too early.
    Bate(14, {{8, 0}, {12, 0}, {13, 0}, {17, 0}});
    EXPECT_EQ(Batido(), "10:00:00|14:00:00|19:05:00|;08:00:00|12:00:00|13:00:00|17:00:00");
}

/// The office types the hours of a new week once it has begun.
TEST_F(Ponto, AMorningInPlaceOfANightDoesNotPassForAPunchOfTheNextDay) {
    for (int i = 0; const char* hora : {"22:00", "06:00", "00:00", "00:00"})
        Sql({"update vendedor set ?=? where id_vendedor=9", Identificador("seg" + Batidas[i++]), hora});
    // 06:00 is also when the night in Monday's hours ends, so Tuesday's 06:00 could be taken for
    // Monday's exit. Kept apart, each day has 06:00 to 14:00, 8 hours against 8 owed.
    Bate(11, {{6, 0}, {14, 0}});
    Bate(12, {{6, 0}, {14, 0}});
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 12}, FimDoExpediente);
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Trabalhadas 16:00   ·   Saldo 0:00"));
}

TEST_F(Ponto, SomebodyUnderNoticePunchesUntilTheLastShiftEnds) {
    // The dismissal falls on a Tuesday whose night ends on the 20th, so the exit comes a day after
    // the last day of employment.
    Sql("update vendedor set demissao='2024-03-19',terentradaturnoum='22:00',tersaidaturnoum='06:00',"
        "terentradaturnodois=null,tersaidaturnodois=null where apelido='BRUNO'");
    Bate(18, {{8, 0}, {12, 0}});
    Bate(19, {{22, 0}});
    FixaRelogio({2024, 3, 20});
    // A new window is made with the clock already on the 20th. BRUNO must be in its list for as
    // long as his exit is still to be punched.
    EXPECT_TRUE(ControleDe<TCombo>(*std::make_unique<TPontoEletronico>())->Itens().contains("BRUNO"));
    Bate(20, {{6, 0}});
    EXPECT_THAT([] { Bate(20, {{8, 0}}); }, testing::ThrowsMessage<TRecusa>(HasSubstr("demitido")));
    EXPECT_EQ(Batido(), "08:00:00|12:00:00||;22:00:00|06:00:00||");
}

TEST_F(Ponto, CorrectionsAndReasonsSettleTheSheetAndLeaveThePunches) {
    // Seconds are dropped: 08:05 to 12:00 is 3:55 and 13:00 to 17:30 is 4:30, together 8:25
    // against 8:00. Counting the 59 seconds would lose a minute.
    Bate(11, {{8, 5, 59}, {12, 0}, {13, 0}, {17, 30}});
    Bate(12, {{8, 0}, {12, 0}, {13, 0}});
    const QString batido = Batido();
    TFolhaPonto form("BRUNO");
    PreencheCampos(form, {{"inicio", "11032024"}, {"fim", "13032024\n"}});
    auto* grade = ControleDe<TGrade>(form);
    EXPECT_EQ(TextosDaColuna(grade, "trabalhadas"), QStringList({"8:25", "4:00", "0:00"}));
    EXPECT_EQ(TextosDaColuna(grade, "saldo"), QStringList({"+0:25", "-4:00", "-8:00"}));
    EXPECT_EQ(TextosDaColuna(grade, "aviso"), QStringList({"", "Incompleto", ""}));

    ClicaCelula(grade, 1, "dia");
    // 27:00 can be typed; it is on saving that it is refused and the focus goes back to the field.
    PreencheCampos(form, {{"correcaosaidaturnodois", "2700"}});
    robo.Ok("entre 00:00 e 23:59");
    Clica(form, "Gravar");
    EXPECT_EQ(Focado(form), "correcaosaidaturnodois");
    PreencheCampos(form, {{"correcaosaidaturnodois", "1700"}, {"ocorrencia", "Esqueceu"}});
    ClicaCelula(grade, 2, "dia");
    // One letter is completed to Médico, which excuses Wednesday's 8 hours. Tuesday is settled by
    // the corrected exit, so Monday's +0:25 is all that remains.
    PreencheCampos(form, {{"motivo", "M"}});
    Clica(form, "Gravar");
    EXPECT_EQ(TextosDaColuna(grade, "saldo"), QStringList({"+0:25", "0:00", "0:00"}));
    EXPECT_TRUE(TextoDaJanela(form).contains("Saldo +0:25"));
    EXPECT_EQ(Batido(), batido);
    // The user is noted on the rows that got a reason or an occurrence; the 11th got neither and
    // stays without one.
    EXPECT_EQ(Linhas("select motivo,ocorrencia,usuarioocorrencia from ponto where data<'2024-03-14' and "
                     "data>'2024-03-10' order by data"),
              "||;|Esqueceu|ANA;Médico||ANA");
    SalvaPng(form, "ponto_folha");

    // BRUNO changes company while the sheet is open, and the print must carry the new company's
    // name.
    Sql("insert into empresa (descricao,razaosocial) values ('SUL','LOJA DO SUL LTDA')");
    Sql("update vendedor set empresa='SUL' where apelido='BRUNO'");
    Clica(form, "Imprimir");
    auto* visor = FormAberto<TPreImprimeNovo>();
    ASSERT_NE(visor, nullptr);
    for (const char* trecho :
         {"LOJA DO SUL LTDA", "08:05-12:00 13:00-17:30 | 8:00 | 8:25 | +0:25", "Assinatura de BRUNO LIMA"}) {
        EXPECT_THAT(TextoDoDocumento(visor->Documento()).toStdString(), HasSubstr(trecho));
    }
    EXPECT_EQ(DefeitosDoDocumento(visor->Documento()), QStringList());
    SalvaPng(visor->Documento(), "ponto_impresso");
    visor->close();
}

TEST_F(Ponto, AReasonCanBeTypedAsSoonAsItIsRegistered) {
    TFolhaPonto form("BRUNO");
    PreencheCampos(form, {{"inicio", "13032024"}, {"fim", "13032024\n"}});
    Ativa(form);
    // The focus is on the field before the reason exists, and no click or tab follows. The sheet
    // therefore has to take the reason in when it is activated again.
    Foco(form.findChild<QWidget*>("motivo"));
    {
        TForm editor("Motivos", "Editor");
        Ativa(editor);
        Sql("insert into pontooco (descricao) values ('Medicina do Trabalho')");
    }
    Ativa(form);
    Digita(form, "medicina do trabalho");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select motivo from ponto where data='2024-03-13'"), "Medicina do Trabalho");
}

TEST_F(Ponto, AMistypedCorrectionMakesNoDayOfMoreThan24Hours) {
    Bate(11, {{8, 0}, {12, 0}, {13, 0}, {17, 0}});
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 11}, FimDoExpediente);
    folha.Dias.Edita();
    // Earlier than the entry at 08:00, 02:00 is read as the next day's. The afternoon then moves
    // to that day too, and its exit at 17:00 comes 33 hours after the entry.
    folha.Dias["correcaosaidaturnoum"] = THora(2, 0);
    EXPECT_THAT([&] { folha.Dias.Grava(); }, testing::ThrowsMessage<TRecusa>(HasSubstr("passa de 24 horas")));
    // The refused save leaves the row in edit, so the value is simply replaced: 4:30 and 4:00 make
    // 8:30.
    folha.Dias["correcaosaidaturnoum"] = THora(12, 30);
    folha.Dias.Grava();
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Trabalhadas 8:30"));
}

TEST_F(Ponto, NightShiftsExcusedOvertimeAndDaysToCome) {
    Sql("insert into ponto (usuario,data,entradaturnoum,saidaturnoum,motivo) values "
        "('BRUNO','2024-03-13','07:00','16:00','Médico'),('BRUNO','2024-03-14','22:00','06:00',null)");
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 13}, {2024, 3, 16}, FimDoExpediente);
    QStringList saldos;
    for (const TRegistro& dia : folha.Dias) saldos << dia["saldo"].Texto();
    // The 13th has 9 hours against 8 owed, the 14th has 8 on a day off, the 15th has neither, and
    // Saturday the 16th owes nothing because it is to come.
    EXPECT_EQ(saldos, QStringList({"+1:00", "+8:00", "0:00", "0:00"}));

    folha.Dias.Edita();
    // A correction has a column of its own; a change to the punch itself must fail on saving.
    folha.Dias["entradaturnoum"] = THora(6, 0);
    EXPECT_THROW(folha.Dias.Grava(), TRecusa);

    EXPECT_NO_THROW(ConferePeriodo({2024, 1, 1}, {2024, 12, 31}));
    // Both periods have 366 days, the longest that passes here. Refused below are an empty end, an
    // end before the start, and 367 days.
    EXPECT_NO_THROW(ConferePeriodo({2023, 3, 1}, {2024, 2, 29}));
    for (const TData fim : {TData(), TData(2023, 12, 31), TData(2025, 1, 1)}) {
        EXPECT_THROW(folha.Abre("BRUNO", {2024, 1, 1}, fim, FimDoExpediente), TRecusa) << fim;
    }
    // Renamed on another workstation, whose days would look as if nothing had been worked.
    EXPECT_THROW(folha.Abre("BRUNA", {2024, 3, 13}, {2024, 3, 16}, FimDoExpediente), TRecusa);
    // Just the four days of the first opening exist; the refused ones added no rows.
    EXPECT_EQ(Valor("select count(*) from ponto"), "4");
}

TEST_F(Ponto, AShiftThatHasNotEndedIsNotOwedYet) {
    // Opens the sheet anew as if at the given moment, so the same row can be judged at several
    // times of the day.
    const auto saldoAs = [](const char* momento) {
        TFolha folha;
        folha.Abre("BRUNO", {2024, 3, 13}, {2024, 3, 13}, TDataHora::DeIso(momento));
        return folha.Dias["saldo"].Texto();
    };
    EXPECT_EQ(saldoAs("2024-03-13 07:50:00"), "0:00");
    Bate(13, {{8, 0}, {11, 50}});
    // The exit at 11:50 ends the morning ten minutes short, and that is owed at once. The
    // afternoon's 4 hours are added at 17:00, the very minute it ends.
    EXPECT_EQ(saldoAs("2024-03-13 11:55:00"), "-0:10");
    EXPECT_EQ(saldoAs("2024-03-13 17:00:00"), "-4:10");
    // Hired for one long shift, but out to lunch.
    Sql("update ponto set entradaprevistaturnoum='08:00',saidaprevistaturnoum='17:00',entradaprevistaturnodois=null,"
        "saidaprevistaturnodois=null");
    // In a single shift the exit may be for the meal, so nothing is owed before the end. At 17:00
    // it is 3:50 against 9:00, hence -5:10.
    EXPECT_EQ(saldoAs("2024-03-13 12:30:00"), "0:00");
    EXPECT_EQ(saldoAs("2024-03-13 17:00:00"), "-5:10");
    Sql("update ponto set entradaturnoum=null,saidaturnoum=null,entradaprevistaturnoum='22:00',"
        "saidaprevistaturnoum='02:00',entradaprevistaturnodois='03:00',saidaprevistaturnodois='07:00'");
    // The halves of the night fall due one by one, at 02:00 and at 07:00 of the following day.
    EXPECT_EQ(saldoAs("2024-03-14 01:00:00"), "0:00");
    EXPECT_EQ(saldoAs("2024-03-14 02:00:00"), "-4:00");
    EXPECT_EQ(saldoAs("2024-03-14 07:00:00"), "-8:00");
}

TEST_F(Ponto, WorkOnAHolidayIsCreditedWhenItsOvertimeIsNoted) {
    struct TCaso {
        const char* Nome;
        std::vector<const char*> Batidas, Extra;
        const char* Saldo;
    };
    // The holiday excuses Wednesday's 8 hours, and work is credited as far as it lies within the
    // overtime noted: 08:00 to 12:00 inside 07:00 to 13:00 gives 4:00. Overtime from 18:00 to
    // 20:00 without punches gives nothing, and so does work without overtime noted.
    const TCaso casos[] = {
        {"the whole holiday", {"08:00", "12:00", "13:00", "17:00"}, {"08:00", "17:00"}, "+8:00"},
        {"half of it", {"08:00", "12:00"}, {"07:00", "13:00"}, "+4:00"},
        {"a night", {"22:00", "02:00", "03:00", "06:00"}, {"22:00", "06:00"}, "+7:00"},
        {"a doctor in the afternoon", {"08:00", "12:00"}, {}, "0:00"},
        {"and overtime that was not worked", {"08:00", "12:00"}, {"18:00", "20:00"}, "0:00"},
    };
    for (const TCaso& caso : casos) {
        Sql("delete from ponto");
        Sql("insert into ponto (usuario,data,motivo) values ('BRUNO','2024-03-13','Feriado')");
        // Batidas[i] is the column, and caso.Batidas[i] the time that goes into it.
        for (std::size_t i = 0; i < caso.Batidas.size(); ++i)
            Sql({"update ponto set ?=?", Identificador(Batidas[i]), caso.Batidas[i]});
        if (!caso.Extra.empty())
            Sql({"update ponto set horaextraprevistainicio=?,horaextraprevistafim=?", caso.Extra[0], caso.Extra[1]});
        TFolha folha;
        folha.Abre("BRUNO", {2024, 3, 13}, {2024, 3, 13}, FimDoExpediente);
        EXPECT_EQ(folha.Dias["saldo"].Texto(), caso.Saldo) << caso.Nome;
    }
}

TEST_F(Ponto, APunchBelongsToTheShiftThatTheMembersHoursTell) {
    struct TCaso {
        const char* Nome;
        // Entries and exits in turn, the same for all seven days. Places left out are filled with
        // 00:00, so an empty list is a member without hours.
        std::vector<const char*> Horario;
        /// In order; each time is the next one that comes.
        std::vector<const char*> Batidas;
        // Totals of three days. The balance is this less three times the hours of Horario; without
        // hours, all the work is credit.
        const char* Trabalhadas;
        const char* Saldo;
    };
    // In the three nights, 21:55 to 06:00 and 22:00 to 06:05 are 8:05 each and 22:10 to 06:00 is
    // 7:50: 24:00 against three times 8. With an exit forgotten, the second 22:00 stands alone and
    // adds nothing, so 8:00 and 8:10 make 16:10 and 7:50 is owed.
    const TCaso casos[] = {
        {"three nights", {"22:00", "06:00"}, {"21:55", "06:00", "22:00", "06:05", "22:10", "06:00"}, "24:00", "0:00"},
        {"day",
         {"08:00", "12:00", "13:00", "17:00"},
         {"08:00", "12:00", "13:00", "17:00", "08:00", "12:00", "13:00", "01:30", "08:10", "12:00", "13:00", "17:00"},
         "32:20",
         "+8:20"},
        {"split by midnight",
         {"22:00", "02:00", "03:00", "07:00"},
         {"22:00", "02:00", "03:00", "07:00", "22:00", "02:00", "03:00", "07:00", "00:20", "02:00", "03:00", "07:00"},
         "21:40",
         "-2:20"},
        {"the evening half alone",
         {"06:00", "10:00", "19:00", "01:00"},
         {"19:00", "01:00", "06:00", "10:00", "19:00", "01:00", "06:00", "10:00", "19:00", "01:00"},
         "26:00",
         "-4:00"},
        {"a colleague's night", {"08:00", "12:00", "13:00", "17:00"}, {"22:00", "06:00"}, "8:00", "-16:00"},
        {"a colleague's evening", {"08:00", "12:00", "13:00", "17:00"}, {"18:00", "02:10"}, "8:10", "-15:50"},
        {"a colleague's night after one's own morning",
         {"08:00", "12:00", "13:00", "17:00"},
         {"08:00", "12:00", "22:00", "06:10"},
         "12:10",
         "-11:50"},
        {"nights in place of mornings",
         {"06:00", "14:00"},
         {"22:00", "02:00", "03:10", "06:00", "22:00", "02:00", "03:10", "06:00", "22:00", "02:00", "03:10", "06:00"},
         "20:30",
         "-3:30"},
        {"from midnight", {"00:00", "06:00"}, {"23:55", "06:00", "00:05", "06:00", "23:50", "06:10"}, "18:20", "+0:20"},
        {"nights with a break",
         {"22:00", "06:00"},
         {"22:00", "02:00", "03:00", "06:00", "22:00", "23:30", "00:30", "06:00", "22:00", "02:00", "03:00", "05:50"},
         "20:50",
         "-3:10"},
        {"an entry repeated",
         {"22:00", "06:00"},
         {"22:00", "22:01", "06:02", "22:00", "06:00", "22:00", "06:00"},
         "16:01",
         "-7:59"},
        {"an exit forgotten", {"22:00", "06:00"}, {"22:00", "06:00", "22:00", "21:50", "06:00"}, "16:10", "-7:50"},
        {"an entry forgotten",
         {"19:00", "07:00"},
         {"07:14", "18:40", "06:52", "19:05", "06:40", "19:00", "07:00"},
         "35:47",
         "-0:13"},
        {"no hours of one's own", {}, {"19:00", "07:10", "19:00", "07:00", "19:00", "09:00"}, "38:10", "+38:10"},
        {"an exit to lunch forgotten, without hours",
         {},
         {"08:00", "13:00", "17:00", "08:00", "12:00", "13:00", "17:00"},
         "13:00",
         "+13:00"},
        {"an exit to lunch forgotten on a long day, without hours",
         {},
         {"07:00", "13:00", "19:00", "07:00", "12:00", "13:00", "19:00"},
         "17:00",
         "+17:00"},
        {"an entry forgotten in six hours, without hours",
         {},
         {"13:05", "06:55", "13:00", "07:00", "13:00"},
         "12:05",
         "+12:05"},
        {"a morning and a night without hours", {}, {"08:00", "12:00", "22:00", "06:10"}, "12:10", "+12:10"},
        {"a day and a night on duty", {}, {"07:00", "17:30", "18:00", "07:10"}, "23:40", "+23:40"},
        {"short evenings without hours", {}, {"20:30", "00:20", "21:00", "00:10", "22:00", "00:05"}, "9:05", "+9:05"},
    };
    // The last day of a month, and of a year.
    for (const TData inicio : {TData(2024, 2, 28), TData(2024, 12, 30)}) {
        for (const TCaso& caso : casos) {
            SCOPED_TRACE(caso.Nome);
            Sql("delete from ponto");
            for (const char* dia : {"dom", "seg", "ter", "qua", "qui", "sex", "sab"}) {
                for (int i = 0; i < 4; ++i) {
                    Sql({"update vendedor set ?=? where id_vendedor=9", Identificador(dia + Batidas[i]),
                         i < std::ssize(caso.Horario) ? caso.Horario[i] : "00:00"});
                }
            }
            TDataHora agora{inicio, {}};
            // The shift that begins at midnight is entered five minutes early, on the eve of the
            // first day, and must still count for the first day.
            if (caso.Batidas[0] == std::string_view("23:55")) agora.Data = inicio - 1;
            for (const char* batida : caso.Batidas) {
                const THora hora = *THora::DeTexto(batida);
                // A time earlier than the one before it means that midnight has passed: after
                // 22:00, 21:50 is the next day's. Two punches in a row are therefore less than 24
                // hours apart.
                if (hora < agora.Hora) agora.Data = agora.Data + 1;
                agora.Hora = hora;
                FixaRelogio(agora.Data, hora);
                BatePonto("BRUNO", "ABC");
            }
            // Ten days later, which is also the moment given to the sheet, all three days are over
            // and whatever is missing is owed in full.
            FixaRelogio(inicio + 10);
            TFolha folha;
            folha.Abre("BRUNO", inicio, inicio + 2, {inicio + 10, {}});
            const std::string totais = folha.Totais().toStdString();
            EXPECT_THAT(totais, HasSubstr(std::string("Trabalhadas ") + caso.Trabalhadas));
            EXPECT_THAT(totais, HasSubstr(std::string("Saldo ") + caso.Saldo));
        }
    }
}

TEST_F(Ponto, APunchThatACorrectionForestalledTakesItsPlace) {
    for (const QString dia : {"seg", "ter", "qua"}) {
        for (int i = 0; const char* hora : {"22:00", "06:00", "00:00", "00:00"})
            Sql({"update vendedor set ?=? where id_vendedor=9", Identificador(dia + Batidas[i++]), hora});
    }
    TFolha folha;
    // Opening the sheet creates the rows that the update below corrects, as nothing has been
    // punched yet.
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 12}, FimDoExpediente);
    // BRUNO forgot to punch, and the whole night is corrected before it is over.
    Sql("update ponto set correcaoentradaturnoum='22:00',correcaosaidaturnoum='06:00' where data='2024-03-11'");
    // 06:10 belongs to Monday's row although a correction already gives that exit; as Tuesday's
    // entry it would pair with 22:00. Monday counts as corrected, 22:00 to 06:00, and with
    // Tuesday's night makes 16:00.
    Bate(12, {{6, 10}, {22, 0}});
    Bate(13, {{6, 0}});
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 12}, FimDoExpediente);
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Trabalhadas 16:00   ·   Saldo 0:00"));
}

TEST_F(Ponto, ACorrectionEarlierThanThePunchInItsPlaceLeavesTheNextDayAlone) {
    Bate(11, {{12, 50}, {17, 0}});
    // The morning was forgotten, so the afternoon's punches stand where it belongs.
    Sql("update ponto set correcaoentradaturnoum='08:00',correcaosaidaturnoum='12:00',correcaoentradaturnodois='12:50',"
        "correcaosaidaturnodois='17:00' where data='2024-03-11'");
    // Two places in Monday's row have no punch, but corrections fill them, so 08:00 has to begin
    // Tuesday's row.
    Bate(12, {{8, 0}, {12, 0}, {12, 50}, {17, 0}});
    EXPECT_EQ(Batido(), "12:50:00|17:00:00||;08:00:00|12:00:00|12:50:00|17:00:00");
}

TEST_F(Ponto, AMorningCorrectedAtLunchLeavesTheAfternoonItsPlaces) {
    // The entry was forgotten, and the exit stands in its place.
    Bate(11, {{12, 2}});
    Sql("update ponto set correcaoentradaturnoum='08:00',correcaosaidaturnoum='12:00' where data='2024-03-11'");
    // A corrected place counts as taken even without a punch. 12:57 therefore skips the empty
    // second place and becomes the entry of the afternoon.
    Bate(11, {{12, 57}, {17, 0}});
    EXPECT_EQ(Batido(), "12:02:00||12:57:00|17:00:00");
    // Or only the exit was.
    Sql("delete from ponto");
    Bate(11, {{8, 0}});
    Sql("update ponto set correcaosaidaturnoum='12:00' where data='2024-03-11'");
    Bate(11, {{12, 57}, {17, 0}});
    EXPECT_EQ(Batido(), "08:00:00||12:57:00|17:00:00");
}

TEST_F(Ponto, ACorrectionShowsThePunchThatCameWhileTheSheetWasOpen) {
    Bate(11, {{8, 0}});
    TFolhaPonto form("BRUNO");
    PreencheCampos(form, {{"inicio", "11032024"}, {"fim", "11032024\n"}});
    // Back from lunch, BRUNO tells that he forgot to punch at 12.
    Bate(11, {{13, 0}});
    // The edit begins after the punch at 13:00, and has to show it although the sheet was built
    // before. The punch stands as the exit because the one at 12:00 was forgotten, and saving then
    // goes through.
    Foco(form.findChild<QWidget*>("correcaosaidaturnoum"));
    Digita(form, "1200\t");
    EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(form), "batidas"), QStringList("08:00-13:00"));
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select correcaosaidaturnoum from ponto where data='2024-03-11'"), "12:00:00");
}

TEST_F(Ponto, ACorrectionHidesNoPunchThatCameWhileItWasTyped) {
    Bate(11, {{8, 0}});
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 11}, FimDoExpediente);
    // Leaves the row in edit without saving, so that a punch can arrive in between.
    const auto corrige = [&](const char* coluna, THora hora) {
        folha.Dias.Edita();
        folha.Dias[coluna] = hora;
    };
    corrige("correcaosaidaturnoum", {12, 0});
    Bate(11, {{13, 0}});
    // The punch at 13:00 landed in the exit's place after the edit began, and saving 12:00 would
    // cover it unseen. Once the edit is cancelled and begun again, 13:00 is given as the second
    // entry too, and with 17:00 the day makes 4 and 4 hours.
    EXPECT_THAT([&] { folha.Dias.Grava(); }, testing::ThrowsMessage<TErro>(HasSubstr("monte a folha de novo")));
    folha.Dias.Cancela();
    corrige("correcaosaidaturnoum", {12, 0});
    folha.Dias["correcaoentradaturnodois"] = THora(13, 0);
    folha.Dias.Grava();
    Bate(11, {{17, 0}});
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 11}, FimDoExpediente);
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Trabalhadas 8:00"));
}

TEST_F(Ponto, NoHoursAreOwedOutsideTheEmployment) {
    TFolha folha;
    // Creates the days up to the 15th while BRUNO is still employed, so that the dismissal finds
    // rows it has to leave out.
    folha.Abre("BRUNO", {2024, 3, 6}, {2024, 3, 15}, FimDoExpediente);
    Bate(11, {{8, 0}, {12, 0}});
    Sql("update vendedor set admissao='2024-03-05',demissao='2024-03-06'");
    folha.Abre("BRUNO", {2024, 3, 1}, {2024, 3, 15}, FimDoExpediente);
    // The 5th and 6th remain as days of employment and the 11th for its punches: 24 hours owed, 4
    // worked.
    EXPECT_EQ(folha.Dias.Total(), 3);
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Saldo -20:00"));
}

TEST_F(Ponto, WithoutTheRightOnlyOnesOwnSheetOpensAndOnlyToBeRead) {
    DefineDireito("VendedorAlterar", false);
    TPontoEletronico form;
    PreencheCampos(form, {{"apelido", "bruno"}, {"senha", SenhaDeAna}});
    // Both answers are queued before the first click: ANA's password brings the refusal, and
    // BRUNO's own then opens the sheet.
    robo.Ok("sua senha não confere").Janela<TFolhaPonto>([](TFolhaPonto& folha) {
        EXPECT_FALSE(ControleDe(folha, "apelido")->isEnabled());
        EXPECT_EQ(folha.findChild<QWidget*>("motivo"), nullptr);
        EXPECT_TRUE(EsperaAte([&] { return ControleDe<TGrade>(folha)->Dataset()->Total() == 15; }));
    });
    Clica(form, "Folha");
    PreencheCampos(form, {{"senha", "abc"}});
    Clica(form, "Folha");
}

TEST_F(Ponto, NewHoursReachTheDaysToComeAndAbsencesNeedBothEnds) {
    TFolha folha;
    // Puts down the old hours for three Mondays, the 11th, the 18th and the 25th, before they
    // change.
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 25}, FimDoExpediente);
    Sql("update ponto set horaextraprevistainicio='18:00',horaextraprevistafim='20:00' where data='2024-03-25'");
    Sql("insert into departamento (recno,descricao) values (4,'Contas')");
    Sql("update setor set id_departamento=4 where descricao='Financeiro'");
    Sql("insert into vendedorgruposalario (grupo) values ('Pleno')");
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    PreencheCampos(form, {{"setor", "Fin"}, {"gruposalario", "P"}, {"profissao", "digitador"}});
    EXPECT_EQ(ControleDe<TEdit>(form, "Departamento")->Texto(), "Contas");
    SalvaPng(form, "vendedor_dados");
    PreencheCampos(form, {{"segentradaturnoum", "0900"}, {"quientradaturnoum", "0800"}, {"feriasinicio", "01072024"}});
    Clica(form, "Exibir na agenda de visitas");
    // A save stops at one problem and puts the focus on its field, so each correction lets the
    // next message through. 30/06 supplies the missing end but falls before the start on 01/07,
    // which the third round mends.
    for (const auto& [mensagem, campo, correcao] : {std::tuple{"Quinta: informe", "quisaidaturnoum", "1200"},
                                                    {"início e o fim das férias", "feriasfim", "30062024"},
                                                    {"anterior ao início", "feriasfim", "30072024"}}) {
        robo.Ok(mensagem);
        Clica(form, "Gravar");
        EXPECT_EQ(Focado(form), campo);
        PreencheCampos(form, {{campo, correcao}});
    }
    Clica(form, "Gravar");
    SalvaPng(form, "vendedor_horario");
    EXPECT_EQ(Linhas("select gruposalario,profissao,feriasfim,exibiragendavisita from vendedor where id_vendedor=9"),
              "Pleno|DIGITADOR|30/07/2024|N");
    folha.Abre("BRUNO", {2024, 3, 11}, {2024, 3, 25}, FimDoExpediente);
    // The 11th has gone by and keeps 08:00. The 18th and the 25th take 09:00, and the overtime
    // noted on the 25th survives the change.
    EXPECT_EQ(
        Linhas("select entradaprevistaturnoum,horaextraprevistafim from ponto where weekday(data)=0 order by data"),
        "08:00:00|;09:00:00|;09:00:00|20:00:00");
}

TEST_F(Ponto, AnAbsenceTypedWithoutItsYearIsToComeOrHasJustBegun) {
    // The unary plus turns the lambda into a plain function pointer, so that both arguments have
    // the one type the template deduces.
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return TData(2026, 12, 29); });
    // On 29 December 2026, 2 August is long past and is read as 2027. 4 December is 25 days back
    // and stays in 2026, with its end running on into January.
    for (const auto& [inicio, fim, gravada] :
         {std::tuple{"0208", "3108", "02/08/2027|31/08/2027"}, {"0412", "0201", "04/12/2026|02/01/2027"}}) {
        TAberto<TCadastroVendedor> form("BRUNO LIMA");
        PreencheCampos(form, {{"feriasinicio", inicio}, {"feriasfim", fim}});
        Clica(form, "Gravar");
        EXPECT_EQ(Linhas("select feriasinicio,feriasfim from vendedor where id_vendedor=9"), gravada);
    }
}

TEST_F(Ponto, AnAdmissionTypedWithoutItsYearIsNotNextYearsUnasked) {
    const QScopedValueRollback hoje(
        DiaDeHoje, +[] { return TData(HojeDoTeste); });
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    PreencheCampos(form, {{"admissao", "0109"}});
    // Without a year, 1 September is read as the one to come, and the form asks first. The answer
    // no leads back to the field, and the date typed in full is saved without a question.
    robo.Nao("a admissão é só em 01/09/2024");
    Clica(form, "Gravar");
    EXPECT_EQ(Focado(form), "admissao");
    PreencheCampos(form, {{"admissao", "01092023"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select admissao from vendedor where id_vendedor=9"), "01/09/2023");
}

TEST_F(Ponto, NewHoursLeaveTheDaysGoneByAsTheyWere) {
    Bate(11, {{8, 0}, {12, 0}});
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    PreencheCampos(form, {{"quaentradaturnoum", "1000"}});
    Clica(form, "Gravar");
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 13}, {2024, 3, 20}, FimDoExpediente);
    // No sheet was opened before the hours changed, yet the 13th must still show the old 08:00 and
    // the 20th the new 10:00.
    EXPECT_EQ(Linhas("select entradaprevistaturnoum from ponto where weekday(data)=2 order by data"),
              "08:00:00;10:00:00");
}

TEST_F(Ponto, HoursEnteredDaysAfterAMemberWasRegisteredAreOwedFromThenOn) {
    // Mondays have had no hours since the registration on the 4th, itself a Monday.
    Sql("update vendedor set inclusao='2024-03-04 10:00:00',segentradaturnoum=null,segsaidaturnoum=null,"
        "segentradaturnodois=null,segsaidaturnodois=null where id_vendedor=9");
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    PreencheCampos(form, {{"segentradaturnoum", "0800"}, {"segsaidaturnoum", "1800"}});
    Clica(form, "Gravar");
    FixaRelogio({2024, 3, 18});
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 1}, {2024, 3, 18}, {{2024, 3, 18}, {23, 59}});
    // The 4th and the 11th stay without hours, stored as 00:00. The hours entered on the 15th are
    // first owed on the 18th.
    EXPECT_EQ(Linhas("select entradaprevistaturnoum from ponto where weekday(data)=0 order by data"),
              "00:00:00;00:00:00;08:00:00");
}

TEST_F(Ponto, NothingIsOwedOfTheDaysBeforeAMemberBeganToPunch) {
    Sql("update vendedor set registrapontoeletronico='N' where id_vendedor=9");
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    PreencheCampos(form, {{"segentradaturnoum", "0800"}});
    // Ticked on the 15th, which is where the debt begins; the working days from the 1st to the
    // 14th must not count.
    Clica(form, "Registra ponto eletrônico");
    Clica(form, "Gravar");
    FixaRelogio({2024, 3, 18});
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 1}, {2024, 3, 18}, {{2024, 3, 18}, {23, 59}});
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Previstas 16:00")) << "Saturday and Monday";
}

TEST_F(Ponto, SomebodyTakenBackOwesNothingOfTheTimeAwayUnderTheNewAdmission) {
    Bate(4, {{8, 0}, {12, 0}, {13, 0}, {17, 0}});
    Sql("update vendedor set admissao='2024-01-02',demissao='2024-03-05' where id_vendedor=9");
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    robo.Ok("se [BRUNO] esteve fora desde 05/03/2024, informe também a nova Admissão");
    PreencheCampos(form, {{"demissao", ""}});
    Clica(form, "Gravar");
    PreencheCampos(form, {{"admissao", "15032024"}});
    Clica(form, "Gravar");
    FixaRelogio({2024, 3, 18});
    TFolha folha;
    folha.Abre("BRUNO", {2024, 3, 1}, {2024, 3, 18}, {{2024, 3, 18}, {23, 59}});
    // Owed are the 4th, kept for its punches, the 16th and the 18th, 8 hours each. The 5th was a
    // working day under the old admission, but it has no punches and comes before the new one.
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Previstas 24:00   ·   Trabalhadas 8:00"));
}

TEST_F(Ponto, NothingIsOwedOfTheDaysBeforeAMemberWasRegistered) {
    TAberto<TCadastroVendedor> form;
    Clica(form, "Incluir");
    // The admission lies years back but the record is made today. Of the Fridays 1, 8 and 15
    // March, just the last owes its 4 hours.
    PreencheCampos(form, {{"nome", "carla dias"}, {"apelido", "carla"}, {"admissao", "01022020"}});
    PreencheCampos(form, {{"sexentradaturnoum", "0800"}, {"sexsaidaturnoum", "1200"}});
    Clica(form, "Registra ponto eletrônico");
    Clica(form, "Gravar");
    TFolha folha;
    folha.Abre("CARLA", {2024, 3, 1}, {2024, 3, 15}, FimDoExpediente);
    EXPECT_THAT(folha.Totais().toStdString(), HasSubstr("Previstas 4:00")) << "today";
}

TEST_F(Ponto, AMemberWithPunchesIsNotDeletedAndBlankDaysGoWithOne) {
    Bate(11, {{8, 0}});
    // Adds blank days beside the 11th, whose punch is what prevents the deletion.
    TFolha().Abre("BRUNO", {2024, 3, 11}, {2024, 3, 13}, FimDoExpediente);
    TAberto<TCadastroVendedor> form("BRUNO LIMA");
    // The first click uses up the confirmation and the refusal; the last answer is for the second
    // click, once the punch is gone.
    robo.Sim("[BRUNO LIMA]").Ok("usado em Ponto Eletrônico").Sim("[BRUNO LIMA]");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select count(*) from ponto join vendedor on apelido=usuario"), "4");
    Sql("update ponto set entradaturnoum=null");
    Clica(form, "Excluir");
    // The union is empty only if the member and the blank days have both gone.
    EXPECT_EQ(Linhas("select usuario from ponto union select apelido from vendedor where id_vendedor=9"), "");
}

}  // namespace
}  // namespace torvic
