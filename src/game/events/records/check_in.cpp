/*
 * Maps the daily reward records to their data fields and works out from a player's status whether
 * a reward can be collected. `CanCheckIn` combines the other checks: a day must be left in the
 * track, the status must still be current and the waiting time must be over.
 */
#include "game/events/records/check_in.h"

#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void CheckInReward::Describe(Fields<CheckInReward>& fields) {
    fields.Inherit<Reward>()
        .Add("advance_amount", &CheckInReward::advanceAmount)
        .Add("milestone", &CheckInReward::milestone);
}

void CheckInRewardTrack::Describe(Fields<CheckInRewardTrack>& fields) {
    fields.Add("id", &CheckInRewardTrack::id).Add<WithoutNulls>("rewards", &CheckInRewardTrack::rewards);
}

const Dictionary<int, Ref<CheckInReward>>& CheckInRewardTrackUtils::GetCheckInRewards(int trackId) {
    // The method returns a reference, so the empty result has to outlive the call.
    static const Dictionary<int, Ref<CheckInReward>> none;
    const Ref<CheckInRewardTrack>& track = TechTreeStore::Tables().checkinRewardTracks[trackId];
    return track ? track->rewards : none;
}

std::vector<int> CheckInRewardUtils::GetMilestoneRewardDays(const Dictionary<int, Ref<CheckInReward>>& rewards) {
    std::vector<int> days;
    // Relies on the keys running from 1 to the count without gaps, and returns the days in
    // ascending order. Seven rewards with milestones on days 3 and 7 give 3 and 7.
    for (int day = 1; day <= rewards.Count(); ++day) {
        const Ref<CheckInReward> reward = rewards.Get(day);
        if (reward && reward->milestone)
            days.push_back(day);
    }
    return days;
}

void UserCheckInRewardStatus::Describe(Fields<UserCheckInRewardStatus>& fields) {
    fields.Add("next_check_in_day", &UserCheckInRewardStatus::nextCheckInDay)
        .Add("max_check_in_day", &UserCheckInRewardStatus::maxCheckInDay)
        .Add("advance_amount", &UserCheckInRewardStatus::advanceAmount)
        .Add("next_check_in_time", &UserCheckInRewardStatus::nextCheckInTime)
        .Add("next_activate_time", &UserCheckInRewardStatus::nextActivateTime)
        .Add("track_id", &UserCheckInRewardStatus::trackId);
}

DateTime UserCheckInRewardStatusExtension::GetNextCheckInTime(const UserCheckInRewardStatus& status) {
    return DateTime::FromUnixSeconds(status.nextCheckInTime);
}

DateTime UserCheckInRewardStatusExtension::GetNextActivateTime(const UserCheckInRewardStatus& status) {
    static const auto latest = static_cast<int64_t>(DateTime::MaxValue().ToUnixSeconds());
    // A status without an activation time gets the limit itself and so the greatest date, while a
    // negative time is raised to 0, the start of the Unix epoch.
    const int64_t time = status.nextActivateTime.value_or(latest);
    // A timestamp that is too large for a `DateTime` becomes the greatest date.
    return time >= latest ? DateTime::MaxValue() : DateTime::FromUnixSeconds(std::max<double>(time, 0));
}

TimeSpan UserCheckInRewardStatusExtension::GetTimeToNextCheckIn(const UserCheckInRewardStatus& status) {
    return TimeSyncStore::Instance().TimeRemained(GetNextCheckInTime(status));
}

bool UserCheckInRewardStatusExtension::HasNextCheckIn(const UserCheckInRewardStatus& status) {
    const int days = CheckInRewardTrackUtils::GetCheckInRewards(status.trackId).Count();
    // Both limits apply, and the last day is included. With `maxCheckInDay` 7 but only 4 rewards
    // in the track, day 4 passes and day 5 doesn't. An unknown track has 0 rewards, which rules
    // out day 1 and later.
    return status.nextCheckInDay <= std::min(status.maxCheckInDay, days);
}

bool UserCheckInRewardStatusExtension::ShouldRefresh(const UserCheckInRewardStatus& status) {
    return TimeSyncStore::Instance().CurrentServerTime() >= GetNextActivateTime(status);
}

bool UserCheckInRewardStatusExtension::CanCheckIn(const UserCheckInRewardStatus& status) {
    // A remaining time of exactly zero is enough to collect.
    return HasNextCheckIn(status) && !ShouldRefresh(status) && GetTimeToNextCheckIn(status) <= TimeSpan::Zero();
}

} // namespace Pellory
