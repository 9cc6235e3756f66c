#include <QTreeWidget>

#include "app/programa_de_teste.h"
#include "core/telas.h"
#include "registry/empresas/tabela_empresa.h"
#include "registry/pessoal/cadastro_vendedor.h"

namespace torvic {
namespace {

using RegistryMenus = TTesteDoPrograma;

TEST_F(RegistryMenus, AUserMadeInTheStaffRegistryLogsInAndOpensTheRegistries) {
    AbreComoAna();
    TRobo robo;
    Aciona("Utilitários", "Direitos");
    TForm* pessoal = FormAberto<TCadastroVendedor>();
    ASSERT_TRUE(pessoal);
    Clica(*pessoal, "Incluir");
    Digita(*pessoal, "Beto Reis\nbeto");
    Preenche(ControleDe(*pessoal, "Senha Nova"), "abc1\nabc1");
    Clica(*pessoal, "Gravar");
    Foco(ControleDe<QTreeWidget>(*pessoal));
    robo.Sim("concede todos");
    Clica(*pessoal, "Conceder todos");

    TrocaUsuario();
    Entra("beto", "abc1");
    ASSERT_EQ(Variaveis.NomeCompletoUsuario, "BETO REIS");
    for (const QString cadastro : {"Cliente", "Fornecedor", "Vendedor"}) {
        Aciona("Tabelas", cadastro);
        EXPECT_TRUE(AtivaFormPorNome("Cadastro" + cadastro)) << cadastro.toStdString();
    }
    robo.Janela<TTabelaEmpresa>([](TTabelaEmpresa&) {});
    Aciona("Tabelas", "empresa");
}

}  // namespace
}  // namespace torvic
