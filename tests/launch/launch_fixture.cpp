#include "tests/launch/launch_fixture.h"

#include "app/launch_settings.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "engine/frame/worker_pool.h"
#include "game/boot/game_registration.h"
#include "game/boot/pellory_application.h"
#include "game/boot/startup/restart_helper.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/core/api/api_status_manager.h"
#include "game/core/stores/auth_store.h"
#include "net/remote_client.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

constexpr double patienceSeconds = 60;

std::vector<std::string> CallsInFlight() {
    std::vector<std::string> paths;
    if (const APIStatusManager* status = APIStatusManager::TryInstance()) {
        for (const std::string& path : status->onGoingAPICalls)
            paths.push_back(path);
    }
    return paths;
}

/// Waits until the server's thread has finished its current work. Otherwise, the test could give up waiting for an
/// answer that just takes long, for example because the server checks a password.
void WaitWhileBusy(LocalServer::Server& server) {
    server.CountSockets();
}

} // namespace

LaunchTest::LaunchTest(bool isQuiet, const std::filesystem::path& serverFolder)
    : server({.folder = serverFolder, .isQuiet = isQuiet}) {
    RegisterGameTypes(TypeRegistry::Instance());
    LaunchSettings::serverConfiguration = RemoteClientConfiguration::Load(server.WriteClientConfiguration());
}

void LaunchTest::TearDown() {
    Quit();
    LaunchSettings::serverConfiguration = nullptr;
}

void LaunchTest::Launch() {
    SceneManager::LoadScene("Splash");
    RunFrames();
}

void LaunchTest::StartNewGame() {
    Launch();
    AwaitText("Play");
    player.Tap("Play");
    AwaitGame();
}

void LaunchTest::StartNewGame(const LocalServer::Beginning& beginning) {
    server.SetBeginning(beginning);
    StartNewGame();
}

bool LaunchTest::IsInGame() {
    return SceneTransitionController::IsHomeSceneRunning() && !SceneManager::FindComponent<RestartHelper>();
}

void LaunchTest::AwaitGame() {
    Await(IsInGame);
    EXPECT_TRUE(RunUntil([] { return PelloryApplication::Instance().GetRemoteClient().IsSubscribing(); }));
    player.Settle();
}

void LaunchTest::Quit() {
    WorkerPool::WaitUntilIdle();
    FrameLoop::Quit();
    SingletonUtility::ClearSingletonInstances();
    AuthStore::overrideLogin = nullptr;
}

void LaunchTest::Await(const std::function<bool()>& isDone, const std::source_location& caller) {
    // Reads the elapsed time from the clock instead of counting the frames of this loop, because `isDone` may run
    // further frames.
    for (const TimeSpan start = clock.Monotonic(); !isDone();) {
        if ((clock.Monotonic() - start).TotalSeconds() > patienceSeconds) {
            std::vector<std::string> refusals = log.TakeMessages();
            std::erase_if(refusals, [](const std::string& line) { return !Contains(line, " was refused: "); });
            throw InvalidOperationError(Format("Waited in vain at {0}:{1}. The screen shows [{2}]\n{3}",
                                               caller.file_name(), static_cast<int>(caller.line()),
                                               Join(JourneyDriver::ShownTexts(), " | "), Join(refusals, "\n")));
        }
        Play(frameSeconds);
    }
}

void LaunchTest::AwaitText(const Label& fragment) {
    Await([&] { return Join(JourneyDriver::ShownTexts(), "\n").find(fragment.text) != std::string::npos; },
          fragment.caller);
}

void LaunchTest::Play(double seconds) {
    const double step = seconds > 10 ? 0.25 : frameSeconds;
    for (double left = seconds; left > 1e-6; left -= step) {
        RunSeconds(std::min(left, step));
        LetAnswersArrive();
        LetOthersPlay();
    }
}

void LaunchTest::Skip(double seconds) {
    // First handles the answers that have already arrived. They contain the server's time, which is outdated after the
    // skip.
    FrameLoop::RunFrame();
    clock.AdvanceSeconds(seconds);
    server.RunDueEvents();
    // Gives the game's timers time to notice that the clock was advanced. This can take a second.
    Play(1.5);
}

void LaunchTest::LetAnswersArrive() {
    WorkerPool::WaitUntilIdle();
    // Waits a moment for messages that are on their way over the WebSocket. The loop below only waits for the answers
    // to calls.
    MainThread::WaitForWork(TimeSpan::FromMilliseconds(0.2));
    const auto isStalled = [this](const std::string& path) { return std::ranges::count(stalledCalls, path) > 0; };
    for (int frame = 0; frame < patience && !std::ranges::all_of(CallsInFlight(), isStalled); ++frame) {
        WaitWhileBusy(server);
        MainThread::WaitForWork(TimeSpan::FromMilliseconds(1));
        FrameLoop::RunFrame();
    }
    stalledCalls = CallsInFlight();
}

} // namespace Pellory
