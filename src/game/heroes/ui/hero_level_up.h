#pragma once

#include "runtime/value.h"

namespace Pellory {

struct UserHero;

/// The data and actions that all views for raising a hero's level share.
class HeroLevelUp {
public:
    /// `isMaxed` means that there is no next level to show. `isBrief` shortens large numbers.
    static void Populate(const ValueDictionary& data, const UserHero& hero, bool isMaxed, bool isBrief);

    /// Feeds the hero enough of the least valuable experience item for the next level, even if the player owns other
    /// items.
    static void UpgradeOneLevel(int heroType);
    /// Feeds the hero all experience items that the player has. The server uses only as many as the hero needs.
    static void UpgradeToMax(int heroType);

    /// Returns a single entry: the id of the least valuable experience item, and how many of it are worth `experience`.
    /// Empty if there is no such item.
    static Dictionary<int, int64_t> GetMinimumFoodMap(int64_t experience);
};

} // namespace Pellory
