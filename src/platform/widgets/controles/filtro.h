#pragma once

#include <QValidator>

#include <algorithm>
#include <functional>

#include "platform/texto.h"

namespace torvic {

/// Lets into a line edit only what the database can store and `aceita` takes; `aceita` may also change the text.
class TFiltroDeTexto : public QValidator {
public:
    TFiltroDeTexto(QObject* dono, std::function<bool(QString&)> aceita)
        : QValidator(dono), aceita_(std::move(aceita)) {}

    State validate(QString& texto, int&) const override {
        return ForaDoCp1252(texto) < 0 && aceita_(texto) ? Acceptable : Invalid;
    }

private:
    std::function<bool(QString&)> aceita_;
};

/// A text pasted from a spreadsheet or a letter brings line breaks and tabs, which one line would hold unseen.
inline void EmUmaLinha(QString& texto) {
    std::ranges::replace_if(
        texto, [](QChar letra) { return letra < ' '; }, QChar(' '));
}

}  // namespace torvic
