#include "game/events/ui/checkin/ui_check_in_service.h"

#include "game/common/player_facing_errors.h"
#include "game/common/timers/timer_observations.h"
#include "game/core/api/calls_in_flight.h"
#include "game/core/stores/time_sync_store.h"
#include "game/events/model/checkin/check_in_api.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/story/ui/quests/story_quest_stage_rewards.h"

namespace Pellory {
namespace {

/// The ids of the `CheckInRewardTrack`s for which a call to collect a reward is under way.
CallsInFlight collectCallsInFlight;

constexpr double secondsBetweenRefreshes = 60;
double nextRefreshTime = 0;
const ResetOnRestart resetNextRefresh([] { nextRefreshTime = 0; });

bool CanCheckIn() {
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    return status && UserCheckInRewardStatusExtension::CanCheckIn(*status);
}

/// Requests a new status of the daily rewards from the server if the current one is outdated, but at most once a
/// minute. Until the new status arrives, the player can't collect daily rewards.
void RequestStatusIfOutdated() {
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    if (!status || !UserCheckInRewardStatusExtension::ShouldRefresh(*status) || now < nextRefreshTime)
        return;
    nextRefreshTime = now + secondsBetweenRefreshes;
    CheckInAPI::GetUserCheckInRewardStatus(/*includeRewards=*/false, /*success=*/{}, /*failure=*/{}, /*retry=*/false);
}

} // namespace

RewardRevealType UICheckInService::GetRewardRevealType(int day, int trackId) {
    const Ref<CheckInReward> reward = CheckInRewardTrackUtils::GetCheckInRewards(trackId).Get(day);
    return reward && reward->milestone ? RewardRevealType::CHEST_OPENING : RewardRevealType::REWARD_BURSTING;
}

void UICheckInService::Collect(const Handle<SceneNode>& burstOrigin, const OnCollected& onCollected) {
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    if (!status || collectCallsInFlight.Contains(status->trackId))
        return;
    const RewardRevealType revealType = GetRewardRevealType(status->nextCheckInDay, status->trackId);
    const auto reveal = [=](const Ref<CheckInRewardCollectingPacket>& answer) {
        const Completion<> afterReveal = onCollected ? onCollected(revealType) : Completion<>();
        // Daily rewards are revealed in the same way as those of a quest.
        StoryQuestStageRewards::Reveal(answer, revealType, burstOrigin, afterReveal);
    };
    const auto endCallThen = collectCallsInFlight.Begin(status->trackId);
    // The answer contains the collected rewards even without `includeRewards`.
    CheckInAPI::CollectUserCheckInReward(/*includeRewards=*/false, endCallThen(reveal),
                                         endCallThen(GetPlayerFacingFailureCallback()));
}

Callback<> UICheckInService::ObserveNextDay(const ObserverCallback<>& callback) {
    const auto onTick = [callback, canCheckIn = CanCheckIn()]() mutable {
        RequestStatusIfOutdated();
        const bool couldCheckInBefore = std::exchange(canCheckIn, CanCheckIn());
        if (canCheckIn && !couldCheckInBefore)
            callback();
    };
    // Runs `onTick` every second. The returned function ends this.
    return TimerObservations::Ticks({callback.Owner(), onTick});
}

} // namespace Pellory
