#pragma once

namespace torvic {

/// Creates the folders of resources/pastas.txt under the program folder, on an installation that lacks them.
/// One that cannot be created is no error: whoever writes there reports it.
void CriarSubPasta();

}  // namespace torvic
