/*
 * Runs the scene that shows the city: it tells the object managers when to spawn and remove
 * actors, and requests objects for the range around the camera. Camera movements reach the
 * managers first and then `UpdateRealm`, which invokes `OnRangeNeeded`. It also switches between
 * the city and the minimap, where `displayMode`, `displayModeTransitionTween` and `pendingMove`
 * decide whether a camera move runs now or waits. `OnCreate` sets up the managers, and
 * `OnWillPresent` and `OnDidDismiss` start and end the observations. Requests for plots that
 * aren't loaded wait in `awaitedPositionActors` until their block arrives or the scene is
 * dismissed.
 */
#include "game/realm/scene/realm_scene_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/base_camera_input_controller.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/core/stores/connectivity_store.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/world_state_packet.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/minimap/minimap_grid.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_camera_focusable.h"
#include "game/realm/scene/realm_camera_tweens.h"
#include "runtime/fields.h"
#include "ui/assets/simulated_operation_handle_container.h"
#include "ui/camera/camera_focus_target_component.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"

namespace Pellory {
namespace {

// Shorter than the distance for spawning, so actors appear before new objects are requested. With
// three tiles of glide left, `OnCameraCoordinateUpdate` spawns actors, but `UpdateRealm` sends no
// request yet.
constexpr float POLL_CAMERA_STOPPING_DISTANCE = 2 * RealmUtility::TILE_SIZE;
constexpr float SPAWN_CAMERA_STOPPING_DISTANCE = 4 * RealmUtility::TILE_SIZE;
constexpr float moveBeforeZoomSeconds = 0.3f;

bool IsRealmSceneRunning() {
    return SceneTransitionController::IsRealmSceneRunning();
}

// An empty address means that no view is configured, and `shownView` stays as it is.
void Show(std::optional<ViewHash>& shownView, const ViewLayerPair& view, const ListRef& args = {}) {
    if (!view.viewAddress.empty())
        shownView = ViewManager::Instance().PresentView(view, args);
}

// Empties `shownView` before the view is dismissed, so a second call does nothing.
void Dismiss(std::optional<ViewHash>& shownView) {
    if (const std::optional<ViewHash> view = std::exchange(shownView, std::nullopt))
        ViewManager::Instance().DismissView(*view);
}

} // namespace

RealmSceneController::RealmSceneController() = default;
RealmSceneController::~RealmSceneController() = default;

RealmCameraController& RealmSceneController::GetCameraController() const {
    return *cameraController;
}

// Null if there is no realm scene, or if its controller is of another type, because the cast then
// fails.
Handle<RealmSceneController> RealmSceneController::Current() {
    return dynamic_cast<RealmSceneController*>(SceneTransitionController::GetRealmSceneController().Get());
}

// Also finds managers on inactive nodes. The order of this list is the order in which the managers
// are asked for a focus target or a menu.
void RealmSceneController::Wire(RealmSceneController& controller) {
    controller.subManagers =
        controller.Node().GetComponentsInChildren<AbstractRealmSceneObjectManager>(Inactive::Include);
}

void RealmSceneController::OnCreate() {
    for (const Handle<AbstractRealmSceneObjectManager>& manager : subManagers) {
        // `Setup` runs before `UpdateEveryFrame` is asked. The answer is read once and decides for
        // good in which of the two lists the manager is.
        manager->Setup(*this, displayMode);
        const bool isUpdatedEveryFrame = manager->UpdateEveryFrame();
        Managers& managers = isUpdatedEveryFrame ? everyFrameUpdateSubManagers : cameraUpdateSubManagers;
        managers.push_back(manager);
    }
    // Must be read before `OnFullScreenUpdate` can set the mask to 0, because this value is used
    // to restore it.
    defaultCullingMask = cameraController->cameraComponent->CullingMask();
}

RealmRange RealmSceneController::RenderRange() const {
    return cameraController->RenderRange();
}

// The invalid range tells callers that there is nothing to poll while the minimap is the current
// mode.
RealmRange RealmSceneController::GetPollRange() const {
    return displayMode == RealmDisplayMode::DEFAULT ? cameraController->CurrentRange() : RealmRange::Invalid();
}

// The managers share one container for what they load, so the caller gets a single handle for all
// of it.
Ref<IOperationHandle> RealmSceneController::PrepBeforePresent(const ListRef& /*args*/) {
    const auto awaitedLoads = New<SimulatedOperationHandleContainer>();
    for (const auto& manager : subManagers)
        manager->Preload(awaitedLoads);
    return awaitedLoads;
}

void RealmSceneController::OnWillPresent() {
    isActive = true;
    SetObserving(true);
    OnOverlayCameraUpdate(SceneTransitionController::Instance().GetOverlayCameras());
    Show(coordinatesView, realmCoordinatesViewLayerPair, {cameraController});
    EnableCameraAndUi(true);
    // The managers prepare themselves before they are told to render. `RealmSceneActivityManager`,
    // for example, starts to observe the store here and then looks for the activities that are
    // already in view.
    for (const auto& manager : subManagers)
        manager->OnWillPresent();
    // The managers remove their actors when the scene is dismissed, so none of these can be out of date.
    for (const auto& manager : cameraUpdateSubManagers)
        manager->RenderRangeChanged(/*spawn=*/true, /*removeDeleted=*/false);
    // Makes `UpdateRealm` request the objects at this place again, because the store may have dropped them while
    // another scene was shown.
    lastRequestedCenter = RealmCoordinate::Empty();
    UpdateRealm(/*onlyIfCenterChanged=*/true);
}

void RealmSceneController::OnDidPresent() {
    NavigationController::Instance().navigationTargetObservable.Observe(
        {this, &RealmSceneController::OnNavigationTargetUpdate});
    // Handles a target that was set while the scene wasn't shown, for which no update will follow.
    OnNavigationTargetUpdate();
}

void RealmSceneController::OnWillDismiss() {
    // Comes first, so that the answer to a running search can't move the camera of a scene that is
    // going away.
    navigationSearch = nullptr;
    NavigationController::Instance().navigationTargetObservable.RemoveObservation(
        {this, &RealmSceneController::OnNavigationTargetUpdate});
    Dismiss(coordinatesView);
}

void RealmSceneController::OnDidDismiss() {
    // Must be empty before the tween is completed, because the end of the tween would otherwise
    // carry out the waiting move.
    pendingMove = {};
    // If the display mode is still changing, ends the change now, because the object managers must be notified of its
    // end before they are dismissed. The end of the tween clears `displayModeTransitionTween`.
    const Tween runningTransition = displayModeTransitionTween;
    runningTransition.Complete();
    // Does nothing if the city is already the current mode. Otherwise the change happens at once,
    // and the managers get its start and its end before `OnDidDismiss`.
    SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/false, /*interruptAnimation=*/true);
    cameraController->ReleaseCameraTarget();
    EnableCameraAndUi(false);
    for (const auto& manager : subManagers)
        manager->OnDidDismiss();
    // A dismissed scene places no plots, so everyone who is waiting for one is told that there is none.
    for (const auto& [tile, requests] : std::exchange(awaitedPositionActors, {})) {
        for (const ActorFound& request : requests)
            request(nullptr);
    }
    SetObserving(false);
    isActive = false;
}

void RealmSceneController::OnUpdate() {
    if (!isActive)
        return;
    for (const auto& manager : everyFrameUpdateSubManagers)
        manager->FrameUpdate();
}

// Adds and removes observers through the same list, so an observation that is added here is also
// removed here. Each call with true needs a later call with false.
void RealmSceneController::SetObserving(bool isObserving) {
    using Self = RealmSceneController;
    const auto listen = [&](auto& event, auto handler) {
        isObserving ? event.Add({this, handler}) : event.Remove({this, handler});
    };
    const auto observe = [&](auto& source, auto handler) {
        isObserving ? source.Observe({this, handler}) : source.RemoveObservation({this, handler});
    };
    if (PelloryApplication* application = PelloryApplication::TryInstance()) {
        listen(application->OnApplicationPaused, &Self::OnApplicationPaused);
        listen(application->OnApplicationResumed, &Self::OnApplicationResumed);
    }
    listen(RealmStore::Instance().OnResumed, &Self::OnRealmStoreResumed);
    listen(cameraController->OnRealmRangeChanged, &Self::OnCameraCoordinateUpdate);
    observe(ConnectivityStore::Instance().internet, &Self::OnInternetUpdate);
    observe(ConnectivityStore::Instance().subscription, &Self::OnSubscriptionUpdate);
    observe(SceneTransitionController::Instance().observableOverlayCameraList, &Self::OnOverlayCameraUpdate);
    observe(ViewManager::Instance().hasFullScreenViewObservable, &Self::OnFullScreenUpdate);
}

// Actors are worth creating only if they will stay in view. That is so when the camera follows its
// target, or when no more than the end of a glide is left.
bool RealmSceneController::MaySpawnObjects() const {
    return cameraController->Node().IsActiveInHierarchy() &&
           (cameraController->IsFollowing() || cameraController->IsStoppingWithin(SPAWN_CAMERA_STOPPING_DISTANCE));
}

// During a fast glide, the managers are still told to remove what has left the view, but nothing
// is spawned or requested. When the glide gets slow enough, the next change of the range makes up
// for this.
void RealmSceneController::OnCameraCoordinateUpdate() {
    const bool spawn = MaySpawnObjects();
    for (const auto& manager : cameraUpdateSubManagers)
        manager->RenderRangeChanged(spawn, /*removeDeleted=*/false);
    if (spawn)
        UpdateRealm(/*onlyIfCenterChanged=*/true);
}

// Objects may have left the store without an update for each of them, so the managers also remove
// actors whose objects no longer exist.
void RealmSceneController::OnRealmStoreResumed() {
    if (!IsRealmSceneRunning())
        return;
    for (const auto& manager : cameraUpdateSubManagers)
        manager->RenderRangeChanged(/*spawn=*/true, /*removeDeleted=*/true);
}

// The center is the same as before the interruption, but its objects may have changed since then.
// So the range is requested even without a new center. The loss of the connection needs no action.
void RealmSceneController::OnInternetUpdate() {
    if (ConnectivityStore::Instance().InternetConnected())
        UpdateRealm(/*onlyIfCenterChanged=*/false);
}

void RealmSceneController::OnSubscriptionUpdate() {
    if (ConnectivityStore::Instance().SubscriptionConnected())
        UpdateRealm(/*onlyIfCenterChanged=*/false);
}

// Forgets the last center, so that `OnApplicationResumed` requests the objects again even if the
// camera hasn't moved.
void RealmSceneController::OnApplicationPaused() {
    lastRequestedCenter = RealmCoordinate::Empty();
    isLoading.SetVal(false);
}

void RealmSceneController::OnApplicationResumed() {
    if (IsRealmSceneRunning())
        OnCameraCoordinateUpdate();
}

// Asks the managers again instead of counting starts and ends, so it may be called at any time and
// in any order.
void RealmSceneController::UpdateLoading() {
    isLoading.SetVal(std::ranges::any_of(subManagers, [](const auto& manager) { return manager->IsLoading(); }));
}

// Invokes `OnRangeNeeded` for the place where the camera is or will stop. With
// `onlyIfCenterChanged`, a center that was already requested is skipped, so small camera movements
// within a tile cause no new request.
void RealmSceneController::UpdateRealm(bool onlyIfCenterChanged) {
    const RealmCameraController& camera = *cameraController;
    // While the minimap closes, `displayMode` is already DEFAULT, but the camera is still orthographic at first.
    const bool isMinimap = displayMode != RealmDisplayMode::DEFAULT || camera.cameraComponent->IsOrthographic();
    if (isMinimap || !camera.Node().IsActiveInHierarchy())
        return;

    // `OnRangeNeeded` gets the range that will be visible when the glide of the camera has ended. While the glide is
    // still fast, it gets the range that is visible now, or isn't invoked if `onlyIfCenterChanged` is set.
    const bool isSlow = camera.IsStoppingWithin(POLL_CAMERA_STOPPING_DISTANCE);
    const RealmCoordinate currentCenter = camera.CurrentCenter();
    // Stays empty while the glide is fast, because its end is still too far away to be worth a
    // request.
    std::optional<RealmCoordinate> finalCenter;
    if (camera.IsFollowing())
        finalCenter = currentCenter;
    else if (isSlow)
        finalCenter = camera.CenterAfterGlide();
    const bool hasNewCenter = finalCenter && finalCenter != lastRequestedCenter;
    if (onlyIfCenterChanged && !hasNewCenter)
        return;

    // During a fast glide, the previous center is kept. The place where the camera stops then
    // still counts as new, and is requested later.
    lastRequestedCenter = finalCenter.value_or(lastRequestedCenter);
    RealmRange neededRange = camera.CurrentRange();
    // With the center at (10, 20) and the end of the glide at (12, 19), the range moves by 2 in x
    // and by -1 in y. A range from x = 5 to 15 becomes one from 7 to 17.
    if (finalCenter)
        neededRange =
            RealmRange::Shift(neededRange, finalCenter->x - currentCenter.x, finalCenter->y - currentCenter.y);
    IRealmScene::OnRangeNeeded.Invoke(neededRange);
}

// Builds the whole stack anew, with the camera of the realm's own UI before the overlay cameras.
// The stack that was set before is replaced.
void RealmSceneController::OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& overlayCameras) {
    std::vector<Handle<Camera>> stack;
    if (worldSpaceRealmUICamera)
        stack.push_back(worldSpaceRealmUICamera);
    stack.insert(stack.end(), overlayCameras.begin(), overlayCameras.end());
    cameraController->cameraComponent->SetStack(std::move(stack));
}

// A mask of 0 lets the camera draw nothing, while the camera itself stays enabled. The UI camera
// has no saved mask, so it is switched off instead.
void RealmSceneController::OnFullScreenUpdate() {
    const bool isCovered = ViewManager::Instance().hasFullScreenViewObservable;
    cameraController->cameraComponent->SetCullingMask(isCovered ? 0 : defaultCullingMask);
    if (worldSpaceRealmUICamera)
        worldSpaceRealmUICamera->SetEnabled(!isCovered);
}

void RealmSceneController::EnableCameraAndUi(bool enabled) {
    if (enabled) {
        // Done before the camera is enabled, so that it doesn't first show the city from an old
        // height or tilt.
        cameraController->ResetHeightAndTilt();
        // The mask may still be 0, because a full-screen view covered the city when the player left it.
        cameraController->cameraComponent->SetCullingMask(defaultCullingMask);
    }
    cameraController->cameraComponent->SetEnabled(enabled);
    cameraController->GetComponent<BaseCameraInputController>()->SetEnabled(enabled);
    if (worldSpaceRealmUICamera)
        worldSpaceRealmUICamera->SetEnabled(enabled);
    if (realmUICanvasController)
        realmUICanvasController->Node().SetActive(enabled);
}

// Returns true only if the mode changes. It refuses a change to the current mode, and also any
// change during a camera animation unless `interruptAnimation` is set. With `animated` off, the
// whole transition is over when this method returns.
bool RealmSceneController::SetRealmDisplayMode(RealmDisplayMode newMode, bool animated, bool interruptAnimation,
                                               std::optional<Vector3> targetPosition) {
    if (newMode == displayMode || (cameraController->IsAnimating() && !interruptAnimation))
        return false;
    cameraController->ReleaseCameraTarget();
    // Cleared before the tween is killed, because its callback also runs then and would carry out
    // the waiting move.
    pendingMove = {};
    // The end of the tween clears `displayModeTransitionTween`.
    const Tween runningTransition = displayModeTransitionTween;
    // Must happen before `displayMode` is set, because the callback reports the end of the old
    // transition with the mode in this field. If the minimap is closed while it opens, the
    // managers first get the end of MINIMAP and then the start of DEFAULT.
    runningTransition.Kill();

    displayMode = newMode;
    for (const auto& manager : subManagers)
        manager->OnDisplayModeTransitionStart(newMode, animated);
    const bool isMinimap = newMode == RealmDisplayMode::MINIMAP;
    ShowMinimapViews(isMinimap);
    if (isMinimap) {
        // If `returnPosition` is null, `OnTransitionCameraModeChanged` saves the camera's position there. An empty
        // `lastRequestedCenter` makes `UpdateRealm` request the visible part of the city again after the minimap has
        // closed, because the store may have lost the objects there.
        returnPosition = targetPosition;
        lastRequestedCenter = RealmCoordinate::Empty();
    }
    // Without a target, closing the minimap leads back to `returnPosition`. If the minimap was
    // opened from P without a target, that is P, and the camera moves there before it zooms in. If
    // it was opened with a target T, the camera comes back to T.
    const bool isReturning = !isMinimap && !targetPosition;
    TransitionToDisplayMode(isReturning ? returnPosition : targetPosition, animated, /*moveBeforeZoom=*/isReturning);
    OnRealmDisplayModeChanged.Invoke(newMode);
    return true;
}

// Returns the mode after the call. This is already the new mode while the transition still runs,
// or the old one if a camera animation prevented the change.
RealmDisplayMode RealmSceneController::ToggleMinimapDisplayMode(bool animated, std::optional<Vector3> targetPosition) {
    const bool isMinimap = displayMode == RealmDisplayMode::MINIMAP;
    SetRealmDisplayMode(isMinimap ? RealmDisplayMode::DEFAULT : RealmDisplayMode::MINIMAP, animated,
                        /*interruptAnimation=*/false, targetPosition);
    return displayMode;
}

// Runs `move` at once if the city is shown and no transition is running. There is room for one
// waiting move, so a newer one replaces an older one.
void RealmSceneController::CloseMinimapThen(Callback<> move) {
    // A minimap that is still opening isn't closed here. At the end of its transition, `move` is
    // passed to this method again, which then closes the minimap and lets `move` wait once more.
    if (displayMode == RealmDisplayMode::MINIMAP && !displayModeTransitionTween)
        SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true);
    // While the minimap is opening or closing, `move` must wait for the end of this transition.
    if (displayModeTransitionTween)
        pendingMove = std::move(move);
    else
        move();
}

// The group of layers is hidden before the minimap's view is shown, and appears again when the
// minimap closes.
void RealmSceneController::ShowMinimapViews(bool isMinimap) {
    if (isMinimap) {
        ViewManager::Instance().HideViewsInLayerGroup(layersToHideForMinimap);
        Show(minimapNavigationView, minimapNavigationViewLayerPair);
    } else {
        ViewManager::Instance().UnhideViewsInLayerGroup(layersToHideForMinimap);
        Dismiss(minimapNavigationView);
    }
}

// `displayMode` must already hold the new mode, because it is read here and in the callbacks. An
// animated transition continues after this method has returned.
void RealmSceneController::TransitionToDisplayMode(std::optional<Vector3> targetPosition, bool animated,
                                                   bool moveBeforeZoom) {
    RealmCameraController& camera = *cameraController;
    // Without an animation, `ChangeRealmDisplayMode` ignores `targetPosition`.
    if (!animated && targetPosition)
        camera.TranslateToPosition(*targetPosition, RealmCameraController::normalizedScreenCenter,
                                   /*animated=*/false);
    // While this is set, `SetRealmDisplayMode` refuses changes that don't interrupt the animation.
    camera.SetIsAnimating(animated);
    const Tween modeChange = camera.ChangeRealmDisplayMode(
        displayMode, animated, targetPosition, {this, &RealmSceneController::OnTransitionCameraModeChanged});
    if (!animated)
        return OnTransitionComplete(/*animated=*/false);

    // On the way back from the minimap, the camera first takes `moveBeforeZoomSeconds` to reach
    // its old place and then zooms in. Otherwise the mode change is the only step.
    Sequence transition = Tweens::NewSequence();
    if (moveBeforeZoom && targetPosition)
        transition.Append(RealmCameraTweens::DoMove(camera, *targetPosition, moveBeforeZoomSeconds));
    // The order matters: the tween and the animation flag are cleared first, because the managers
    // or the waiting move may start a new transition. `pendingMove` is emptied before
    // `CloseMinimapThen`, which may fill it again.
    const auto finish = [this] {
        displayModeTransitionTween = {};
        cameraController->SetIsAnimating(false);
        OnTransitionComplete(/*animated=*/true);
        if (const Callback<> move = std::exchange(pendingMove, {}))
            CloseMinimapThen(move);
    };
    // `OnKill` also runs when the tween is complete.
    displayModeTransitionTween = transition.Append(modeChange).WithTarget(camera).OnKill({this, finish});
}

// Saves the place to come back to only if the minimap was opened without a target. Otherwise
// `returnPosition` already holds this target and is kept.
void RealmSceneController::OnTransitionCameraModeChanged(bool animated) {
    if (displayMode == RealmDisplayMode::MINIMAP && !returnPosition)
        returnPosition = cameraController->CameraTransform().Position();
    for (const auto& manager : subManagers)
        manager->OnDisplayModeTransitionTrigger(displayMode, animated);
}

void RealmSceneController::OnTransitionComplete(bool animated) {
    for (const auto& manager : subManagers)
        manager->OnDisplayModeTransitionFinish(displayMode, animated);
}

// The search for the object waits too, and not just the camera. So it finds the actors that exist
// after the minimap has closed.
void RealmSceneController::SetCameraTarget(const Ref<RealmObject>& realmObject) {
    CloseMinimapThen({this, [this, realmObject] { FindAndFocusOn(realmObject); }});
}

// Asks the managers one after the other until one of them knows the object. Managers that aren't
// `IRealmCameraFocusable` are skipped, since the cast gives null for them.
void RealmSceneController::FindAndFocusOn(const Ref<RealmObject>& realmObject) {
    // While the camera is focused on a target, it ignores new targets.
    cameraController->ReleaseCameraTarget();
    for (const Handle<AbstractRealmSceneObjectManager>& manager : subManagers) {
        auto* finder = dynamic_cast<IRealmCameraFocusable*>(manager.Get());
        const auto focus = [this, manager](const Handle<BaseCameraFocusTargetComponent>& component) {
            FocusOn(component, manager);
        };
        // True means that the manager takes care of the object, even if `focus` doesn't run.
        // `RealmSceneActivityManager`, for example, may only move the camera to the tile.
        if (finder && finder->FindFocusTargetComponent(realmObject, {this, focus}))
            return;
    }
}

// `managerToNotify` may be null. The cast then gives null too, and only the camera is released
// when the focus ends.
void RealmSceneController::FocusOn(const Handle<BaseCameraFocusTargetComponent>& component,
                                   const Handle<AbstractRealmSceneObjectManager>& managerToNotify) {
    // While the actor was loading, the object may have disappeared, or the player may have left the scene.
    if (!component || !IsRealmSceneRunning())
        return;
    // The object can end the focus with this callback, for example when its view has closed.
    const auto onFocusEnded = [this, managerToNotify] {
        cameraController->ReleaseCameraTarget();
        if (auto* focusable = dynamic_cast<IRealmCameraFocusable*>(managerToNotify.Get()))
            focusable->ReleaseFocusTargetComponent();
    };
    cameraController->SetCameraTarget(component->GetFocusTarget(cameraController->cameraComponent, {this, onFocusEnded},
                                                                /*animated=*/true, /*tappedPoint=*/{}),
                                      /*focus=*/true);
}

// If the plot isn't loaded yet, the camera turns to it when its block arrives. If there turns out
// to be no plot, nothing happens.
void RealmSceneController::SetCameraTarget(const Ref<MultiSite>& multiSite) {
    cameraController->ReleaseCameraTarget();
    const auto focus = [this](const Handle<RealmPositionActor>& plot) {
        // The plot's parent node has the component on which the camera can focus.
        const Handle<SceneNode> parent = plot ? plot->Node().Parent() : nullptr;
        if (parent)
            FocusOn(parent->GetComponent<CameraFocusTargetComponent>(), /*managerToNotify=*/nullptr);
    };
    GetRealmPositionActor(multiSite, {this, focus});
}

// Stops at the first manager that returns true, so at most one menu is opened this way.
void RealmSceneController::OpenRealmObjectMenu(const Ref<RealmObject>& realmObject) {
    for (const auto& manager : subManagers) {
        auto* finder = dynamic_cast<IRealmCameraFocusable*>(manager.Get());
        if (finder && finder->FindAndOpenCameraFocusObjectMenu(realmObject))
            return;
    }
}

// Null if the object isn't a site, if the site has left the store, or if its plot isn't loaded. It
// doesn't wait, unlike the overload with a callback.
Handle<RealmPositionActor> RealmSceneController::GetRealmPositionActor(const Ref<RealmObject>& realmObject) const {
    const Ref<Site> site = realmObject.As<Site>();
    return site && RealmStore::Instance().sites.Contains(site->Key())
               ? instantiatedRealmPositionActors.Get({site->x, site->y})
               : nullptr;
}

// A null `multiSite` and a loaded plot are answered at once, before this method returns. Otherwise
// the callback waits with others for the same tile, and gets null if the scene is dismissed first.
void RealmSceneController::GetRealmPositionActor(const Ref<MultiSite>& multiSite, ActorFound callback) {
    const auto loadedPlot = multiSite ? instantiatedRealmPositionActors.Get(multiSite->xyCoordinate) : nullptr;
    if (loadedPlot || !multiSite)
        callback(loadedPlot);
    else
        awaitedPositionActors[multiSite->xyCoordinate].push_back(std::move(callback));
}

// Makes the plots of a loaded block available to the scene, and to those who are waiting for one of them.
void RealmSceneController::LoadSegmentRealmPositions(const SegmentActorM3& block) {
    const TransactionScope transaction(instantiatedRealmPositionActors);
    for (const Handle<RealmPositionActor>& plot : block.RealmPositionActors()) {
        const auto [x, y] = plot->RelativeCoordinate();
        // The plot only knows its place within the block, and the block turns this into a tile of
        // the realm.
        const RealmCoordinate tile = block.GetRealmCoordinate(x, y);
        // The plot is entered before the requests are answered, so a callback that looks it up
        // finds it.
        instantiatedRealmPositionActors.Put(tile, plot);
        const std::vector<ActorFound> requests = awaitedPositionActors.Get(tile);
        // The requests are copied and removed before they run, so a callback can make new requests
        // without changing the list that is being read.
        awaitedPositionActors.Remove(tile);
        for (const ActorFound& request : requests)
            request(plot);
    }
}

// Computes the tiles in the same way as the loading, so it removes the entries that were made
// there. Requests that are still waiting for a tile stay.
void RealmSceneController::UnloadSegmentRealmPositions(const SegmentActorM3& block) {
    const TransactionScope transaction(instantiatedRealmPositionActors);
    for (const Handle<RealmPositionActor>& plot : block.RealmPositionActors()) {
        const auto [x, y] = plot->RelativeCoordinate();
        instantiatedRealmPositionActors.Remove(block.GetRealmCoordinate(x, y));
    }
}

// The bottom left tile of the grid is the key, so the grid's range must be the same when its
// layers are removed.
void RealmSceneController::RegisterMinimapLayerObservers(const MinimapGrid& minimapGrid) {
    instantiatedMinimapToggleLayers.Put(minimapGrid.GetRealmRange().BottomLeft(), minimapGrid.LayerMapping());
}

void RealmSceneController::RemoveMinimapLayerObservers(const MinimapGrid& minimapGrid) {
    instantiatedMinimapToggleLayers.Remove(minimapGrid.GetRealmRange().BottomLeft());
}

// Leads the camera to the site that the guidance points to. A site that was found before is used
// again, and otherwise the server is asked. A hint without a site type or a target id leads
// nowhere.
void RealmSceneController::OnNavigationTargetUpdate() {
    // Ends the search for the previous target, so that its late answer can't move the camera away
    // from the new one.
    navigationSearch = nullptr;
    const Ref<NavigationHint> hint = NavigationController::Instance().NavigationTarget();
    const std::optional<SiteType> siteType = RealmService::GetSiteTypeForNavigationHint(hint);
    const std::optional<int> targetId = RealmService::GetTargetIdForNavigationHint(hint);
    if (!siteType || !targetId)
        return;
    const bool isAlreadyFound = navigationTargetSite && navigationTargetSite->GetSiteType() == siteType &&
                                navigationTargetSite->TargetId() == targetId;
    if (isAlreadyFound) {
        RealmService::GoToRealmLocation(navigationTargetSite->x, navigationTargetSite->y);
        return;
    }
    // Only searches for rivals.
    if (siteType != SiteType::WORLD_PVE)
        return;
    // A packet without a site changes nothing, and the camera stays where it is.
    const auto goThere = [this](const Ref<WorldStatePacketWrapper>& packet) {
        if (const Ref<Site> site = RealmService::FirstSiteOf(*packet))
            OnFindSiteSuccess(site);
    };
    const auto logFailure = [](const Value&, const std::string& message) { Logging::LogError(message); };
    // Owns the callbacks of the search. They no longer run after `navigationSearch` has been reset.
    navigationSearch = New<Object>();
    WorldService::FindSiteWithBackOff({.siteObjectType = siteType, .techTreeIds = std::vector{*targetId}},
                                      {navigationSearch, goThere}, {navigationSearch, logFailure});
}

void RealmSceneController::OnFindSiteSuccess(const Ref<Site>& site) {
    const auto forgetIfGone = [this](const Ref<Site>&, const Ref<Site>& newSite) {
        // From now on, the next update for the same target starts a new search.
        if (!newSite)
            navigationTargetSite = nullptr;
    };
    navigationTargetSite = site;
    // Without this, the end of the previous site would make the scene forget the new one.
    navigationTargetObservation.Clear();
    navigationTargetObservation.ObserveKey(RealmStore::Instance().sites, site->Key(), {this, forgetIfGone});
    // The site's id makes the guidance point to this site, and not to another one of its kind.
    if (NavigationController::Instance().NavigationTarget())
        NavigationController::Instance().AddNavigationTargetParam("target_instance_id", std::to_string(site->objectId));
    RealmService::GoToRealmLocation(site->x, site->y);
}

void RealmSceneController::Describe(Fields<RealmSceneController>& fields) {
    using Self = RealmSceneController;
    // Some of these names differ from those of the members, such as `realmUICanvas` for
    // `realmUICanvasController`. A member can be renamed without a change to its string.
    fields.Add("cameraController", &Self::cameraController)
        .Add("worldSpaceRealmUICamera", &Self::worldSpaceRealmUICamera)
        .Add("realmUICanvas", &Self::realmUICanvasController)
        .Add("realmCoordinates", &Self::realmCoordinatesViewLayerPair)
        .Add("minimapNavigation", &Self::minimapNavigationViewLayerPair)
        .Add("layersToHideForMinimap", &Self::layersToHideForMinimap);
}

const Registration realmSceneController([](TypeRegistry& types) {
    // `Wire` fills `subManagers`, and must have run before `OnCreate` goes through them.
    types.Add<RealmSceneController>().Wire(&RealmSceneController::Wire);
});

} // namespace Pellory
