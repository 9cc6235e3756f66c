#pragma once

#include "platform/report/dados.h"

namespace torvic {

/// The heading that templates get: one row with `logomarca`, `empresanomecompleto`, `vendadados` and `vendamensagem`.
/// For a company without a logo they are the firm's, and `empresa` names the firm too. One with a logo but without a
/// full name has its registered name and address.
std::shared_ptr<TDados> TimbreDaEmpresa(const QString& empresa);

/// The same for a paper that a client signs or keeps: each of several companies has its own name and address there,
/// also beside the firm's logo.
std::shared_ptr<TDados> TimbreDoEmitente(const QString& empresa);

}  // namespace torvic
