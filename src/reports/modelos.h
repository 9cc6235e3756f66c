#pragma once

// Reports kept as templates (docs/reports.md). The built-in ones are in src/reports/resources/modelos/.
//
//     ImprimeFast({.Modelo = "recibo.fr3", .Dados = {DadosDe(titulos), LinhaUnica({{"extenso", extenso}})}});

#include "platform/report/dados_banco.h"
#include "reports/carga_de_modelos.h"

namespace torvic {

/// Runs a template; its viewer waits until it is closed. False, after a message, when the template is missing or
/// broken or the output failed, and also when the user gave up saving the print as a PDF.
bool ImprimeFast(const TPedidoFast& pedido);

}  // namespace torvic
