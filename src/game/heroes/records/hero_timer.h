#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// The timer of a hero who is gaining a tier or a rank, or is being healed.
struct HeroTimer : Object {
    int64_t startDate = 0;
    int64_t completionDate = 0;
    bool helpRequested = false;
    int rewardedVideoWatchCount = 0;
    int heroType = 0;
    /// The tier, rank or health that the hero will have when the timer ends.
    int expectedValue = 0;

    static void Describe(Fields<HeroTimer>& fields);
};

struct HeroTierTimer : HeroTimer {};
struct HeroRankTimer : HeroTimer {};
struct HeroHealingTimer : HeroTimer {};

} // namespace Pellory
