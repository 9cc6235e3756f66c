#include <gmock/gmock.h>

#include <QApplication>
#include <QTemporaryDir>

#include "core/janelas/telas.h"
#include "platform/system/arquivos/pasta.h"

/// On the display at hand, and with no robot to answer the messages.
int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    const QTemporaryDir pasta;
    qputenv("HOME", QFile::encodeName(pasta.path()));
    qputenv("XDG_RUNTIME_DIR", QFile::encodeName(pasta.path()));
    const QApplication aplicacao(argc, argv);
    QApplication::setQuitOnLastWindowClosed(false);
    torvic::DefinePastaPrograma(pasta.filePath("Pasta Torvic"));
    torvic::PreparaInterface();
    return RUN_ALL_TESTS();
}
