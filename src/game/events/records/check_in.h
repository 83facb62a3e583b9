#pragma once

#include "game/common/records/reward.h"
#include "runtime/date_time.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

struct CheckInReward : Reward {
    int advanceAmount = 0;
    /// Revealed as a chest, and marked on the milestone bar.
    bool milestone = false;

    static void Describe(Fields<CheckInReward>& fields);
};

/// What each day's check-in pays.
struct CheckInRewardTrack : SharedRecord {
    int id = 0;
    /// By day, from 1.
    Dictionary<int, Ref<CheckInReward>> rewards;

    static void Describe(Fields<CheckInRewardTrack>& fields);
};

class CheckInRewardTrackUtils {
public:
    /// By day; empty for a track that the tables lack. The reference lasts until the tables change.
    static const Dictionary<int, Ref<CheckInReward>>& GetCheckInRewards(int trackId);
};

class CheckInRewardUtils {
public:
    static std::vector<int> GetMilestoneRewardDays(const Dictionary<int, Ref<CheckInReward>>& rewards);
};

/// Where the player stands on a track.
struct UserCheckInRewardStatus : Object {
    int nextCheckInDay = 0;
    int maxCheckInDay = 0;
    int advanceAmount = 0;
    int64_t nextCheckInTime = 0;
    /// When this status stops being current.
    std::optional<int64_t> nextActivateTime;
    int trackId = 0;

    static void Describe(Fields<UserCheckInRewardStatus>& fields);
};

class UserCheckInRewardStatusExtension {
public:
    static DateTime GetNextCheckInTime(const UserCheckInRewardStatus& status);
    /// The greatest date for a status that never lapses.
    static DateTime GetNextActivateTime(const UserCheckInRewardStatus& status);
    static TimeSpan GetTimeToNextCheckIn(const UserCheckInRewardStatus& status);

    /// Whether the track has another day for the player, now or later.
    static bool HasNextCheckIn(const UserCheckInRewardStatus& status);
    /// The status has lapsed, and nothing can be collected until there is a new one.
    static bool ShouldRefresh(const UserCheckInRewardStatus& status);
    static bool CanCheckIn(const UserCheckInRewardStatus& status);
};

} // namespace Pellory
