#include "finance/contas/dados/lote.h"

#include "common/sessao/alcance.h"
#include "common/titulos/transacao.h"
#include "db/acesso/comandos.h"
#include "finance/titulos/titulo.h"

namespace torvic {

void DefineLoteDosTitulos(const TSql& condicao, const QString& lote) {
    TTransacaoDeTitulos transacao;
    GravaSql(
        {"update recpag set loteconta=?,? where ?", lote, CarimboDoTitulo(), TSql(condicao).E(Visiveis("recpag"))});
    transacao.Confirma();
}

}  // namespace torvic
