#pragma once

#include "app/launch_settings.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "engine/render/composer.h"
#include "engine/scene/scene_manager.h"
#include "foundation/singletons/singleton_utility.h"
#include "game/boot/game_registration.h"
#include "game/boot/startup/login_controller.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "platform/storage/device_storage.h"
#include "runtime/clock.h"
#include "runtime/console.h"
#include "tests/localserver/test_server.h"

#include <unistd.h>

namespace Pellory {

/// The whole client, connected to a local server. It shows the home of a new player. The server is a quiet world.
class RunningGame {
public:
    static constexpr double frameSeconds = 1.0 / 60;

    /// Starts the game with a new player. `equip` can give them more than players usually have at the start.
    explicit RunningGame(const std::function<void(const LocalServer::Player&)>& equip = {}) {
        if (equip)
            server.OnNewPlayer(equip);
        Start();
    }

    explicit RunningGame(const LocalServer::Beginning& beginning) {
        server.SetBeginning(beginning);
        Start();
    }

    ~RunningGame() {
        Quit();
        LaunchSettings::serverConfiguration = nullptr;
    }

    LocalServer::TestServer& Server() { return server; }

    /// Runs a frame without rasterising it. Returns the number of triangles that would be drawn on the screen.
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

    /// Runs the frames for this many seconds of game time, much faster than in real time. Before each frame, it waits
    /// up to a millisecond for the server's answers, so that calls don't time out.
    void Play(double seconds) {
        for (; seconds > 0; seconds -= frameSeconds) {
            MainThread::WaitForWork(TimeSpan::FromMilliseconds(1));
            RunFrame();
        }
    }

private:
    void Start() {
        Console::SetFilter(LogType::Error);
        // Sets the game's time back to 0. From now on, the time follows `clock`.
        FrameLoop::Shutdown();
        RegisterGameTypes(TypeRegistry::Instance());
        LaunchSettings::serverConfiguration = RemoteClientConfiguration::Load(server.WriteClientConfiguration());
        SceneManager::LoadScene("Splash");
        Play(5);
        SceneManager::FindComponent<LoginController>()->OnNewUserPlayClicked();
        AwaitHome();
        Play(3);
    }

    struct Folder {
        ~Folder() { std::filesystem::remove_all(path); }

        std::filesystem::path path = std::filesystem::temp_directory_path() / Format("pellory-home-{0}", getpid());
    };

    ManualClock clock;
    Folder folder;
    DeviceStorage storage{folder.path};
    LocalServer::TestServer server;
};

} // namespace Pellory
