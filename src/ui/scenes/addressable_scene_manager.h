#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observable_dictionary.h"
#include "ui/assets/size_operation_handle.h"
#include "ui/scenes/scene_contracts.h"
#include "ui/scenes/scene_loading_handle.h"

namespace Nuvo {

/// Shows one main scene at a time, loaded on top of the persistent one, and changes between them behind
/// the transition screen. While one presentation runs others are refused, unless it is still downloading.
class AddressableSceneManager final : public SingletonBehaviour<AddressableSceneManager> {
public:
    using Item = Ref<AddressableSceneItem>;
    using Request = Ref<SceneLoadingHandle>;
    using SizeCallback = Completion<void(Ref<SizeOperationHandleContainer>)>;

    /// By the address of the scene's item.
    Request PresentScene(const std::string& navigationTargetName, Request request);
    Request PresentScene(Item navigationTarget, Request request = nullptr);
    Request PresentScene(Request request);
    bool CanPresentScene(const SceneLoadingHandle& request) const;
    /// Gives up a presentation that is still downloading, and returns to the scene before it.
    bool CancelLoading();

    /// `sceneLoad` is the operation that loaded the scene; without a loaded scene, `onUnload` runs at once.
    void DismissScene(Item item, Handle<IAddressableSceneController> controller, Ref<AssetOperation> sceneLoad,
                      Completion<> onUnload);
    void UnloadActiveScenes(Completion<> onComplete);

    /// Asks how many bytes a scene needs, and downloads none. Hold the container until its size is known.
    void AcquireSceneDownloadSizeHandle(const std::string& navigationTargetName, SizeCallback onComplete,
                                        Completion<> onFailed);
    static void AcquireSceneDownloadSizeHandle(const AddressableSceneItem& item, const SizeCallback& onComplete);

    // These three take the name of the scene's item.

    bool IsSceneRunning(const std::string& sceneItemName) const;
    Handle<IAddressableSceneController> GetActiveSceneController(const std::string& sceneItemName) const;
    Handle<IAddressableSceneController> GetLoadedSceneController(const std::string& sceneItemName) const;
    static Handle<IAddressableSceneController> GetSceneController(const Scene& scene);

    /// Calls back once they are done, whatever their outcome; at once if they are already, or null.
    void WaitForOperations(Ref<IOperationHandle> operation, Completion<> onComplete);
    void WaitForOperations(const std::vector<Ref<IOperationHandle>>& operations, Completion<> onComplete);

    /// By the name of each item that was ever presented.
    ObservableDictionary<std::string, SceneState> observableLoadingStates;
    Handle<ISceneTransitionController> transitionController;
    /// Without one, every dismissed scene is unloaded.
    Ref<IScenePersistenceDelegate> scenePersistenceDelegate;

protected:
    // A search could find the one that a restart is just destroying.
    void OnCreate() override { SetInstance(this); }

private:
    Routine Present(Request request);
    Routine Download(Request request);
    Routine Show(Request request);
    Routine Dismiss(Item item, Handle<IAddressableSceneController> controller, Ref<AssetOperation> sceneLoad);
    Routine Unload(Item item, Ref<AssetOperation> sceneLoad);
    /// Neither draws a persisted scene nor lets it be touched until it is shown again.
    void PutAside(const AddressableSceneItem& item, const Scene& scene);

    bool AbandonDownload();
    void Fail(const Request& request, SceneState state, std::string message);
    SceneState StateOf(const std::string& sceneItemName) const;
    void SetState(const AddressableSceneItem& item, SceneState state);
    void SetState(SceneLoadingHandle& request, SceneState state);

    /// Reports an operation on the transition screen, in place of the one before.
    void ShowProgress(Ref<IOperationHandle> operation, float start, float end, std::string progressText);
    void ShowText(const std::string& text, const std::vector<std::string>& arguments = {});
    void ShowBar(float progress);

    /// The presentation in progress, or null.
    Request activeRequest;
    // The scene that was made active last; a dismissal leaves these as they are.
    Item activeSceneItem;
    Handle<IAddressableSceneController> activeSceneController;
    Ref<AssetOperation> activeSceneInstanceHandle;

    Ref<RunningRoutine> loadProgressUpdateRoutine;
    /// By address.
    Dictionary<std::string, Item> loadedSceneItems;
    /// The active scene and the persisted ones, by the names of their items.
    Dictionary<std::string, Ref<AssetOperation>> loadedSceneInstanceHandles;
    /// The roots that were active in each persisted scene.
    Dictionary<std::string, std::vector<Handle<SceneNode>>> rootsPutAside;
};

} // namespace Nuvo
