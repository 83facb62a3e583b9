/*
 * Tells when the shield of a home, and the status that forbids a new one, run out. After a read,
 * `ResolveEndlessStatuses` turns the marker for endless statuses into null, and the checks for
 * shield prevention rely on that. The remaining times come from `TimeSyncStore`.
 */
#include "game/realm/records/user_city.h"

#include "game/core/stores/time_sync_store.h"
#include "game/realm/records/world_state_packet.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// `ShieldExpired` and `ShieldPreventionExpired` return true from this long before the end.
constexpr double graceSeconds = 2;

} // namespace

int64_t UserCity::ShieldPreventionExpiryTime() const {
    return ShieldPreventionExpiryTimes().Get(DEFAULT_SCOPE).value_or(0);
}

// `ShieldPreventionExpiryTime` gives 0 both for a missing status and for one without end, so this
// has to look at the entry itself.
bool UserCity::IsShieldPreventionIndefinite() const {
    const ExpiryTimes times = ShieldPreventionExpiryTimes();
    return times.Contains(DEFAULT_SCOPE) && !times.At(DEFAULT_SCOPE);
}

TimeSpan UserCity::TimeToShieldExpiry() const {
    return TimeSyncStore::Instance().TimeRemained(shieldExpiryTime);
}

TimeSpan UserCity::TimeToShieldPreventionExpiry() const {
    return TimeSyncStore::Instance().TimeRemained(ShieldPreventionExpiryTime());
}

bool UserCity::ShieldExpired() const {
    return TimeToShieldExpiry().TotalSeconds() <= graceSeconds;
}

bool UserCity::ShieldPreventionExpired() const {
    // The endless case is ruled out first, since its expiry time reads as 0 and would seem long
    // past.
    return !IsShieldPreventionIndefinite() && TimeToShieldPreventionExpiry().TotalSeconds() <= graceSeconds;
}

void UserCity::ResolveEndlessStatuses() {
    constexpr int withoutEnd = -1;
    for (auto& [type, times] : userCityStatuses) {
        for (auto& [scope, expiry] : times) {
            // For example, {0: -1} becomes {0: null}. If -1 stayed, it would count as a time long
            // past.
            if (expiry == withoutEnd)
                expiry.reset();
        }
    }
}

void UserCity::Describe(Fields<UserCity>& fields) {
    fields.Add("site_object_id", &UserCity::siteObjectId)
        .Add("shield_expiry_time", &UserCity::shieldExpiryTime)
        .Add("last_casting_time", &UserCity::lastCastingTime)
        .Add("user_city_statuses", &UserCity::userCityStatuses)
        .AfterRead(&UserCity::ResolveEndlessStatuses);
}

void UserCityPacket::Describe(Fields<UserCityPacket>& fields) {
    fields.Add("user_city", &UserCityPacket::userCity).Add("world_state", &UserCityPacket::worldState);
}

} // namespace Pellory
