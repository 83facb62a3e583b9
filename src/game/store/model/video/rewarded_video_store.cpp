/*
 * Keeps the player's video tickets in step with the server and describes a rewarded video as a
 * reward or cost. The constructor hooks `OnWatches` to the response key "rewarded_video_watches".
 * Each such list replaces the stored one and then decides whether `Refresh` keeps asking for the
 * next.
 */
#include "game/store/model/video/rewarded_video_store.h"

#include "engine/frame/scheduler.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/store/model/video/rewarded_video_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

constexpr double limitCheckSeconds = 300;

} // namespace

void RewardedVideoWatch::Describe(Fields<RewardedVideoWatch>& fields) {
    fields.Add("target_type", &RewardedVideoWatch::targetType)
        .Add("target_key", &RewardedVideoWatch::targetKey)
        .Add("timestamp", &RewardedVideoWatch::timestamp)
        .Add("ticket_id", &RewardedVideoWatch::ticketId)
        .Add("redeemed", &RewardedVideoWatch::redeemed);
}

RewardedVideoStore::RewardedVideoStore() {
    storeTrx.Add(rewardedVideoWatches);
    AddResponseHook("rewarded_video_watches", {this, &RewardedVideoStore::OnWatches});
    RewardService::RegisterRewardTypeDetailFactory(RewardedVideoRewardDetailFactory::REWARDED_VIDEO_REWARD_TYPE,
                                                   New<RewardedVideoRewardDetailFactory>());
}

void RewardedVideoStore::OnWatches(const Watches::Map& watches) {
    // The loop only puts the types in the new list, so types missing from it would otherwise keep
    // their old tickets. The limit check below reads this dictionary and therefore has to come
    // after the loop.
    rewardedVideoWatches.Clear();
    for (const auto& [rewardType, watchesOfType] : watches)
        rewardedVideoWatches.Put(rewardType, watchesOfType);
    // Request the list regularly while the player is at a limit, because only the server knows when a watched video
    // stops counting towards the limit.
    const Callback<> refresh{this, &RewardedVideoStore::Refresh};
    // Without this, each list received at a limit would add another timer, and polling would
    // continue after the limit has lifted.
    Scheduler::Cancel(refresh);
    if (std::ranges::any_of(watches.Keys(), &RewardedVideoService::HasReachedWatchLimitForType))
        Scheduler::Repeat(limitCheckSeconds, limitCheckSeconds, refresh);
}

void RewardedVideoStore::Refresh() {
    // Needs no success callback, because the list reaches the store through the response hook.
    RewardedVideoAPI::GetCurrentRewardedVideoWatches(/*success=*/{}, /*failure=*/{}, /*retry=*/false);
}

std::optional<Reward::Detail> RewardedVideoRewardDetailFactory::GetDetail(int) const {
    const auto& strings = TechTreeStore::Tables().strings.generic;
    return Reward::Detail{strings["rewarded_video_name"],
                          strings["reward_description_rewarded_video"],
                          strings["asset_name_rewarded_video"],
                          {}};
}

} // namespace Pellory
