/*
 * Boots the application without a server and feeds it answers by hand. The constructor registers
 * the types and sets the configuration before it creates the components, and then handles a "user"
 * answer with id 1. Later data takes the same path through Receive: the response hooks run first,
 * and one frame follows.
 */
#include "benchmarks/benchmarked_game.h"

#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/boot/game_registration.h"
#include "game/boot/pellory_application.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/records/pellory_config.h"
#include "net/remote_client.h"
#include "net/remote_client_configuration.h"
#include "runtime/console.h"
#include "runtime/random.h"

namespace Pellory {

BenchmarkedGame::Folder::Folder()
    : path(std::filesystem::temp_directory_path() / ("pellory-bench-" + Random::Shared().NextUuid())) {}

BenchmarkedGame::Folder::~Folder() {
    // The folder is declared before the storage that uses its path, so it is destroyed after the
    // storage.
    std::filesystem::remove_all(path);
}

BenchmarkedGame::BenchmarkedGame() {
    Console::SetFilter(LogType::Error);
    RegisterGameTypes(TypeRegistry::Instance());
    PelloryConfig::Instance().SetServerConfiguration(RemoteClientConfiguration::LoadShipped());
    SceneNode::Create("CoroutineRunner")->AddComponent<CoroutineRunner>();
    SceneNode::Create("Application")->AddComponent<PelloryApplication>();
    SceneNode::Create("Timers")->AddComponent<TimerTrackingController>();
    Receive("user", {{"user_id", 1}});
}

// Cleaning goes through the application's instance, so it comes before the singletons are cleared.
BenchmarkedGame::~BenchmarkedGame() {
    PelloryApplication::Instance().Clean();
    SingletonUtility::ClearSingletonInstances();
    FrameLoop::Shutdown();
}

void BenchmarkedGame::Receive(const std::string& key, const DictionaryRef& member) {
    PelloryApplication::Instance().GetRemoteClient().TriggerResponseHooks(DictionaryRef{{key, member}});
    FrameLoop::RunFrame();
}

} // namespace Pellory
