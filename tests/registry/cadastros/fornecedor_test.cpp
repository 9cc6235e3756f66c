/*
 * Drives the supplier form as a user would, filling in fields and clicking buttons, and then reads
 * the tables to see what reached them. Dialogs are answered by a TRobo, whose answers are queued
 * before the click that raises the questions. The cases follow a supplier's name into payables and
 * activities, then its deletion, and the opening of the form by right.
 */
#include "apoio.h"
#include "registry/fornecedores/cadastro_fornecedor.h"

namespace torvic {
namespace {

using Fornecedor = TTesteComUsuario;

TEST_F(Fornecedor, IsAddedRenamedWithItsPayablesAndKeptWhileInUse) {
    // The client takes the same name and participant code 40, and the new supplier has to get 41:
    // the numbering runs on across both tables.
    Sql("update cliente set fantasia='MOINHO',codigoparticipante='40'");
    // The last is money to give back to the client of that name.
    Sql("insert into recpag (tipo,cliente,id_titulo,id_origem,vinculo) values ('1','MOINHO',1,null,null),"
        "('2','MOINHO',2,null,null),('1','MOINHO',3,2,'S')");
    TRobo robo;
    TAberto<TCadastroFornecedor> form;
    Clica(form, "Incluir");
    PreencheCampos(form, {{"fantasia", "moinho"}, {"uf", "PE"}, {"cgc", "11 222 333/0001-81"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select id_fornecedor,cgc,estado,codigoparticipante from fornec where fantasia='MOINHO'"),
              "2|11.222.333/0001-81|PERNAMBUCO|41");

    PreencheCampos(form, {{"fantasia", "moinho norte"}});
    SalvaPng(form, "fornecedor_dados");
    PreencheCampos(form, {{"diaspagar1", "28"}});
    SalvaPng(form, "fornecedor_pagamento");
    // One save asks twice. Of the three rows just the first, the supplier's own payable, takes the
    // new name; the client's row and the refund stay with MOINHO.
    robo.Sim("passa a se chamar").Sim("o nome completo ainda é [MOINHO]");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select cliente from recpag order by recno"), "MOINHO NORTE;MOINHO;MOINHO");

    // With id_pessoa set, a field emptied by the save leaves a row in renome under that id. pix is
    // filled in, so it leaves none.
    Sql("update fornec set id_pessoa=7 where fantasia='MOINHO NORTE'");
    PreencheCampos(form, {{"cgc", ""}, {"diaspagar1", ""}, {"pix", "a@x"}});
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select antigo,novo from renome where campo='apagado' order by novo"), "7|cgc;7|diaspagar1")
        << "or the branches would keep them";

    robo.Sim("exclusão").Ok("Impossível excluir");
    Clica(form, "Excluir");
    Sql("delete from recpag");
    // Contact 2 goes with this supplier, whose id was 2 above; contact 1 is another's and must
    // stay.
    Sql("insert into forneccontato (registro) values (1),(2)");
    robo.Sim("exclusão");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select registro from forneccontato"), "1") << "the next supplier may get the id";
}

TEST_F(Fornecedor, TheActivitiesAboutOneFollowItsNewNameUnlessTheyAreAClients) {
    Sql("insert into fornec (id_fornecedor,fantasia,nome,empresa) values "
        "(7,'MOINHO','M','MATRIZ'),(8,'GRANJA','G','MATRIZ'),(9,'LUZ','L','MATRIZ'),(10,'LUZ','L','FILIAL')");
    Sql("update cliente set fantasia='GRANJA'");
    Sql("insert into atendcli (numero,cliente) values ('AT-00000001/a0','MOINHO'),('AT-00000002/a0','GRANJA')");
    Sql("insert into concluid (numero,cliente) values ('AT-00000003/a0','MOINHO')");
    Sql("insert into atendcli (numero,empresa,cliente) values ('AT-00000004/a0','MATRIZ','LUZ'),"
        "('AT-00000005/a0','FILIAL','LUZ')");
    TRobo robo;
    for (const QString nome : {"MOINHO", "GRANJA", "LUZ"}) {
        robo.Sim("passa a se chamar");
        TAberto<TCadastroFornecedor> form(nome);
        PreencheCampos(form, {{"fantasia", nome + " NORTE"}});
        Clica(form, "Gravar");
    }
    EXPECT_EQ(Linhas("select cliente from atendcli where empresa is null order by numero") + ';' +
                  Linhas("select cliente from concluid"),
              "MOINHO NORTE;GRANJA;MOINHO NORTE");
    // Activities without a company drop out of the join, which leaves the two of LUZ. Had both
    // been renamed, FILIAL's would match no supplier and the count would be 1|1.
    EXPECT_EQ(Linhas("select count(*),count(distinct cliente) from atendcli join fornec using (empresa) where "
                     "fantasia=cliente"),
              "2|2")
        << "each company's LUZ has its own";
}

TEST_F(Fornecedor, OpensOneListAndOnlyWithTheRight) {
    TRobo robo;
    DefineDireito("fornecedorver", false);
    robo.Ok("direito");
    TCadastroFornecedor::EditarFornecedor();
    EXPECT_TRUE(FormsAbertos().empty());

    DefineDireito("fornecedorver", true);
    Sql("insert into fornec (fantasia,pix) values ('MOINHO','antiga')");
    TCadastroFornecedor::EditarFornecedor();
    Sql("update fornec set pix='nova'");  // at another workstation
    // The second call must bring back the same form with the row read again.
    TCadastroFornecedor::EditarFornecedor();
    ASSERT_EQ(FormsAbertos().size(), 1u);
    const std::unique_ptr<TCadastroFornecedor> form(FormAberto<TCadastroFornecedor>());
    QCoreApplication::processEvents();
    EXPECT_EQ(TextoDoControle(ControleDe(*form, "pix")), "nova");
}

}  // namespace
}  // namespace torvic
