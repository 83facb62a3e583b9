#pragma once

#include "engine/math/vector.h"

#include <vector>

namespace Pellory {

/// Where a site of a building has its character, and where whoever comes to it stands, facing it.
struct MultiSiteInteriorSlotLocation {
    /// The floor, or for the slots that instanced floors share, a number of its own.
    int slotId = 0;
    bool slotIdIsZ = true;
    Vector3 primaryPosition;
    Vector3 secondaryPosition;

    static void Describe(Fields<MultiSiteInteriorSlotLocation>& fields);
};

/// The places of one kind of interior, in the space of the node that holds its characters.
struct MultiSiteInteriorSlotLocationConfig {
    Vector3 entrancePosition;
    Vector3 pveEntrancePosition;
    /// Where a march at the lobby goes to when it has no place there.
    Vector3 lobbyDisappearPosition;
    /// That of slot 0 is needed: it is the lobby's.
    std::vector<MultiSiteInteriorSlotLocation> slotLocations;
    /// More places at the lobby, after the two of its slot.
    std::vector<Vector3> extraLobbyPositions;
    /// Pairs for the fights of others on floors that this player does not have.
    std::vector<Vector3> otherUserInstancedActivityPrimaryPositions;
    std::vector<Vector3> otherUserInstancedActivitySecondaryPositions;

    static void Describe(Fields<MultiSiteInteriorSlotLocationConfig>& fields);
};

} // namespace Pellory
