#pragma once

#include "game/common/records/reward_model_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Text;
}

namespace Pellory {

class IRewardDetailFactory;
struct OtherUsersHeroesInfo;
struct UserHeroShallow;

/// Explains a reward that the player can own, such as a resource. It can also offer to get more. If attackers can take
/// the reward, it shows how much of it is protected. Present this view as
/// `PelloryViewConstants::viewRewardWithCapDetailPopup`.
class RewardWithCapDetailPopulator : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view. The result of `RewardModelUtility::BuildRewardDetailArgs` can also be used.
    static ListRef BuildArgs(RewardType rewardType, int rewardId, std::optional<int64_t> amount = {},
                             bool showOwnedCount = true, const ViewLayerPair* viewLayerPair = nullptr,
                             bool showInventory = false, const std::optional<DictionaryRef>& protectedCapContext = {});

    static void Describe(Fields<RewardWithCapDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    const IRewardDetailFactory& DetailFactory() const;

    void RegisterObservers();
    void OnAmountChange(int64_t oldAmount, int64_t newAmount);
    void RequestReinforcerHeroes();
    void OnOtherUserInfoReceived(const Ref<OtherUsersHeroesInfo>& info);

    /// Whether there is a cap for the player's amount of the reward.
    bool HasStorageCap() const;
    void PopulateUnchangingData();
    void PopulateRewardAmountAndCap();
    void PopulateProtectedCaps();
    void PopulateCountdown();
    void PositionCapLabels() const;
    /// Shows the label with the cap, at the cap's position on the bar.
    void ShowCapLabel(Text& label, float cap) const;
    float ShareOfBar(float value) const;

    float GetProtectedCapWithDefenders() const;
    float GetProtectedCapWithDefenderSlotAndReinforcerHeroContribution() const;

    void OpenProtectedCapDetail();
    void OnGetMore();

    /// This and the next two labels mark the caps on the bar. The parent of each label must be as wide as the bar.
    Handle<Text> capLabelInsideBar;
    Handle<Text> capLabelAboveBar;
    Handle<Text> capLabelBelowBar;
    ViewLayerPair storeDialog;
    ViewLayerPair protectedCapInfoDialog;

    RewardType rewardType = RewardType::NONE;
    int rewardId = 0;
    bool showOwnedCount = false;
    std::optional<int64_t> amount;
    bool shouldShowGetMore = false;
    DictionaryRef protectedCapContext;

    /// Short descriptions of the heroes with which other players reinforce the home. The keys are user ids.
    Dictionary<int, std::vector<Ref<UserHeroShallow>>> reinforcerHeroShallowStats;
    float permanentCap = 0;
    float capWithDefenderSlotHeroes = 0;
    float capWithDefenderSlotAndReinforcerHeroes = 0;
};

/// Explains how much of a resource is protected from attackers, and how much the heroes who defend the home add to this
/// amount.
class ProtectedCapDetailPopulator : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(float permanentCap, float defendersPart, float reinforcersPart);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    float permanentCap = 0;
    /// The amount that the player's own defending heroes add to `permanentCap`.
    float defendersPart = 0;
    /// The amount that the heroes of other players add.
    float reinforcersPart = 0;
};

} // namespace Pellory
