#pragma once

namespace torvic {

/// Lists the training videos of the lesson database named in `servicos.ini`, and plays them in the browser.
void MostraVideoAulas();

}  // namespace torvic
