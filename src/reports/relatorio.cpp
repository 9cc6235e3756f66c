/*
 * Lays a report out and sends its pages to a viewer, the printer or files. `PreparaRelatorio`
 * keeps the layout's paper, while `Imprime` first refits it to the printer's. Both prepare all
 * pages before any output, and stop with a warning when there are none.
 */
#include "reports/relatorio.h"

#include "core/mensagem.h"
#include "platform/dataset/dataset.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "reports/impressoras.h"
#include "reports/visor/gravacao.h"
#include "reports/visor/visores.h"

namespace torvic {

TDocumento PreparaComProgresso(const TLayout& layout) {
    const TCursorEspera espera;
    TTrabalhoLongo progresso("Preparando o relatório");
    return Prepara(layout, progresso.Andamento());
}

void AvisaSemRegistros() {
    Adverte("Não foi encontrado registro para os dados informados!!!)");
}

void PreparaRelatorio(const TLayout& layout, const TSaidaRelatorio& saida) {
    TDocumento documento = PreparaComProgresso(layout);
    // Done before the check for pages, so the dataset is moved even when the report turns out
    // empty.
    if (saida.Dataset && saida.RecnoRetorno > 0)
        saida.Dataset->Localiza("recno", saida.RecnoRetorno);
    else if (saida.Dataset)
        saida.Dataset->Primeiro();
    if (documento.Paginas.empty()) return AvisaSemRegistros();

    switch (saida.Modo) {
        // Returns without `VoltaAoChamador`, as the viewer is still open; the other modes go back
        // to the caller below.
        case TModoRelatorio::Visualizar: return (new TPreImprimeNovo(std::move(documento), saida))->Mostra();
        case TModoRelatorio::Imprimir: ImprimePaginas(documento, {.Copias = std::max(1, saida.Copias)}); break;
        case TModoRelatorio::Tablet:
            ExportaRelatorioImagem(documento, TDestinoImagem::Listagem, saida.NomeArquivo);
            break;
        case TModoRelatorio::Email: ExportaRelatorioImagem(documento, TDestinoImagem::Email, saida.NomeArquivo); break;
    }
    VoltaAoChamador(saida);
}

void Imprime(TLayout layout, const TSaidaImprime& saida) {
    // Read before the paper changes, because it depends on the paper and the content must keep
    // this width.
    const double largura = layout.LarguraUtil();
    const bool deitado = !saida.NotaFiscal && layout.Papel.width() > layout.Papel.height();
    layout.Papel = deitado ? LeTamanhoPapel().transposed() : LeTamanhoPapel();
    if (!saida.Papel.isEmpty()) layout.Papel = saida.Papel;
    if (saida.NotaFiscal) layout.Margens.setLeft(std::max(0.0, (layout.Papel.width() - largura) / 2));
    // The right margin takes up the difference. Content 180 wide on paper of 210 gets 15 on each
    // side as an invoice; otherwise a left margin of 10 stays and the right becomes 20.
    layout.Margens.setRight(layout.Papel.width() - layout.Margens.left() - largura);

    TDocumento documento = PreparaComProgresso(layout);
    if (documento.Paginas.empty()) return AvisaSemRegistros();
    if (!saida.Visualizar) return static_cast<void>(ImprimePaginas(documento));
    if (auto* anterior = FormAberto<TPreImprime>()) anterior->close();
    (new TPreImprime(std::move(documento), {.AssociadoPendente = saida.AssociadoPendente}))->Mostra();
}

bool ExportaRelatorioImagem(const TDocumento& documento, TDestinoImagem destino, const QString& nome) {
    return Protege([&] {
        GravaPdfEImagens(documento, destino == TDestinoImagem::Email ? "brisa/email/" : "tablet/",
                         nome.isEmpty() ? "relimg" : nome, destino == TDestinoImagem::Modelo);
    });
}

}  // namespace torvic
