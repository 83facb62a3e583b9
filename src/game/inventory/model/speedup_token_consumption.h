#pragma once

#include "game/common/records/timer_state.h"
#include "game/inventory/model/counter_unit_consumption.h"

namespace Pellory {

/// Hands speed-up tokens on by the type of the timer, whose tracker is the context.
class SpeedupTokenConsumptionManager : public AbstractCounterUnitConsumptionController {
public:
    using Controller = AbstractCounterUnitConsumptionController;

    /// For a store's constructor. The first call makes the manager.
    static void RegisterSpeedupTokenController(TimerType timerType, const Ref<Controller>& controller);

    void RegisterController(TimerType timerType, const Ref<Controller>& controller);
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>& context, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) override;

private:
    Dictionary<TimerType, Ref<Controller>> controllers;
};

/// Base of the controllers that speed up one class of timer. A timer that has ended is a failure.
template <class Tracker>
class AbstractSpeedupTokenConsumptionController : public AbstractCounterUnitConsumptionController {
public:
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>& context, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) final {
        const Ref<Tracker> tracker = context.As<Tracker>();
        if (tracker && tracker->State() != TimerState::STATE_CLEANED)
            Consume(item, amount, *tracker, success, failure);
        else
            Refuse(failure);
    }

    virtual void Consume(const CounterUnit& item, int64_t amount, const Tracker& tracker,
                         RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) = 0;
};

} // namespace Pellory
