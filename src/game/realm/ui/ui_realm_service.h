#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Which of an interior's slots shows which floor. A building's instanced floors share a few, and keep theirs until
/// another floor needs it.
class UIRealmService {
public:
    static void RegisterZInSlotIndex(RealmCoordinate building, int z, int slotIndex);
    static std::optional<int> GetSlotIndexForZ(RealmCoordinate building, int z);
    /// The first candidate that is free, or whose floor has lost its site. Nothing when all are taken.
    static std::optional<int> GetOrAssignSlotIndexForZ(RealmCoordinate building, int z, const HashSet<int>& candidates);
};

} // namespace Pellory
