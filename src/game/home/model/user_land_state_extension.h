#pragma once

#include "game/home/records/building.h"
#include "game/home/records/user_land_state.h"

namespace Pellory {

struct EquipmentSlotItemView;
struct Reward;

/// What follows from the state of a land.
class UserLandStateExtension {
public:
    /// The item under which a gain of influence is shown as a reward.
    static constexpr int REWARD_ID_INFLUENCE = 24090523;
    static constexpr const char* ATTRIBUTE_INFLUENCE = "protected_status_addition";

    /// These three are null when the land or the tables have none.
    static Ref<Building> GetBuilding(const UserLandState& land);
    static Ref<BuildingStats> GetBuildingStats(const UserLandState& land, int levelOffset = 0);
    static Ref<BuildingStats> GetBuildingStatsForNextLevel(const UserLandState& land);

    static bool IsDefence(const UserLandState& land);
    /// Whether a hero can be posted to it.
    static bool IsPost(const UserLandState& land);
    /// Whether it is a post without a hero.
    static bool IsEmpty(const UserLandState& land);

    /// By slot id.
    static const Dictionary<std::string, Ref<EquipmentSlotItemView>>& GetEquipmentSlotGroup(const UserLandState& land);
    /// The state's number, plus the level once it is built: what prerequisites compare.
    static int GetLandStateWithBuildingLevel(const UserLandState& land);
    /// The influence that its level adds to the one before; empty when its level names none.
    static std::vector<Ref<Reward>> GetLandUpgradeRewards(const UserLandState& land);
};

} // namespace Pellory
