#pragma once

#include "game/home/records/building.h"
#include "game/home/records/user_land_state.h"

namespace Pellory {

struct EquipmentSlotItemView;
struct Reward;

/// Values derived from the player's record of a land.
class UserLandStateExtension {
public:
    /// The id of the item "Status". Names in this class say "influence" where they mean status. A reward with this item
    /// shows the player how much their status has risen.
    static constexpr int REWARD_ID_INFLUENCE = 24090523;
    static constexpr const char* ATTRIBUTE_INFLUENCE = "protected_status_addition";

    /// Returns the building on the land. This and the next two functions return null if the land has no building, or if
    /// the tables lack the record.
    static Ref<Building> GetBuilding(const UserLandState& land);
    static Ref<BuildingStats> GetBuildingStats(const UserLandState& land, int levelOffset = 0);
    static Ref<BuildingStats> GetBuildingStatsForNextLevel(const UserLandState& land);

    static bool IsDefence(const UserLandState& land);
    /// Whether a hero can live on the land.
    static bool IsPost(const UserLandState& land);
    /// Whether a hero can live on the land, but none does.
    static bool IsEmpty(const UserLandState& land);

    /// Returns the furniture slots of the land. The keys are slot ids.
    static const Dictionary<std::string, Ref<EquipmentSlotItemView>>& GetEquipmentSlotGroup(const UserLandState& land);
    /// Returns the number that prerequisites compare: the value of the land's state, plus the level of the building if
    /// the land is built.
    static int GetLandStateWithBuildingLevel(const UserLandState& land);
    /// Returns how much the upgrade to the current level has raised the player's status, in the form of a reward. Empty
    /// if the tables set no status for this level.
    static std::vector<Ref<Reward>> GetLandUpgradeRewards(const UserLandState& land);
};

} // namespace Pellory
