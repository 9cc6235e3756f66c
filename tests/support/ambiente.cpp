#include "support/ambiente.h"

#include "platform/system/pasta.h"

namespace torvic {

TAmbienteDeTeste::TAmbienteDeTeste(int& argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    aplicacao_ = std::make_unique<QApplication>(argc, argv);
    DefinePastaPrograma(pasta_.filePath("Pasta Torvic"));
}

TAmbienteDeTeste::~TAmbienteDeTeste() = default;

}  // namespace torvic
