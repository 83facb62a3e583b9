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
    /// Whether the player receives the reward in a chest. Such days are marked on the bar of milestones.
    bool milestone = false;

    static void Describe(Fields<CheckInReward>& fields);
};

/// A series of daily rewards. The player can collect one reward each day.
struct CheckInRewardTrack : SharedRecord {
    int id = 0;
    /// The keys are days, beginning with 1.
    Dictionary<int, Ref<CheckInReward>> rewards;

    static void Describe(Fields<CheckInRewardTrack>& fields);
};

class CheckInRewardTrackUtils {
public:
    /// Returns the daily rewards of one series. The keys are days, beginning with 1. The dictionary is empty if the
    /// tables lack the series. The reference is valid until the tables change.
    static const Dictionary<int, Ref<CheckInReward>>& GetCheckInRewards(int trackId);
};

class CheckInRewardUtils {
public:
    static std::vector<int> GetMilestoneRewardDays(const Dictionary<int, Ref<CheckInReward>>& rewards);
};

/// The player's progress in a series of daily rewards.
struct UserCheckInRewardStatus : Object {
    int nextCheckInDay = 0;
    int maxCheckInDay = 0;
    int advanceAmount = 0;
    int64_t nextCheckInTime = 0;
    /// The timestamp from which the client must request a new status. Empty if this status never becomes outdated.
    std::optional<int64_t> nextActivateTime;
    int trackId = 0;

    static void Describe(Fields<UserCheckInRewardStatus>& fields);
};

class UserCheckInRewardStatusExtension {
public:
    static DateTime GetNextCheckInTime(const UserCheckInRewardStatus& status);
    /// Returns the date from which the client must request a new status. Returns the greatest possible date if this
    /// status never becomes outdated.
    static DateTime GetNextActivateTime(const UserCheckInRewardStatus& status);
    static TimeSpan GetTimeToNextCheckIn(const UserCheckInRewardStatus& status);

    /// Whether the player can collect another daily reward of the current series, now or later.
    static bool HasNextCheckIn(const UserCheckInRewardStatus& status);
    /// Whether the status is outdated. Then the player can't collect rewards until the server has sent a new status.
    static bool ShouldRefresh(const UserCheckInRewardStatus& status);
    static bool CanCheckIn(const UserCheckInRewardStatus& status);
};

} // namespace Pellory
