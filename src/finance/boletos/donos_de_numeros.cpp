#include "finance/boletos/donos_de_numeros.h"

namespace torvic {

using enum TTipoTitulo;

TSql TituloDaConta(const TSql& daConta, std::initializer_list<TTipoTitulo> tipos) {
    QStringList codigos;
    for (const TTipoTitulo tipo : tipos) codigos += CodigosDoTipo(tipo);
    // A split's sources are "DISTRIBUIDO" too, with "{M}" in their link. Old rows have no link, only their document.
    const TSql copia{
        "vinculo<=>'B' or (tipolancamento<=>? and concat(tipo) in (?) and if(documentoauxiliar<>'',"
        "locate('{M}',documentoauxiliar)=0,left(documento,3)<=>'RT-' or right(documento,2)<=>'-D'))",
        Lancamento::Distribuido, CodigosDoTipo(Recebido)};
    // The concat keeps the server on the index of the numbers, and off that of the types.
    return {"? and concat(tipo) in (?) and not (?)", daConta, codigos, copia};
}

std::vector<std::pair<const char*, TSql>> DonosDeNumeros(const TContasDoBanco& contas,
                                                         std::initializer_list<TTipoTitulo> presentes) {
    return {{"recpag", TituloDaConta(contas.Titulos("recpag"), presentes)},
            {"hstconta", TituloDaConta(contas.Titulos("hstconta"), {Receber, Recebido, Perdido})},
            {"hstcobra", contas.Titulos("hstcobra")}};
}

}  // namespace torvic
