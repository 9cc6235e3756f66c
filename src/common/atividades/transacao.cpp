/*
 * Begins the transaction on `Rede`, taking the lock before it follows the user.
 */
#include "common/atividades/transacao.h"

#include "common/sessao/sessao.h"
#include "db/conexoes.h"

namespace torvic {

TTransacaoDeAtividades::TTransacaoDeAtividades() : TTransacao(TcDb->Rede) {
    TravaAteOFim(TravaDasAtividades);
    SegueUsuario();
}

}  // namespace torvic
