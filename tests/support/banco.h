#pragma once

#include <gtest/gtest.h>

#include "base/data.h"
#include "db/conexoes.h"

namespace torvic {

/// Points `TcDb` at this program's own two databases on the test server, both empty, as on the computer that holds the
/// data, and fixes the clock at `HojeDoTeste`, 10:20:30.
void ConectaBancoDeTeste();

inline const TData HojeDoTeste{2024, 3, 15};

/// Stops the server's clock for every connection of `TcDb`, reconnected or not, and reads it into `Variaveis`.
void FixaRelogio(TData data, THora hora = {10, 20, 30});

/// The details of this month's log rows of that operation (case apart), or of all; oldest first.
QStringList LinhasDoLog(const QString& operacao = {});

/// Each test starts with empty databases.
class TTesteComBanco : public testing::Test {
protected:
    TTesteComBanco() { ConectaBancoDeTeste(); }
};

}  // namespace torvic
