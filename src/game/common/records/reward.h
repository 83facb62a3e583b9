#pragma once

#include "game/common/records/cloneable_reward.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// An amount of something that the player is given.
struct Reward : SharedRecord, ICloneableReward {
    /// The texts and pictures that describe a reward to the player.
    struct Detail {
        std::string name;
        std::string description;
        std::string assetName;
        std::string backgroundAssetName;
    };

    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;
    std::optional<SharedDictionary> properties;
    std::optional<int64_t> instanceId;

    Reward() = default;
    Reward(RewardType rewardType, int rewardId, int64_t amount)
        : rewardType(rewardType), rewardId(rewardId), amount(amount) {}

    RewardType GetRewardType() const override { return rewardType; }
    void SetRewardType(RewardType type) override { rewardType = type; }
    int RewardId() const override { return rewardId; }
    void SetRewardId(int id) override { rewardId = id; }
    int64_t Amount() const override { return amount; }
    std::optional<SharedDictionary> Properties() const override { return properties; }

    /// Returns a copy without the `instanceId`.
    Ref<ICloneableRewardInfo> Clone() const override;

    /// Compares the type, id, amount and instance id, but not the properties.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;
    std::string ToString() const override;
    static void Describe(Fields<Reward>& fields);
};

} // namespace Pellory
