#include "common/titulos/transacao.h"

#include "db/acesso/comandos.h"
#include "db/schema/identidades.h"

namespace torvic {

void AnunciaTitulos(TConexao& conexao) {
    TTransacao::DepoisDeConfirmar(conexao, [] { TitulosMudaram(); });
}

TTransacaoDeTitulos::TTransacaoDeTitulos() : TTransacaoDeTitulos(TcDb->Rede.EmTransacao()) {}

TTransacaoDeTitulos::TTransacaoDeTitulos(bool interna) : TTransacao(TcDb->Rede) {
    AnunciaTitulos(TcDb->Rede);
    TravaAteOFim(TravaDosTitulos);
    if (!interna) VinculaTitulos();
}

qint64 ProximoIdTitulo(const TTransacaoDeTitulos&) {
    return std::max(UltimoRegistro("recpag", "id_recpag"), UltimoRegistro("hstconta", "id_recpag")) + 1;
}

}  // namespace torvic
