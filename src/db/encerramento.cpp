#include "db/encerramento.h"

#include <cstdio>
#include <cstdlib>

#include "core/estado/marcador.h"
#include "core/navegacao.h"
#include "db/conexoes.h"
#include "db/instalacao/servidor_local.h"

namespace torvic {

void LiberaBanco() {
    TcDb->Desconecta();
    SoltaServidorLocal();
}

void EncerraPrograma(int codigo) {
    Navegacao.ParaTimers();
    LiberaBanco();
    std::fflush(nullptr);
    // Windows and transactions are still alive up the stack, so no destructor may run.
    std::_Exit(codigo);
}

void FecharModulo(int codigo) {
    TiraMarcador();
    EncerraPrograma(codigo);
}

}  // namespace torvic
