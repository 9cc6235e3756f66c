#pragma once

#include <QWidget>

#include "core/mensagem.h"

/// How a rule, which knows no window, says which field is wrong, and how a form then leads the user there.
namespace torvic {

class TDataset;

struct TRecusa : TErro {
    /// The text may begin with ",", "." or a blank, which puts the user's nickname in front.
    TRecusa(const QString& texto, QString onde, int linha = -1);

    /// A control's name, or a field of the rows that the form shows.
    QString Onde;
    /// The row at fault, when several were looked at.
    int Linha;
    QString Titulo = "Atenção";
    QColor Cor = Cores::Vermelho;
};

/// Throws `TRecusa` unless the condition holds.
void ExigeNoCampo(bool condicao, const QString& onde, const QString& texto, int linha = -1);

/// The control of `area` in which that field, of `dados` if given, is edited. Null when there is none, or only a grid.
QWidget* ControleDoCampo(const QWidget* area, const QString& campo, const TDataset* dados = nullptr);

/// The control of `area` that the refusal is about: the one of that name, the one bound to that field, or else the grid
/// of those rows, whose cell is then the selected one. Null when there is none.
QWidget* Aponta(const QWidget* area, const TRecusa& recusa);

/// Shows the refusal, then the focus goes to `controle`, if any, and the event is abandoned.
[[noreturn]] void Recusa(const TRecusa& recusa, QWidget* controle);

/// Runs a rule. Its `TRecusa` becomes a message, after which the focus is on the control of `area` that it is about,
/// and the event is abandoned.
template <class TRegra>
auto RecusandoEm(const QWidget* area, const TRegra& regra) {
    try {
        return regra();
    } catch (const TRecusa& recusa) {
        Recusa(recusa, Aponta(area, recusa));
    }
}

/// Gives a control the name by which a refusal finds it.
template <class T>
T* ComNome(const QString& nome, T* controle) {
    controle->setObjectName(nome);
    return controle;
}

}  // namespace torvic
