#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/value.h"

#include <vector>

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct March;

/// Builds the cells of lists that show the marches in a building.
class VisitorListUtility {
public:
    using Marches = std::vector<Ref<March>>;

    static constexpr const char* VISITOR = "visitor";
    static constexpr const char* MARCH_ICON_ADDRESS = "UI/Images/Realm/icon_marching";
    static constexpr const char* IDLE_ICON_ADDRESS = "";
    static constexpr const char* DRAMA_ICON_ADDRESS = "UI/Images/Encounter/icon_pvp";
    static constexpr const char* COLLAB_ICON_ADDRESS = "UI/Images/Encounter/icon_collab";
    static constexpr const char* GATHER_ICON_ADDRESS = "UI/Images/Shared/Icons/icon_carry";

    /// Compares two marches. The player's own marches come before those of other players, and earlier arrivals before
    /// later ones.
    static int MarchCompare(const March& first, const March& second);
    static void SortVisitors(Marches& visitors);
    /// Returns -1 if the first march set out before the second, and otherwise 1.
    static int CompareMarchBySourceTime(const March& first, const March& second);

    /// Returns the player's marches that are sent to attack another march in the building's lobby. The keys are the ids
    /// of the attacked marches.
    static Dictionary<int64_t, Marches> GetUserMarchesTargetingLobbyMarches(int x, int y);

    static DictionaryRef GetVisitorWidgetFromMarch(const Ref<March>& march, const ViewLayerPair& visitorPreviewView);
    /// Writes what the march is doing, under "razeze_state_text" and "razeze_state_icon_address".
    static void PopulateMarchStateData(const March& march, const DictionaryRef& row);

    /// Writes into the cell data `row` what the hero of one of these marches is doing, or that the hero is on the way.
    /// If there are several marches, chooses the one that set out first.
    static void PopulateMultisiteRowDataWithMarchData(const DictionaryRef& row, const Marches& marches);
};

} // namespace Pellory
