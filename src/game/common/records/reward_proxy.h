#pragma once

#include "game/common/records/cloneable_reward.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// Says for which reward a proxy stands from `startDate` until just before `endDate`. A proxy is an id that stands for
/// different rewards at different times.
struct RewardProxy : SharedRecord, ICloneableRewardInfo {
    /// Compares two records by their start dates, and then by their end dates. A record that is null counts as the
    /// earliest.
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
