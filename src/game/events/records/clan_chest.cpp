/*
 * Maps clan chests and their groups to their data fields, and defines when two groups count as
 * equal. A chest refers to its group by `clanChestGroupId`, not by a reference to the object.
 */
#include "game/events/records/clan_chest.h"

#include "game/common/records/reward_description.h"
#include "runtime/fields.h"

namespace Pellory {

void ClanChest::Describe(Fields<ClanChest>& fields) {
    fields.Add("id", &ClanChest::id)
        .Add("name", &ClanChest::name)
        .Add("displayed_asset", &ClanChest::displayedAsset)
        .Add("description", &ClanChest::description)
        .Add("clan_chest_group_id", &ClanChest::clanChestGroupId)
        .Add("rarity", &ClanChest::rarity)
        .Add("reward_descriptions", &ClanChest::rewardDescriptions);
}

// Only the id counts, so two groups with id 3 are equal even if their headers differ. An object of
// an unrelated type fails the cast and is unequal.
bool ClanChestGroup::Equals(const Object& other) const {
    const auto* that = dynamic_cast<const ClanChestGroup*>(&other);
    return that && id == that->id;
}

void ClanChestGroup::Describe(Fields<ClanChestGroup>& fields) {
    fields.Add("id", &ClanChestGroup::id)
        .Add("sort_order", &ClanChestGroup::sortOrder)
        .Add("display_mode", &ClanChestGroup::displayMode)
        .Add("header", &ClanChestGroup::header)
        .Add("open_all_description", &ClanChestGroup::openAllDescription)
        .Add("clear_all_description", &ClanChestGroup::clearAllDescription)
        .Add("limited", &ClanChestGroup::limited)
        .Add("active", &ClanChestGroup::active);
}

} // namespace Pellory
