#pragma once

#include "platform/sql/transacao.h"

namespace torvic {

/// The named lock of whoever is writing activities, visits, messages or the registries, anywhere in the firm: all that
/// bears the names of clients, staff and companies besides the titles, and what changes these names. It is taken before
/// any other lock but that of the titles.
inline constexpr char TravaDasAtividades[] = "agenda";

/// The transaction of every command that writes activities, visits or messages. Such commands take turns, across the
/// firm, so none is undone as a deadlock, and a name that one has found registered is still that when it commits. The
/// user's own is the one that they have now.
class TTransacaoDeAtividades : public TTransacao {
public:
    TTransacaoDeAtividades();
};

}  // namespace torvic
