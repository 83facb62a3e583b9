#pragma once

#include "runtime/value.h"

namespace Pellory {

struct UserHero;

/// The data and actions that all views for raising a hero's level share.
class HeroLevelUp {
public:
    /// Fills `data` with the hero's level, stats and attributes. If `isAtFinalLevel` is true, no next level is shown.
    /// With `shortenNumbers`, large stats are shortened and the attributes are formatted. Otherwise, they are plain
    /// numbers.
    static void Populate(const DictionaryRef& data, const UserHero& hero, bool isAtFinalLevel, bool shortenNumbers);

    /// Feeds the hero the items that `GetMinimumFoodMap` returns for the next level, if the player owns enough of them.
    static void UpgradeOneLevel(int heroType);
    /// Feeds the hero all experience items that the player has. The server uses only as many as the hero needs.
    static void UpgradeToMax(int heroType);

    /// Returns how many of the least valuable experience item a hero needs to gain `experience`. Ignores withdrawn
    /// items of which the player owns too few. The dictionary maps the item's id to this number, or is empty if there
    /// is no such item.
    static Dictionary<int, int64_t> GetMinimumFoodMap(int64_t experience);
};

} // namespace Pellory
