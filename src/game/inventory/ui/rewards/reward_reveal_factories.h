#pragma once

#include "game/common/rewards/reward_reveal_factory.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

enum class CounterUnitType : int32_t;

/// The callback that a reveal view runs when the player goes on to the next view. The argument is the controller of the
/// view that the player leaves.
using RevealContinuation = Callback<void(Handle<ViewController>)>;

class RewardRevealConstants {
public:
    /// The id of the item "Status". A reward with this item shows the player that their status has risen.
    static constexpr int REWARD_ID_STATUS = 24090523;
};

/// Lets the icons of the rewards fly out of the node in `BurstRewardRevealContext`. Without a node, they fly out of the
/// middle of the screen.
class BurstRewardRevealFactory : public Object, public IRewardRevealFactory {
public:
    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                       Completion<> onComplete) override;
};

/// Shows the rewards in one view.
class SummaryRewardRevealFactory : public Object, public IRewardRevealFactory {
public:
    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                       Completion<> onComplete) override;
};

/// Shows the rewards of a chest in several views, one after another, from simple rewards to heroes. A summary of all
/// rewards follows, unless a single view has already shown everything.
class SequentialRewardRevealFactory : public Object, public IRewardRevealFactory {
public:
    /// The key in `SequentialRewardRevealContext::style` whose value is the asset address of the chest.
    static constexpr const char* CHEST_ASSET_PROPERTY = "chest_asset";

    static constexpr int HOME_DECOR_TOKEN_INVENTORY_CATEGORY_ID = 24;
    static constexpr int RAZEZES_INVENTORY_CATEGORY_ID = 26;
    static constexpr int FURNITURE_MATERIAL_INVENTORY_CATEGORY_ID = 27;

    /// The kinds of rewards, in the order in which they are revealed.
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
        /// A `Reward`, or a list of rewards.
        Value rewardData;
        SortingRewardType sortingRewardType = SortingRewardType::Unidentified;
        /// The number of steps that are left in the reveal, including this one but not the summary.
        int rewardRevealCount = 0;
        std::optional<std::string> chestAsset = {};
        bool isFirstItem = false;

        ListRef ViewArgs(const RevealContinuation& onNextItem) const;
    };

    void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Ref<BurstRewardRevealContext>& context,
                       Completion<> onComplete) override;

    /// Returns the steps of the reveal. Leaves out hidden rewards, and rewards that the tables lack.
    static std::vector<RevealSequenceItem> BuildSequence(const std::vector<Ref<Reward>>& rewards,
                                                         const Ref<BurstRewardRevealContext>& context);

    static SortingRewardType GetSortingRewardType(const Reward& reward);
    static bool IsItemRewardType(const Reward& reward, CounterUnitType type, std::optional<int> category = {});
    /// Whether the reward contains exactly the shards that a new hero needs, and the player had no shards of this hero
    /// before.
    static bool IsFullHeroUnlock(const Reward& reward);
};

} // namespace Pellory
