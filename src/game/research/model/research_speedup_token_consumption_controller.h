#pragma once

#include "game/inventory/model/speedup_token_consumption.h"
#include "game/research/model/research_timer_tracker.h"

namespace Pellory {

class ResearchSpeedupTokenConsumptionController
    : public AbstractSpeedupTokenConsumptionController<ResearchTimerTracker> {
public:
    /// Speeds up the research with `amount` pieces of the item. `success` receives the `ResearchResponsePacket`. If the
    /// research is no longer running, `failure` runs.
    void Consume(const CounterUnit& item, int64_t amount, const ResearchTimerTracker& tracker,
                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) override;
};

} // namespace Pellory
