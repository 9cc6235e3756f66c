#include <gmock/gmock.h>

#include "app/falhas/operador.h"
#include "support/ambiente.h"

/// This program is both the tests and, started again by them, the clerks' computers.
int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const torvic::TAmbienteDeTeste ambiente(argc, argv);
    const QStringList argumentos = QCoreApplication::arguments();
    return argumentos.value(1) == "--operador" ? torvic::AtendeOrdens(argumentos.value(2)) : RUN_ALL_TESTS();
}
