#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/value.h"

#include <vector>

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct March;

/// What the rows of visiting marches share.
class VisitorListUtility {
public:
    using Marches = std::vector<Ref<March>>;

    static constexpr const char* VISITOR = "visitor";
    static constexpr const char* MARCH_ICON_ADDRESS = "UI/Images/Realm/icon_marching";
    static constexpr const char* IDLE_ICON_ADDRESS = "";
    static constexpr const char* DRAMA_ICON_ADDRESS = "UI/Images/Encounter/icon_pvp";
    static constexpr const char* COLLAB_ICON_ADDRESS = "UI/Images/Encounter/icon_collab";
    static constexpr const char* GATHER_ICON_ADDRESS = "UI/Images/Shared/Icons/icon_carry";

    /// The player's own come first, and then by arrival.
    static int MarchCompare(const March& first, const March& second);
    static void SortVisitors(Marches& visitors);
    /// Never 0.
    static int CompareMarchBySourceTime(const March& first, const March& second);

    /// The player's that are after somebody in the building's lobby, by the id of the march that each is after.
    static Dictionary<int64_t, Marches> GetUserMarchesTargetingLobbyMarches(int x, int y);

    static ValueDictionary GetVisitorWidgetFromMarch(const Ref<March>& march, const ViewLayerPair& approachView);
    /// Writes "razeze_state_text" and "razeze_state_icon_address".
    static void PopulateMarchStateData(const March& march, const ValueDictionary& row);

    /// What the player's own do about the site or the visitor of a row. Of several, the first to set out is shown.
    static void PopulateMultisiteRowDataWithMarchData(const ValueDictionary& row, const Marches& marches);
};

} // namespace Pellory
