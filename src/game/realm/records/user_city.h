#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/time_span.h"

namespace Pellory {

struct WorldStatePacket;

enum class UserCityStatusType { SHIELD_PREVENTION = 1000, DESPAWNING = 1100, WONDER_LOCKOUT = 1200 };

/// The player's city: its site, its shield and its statuses. Times are Unix seconds.
struct UserCity : Object {
    /// When a status ends, by the id of its scope; nothing for one without an end.
    using ExpiryTimes = Dictionary<int64_t, std::optional<int64_t>>;

    static constexpr int64_t DEFAULT_SCOPE = 0;

    int64_t siteObjectId = 0;
    int64_t shieldExpiryTime = 0;
    int64_t lastCastingTime = 0;
    Dictionary<UserCityStatusType, ExpiryTimes> userCityStatuses;

    ExpiryTimes GetUserCityStatus(UserCityStatusType type) const { return userCityStatuses.Get(type); }
    ExpiryTimes ShieldPreventionExpiryTimes() const { return GetUserCityStatus(UserCityStatusType::SHIELD_PREVENTION); }
    ExpiryTimes WonderLockoutExpiryTimes() const { return GetUserCityStatus(UserCityStatusType::WONDER_LOCKOUT); }

    /// 0 when there is no prevention, or it has no end.
    int64_t ShieldPreventionExpiryTime() const;
    bool IsShieldPreventionIndefinite() const;

    /// Negative once it has ended.
    TimeSpan TimeToShieldExpiry() const;
    TimeSpan TimeToShieldPreventionExpiry() const;
    /// Both are true from two seconds before the end.
    bool ShieldExpired() const;
    bool ShieldPreventionExpired() const;

    static void Describe(Fields<UserCity>& fields);

private:
    void ResolveEndlessStatuses();
};

struct UserCityPacket : Object {
    Ref<UserCity> userCity;
    Ref<WorldStatePacket> worldState;

    static void Describe(Fields<UserCityPacket>& fields);
};

} // namespace Pellory
