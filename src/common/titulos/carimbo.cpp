#include "common/titulos/carimbo.h"

#include "common/sessao/filial.h"
#include "db/acesso/comandos.h"

namespace torvic {

void AcertaSituacoes(const TTransacaoDeTitulos&, const QString& tabela) {
    const TSql alterado = "coalesce(datahoraatualizado,datapagamento+interval 0 second,now())";
    const TSql depois = "cast(nullif(substring(situacao,2),'') as datetime)+interval 1 second";
    // The other letters are those of titles that left the books, in a package.
    GravaSql(
        {"update ? set situacao=concat(if(?,'P','A'),greatest(?,coalesce(?,?))) where ?<>(coalesce(situacao,'') like "
         "'P%') and coalesce(situacao,'') not regexp '^[RX]'",
         Identificador(tabela), TituloPago, alterado, depois, alterado, TituloPago});
}

TSql MomentoDoBoleto() {
    return TrocaTitulos() ? MomentoDeRotina : MomentoDaAlteracao;
}

}  // namespace torvic
