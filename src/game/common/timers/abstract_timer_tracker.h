#pragma once

#include "game/common/records/timer_state.h"
#include "game/common/records/timer_type.h"
#include "observation/simple_observable.h"
#include "observation/transactional.h"
#include "runtime/date_time.h"
#include "runtime/numeric.h"

namespace Pellory {

enum class ResourceType : int32_t;
struct TwoIntTutorialTrigger;

/// The properties that all timers of one kind have in common.
struct TimerTraits {
    bool canBeFree = false;
    bool canBeSpedUp = false;
    /// Returned by `HasFinishedState`, which nothing calls at present.
    bool hasFinishedState = false;
    /// Whether the tutorial is notified when such a timer starts and ends, so that its steps can wait for a running
    /// timer.
    bool tutorialTracked = false;
};

/// Counts down one timer of the server. Screens, toasts, badges and polls observe trackers instead of the timers'
/// records. Create trackers with `New`, and derive new classes from `TimerTrackerOf`.
///
/// All times are timestamps of the server, and all durations are in seconds.
class AbstractTimerTracker : public Object, public ITransactional {
public:
    /// Stands for a duration or a time that the client doesn't know, for example because there is no record yet.
    static constexpr int NON_ZERO_NUMBER = 1;
    /// The finish time of timers that never end, and of some that have no record yet. It lies some three thousand years
    /// in the future, which a `DateTime` can still represent.
    static constexpr int64_t NEVER = 100'000'000'000;

    ~AbstractTimerTracker() override;

    int64_t Id() const { return id; }
    TimerState State() const { return state; }
    virtual TimerType GetTimerType() const { return timerType; }

    virtual int GetDuration() const = 0;
    virtual int64_t FinishTime() const = 0;
    /// Whether the timer has a finish date. Returns false if the date isn't known yet, or if the timer never ends.
    bool HasFinishTime() const { return FinishTime() > NON_ZERO_NUMBER && FinishTime() < NEVER; }
    /// Returns the time from which the player can finish the timer without paying.
    virtual int64_t FreeStateTime() const { return FinishTime(); }
    virtual bool IsStarted() const { return GetRecord() != nullptr; }
    virtual bool IsIndefinite() const { return false; }
    virtual bool HasFinishedState() const { return traits.hasFinishedState; }

    virtual bool CanBeFree() const { return traits.canBeFree; }
    virtual bool CanBeSpedUp() const { return traits.canBeSpedUp; }
    virtual bool CanBeSpedUpWithVideo() const { return false; }
    virtual bool CanBeHelped() const { return false; }
    virtual bool CanUseSpeedupTokens() const { return false; }
    /// Whether the price of a speed-up depends on the remaining time.
    virtual bool IsDynamicSpeedupCost() const { return true; }
    virtual int GetSpeedupPrice() const;
    virtual Dictionary<ResourceType, int> GetSpeedupResourcePrice() const;

    /// Returns the remaining time in whole seconds, rounded down. It is at least 1 while the timer is running, and 0
    /// once the timer has finished. Returns the largest `int` if there is no record yet.
    virtual int GetTimeRemaining() const;
    virtual float GetTimeRemainingFloat() const;
    virtual std::string GetTimeRemainingFormatted() const;
    virtual float GetTimeRemainingRatio() const;
    virtual bool IsOngoing() const { return IsIndefinite() || (IsStarted() && !IsReadyToComplete()); }
    virtual bool IsReadyToComplete() const { return HasEnded() || GetTimeRemaining() < 1; }
    /// Whether the player can do something about the timer now: start it, ask for help, finish it without paying or
    /// collect its result.
    virtual bool IsActionable() const;

    /// This and the next three functions return the values by which the server identifies this timer. See `TimerBase`.
    virtual std::optional<int> GetScopeType() const { return std::nullopt; }
    virtual std::optional<int> GetScopeId() const { return std::nullopt; }
    virtual std::optional<int> GetFireResultId() const { return std::nullopt; }
    virtual std::optional<int> GetFireResultValue() const { return std::nullopt; }

    /// Sets the record of the timer, and updates the state. If the record is null, the finish time stays as it was.
    /// This and the next function return whether the state has changed.
    virtual bool UpdateModel(const Ref<Object>& model);
    virtual bool CheckState();
    void OnFreePeriodChange();
    /// Tells the tutorial whether this timer is running. Called whenever the state changes, and when the tutorial
    /// starts.
    virtual void UpdateTutorial();

    /// Ends the tracker. Its observers are notified of this, and then removed.
    virtual void Clean();

    /// Adds an observer of the ticks, and also calls it immediately.
    virtual void ObserveTicks(const ObserverCallback<>& callback);
    virtual void RemoveTickObservation(const ObserverCallback<>& callback);
    virtual void ClearTickObservation() { tickObservable.ClearObservation(); }
    virtual void NotifyTickObservers();

    /// Adds an observer of the state. If `immediate` is set, this also calls the observer now. If an observer throws,
    /// the exception reaches the code that has changed the state.
    virtual void ObserveState(const ObserverCallback<TimerState>& callback, bool immediate = false);
    virtual void RemoveStateObservation(const ObserverCallback<TimerState>& callback);
    virtual void ClearStateObservation() { stateObservable.ClearObservation(); }
    virtual void NotifyStateObservers(TimerState newState);

    bool BeginTransaction() override;
    void CommitTransaction(bool fake = false) override;
    uint32_t TransactionCount() const { return committedTransactionCount; }

protected:
    static int SecondsBetween(int64_t start, int64_t end) { return SaturatingCast<int>(WrappingSubtract(end, start)); }

    AbstractTimerTracker(int64_t id, TimerType timerType, TimerTraits traits = {});

    void OnConstructed() override { CheckState(); }

    /// Returns the last record that `UpdateModel` has received, or null.
    const Ref<Object>& GetRecord() const { return record; }

    virtual bool SetState(TimerState newState);
    /// Whether the tracker receives ticks in this state.
    virtual bool ShouldNotifyTickObservers(TimerState timerState) const;
    virtual void OnTimerTick();

private:
    bool HasEnded() const { return state == TimerState::STATE_FINISHED || state == TimerState::STATE_CLEANED; }
    bool IsCountingDown(TimerState timerState) const;
    TimerState DetermineState() const;
    TimeSpan TimeLeft() const;
    void UpdateTickSubscription();

    int64_t id;
    TimerType timerType;
    TimerTraits traits;
    TimerState state = TimerState::STATE_UNSTARTED;
    bool initialized = false;
    bool observingTicks = false;
    bool isInTransaction = false;
    bool hasDelayedTick = false;
    bool hasDelayedStateChange = false;
    uint32_t committedTransactionCount = 0;
    DateTime freeToFinishFrom = DateTime::MaxValue();
    DateTime finishDateTime = DateTime::MaxValue();
    Ref<Object> record;
    Ref<TwoIntTutorialTrigger> tutorialTrigger;
    SimpleObservable<> tickObservable;
    SimpleObservable<TimerState> stateObservable;
};

/// Base class for trackers of timers whose records have the type `T`. `model` is the record, and may be null. If the
/// timer can start in the future, use `AbstractServerTimerTracker` as `Base`.
///
///     class ShieldTimerTracker : public TimerTrackerOf<Shield> {
///     public:
///         ShieldTimerTracker(int64_t id, Ref<Shield> shield)
///             : TimerTrackerOf(id, TimerType::SHIELD_EXPIRY, shield, {.hasFinishedState = true}) {}
///
///         int GetDuration() const override { return model ? model->seconds : NON_ZERO_NUMBER; }
///         int64_t FinishTime() const override { return model ? model->expiryDate : NEVER; }
///     };
template <class T, class Base = AbstractTimerTracker>
class TimerTrackerOf : public Base {
public:
    const Ref<T>& Model() const { return model; }

    bool UpdateModel(const Ref<Object>& newModel) override {
        model = newModel.As<T>();
        return Base::UpdateModel(model);
    }

protected:
    TimerTrackerOf(int64_t id, TimerType timerType, Ref<T> model, TimerTraits traits = {})
        : Base(id, timerType, traits), model(std::move(model)) {}

    void OnConstructed() override { UpdateModel(model); }

    Ref<T> model;
};

} // namespace Pellory
