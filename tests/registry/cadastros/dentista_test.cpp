/*
 * Checks how a professional's weekly timetable becomes bookable slots in one table per weekday,
 * such as segunda and domingo. The tests set start, end, interval and chairs for a day, build a
 * period through the form or by calling GeraHorarios directly, and read the weekday tables back.
 * Building again replaces free slots and keeps booked ones, and this is what most of the expected
 * counts rest on.
 */
#include "apoio.h"
#include "core/estado/configuracoes.h"
#include "registry/profissionais/horarios.h"
#include "registry/profissionais/tabela_dentista.h"

namespace torvic {
namespace {

class Dentista : public TTesteComUsuario {
protected:
    Dentista() { Sql("update dentista set nome='LIA',empresa='MATRIZ'"); }
    // Monday gives 08:00 and 09:00 on two chairs, four slots; Sunday gives 23:00 and 23:45 on one
    // chair, two slots. The period runs from Monday to Sunday, so each day occurs once and six is
    // the full number.
    static int GeraSegundasEDomingos() {
        Sql("update dentista set segmanini='08:00',segmanfim='10:00',segmanint=60,segmancad=2,"
            "domnoiini='23:00',domnoifim='23:50',domnoiint=45,domnoicad=1");
        return GeraHorarios(1, {2024, 3, 11}, {2024, 3, 17});
    }
    TRobo robo;
};

TEST_F(Dentista, SlotsFollowTheWeekAndABookedOneStays) {
    TAberto<TTabelaDentista> form;
    SalvaPng(form, "dentista_dados");
    PreencheCampos(form, {{"segmanini", "0800"}, {"segmanfim", "0700"}});
    // Each save stops at the first fault and puts the focus on its field; correcting it brings up
    // the next one.
    for (const auto& [mensagem, campo, correcao] : {std::tuple{"depois do início", "segmanfim", "1000"},
                                                    {"informe o intervalo", "segmanint", "30"},
                                                    {"cadeiras", "segmancad", "2"}}) {
        robo.Ok(mensagem);
        Clica(form, "Gravar");
        EXPECT_EQ(Focado(form), campo);
        PreencheCampos(form, {{campo, correcao}});
    }
    Clica(form, "Gravar");
    SalvaPng(form, "dentista_semana");
    // The first end date lies before the start and is refused with the window still open, so the
    // second click works with the corrected date. The period then covers two Mondays, the 11th and
    // the 18th.
    const auto gera = [&](const QString& resposta) {
        robo.Janela("Gerar horários", [](QWidget& periodo) {
            PreencheCampos(periodo, {{"inicio", "11032024"}, {"fim", "10032024"}});
            Clica(periodo, "Gerar");
            PreencheCampos(periodo, {{"fim", "18032024"}});
            Clica(periodo, "Gerar");
        });
        robo.Ok("anterior à inicial").Ok(resposta);
        Clica(form, "Gerar horários");
    };
    // Four starts from 08:00 to 09:30, two chairs and two Mondays make 16; no slot begins at the
    // end time itself.
    gera("16 horários");
    EXPECT_EQ(Linhas("select count(*),dentista,quemgerou,datahoragerou,empresa from segunda"),
              "16|LIA|ANA|15/03/2024 10:20:30|MATRIZ");

    // Books one of the two chairs at 08:30, a time that the hourly interval below no longer
    // produces.
    Sql("update segunda set paciente='RUI' where data='2024-03-11 08:30' limit 1");
    ControleDe<TCombo>(form, "segmanint")->DefineTexto("60");
    Clica(form, "Gravar");
    gera("8 horários");
    // Eight new slots and the booked one; the other free half-hour slots are gone.
    EXPECT_EQ(Valor("select count(*) from segunda"), "9");
    EXPECT_EQ(TextosDaColuna(ControleDe<TGrade>(form, "horarios"), "data"),
              QStringList({"08:00", "08:00", "08:30", "09:00", "09:00"}));
    SalvaPng(form, "dentista_horarios");
}

TEST_F(Dentista, BuildingAgainKeepsToItsChairsPeriodAndProfessionalOrDoesNothing) {
    Sql("insert into segunda (dentista,data,paciente) values ('LIA','2024-03-11 08:00','RUI'),"
        "('LIA','2024-03-18 00:00',''),('IVO','2024-03-11 08:00','')");
    // Five and not six, because the booked 08:00 already takes one of the two chairs. The second
    // run gives the same number, as it replaces its own free slots instead of adding to them.
    EXPECT_EQ(GeraSegundasEDomingos(), 5);
    EXPECT_EQ(GeraSegundasEDomingos(), 5);
    EXPECT_EQ(Linhas("select data from domingo"), "17/03/2024 23:00:00;17/03/2024 23:45:00");
    // Three new Monday slots, the booked one, the one on the 18th outside the period and the one
    // of IVO.
    EXPECT_EQ(Valor("select count(*) from segunda"), "6");

    const QString antes = Linhas("select * from segunda");
    Sql("update dentista set domnoicad=0");
    // Sunday without chairs refuses the whole run, so Monday's slots are not rebuilt either.
    EXPECT_THROW(GeraHorarios(1, {2024, 3, 11}, {2024, 3, 17}), TRecusa);
    DefineDireito("dentistaalterar", false);
    // The helper sets the chairs again, which leaves the missing right as the only reason to fail.
    EXPECT_THROW(GeraSegundasEDomingos(), TErro);
    EXPECT_EQ(Linhas("select * from segunda"), antes);
}

TEST_F(Dentista, ARenameIsFollowedAndOnlyFreeSlotsGoWithADeletion) {
    Configuracoes.TipoClinica = "Médica";
    GeraSegundasEDomingos();
    Sql("update domingo set paciente='RUI' limit 1");
    Sql("insert into radiog (dentista) values ('LIA')");
    Sql("update cliente set dentista='LIA'");
    TAberto<TTabelaDentista> form;
    EXPECT_EQ(form.windowTitle(), "Médicos");
    PreencheCampos(form, {{"nome", "lia melo"}});
    robo.Sim("[LIA] passa a se chamar [LIA MELO]");
    Clica(form, "Gravar");
    // The union drops duplicates, so a single name proves that all four tables followed.
    EXPECT_EQ(
        Linhas("select dentista from segunda union select dentista from domingo union select dentista from radiog "
               "union select dentista from cliente"),
        "LIA MELO");
    // Each round empties the table that was named, so that the next deletion gets as far as the
    // next use. The free Monday slots never stand in the way and go with the professional at the
    // end.
    for (const QString tabela : {"domingo", "cliente", "radiog"}) {
        robo.Sim("[LIA MELO]").Ok("usado em [" + tabela + "]");
        Clica(form, "Excluir");
        Sql({"delete from ?", Identificador(tabela)});
    }
    robo.Sim("[LIA MELO]");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select dentista from segunda union select nome from dentista"), "");
}

}  // namespace
}  // namespace torvic
