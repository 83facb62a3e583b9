#include "benchmarks/tour.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <string_view>

int main(int argc, char** argv) {
    // Makes one tour through the game instead of running the benchmarks. The benchmarks in `tour_benchmark.cpp` start
    // this program again for each tour, so that no cache has been filled before.
    if (argc == 4 && std::string_view(argv[1]) == "--tour") {
        Pellory::RunTour(std::atoi(argv[2]), std::string_view(argv[3]) == "painted");
        return 0;
    }
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv))
        return 1;
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
}
