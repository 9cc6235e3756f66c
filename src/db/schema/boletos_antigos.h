#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// The condition of a title whose form of payment is no slip. Numbers of cheques and cards are typed in the same column
/// as a slip's, so that its number alone says nothing. Slips may have gone out before the form was changed.
TSql PagoSemBoleto();

/// Writes into `fatotitulo`, which is still empty, the slips that an installation issued before it kept such facts: the
/// numbers up to each account's last that one title alone bears there. Of a number that several titles bear, the next
/// return decides. Also the fees and interest that returns posted, so that none posts them again.
void LembraBoletos();

}  // namespace torvic
