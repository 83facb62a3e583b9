/*
 * Declares the two handlers that turn speedup tokens into server requests, one for healing and one
 * for gaining a tier. The base template fixes the tracker type, so each `Consume` receives a
 * tracker whose timer already has the right type.
 */
#pragma once

#include "game/heroes/model/hero_timer_trackers.h"
#include "game/inventory/model/speedup_token_consumption.h"

namespace Pellory {

class HeroHealingSpeedupTokenConsumptionController
    : public AbstractSpeedupTokenConsumptionController<HeroHealingTimerTracker> {
public:
    void Consume(const CounterUnit& item, int64_t amount, const HeroHealingTimerTracker& tracker,
                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) override;
};

class HeroTierSpeedupTokenConsumptionController
    : public AbstractSpeedupTokenConsumptionController<HeroTierTimerTracker> {
public:
    void Consume(const CounterUnit& item, int64_t amount, const HeroTierTimerTracker& tracker,
                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) override;
};

} // namespace Pellory
