#pragma once

#include "game/common/records/cloneable_reward.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Reward;

/// An amount of something that the player pays.
struct Cost : SharedRecord, ICloneableReward {
    RewardType costType = RewardType::ROLL;
    int costId = 0;
    int amount = 0;

    Cost() = default;
    Cost(RewardType costType, int costId, int amount) : costType(costType), costId(costId), amount(amount) {}

    RewardType GetRewardType() const override { return costType; }
    void SetRewardType(RewardType type) override { costType = type; }
    int RewardId() const override { return costId; }
    void SetRewardId(int id) override { costId = id; }
    int64_t Amount() const override { return amount; }
    Ref<ICloneableRewardInfo> Clone() const override;

    static void Describe(Fields<Cost>& fields);
};

class CostExtension {
public:
    static bool IsFree(const Cost& cost) { return cost.amount < 1; }
    static bool IsFree(const std::vector<Ref<Cost>>& costs);
    static bool ContainsRewardedVideo(const std::vector<Ref<Cost>>& costs);
    static Ref<Reward> ToReward(const Cost& cost);
    /// Returns `count` times the amount of the cost. If the result is too large for the return type, returns the
    /// largest possible value.
    static int64_t GetTotal(const Cost& cost, int64_t count);
};

} // namespace Pellory
