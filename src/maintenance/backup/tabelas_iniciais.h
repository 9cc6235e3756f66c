#pragma once

namespace torvic {

/// Takes in the lists of cities, countries, messages and tips that an installer left in the program folder as MyISAM
/// files, each only when the database has no such table yet, and deletes the files. A list that cannot be taken is
/// reported and left where it is. Call it before the structuring pass, which would create the tables.
void InstalaTabelasIniciais();

}  // namespace torvic
