#include "benchmarks/running_game.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "tests/journeys/journey_driver.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

void Frame(benchmark::State& state) {
    RunningGame game;
    for (auto _ : state)
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
}

/// Counts how many frames a window would have to paint within ten seconds while nobody touches the screen.
void CountPaintedFrames(benchmark::State& state, const char* dialog) {
    RunningGame game{LocalServer::Beginning{.livingRoom = 4, .crew = 1}};
    JourneyDriver player{[&](double seconds) { game.Play(seconds); }};
    if (dialog)
        player.Tap(dialog);
    game.Play(5);
    for (auto _ : state) {
        int count = 0;
        uint64_t shown = Screen::PictureVersion();
        for (double seconds = 0; seconds < 10; seconds += RunningGame::frameSeconds) {
            game.Play(RunningGame::frameSeconds);
            if (std::exchange(shown, Screen::PictureVersion()) != Screen::PictureVersion())
                ++count;
        }
        state.counters["painted frames"] = count;
    }
}

void Rest(benchmark::State& state) {
    CountPaintedFrames(state, nullptr);
}

void DialogRest(benchmark::State& state) {
    CountPaintedFrames(state, "Chat");
}

/// Measures frames in which a finger drags the house back and forth, so that everything moves.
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

/// Measures how long the game needs to start again in the same process. The frames follow each other without the usual
/// pause, so animations end much sooner than in real time.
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
BENCHMARK(Rest)->Name("Home/Rest")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(DialogRest)->Name("Home/DialogRest")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PanningFrame)->Name("Home/PanningFrame")->Iterations(3600)->Unit(benchmark::kMicrosecond);
BENCHMARK(SecondLaunch)->Name("Home/SecondLaunch")->Iterations(3)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Pellory
