#pragma once

#include "game/common/records/cloneable_reward.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Reward;

/// A reward that the player may receive, for example from a chest. The amount can be a range, such as 5 to 10.
struct RewardDescription : SharedRecord, ICloneableRewardInfo {
    RewardType rewardType = RewardType::ROLL;
    /// The reward's id, in spite of the name.
    int rewardAssetId = 0;
    std::string majorText;
    std::string minorText;
    std::optional<int64_t> minCount;
    std::optional<int64_t> maxCount;
    std::optional<int> sortOrder;
    std::optional<bool> isSpecial;
    std::optional<SharedDictionary> properties;

    RewardType GetRewardType() const override { return rewardType; }
    void SetRewardType(RewardType type) override { rewardType = type; }
    int RewardId() const override { return rewardAssetId; }
    void SetRewardId(int id) override { rewardAssetId = id; }
    std::optional<SharedDictionary> Properties() const override { return properties; }
    Ref<ICloneableRewardInfo> Clone() const override;

    /// Returns a reward with the highest amount of the range.
    Ref<Reward> ToReward() const;

    static void Describe(Fields<RewardDescription>& fields);
};

class RewardDescriptionExtension {
public:
    static int64_t Count(const RewardDescription& description);
    /// Returns the amount as text, or both ends of the range, such as "5-10". Returns an empty text if the description
    /// has no amount.
    static std::string CountText(const RewardDescription& description);
};

/// Sorts reward descriptions by `sortOrder`, then by their sort keys. Descriptions without a `sortOrder` come last.
/// `reverseSortKeys` reverses the order of the sort keys, but not that of `sortOrder`.
class RewardDescriptionComparer {
public:
    explicit RewardDescriptionComparer(bool reverseSortKeys = false) : reverseSortKeys(reverseSortKeys) {}
    int operator()(const Ref<RewardDescription>& first, const Ref<RewardDescription>& second) const;

private:
    bool reverseSortKeys;
};

} // namespace Pellory
