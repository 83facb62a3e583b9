#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

class ConstructionTimerTracker;
struct CounterUnit;

/// Spends speed-up tokens on a construction.
// TODO(AbstractSpeedupTokenConsumptionController): derive from it, for ConstructionTimerTracker.
class ConstructionSpeedupTokenConsumptionController : public Object {
public:
    void Consume(const CounterUnit& item, int64_t amount, const ConstructionTimerTracker& tracker,
                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure);
};

} // namespace Pellory
