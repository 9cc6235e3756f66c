#pragma once

namespace torvic {

class TErroSql;

/// Whether the statement failed because the server's disk is full.
bool DiscoCheio(const TErroSql& erro);

}  // namespace torvic
