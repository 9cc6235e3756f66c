#include "platform/widgets/modificadores_presos.h"

#include <QApplication>
#include <QComboBox>
#include <QLineEdit>

#include "platform/widgets/eventos.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

/// Whether Alt and an arrow open a list there.
bool TemLista(const QWidget* foco) {
    while (foco && !dynamic_cast<const TGrade*>(foco) && !qobject_cast<const QComboBox*>(foco))
        foco = foco->parentWidget();
    return foco;
}

bool TemSelecao(const QWidget* foco) {
    const auto* combo = qobject_cast<const QComboBox*>(foco);
    const auto* edit = combo ? combo->lineEdit() : qobject_cast<const QLineEdit*>(foco);
    return edit && edit->hasSelectedText();
}

/// Whether a text would go over what a list has stored.
bool EmLinhaGravada() {
    const auto* grade = dynamic_cast<const TGrade*>(QApplication::focusWidget());
    return grade && !grade->SomenteLeitura && grade->Dataset() && !grade->Dataset()->EmEdicao();
}

}  // namespace

Qt::KeyboardModifiers TModificadoresPresos::Sobras(const QKeyEvent& tecla) {
    const int codigo = tecla.key();
    const Qt::KeyboardModifiers eles = tecla.modifiers() & Todos;
    if (codigo >= Qt::Key_Shift && codigo <= Qt::Key_ScrollLock) {
        modificou_ = tecla.timestamp();
        // With Shift, X11 calls Alt by another name.
        if (codigo == Qt::Key_Shift) return {};
        ultimo_ = codigo == Qt::Key_Control ? Qt::ControlModifier : Qt::AltModifier;
        deNovo_ = true;
        return {};
    }
    const bool letra = codigo == Qt::Key_Space || (codigo >= Qt::Key_A && codigo < Qt::Key_Escape);
    const bool sinal = codigo > Qt::Key_Space && codigo < Qt::Key_A;
    if (letra || (sinal && !(eles & ~Qt::ShiftModifier))) {
        const Qt::KeyboardModifiers dela = DaLetra(codigo, eles);
        Escreveu(tecla.timestamp(), TTecla{.Codigo = codigo, .Modificadores = dela}.Comanda());
        return eles & ~dela;
    }
    if (eles && SobramEm(codigo, eles, tecla.timestamp())) return Todos;
    // A command as well, such as Ctrl+End, after which the first digit of 1750 would be lost. But whoever copies by
    // Ctrl+Insert may strike it twice to be sure.
    if (eles == Qt::ControlModifier && !sinal && codigo != Qt::Key_Insert) Escreveu(tecla.timestamp(), true);
    return {};
}

bool TModificadoresPresos::NoMeioDoTexto(quint64 momento) const {
    constexpr quint64 EntreLetras = 200, UmInstante = 60;
    if (momento - escreveu_ >= EntreLetras) return false;
    // Who strikes S and F with one Alt wants the filter, and not an "f" over the document just saved.
    return comandou_ ? !deNovo_ && !EmLinhaGravada() : momento - modificou_ < UmInstante;
}

/// Of Ctrl and Alt only the one that was pressed last: else the Alt+F after Ctrl+S would open no filter, and the number
/// to be sought go over the value just saved. Nor does Shift belong to the Alt+G after LTDA.
Qt::KeyboardModifiers TModificadoresPresos::DaLetra(int codigo, Qt::KeyboardModifiers eles) const {
    if (eles.testFlags(Qt::ControlModifier | Qt::AltModifier)) eles &= Qt::ShiftModifier | ultimo_;
    const Qt::KeyboardModifiers semShift = eles & ~Qt::KeyboardModifiers(Qt::ShiftModifier);
    return TTecla{.Codigo = codigo, .Modificadores = semShift}.Comanda() ? semShift : eles;
}

bool TModificadoresPresos::SobramEm(int codigo, Qt::KeyboardModifiers eles, quint64 momento) const {
    constexpr quint64 UmInstante = 50, UmaPausa = 300;
    const auto eh = [codigo](auto... teclas) { return ((codigo == teclas) || ...); };
    const bool logo = momento - escreveu_ < UmaPausa, sinal = codigo < Qt::Key_A;
    // These have no other meaning.
    if (eh(Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape) || (codigo >= Qt::Key_F1 && codigo <= Qt::Key_F35))
        return true;
    if (eh(Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown) && !(eles & Qt::ShiftModifier) &&
        !((eles & Qt::AltModifier) && TemLista(QApplication::focusWidget())))
        return true;
    // After Ctrl+A. With Ctrl, Qt would leave the cents of 1234,56, and 200, typed next, be 20056.
    if (codigo == Qt::Key_Backspace && TemSelecao(QApplication::focusWidget())) return true;
    // Later, an Alt+2 is meant, as for a browser's second page, and would go over a title's value.
    if (sinal && logo) return true;
    // With Ctrl, Backspace takes the whole word, and 1500,769, with Ctrl+S after it, would be 1500,00. Delete would
    // leave a cell full, and a digit be lost that the arrows have put into its place. With Shift, Insert pastes: before
    // "Sr José", no contact would open. Who means that has them down sooner.
    const bool troca = sinal || eh(Qt::Key_Backspace, Qt::Key_Delete, Qt::Key_Insert);
    if (troca && momento - modificou_ < UmInstante) return true;
    if (modificou_ != 0) return false;
    if (eles == Qt::ShiftModifier) return logo;
    // Ctrl makes others of the rest, such as End.
    return codigo == Qt::Key_Insert || (comandou_ && (sinal || !(eles & Qt::ControlModifier)));
}

}  // namespace torvic
