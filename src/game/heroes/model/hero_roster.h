#pragma once

#include <vector>

namespace Pellory {

/// Every hero type of the catalogue, by what the player can do with it. Each list is in the catalogue's order.
struct HeroRoster {
    static HeroRoster Current();

    /// Those that can be hired first, and those that cannot last.
    std::vector<int> All() const;

    std::vector<int> unlockable;
    /// Hired, with a room.
    std::vector<int> posted;
    /// Hired, without one.
    std::vector<int> unlocked;
    std::vector<int> locked;
};

} // namespace Pellory
