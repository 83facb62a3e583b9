#pragma once

#include "game/common/rewards/reward_reveal_factory.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

enum class CounterUnitType : int32_t;

/// What a reveal view calls, with its own controller, when the player goes on.
using RevealContinuation = Callback<void(Handle<ViewController>)>;

class RewardRevealConstants {
public:
    /// The item that a gain of status points is revealed as.
    static constexpr int REWARD_ID_STATUS = 24090523;
};

/// Bursts the rewards from the context's node, or without one from the middle of the screen.
class BurstRewardRevealFactory : public Object, public IRewardRevealFactory {
public:
    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                       Completion<> onComplete) override;
};

/// Shows all the rewards in one view.
class SummaryRewardRevealFactory : public Object, public IRewardRevealFactory {
public:
    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                       Completion<> onComplete) override;
};

/// Opens a chest: one view after another, from the plainest rewards to heroes, and then a summary.
/// Closing a view without going on ends the reveal there.
class SequentialRewardRevealFactory : public Object, public IRewardRevealFactory {
public:
    /// The key, in the context's style, of the chest's address.
    static constexpr const char* CHEST_ASSET_PROPERTY = "chest_asset";

    static constexpr int HOME_DECOR_TOKEN_INVENTORY_CATEGORY_ID = 24;
    static constexpr int RAZEZES_INVENTORY_CATEGORY_ID = 26;
    static constexpr int FURNITURE_MATERIAL_INVENTORY_CATEGORY_ID = 27;

    /// The order of the steps.
    enum class SortingRewardType {
        Unidentified = 0,
        Resource = 10,
        Items = 20,
        FurnitureMaterial = 30,
        HomeDecorToken = 35,
        Furniture = 40,
        XpBar = 50,
        Gems = 55,
        RazezeStar = 60,
        RazezeShard = 70,
        FullRazeze = 80,
        Summary = 100,
    };

    struct RevealSequenceItem {
        ViewLayerPair revealView;
        /// One `Reward`, or a list of them.
        Value rewardData;
        SortingRewardType sortingRewardType = SortingRewardType::Unidentified;
        /// The steps from this one on, not counting the summary.
        int rewardRevealCount = 0;
        std::optional<std::string> chestAsset = {};
        bool isFirstItem = false;

        ValueList ViewArgs(const RevealContinuation& onNextItem) const;
    };

    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                       Completion<> onComplete) override;

    /// Hidden rewards get no step, and neither do those of an unknown type, which are logged.
    static std::vector<RevealSequenceItem> BuildSequence(const std::vector<Ref<Reward>>& rewards,
                                                         const Ref<BurstRewardRevealContext>& context);

    static SortingRewardType GetSortingRewardType(const Reward& reward);
    static bool IsItemRewardType(const Reward& reward, CounterUnitType type, std::optional<int> category = {});
    /// Whether the shards are exactly those that a hero who is new to the player needs.
    static bool IsFullHeroUnlock(const Reward& reward);
};

} // namespace Pellory
