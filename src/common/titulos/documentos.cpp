#include "common/titulos/documentos.h"

#include "common/chaves/direitos.h"

namespace torvic {

bool PodeEmitir(TDocumentoDeTitulos documento) {
    if (!TemDireito("CprVerReceber")) return false;
    // A slip numbers its title. A receipt checks for itself whether it may settle.
    if (documento == TDocumentoDeTitulos::Boleto) return TemDireito("CprAlterarReceber");
    return documento == TDocumentoDeTitulos::Recibo || TemDireito("CprImprimirReceber");
}

}  // namespace torvic
