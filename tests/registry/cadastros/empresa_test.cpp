/*
 * Checks the company form and what hangs on a company's name: renaming, visibility, closing,
 * deleting, choosing at the start and the logo. The name itself links the tables, so a rename has
 * to reach rows, lists kept as text, local settings and the variables of the running program.
 * Tests that change tables behind the program's back must do so before the click that reads them.
 * The robot's replies are used up in order, at times over several clicks.
 */
#include "apoio.h"
#include "common/imagens/foto.h"
#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "registry/empresas/escolher_empresa.h"
#include "registry/empresas/tabela_empresa.h"

namespace torvic {
namespace {

class Empresa : public TTesteComUsuario {
protected:
    // QImage takes the file format from the extension, so the name decides whether a BMP, PNG or
    // JPEG is written.
    static QString Figura(const QString& nome, int largura, int altura) {
        QImage imagem(largura, altura, QImage::Format_RGB32);
        imagem.fill(Cores::Solida);
        const QString caminho = PreparaCaminho("tmp/" + nome);
        imagem.save(caminho);
        return caminho;
    }
    TRobo robo;
};

TEST_F(Empresa, EnterGoesOnFromTheTelephoneToTheAddressNotToItsBeingActive) {
    TAberto<TTabelaEmpresa> form;
    Foco(ControleDe(form, "telefone"));
    // Each line break is an Enter. If it stopped at the active mark after the telephone, the
    // street would not land in its field.
    Digita(form, "3333-4444\nRua Chile\n10");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select telefone,endereco,numero,ativo from empresa"), "3333-4444|RUA CHILE|10|S");
}

TEST_F(Empresa, ARenameReachesTheTablesAndTheRunningProgram) {
    Sql("insert into recpag (tipo,empresa) values ('2','MATRIZ'),('2','OUTRA')");
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    Sql("insert into rateio (empresarateio) values ('MATRIZ')");
    Sql("update configgeral set empresa='MATRIZ'");
    Sql("update conta set empresaavalista='MATRIZ'");
    // The first column holds a list with one company per line, and the spelling differs in case;
    // both must be found.
    Sql("update vendedor set rdeempresareceita='OUTRA\r\nMatriz',rdeempresadespesa='MATRIZ',setor='Matriz'");
    // The name stands in the branch's setting, so the rename has to go by the value and not by
    // which setting holds it.
    TcDb->Local.Executa({"update ? set matrizftp='SUL',filialftp='MATRIZ'", Identificador(Variaveis.NomeConfigGrl())});
    TAberto<TTabelaEmpresa> form;
    PreencheCampos(form,
                   {{"descricao", "SEDE"}, {"cnpj", "11222333000181"}, {"empresanomecompleto", "Casa Nova Ltda"}});
    robo.Arquivo(Figura("logo.bmp", 300, 120));
    Clica(form, "Escolher");
    robo.Sim("passa a se chamar");
    Clica(form, "Gravar");

    // The receivable of OUTRA is left alone, and the general settings keep MATRIZ while the other
    // tables take the new name.
    EXPECT_EQ(
        Linhas("select (select group_concat(empresa order by recno) from recpag),(select descricao from visiemp),"
               "(select empresarateio from rateio),(select empresa from fornec),(select empresa from configgeral),"
               "(select empresaavalista from conta)"),
        "SEDE,OUTRA|SEDE|SEDE|SEDE|MATRIZ|SEDE");
    EXPECT_EQ(Linhas("select distinct rdeempresareceita,rdeempresadespesa from vendedor"), "OUTRA\r\nSEDE|SEDE")
        << "the income statement would leave it out";
    EXPECT_EQ(Linhas("select distinct setor from vendedor"), "SEDE") << "their activities are billed by it";
    EXPECT_EQ(Variaveis.EmpresaPadrao, "SEDE");
    EXPECT_EQ(Configuracoes.MatrizFtp + '|' + Configuracoes.FilialFtp, "SUL|SEDE") << "the exchange goes by them";
    EXPECT_EQ(Variaveis.EmpresaVisivel, QStringList{"SEDE"});
    EXPECT_EQ(Variaveis.EmpresaNomeCompleto, "Casa Nova Ltda");
    // The picture was chosen as a BMP but is stored as a JPEG of the same size.
    EXPECT_EQ(QImage::fromData(TcDb->Rede.Valor("select logomarca from empresa").Bytes(), "JPEG").size(),
              QSize(300, 120));
    SalvaPng(form, "empresa");
}

TEST_F(Empresa, WhoeverSeesOnlySomeAlsoSeesTheOneThatTheyAdd) {
    CriaFilial();
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    // Loads the visible companies again, now that the row above limits ANA to one of the two.
    MontaEmpresasVisiveis();
    TAberto<TTabelaEmpresa> form;
    Clica(form, "Incluir");
    Digita(form, "nova");
    Clica(form, "Gravar");
    // FILIAL stays hidden: adding a company shows that one, not all.
    EXPECT_EQ(Listados(form, "descricao"), QStringList({"MATRIZ", "NOVA"}));
    EXPECT_EQ(Variaveis.EmpresaVisivel, QStringList({"MATRIZ", "NOVA"}));
}

TEST_F(Empresa, AsksBeforeTheDebtorsOfAClosedBranchLeaveTheCollectionDesk) {
    CriaFilial();
    // Only the row of type 2 at FILIAL counts as receivable here; type 4 is not counted, and the
    // third belongs to another company.
    Sql("insert into recpag (tipo,empresa) values ('2','FILIAL'),('4','FILIAL'),('2','MATRIZ')");
    TAberto<TTabelaEmpresa> form("FILIAL");
    Clica(form, "Ativa");
    // After "no" the form still holds the change, so the next save asks again without another
    // click on the mark.
    robo.Nao("1 título a receber");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select ativo from empresa where descricao='FILIAL'"), "S");
    robo.Sim("1 título a receber");
    Clica(form, "Gravar");
    EXPECT_EQ(Linhas("select ativo from empresa where descricao='FILIAL'"), "N");
    // Saving a company that is already closed asks nothing, and neither does opening it again
    // below.
    PreencheCampos(form, {{"telefone", "71 3333-0000"}});
    Clica(form, "Gravar");

    Clica(form, "Ativa");
    Clica(form, "Gravar");
    // Type 1 counts as payable, so the question now names both kinds.
    Sql("update recpag set tipo='1' where tipo='4'");
    Clica(form, "Ativa");
    robo.Nao("1 título a receber e 1 a pagar, que não aparecem");
    Clica(form, "Gravar");
    Clica(form, "Cancelar");
}

TEST_F(Empresa, OnlyAnUnusedOneIsDeletedAndTheOneInUseStaysActive) {
    TAberto<TTabelaEmpresa> form;
    Clica(form, "Ativa");
    // The last reply is not for these clicks: it confirms the first deletion of FILIAL further
    // down.
    robo.Ok("não pode ser desativada").Sim("[MATRIZ]").Ok("Impossível excluir").Sim("[FILIAL]");
    Clica(form, "Gravar");
    Clica(form, "Cancelar");
    Clica(form, "Excluir");

    Clica(form, "Incluir");
    Digita(form, "filial");
    Clica(form, "Gravar");
    EXPECT_EQ(Variaveis.EmpresaGrupo, QStringList({"FILIAL", "MATRIZ"}));
    TcDb->Rede.Executa("insert into moviment (empresa) values ('FILIAL')");
    // Gives each company a row of tax settings, which does not count as use and must go with its
    // company.
    TcDb->Rede.Executa("insert into configfiscal (id_empresa,serial) select recno,descricao from empresa");
    // Three attempts share these replies with the one left over: fuel movements block the first,
    // the access granted to RUI blocks the second, and the third goes through.
    robo.Ok("movimentação de Combustivel").Sim("[FILIAL]").Ok("Vendedor, página Acesso").Sim("[FILIAL]");
    Clica(form, "Excluir");
    TcDb->Rede.Executa("delete from moviment");
    Sql("insert into visiemp (apelido,descricao) values ('RUI','FILIAL')");
    Clica(form, "Excluir");
    Sql("delete from visiemp");
    Clica(form, "Excluir");
    EXPECT_EQ(Linhas("select descricao,ativo,(select group_concat(serial) from configfiscal) from empresa"),
              "MATRIZ|S|MATRIZ");
}

TEST_F(Empresa, TheChoiceIsAskedOnlyAmongSeveral) {
    // With a single company no window opens, so no reply is set.
    EXPECT_EQ(TFrmEscolherEmpresa().AtivarEmpresa(), "MATRIZ");
    CriaFilial();
    const auto escolhe = [&](const QString& proposta, Qt::Key tecla) {
        robo.Janela("Escolha a Empresa", [tecla](QWidget& form) {
            SalvaPng(form, "escolher_empresa");
            Tecla(form, tecla);
        });
        return TFrmEscolherEmpresa().AtivarEmpresa(proposta);
    };
    EXPECT_EQ(escolhe("", Qt::Key_Return), "MATRIZ");
    // The proposal is found regardless of case and comes back as it is stored.
    EXPECT_EQ(escolhe("filial", Qt::Key_Return), "FILIAL");
    // Escape gives an empty name, even though a valid company was proposed.
    EXPECT_EQ(escolhe("FILIAL", Qt::Key_Escape), "");
}

TEST_F(Empresa, APictureOfTheWrongKindOrSizeIsRefusedAndAJpegIsStoredUnchanged) {
    TDataset empresa;
    empresa.Abre(TcDb->Rede, {.Tabela = "empresa"});
    TImagem logo(empresa, "logomarca");
    const auto salva = [&](const QString& arquivo) {
        return TFrmTcFoto::SalvarFotoBanco(
            {.Arquivo = arquivo, .Largura = 60, .Altura = 50, .Exata = true, .Imagem = &logo});
    };
    GravaArquivo(PreparaCaminho("tmp/texto.jpg"), "no picture");
    // Each case breaks one rule against the 60 by 50 asked for: a text named as a JPEG, a PNG of
    // the right size, one pixel too wide, one too high and, for the BMP, one too low.
    const std::pair<QString, QString> recusadas[] = {
        {CaminhoPrograma("tmp/texto.jpg"), "formato da imagem não compatível"},
        {Figura("a.png", 60, 50), "formato da imagem não compatível"},
        {Figura("larga.jpg", 61, 50), "largura limite da imagem tem que ser 60 pixels"},
        {Figura("alta.jpg", 60, 51), "altura limite da imagem tem que ser 50 pixels"},
        {Figura("menor.bmp", 60, 49), "altura limite da imagem tem que ser 50 pixels"},
    };
    for (const auto& [arquivo, mensagem] : recusadas) {
        robo.Ok(mensagem);
        EXPECT_FALSE(salva(arquivo));
    }
    EXPECT_TRUE(TcDb->Rede.Valor("select logomarca from empresa").Vazio());

    // A JPEG may be smaller than the size asked for, unlike the BMP above, and its bytes go in
    // without being encoded again.
    const QString menor = Figura("menor.jpg", 30, 30);
    EXPECT_TRUE(salva(menor));
    EXPECT_EQ(TcDb->Rede.Valor("select logomarca from empresa").Bytes(), LeArquivo(menor));

    robo.Janela<TFrmTcFoto>([](TFrmTcFoto& escolha) { SalvaPng(escolha, "foto"); });
    // Without a file name the window for choosing opens; leaving it without a choice stores
    // nothing and gives false.
    EXPECT_FALSE(salva({}));
}

}  // namespace
}  // namespace torvic
