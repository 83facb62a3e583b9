#include "app/launch_settings.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "engine/input/input.h"
#include "engine/render/composer.h"
#include "engine/scene/scene_manager.h"
#include "foundation/singletons/singleton_utility.h"
#include "game/boot/game_registration.h"
#include "game/boot/startup/login_controller.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "localserver/server.h"
#include "platform/storage/device_storage.h"
#include "runtime/clock.h"
#include "runtime/console.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

// The whole client against the local server, with a new player's home on the screen.

namespace Pellory {
namespace {

constexpr double frameSeconds = 1.0 / 60;

struct Folder {
    ~Folder() { std::filesystem::remove_all(path); }

    std::filesystem::path path = std::filesystem::temp_directory_path() / Format("pellory-home-{0}", getpid());
};

class Game {
public:
    Game() {
        Console::SetFilter(LogType::Error);
        // The game's time starts again, on this clock.
        FrameLoop::Shutdown();
        RegisterGameTypes(TypeRegistry::Instance());
        LaunchSettings::serverConfiguration = RemoteClientConfiguration::Load(server.WriteClientConfiguration());
        SceneManager::LoadScene("Splash");
        Play(5);
        SceneManager::FindComponent<LoginController>()->OnNewUserPlayClicked();
        AwaitHome();
        Play(3);
    }

    ~Game() {
        Quit();
        LaunchSettings::serverConfiguration = nullptr;
    }

    /// All of a frame but the rasterising. Returns the triangles that it would draw.
    size_t RunFrame() {
        clock.AdvanceSeconds(frameSeconds);
        FrameLoop::RunFrame();
        return Composer::Compose().back().Vertices().size() / 3;
    }

    void AwaitHome() {
        while (!SceneTransitionController::IsHomeSceneRunning())
            Play(frameSeconds);
    }

    static void Quit() {
        FrameLoop::Quit();
        SingletonUtility::ClearSingletonInstances();
    }

private:
    /// Far faster than real time, but not so fast that calls time out.
    void Play(double seconds) {
        for (; seconds > 0; seconds -= frameSeconds) {
            MainThread::WaitForWork(TimeSpan::FromMilliseconds(1));
            RunFrame();
        }
    }

    ManualClock clock;
    Folder folder;
    DeviceStorage storage{folder.path};
    LocalServer::Server server{{.folder = folder.path / "server"}};
};

void Frame(benchmark::State& state) {
    Game game;
    for (auto _ : state)
        state.counters["triangles"] = static_cast<double>(game.RunFrame());
}

/// A finger drags the house to and fro, so that everything moves in every frame.
void PanningFrame(benchmark::State& state) {
    Game game;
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
    Game game;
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
