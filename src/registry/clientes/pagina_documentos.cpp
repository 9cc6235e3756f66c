/*
 * Lists, opens, sends and removes the documents of the client on show. Acompanha only notes the
 * client and clears the names of the last one; Lista is what fills the list from the server. It
 * runs on turning to the page, on the button and after a document is sent or removed, so the names
 * shown follow what the server has.
 */
#include "registry/clientes/pagina_documentos.h"

#include <QFileDialog>

#include "common/chaves/direitos.h"
#include "core/mensagem.h"
#include "platform/quantos.h"
#include "platform/system/processo.h"
#include "platform/widgets/form.h"
#include "registry/clientes/documentos.h"

namespace torvic {

TPaginaDocumentos::TPaginaDocumentos(const TDataset& ficha, QTabWidget* paginas) : ficha_(ficha), nota_(Nota()) {
    arquivos_->setObjectName("documentos");
    AoDuploClique(arquivos_, [this] { AbrirClick(); });
    QPushButton* listar = Botao("&Listar", "refresh", [this] { Lista(); });
    QPushButton* abrir = Botao("A&brir", "preview", [this] { AbrirClick(); });
    QPushButton* enviar = Botao("E&nviar", "upload", [this] { EnviarClick(); });
    QPushButton* remover = Botao("&Remover", "excluir", [this] { RemoverClick(); });
    for (QPushButton* botao : {listar, abrir, enviar, remover}) botao->setFocusPolicy(Qt::NoFocus);
    // Listing and opening stay open to whoever has the page; changing the folder needs the right
    // to alter clients.
    for (QPushButton* botao : {enviar, remover}) PermiteBotao(botao, TemDireito("AeiAlterarCliente"));
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Encaixa(this, Coluna({{arquivos_, 1}, nota_, Fila({listar, abrir, enviar, remover})}));

    connect(paginas, &QTabWidget::currentChanged, this, [this] {
        // The signal comes for whichever page is turned to, so the visibility test leaves the
        // server alone for the others.
        Depois(this, [this] {
            if (isVisible() && isEnabled()) Lista();
        });
    });
}

void TPaginaDocumentos::Acompanha() {
    setEnabled(!ficha_.Vazio() && !ficha_.EmEdicao());
    const qint64 cliente = ficha_["id_cliente"].Inteiro();
    // Stores the new id and compares the old one: from 12 to 13 the list is cleared, while saving
    // 12 leaves its list as it was.
    if (std::exchange(cliente_, cliente) == cliente) return;
    arquivos_->clear();
    nota_->setText("Clique em Listar para ver os documentos deste cliente");
}

void TPaginaDocumentos::Lista() {
    // Asked before the list is cleared, so a failure leaves the names already on show.
    const QStringList nomes = ListaDocumentos(cliente_);
    arquivos_->clear();
    arquivos_->addItems(nomes);
    // In an empty list this selects nothing, and Escolhido then refuses.
    arquivos_->setCurrentRow(0);
    nota_->setText(nomes.isEmpty() ? "Nenhum documento" : Quantos(nomes.size(), "documento", "documentos"));
}

QString TPaginaDocumentos::Escolhido() const {
    Exige(arquivos_->currentItem(), ", escolha um documento da lista !!!");
    return arquivos_->currentItem()->text();
}

void TPaginaDocumentos::EnviarClick() {
    const QString arquivo = QFileDialog::getOpenFileName(this, "Documento do cliente");
    if (arquivo.isEmpty()) return;
    const QString nome = QFileInfo(arquivo).fileName();
    // The server is asked again, as the list on show may be old or not yet read. Case counts here:
    // "RG.pdf" does not match "rg.pdf".
    if (ListaDocumentos(cliente_).contains(nome) && !Confirma(", o documento [" + nome + "] já existe. Substitui ?"))
        return;
    EnviaDocumento(cliente_, arquivo);
    Lista();
}

void TPaginaDocumentos::AbrirClick() {
    // What opens is a local copy, so nothing done in that program reaches the server.
    const QString copia = RecebeDocumento(cliente_, Escolhido());
    Exige(AbreArquivoNoDesktop(copia), ", não há programa instalado que abra o arquivo " + copia);
}

void TPaginaDocumentos::RemoverClick() {
    const QString nome = Escolhido();
    if (!Confirma(", remove o documento [" + nome + "] ?")) return;
    RemoveDocumento(cliente_, nome);
    Lista();
}

}  // namespace torvic
