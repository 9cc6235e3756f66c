#include "finance/contas/dados/lote.h"

#include "common/titulos/transacao.h"
#include "db/acesso/comandos.h"
#include "finance/titulos/titulo.h"

namespace torvic {

void DefineLoteDosTitulos(const TSql& condicao, const QString& lote) {
    TTransacaoDeTitulos transacao;
    GravaSql({"update recpag set loteconta=?,? where ?", lote, CarimboDoTitulo(), condicao});
    transacao.Confirma();
}

}  // namespace torvic
