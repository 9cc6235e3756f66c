#pragma once

#include <QApplication>
#include <memory>

namespace torvic {

/// What every test and benchmark program runs inside: a Qt application that needs no display.
class TAmbienteDeTeste {
public:
    TAmbienteDeTeste(int& argc, char** argv);
    ~TAmbienteDeTeste();

private:
    std::unique_ptr<QApplication> aplicacao_;
};

}  // namespace torvic
