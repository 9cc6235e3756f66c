#pragma once

#include <exception>
#include <stdexcept>

namespace torvic {

/// A failure whose text, in Portuguese and UTF-8, is fit to be shown to the user.
class TErro : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Ends the current event without a message: whatever had to be said was said before it was thrown.
/// It is no std::exception, so that a handler of errors never swallows it.
struct TAborto {};

[[noreturn]] inline void Aborta() {
    throw TAborto{};
}

}  // namespace torvic
