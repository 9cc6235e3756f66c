#include "support/ambiente.h"

namespace torvic {

TAmbienteDeTeste::TAmbienteDeTeste(int& argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    aplicacao_ = std::make_unique<QApplication>(argc, argv);
}

TAmbienteDeTeste::~TAmbienteDeTeste() = default;

}  // namespace torvic
