/*
 * Binds the members of HeroTimer to named data fields. The tier, rank and healing timers derive
 * from it without adding members, so they inherit this description.
 */
#include "game/heroes/records/hero_timer.h"

#include "runtime/fields.h"

namespace Pellory {

void HeroTimer::Describe(Fields<HeroTimer>& fields) {
    fields.Add("start_date", &HeroTimer::startDate)
        .Add("completion_date", &HeroTimer::completionDate)
        .Add("help_requested", &HeroTimer::helpRequested)
        .Add("rewarded_video_watch_count", &HeroTimer::rewardedVideoWatchCount)
        .Add("hero_type", &HeroTimer::heroType)
        .Add("expected_value", &HeroTimer::expectedValue);
}

} // namespace Pellory
