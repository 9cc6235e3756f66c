#include "common/titulos/transacao.h"

#include "common/sessao/listas.h"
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
    if (interna) return;
    // A rename takes the lock too, so whoever writes titles signs them with the name that they will be sought by. The
    // user's limits are those of now, not of the login.
    AtualizaAlcance();
    VinculaTitulos();
}

qint64 ProximoIdTitulo(const TTransacaoDeTitulos&) {
    return std::max(UltimoRegistro("recpag", "id_recpag"), UltimoRegistro("hstconta", "id_recpag")) + 1;
}

}  // namespace torvic
