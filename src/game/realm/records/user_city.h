#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/time_span.h"

namespace Pellory {

struct WorldStatePacket;

enum class UserCityStatusType { SHIELD_PREVENTION = 1000, DESPAWNING = 1100, WONDER_LOCKOUT = 1200 };

/// The player's home, with its shield and its statuses. Times are in Unix seconds.
struct UserCity : Object {
    /// The time at which a status of the home ends, under the key `DEFAULT_SCOPE`. The client doesn't use the other
    /// keys. A null time means that the status has no end.
    using ExpiryTimes = Dictionary<int64_t, std::optional<int64_t>>;

    static constexpr int64_t DEFAULT_SCOPE = 0;

    int64_t siteObjectId = 0;
    int64_t shieldExpiryTime = 0;
    int64_t lastCastingTime = 0;
    Dictionary<UserCityStatusType, ExpiryTimes> userCityStatuses;

    ExpiryTimes GetUserCityStatus(UserCityStatusType type) const { return userCityStatuses.Get(type); }
    ExpiryTimes ShieldPreventionExpiryTimes() const { return GetUserCityStatus(UserCityStatusType::SHIELD_PREVENTION); }
    ExpiryTimes WonderLockoutExpiryTimes() const { return GetUserCityStatus(UserCityStatusType::WONDER_LOCKOUT); }

    /// Returns the time from which the player can raise a shield again. Returns 0 if the home lacks the status that
    /// forbids shields, or if this status has no end.
    int64_t ShieldPreventionExpiryTime() const;
    bool IsShieldPreventionIndefinite() const;

    /// Returns a negative time if the shield has already ended.
    TimeSpan TimeToShieldExpiry() const;
    TimeSpan TimeToShieldPreventionExpiry() const;
    /// Whether the shield has ended, or will end within two seconds.
    bool ShieldExpired() const;
    /// Whether the player can raise a shield now, or within two seconds.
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
