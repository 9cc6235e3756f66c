#pragma once

#include <QString>

namespace torvic {

/// False only when the test was made and failed, after the user gave up retrying. The test needs an address in
/// `servicos.ini`, and either `exigir` or the switch "testeinternetligada".
bool InternetAtiva(bool exigir = false);

/// Whether the text is one or more addresses separated by ";". A refusal is explained to the user.
bool ValidaEmail(const QString& email, bool obrigatorio = false);

}  // namespace torvic
