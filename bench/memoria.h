#pragma once

#include <malloc.h>
#include <sys/resource.h>

#include <fstream>

namespace torvic {

/// The most that this process has held so far.
inline double PicoDeMemoriaEmMb() {
    rusage uso{};
    getrusage(RUSAGE_SELF, &uso);
    return static_cast<double>(uso.ru_maxrss) / 1024;
}

/// Leaves what the preparation held out of the peak. Returns what is held now.
inline double EsquecePicoDeMemoria() {
    malloc_trim(0);
    std::ofstream("/proc/self/clear_refs") << 5;
    return PicoDeMemoriaEmMb();
}

}  // namespace torvic
