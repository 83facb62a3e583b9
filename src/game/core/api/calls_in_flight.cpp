#include "game/core/api/calls_in_flight.h"

#include "foundation/singletons/singleton_utility.h"

namespace Pellory {

CallsInFlight::CallsInFlight() {
    // All objects of this class exist until the program ends, so none has to be removed from this list.
    static std::vector<CallsInFlight*> instances;
    static const ResetOnRestart clearIdsOnRestart([] {
        for (CallsInFlight* calls : instances)
            calls->ids.Clear();
    });
    instances.push_back(this);
}

} // namespace Pellory
