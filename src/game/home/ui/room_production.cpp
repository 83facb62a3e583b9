/*
 * Keeps a room's timer, `is_full` and `is_collectable` entries up to date in widget data that it
 * shares with its creator. Once the unfolding is there, each change of the server's resources
 * fetches the timer again, observes its state anew and recalculates when collecting becomes
 * possible. `onChanged` runs after each write of the two flags, so the creator can react.
 */
#include "game/home/ui/room_production.h"

#include "engine/tween/tweens.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/inventory/model/resource_store.h"

namespace Pellory {

// Writes the same three keys that an instance would update, with the timer built from a null
// tracker.
void RoomProduction::PopulateWithoutProduction(const DictionaryRef& widgetData) {
    widgetData["is_collectable"] = false;
    widgetData["is_full"] = false;
    widgetData["produced_resource_timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
}

void RoomProduction::OnConstructed() {
    unfoldingObservation.ObserveKey(UnfoldingStore::Instance().userUnfoldings, UnfoldingStep::TAP_TO_COLLECT,
                                    {this, [this](int, int) { SetUpOnceUnfolded(); }});
    // Tries at once as well, because a player who already has the unfolding may cause no further
    // change to observe.
    SetUpOnceUnfolded();
}

void RoomProduction::SetUpOnceUnfolded() {
    if (!UnfoldingService::IsUnfolded(UnfoldingStep::TAP_TO_COLLECT))
        return;
    // Ends the wait, so that a later change of the unfolding can't add a second observer to
    // `serverResources`.
    unfoldingObservation.Clear();
    const auto detail = RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE).GetDetail(resourceType);
    widgetData["icon_resource_address"] = detail ? detail->assetName : "";
    // `serverResources` contains what the player owns of each resource, and how fast it is produced.
    ResourceStore::Instance().serverResources.Observe({this, &RoomProduction::OnResourcesUpdate});
    OnResourcesUpdate();
}

void RoomProduction::OnResourcesUpdate() {
    const Ref<UserResource> resource = ResourceStore::Instance().serverResources.Get(resourceType);
    // Without a positive rate there is nothing to time, and the widget data stays as it was.
    if (!resource || resource->rate <= 0)
        return;
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::RESOURCE, resourceType);
    widgetData["produced_resource_timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
    UpdateCollectable();

    // Drops the observation from the last update. Otherwise each update would add one more, and an
    // old tracker could still write `is_full`.
    timerObservation.Clear();
    if (!tracker)
        return;
    const auto updateIsFull = [this](TimerState state) {
        widgetData["is_full"] = state == TimerState::STATE_FINISHED;
        onChanged();
    };
    TimerObservations::ObserveState(timerObservation, *tracker, {this, updateIsFull}, /*immediate=*/true);
}

void RoomProduction::UpdateCollectable() {
    // This method runs after resource updates as well as from its own delayed call. A pending call
    // was timed with older values, so it is cancelled first.
    nextUpdate.Kill();
    const Ref<UserResource> resource = ResourceStore::Instance().serverResources.Get(resourceType);
    if (!resource || resource->rate <= 0)
        return;
    // The player can collect the resource as soon as the room has produced a minimum amount.
    const double neededSeconds = ConfigStore::Config().resourceMinimumCollectionThreshold / resource->rate;
    // The server only counts full seconds.
    const double elapsedSeconds =
        std::trunc(TimeSyncStore::Instance().CurrentServerTimestamp() - resource->productionStartTime);
    // With a threshold of 10 and a rate of 0.5, 20 seconds are needed. After 12.7 seconds, 12
    // count, so the result is false and the next check follows in 8 seconds, when 20 full seconds
    // have passed.
    widgetData["is_collectable"] = neededSeconds <= elapsedSeconds;
    onChanged();
    if (neededSeconds > elapsedSeconds)
        nextUpdate = Tweens::After(neededSeconds - elapsedSeconds, {this, &RoomProduction::UpdateCollectable});
}

} // namespace Pellory
