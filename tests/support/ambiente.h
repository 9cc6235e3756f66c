#pragma once

#include <QApplication>
#include <QTemporaryDir>
#include <memory>

namespace torvic {

/// A test program that wants another screen sets this before `main`.
inline constinit QSize TelaDeTeste{1366, 768};
/// How many of them stand side by side, in the same way.
inline constinit int TelasDeTeste = 1;

/// What every test and benchmark program runs inside: a Qt application that needs no display, and a program
/// folder of its own, with a capital and a blank in its name as users' folders have.
class TAmbienteDeTeste {
public:
    TAmbienteDeTeste(int& argc, char** argv);
    ~TAmbienteDeTeste();

private:
    QTemporaryDir pasta_;
    std::unique_ptr<QApplication> aplicacao_;
};

}  // namespace torvic
