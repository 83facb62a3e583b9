#include "benchmarks/running_game.h"
#include "engine/input/input.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

void Frame(benchmark::State& state) {
    RunningGame game;
    for (auto _ : state)
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
}

/// A finger drags the house to and fro, so that everything moves in every frame.
void PanningFrame(benchmark::State& state) {
    RunningGame game;
    const Vector2 start{375, 400};
    Input::FeedPress(start);
    float turn = 0;
    for (auto _ : state) {
        Input::FeedMove(start + Vector2{80 * std::sin(turn += 0.05f), 0});
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
    }
}

/// Scripted fades count a millisecond for each of their frames. Fonts and data files are warm.
void SecondLaunch(benchmark::State& state) {
    RunningGame game;
    for (auto _ : state) {
        state.PauseTiming();
        game.Quit();
        state.ResumeTiming();
        SceneManager::LoadScene("Splash");
        game.AwaitHome();
    }
}

BENCHMARK(Frame)->Name("Home/Frame")->Iterations(3600)->Unit(benchmark::kMicrosecond);
BENCHMARK(PanningFrame)->Name("Home/PanningFrame")->Iterations(3600)->Unit(benchmark::kMicrosecond);
BENCHMARK(SecondLaunch)->Name("Home/SecondLaunch")->Iterations(3)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Pellory
