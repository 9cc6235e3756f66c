#pragma once

#include <functional>

#include "core/conversao/documentos.h"
#include "platform/texto.h"

namespace torvic {

/// Street, number and complement, district, city and state, postcode; any may be blank. `texto` reads a column of the
/// row. An older record may hold the mask of a postcode that nobody filled.
inline QStringList PartesDoEndereco(const std::function<QString(const char* campo)>& texto) {
    return {JuntaPreenchidos({texto("endereco"), texto("numero"), texto("referencia")}, ", "), texto("bairro"),
            JuntaPreenchidos({texto("cidade"), texto("uf")}, " - "), PrimeiroNumero({texto("cep")})};
}

}  // namespace torvic
