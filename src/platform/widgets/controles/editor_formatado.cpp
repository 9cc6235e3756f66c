/*
 * Shows one formatted text in a QTextEdit and gives it back in the form it came in until the user
 * changes it. Exibe loads a text and keeps it in original_; the first edit empties original_, and
 * from then on Texto builds HTML from the document. GravaEm stores that HTML and makes it the new
 * original_. Commands, keys and pasted pictures pass through a few methods that refuse a read-only
 * editor, and AoMudarEstado tells listeners when the format at the cursor may differ.
 */
#include "platform/widgets/controles/editor_formatado.h"

#include <QColorDialog>
#include <QFontDialog>
#include <QKeyEvent>
#include <QMimeData>
#include <QTextDocumentFragment>

#include "platform/formatado/documento.h"
#include "platform/formatado/figura.h"
#include "platform/widgets/controles/escolha_imagem.h"

namespace torvic {

TEditorFormatado::TEditorFormatado() : TControleDeDados(this), documento_(new TTextoFormatado(this)) {
    setFont(documento_->defaultFont());
    setDocument(documento_);
    setTabChangesFocus(true);
    connect(this, &QTextEdit::textChanged, this, [this] {
        // Loading a document fires textChanged as well. Without this flag, merely showing a row
        // would count as an edit and lose original_.
        if (exibindo_) return;
        original_.reset();
        Alterou();
    });
    Conecta(this, &QTextEdit::currentCharFormatChanged, [this] { AoMudarEstado(); });
    Conecta(this, &QTextEdit::cursorPositionChanged, [this] { AoMudarEstado(); });
}

TEditorFormatado::TEditorFormatado(TDataset& dados, const QString& campo) : TEditorFormatado() {
    Liga(dados, campo);
}

QString TEditorFormatado::Texto() const {
    // An RTF or plain text that nobody touched goes back unconverted. One without content goes
    // through Html() even when it is unchanged.
    return original_ && !documento_->Vazio() ? *original_ : documento_->Html();
}

void TEditorFormatado::Exibe(const QString& texto) {
    // An edit has emptied original_, so after one even the text that stood there before is loaded
    // again.
    if (texto == original_) return documento_->clearUndoRedoStacks();  // Ctrl+Z takes back nothing that is stored
    const QScopedValueRollback exibindo(exibindo_, true);
    original_ = texto;
    documento_->Le(texto);
    setTextCursor(QTextCursor(documento_));
    AoMudarEstado();
}

void TEditorFormatado::GravaEm(TCampo& campo) {
    // Read once, so that the field and original_ hold the same string. When the stored text is
    // shown again, Exibe then finds it in place and does not reload it, which would send the
    // cursor back to the start.
    const QString texto = Texto();
    campo = texto;
    original_ = texto;
}

void TEditorFormatado::Bloqueia(bool somenteLeitura) {
    if (somenteLeitura == isReadOnly()) return;
    setReadOnly(somenteLeitura);
    AoMudarEstado();
}

void TEditorFormatado::Formata(const QTextCharFormat& formato) {
    if (!isReadOnly()) mergeCurrentCharFormat(formato);
    AoMudarEstado();
}

void TEditorFormatado::AplicaFonte(const QFont& fonte, const QColor& cor) {
    QTextCharFormat formato;
    formato.setFontFamilies({fonte.family()});
    // A font sized in pixels has a point size of -1; the text then keeps the size it has, as the
    // merge touches only the properties that are set.
    if (fonte.pointSizeF() > 0) formato.setFontPointSize(fonte.pointSizeF());
    formato.setFontWeight(fonte.weight());
    formato.setFontItalic(fonte.italic());
    formato.setFontUnderline(fonte.underline());
    if (cor.isValid()) formato.setForeground(cor);
    Formata(formato);
}

void TEditorFormatado::Alinha(Qt::Alignment alinhamento) {
    if (!isReadOnly()) setAlignment(alinhamento);
    AoMudarEstado();
}

void TEditorFormatado::InsereImagem(const QImage& imagem) {
    // A QTextCursor edits the document even when the widget is read-only, hence the test here.
    if (!isReadOnly() && !imagem.isNull()) textCursor().insertImage(FiguraEmbutida(imagem));
}

bool TEditorFormatado::EscolheFonte() {
    if (isReadOnly()) return false;
    bool escolheu = false;
    const QFont fonte = QFontDialog::getFont(&escolheu, currentFont(), this, "Fonte");
    if (escolheu) AplicaFonte(fonte);
    return escolheu;
}

bool TEditorFormatado::EscolheCor() {
    // An invalid colour stands both for a read-only editor and for a dialog that was cancelled.
    const QColor cor = isReadOnly() ? QColor() : QColorDialog::getColor(textColor(), this, "Cor do texto");
    if (!cor.isValid()) return false;
    QTextCharFormat formato;
    formato.setForeground(cor);
    Formata(formato);
    return true;
}

bool TEditorFormatado::EscolheImagem() {
    const QImage imagem = isReadOnly() ? QImage() : PedeImagem(this);
    InsereImagem(imagem);
    return !imagem.isNull();
}

void TEditorFormatado::keyPressEvent(QKeyEvent* evento) {
    QTextCharFormat formato;
    if (evento->matches(QKeySequence::Bold))
        formato.setFontWeight(currentFont().bold() ? QFont::Normal : QFont::Bold);
    else if (evento->matches(QKeySequence::Italic))
        formato.setFontItalic(!fontItalic());
    else if (evento->matches(QKeySequence::Underline))
        formato.setFontUnderline(!fontUnderline());
    else
        return QTextEdit::keyPressEvent(evento);
    Protege([&] { Formata(formato); });
}

bool TEditorFormatado::canInsertFromMimeData(const QMimeData* dados) const {
    return dados->hasHtml() || dados->hasImage() || dados->hasText();
}

void TEditorFormatado::insertFromMimeData(const QMimeData* dados) {
    if (isReadOnly()) return;
    TTextoFormatado colado;
    if (dados->hasHtml()) colado.LeHtml(dados->html());
    // Formatted text comes first, then a picture, then plain words. HTML that leaves nothing in
    // the document falls through to the other two.
    if (!colado.Vazio())
        textCursor().insertFragment(QTextDocumentFragment(&colado));
    else if (dados->hasImage())
        Protege([&] { InsereImagem(dados->imageData().value<QImage>()); });
    else
        insertPlainText(dados->text());
    ensureCursorVisible();
}

}  // namespace torvic
