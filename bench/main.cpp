#include <benchmark/benchmark.h>

#include "support/ambiente.h"

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    torvic::TAmbienteDeTeste ambiente(argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
}
