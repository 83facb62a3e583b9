#pragma once

#include "game/common/records/cloneable_reward.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

struct RewardDescription;

/// A list of `Reward`s or of `Cost`s, as an argument.
struct RewardSequence : std::vector<Ref<ICloneableReward>> {
    template <std::derived_from<ICloneableReward> T>
    RewardSequence(const std::vector<Ref<T>>& rewards) : vector(rewards.begin(), rewards.end()) {}
};

struct RewardCellOptions {
    bool shouldRemoveHiddenRewards = true;
    /// Sets the amount against what is safe from looting, or else against the most that can be owned.
    bool showOverCap = false;
    std::optional<ValueDictionary> protectedCapContext = {};
    AttributeSourceFilter protectedCapSourceFilterFn = {};
    bool useSubCellIdentifiers = false;
    /// Without it a cell has "reward_params", for a callback of the screen's own.
    bool includePresentViewParams = true;
};

/// The data of the kit's reward and cost cells. Each function fills and returns its first argument, which may be
/// a new `{}`. A reward that the tables lack is logged and has no cell.
///
///     widgetData["rewards"] = RewardDetailWidgetDataFactory::PopulateRewards({}, rewards);
class RewardDetailWidgetDataFactory {
public:
    using Cell = std::optional<ValueDictionary>;

    static constexpr const char* DEFAULT_SUB_CELL_IDENTIFIER = "reward_cell";

    /// What the player has been given.
    static Cell PopulateReward(const ValueDictionary& data, const Ref<ICloneableReward>& reward,
                               const RewardCellOptions& options = {});
    static ValueList PopulateRewards(const ValueList& dataList, const RewardSequence& rewards,
                                     const RewardCellOptions& options = {});

    /// What the player may be given. Proxies are resolved as at `timestamp`, by default the present.
    static Cell PopulateRewardDescription(const ValueDictionary& data, const Ref<ICloneableReward>& reward,
                                          bool shouldRemoveHiddenRewards = true, bool useSubCellIdentifiers = false);
    static ValueList PopulateRewardDescriptions(const ValueList& dataList, const RewardSequence& rewards,
                                                bool shouldRemoveHiddenRewards = true,
                                                bool useSubCellIdentifiers = false,
                                                std::optional<int64_t> timestamp = {});
    static ValueList PopulateRewardDescriptions(const ValueList& dataList,
                                                const std::vector<Ref<RewardDescription>>& rewardDescriptions,
                                                bool shouldRemoveHiddenRewards = true,
                                                bool useSubCellIdentifiers = false);

    /// What the player must pay, against what they own.
    static Cell PopulateCost(const ValueDictionary& data, const ICloneableReward& cost);
    static ValueList PopulateCosts(const ValueList& dataList, const RewardSequence& costs,
                                   bool shouldRemoveHiddenRewards = true);

    /// For the popups that explain one reward.
    static Cell GetRewardDetailWidgetData(const ValueDictionary& data, RewardType rewardType, int rewardId,
                                          std::optional<int64_t> amount, bool showOwnedCount,
                                          const std::optional<ValueDictionary>& protectedCapContext = {},
                                          const AttributeSourceFilter& protectedCapSourceFilterFn = {},
                                          const ICloneableRewardInfo* reward = nullptr);

    /// The keys that every reward cell has: its name, pictures, value and rarity, and its type's own card.
    static Cell PopulateRewardHelper(const ValueDictionary& data, RewardType rewardType, int rewardId,
                                     const ICloneableRewardInfo* reward, int64_t rewardAmount,
                                     bool useSubCellIdentifiers = false);
    static void PopulateOverCapHelper(const ValueDictionary& data, RewardType rewardType, int rewardId, int64_t amount,
                                      const std::optional<ValueDictionary>& protectedCapContext,
                                      const AttributeSourceFilter& protectedCapSourceFilterFn);

private:
    // These take what is resolved already.

    static Cell PrivatePopulateReward(const ValueDictionary& data, const Ref<ICloneableReward>& reward,
                                      const RewardCellOptions& options);
    static Cell PrivatePopulateRewardDescription(const ValueDictionary& data, const Ref<ICloneableReward>& reward,
                                                 bool useSubCellIdentifiers);
    static Cell PrivatePopulateRewardDescription(const ValueDictionary& data, const Ref<RewardDescription>& description,
                                                 bool useSubCellIdentifiers);
};

} // namespace Pellory
