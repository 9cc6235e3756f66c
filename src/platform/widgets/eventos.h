#pragma once

#include <QKeyCombination>
#include <QModelIndex>
#include <QString>

#include "platform/widgets/guarda.h"

class QKeyEvent;
class QWidget;

namespace torvic {

/// A key on its way to a control. The keypad's Enter arrives as `Qt::Key_Return`.
struct TTecla {
    int Codigo = 0;
    Qt::KeyboardModifiers Modificadores;
    /// What the key would type.
    QString Texto;
    /// The focused control; the grid itself while one of its cells is being edited.
    QWidget* Controle = nullptr;

    /// `tecla == Qt::Key_F3`, `tecla == (Qt::ALT | Qt::Key_S)`.
    bool operator==(QKeyCombination outra) const {
        return Codigo == outra.key() && Modificadores == outra.keyboardModifiers();
    }
    /// It types a character, and is no command.
    bool Escreve() const {
        return !Texto.isEmpty() && Texto[0].isPrint() && !(Modificadores & (Qt::ControlModifier | Qt::AltModifier));
    }
    /// An Alt letter, or Ctrl+S: it is for the window, also while one of its fields has a list open.
    bool Comanda() const {
        return (Modificadores == Qt::AltModifier && Codigo < Qt::Key_Escape) || *this == (Qt::CTRL | Qt::Key_S);
    }
    /// An open list hands it on to its window, with what was chosen there: a command, the next row, or the F7 and F8
    /// that distribute an activity's value and bill it.
    bool PassaPelaLista() const {
        return Comanda() || *this == Qt::Key_Insert || *this == Qt::Key_F7 || *this == Qt::Key_F8;
    }
};

TTecla TeclaDe(const QKeyEvent& evento, QWidget* controle = nullptr);
/// Also that of the keypad, with whatever Shift or Ctrl.
bool EhEnter(const QKeyEvent& evento);

// Events of any control that stands on a `TForm`. Handlers are guarded, and several may be added to one control.

/// The focus came from another control of the same form. Coming back from another window is not an entry.
void AoEntrar(QWidget* controle, TAcao acao);

/// The focus is leaving for another control of the same form. An abort keeps it where it is.
void AoSair(QWidget* controle, TAcao acao);

/// Sees each key before the form and the control do. Returning true, or aborting, consumes it.
void AoTeclar(QWidget* controle, std::function<bool(const TTecla&)> acao);

/// Runs `acao` in place of whatever that key would do on the control.
void AoTeclar(QWidget* controle, QKeyCombination tecla, TAcao acao);

/// The lookup of a control: F3 and, in an edit, a small button inside it.
void AoF3(QWidget* controle, TAcao acao, const QString& icone = "busca");

void AoClicar(QWidget* controle, TAcao acao);
/// In a list it runs only on a cell, which is then the selected one.
void AoDuploClique(QWidget* controle, TAcao acao);

/// As on Tab, so that what is typed next replaces it. A control without an edit is left alone.
void SelecionaTexto(QWidget* controle);

/// Gives the focus to a control, turning to its tab page if need be. A hidden or disabled control is left alone.
void Foco(QWidget* controle);

/// `Foco`, then abandons the current event.
[[noreturn]] void FocoEAborta(QWidget* controle);

namespace detalhe {

/// A window that `Foco` tells at once when it has moved the focus, even while the window is not the active one.
class TSeguidorDoFoco {
public:
    virtual void AcompanhaFoco() = 0;

protected:
    ~TSeguidorDoFoco() = default;
};

/// A list that knows by itself what the last press has selected, and whether that is still so.
class TComCelulaApertada {
public:
    virtual bool NaCelulaApertada() const = 0;

protected:
    ~TComCelulaApertada() = default;
};

// For `TForm` and `TGrade`. The first two throw whatever the handlers throw.
void DisparaEntrada(QWidget* controle);
void DisparaSaida(QWidget* controle);
bool DisparaTecla(const TTecla& tecla);
bool TemDuploClique(const QWidget* controle);

}  // namespace detalhe
}  // namespace torvic
