#pragma once

#include <QValidator>

#include <algorithm>
#include <functional>

#include "platform/texto.h"

namespace torvic {

/// Lets `ajusta` change whatever is typed or pasted into a line edit. It is given the text and the cursor, which stands
/// at the end of what came in, and should take out only characters before the cursor.
class TFiltroDeTexto : public QValidator {
public:
    TFiltroDeTexto(QObject* dono, std::function<void(QString&, int)> ajusta)
        : QValidator(dono), ajusta_(std::move(ajusta)) {}

    State validate(QString& texto, int& cursor) const override {
        const qsizetype antes = texto.size();
        ajusta_(texto, cursor);
        cursor = static_cast<int>(std::clamp<qsizetype>(cursor + texto.size() - antes, 0, texto.size()));
        return Acceptable;
    }

private:
    std::function<void(QString&, int)> ajusta_;
};

/// Without what the database cannot store: no control takes it, by key or by paste.
inline QString SoGravavel(QString texto) {
    // An accent may come after its letter, as a character of its own.
    texto = texto.normalized(QString::NormalizationForm_C);
    for (qsizetype posicao = 0; (posicao = ForaDoCp1252(texto)) >= 0;) texto.remove(posicao, 1);
    return texto;
}

/// Drops what the database cannot store. A text pasted from a spreadsheet or a letter also brings line breaks and
/// tabs, which one line would hold unseen.
inline void EmUmaLinha(QString& texto) {
    texto = SoGravavel(texto);
    std::ranges::replace_if(
        texto, [](QChar letra) { return letra < ' '; }, QChar(' '));
}

/// Brings the text within `limite` (0 for none) at the cost of what has just come in, which ends `depoisDoCursor`
/// characters before the end.
inline void CortaExcesso(QString& texto, qsizetype depoisDoCursor, qint64 limite) {
    if (limite == 0) return;
    while (texto.size() > limite && texto.front() == ' ') texto.remove(0, 1);
    const qsizetype fim = std::max<qsizetype>(texto.size() - depoisDoCursor, 0);
    const qsizetype excesso = std::clamp<qsizetype>(texto.size() - limite, 0, fim);
    texto.remove(fim - excesso, excesso);
}

}  // namespace torvic
