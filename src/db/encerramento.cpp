#include "db/encerramento.h"

#include <QFile>
#include <cstdio>
#include <cstdlib>

#include "core/navegacao.h"
#include "core/variaveis.h"
#include "db/conexoes.h"
#include "db/instalacao/servidor_local.h"
#include "platform/system/pasta.h"

namespace torvic {

void LiberaBanco() {
    TcDb->Desconecta();
    SoltaServidorLocal();
}

void EncerraPrograma(int codigo) {
    if (Navegacao.ParaTimers) Navegacao.ParaTimers();
    LiberaBanco();
    std::fflush(nullptr);
    // Windows and transactions are still alive up the stack, so no destructor may run.
    std::_Exit(codigo);
}

void FecharModulo(int codigo) {
    QFile::remove(CaminhoPrograma(Variaveis.NomeModulo + ".txt"));
    EncerraPrograma(codigo);
}

}  // namespace torvic
