#pragma once

#include "game/common/records/timer_state.h"
#include "game/inventory/model/counter_unit_consumption.h"

namespace Pellory {

/// Uses speed-up tokens to shorten a timer. The `context` that is passed to `Consume` must be the timer's tracker. Each
/// type of timer has its own controller, which sends the call to the server.
class SpeedupTokenConsumptionManager : public AbstractCounterUnitConsumptionController {
public:
    using Controller = AbstractCounterUnitConsumptionController;

    /// Registers the controller that uses speed-up tokens on this type of timers. Stores call this in their
    /// constructors. The first call also creates the instance of this class.
    static void RegisterSpeedupTokenController(TimerType timerType, const Ref<Controller>& controller);

    void RegisterController(TimerType timerType, const Ref<Controller>& controller);
    void Consume(const CounterUnit& item, int64_t amount, const Ref<Object>& context, RemoteSuccessCallback<> success,
                 RemoteFailureCallback<> failure) override;

private:
    Dictionary<TimerType, Ref<Controller>> controllers;
};

/// Base of the controllers that use speed-up tokens on one type of timer. `Tracker` is the class of the trackers for
/// this type.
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
