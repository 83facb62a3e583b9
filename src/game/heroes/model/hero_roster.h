#pragma once

#include <vector>

namespace Pellory {

/// The valid hero types, grouped by what the player can do with them. Each group is sorted by rarity, name and type.
struct HeroRoster {
    static HeroRoster Current();

    /// All groups in one list, from the heroes who can be hired to the locked ones.
    std::vector<int> All() const;

    std::vector<int> unlockable;
    /// Hired heroes who have a room.
    std::vector<int> posted;
    /// Hired heroes without a room.
    std::vector<int> unlocked;
    std::vector<int> locked;
};

} // namespace Pellory
