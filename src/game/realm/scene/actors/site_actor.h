#pragma once

#include "observation/observable.h"

#include <optional>

namespace Pellory {

/// Where a building stands, as a screen about it sees it. The zone becomes known only once that part of the map is
/// there.
class ISiteActor {
public:
    virtual ~ISiteActor() = default;

    /// Runs the callback now, and whenever the zone changes.
    virtual void ProcessAndObserveZoneData(const ObserverCallback<>& onZoneUpdated) = 0;
    virtual void StopObservingZoneData(const ObserverCallback<>& onZoneUpdated) = 0;
    virtual int GetInteriorType() const = 0;
    virtual std::optional<int> GetZone() const = 0;
};

} // namespace Pellory
