#pragma once

namespace torvic {

/// Asks the maker's database for this module's version and, when that is newer, fetches the packages and starts the
/// updater. Nothing is unpacked unless its signature matches the public key of `servicos.ini`. With no address set it
/// returns at once; a failure is shown, and the login goes on.
void AtualizaVersao();

}  // namespace torvic
