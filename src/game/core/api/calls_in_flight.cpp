#include "game/core/api/calls_in_flight.h"

#include "foundation/singletons/singleton_utility.h"

namespace Pellory {

CallsInFlight::CallsInFlight() {
    static std::vector<CallsInFlight*> all;
    static const ResetOnRestart resetAll([] {
        for (CallsInFlight* calls : all)
            calls->ids.Clear();
    });
    all.push_back(this);
}

} // namespace Pellory
