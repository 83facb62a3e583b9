/*
 * Routes speed-up tokens to the controller for the timer's type. Controllers are registered first,
 * through the static method; `Consume` then picks one by the type of the tracker in `context`.
 */
#include "game/inventory/model/speedup_token_consumption.h"

#include "game/common/timers/abstract_timer_tracker.h"

namespace Pellory {

// One manager uses all speed-up tokens. It passes each to the controller for the type of the timer.
void SpeedupTokenConsumptionManager::RegisterSpeedupTokenController(TimerType timerType,
                                                                    const Ref<Controller>& controller) {
    constexpr CounterUnit::Type itemType = CounterUnit::Type::SpeedupToken;
    auto manager = CounterUnitConsumptionManager::GetController(itemType).As<SpeedupTokenConsumptionManager>();
    // Only the first registration creates the manager. Later ones must find and extend it, because
    // a new manager would start without the earlier controllers.
    if (!manager) {
        manager = New<SpeedupTokenConsumptionManager>();
        CounterUnitConsumptionManager::RegisterController(itemType, manager);
    }
    manager->RegisterController(timerType, controller);
}

void SpeedupTokenConsumptionManager::RegisterController(TimerType timerType, const Ref<Controller>& controller) {
    controllers.Set(timerType, controller);
}

void SpeedupTokenConsumptionManager::Consume(const CounterUnit& item, int64_t amount, const Ref<Object>& context,
                                             RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    const Ref<AbstractTimerTracker> tracker = context.As<AbstractTimerTracker>();
    // Refuses if `context` isn't a tracker or its type has no controller. The context is passed on
    // as it came, since the controller casts it to its own tracker class.
    if (const Ref<Controller> controller = tracker ? controllers.Get(tracker->GetTimerType()) : nullptr)
        controller->Consume(item, amount, context, success, failure);
    else
        Refuse(failure);
}

} // namespace Pellory
