#include "platform/widgets/controles/combo.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QCompleter>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QScopedValueRollback>
#include <QStandardItemModel>
#include <QStylePainter>

#include "platform/maiusculas.h"
#include "platform/texto.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/clique_repassado.h"
#include "platform/widgets/controles/filtro.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {
namespace {

/// The items, which Qt searches for what is typed on the list: OTAVIO G is Otávio Garçom. A name typed whole is meant
/// even if a longer one was reached before its end: BOLETO is not BOLETO BRADESCO.
class TItensDaLista : public QStandardItemModel {
public:
    using QStandardItemModel::QStandardItemModel;

    QModelIndexList match(const QModelIndex& inicio, int papel, const QVariant& procurado, int quantos,
                          Qt::MatchFlags modo) const override {
        if (modo != (Qt::MatchStartsWith | Qt::MatchWrap))
            return QStandardItemModel::match(inicio, papel, procurado, quantos, modo);
        const QString nome = NomeParaBusca(procurado.toString());
        QModelIndexList comeca;
        if (nome.isEmpty()) return comeca;
        for (int i = 0; i < rowCount(); ++i) {
            const QModelIndex item = index((inicio.row() + i) % rowCount(), 0);
            const QString texto = NomeParaBusca(item.data(papel).toString());
            if (nome.size() > 1 && texto == nome) return {item};
            if (comeca.isEmpty() && texto.startsWith(nome)) comeca << item;
        }
        return comeca;
    }
};

bool SoModifica(int tecla) {
    return (tecla >= Qt::Key_Shift && tecla <= Qt::Key_Alt) || tecla == Qt::Key_AltGr;
}

/// Whether what is typed on a list that takes no text of its own still belongs to the word before it.
bool Continua(const QElapsedTimer& desdeALetra) {
    return desdeALetra.isValid() && desdeALetra.elapsed() < QApplication::keyboardInputInterval();
}

/// Qt would go on searching for the letter that a Backspace took back, and find nothing more.
void TiraLetra(QAbstractItemView& lista, QString& letras) {
    letras.chop(1);
    lista.keyboardSearch({});
    if (!letras.isEmpty()) lista.keyboardSearch(letras);
}

/// Lives while the list is open. A click beside it takes the name that the keyboard has reached there, as Enter does,
/// and is for what lies under it. So does Tab, which goes on to the next field, and Enter in a list that an arrow has
/// opened: whoever chooses by the arrows types the next field after one Enter, be it a password.
class TListaAberta : public QObject {
public:
    TListaAberta(TCombo& combo, bool porSeta)
        : QObject(&combo),
          combo_(combo),
          porSeta_(porSeta),
          lista_(combo.view()->window()),
          antes_(combo.currentText()) {
        // Qt marks the first name when the list lacks what the field holds, and whoever only looked would take it.
        Marca(Escolhido(combo.currentIndex()) ? combo.view()->currentIndex() : QModelIndex());
        if (combo.isEditable()) combo.lineEdit()->selectAll();  // to be typed over
        lista_->installEventFilter(this);
        combo.view()->installEventFilter(this);
    }

    bool eventFilter(QObject* alvo, QEvent* evento) override {
        // The mouse marks each name that it passes over.
        if (evento->type() == QEvent::KeyRelease && std::exchange(apertada_, false))
            alcancado_ = combo_.view()->currentIndex();
        // Qt closes the list before the key is pressed.
        if (evento->type() == QEvent::ShortcutOverride) {
            const auto& tecla = static_cast<const QKeyEvent&>(*evento);
            if (tecla.key() == Qt::Key_Escape) Desiste();
            if (EhEnter(tecla) && porSeta_) {
                alcancado_ = combo_.view()->currentIndex();
                return Segue(tecla);
            }
        }
        if (evento->type() == QEvent::KeyPress && alvo != lista_) {
            const auto& tecla = static_cast<const QKeyEvent&>(*evento);
            const TTecla letra{.Codigo = tecla.key(), .Modificadores = tecla.modifiers(), .Texto = tecla.text()};
            if (tecla.key() == Qt::Key_Tab || tecla.key() == Qt::Key_Backtab || letra.Comanda() ||
                letra == Qt::Key_Insert) {
                return Segue(tecla);
            }
            if (EhEnter(tecla) && !combo_.view()->currentIndex().isValid()) {
                combo_.hidePopup();
                return true;
            }
            // The Ctrl of Ctrl+S reaches no name.
            apertada_ |= !SoModifica(letra.Codigo);
            return (letra.Escreve() || letra.Texto == "\b") && Digitou(letra.Texto);
        }
        if (evento->type() == QEvent::InputMethod) {
            // Two keys make the "ã" of SÃO PAULO.
            const QString letra = static_cast<const QInputMethodEvent&>(*evento).commitString();
            apertada_ = true;
            return !letra.isEmpty() && Digitou(letra);
        }
        if (alvo != lista_) return false;
        if (evento->type() == QEvent::Hide) {
            lista_->removeEventFilter(this);
            combo_.view()->removeEventFilter(this);
            deleteLater();
        }
        if (evento->type() != QEvent::MouseButtonPress) return false;
        const auto& clique = static_cast<const QMouseEvent&>(*evento);
        if (lista_->rect().contains(clique.position().toPoint())) return false;
        Toma();
        RepassaClique(&combo_, clique);
        return false;
    }

private:
    static bool EhEnter(const QKeyEvent& tecla) {
        return tecla.key() == Qt::Key_Return || tecla.key() == Qt::Key_Enter;
    }

    /// What was typed over a name leaves Qt's index at it.
    bool Escolhido(int item) const {
        return item >= 0 && item == combo_.currentIndex() && combo_.itemText(item) == combo_.currentText();
    }

    void Toma() {
        porSeta_ = false;  // the choice itself is made by an Enter
        if (!alcancado_.isValid() || Escolhido(alcancado_.row())) return;
        combo_.view()->setCurrentIndex(alcancado_);
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(combo_.view(), &enter);
    }

    /// Qt would keep the list open, and what is typed for the next field would choose here.
    bool Segue(const QKeyEvent& tecla) {
        // Whoever types fast still holds the last letter.
        if (apertada_) alcancado_ = combo_.view()->currentIndex();
        Toma();
        combo_.hidePopup();
        if (!combo_.isActiveWindow()) return true;  // a message came of what was chosen
        // Choosing the kind of account goes to its list, and a command is obeyed from there.
        const bool comanda = tecla.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
        QWidget* focado = combo_.window()->focusWidget();
        if (!focado || (!comanda && focado != &combo_)) return true;
        QKeyEvent adiante(QEvent::KeyPress, tecla.key(), tecla.modifiers(), tecla.text());
        QCoreApplication::sendEvent(focado, &adiante);
        return true;
    }

    /// Returns whether Qt has nothing to search for.
    bool Procura(const QString& letra) {
        if (!Continua(desdeALetra_)) letras_.clear();
        desdeALetra_.start();
        if (letra != "\b")
            letras_ += letra;
        else
            TiraLetra(*combo_.view(), letras_);
        return letra == "\b";
    }

    /// What is typed stands in the field, and the list marks the name that it begins, unless the field would not
    /// complete it either: SANTOS is not SANTOS DUMONT.
    bool Digitou(const QString& letra) {
        if (!combo_.isEditable()) return Procura(letra);
        QLineEdit& campo = *combo_.lineEdit();
        letra == "\b" ? campo.backspace() : campo.insert(letra);
        const qsizetype tamanho = campo.text().size();
        QModelIndex achado;
        if (tamanho > 0)
            achado = combo_.model()->match(combo_.model()->index(0, 0), Qt::DisplayRole, campo.text()).value(0);
        if (QCompleter* completa = combo_.completer(); completa && achado.isValid()) {
            const QString nome = achado.data().toString();
            completa->setCompletionPrefix(nome.left(tamanho));
            if (completa->pathFromIndex(achado) != nome) achado = {};
        }
        Marca(achado);
        return true;
    }

    void Desiste() {
        if (!combo_.isEditable() || combo_.currentText() == antes_) return;
        combo_.lineEdit()->selectAll();
        combo_.lineEdit()->insert(antes_);
    }

    void Marca(const QModelIndex& nome) {
        combo_.view()->setCurrentIndex(nome);
        // Otherwise Qt has two keys make one letter only while a name is marked.
        if (combo_.isEditable()) combo_.view()->setAttribute(Qt::WA_InputMethodEnabled);
    }

    TCombo& combo_;
    bool porSeta_;
    QWidget* const lista_;
    const QString antes_;
    QPersistentModelIndex alcancado_;
    QString letras_;
    QElapsedTimer desdeALetra_;
    bool apertada_ = false;
};

/// An item of the list may be typed whole, since it may stand for a shorter value.
void LimitaAoCampo(const TCombo& combo) {
    const TCampo* campo = combo.Campo();
    QLineEdit& edit = *combo.lineEdit();
    QString texto = edit.text();
    if (!campo || campo->Tipo() != TTipoValor::Texto || combo.findText(texto, Qt::MatchStartsWith) >= 0) return;
    const qsizetype depoisDoCursor = texto.size() - edit.cursorPosition();
    CortaExcesso(texto, depoisDoCursor, campo->Tamanho());
    if (texto == edit.text()) return;
    edit.setText(texto);
    edit.setCursorPosition(static_cast<int>(texto.size() - depoisDoCursor));
}

}  // namespace

TCombo::TCombo(const TOpcoesCombo& opcoes) : TControleDeDados(this), maiusculas_(opcoes.Maiusculas) {
    setModel(new TItensDaLista(this));
    setToolTip(opcoes.Dica);
    setMaxVisibleItems(16);
    setFocusPolicy(Qt::StrongFocus);
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(6);
    if (opcoes.Largura > 0) DefineLargura(this, opcoes.Largura);
    if (opcoes.Editavel) {
        setEditable(true);
        setInsertPolicy(NoInsert);
        setValidator(new TFiltroDeTexto(this, [this](QString& texto, int) {
            EmUmaLinha(texto);
            if (maiusculas_) texto = EmMaiusculas(texto);
        }));
        connect(lineEdit(), &QLineEdit::textEdited, this, [this] {
            LimitaAoCampo(*this);
            Alterou();
        });
    }
    DefineItens(opcoes.Itens, opcoes.Valores);
    connect(this, &QComboBox::activated, this, [this] {
        escolheu_ = !teclando_ && !isEditable();
        foraDaLista_.clear();
        if (Pendente() || !Campo() || Campo()->Texto() != Texto()) Alterou(true);
        // Another name is typed over it, also after a message that came of the choice.
        if (isEditable() && window()->focusWidget() == this) lineEdit()->selectAll();
    });
}

TCombo::TCombo(TDataset& dados, const QString& campo, const TOpcoesCombo& opcoes) : TCombo(opcoes) {
    Liga(dados, campo);
}

QString TCombo::ValorDoItem(int indice) const {
    const QVariant valor = itemData(indice);
    return valor.isValid() ? valor.toString() : itemText(indice);
}

QString TCombo::Texto() const {
    if (!isEditable()) return currentIndex() < 0 ? foraDaLista_ : ValorDoItem(currentIndex());
    const int indice = findText(currentText());
    return indice < 0 ? currentText() : ValorDoItem(indice);
}

void TCombo::DefineItens(const QStringList& itens, const QStringList& valores) {
    const QString texto = Texto();
    const bool selecionado =
        isEditable() && lineEdit()->hasSelectedText() && lineEdit()->selectedText() == currentText();
    clear();
    addItems(itens);
    for (int i = 0; i < valores.size(); ++i) setItemData(i, valores[i]);
    Exibe(texto);
    // A list that is read again on entering the field leaves its text to be typed over.
    if (selecionado) lineEdit()->selectAll();
}

QStringList TCombo::Itens() const {
    QStringList itens;
    for (int i = 0; i < count(); ++i) itens << itemText(i);
    return itens;
}

void TCombo::Exibe(const QString& texto) {
    int indice = 0;
    while (indice < count() && !Iguais(ValorDoItem(indice).trimmed(), texto.trimmed())) ++indice;
    const bool achou = indice < count();
    setCurrentIndex(achou ? indice : -1);
    foraDaLista_ = achou || !Dataset() ? QString() : texto;
    if (isEditable()) {
        setEditText(achou && itemData(indice).isValid() ? itemText(indice) : texto);
        // A name that is too long for its place is read from its start.
        if (window()->focusWidget() != this) lineEdit()->setCursorPosition(0);
    }
    update();
}

void TCombo::Bloqueia(bool somenteLeitura) {
    if (property("readOnly").toBool() == somenteLeitura) return;
    setProperty("readOnly", somenteLeitura);
    if (isEditable()) lineEdit()->setReadOnly(somenteLeitura);
    QEvent mudanca(QEvent::ReadOnlyChange);
    QCoreApplication::sendEvent(this, &mudanca);
}

void TCombo::showPopup() {
    if (SomenteLeitura()) return;
    view()->setMinimumWidth(std::min(view()->sizeHintForColumn(0) + 24, 600));
    QComboBox::showPopup();
    if (view()->isVisible()) new TListaAberta(*this, porSeta_);
}

bool TCombo::PercorreItens(const QKeyEvent& tecla) const {
    switch (tecla.key()) {
        case Qt::Key_Up:
        case Qt::Key_Down:
        case Qt::Key_PageUp:
        case Qt::Key_PageDown: return true;
        case Qt::Key_Home:
        case Qt::Key_End: return !isEditable();
        default: return false;
    }
}

void TCombo::keyPressEvent(QKeyEvent* evento) {
    // Enter belongs to the form: the combo would choose its item again.
    if (SomenteLeitura() || evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter) return evento->ignore();
    if (evento->key() == Qt::Key_Delete && !isEditable() && count() > 0 && itemText(0).trimmed().isEmpty()) {
        setCurrentIndex(0);
        return Alterou(true);
    }
    if (evento->key() == Qt::Key_Backspace && !isEditable() && Continua(palavra_.DesdeALetra))
        return TiraLetra(*view(), palavra_.Letras);
    // Whoever meant the arrow for another place sees the list, and the record keeps what it had.
    if (PercorreItens(*evento)) {
        const QScopedValueRollback porSeta(porSeta_, !(evento->modifiers() & Qt::AltModifier));
        return showPopup();
    }
    const TTecla tecla{.Modificadores = evento->modifiers(), .Texto = evento->text()};
    // Qt would search the list for the tab of Ctrl+Tab, which turns the page.
    if (!isEditable() && evento->modifiers() & Qt::ControlModifier && !tecla.Escreve()) return evento->ignore();
    if (!tecla.Escreve()) escolheu_ = false;
    if (escolheu_) return;
    const QScopedValueRollback teclando(teclando_, true), digitando(digitando_, tecla.Escreve());
    !isEditable() && tecla.Escreve() ? ProcuraNome(*evento) : QComboBox::keyPressEvent(evento);
}

void TCombo::ProcuraNome(QKeyEvent& letra) {
    const QString texto = letra.text();
    QElapsedTimer& pausa = palavra_.DesdeALetra;
    const bool continua = Continua(pausa);
    continua || texto != " " ? pausa.start() : pausa.invalidate();
    if (!continua) palavra_.Letras.clear(), palavra_.Antes = Texto();
    const QString ateAqui = palavra_.Letras;
    palavra_.Letras += texto;

    // At the blank of "BRADESCO 1" Qt would open the list. Enter then only closed it, and what was meant for the next
    // field chose another account here.
    const int codigo = continua && texto == " " ? int(Qt::Key_unknown) : letra.key();
    QKeyEvent procurada(QEvent::KeyPress, codigo, letra.modifiers(), texto);
    QComboBox::keyPressEvent(&procurada);

    // What follows a name typed whole is the next field's. After three letters it is a name with a mistake in it.
    constexpr qsizetype PorAcaso = 3;
    const bool repete = ateAqui.count(texto) == ateAqui.size();
    const bool inteiro = ateAqui.size() > 1 && findText(ateAqui, Qt::MatchFixedString) >= 0;
    if (repete || inteiro || palavra_.Letras.size() > PorAcaso || Texto() == palavra_.Antes ||
        findText(palavra_.Letras, Qt::MatchStartsWith | Qt::MatchWrap) >= 0)
        return;
    Exibe(palavra_.Antes);
    Alterou(true);
}

void TCombo::focusOutEvent(QFocusEvent* evento) {
    escolheu_ = false;
    QComboBox::focusOutEvent(evento);
}

void TCombo::wheelEvent(QWheelEvent* evento) {
    evento->ignore();  // scrolling a page must not change the values on it
}

void TCombo::paintEvent(QPaintEvent*) {
    QStyleOptionComboBox opcao;
    initStyleOption(&opcao);
    if (currentIndex() < 0) opcao.currentText = foraDaLista_;
    QStylePainter pintor(this);
    pintor.setPen(palette().color(QPalette::Text));
    pintor.drawComplexControl(QStyle::CC_ComboBox, opcao);
    pintor.drawControl(QStyle::CE_ComboBoxLabel, opcao);
}

}  // namespace torvic
