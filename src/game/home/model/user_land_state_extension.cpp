/*
 * Derives facts about a land by joining the player's record with the game's tables. The building
 * id leads to the building, the level to its stats, and an attribute in these to the status
 * reward. A missing link on the way gives null, false or an empty list.
 */
#include "game/home/model/user_land_state_extension.h"

#include "game/common/records/reward.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/heroes/model/hero_store_utils.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

std::optional<int> InfluenceOf(const Ref<BuildingStats>& stats) {
    const float* influence = stats ? stats->attributes.Find(UserLandStateExtension::ATTRIBUTE_INFLUENCE) : nullptr;
    // A missing attribute gives no value instead of 0, so that `GetLandUpgradeRewards` can tell
    // the two apart.
    return influence ? std::optional(RoundToInt(*influence)) : std::nullopt;
}

} // namespace

Ref<Building> UserLandStateExtension::GetBuilding(const UserLandState& land) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables && land.buildingId ? tables->buildings[*land.buildingId] : nullptr;
}

Ref<BuildingStats> UserLandStateExtension::GetBuildingStats(const UserLandState& land, int levelOffset) {
    const Ref<Building> building = GetBuilding(land);
    // For a land at level 4, an offset of -1 reads the stats of level 3.
    return building && land.buildingLevel ? building->stats.Get(*land.buildingLevel + levelOffset) : nullptr;
}

Ref<BuildingStats> UserLandStateExtension::GetBuildingStatsForNextLevel(const UserLandState& land) {
    return GetBuildingStats(land, /*levelOffset=*/1);
}

bool UserLandStateExtension::IsDefence(const UserLandState& land) {
    const Ref<Building> building = GetBuilding(land);
    return building && building->type == BuildingType::DEFENCE;
}

bool UserLandStateExtension::IsPost(const UserLandState& land) {
    const Ref<Building> building = GetBuilding(land);
    // A land whose building can't be found is no post, so `IsEmpty` is false for it too.
    return building && building->type != BuildingType::HOME;
}

bool UserLandStateExtension::IsEmpty(const UserLandState& land) {
    return IsPost(land) && !HeroStoreUtils::GetHeroTypeInPost(land.landId);
}

const EquipmentSlotGroup& UserLandStateExtension::GetEquipmentSlotGroup(const UserLandState& land) {
    return EquipmentUtils::GetEquipmentSlotItemViewsForEntity(EntityType::Land, land.landId);
}

int UserLandStateExtension::GetLandStateWithBuildingLevel(const UserLandState& land) {
    // A room built to level 7 gives 600 + 7 = 607, while an unbuilt land gives 500 whatever its
    // level field says.
    return static_cast<int>(land.state) + (land.state == LandState::BUILT ? land.buildingLevel.value_or(0) : 0);
}

std::vector<Ref<Reward>> UserLandStateExtension::GetLandUpgradeRewards(const UserLandState& land) {
    const std::optional<int64_t> influence = InfluenceOf(GetBuildingStats(land));
    if (!influence)
        return {};
    // If the level below has no status, the full amount counts as the gain. Both amounts are
    // rounded before the subtraction: 10.4 and 20.6 give 21 - 10 = 11.
    const int previousInfluence = InfluenceOf(GetBuildingStats(land, /*levelOffset=*/-1)).value_or(0);
    return {New<Reward>(RewardType::ITEM, REWARD_ID_INFLUENCE, *influence - previousInfluence)};
}

} // namespace Pellory
