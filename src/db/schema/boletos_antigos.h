#pragma once

namespace torvic {

/// Writes into `fatotitulo`, which is still empty, the slips that an installation issued before it kept such facts: the
/// numbers up to each account's last that one title alone bears there. Of a number that several titles bear, the next
/// return decides. Also the fees and interest that returns posted, so that none posts them again.
void LembraBoletos();

}  // namespace torvic
