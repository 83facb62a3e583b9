#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observable_dictionary.h"
#include "ui/assets/size_operation_handle.h"
#include "ui/scenes/scene_contracts.h"
#include "ui/scenes/scene_loading_handle.h"

namespace Nuvo {

/// Shows one main scene at a time, in addition to the persistent scene. While one main scene replaces another, requests
/// for other scenes are refused, except during the download of the new scene.
class AddressableSceneManager final : public SingletonBehaviour<AddressableSceneManager> {
public:
    using SceneItem = Ref<AddressableSceneItem>;
    using Request = Ref<SceneLoadingHandle>;
    using SizeHandleCallback = Completion<void(Ref<SizeOperationHandleContainer>)>;

    /// This and the next two functions request a scene, and return the request. It fails if the scene can't be
    /// presented. `sceneItemAddress` is the address of an `AddressableSceneItem`.
    Request PresentScene(const std::string& sceneItemAddress, Request request);
    Request PresentScene(SceneItem item, Request request = nullptr);
    Request PresentScene(Request request);
    bool CanPresentScene(const SceneLoadingHandle& request) const;
    /// Cancels the current request if its scene is still downloading, and presents the previous scene again. Otherwise
    /// returns false.
    bool CancelLoading();

    /// Dismisses a scene, and then runs `onUnload`. `sceneLoad` is the operation that has loaded the scene. If there is
    /// no loaded scene, `onUnload` runs immediately.
    void DismissScene(SceneItem item, Handle<IAddressableSceneController> controller, Ref<AssetOperation> sceneLoad,
                      Completion<> onUnload);
    void UnloadActiveScenes(Completion<> onComplete);

    /// Finds out how many bytes must be downloaded for a scene, without downloading them. `onHandleAcquired` receives
    /// an operation that determines this size. Keep a `Ref` to the operation until the size is known.
    void AcquireSceneDownloadSizeHandle(const std::string& sceneItemAddress, SizeHandleCallback onHandleAcquired,
                                        Completion<> onFailed);
    static void AcquireSceneDownloadSizeHandle(const AddressableSceneItem& item,
                                               const SizeHandleCallback& onHandleAcquired);

    // This and the next two functions take the name of an `AddressableSceneItem`.

    bool IsSceneRunning(const std::string& sceneItemName) const;
    Handle<IAddressableSceneController> GetActiveSceneController(const std::string& sceneItemName) const;
    Handle<IAddressableSceneController> GetLoadedSceneController(const std::string& sceneItemName) const;
    static Handle<IAddressableSceneController> GetSceneController(const Scene& scene);

    /// Runs `onComplete` when the operation has ended, whether or not it has succeeded. If it has ended already, or is
    /// null, `onComplete` runs immediately.
    void WaitForOperations(Ref<IOperationHandle> operation, Completion<> onComplete);
    void WaitForOperations(const std::vector<Ref<IOperationHandle>>& operations, Completion<> onComplete);

    /// Maps the name of each `AddressableSceneItem` to the state of its scene. A scene is missing until it is presented
    /// for the first time.
    ObservableDictionary<std::string, SceneState> observableLoadingStates;
    Handle<ISceneTransitionController> transitionController;
    /// Decides which scenes stay loaded after their dismissal. If it is null, none of them does.
    Ref<IScenePersistenceDelegate> scenePersistenceDelegate;

protected:
    // Registers the manager immediately. Otherwise, `Instance` would search for it, and could find the old manager,
    // which a restart is just destroying.
    void OnCreate() override { SetInstance(this); }

private:
    Routine Present(Request request);
    Routine Download(Request request);
    Routine Show(Request request);
    Routine Dismiss(SceneItem item, Handle<IAddressableSceneController> controller, Ref<AssetOperation> sceneLoad);
    Routine Unload(SceneItem item, Ref<AssetOperation> sceneLoad);
    /// Deactivates a dismissed scene that stays loaded. `Show` activates it again.
    void DeactivateRoots(const AddressableSceneItem& item, const Scene& scene);

    /// Ends the current request if its scene is still downloading. Otherwise returns false.
    bool TryAbandonDownload();
    void Fail(const Request& request, SceneState state, std::string message);
    SceneState StateOf(const std::string& sceneItemName) const;
    void SetState(const AddressableSceneItem& item, SceneState state);
    void SetState(SceneLoadingHandle& request, SceneState state);

    /// Shows the progress of this operation on the transition screen, instead of the previous operation's.
    void ShowProgress(Ref<IOperationHandle> operation, float start, float end, std::string progressText);
    void ShowText(const std::string& text, const std::vector<std::string>& arguments = {});
    void ShowBar(float progress);

    /// The request that is being carried out, or null.
    Request activeRequest;
    // The next three fields describe the scene that was activated last. They keep their values when the scene is
    // dismissed.
    SceneItem activeSceneItem;
    Handle<IAddressableSceneController> activeSceneController;
    Ref<AssetOperation> activeSceneInstanceHandle;

    Ref<RunningRoutine> loadProgressUpdateRoutine;
    /// The keys are the addresses of the `AddressableSceneItem`s.
    Dictionary<std::string, SceneItem> loadedSceneItems;
    /// The operations that have loaded the active scene and those dismissed scenes that stay loaded. The keys are the
    /// names of the `AddressableSceneItem`s.
    Dictionary<std::string, Ref<AssetOperation>> loadedSceneInstanceHandles;
    /// When a dismissed scene stays loaded, its root nodes are deactivated. These are the nodes that were active until
    /// then. The keys are the names of the `AddressableSceneItem`s.
    Dictionary<std::string, std::vector<Handle<SceneNode>>> deactivatedRoots;
};

} // namespace Nuvo
