#include "game/realm/ui/ui_realm_service.h"

#include "foundation/singletons/singleton_utility.h"
#include "game/realm/model/realm_service.h"

namespace Pellory {
namespace {

struct Slots {
    Dictionary<int, int> zBySlot;
    Dictionary<int, int> slotByZ;
};

Dictionary<RealmCoordinate, Slots> slotsByBuilding;
const ResetOnRestart resetSlots([] { slotsByBuilding.Clear(); });

} // namespace

void UIRealmService::RegisterZInSlotIndex(RealmCoordinate building, int z, int slotIndex) {
    Slots& slots = slotsByBuilding[building];
    slots.zBySlot.Set(slotIndex, z);
    slots.slotByZ.Set(z, slotIndex);
}

std::optional<int> UIRealmService::GetSlotIndexForZ(RealmCoordinate building, int z) {
    const Slots* slots = slotsByBuilding.Find(building);
    const int* slot = slots ? slots->slotByZ.Find(z) : nullptr;
    return slot ? std::optional(*slot) : std::nullopt;
}

std::optional<int> UIRealmService::GetOrAssignSlotIndexForZ(RealmCoordinate building, int z,
                                                            const HashSet<int>& candidates) {
    // A slot is a place where the building's view shows one floor. A floor keeps its slot, unless another floor has
    // taken it in the meantime.
    const std::optional<int> assigned = GetSlotIndexForZ(building, z);
    if (assigned && slotsByBuilding[building].zBySlot.Get(*assigned) == z)
        return assigned;
    for (const int candidate : candidates) {
        // A slot becomes free when the site on its floor has disappeared.
        const int* floorInSlot = slotsByBuilding[building].zBySlot.Find(candidate);
        const bool isTaken = floorInSlot && RealmService::GetSiteAt(building.x, building.y, *floorInSlot);
        if (isTaken)
            continue;
        RegisterZInSlotIndex(building, z, candidate);
        return candidate;
    }
    return std::nullopt;
}

} // namespace Pellory
