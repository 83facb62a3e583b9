#pragma once

#include "game/home/model/home_timers.h"
#include "game/inventory/model/speedup_token_consumption.h"

namespace Pellory {

/// Speeds up a construction with the player's speed-up items.
class ConstructionSpeedupTokenConsumptionController
    : public AbstractSpeedupTokenConsumptionController<ConstructionTimerTracker> {
public:
    void Consume(const CounterUnit& item, int64_t amount, const ConstructionTimerTracker& tracker,
                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) override;
};

} // namespace Pellory
