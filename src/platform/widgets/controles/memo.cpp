/*
 * A multi-line text control that filters what is entered. Text comes in by keystroke, composed
 * letter or paste, and each way checks its characters and raises them to capitals when
 * `maiusculas_` is set. A change then reaches `Alterou`, which puts a bound row in edit, unless
 * `exibindo_` tells that `Exibe` is filling the control. `Exibe` turns CR LF into "\n" on the way
 * in, and `GravaEm` turns it back on the way out.
 */
#include "platform/widgets/controles/memo.h"

#include <QKeyEvent>
#include <QMimeData>

#include "platform/maiusculas.h"
#include "platform/texto.h"
#include "platform/widgets/controles/filtro.h"

namespace torvic {
namespace {

/// An accented letter is composed of two keys, and arrives as text rather than as a key.
class TLetrasCompostas : public QObject {
public:
    TLetrasCompostas(QWidget* memo, bool maiusculas) : QObject(memo), maiusculas_(maiusculas) {
        memo->installEventFilter(this);
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        if (evento->type() != QEvent::InputMethod) return false;
        auto& letras = static_cast<QInputMethodEvent&>(*evento);
        const QString texto = SoGravavel(letras.commitString());
        // The range to replace goes back with the text, or it would fall to zero and the letters
        // it covers would stay. Returning false lets the memo handle the changed event.
        letras.setCommitString(maiusculas_ ? EmMaiusculas(texto) : texto, letras.replacementStart(),
                               letras.replacementLength());
        return false;
    }

private:
    bool maiusculas_;
};

}  // namespace

TMemo::TMemo(const TOpcoesMemo& opcoes) : TControleDeDados(this), maiusculas_(opcoes.Maiusculas) {
    setTabChangesFocus(true);
    new TLetrasCompostas(this, maiusculas_);
    if (opcoes.Monoespacado) {
        setFont(QFont("Liberation Mono", 10));
        setLineWrapMode(NoWrap);
    }
    if (opcoes.Linhas > 0) {
        setFixedHeight(AlturaDe(opcoes.Linhas));
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    }
    DefineSomenteLeitura(opcoes.SomenteLeitura);
    connect(this, &QPlainTextEdit::textChanged, this, [this] {
        if (!exibindo_) Alterou();
    });
}

TMemo::TMemo(TDataset& dados, const QString& campo, const TOpcoesMemo& opcoes) : TMemo(opcoes) {
    Liga(dados, campo);
}

// With a line spacing of 16, four lines give 4 * 16 + 13 = 77 pixels.
int TMemo::AlturaDe(int linhas) const {
    return linhas * fontMetrics().lineSpacing() + 13;
}

QSize TMemo::sizeHint() const {
    return {240, AlturaDe(4)};
}

QSize TMemo::minimumSizeHint() const {
    return {60, AlturaDe(1)};
}

void TMemo::Exibe(const QString& texto) {
    const QString novo = QString(texto).replace("\r\n", "\n");
    if (novo == Texto()) return document()->clearUndoRedoStacks();  // Ctrl+Z takes back nothing that is stored
    const QScopedValueRollback exibindo(exibindo_, true);
    // A save may drop the blank lines at the end, and whoever types on does so there.
    QTextCursor cursor = textCursor();
    // If the memo held "ab" and two line breaks with the cursor at 4, and "ab" comes back, the
    // cursor goes to min(4, 2) = 2. When the old text doesn't begin with the new one, as on
    // another row, it goes to 0.
    const qsizetype lugar = Texto().startsWith(novo) ? std::min<qsizetype>(cursor.position(), novo.size()) : 0;
    setPlainText(novo);
    cursor.setPosition(static_cast<int>(lugar));
    setTextCursor(cursor);
}

void TMemo::GravaEm(TCampo& campo) {
    campo.Digita(ComCrLf(Texto()));
}

void TMemo::Bloqueia(bool somenteLeitura) {
    if (somenteLeitura != isReadOnly()) setReadOnly(somenteLeitura);
}

void TMemo::keyPressEvent(QKeyEvent* evento) {
    if (evento->text().size() == 1 && evento->text()[0].isMark()) return Acentua(evento->text());
    if (ForaDoCp1252(evento->text()) >= 0) return;
    // A new event carries the changed text. Its acceptance is copied back, so that a key the memo
    // ignores still travels on to the parent.
    QKeyEvent tecla(QEvent::KeyPress, evento->key(), evento->modifiers(),
                    maiusculas_ ? EmMaiusculas(evento->text()) : evento->text());
    QPlainTextEdit::keyPressEvent(&tecla);
    evento->setAccepted(tecla.isAccepted());
}

/// An accent that comes after its letter, as a character of its own.
void TMemo::Acentua(const QString& acento) {
    QTextCursor letra = textCursor();
    if (isReadOnly() || letra.hasSelection()) return;
    letra.movePosition(QTextCursor::PreviousCharacter, QTextCursor::KeepAnchor);
    // An "a" with U+0301 composes to one character and replaces the letter; an "x" with it stays
    // two, and the accent is dropped.
    const QString composta = (letra.selectedText() + acento).normalized(QString::NormalizationForm_C);
    if (composta.size() == 1 && ForaDoCp1252(composta) < 0) letra.insertText(composta);
}

void TMemo::insertFromMimeData(const QMimeData* dados) {
    const QString texto = SoGravavel(dados->text());
    insertPlainText(maiusculas_ ? EmMaiusculas(texto) : texto);
}

}  // namespace torvic
