#include "game/store/model/video/rewarded_video_store.h"

#include "game/common/rewards/reward_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/fields.h"

namespace Pellory {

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
    rewardedVideoWatches.Clear();
    for (const auto& [rewardType, ofType] : watches)
        rewardedVideoWatches.Put(rewardType, ofType);
}

std::optional<Reward::Detail> RewardedVideoRewardDetailFactory::GetDetail(int) const {
    const auto& strings = TechTreeStore::Tables().strings.generic;
    return Reward::Detail{strings["rewarded_video_name"],
                          strings["reward_description_rewarded_video"],
                          strings["asset_name_rewarded_video"],
                          {}};
}

} // namespace Pellory
