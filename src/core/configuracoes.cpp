#include "core/configuracoes.h"

namespace torvic {

TConfiguracoes Configuracoes;

}  // namespace torvic
