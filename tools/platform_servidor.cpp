// Runs a command with one database server for all the test programs that it starts.

#include <QCoreApplication>
#include <QProcess>
#include <iostream>

#include "support/servidor.h"

int main(int argc, char** argv) try {
    const QCoreApplication aplicacao(argc, argv);
    const QStringList comando = aplicacao.arguments().mid(1);
    if (comando.isEmpty()) throw torvic::TErro("usage: tool_platform_servidor COMMAND [ARGUMENT...]");

    const torvic::TServidorDescartavel servidor;
    qputenv("TORVIC_TEST_SOCKET", servidor.Socket().toUtf8());
    return QProcess::execute(comando.first(), comando.mid(1)) == 0 ? 0 : 1;
} catch (const std::exception& erro) {
    std::cerr << erro.what() << '\n';
    return 2;
}
