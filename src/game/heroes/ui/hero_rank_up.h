#pragma once

#include "runtime/value.h"

namespace Nuvo {
class LocalizedString;
}

namespace Pellory {

struct UserHero;

/// What every screen that raises a hero's rank shows and does. Each rank improves one talent.
class HeroRankUp {
public:
    /// The hero's talents, and the one that comes next with what it brings and takes. False when none is left.
    static bool Populate(const ValueDictionary& data, const UserHero& hero, const LocalizedString& unlockInfoFormat);
    /// A success is announced with the talent's name and new level.
    static void Start(int heroType, const LocalizedString& successMessageFormat);
};

} // namespace Pellory
