/*
 * Writes a report to disk through the system's file dialog, through a panel in a form, or directly
 * as a PDF with page pictures. The dialog and the panel share the helpers for folder, name,
 * extension and replacement, and both end in Grava, which calls the export function of the chosen
 * format. GravaPdfEImagens asks nothing and returns the paths of the pictures. The panel needs
 * Abre before use, since this sets the format that its file list and saving depend on.
 */
#include "reports/visor/gravacao.h"

#include <QApplication>
#include <QDateTime>
#include <QFileDialog>
#include <QListWidget>
#include <QRegularExpression>

#include "core/avisos.h"
#include "core/mensagem.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/visor/faixa_paginas.h"

namespace torvic {
namespace {

QString PastaInicial(const TFormatoArquivo& formato) {
    const QString pasta = CaminhoPrograma(formato.Pasta);
    // mkpath also succeeds when the folder is already there. If it cannot be created, the program
    // folder is offered instead.
    return QDir().mkpath(pasta) ? pasta : PastaPrograma();
}

// For a text format, "notas" gets the extension and "notas.csv" stays. For PDF, "notas.csv"
// becomes "notas.csv.pdf".
QString ComExtensao(const QString& caminho, const TFormatoArquivo& formato) {
    if (caminho.endsWith(formato.Extensao, Qt::CaseInsensitive)) return caminho;
    // A text may go by another extension, but no reader opens a PDF that does.
    const bool propria =
        QFileInfo(caminho).fileName().contains('.') && QString(formato.Extensao) != FormatoPdf.Extensao;
    return propria ? caminho : caminho + formato.Extensao;
}

/// With the time in it, so that accepting it replaces no earlier file.
QString NomeSugerido(const TDocumento& documento) {
    static const QRegularExpression sinais(R"([^\p{L}\d]+)");
    // Each run of signs becomes one space, which also removes slashes and colons that a file name
    // may not hold: "Vendas: 01/2024 (geral)" gives "Vendas 01 2024 geral". The title is copied
    // first because replace changes the string in place.
    const QString titulo = QString(documento.Titulo).replace(sinais, " ").trimmed().left(60);
    return (titulo.isEmpty() ? "Relatório" : titulo) +
           QDateTime::currentDateTime().toString(" yyyy-MM-dd HH'h'mm'm'ss");
}

bool PodeGravarEm(const QString& caminho) {
    // A new name passes without a question.
    return !QFile::exists(caminho) ||
           Confirma(", o arquivo [" + QFileInfo(caminho).fileName() + "] já existe. Deseja substituí-lo ?");
}

void Grava(const TDocumento& documento, const TFormatoArquivo& formato, const QString& caminho, TIntervalo paginas) {
    const TCursorEspera espera;
    TTrabalhoLongo progresso("Gravando o arquivo");
    formato.Exporta(documento, caminho, {.Paginas = paginas, .Progresso = progresso.Andamento()});
    // Shown only when the export came back without an exception.
    MostraAlerta("Gravado em " + caminho, 5);
}

}  // namespace

bool GravaComDialogo(const TDocumento& documento, const TFormatoArquivo& formato, TIntervalo paginas) {
    QFileDialog dialogo(QApplication::activeWindow(), QString("Gravar Arquivo ") + formato.Nome, PastaInicial(formato),
                        formato.Mascara);
    dialogo.setAcceptMode(QFileDialog::AcceptSave);
    // The dialog completes a name typed without an extension by itself; ComExtensao then handles
    // names with a different one.
    dialogo.setDefaultSuffix(formato.Extensao);
    dialogo.selectFile(NomeSugerido(documento) + formato.Extensao);
    if (!dialogo.exec()) return false;
    const QString digitado = dialogo.selectedFiles().first(), caminho = ComExtensao(digitado, formato);
    // The dialog asked only about the name as it was typed.
    if (caminho != digitado && !PodeGravarEm(caminho)) return false;
    Grava(documento, formato, caminho, paginas);
    return true;
}

QStringList GravaPdfEImagens(const TDocumento& documento, const QString& pasta, const QString& nome, bool numeroNoFim) {
    // Checked before the export, so a refused name leaves no files behind.
    if (!NomeSimples(nome)) throw Erro("Nome de arquivo inválido: " + nome);
    TTrabalhoLongo progresso("Exportando o relatório");
    ExportaPdf(documento, PreparaCaminho(pasta + nome + ".pdf"));
    const auto imagem = [&](int pagina) {
        const QString numero = QString::number(pagina);
        // Page 7 of "pdfrel" is "pdfrel.7.jpg" or "p007pdfrel.jpg"; the zeros keep up to 999 pages
        // in order when sorted by name. The folder is joined without a separator, so it must be
        // empty or end in one.
        return CaminhoPrograma(
            pasta + (numeroNoFim ? nome + '.' + numero : 'p' + numero.rightJustified(3, '0') + nome) + ".jpg");
    };
    return ExportaImagens(documento, imagem, 150, {.Progresso = progresso.Andamento()});
}

TPainelGravar::TPainelGravar(TForm* form, const TDocumento& documento)
    : TPainelFlutuante(form, " Gravar Arquivo"),
      documento_(documento),
      pasta_(new TEdit({.SomenteLeitura = true})),
      gravarDiretorio_(new QListWidget),
      gravarArquivos_(new QListWidget),
      faixa_(new TFaixaPaginas("Faixa de Gravação")),
      FileName(new TEdit) {
    setMinimumWidth(580);
    FileName->setObjectName("FileName");
    pasta_->setFocusPolicy(Qt::NoFocus);
    Monta({{"Local", pasta_},
           Linha({{"Pastas", gravarDiretorio_, 1}, {"Arquivos", gravarArquivos_, 1}}),
           faixa_,
           {"Nome Arquivo :", FileName}});
    Rodape()->Adiciona("&Gravar", "gravar", [this] { BtGravarClick(); });
    Rodape()->Adiciona("Cancela ( Esc )", "saida", [this] { Esconde(); });

    // Does nothing without a selected folder. The entry ".." needs no special case, since VaiPara
    // cleans the path.
    const auto entra = [this] {
        if (const auto* item = gravarDiretorio_->currentItem()) VaiPara(pasta_->text() + '/' + item->text());
    };
    Conecta(gravarDiretorio_, &QListWidget::itemDoubleClicked, entra);
    AoTeclar(gravarDiretorio_, Qt::Key_Return, entra);
    Conecta(gravarArquivos_, &QListWidget::itemDoubleClicked, [this](QListWidgetItem* item) {
        // The extension is taken off when BtGravarClick will add it again: "a.b.pdf" becomes "a.b"
        // and is saved as "a.b.pdf". A double click saves at once, but replacing the file is still
        // confirmed.
        FileName->DefineTexto(sempreExtensao_ ? QFileInfo(item->text()).completeBaseName() : item->text());
        BtGravarClick();
    });
}

void TPainelGravar::Abre(const TFormatoArquivo& formato, const QString& titulo, bool sempreExtensao) {
    // Stored before VaiPara runs, which filters the file list by the mask of this format.
    formato_ = formato;
    sempreExtensao_ = sempreExtensao;
    Titulo()->setText(titulo + formato.Nome);
    FileName->DefineTexto(NomeSugerido(documento_));
    faixa_->Inicia(documento_.TotalPaginas());
    // For a format without ranges the control is only disabled; it was just reset, so Intervalo
    // answers all the pages.
    faixa_->setEnabled(formato.ComFaixa);
    VaiPara(PastaInicial(formato));
    Mostra(FileName);
    FileName->selectAll();
}

void TPainelGravar::VaiPara(const QString& caminho) {
    const QDir pasta(QDir::cleanPath(caminho));
    // An unreadable folder is ignored before anything is cleared, so the panel stays where it was.
    if (!pasta.isReadable()) return;
    pasta_->DefineTexto(pasta.path());
    gravarDiretorio_->clear();
    if (!pasta.isRoot()) new QListWidgetItem(Icone("paracima"), "..", gravarDiretorio_);
    for (const QString& nome : pasta.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        new QListWidgetItem(Icone("pasta"), nome, gravarDiretorio_);
    gravarArquivos_->clear();
    // The mask may hold several patterns with a space between them, such as "*.txt *.csv".
    gravarArquivos_->addItems(pasta.entryList(QString(formato_.Mascara).split(' '), QDir::Files));
}

void TPainelGravar::BtGravarClick() {
    const QString nome = FileName->Texto().trimmed();
    if (nome.isEmpty()) {
        Mensagem({.Texto = ", Define o Nome do Arquivos que será Gravado !!!",
                  .Cor = Cores::Amarelo,
                  .ControleFoco = FileName});
    }
    // A full path typed as the name takes precedence over the folder shown, as filePath returns
    // absolute names unchanged.
    const QString digitado = QDir(pasta_->text()).filePath(nome);
    const QString caminho = sempreExtensao_ ? digitado + formato_.Extensao : ComExtensao(digitado, formato_);
    // The range is checked before the question about replacing, so nobody confirms a replacement
    // that is then refused.
    const TIntervalo paginas = faixa_->Intervalo();
    if (!PodeGravarEm(caminho)) FocoEAborta(FileName);
    Grava(documento_, formato_, caminho, paginas);
    // Hidden only after the file was written; if Grava throws, the panel keeps its name and range
    // for another try.
    Esconde();
}

}  // namespace torvic
