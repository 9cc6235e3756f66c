/*
 * Drives the machine choice window and the registration calls against a test schema, then checks
 * what the tables and the global Variaveis hold. The fixture sets the active user and machine
 * identity and seeds c1 under another serial, so the tests start with that code taken. Expected
 * windows are queued on a TRobo before the call that opens them.
 */
#include "config/maquina/escolher_maquina.h"

#include <gmock/gmock.h>

#include "config/maquina/registro_maquinas.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/maquina.h"
#include "platform/widgets/controles.h"
#include "support/esquema.h"
#include "support/gestos.h"
#include "support/robo.h"

namespace torvic {
namespace {

using testing::ElementsAre;

class Estacoes : public TTesteComEsquema {
protected:
    Estacoes() {
        Variaveis.UsuarioAtivo = "JOÃO";
        Variaveis.IdentidadeMaquina = "ESTE";
        GravaSql("insert into maquinarede (maquina,numeroserie,operador) values ('c1','OUTRO','BIA')");
    }

    // Splits a code between the two combos: "b3" gives "b" as the letter and "3" as the number.
    static void Siga(QWidget& janela, const QString& codigo) {
        ControleDe<TCombo>(janela, "Letra")->DefineTexto(codigo.left(1));
        ControleDe<TCombo>(janela, "Número")->DefineTexto(codigo.mid(1));
        Clica(janela, "Siga");
    }
};

TEST_F(Estacoes, ANewCodeIsStampedNowAndUsedFromTheNextStart) {
    // The row with an empty machine takes the new code, while the c1 row must keep its own.
    GravaSql("insert into recpag (maquina) values (''),('c1')");
    TRobo robo;
    robo.Janela("Máquinas ativadas = 1", [](QWidget& janela) {
        SalvaPng(janela, "escolher_maquina");
        Siga(janela, "c1");
        Siga(janela, "b3");
    });
    // c1 is refused because its serial is OUTRO and not ESTE; the window stays open, so b3 can be
    // tried in the same visit.
    robo.Ok("utilizada pelo serial [OUTRO]").Ok("máquina [b3] no próximo início. Será necessário reiniciar");
    EscolherMaquina();

    EXPECT_THAT(LeSql("select maquina from recpag order by recno").Textos(), ElementsAre("b3", "c1"));
    // The registration is already stored, so both calls answer from b3, yet the running code stays
    // a0 until IniciaEsquema reads it again.
    EXPECT_TRUE(RegistraMaquina("b3").contains("já está definida para seu uso"));
    EXPECT_TRUE(RegistraMaquina("d4").contains("utilizando a máquina [b3]"));
    EXPECT_EQ(Variaveis.CodigoMaquina, "a0");
    IniciaEsquema();
    EXPECT_EQ(Variaveis.CodigoMaquina, "b3");
}

TEST_F(Estacoes, TablesThatCouldNotBeRecreatedAreNamed) {
    // The trigger makes every insert into maq fail, so that table has to be named in the message.
    TcDb->Local.Executa(
        "create trigger nega before insert on maq for each row signal sqlstate '45000' set message_text='negado'");
    TRobo robo;
    robo.Ok("estruturar as tabelas: maq.");
    EXPECT_FALSE(RecriaTabelasMaquina("c1"));
}

TEST_F(Estacoes, UsersDeleteOnlyTheirOwnRegistration) {
    ASSERT_TRUE(RecriaTabelasMaquina("c1"));
    ASSERT_TRUE(TabelaExiste(TcDb->Local, "configgrlc1"));
    const auto exclui = [](QWidget& janela) { Clica(janela, "Excluir"); };
    TRobo robo;
    robo.Janela("Definir número", exclui).Ok("Apenas o Supervisor");
    EscolherMaquina();

    // The owner is compared without regard to case, accented letters included: João matches the
    // active user JOÃO.
    GravaSql("update maquinarede set operador='João'");
    robo.Janela("Definir número", exclui).Sim("excluir a máquina [c1]");
    EscolherMaquina();
    EXPECT_FALSE(TemLinhas("maquinarede"));
    EXPECT_FALSE(TabelaExiste(TcDb->Local, "configgrlc1"));
}

}  // namespace
}  // namespace torvic
