#pragma once

#include "game/realm/records/march.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Assigns the places in a building's lobby to the marches that are there, or on their way there.
class LobbySlots {
public:
    using MarchesByKey = Dictionary<RealmKey, Ref<March>>;
    /// Maps the keys of marches to the indices of their places. Marches without a place are missing.
    using Assignment = Dictionary<RealmKey, int>;

    /// At this and the next place, two marches can fight with each other.
    static constexpr int PRIMARY = 0;
    static constexpr int SECONDARY = 1;

    /// Assigns the first two places to marches that are fighting or about to fight, if there are any. The other places
    /// go first to the player's own marches, and then to those that arrived first. Marches keep their places from
    /// `previous` if possible.
    static Assignment Assign(const MarchesByKey& marchesInInterior, RealmCoordinate building, int placeCount,
                             const Assignment& previous);
    static bool IsForLobby(const March& march, RealmCoordinate building);
};

} // namespace Pellory
