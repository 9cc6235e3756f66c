#pragma once

#include <QString>

namespace torvic {

/// Why a title cannot be stored, and the column of `recpag` at fault. False when it can.
struct TImpedimento {
    QString Motivo;
    QString Campo;

    explicit operator bool() const { return !Motivo.isEmpty(); }
};

}  // namespace torvic
