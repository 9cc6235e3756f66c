#include <QApplication>

#include "app/inicio/programa.h"

int main(int argc, char** argv) {
    const QApplication aplicacao(argc, argv);
    // By now Qt has taken its own options out.
    return torvic::ExecutaPrograma(QApplication::arguments().mid(1));
}
