#include <QListWidget>
#include <QTemporaryDir>

#include "editor.h"
#include "support/gestos_grade.h"
#include "tables/dados/rotinas.h"
#include "tables/impressao/preview_word.h"

namespace torvic {
namespace {

class FerramentasDeTabelas : public EditorDeTabelas {
protected:
    QString Figura(const QString& nome, int lado) {
        QImage imagem(lado, lado, QImage::Format_RGB32);
        imagem.fill(Qt::red);
        imagem.save(pasta_.filePath(nome));
        return pasta_.filePath(nome);
    }

    static void MostraPagina(QWidget& editor, const QString& titulo) {
        auto* abas = ControleDe<QTabWidget>(editor);
        for (int i = 0; i < abas->count(); ++i) {
            if (abas->tabText(i) == titulo) abas->setCurrentIndex(i);
        }
    }

private:
    QTemporaryDir pasta_;
};

TEST_F(FerramentasDeTabelas, PricesAreAdjustedInOneTableAndNeverToZero) {
    Sql("insert into estoque (empresa,codigo,precocusto) values ('FILIAL','B',50), ('MATRIZ','A',10), "
        "('MATRIZ','B',0), "
        "('MATRIZ','C',4)");
    Sql("insert into estoquepreco (empresa,tabelacodigo,descricao,codigo,preco,margemlucro) values "
        "('MATRIZ',1,'Atacado','',0,0), ('MATRIZ',1,'','A',20.1,30), ('MATRIZ',1,'','B',8,30), "
        "('MATRIZ',1,'','C',6,0), ('MATRIZ',2,'Outra','A',99,30)");
    TTabelasAdmin& tabelas = Abre("EditarEstoquePreco");
    EXPECT_EQ(Celulas(*tabelas.DbgQuery, "precocusto"), "10,00,0,00,4,00");
    const auto precos = [&] { return Celulas(*tabelas.DbgQuery, "preco"); };
    const auto digita = [&](const QString& sinal, const QString& percentual) {
        Preenche(ControleDe(tabelas, "+ / -"), sinal + "\n");
        Preenche(ControleDe(tabelas, "% ajuste preço"), percentual + "\n");
    };
    robo.Sim("em todos os produtos desta tabela").Ok("3 preços");
    digita("x", "-5");
    EXPECT_EQ(Valor("select preco from estoquepreco where tabelacodigo=1 and codigo='A'"), "21,105");
    robo.Ok("nenhum preço foi alterado").Nao("desta tabela").Sim("desta tabela").Ok("3 preços");
    digita("-", "100");
    digita("-", "10");
    digita("-", "50");
    EXPECT_EQ(precos(), "10,55,4,20,3,15");

    robo.Sim("preço de custo x % de ajuste").Ok("% de ajuste não pode ficar em branco");
    Clica(tabelas, "Ajustar");
    EXPECT_TRUE(tabelas.Grid1->NaColuna("ajustepercentual"));
    Digita(tabelas, "50");
    robo.Sim("preço de custo x % de ajuste").Ok("2 preços");
    Clica(tabelas, "Ajustar");
    EXPECT_EQ(precos(), "15,00,4,20,6,00");

    ControleDe<TCheck>(tabelas)->Marca();
    robo.Sim("margem de lucro").Ok("1 preço ajustado");
    Clica(tabelas, "Ajustar");
    EXPECT_EQ(precos(), "13,00,4,20,6,00");
    SalvaPng(tabelas, "tabela_precos");

    // Leaving the edit by a click on another table still adjusts the one that it was typed for.
    Preenche(ControleDe(tabelas, "% ajuste preço"), "50");
    robo.Sim("desta tabela").Ok("3 preços");
    ClicaCelula(tabelas.Grid1, 1, "descricao");
    EXPECT_EQ(Valor("select preco from estoquepreco where tabelacodigo=2"), "99");
}

TEST_F(FerramentasDeTabelas, AKitIsClonedWholeOverAnotherButNeverOverItself) {
    Sql("insert into estoque (empresa,codigo,descricao,tipoproduto) values ('MATRIZ','A','Bolo','Produto'), "
        "('MATRIZ','B','Torta','Produto')");
    Sql("insert into kitprima (empresa,codigoproduto,codigo,qtde) values ('MATRIZ','A','F',1.5), ('MATRIZ','A','O',3), "
        "('MATRIZ','B','X',1), ('MATRIZ','C','',0)");
    const auto itensDeB = [] {
        return Valor("select group_concat(codigo,qtde*10 div 1) from kitprima where codigoproduto='B'");
    };
    EXPECT_THROW(ClonaKit({"MATRIZ", "C"}, {"MATRIZ", "B"}), TErro);
    EXPECT_EQ(itensDeB(), "X10");

    TTabelasAdmin& kits = Abre("EditarKitPrima", {.Argumento = "Produção"});
    Clica(kits, "Clonar");
    robo.Ok("defina primeiro o produto destino");
    Clica(kits, "Siga");
    robo.Janela("Relação de Produtos e Serviços", [](QWidget& busca) { Digita(busca, "B\n"); });
    Tecla(kits, Qt::Key_F3);
    SalvaPng(kits, "tabela_clonar");
    kits.Tabela.Dados.Proximo();
    robo.Ok("para ele mesmo");
    Clica(kits, "Siga");
    kits.Tabela.Dados.Primeiro();
    robo.Sim("deseja clonar [ Bolo ] para [ MATRIZ ]").Ok("2 itens");
    Clica(kits, "Siga");
    EXPECT_EQ(itensDeB(), "F15,O30");
    Sql("insert into kitprima (empresa,codigoproduto,codigo,qtde) values ('FILIAL','B','Z',2), ('FILIAL','A','W',9)");
    ClonaKit({"MATRIZ", "A"}, {"MATRIZ", "B"});
    EXPECT_EQ(itensDeB(), "Z20,F15,O30");
}

TEST_F(FerramentasDeTabelas, AFileProfileIsClonedWithTheIncludeRightAndListedUnderAFilter) {
    TTabelasAdmin& perfis = Abre("EditarPerfilBancoStr");
    robo.Ok("nao existem itens nesta tabela").Ok("necessário ativar o filtro");
    Clica(perfis, "Clonar");
    Clica(perfis, "Preview");
    Sql("insert into perfilbanconome (recno,descricao) values (1,'Remessa')");
    Sql("insert into perfilbancostr (id_arquivo,nome,tipo) values (1,'Banco','int')");
    Clica(perfis, "Refresh");
    Clica(perfis, "Clonar");
    EXPECT_EQ(perfis.Tabela.Dados["nome"].Texto() + Celulas(*perfis.Grid1, "tipo"), "cloneint,int");

    DefineDireito("enterpriseperfilbcstrincluir", false);
    EXPECT_FALSE(Botao(Abre("EditarPerfilBancoStr"), "BtClonar")->isEnabled());
}

TEST_F(FerramentasDeTabelas, AUserBlocksOthersOnly) {
    Sql("delete from usuario");
    Sql("insert into usuario (usuario) values ('a''na'), ('BETO')");
    TTabelasAdmin& usuarios = Abre("EditarUsuarios");
    robo.Ok("ANA, você não pode se bloquear !!!");
    Clica(usuarios, "Bloqueio");
    usuarios.Tabela.Dados.Ultimo();
    Clica(usuarios, "Bloqueio");
    EXPECT_EQ(Celulas(*usuarios.Grid1, "bloqueio"), ",S");
    Clica(usuarios, "Desbloqueio");
    EXPECT_EQ(Valor("select count(*) from usuario where bloqueio='S'"), "0");

    DefineDireito("utilitariodireitos", false);
    using enum TComandoTabela;
    for (const TComandoTabela comando : {Bloquear, Desbloquear, Excluir})
        EXPECT_FALSE(usuarios.Entrada.Permite(comando));
}

TEST_F(FerramentasDeTabelas, PicturesAreSavedWithoutTheRowsChecksAndARefusedOneChangesNothing) {
    // A name that the table's checks refuse.
    Sql("insert into grupo (descricao) values ('D''Ouro')");
    const auto jpegs = [] {
        return Valor("select concat(left(jpeg,2)<=>x'FFD8', left(imgtablet,2)<=>x'FFD8') from grupo");
    };
    TTabelasAdmin& grupos = Abre("EditarGrupo");
    robo.Arquivo(Figura("grande.jpg", 401)).Ok("400 pixels").Arquivo(Figura("boa.bmp", 400));
    Clica(grupos, "Adicionar imagem");
    EXPECT_FALSE(grupos.Tabela.Dados.EmEdicao());
    EXPECT_EQ(jpegs(), "00");
    Clica(grupos, "Adicionar imagem");
    MostraPagina(grupos, "Imagem Tablet");
    robo.Arquivo(Figura("tablet.bmp", 600));
    Clica(grupos, "Pegar Foto de Arquivo");
    EXPECT_EQ(jpegs(), "11");
    SalvaPng(grupos, "tabela_tablet");
    robo.Nao("remove a imagem").Sim("remove a imagem");
    Clica(grupos, "Apagar Foto");
    EXPECT_EQ(jpegs(), "11");
    Clica(grupos, "Apagar Foto");
    EXPECT_EQ(jpegs(), "10");

    MostraPagina(grupos, "Imagem Grupo Fast Food");
    robo.Janela<TTabelasAdmin>([&](TTabelasAdmin& imagens) {
        Clica(imagens, "Incluir");
        Clica(imagens, "Adicionar imagem");
        Clica(imagens, "Adicionar imagem");
    });
    robo.Arquivo(Figura("pequena.bmp", 49)).Ok("50 pixels").Arquivo(Figura("exata.bmp", 50));
    Clica(grupos, "Incluir nova imagem");
    auto* lista = ControleDe<QListWidget>(grupos, "ImagemFast");
    Foco(lista);
    lista->setCurrentRow(4);
    robo.Sim("deseja alterar a imagem do fast food deste produto ?");
    Digita(grupos, "\n\n");
    EXPECT_EQ(Valor("select imfast from grupo"), "4");
    SalvaPng(grupos, "tabela_fastfood");
    robo.Sim("remove a imagem do fast food");
    Clica(grupos, "Limpar Imagem");
    EXPECT_EQ(Valor("select imfast from grupo"), "-1");
}

TEST_F(FerramentasDeTabelas, AnInspectionHasFormattedTextAPictureFileAndItsActivities) {
    QString documento;
    Navegacao.AbreOrganizador = [&](const TAberturaOrganizador& pedido) { documento = pedido.Documento; };
    TTabelasAdmin& dsst = Abre("EditarSindicatoDsst");
    EXPECT_TRUE(ControleDe(dsst, "conformidade")->isVisible());
    Clica(dsst, "Incluir");
    Digita(dsst, "Norte\n");
    robo.Ok("é necessário gravar o registro");
    Clica(dsst, "ostrela");
    Foco(ControleDe(dsst, "oficio"));
    Tecla(dsst, Qt::CTRL | Qt::Key_B);
    Digita(dsst, "Urgente");
    Clica(dsst, "ostrela");
    EXPECT_EQ(documento, "Dss=1[1]");
    Clica(dsst, "Salvar");
    EXPECT_THAT(Valor("select oficio from sindicatodsst").toStdString(),
                testing::ContainsRegex("font-weight.*Urgente"));

    const int altura = ControleDe(dsst, "oficio")->height();
    Clica(dsst, "aumentar para cima");
    EXPECT_TRUE(EsperaAte([&] { return ControleDe(dsst, "oficio")->height() > altura; }));
    SalvaPng(dsst, "tabela_dsst");
    robo.Janela<TPreviewGenWord>([](TPreviewGenWord& visor) {
        SalvaPng(visor, "preview_word");
        for (int i = 0; i < 3; ++i) Clica(visor, "Ampliar");
        EXPECT_EQ(visor.Paginas->Zoom(), 220);
    });
    Clica(dsst, "Previsualizar impressão");

    MostraPagina(dsst, "Imagem");
    robo.Arquivo(Figura("obra.jpg", 30));
    Clica(dsst, "Localizar Imagens");
    EXPECT_EQ(ControleDe<TImagem>(dsst)->Imagem().width(), 30);
    Clica(dsst, "Incluir");
    EXPECT_TRUE(ControleDe<TImagem>(dsst)->Imagem().isNull());
}

TEST_F(FerramentasDeTabelas, AMessageAboutStockLeadsToItsItem) {
    Sql("insert into estoque (recno,descricao) values (41,'Arroz')");
    Sql("insert into sysint (id_erro,descricaotela,id_registro) values (1,'Estoque',41), (1,'Cliente',41)");
    TTabelasAdmin& mensagens = Abre("EditarSysInt");
    mensagens.Tabela.Executa(TMomentoRegra::DuploClique, "empresa");
    mensagens.Tabela.Dados.Ultimo();
    robo.Janela("Estoque Cadastro",
                [](QWidget& item) { EXPECT_EQ(TextoDoControle(ControleDe(item, "Descrição")), "Arroz"); });
    mensagens.Tabela.Executa(TMomentoRegra::DuploClique, "empresa");
}

}  // namespace
}  // namespace torvic
