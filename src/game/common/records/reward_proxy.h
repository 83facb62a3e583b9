#pragma once

#include "game/common/records/cloneable_reward.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// Makes a reward id stand for another reward from `startDate` up to, but not including, `endDate`.
struct RewardProxy : SharedRecord, ICloneableRewardInfo {
    /// Orders by start, then by end; null comes before any window.
    class DateComparer {
    public:
        explicit DateComparer(bool descending = false) : orderSign(descending ? -1 : 1) {}
        int operator()(const Ref<RewardProxy>& x, const Ref<RewardProxy>& y) const;

    private:
        int orderSign;
    };

    int proxyId = 0;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t startDate = 0;
    int64_t endDate = 0;

    RewardType GetRewardType() const override { return rewardType; }
    void SetRewardType(RewardType type) override { rewardType = type; }
    int RewardId() const override { return rewardId; }
    void SetRewardId(int id) override { rewardId = id; }
    Ref<ICloneableRewardInfo> Clone() const override;

    static void Describe(Fields<RewardProxy>& fields);
};

} // namespace Pellory
