#include "common/titulos/transacao.h"

#include "db/acesso/comandos.h"

namespace torvic {

void AnunciaTitulos(TConexao& conexao) {
    TTransacao::DepoisDeConfirmar(conexao, [] { TitulosMudaram(); });
}

TTransacaoDeTitulos::TTransacaoDeTitulos() : TTransacao(TcDb->Rede) {
    AnunciaTitulos(TcDb->Rede);
    TravaAteOFim(TravaDosTitulos);
}

qint64 ProximoIdTitulo(const TTransacaoDeTitulos&) {
    return std::max(UltimoRegistro("recpag", "id_recpag"), UltimoRegistro("hstconta", "id_recpag")) + 1;
}

}  // namespace torvic
