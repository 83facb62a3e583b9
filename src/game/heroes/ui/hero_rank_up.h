#pragma once

#include "runtime/value.h"

namespace Nuvo {
class LocalizedString;
}

namespace Pellory {

struct UserHero;

/// The data and actions that all views for raising a hero's rank share. A rank can improve several skills, but the
/// views show the new bonuses of only one.
class HeroRankUp {
public:
    /// Fills `data` with the hero's skills, the costs of the next rank, and the bonuses of one skill that this rank
    /// improves. Returns false if no skill is left to improve or to unlock.
    static bool Populate(const DictionaryRef& data, const UserHero& hero, const LocalizedString& unlockInfoFormat);
    /// Raises the hero's rank. On success, a toast shows the name and the new level of one improved skill.
    static void Start(int heroType, const LocalizedString& successMessageFormat);
};

} // namespace Pellory
