#pragma once

#include "game/realm/records/march.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Gives the marches at a building's lobby, or on their way into it, the places that they stand on.
class LobbySlots {
public:
    using MarchesByKey = Dictionary<RealmKey, Ref<March>>;
    /// The place of each march that has one.
    using Assignment = Dictionary<RealmKey, int>;

    /// The two sides of a fight.
    static constexpr int PRIMARY = 0;
    static constexpr int SECONDARY = 1;

    /// A fight takes the first two places. The others go to the player's own marches, and then to who came first; those
    /// who have a place keep it.
    static Assignment Assign(const MarchesByKey& marchesInInterior, RealmCoordinate building, int placeCount,
                             const Assignment& previous);
    static bool IsForLobby(const March& march, RealmCoordinate building);
};

} // namespace Pellory
