/*
 * Finds where a group of furniture stands in the configured list and which title it has. A slot
 * lookup first finds the main group by id and then searches the `slotGroups` of that group. The
 * title functions build on the index functions, so a single -1 covers both an unknown main group
 * and an unknown slot group.
 */
#include "game/equipment/model/equipment_listing_config.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {
namespace {

// Searches from the front, so the first of several groups with the same id wins. With the ids a, b
// and c, looking up c gives 2.
template <class Group>
int IndexOf(const std::vector<Group>& groups, const std::string& id) {
    const auto found = std::ranges::find(groups, id, &Group::id);
    return found == groups.end() ? -1 : static_cast<int>(found - groups.begin());
}

} // namespace

void EquipmentListingConfig::SlotGroup::Describe(Fields<SlotGroup>& fields) {
    fields.Add("groupId", &SlotGroup::id).Add("displayName", &SlotGroup::displayName);
}

void EquipmentListingConfig::MainGroup::Describe(Fields<MainGroup>& fields) {
    fields.Add("groupId", &MainGroup::id)
        .Add("displayName", &MainGroup::displayName)
        .Add("slotGroups", &MainGroup::slotGroups);
}

void EquipmentListingConfig::Describe(Fields<EquipmentListingConfig>& fields) {
    fields.Add("mainGroups", &EquipmentListingConfig::mainGroups);
}

int EquipmentListingConfig::GetMainIndex(const std::string& mainId) const {
    return IndexOf(mainGroups, mainId);
}

int EquipmentListingConfig::GetSlotIndex(const std::string& mainId, const std::string& slotId) const {
    const int mainIndex = GetMainIndex(mainId);
    // Without the test, an unknown main group would index the vector with -1.
    return mainIndex < 0 ? -1 : IndexOf(mainGroups[mainIndex].slotGroups, slotId);
}

std::string EquipmentListingConfig::GetMainDisplayName(const std::string& mainId) const {
    const int mainIndex = GetMainIndex(mainId);
    return mainIndex < 0 ? mainId : std::string(mainGroups[mainIndex].displayName);
}

std::string EquipmentListingConfig::GetSlotDisplayName(const std::string& mainId, const std::string& slotId) const {
    const int slotIndex = GetSlotIndex(mainId, slotId);
    // A slot index of 0 or more implies that the main group exists, so the second lookup can't
    // give -1 here.
    return slotIndex < 0 ? slotId : std::string(mainGroups[GetMainIndex(mainId)].slotGroups[slotIndex].displayName);
}

const Registration equipmentListingConfig([](TypeRegistry& types) { types.Add<EquipmentListingConfig>(); });

} // namespace Pellory
