/*
 * Takes the game from its loading screen to the home scene. `OnStart` first presents the views in
 * `viewsToBoot`, if there are some, and `OnViewLoaded` counts them until the last one starts the
 * main scene. A scene that fails with an error is tried again after a growing delay, while a view
 * that is unavailable or a refused scene request ends in a notice that offers a restart. Once the
 * scene is there, the loading screen is finished, the tutorial starts and the realm's assets are
 * preloaded. Separately, the persistent UI camera follows the overlay cameras of
 * `SceneTransitionController` while this object is enabled.
 */
#include "game/boot/persistent_scene_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "game/boot/startup/notice_controller.h"
#include "game/common/scenes/loading_controller.h"
#include "game/common/scenes/loading_display_setting.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/story/model/tutorial/tutorial_api.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "runtime/fields.h"
#include "ui/assets/operation_extensions.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// In seconds. `RetryMainSceneLoad` doubles it after each failed attempt.
constexpr float firstRetryDelay = 1;

// Waits for the next frame, so that the preload doesn't add its work to the frame in which the
// main scene finishes loading.
Routine PreloadRealm() {
    co_await NextFrame();
    SceneTransitionController::Instance().PreloadSceneItemAssets(SceneTransitionController::RealmSceneItemName);
}

} // namespace

void PersistentSceneController::OnEnable() {
    SceneTransitionController& transitions = SceneTransitionController::Instance();
    transitions.observableOverlayCameraList.Observe({this, &PersistentSceneController::OnOverlayCameraUpdate});
    // The observation reports later updates, so the cameras that are already in the list are
    // applied here.
    OnOverlayCameraUpdate(transitions.GetOverlayCameras());
}

void PersistentSceneController::OnDisable() {
    // The singleton may already be gone when this object is disabled, for example during shutdown,
    // so this must not rely on `Instance()`.
    if (SceneTransitionController* transitions = SceneTransitionController::TryInstance())
        transitions->observableOverlayCameraList.RemoveObservation(
            {this, &PersistentSceneController::OnOverlayCameraUpdate});
}

void PersistentSceneController::OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& cameraStack) {
    persistentUICamera->SetStack(cameraStack);
}

void PersistentSceneController::SetUICameraRenderType(bool asBase) {
    persistentUICamera->SetRenderType(asBase ? CameraRenderType::Base : CameraRenderType::Overlay);
}

void PersistentSceneController::OnStart() {
    loadingController->StartLoadingFinalStage();
    SceneTransitionController& transitions = SceneTransitionController::Instance();
    transitions.loadingController = loadingController;
    transitions.persistentSceneController = this;
    // Runs if a later scene can't be loaded after the previous one was dismissed.
    transitions.onSceneLost = {this, &PersistentSceneController::ShowRestartNotice};
    // Without views `OnViewLoaded` would never be called, so nothing would start the main scene.
    if (viewsToBoot.empty())
        AttemptMainSceneLoad(SceneTransitionController::HomeSceneItemName, firstRetryDelay);
    else
        LoadViewsThenMainScene();
}

void PersistentSceneController::LoadViewsThenMainScene() {
    ViewManager& views = ViewManager::Instance();
    // `OnViewLoaded` loads the main scene after the last view. The loading screen shows the progress of `loads`.
    std::vector<Ref<SizeOperationHandle>> loads;
    for (const ViewLayerPair& view : viewsToBoot) {
        const ViewHash viewHash = views.PresentView(view, {this, &PersistentSceneController::OnViewLoaded},
                                                    /*onDidDismiss=*/{}, /*args=*/{});
        // A view without a loading handle is left out of the progress display, but `OnViewLoaded`
        // must still count it, because the total there is the size of `viewsToBoot` and not of
        // `loads`.
        if (const Ref<SizeOperationHandle> load = views.GetLoadingViewHandle(viewHash))
            loads.push_back(load);
    }
    viewLoads = New<SizeOperationHandleContainer>(loads);
    // One unavailable view is enough to give up, because the count in `OnViewLoaded` could then no
    // longer become complete.
    viewLoads->OnUnavailable().Add({this, &PersistentSceneController::OnViewUnavailable});
    loadProgressRoutine = StartRoutine(OperationExtensions::LoadProgressUpdate(
        viewLoads, /*start=*/0, LOAD_VIEWS_PROGRESS_TARGET,
        /*updateProgressBar=*/{loadingController, &LoadingController::UpdateTransitionProgress},
        /*updateProgressText=*/{this, &PersistentSceneController::ShowViewProgress}));
}

void PersistentSceneController::ShowViewProgress(const std::string& current, const std::string& total) {
    loadingController->UpdateTransitionText(loadingDisplaySetting->LoadHomeSceneProgressText(), {current, total});
}

void PersistentSceneController::OnViewLoaded() {
    // Other views can still finish after one has failed. They must not start the main scene behind
    // the restart notice.
    if (hasLoadFailed)
        return;
    ++viewsDownloaded;
    // With three views, the first two calls only count, and the third loads the scene. This relies
    // on one call for each view.
    if (viewsDownloaded == viewsToBoot.size())
        AttemptMainSceneLoad(SceneTransitionController::HomeSceneItemName, firstRetryDelay);
}

void PersistentSceneController::OnViewUnavailable(const Ref<IOperationHandle>&) {
    hasLoadFailed = true;
    // Stops the progress display, which would otherwise go on updating the loading screen under
    // the notice.
    StopRoutine(loadProgressRoutine);
    ShowRestartNotice();
}

void PersistentSceneController::AttemptMainSceneLoad(const std::string& sceneName, float retryDelay) {
    // Captures the name and the delay by value, because the callback runs after this method may
    // have returned and its reference parameter may no longer be valid.
    const auto onError = [=, this](Ref<SceneLoadingHandle> request) {
        if (IsDestroyed())
            return;
        // The scene manager can refuse the request, for example while it is preparing another scene. Nothing requests
        // the main scene again then, so the player must restart the game.
        const bool wasRefused = request->loadingState == SceneState::FAILURE;
        // Only this state leads to another attempt. For a state other than `FAILURE` and `ERROR`,
        // the callback does nothing.
        const bool hasLoadingFailed = request->loadingState == SceneState::ERROR;
        if (wasRefused) {
            ShowRestartNotice();
        } else if (hasLoadingFailed) {
            // The countdown and the routine get the same delay, so the player sees the time that
            // is really left until the next attempt.
            loadingController->ShowRetryCountdown(request->errorMessage, retryDelay);
            StartRoutine(RetryMainSceneLoad(sceneName, retryDelay));
        }
    };
    SceneTransitionController::Instance().TransitionToScene(sceneName, /*onStart=*/{}, /*onVisible=*/{},
                                                            {this, &PersistentSceneController::OnMainSceneLoaded},
                                                            {this, onError});
}

// Takes the name by value, because the coroutine is suspended during the delay and a reference
// could outlive the string that the caller passed.
Routine PersistentSceneController::RetryMainSceneLoad(std::string sceneName, float retryDelay) {
    Logging::LogError("Could not load {0}. Retrying in {1} s.", sceneName, retryDelay);
    co_await Seconds(retryDelay);
    // The delays are 1, 2, 4 seconds and so on, up to `MAXIMUM_MAIN_SCENE_RELOAD_DELAY`. The
    // number of attempts has no limit.
    AttemptMainSceneLoad(sceneName, std::min(retryDelay * 2, MAXIMUM_MAIN_SCENE_RELOAD_DELAY));
}

void PersistentSceneController::OnMainSceneLoaded() {
    // The scene loads asynchronously, so this object can be destroyed before the callback arrives.
    if (IsDestroyed())
        return;
    // `LoginController` has reported the beginning of the download, and this reports its end.
    TutorialAPI::ReportDownloadStep(/*finished=*/true, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    loadingController->FinishLoadingFinalStage();
    TutorialController::Instance().StartRunning();
    StartRoutine(PreloadRealm());
}

// The notice can't be dismissed: its only way out is the action that calls
// `PelloryApplication::Restart`. The callers have no other way to continue, since none of them
// schedules a new attempt.
void PersistentSceneController::ShowRestartNotice() {
    noticeController->ShowNotice(failedDownloadNoticeTitle, failedDownloadNoticeMessage, failedDownloadNoticeAction,
                                 &PelloryApplication::Restart, /*dismissLabel=*/"", /*dismissed=*/nullptr,
                                 /*dismissEnabled=*/false);
}

// The keys are separate from the member names: "camera" stands for `persistentUICamera`, and
// "views" for `viewsToBoot`. Renaming a member is harmless, but a changed key no longer matches
// data that uses the old one.
void PersistentSceneController::Describe(Fields<PersistentSceneController>& fields) {
    fields.Add("camera", &PersistentSceneController::persistentUICamera)
        .Add("noticeController", &PersistentSceneController::noticeController)
        .Add("loadingController", &PersistentSceneController::loadingController)
        .Add("loadingDisplaySetting", &PersistentSceneController::loadingDisplaySetting)
        .Add("views", &PersistentSceneController::viewsToBoot)
        .Add("failedDownloadNoticeTitle", &PersistentSceneController::failedDownloadNoticeTitle)
        .Add("failedDownloadNoticeMessage", &PersistentSceneController::failedDownloadNoticeMessage)
        .Add("failedDownloadNoticeAction", &PersistentSceneController::failedDownloadNoticeAction);
}

// Constructing this constant registers the type, so no other code here has to call it.
// `SetUICameraRenderType` is also registered under its name as a string, which must be kept in
// step with whatever looks it up by that name.
const Registration persistentSceneController([](TypeRegistry& types) {
    types.Add<PersistentSceneController>().Method("SetUICameraRenderType",
                                                  &PersistentSceneController::SetUICameraRenderType);
});

} // namespace Pellory
