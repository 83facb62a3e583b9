#include "runtime/error.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <map>
#include <sstream>

namespace Pellory {
namespace {

constexpr int tourCount = 5;

/// By place, and then from tour to tour.
struct Results {
    std::map<std::string, std::vector<double>> worstFrames;
    std::map<std::string, int> mostDrawCalls;
};

/// In a process of its own, in which no cache is warm.
void AddTour(Results& results) {
    const std::string command = "'" + std::filesystem::read_symlink("/proc/self/exe").native() + "' --tour";
    const std::unique_ptr<FILE, decltype(&pclose)> output(popen(command.c_str(), "r"), &pclose);
    char line[256];
    while (output && fgets(line, sizeof line, output.get())) {
        std::istringstream words(line);
        double milliseconds = 0;
        int drawCalls = 0;
        std::string kind, name;
        std::getline(words >> milliseconds >> drawCalls >> kind >> std::ws, name);
        results.worstFrames[name].push_back(milliseconds);
        results.mostDrawCalls[kind] = std::max(results.mostDrawCalls[kind], drawCalls);
    }
}

double MedianOf(std::vector<double> values) {
    const auto middle = values.begin() + std::ssize(values) / 2;
    std::ranges::nth_element(values, middle);
    return *middle;
}

/// The main thread's work in the worst frame, with all that drawing takes but the filling of pixels. A busy machine
/// disturbs single frames, so each place counts with its median over a few tours.
void WorstFrame(benchmark::State& state) {
    for (auto _ : state) {
        Results results;
        for (int tour = 0; tour < tourCount; ++tour)
            AddTour(results);
        double worst = 0;
        for (const auto& [name, milliseconds] : results.worstFrames) {
            if (const double median = MedianOf(milliseconds); median > worst) {
                worst = median;
                state.SetLabel(name);
            }
        }
        if (results.worstFrames.empty())
            state.SkipWithError("The tour did not run");
        state.SetIterationTime(worst / 1000);
        for (const auto& [kind, count] : results.mostDrawCalls)
            state.counters[kind + " calls"] = count;
    }
}

BENCHMARK(WorstFrame)->Name("Tour/WorstFrame")->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Pellory
