#include "game/home/ui/ui_home_service.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/common/ui/widgets/callback_populator.h"
#include "game/core/api/calls_in_flight.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/observer_store.h"
#include "game/home/model/city_api.h"
#include "game/home/model/city_store.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/records/home_scene_transition_type.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/ui/home_event.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Goes to the player's own home if it isn't shown, and then runs `action`.
void GoHomeAndThen(const Completion<>& action) {
    SceneTransitionController& transitions = SceneTransitionController::Instance();
    if (!SceneTransitionController::IsHomeSceneRunning())
        return transitions.TransitionToHome(/*onStart=*/{}, /*onVisible=*/action);
    // Another player's home is the same scene. Its layers are disabled, because visitors only see the main floor.
    const bool isOtherPlayersHome = HomeSceneLayerManager::Instance().layersDisabled;
    if (isOtherPlayersHome)
        transitions.TransitionToScene(SceneTransitionController::HomeSceneItemName, /*onStart=*/{},
                                      /*onVisible=*/action, /*onComplete=*/{}, /*onError=*/{},
                                      {HomeSceneTransitionType::FromNeighbour});
    else
        action();
}

/// `HomeSceneLayerManager` calls the floors layers.
void GoToFloor(LayerType type, const Completion<>& onTransitionComplete) {
    GoHomeAndThen([=] {
        HomeSceneLayerManager& layers = HomeSceneLayerManager::Instance();
        // Ends a running change of the floor first. Until then, `GetCurrentLayerType` returns the type of the old
        // floor.
        layers.EndActiveTweens();
        if (layers.GetCurrentLayerType() == type)
            onTransitionComplete();
        else
            layers.GoToLayer(type, /*layerIndex=*/0, onTransitionComplete);
    });
}

/// Returns the timer of the land's construction. Null if there is no construction, or if its timer has been removed.
Ref<AbstractTimerTracker> ConstructionTimer(int landId) {
    if (!CityStore::Instance().userConstructions.Contains(landId))
        return nullptr;
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::CONSTRUCTION, landId);
    return tracker && tracker->State() != TimerState::STATE_CLEANED ? tracker : nullptr;
}

/// The calls of `ConstructionSpeedup` and `CompleteConstruction` that are under way. The keys are land ids.
CallsInFlight endingConstructions;

CityAPI::Success PlayFinishedSoundAndThen(const Completion<>& then) {
    return [then](const Value&) {
        AudioController::Play("stinger.room.upgrade_complete");
        then();
    };
}

} // namespace

void UIHomeService::GoToMainLayer(Completion<> onTransitionComplete) {
    GoToFloor(LayerType::Main, onTransitionComplete);
}

void UIHomeService::GoToRazezeLayer(Completion<> onTransitionComplete) {
    GoToFloor(LayerType::Razeze, onTransitionComplete);
}

void UIHomeService::GoToFloorOfRoom(int landId, Completion<> onTransitionComplete) {
    GoHomeAndThen([=] {
        HomeSceneLayerManager& layers = HomeSceneLayerManager::Instance();
        layers.GoToLayer(layers.GetLayerOfBedroom(landId), onTransitionComplete);
    });
}

void UIHomeService::PresentRoomUpgrade(int landId) {
    // A bedroom doesn't open the view for its upgrade when the camera moves to it. So this goes to the bedroom's floor,
    // and opens the view itself.
    const Ref<UserLandState> land = CityStore::Instance().userLands.Get(landId);
    const bool isBedroom = land && UserLandStateExtension::IsPost(*land);
    if (isBedroom)
        return GoToFloorOfRoom(landId, [landId] {
            ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewRoomUpgradePopup, {landId});
        });
    GoToMainLayer([landId] {
        // The room receives this event. `forceDiff` notifies the observers in any case.
        const auto eventData = New<HomeEvent::ShowRoomEventData>(/*showRoomUpgrade=*/true, /*onShowRoom=*/nullptr);
        ObserverStore::Instance().SetObservableData(HomeEvent::GetShowRoomEventName(landId), eventData,
                                                    /*forceDiff=*/true);
    });
}

ListRef UIHomeService::GetViewParamsForLandId(int landId) {
    return CallbackPopulator::GetViewParams([landId] { PresentRoomUpgrade(landId); });
}

void UIHomeService::ReleaseCameraTarget() {
    if (const HomeSceneReferences* scene = HomeSceneReferences::TryInstance())
        scene->homeCamera->ReleaseCameraTarget();
}

std::function<void()> UIHomeService::GetCameraReleaseCallback() {
    const HomeSceneReferences* scene = HomeSceneReferences::TryInstance();
    return [targetToRelease = scene ? scene->homeCamera->focusTarget : nullptr] {
        const HomeSceneReferences* currentScene = HomeSceneReferences::TryInstance();
        if (currentScene && currentScene->homeCamera->focusTarget == targetToRelease)
            ReleaseCameraTarget();
    };
}

void UIHomeService::UpgradeBuildingOnLand(int landId, Completion<> successCallback,
                                          RemoteFailureCallback<> failureCallback) {
    const Ref<UserLandState> land = CityStore::Instance().userLands.Get(landId);
    if (!land)
        return;
    // Without a building, the server refuses the call.
    const int buildingId = land->buildingId.value_or(-1);
    const int nextLevel = land->buildingLevel.value_or(0) + 1;
    // No room costs points, so the value of `usePoints` doesn't matter.
    CityAPI::StartBuildingConstruction(
        landId, buildingId, nextLevel, /*usePoints=*/true, [successCallback](const Value&) { successCallback(); },
        GetPlayerFacingFailureCallback(std::move(failureCallback)), /*retry=*/true);
}

void UIHomeService::ConstructionSpeedup(int landId, Completion<> onSuccess) {
    if (!ConstructionTimer(landId) || IsEndingConstruction(landId))
        return;
    // `markEndedAndThen` wraps a callback. When the callback runs, `IsEndingConstruction` returns false again.
    const auto markEndedAndThen = endingConstructions.Begin(landId);
    CityAPI::SpeedupBuildingConstruction(landId, markEndedAndThen(PlayFinishedSoundAndThen(onSuccess)),
                                         markEndedAndThen(GetPlayerFacingFailureCallback()), /*retry=*/true);
}

void UIHomeService::ConstructionSpeedupRewardedVideo(const std::string& videoTicketId, int landId,
                                                     Completion<> onSuccess) {
    if (const auto timer = ConstructionTimer(landId))
        CityAPI::SpeedupBuildingConstructionRewardedVideo(videoTicketId, landId, timer->FinishTime(),
                                                          PlayFinishedSoundAndThen(onSuccess),
                                                          GetPlayerFacingFailureCallback(), /*retry=*/false);
}

void UIHomeService::CompleteConstruction(int landId, Completion<> onSuccess, RemoteFailureCallback<> onFailure) {
    if (!CityStore::Instance().userConstructions.Contains(landId) || IsEndingConstruction(landId))
        return;
    // `markEndedAndThen` wraps a callback. When the callback runs, `IsEndingConstruction` returns false again.
    const auto markEndedAndThen = endingConstructions.Begin(landId);
    CityAPI::CompleteBuildingConstruction(landId, markEndedAndThen(PlayFinishedSoundAndThen(onSuccess)),
                                          markEndedAndThen(GetPlayerFacingFailureCallback(std::move(onFailure))),
                                          /*retry=*/true);
}

bool UIHomeService::IsEndingConstruction(int landId) {
    return endingConstructions.Contains(landId);
}

void UIHomeService::RequestHelpForConstruction(int landId) {
    TimerAPI::RequestTimerHelps(ConstructionTimer(landId), /*success=*/{}, GetPlayerFacingFailureCallback(),
                                /*retry=*/true);
}

Completion<> UIHomeService::GetUpgradeRevealCallback(int landId, const Handle<SceneNode>& origin) {
    return [=] {
        const Ref<UserLandState> land = CityStore::Instance().userLands.Get(landId);
        if (!land)
            return;
        if (const auto rewards = UserLandStateExtension::GetLandUpgradeRewards(*land); !rewards.empty())
            BurstRewardRevealUtility::RevealRewards(rewards, origin);
    };
}

void UIHomeService::StartLandExploration(int landId) {
    CityAPI::StartLandExploration(landId, /*usePoints=*/false, /*success=*/{}, GetPlayerFacingFailureCallback(),
                                  /*retry=*/true);
}

void UIHomeService::SpeedupLandExploration(const AbstractTimerTracker& tracker) {
    if (tracker.State() == TimerState::STATE_CLEANED ||
        UIInventoryService::DisplayViewIfPointsUnmet(tracker.GetSpeedupPrice()))
        return;
    CityAPI::SpeedupLandExploration(tracker.Id(), /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

} // namespace Pellory
