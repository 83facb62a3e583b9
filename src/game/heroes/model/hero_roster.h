#pragma once

#include <vector>

namespace Pellory {

/// The valid hero types, grouped by what the player can do with them. Each group is sorted by rarity, name and type.
struct HeroRoster {
    static HeroRoster Current();

    /// Returns all groups in one list: first the heroes whom the player can get now, then those with a room, those
    /// without one, and the locked ones.
    std::vector<int> All() const;

    std::vector<int> unlockable;
    /// The player's own heroes who have a room.
    std::vector<int> withRoom;
    /// The player's own heroes who have no room.
    std::vector<int> withoutRoom;
    std::vector<int> locked;
};

} // namespace Pellory
