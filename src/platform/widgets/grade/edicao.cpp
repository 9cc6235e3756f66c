// Moving about the grid and editing its cells.

#include <QClipboard>
#include <QGuiApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QScrollBar>

#include "platform/texto.h"
#include "platform/widgets/controles/combo.h"
#include "platform/widgets/controles/edit.h"
#include "platform/widgets/form.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

TControleDeDados& VinculoDe(QWidget* editor) {
    return dynamic_cast<TControleDeDados&>(*editor);
}

/// In a cell the arrows leave the row, as they do from a text. Alt and an arrow open the list.
class TListaDaCelula : public TCombo {
public:
    TListaDaCelula() : TCombo({.Editavel = true}) {}

protected:
    void keyPressEvent(QKeyEvent* evento) override {
        const bool sai = PercorreItens(*evento) && !(evento->modifiers() & Qt::AltModifier);
        sai ? evento->ignore() : TCombo::keyPressEvent(evento);
    }
};

}  // namespace

bool TGrade::Editavel() const {
    return !SomenteLeitura && !LinhaInteira && dados_ && dados_->Aberto() && !dados_->SomenteLeitura;
}

bool TGrade::CelulaEditavel() const {
    const TCampo* campo = CampoAtual();
    if (!Editavel() || !campo || !campo->Editavel() || !(dados_->AutoEdita || dados_->EmEdicao())) return false;
    // One line is no place to edit several.
    return campo->Tipo() != TTipoValor::Blob && !campo->Texto().contains('\n');
}

QRect TGrade::AreaDaCelula() const {
    return visualRect(model()->index(dados_->Posicao(), coluna_)).adjusted(-1, -1, 1, 1);
}

void TGrade::MostraAtual() {
    if (!isVisible() || !dados_ || dados_->Vazio() || coluna_ < 0) return;
    const int deslocamento = horizontalScrollBar()->value();
    scrollTo(model()->index(dados_->Posicao(), coluna_));
    if (LinhaInteira) horizontalScrollBar()->setValue(deslocamento);
    viewport()->update();
}

void TGrade::MostraLinhaAtual() {
    const int deslocamento = horizontalScrollBar()->value();
    MostraAtual();
    horizontalScrollBar()->setValue(deslocamento);
}

void TGrade::SelecionaColuna(int indice) {
    if (indice < 0 || indice >= std::ssize(colunas_) || indice == coluna_) return;
    ConfirmaCelula();
    if (indice >= std::ssize(colunas_)) return;
    coluna_ = indice;
    MostraAtual();
    AoMudarColuna();
}

void TGrade::DeixaEscolhida() {
    const int coluna = coluna_;
    SelecionaColuna(coluna + 1);
    deixouEscolhida_ = coluna_ != coluna;
}

bool TGrade::AbreCelula() {
    if (editor_) return true;
    if (!CelulaEditavel()) return false;
    dados_->Edita();
    if (!CelulaEditavel() || !dados_->EmEdicao()) return false;
    aoAbrir_.clear();
    for (TCampo* campo : dados_->Alterados()) aoAbrir_.emplace_back(campo, campo->Valor());

    const QString campo = CampoAtual()->Nome();
    const QStringList lista = Lista(campo);
    if (lista.isEmpty()) {
        editor_ = edit_ = edit_ ? edit_ : new TEdit;
    } else {
        editor_ = combo_ = combo_ ? combo_ : new TListaDaCelula;
        combo_->DefineItens(lista);
        // A field that judges typed text must see it as typed, not completed into a valid code ("40" into "400").
        if (CampoAtual()->AoDigitar) combo_->setCompleter(nullptr);
    }
    if (!editor_->parentWidget()) {
        editor_->setParent(viewport());
        // The wheel may have taken the cell out of sight, and typing goes on in it.
        VinculoDe(editor_).AoAlterar += [this] { MostraAtual(); };
    }
    editor_->setFocusPolicy(Qt::ClickFocus);
    VinculoDe(editor_).Liga(*dados_, campo);
    MostraAtual();
    editor_->setGeometry(AreaDaCelula());
    editor_->show();
    editor_->setFocus();
    (lista.isEmpty() ? edit_ : combo_->lineEdit())->selectAll();
    return true;
}

void TGrade::AbreLista() {
    if (Lista(CampoAtual()->Nome()).isEmpty() || !AbreCelula() || editor_ != combo_) return;
    // Only a list opened by a press on the combo's own arrow stays down when the mouse button is released.
    const QPoint seta(combo_->width() - LarguraDaSeta / 2, combo_->height() / 2);
    QMouseEvent aperto(QEvent::MouseButtonPress, seta, combo_->mapToGlobal(seta), Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(combo_, &aperto);
}

void TGrade::DigitaNaCelula(const QString& texto) {
    if (!AbreCelula()) return;
    QKeyEvent tecla(QEvent::KeyPress, texto.isEmpty() ? Qt::Key_Delete : Qt::Key_unknown, Qt::NoModifier, texto);
    static_cast<QObject*>(editor_)->event(&tecla);
}

void TGrade::ConfirmaCelula() {
    if (!editor_) return;
    VinculoDe(editor_).Descarrega();
    FechaCelula();
}

/// What the user took back, when asked about it, keeps her from no other row.
void TGrade::DeixaCelula() {
    try {
        ConfirmaCelula();
    } catch (const TAborto&) {
        if (dados_->EmEdicao()) throw;
    }
}

void TGrade::FechaCelula() {
    if (!editor_) return;
    QWidget* editor = std::exchange(editor_, nullptr);
    VinculoDe(editor).Descarta();  // a list takes the name typed in it when the focus leaves
    if (window()->focusWidget() == editor) setFocus();
    editor->hide();
    VinculoDe(editor).Desliga();
}

/// A list, a lookup and a refused save leave in the row what was chosen or typed, and what follows from it, such as the
/// day of a payment.
void TGrade::DevolveALinha() {
    const auto semEventos = dados_->SuspendeEventos();
    for (TCampo* campo : dados_->Alterados()) {
        const auto mudado = std::ranges::find(aoAbrir_, campo, &std::pair<TCampo*, TValor>::first);
        const TValor antes = mudado == aoAbrir_.end() ? campo->ValorAnterior() : mudado->second;
        if (campo->Valor() != antes) *campo = antes;
    }
}

bool TGrade::Desfaz() {
    if (editor_) {
        FechaCelula();
        DevolveALinha();
        if (dados_->Alterados().empty() && !dados_->Incluindo()) dados_->Cancela();
        return true;
    }
    if (!Editavel() || !dados_->EmEdicao()) return false;
    dados_->Cancela();
    return true;
}

/// Saving the row that is left may read the list again, from which another workstation has taken this one. What is
/// typed next is not for its neighbour.
void TGrade::VaiAoRegistro(int linha) {
    const bool existia = linha < dados_->Total();
    const int coluna = coluna_, rolagem = verticalScrollBar()->value();
    if (!dados_->VaiPara(linha) && existia) throw Erro(SaiuDaLista);
    // The list has followed the saved row to its new place. A click on what was on the screen would choose another one.
    verticalScrollBar()->setValue(rolagem);
    MostraLinhaAtual();
    // A form may leave whoever has lost a row in another column.
    SelecionaColuna(coluna);
    if (AoEscolherLinha) AoEscolherLinha();
}

void TGrade::VaiParaLinha(int linha) {
    DeixaCelula();
    const int destino = std::clamp(linha, 0, std::max(dados_->Total() - 1, 0));
    destino == dados_->Posicao() ? dados_->ConcluiEdicao() : VaiAoRegistro(destino);
}

void TGrade::Desce() {
    DeixaCelula();
    if (!IncluiPeloTeclado || !Editavel() || dados_->Posicao() < dados_->Total() - 1) {
        return VaiParaLinha(dados_->Posicao() + 1);
    }
    if (dados_->Incluindo() && !dados_->Modificado()) return;
    dados_->Inclui();
    SelecionaColuna(0);
}

void TGrade::Avanca() {
    const int coluna = coluna_;
    ConfirmaCelula();
    if (coluna != coluna_) return;  // a handler of the field chose where to go on
    if (coluna_ + 1 < std::ssize(colunas_)) return SelecionaColuna(coluna_ + 1);
    if (AoConcluirLinha) return AoConcluirLinha();
    dados_->Grava();
    SelecionaColuna(0);
}

bool TGrade::Navega(const QKeyEvent& evento) {
    const bool comCtrl = evento.modifiers() & Qt::ControlModifier;
    const int pagina = std::max(1, verticalScrollBar()->pageStep());
    const int ultima = static_cast<int>(colunas_.size()) - 1;
    switch (evento.key()) {
        case Qt::Key_Up: VaiParaLinha(dados_->Posicao() - 1); break;
        case Qt::Key_Down: Desce(); break;
        case Qt::Key_PageUp: VaiParaLinha(dados_->Posicao() - pagina); break;
        case Qt::Key_PageDown: VaiParaLinha(dados_->Posicao() + pagina); break;
        case Qt::Key_Left: SelecionaColuna(coluna_ - 1); break;
        case Qt::Key_Right: SelecionaColuna(coluna_ + 1); break;
        case Qt::Key_Home: comCtrl || LinhaInteira ? VaiParaLinha(0) : SelecionaColuna(0); break;
        case Qt::Key_End: comCtrl || LinhaInteira ? VaiParaLinha(dados_->Total()) : SelecionaColuna(ultima); break;
        default: return false;
    }
    return true;
}

bool TGrade::Edita(const QKeyEvent& evento) {
    const int tecla = evento.key();
    if (EhEnter(evento)) {
        Avanca();
    } else if (tecla == Qt::Key_Insert && IncluiPeloTeclado && !evento.matches(QKeySequence::Paste)) {
        ConfirmaCelula();
        dados_->Inclui();
        SelecionaColuna(0);
    } else if (editor_) {
        return false;
    } else if (tecla == Qt::Key_F2) {
        AbreCelula();
    } else if (evento.matches(QKeySequence::Paste)) {
        // A picture, or nothing, would empty the cell.
        const QString copiado = QGuiApplication::clipboard()->text().trimmed();
        if (!copiado.isEmpty()) DigitaNaCelula(copiado);
    } else if (const bool so = !(evento.modifiers() & ~Qt::KeypadModifier);
               so && (tecla == Qt::Key_Backspace || tecla == Qt::Key_Delete)) {
        // Not whatever the desktop takes for a delete: on X11 that includes Ctrl+D, elsewhere "fill down".
        DigitaNaCelula({});
    } else if (TeclaDe(evento).Escreve()) {
        DigitaNaCelula(evento.text());
    } else {
        return false;
    }
    return true;
}

bool TGrade::TrataTecla(const QKeyEvent& evento) {
    if (std::exchange(deixouEscolhida_, false) && EhEnter(evento) && !editor_) return true;
    if (evento.key() == Qt::Key_Escape) return Desfaz();
    if (evento.matches(QKeySequence::Copy) && !editor_) {
        QGuiApplication::clipboard()->setText(Celula(dados_->Posicao(), coluna_).Texto);
    } else if (evento.key() == Qt::Key_Down && (evento.modifiers() & Qt::AltModifier) &&
               !Lista(CampoAtual()->Nome()).isEmpty()) {
        AbreLista();
    } else {
        return Navega(evento) || (Editavel() && Edita(evento));
    }
    return true;
}

void TGrade::keyPressEvent(QKeyEvent* evento) {
    bool usada = coluna_ >= 0;
    if (usada) Protege([&] { usada = TrataTecla(*evento); });
    evento->setAccepted(usada);
}

void TGrade::inputMethodEvent(QInputMethodEvent* evento) {
    if (!evento->commitString().isEmpty()) Protege([&] { DigitaNaCelula(evento->commitString()); });
}

QVariant TGrade::inputMethodQuery(Qt::InputMethodQuery consulta) const {
    return consulta == Qt::ImEnabled ? QVariant(true) : QWidget::inputMethodQuery(consulta);
}

bool TGrade::focusNextPrevChild(bool proximo) {
    const QWidget* focado = window()->focusWidget();
    const int destino = coluna_ + (proximo ? 1 : -1);
    if (!isVisible() || !isEnabled() || (focado != this && focado != editor_))
        return QWidget::focusNextPrevChild(proximo);
    if (Editavel() && !dados_->Vazio() && destino >= 0 && destino < std::ssize(colunas_)) {
        Protege([&] { SelecionaColuna(destino); });
        return true;
    }
    return !Protege([this] { ConfirmaCelula(); }) || QWidget::focusNextPrevChild(proximo);
}

void TGrade::focusInEvent(QFocusEvent*) {
    // Only a refusal leads back here while a cell is open: what was typed there is to be typed again.
    if (editor_) editor_->setFocus(Qt::TabFocusReason);
    viewport()->update();
}

void TGrade::focusOutEvent(QFocusEvent*) {
    viewport()->update();
}

QModelIndex TGrade::CelulaClicada(const QMouseEvent& clique) const {
    const int altura = verticalHeader()->defaultSectionSize();
    const int linha = naTela_.Clicada(
        clique, altura, model()->rowCount(), [this](int uma) { return RecnoDa(uma); }, rowAt(clique.pos().y()));
    return model()->index(linha, columnAt(clique.pos().x()));
}

void TGrade::mousePressEvent(QMouseEvent* evento) {
    apertada_.reset();
    // Whoever only scrolls may press the wheel. The row that she is at, and is correcting, stays.
    if (evento->button() == Qt::MiddleButton) return;
    QModelIndex celula;
    if (!Protege([&] { celula = CelulaClicada(*evento); }) || !celula.isValid()) return;
    const bool naSeta = celula.row() == dados_->Posicao() && celula.column() == coluna_ &&
                        evento->pos().x() > AreaDaCelula().right() - LarguraDaSeta;
    Protege([&] {
        DeixaCelula();
        VaiAoRegistro(celula.row());
        SelecionaColuna(celula.column());
        apertada_ = ChaveDaCelula();
        if (evento->button() != Qt::LeftButton || !CampoAtual()) return;
        if (naSeta) AbreLista();
        if (AoClicarCelula) AoClicarCelula(*CampoAtual());
    });
}

void TGrade::mouseDoubleClickEvent(QMouseEvent*) {
    if (NaCelulaApertada() && !detalhe::TemDuploClique(this)) Protege([this] { AbreCelula(); });
}

void TGrade::scrollContentsBy(int dx, int dy) {
    QTableView::scrollContentsBy(dx, dy);
    viewport()->update();
    if (editor_) editor_->setGeometry(AreaDaCelula());
}

}  // namespace torvic
