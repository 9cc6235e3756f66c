#include "common/titulos/transacao.h"

#include "core/mensagem.h"
#include "db/acesso/comandos.h"

namespace torvic {
namespace {

TConexao& RedeConectada() {
    Reconecta(TcDb->Rede);
    return TcDb->Rede;
}

}  // namespace

TTransacaoDeTitulos::TTransacaoDeTitulos() : TTransacao(RedeConectada()) {
    TravaAteOFim(TravaDosTitulos);
}

qint64 ProximoIdTitulo(const TTransacaoDeTitulos&) {
    return std::max(UltimoRegistro("recpag", "id_recpag"), UltimoRegistro("hstconta", "id_recpag")) + 1;
}

}  // namespace torvic
