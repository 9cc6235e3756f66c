/*
 * Runs a template from request to output. `ImprimeFast` prepares the pages and, if there are any,
 * hands them to `DaSaida`, which shows, exports or prints them. Both stages run inside `Protege`,
 * so a failure becomes a false result.
 */
#include "reports/modelos.h"

#include "reports/editor_modelos/editor_modelo.h"
#include "reports/impressoras.h"
#include "reports/relatorio.h"
#include "reports/visor/visores.h"

namespace torvic {
namespace {

bool DaSaida(TDocumento documento, const TSaidaRelatorio& saida) {
    switch (saida.Modo) {
        case TModoRelatorio::Visualizar: TPreImprimeFast(std::move(documento), saida).Executa(); return true;
        case TModoRelatorio::Tablet:
            return ExportaRelatorioImagem(documento, TDestinoImagem::Modelo, saida.NomeArquivo);
        case TModoRelatorio::Email: return ExportaRelatorioImagem(documento, TDestinoImagem::Email, saida.NomeArquivo);
        case TModoRelatorio::Imprimir: break;
    }
    Impressoras.NomeImpressoraAtual = Impressoras.ImpressoraEscolhida;
    // One job for each copy, so that a receipt printer cuts between them.
    const int copias = GuardaImpressoraAtual() == ImpressoraPdf ? 1 : saida.Copias;
    // Prints all copies but the last, whose result is the one returned. Three copies are two here
    // and one below; 0 or less still prints one.
    for (int copia = 1; copia < copias; ++copia) ImprimePaginas(documento);
    return ImprimePaginas(documento);
}

}  // namespace

bool ImprimeFast(const TPedidoFast& pedido) {
    // This title opens the template in the editor and prints nothing.
    if (pedido.TituloPrincipal == "DESIGNREPORT") return Protege([&] { TEditorModelo(pedido).Executa(); });
    TDocumento documento;
    if (!Protege([&] { documento = PreparaComProgresso(CarregaModelo(pedido)); })) {
        if (pedido.ControleFoco) Foco(pedido.ControleFoco);
        return false;
    }
    // Kept apart from the result of `Protege`, which doesn't tell an empty report from one that
    // went out.
    bool saiu = false;
    Protege([&] {
        if (documento.Paginas.empty()) return AvisaSemRegistros();
        saiu = DaSaida(std::move(documento), pedido.Saida);
    });
    return saiu;
}

}  // namespace torvic
