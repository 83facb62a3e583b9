#pragma once

#include "engine/math/vector.h"

#include <vector>

namespace Pellory {

/// The positions of up to two characters on one floor of a building. At a rival's site, the rival's character stands at
/// `primaryPosition`, and the visiting hero at `secondaryPosition`.
struct MultiSiteInteriorSlotLocation {
    /// The number of the floor to which these positions belong. If `slotIdIsZ` is false, any instanced floor can use
    /// the positions, and this number is only their id.
    int slotId = 0;
    bool slotIdIsZ = true;
    Vector3 primaryPosition;
    Vector3 secondaryPosition;

    static void Describe(Fields<MultiSiteInteriorSlotLocation>& fields);
};

/// The characters' positions in one type of interior. They are in the local space of the node that contains the
/// characters.
struct MultiSiteInteriorSlotLocationConfig {
    Vector3 entrancePosition;
    Vector3 pveEntrancePosition;
    /// Characters for whom the lobby has no free place walk to this position and disappear.
    Vector3 lobbyDisappearPosition;
    /// Must contain an entry with the `slotId` 0, which is for the lobby.
    std::vector<MultiSiteInteriorSlotLocation> slotLocations;
    /// More places for characters in the lobby, in addition to the primary and the secondary position there.
    std::vector<Vector3> extraLobbyPositions;
    /// Positions for the characters on other players' instanced floors. This player can't see these floors, so the
    /// characters are shown elsewhere in the building. The rival's character stands at a primary position, and the
    /// visiting hero at the secondary position with the same index.
    std::vector<Vector3> otherUserInstancedActivityPrimaryPositions;
    std::vector<Vector3> otherUserInstancedActivitySecondaryPositions;

    static void Describe(Fields<MultiSiteInteriorSlotLocationConfig>& fields);
};

} // namespace Pellory
