#pragma once

#include <functional>

#include "core/conversao/documentos.h"

/// Which of a client's or prospect's telephones is given. `texto` reads a column of the row. An unfilled mask is none.
namespace torvic {

/// The WhatsApp number, mostly the same, stands in for a mobile that is missing.
inline QString CelularDe(const std::function<QString(const char* campo)>& texto) {
    return PrimeiroNumero({texto("celular"), texto("whatsapp")});
}

/// All of them. Where there is room for one, it is the first.
inline QStringList TelefonesDe(const std::function<QString(const char* campo)>& texto) {
    QStringList telefones{PrimeiroNumero({texto("fonecomercial")}), PrimeiroNumero({texto("foneresidencial")}),
                          CelularDe(texto)};
    telefones.removeAll({});
    return telefones;
}

}  // namespace torvic
