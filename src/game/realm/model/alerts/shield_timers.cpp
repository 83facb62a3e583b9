/*
 * Counts down to two times taken from the player's city record. Both managers watch the same
 * collection and, on a refresh, pass on a single entry that pairs the player's id with their city.
 * Availability is decided apart from the countdown: by the site for the shield, and by
 * `RealmService` for the prevention.
 */
#include "game/realm/model/alerts/shield_timers.h"

#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "runtime/numeric.h"

namespace Pellory {

int CityTimerTracker::GetDuration() const {
    if (!model)
        return 0;
    const TimeSpan left = TimeSyncStore::Instance().TimeRemained(FinishTime());
    // Rounds down and never goes below 0: 59.9 seconds left give 59, and a time that has already
    // passed gives 0.
    return std::max(FloorToInt(static_cast<float>(left.TotalSeconds())), 0);
}

void ShieldExpiryTimerTrackerManager::StartObserving() {
    Watch(RealmStore::Instance().userCities);
}

void ShieldExpiryTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::SHIELD_EXPIRY, {{UserStore::Instance().UserId(), RealmStore::Instance().GetUserCity()}});
}

bool ShieldExpiryTimerTrackerManager::GetCurrentAvailableState(TimerType) const {
    const Ref<Site> site = RealmStore::Instance().UserCitySite();
    // Without a site, the timer counts as unavailable.
    return site && site->IsShielded();
}

void ShieldPreventionTimerTrackerManager::StartObserving() {
    Watch(RealmStore::Instance().userCities);
}

void ShieldPreventionTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::SHIELD_PREVENTION_EXPIRY,
                    {{UserStore::Instance().UserId(), RealmStore::Instance().GetUserCity()}});
}

bool ShieldPreventionTimerTrackerManager::GetCurrentAvailableState(TimerType) const {
    return RealmService::IsShieldPrevented();
}

} // namespace Pellory
