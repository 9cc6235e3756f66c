#include "common/titulos/transacao.h"

#include "db/acesso/comandos.h"

namespace torvic {

TTransacaoDeTitulos::TTransacaoDeTitulos() : TTransacao(TcDb->Rede) {
    TravaAteOFim(TravaDosTitulos);
}

qint64 ProximoIdTitulo(const TTransacaoDeTitulos&) {
    return std::max(UltimoRegistro("recpag", "id_recpag"), UltimoRegistro("hstconta", "id_recpag")) + 1;
}

}  // namespace torvic
