#pragma once

#include <QStringList>

#include <functional>
#include <vector>

#include "platform/sql/sql.h"

/// The office's commands that write several rows, beside those on titles. All start from one state.
namespace torvic {

struct TComandoDoExpediente {
    QString Nome;
    /// Throws when it is refused.
    std::function<void()> Executa;
    /// The step, as in `TQueda`, before which the rest of its work has been sent.
    QString UltimoPasso;
    /// Commands with a letter in common work on the same rows.
    QString Assuntos;
};

const std::vector<TComandoDoExpediente>& ComandosDoExpediente();

void RepoeExpediente();

/// One text for each row that those commands write, less what depends on the moment.
TSql RetratoDoExpediente();

}  // namespace torvic
