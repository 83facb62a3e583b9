/*
 * Binds field names to the members that hold the characters' positions in an interior, first for
 * one floor's slot and then for the whole configuration, which contains a list of such slots.
 */
#include "game/realm/scene/interior/interior_positions.h"

#include "runtime/fields.h"

namespace Pellory {

void MultiSiteInteriorSlotLocation::Describe(Fields<MultiSiteInteriorSlotLocation>& fields) {
    using Self = MultiSiteInteriorSlotLocation;
    fields.Add("slotId", &Self::slotId)
        .Add("slotIdIsZ", &Self::slotIdIsZ)
        .Add("primary", &Self::primaryPosition)
        .Add("secondary", &Self::secondaryPosition);
}

void MultiSiteInteriorSlotLocationConfig::Describe(Fields<MultiSiteInteriorSlotLocationConfig>& fields) {
    using Self = MultiSiteInteriorSlotLocationConfig;
    // The last two lists are paired by index. `MultiSiteInteriorAgentManager::OnCreate` reads a
    // secondary position for each primary one with `at`, so 3 primaries with 2 secondaries would
    // throw.
    fields.Add("entrance", &Self::entrancePosition)
        .Add("pveEntrance", &Self::pveEntrancePosition)
        .Add("lobbyDisappear", &Self::lobbyDisappearPosition)
        .Add("slotLocations", &Self::slotLocations)
        .Add("extraLobbyPositions", &Self::extraLobbyPositions)
        .Add("otherUserPrimaryPositions", &Self::otherUserInstancedActivityPrimaryPositions)
        .Add("otherUserSecondaryPositions", &Self::otherUserInstancedActivitySecondaryPositions);
}

} // namespace Pellory
