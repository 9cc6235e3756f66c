/*
 * Prints listings from the table editors and checks the text that reaches the preview. Most tests
 * put rows in the database with plain SQL, open an editor, print through its button and panel, and
 * compare the text of the preview document; a picture is often saved on the way. Windows and
 * messages that come up while printing are announced to robo before the click that causes them.
 * The layout test needs no editor: it walks the table catalogue and prepares each layout directly.
 */
#include <QListWidget>

#include "common/titulos/transacao.h"
#include "db/schema/declaracao.h"
#include "editor.h"
#include "platform/imagem.h"
#include "platform/report/leiaute/paginacao.h"
#include "reports/visor/visores.h"
#include "support/impressao/impresso.h"
#include "tables/impressao/listagem.h"

namespace torvic {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// Two kinds of preview are covered. TPreImprimeNovo is still open after the click, so TextoDoVisor
// reads it afterwards; TPreImprimeFast is checked in a callback, so EsperaModelo has to be called
// before the print.
class ListagensDeTabelas : public EditorDeTabelas {
protected:
    /// Of the preview that is open, which is then closed.
    static std::string TextoDoVisor(const QString& figura = {}) {
        auto* visor = FormAberto<TPreImprimeNovo>();
        // Returning a text instead of following a null pointer lets the caller's matcher fail with
        // a readable message.
        if (!visor) return "no preview";
        if (!figura.isEmpty()) SalvaPng(visor->Documento(), figura);
        const QString texto = TextoDoDocumento(visor->Documento());
        visor->close();
        return texto.toStdString();
    }

    // Without a type the button alone is enough to print. With one, the button opens a panel where
    // the type is picked from the list before the on-screen output is clicked.
    static void Imprime(TTabelasAdmin& editor, const QString& tipo = {}) {
        Clica(Botao(editor, "BtImprimir"));
        if (tipo.isEmpty()) return;
        auto* tipos = ControleDe<QListWidget>(editor, "CbTipoListagem");
        tipos->setCurrentItem(tipos->findItems(tipo, Qt::MatchExactly).value(0));
        Clica(editor, "Impressão em Tela");
    }

    void EsperaModelo(const QString& figura, const testing::Matcher<std::string>& conteudo) {
        // The captures are copies because the callback runs once the window opens, when the
        // caller's temporaries behind these references may be gone.
        robo.Janela<TPreImprimeFast>([=](TPreImprimeFast& visor) {
            SalvaPng(visor.Documento(), figura);
            EXPECT_THAT(TextoDoDocumento(visor.Documento()).toStdString(), conteudo);
            EXPECT_EQ(DefeitosDoDocumento(visor.Documento()), QStringList());
        });
    }

    /// With a value in every column that takes one.
    static void InsereLinhaCheia(const TDataset& dados) {
        static const QMap<TTipoValor, TValor> valores{{TTipoValor::Texto, "12"},
                                                      {TTipoValor::Inteiro, 12},
                                                      {TTipoValor::Real, 12.5},
                                                      {TTipoValor::Data, HojeDoTeste},
                                                      {TTipoValor::DataHora, HojeDoTeste}};
        std::vector<TSql> colunas;
        // The query serves only to learn the names and types of the columns, so it does not matter
        // whether the table has rows.
        const TResultado guardadas =
            dados.Conexao()->Consulta({"select * from ?", Identificador(dados.Selecao().Tabela)});
        for (const TColunaDoResultado& coluna : guardadas.Colunas()) {
            // The record number is left out of the insert. A column whose type is not in the map
            // gets a default-constructed TValor, since reading a missing key of a const QMap
            // inserts nothing.
            if (coluna.Nome != "recno") colunas.push_back({"?=?", Identificador(coluna.Nome), valores[coluna.Tipo]});
        }
        dados.Conexao()->Executa({"insert into ? set ?", Identificador(dados.Selecao().Tabela), colunas});
    }
};

TEST_F(ListagensDeTabelas, EveryLayoutNamesRealFieldsAndFitsItsPage) {
    for (const auto& [nome, ficha] : CatalogoTabelas().Fichas()) {
        if (ficha.Listagens.empty()) continue;
        TTabela tabela(ficha);
        // The row goes in before the table is opened, so that the layouts have values to lay out.
        InsereLinhaCheia(tabela.Dados);
        tabela.Abre({});
        for (const TListagemFicha& listagem : ficha.Listagens) {
            if (listagem.Colunas.empty()) continue;
            const QString rotulo = "listagem_" + nome + listagem.Tipos.first();
            SCOPED_TRACE(rotulo.toStdString());
            // Catching the error inside the loop reports this listing under its trace and still
            // lets the remaining ones be tried.
            try {
                const TDocumento documento = Prepara(LayoutDaListagem(listagem, {tabela.Contexto(), nome}));
                SalvaPng(documento, rotulo);
                EXPECT_EQ(DefeitosDoDocumento(documento), QStringList());
            } catch (const TErro& erro) {
                ADD_FAILURE() << erro.what();
            }
        }
    }
}

TEST_F(ListagensDeTabelas, PaymentFormsPrintTwoToALineInTheGridsOrder) {
    TTabelasAdmin& formas = Abre("EditarFormaPag");
    formas.Tabela.Dados.Ultimo();
    formas.Grid1->SelecionaColuna("administracao");
    Tecla(formas, Qt::ALT | Qt::Key_P);
    // Only the lines with payment forms contain " dias", so the filter drops headings and footers.
    const QStringList linhas = QString::fromStdString(TextoDoVisor("listagem_formas")).split('\n').filter(" dias");
    ASSERT_EQ(linhas.size(), 5);
    EXPECT_EQ(linhas.first(), "AMERICAN | 3,00%  +  30 dias | BOLETO | 0,00%  +  0 dias");
    EXPECT_EQ(linhas.last(), "TROCA | 0,00%  +  0 dias | VISA | 3,50%  +  30 dias");
    // The cursor was on the last record before printing and is expected on the first one
    // afterwards.
    EXPECT_EQ(formas.Tabela.Dados.Posicao(), 0);

    // The fee that is typed next was not meant for the first one.
    robo.Nao("[AMERICAN] passa a se chamar [4]");
    // The text lands on AMERICAN, the first record. Answering no to the renaming question must
    // leave the dataset out of edit mode.
    Digita(formas, "4\n");
    EXPECT_FALSE(formas.Tabela.Dados.EmEdicao());

    // This row bypasses the editor, hence the refresh. It sorts after VISA, which closed a full
    // line, so ZZZ must stand alone on its own.
    Sql("insert into formapag (descricao) values ('ZZZ')");
    Clica(formas, "Refresh");
    Imprime(formas);
    EXPECT_THAT(TextoDoVisor(), HasSubstr("\nZZZ | 0,00%  +  0 dias\n"));
}

/// The total alone had the debt twice.
TEST_F(ListagensDeTabelas, TheBorderoTellsWhatIsOwedApartFromWhatAnotherAgreementReplaced) {
    // Pending is 110 + 40 = 150: B has no open amount and counts with its full instalment, D
    // counts only the 40 still open. The 100 of A, renegotiated, is in neither total.
    Sql("insert into bordero (empresa,documento,valorparcela,emaberto,ocorrencia) values "
        "('Matriz','A',100,null,'Renegociado'),('Matriz','B',110,null,'Pendente'),('Matriz','C',60,null,'Liquidado'),"
        "('Matriz','D',90,40,'Pendente')");
    Imprime(Abre("EditarBordero"));
    EXPECT_THAT(TextoDoVisor("listagem_bordero_total"), HasSubstr("Pendente = 150,00     Liquidado = 60,00"));
}

TEST_F(ListagensDeTabelas, TheBorderoHasNothingAsOwedThatWasPaidSinceItWasOpened) {
    Sql("insert into recpag (id_titulo,tipo,empresa,valorprevisto) values (7,'2','Matriz',100),(8,'2','Matriz',50)");
    Sql("insert into bordero (id_titulo,empresa,documento,valorparcela,ocorrencia) values "
        "(7,'Matriz','A',100,'Pendente'),(8,'Matriz','B',50,'Pendente')");
    TTabelasAdmin& bordero = Abre("EditarBordero");
    // Only recpag is changed here; the state shown in the bordero has to be derived from it
    // through id_titulo.
    const auto paga = [](int titulo) {
        Sql({"update recpag set tipo='4',valorreal=valorprevisto,datapagamento='2024-03-15' where id_titulo=?",
             titulo});
    };
    {
        TTransacaoDeTitulos transacao;
        paga(7);
        transacao.Confirma();
    }
    // Runs the pending events, so that what the commit queued for the open editor is handled
    // before the row is read.
    QCoreApplication::processEvents();
    EXPECT_EQ(bordero.Tabela.Dados["ocorrencia"].Texto(), "Liquidado");

    // This payment goes through no TTransacaoDeTitulos, so printing itself has to pick it up:
    // nothing is left pending and 100 + 50 = 150 is settled.
    paga(8);  // by a colleague
    Imprime(bordero);
    EXPECT_THAT(TextoDoVisor(), HasSubstr("Pendente = 0,00     Liquidado = 150,00"));
}

TEST_F(ListagensDeTabelas, ModulesPrintOnlyUnderATechnologyWhichNamesTitleAndFooter) {
    GaranteTabela("modulos");
    Sql("insert into modulos (modulo,tech,ativo,visivel,adesao) values ('Caixa','Brisal','S','S',1500), "
        "('Pista','Dazeziv','S','S',1)");
    Sql("update configquilar set rodapeprecobrisal='Sem frete'");
    TTabelasAdmin& modulos = Abre("EditarModulosBrisal");
    // No technology is filtered yet, so the print must end in this message and leave the panel
    // closed.
    robo.Ok("ANA antes de imprimir defina no filtro qual a tecnologia !!!");
    Imprime(modulos, "Tabela de Preços");
    EXPECT_FALSE(modulos.PainelAberto());

    Clica(modulos, "Filtro");
    Clica(modulos, "Brisal");
    Clica(modulos, "Filtrar");
    Imprime(modulos, "Tabela de Preços");
    // The Brisal filter brings its title, its price and the footer from configquilar, and keeps
    // out Pista, which belongs to the other technology.
    EXPECT_THAT(TextoDoVisor(), AllOf(HasSubstr("Tabela de preços Brisal"), HasSubstr("1.500,00"),
                                      HasSubstr("Sem frete"), Not(HasSubstr("Pista"))));
    Imprime(modulos, "Download versão");
    EXPECT_THAT(TextoDoVisor(), HasSubstr("tecnologia (Brisal)"));
}

TEST_F(ListagensDeTabelas, ARecipeCostsWhatTheGridSaysAndAKitIsPricedByItsType) {
    Sql("insert into estoque (empresa,codigo,descricao,precocusto,precovenda,precorevenda) values "
        "('MATRIZ','B','Bolo',0,20,17), ('MATRIZ','F','Farinha',3.5,0,0), ('MATRIZ','O','Ovo',9,0,0)");
    // Recipe B costs 2 x 3.50 + 3 x 0.50 = 8.50: the flour has no cost of its own and takes the
    // one in estoque, while the egg's 0.50 wins over the 9 there. Sold at 20, it leaves 11.50.
    Sql("insert into kitprima (empresa,codigoproduto,codigo,qtde,precocusto) values ('MATRIZ','A','O',1,0), "
        "('MATRIZ','B','F',2,0), ('MATRIZ','B','O',3,0.5)");
    TTabelasAdmin& receitas = Abre("EditarKitPrima", {.Argumento = "Gourmet"});
    receitas.Tabela.Dados.Ultimo();
    EXPECT_EQ(receitas.Grid1->Celula(1, "custo").Texto, "8,50");
    Imprime(receitas, "Receita única");
    EXPECT_THAT(TextoDoVisor("listagem_receita"),
                AllOf(HasSubstr("Custo Total =8,50"), HasSubstr("Venda R$ 20,00"), HasSubstr("Lucro R$ 11,50")));
    EXPECT_EQ(receitas.Tabela.Dados.Posicao(), 1);
    SalvaPng(receitas, "tabela_kitprima");

    // Type 3 takes the resale price of Bolo, 17, printed per unit despite the quantity of 0.5.
    // Type 1 prints the 4 of the row itself, not the sale price of 20, and type 9 gives zero.
    Sql("insert into kit (empresa,kitcodigo,codigoproduto,kitdoubleqtde,descricao,tipopreco,valor) values "
        "('MATRIZ','K','B',0.5,'X','3 - Revenda',0), ('MATRIZ','K','B',1,'Y','1',4), ('MATRIZ','K','B',1,'Z','9',0)");
    Imprime(Abre("EditarKit"));
    EXPECT_THAT(TextoDoVisor(),
                AllOf(HasSubstr("Bolo | 0,50 | X | 17,00"), HasSubstr("Y | 4,00"), HasSubstr("Z | 0,00")));
}

TEST_F(ListagensDeTabelas, APriceTablePrintsItsOwnProducts) {
    Sql("insert into estoque (empresa,codigo,descricao) values ('MATRIZ','A','Arroz')");
    // A row with an empty codigo carries the name of the price table, and the rows with a codigo
    // carry its products. Table 2 therefore has a name but nothing to print.
    Sql("insert into estoquepreco (empresa,tabelacodigo,descricao,codigo,preco) values ('MATRIZ',1,'Atacado','',0), "
        "('MATRIZ',1,'','A',1234.5), ('MATRIZ',2,'Vazia','',0)");
    TTabelasAdmin& tabelas = Abre("EditarEstoquePreco");
    EsperaModelo("modelo_precos", AllOf(HasSubstr("Tabela 1 - Atacado"), HasSubstr("A | Arroz | 1.234,50 | 0,00")));
    Imprime(tabelas, "Tabela de Preço modelo 1");
    ASSERT_TRUE(tabelas.PainelAberto());
    EXPECT_TRUE(tabelas.PainelAberto()->isAncestorOf(tabelas.ControleAtivo())) << "to choose another one";
    Imprime(tabelas, "Tabela de Preço modelo 2");
    EXPECT_THAT(TextoDoVisor(), HasSubstr("1 | Atacado | A | Arroz | 1.234,50"));

    // Moves to table 2, which has no products, so the same listing must answer with a message
    // instead of a preview.
    tabelas.Tabela.Dados.Ultimo();
    robo.Ok("ANA não existem dados para serem impressos !!!");
    Imprime(tabelas, "Tabela de Preço modelo 1");
}

TEST_F(ListagensDeTabelas, TheAnalyticListingsFollowTheFilter) {
    EsperaModelo("modelo_plano", AllOf(HasSubstr("ALUGUEL"), HasSubstr("FGTS")));
    Imprime(Abre("EditarCcustoS"), "Listagem Plano de Contas(Analítica)");

    TTabelasAdmin& centros = Abre("EditarCcustoP");
    const auto imprimeCom = [&](const QString& nome) {
        Clica(centros, "Filtro");
        Preenche(ControleDe(centros, "FtCentroResultado"), nome);
        Imprime(centros, "Listagem Centro de Resultados(Analítica)");
    };
    EsperaModelo("modelo_centros", AllOf(HasSubstr("PESSOAL"), HasSubstr("FGTS"), Not(HasSubstr("ALUGUEL"))));
    // The beginning of the name is enough for the filter: PESS finds PESSOAL with its FGTS
    // account, and ALUGUEL stays out.
    imprimeCom("PESS");
    robo.Ok("Não foi encontrado registro");
    imprimeCom("NENHUM");
}

TEST_F(ListagensDeTabelas, UnionRecordsPrintTheirFormattedTextAndTotals) {
    GaranteTabela("sindicatotriagem");
    GaranteTabela("sindicatohomologacao");
    QImage timbre(700, 90, QImage::Format_RGB32);
    timbre.fill(Qt::darkBlue);
    Sql({"update configquilar set sindicatologotop=?, sindicatologobot=?", ComoJpeg(timbre), ComoJpeg(timbre)});
    const char* texto = "<html><body><p>Prezado <b>senhor</b></p></body></html>";
    Sql({"insert into sindicatotriagem (sede,texto) values ('Norte',?)", texto});
    TTabelasAdmin& triagem = Abre("EditarSindicatoTriagem");
    Imprime(triagem, "Papel Timbrado (1 folha)");
    // The markup must be rendered, not printed as tags, and the sede of the record must not show
    // on the letterhead.
    EXPECT_THAT(TextoDoVisor("papel_timbrado"),
                AllOf(HasSubstr("senhor"), Not(HasSubstr("<b>")), Not(HasSubstr("Norte"))));

    // The null observation must not drop its record: both are counted, and 1000.10 + 0.20 gives
    // 1.000,30.
    Sql({"insert into sindicatohomologacao (valor,observacao) values (1000.1,?), (0.2,null)", texto});
    Imprime(Abre("EditarSindicatoHomologacao"));
    EXPECT_THAT(TextoDoVisor("listagem_homologacao"),
                AllOf(HasSubstr("senhor"), Not(HasSubstr("<b>")), HasSubstr("Qtde= 2 Total = 1.000,30")));
}

}  // namespace
}  // namespace torvic
