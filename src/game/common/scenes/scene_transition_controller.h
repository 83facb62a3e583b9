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

/// Keeps the realm and the interiors of its buildings loaded when the player leaves them, unless the device's
/// configuration disables this.
class PelloryScenePersistenceDelegate final : public Object, public IScenePersistenceDelegate {
public:
    bool ShouldPersistScene(const AddressableSceneItem& item) override;
};

/// Changes between the home, the realm and the interiors of buildings. This is possible as soon as the persistent scene
/// has started.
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

    /// Replaces the current scene. `sceneName` must be one of the constants above that end in `SceneItemName`. The
    /// default for `onError` is `OnTransitionFailed`.
    ///
    /// If another transition begins while the new scene is being downloaded, it replaces this one. In this case, no
    /// callback runs after `onStart`.
    void TransitionToScene(std::string sceneName, Completion<> onStart = {}, Completion<> onVisible = {},
                           Completion<> onComplete = {}, ErrorCallback onError = {}, ListRef args = {});
    void TransitionToRealm(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {});
    void TransitionToHome(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {},
                          ErrorCallback onError = {});
    void TransitionToHomeSite(const Ref<HomeSite>& homeSite, Completion<> onStart = {}, Completion<> onVisible = {},
                              Completion<> onComplete = {}, ErrorCallback onError = {});
    /// Leaves another player's home. Returns to the scene from which the player came, or to the player's own home if
    /// that scene was a home.
    void TransitionFromHomeSite(Completion<> onStart = {}, Completion<> onVisible = {}, Completion<> onComplete = {},
                                ErrorCallback onError = {});
    void TransitionToMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone, Completion<> onStart = {},
                               Completion<> onVisible = {}, Completion<> onComplete = {});

    /// Asks the player to restart the game if the previous scene has already been dismissed. Otherwise the player stays
    /// in that scene.
    void OnTransitionFailed(const Ref<SceneLoadingHandle>& request);

    // The next functions return false or null if there is no scene manager.

    static bool IsHomeSceneRunning() { return IsSceneRunning(HomeSceneItemName); }
    /// Whether the home is completely shown, so that another transition can begin.
    static bool IsHomeSceneLoaded();
    static bool IsRealmSceneRunning() { return IsSceneRunning(RealmSceneItemName); }
    static bool IsMultiSiteSceneRunning() { return IsSceneRunning(MultiSiteSceneItemName); }
    /// Returns the first name in `sceneNames` whose scene is running, or null if none of them is.
    static std::optional<std::string> GetActiveScene(const std::vector<std::string>& sceneNames);
    /// Returns the controller of the realm's scene, or null if another scene is shown. The realm may still be loaded
    /// then.
    static Handle<IAddressableSceneController> GetRealmSceneController();

    /// Returns the controller of the scene that shows the interiors of buildings, or null if this scene isn't loaded.
    /// With `checkSceneRunning`, also returns null if the player isn't inside a building.
    static Handle<MultiSiteInteriorSceneController> GetMultiSiteInteriorSceneController(bool checkSceneRunning);
    /// Returns the interior of the building in which the player is, or null.
    static Handle<MultiSiteInteriorController> GetActiveMultiSiteInteriorController();
    /// Whether the player is inside the building on this tile.
    static bool IsMultiSiteRunning(RealmCoordinate xy);
    /// Loads the interior of a building that the player may be about to enter. This and the next function only work
    /// while the scene for interiors is loaded, but not shown.
    void PreloadMultiSite(int interiorType);
    void CancelMultiSitePreload();

    /// Downloads the assets of the scene in the background, if its `AddressableSceneItem` allows this. Further calls
    /// for the same scene have no effect, even after a restart.
    void PreloadSceneItemAssets(const std::string& sceneName);
    /// `TransitionToScene` calls this before the transition. If `PreloadSceneItemAssets` was called for this scene,
    /// cancels all preload downloads that haven't begun yet, even those for other scenes.
    void CancelPreloadSceneItemAssets(const std::string& sceneName);
    static void AcquireSceneDownloadSizeHandle(const std::string& sceneName,
                                               AddressableSceneManager::SizeHandleCallback onHandleAcquired,
                                               Completion<> onFailed);

    /// Loads the persistent scene, and unloads all other scenes.
    static Ref<Task> LoadPersistentScene();
    void LoadNarrativeScene();
    /// This and the next function unload a scene. If it isn't loaded, they return a completed task.
    Ref<Task> UnloadPersistentScene();
    Ref<Task> UnloadNarrativeScene();

    /// Registers a camera that draws on top of the scene. It replaces the camera that has the same priority, if there
    /// is one.
    void RegisterOverlayCamera(const Handle<Camera>& overlayCamera, int priority);
    /// Registers several cameras. Throws `ArgumentError` if another camera already has one of the priorities.
    void RegisterOverlayCameras(const std::vector<OverlayCameraConfig>& overlayCameraConfigs);
    /// Returns the cameras in ascending order of priority.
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
    /// The persistent scene sets the next three members when it starts.
    Handle<LoadingController> loadingController;
    Handle<PersistentSceneController> persistentSceneController;
    Callback<> onSceneLost;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct PresentedScene {
        std::string sceneName;
        ListRef args;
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

    PresentedScene currentScene;
    PresentedScene previousScene;
    Ref<AssetOperation> narrativeSceneHandle;
    std::deque<PendingDownload> pendingDownloadQueue;
    std::map<int, Handle<Camera>> overlayCameraPriorityOrder;
};

} // namespace Pellory
