#pragma once

#include <QDeadlineTimer>
#include <QThread>

#include "db/conexoes.h"

namespace torvic {

/// Waits until the server has cleared away what the preparation wrote over. For seconds after a million titles got
/// their identities, whatever looks for one without an identity still reads through all those that had none, as each
/// command on titles does.
inline void AguardaLimpeza() {
    const QDeadlineTimer prazo(120'000);
    while (TcDb->Rede
               .Valor("select variable_value from information_schema.global_status where "
                      "variable_name='innodb_history_list_length'")
               .Inteiro() > 0) {
        if (prazo.hasExpired()) throw TErro("the server does not clear away what was written over");
        QThread::msleep(20);
    }
}

}  // namespace torvic
