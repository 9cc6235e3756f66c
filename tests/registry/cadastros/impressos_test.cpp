/*
 * Prints sheets and labels from the registration forms and checks the text of the preview. Each
 * case goes through Impresso, which searches, clicks the button and reads the document that opens.
 * They cover which rows are printed, whose name heads them, how labels share a sheet, and that
 * nothing is printed in the middle of an edit.
 */
#include "apoio.h"
#include "common/sessao/carga.h"
#include "common/sessao/empresa_em_uso.h"
#include "common/sessao/listas.h"
#include "core/estado/variaveis.h"
#include "registry/clientes/cadastro_cliente.h"
#include "registry/fornecedores/cadastro_fornecedor.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "reports/visor/visores.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using ImpressosDoCadastro = TTesteComUsuario;

// The preview is owned here and gone on return, so a later call finds its own. Without one the
// text is "no preview", which fails the caller's comparison instead of crashing.
QString Impresso(TForm& form, const QString& busca, const QString& botao) {
    Preenche(ControleDe(form, "Busca"), busca);
    Clica(form, botao);
    const std::unique_ptr<TPreImprime> visor(FormAberto<TPreImprime>());
    if (!visor) return "no preview";
    EXPECT_EQ(DefeitosDoDocumento(visor->Documento()), QStringList());
    SalvaPng(visor->Documento(), form.objectName() + botao);
    return TextoDoDocumento(visor->Documento());
}

TEST_F(ImpressosDoCadastro, AllThatTheSearchSelectsIsPrintedLoadedOrNot) {
    // Rows 251 to 260 belong to BRUNO, and without the right to see another seller's clients they
    // must be missing: 250 sheets out of 260.
    Sql("insert into cliente (fantasia,vendedor) select concat('LOJA ',seq),if(seq>250,'BRUNO','') from seq_1_to_260");
    DefineDireito("cliveroutrovendedor", false);
    TAberto<TCadastroCliente> clientes;
    EXPECT_EQ(Impresso(clientes, "LOJA", "Imprimir").count("Fantasia:"), 250);
    TAberto<TCadastroFornecedor> fornecedores;
    EXPECT_TRUE(Impresso(fornecedores, "", "Imprimir").contains("Contato: | Renato"));
    TAberto<TCadastroVendedor> pessoal;
    EXPECT_TRUE(Impresso(pessoal, "ANA", "Imprimir").contains("Nome: | ANA SOUZA | Apelido: | ANA"));
}

TEST_F(ImpressosDoCadastro, AreHeadedByTheCompanyOfTheirRowsWhicheverIsInUse) {
    Sql("insert into empresa (descricao,razaosocial) values ('SUL','Sul Ltda')");
    Sql("update empresa set razaosocial='Matriz Ltda' where descricao='MATRIZ'");
    Sql("insert into cliente (fantasia,empresa) values ('LOJA 1','MATRIZ'),('LOJA 2','SUL')");
    // These run after the SQL, so what they read already has SUL and both legal names.
    CarregaConfiguracoes();
    MontaEmpresasVisiveis();
    UsaEmpresa("SUL");
    TAberto<TCadastroCliente> clientes;
    // The line break before and the bar after pin the whole heading, so LOJA 1 cannot pass with
    // both companies named.
    for (const auto& [busca, nome] : {std::pair{"LOJA 1", "\nMatriz Ltda |"}, {"LOJA", "\nMatriz Ltda / Sul Ltda |"}})
        EXPECT_THAT(Impresso(clientes, busca, "Imprimir").toStdString(), testing::HasSubstr(nome));
}

TEST_F(ImpressosDoCadastro, LabelsFillTheSheetRowByRow) {
    // Seven labels in three columns make rows of 3, 3 and 1. Client 6 ends the second row, and its
    // postcode of blanks and a dash must print as nothing; client 7 alone has a complement.
    Sql("insert into cliente (fantasia,endereco,numero,referencia,bairro,cidade,uf,cep) select concat('LOJA ',seq),"
        "'RUA CHILE',seq,if(seq=7,'SALA 302',null),'CENTRO','SALVADOR','BA',if(seq=6,'     -   ','40020-000') from "
        "seq_1_to_7");
    TcDb->Local.Executa(
        {"update ? set etqcoluna=3,etqaltura=76,etqcomprimento=250", Identificador(Variaveis.NomeConfigGrl())});
    TAberto<TCadastroCliente> form;
    const QStringList fileiras = Impresso(form, "LOJA", "Etiquetas").split('\n', Qt::SkipEmptyParts);
    ASSERT_EQ(fileiras.size(), 3);
    EXPECT_EQ(fileiras[0].count("LOJA"), 3);
    EXPECT_TRUE(fileiras[1].endsWith("SALVADOR - BA")) << fileiras[1].toStdString();
    EXPECT_EQ(fileiras[2], "LOJA 7 RUA CHILE, 7, SALA 302 CENTRO SALVADOR - BA 40020-000");
    EXPECT_TRUE(Impresso(form, "LOJA 7", "Imprimir").contains("Complem.: | SALA 302 | Bairro: | CENTRO"));

    // The old address would come out beside the new one on the screen.
    PreencheCampos(form, {{"endereco", "RUA NOVA"}});
    TRobo robo;
    for (const QString botao : {"Etiquetas", "Imprimir"}) {
        robo.Ok("grave ou cancele antes");
        Clica(form, botao);
    }
    Clica(form, "Cancelar");
}

}  // namespace
}  // namespace torvic
