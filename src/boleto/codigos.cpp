#include "boleto/codigos.h"

#include "boleto/texto.h"

namespace torvic::boleto {

std::string OutrosMotivos(std::string_view codigo) {
    return ZerosAEsquerda(codigo, 2) + " - Outros Motivos";
}

std::string OutrosMotivos(int codigo) {
    return OutrosMotivos(std::to_string(codigo));
}

std::string DescreveMotivo(TMotivos tabela, std::string_view codigo, std::string_view padrao) {
    for (const TMotivo& motivo : tabela) {
        if (!EstaNaLista(codigo, motivo.Codigos)) continue;
        if (!motivo.Texto.empty()) return std::string(motivo.Texto);
        return "Motivo " + ZerosAEsquerda(codigo, 2) + " (consulte o manual do banco)";
    }
    return std::string(padrao);
}

std::string DescreveMotivo(TMotivos tabela, int codigo, std::string_view padrao) {
    return DescreveMotivo(tabela, std::to_string(codigo), padrao);
}

std::string DescreveMotivo(TMotivos tabela, int codigo) {
    const std::string texto = DescreveMotivo(tabela, codigo, {});
    return texto.empty() ? OutrosMotivos(codigo) : texto;
}

}  // namespace torvic::boleto
