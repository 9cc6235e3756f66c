#pragma once

namespace torvic {

/// The database in which a table lives.
enum class TLocalTabela {
    Rede,     ///< the firm's data, shared by all workstations
    Local,    ///< this workstation's settings
    Tmp,      ///< this workstation's work tables
    RedeTmp,  ///< work tables that must be joined with the firm's data
};

}  // namespace torvic
