// Logos, and the pictures and programs of the shortcut buttons.

#include <QApplication>
#include <QFileDialog>
#include <QTimer>

#include "common/imagens/foto.h"
#include "common/imagens/jpeg.h"
#include "config/global/ganchos/ganchos.h"
#include "config/visualizador.h"
#include "core/arquivos.h"
#include "core/mensagem.h"
#include "platform/imagem.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/botoes.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

// The picture and the button share one action. `limite` only fills in the note here, so the action
// itself must apply it.
QWidget* BotaoDeEscolha(QWidget* imagem, QSize limite, const TAcao& escolhe) {
    imagem->setCursor(Qt::PointingHandCursor);
    AoClicar(imagem, escolhe);
    return Linha({Botao("Escolher imagem", "foto", escolhe, "Localizar imagem"),
                  Nota(QString("JPG ou BMP, até %1 x %2 pixels").arg(limite.width()).arg(limite.height()))});
}

/// Shows that file of the program folder, read again whenever its tab is entered.
TImagem* ImagemDoArquivo(const QString& arquivo) {
    auto* imagem = new TImagem;
    // A missing file is read as empty data, which gives a null image, so a file deleted in the
    // meantime is not an error.
    AoMostrar(imagem,
              [=] { imagem->DefineImagem(QImage::fromData(QFile::exists(arquivo) ? LeArquivo(arquivo) : "")); });
    return imagem;
}

}  // namespace

QWidget* BotaoDaImagem(TImagem* imagem, QSize limite) {
    // The dialog gets the control and no destination file, with `Gravar` off, unlike the clinic's
    // logo below, which goes straight to a file.
    return BotaoDeEscolha(imagem, limite, [=] {
        TFrmTcFoto::SalvarFotoBanco(
            {.Largura = limite.width(), .Altura = limite.height(), .Imagem = imagem, .Gravar = false});
    });
}

void regras::LogoDoVerso(const TAlvoDaRegra& alvo) {
    // The file is written after the settings were saved, from the picture then in the control.
    // With no picture the function leaves early, and a file from before stays.
    alvo.Contexto.DepoisDeSalvar += [verso = static_cast<TImagem*>(alvo.Controle)] {
        if (verso->Vazio()) return;
        const QString arquivo = PreparaCaminho("bmp/logoverso.bmp");
        GravaArquivo(arquivo, Codificada(verso->Imagem(), "BMP"));
        // Works from the file just written, so it must come after `GravaArquivo`.
        BmpParaJpg(arquivo, 100);
    };
}

void regras::ImagemDoBalcao(const TAlvoDaRegra& alvo) {
    const auto imBalcaoClick = [edit = static_cast<TEdit*>(alvo.Controle)] {
        const QString caminho = edit->Texto();
        Exige(!edit->Vazio(), ", caminho da imagem vazio !!!", edit);
        // `isFile` also refuses a folder that exists. The path is taken from the edit, so one that
        // is not yet saved can be viewed.
        Exige(QFileInfo(caminho).isFile(), ", [" + caminho + "] caminho da imagem não encontrada !!!", edit);
        VisualizaImagem(caminho);
    };
    AoF3(alvo.Controle, imBalcaoClick, "foto");
    alvo.Controle->setToolTip("Ver imagem do balcão selecionada (F3)");
}

QWidget* paineis::LogoDaClinica(TContextoAjustes&, const QString&) {
    constexpr QSize limite(300, 150);
    constexpr char arquivo[] = "imagem/logodental.bmp";
    TImagem* imagem = ImagemDoArquivo(CaminhoPrograma(arquivo));
    const auto imagemClick = [=] {
        const QString destino = PreparaCaminho(arquivo);
        // The picture is loaded again only when the dialog reports success; after giving up, the
        // old one stays on show.
        if (TFrmTcFoto::SalvarFotoBanco({.Largura = limite.width(), .Altura = limite.height(), .Destino = destino}))
            imagem->CarregaArquivo(destino);
    };
    return Coluna({{"Logomarca da clínica", imagem, 1}, BotaoDeEscolha(imagem, limite, imagemClick)});
}

QWidget* paineis::LogoEspecial(TContextoAjustes&, const QString&) {
    // This panel only shows the file. No click is bound to it, and the title gives the full path
    // instead.
    const QString arquivo = CaminhoPrograma("logoespecial.jpg");
    return TItem("O fundo da janela principal é o arquivo " + arquivo, ImagemDoArquivo(arquivo)).Controle;
}

QWidget* paineis::BotaoDeAtalho(TContextoAjustes&, const QString& numero) {
    // The number makes the file's name: "3" stands for "bmp/botao3.bmp".
    const QString arquivo = PreparaCaminho("bmp/botao" + numero + ".bmp");
    QPushButton* botao = Botao("Imagem " + numero, "foto", {}, "Duplo Click limpa Imagem");
    botao->setObjectName("Botao" + numero);
    botao->setIconSize({32, 32});
    // Reads the file afresh each time, so it is called at the start and after every change to it.
    // A file that is absent or unreadable gives a null picture, and the standard icon takes its
    // place.
    const auto mostra = [=] {
        const QPixmap figura = QPixmap::fromImage(QImage(arquivo));
        botao->setIcon(figura.isNull() ? Icone("foto") : QIcon(figura));
    };
    mostra();

    // The dialog waits to see whether a second click follows, which it would otherwise swallow.
    auto* escolheIcone = new QTimer(botao);
    escolheIcone->setSingleShot(true);
    escolheIcone->setInterval(QApplication::doubleClickInterval());
    Conecta(escolheIcone, &QTimer::timeout, [=] {
        const QString escolhido = QFileDialog::getOpenFileName(botao, "Escolher imagem", CaminhoPrograma("bmp"),
                                                               "Imagens (*.bmp *.png *.jpg *.jpeg *.ico)");
        if (escolhido.isEmpty()) return;
        const QImage figura(escolhido);
        // Checked before anything is written, so that a file that is no image does not destroy the
        // button's present picture.
        Exige(!figura.isNull(), ", [" + escolhido + "] não é uma imagem !!!", botao);
        // PNG, JPG and ICO files are converted too, since the button's file is always a BMP.
        GravaArquivo(arquivo, Codificada(figura, "BMP"));
        mostra();
    });
    const auto limparBotao = [=] {
        // The timer is stopped first, or the file dialog would still open after the second click.
        // The Delete key comes this way too, and may be pressed while the timer runs.
        escolheIcone->stop();
        if (!QFile::exists(arquivo) || !Confirma(", apaga a imagem " + numero + " ?")) return;
        ApagaArquivo(arquivo);
        mostra();
    };
    AceitaCliquesSeguidos(botao);
    // The first click starts the timer and a second one within its time clears the picture. With
    // an interval of 400 ms, clicks at 0 and 250 ask to clear, while a single click opens the
    // dialog at 400.
    AoClicar(botao, [=] { escolheIcone->isActive() ? limparBotao() : escolheIcone->start(); });
    AoTeclar(botao, Qt::Key_Delete, limparBotao);
    return botao;
}

void regras::EscolheExecutavel(const TAlvoDaRegra& alvo) {
    const auto escolhe = [edit = static_cast<TEdit*>(alvo.Controle)] {
        const QString programa =
            QFileDialog::getOpenFileName(edit, "Informe a pasta onde sstá o Programa", PastaPrograma());
        if (programa.isEmpty()) return;
        // Reached only when a file was chosen. The edit is filled after the check, so a refused
        // file leaves the previous program in place.
        Exige(QFileInfo(programa).isExecutable(), ", [" + programa + "] não é um programa executável !!!", edit);
        edit->DefineTexto(programa);
    };
    alvo.Controle->setToolTip("Duplo Click para Ver Arquivos");
    AoDuploClique(alvo.Controle, escolhe);
    AoF3(alvo.Controle, escolhe, "pasta");
}

}  // namespace torvic
