/*
 * Gives the exporters one way to walk a page range and one way to collect upright texts with their
 * boxes moved to the baseline.
 */
#include "platform/report/formatos/comum.h"

#include "base/erro.h"
#include "platform/report/metrica.h"

namespace torvic {

void ParaCadaPagina(const TDocumento& documento, const TExportacao& como, const std::function<void(int)>& acao) {
    // The range is cut before the first call, so `acao` gets numbers that exist and an empty range
    // throws without calling it.
    const auto [de, ate] = como.Paginas.Em(documento);
    for (int pagina = de; pagina <= ate; ++pagina) {
        acao(pagina);
        if (como.Progresso) como.Progresso(pagina - de + 1, ate - de + 1);
    }
}

std::vector<TOpTexto> TextosDe(std::span<const TOperacao> operacoes) {
    std::vector<TOpTexto> textos;
    for (const TOperacao& op : operacoes) {
        const auto* texto = std::get_if<TOpTexto>(&op);
        if (texto && !texto->Girado)
            textos.emplace_back(*texto).Caixa.translate(0, TMetrica::De(texto->Fonte).Ascendente());
    }
    return textos;
}

}  // namespace torvic
