#pragma once

#include <QValidator>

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

/// Upper case letter by letter, so that the length stays and no letter leaves the code page.
inline QString EmMaiusculas(QString texto) {
    for (QChar& letra : texto) {
        if (letra != u'µ') letra = letra.toUpper();
    }
    return texto;
}

}  // namespace torvic
