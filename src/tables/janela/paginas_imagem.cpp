/*
 * Builds the side pages on which the user sees, replaces and clears the pictures of a table's
 * current row. A button's handler does its work inside AlteraSemConferir, and the callback returns
 * false when the user gave up or nothing was there to remove, true when a value was set. Pages
 * with a TImagem bound to a column leave the drawing to that control. The path page and the
 * fast-food page draw for themselves, so they hook DepoisDeMover and DepoisDeGravar to follow the
 * row. The handlers hold the table by reference, so it must outlive the pages.
 */
#include "tables/janela/paginas_imagem.h"

#include <QFileDialog>
#include <QListWidget>

#include "common/imagens/foto.h"
#include "common/imagens/grupos.h"
#include "core/mensagem.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"
#include "tables/abertura.h"

namespace torvic {
namespace {

/// Empty when the user gave up.
QString EscolheFigura(QWidget* pai) {
    return QFileDialog::getOpenFileName(pai, "Escolha o Símbolo que será associado a Ocorrência Dentária", {},
                                        "All (*.jpg *.jpeg *.bmp *.JPG *.JPEG *.BMP);;JPEG Image File (*.jpg);;"
                                        "JPEG Image File (*.jpeg);;Bitmaps (*.bmp)");
}

// The callback returns true whatever the old value was, so callers test first whether there is
// anything to change.
void GravaValor(TTabela& tabela, const QString& coluna, const TValor& valor) {
    tabela.AlteraSemConferir([&] {
        tabela.Dados[coluna] = valor;
        return true;
    });
}

// The column's name is captured by copy because the click comes long after this function has
// returned.
QPushButton* BotaoApagar(TTabela& tabela, const QString& coluna) {
    return Botao("Apagar Foto", "excluir", [&tabela, coluna] { LimpaImagem(tabela, coluna); });
}

QWidget* PaginaDeImagemGuardada(TTabela& tabela, const TImagemFicha& ficha) {
    auto* imFoto = new TImagem(tabela.Dados, ficha.Pagina.Coluna);
    // Lado serves for both sides, so the photo is asked for as a square: a Lado of 200 gives 200
    // by 200. Gravar stays off, and the result of SalvarFotoBanco becomes the answer of the
    // AlteraSemConferir callback.
    const TPedidoFoto pedido{
        .Largura = ficha.Lado, .Altura = ficha.Lado, .Exata = ficha.Exata, .Imagem = imFoto, .Gravar = false};
    const auto adiciona = [&tabela, pedido] {
        tabela.AlteraSemConferir([&] { return TFrmTcFoto::SalvarFotoBanco(pedido); });
    };
    return Coluna({imFoto, Linha({Botao("Adicionar imagem", "foto", adiciona, "Capturar Foto de Câmera"),
                                  BotaoApagar(tabela, ficha.Pagina.Coluna)})});
}

QWidget* PaginaDeImagemEmArquivo(TTabela& tabela, const QString& coluna) {
    // This control is bound to no column, since the column holds a path and not the picture;
    // carregarFigura has to load it.
    auto* imFotoProduto = new TImagem;
    const auto carregarFigura = [&tabela, imFotoProduto, coluna] {
        const QString caminho = tabela.Dados[coluna].Texto();
        // An empty path sets a null image, which takes the former row's picture off the page.
        // QImage is null for a file it cannot read as well.
        imFotoProduto->DefineImagem(caminho.isEmpty() ? QImage() : QImage(caminho));
    };
    // Both events are needed: moving brings another row's path, and saving brings the path that
    // localiza has just written, as localiza itself does not touch the picture.
    tabela.Dados.DepoisDeMover += carregarFigura;
    tabela.Dados.DepoisDeGravar += carregarFigura;
    // The table may already stand on a row, and no move need follow to show its picture.
    carregarFigura();

    const auto localiza = [&tabela, imFotoProduto, coluna] {
        // The file dialog runs inside the callback, so giving up there returns false with the
        // column untouched.
        tabela.AlteraSemConferir([&] {
            const QString caminho = EscolheFigura(imFotoProduto);
            if (!caminho.isEmpty()) tabela.Dados[coluna] = caminho;
            return !caminho.isEmpty();
        });
    };
    return Coluna({Linha({{"Caminho Imagem", new TEdit(tabela.Dados, coluna)},
                          Botao("Localizar", "pasta", localiza, "Localizar Imagens")}),
                   imFotoProduto});
}

// Keeps in `imfast` the position of a picture in the list. The same number is the row in
// ImagemFast and the index in imagens_, so a click on the fourth picture stores 3. Both come from
// one call of MontaImagemGrupoFast and must be renewed together, or the number would show one
// picture and choose another.
class TPaginaFastFood : public QWidget {
public:
    TPaginaFastFood(TTabela& tabela, QString objeto, bool podeTrocar) : tabela_(tabela), objeto_(std::move(objeto)) {
        ImagemFast->setObjectName("ImagemFast");
        ImagemFast->setViewMode(QListView::IconMode);
        ImagemFast->setMovement(QListView::Static);
        ImagemFast->setResizeMode(QListView::Adjust);
        ImagemFast->setIconSize({Lado, Lado});
        // With icons of 50 pixels each cell measures 66 by 78.
        ImagemFast->setGridSize({Lado + 16, Lado + 28});
        ImagemFast->setEnabled(podeTrocar);
        // A click or Enter chooses; moving through the list with the arrows does not, so nobody is
        // asked at each step.
        Conecta(ImagemFast, &QListWidget::itemClicked, [this] { ImagemFastSelectItem(); });
        AoTeclar(ImagemFast, Qt::Key_Return, [this] { ImagemFastSelectItem(); });
        ImagemFastAtual->setObjectName("ImagemFastAtual");

        QPushButton* limpar = Botao("Limpar Imagem", "limpar", [this] {
            // With no picture set the button does nothing, and no question appears.
            if (Numero() != Nenhuma && Confirma(", remove a imagem do fast food deste " + objeto_ + " ?"))
                GravaValor(tabela_, "imfast", Nenhuma);
        });
        limpar->setEnabled(podeTrocar);
        TItens botoes{Legenda("Imagem Atual"), ImagemFastAtual, limpar};
        // The two buttons differ in label and icon only; both open the same editor.
        for (const auto& [rotulo, icone] :
             {std::pair{"Alterar imagem", "alterar"}, {"Incluir nova imagem", "incluir"}}) {
            botoes.push_back(Botao(rotulo, icone, [this] { BtAlterarImagemClick(); }));
            // The pictures' own table asks for no right.
            botoes.back().Controle->setEnabled(podeTrocar && tabela.PodeAlterar);
        }
        botoes.push_back(Mola());
        Encaixa(this, Coluna({Linha(botoes), {ImagemFast, 1}}));
        tabela.Dados.DepoisDeMover += [this] { ColocaImagem(); };
        tabela.Dados.DepoisDeGravar += [this] { ColocaImagem(); };
        // Comes last because it also shows the current row's picture, which needs ImagemFastAtual
        // in place and imagens_ filled.
        ListaImagens();
    }

private:
    static constexpr int Lado = 50;
    static constexpr int Nenhuma = -1;

    // A null column and a stored -1 both read as Nenhuma, so a row never given a picture and one
    // whose picture was removed look alike.
    qint64 Numero() const {
        const TCampo& numero = tabela_.Dados["imfast"];
        return numero.Nulo() ? Nenhuma : numero.Inteiro();
    }

    // The current picture is drawn again even though its number is the same, since another icon
    // may now stand at that place.
    void ListaImagens() {
        imagens_ = MontaImagemGrupoFast(ImagemFast);
        ColocaImagem();
    }

    // QList::value falls back to the "cancelar" icon for an index outside the list. With 12
    // pictures, 0 to 11 find theirs, while -1 and 12 get the fallback.
    void ColocaImagem() { ImagemFastAtual->setPixmap(imagens_.value(Numero(), Icone("cancelar")).pixmap(Lado)); }

    void ImagemFastSelectItem() {
        const int escolhida = ImagemFast->currentRow();
        // currentRow is -1 when nothing is selected, as Enter may find it. Choosing the picture
        // the row already has asks nothing and saves nothing.
        if (escolhida < 0 || escolhida == Numero()) return;
        if (Confirma(", deseja alterar a imagem do fast food deste " + objeto_ + " ?")) {
            GravaValor(tabela_, "imfast", escolhida);
        }
    }

    void BtAlterarImagemClick() {
        EditarTabela({.Metodo = "EditarImgGrupoFastFood"});
        // The pictures may have changed in the editor, so list and icons are rebuilt once it
        // returns.
        ListaImagens();
    }

    TTabela& tabela_;
    const QString objeto_;
    QList<QIcon> imagens_;
    QListWidget* ImagemFast = new QListWidget;
    QLabel* ImagemFastAtual = Legenda();
};

}  // namespace

// Ficha.Imagem must be set, as it is read without a test. EmArquivo decides whether the column is
// taken as a path or as the picture itself.
QWidget* PaginaDeImagem(TTabela& tabela) {
    const TImagemFicha& ficha = *tabela.Ficha.Imagem;
    return ficha.EmArquivo ? PaginaDeImagemEmArquivo(tabela, ficha.Pagina.Coluna)
                           : PaginaDeImagemGuardada(tabela, ficha);
}

QWidget* PaginaFastFood(TTabela& tabela, const QString& objeto, bool podeTrocar) {
    return new TPaginaFastFood(tabela, objeto, podeTrocar);
}

QWidget* PaginaTablet(TTabela& tabela) {
    auto* imTablet = new TImagem(tabela.Dados, "imgtablet");
    imTablet->setToolTip("Foto que deve aparecer no tablet");
    const auto captura = [&tabela, imTablet] {
        tabela.AlteraSemConferir([&] {
            const QString caminho = EscolheFigura(imTablet);
            // The file goes to the control bound to `imgtablet`, unlike the path page, which
            // writes the file's name to the column.
            if (!caminho.isEmpty()) imTablet->CarregaArquivo(caminho);
            return !caminho.isEmpty();
        });
    };
    return Coluna({Linha({{"Código da imagem", new TEdit(tabela.Dados, "codimgtablet", {.Largura = 14})},
                          Botao("Pegar Foto de Arquivo", "pasta", captura),
                          BotaoApagar(tabela, "imgtablet"),
                          Mola()}),
                   imTablet});
}

void LimpaImagem(TTabela& tabela, const QString& coluna) {
    tabela.AlteraSemConferir([&] {
        TCampo& imagem = tabela.Dados[coluna];
        // An empty column ends here before the question is asked, and a "no" leaves the value
        // alone.
        if (imagem.Vazio() || !Confirma(", remove a imagem ?")) return false;
        imagem = {};
        return true;
    });
}

}  // namespace torvic
