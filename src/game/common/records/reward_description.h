#pragma once

#include "game/common/records/cloneable_reward.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Reward;

/// A reward as a preview shows it: perhaps a range of amounts, with texts and a place in the list.
struct RewardDescription : SharedRecord, ICloneableRewardInfo {
    RewardType rewardType = RewardType::ROLL;
    /// The reward id.
    int rewardAssetId = 0;
    std::string majorText;
    std::string minorText;
    std::optional<int64_t> minCount;
    std::optional<int64_t> maxCount;
    std::optional<int> sortOrder;
    std::optional<bool> isSpecial;
    std::optional<ValueDictionary> properties;

    RewardType GetRewardType() const override { return rewardType; }
    void SetRewardType(RewardType type) override { rewardType = type; }
    int RewardId() const override { return rewardAssetId; }
    void SetRewardId(int id) override { rewardAssetId = id; }
    std::optional<ValueDictionary> Properties() const override { return properties; }
    Ref<ICloneableRewardInfo> Clone() const override;

    /// With the greatest amount of the range.
    Ref<Reward> ToReward() const;

    static void Describe(Fields<RewardDescription>& fields);
};

class RewardDescriptionExtension {
public:
    static int64_t Count(const RewardDescription& description);
    /// The amount, or both ends of a range; empty when the description has no count.
    static std::string CountText(const RewardDescription& description);
};

/// Those with a sort order come first and in that order, reversed or not; the rest go by their sort keys.
class RewardDescriptionComparer {
public:
    explicit RewardDescriptionComparer(bool reverseSortOrder = false) : reverseSortOrder(reverseSortOrder) {}
    int operator()(const Ref<RewardDescription>& first, const Ref<RewardDescription>& second) const;

private:
    bool reverseSortOrder;
};

} // namespace Pellory
