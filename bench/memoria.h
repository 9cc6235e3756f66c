#pragma once

#include <sys/resource.h>

namespace torvic {

/// The most that this process has held so far.
inline double PicoDeMemoriaEmMb() {
    rusage uso{};
    getrusage(RUSAGE_SELF, &uso);
    return static_cast<double>(uso.ru_maxrss) / 1024;
}

}  // namespace torvic
