#include "common/titulos/documentos.h"

#include "common/chaves/direitos.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "common/titulos/tipo.h"

namespace torvic {

bool PodeEmitir(TDocumentoDeTitulos documento) {
    if (!TemDireito("CprVerReceber")) return false;
    // A slip numbers its title. A receipt checks for itself whether it may settle.
    if (documento == TDocumentoDeTitulos::Boleto) return TemDireito("CprAlterarReceber");
    return documento == TDocumentoDeTitulos::Recibo || TemDireito("CprImprimirReceber");
}

TSql CobradosPor(const QString& numero) {
    return {"? and ? and coalesce(tipo,'') not in (?)", DoDocumento(numero), TituloProprio,
            CodigosDaFamilia(TFamiliaTitulo::Pagar) + CodigosDaFamilia(TFamiliaTitulo::Comissao)};
}

}  // namespace torvic
