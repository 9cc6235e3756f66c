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

QString AvisoDeForaDaRemessa(const TSql& condicao) {
    const TLinha titulos =
        LeSql({"select count(*),coalesce(sum(coalesce(numerodocumento,'')=''),0) from recpag where ?",
               TSql(condicao).E(Visiveis("recpag"))})
            .Primeira();
    const qint64 semBoleto = titulos[1].Inteiro();
    if (semBoleto == 0 || semBoleto == titulos[0].Inteiro()) return {};
    return semBoleto == 1
               ? "\n\nAtenção: um deles ainda não tem boleto, e não foi em nenhuma remessa. Faça antes a dele."
               : QString(
                     "\n\nAtenção: %1 deles ainda não têm boleto, e não foram em nenhuma remessa. Faça antes a deles.")
                     .arg(semBoleto);
}

}  // namespace torvic
