#pragma once

#include "maintenance/troca/incorporacao.h"

/// Merging a package that was downloaded. The company of the scope is the branch, on both sides.
///
/// A package that is damaged, of other tables or of another company throws `TArquivoRecusado`, with nothing changed.
namespace torvic {

TRelato IncorporaPacoteDaMatriz(TBancoDeCaptura& captura, const QString& zip, const TEscopo& escopo);

/// Deletes the package when every kind of data came in.
TRelato IncorporaPacoteDaFilial(TBancoDeCaptura& captura, const QString& zip, const TEscopo& escopo, TData hoje);

}  // namespace torvic
