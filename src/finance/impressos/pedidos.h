#pragma once

// The printouts of titles that are templates. Each routine gathers the data for `ImprimeFast`, or else refuses.

#include "finance/impressos/listagens.h"
#include "finance/titulos/titulo.h"
#include "reports/modelos.h"

namespace torvic {

/// The template's version of a listing. The roster has none.
TPedidoFast MontarCprFast(TListagem listagem, const TTitulosAListar& titulos);

/// One invoice for the marked titles, which must be of one client. A refusal focuses `foco`.
TPedidoFast GerarFaturaCompleta(const std::vector<TTitulo>& marcados, QWidget* foco = nullptr);

/// A cross table with a column for each party, up to 13, and a row for each month of the due date.
TPedidoFast TotalPorParte(const TSelecao& lista, TTipoTitulo tipo, const QString& descricaoFiltro);

/// How a list of receivables goes out: to the client whose they all are, if there is one.
TSaidaRelatorio SaidaDaLista(const TSelecao& lista, TTipoTitulo tipo);

/// What "Listagem Fr3" and the firm's own templates read: the list, with `repetido` as a listing has it, and the
/// records of `atual`'s party and company. Should that title have left the list since by a correction, such as one that
/// gave it to somebody else, and all of the list be of one party, they are that party's.
TDbFrp DadosDoFinanceiro(TSelecao lista, TTipoTitulo tipo, const TTitulo& atual);

}  // namespace torvic
