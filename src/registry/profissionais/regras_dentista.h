#pragma once

#include "registry/base/regras.h"

namespace torvic {

/// Whether the professionals are physicians rather than dentists.
bool ClinicaMedica();

TRegrasCadastro RegrasDeDentista();

}  // namespace torvic
