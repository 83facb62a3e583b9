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
    std::vector<double> peakMegabytes;
};

/// What a process prints, which ends before this does.
using Tour = std::unique_ptr<FILE, decltype(&pclose)>;

/// In a process of its own, in which no cache is warm.
Tour StartTour(const std::string& manner) {
    const std::string command = "'" + std::filesystem::read_symlink("/proc/self/exe").native() + "' --tour " + manner;
    return {popen(command.c_str(), "r"), &pclose};
}

/// Waits for its end. False if it broke off.
bool AddTour(Results& results, Tour tour) {
    char line[256];
    while (tour && fgets(line, sizeof line, tour.get())) {
        std::istringstream words(line);
        double milliseconds = 0, megabytes = 0;
        int drawCalls = 0;
        std::string kind, name;
        std::getline(words >> milliseconds >> drawCalls >> megabytes >> kind >> std::ws, name);
        results.worstFrames[name].push_back(milliseconds);
        results.peakMegabytes.push_back(megabytes);
        results.mostDrawCalls[kind] = std::max(results.mostDrawCalls[kind], drawCalls);
    }
    return tour && pclose(tour.release()) == 0;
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
        // All at once, since most of a frame's time passes in waiting for the next.
        std::vector<Tour> tours;
        for (int i = 0; i < tourCount; ++i)
            tours.push_back(StartTour("1 painted"));
        Results results;
        bool isWhole = true;
        for (Tour& tour : tours)
            isWhole = AddTour(results, std::move(tour)) && isWhole;
        if (!isWhole) {
            state.SkipWithError("A tour broke off");
            continue;
        }
        double worst = 0;
        for (const auto& [name, milliseconds] : results.worstFrames) {
            if (const double median = MedianOf(milliseconds); median > worst) {
                worst = median;
                state.SetLabel(name);
            }
        }
        state.SetIterationTime(worst / 1000);
        for (const auto& [kind, count] : results.mostDrawCalls)
            state.counters[kind + " calls"] = count;
    }
}

/// Of the client, headless, and its local server. A second round should need no more than the first.
void PeakMemory(benchmark::State& state) {
    for (auto _ : state) {
        Results results;
        if (!AddTour(results, StartTour("2 headless"))) {
            state.SkipWithError("The tour broke off");
            continue;
        }
        state.counters["MB after one round"] = results.peakMegabytes[results.peakMegabytes.size() / 2 - 1];
        state.counters["MB after two"] = results.peakMegabytes.back();
    }
}

BENCHMARK(WorstFrame)->Name("Tour/WorstFrame")->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(PeakMemory)->Name("Tour/PeakMemory")->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

} // namespace
} // namespace Pellory
