#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// The view of a building has a few numbered slots for instanced floors, which exist only for one player's quest or
/// event. Remembers which floor is in which slot. A floor keeps its slot as long as it has a site.
class UIRealmService {
public:
    static void RegisterZInSlotIndex(RealmCoordinate building, int z, int slotIndex);
    static std::optional<int> GetSlotIndexForZ(RealmCoordinate building, int z);
    /// Returns the number of the slot in which the building's view shows the floor `z`. If the floor has no slot yet,
    /// it gets the first free one of `candidates`. Returns null if none of them is free.
    static std::optional<int> GetOrAssignSlotIndexForZ(RealmCoordinate building, int z, const HashSet<int>& candidates);
};

} // namespace Pellory
