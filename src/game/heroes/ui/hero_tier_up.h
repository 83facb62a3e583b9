#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct UserHero;

/// What every screen that raises a hero's tier shows and does.
class HeroTierUp {
public:
    /// The next tier with its costs, and the tier-up that is running.
    static void Populate(const ValueDictionary& data, const UserHero& hero);

    static void Start(int heroType);
    /// Pays with resources for the time that is left.
    static void Finish(int heroType);
    /// What each of the hero's tiers unlocks.
    static void ViewInfo(int heroType, const ViewLayerPair& view);
};

} // namespace Pellory
