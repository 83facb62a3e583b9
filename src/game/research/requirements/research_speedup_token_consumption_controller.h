#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

class ResearchTimerTracker;
struct CounterUnit;

/// Spends speed-up tokens on a research.
// TODO(AbstractSpeedupTokenConsumptionController): derive from it, for ResearchTimerTracker.
class ResearchSpeedupTokenConsumptionController : public Object {
public:
    /// `success` is given the `ResearchResponsePacket`. A research that no longer runs is a failure.
    void Consume(const CounterUnit& item, int64_t amount, const ResearchTimerTracker& tracker,
                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure);
};

} // namespace Pellory
