/*
 * Reports the first row of a table check's answer that speaks against the table.
 */
#include "platform/sql/defeito.h"

#include "platform/texto.h"

namespace torvic {

QString DefeitoEm(const TResultado& conferencia) {
    for (const TLinha& linha : conferencia) {
        const QString tipo = linha["Msg_type"].Texto();
        const QString texto = linha["Msg_text"].Texto();
        const bool sa = texto == "OK" || texto == "Table is already up to date";
        // Rows of other types are passed over, whatever their text says.
        if (Iguais(tipo, "error") || (Iguais(tipo, "status") && !sa)) return texto;
    }
    return {};
}

}  // namespace torvic
