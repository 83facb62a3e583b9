#include "engine/frame/frame_loop.h"
#include "foundation/logging/logging.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "runtime/hash_set.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

/// The names of the scenes whose preload has begun. They are kept during a restart, because the downloaded assets are
/// kept, too.
HashSet<std::string> preloadedScenes;

constexpr const char* downloadReport = "[Addressables] DownloadSceneItemDependencies {0} - {1} {2}";

Wait UntilDone(const Ref<Task>& task) {
    return Until([task] { return task->IsDone(); });
}

} // namespace

void SceneTransitionController::PreloadSceneItemAssets(const std::string& sceneName) {
    const std::optional<std::string> address = SceneItemAddress(sceneName);
    if (!address || preloadedScenes.Contains(sceneName))
        return;
    preloadedScenes.Add(sceneName);
    // After a shutdown, the engine can start again in the same process. The `+` turns the lambda into a function
    // pointer, and the event ignores a pointer that it already has.
    FrameLoop::OnShutdown().Add(+[] { preloadedScenes.Clear(); });
    const auto onItem = [this](Ref<AddressableSceneItem> item) {
        if (IsDestroyed() || !item || !item->allowPreload)
            return;
        Logging::Log("[Addressables] PreloadSceneItemAssets {0} download started", item->Name());
        StartRoutine(DownloadSceneItemDependencies(item));
    };
    AssetManager::LoadAsset<AddressableSceneItem>(*address, {this, onItem});
}

void SceneTransitionController::CancelPreloadSceneItemAssets(const std::string& sceneName) {
    if (preloadedScenes.Contains(sceneName))
        pendingDownloadQueue.clear();
}

Routine SceneTransitionController::DownloadSceneItemDependencies(Ref<AddressableSceneItem> item) {
    co_await Seconds(item->preloadDelayInSeconds);
    HashSet<std::string> keys;
    for (const std::string& group : item->requiredAdressableGroups) {
        const Ref<AssetOperation> lookup = Addressables::Locate(group);
        co_await UntilDone(lookup);
        for (const std::string& key : lookup->Result().AsOrDefault<std::vector<std::string>>())
            keys.Add(key);
    }
    // There is a single queue, so this drops what is left of an earlier preload for another scene. If the routine of
    // that preload is still running, it takes keys from the new queue, too.
    pendingDownloadQueue.clear();
    for (const std::string& key : keys)
        pendingDownloadQueue.push_back({key});

    co_await NextFrame();
    while (!pendingDownloadQueue.empty()) {
        const PendingDownload next = pendingDownloadQueue.front();
        pendingDownloadQueue.pop_front();
        const Ref<AssetOperation> download = Addressables::DownloadDependencies({next.key});
        co_await UntilDone(download);
        if (download->Succeeded())
            Logging::Log(downloadReport, item->Name(), next.key, "preloaded");
        else
            OnPreloadFailed(*item, next);
        co_await NextFrame();
    }
}

void SceneTransitionController::OnPreloadFailed(const AddressableSceneItem& item, PendingDownload download) {
    const bool mayRetry = ++download.attempts <= item.maxPreloadAttempts;
    if (mayRetry)
        pendingDownloadQueue.push_back(download);
    Logging::LogError(downloadReport, item.Name(), download.key,
                      mayRetry ? "preload failed, retrying" : "max attempts reached");
}

// `onHandleAcquired` receives an operation that determines the size. The size can be read when its `IsSizeDetermined`
// returns true.
void SceneTransitionController::AcquireSceneDownloadSizeHandle(
    const std::string& sceneName, AddressableSceneManager::SizeHandleCallback onHandleAcquired, Completion<> onFailed) {
    if (const std::optional<std::string> address = SceneItemAddress(sceneName))
        AddressableSceneManager::Instance().AcquireSceneDownloadSizeHandle(*address, onHandleAcquired, onFailed);
    else // Neither callback runs for an undefined scene.
        Logging::LogError("Can not acquire the size of undefined scene: {0}", sceneName);
}

} // namespace Pellory
