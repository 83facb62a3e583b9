/*
 * Replaces one scene with another behind a transition screen. The overloads of `PresentScene` lead
 * to the routine `Present`, which dismisses the active scene, downloads the new one unless it is
 * still loaded, and shows it. `activeRequest` admits one presentation at a time. It is cleared
 * when the scene has been shown, or when its download fails or is abandoned, and the routines
 * compare it with their own request after the download. The state of each scene is kept under its
 * item's name, and decides whether the scene can be presented or its download abandoned.
 */
#include "ui/scenes/addressable_scene_manager.h"

#include "foundation/logging/logging.h"
#include "ui/assets/asset_manager.h"
#include "ui/assets/operation_extensions.h"

namespace Nuvo {
namespace {

using Controller = IAddressableSceneController;

constexpr std::string_view controllerTag = "SceneLoadingController";

std::string LoadFailure(std::string_view what, const std::string& name) {
    return Format("Failed to load {0}: {1} cannot complete scene operation.", what, name);
}

// Accepts null, so callers can use it to test whether there is a loaded scene at all.
Handle<Scene> SceneOf(const Ref<AssetOperation>& sceneLoad) {
    return sceneLoad ? sceneLoad->ResultAs<Scene>() : nullptr;
}

/// Waits until the operation has ended. Null counts as ended. Unlike `co_await` with a task, this doesn't throw if the
/// operation has failed.
template <class Operation>
Wait UntilDone(Ref<Operation> operation) {
    // Captures the operation by value, because the condition is still tested after this function
    // has returned.
    return Until([operation] { return !operation || operation->IsDone(); });
}

// Takes both parameters by value. A coroutine keeps its own copies of them, whereas references
// could dangle after the first wait.
Routine CallAfter(Routine routine, Completion<> callback) {
    co_await std::move(routine);
    callback();
}

// Wraps an operation in a routine, so that `CallAfter` can wait for it. A failed operation counts
// as finished too.
Routine Finish(Ref<IOperationHandle> operation) {
    co_await UntilDone(operation);
}

/// Calls a method of an object that may be null. If the method throws, the error is only logged. Otherwise the player
/// could be stuck on the transition screen. `std::type_identity_t` lets only the method determine `Args`, so that the
/// arguments can be converted.
template <class T, class R, class... Args>
R CallIfSet(const Handle<T>& object, R (T::*method)(Args...), std::type_identity_t<Args>... arguments) {
    try {
        if (T* target = object.Get())
            return (target->*method)(arguments...);
    } catch (const std::exception& error) {
        Console::LogException(error, object.GetObject());
    }
    // Reached if the object is null or the method has thrown. The result is then false or a null
    // operation, for example, and `UntilDone` doesn't wait for null.
    return R();
}

} // namespace

// A scene item is the asset that describes a scene.
AddressableSceneManager::Request AddressableSceneManager::PresentScene(const std::string& sceneItemAddress,
                                                                       Request request) {
    if (const SceneItem item = loadedSceneItems.Get(sceneItemAddress))
        return PresentScene(item, request);
    const auto onItem = [=, this](SceneItem item) {
        // The manager may have been destroyed while the item was loading.
        if (IsDestroyed())
            return;
        if (!item)
            return Fail(request, SceneState::ERROR, LoadFailure("navigation target", sceneItemAddress));
        loadedSceneItems.Set(sceneItemAddress, item);
        PresentScene(item, request);
    };
    // The request is returned before its item is known, so its `navigationTarget` isn't set yet.
    // The handle belongs to the item's load for now, and `Present` later replaces it with that of
    // the scene.
    request->activeAssetHandle = AssetManager::LoadAsset<AddressableSceneItem>(sceneItemAddress, {this, onItem});
    return request;
}

AddressableSceneManager::Request AddressableSceneManager::PresentScene(SceneItem item, Request request) {
    if (!request)
        request = New<SceneLoadingHandle>();
    request->navigationTarget = std::move(item);
    return PresentScene(request);
}

AddressableSceneManager::Request AddressableSceneManager::PresentScene(Request request) {
    // The new request can replace one whose scene is still downloading.
    const bool canStart = CanPresentScene(*request) && (!activeRequest || TryAbandonDownload());
    // The order of the conditions matters, because `TryAbandonDownload` changes the state. A
    // request that can't be presented anyway must not end the current download. For example, a
    // second request for the scene that is being downloaded is refused, and the download goes on.
    if (canStart) {
        // Must be set before the routine starts, because `Present` only shows the scene if this is
        // still its own request.
        activeRequest = request;
        StartRoutine(Present(request));
    } else {
        const SceneItem requestedScene = request->navigationTarget;
        // The target can be null here, since that is one of the reasons to refuse a request.
        const std::string sceneName = requestedScene ? requestedScene->sceneName : "";
        Fail(request, SceneState::FAILURE,
             "Cannot load scene: " + sceneName + " loading of another scene already in progress.");
    }
    return request;
}

bool AddressableSceneManager::CanPresentScene(const SceneLoadingHandle& request) const {
    if (!request.navigationTarget)
        return false;
    const std::string& name = request.navigationTarget->Name();
    // A running scene is only presented again if it has a controller that agrees.
    if (IsSceneRunning(name))
        return CallIfSet(GetLoadedSceneController(name), &Controller::ShouldReloadScene, request.args);
    // In the other states, such as `DOWNLOADING` or `UNLOADING`, the scene is still being worked
    // on. `ERROR` is accepted so that a failed scene can be tried again, and `DISABLED` so that a
    // hidden one can return.
    const SceneState state = StateOf(name);
    return state == SceneState::NONE || state == SceneState::UNLOADED || state == SceneState::DISABLED ||
           state == SceneState::ERROR;
}

bool AddressableSceneManager::CancelLoading() {
    if (!TryAbandonDownload())
        return false;
    // `Present` has already dismissed the previous scene before the download, so it must be
    // presented again. `activeSceneItem` still refers to it, because only `Show` replaces it.
    if (activeSceneItem)
        PresentScene(activeSceneItem);
    return true;
}

bool AddressableSceneManager::TryAbandonDownload() {
    // A request can't be abandoned while the previous scene is being dismissed, nor once `Show`
    // has begun, because `Show` doesn't check whether its request is still active.
    if (!activeRequest || StateOf(activeRequest->navigationTarget->Name()) != SceneState::DOWNLOADING)
        return false;
    // The routine of the request isn't stopped. `Download` notices the change when its loads have
    // ended, and unloads the scene.
    const Request abandonedRequest = std::exchange(activeRequest, nullptr);
    SetState(*abandonedRequest, SceneState::UNLOADED);
    return true;
}

Routine AddressableSceneManager::Present(Request request) {
    const SceneItem item = request->navigationTarget;
    RunAndLogErrors(this, request->onStart);
    ShowBar(item->preloadProgressBarPercent);
    // For the first scene there is no handle, so `Dismiss` ends at once. A scene that is presented
    // again is dismissed here too, before the lookup below decides whether it must be downloaded
    // anew.
    co_await Dismiss(activeSceneItem, activeSceneController, activeSceneInstanceHandle);

    // A sequence is one set of texts for the loading screen.
    item->RandomizeCurrentSequence();
    // From here until `Show` begins, the request can be abandoned. The state is also set if the
    // scene is still loaded, because the check below requires it.
    SetState(*request, SceneState::DOWNLOADING);
    ShowText(item->CurrentLoadingTexts().loadingText);
    // The scene may have stayed loaded after it was last dismissed.
    request->activeAssetHandle = loadedSceneInstanceHandles.Get(item->Name());
    if (!SceneOf(request->activeAssetHandle))
        co_await Download(request);
    // Not true if the download has failed or another request has taken over.
    if (activeRequest == request && request->loadingState == SceneState::DOWNLOADING)
        co_await Show(request);
}

Routine AddressableSceneManager::Download(Request request) {
    const SceneItem item = request->navigationTarget;
    std::vector<Ref<SizeOperationHandle>> loads;
    if (!item->requiredAdressableGroups.empty())
        loads.push_back(AssetManager::LoadDependenciesWithSize(item->requiredAdressableGroups));
    const auto sceneLoadWithSize = AssetManager::LoadSceneWithSize(item->sceneName, LoadSceneMode::Additive);
    loads.push_back(sceneLoadWithSize);
    const auto allLoads = New<SizeOperationHandleContainer>(loads);
    // Each of these operations first finds out how many bytes it must download. The part of the bar before `start`
    // stands for closing the previous scene.
    ShowProgress(allLoads, /*start=*/item->unloadProgressBarPercent, /*end=*/item->loadingProgressBarPercent,
                 item->CurrentLoadingTexts().loadingProgressText);
    co_await UntilDone(allLoads);

    // The handle is only read after the wait, because the size is determined before the content is
    // loaded.
    const Ref<AssetOperation> sceneLoad = sceneLoadWithSize->ContentHandle();
    request->activeAssetHandle = sceneLoad;
    const bool isStillActive = activeRequest == request;
    const bool hasSucceeded = allLoads->IsSuccess() && SceneOf(sceneLoad);
    // The scene can be loaded although it isn't wanted any more, or although one of the required
    // groups has failed. Only `Show` records a scene as loaded, so nothing else would unload this
    // one.
    if (SceneOf(sceneLoad) && !(isStillActive && hasSucceeded))
        AssetManager::UnloadScene(sceneLoad);
    // An abandoned request leaves the state and the progress alone, because they may already
    // belong to its successor.
    if (isStillActive && !hasSucceeded) {
        // Cleared before `Fail`, because `onError` may present another scene, which would be
        // refused while this request is active.
        activeRequest = nullptr;
        StopRoutine(loadProgressUpdateRoutine);
        SetState(*item, SceneState::ERROR); // `Fail` doesn't set the state of the scene.
        Fail(request, SceneState::ERROR, LoadFailure("scene", item->sceneName));
    }
}

// Shows a scene that has been downloaded. The state `LOADING` only means that it isn't ready yet.
Routine AddressableSceneManager::Show(Request request) {
    const SceneItem item = request->navigationTarget;
    const Handle<Scene> scene = SceneOf(request->activeAssetHandle);
    // Ends the time in which the request can be abandoned, so the waits below need no check of
    // `activeRequest`.
    SetState(*request, SceneState::LOADING);
    // From now on, this is the scene that the next `Present` dismisses.
    activeSceneItem = item;
    activeSceneInstanceHandle = request->activeAssetHandle;
    loadedSceneInstanceHandles.Set(item->Name(), activeSceneInstanceHandle);
    SceneManager::SetActiveScene(*scene);
    // If the scene had stayed loaded, `DeactivateRoots` has hidden it.
    SceneNode::ActivateTogether(deactivatedRoots.Get(item->Name()));
    // `DeactivateRoots` appends to this list, so it must start empty the next time the scene is
    // hidden.
    deactivatedRoots.Remove(item->Name());
    activeSceneController = GetSceneController(*scene);

    ShowText(item->CurrentLoadingTexts().warmupText);
    SetState(*request, SceneState::PREPPING);
    // Null if there is no controller or if it has thrown. `ShowProgress` then only stops the
    // previous progress, and the wait ends at once.
    const Ref<IOperationHandle> preparation =
        CallIfSet(activeSceneController, &Controller::PrepBeforePresent, request->args);
    const float barAfterLoading = item->loadingProgressBarPercent; // A fraction, in spite of its name.
    // With the default of 0.9, the preparation moves the bar through its last tenth.
    ShowProgress(preparation, /*start=*/barAfterLoading, /*end=*/1, item->CurrentLoadingTexts().warmupProgressText);
    co_await UntilDone(preparation);

    CallIfSet(activeSceneController, &Controller::OnWillPresent);
    SetState(*request, SceneState::TRANSITIONING_VISIBLE);
    RunAndLogErrors(this, request->onVisible);
    co_await UntilDone(CallIfSet(transitionController, &ISceneTransitionController::PlayPresent));

    CallIfSet(activeSceneController, &Controller::OnDidPresent);
    SetState(*request, SceneState::LOADED);
    // Cleared before `onComplete`, so that the callback can present the next scene right away.
    activeRequest = nullptr;
    request->onComplete();
}

// `onUnload` is also called if the scene wasn't loaded or is only hidden, because `Dismiss` ends
// normally in these cases.
void AddressableSceneManager::DismissScene(SceneItem item, Handle<Controller> controller, Ref<AssetOperation> sceneLoad,
                                           Completion<> onUnload) {
    StartRoutine(CallAfter(Dismiss(item, controller, sceneLoad), std::move(onUnload)));
}

void AddressableSceneManager::UnloadActiveScenes(Completion<> onComplete) {
    DismissScene(activeSceneItem, activeSceneController, activeSceneInstanceHandle, std::move(onComplete));
}

Routine AddressableSceneManager::Dismiss(SceneItem item, Handle<Controller> controller, Ref<AssetOperation> sceneLoad) {
    // Also protects the lines below from a null item, which is what `Present` passes before any
    // scene has been shown.
    if (!SceneOf(sceneLoad))
        co_return;
    ShowText(item->CurrentLoadingTexts().unloadingText);
    SetState(*item, SceneState::WAITING_ON_UNLOAD);
    CallIfSet(controller, &Controller::OnWillDismiss);
    SetState(*item, SceneState::TRANSITIONING_COVERED);
    co_await UntilDone(CallIfSet(transitionController, &ISceneTransitionController::PlayDismiss));

    // The transition now covers the scene, which is still loaded.
    SetState(*item, SceneState::DISABLED);
    CallIfSet(controller, &Controller::OnDidDismiss);
    SetState(*item, SceneState::CLEANING);
    const Ref<IOperationHandle> cleanup = CallIfSet(controller, &Controller::CleanupAfterDismiss);
    // If the cleanup has a simulated progress, this advances it. The player doesn't see it, so both callbacks are null.
    if (cleanup)
        StartRoutine(OperationExtensions::LoadProgressUpdate(cleanup, /*start=*/0, /*end=*/1,
                                                             /*updateProgressBar=*/nullptr,
                                                             /*updateProgressText=*/nullptr));
    // Without this wait, the scene could be unloaded in the middle of its cleanup.
    co_await UntilDone(cleanup);

    if (scenePersistenceDelegate && scenePersistenceDelegate->ShouldPersistScene(*item)) {
        if (const Handle<Scene> scene = SceneOf(sceneLoad))
            DeactivateRoots(*item, *scene);
        // The handle stays in `loadedSceneInstanceHandles`, so the next `Present` finds the scene
        // there and skips the download.
        SetState(*item, SceneState::DISABLED);
    } else {
        co_await Unload(item, sceneLoad);
    }
}

void AddressableSceneManager::DeactivateRoots(const AddressableSceneItem& item, const Scene& scene) {
    std::vector<Handle<SceneNode>>& roots = deactivatedRoots[item.Name()];
    // Goes through a copy, because code that runs when a node is deactivated may add or remove roots.
    for (const Ref<SceneNode>& root : std::vector(scene.Roots())) {
        // A root that was already inactive isn't recorded. Otherwise `Show` would activate it
        // together with the others.
        if (!root->IsActiveSelf())
            continue;
        root->SetActive(false);
        roots.push_back(root);
    }
}

Routine AddressableSceneManager::Unload(SceneItem item, Ref<AssetOperation> sceneLoad) {
    SetState(*item, SceneState::UNLOADING);
    // Removed before the wait, so that nobody finds a scene that is about to disappear.
    loadedSceneInstanceHandles.Remove(item->Name());
    const Ref<AssetOperation> unload = AssetManager::UnloadScene(sceneLoad);
    co_await UntilDone(unload);
    SetState(*item, unload->Succeeded() ? SceneState::UNLOADED : SceneState::ERROR);
}

// Calls `onHandleAcquired` at once if the item is already known, and otherwise after loading it.
// `onFailed` is only called if the item can't be loaded.
void AddressableSceneManager::AcquireSceneDownloadSizeHandle(const std::string& sceneItemAddress,
                                                             SizeHandleCallback onHandleAcquired,
                                                             Completion<> onFailed) {
    if (const SceneItem item = loadedSceneItems.Get(sceneItemAddress))
        return AcquireSceneDownloadSizeHandle(*item, onHandleAcquired);
    AssetManager::LoadAsset<AddressableSceneItem>(sceneItemAddress, [=](SceneItem item) {
        if (item)
            return AcquireSceneDownloadSizeHandle(*item, onHandleAcquired);
        Logging::LogError(LoadFailure("navigation target", sceneItemAddress));
        onFailed();
    });
}

// Only asks for the sizes and doesn't load the scene. The handle is passed on without a wait, so
// the queries may still be running when the callback gets it.
void AddressableSceneManager::AcquireSceneDownloadSizeHandle(const AddressableSceneItem& item,
                                                             const SizeHandleCallback& onHandleAcquired) {
    std::vector<Ref<SizeOperationHandle>> handles;
    if (!item.requiredAdressableGroups.empty())
        handles.push_back(New<SizeOperationHandle>(Addressables::GetDownloadSize(item.requiredAdressableGroups)));
    handles.push_back(New<SizeOperationHandle>(Addressables::GetDownloadSize({item.sceneName})));
    onHandleAcquired(New<SizeOperationHandleContainer>(handles));
}

bool AddressableSceneManager::IsSceneRunning(const std::string& sceneItemName) const {
    const SceneState state = StateOf(sceneItemName);
    return state == SceneState::TRANSITIONING_VISIBLE || state == SceneState::LOADED;
}

// Only knows the scene that was shown last, whereas `GetLoadedSceneController` also finds the
// controller of a scene that is loaded but hidden.
Handle<Controller> AddressableSceneManager::GetActiveSceneController(const std::string& sceneItemName) const {
    return activeSceneItem && activeSceneItem->Name() == sceneItemName ? activeSceneController : nullptr;
}

Handle<Controller> AddressableSceneManager::GetLoadedSceneController(const std::string& sceneItemName) const {
    const Handle<Scene> scene = SceneOf(loadedSceneInstanceHandles.Get(sceneItemName));
    return scene ? GetSceneController(*scene) : nullptr;
}

// Looks only at the roots, not at the nodes beneath them. A root needs both the component and the
// tag, and the first such root wins.
Handle<Controller> AddressableSceneManager::GetSceneController(const Scene& scene) {
    for (const Ref<SceneNode>& root : scene.Roots()) {
        if (const Handle<Controller> controller = root->GetComponent<Controller>();
            controller && root->Tag() == controllerTag)
            return controller;
    }
    return nullptr;
}

void AddressableSceneManager::WaitForOperations(Ref<IOperationHandle> operation, Completion<> onComplete) {
    StartRoutine(CallAfter(Finish(std::move(operation)), std::move(onComplete)));
}

void AddressableSceneManager::WaitForOperations(const std::vector<Ref<IOperationHandle>>& operations,
                                                Completion<> onComplete) {
    WaitForOperations(New<OperationHandleContainer>(operations), std::move(onComplete));
}

// Sets the state and the message before `onError`, so that the callback can read them from the
// request. The state of the scene stays as it is, because a refused request must not change that
// of a scene that is running or loading.
void AddressableSceneManager::Fail(const Request& request, SceneState state, std::string message) {
    request->loadingState = state;
    request->errorMessage = std::move(message);
    Logging::LogError(request->errorMessage);
    request->onError(request);
}

SceneState AddressableSceneManager::StateOf(const std::string& sceneItemName) const {
    // A scene that has never had a state counts as `NONE`, which `CanPresentScene` accepts.
    return observableLoadingStates.Get(sceneItemName, SceneState::NONE);
}

void AddressableSceneManager::SetState(const AddressableSceneItem& item, SceneState state) {
    // The last argument makes `Put` always notify the observers of a scene's first state. Otherwise it wouldn't do so
    // for `DOWNLOADING`, the default value.
    observableLoadingStates.Put(item.Name(), state, !observableLoadingStates.Contains(item.Name()));
}

void AddressableSceneManager::SetState(SceneLoadingHandle& request, SceneState state) {
    request.loadingState = state;
    SetState(*request.navigationTarget, state);
}

void AddressableSceneManager::ShowProgress(Ref<IOperationHandle> operation, float start, float end,
                                           std::string progressText) {
    // Happens even if there is no new operation. Otherwise the previous step could go on moving
    // the bar and replacing the text.
    StopRoutine(loadProgressUpdateRoutine);
    if (!operation)
        return;
    // Keeps its own copy of the text, because the routine calls this after `ShowProgress` has
    // returned.
    const auto showAmounts = [this, progressText](const std::string& current, const std::string& total) {
        ShowText(progressText, {current, total});
    };
    loadProgressUpdateRoutine = StartRoutine(OperationExtensions::LoadProgressUpdate(
        std::move(operation), start, end, {this, &AddressableSceneManager::ShowBar}, {this, showAmounts}));
}

void AddressableSceneManager::ShowText(const std::string& text, const std::vector<std::string>& arguments) {
    // Without a transition controller this does nothing, so scenes can also be presented without a
    // transition screen.
    CallIfSet(transitionController, &ISceneTransitionController::UpdateTransitionText, text, arguments);
}

void AddressableSceneManager::ShowBar(float progress) {
    CallIfSet(transitionController, &ISceneTransitionController::UpdateTransitionProgress, progress);
}

} // namespace Nuvo
