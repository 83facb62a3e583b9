#pragma once

#include "app/stores/base_store.h"
#include "game/common/rewards/reward_detail_factory.h"
#include "game/store/records/rewarded_video_reward_type.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The server's ticket for one rewarded video. It is only valid for the reward that it was requested for.
struct RewardedVideoWatch : Object {
    /// The type of the timer that the video speeds up. `targetKey` is the id of this timer.
    int targetType = 0;
    int targetKey = 0;
    int64_t timestamp = 0;
    std::string ticketId;
    bool redeemed = false;

    static void Describe(Fields<RewardedVideoWatch>& fields);
};

class RewardedVideoStore : public BaseStore<RewardedVideoStore> {
public:
    using Watches = ObservableDictionary<RewardedVideoRewardType, std::vector<Ref<RewardedVideoWatch>>>;

    RewardedVideoStore();

    /// The player's tickets for rewarded videos, as in the last list that the server has sent. The keys are the types
    /// of the rewards.
    Watches rewardedVideoWatches;

private:
    void OnWatches(const Watches::Map& watches);
    void Refresh();
};

/// Describes a rewarded video as the cost of a product, or as a reward. The player always owns one video, so this cost
/// always counts as affordable.
class RewardedVideoRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr RewardType REWARDED_VIDEO_REWARD_TYPE = RewardType::REWARDED_VIDEO;
    static constexpr int REWARDED_VIDEO_REWARD_ID = 1;
    static constexpr int REWARDED_VIDEO_SORT_GROUP = 9;

    std::optional<Reward::Detail> GetDetail(int) const override;
    RewardSortKey GetSortKey(int) const override { return {REWARDED_VIDEO_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int, int) const override { return 1; }
    int64_t GetOwnedCap(int, int) const override { return -1; }
    Callback<> AddObservationOnAmountChange(int, const AmountObserver&) const override { return nullptr; }
};

} // namespace Pellory
