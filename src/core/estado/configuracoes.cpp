/*
 * Defines the one settings object of the process, which starts with its struct's defaults.
 */
#include "core/estado/configuracoes.h"

namespace torvic {

TConfiguracoes Configuracoes;

}  // namespace torvic
