#pragma once

#include <QString>

namespace torvic {

struct TContaFtp {
    /// A host name or address, with ":port" when the port is not the usual one.
    QString Endereco{};
    QString Pasta{};
    QString Usuario{};
    QString Senha{};
};

}  // namespace torvic
