#pragma once

#include "finance/impressos/linhas.h"
#include "platform/report/leiaute/layout.h"

namespace torvic {

enum class TListagem { Analitica, BoletosEmitidos, Sintetica, SinteticaSemQuebrar, ComHistorico, Romaneio };

/// "Fornecedor", "Cliente" or "Vendedor".
QString RotuloDaParte(TTipoTitulo tipo);

/// A listing as the program itself lays it out.
TLayout MontaImpressao(TListagem listagem, const TTitulosAListar& titulos);

}  // namespace torvic
