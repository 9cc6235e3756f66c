#pragma once

// What is made from an income statement: a chart, a print and the list of the titles behind a figure.

#include "core/navegacao.h"
#include "finance/dre/demonstrativo.h"
#include "platform/widgets/controles/grafico.h"
#include "reports/modelos.h"

namespace torvic {

inline const QString TituloDoDre = "DRE - Demonstrativo resultado do exercício";

/// "período de 01/02/2024 até 30/04/2024 | empresas despesa(MATRIZ) | empresas receita(MATRIZ)"
QString DescricaoDoDre(const TPedidoDre& pedido);

/// One row across the months, and its average.
TDadosGrafico GerarGraficoDre(const TDemonstrativo& dre, const TLinhaDre& linha);

/// Refuses more than twelve months, with the focus on `foco`.
TPedidoFast ImpressaoDoDre(const TDemonstrativo& dre, QWidget* foco = nullptr);

/// The titles of a result centre in a month. A list holds open titles or settled ones, so it asks which when the figure
/// adds both. Refuses a user who may not see them.
TAberturaDocumento TitulosDaCelula(const TDemonstrativo& dre, const TLinhaDre& linha, TData mes);

}  // namespace torvic
