#pragma once

#include "game/common/records/reward.h"
#include "game/realm/records/realm_coordinate.h"
#include "runtime/value.h"

namespace Pellory {

struct Site;

/// What the screens about one site of the city have in common.
class SiteWidgetData {
public:
    /// Where it is, and its share button's data.
    static void PopulatePlace(const ValueDictionary& data, const Site& site);
    /// A cell's data for each tag that the tables know.
    static ValueList TagList(const std::vector<std::string>& tagIds);
    /// Nothing for a reward that the tables lack.
    static std::optional<Reward::Detail> RewardDetail(RewardType type, int id);
    static Value RewardIcon(RewardType type, int id);
    /// For "present_view": the reward's detail, with how much the player has of it.
    static ValueList RewardDetailParams(RewardType type, int id);

    // A screen that has closed meanwhile does not hear these.

    /// `MapRoot::noBuilding` for a tile without one, and when there is no map to ask.
    static void FetchInteriorId(RealmCoordinate tile, const Callback<void(int)>& onId);
    /// Empty in the same cases.
    static void FetchBuildingName(RealmCoordinate tile, const Callback<void(std::string)>& onName);
};

} // namespace Pellory
