#pragma once

#include <QAbstractButton>
#include <QEvent>
#include <QWidget>

#include <functional>

/// What a user does to a window. Keys go to its focused control, as real ones do.
namespace torvic {

/// Shows the window if need be and makes it the active one. The other gestures do it by themselves.
void Ativa(QWidget& janela);

/// `Tecla(form, Qt::Key_F3)`, `Tecla(form, Qt::ALT | Qt::Key_S)`.
void Tecla(QWidget& janela, QKeyCombination tecla);

/// A key as the keyboard sends it, with a moment: a message tells by it what is typed on from an answer.
void BateTecla(const QWidget& janela, QKeyCombination tecla, const QString& texto = {},
               QEvent::Type tipo = QEvent::KeyPress);

/// Types the text; "\n" is Enter, "\t" is Tab and "\b" is Backspace.
void Digita(QWidget& janela, const QString& texto);

/// Focuses the control and types over what it holds.
void Preenche(QWidget* controle, const QString& texto);

/// The visible button with that caption ("&" and case apart) or hint; one on the top floating panel comes first.
QAbstractButton* BotaoDe(QWidget& janela, const QString& rotulo);

/// Fails the test when the button is missing, hidden or disabled.
void Clica(QWidget& janela, const QString& rotulo);
void Clica(QAbstractButton* botao);

/// The control under that caption, or with that object name; a visible one comes first. Throws when there is none.
QWidget* ControleDe(QWidget& janela, const QString& rotulo);

template <class T>
T* ControleDe(QWidget& janela, const QString& rotulo) {
    return &dynamic_cast<T&>(*ControleDe(janela, rotulo));
}

/// The window's first control of that class. Throws when there is none.
template <class T>
T* ControleDe(QWidget& janela) {
    for (QWidget* filho : janela.findChildren<QWidget*>()) {
        if (auto* achado = dynamic_cast<T*>(filho)) return achado;
    }
    throw std::runtime_error("the window has no such control");
}

/// Both presses, as a mouse makes them; by default in the middle.
void DuploClique(QWidget* controle, QPoint ponto = {});

/// The title, then the visible labels and memos, one a line.
QString TextoDaJanela(QWidget& janela);

/// Runs the event loop until the condition holds. False when time ran out.
bool EsperaAte(const std::function<bool()>& condicao, int milissegundos = 10000);

/// Saves a picture of the window as NOME.png in the folder named by the variable TORVIC_TELAS, if it is set.
void SalvaPng(QWidget& janela, const QString& nome);

}  // namespace torvic
