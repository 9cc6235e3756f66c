/*
 * Shows a Markdown guide in a text browser, with a toolbar to jump to the start, go back and
 * search. The constructor loads the text, then walks its blocks to name the headings as anchors
 * and scale the pictures, and frames the tables last. Links and callers alike go through VaiPara,
 * which leaves the old scroll position on a stack that Volta pops. A search moves the text cursor
 * and leaves that stack alone.
 */
#include "app/guia/janela_guia.h"

#include <QScrollBar>
#include <QTextBlock>
#include <QTextTable>

#include "core/mensagem.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/controles/escolha_imagem.h"

namespace torvic {
namespace {

// A page 900 wide with a margin of 28 on both sides leaves 844, so a picture of this width fits
// beside the scroll bar.
constexpr int LarguraDaFigura = 760;

/// As the guide's own links name a heading: small letters and digits, with hyphens for blanks.
QString Ancora(const QString& titulo) {
    // Other signs are dropped: "Contas (a pagar)" gives "contas-a-pagar", and "A / B" gives
    // "a--b". A finished anchor comes out unchanged, so VaiPara may pass a heading or a link's
    // fragment.
    QString ancora;
    for (const QChar letra : titulo.toLower()) {
        if (letra.isLetterOrNumber() || letra == '-') ancora += letra;
        if (letra == ' ') ancora += '-';
    }
    return ancora;
}

}  // namespace

TJanelaGuia::TJanelaGuia()
    : TForm("Guia do Torvic Cobrança", "Guia"),
      Pagina(new QTextBrowser),
      busca_(new TEdit({.Largura = 24, .Dica = "Palavra a procurar no guia (Ctrl + F)"})) {
    Barra()->Adiciona(
        "S&umário", "tabela", [this] { VaiPara({}); }, "Começo do guia");
    Barra()->Adiciona(
        "&Voltar", "paraesquerda", [this] { Volta(); }, "Voltar de onde um link levou");
    Barra()->Separa();
    Barra()->Adiciona(busca_);
    Barra()->Adiciona(
        "&Procurar", "busca", [this] { Procura(); }, "Procurar adiante (Enter)");
    Barra()->ADireita();
    Barra()->Adiciona(
        "Saída", "saida", [this] { close(); }, "Saída (Esc)");
    Corpo()->setContentsMargins({});
    Corpo()->addWidget(Pagina);

    Pagina->setFrameShape(QFrame::NoFrame);
    DefineCor(Pagina, Cores::Branco);
    Pagina->setOpenLinks(false);
    // Fragments must arrive decoded: from "sa%C3%ADda" Ancora would make "sac3adda", which matches
    // no heading "Saída". A link without a fragment leads to the beginning.
    Conecta(Pagina, &QTextBrowser::anchorClicked,
            [this](const QUrl& link) { VaiPara(link.fragment(QUrl::FullyDecoded)); });
    Pagina->setMarkdown(LeArquivo(":/guia/guia.md"));
    Pagina->document()->setDocumentMargin(28);
    for (QTextBlock bloco = Pagina->document()->begin(); bloco.isValid(); bloco = bloco.next()) Formata(bloco);
    for (QTextFrame* quadro : Pagina->document()->rootFrame()->childFrames()) {
        if (auto* tabela = qobject_cast<QTextTable*>(quadro)) Formata(*tabela);
    }
    Atalho(Qt::CTRL | Qt::Key_F, [this] { Foco(busca_); });
    DefineTamanho(900, 680);
    Pagina->setFocus();
}

/// Headings become the places that links lead to, and pictures fit the page.
void TJanelaGuia::Formata(const QTextBlock& bloco) {
    QTextCursor cursor(bloco);
    if (const int nivel = bloco.blockFormat().headingLevel()) {
        QTextBlockFormat espacos;
        espacos.setTopMargin(nivel > 2 ? 18 : 28);
        espacos.setBottomMargin(6);
        cursor.mergeBlockFormat(espacos);
        // The format goes to the selection, so the cursor must span the heading's text. Merging
        // keeps whatever else the Markdown gave it.
        cursor.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor);
        QTextCharFormat titulo;
        titulo.setForeground(Cores::Solida);
        titulo.setAnchor(true);
        titulo.setAnchorNames({Ancora(bloco.text())});
        return cursor.mergeCharFormat(titulo);
    }
    for (auto trecho = bloco.begin(); !trecho.atEnd(); ++trecho) {
        const QTextImageFormat figura = trecho.fragment().charFormat().toImageFormat();
        if (!figura.isValid()) continue;
        // Stored under the name the text uses, the scaled picture is found in the document itself.
        // The height follows the width: 1520 by 800 becomes 760 by 400, and a narrower picture is
        // enlarged.
        Pagina->document()->addResource(
            QTextDocument::ImageResource, figura.name(),
            LeImagem(":/guia/" + figura.name()).scaledToWidth(LarguraDaFigura, Qt::SmoothTransformation));
    }
}

void TJanelaGuia::Formata(QTextTable& tabela) {
    // Changing a copy of the present format keeps what is not set here, such as the number of
    // columns.
    QTextTableFormat formato = tabela.format();
    formato.setBorder(1);
    formato.setBorderStyle(QTextFrameFormat::BorderStyle_Solid);
    formato.setBorderBrush(Cores::Borda);
    formato.setBorderCollapse(true);
    formato.setCellPadding(5);
    formato.setCellSpacing(0);
    tabela.setFormat(formato);
}

void TJanelaGuia::VaiPara(const QString& secao) {
    QScrollBar& rolagem = *Pagina->verticalScrollBar();
    voltas_.push_back(rolagem.value());
    // Going to the top first means that a heading the guide lacks shows its beginning, and not the
    // place the reader was at.
    rolagem.setValue(0);
    if (secao.isEmpty()) return;
    Pagina->scrollToAnchor(Ancora(secao));
    rolagem.setValue(rolagem.value() - Margem);
}

void TJanelaGuia::Volta() {
    // Jumps made at 0 and then at 400 leave both on the stack, and going back gives 400, then 0.
    // With nothing left the page stays put.
    if (voltas_.empty()) return;
    Pagina->verticalScrollBar()->setValue(voltas_.back());
    voltas_.pop_back();
}

bool TJanelaGuia::Teclou(const TTecla& tecla) {
    if (tecla != Qt::Key_Return || tecla.Controle != busca_) return false;
    Procura();
    return true;
}

/// From the last find on, and round from the beginning.
void TJanelaGuia::Procura() {
    const QString palavra = busca_->Texto().trimmed();
    if (palavra.isEmpty()) return Foco(busca_);
    if (Pagina->find(palavra)) return;
    // A failed find leaves the cursor in place, so this is still where the search began. It is put
    // back if the second try, from the start, fails too.
    const QTextCursor anterior = Pagina->textCursor();
    Pagina->moveCursor(QTextCursor::Start);
    if (Pagina->find(palavra)) return;
    Pagina->setTextCursor(anterior);
    Recusa(", \"" + palavra + "\" não está no guia.", busca_);
}

}  // namespace torvic
