#pragma once

#include <QKeyEvent>

namespace torvic {

/// Two hands that alternate press the Shift, Ctrl or Alt of the next letter too soon, or let go of the last one's too
/// late. What is struck between them means that key alone, such as the arrow after Alt+G, the Enter after LTDA, the Esc
/// after Ctrl+S, and the last digit of an amount before that. Else it would be lost, and what follows go to the client,
/// the field or the window before.
class TModificadoresPresos {
public:
    static constexpr Qt::KeyboardModifiers Todos = Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier;

    /// For each key that reaches a window: which of those that are down are none of its own.
    Qt::KeyboardModifiers Sobras(const QKeyEvent& tecla);
    /// For an accented letter, which is no such key. The Shift of JOSÉ comes up as late as that of LTDA.
    void Escreveu(quint64 quando, bool comando = false) {
        escreveu_ = quando;
        comandou_ = comando;
        modificou_ = 0;
        deNovo_ = false;
    }
    /// Whether the key of that moment goes on with a text, and the Alt that is down came just before it, or follows a
    /// command at once, with the same Alt. Alt+F, just after Alt+S, has its own.
    bool NoMeioDoTexto(quint64 momento) const;

private:
    Qt::KeyboardModifiers DaLetra(int codigo, Qt::KeyboardModifiers eles) const;
    bool SobramEm(int codigo, Qt::KeyboardModifiers eles, quint64 momento) const;

    /// When a character was struck last.
    quint64 escreveu_ = 0;
    /// Whether that was a command.
    bool comandou_ = false;
    /// When Ctrl, Alt or Shift was pressed last since then, or 0.
    quint64 modificou_ = 1;
    /// Whether Ctrl or Alt was.
    bool deNovo_ = false;
    /// Of Ctrl and Alt, the one that was pressed last.
    Qt::KeyboardModifier ultimo_ = Qt::AltModifier;
};

}  // namespace torvic
