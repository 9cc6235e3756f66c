/*
 * Checks that the rights to add, change and delete each enable their own button and no other, over
 * the registration forms. One template does the work for each form: it grants a single right,
 * opens the form afresh and compares the three buttons.
 */
#include "apoio.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/empresas/tabela_empresa.h"
#include "registry/fornecedores/cadastro_fornecedor.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "registry/profissionais/tabela_dentista.h"
#include "registry/prospectos/cliente_potencial.h"

namespace torvic {
namespace {

using DireitosDoCadastro = TTesteComUsuario;

// The name of a right is put together from prefix, command and suffix, as in "aei" + "Incluir" +
// "cliente". The rights are set before the form is opened, and the other two are withdrawn each
// time, so nothing carries over from the round before.
template <class T>
void ExigeCadaDireito(const QString& inicio, const QString& fim = {}) {
    const QStringList comandos{"Incluir", "Alterar", "Excluir"};
    for (const QString& dado : comandos) {
        for (const QString& comando : comandos) DefineDireito(inicio + comando + fim, comando == dado);
        TAberto<T> form;
        for (const QString& comando : comandos)
            EXPECT_EQ(BotaoDe(form, comando)->isEnabled(), comando == dado) << qPrintable(inicio + dado + fim);
    }
}

TEST_F(DireitosDoCadastro, EachGivesItsOwnCommand) {
    Sql("insert into fornec (fantasia) values ('MOINHO')");
    Sql("insert into clipot (fantasia) values ('LUA')");
    Sql("insert into dentista (nome) values ('DRA LIA')");
    DefineDireito("utilitariodireitos", false);
    ExigeCadaDireito<TCadastroCliente>("aei", "cliente");
    // Prospects go by the same rights as clients.
    ExigeCadaDireito<TClientePotencial>("aei", "cliente");
    ExigeCadaDireito<TCadastroFornecedor>("aei", "fornec");
    ExigeCadaDireito<TCadastroVendedor>("vendedor");
    ExigeCadaDireito<TTabelaEmpresa>("empresa");
    ExigeCadaDireito<TTabelaDentista>("dentista");
}

}  // namespace
}  // namespace torvic
