/*
 * Drives one line of the timer menu, from observing its sources to delivering its content.
 * `StartObserving` waits until the line's step is unfolded, then lets the subclass register its
 * sources through `Observe` and `Watch`. Each notification runs `OnTimerUpdate`, which builds a
 * fresh cell, has `Populate` fill it and hands the result to the cell observer. When `Populate`
 * calls `ShowTimer`, the line also follows a tracker, whose state changes lead to the same refill.
 */
#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "runtime/fields.h"

namespace Pellory {

void BaseTimerMenuCellPopulationHelper::CellProperties::Describe(Fields<CellProperties>& fields) {
    fields.Add("icon", &CellProperties::iconImageAddress)
        .Add("title", &CellProperties::defaultTitle)
        .Add("ongoingTitle", &CellProperties::ongoingTitle)
        .Add("description", &CellProperties::defaultDescription)
        .Add("buyTitle", &CellProperties::buyTitle)
        .Add("refreshDescription", &CellProperties::refreshDescription)
        .Add("notInGroupDescription", &CellProperties::notInGroupDescription);
}

BaseTimerMenuCellPopulationHelper::BaseTimerMenuCellPopulationHelper(TimerType timerType, int64_t cellId,
                                                                     CellProperties properties,
                                                                     std::string unfoldingStep)
    : cellProperties(std::move(properties)), timerType(timerType), cellId(cellId),
      unfoldingStep(std::move(unfoldingStep)) {}

void BaseTimerMenuCellPopulationHelper::StartObserving(CellObserver observer) {
    // Must be stored first, because `ObserveIfUnfolded` below may deliver the first content before
    // this function returns.
    cellObserver = std::move(observer);
    if (!IsUnfolded()) {
        observations.ObserveKey(UnfoldingStore::Instance().userUnfoldings, unfoldingStep,
                                {this, [this](int, int) { ObserveIfUnfolded(); }});
    }
    ObserveIfUnfolded();
}

// Ends both the observation of the sources and that of the current tracker. `cellObserver` and
// `trackerId` keep their last values.
void BaseTimerMenuCellPopulationHelper::StopObserving() {
    observations.Clear();
    ResetTimerTracker();
}

bool BaseTimerMenuCellPopulationHelper::IsUnfolded() const {
    // An empty step, the constructor's default, means that the line is never locked.
    return unfoldingStep.empty() || UnfoldingService::IsUnfolded(unfoldingStep);
}

void BaseTimerMenuCellPopulationHelper::ObserveIfUnfolded() {
    if (!IsUnfolded())
        return;
    // Drops the observation of the unfolding key. If it stayed, a later change of that key would
    // run `Observe` again and register the sources twice.
    observations.Clear();
    Observe();
    OnTimerUpdate();
}

void BaseTimerMenuCellPopulationHelper::OnTimerUpdate() {
    // Stops observing the previous timer. If `Populate` calls `ShowTimer`, the tracker and its id are set again.
    ResetTimerTracker();
    // Without this, a line that no longer shows a timer would still report the id of the previous
    // one.
    trackerId.reset();
    TimerMenuCell cell{.iconAddress = cellProperties.iconImageAddress,
                       .title = cellProperties.defaultTitle,
                       .description = cellProperties.defaultDescription};
    const bool isShown = Populate(cell);
    // If `Populate` returned false, whatever it wrote to `cell` is discarded.
    cellObserver(timerType, cellId, isShown ? std::optional(cell) : std::nullopt);
}

void BaseTimerMenuCellPopulationHelper::ShowTimer(TimerMenuCell& cell, int64_t timerId, std::string description) {
    trackerId = timerId;
    timerTracker = TimerTrackingController::Instance().GetTracker(timerType, timerId);
    // Without a tracker, the line still gets its id and the texts of a running timer, but no state
    // change will refill it.
    if (timerTracker)
        timerTracker->ObserveState({this, &BaseTimerMenuCellPopulationHelper::OnTimerStateUpdate});
    cell.timerTracker = timerTracker;
    cell.title = cellProperties.ongoingTitle;
    cell.description = std::move(description);
}

void BaseTimerMenuCellPopulationHelper::ResetTimerTracker() {
    // The exchange empties the member first, so a second call does nothing. The callback must
    // match the one that `ShowTimer` registered.
    if (const Ref<AbstractTimerTracker> tracker = std::exchange(timerTracker, nullptr))
        tracker->RemoveStateObservation({this, &BaseTimerMenuCellPopulationHelper::OnTimerStateUpdate});
}

void BaseTimerMenuCellPopulationHelper::OnSpeedupWithRewardedVideo(const Ref<RewardedVideoDisplaySetting>& setting,
                                                                   const ViewController& view,
                                                                   const Handle<SceneNode>& anchor) const {
    // Holds its own reference to the tracker, because `timerTracker` may change before the service returns.
    if (const Ref<AbstractTimerTracker> tracker = timerTracker)
        UIRewardedVideoService::SpeedupWithRewardedVideo(*tracker, setting, view, anchor);
}

} // namespace Pellory
