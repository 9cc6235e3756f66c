/*
 * Builds the sort key that picks one row among namesakes of several companies.
 */
#include "db/schema/por_empresa.h"

namespace torvic {

// Own open gives 2*3=6, no company's open 3, own closed 2, no company's closed 1, another
// company's 0; ties go to the lowest `recno`.
TSql LinhasParaAEmpresa(const QString& tabela, const TSql& aberta, const TSql& empresa) {
    const TSql sua{"coalesce(?,'')", Identificador(tabela + ".empresa")};
    return {
        "if(?=coalesce(?,''),2,?='')*if(?,3,1) desc,?", sua, empresa, sua, aberta, Identificador(tabela + ".recno")};
}

}  // namespace torvic
