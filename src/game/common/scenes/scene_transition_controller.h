#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/scenes/overlay_camera_config.h"
#include "observation/simple_observable.h"
#include "ui/scenes/addressable_scene_manager.h"

#include <deque>
#include <map>

namespace Pellory {

class HomeSite;
class LoadingController;
class MultiSiteInteriorConfig;
class MultiSiteInteriorController;
class MultiSiteInteriorSceneController;
class PersistentSceneController;
struct RealmCoordinate;
struct MultiSite;

/// Keeps the realm and its interiors loaded when they are left, unless the device is short of memory.
class PelloryScenePersistenceDelegate final : public Object, public IScenePersistenceDelegate {
public:
    bool ShouldPersistScene(const AddressableSceneItem& item) override;
};

/// The one road between the home, the realm and the interiors. It stands in the first scene and outlives
/// it; transitions may begin once the persistent scene has started.
class SceneTransitionController final : public SingletonBehaviour<SceneTransitionController>,
                                        public ISceneTransitionController {
public:
    using ErrorCallback = SceneLoadingHandle::ErrorCallback;
    using Cameras = std::vector<Handle<Camera>>;

    static constexpr const char* HomeSceneItemName = "HomeSceneItem";
    static constexpr const char* RealmSceneItemName = "RealmSceneItem";
    static constexpr const char* MultiSiteSceneItemName = "MultiSiteSceneItem";
    static constexpr const char* PersistentSceneName = "Persistent";
    static constexpr const char* NarrativeSceneAddress = "Core/Scenes/Narrative/NarrativeScene";

    /// No callback runs for a name other than the three above, which is logged, or for a scene still to come.
    /// Without an error callback, `OnTransitionFailed` is called.
    void TransitionToScene(std::string sceneName, Completion<> onStart = {}, Completion<> onVisible = {},
                           Completion<> onComplete = {}, ErrorCallback onError = {}, ValueList args = {});
    void TransitionToRealm(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {});
    void TransitionToHome(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {},
                          ErrorCallback onError = {});
    void TransitionToHomeSite(const Ref<HomeSite>& homeSite, Completion<> onStart = {}, Completion<> onVisible = {},
                              Completion<> onComplete = {}, ErrorCallback onError = {});
    /// Back to the scene from which the visit began.
    void TransitionFromHomeSite(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {},
                                ErrorCallback onError = {});
    void TransitionToMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone, Completion<> onStart = {},
                               Completion<> onVisible = {}, Completion<> onComplete = {});

    /// When the scene before has gone already, the player is told that only a restart helps.
    void OnTransitionFailed(const Ref<SceneLoadingHandle>& request);

    // Without a scene manager no scene is running.

    static bool IsHomeSceneRunning() { return IsSceneRunning(HomeSceneItemName); }
    /// It is running and no longer being shown, so that another scene can be asked for.
    static bool IsHomeSceneLoaded();
    static bool IsRealmSceneRunning() { return IsSceneRunning(RealmSceneItemName); }
    static bool IsMultiSiteSceneRunning() { return IsSceneRunning(MultiSiteSceneItemName); }
    /// The first of them that is running.
    static std::optional<std::string> GetActiveScene(const std::vector<std::string>& sceneNames);
    /// Null while another scene is the active one, even though the realm stays loaded.
    static Handle<IAddressableSceneController> GetRealmSceneController();

    /// The scene stays loaded when it is left, so it may well not be running. Null without one.
    static Handle<MultiSiteInteriorSceneController> GetMultiSiteInteriorSceneController(bool checkSceneRunning);
    /// The interior that the player is in, or null.
    static Handle<MultiSiteInteriorController> GetActiveMultiSiteInteriorController();
    /// Whether the player is in the building on that tile.
    static bool IsMultiSiteRunning(RealmCoordinate xy);
    /// Makes the interior of a building ready that the player may be about to enter. Inside one, this and its opposite
    /// only log a warning.
    void PreloadMultiSite(int interiorType);
    void CancelMultiSitePreload();

    /// Downloads what the scene needs in the background, once in the life of the process.
    void PreloadSceneItemAssets(const std::string& sceneName);
    /// If that scene's preload was ever begun, drops the downloads that wait, whichever scene they are for.
    void CancelPreloadSceneItemAssets(const std::string& sceneName);
    static void AcquireSceneDownloadSizeHandle(const std::string& sceneName,
                                               AddressableSceneManager::SizeCallback onComplete, Completion<> onFailed);

    /// Replaces every loaded scene.
    static Ref<Task> LoadPersistentScene();
    void LoadNarrativeScene();
    /// For a scene that is not loaded, these two give a task that is done.
    Ref<Task> UnloadPersistentScene();
    Ref<Task> UnloadNarrativeScene();

    /// Takes the place of any other camera of that priority.
    void RegisterOverlayCamera(const Handle<Camera>& overlayCamera, int priority);
    /// Throws `ArgumentError` at a priority that another camera holds.
    void RegisterOverlayCameras(const std::vector<OverlayCameraConfig>& overlayCameraConfigs);
    /// By rising priority.
    Cameras GetOverlayCameras() const;

    bool DoesSupportActiveTransition() const override;
    Ref<Task> PlayDismiss() override;
    Ref<Task> PrepActiveTransition() override;
    void UpdateTransitionText(const std::string& text, const std::vector<std::string>& arguments) override;
    void UpdateTransitionProgress(float progress) override;
    Ref<Task> PlayPresent() override;
    Ref<Task> PlayActiveTransition() override;

    static void Describe(Fields<SceneTransitionController>& fields);

    SimpleObservable<Cameras> observableOverlayCameraList;
    Ref<MultiSiteInteriorConfig> multiSiteInteriorConfig;
    /// The persistent scene sets these three when it starts.
    Handle<LoadingController> loadingController;
    Handle<PersistentSceneController> persistentSceneController;
    Callback<> onSceneLost;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct LoadingState {
        std::string sceneName;
        ValueList args;
    };

    struct PendingDownload {
        std::string key;
        int attempts = 0;
    };

    static std::optional<std::string> SceneItemAddress(std::string_view sceneName);
    static bool IsSceneRunning(const std::string& sceneName);

    Routine DownloadSceneItemDependencies(Ref<AddressableSceneItem> item);
    void OnPreloadFailed(const AddressableSceneItem& item, PendingDownload download);
    void RemoveOverlayCamera(const Handle<Camera>& overlayCamera);

    LoadingState currentLoadingState;
    LoadingState previousLoadingState;
    Ref<AssetOperation> narrativeSceneHandle;
    std::deque<PendingDownload> pendingDownloadQueue;
    std::map<int, Handle<Camera>> overlayCameraPriorityOrder;
};

} // namespace Pellory
