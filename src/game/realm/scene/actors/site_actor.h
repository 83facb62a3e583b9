#pragma once

#include "observation/observable.h"

#include <optional>

namespace Pellory {

/// Tells views which type of interior a building on the map has, and in which zone of the city it stands. The zone is
/// unknown until this part of the map has loaded.
class ISiteActor {
public:
    virtual ~ISiteActor() = default;

    /// Runs the callback immediately, and again whenever the result of `GetZone` changes.
    virtual void ProcessAndObserveZoneData(const ObserverCallback<>& onZoneUpdated) = 0;
    virtual void StopObservingZoneData(const ObserverCallback<>& onZoneUpdated) = 0;
    virtual int GetInteriorType() const = 0;
    virtual std::optional<int> GetZone() const = 0;
};

} // namespace Pellory
