#pragma once

namespace torvic {

/// Shows the card with the maker's support contacts: the picture "telefonetorvic.bmp" of the program folder.
void MostraTelefonesTorvic();

}  // namespace torvic
