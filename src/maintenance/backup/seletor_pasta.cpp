#include "maintenance/backup/seletor_pasta.h"

#include <QFileDialog>
#include <QHeaderView>
#include <QStorageInfo>

#include "core/janelas/telas.h"
#include "core/mensagem.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/icone_de_lista.h"

namespace torvic {
namespace {

constexpr auto PastaDeCima = "..";

/// The places to start from. Its list is made when it drops, so that a drive plugged in meanwhile is there.
class TComboUnidades : public TCombo {
public:
    TComboUnidades() { Lista(); }

    void showPopup() override {
        Lista();
        TCombo::showPopup();
    }

private:
    void Lista() {
        QStringList nomes = {"Backups do programa", "Pasta pessoal", "Computador"};
        QStringList pastas = {CaminhoPrograma("backup"), QDir::homePath(), QDir::rootPath()};
        for (const QStorageInfo& volume : QStorageInfo::mountedVolumes()) {
            const QString raiz = volume.rootPath();
            if (!raiz.startsWith("/media/") && !raiz.startsWith("/run/media/") && !raiz.startsWith("/mnt")) continue;
            nomes << volume.displayName() + " (" + locale().formattedDataSize(volume.bytesAvailable()) + " livres)";
            pastas << raiz;
        }
        DefineItens(nomes, pastas);
    }
};

bool Legivel(const QString& pasta) {
    return !pasta.isEmpty() && QFileInfo(pasta).isDir() && QFileInfo(pasta).isReadable();
}

}  // namespace

TSeletorPasta::TSeletorPasta()
    : Drive(new TComboUnidades),
      Diretorio(new QListWidget),
      ListaArquivo(new QTreeWidget),
      NomeDiretorio(new QLineEdit) {
    Drive->DefineTexto(CaminhoPrograma("backup"));
    NomeDiretorio->setReadOnly(true);
    NomeDiretorio->setFocusPolicy(Qt::NoFocus);
    DefineCor(NomeDiretorio, Cores::SomenteLeitura);
    Diretorio->setToolTip("Duplo Click para Abrir a Pasta");
    ListaArquivo->setObjectName("ListaArquivo");
    ListaArquivo->setHeaderLabels({"Nome", "Data", "Tamanho"});
    ListaArquivo->header()->setDefaultAlignment(Qt::AlignCenter);
    DefineFonte(ListaArquivo->header(), true, 9);
    ListaArquivo->setRootIsDecorated(false);
    ListaArquivo->setUniformRowHeights(true);
    ListaArquivo->header()->setStretchLastSection(false);
    ListaArquivo->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    ListaArquivo->header()->setSectionResizeMode(0, QHeaderView::Stretch);

    QPushButton* procurar = Botao(
        "&Procurar...", "pasta", [this] { ProcurarClick(); }, "Escolher ou criar uma pasta");
    Encaixa(this, Coluna({Linha({{"Unidade", Drive}, procurar}),
                          {"Pasta escolhida", NomeDiretorio},
                          {"Pastas", Diretorio, 2},
                          {"Arquivos da pasta", ListaArquivo, 3}}));

    Drive->AoAlterar += [this] { DriveChange(); };
    AoDuploClique(Diretorio, [this] { DiretorioDuploClique(); });
    AoTeclar(Diretorio, Qt::Key_Return, [this] { DiretorioDuploClique(); });
    AoDuploClique(ListaArquivo, [this] { ListaArquivosZip(); });
}

void TSeletorPasta::Abre(const QString& pasta) {
    const TCursorEspera espera;
    pasta_ = Legivel(pasta) ? QDir::cleanPath(pasta) : QString();
    NomeDiretorio->setText(pasta_);
    ListaPastas();
    ListaArquivosZip();
    AoMudar();
}

void TSeletorPasta::DriveChange() {
    if (!Legivel(Drive->Texto())) {
        Adverte(", Eu não Consegui perceber o Disco no Drive ( " + Drive->Texto() +
                " ), Verifique por Favor se existe Disco na Unidade escolhida, se existe "
                "um disco nesta unidade provavelmente está com defeito ou não formatado.");
        Drive->DefineTexto(CaminhoPrograma("backup"));
    }
    Abre(Drive->Texto());
}

void TSeletorPasta::DiretorioDuploClique() {
    if (const QListWidgetItem* item = Diretorio->currentItem()) Abre(pasta_ + '/' + item->text());
}

void TSeletorPasta::ProcurarClick() {
    const QString pasta = QFileDialog::getExistingDirectory(this, "Pasta do backup", pasta_);
    if (!pasta.isEmpty()) Abre(pasta);
}

void TSeletorPasta::ListaPastas() {
    Diretorio->clear();
    if (pasta_.isEmpty()) return;
    const QDir pasta(pasta_);
    if (!pasta.isRoot()) new QListWidgetItem(IconeDeLista("paracima"), PastaDeCima, Diretorio);
    const QIcon icone = IconeDeLista("pasta");
    for (const QString& nome : pasta.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::Readable))
        new QListWidgetItem(icone, nome, Diretorio);
    Diretorio->setCurrentRow(0);
}

void TSeletorPasta::ListaArquivosZip() {
    ListaArquivo->clear();
    if (pasta_.isEmpty()) return;
    for (const QFileInfo& arquivo : QDir(pasta_).entryInfoList({"*.zip"}, QDir::Files)) {
        auto* linha = new QTreeWidgetItem(ListaArquivo,
                                          {arquivo.fileName(), arquivo.lastModified().toString("dd/MM/yyyy hh:mm:ss"),
                                           FormataReal(MascaraMoeda, arquivo.size() / 1024.0) + " Kb"});
        linha->setTextAlignment(2, Qt::AlignRight | Qt::AlignVCenter);
    }
}

}  // namespace torvic
