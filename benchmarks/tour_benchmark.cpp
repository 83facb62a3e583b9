#include "runtime/error.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <map>
#include <sstream>

namespace Pellory {
namespace {

constexpr int tourCount = 5;

/// The results of one or more tours, in which a simulated player visits the game's screens one after the other.
/// `worstFrames` maps the name of each place on the tour to the milliseconds of the worst frame, with one value for
/// each visit.
struct Results {
    std::map<std::string, std::vector<double>> worstFrames;
    std::map<std::string, int> mostDrawCalls;
    std::vector<double> peakMegabytes;
};

/// The output of a process that makes a tour through the game's screens. The destructor waits until the process has
/// ended.
using Tour = std::unique_ptr<FILE, decltype(&pclose)>;

/// Starts a tour through the game's screens in a process of its own, so that no cache has been filled before. `manner`
/// contains the arguments that follow "--tour".
Tour StartTour(const std::string& manner) {
    const std::string command = "'" + std::filesystem::read_symlink("/proc/self/exe").native() + "' --tour " + manner;
    return {popen(command.c_str(), "r"), &pclose};
}

/// Adds the results of a tour through the game's screens to `results`. Waits until the tour's process has ended, and
/// returns false if it has failed.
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

/// Measures the main thread's processor time in the slowest frame of a tour through the game's screens. Creating
/// textures and filling pixels aren't included. Since a busy machine disturbs single frames, the median of several
/// tours is used for each screen.
void WorstFrame(benchmark::State& state) {
    for (auto _ : state) {
        // All tours run at the same time, since they mostly wait for the next frame.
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

/// Measures the peak memory of the client and its local server while a simulated player visits the game's screens,
/// which are not painted. The player visits them twice. The second time should not need more memory than the first.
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
