#pragma once

#include "game/common/records/cloneable_reward.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

struct RewardDescription;

/// A parameter type that accepts a list of `Reward`s or a list of `Cost`s.
struct RewardSequence : std::vector<Ref<ICloneableReward>> {
    template <std::derived_from<ICloneableReward> T>
    RewardSequence(const std::vector<Ref<T>>& rewards) : vector(rewards.begin(), rewards.end()) {}
};

struct RewardCellOptions {
    bool shouldRemoveHiddenRewards = true;
    /// Whether the cell compares the amount with a limit. This is the cap for the player's amount or, if other players
    /// can steal the reward, the largest amount that is safe from them.
    bool showOverCap = false;
    std::optional<DictionaryRef> protectedCapContext = {};
    AttributeSourceFilter protectedCapSourceFilterFn = {};
    /// Whether the cell has the key "sub_cell_identifier", which selects its template in a grid.
    bool useSubCellIdentifiers = false;
    /// Whether a tap on the cell opens the details of the reward. If not, the cell has the key "reward_params", which
    /// the screen can pass to its own callback.
    bool includePresentViewParams = true;
};

/// Creates the widget data of reward cells and cost cells. The functions fill their first argument, which may be a new
/// `{}`. If the tables don't contain a reward, it gets no cell.
///
///     widgetData["rewards"] = RewardDetailWidgetDataFactory::PopulateRewards({}, rewards);
class RewardDetailWidgetDataFactory {
public:
    using OptionalCell = std::optional<DictionaryRef>;

    static constexpr const char* DEFAULT_SUB_CELL_IDENTIFIER = "reward_cell";

    /// This and the next function create the cells of rewards. `options` changes what the cells show.
    static OptionalCell PopulateReward(const DictionaryRef& data, const Ref<ICloneableReward>& reward,
                                       const RewardCellOptions& options = {});
    static ListRef PopulateRewards(const ListRef& dataList, const RewardSequence& rewards,
                                   const RewardCellOptions& options = {});

    /// This and the next two functions create the cells of rewards that the player usually hasn't received yet. A
    /// reward proxy stands for different rewards at different times, and `timestamp` selects the time.
    /// `useSubCellIdentifiers` adds the key by which a grid selects the template of each cell.
    static OptionalCell PopulateRewardDescription(const DictionaryRef& data, const Ref<ICloneableReward>& reward,
                                                  bool shouldRemoveHiddenRewards = true,
                                                  bool useSubCellIdentifiers = false);
    static ListRef PopulateRewardDescriptions(const ListRef& dataList, const RewardSequence& rewards,
                                              bool shouldRemoveHiddenRewards = true, bool useSubCellIdentifiers = false,
                                              std::optional<int64_t> timestamp = {});
    static ListRef PopulateRewardDescriptions(const ListRef& dataList,
                                              const std::vector<Ref<RewardDescription>>& rewardDescriptions,
                                              bool shouldRemoveHiddenRewards = true,
                                              bool useSubCellIdentifiers = false);

    /// This and the next function show how much the player must pay, and how much of it they own.
    static OptionalCell PopulateCost(const DictionaryRef& data, const ICloneableReward& cost);
    static ListRef PopulateCosts(const ListRef& dataList, const RewardSequence& costs,
                                 bool shouldRemoveHiddenRewards = true);

    /// Creates the widget data with which a popup explains a reward. `reward` may be null, but the rarity of furniture
    /// is only known with it.
    static OptionalCell GetRewardDetailWidgetData(const DictionaryRef& data, RewardType rewardType, int rewardId,
                                                  std::optional<int64_t> amount, bool showOwnedCount,
                                                  const std::optional<DictionaryRef>& protectedCapContext = {},
                                                  const AttributeSourceFilter& protectedCapSourceFilterFn = {},
                                                  const ICloneableRewardInfo* reward = nullptr);

    /// Writes the keys that all reward cells have, such as the name, the pictures, the value and the rarity. Some
    /// reward types add keys of their own.
    static OptionalCell PopulateRewardHelper(const DictionaryRef& data, RewardType rewardType, int rewardId,
                                             const ICloneableRewardInfo* reward, int64_t rewardAmount,
                                             bool useSubCellIdentifiers = false);
    static void PopulateOverCapHelper(const DictionaryRef& data, RewardType rewardType, int rewardId,
                                      int64_t shownAmount, const std::optional<DictionaryRef>& protectedCapContext,
                                      const AttributeSourceFilter& protectedCapSourceFilterFn);

private:
    // Only pass rewards from `RewardService::ResolveReward` to the next three functions. It replaces each reward proxy
    // with the reward for which the proxy stands.

    static OptionalCell FillRewardCell(const DictionaryRef& data, const Ref<ICloneableReward>& reward,
                                       const RewardCellOptions& options);
    static OptionalCell FillDescriptionCell(const DictionaryRef& data, const Ref<ICloneableReward>& reward,
                                            bool useSubCellIdentifiers);
    static OptionalCell FillDescriptionCell(const DictionaryRef& data, const Ref<RewardDescription>& description,
                                            bool useSubCellIdentifiers);
};

} // namespace Pellory
