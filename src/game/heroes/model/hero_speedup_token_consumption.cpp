/*
 * Spends speedup tokens on a hero's running healing or tier timer. Both controllers take the hero
 * type from the tracker's timer and pass the callbacks on to `HeroAPI`. If the tracker has no
 * timer, they send no request and hand the failure callback to `Refuse`.
 */
#include "game/heroes/model/hero_speedup_token_consumption.h"

#include "game/heroes/model/hero_api.h"
#include "game/inventory/records/counter_unit.h"

namespace Pellory {

void HeroHealingSpeedupTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount,
                                                           const HeroHealingTimerTracker& tracker,
                                                           RemoteSuccessCallback<> success,
                                                           RemoteFailureCallback<> failure) {
    if (const Ref<HeroHealingTimer>& timer = tracker.Model())
        HeroAPI::SpeedupHeroHealWithTokens(timer->heroType, item.id, amount, tracker.FinishTime(), success, failure,
                                           /*retry=*/false);
    else
        Refuse(failure);
}

void HeroTierSpeedupTokenConsumptionController::Consume(const CounterUnit& item, int64_t amount,
                                                        const HeroTierTimerTracker& tracker,
                                                        RemoteSuccessCallback<> success,
                                                        RemoteFailureCallback<> failure) {
    if (const Ref<HeroTierTimer>& timer = tracker.Model()) {
        // The request names the tier that the timer leads to, not the hero's present one.
        const int nextTier = timer->expectedValue;
        // This call takes an `int`, so an amount of 3,000,000,000 is capped at 2,147,483,647
        // instead of wrapping round.
        HeroAPI::SpeedupTierUpWithTokens(timer->heroType, nextTier, item.id, SaturatingCast<int>(amount),
                                         tracker.FinishTime(), success, failure, /*retry=*/false);
    } else {
        Refuse(failure);
    }
}

} // namespace Pellory
