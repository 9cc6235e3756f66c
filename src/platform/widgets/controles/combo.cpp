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

/// Lives while the list is open.
class TCombo::TListaAberta : public QObject {
public:
    explicit TListaAberta(TCombo& combo)
        : QObject(&combo), combo_(combo), janela_(combo.view()->window()), antes_(combo.currentText()) {
        // Qt marks the first name when the list lacks what the field holds, and whoever only looked would take it.
        Marca(Escolhido(combo.currentIndex()) ? combo.model()->index(combo.currentIndex(), 0) : QModelIndex());
        if (combo.isEditable()) combo.lineEdit()->selectAll();  // to be typed over
        janela_->installEventFilter(this);
        combo.view()->installEventFilter(this);
    }

    bool eventFilter(QObject* alvo, QEvent* evento) override {
        switch (evento->type()) {
            case QEvent::ShortcutOverride: return Fecha(static_cast<const QKeyEvent&>(*evento));
            case QEvent::KeyPress: return alvo != janela_ && Teclou(static_cast<QKeyEvent&>(*evento));
            case QEvent::InputMethod: {
                // Two keys make the "ã" of SÃO PAULO.
                const QString letra = static_cast<const QInputMethodEvent&>(*evento).commitString();
                if (!letra.isEmpty()) Digitou(letra);
                return !letra.isEmpty();
            }
            case QEvent::MouseButtonPress:
                if (alvo == janela_) Clicou(static_cast<const QMouseEvent&>(*evento));
                return false;
            case QEvent::Hide:
                if (alvo != janela_) return false;
                janela_->removeEventFilter(this);
                combo_.view()->removeEventFilter(this);
                deleteLater();
                return false;
            default: return false;
        }
    }

private:
    /// What was typed over a name leaves Qt's index at it.
    bool Escolhido(int item) const {
        return item >= 0 && item == combo_.currentIndex() && combo_.itemText(item) == combo_.currentText();
    }

    /// Qt closes the list at Esc and Enter before they are pressed.
    bool Fecha(const QKeyEvent& tecla) {
        if (tecla.key() == Qt::Key_Escape) Desiste();
        if (!EhEnter(tecla)) return false;
        alcancado_ = combo_.view()->currentIndex();
        return Segue(tecla);
    }

    bool Teclou(QKeyEvent& tecla) {
        const TTecla letra = TeclaDe(tecla);
        const bool sai = letra.Codigo == Qt::Key_Tab || letra.Codigo == Qt::Key_Backtab;
        if (sai || letra.PassaPelaLista()) return Segue(tecla);
        const QModelIndex marcado = combo_.view()->currentIndex();
        if (letra.Escreve() || letra.Texto == "\b") {
            Digitou(letra.Texto);
        } else {
            static_cast<QObject*>(combo_.view())->event(&tecla);
            if (combo_.view()->currentIndex() != marcado) alcancado_ = combo_.view()->currentIndex();
        }
        return true;
    }

    void Clicou(const QMouseEvent& clique) {
        if (janela_->rect().contains(clique.position().toPoint())) return;
        TCombo& combo = combo_;
        Toma();
        RepassaClique(&combo, clique);
    }

    /// What is chosen may bring a message, which can outlast this.
    void Toma() {
        combo_.hidePopup();
        if (!alcancado_.isValid() || Escolhido(alcancado_.row())) return;
        combo_.setCurrentIndex(alcancado_.row());
        Q_EMIT combo_.activated(alcancado_.row());
    }

    /// Qt would keep the list open, and what is typed for the next field would choose here.
    bool Segue(const QKeyEvent& tecla) {
        TCombo& combo = combo_;
        Toma();
        if (!combo.isActiveWindow()) return true;  // a message came of what was chosen
        // Enter also chooses the name that the field had.
        if (EhEnter(tecla) && combo.window()->focusWidget() == &combo) Protege([&combo] { combo.AoEscolher(); });
        // Of a name in capitals it may still have the Shift: of CENTRO, SANTOS after it, only SANTOS would be stored,
        // as the district.
        const Qt::KeyboardModifiers com = EhEnter(tecla) ? Qt::NoModifier : tecla.modifiers();
        // Choosing the kind of account goes to its list, and a command is obeyed from there.
        const bool comanda = com & (Qt::ControlModifier | Qt::AltModifier);
        QWidget* focado = combo.window()->focusWidget();
        if (!focado || (!comanda && focado != &combo)) return true;
        QKeyEvent adiante(QEvent::KeyPress, tecla.key(), com, tecla.text());
        QCoreApplication::sendEvent(focado, &adiante);
        return true;
    }

    /// What is typed marks the name that it begins. In a list that takes any text it stands in the field, which must
    /// complete it likewise: SANTOS is not SANTOS DUMONT.
    void Digitou(const QString& letra) {
        const QAbstractItemModel& nomes = *combo_.model();
        if (!combo_.isEditable()) {
            const int nome = combo_.Procura(letra, combo_.view()->currentIndex().row());
            if (nome >= 0) Marca(nomes.index(nome, 0));
            return;
        }
        QLineEdit& campo = *combo_.lineEdit();
        letra == "\b" ? campo.backspace() : campo.insert(letra);
        const qsizetype tamanho = campo.text().size();
        QModelIndex achado;
        if (tamanho > 0) achado = nomes.match(nomes.index(0, 0), Qt::DisplayRole, campo.text()).value(0);
        if (QCompleter* completa = combo_.completer(); completa && achado.isValid()) {
            const QString nome = achado.data().toString();
            completa->setCompletionPrefix(nome.left(tamanho));
            if (completa->pathFromIndex(achado) != nome) achado = {};
        }
        Marca(achado);
    }

    void Desiste() {
        if (!combo_.isEditable() || combo_.currentText() == antes_) return;
        combo_.lineEdit()->selectAll();
        combo_.lineEdit()->insert(antes_);
    }

    void Marca(const QModelIndex& nome) {
        alcancado_ = nome;
        combo_.view()->setCurrentIndex(nome);
        // Otherwise Qt has two keys make one letter only while a name is marked.
        if (combo_.isEditable()) combo_.view()->setAttribute(Qt::WA_InputMethodEnabled);
    }

    TCombo& combo_;
    QWidget* const janela_;
    const QString antes_;
    /// What the keyboard has reached. The mouse marks each name that it passes over.
    QPersistentModelIndex alcancado_;
};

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
        escolheu_ = !isEditable();
        // Qt also tells so when the field is left, which may show in capitals what is stored otherwise.
        const QString gravado = Campo() ? Campo()->Texto() : QString();
        const bool mudou = maiusculas_ ? !Iguais(gravado, Texto()) : gravado != Texto();
        if (Pendente() || !Campo() || mudou) Alterou(true);
        if (window()->focusWidget() != this) return;
        // Another name is typed over it, also after a message that came of the choice.
        if (isEditable()) lineEdit()->selectAll();
        Protege([this] { AoEscolher(); });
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
    if (view()->isVisible()) new TListaAberta(*this);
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
    const int codigo = evento->key();
    // Enter belongs to the form: the combo would choose its item again.
    if (SomenteLeitura() || EhEnter(*evento)) return evento->ignore();
    // Whoever meant the arrow for another place sees the list, and the record keeps what it had.
    if (codigo == Qt::Key_F3 || PercorreItens(*evento)) return showPopup();
    const TTecla tecla = TeclaDe(*evento);
    const QScopedValueRollback digitando(digitando_, tecla.Escreve());
    if (isEditable()) return QComboBox::keyPressEvent(evento);
    // Qt would search the list for the tab of Ctrl+Tab, which turns the page.
    if (evento->modifiers() & (Qt::ControlModifier | Qt::AltModifier)) return evento->ignore();
    if (codigo == Qt::Key_Delete) {
        palavra_ = {};
        escolheu_ = false;
        if (count() == 0 || !itemText(0).trimmed().isEmpty()) return;
        setCurrentIndex(0);
        Alterou(true);
    } else if (codigo == Qt::Key_Backspace) {
        escolheu_ = false;
        Procura(tecla.Texto, currentIndex());  // what the wrong letter chose stays until the next one
    } else if (!tecla.Escreve() || (tecla.Texto == " " && !escolheu_ && !palavra_.Continua())) {
        QComboBox::keyPressEvent(evento);
    } else if (!escolheu_) {
        EscolheDigitado(tecla.Texto);
    }
}

/// The first letters of a name, which come together where they could have been the rest of an answer.
void TCombo::inputMethodEvent(QInputMethodEvent* evento) {
    if (isEditable() || SomenteLeitura()) return QComboBox::inputMethodEvent(evento);
    if (escolheu_ || evento->commitString().isEmpty()) return;
    const QScopedValueRollback digitando(digitando_, true);
    EscolheDigitado(evento->commitString());
}

bool TCombo::TPalavra::Continua() const {
    return DesdeALetra.isValid() && DesdeALetra.elapsed() < QApplication::keyboardInputInterval();
}

int TCombo::Procura(const QString& letra, int atual) {
    const bool nova = !palavra_.Continua();
    if (nova) palavra_ = {.Antes = Texto()};
    palavra_.DesdeALetra.start();
    letra == "\b" ? palavra_.Letras.chop(1) : void(palavra_.Letras += letra);
    // The same letter, typed again after a pause, goes on to the next name.
    const int desde = nova ? atual + 1 : std::max(atual, 0);
    const QModelIndex inicio = model()->index(desde < count() ? desde : 0, 0);
    return model()->match(inicio, Qt::DisplayRole, palavra_.Letras).value(0).row();
}

void TCombo::EscolheDigitado(const QString& letra) {
    const int antes = currentIndex(), achado = Procura(letra, antes);
    const QString& letras = palavra_.Letras;
    // A word that the list lacks was meant for another field, and its first letters may have chosen here. But what
    // follows a name typed whole is the next field's, and after three letters it is a name with a mistake in it, unless
    // another word follows it: RODOVIA BR 101 is not RODRIGO.
    constexpr qsizetype PorAcaso = 3;
    const auto primeira = [](const QString& nome) { return NomeParaBusca(nome).section(' ', 0, 0); };
    const bool porAcaso =
        letras.size() <= PorAcaso || (letras.contains(' ') && primeira(letras) != primeira(currentText()));
    const QString ateAqui = letras.chopped(1);
    const bool repete = letras.count(letra) == letras.size();
    const bool inteiro = ateAqui.size() > 1 && findText(ateAqui, Qt::MatchFixedString) >= 0;
    if (achado >= 0) {
        setCurrentIndex(achado);
    } else if (!repete && !inteiro && porAcaso) {
        Exibe(palavra_.Antes);
    }
    if (currentIndex() != antes) Alterou(true);
}

void TCombo::focusInEvent(QFocusEvent* evento) {
    // Also when the list closes, before what was chosen there is told.
    escolheu_ = false;
    if (!digitando_) palavra_ = {};
    QComboBox::focusInEvent(evento);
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
