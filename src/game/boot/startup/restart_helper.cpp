#include "game/boot/startup/restart_helper.h"

#include "app/base_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "ui/scenes/addressable_scene_manager.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr int firstSceneIndex = 0;

/// Waits until the scene has been unloaded. If that fails, the restart still continues. The error has already been
/// logged.
Routine AwaitUnload(Ref<Task> unload) {
    co_await Until([&] { return !unload || unload->IsDone(); });
}

Routine UnloadGameScenes() {
    // Closes all views, because they may use objects of the scenes.
    if (ViewManager* views = ViewManager::TryInstance())
        views->PreSingletonInstanceClear();
    if (AddressableSceneManager* scenes = AddressableSceneManager::TryInstance()) {
        // Stops a running transition between scenes, because it needs the loading screen, which is unloaded below.
        scenes->StopAllRoutines();
        const Ref<Task> unloadDone = New<Task>();
        scenes->UnloadActiveScenes([unloadDone] { unloadDone->Complete(); });
        co_await unloadDone;
    }
    if (const Handle<SceneTransitionController> transitions = SceneTransitionController::TryInstance()) {
        co_await AwaitUnload(transitions->UnloadNarrativeScene());
        co_await AwaitUnload(transitions->UnloadPersistentScene());
    }
}

Routine UnloadScenesExcept(Handle<Scene> sceneToKeep) {
    for (const Handle<Scene>& scene : SceneManager::LoadedScenes()) {
        if (scene && scene != sceneToKeep)
            co_await AwaitUnload(SceneManager::UnloadScene(scene));
    }
}

} // namespace

Routine RestartHelper::Restart() {
    const Ref<SceneLoad> restartScene = SceneManager::LoadScene(RestartSceneName, LoadSceneMode::Additive);
    co_await restartScene;
    SceneManager::SetActiveScene(*restartScene->scene);
    // Waits for the end of the frame, here and after each of the next two steps, so that the late updates of the frame
    // run before the next step.
    co_await EndOfFrame();

    co_await UnloadGameScenes();
    co_await EndOfFrame();
    co_await UnloadScenesExcept(restartScene->scene);
    co_await EndOfFrame();

    // Waits until the tables have been written to the cache, because the game reads them from there after the restart.
    co_await Until([] {
        const TechTreeStore* tables = TechTreeStore::TryInstance();
        return !tables || tables->LastUpdateTask()->IsDone();
    });
    BaseApplication::Instance().Clean();
    co_await SceneManager::LoadScene(firstSceneIndex, LoadSceneMode::Additive);
    co_await AwaitUnload(SceneManager::UnloadScene(restartScene->scene));
    Node().Destroy();
}

} // namespace Pellory
