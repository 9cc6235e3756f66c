/*
 * Builds the surroundings of a test program, in an order that matters: the screen description and
 * the environment variables come before `QApplication`, whose constructor loads the platform
 * plugin that reads them, and the program folder, the interface and the robot come after it.
 */
#include "support/ambiente.h"

#include <QFile>

#include "common/chaves/definicoes.h"
#include "core/janelas/telas.h"
#include "platform/system/arquivos/pasta.h"
#include "support/robo.h"

namespace torvic {

TAmbienteDeTeste::TAmbienteDeTeste(int& argc, char** argv) {
    QFile tela(pasta_.filePath("tela.json"));
    tela.open(QIODevice::WriteOnly);
    QStringList telas;
    // Screens stand edge to edge: with two of 1366x768, screen 0 starts at x 0 and screen 1 at x
    // 1366.
    for (int i = 0; i < TelasDeTeste; ++i) {
        telas << QString(R"({"name": "%1", "x": %2, "width": %3, "height": %4, )"
                         R"("logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1})")
                     .arg(i)
                     .arg(i * TelaDeTeste.width())
                     .arg(TelaDeTeste.width())
                     .arg(TelaDeTeste.height());
    }
    tela.write("{\"screens\": [" + telas.join(',').toUtf8() + "]}");
    tela.close();
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + tela.fileName().toLocal8Bit());
    qputenv("XDG_RUNTIME_DIR", QFile::encodeName(pasta_.path()));
    // The offscreen platform warns of every window operation that it lacks.
    static const QtMessageHandler padrao =
        qInstallMessageHandler([](QtMsgType tipo, const QMessageLogContext& contexto, const QString& texto) {
            if (texto.startsWith(AvisoChaveIndefinida)) ADD_FAILURE() << texto.toStdString();
            // A handler is a plain function pointer, so the lambda can capture nothing; it reaches
            // `padrao` because that is static.
            if (!texto.startsWith("This plugin does not support")) padrao(tipo, contexto, texto);
        });
    aplicacao_ = std::make_unique<QApplication>(argc, argv);
    DefinePastaPrograma(pasta_.filePath("Pasta Torvic"));
    PreparaInterface();
    TRobo::Instala();
}

TAmbienteDeTeste::~TAmbienteDeTeste() = default;

}  // namespace torvic
