#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// A running tier-up, rank-up or heal.
struct HeroTimer : Object {
    int64_t startDate = 0;
    int64_t completionDate = 0;
    bool helpRequested = false;
    int rewardedVideoWatchCount = 0;
    int heroType = 0;
    /// The tier, rank or health that the hero will have.
    int expectedValue = 0;

    static void Describe(Fields<HeroTimer>& fields);
};

struct HeroTierTimer : HeroTimer {};
struct HeroRankTimer : HeroTimer {};
struct HeroHealingTimer : HeroTimer {};

} // namespace Pellory
