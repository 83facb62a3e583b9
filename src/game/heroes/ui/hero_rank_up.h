#pragma once

#include "runtime/value.h"

namespace Nuvo {
class LocalizedString;
}

namespace Pellory {

struct UserHero;

/// The data and actions that all views for raising a hero's rank share. Each rank improves one skill.
class HeroRankUp {
public:
    /// Fills `data` with the hero's skills. Adds the costs and bonuses of the skill that the next rank improves.
    /// Returns false if there is no such skill.
    static bool Populate(const ValueDictionary& data, const UserHero& hero, const LocalizedString& unlockInfoFormat);
    /// Raises the hero's rank. On success, a toast shows the name and the new level of the improved skill.
    static void Start(int heroType, const LocalizedString& successMessageFormat);
};

} // namespace Pellory
