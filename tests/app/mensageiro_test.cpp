/*
 * Checks over repeated logins that the chat panel opens by itself once the switch is on and there
 * is somebody to talk to, and no longer after norb.ini is written.
 */
#include "activities/mensageiro/painel_usuarios.h"
#include "app/programa_de_teste.h"
#include "platform/system/arquivos/arquivo.h"
#include "support/consultas.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using MensageiroNoPrograma = TTesteDoPrograma;

TEST_F(MensageiroNoPrograma, ThePanelLivesFromLoginToLogOffWhereItIsWanted) {
    const auto painelAposEntrar = [this] {
        // Logging off must close the panel of the round before, or finding one after the login
        // would prove nothing.
        TrocaUsuario();
        EXPECT_FALSE(FormAberto<TRumbellUsuario>());
        Entra("ANA", "123");
        return FormAberto<TRumbellUsuario>() != nullptr;
    };
    AbreComoAna();
    DefineInterruptor("rumbelativo");
    EXPECT_FALSE(painelAposEntrar()) << "nobody to talk to";
    Clica(Menu(), "Rumbell");
    EXPECT_TRUE(FormAberto<TRumbellUsuario>());

    Sql("insert into usuario (usuario) values ('BRUNO')");
    Sql("insert into atendcli () values ()");
    EXPECT_TRUE(painelAposEntrar());
    GravaArquivo(CaminhoPrograma("norb.ini"), {});
    EXPECT_FALSE(painelAposEntrar());
}

}  // namespace
}  // namespace torvic
