#pragma once

#include "game/common/records/reward.h"
#include "game/common/ui/rewards/cost_button_data_key_populator.h"
#include "game/realm/records/realm_coordinate.h"
#include "runtime/value.h"

namespace Pellory {

struct Site;

/// Builds widget data for the screens about one site of the city.
class SiteWidgetData {
public:
    /// Writes the coordinates of the site, and the data of the button that shares them.
    static void PopulatePlace(const DictionaryRef& data, const Site& site);
    /// Returns the data of one cell for each tag. Tags that the tables lack are left out.
    static ListRef TagList(const std::vector<std::string>& tagIds);
    /// Returns the name, the description and the pictures of a reward. Null if the tables have no such reward.
    static std::optional<Reward::Detail> RewardDetail(RewardType type, int id);
    static Value RewardIcon(RewardType type, int id);
    /// Returns arguments for "present_view". They open a view with the details of the reward, which also shows how much
    /// of it the player owns.
    static ListRef RewardDetailParams(RewardType type, int id);
    /// Writes the data of the view's `CostButton`, under "cost_button_data".
    static void PopulateCostButton(const DictionaryRef& data, SceneNode& viewNode,
                                   const CostButtonDataKeyPopulator::State& state);

    // The next two functions don't run their callback if the screen that owns the callback has closed in the meantime.

    /// Passes the interior id of the building on the tile to `onId`. Passes `MapRoot::noBuilding` if the tile has no
    /// building, or if there is no map.
    static void FetchInteriorId(RealmCoordinate tile, const Callback<void(int)>& onId);
    /// Passes the name of the building on the tile to `onName`. Passes an empty text if the tile has no building, or if
    /// there is no map.
    static void FetchBuildingName(RealmCoordinate tile, const Callback<void(std::string)>& onName);
};

} // namespace Pellory
