#include "game/common/timers/abstract_timer_tracker.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/utility/base_utility.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {

using enum TimerState;

AbstractTimerTracker::AbstractTimerTracker(int64_t id, TimerType timerType, TimerTraits traits)
    : id(id), timerType(timerType), traits(traits) {
    if (traits.tutorialTracked)
        tutorialTrigger =
            New<TwoIntTutorialTrigger>(TutorialTriggerType::TIMER_TRIGGER, static_cast<int>(timerType), id);
}

AbstractTimerTracker::~AbstractTimerTracker() = default;

int AbstractTimerTracker::GetSpeedupPrice() const {
    return ConfigStore::Instance().GetSpeedupPrice(GetTimeRemaining(), traits.canBeFree);
}

Dictionary<ResourceType, int> AbstractTimerTracker::GetSpeedupResourcePrice() const {
    return ConfigStore::Instance().GetSpeedupResourcePrice(GetTimeRemaining());
}

int AbstractTimerTracker::GetTimeRemaining() const {
    return SaturatingCast<int>(TimeLeft().TotalSeconds());
}

float AbstractTimerTracker::GetTimeRemainingFloat() const {
    return static_cast<float>(TimeLeft().TotalSeconds());
}

std::string AbstractTimerTracker::GetTimeRemainingFormatted() const {
    return LocalizationUtility::FormatTimeSpan(TimeSpan::FromSeconds(GetTimeRemaining()), /*alwaysShowsHours=*/true,
                                               /*shorten=*/true, /*roundUp=*/true);
}

float AbstractTimerTracker::GetTimeRemainingRatio() const {
    const int duration = GetDuration();
    return duration != 0 && IsStarted() ? static_cast<float>(GetTimeRemaining()) / static_cast<float>(duration) : 1;
}

bool AbstractTimerTracker::IsActionable() const {
    return state == STATE_UNSTARTED || state == STATE_FREE || state == STATE_FINISHED || state == STATE_HELPABLE;
}

bool AbstractTimerTracker::UpdateModel(const Ref<Object>& model) {
    const DateTime previousFinishDate = finishDateTime;
    record = model;
    if (record) {
        freeToFinishFrom = BaseUtility::TimestampToDateTime(FreeStateTime());
        finishDateTime = BaseUtility::TimestampToDateTime(FinishTime());
    }
    // A record with the same end doesn't make a finished timer run again, even if an answer has set the clock back. But
    // a timer that no longer counts as started can run again.
    const bool hasSameFinishDate = finishDateTime == previousFinishDate;
    if (state == STATE_FINISHED && hasSameFinishDate && IsStarted())
        return false;
    return CheckState();
}

bool AbstractTimerTracker::CheckState() {
    // An observer may release the last other reference to this tracker.
    const Ref<Object> keepAlive = this;
    return SetState(DetermineState());
}

void AbstractTimerTracker::OnFreePeriodChange() {
    freeToFinishFrom = BaseUtility::TimestampToDateTime(FreeStateTime());
    CheckState();
}

void AbstractTimerTracker::Clean() {
    const Ref<Object> keepAlive = this;
    SetState(STATE_CLEANED);
    ClearStateObservation();
    ClearTickObservation();
}

void AbstractTimerTracker::ObserveTicks(const ObserverCallback<>& callback) {
    tickObservable.Observe(callback);
    callback();
}

void AbstractTimerTracker::RemoveTickObservation(const ObserverCallback<>& callback) {
    tickObservable.RemoveObservation(callback);
}

void AbstractTimerTracker::NotifyTickObservers() {
    if (isInTransaction)
        hasDelayedTick = true;
    else
        tickObservable.NotifyObserversSafe();
}

void AbstractTimerTracker::ObserveState(const ObserverCallback<TimerState>& callback, bool immediate) {
    stateObservable.Observe(callback);
    if (immediate)
        callback(state);
}

void AbstractTimerTracker::RemoveStateObservation(const ObserverCallback<TimerState>& callback) {
    stateObservable.RemoveObservation(callback);
}

void AbstractTimerTracker::NotifyStateObservers(TimerState newState) {
    if (isInTransaction)
        hasDelayedStateChange = true;
    else
        stateObservable.NotifyObservers(newState);
}

bool AbstractTimerTracker::BeginTransaction() {
    if (isInTransaction)
        return false;
    hasDelayedTick = hasDelayedStateChange = false;
    isInTransaction = true;
    return true;
}

void AbstractTimerTracker::CommitTransaction(bool fake) {
    if (!isInTransaction)
        return;
    isInTransaction = false;
    ++committedTransactionCount; // For `TransactionCount`, which includes fake commits.
    if (fake)
        return; // The next `BeginTransaction` clears the flags of the delayed notifications.
    const Ref<Object> keepAlive = this;
    if (hasDelayedTick)
        NotifyTickObservers();
    if (hasDelayedStateChange)
        NotifyStateObservers(state);
}

bool AbstractTimerTracker::SetState(TimerState newState) {
    if (initialized && newState == state)
        return false;
    state = newState;
    initialized = true;
    // Steps of the tutorial can wait until certain timers start or end.
    UpdateTutorial();
    NotifyStateObservers(newState);
    UpdateTickSubscription();
    return true;
}

bool AbstractTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    return IsCountingDown(timerState);
}

bool AbstractTimerTracker::IsCountingDown(TimerState timerState) const {
    return timerState != STATE_UNSTARTED && timerState != STATE_FINISHED && timerState != STATE_CLEANED &&
           state != STATE_INDEFINITE;
}

void AbstractTimerTracker::OnTimerTick() {
    NotifyTickObservers();
    // An observer may have cleaned the tracker during this tick. Its state must not change again then.
    if (state != STATE_CLEANED)
        CheckState();
}

void AbstractTimerTracker::UpdateTutorial() {
    TutorialController* tutorial = tutorialTrigger ? TutorialController::RunningInstance() : nullptr;
    const bool isRunning = state != STATE_UNSTARTED && state != STATE_FINISHED && state != STATE_CLEANED;
    if (tutorial)
        tutorial->SetTrigger(tutorialTrigger, isRunning);
}

TimerState AbstractTimerTracker::DetermineState() const {
    // `STATE_INDEFINITE` is only for timers that don't count as started, such as those of stationed marches.
    if (!IsStarted())
        return IsIndefinite() ? STATE_INDEFINITE : STATE_UNSTARTED;
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    // `GetTimeRemaining` counts whole seconds, so a moment that is less than one second away counts as passed.
    const auto hasPassed = [now](DateTime moment) { return (moment - now).Ticks() < TimeSpan::ticksPerSecond; };
    if (hasPassed(finishDateTime))
        return STATE_FINISHED;
    if (hasPassed(freeToFinishFrom))
        return STATE_FREE;
    if (CanBeHelped())
        return STATE_HELPABLE;
    return CanBeSpedUpWithVideo() ? STATE_VIDEO_WATCHABLE : STATE_RUNNING;
}

TimeSpan AbstractTimerTracker::TimeLeft() const {
    if (HasEnded())
        return TimeSpan::Zero();
    // While the timer is running, returns at least one second, so that screens don't show 0 yet.
    const TimeSpan leastTimeLeft = IsCountingDown(state) ? TimeSpan::FromSeconds(1) : TimeSpan::Zero();
    return std::max(finishDateTime - TimeSyncStore::Instance().CurrentServerTime(), leastTimeLeft);
}

void AbstractTimerTracker::UpdateTickSubscription() {
    const bool wantsTicks = ShouldNotifyTickObservers(state);
    if (wantsTicks == observingTicks)
        return;
    // `observingTicks` is set before any observer is called, because an observer may change the state again.
    observingTicks = wantsTicks;
    const ObserverCallback<> tick{this, &AbstractTimerTracker::OnTimerTick};
    if (wantsTicks) {
        TimerTrackingController::Instance().ObserveTicks(tick);
        OnTimerTick();
    } else {
        if (TimerTrackingController* controller = TimerTrackingController::TryInstance())
            controller->RemoveTickObservation(tick);
        // Lets the observers show the remaining time once more.
        NotifyTickObservers();
    }
}

} // namespace Pellory
