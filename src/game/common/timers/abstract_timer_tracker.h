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

/// What holds for every timer of one kind.
struct TimerTraits {
    bool canBeFree = false;
    bool canBeSpedUp = false;
    /// A finished one has a result to collect.
    bool hasFinishedState = false;
    /// A tutorial step can wait for one to run.
    bool tutorialTracked = false;
};

/// The countdown of one thing that the server times. Screens, toasts, badges and polls observe these
/// instead of the records. Make one with `New`, and derive through `TimerTrackerOf`.
///
/// Times are the server's timestamps, and lengths are seconds.
class AbstractTimerTracker : public Object, public ITransactional {
public:
    /// Stands in for a duration or a time that the record does not give.
    static constexpr int NON_ZERO_NUMBER = 1;
    /// The time of what is never to happen: some three thousand years from now, which dates can still hold.
    static constexpr int64_t NEVER = 100'000'000'000;

    ~AbstractTimerTracker() override;

    int64_t Id() const { return id; }
    TimerState State() const { return state; }
    virtual TimerType GetTimerType() const { return timerType; }

    virtual int GetDuration() const = 0;
    virtual int64_t FinishTime() const = 0;
    /// Neither before there is a date, nor for what never ends.
    bool HasFinishTime() const { return FinishTime() > NON_ZERO_NUMBER && FinishTime() < NEVER; }
    /// From when on finishing costs nothing.
    virtual int64_t FreeStateTime() const { return FinishTime(); }
    virtual bool IsStarted() const { return GetRecord() != nullptr; }
    virtual bool IsIndefinite() const { return false; }
    virtual bool HasFinishedState() const { return traits.hasFinishedState; }

    virtual bool CanBeFree() const { return traits.canBeFree; }
    virtual bool CanBeSpedUp() const { return traits.canBeSpedUp; }
    virtual bool CanBeSpedUpWithVideo() const { return false; }
    virtual bool CanBeHelped() const { return false; }
    virtual bool CanUseSpeedupTokens() const { return false; }
    /// Whether the price of a speed-up follows the remaining time.
    virtual bool IsDynamicSpeedupCost() const { return true; }
    virtual int GetSpeedupPrice() const;
    virtual Dictionary<ResourceType, int> GetSpeedupResourcePrice() const;

    /// Cut to whole seconds. The greatest `int` until there has been a model. The last second lasts until the observers
    /// of the state have heard of the end, and from then on nothing remains, whatever an answer does to the clock.
    virtual int GetTimeRemaining() const;
    virtual float GetTimeRemainingFloat() const;
    virtual std::string GetTimeRemainingFormatted() const;
    virtual float GetTimeRemainingRatio() const;
    virtual bool IsOngoing() const { return IsIndefinite() || (IsStarted() && !IsReadyToComplete()); }
    virtual bool IsReadyToComplete() const { return HasEnded() || GetTimeRemaining() < 1; }
    /// Whether it waits for the player: to be started, helped or collected.
    virtual bool IsActionable() const;

    /// How the server names this timer; see `TimerBase`.
    virtual std::optional<int> GetScopeType() const { return std::nullopt; }
    virtual std::optional<int> GetScopeId() const { return std::nullopt; }
    virtual std::optional<int> GetFireResultId() const { return std::nullopt; }
    virtual std::optional<int> GetFireResultValue() const { return std::nullopt; }

    /// These two return whether the state changed. A null model leaves the times as they were.
    virtual bool UpdateModel(const Ref<Object>& model);
    virtual bool CheckState();
    void OnFreePeriodChange();
    /// Whenever the state changes, and when the tutorial starts.
    virtual void UpdateTutorial();

    /// Ends the tracker: its observers hear of it and are dropped.
    virtual void Clean();

    /// The callback is also called at once.
    virtual void ObserveTicks(const ObserverCallback<>& callback);
    virtual void RemoveTickObservation(const ObserverCallback<>& callback);
    virtual void ClearTickObservation() { tickObservable.ClearObservation(); }
    virtual void NotifyTickObservers();

    /// A state observer's error reaches whoever changed the state.
    virtual void ObserveState(const ObserverCallback<TimerState>& callback, bool immediate = false);
    virtual void RemoveStateObservation(const ObserverCallback<TimerState>& callback);
    virtual void ClearStateObservation() { stateObservable.ClearObservation(); }
    virtual void NotifyStateObservers(TimerState newState);

    bool BeginTransaction() override;
    void CommitTransaction(bool fake = false) override;
    uint32_t TransactionCount() const { return transactionCount; }

protected:
    static int SecondsBetween(int64_t start, int64_t end) { return SaturatingCast<int>(WrappingSubtract(end, start)); }

    AbstractTimerTracker(int64_t id, TimerType timerType, TimerTraits traits = {});

    void OnConstructed() override { CheckState(); }

    /// The last model, whatever its class.
    const Ref<Object>& GetRecord() const { return record; }

    virtual bool SetState(TimerState newState);
    /// Whether the tracker is to be ticked in that state.
    virtual bool ShouldNotifyTickObservers(TimerState timerState) const;
    virtual void OnTimerTick();

private:
    bool HasEnded() const { return state == TimerState::STATE_FINISHED || state == TimerState::STATE_CLEANED; }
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
    bool tickObserversBlocked = false;
    bool stateObserversBlocked = false;
    uint32_t transactionCount = 0;
    DateTime freeDateTime = DateTime::MaxValue();
    DateTime finishDateTime = DateTime::MaxValue();
    Ref<Object> record;
    Ref<TwoIntTutorialTrigger> tutorialTrigger;
    SimpleObservable<> tickObservable;
    SimpleObservable<TimerState> stateObservable;
};

/// A tracker whose `model` is a `T`; a record of any other class counts as none. Where the timer may
/// begin in the future, `Base` is `AbstractServerTimerTracker`.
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
