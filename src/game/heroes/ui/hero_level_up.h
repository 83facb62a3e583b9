#pragma once

#include "runtime/value.h"

namespace Pellory {

struct UserHero;

/// What every screen that raises a hero's level shows, and its two ways of doing so.
class HeroLevelUp {
public:
    /// A maxed hero has nothing to gain from another level. `isBrief` shortens large numbers.
    static void Populate(const ValueDictionary& data, const UserHero& hero, bool isMaxed, bool isBrief);

    /// Feeds as many of the least valuable experience item as the next level takes, whatever else the player holds.
    static void UpgradeOneLevel(int heroType);
    /// Offers every experience item that the player holds. The server uses what the hero needs.
    static void UpgradeToMax(int heroType);

    /// Amounts by item id; none when the catalogue has nothing to feed.
    static Dictionary<int, int64_t> GetMinimumFoodMap(int64_t experience);
};

} // namespace Pellory
