/*
 * Leads the user from a broken rule to the field at fault. `ExigeNoCampo` throws a `TRecusa` that
 * carries a name and perhaps a row; `Aponta` later looks that name up among the widgets of an
 * area, and `Recusa` shows the message and abandons the event. `RecusandoEm` joins these steps.
 */
#include "core/recusa.h"

#include "platform/texto.h"
#include "platform/widgets/controles/vinculo.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

/// The editor of an open cell is bound to its field too, but the place to go to is the grid.
bool NaGrade(const QWidget* controle) {
    const QWidget* pai = controle->parentWidget();
    while (pai && !dynamic_cast<const TGrade*>(pai)) pai = pai->parentWidget();
    return pai;
}

}  // namespace

TRecusa::TRecusa(const QString& texto, QString onde, int linha)
    : TErro(Erro(texto)), Onde(std::move(onde)), Linha(linha) {}

void ExigeNoCampo(bool condicao, const QString& onde, const QString& texto, int linha) {
    if (!condicao) throw TRecusa(texto, onde, linha);
}

QWidget* ControleDoCampo(const QWidget* area, const QString& campo, const TDataset* dados) {
    for (QWidget* controle : area->findChildren<QWidget*>()) {
        const auto* vinculado = dynamic_cast<const TControleDeDados*>(controle);
        if (!vinculado || !vinculado->Campo() || (dados && vinculado->Dataset() != dados)) continue;
        // A cell editor is passed over, so that `Aponta` falls through to the grid and can select
        // the row and column there.
        const bool editavel = controle->focusPolicy() != Qt::NoFocus && !NaGrade(controle);
        if (editavel && Iguais(vinculado->Campo()->Nome(), campo)) return controle;
    }
    return nullptr;
}

QWidget* Aponta(const QWidget* area, const TRecusa& recusa) {
    if (recusa.Onde.isEmpty()) return nullptr;
    // An object name wins over a bound field of the same name.
    if (auto* chamado = area->findChild<QWidget*>(recusa.Onde)) return chamado;
    if (QWidget* controle = ControleDoCampo(area, recusa.Onde)) return controle;
    for (QWidget* controle : area->findChildren<QWidget*>()) {
        auto* grade = dynamic_cast<TGrade*>(controle);
        if (!grade || !grade->Dataset() || !grade->Dataset()->AchaCampo(recusa.Onde)) continue;
        // With the default of -1 the grid stays on its current row.
        if (recusa.Linha >= 0) grade->Dataset()->VaiPara(recusa.Linha);
        grade->SelecionaColuna(recusa.Onde);
        return grade;
    }
    return nullptr;
}

void Recusa(const TRecusa& recusa, QWidget* controle) {
    Mensagem({.Texto = recusa.what(), .Titulo = recusa.Titulo, .Cor = recusa.Cor, .ControleFoco = controle});
    // Reached when `controle` is null: with one, `Mensagem` has already abandoned the event after
    // moving the focus.
    Aborta();
}

}  // namespace torvic
